// Many things joined into few: what players see and touch stays, and a second load takes it from the file.
#include <gtest/gtest.h>

#include <numeric>

#include "engine/physics/physics.h"
#include "engine/scene/drawable.h"
#include "game/content/map_cache.h"
#include "game/core/settings.h"
#include "game/worldkit/builder/grass.h"
#include "game/worldkit/builder/terrain.h"
#include "game/worldkit/scene/built_map.h"
#include "tests/support/temp_folder.h"

namespace game {
namespace {

class MergeTest : public testing::Test {
protected:
    TempFolder folder;
    Game game;
    Game::Use use{game};
    GameSettings& settings = game.root().add<GameSettings>();

    std::vector<MeshObject*> drawn(const Placed& match) { return match.find_all<MeshObject>(); }
    // Sums over all meshes, so that the count can be compared however the pieces are spread over
    // objects.
    static size_t triangles(const std::vector<MeshObject*>& all) {
        return std::accumulate(all.begin(), all.end(), size_t(0), [](size_t sum, const MeshObject* it) {
            return sum + it->mesh()->triangles();
        });
    }
};

// Lays out 40 solid boxes in rows of eight, 3 m apart, each turned 0.1 further than the last and
// in one of six colors. Box 13, for instance, stands at x = 5 * 3 = 15 and z = 1 * 3 = 3. With the
// cylinder that makes 41 pieces.
void build_yard(MapBuilder& b) {
    for (int i = 0; i < 40; ++i)
        b.box({i % 8 * 3, 1, i / 8 * 3}, {1, 2, 1}, MapBuilder::WALL_COLORS[size_t(i) % 6],
              {0, 0.1f * float(i), 0});
    b.visual_cylinder({10, 1, -6}, 0.5, 2, MapBuilder::RED);
}

TEST_F(MergeTest, AYardBecomesAFewMeshesOfTheSameTriangles) {
    // The same seed on both sides, so that only the merging can make a difference.
    MapBuilder plain(1), joined(1);
    Placed &one = game.root().add<Placed>(), &other = game.root().add<Placed>();
    BuiltMap as_built(one, plain), merged(other, joined);
    build_yard(plain), build_yard(joined);
    as_built.flush();
    // Holds the visible parts back at flush(); nothing is drawn until they are merged. Solid
    // bodies do not wait for this.
    merged.defer_parts = true;
    merged.flush();
    EXPECT_TRUE(drawn(other).empty());
    merged.merge_static_at_once();
    EXPECT_EQ(merged.merged.pieces, 41);
    EXPECT_EQ(drawn(one).size(), 41u);
    EXPECT_LE(drawn(other).size(), 3u);
    EXPECT_EQ(triangles(drawn(one)), triangles(drawn(other)));
    Aabb a, b;
    // Bounds are moved into the world first, because the two yards divide the same things among
    // different objects.
    for (const MeshObject* it : drawn(one)) a.add(it->mesh()->bounds.moved_by(it->world()));
    for (const MeshObject* it : drawn(other)) b.add(it->mesh()->bounds.moved_by(it->world()));
    // Not exact: a box round a turned box is looser than one round the joined vertices.
    EXPECT_LT(glm::distance(b.center(), a.center()), 0.2f);

    joined.box({0, 1, 30}, Vec3(1), MapBuilder::RED);  // afterwards each is a mesh of its own again
    merged.flush();
    EXPECT_TRUE(PhysicsWorld::of_current().ray({0, 1, 20}, {0, 1, 40}));
    // One more than the limit above, for the box that came after the merge.
    EXPECT_LE(drawn(other).size(), 4u);
}

TEST_F(MergeTest, StretchedPiecesKeepUprightNormals) {
    MapBuilder b;
    Placed& match = game.root().add<Placed>();
    BuiltMap map(match, b);
    map.defer_parts = true;
    Mat3 stretched = from_yaw(0.4f);
    // Stretches one axis alone. Normals that were merely multiplied by this matrix would lean
    // toward the long axis and no longer stand upright on the surface.
    stretched[0] *= 5;
    b._add_part(MapForm::cylinder(1, 1, 2, 16), {stretched, {3, 0, 3}}, b.material_of(MapBuilder::RED));
    map.flush();
    map.merge_static_at_once();
    ASSERT_EQ(drawn(match).size(), 1u);
    const Surface& it = drawn(match)[0]->mesh()->surfaces[0];
    for (size_t i = 0; i < it.indices.size(); i += 3) {
        const Vec3 a = it.positions[it.indices[i]], b1 = it.positions[it.indices[i + 1]],
                   c = it.positions[it.indices[i + 2]];
        // Triangles are wound clockwise as seen from outside, so the cross product points inward
        // and is turned round.
        const Vec3 out = -normalise(glm::cross(b1 - a, c - a));
        for (int k = 0; k < 3; ++k) {
            const Vec3 n = it.normals[it.indices[i + size_t(k)]];
            EXPECT_NEAR(glm::length(n), 1, 1e-4f);
            // A smooth normal may lean from its flat face, but by no more than about 45 degrees.
            EXPECT_GT(glm::dot(n, out), 0.7f);
        }
    }
}

// The limit lies between lengths of 1.5 and 1.6 m. Below it a piece casts a shadow only when
// keep_shadow asks for it, as small pieces of a wall must or light would show through.
TEST_F(MergeTest, SmallThingsThrowNoShadowUnlessTheyAreWalls) {
    struct Case {
        Vec3 size;
        bool keep, shadow;
    } const cases[] = {{{1.5f, 0.3f, 0.3f}, false, false},
                       {{1.5f, 0.3f, 0.3f}, true, true},
                       {{1.6f, 0.3f, 0.3f}, false, true}};
    for (const Case& c : cases) {
        MapBuilder b;
        Placed& match = game.root().add<Placed>();
        BuiltMap map(match, b);
        map.defer_parts = true;
        b.visual_box({1, 1, 1}, c.size, MapBuilder::RED);
        // Has to be set before flush() takes the part.
        b.parts.back().keep_shadow = c.keep;
        map.flush();
        map.merge_static_at_once();
        ASSERT_EQ(drawn(match).size(), 1u);
        EXPECT_EQ(drawn(match)[0]->look().shadow == Shadow::on, c.shadow);
    }
}

TEST_F(MergeTest, WhatIsLargeIsSeenWhereDetailsAreNot) {
    MapBuilder b;
    Placed& match = game.root().add<Placed>();
    BuiltMap map(match, b);
    map.defer_parts = true;
    b.box({10, 5, 10}, {20, 10, 1}, MapBuilder::RED);  // a stand
    b.box({30, 1, 30}, {1, 2, 1}, MapBuilder::WOOD);   // and a barrel beside it
    b.box({900, 1, 10}, {1, 2, 1}, MapBuilder::RED);   // the land is wide
    map.flush();
    map.merge_static_at_once();
    std::vector<const MeshObject*> near, far;
    // Leaves out the distant box, then sorts the rest: an object whose range begins above zero is
    // the coarse form that replaces the others from afar.
    for (const MeshObject* it : drawn(match))
        if (it->world_position().x < 500) (it->look().range.begin > 0 ? far : near).push_back(it);
    ASSERT_EQ(far.size(), 1u);
    // Twelve triangles are one box: the stand is kept for far views and the barrel is dropped.
    EXPECT_EQ(far[0]->mesh()->triangles(), 12u);
    EXPECT_GT(far[0]->look().range.end, 1000);
    for (const MeshObject* it : near) {  // all of the cell gives way to it at once
        // An earlier end would leave a gap in which nothing is seen, a later one would draw both
        // at once.
        EXPECT_EQ(it->look().range.end, far[0]->look().range.begin);
        // With different centres the two would change over at different distances from the viewer.
        EXPECT_LT(glm::distance(it->local_bounds().center(), far[0]->local_bounds().center()), 0.1f);
    }
}

TEST_F(MergeTest, ModelsAreSeenAsFarAsTheirSizeLetsThem) {
    MapBuilder b;
    Placed& match = game.root().add<Placed>();
    BuiltMap map(match, b);
    const float sizes[] = {0.5f, 8, 40};  // [m]
    for (float size : sizes)
        b.visual_box({10 * size, 0, 0}, Vec3(size), MapBuilder::RED);  // alone in its cell
    map.flush();
    map.merge_static_at_once();
    // Reach does not grow in proportion to size: 8 m gives 600 m, 75 times as much, but 0.5 m
    // gives 300 times its size and 40 m only 35 times.
    const float ends[] = {150, 600, 1400};  // where the player's view ends at 600 m
    const std::vector<MeshObject*> all = drawn(match);
    ASSERT_EQ(all.size(), std::size(sizes));
    // Compared by index, so the objects must come in the order in which the boxes were built.
    for (size_t i = 0; i < all.size(); ++i) EXPECT_NEAR(all[i]->look().range.end, ends[i], 0.1f) << sizes[i];
}

TEST_F(MergeTest, OldFilesGoAndOthersStay) {
    // Versions v44 and v74 stay while v43 and v73 go, so these names have to follow when the
    // numbers rise. A current number alone does not save a file: the one ending in _terreno goes
    // too, as does a name of no known form.
    const char* stays[] = {"nav_vale_br_v44.bin", "vale_br_v74_g2.bin",
                           "mapa_cima_tdm_VILA_7_v74_512_r2.png"};
    const char* goes[] = {"nav_vale_br_v43.bin", "vale_br_v73_g2.bin", "vale_br_v74_terreno.bin",
                          "resto.bin"};
    for (const char* name : stays) UserFiles::write_text(std::string("cache/") + name, "x");
    for (const char* name : goes) UserFiles::write_text(std::string("cache/") + name, "x");
    MapCache::prune_old_caches();
    EXPECT_EQ(UserFiles::list("cache").size(), std::size(stays));
    for (const char* name : stays) EXPECT_TRUE(UserFiles::exists(std::string("cache/") + name)) << name;
}

// Here the bodies are joined while flush() makes them; the next test joins bodies that already
// stand.
TEST_F(MergeTest, RecordsBecomeTheSameFewBodies) {
    MapBuilder b;
    Placed& match = game.root().add<Placed>();
    BuiltMap map(match, b);
    map.defer_parts = true;
    map.join_bodies = 64;
    for (int i = 0; i < 20; ++i) b.box({i * 2, 1, 0}, {1, 2, 1}, i % 2 ? MapBuilder::WOOD : MapBuilder::GRAY);
    map.flush();
    // One body for the wooden boxes and one for the gray, since a body carries a single surface
    // mark for all its shapes.
    EXPECT_EQ(match.find_all<StaticBody>().size(), 2u);
    b.box({6, 1, 9}, {1, 2, 1}, MapBuilder::GRAY);  // built later, it stands too
    map.flush();
    for (int i = 0; i < 20; ++i) {
        // The boxes are 1 wide and 2 apart, so each ray can meet only its own box, at the front
        // face z = 0.5.
        const Hit hit = PhysicsWorld::of_current().ray({i * 2, 1, 5}, {i * 2, 1, -5});
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit.body->surface, i % 2 ? "madeira" : "");
        EXPECT_NEAR(hit.point.z, 0.5, 1e-3);
    }
    // A box that comes after the joining must not be lost for lack of a group.
    EXPECT_TRUE(PhysicsWorld::of_current().ray({6, 1, 12}, {6, 1, 6}));
}

TEST_F(MergeTest, SolidThingsBecomeFewAndKeepTheirMarks) {
    MapBuilder b;
    Placed& match = game.root().add<Placed>();
    BuiltMap map(match, b);
    map.defer_parts = true;
    for (int i = 0; i < 20; ++i) b.box({i * 2, 1, 0}, {1, 2, 1}, i % 2 ? MapBuilder::WOOD : MapBuilder::GRAY);
    b.box({10, 1, 9}, {1, 2, 1}, MapBuilder::GRAY).climb = true;  // the only one of its kind
    map.flush();
    // Taken before the merge, to show that joining does not alter the world that is compared.
    const int64_t before = map.fingerprint();
    const BuiltMap::MergedBodies result = map.merge_bodies();
    // All 21 are looked at, but the climbable box has no partner with the same marks and stays as
    // it was. That leaves the two joined bodies and this one, three in all.
    EXPECT_EQ(result.candidates, 21);
    EXPECT_EQ(result.made, 2);
    EXPECT_EQ(match.find_all<StaticBody>().size(), 3u);
    for (int i = 0; i < 20; ++i) {
        const Hit hit = PhysicsWorld::of_current().ray({i * 2, 1, 5}, {i * 2, 1, -5});
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit.body->surface, i % 2 ? "madeira" : "");
        EXPECT_NEAR(hit.point.z, 0.5, 1e-3);
    }
    EXPECT_EQ(map.fingerprint(), before);  // whatever stands first, and joined or not
}

// Bots would keep the ways round a model that was replaced.
TEST_F(MergeTest, AnotherFormInTheSamePlaceIsAnotherWorld) {
    // Builds a world of one triangle whose third corner alone varies. Place and number of shapes
    // are the same each time, so only a sum that takes in the corners can tell the forms apart.
    auto fingerprint = [&](float corner) {
        MapBuilder b;
        BuiltMap map(game.root().add<Placed>(), b);
        add_solid(b, b.group_body(), {.corners = {{0, 0, 0}, {1, 0, 0}, {0, corner, 0}}}, {});
        map.flush();
        return map.fingerprint();
    };
    // Two separate builds of the same form must agree, or the difference below would prove
    // nothing.
    EXPECT_EQ(fingerprint(1), fingerprint(1));
    EXPECT_NE(fingerprint(1), fingerprint(2));
}

}  // namespace
}  // namespace game
