// The modelling kit: bodies stay closed and keep their volume, whatever is cut out of them.
#include <gtest/gtest.h>

#include <map>

#include "standin/kit/dress.h"

namespace {

using namespace standin;

// Adds up the signed volumes of the tetrahedra between the origin and each face. The sum is the
// body's volume only if the surface is closed and its faces all turn outwards; turned inside out,
// it comes out negative.
double volume(const Solid& s) {
    double sum = 0;
    for (const Solid::Face& f : s.faces)
        sum += glm::dot(glm::dvec3(s.points[f.a]),
                        glm::cross(glm::dvec3(s.points[f.b]), glm::dvec3(s.points[f.c]))) /
               6;
    return sum;
}

// Edges that have no neighbour running the other way.
int open_edges(const Solid& solid) {
    Solid s = welded(solid, 0.02f);  // finer cracks are never seen
    std::map<std::pair<uint32_t, uint32_t>, int> edges;
    // Each edge is kept under its lower index first and counted up or down by direction. Face 1,
    // 2, 3 gives +1 for 1-2, +1 for 2-3 and -1 for 1-3; neighbours that run the other way bring
    // each back to 0.
    for (const Solid::Face& f : s.faces)
        for (auto [a, b] : {std::pair{f.a, f.b}, {f.b, f.c}, {f.c, f.a}})
            a < b ? ++edges[{a, b}] : --edges[{b, a}];
    int open = 0;
    for (const auto& [ends, balance] : edges) open += balance != 0;
    return open;
}

TEST(StandinKit, MakersGiveClosedBodiesOfTheRightVolume) {
    // The outline runs clockwise and the hole the other way. The plate must still have a positive
    // volume: 30 x 10 x 4 less 4 x 4 x 4, which is 1136.
    Outline clockwise{{0, 0}, {0, 10}, {30, 10}, {30, 0}}, hole{{5, 3}, {9, 3}, {9, 7}, {5, 7}};
    struct Case {
        const char* name;
        Solid solid;
        double volume, slack;
    };
    // Round bodies are made of flat pieces, hence the wide slack. The ring's path is a square with
    // sides of 14.14, so about 56.6 long, times the 3.06 of a 16-sided circle: some 173, where 170
    // is asked.
    for (const Case& c :
         {Case{"plate with a hole", extrude(clockwise, 0, 4, 0, {hole}), 1200 - 64, 0.1},
          Case{"bevel wider than its corners",
               extrude(outline({{0, 0, 1}, {30, 0, 1}, {30, 10, 1}, {0, 10, 1}}), 0, 8, 3), 2400 - 640, 120},
          Case{"block", block({5, 5, 5}, {10, 20, 30}, 0), 6000, 0.5},
          Case{"bevelled block", block({}, {10, 20, 30}, 1), 6000 - 118, 4},
          Case{"tube", tube(0, 50, 10, 6, 64, 0), 50 * 3.1416 * 64, 60},
          Case{"ball", ball({3, 0, 0}, {10, 10, 10}, 48), 4188.8, 60},
          Case{"swept ring",
               sweep(circle({}, 1, 16), {{10, 0, 0}, {0, 10, 0}, {-10, 0, 0}, {0, -10, 0}}, {0, 0, 1}, true),
               170, 25}}) {
        EXPECT_EQ(open_edges(c.solid), 0) << c.name;
        EXPECT_NEAR(volume(c.solid), c.volume, c.slack) << c.name;
    }
}

TEST(StandinKit, CutsLeaveClosedBodies) {
    Solid plate = extrude(outline({{0, 0, 3}, {60, 0, 3}, {60, 20, 3}, {0, 20, 3}}), -5, 5, 1);
    double whole = volume(plate);
    Solid pocket = cut(plate, block({30, 10, 5}, {20, 8, 4}));
    // The block reaches from z 3 to 7 and the plate ends at 5, so the pocket is only 2 deep and
    // takes 320 away.
    EXPECT_NEAR(volume(pocket), whole - 20 * 8 * 2, 1);
    EXPECT_EQ(open_edges(pocket), 0);
    Solid drilled = pocket;
    // The holes lie on both sides of the pocket, which spans x 20 to 40, so each bore goes through
    // the full thickness of 10.
    for (float x : {8.0f, 14.0f, 46.0f, 52.0f})
        drilled = cut(drilled, lathe({{-20, 2}, {20, 2}}, 16).turned({0, 1, 0}, 90).moved({x, 10, 0}));
    // A bore has 16 flat sides, so its area is that of the polygon, about 12.25, and not the
    // circle's 12.57. Over a depth of 10 that takes about 122.5.
    double bore = 16 * 0.5 * 4 * std::sin(2 * 3.14159265 / 16) * 10;
    EXPECT_NEAR(volume(drilled), whole - 320 - 4 * bore, 2);
    EXPECT_EQ(open_edges(drilled), 0);
    EXPECT_NEAR(volume(common(plate, block({30, 10, 0}, {10, 10, 100}))), 1000, 1);
}

TEST(StandinKit, FieldsBecomeClosedBodiesWithSharpEdges) {
    Field box = box_field({}, {0.2f, 0.1f, 0.1f});
    Solid s = mesh(box, 0.007f);
    // Fields are in metres here, while open_edges() welds points within 0.02. Unscaled, that would
    // be wider than the mesh's cells of 0.007 and would merge real corners.
    EXPECT_EQ(open_edges(s.scaled(Vec3(1000))), 0);
    EXPECT_NEAR(volume(s), 0.002, 0.00002);
    EXPECT_NEAR(s.bounds().max.x, 0.1f, 0.0005);  // corners aren't rounded off
    Solid joined =
        mesh(join(ball_field({}, 0.1f), capsule_field({}, {0.3f, 0, 0}, 0.05f, 0.03f), 0.04f), 0.01f, 600);
    EXPECT_LE(joined.faces.size(), 620u);
    // The capsule ends at x 0.3 with a radius of 0.03 there, hence 0.33.
    EXPECT_NEAR(joined.bounds().max.x, 0.33f, 0.01);
}

TEST(StandinKit, RiggedModelsSurviveTheirFile) {
    auto skeleton = std::make_shared<SkeletonData>();
    // Each place is relative to the parent: the joints lie at y 0, -0.3 and -0.6, along the limb
    // made below.
    skeleton->bones = {
        {"Upper", -1, {}}, {"Lower", 0, {Mat3(1), {0, -0.3f, 0}}}, {"End", 1, {Mat3(1), {0, -0.3f, 0}}}};
    Field limb = capsule_field({}, {0, -0.6f, 0}, 0.06f, 0.04f);
    DressSettings small;
    small.image = 64;
    Model model = dress("limb", {{"Skin", mesh(limb, 0.015f, 1500), {}, 1, limb}},
                        {[](const Spot&) { return Paint{}; }}, small);
    rig(model, skeleton, bone_reaches(*skeleton));
    Result<Model> read = read_gltf(write_glb(model));
    ASSERT_TRUE(read) << read.why();
    ASSERT_EQ(read->skeletons.size(), 1u);
    const ModelNode& skin = read->nodes.back();
    ASSERT_TRUE(skin.skin && skin.mesh);
    const Surface& s = skin.mesh->surfaces[0];
    for (size_t v = 0; v < s.positions.size(); ++v) {
        float lower = 0;
        // The numbers in s.bones point into the skin's binds and not into the skeleton, so names
        // are compared. "End" counts as lower too.
        for (size_t k = 0; k < 4; ++k)
            if (skin.skin->binds[s.bones[v * 4 + k]].bone != "Upper") lower += s.weights[v * 4 + k];
        // The joint is at -0.3. Between -0.2 and -0.4 the weights may blend freely; beyond that,
        // one side must clearly hold the skin.
        if (s.positions[v].y > -0.2f) {
            EXPECT_LT(lower, 0.05f);
        }
        if (s.positions[v].y < -0.4f) {
            EXPECT_GT(lower, 0.9f);
        }
    }
}

}  // namespace
