/*
 * Builds small box models, loads them by name and compares sizes, materials and bounding boxes
 * with numbers that can be worked out by hand. They pin down three things: a custom model is
 * scaled to its place, plain materials become shared world surfaces, and boxes are measured from
 * the children of a node.
 */
#include "engine/scene/drawable.h"
#include "tests/game/content/pack.h"

namespace game {
namespace {

using Models = OwnModels;

TEST_F(Models, TakeTheSizeOfWhatTheyReplace) {
    add("toon_shooter/caixote", of({{"Caixa", {1, 1, 2}, {0, 0.5f, 0}}}));
    add("custom/caixote", of({{"Caixa", {0.1f, 0.05f, 0.05f}, {0, 0, 0}}}));
    add("custom/fonte", of({{"Fonte", {1, 5, 1}, {0, 0, 0}}}));
    add("custom/estatua", of({{"Estatua", {1, 5, 1}, {0, 0, 0}}}));
    struct Case {
        const char* name;
        Vec3 size;
    };
    // The custom crate grows twentyfold, from 0.1 to the 2 m of the longest side of the model it
    // replaces. The fountain replaces nothing here and shrinks from 5 to 2.6 m, a factor of 0.52,
    // while the statue keeps its size.
    for (const Case& c :
         {Case{"caixote", {2, 1, 1}}, Case{"fonte", {0.52f, 2.6f, 0.52f}}, Case{"estatua", {1, 5, 1}}}) {
        auto it = Assets::instance(c.name);
        EXPECT_EQ(it->name, c.name);
        EXPECT_NEAR(glm::length(Assets::bounds(*it).size() - c.size), 0, 1e-4) << c.name;
    }
    EXPECT_EQ(Assets::bounds(*Assets::instance("nada")).size(), Vec3(0));  // and nobody stumbles over it
}

TEST_F(Models, PlainOnesShareWorldSurfaces) {
    // The colours are equal, so the different patterns below can come from the material names
    // alone.
    MaterialPtr wood = make_material({0.5f, 0.3f, 0.2f}), steel = make_material({0.5f, 0.3f, 0.2f});
    wood->name = "DarkWood", steel->name = "Metal";
    add("toon_shooter/mesa",
        of({{"Tampo", {1, 0.1f, 1}, {0, 1, 0}, wood}, {"Pe", {0.1f, 1, 0.1f}, {0, 0.5f, 0}, steel}}));
    auto one = Assets::instance("mesa"), other = Assets::instance("mesa");
    MaterialPtr top = one->find<MeshObject>("Tampo")->material_of(0),
                leg = one->find<MeshObject>("Pe")->material_of(0);
    EXPECT_EQ(top->program, Assets::SURFACE_SHADER);
    EXPECT_EQ(top->real("pattern"), float(Pattern::WOOD));
    EXPECT_EQ(leg->real("pattern"), float(Pattern::PAINT));
    EXPECT_EQ(other->find<MeshObject>("Tampo")->material_of(0), top);
    // Nearly equal colours share one material: 0.5005 and 0.5 must give the same pointer.
    EXPECT_EQ(Assets::material({0.5005f, 0.3f, 0.2f}, Pattern::WOOD),
              Assets::material({0.5f, 0.3f, 0.2f}, Pattern::WOOD));
}

TEST_F(Models, BoxesSeeAllThatTheyHold) {
    add("custom/par", of({{"A", {1, 1, 1}, {0, 0, 0}}, {"B", {1, 1, 1}, {3, 0, 0}}}));
    auto it = Assets::instance("par");
    it->set_position({0, 10, 0});
    // A spans -0.5 to 0.5 and B 2.5 to 3.5 along x, which puts the middle at 1.5. bounds()
    // includes the position in the world, so y is 10 here and 0 with bounds_in() below.
    EXPECT_EQ(Assets::bounds(*it).center(), Vec3(1.5f, 10, 0));
    MeshObject& b = *it->find<MeshObject>("B");
    EXPECT_EQ(Assets::bounds_in(b, *it).center(), Vec3(3, 0, 0));
    EXPECT_EQ(Assets::bounds_in(*it, *it).center(), Vec3(1.5f, 0, 0));
    EXPECT_EQ(Assets::bounds(b).size(), Vec3(0));  // nothing below it
}

}  // namespace
}  // namespace game
