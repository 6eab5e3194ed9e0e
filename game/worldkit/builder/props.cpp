#include "game/worldkit/builder/props.h"

#include <algorithm>

#include "engine/base/hash.h"
#include "game/core/tables/props.h"

namespace game {
namespace {

using Names = std::span<const std::string_view>;

constexpr std::string_view kContainers[] = {"conteiner_a", "conteiner_b", "conteiner_c", "conteiner_d"};
constexpr std::string_view kCars[] = {"broken_car", "broken_car", "car_carcaca",   "car_cherokee",
                                      "car_lada",   "car_van",    "car_queimados", "car_policia"};
constexpr std::string_view METAL_PROPS[] = {
    "conteiner",     "container",   "dumpster",    "cacamba",  "ind_tanque", "ind_tubo",
    "ind_tubulacao", "ind_suporte", "ind_gerador", "barril",   "barrel",     "gerador",
    "carcaca",       "van",         "lada",        "cherokee", "policia",    "carros_"};
constexpr std::string_view WOOD_PROPS[] = {"pallet",        "crate",   "caixote", "barril_vinho",
                                           "banco_madeira", "celeiro", "mesa_",   "ind_hangar_madeira"};
constexpr std::string_view OLD_TRASH[] = {"lixeira", "lixeira_grande", "dumpster", "ind_cacamba"};
constexpr std::string_view OLD_CONTAINERS[] = {"shipping_container_structure", "ind_conteiner"};
constexpr std::string_view BINS[] = {"lixeira_a", "lixeira_b"};
constexpr std::string_view CLUTTER[] = {
    "crate",          "cardboard_boxes_2", "cardboard_boxes_3", "exploding_barrel", "pallet",
    "tires",          "gas_tank",          "barrier_single",    "traffic_cone",     "dumpster",
    "lixeira_grande", "barril_metal",      "barreira_arame"};
constexpr std::string_view LONG_THINGS[] = {"varal_",     "conteiner_",   "mesa_madeira", "coberto_",
                                            "toco",       "tronco_caido", "fardo_feno",   "car_",
                                            "broken_car", "blindado",     "onibus_"};
constexpr double kSackLength = 3.16;  // [m] of the model

struct Lamp {
    std::string_view id;
    double height;                    // [m] of its light
    std::string_view spot = "poste";  // "lanternas": two, to its sides
};
constexpr Lamp LAMP_H[] = {{"poste_madeira", 8.8},
                           {"poste_duplo", 4.68, "lanternas"},
                           {"poste_gotico", 4.13},
                           {"poste_cidade", 7, "lanternas"}};

bool one_of(Names names, std::string_view name) { return std::ranges::find(names, name) != names.end(); }
bool contains_one(Names words, std::string_view name) {
    return std::ranges::any_of(
        words, [&](std::string_view word) { return name.find(word) != std::string_view::npos; });
}

std::string_view replaced(const MapBuilder& b, std::string_view name, Vec3 at) {
    if (one_of(OLD_TRASH, name)) return b.in_footprint(at) ? "lixeira_casa" : _pick_by_place(BINS, at);
    if (one_of(OLD_CONTAINERS, name)) return _pick_by_place(CONTAINERS, at);
    return name;
}

// What stands outside before a door is not pushed into the wall beside it.
Vec3 off_passage(const MapBuilder& b, Vec3 position) {
    const Vec3 aside = b._off_passage(position);
    if (aside == position || b.in_footprint(position) || !b.in_footprint(aside)) return aside;
    for (const float turn : {1, -1, 2, -2, 3, -3, 4}) {
        const Vec3 other = position + from_yaw(turn * kPi / 4) * ((aside - position) * 1.5f);
        if (!b.in_footprint(other) && b._off_passage(other) == other) return other;
    }
    return aside;
}

// What is long lies along the slope under it. A stump stands upright in the ground.
Transform along_ground(const MapBuilder& b, const Transform& at, Vec3 size, bool upright) {
    constexpr float kFeet = 0.4f;  // of its size, from the middle
    auto ground = [&](float x, float z) {
        const Vec3 p = at(Vec3(x * size.x, 0, z * size.z));
        return Vec3(p.x, b.terrain_height(p), p.z);
    };
    const Vec3 left = ground(-kFeet, 0), right = ground(kFeet, 0), back = ground(0, -kFeet),
               front = ground(0, kFeet);
    if (upright) {
        const float low = std::min({left.y, right.y, back.y, front.y, at.origin.y});
        return {at.basis, Vec3(at.origin.x, low, at.origin.z)};
    }
    const Vec3 ahead = normalise(front - back), up = normalise(glm::cross(ahead, right - left));
    const double middle = b.terrain_height(at.origin),
                 ends = (double(left.y) + right.y + back.y + front.y) / 4;
    return {Mat3(glm::cross(up, ahead), up, ahead), at.origin + Vec3(0, std::min(ends - middle, 0.0), 0)};
}

// Models from different hands fit together only near their own size; rocks are what they are made.
double allowed_scale(const Prop* row, std::string_view name, double scale) {
    return !row || row->file.empty() || name.starts_with("rocha") ? scale : std::clamp(scale, 0.85, 1.15);
}

void mark(MapProp& it, const Prop* row) {
    std::string_view name = it.id;
    it.climb = name.starts_with("rocha") || name.starts_with("ruina_pedra") || name.starts_with("rock");
    if (row) it.soft = row->soft;
    if (contains_one(METAL_PROPS, name)) it.surface = "metal";
    if (contains_one(WOOD_PROPS, name)) it.surface = "madeira";
}

void mark_lamp(MapBuilder& b, const MapProp& it) {
    auto mark = [&](double height, std::string_view kind) {
        b.spots->light_spots.push_back({it.at.origin + Vec3(0, height, 0), kind});
    };
    if (it.id == "street_light") mark(4.2 * it.scale - 0.35, "poste");
    auto lamp = std::ranges::find(LAMP_H, it.id, &Lamp::id);
    if (lamp != std::end(LAMP_H)) mark(lamp->height * it.scale, lamp->spot);
}

}  // namespace

const Names CONTAINERS = kContainers, CARS = kCars;

std::string_view _pick_by_place(Names names, Vec3 p) {
    int64_t hash = stable_hash(IVec3(round_i(p.x * 4.0), round_i(p.y * 4.0), round_i(p.z * 4.0)));
    return names[static_cast<size_t>(hash) % names.size()];
}

MapProp& prop(MapBuilder& b, std::string_view name, Vec3 position, double yaw, double scale, bool collide,
              std::vector<MapParameter> recolour) {
    name = replaced(b, name, position);
    const Prop* row = Prop::find(name);
    bool house = row && row->is_building();
    if (collide && !house) position = off_passage(b, position);

    MapProp& it = b.props.emplace_back();
    it.id = name;
    it.at = {from_yaw(static_cast<float>(yaw)), position};
    it.scale = static_cast<float>(allowed_scale(row, name, scale));
    it.collide = collide;
    it.recolour = std::move(recolour);
    constexpr double kSunk = 0.35, kRaised = 0.04;  // [m] what lies higher lies on something
    if (std::ranges::any_of(LONG_THINGS, [&](std::string_view word) { return name.starts_with(word); }) &&
        position.y > b.terrain_height(position) - kSunk && position.y < b.terrain_height(position) + kRaised)
        it.at = along_ground(b, it.at, b.prop_box(name).size() * it.scale, name == "toco");
    mark(it, row);
    mark_lamp(b, it);
    if (house) {
        Aabb box = b.prop_box(name);
        box = {box.min * it.scale, box.max * it.scale};
        b._mark_footprint(position, it.at.basis, box.min, box.max);
        b.foundation(position, yaw, box, MapBuilder::CONCRETE.darkened(0.25f));
    }
    return it;
}

MapProp& prop_centered(MapBuilder& b, std::string_view name, Vec3 center, double yaw, double scale,
                       bool collide) {
    Aabb box = b.prop_box(name);
    if (!box.empty()) {
        float size = static_cast<float>(std::clamp(scale, 0.85, 1.15));
        center -= flat(from_yaw(static_cast<float>(yaw)) * (box.center() * size));
    }
    return prop(b, name, center, yaw, scale, collide);
}

void rock(MapBuilder& b, Vec3 position, double size) {
    constexpr std::string_view models[] = {"rocha_b", "rocha_c", "rocha_a"};
    uint32_t which = b.rng.u32() % 3;
    double scales[3];
    scales[0] = b.rng.real(0.9, 1.5);
    scales[1] = b.rng.real(0.8, 1.3);
    scales[2] = b.rng.real(1.0, 1.7);
    double scale = size * scales[which];
    double yaw = b.rng.real(0, 2 * kPi);
    prop(b, models[which], position - Vec3(0, 0.1 * scale, 0), yaw, scale);
}

void car(MapBuilder& b, Vec3 position, double yaw, Color) {
    prop(b, CARS[b.rng.u32() % CARS.size()], position, yaw, 0.85);
}

void container(MapBuilder& b, Vec3 position, double yaw, Color, int stacked) {
    b.rng.next();  // once chose its colour; what follows must stay where it is
    position.y += static_cast<float>(stacked) * CONTAINER_SIZE.y;
    prop(b, _pick_by_place(CONTAINERS, position), position, yaw);
}

void sandbags(MapBuilder& b, Vec3 position, double yaw, double length) {
    prop(b, "sack_trench", position, yaw, length / kSackLength);
}

// Whether some other thing stands there already.
static bool is_taken(const MapBuilder& b, Vec3 position) {
    constexpr float kNear = 9, kRoom = 0.6f;  // [m]
    return std::ranges::any_of(b.props, [&](const MapProp& it) {
        if (flat_distance(it.at.origin, position) > kNear) return false;
        const Vec3 inside = glm::transpose(it.at.basis) * (position - it.at.origin);
        const Aabb box = b.prop_box(it.id);
        return !box.empty() && inside.x > box.min.x * it.scale - kRoom &&
               inside.x < box.max.x * it.scale + kRoom && inside.z > box.min.z * it.scale - kRoom &&
               inside.z < box.max.z * it.scale + kRoom;
    });
}

void clutter(MapBuilder& b, Vec3 position) {
    if (b.in_footprint(position)) return;
    std::string_view name = CLUTTER[b.rng.u32() % std::size(CLUTTER)];
    double yaw = b.rng.real(0, 2 * kPi);
    if (b.near_urban(position) && !is_taken(b, position))
        prop(b, name, position, yaw, name == "crate" ? 1.4 : 1);
}

void _climber(MapBuilder& b, const Transform& building, double side_yaw, double u, double away, double height,
              double spread) {
    const Transform wall = building * Transform{from_yaw(static_cast<float>(side_yaw)), Vec3(0)};
    Rng& rng = b.rng;
    MapLeaves ivy{"hera", {}, wall.basis[2], {0.55f, 0.85f}},
        flowers{"flor", {}, wall.basis[2], {0.4f, 0.6f}};
    // A leaf and, by chance, a flower before it.
    auto grow = [&](double x, double y, double z, double chance, double lowest, double highest) {
        ivy.points.push_back(wall(Vec3(x, y, z)));
        if (chance <= 0 || rng.real() >= chance) return;
        double aside = rng.real(-0.2, 0.2);
        double up = rng.real(lowest, highest);
        flowers.points.push_back(wall(Vec3(x + aside, y + up, z + 0.12)));
    };
    int leaves = trunc_i(height * 6);
    for (int i = 0; i < leaves; ++i) {
        double t = double(i) / leaves;
        double x = u + rng.real(-0.45, 0.45) * (0.4 + t);
        double z = away + 0.18 + rng.real() * 0.2;
        grow(x, t * height, z, t > 0.3 ? 0.55 : 0, -0.2, 0.2);
    }
    leaves = trunc_i(std::abs(spread) * 6);
    for (int i = 0; i < leaves; ++i) {
        double t = double(i) / leaves;
        double y = height - rng.real(0, 0.9) * (1 - 0.5 * t);
        double z = away + 0.2 + rng.real() * 0.15;
        grow(u + spread * t, y, z, 0.7, -0.35, 0.1);
    }
    for (MapLeaves* it : {&ivy, &flowers}) {
        if (it->points.empty()) continue;
        it->seed = rng.u32();
        b.leaves.push_back(std::move(*it));
    }
}

void _decorate_walls(MapBuilder& b, const WallsToDecorate& w) {
    const double top = w.storeys * w.storey_height;
    for (int side = 0; side < 4; ++side) {  // +z, -z, +x, -x
        const int64_t h = stable_hash(w.hash, side);
        const bool along_x = side < 2;
        const double wide = along_x ? w.width : w.depth, away = (along_x ? w.depth : w.width) / 2 + 0.035;
        const float sign = side % 2 ? -1 : 1;
        const Vec3 out = along_x ? Vec3(0, 0, sign) : Vec3(sign, 0, 0),
                   right = along_x ? Vec3(sign, 0, 0) : Vec3(0, 0, -sign);
        if (wide < 3) continue;
        auto put = [&](double u, double y, double sx, double sy, int64_t picture) {
            Vec3 middle = out * static_cast<float>(away) + right * static_cast<float>(u) + Vec3(0, y, 0);
            b.decals.push_back({w.place(middle), w.place.basis * right * static_cast<float>(sx / 2),
                                Vec3(0, sy / 2, 0), w.place.basis * out, static_cast<int>(picture)});
        };
        const double hand = h % 2 == 0 ? -1 : 1;
        if (h % 3 != 0) put(lerp(-0.35 * wide, 0.35 * wide, double(h % 97) / 96), top - 0.85, 1.8, 1.5, 2);
        if (h / 3 % 2 == 0)
            put(lerp(-0.3 * wide, 0.3 * wide, double(h % 53) / 52), 0.55, std::min(wide / 2, 3.0), 1.1, 3);
        if (h / 7 % 5 < 1 + trunc_i(w.damage * 6))
            put(hand * (wide / 2 - 0.75), std::clamp(top * 0.55, 1.2, std::max(1.2, top - 1)), 1.3, 1.3,
                h / 11 % 2);
        if (wide >= 6 && h / 13 % (w.favela ? 3 : 6) == 0)
            put(hand * 0.27 * wide, 0.5, 2.2, 0.75, 4 + h / 17 % 2);
        else if (wide >= 5 && h / 19 % 7 == 0 && w.damage < 0.5)
            put(hand * (wide / 2 - 0.7), 1.65, 0.85, 0.85, 6 + h / 23 % 2);
    }
}

}  // namespace game
