/*
 * Checks the basic shapes and the steps that work on surfaces: welding, normals, tangents,
 * appending, coarser levels and a better order of triangles. The helpers visible_side and middle
 * give a triangle's front direction and centre from its indices, and solids() lists shapes with
 * what to expect of them. Results are judged by geometry, such as which way a face looks or
 * whether an edge has its opposite, and less by exact vertices. A level is just another index list
 * over the positions of its surface, so several tests look at one by going through those indices.
 */
#include "engine/data/mesh.h"

#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/data/shadow_levels.h"

namespace engine {
namespace {

// The third corner comes before the second in the product because front faces run clockwise. This
// is taken from the positions alone, so it can be held against the stored normals.
Vec3 visible_side(const Surface& s, size_t triangle) {
    const uint32_t* i = &s.indices[triangle * 3];
    return normalise(
        glm::cross(s.positions[i[2]] - s.positions[i[0]], s.positions[i[1]] - s.positions[i[0]]));
}

Vec3 middle(const Surface& s, size_t triangle) {
    const uint32_t* i = &s.indices[triangle * 3];
    return (s.positions[i[0]] + s.positions[i[1]] + s.positions[i[2]]) / 3.0f;
}

// One shape with its expected size. The fields are filled by position in solids(), so their order
// matters; a shape that leaves out the last two is closed and looks away from its middle.
struct Solid {
    const char* name;
    Surface surface;
    Vec3 size;
    bool closed = true;
    // The point that a place of the surface looks away from; the middle of the body for most.
    Vec3 (*inside)(Vec3) = [](Vec3) { return Vec3(0); };
};

std::vector<Solid> solids() {
    // A plane has no inside, so each point looks away from the one straight below it.
    auto flat = [](Vec3 p) { return p - kUp; };
    // Open shapes say false for closed. The torus has its middle in the hole, so its faces look
    // away from the nearest point on a ring of radius 1.5, halfway between its radii 1 and 2.
    return {
        {"box", box_surface({1, 2, 3}), {1, 2, 3}},
        {"rounded box", rounded_box_surface({1, 2, 3}, 0.2f), {1, 2, 3}},
        {"bevelled box", rounded_box_surface({1, 2, 3}, 0.5f, 1), {1, 2, 3}},
        {"cylinder", cylinder_surface(1, 1, 3, 24, 4), {2, 3, 2}},
        {"cone", cylinder_surface(0, 1, 2), {2, 2, 2}},
        {"funnel", cylinder_surface(2, 1, 2, 8), {4, 2, 4}},
        {"tube", cylinder_surface(1, 1, 1, 8, 1, false, false), {2, 1, 2}, false},
        {"plane", plane_surface({2, 4}, 3, 5), {2, 0, 4}, false, flat},
        {"quad", quad_surface({2, 4}), {2, 4, 0}, false, [](Vec3 p) { return p - Vec3(0, 0, 1); }},
        {"sphere", sphere_surface(1), {2, 2, 2}},
        {"coarse sphere", sphere_surface(1, 4, 3), {2, 2, 2}},
        {"dome", sphere_surface(1, 32, 8, true), {2, 1, 2}, false},
        {"capsule", capsule_surface(0.5f, 3), {1, 3, 1}},
        {"capsule without a straight part", capsule_surface(0.5f, 1), {1, 1, 1}},
        {"torus",
         torus_surface(1, 2),
         {4, 1, 4},
         true,
         [](Vec3 p) { return normalise(Vec3(p.x, 0, p.z)) * 1.5f; }},
        {"gable", prism_surface({2, 1, 4}, 0.25f), {2, 1, 4}},
    };
}

TEST(Solids, LookOutward) {
    for (const Solid& solid : solids()) {
        SCOPED_TRACE(solid.name);
        const Surface& s = solid.surface;
        ASSERT_GT(s.triangles(), 0u);
        Vec3 size = s.bounds().size();
        EXPECT_LT(glm::length(size - solid.size), 1e-4f);
        // Bad places are counted over the whole shape, so one shape gives four messages at most
        // from these.
        int inward = 0, unlike_normals = 0, bad_tangents = 0, mirrored_pictures = 0;
        for (size_t t = 0; t < s.triangles(); ++t) {
            Vec3 out = visible_side(s, t), at = middle(s, t);
            inward += glm::dot(out, at - solid.inside(at)) <= 0;
            for (size_t k = 0; k < 3; ++k) {
                uint32_t v = s.indices[t * 3 + k];
                // Smooth shapes have normals that lean away from the flat triangle; a dot product
                // of 0.5 allows up to 60 degrees.
                unlike_normals +=
                    glm::dot(s.normals[v], out) < 0.5f || std::abs(glm::length(s.normals[v]) - 1) > 1e-4f;
                bad_tangents += std::abs(glm::dot(Vec3(s.tangents[v]), s.normals[v])) > 1e-3f ||
                                std::abs(glm::length(Vec3(s.tangents[v])) - 1) > 1e-4f;
            }
            const uint32_t* i = &s.indices[t * 3];
            // The cross product of two uv edges is twice the signed area. Zero or less means a
            // picture that is mirrored or squashed to a line.
            Vec2 a = s.uv[i[1]] - s.uv[i[0]], b = s.uv[i[2]] - s.uv[i[0]];
            mirrored_pictures += a.x * b.y - a.y * b.x <= 0;
        }
        EXPECT_EQ(inward, 0);
        EXPECT_EQ(unlike_normals, 0);
        EXPECT_EQ(bad_tangents, 0);
        EXPECT_EQ(mirrored_pictures, 0);
    }
}

TEST(Solids, AreClosed) {
    for (Solid& solid : solids()) {
        SCOPED_TRACE(solid.name);
        // Hard edges and picture seams have several vertices in one place. Without joining them,
        // they would look like gaps.
        weld(solid.surface, 1e-4f);
        std::map<std::pair<uint32_t, uint32_t>, int> edges;  // each one is crossed once in either direction
        const Surface& s = solid.surface;
        for (size_t i = 0; i < s.indices.size(); ++i) {
            // The next corner within the same triangle: 3 leads to 4, 4 to 5, and 5 back to 3.
            ++edges[{s.indices[i], s.indices[i / 3 * 3 + (i + 1) % 3]}];
        }
        int open = 0;
        // In a closed body two neighbours run along their common edge in opposite directions. A
        // missing opposite is a hole, and a count above one means faces that overlap or are turned
        // round.
        for (auto& [edge, count] : edges) open += count != 1 || !edges.contains({edge.second, edge.first});
        // This works both ways: shapes marked as open must really have open edges.
        EXPECT_EQ(open == 0, solid.closed) << open;
    }
}

TEST(Normals, FollowTheCreaseAngle) {
    Surface box = box_surface({1, 1, 1});
    weld(box, 0);
    ASSERT_EQ(box.positions.size(), 8u);

    Surface smooth = box;
    make_normals(smooth);
    EXPECT_EQ(smooth.positions.size(), 8u);
    // With no crease angle all faces at a corner blend, so the normal of a cube's corner points
    // along the diagonal.
    for (size_t v = 0; v < 8; ++v)
        EXPECT_GT(glm::dot(smooth.normals[v], normalise(smooth.positions[v])), 0.999f);

    // The faces of a box meet at 90 degrees, above both angles, so all its edges split: 6 faces
    // with 4 corners make 24. The two triangles of a face still share theirs, even at zero.
    for (float crease : {0.0f, radians(60)}) {
        Surface hard = box;
        make_normals(hard, crease);
        EXPECT_EQ(hard.positions.size(), 24u);
        for (size_t t = 0; t < hard.triangles(); ++t) {
            for (size_t k = 0; k < 3; ++k) {
                EXPECT_GT(glm::dot(hard.normals[hard.indices[t * 3 + k]], visible_side(hard, t)), 0.999f);
            }
        }
    }
    // A ball of vertices that are not shared is smooth all the same.
    Surface ball = sphere_surface(1, 16, 8), loose;
    // Every corner becomes a vertex of its own, so make_normals has to find neighbours by place
    // and not by index.
    for (uint32_t i : ball.indices) loose.positions.push_back(ball.positions[i]);
    for (uint32_t i = 0; i < loose.positions.size(); ++i) loose.indices.push_back(i);
    make_normals(loose, radians(60));
    for (size_t v = 0; v < loose.positions.size(); ++v)
        EXPECT_GT(glm::dot(loose.normals[v], loose.positions[v]), 0.99f);
}

TEST(Tangents, AgreeWithTheShapesAndSplitMirroredPictures) {
    Surface capsule = capsule_surface(0.5f, 2), made = capsule;
    make_tangents(made);
    ASSERT_EQ(made.positions.size(), capsule.positions.size());
    for (size_t v = 0; v < made.positions.size(); ++v) {
        if (std::abs(made.normals[v].y) > 0.95f) continue;  // any direction does at the poles
        // The product takes in w as well: equal signs give 1 and the directions must add at least
        // 0.98. Opposite signs could not reach it.
        EXPECT_GT(glm::dot(made.tangents[v], capsule.tangents[v]), 1.98f);
    }
    // A face of two halves that share the picture's left half, as artists do with symmetric bodies.
    Surface both = plane_surface({2, 1}, 2);
    // Folds u at the middle: 0, 0.5 and 1 become 0, 0.5 and 0, so the picture runs backwards on
    // the right half.
    for (Vec2& uv : both.uv) uv.x = 0.5f - std::abs(uv.x - 0.5f);
    size_t before = both.positions.size();
    make_tangents(both);
    // The two vertices on the middle line belong to both halves, whose tangents point in opposite
    // directions, so each needs a twin.
    EXPECT_EQ(both.positions.size(), before + 2);
    for (size_t t = 0; t < both.triangles(); ++t) {
        float side = middle(both, t).x < 0 ? 1.0f : -1.0f;
        for (size_t k = 0; k < 3; ++k) {
            Vec4 tangent = both.tangents[both.indices[t * 3 + k]];
            EXPECT_NEAR(tangent.x, side, 1e-4f);
            EXPECT_EQ(tangent.w, side);
        }
    }
}

TEST(Append, PlacesFillsAndKeepsTheVisibleSide) {
    Surface sum = box_surface({1, 1, 1});
    Surface plain = sphere_surface(1, 8, 4);
    // The ball lacks tangents and the box lacks colours. Afterwards both lists must cover all
    // vertices, with the default colour for the box.
    plain.tangents.clear();
    plain.colors.assign(plain.positions.size(), Color{1, 0, 0});
    Transform mirrored_and_squeezed{Mat3(-1, 0, 0, 0, 0.5f, 0, 0, 0, 1), Vec3(5, 0, 0)};
    append(sum, plain, mirrored_and_squeezed);

    ASSERT_EQ(sum.colors.size(), sum.positions.size());
    ASSERT_EQ(sum.tangents.size(), sum.positions.size());
    EXPECT_EQ(sum.colors.front(), Color{});
    EXPECT_EQ(sum.colors.back(), (Color{1, 0, 0}));
    // The box has 12 triangles, so the ball starts at 12. Its transform mirrors x, which would
    // turn the faces inward if append didn't swap their corners.
    for (size_t t = 12; t < sum.triangles(); ++t) {
        Vec3 out = visible_side(sum, t);
        EXPECT_GT(glm::dot(out, middle(sum, t) - Vec3(5, 0, 0)), 0);
        // Squeezing y to half tilts the surface, and the normals have to tilt with it.
        for (size_t k = 0; k < 3; ++k) EXPECT_GT(glm::dot(sum.normals[sum.indices[t * 3 + k]], out), 0.5f);
    }
}

TEST(Append, JoinsFourAndEightBones) {
    auto skinned = [](int bones, uint16_t first) {
        Surface s = quad_surface({1, 1});
        s.bones_per_vertex = bones;
        for (size_t v = 0; v < s.positions.size(); ++v) {
            for (int k = 0; k < bones; ++k) {
                s.bones.push_back(uint16_t(first + k));
                s.weights.push_back(1.0f / float(bones));
            }
        }
        return s;
    };
    Surface body = skinned(4, 10);
    append(body, skinned(8, 20));
    ASSERT_EQ(body.bones_per_vertex, 8);
    // Each quad has 4 vertices, and with 8 places per vertex both together need 64.
    ASSERT_EQ(body.bones.size(), 64u);
    EXPECT_EQ(body.bones[3], 13);
    EXPECT_EQ(body.weights[3], 0.25f);
    // The four places added to the first vertex weigh nothing, so it moves as before. Index 32 is
    // where the second quad starts, and its last bone is 20 + 7.
    EXPECT_EQ(body.weights[4], 0);
    EXPECT_EQ(body.bones[32 + 7], 27);
}

TEST(Levels, HalveAndStayClose) {
    Surface ball = sphere_surface(2, 64, 48);
    make_levels(ball);
    ASSERT_GE(ball.levels.size(), 3u);
    size_t before = ball.triangles();
    float error = 0;
    for (const Surface::Level& level : ball.levels) {
        size_t triangles = level.indices.size() / 3;
        // A level has to save enough triangles to be worth keeping, and its error may not be less
        // than that of the one before.
        EXPECT_LT(triangles, before * 0.81);
        EXPECT_GE(level.error, error);
        // Levels use the vertices of the full surface, so changing the indices is enough to get
        // the coarser form.
        Surface form = ball;
        form.indices = level.indices;
        float worst = 0;  // the middles of chords lie deepest inside the ball
        for (size_t t = 0; t < form.triangles(); ++t)
            worst = std::max(worst, 2 - glm::length(middle(form, t)));
        // The level's error is an estimate, so the measured depth may be a few times larger.
        EXPECT_LT(worst, level.error * 4 + 0.01f);
        before = triangles, error = level.error;
    }
    EXPECT_LT(before, ball.triangles() / 6);

    simplify(ball, 500);
    EXPECT_LE(ball.triangles(), 500u);
    // It should stop near the goal and not far below it. Fewer vertices than triangles shows that
    // unused ones were dropped.
    EXPECT_GT(ball.triangles(), 300u);
    EXPECT_LT(ball.positions.size(), 500u);
}

// As windows of a house have them: no edge of a box can be spared.
TEST(Levels, BarsThatTouchNothingGoAsAWhole) {
    Surface wall = box_surface({10, 3, 0.3f});
    for (int i = 0; i < 20; ++i)
        append(wall, box_surface({0.05f, 2, 0.05f}), {Mat3(1), {0.4f * float(i) - 4, 0, 0.3f}});
    make_levels(wall);
    ASSERT_EQ(wall.levels.size(), 1u);
    // 36 indices are 12 triangles: the wall alone, with all the bars gone. The error is then the
    // thickness of a bar.
    EXPECT_EQ(wall.levels[0].indices.size(), 36u);
    EXPECT_NEAR(wall.levels[0].error, 0.05f, 1e-3f);
}

// Light through a gap would be seen in the shadow.
TEST(Levels, ThoseForShadowsStayClosedAndClose) {
    Surface post = cylinder_surface(0.5f, 0.5f, 3, 48, 24);
    // The blocks are 0.2 high and 0.07 apart, so they overlap each other and sink halfway into the
    // post. Such a tangle is hard to simplify without tearing.
    for (int i = 0; i < 40; ++i)
        append(post, rounded_box_surface(Vec3(0.2f), 0.03f), {Mat3(1), {0.5f, 0.07f * float(i) - 1.4f, 0}});
    add_shadow_levels(post);
    ASSERT_GE(post.levels.size(), 2u);
    size_t before = post.triangles();
    for (const Surface::Level& level : post.levels) {
        EXPECT_LT(level.indices.size() / 3, before * 0.71);
        before = level.indices.size() / 3;
        using Point = std::array<float, 3>;
        // Edges are told by the places of their ends, since vertices in one place may have
        // different numbers. A set is enough here, as an edge may be used more than once.
        std::set<std::pair<Point, Point>> edges;
        Aabb box;
        for (size_t i = 0; i < level.indices.size(); ++i) {
            const Vec3 from = post.positions[level.indices[i]],
                       to = post.positions[level.indices[i % 3 == 2 ? i - 2 : i + 1]];
            edges.insert({{from.x, from.y, from.z}, {to.x, to.y, to.z}});
            box.add(from);
        }
        // Every edge needs one that runs back along it, or light would find a gap.
        for (const auto& [from, to] : edges) EXPECT_TRUE(edges.contains({to, from}));
        // The outline may shrink or grow, but by no more than twice the level's error.
        EXPECT_LT(glm::length(box.min - post.bounds().min), 2 * shadow_error(level));
        EXPECT_LT(glm::length(box.max - post.bounds().max), 2 * shadow_error(level));
    }
}

TEST(Order, ChangesNothingThatIsSeen) {
    Surface ball = sphere_surface(1, 24, 16);
    make_levels(ball);
    auto corners = [](const Surface& s, const std::vector<uint32_t>& indices) {
        // A multiset ignores the order but keeps how often a corner occurs, so a lost or doubled
        // triangle would still show. Corners are told by their values because ordering may
        // renumber the vertices.
        std::multiset<std::tuple<float, float, float, float, float>> all;
        for (uint32_t i : indices) {
            all.emplace(s.positions[i].x, s.positions[i].y, s.normals[i].z, s.uv[i].x, s.uv[i].y);
        }
        return all;
    };
    Surface ordered = ball;
    optimise_order(ordered);
    EXPECT_TRUE(corners(ordered, ordered.indices) == corners(ball, ball.indices));
    ASSERT_FALSE(ball.levels.empty());
    // The levels point into the same vertices, so they must be renumbered together with the main
    // list.
    EXPECT_TRUE(corners(ordered, ordered.levels[0].indices) == corners(ball, ball.levels[0].indices));
}

}  // namespace
}  // namespace engine
