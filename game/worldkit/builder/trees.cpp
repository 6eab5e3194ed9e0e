#include "game/worldkit/builder/trees.h"

#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/tree_gen.h"

namespace game {
namespace {

using Map = MapBuilder;

Vec3 on_ground(const Map& b, Vec3 p) { return {p.x, b.terrain_height(p), p.z}; }

void body(Map& b, const MapForm& form, Vec3 center, BodyLayers layer) {
    MapBody& it = b.bodies.emplace_back();
    it.at.origin = center;
    it.shapes.push_back({form, {}});
    it.layer = layer;
}
void trunk(Map& b, Vec3 foot, double radius, double height, Vec3 way = kUp) {
    body(b, MapForm::capsule(radius, height), foot + way * float(height / 2), Map::SOLID_LAYER);
    const Vec3 side = normalise(glm::cross(way, Vec3(0, 0, 1)));
    b.bodies.back().at.basis = {side, way, glm::cross(side, way)};
}

Transform standing(Vec3 at, double yaw, Vec3 size) {
    Mat3 basis = from_yaw(static_cast<float>(yaw));
    for (int i = 0; i < 3; ++i) basis[i] *= size[i];
    return {basis, at};
}

Vec3 within(Map& b, Vec3 center, double reach) {
    double x = b.rng.real(-reach, reach);
    double z = b.rng.real(-reach, reach);
    return center + Vec3(x, 0, z);
}

}  // namespace

void tree(Map& b, Vec3 position, double size, std::string_view kind) {
    constexpr std::string_view kinds[] = {"pinheiro", "pinheiro", "pinheiro", "pinheiro", "alta",
                                          "alta",     "alta",     "pinheiro", "seco",     "seca"};
    constexpr std::string_view tea[] = {"arvore_cha_a", "arvore_cha_m", "arvore_cha_y"};
    if (kind.empty()) kind = kinds[b.rng.u32() % 10];
    uint32_t which = b.rng.u32();
    std::string model = kind == "cha" ? std::string(tea[which % 3]) : TreeGen::model_name(kind, which);
    Vec3 foot = on_ground(b, position);
    double yaw = b.rng.real(0, 2 * kPi);
    b._batch(model, standing(foot, yaw, Vec3(size)));

    const bool made = TreeGen::is_tree(model);
    Aabb box = made ? TreeGen::info(model).bounds : b.prop_box(model);
    double radius = std::max(box.size().x, box.size().z) * 0.42 * size,
           crown = box.max.y * size - 0.9 * radius;  // height of its middle
    trunk(b, foot, 0.28 * size, std::max({box.size().y * size * 0.6, crown, 2 * 0.28 * size + 0.1}),
          made ? from_yaw(float(yaw)) * TreeGen::info(model).trunk : kUp);
    if (TreeGen::is_bare(kind)) return;
    Vec3 middle = foot + Vec3(0, crown, 0);
    body(b, MapForm::sphere(radius), middle, Map::COVER_LAYER);
    body(b, MapForm::sphere(0.6 * radius), middle, Map::BULLET_LAYER);
}

void palm(Map& b, Vec3 position, double size, std::string_view model) {
    if (model.empty()) model = b.rng.real() < 0.5 ? "coqueiro_a" : "coqueiro_b";
    double yaw = b.rng.real(0, 2 * kPi);
    Vec3 foot = on_ground(b, position);
    b._batch(model, standing(foot - Vec3(0, 0.1f, 0), yaw, Vec3(size)));
    trunk(b, foot, 0.2 * size, 7 * size);
}

static bool hides_door(const Map& b, Vec3 foot) {
    constexpr float kBefore = 2;  // [m] more than a thing keeps from a doorway
    for (Vec3 way : {Vec3(0), Vec3(1, 0, 0), Vec3(-1, 0, 0), Vec3(0, 0, 1), Vec3(0, 0, -1)})
        if (const Vec3 near = foot + way * kBefore; b._off_passage(near) != near) return true;
    return false;
}

void bush(Map& b, Vec3 position, double size) {
    double yaw = b.rng.real(0, 2 * kPi);
    double stretch = b.rng.real(0.8, 1.15);
    std::string model = TreeGen::model_name("arbusto", b.rng.u32());
    Vec3 foot = on_ground(b, position);
    if (hides_door(b, foot)) return;
    b._batch(model, standing(foot, yaw, Vec3(size, size * stretch, size)));
    body(b, MapForm::sphere(1.05 * size), foot + Vec3(0, 0.75 * size, 0), Map::COVER_LAYER);
}

void fallen_log(Map& b, std::string_view model, Vec3 p, double yaw, double size) {
    constexpr double kMostDrop = 0.4;  // [m]
    const Vec3 foot = on_ground(b, p) - Vec3(0, 0.08f, 0);
    const float reach = b.prop_box(model).size().x * float(size) / 2;
    for (Vec3 end : {Vec3(reach, 0, 0), Vec3(-reach, 0, 0)})
        if (foot.y - b.terrain_height(foot + from_yaw(float(yaw)) * end) > kMostDrop) return;
    prop(b, model, foot, yaw, size);
}

void forest(Map& b, Vec3 center, double radius, const GroundTest& accept, const ForestOptions& options) {
    constexpr std::string_view kinds[] = {"pinheiro", "alta", "pinheiro", "pinheiro", "alta",
                                          "pinheiro", "alta", "pinheiro", "pinheiro", "seco"};
    auto fits = [&](Vec3 p) { return flat_distance(p, center) <= radius && (!accept || accept(p)); };
    tall_grass(b, center, radius + 3, accept);

    const int wanted = trunc_i(kPi * radius * radius / options.area_per_tree);
    std::vector<Vec3> trees;
    for (int tries = 0; tries < 12 * wanted && std::ssize(trees) < wanted; ++tries) {
        Vec3 p = within(b, center, radius);
        if (!fits(p)) continue;
        if (std::ranges::any_of(trees, [&](Vec3 t) { return flat_distance(t, p) < options.spacing; }))
            continue;
        std::string_view kind = kinds[b.rng.u32() % 10];
        // Asked twice: it may draw, and what follows hangs on that.
        if (options.kind && !options.kind(p).empty()) kind = options.kind(p);
        double size = b.rng.real(0.9, 1.45);
        tree(b, p, size, kind);
        trees.push_back(p);
    }

    const int bushes = trunc_i(kPi * radius * radius / (11 * options.area_per_tree / 16));
    for (int i = 0; i < bushes; ++i) {
        Vec3 p = within(b, center, radius);
        if (fits(p)) bush(b, p, b.rng.real(0.8, 1.5));
    }
    for (int i = 0; i < trunc_i(radius / 5); ++i) {
        Vec3 p = center + (within(b, center, radius) - center) * 0.8f;
        if (accept && !accept(p)) continue;
        std::string_view log = b.rng.real() < 0.5 ? "tronco_caido" : "toco";
        double yaw = b.rng.real(0, 2 * kPi);
        double size = b.rng.real(0.9, 1.3);
        fallen_log(b, log, p, yaw, size);
    }
}

}  // namespace game
