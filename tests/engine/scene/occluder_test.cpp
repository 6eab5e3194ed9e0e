/*
 * Looks at one box at a time past a square wall and checks whether the world reports it as seen.
 * Every case looks twice, with the wall and with the wall hidden, so that a box missing from the
 * first list is known to be missing because of the wall. `take_in` goes before each `look` to
 * bring the world up to date with the tree.
 */
#include "engine/scene/occluder.h"

#include <gtest/gtest.h>

#include "engine/files/file_tree.h"
#include "engine/scene/graphics.h"

using namespace engine;

namespace {

// A wall 10 m ahead hides what stands wholly behind it, and nothing else.
TEST(Occluder, HidesWhatNobodyCouldSee) {
    Files::mount(".");  // tests run in the project's folder
    Game game;
    Graphics& graphics = game.state<Graphics>();
    Occluder& wall = [&]() -> Occluder& {
        auto it = make<Occluder>();
        it->points = {{-5, -5, -10}, {5, -5, -10}, {5, 5, -10}, {-5, 5, -10}};
        it->indices = {0, 1, 2, 0, 2, 3};
        return game.root().add(std::move(it));
    }();
    // The wall reaches 5 m to each side at 10 m, a slope of 0.5. "looks out above" has its top at
    // 11 m and its front at 19 m: 11 / 19 = 0.58, over the edge. "wide and far" reaches 20 m at 58
    // m: 0.34, hidden.
    struct Case {
        const char* what;
        Vec3 at, size;
        bool seen;
    } const cases[] = {
        {"behind", {0, 0, -20}, {2, 2, 2}, false},
        {"before", {0, 0, -6}, {2, 2, 2}, true},
        {"through it", {0, 0, -10}, {2, 2, 2}, true},
        {"looks out above", {0, 9.5f, -20}, {2, 3, 2}, true},
        {"beside", {14, 0, -20}, {2, 2, 2}, true},
        {"wide and far, all of it behind", {0, 0, -60}, {40, 20, 4}, false},
        {"wider than the wall", {0, 0, -60}, {90, 20, 4}, true},
    };
    for (const Case& c : cases) {
        MeshObject& it = game.root().add<MeshObject>(make_mesh(box_surface(c.size)));
        it.set_position(c.at);
        VisualWorld::Sight sight;  // 90 degrees to all sides
        const float s = std::sqrt(0.5f);
        // The normals point inwards: a point is inside where x >= z, or at 20 m ahead, x >= -20.
        sight.planes[0] = {s, 0, -s, 0}, sight.planes[1] = {-s, 0, -s, 0};
        sight.planes[2] = {0, s, -s, 0}, sight.planes[3] = {0, -s, -s, 0};
        sight.plane_count = 4;
        std::vector<VisualWorld::Seen> seen;
        graphics.world.take_in();
        graphics.world.look(sight, seen);
        EXPECT_EQ(seen.size() == 1, c.seen) << c.what;
        wall.set_visible(false);
        graphics.world.take_in();
        graphics.world.look(sight, seen);
        EXPECT_EQ(seen.size(), 1u) << c.what;
        wall.set_visible(true);
        // Gone before the next case, which counts on a single box.
        it.free_now();
    }
}

}  // namespace
