// The builder's lists: materials by what they are, spots, and the hash of all records.
#include "game/worldkit/builder/map_builder.h"

#include <algorithm>

#include "engine/base/fields.h"
#include "engine/base/hash.h"
#include "engine/base/log.h"
#include "game/core/tables/props.h"
#include "game/worldkit/builder/world_fingerprint.h"

namespace game {

// The grass generator starts from a number derived from the seed: 4242 gives 131509. The spots are
// made here, so functions can write to them without asking whether they exist.
MapBuilder::MapBuilder(uint64_t seed)
    : rng(seed), grass_rng(seed * 31 + 7), spots(std::make_shared<MapSpots>()) {}

Pattern MapBuilder::pattern_for(Color color) {
    struct Row {
        Color color;
        P pattern;
    };
    static constexpr Row rows[] = {
        {GRASS, P::GRASS},    {CONCRETE, P::CONCRETE}, {GRAY, P::CONCRETE},  {ASPHALT, P::ASPHALT},
        {DIRT, P::DIRT},      {SAND, P::PLASTER},      {WALL_A, P::PLASTER}, {WALL_B, P::PLASTER},
        {WALL_C, P::PLASTER}, {WOOD, P::WOOD},         {ROOF, P::ROOF},      {BRICK, P::BRICK},
        {ROCK, P::ROCK},      {STONE, P::STONE},       {PAVING, P::PAVING},
    };
    // Colors must match exactly; a shade slightly off a palette color falls through to the line
    // below.
    for (const Row& row : rows)
        if (row.color == color) return row.pattern;
    return std::ranges::find(WALL_COLORS, color) != std::end(WALL_COLORS) ? P::PLASTER : P::PLAIN;
}

// Of what differs most; the rest is compared.
static int64_t fingerprint_of(const MapMaterial& it) {
    // Materials that differ only in something else, such as `curved`, share a fingerprint. Only
    // what equality also compares may go in here, or equal materials would be stored twice.
    return stable_hash(it.color, int(it.pattern), it.road_length, it.program);
}

// Gives the number of an equal material or adds a new one. The number is an index into
// `materials`, so entries must keep their places.
int MapBuilder::material_of(const MapMaterial& material) {
    const auto [first, last] = material_numbers_.equal_range(fingerprint_of(material));
    for (auto it = first; it != last; ++it)
        if (materials[size_t(it->second)] == material) return it->second;
    const int number = int(materials.size());
    material_numbers_.emplace(fingerprint_of(material), number);
    materials.push_back(material);
    return number;
}

int MapBuilder::material_of(Color color, P pattern, bool curved) {
    // The pattern is settled before the search, so a material asked for by color and one with the
    // same pattern named outright are one entry.
    return material_of({color, pattern == P::by_color ? pattern_for(color) : pattern, curved});
}

Aabb MapBuilder::prop_box(std::string_view id) const {
    // A measured box goes before the catalogue's, which only knows a size.
    if (auto found = measured.find(id); found != measured.end()) return found->second;
    const Prop* prop = Prop::find(id);
    if (!prop) {
        complain("The catalogue of props has no \"{}\"", id);
        return {};
    }
    // The box stands on its origin: a size of (2, 1, 4) reaches from (-1, 0, -2) to (1, 1, 2).
    Vec3 half(prop->size.x / 2, 0, prop->size.z / 2);
    return {-half, half + Vec3(0, prop->size.y, 0)};
}

void MapBuilder::_batch(std::string_view model, const Transform& at) {
    // The next free number is only stored if the model is new; then its name is added at just that
    // index.
    auto [number, added] = model_numbers_.try_emplace(std::string(model), int(models.size()));
    if (added) models.emplace_back(model);
    instances.push_back({number->second, at});
}

void MapBuilder::occluder_quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d) { occluders.push_back({a, b, c, d}); }

bool MapSpots::in_tall_grass(Vec3 point) const {
    return std::ranges::any_of(tall_grass_zones, [&](const GrassZone& zone) {
        // Height doesn't count, and a point exactly on the edge is outside.
        return glm::length(Vec2(point.x, point.z) - zone.center) < zone.radius;
    });
}

namespace {

// Hashes records by taking them apart down to values that StableHash knows. The order of the
// branches matters: each type goes to the first one that fits.
struct RecordHash {
    StableHash hash;

    template <class T>
    void add(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            hash.add(int(value));
        } else if constexpr (std::is_same_v<T, Mat3>) {
            hash.add(Transform{value, Vec3(0)});
        } else if constexpr (requires { typename T::allocator_type; } && !std::is_same_v<T, std::string>) {
            // The size goes first, so that {1, 2}, {3} and {1}, {2, 3} differ. Strings have an
            // allocator too, but are left to StableHash as a whole.
            hash.add(value.size());
            for (const auto& it : value) add(it);
        } else if constexpr (requires { value.valueless_by_exception(); }) {
            // The index tells apart two alternatives with the same contents.
            hash.add(value.index());
            std::visit([&](const auto& it) { add(it); }, value);
        } else if constexpr (requires { value.use_count(); }) {  // what is not there changes no hash
            if (value) add(*value);
        } else if constexpr (requires { hash.add(value); }) {
            hash.add(value);
        } else {
            // A struct is hashed field by field, each going through add() again.
            std::apply([&](const auto&... field) { (add(field), ...); }, fields_of(value));
        }
    }
};

}  // namespace

int64_t MapBuilder::records_hash() const {
    auto lists = std::tie(materials, meshes, parts, bodies, texts, lights, smokes, fogs, decals, props,
                          shells, scenery, models, instances, leaves, ground, grass, doors, ladders, ziplines,
                          ropes, panes, occluders, far_blocks, values, indoor, built, nav_links,
                          interior_spots, room_spots, zip_roofs, cat_spots);
    // A list added to MapRecords but not to the tie stops the build here, instead of being
    // silently left out of the hash.
    static_assert(std::tuple_size_v<decltype(lists)> == field_count<MapRecords, 64>(),
                  "name the new list above");
    RecordHash hash;
    std::apply([&](const auto&... list) { (hash.add(list), ...); }, lists);
    // The spots are not one of the MapRecords, so they are added by themselves.
    hash.add(*spots);
    return hash.hash.value();
}

int64_t world_fingerprint(const MapBuilder& b) {
    RecordHash hash;
    // The generator's state also shows that two builds drew differently when their records happen
    // to agree.
    hash.add(b.rng.state());
    // Grass and other things merely to be seen are left out, so builds with different grass
    // settings can still agree. Of the ground only the heights count, not the tints.
    auto solid = std::tie(b.bodies, b.meshes, b.props, b.ground.heights, b.doors, b.ladders, b.ziplines,
                          b.ropes, b.panes);
    std::apply([&](const auto&... list) { (hash.add(list), ...); }, solid);
    return hash.hash.value();
}

}  // namespace game
