/*
 * Builds small worlds of boxes, trunks and hilly triangles, bakes them into a NavMesh and checks
 * the answers of closest, path and reaches. Bodies hang under a Placed node, nav_geometry gathers
 * their faces, bake_tiles turns these into tiles for a cell size, and NavMesh answers from the
 * tiles. A bake holds the world as it was at that moment, so bodies come first and the bake after
 * them. Most bounds follow from the boxes' edges, with some slack for the cells.
 */
#include "engine/nav/nav.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/files/value_stream.h"
#include "engine/physics/physics.h"
#include "tests/support/damage.h"

namespace engine {
namespace {

// The root node is what bake() reads. Tests that need several separate worlds in one run add a
// Placed of their own and bake that instead.
class NavWorld : public testing::Test {
protected:
    Game game;
    // Built from game, so it must be declared after it; members are destroyed in reverse order,
    // and this one goes first.
    Game::Use use{game};
    Placed& root = game.root().add<Placed>();

    // The size is the full length of each edge and the center is the middle of the body: a crate
    // of height 1 that stands on the ground has its center at y 0.5.
    void box(Vec3 center, Vec3 size, Vec3 rotation = Vec3(0)) {
        auto body = make<StaticBody>();
        body->add_shape(box_shape(size));
        body->set_position(center);
        body->set_rotation(rotation);
        root.add(std::move(body));
    }
    // The center lies half a metre down and the slab is 1 m thick, so its top is at y 0, the
    // height that the tests count from.
    void ground(float side = 40) { box({0, -0.5f, 0}, {side, 1, side}); }
    // The same cell must go to the tiles and to the mesh. Bodies added later are not in the
    // result: bake again after them.
    std::unique_ptr<NavMesh> bake(float cell = nav::FINE_CELL) {
        return std::make_unique<NavMesh>(bake_tiles(nav_geometry(root), cell), cell);
    }
};

// Sums the straight pieces between corners; a way of no corner or of one has length 0.
float length(const std::vector<Vec3>& way) {
    float sum = 0;
    for (size_t i = 1; i < way.size(); ++i) sum += glm::distance(way[i - 1], way[i]);
    return sum;
}

TEST_F(NavWorld, AWayLeadsThroughTheDoorAndKeepsOffTheWalls) {
    ground();
    // The walls end at x -1 and begin again at x 1.4, which leaves the opening. Their outer ends,
    // at -13 and 12.6, stand free on the ground, but through the door it is about 14 m and round
    // the near end about 17 m, so the shortest way takes the door.
    box({-7, 1.5f, 0}, {12, 3, 0.3f});  // a wall with a door of 1.4 m at x 0 ...
    box({7, 1.5f, 0}, {11.2f, 3, 0.3f});
    auto mesh = bake();
    const auto way = mesh->path({-6, 0, 5}, {-6, 0, -5});
    ASSERT_GE(way.size(), 3u);
    EXPECT_NEAR(way.back().z, -5, 0.4f);
    constexpr float kBody = 0.35f;  // a soldier's radius
    for (Vec3 corner : way) {
        // Distance to a wall is taken from its faces: 0.15 is half its thickness, and along x only
        // the part beyond its edge at -1 or 1.4 counts. A corner at x 0, z 0 is 1 m from the left
        // wall and 1.4 m from the right one.
        const float off_wall = std::max(std::abs(corner.z) - 0.15f, 0.0f);
        EXPECT_GT(std::hypot(std::max(corner.x + 1, 0.0f), off_wall), kBody);
        EXPECT_GT(std::hypot(std::max(1.4f - corner.x, 0.0f), off_wall), kBody);
    }
}

// As across a great island.
TEST_F(NavWorld, AWayOfSixHundredBendsArrives) {
    constexpr int kWalls = 300;
    constexpr float kApart = 2.4f, kLength = kWalls * kApart;  // [m]
    // The floor spans x -3.5 to 3.5. Even walls cover -3.5 to 1.1 and odd ones -1.1 to 3.5, so the
    // gap of 2.4 m changes sides each time. Passing a wall takes a corner before it and one behind
    // it, hence at least 2 * 300 corners.
    box({0, -0.5f, kLength / 2}, {7, 1, kLength + 8});
    for (int i = 0; i < kWalls; ++i)
        box({i % 2 == 0 ? -1.2f : 1.2f, 1.5f, float(i) * kApart}, {4.6f, 3, 0.3f});
    const auto way = bake(nav::COARSE_CELL)->path({0, 0, -2}, {0, 0, kLength + 2});
    ASSERT_GE(way.size(), 2 * size_t(kWalls));
    EXPECT_NEAR(way.back().z, kLength + 2, 0.5f);
}

// Forests have thousands of them.
TEST_F(NavWorld, ATrunkIsAPostOfFewTrianglesThatWaysLeadRound) {
    ground();
    const size_t before = nav_geometry(root).faces.size();
    auto trunk = make<StaticBody>();
    trunk->add_shape(capsule_shape(0.5f, 6), {Mat3(1), {0, 3, 0}});
    root.add(std::move(trunk));
    // Twelve triangles are as many as a box has, whatever the roundness of the capsule.
    EXPECT_EQ(nav_geometry(root).faces.size(), before + 12);
    // The straight line between these points runs through the trunk's axis, so the way has to
    // bend. Its corners must stay outside the radius of 0.5 with some room to spare.
    for (Vec3 corner : bake()->path({-6, 0, 0}, {6, 0, 0}))
        EXPECT_TRUE(glm::length(corner) > 0.6f) << corner.x;
}

// On hilly ground, where bots' ways need a corner between the polygons' own.
TEST_F(NavWorld, TreesThatStandInLineLeaveNoGap) {
    constexpr Vec2 kTrees[][3] = {{{29, 7}, {18, 12}, {16, 25}}, {{17, 16}, {27, 9}, {15, 20}}};
    for (const auto& trees : kTrees) {
        Placed& meadow = game.root().add<Placed>();
        auto add = [&](ShapePtr shape, Vec3 at) {
            auto body = make<StaticBody>();
            body->add_shape(std::move(shape));
            body->set_position(at);
            meadow.add(std::move(body));
        };
        constexpr int kSide = 12;
        constexpr float kCell = 4;  // [m]
        std::vector<Vec3> corners;
        std::vector<uint32_t> faces;
        for (int z = 0; z <= kSide; ++z)
            for (int x = 0; x <= kSide; ++x) {
                // Heights go through 0, 0.3, 0.6 and 0.9 m, so neighbouring squares tilt
                // differently and the ground makes many polygons.
                corners.push_back(Vec3(x - 2, 0, z - 2) * kCell + 0.3f * float((7 * x + 5 * z) % 4) * kUp);
                if (x == kSide || z == kSide) continue;
                // A row has kSide + 1 = 13 corners, so b is the corner beside a in the next row,
                // which is pushed later. For x 1, z 0 that gives a = 1 and b = 14. The last column
                // and row begin no square. The order a, b, a + 1 makes the faces look up.
                const auto a = uint32_t(corners.size()) - 1, b = a + kSide + 1;
                faces.insert(faces.end(), {a, b, a + 1, a + 1, b, b + 1});
            }
        add(triangle_shape(std::move(corners), std::move(faces)), Vec3(0));
        // The posts reach from y -1 to 3, so their feet are in the ground at each of its heights.
        for (Vec2 at : trees) add(box_shape({1, 4, 1}), {at.x, 1, at.y});
        const NavMesh mesh(bake_tiles(nav_geometry(meadow), nav::COARSE_CELL), nav::COARSE_CELL);
        for (float x = 1; x < 32; ++x)
            for (float z = 1; z < 32; ++z) {
                const Vec3 p(x, 0.5f, z);
                // Within 2 m of a trunk the mesh may rightly be missing; everywhere else it must
                // lie almost straight below or above the point.
                if (std::ranges::any_of(trees, [&](Vec2 it) { return glm::distance(it, Vec2(x, z)) < 2; }))
                    continue;
                EXPECT_LT(flat_distance(mesh.closest(p).value_or(kNowhere), p), 0.1f) << x << ' ' << z;
            }
        meadow.free();
        game.run(kStep);
    }
}

TEST_F(NavWorld, TilesMeetWhateverTheCell) {
    ground(160);  // five tiles wide, some begin at negative places
    for (float cell : {nav::FINE_CELL, nav::COARSE_CELL}) {
        auto mesh = bake(cell);
        EXPECT_GE(mesh->tiles().size(), 25u);
        // Nothing stands on this ground, so a way may be only 3 % longer than the straight line:
        // for the first pair that is about 191 m, and at most 197 m. A detour at the seams between
        // tiles would show here.
        for (auto [from, to] : {std::pair(Vec3(-70, 0, -70), Vec3(70, 0, 60)),
                                std::pair(Vec3(0.2f, 0, 70), Vec3(0.5f, 0, -70))}) {
            const auto way = mesh->path(from, to);
            ASSERT_FALSE(way.empty());
            EXPECT_LT(glm::distance(way.back(), to), 0.5f);
            EXPECT_LT(length(way), 1.03f * glm::distance(from, to));
        }
    }
}

TEST_F(NavWorld, FineTilesJoinCoarseOnes) {
    ground(160);
    box({0, 1, 0}, {60, 2, 0.4f}, {0, 0, 0});
    const IVec2 fine[] = {{0, 0}, {-1, -1}, {1, -1}};
    // The tiles named in fine are baked with the small cell and the rest with the coarse one. The
    // mesh still gets the coarse cell, as each tile carries its own.
    const std::vector<NavTile> tiles = bake_tiles(nav_geometry(root), nav::COARSE_CELL, fine);
    EXPECT_EQ(std::ranges::count(tiles, nav::FINE_CELL, &NavTile::cell), 3);
    const NavMesh mesh(unpack_tiles(pack_tiles(tiles)), nav::COARSE_CELL);
    // The wall spans x -30 to 30, so the last two goals lie on either side of it and the others
    // far out on the coarse tiles.
    for (Vec3 to : {Vec3(70, 0, 60), {70, 0, -60}, {-70, 0, 60}, {5, 0, 5}, {-5, 0, -5}}) {
        const std::vector<Vec3> way = mesh.path({-70, 0, -70}, to);
        ASSERT_FALSE(way.empty());
        EXPECT_LT(glm::distance(way.back(), to), 0.5f) << to.x << ' ' << to.z;
    }
}

TEST_F(NavWorld, NobodyIsSentOntoACrate) {
    ground();
    box({0, 0.5f, 0}, {2.4f, 1, 2.4f});
    box({10, 0.5f, 0}, {8, 1, 8});  // a stage, with room to fight on
    auto mesh = bake();
    EXPECT_NEAR(mesh->closest({0, 1, 0})->y, 1, 0.25f);
    // With a limit of 10 the crate's top, at most 2.4 * 2.4 = 5.76 square metres, goes, and the
    // stage with its 64 stays.
    mesh->leave_out_islands(10);
    EXPECT_NEAR(mesh->closest({0, 1, 0})->y, 0, 0.25f);
    EXPECT_NEAR(mesh->closest({10, 1, 0})->y, 1, 0.25f);
    EXPECT_TRUE(mesh->reaches({-5, 0, 0}, {0, 0, 8}));
    // No island is larger than infinity, so only what hangs together with the given point is left:
    // the ground stays and the stage goes too.
    mesh->leave_out_islands(kInfinity, Vec3(-5, 0, 0));
    EXPECT_NEAR(mesh->closest({10, 1, 0})->y, 0, 0.25f);
    EXPECT_TRUE(mesh->reaches({-5, 0, 0}, {0, 0, 8}));
}

TEST_F(NavWorld, NobodyWalksInsideSolids) {
    ground();
    box({0, 2, 0}, {8, 4, 8}, {0, 0.5f, 0});  // high enough to stand in, were it hollow
    auto mesh = bake();
    const Vec3 near = mesh->closest({0, 0, 0}).value();
    // Either the answer lies beside the box, whose sides are 4 m from its middle however it is
    // turned, or it lies on the roof at y 4. Both make the larger of the two values nearly 4; a
    // floor inside would give almost 0.
    EXPECT_GT(std::max(flat_distance(near, {0, 0, 0}), near.y), 3.9f);
    const Vec3 roof = mesh->closest({0, 4.3f, 0}).value();
    EXPECT_NEAR(roof.y, 4, 0.25f);
    EXPECT_FALSE(mesh->reaches({10, 0, 0}, roof));
    // A goal out of reach does not empty the way. It ends on the ground, still below y 1.
    const auto way = mesh->path({10, 0, 0}, roof);  // as near as one comes
    ASSERT_FALSE(way.empty());
    EXPECT_LT(way.back().y, 1);
}

TEST_F(NavWorld, RampsAreClimbedAndCliffsAreNot) {
    ground();
    box({10, 1.5f, 0}, {8, 3, 8});  // a terrace
    // The ramp's upper face leads from x 0, y 0 to x 6, y 3, where the terrace begins. Its middle
    // is therefore 3, 1.5, and the box's center is moved from there by half its thickness, 0.1, at
    // right angles to the slope.
    const float slope = std::atan2(3.0f, 6.0f), along = std::hypot(3.0f, 6.0f);
    // The way up to the terrace.
    box({3 + 0.1f * std::sin(slope), 1.5f - 0.1f * std::cos(slope), 0}, {along, 0.2f, 3}, {0, 0, slope});
    auto mesh = bake();
    EXPECT_TRUE(mesh->reaches({-8, 0, 0}, {10, 3, 0}));
    const auto way = mesh->path({10, 0, 12}, {10, 3, 0});
    // Straight to the goal it is about 12.4 m, while the ramp's foot lies 10 m to the side and
    // makes the way longer than 20 m.
    EXPECT_GT(length(way), 15);  // round by the ramp, not up the wall
}

TEST_F(NavWorld, ATeamCrossesABridgeAbreast) {
    box({0, -0.5f, -20}, {40, 1, 20});
    box({0, -0.5f, 20}, {40, 1, 20});
    box({0, -0.5f, 0}, {7, 1, 22});  // the bridge, 6 m to walk on
    const auto mesh = bake();
    std::vector<float> lanes;
    // A lane from 0 to 1 chooses the place across the width. The four corners are the start, the
    // two ends of the bridge and the goal; a soldier keeps his x along the bridge, and each
    // greater lane lies farther to the right.
    for (float lane : {0.0f, 0.3f, 0.6f, 1.0f}) {
        const auto way = mesh->path({-15, 0, 25}, {-15, 0, -25}, lane);
        ASSERT_EQ(way.size(), 4u);
        EXPECT_NEAR(way.back().z, -25, 0.4f);
        lanes.push_back(way[1].x);
        EXPECT_NEAR(way[2].x, way[1].x, 0.3f);
        EXPECT_LT(std::abs(way[1].x), 3.1f);
    }
    for (size_t i = 1; i < lanes.size(); ++i) EXPECT_GT(lanes[i], lanes[i - 1] + 0.3f);
}

TEST_F(NavWorld, RoomIsTakenOnlyWhereThereIsSome) {
    ground();
    box({-7, 1.5f, 0}, {12, 3, 0.3f});
    box({7, 1.5f, 0}, {11.2f, 3, 0.3f});
    const auto mesh = bake();
    // Even the outermost lane must fit the door from -1 to 1.4, with 0.4 m left on either side.
    // Corners far from the wall do not matter here.
    for (Vec3 corner : mesh->path({-6, 0, 5}, {-6, 0, -5}, 1)) {
        if (std::abs(corner.z) > 1) continue;
        EXPECT_GT(corner.x, -0.6f);
        EXPECT_LT(corner.x, 1.0f);
    }
}

// Whatever its height over the ground there, and whatever lies between two cells.
TEST_F(NavWorld, OneStepsOffARampOnlyWhereOneStepsUpToo) {
    // Within this test the name hides the kStep that the game is run with elsewhere.
    constexpr float kStep = 0.45f;  // [m] that nobody steps up
    const float slope = std::atan2(2.0f, 10.0f), along = std::hypot(2.0f, 10.0f);
    for (float up : {0.0f, 0.06f, 0.13f}) {
        Placed& other = game.root().add<Placed>();
        auto add = [&](Vec3 center, Vec3 size, Vec3 rotation = Vec3(0)) {
            auto body = make<StaticBody>();
            body->add_shape(box_shape(size));
            body->set_position(center), body->set_rotation(rotation);
            other.add(std::move(body));
        };
        add({0, up - 0.5f, 0}, {40, 1, 40});
        // The upper face is at 1 + x / 5, the height that the ways below start from and that the
        // last check uses again.
        add({0, 0.9f, 0}, {along, 0.2f, 4}, {0, 0, slope});  // from 0 at x -5 to 2 at x 5
        const NavMesh mesh(bake_tiles(nav_geometry(other), nav::FINE_CELL), nav::FINE_CELL);
        for (float x = -4; x < 4; x += 0.5f) {
            const std::vector<Vec3> way = mesh.path({x, 1 + x / 5, 0}, {x, up, 8});
            ASSERT_FALSE(way.empty());
            for (size_t i = 1; i < way.size(); ++i) {
                const Vec3 a = way[i - 1], b = way[i];
                if (std::abs(a.z) > 2 || std::abs(b.z) < 2) continue;  // here it leaves the ramp
                // Finds where the piece crosses the ramp's edge at z 2: from z 1 to z 3 the share
                // is 0.5, halfway along x too. The drop there is the ramp's height less the
                // ground's. With up 0, an exit at x -3 drops 0.4 m and passes; one at x -2 drops
                // 0.6 m and fails.
                const float share = (2 - std::abs(a.z)) / (std::abs(b.z) - std::abs(a.z));
                EXPECT_LT(1 + lerp(a.x, b.x, share) / 5 - up, kStep) << x << ' ' << up;
            }
        }
    }
}

TEST_F(NavWorld, SteepHillsAreClimbedWithCoarseCellsToo) {
    ground(60);
    constexpr float kSteep = radians(42);
    // The slab turns about the origin, so its lower half is buried and its upper half rises out of
    // the ground.
    box({0, 0, 0}, {16, 0.4f, 10}, {0, 0, kSteep});
    // The top is 7 of the 8 m up the slope, near x 5.2, y 4.9; the 0.2 is half the slab's
    // thickness.
    const Vec3 top = Vec3(7 * std::cos(kSteep), 7 * std::sin(kSteep) + 0.2f, 0), foot{-7, 0, 0};
    EXPECT_TRUE(bake(nav::COARSE_CELL)->reaches(foot, top));
}

// However the ground lies between two cells.
TEST_F(NavWorld, OnePassesUnderABridgeWhereOneFits) {
    constexpr float kFits = 2.05f, kTooLow = 1.7f;  // [m]
    for (float up : {0.0f, 0.05f, 0.1f, 0.15f}) {
        SCOPED_TRACE(up);
        auto reaches_below = [&](float room) {
            Placed& other = game.root().add<Placed>();
            auto add = [&](Vec3 center, Vec3 size) {
                auto body = make<StaticBody>();
                body->add_shape(box_shape(size));
                body->set_position(center);
                other.add(std::move(body));
            };
            // The upper face stays at y 0 whatever up is; only the underside moves, to -1 - up.
            // With 0.1 the box reaches from -1.1 to 0.
            add({0, -0.5f - up / 2, 0}, {40, 1 + up, 40});
            // The underside is at y room exactly. The slab is as wide as the ground, so there is
            // no way round it, only below.
            add({0, room + 0.1f, 0}, {40, 0.2f, 3});
            const NavMesh mesh(bake_tiles(nav_geometry(other), nav::FINE_CELL), nav::FINE_CELL);
            return mesh.reaches({0, 0, 8}, {0, 0, -8});
        };
        EXPECT_TRUE(reaches_below(kFits));
        EXPECT_FALSE(reaches_below(kTooLow));
    }
}

TEST_F(NavWorld, LinksOpenADoorwayThatTheMeshMissed) {
    ground(20);
    // As wide as the ground, so that without a link the two halves have nothing in common.
    box({0, 1.5f, 0}, {20, 3, 0.3f});
    auto mesh = bake();
    const Vec3 here{0, 0, 6}, there{0, 0, -6};
    EXPECT_FALSE(mesh->reaches(here, there));
    // The ends of the first link float 0.3 m over the ground and still join it. One link serves
    // both directions, as the last two checks show.
    const NavMesh::Link links[] = {{{3, 0.3f, 1.3f}, {3, 0.3f, -1.3f}}, {{3, 9, 1}, {3, 9, -1}}};
    EXPECT_EQ(mesh->add_links(links), 1);  // the other hangs in the air
    EXPECT_TRUE(mesh->reaches(here, there));
    EXPECT_TRUE(mesh->reaches(there, here));
}

TEST_F(NavWorld, AnEmptyWorldAnswersNothing) {
    auto mesh = bake();
    EXPECT_FALSE(mesh->closest({0, 0, 0}));
    EXPECT_TRUE(mesh->path({0, 0, 0}, {1, 0, 0}).empty());
    ground();
    // Now there is a mesh, but a point at kNowhere finds nothing on it either.
    EXPECT_FALSE(bake()->closest(kNowhere));
}

TEST_F(NavWorld, ManyThreadsAskAtOnce) {
    ground(100);
    box({0, 1, 0}, {60, 2, 1});
    auto mesh = bake();
    // Asked once before the threads start, so that all of them compare with an answer that nobody
    // disturbed. The wall makes the way bend.
    const auto expected = mesh->path({0, 0, 10}, {0, 0, -10});
    std::vector<std::jthread> askers;
    std::atomic<int> wrong = 0;
    for (int i = 0; i < 8; ++i)
        askers.emplace_back([&] {
            for (int k = 0; k < 200; ++k) wrong += mesh->path({0, 0, 10}, {0, 0, -10}) != expected;
        });
    // Destroying a jthread joins it, so the count is final before it is read.
    askers.clear();
    EXPECT_EQ(wrong, 0);
}

TEST_F(NavWorld, TilesComeBackFromAFileAndDamagedOnesDoNot) {
    ground(50);
    box({0, 1, 0}, {6, 2, 6});
    const auto tiles = bake_tiles(nav_geometry(root), nav::FINE_CELL);
    Bytes bytes;
    encode(pack_tiles(tiles), bytes);
    auto read = [](const Bytes& from) {
        std::span<const std::byte> all(from);
        const auto value = decode(all);
        // Bytes that do not decode give no tiles, and a mesh of none answers with an empty way.
        return value ? unpack_tiles(*value) : std::vector<NavTile>();
    };
    NavMesh again(read(bytes), nav::FINE_CELL);
    EXPECT_EQ(again.tiles().size(), tiles.size());
    EXPECT_EQ(again.path({-20, 0, 0}, {20, 0, 0}),
              NavMesh(tiles, nav::FINE_CELL).path({-20, 0, 0}, {20, 0, 0}));
    // The damaged bytes have no expected answer: building the mesh and asking it for a way has
    // only to come to an end.
    with_damage(bytes, 300, [&](const Bytes& damaged) {
        NavMesh mesh(read(damaged), nav::FINE_CELL);  // whatever comes out of it can be walked on
        mesh.path({-20, 0, 0}, {20, 0, 0});
    });
}

}  // namespace
}  // namespace engine
