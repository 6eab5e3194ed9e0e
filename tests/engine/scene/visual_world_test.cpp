/*
 * Puts cubes into a game's tree and checks what the visual world finds in a look, then what a
 * `DrawList` makes of it. Changes to the tree reach the world through `take_in`, which therefore
 * goes before every `look` or `fill`. The first tests count and read the `seen` list; the later
 * ones read the list's runs, their order and their levels of detail.
 */
#include <gtest/gtest.h>

#include "engine/data/shadow_levels.h"
#include "engine/files/file_tree.h"
#include "engine/scene/draw_list.h"
#include "engine/scene/graphics.h"

using namespace engine;

namespace {

// A look along -z from the origin, without sides.
VisualWorld::Sight ahead(DrawLayers layers = draw_layers::all) {
    VisualWorld::Sight sight;
    sight.layers = layers;
    sight.plane_count = 1;
    // One plane through the origin, facing -z: what lies at z = -10 is in front by 10, what lies
    // at z = 10 is out.
    sight.planes[0] = {0, 0, -1, 0};
    return sight;
}

// A game with one shared cube mesh. `put` hangs a cube under the root or a given object, and
// `look` takes the changes in, fills `seen` and returns its size. `seen` stays filled for the test
// to read.
struct Look : testing::Test {
    Game game;
    Graphics& graphics = game.state<Graphics>();
    Look() { Files::mount("."); }  // tests run in the project's folder
    MeshPtr cube = make_mesh(box_surface(Vec3(1)));
    MeshObject& put(Vec3 at, Object* under = nullptr) {
        MeshObject& it = (under ? *under : game.root()).add<MeshObject>(cube);
        it.set_position(at);
        return it;
    }
    std::vector<VisualWorld::Seen> seen;
    size_t look(const VisualWorld::Sight& sight = ahead()) {
        graphics.world.take_in();
        graphics.world.look(sight, seen);
        return seen.size();
    }
};

TEST_F(Look, FollowsWhatMovesHidesAndGoes) {
    MeshObject& it = put({0, 0, -10});
    // Stays behind the look to the end: never counted as seen, but it is the one drawable left at
    // the last check.
    put({0, 0, 10});
    EXPECT_EQ(look(), 1u);
    it.set_position({500, 0, 10});  // to another cell, and behind
    EXPECT_EQ(look(), 0u);
    it.set_position({500, 0, -10});
    EXPECT_EQ(look(), 1u);
    it.set_visible(false);
    EXPECT_EQ(look(), 0u);
    it.set_visible(true);
    Placed& parent = game.root().add<Placed>();
    it.move_to(parent);
    // The cube itself is not touched from here on. Moving, hiding and freeing its parent must
    // reach it all the same.
    parent.set_position({0, 0, -20});
    EXPECT_EQ(look(), 1u);
    parent.set_visible(false);
    EXPECT_EQ(look(), 0u);
    parent.set_visible(true);
    parent.free_now();
    EXPECT_EQ(look(), 0u);
    EXPECT_EQ(graphics.world.drawables(), 1u);
}

// A camera's end hides small things, and leaves the island its far trees with the ground on which they stand.
TEST_F(Look, EndsOnlyForWhatDoesNotSayHowFarItIsSeen) {
    auto sight = ahead();
    sight.farthest = 600;
    MeshObject& it = put({0, 0, -900});
    EXPECT_EQ(look(sight), 0u);
    // A beginning or an end of its own frees the object from the camera's 600 m. The next
    // assignment sets the whole range anew, so each is tried alone.
    it.change().range.begin = 500;
    EXPECT_EQ(look(sight), 1u);
    it.change().range = {.end = 1400};
    EXPECT_EQ(look(sight), 1u);
}

TEST_F(Look, AsksLayersShadowsAndRanges) {
    MeshObject& it = put({0, 0, -50});
    it.change().layers = draw_layers::effects;
    EXPECT_EQ(look(ahead(draw_layers::world)), 0u);
    EXPECT_EQ(look(ahead(draw_layers::effects)), 1u);
    it.change().shadow = Shadow::only;
    EXPECT_EQ(look(), 0u);
    // `Shadow::only` drops the cube from a plain look and leaves it in one that asks for casters.
    auto casters = ahead();
    casters.shadow_casters = true;
    EXPECT_EQ(look(casters), 1u);
    it.change().shadow = Shadow::on;

    // `fade` 0: unseen.
    struct Case {
        VisibleRange range;
        float fade;
    };
    // The cube is 50 m away, and an end of 0 means none. With end 60 and a width of 20 it fades
    // from 40 to 60, so (60 - 50) / 20 = 0.5 is left. With begin 60 it comes in over the same
    // stretch, and the minus sign marks that side. With begin 75 it starts at 55 and is still
    // unseen.
    for (const Case& c : {Case{{0, 49}, 0},
                          {{0, 51}, 1},
                          {{51, 0}, 0},
                          {{49, 90}, 1},
                          {{0, 60, 0, 20, true}, 0.5f},
                          {{60, 0, 20, 0, true}, -0.5f},
                          {{75, 0, 20, 0, true}, 0}}) {
        it.change().range = c.range;
        ASSERT_EQ(look(), c.fade != 0) << c.range.begin << " to " << c.range.end;
        if (c.fade != 0) {
            EXPECT_NEAR(seen[0].fade, c.fade, 1e-4f);
        }
    }
}

TEST_F(Look, ThroughAScopeFineFormsReachAsMuchFarther) {
    auto scope = ahead();
    // Fourfold magnification makes 70 m count as 17.5, which is within the end of 20. That holds
    // only for a range marked `magnified`, and only through the scope.
    scope.magnifies = 4;
    MeshObject& it = put({0, 0, -70});
    it.change().range = {.end = 20};
    EXPECT_EQ(look(scope), 0u);
    it.change().range.magnified = true;
    EXPECT_EQ(look(), 0u);
    ASSERT_EQ(look(scope), 1u);
    EXPECT_NEAR(seen[0].distance, 70, 0.1f);  // or its mesh would be finer than the picture shows
}

TEST_F(Look, BodiesThatBlendAreTakenWhereTheyAreDrawn) {
    struct Mover : Placed {
        void step(float) override { set_position(position() + Vec3(0, 0, -6)); }
    };
    Mover& body = game.root().add<Mover>();
    body.set_blended(true);
    put({0, 0, 0}, &body);
    for (int i = 0; i < 40; ++i) game.turn(kStep);
    // Half a step more leaves the body at its 40th step, about z = -240, while it is drawn halfway
    // from the one before, about -237.
    game.turn(kStep / 2);
    look();
    ASSERT_EQ(seen.size(), 1u);
    // `rows` holds three rows of four, so number 11 is the shift along z. It has to match where
    // the body is drawn, not where it stands.
    EXPECT_NEAR(seen[0].place->rows[11], body.drawn_position().z, 1e-3f);
    EXPECT_NE(body.drawn_position().z, body.world_position().z);
}

TEST_F(Look, ListsGroupEqualsAndSortTheBlendedFromFarToNear) {
    MaterialPtr red = make_material({1, 0, 0, 1}), glass = make_material({1, 1, 1, 0.5f}),
                on_top = copy_of(*glass);
    glass->blend = on_top->blend = Blend::alpha;
    on_top->priority = 1;
    // Red at 5, 15 and 25 m, glass at 10, 20 and 30 m, so neighbours in the tree never share a
    // material.
    for (int i = 1; i <= 6; ++i) put({0, 0, -5.0f * float(i)}).change().material = i % 2 ? red : glass;
    put({0, 0, -50}).change().material = on_top;
    MeshObject& own = put({0, 0, -3});
    own.change().material = red;
    // The same red, but a parameter of its own keeps it out of the others' run.
    own.change().params["glow_energy"] = 2.0f;

    graphics.world.take_in();
    DrawList list;
    PosedSkins skins;
    list.fill(graphics.world, ahead(), Vec3(0, 0, 1), {}, skins);
    ASSERT_EQ(list.solid.size(), 2u);  // three red ones together, and the one with parameters of its own
    EXPECT_EQ(list.solid[0].count + list.solid[1].count, 4u);
    std::vector<float> order;
    for (const auto& run : list.blended)
        for (uint32_t i = 0; i < run.count; ++i) order.push_back(list.instances[run.first + i].rows[11]);
    // The eye is at z = 1, which turns -30 into -31. The farthest pane, at -51, still comes last
    // because its priority of 1 outweighs distance.
    EXPECT_EQ(order, (std::vector<float>{-31, -21, -11, -51}));  // relative to the eye
}

TEST_F(Look, FarMeshesTakeASimplerLevel) {
    // The simpler levels reuse the full triangles; just their errors, 0.1 and 0.5, matter here.
    // With 1000 pixels and a limit of 1, an error of 0.1 shows as 10 pixels at 10 m but 0.5 at 200
    // m, and 0.5 shows as about 0.56 at 900 m.
    cube->surfaces[0].levels = {{0.1f, cube->surfaces[0].indices}, {0.5f, cube->surfaces[0].indices}};
    for (float z : {-10.0f, -200.0f, -900.0f}) put({0, 0, z});
    graphics.world.take_in();
    DrawList list;
    PosedSkins skins;
    list.fill(graphics.world, ahead(), Vec3(0), {1000, 1}, skins);
    std::vector<int> levels;
    for (const auto& run : list.solid) levels.push_back(run.level);
    EXPECT_EQ(levels, (std::vector<int>{0, 1, 2}));
}

TEST_F(Look, OnlyShadowsTakeTheFormsThatNobodyMayLookAt) {
    Surface ball = sphere_surface(1, 64, 48);
    add_shadow_levels(ball);
    ASSERT_GE(ball.levels.size(), 2u);
    // Level 0 is the surface itself, so the last simpler one has the number `size()`, not one
    // less. This and the error are read before `ball` is moved away.
    const int last = int(ball.levels.size());
    const float error = shadow_error(ball.levels.back());
    cube = make_mesh(std::move(ball));
    put({0, 0, -3});
    graphics.world.take_in();
    DrawList list;
    PosedSkins skins;
    // The level that the ball is drawn with, or -1 if the list does not hold exactly one run.
    auto level = [&](bool shadows, float least) {
        VisualWorld::Sight sight = ahead();
        sight.shadow_casters = shadows;
        list.fill(graphics.world, sight, Vec3(0), {.pixels = 1000, .least = least}, skins);
        return list.solid.size() == 1 ? list.solid[0].level : -1;
    };
    EXPECT_EQ(level(false, error), 0);
    EXPECT_EQ(level(true, error), last);
    // A limit a tenth below the last level's error must rule that level out.
    EXPECT_LT(level(true, error * 0.9f), last);
    EXPECT_EQ(level(false, error), 0);  // the next list begins anew
}

}  // namespace
