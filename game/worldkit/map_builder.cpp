// The builder's lists: materials by what they are, spots, and the hash of all records.
#include "game/worldkit/map_builder.h"

#include <algorithm>

#include "engine/base/hash.h"

namespace game {

// The grass gets a stream of its own, derived from the same seed: 1337 gives 41454. The spots are
// made at once, so records_hash can read them even if nothing was built.
MapBuilder::MapBuilder(uint64_t seed)
    : rng(seed), grass_rng(seed * 31 + 7), spots(std::make_shared<MapSpots>()) {}
MapBuilder::~MapBuilder() = default;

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
    // Compares colours exactly, so a shade that is off by a little matches no row and comes out
    // plain, unless it is one of WALL_COLORS.
    for (const Row& row : rows)
        if (row.color == color) return row.pattern;
    return std::ranges::find(WALL_COLORS, color) != std::end(WALL_COLORS) ? P::PLASTER : P::PLAIN;
}

// Returns the number of an equal material, or adds it and returns the new number. Parts store
// these numbers, so the list may only grow at its end; reordering it or taking one out would give
// parts the wrong look.
int MapBuilder::material_of(const MapMaterial& material) {
    // The newest first: what is built together is mostly made of the same.
    for (size_t i = materials.size(); i-- > 0;)
        if (materials[i] == material) return static_cast<int>(i);
    materials.push_back(material);
    return static_cast<int>(materials.size()) - 1;
}

// The pattern is settled before the search, so wood asked for by colour and wood asked for by
// pattern share one entry.
int MapBuilder::material_of(Color color, P pattern, bool curved) {
    return material_of({color, pattern == P::by_color ? pattern_for(color) : pattern, curved});
}

// Measured on the ground plane: height plays no part, so a point far above a zone is in it too. A
// point right on the edge is outside.
bool MapSpots::in_tall_grass(Vec3 point) const {
    return std::ranges::any_of(tall_grass_zones, [&](const GrassZone& zone) {
        return glm::length(Vec2(point.x, point.z) - zone.center) < zone.radius;
    });
}

namespace {

void add(StableHash& hash, const MapForm& form) { hash.add(int(form.kind)).add(form.size).add(form.number); }

// The shapes go in after the body's own marks and in the order they were added, so the same pieces
// in another order give another hash.
void add(StableHash& hash, const MapBody& body) {
    hash.add(body.at)
        .add(body.surface)
        .add(double(body.soft))
        .add(body.climb)
        .add(body.see_through)
        .add(body.terrain)
        .add(body.layer);
    for (const MapBody::Piece& piece : body.shapes) {
        add(hash, piece.form);
        hash.add(piece.at).add(piece.surface);
    }
}

void add(StableHash& hash, const MapSpots& spots) {
    for (const ChestSpot& it : spots.chest_spots)
        hash.add(it.pos).add(double(it.yaw)).add(it.inside).add(it.roof).add(it.rare).add(it.abrigo);
    for (const GroundLootSpot& it : spots.ground_loot_spots)
        hash.add(it.pos).add(it.kind).add(it.inside).add(it.abrigo);
    for (const LightSpot& it : spots.light_spots) hash.add(it.pos).add(it.kind);
    for (const FillSpot& it : spots.fill_spots) hash.add(it.pos).add(double(it.range));
    for (const GrassZone& it : spots.tall_grass_zones) hash.add(it.center).add(double(it.radius));
}

}  // namespace

// Two builds agree only if they wrote the same records in the same order. Even the order in which
// materials are first used counts, because parts are hashed with their material's number. A new
// field or list has no effect on the result until it is added here or in the helpers above. The
// generators and the marks for urban ground, footprints and passages are left out.
int64_t MapBuilder::records_hash() const {
    StableHash hash;
    for (const MapMaterial& it : materials)
        hash.add(it.color).add(int(it.pattern)).add(it.curved).add(it.glows).add(double(it.road_length));
    for (const MapMesh& it : meshes) hash.add(it.positions).add(it.normals).add(it.uv).add(it.indices);
    for (const MapPart& it : parts) {
        add(hash, it.form);
        hash.add(it.at).add(it.material).add(it.shadow);
    }
    for (const MapBody& it : bodies) add(hash, it);
    for (const MapText& it : texts) hash.add(it.text).add(it.at).add(double(it.pixel_size));
    for (const MapLight& it : lights)
        hash.add(it.at)
            .add(it.color)
            .add(double(it.energy))
            .add(double(it.range))
            .add(double(it.attenuation));
    add(hash, *spots);
    for (const BuiltHouse& it : built) hash.add(it.base).add(it.size).add(double(it.yaw));
    for (const NavLink& it : nav_links) hash.add(it.from).add(it.to);
    for (const InteriorSpot& it : interior_spots) hash.add(it.at).add(it.size);
    // The basis goes in as a transform with no offset, since the room's place is already covered
    // by its floor point.
    for (const RoomSpot& it : room_spots)
        hash.add(it.floor).add(Transform{it.basis, Vec3(0)}).add(double(it.width)).add(double(it.depth));
    for (const ZipRoof& it : zip_roofs)
        hash.add(it.pos).add(double(it.yaw)).add(double(it.w)).add(double(it.d)).add(double(it.roof_y));
    hash.add(cat_spots);
    return hash.value();
}

}  // namespace game
