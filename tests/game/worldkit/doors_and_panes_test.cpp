// Doors as players and bots use them, and windows that break where somebody goes through.
#include <gtest/gtest.h>

#include "engine/scene/drawable.h"
#include "engine/scene/particles.h"
#include "game/shared/bodies.h"
#include "game/shared/doors.h"
#include "game/shared/fighter.h"
#include "game/worldkit/door.h"
#include "game/worldkit/glass_panes.h"
#include "tests/support/bystander.h"

namespace game {
namespace {

class DoorsTest : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    Bystander& visitor = game.root().add<Bystander>();
    // The hinge is the door's own origin and the leaf, 1.2 m wide, runs from it along local +x.
    // `yaw` turns the closed leaf about the hinge.
    Door& hang(Vec3 hinge, float yaw = 0) {
        Door& door = game.root().add(Door::make({0.5f, 0.4f, 0.3f}, 1.2f, 2.05f));
        door.set_position(hinge);  // placed after it was added
        door.set_yaw(yaw);
        return door;
    }
};

TEST_F(DoorsTest, SwingAwayFromWhoeverOpensThem) {
    for (float yaw : {0.0f, 2.0f, -kPi / 2})
        for (float side : {-1.0f, 1.0f}) {
            Door& door = hang({5, 0, -3}, yaw);
            // The closed pose is kept by value, as `door.world()` turns with the leaf. Both the
            // opener's place and the final edge are expressed in it, which makes the check the
            // same for each yaw.
            const Transform shut = door.world();
            const Vec3 opener = shut(Vec3(0.6f, 0, side));
            door.open_from(opener);
            game.run(0.2);
            // Interrupts the swing after 0.2 s and reverses it again 0.1 s later. A leaf caught
            // halfway must still end up on the side away from the opener.
            door.toggle(opener);  // and back, and again
            game.run(0.1);
            door.toggle(opener);
            game.run(0.5);
            // The leaf's outer edge seen in the closed frame. With the opener at z = +1 it must
            // lie at -1.2 * sin(OPEN_ANGLE), and the other way round for -1.
            const Vec3 edge = shut.inverse()(door.world()(Vec3(1.2f, 0, 0)));
            EXPECT_NEAR(edge.z, -side * 1.2f * std::sin(Door::OPEN_ANGLE), 1e-3);
            door.close();
            game.run(0.5);
            EXPECT_NEAR(glm::distance(door.world()(Vec3(1.2f, 0, 0)), shut(Vec3(1.2f, 0, 0))), 0, 1e-3);
            door.free();
            // Frees the door before the next round hangs another at the same hinge.
            game.run_queue();
        }
}

TEST_F(DoorsTest, StopWalkersAndWeakenBullets) {
    // Hinged at x = -0.6, so the closed leaf reaches to 0.6 and the ray along x = 0 meets its
    // middle.
    hang({-0.6f, 0, -2});
    // Doors are found only when their own layer is asked for; the same ray with the default mask
    // goes through.
    const Hit hit = PhysicsWorld::of_current().ray({0, 1, 0}, {0, 1, -5}, {.mask = collision::doors});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit.body->soft, Doors::DOOR_THROUGH);
    EXPECT_FALSE(PhysicsWorld::of_current().ray({0, 1, 0}, {0, 1, -5}));  // nobody plans a way round them
}

TEST_F(DoorsTest, BotsOpenThoseWithinReach) {
    Door& near = hang({15.4f, 0, 0});  // its middle lies in another square of the grid than its hinge
    Door& far = hang({15.4f, 0, 30});
    // The leaf's middle is at x = 16. Taken to a point 1 m up on it, z = 1.99 is about 2.23 m away
    // and z = 1.9 about 2.15 m, on either side of the reach of 2.19.
    Doors::current().open_near({16, 0, 1.99f}, 2.19f, visitor);
    EXPECT_FALSE(near.is_open);
    Doors::current().open_near({16, 0, 1.9f}, 2.19f, visitor);
    EXPECT_TRUE(near.is_open);
    EXPECT_FALSE(far.is_open);
    EXPECT_TRUE(near.ignores(visitor));  // its leaf stands in nobody's way
    near.close();
    // Closing ends the exception for the visitor, so a shut door blocks again.
    EXPECT_FALSE(near.ignores(visitor));
    far.free();
    game.run_queue();
    // A freed door must also leave the grid that `near` searches, or bots would be handed a door
    // that no longer exists.
    EXPECT_TRUE(Door::near({16, 0, 30}, 3).empty());
}

TEST_F(DoorsTest, TellWhatTheKeyDoes) {
    Door& door = hang({0, 0, 0});
    visitor.set_position({0.6f, 0, 1});
    // From the feet to a point 1 m up on the leaf's middle, 1 m away, is sqrt(2); 0.3 is taken
    // off, which gives about 1.11.
    EXPECT_NEAR(door.usable_dist(visitor), std::sqrt(2.0f) - 0.3f, 1e-5);
    EXPECT_EQ(door.use_label(visitor), "[F] Abrir porta");
    door.use(visitor);
    EXPECT_EQ(door.use_label(visitor), "[F] Fechar porta");
}

TEST_F(DoorsTest, AreOutOfReachBehindAWall) {
    StaticBody& wall = game.root().add<StaticBody>();  // with the doorway beside it
    // The wall spans x from -4.02 to -0.02, so its end nearly touches the hinge of the entrance,
    // whose leaf fills x from 0 to 1.2.
    wall.add_shape(box_shape({4, 3, 0.25f}), {Mat3(1), {-2.02f, 1.5f, 0}});
    Door &entrance = hang({0, 0, 0}), &inner = hang({-2, 0, 1});
    visitor.set_position({-1.3f, 0, -0.5f});
    EXPECT_LT(entrance.usable_dist(visitor), 2.2f);
    // Reckoned as in the test above, this door would be only about 1.5 m away; the wall in between
    // is what makes it infinite.
    EXPECT_EQ(inner.usable_dist(visitor), kInfinity);
    entrance.open_from(visitor.world_position());  // its leaf is behind the wall now
    game.run(0.5);
    // Seen through the doorway. An open leaf hidden by the wall must not make the door unusable,
    // or nobody could shut it again.
    visitor.set_position({0.6f, 0, -1});
    EXPECT_LT(entrance.usable_dist(visitor), 2.2f);
}

class PanesTest : public testing::Test {
protected:
    Game game;
    Game::Use use{game};
    MeshObject& drawn = game.root().add<MeshObject>();
    void SetUp() override {  // two windows in a wall along x, sills 0.9 m up
        std::vector<Vec3> corners;
        for (float x : {0.0f, 3.0f}) {
            // The last argument is the index of the pane's first corner in the block's list, 0 and
            // then 6, so it has to be taken before the corners are pushed. 0.5 and 0.6 are half
            // sizes: the glass spans y from 0.95 to 2.15.
            GlassPanes::add({x, 1.55f, 0}, {0, 0, 1}, 0.5f, 0.6f, {0, 0}, corners.size());
            const Vec3 c[] = {
                {x - 0.5f, 0.95f, 0}, {x + 0.5f, 0.95f, 0}, {x + 0.5f, 2.15f, 0}, {x - 0.5f, 2.15f, 0}};
            for (int i : {0, 1, 2, 0, 2, 3}) corners.push_back(c[i]);
        }
        // Hands over the twelve corners, two triangles for each window. Breaking a pane takes its
        // six out of the drawn mesh.
        GlassPanes::set_block({0, 0}, drawn, corners);
    }
    // A block without a mesh counts as no triangles, so the check after the last pane broke does
    // not depend on whether an empty mesh is kept.
    size_t triangles() const { return drawn.mesh() ? drawn.mesh()->triangles() : 0; }
};

TEST_F(PanesTest, BreakOnceWhereABodyGoesThrough) {
    EXPECT_EQ(triangles(), 4u);
    // Three misses: 0.45 m off the plane, in the wall between the windows (x from 0.5 to 2.5), and
    // far below the sill.
    for (Vec3 passes_by : {Vec3(0, 0.3f, 0.45f), Vec3(1.5f, 0.3f, 0), Vec3(0, -1.9f, 0)})
        GlassPanes::check(passes_by, &game.root());
    EXPECT_EQ(triangles(), 4u);
    // The same body passes twice. The second time finds the pane broken, so there is a single
    // burst of particles and two triangles are left.
    for (int i = 0; i < 2; ++i) GlassPanes::check({0.4f, 0.9f, 0.3f}, &game.root());
    EXPECT_EQ(triangles(), 2u);
    EXPECT_FALSE(GlassPanes::panes()[0].intact);
    EXPECT_TRUE(GlassPanes::panes()[1].intact);
    EXPECT_EQ(game.root().find_all<Emitter>().size(), 1u);
    // The burst removes itself within 2.1 s.
    game.run(2.1);
    EXPECT_EQ(game.root().find_all<Emitter>().size(), 0u);
    GlassPanes::check({3, 0.9f, 0}, &game.root());
    EXPECT_EQ(triangles(), 0u);
}

TEST_F(PanesTest, StandBetweenWhoLooksAndWhatIsSeen) {
    const Vec3 inside(0.2f, 1.6f, -2);
    EXPECT_EQ(GlassPanes::between(inside, {0.2f, 1.6f, 2}), Vec3(0.2f, 1.6f, 0));
    EXPECT_FALSE(GlassPanes::between(inside, {0.2f, 1.6f, -0.1f}));  // this side of it
    // The line crosses the plane z = 0 halfway, at x = 1.5, which is between the two frames.
    EXPECT_FALSE(GlassPanes::between(inside, {2.8f, 1.6f, 2}));      // past its frame
    GlassPanes::check({0, 0.9f, 0}, &game.root());
    // The same line that met glass above is free once the pane is broken.
    EXPECT_FALSE(GlassPanes::between(inside, {0.2f, 1.6f, 2}));
}

TEST_F(PanesTest, AreForgottenWithTheirMap) {
    GlassPanes::clear();
    GlassPanes::check({0, 0.9f, 0}, &game.root());
    // The drawn mesh is untouched: after `clear` the check knows of no pane to break there.
    EXPECT_EQ(triangles(), 4u);
}

}  // namespace
}  // namespace game
