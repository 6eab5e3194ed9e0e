// What lies between the island's named places, on its real ground.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/files/file_tree.h"
#include "game/maps/island/outback.h"
#include "game/maps/played/island_images.h"
#include "game/worldkit/builder/terrain.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

struct Ground {  // the island with nothing but its ground
    Island island;
    MapBuilder b{20261019};
    LandBuild build{b, island};
    Found found;
    Places places{b, island, found};

    Ground() : island(images()) {
        _pick_bunkers(b, island);
        build.room.changed();
        terrain(
            b, island.ground, 3.5, island.wall + 4, [&](Vec3 p) { return island._height_at(p); },
            [&](Vec3 p, Vec3 normal) { return island._terrain_tint(p, normal); });
    }
    static IslandImages images() {
        Files::mount(pack_folder());
        IslandImages images = read_island_images();
        Files::unmount_all();
        return images;
    }
};

// The highest solid top under p that one reaches from `from` [m] by a step, or the ground.
double floor_under(const MapBuilder& b, size_t first_body, Vec3 p, double from) {
    double top = b.terrain_height(p);
    for (size_t i = first_body; i < b.bodies.size(); ++i)
        for (const MapBody::Piece& piece : b.bodies[i].shapes) {
            const Transform at = b.bodies[i].at * piece.at;
            const Vec3 up = at.basis[1], half = piece.form.size * 0.5f;
            if (piece.form.kind != MapForm::Kind::box || up.y < 0.8f) continue;
            const Vec3 face = at.origin + up * half.y;  // its upper face, and where it is over p
            const double h = face.y - ((p.x - face.x) * up.x + (p.z - face.z) * up.z) / up.y;
            const Vec3 local = glm::transpose(at.basis) * (Vec3(p.x, h, p.z) - at.origin);
            if (std::abs(local.x) <= half.x && std::abs(local.z) <= half.z && h <= from + 1.5)
                top = std::max(top, h);
        }
    return top;
}

TEST(IslandOutback, EveryRoadCanBeWalkedFromEndToEnd) {
    Ground it;
    const size_t first = it.b.bodies.size();
    it.build.bridges();
    EXPECT_GE(it.build.bridge_spans.size(), 2u);
    for (size_t k = 0; k < it.island.roads.road_lines().size(); ++k) {
        const RoadLine& line = it.island.roads.road_lines()[k];
        double before = floor_under(it.b, first, line.pts.front(), 1);
        for (double s = 0; s < line.len; s += 0.25) {
            const Vec3 p = Roads::line_sample(line, s).point;
            const double h = floor_under(it.b, first, p, before);
            EXPECT_LT(std::abs(h - before), 0.38) << fmt::format("road {} at {:.0f}, {:.0f}", k, p.x, p.z);
            EXPECT_GT(h, River::WATER_Y) << fmt::format("road {} under water at {:.0f}, {:.0f}", k, p.x, p.z);
            before = h;
        }
    }
}

TEST(IslandOutback, HasItsBunkersHousesAndShelters) {
    Ground it;
    ASSERT_EQ(it.island.bunkers.size(), 2u);
    EXPECT_EQ(flat(it.island.bunkers[0].center), Vec3(-338.5f, 0, -384));
    EXPECT_EQ(flat(it.island.bunkers[1].center), Vec3(-58.5f, 0, -307));
    for (const Bunker& bunker : it.island.bunkers) {
        _bunker(it.b, bunker);
        EXPECT_NEAR(it.b.terrain_height(bunker.center), bunker.ground - 4.5, 0.05);
        const Vec3 ramp = bunker.center + from_yaw_front(bunker.yaw) * 18.5f;
        EXPECT_NEAR(it.b.terrain_height(ramp), bunker.ground, 0.3);
    }
    _houses(it.build, it.places);
    EXPECT_EQ(it.island.houses.size(), 9u);
    for (Vec3 house : it.island.houses)
        EXPECT_GE(it.island.roads.road_dist(house), 8)
            << fmt::format("house at {:.0f}, {:.0f}", house.x, house.z);
    const uint64_t state = it.b.rng.state();
    _road_shelters(it.build);
    _bus_network(it.build), _decor_pacote2(it.build, it.island), _zip_towers(it.b);
    EXPECT_EQ(it.b.rng.state(), state);  // they shift nothing that is built after them
    EXPECT_GT(it.island.shelters.size(), 20u);
}

}  // namespace
}  // namespace game
