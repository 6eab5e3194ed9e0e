#include "game/maps/arena.h"

#include <algorithm>

#include "engine/base/exact.h"
#include "game/worldkit/builder/props.h"

namespace game {

using P = Pattern;

void Arena::_rect(double x0, double z0, double x1, double z1, Color color) {
    _mm.push_back({float(std::min(x0, x1)), float(std::min(z0, z1)), float(std::max(x0, x1)),
                   float(std::max(z0, z1)), color});
}

void Arena::_house(Vec3 center, Vec3 size, Color color, double yaw, P pattern,
                   const BuildingOptions& options) {
    building(b, center, size, color, yaw, pattern, options);
    rect_around(center, size.x, size.z, {0.42f, 0.36f, 0.3f}, yaw);
}

void Arena::_container(Vec3 p, double yaw, int stacked) {
    container(b, p, yaw, {}, stacked);
    rect_around(p, CONTAINER_SIZE.x, CONTAINER_SIZE.z, {0.3f, 0.38f, 0.45f}, yaw);
}

void Arena::_crates(Vec3 p, int count, double yaw) {
    const Vec3 way = from_yaw(float(yaw)) * Vec3(1.3f, 0, 0);
    for (int i = 0; i < count; ++i) {
        const Vec3 at = p + way * float(i);
        const double turn = b.rng.real(-0.2, 0.2);
        prop(b, "crate", at, yaw + turn, 1.3);
        if (i == 0 && count > 1) prop(b, "crate", at + Vec3(0, 1.15f, 0), yaw + 0.4, 1.2);
    }
    const Vec3 last = p + way * float(count - 1);
    _rect(std::min(p.x, last.x) - 0.7, std::min(p.z, last.z) - 0.7, std::max(p.x, last.x) + 0.7,
          std::max(p.z, last.z) + 0.7, {0.48f, 0.34f, 0.2f});
}

void Arena::_stall(Vec3 p, double yaw) {
    constexpr Color post{0.45f, 0.32f, 0.2f};
    const Vec3 turn{0, float(yaw), 0};
    auto at = [&](double x, double y, double z) { return place_in(p, yaw, Vec3(x, y, z)); };
    for (double x : {-1.4, 1.4})
        for (double z : {-0.9, 0.9}) b.box(at(x, 1.2, z), {0.12f, 2.4f, 0.12f}, post, turn, P::WOOD);
    b.visual_box(at(0, 2.45, 0), {3.2f, 0.06f, 2.3f}, {0.8f, 0.25f, 0.2f}, {0.12f, float(yaw), 0}, P::AWNING);
    b.box(at(0, 0.5, 0.5), {2.9f, 1, 0.9f}, MapBuilder::WOOD.darkened(0.15f), turn, P::WOOD);
    for (double x : {-0.9, 0.0, 0.9}) {
        const double turned = b.rng.real(-0.3, 0.3);
        prop(b, "caixote", at(x, 1, 0.5), yaw + turned, 0.9);
    }
    rect_around(p, 3.2, 2.2, {0.6f, 0.3f, 0.22f});
}

}  // namespace game
