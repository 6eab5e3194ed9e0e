// Lone houses: thirteen kinds, each on the highest ground below it, its door towards the road.
#include <algorithm>

#include "engine/base/exact.h"
#include "game/core/tables/props.h"
#include "game/maps/places/places.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double kQuarter = kTurn / 4;
constexpr double FRONTS[] = {5.5, 3.5, 4, 4, 4, 3.5};  // [m] from the middle to the line of the door

struct ModelHouse {
    std::string_view model;
    double scale;
    double reach;  // [m] of its four chests; 0: one, at `chest`
    Vec3 chest{0};
    double yaw = 0;
};
constexpr ModelHouse MODELS[] = {{"casa_americana", 1, 0, {-3.5f, 0.1f, -2.5f}},
                                 {"casa_velha", 0.85, 0, {7.5f, 0.1f, 0}, kQuarter},
                                 {"casa_interior1", 1, 3.5},
                                 {"militar_hq", 1, 8},
                                 {"barracao", 1, 2.5},
                                 {"militar_baixo", 1, 6},
                                 {"militar_controle", 1, 7}};

}  // namespace

double Places::more_room(int style) const {
    if (style % 13 < 6) return 0;
    const ModelHouse& it = MODELS[style % 13 - 6];
    const Aabb box = b.prop_box(it.model);
    const Vec3 reach = glm::max(-box.min, box.max) - Prop::find(it.model)->size / 2.0f;
    return std::max({double(reach.x), double(reach.z), 0.0}) * it.scale;
}

void Places::casinha(Vec3 p, int style) {
    const int type = style % 13;
    double ground = -1e9;
    const double side = 6.5 + more_room(style), step = side / 4;
    for (double x = -side; x <= side; x += step)
        for (double z = -side; z <= side; z += step)
            ground = std::max(ground, b.terrain_height(p + Vec3(x, 0, z)));
    p.y = float(ground);
    const double yaw = _house_yaw(p, b.rng.real() * kTurn);

    if (type < 6) {
        _door_ramp(p, yaw, FRONTS[type]);
        Vec3 cat(1, 0, -1);
        const bool has_cat = b.rng.real() < 0.6;
        if (has_cat) {
            const double x = b.rng.real(-1.5, 1.5);
            const double z = b.rng.real(-1.5, 1.5);
            b.rng.next();
            cat = Vec3(x, 0, z);
        }
        cat.y = type == 2 ? 0.35f : 0.06f;
        if (has_cat || style % 2 == 0) b.cat_spots.push_back(place_in(p, yaw, cat));
    }
    if (style % 3 == 0) {
        const double x = type < 6 ? FRONTS[type] + 2.5 : 9;
        const double turned = b.rng.real() * kTurn;
        found.critters.push_back({"cachorro", place_in(p, yaw, Vec3(x, 0, 1.5)), float(turned)});
    }
    if (type < 6)
        own_house(p, yaw, type);
    else
        model_house(p, yaw, type);
}

void Places::model_house(Vec3 p, double yaw, int type) {
    const ModelHouse& it = MODELS[type - 6];
    if (const Aabb box = b.prop_box(it.model); !box.empty()) _door_ramp(p, yaw, box.max.z * it.scale);
    if (it.reach > 0) {
        for (int x : {-1, 1})
            for (int z : {-1, 1})
                _chest_at(p, yaw, _inside_model(it.model, 1, Vec3(x * it.reach, 0.25, z * it.reach * 0.7)),
                          0);
        prop(b, it.model, p, yaw);
        return;
    }
    prop(b, it.model, p, yaw, it.scale);
    _chest_at(p, yaw, _inside_model(it.model, it.scale, it.chest), it.yaw);
}

void Places::own_house(Vec3 p, double yaw, int type) {
    const Vec3 turn{0, float(yaw), 0};
    auto at = [&](double x, double y, double z) { return place_in(p, yaw, Vec3(x, y, z)); };
    switch (type) {
        case 0: {  // of wood, with a porch
            building(b, p, {7, 3.2f, 6}, Map::WOOD, yaw, P::WOOD, {.pitched = true, .doors = 1});
            b.foundation(at(0, 0, 4.2), yaw, 7, 2.4, Map::WOOD.darkened(0.3f));
            b.box(at(0, 0.15, 4.2), {7, 0.3f, 2.4f}, Map::WOOD.darkened(0.2f), turn, P::WOOD);
            for (double x : {-3.2, 3.2}) b.box(at(x, 1.5, 5.2), {0.2f, 3, 0.2f}, Map::WOOD, turn, P::WOOD);
            b.visual_box(at(0, 3.1, 4.3), {7.4f, 0.15f, 2.8f}, Map::ROOF, {0.12f, float(yaw), 0}, P::ROOF);
            break;
        }
        case 1:  // of stone
            building(b, p, {8, 3.4f, 7}, Map::STONE, yaw, P::STONE, {.pitched = true, .doors = 1});
            b.box(at(3, 3.5, -2.6), {1, 4, 1}, Map::STONE.darkened(0.1f), turn, P::STONE);
            break;
        case 2: {  // a trailer
            building(b, p + Vec3(0, 0.3f, 0), {3.4f, 2.5f, 8}, {0.85f, 0.85f, 0.8f}, yaw, P::METAL,
                     {.plain = true,
                      .pitched = false,
                      .doors = 1,
                      .founded = false,
                      .finish = BuildingFinish::steel});
            b.visual_box(at(0, 0.75, 0), {3.42f, 0.3f, 8.02f}, {0.3f, 0.55f, 0.6f}, turn, P::PAINT);
            prop(b, "cama", at(0, 0.35, -2.6), yaw, 0.85);
            prop(b, "estante_aco", at(-1, 0.35, 0.4), yaw + kQuarter, 0.8);
            // Where the ground falls away.
            b.foundation(p, yaw, 3.8, 8, Map::CONCRETE.darkened(0.2f), P::CONCRETE);
            for (double x : {-1.72, 1.72})
                for (double z : {-2.0, 2.0})
                    b.visual_cylinder(at(x, 0.4, z), 0.4, 0.3, {0.08f, 0.08f, 0.08f},
                                      {0, float(yaw), float(kQuarter)}, P::by_color, 10);
            b.visual_box(at(2.4, 2.6, 0), {2.2f, 0.08f, 4}, {0.8f, 0.3f, 0.2f}, {0, float(yaw), -0.2f},
                         P::AWNING);
            const Vec3 beside = at(2.6, 0, -2.5);
            prop(b, "botijao", Vec3(beside.x, b.terrain_height(beside), beside.z), yaw);
            _chest_at(p, yaw, {0.75f, 0.45f, -0.6f}, -kQuarter);
            _loot_at(p, yaw, {0, 0.5f, 1.6f}, "arma");
            break;
        }
        case 3: {  // a metal shed
            building(b, p, {10, 5, 8}, {0.55f, 0.58f, 0.6f}, yaw, P::METAL, {.pitched = false, .doors = 2});
            const Vec3 beside = at(6.2, 0, 1);
            prop(b, "caixa_militar", Vec3(beside.x, b.terrain_height(beside), beside.z), yaw);
            break;
        }
        case 4: {  // behind a wall with a gate before the door
            const Color color = Map::WALL_COLORS[b.rng.u32() % 6];
            building(b, p, {8, 3.2f, 8}, color, yaw, P::PLASTER, {.pitched = false, .doors = 1});
            constexpr double s = 7.5;
            constexpr double walls[][4] = {
                {-s, -s, s, -s}, {s, -s, s, s}, {-s, s, -1.5, s}, {1.5, s, s, s}, {-s, -s, -s, s}};
            for (const auto& w : walls)
                b.wall_line(at(w[0], 0, w[1]), at(w[2], 0, w[3]), 1.6, 0.25, Map::CONCRETE, P::CONCRETE,
                            true);
            break;
        }
        default: {  // of two storeys, with a tank on the roof
            const Color color = Map::WALL_COLORS[b.rng.u32() % 6];
            building(b, p, {8, 6, 7}, color, yaw, P::PLASTER, {.pitched = false, .ladder = true});
            b.cylinder(at(2, 6, 2), 0.8, 1.2, {0.15f, 0.4f, 0.75f}, 10, P::PAINT);
        }
    }
}

// Towards ground that does not rise before the door, and towards the nearest road.
double Places::_house_yaw(Vec3 p, double preferred) const {
    Vec3 road(0);
    float nearest = 45;  // [m]
    for (const RoadLine& line : m.roads.road_lines())
        for (Vec3 point : line.pts)
            if (float far = flat_distance(point, p); far < nearest)
                nearest = far, road = normalise(flat(point - p));
    double best = 0, least = 1e30;
    for (int i = 0; i < 16; ++i) {
        const double angle = i * kTurn / 16;
        const Vec3 front(exact::sin(angle), 0, exact::cos(angle));
        auto rise = [&](double far) { return b.terrain_height(p + front * float(far)) - p.y; };
        const double bank = std::max({rise(6), rise(9), rise(12)}), drop = std::max(-rise(6), 0.0);
        double score =
            std::max(bank + 0.3, 0.0) * 10 + drop * 0.5 + (1 - exact::cos(angle - preferred)) * 0.3;
        if (road != Vec3(0)) score += (1 - double(glm::dot(front, road))) * 2;
        if (score < least) least = score, best = angle;
    }
    return best;
}

void Places::_door_ramp(Vec3 p, double yaw, double front) {
    auto below = [&](double z) { return p.y - b.terrain_height(place_in(p, yaw, Vec3(0, 0, z))); };
    double gap = below(front + 1.5);
    if (gap < 0.2) return;
    double length = std::max(2 * gap, 1.2);
    for (int i = 0; i < 3; ++i) {
        gap = std::max(below(front + length), 0.2);
        length = std::max(2 * gap, 1.2);
    }
    gap += 0.3;  // its foot sinks into the ground
    Vec3 foot = place_in(p, yaw, Vec3(0, 0, front + length));
    foot.y = float(p.y - gap);
    b.ramp(foot, 2.6, gap, length, Map::CONCRETE.darkened(0.1f), yaw);
}

Vec3 Places::_inside_model(std::string_view model, double scale, Vec3 v) const {
    const Aabb box = b.prop_box(model);
    if (box.empty()) return v;
    const Vec3 middle = box.center() * float(scale);
    const float hx = std::max(float(box.size().x * scale) / 2 - 1, 0.0f),
                hz = std::max(float(box.size().z * scale) / 2 - 1, 0.0f);
    return {std::clamp(v.x, middle.x - hx, middle.x + hx), v.y,
            std::clamp(v.z, middle.z - hz, middle.z + hz)};
}

}  // namespace game
