#include "game/worldkit/builder/facade.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double kOut = Map::WALL_T / 2 + 0.03;  // [m] from the wall's middle plane
constexpr Color kFrame{0.88f, 0.87f, 0.83f}, kCable{0.06f, 0.06f, 0.06f};

void trim(BuildingContext& c, int side, Vec3 center, Vec3 size, Color color, P pattern) {
    visual_part(c, _side_xf(side, center), _side_size(side, size), color, pattern);
}

}  // namespace

void _window_trim(BuildingContext& c, int side, double u, double y, double depth) {
    const WindowStyle& w = c.window;
    Color stone = c.favela ? Map::CONCRETE.darkened(0.3f) : Map::STONE.lightened(0.05f);
    double out = depth + kOut, middle = y + (w.sill + w.head) / 2, high = w.head - w.sill;
    trim(c, side, Vec3(u, y + w.sill - 0.05, out), Vec3(2 * w.half_width + 0.3, 0.1, 0.16), stone, P::STONE);
    trim(c, side, Vec3(u, y + w.head + 0.08, out), Vec3(2 * w.half_width + 0.2, 0.16, 0.1), stone, P::STONE);
    for (double edge : {-1.0, 1.0})
        trim(c, side, Vec3(u + edge * (w.half_width - 0.03), middle, depth), Vec3(0.06, high, 0.08), kFrame,
             P::PAINT);
    Transform outward = c.place * Transform{from_yaw(static_cast<float>(side * kPi / 2)), Vec3(0)};
    c.b.panes.push_back({c.place(_side_xf(side, Vec3(u, middle, depth))), outward.basis[2],
                         static_cast<float>(w.half_width - 0.06), static_cast<float>(high / 2),
                         IVec2(floor_i(c.base.x / 96), floor_i(c.base.z / 96))});
}

void _door_trim(BuildingContext& c, int side, double u, double y, double depth) {
    Color stone = c.favela ? Map::CONCRETE.darkened(0.3f) : Map::STONE.lightened(0.05f);
    for (double edge : {-1.0, 1.0})
        trim(c, side, Vec3(u + edge * 1.06, y + 1.2, depth + kOut), Vec3(0.14, 2.4, 0.1), stone, P::STONE);
    trim(c, side, Vec3(u, y + 2.43, depth + kOut), Vec3(2.3, 0.16, 0.14), stone, P::STONE);
    Vec3 before = c.place(_side_xf(side, Vec3(u, y + 0.05, depth + 1))),
         behind = c.place(_side_xf(side, Vec3(u, y + 0.05, depth - 1)));
    c.b.nav_links.push_back({before, behind});
    c.b._add_passage(before);
    c.b._add_passage(behind);
    if (c.favela) c.b.rng.next();  // the colour of its door
}

void _facade_details(BuildingContext& c) {
    if (c.b.leve) return;
    c.b._wire_anchors.push_back(c.world(0, c.height - 0.4, c.depth / 2 + 0.1));
}

void wires(MapBuilder& b) {
    constexpr float kFar = 30;  // [m]
    if (b.leve) return;
    for (size_t i = 1; i < b._wire_anchors.size(); ++i) {
        Vec3 from = b._wire_anchors[i - 1], to = b._wire_anchors[i];
        float length = glm::length(to - from);
        if (length < 1 || length > kFar) continue;
        b._add_part(MapForm::box({0.03f, 0.03f, length}), {looking_along(to - from), (from + to) * 0.5f},
                    b.material_of(kCable));
    }
    b._wire_anchors.clear();
}

}  // namespace game
