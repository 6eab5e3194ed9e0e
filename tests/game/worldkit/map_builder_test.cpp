/*
 * Exercises the records that a MapBuilder gathers before a scene exists: bodies, parts, meshes,
 * materials, props and the grids of footprints and paving. Each test fills a fresh builder through
 * a few of its calls and reads its lists straight away, so no game or physics is needed. The later
 * tests compare whole builders by two sums: records_hash() takes in what is only seen, while
 * world_fingerprint() must agree between machines whose settings differ.
 */
#include "game/worldkit/builder/map_builder.h"

#include <gtest/gtest.h>

#include <set>

#include "game/maps/arena.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/world_fingerprint.h"

namespace game {
namespace {

using P = MapBuilder::P;

TEST(MapBuilder, BoxesAreMarkedByWhatTheyLookLike) {
    // Wood lets bullets through only while its thinnest side is under half a metre: 0.4 gives 0.7,
    // 0.5 gives 1. A pattern that is given outright beats the color, so red boxes can be wood and
    // wooden color can be mere paint.
    struct Case {
        Color color;
        Vec3 size;
        P pattern;
        std::string_view surface;
        float soft;
    } const cases[] = {
        {MapBuilder::WOOD, {0.4f, 2, 1}, P::by_color, "madeira", 0.7f},
        {MapBuilder::WOOD, {0.5f, 2, 1}, P::by_color, "madeira", 1},
        {MapBuilder::WOOD.darkened(0.1f), {0.4f, 2, 1}, P::by_color, "", 1},
        {MapBuilder::RED, {1, 2, 0.1f}, P::WOOD, "madeira", 0.7f},
        {MapBuilder::RED, {1, 2, 0.1f}, P::METAL, "metal", 1},
        {MapBuilder::WOOD, {1, 2, 0.1f}, P::PAINT, "", 1},
    };
    MapBuilder b;
    for (const Case& c : cases) {
        const MapBody& body = b.box({0, 1, 0}, c.size, c.color, Vec3(0), c.pattern);
        EXPECT_EQ(body.surface, c.surface);
        EXPECT_EQ(body.soft, c.soft);
    }
    // The first case asked for by_color; the material holds the pattern that this led to, not the
    // request.
    EXPECT_EQ(b.materials[0].pattern, P::WOOD);
}

TEST(MapBuilder, PatternsOfThePalette) {
    EXPECT_EQ(MapBuilder::pattern_for(MapBuilder::GRAY), P::CONCRETE);
    // Palette colors are matched closely: concrete darkened by as little as 0.05 is no longer
    // concrete.
    EXPECT_EQ(MapBuilder::pattern_for(MapBuilder::CONCRETE.darkened(0.05f)), P::PLAIN);
    EXPECT_EQ(MapBuilder::pattern_for({0.94f, 0.66f, 0.55f}), P::PLASTER);
}

TEST(MapBuilder, RampsRiseAheadOfTheirStart) {
    MapBuilder b;
    b.ramp({2, 1, 3}, 2, 3, 4, MapBuilder::CONCRETE, kPi / 2);  // a quarter turn to the left: toward -x
    // The ramp climbs 3 over a run of 4, so its slab is 5 long and the far end lies 2.5 from the
    // middle along local -z. From the start (2, 1, 3) that is 4 toward -x and 3 up: (-2, 4, 3).
    Vec3 far_end = b.bodies[0].at(Vec3(0, 0, -2.5f));
    EXPECT_NEAR(far_end.x, -2, 1e-4);
    EXPECT_NEAR(far_end.y, 4, 1e-4);
    EXPECT_NEAR(far_end.z, 3, 1e-4);
}

TEST(MapBuilder, WallsWithCopings) {
    MapBuilder b;
    b.wall_line({0, 0, 0}, {0, 0, 10}, 1.2, 0.5, MapBuilder::GRAY);
    EXPECT_EQ(b.parts.size(), 1u);
    // A tenth of a metre more brings two further parts besides the wall itself, hence 1 + 3 in
    // all.
    b.wall_line({0, 0, 0}, {0, 0, 10}, 1.3, 0.5, MapBuilder::GRAY);
    EXPECT_EQ(b.parts.size(), 4u);

    MapBuilder hill;
    hill.ground_height = [](Vec3 p) { return p.z * 0.1; };
    hill.wall_line({0, 0, 0}, {0, 0, 10}, 2, 0.3, MapBuilder::GRAY, P::by_color, true);
    // On a slope the 10 m are cut into four steps of 2.5 m, so that each stands level at its own
    // height.
    ASSERT_EQ(hill.bodies.size(), 4u);
    const MapBody& last = hill.bodies.back();
    Vec3 size = last.shapes[0].form.size;
    // The extra 0.02 makes neighbouring steps overlap a little.
    EXPECT_NEAR(size.z, 2.52, 1e-5);
    EXPECT_NEAR(last.at.origin.y - size.y / 2, 0.75 - 0.4, 1e-5);  // into the ground
    // The last step runs from z = 7.5 to 10, where the ground rises from 0.75 to 1. Its top is 2
    // above the middle of that rise, 0.875, while its foot is measured from the lower end.
    EXPECT_NEAR(last.at.origin.y + size.y / 2, 0.75 + 2 + 0.125, 1e-5);
}

TEST(MapBuilder, PlinthsFillTheGapToTheGround) {
    MapBuilder b;
    b.ground_height = [](Vec3 p) { return p.x < -1.9f ? -0.5 : -0.1; };
    b.foundation({5, 0, 0}, 0, 4, 4, MapBuilder::CONCRETE);
    // Here the ground is 0.1 below the floor everywhere, too small a gap to need a plinth.
    EXPECT_TRUE(b.bodies.empty());
    b.foundation({0, 0, 0}, 0, 4, 4, MapBuilder::CONCRETE);
    ASSERT_EQ(b.bodies.size(), 1u);
    float height = b.bodies[0].shapes[0].form.size.y;
    // The edge at x = -2 lies over the drop to -0.5. From 0.02 the plinth reaches down to -0.88,
    // well into the lowest ground under it.
    EXPECT_NEAR(height, 0.9, 1e-5);
    EXPECT_NEAR(b.bodies[0].at.origin.y + height / 2, 0.02, 1e-5);
    EXPECT_EQ(b.materials[0].pattern, P::STONE);
}

TEST(MapBuilder, RoadRibbonsKeepTheirWidthRoundBends) {
    MapBuilder b;
    std::vector<Vec3> bend{{0, 5, 0}, {0, 5, -10}, {10, 5, -10}};
    b.road_strip(std::span(bend).first(1), 4, MapBuilder::ASPHALT);
    // One point has no direction, so no ribbon comes of it.
    EXPECT_TRUE(b.meshes.empty());
    b.road_strip(bend, 4, MapBuilder::ASPHALT);
    ASSERT_EQ(b.meshes.size(), 1u);
    const MapMesh& mesh = b.meshes[0];
    // Vertices 2 and 3 are the pair at the corner. Across a right angle the cut is longer by the
    // root of two, about 5.66, which keeps both arms 4 wide.
    EXPECT_NEAR(glm::length(mesh.positions[2] - mesh.positions[3]), 4 * std::sqrt(2.0f), 1e-4);
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {  // all of it is seen from above
        Vec3 p[3];
        for (size_t k = 0; k < 3; ++k) p[k] = mesh.positions[mesh.indices[i + k]];
        EXPECT_LT(glm::cross(p[1] - p[0], p[2] - p[0]).y, 0);
    }
    std::vector<Vec3> straight;
    for (int i = 0; i < 30; ++i) straight.push_back({0, 0, float(i)});
    b.road_strip(straight, 4, MapBuilder::ASPHALT);
    ASSERT_EQ(b.meshes.size(), 3u);
    // 30 points make 29 stretches of two triangles each. The long road is split into two meshes,
    // and the stretch at the seam must be neither lost nor doubled.
    EXPECT_EQ(b.meshes[1].indices.size() + b.meshes[2].indices.size(), 29u * 6);
}

TEST(MapBuilder, GridsOfTheGroundHoldOnBothSidesOfTheOrigin) {
    // Rounding toward zero would give the cells on both sides of an axis the same index, so
    // everything is tried with negative and positive places.
    for (float side : {-1.0f, 1.0f}) {
        MapBuilder b;
        Vec3 base(side * 30, 0, side * 50);
        b._mark_footprint(base, from_yaw(0.5f), {-4, 0, -3}, {4, 0, 3});
        EXPECT_TRUE(b.in_footprint(base));
        EXPECT_FALSE(b.in_footprint(base + Vec3(0, 0, 8)));
        // 8 m from the middle is outside the turned footprint but still within the margin that
        // counts as urban.
        EXPECT_TRUE(b.near_urban(base + Vec3(0, 0, 8)));
        EXPECT_FALSE(b.near_urban(base + Vec3(0, 0, 20)));
        EXPECT_FALSE(b.in_footprint(-base));

        MapBuilder paved;
        paved.plane(base, {6, 6}, MapBuilder::PAVING);
        EXPECT_TRUE(paved.near_urban(base + Vec3(5, 0, 0)));
        EXPECT_FALSE(paved.near_urban(base + Vec3(20, 0, 0)));
    }
    MapBuilder b;
    b.plane({0, 0, 0}, {6, 6}, MapBuilder::PAVING.darkened(0.1f));
    // Only the exact paving color marks its surroundings; a darker shade does not.
    EXPECT_FALSE(b.near_urban({0, 0, 0}));
}

TEST(MapBuilder, TheHashSeesEveryKindOfRecord) {
    std::set<int64_t> hashes;
    MapBuilder b;
    // True only if the sum was not seen before, so each change must differ from all earlier states
    // and not just from the last.
    auto differs = [&] { return hashes.insert(b.records_hash()).second; };
    EXPECT_TRUE(differs());
    EXPECT_FALSE(differs());
    MapProp& prop = b.props.emplace_back();
    EXPECT_TRUE(differs());
    prop.recolour.push_back({"Pintura", Color{1, 0, 0}});
    EXPECT_TRUE(differs());
    prop.recolour[0].value = Color{1, 0, 0.1f};
    EXPECT_TRUE(differs());
    b.doors.push_back({});
    EXPECT_TRUE(differs());
    b.doors[0].style = 2;
    EXPECT_TRUE(differs());
    // The spots hang on a pointer, yet their content has to count too.
    b.spots->chest_spots.push_back({});
    EXPECT_TRUE(differs());
    b.grass.push_back({MapGrass::Kind::tall, {1, 2}, {MapTuft{.yaw = 7}}});
    EXPECT_TRUE(differs());
    b.grass[0].tufts[0].yaw = 8;
    EXPECT_TRUE(differs());
}

TEST(MapBuilder, MachinesWithOtherSettingsBuildTheSameSolidWorld) {
    auto build = [](MapBuilder& b) {
        Arena arena(b);
        for (const ArenaStep& step : VILLAGE) step.build(arena);
        grass_field(b, 20, {});
        return world_fingerprint(b);
    };
    MapBuilder full(4242), light(4242), other(4243);
    full.grass_setting = 3;
    light.grass_setting = 0;
    light.leve = true;
    const int64_t fingerprint = build(full);
    // Grass and the light mode change what is drawn, not what is solid; the sums of all records
    // therefore differ below while this one agrees.
    EXPECT_EQ(build(light), fingerprint);
    EXPECT_NE(full.records_hash(), light.records_hash());
    EXPECT_NE(build(other), fingerprint);
    // A single centimetre on one body is enough to tell two worlds apart.
    full.bodies.back().at.origin.x += 0.01f;
    EXPECT_NE(world_fingerprint(full), fingerprint);
}

TEST(MapBuilder, PropsKeepClearOfDoors) {
    MapBuilder b;
    b._add_passage({-4.1f, 0, -0.1f});  // beside the border of a cell
    EXPECT_NEAR(b._off_passage({-3.1f, 0, -0.1f}).x, -2.6, 1e-5);
    // Exactly on the passage there is no direction to be pushed in, so +x is taken; the distance
    // is 1.5 as in the line above.
    EXPECT_NEAR(b._off_passage({-4.1f, 0, -0.1f}).x, -2.6, 1e-5);
    // Something 2 m above the passage is not in its way and stays put.
    EXPECT_EQ(b._off_passage({-3.1f, 2, -0.1f}), Vec3(-3.1f, 2, -0.1f));
}

}  // namespace
}  // namespace game
