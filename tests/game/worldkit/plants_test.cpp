// Trees and grass: their shapes, and what of them is solid, hides and stops bullets.
#include <gtest/gtest.h>

#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/tree_gen.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

constexpr std::string_view kKinds[] = {"pinheiro", "alta", "arbusto", "queimada",
                                       "queimado", "seco", "seca",    "larga"};

// A trunk that is inside out shows its far side.
TEST(Trees, WoodIsSeenFromOutside) {
    // Faces are wound clockwise from outside, so the cross product of two edges points into the
    // wood. Where it agrees with the vertex normals instead, the triangle is inside out.
    for (std::string_view kind : kKinds) {
        const MapMesh& bark = TreeGen::info(TreeGen::model_name(kind, 2)).bark;
        ASSERT_FALSE(bark.indices.empty()) << kind;
        int wrong = 0;
        for (size_t i = 0; i < bark.indices.size(); i += 3) {
            const uint32_t a = bark.indices[i], b = bark.indices[i + 1], c = bark.indices[i + 2];
            const Vec3 back =
                glm::cross(bark.positions[b] - bark.positions[a], bark.positions[c] - bark.positions[a]);
            // The small limit leaves out triangles with next to no area, whose direction is only
            // rounding noise.
            wrong += glm::dot(back, bark.normals[a] + bark.normals[b] + bark.normals[c]) > 1e-6f;
        }
        // Fewer than one in fifty may be wrong: of 1000 triangles, 19 pass and 20 do not.
        EXPECT_LT(wrong * 50, int(bark.indices.size() / 3)) << kind;  // bends tighter than the wood fold
        // Has leaves exactly when it is not bare, checked both ways.
        EXPECT_EQ(TreeGen::info(TreeGen::model_name(kind, 2)).leaves.mesh.indices.empty(),
                  TreeGen::is_bare(kind))
            << kind;
    }
}

TEST(Trees, OnlyLeavesHideAndStopBullets) {
    struct Case {
        std::string_view kind;
        size_t bodies;
    };
    // A tree with leaves makes three bodies in a fixed order: the trunk, the crown that hides and
    // the core that stops bullets. A bare one has the trunk alone.
    for (const Case& it :
         {Case{"pinheiro", 3}, Case{"alta", 3}, Case{"cha", 3}, Case{"seco", 1}, Case{"queimada", 1}}) {
        MapBuilder b(7);
        tree(b, {3, 0, -4}, 1.2, it.kind);
        ASSERT_EQ(b.bodies.size(), it.bodies) << it.kind;
        EXPECT_EQ(b.bodies[0].layer, MapBuilder::SOLID_LAYER);
        // The other two entries do not exist for a bare tree and must not be read.
        if (it.bodies == 1) continue;
        EXPECT_EQ(b.bodies[1].layer, MapBuilder::COVER_LAYER);
        EXPECT_EQ(b.bodies[2].layer, MapBuilder::BULLET_LAYER);
        // The core is 0.6 as wide as the crown, so shots through the outer leaves pass although
        // they hide a player.
        EXPECT_NEAR(b.bodies[2].shapes[0].form.size.x, 0.6f * b.bodies[1].shapes[0].form.size.x, 1e-4f);
    }
}

TEST(Trees, AForestKeepsItsDistancesAndAsksForEachPlace) {
    MapBuilder b(11);
    const Vec3 middle(100, 0, 50);
    // The filter leaves only the half of the disc beyond x = 100, while the limit on the number is
    // worked out from all of it.
    forest(b, middle, 20, [](Vec3 p) { return p.x > 100; },
           {.spacing = 5, .area_per_tree = 42, .kind = [](Vec3) { return "alta"; }});
    std::vector<Vec3> trunks;
    for (const MapInstance& it : b.instances)
        if (b.models[size_t(it.model)].starts_with("_tree_alta")) trunks.push_back(it.at.origin);
    // Without a least number the loop below could pass on an empty forest.
    ASSERT_GT(trunks.size(), 5u);
    EXPECT_LE(trunks.size(), 29u);  // int(400 pi / 42)
    for (size_t i = 0; i < trunks.size(); ++i) {
        EXPECT_GT(trunks[i].x, 100);
        EXPECT_LE(flat_distance(trunks[i], middle), 20);
        for (size_t k = 0; k < i; ++k) EXPECT_GE(flat_distance(trunks[i], trunks[k]), 5);
    }
    // The middle is at x = 100, where the filter allows no tree, yet the forest as a whole counts
    // as cover.
    EXPECT_TRUE(b.spots->in_tall_grass(middle));
}

std::vector<MapGrass> field_of(const MapBuilder& b) {  // all cells round the middle
    std::vector<MapGrass> all;
    // Field grass is not stored as tufts but grown cell by cell on request; this asks for the 36
    // cells from -3 to 2 on both axes.
    for (const auto& field : b.grass_fields)
        for (int x = -3; x < 3; ++x)
            for (int z = -3; z < 3; ++z) all.push_back(field->grow({x, z}));
    return all;
}

TEST(Grass, ItsAmountFollowsTheSettingAndTallGrassAlwaysGrows) {
    // Tall grass hides players, so it grows even at setting 0, if thinner. The field is only for
    // looks: it vanishes at setting 0, and in light mode even at setting 3.
    struct Case {
        int setting;
        bool light;
        size_t tall, field;
    };
    for (const Case& it :
         {Case{0, false, 282, 0}, {1, false, 282, 4 * 480}, {2, false, 439, 4 * 950}, {3, true, 628, 0}}) {
        MapBuilder b;
        b.grass_setting = it.setting;
        b.leve = it.light;
        auto tufts = [&] {
            size_t sum = 0;
            for (const MapGrass& cell : b.grass) sum += cell.tufts.size();
            return sum;
        };
        tall_grass(b, {200, 0, 0}, 10);
        // Tall grass lands in b.grass at once, so it is counted there; the field is counted
        // through field_of().
        EXPECT_EQ(tufts(), it.tall) << it.setting;
        grass_field(b, 20, {});
        size_t field = 0;
        for (const MapGrass& cell : field_of(b)) field += cell.tufts.size();
        EXPECT_EQ(field, it.field) << it.setting;
    }
}

TEST(Grass, NothingGrowsThroughPaving) {
    MapBuilder b;
    // The quarter turn swaps the sides: the paving covers 6 along x and 12 along z, that is x from
    // 1 to 7 and z from -9 to 3.
    b.plane({4, 0, -3}, {12, 6}, MapBuilder::PAVING, kPi / 2);
    grass_field(b, 20, {});
    int on_it = 0, beside = 0;
    for (const MapGrass& cell : field_of(b))
        for (const MapTuft& tuft : cell.tufts) {
            // A tuft is stored as a share of its cell, 0 to 65535 for one full edge. Subtracting
            // the middle of the paving lets both tests below work with half its sides.
            const double x = (cell.cell.x + tuft.x / 65535.0) * MapTuft::kCell - 4,
                         z = (cell.cell.y + tuft.z / 65535.0) * MapTuft::kCell + 3;
            // A centimetre is spared at the edges for the rounding of stored places.
            on_it += std::abs(x) < 2.99 && std::abs(z) < 5.99;
            beside += std::abs(x) > 3.01 && std::abs(x) < 6 && std::abs(z) < 3;
        }
    EXPECT_EQ(on_it, 0);
    // Shows that grass does grow right next to the paving, so the zero above is not that of an
    // empty field.
    EXPECT_GT(beside, 20);
}

TEST(Grass, AFieldGrowsAlikeEachTimeAndLeavesTallGrassAlone) {
    MapBuilder b;
    tall_grass(b, {5, 0, 5}, 4);
    // Takes account of the tall grass that exists at this moment, not when its cells are grown
    // later.
    grass_field(b, 20, [](Vec3 p) { return p.x < 8; });
    tall_grass(b, {-12, 0, -12}, 4);  // what comes later changes nothing
    // Growing the same cells twice must give the same tufts, so they may not draw on a shared row
    // of random numbers.
    const std::vector<MapGrass> first = field_of(b), second = field_of(b);
    int in_later = 0;
    for (size_t i = 0; i < first.size(); ++i) {
        ASSERT_EQ(first[i].tufts.size(), second[i].tufts.size());
        for (size_t k = 0; k < first[i].tufts.size(); ++k) {
            const MapTuft& tuft = first[i].tufts[k];
            EXPECT_EQ(tuft.height, second[i].tufts[k].height);
            const Vec2 at = (Vec2(first[i].cell) + Vec2(tuft.x, tuft.z) / 65535.0f) * MapTuft::kCell;
            EXPECT_LT(at.x, 8.01f);
            EXPECT_GT(glm::distance(at, Vec2(5, 5)), 3.99f);
            in_later += glm::distance(at, Vec2(-12, -12)) < 3.9f;
        }
    }
    // The field still grows where the later zone was laid.
    EXPECT_GT(in_later, 50);
}

}  // namespace
}  // namespace game
