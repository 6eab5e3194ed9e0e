/*
 * Writes models with write_glb, reads them back with read_gltf and compares the two, mostly on the
 * model that soldier() builds. Several tests change the JSON text of a Glb between writing and
 * reading, to get forms that the writer does not produce itself. They rely on the node order of
 * soldier() and on the exact text that write_glb gives, so a change to either one shows up here as
 * a failed change() or a wrong index. Others hold the quick ways to a size, gltf_bounds and
 * gltf_outline, against the full model or against each other.
 */
#include <gtest/gtest.h>

#include "engine/data/gltf_outline.h"
#include "tests/engine/data/glb.h"
#include "tests/engine/data/soldier.h"

namespace engine {
namespace {

// Compares the three columns of the basis and the origin as lengths of differences, which leaves
// room for rounding on the way through the file.
void expect_near(const Transform& a, const Transform& b) {
    for (int k = 0; k < 3; ++k) EXPECT_LT(glm::length(a.basis[k] - b.basis[k]), 1e-4f);
    EXPECT_LT(glm::length(a.origin - b.origin), 1e-4f);
}

// Compares corner by corner through the indices, so the reader may number vertices in another way
// as long as the triangles keep their order. Both surfaces need normals, tangents and uv, for
// these are read without a look at their sizes.
void expect_same(const Surface& a, const Surface& b) {
    ASSERT_EQ(a.indices.size(), b.indices.size());
    ASSERT_EQ(a.bones_per_vertex, b.bones_per_vertex);
    size_t bones = size_t(a.bones_per_vertex);
    // Counted and checked once at the end, so a broken surface gives one message instead of
    // thousands.
    int different = 0;
    for (size_t i = 0; i < a.indices.size(); ++i) {
        size_t v = a.indices[i], w = b.indices[i];
        bool same = a.positions[v] == b.positions[w] && glm::length(a.normals[v] - b.normals[w]) < 1e-5f &&
                    glm::length(a.tangents[v] - b.tangents[w]) < 1e-5f && a.uv[v] == b.uv[w];
        // The bones of vertex v lie in one run from v * bones on. Without bones the loop does
        // nothing.
        for (size_t k = 0; k < bones; ++k) {
            same = same && a.bones[v * bones + k] == b.bones[w * bones + k] &&
                   std::abs(a.weights[v * bones + k] - b.weights[w * bones + k]) < 1e-6f;
        }
        different += !same;
    }
    EXPECT_EQ(different, 0);
}

TEST(Gltf, ComesBackAsWritten) {
    Model model = soldier();
    Result<Model> read = read_gltf(write_glb(model), "soldier");
    ASSERT_TRUE(read) << read.why();
    ASSERT_EQ(read->nodes.size(), model.nodes.size());
    for (size_t i = 0; i < model.nodes.size(); ++i) {
        const ModelNode &a = model.nodes[i], &b = read->nodes[i];
        SCOPED_TRACE(a.name);
        EXPECT_EQ(a.name, b.name);
        EXPECT_EQ(a.parent, b.parent);
        EXPECT_EQ(a.bone, b.bone);
        EXPECT_EQ(a.skeleton, b.skeleton);
        EXPECT_EQ(a.is_skeleton, b.is_skeleton);
        expect_near(a.local, b.local);
        ASSERT_EQ(bool(a.mesh), bool(b.mesh));
        if (a.mesh) expect_same(a.mesh->surfaces.at(0), b.mesh->surfaces.at(0));
        ASSERT_EQ(bool(a.skin), bool(b.skin));
        // The test on a.skin sits in the loop's condition, so nodes without a skin skip the
        // checks. A skin of the soldier has three binds, one per bone.
        for (size_t k = 0; a.skin && k < 3; ++k) {
            EXPECT_EQ(a.skin->binds[k].bone, b.skin->binds.at(k).bone);
            expect_near(a.skin->binds[k].mesh_to_bone, b.skin->binds.at(k).mesh_to_bone);
        }
    }
    ASSERT_EQ(read->skeletons.size(), 1u);
    ASSERT_EQ(read->skeletons[0]->bones.size(), 3u);
    for (size_t b = 0; b < 3; ++b) {
        EXPECT_EQ(read->skeletons[0]->bones[b].name, model.skeletons[0]->bones[b].name);
        // The bones form a chain: bone 0 has parent -1, bone 1 has 0, bone 2 has 1.
        EXPECT_EQ(read->skeletons[0]->bones[b].parent, int(b) - 1);
        expect_near(read->skeletons[0]->bones[b].rest, model.skeletons[0]->bones[b].rest);
    }
    EXPECT_LT(glm::length(read->bounds().size() - model.bounds().size()), 1e-4f);
    EXPECT_NEAR(read->bounds().size().x, 0.25f, 0.1f);  // the rig stands turned

    ClipPtr clip = read->clip("Run");
    ASSERT_TRUE(clip);
    EXPECT_TRUE(clip->loop);
    EXPECT_EQ(clip->length, 0.5f);
    ASSERT_EQ(clip->tracks.size(), 2u);
    EXPECT_EQ(clip->tracks[0].node, "Hips");
    EXPECT_EQ(clip->tracks[0].position.values, model.clips[0]->tracks[0].position.values);
    EXPECT_TRUE(clip->tracks[0].rotation.stepped);
    // Two unit quaternions with a dot product near 1 are the same turn. This also asks for the
    // same sign, though the negated one would turn alike.
    EXPECT_NEAR(glm::dot(clip->tracks[0].rotation.values[1], glm::quat_cast(from_yaw(0.5f))), 1, 1e-5f);
    EXPECT_EQ(clip->tracks[1].scale.values.at(0), Vec3(2));
}

TEST(Gltf, KeepsMaterials) {
    Model model = soldier();
    Result<Model> read = read_gltf(write_glb(model));
    ASSERT_TRUE(read) << read.why();
    const Material& cloth = *read->nodes[3].mesh->surfaces[0].material;
    const Material& wanted = *model.nodes[3].mesh->surfaces[0].material;
    EXPECT_EQ(&cloth, read->nodes[2].mesh->surfaces[0].material.get());  // one for all who use it
    EXPECT_EQ(cloth.name, "pintura");
    auto near = [](Vec4 a, Vec4 b) { return glm::all(glm::lessThan(glm::abs(a - b), Vec4(1e-4f))); };
    EXPECT_TRUE(near(cloth.color("albedo_color").rgba(), wanted.color("albedo_color").rgba()));
    EXPECT_EQ(cloth.real("roughness"), 0.75f);
    ASSERT_TRUE(cloth.texture("albedo_tex") && cloth.texture("normal_tex") && cloth.texture("roughness_tex"));
    EXPECT_EQ(cloth.texture("albedo_tex")->image.pixels, wanted.texture("albedo_tex")->image.pixels);
    // Colours are stored as sRGB, but a normal map holds plain numbers that would bend if they
    // were decoded as colours.
    EXPECT_TRUE(cloth.texture("albedo_tex")->srgb);
    EXPECT_EQ(cloth.texture("normal_tex")->image.pixels, wanted.texture("normal_tex")->image.pixels);
    EXPECT_FALSE(cloth.texture("normal_tex")->srgb);
    Color rough = cloth.texture("roughness_tex")->image.color(3, 3);
    // The channel is an index into rgba, since roughness may share a picture with other values.
    // Whichever one the reader names must hold the 200 of 255, about 0.78.
    EXPECT_NEAR(rough.rgba()[int(cloth.real("roughness_channel"))], 200.0f / 255, 0.01f);

    const Material& hair = *read->nodes[4].mesh->surfaces[0].material;
    EXPECT_EQ(hair.blend, Blend::cut_out);
    EXPECT_EQ(hair.cut_at, 0.25f);
    EXPECT_TRUE(hair.two_sided);
    EXPECT_TRUE(near(hair.color("albedo_color").rgba(), {2, 2, 2, 0.5f}));
    // Colour and energy may be split differently after reading; their product in linear light is
    // what must stay. That is why neither is compared alone.
    Vec3 light = srgb_to_linear(hair.color("emission_color").rgb()) * hair.real("emission_energy", 1);
    EXPECT_LT(glm::distance(light, srgb_to_linear({3, 1.5f, 0})), 1e-3f);
}

TEST(Gltf, BonesAtTheRootGetASkeleton) {
    // Some exporters lay bones and skinned meshes side by side, the meshes first.
    Glb glb(write_glb(soldier()));
    // These three changes take the tree apart. Body lets go of node 1, node 1 lets go of the bone
    // 2 and the meshes 6 and 7, and the scene then lists them all as roots, since a node that no
    // scene reaches would not count.
    ASSERT_TRUE(glb.change(R"({"children":[1],"name":"Body"})", R"({"name":"Body"})"));
    // A harmless member takes the place of the list, so the commas around it stay right.
    ASSERT_TRUE(glb.change(R"("children":[2,6,7])", R"("extras":0)"));
    ASSERT_TRUE(glb.change(R"("scenes":[{"nodes":[0,8]}])", R"("scenes":[{"nodes":[6,7,2,0,1,8]}])"));
    Result<Model> model = read_gltf(glb.join());
    ASSERT_TRUE(model) << model.why();
    std::vector<std::string> names;
    for (const ModelNode& node : model->nodes) names.push_back(node.name);
    // The reader adds the node "Skeleton" itself. It must come first although the meshes lead the
    // scene's list, because the skinned nodes become its children and a parent stands before
    // those.
    EXPECT_EQ(names, (std::vector<std::string>{"Skeleton", "Badge", "Body", "Rig", "Lamp", "Squeezed",
                                               "Torso", "Hair"}));
    EXPECT_TRUE(model->nodes[0].is_skeleton);
    EXPECT_EQ(model->skeletons.at(0)->bones.size(), 3u);
    for (size_t skinned : {6, 7}) {
        EXPECT_EQ(model->nodes[skinned].parent, 0);
        EXPECT_TRUE(model->nodes[skinned].skin);
    }
}

TEST(Gltf, EndsOfBonesAreBones) {
    Glb glb(write_glb(soldier()));
    // One call changes one place, and two skins have this list, hence the same line twice. Naming
    // joint 3 again keeps three entries, so the bind matrices and the bone numbers in the vertices
    // still fit.
    ASSERT_TRUE(glb.change(R"("joints":[2,3,4])", R"("joints":[2,3,3])"));  // no skin names the head any more
    ASSERT_TRUE(glb.change(R"("joints":[2,3,4])", R"("joints":[2,3,3])"));
    Result<Model> model = read_gltf(glb.join());
    ASSERT_TRUE(model) << model.why();
    // Node 4 is a bone now just because it hangs below one, and it keeps its place as bone 2.
    EXPECT_EQ(model->skeletons.at(0)->find("Head"), 2);
}

TEST(Gltf, MeshesComeInMetresAndUpright) {
    // Vertices in centimetres that lie on their backs; the way to the bones sets them right.
    Model model = soldier();
    // A point one metre from the origin lands 100 units away, a quarter turn about x further on;
    // back undoes both.
    Transform lying{about_axis({1, 0, 0}, -kPi / 2) * 100.0f, Vec3(0)}, back = lying.inverse();
    for (ModelNode& node : model.nodes) {
        if (!node.skin) continue;
        Surface& surface = node.mesh->surfaces[0];
        for (Vec3& p : surface.positions) p = lying(p);
        // Normals take the basis without the origin, and normalising removes the factor of 100.
        for (Vec3& n : surface.normals) n = normalise(lying.basis * n);
        // The mesh stores its bounds, so they have to follow when positions are changed by hand.
        node.mesh->update_bounds();
        // The node gets a skin of its own before the change; a skin shared by two nodes would
        // otherwise take in back twice.
        node.skin = std::make_shared<Skin>(*node.skin);
        // Read from the right: back lifts the vertex to its old place, then the old bind takes it
        // to the bone. The skinned figure therefore looks as before.
        for (Skin::Bind& bind : node.skin->binds) bind.mesh_to_bone = bind.mesh_to_bone * back;
    }
    Result<Model> read = read_gltf(write_glb(model));
    ASSERT_TRUE(read) << read.why();
    // The model above was changed in place, so a fresh soldier gives the values to expect.
    Model upright = soldier();
    for (size_t i = 0; i < upright.nodes.size(); ++i) {
        if (!upright.nodes[i].skin) continue;
        const Aabb &a = upright.nodes[i].mesh->bounds, &b = read->nodes[i].mesh->bounds;
        EXPECT_LT(glm::length(a.min - b.min) + glm::length(a.max - b.max), 1e-3f);
        for (size_t k = 0; k < 3; ++k) {
            expect_near(read->nodes[i].skin->binds[k].mesh_to_bone,
                        upright.nodes[i].skin->binds[k].mesh_to_bone);
        }
    }
}

TEST(Gltf, MirroredNodesKeepTheirFrontFaces) {
    // A door on a mirrored frame, with a handle that is mirrored too; the clip opens it.
    Model model;
    model.nodes.resize(3);
    model.nodes[0].name = "Frame", model.nodes[1].name = "Door", model.nodes[2].name = "Handle";
    // The first column points to -x, which makes the determinant negative and turns the faces
    // inside out. Door inherits this from Frame, while Handle has a flip of its own in y, and two
    // flips cancel out.
    model.nodes[0].local = {Mat3(-1, 0, 0, 0, 1, 0, 0, 0, 1), Vec3(3, 0, 0)};
    model.nodes[1].parent = 0, model.nodes[2].parent = 1;
    model.nodes[1].local = at({1, 0, 0}), model.nodes[2].local = at({0.5f, 0, 0.1f}, {0, 0.3f, 0});
    model.nodes[2].local.basis[1] *= -1.0f;
    for (ModelNode& node : model.nodes) node.mesh = make_mesh(prism_surface({1, 1, 1}, 0.2f), node.name);
    auto clip = std::make_shared<Clip>();
    Track opening{"Door", {{0}, {{1, 0, 0}}}, {{0}, {glm::quat_cast(from_yaw(0.5f))}}, {}};
    clip->tracks = {opening};
    model.clips = {clip};

    // Where the clip puts the handle, as the file means it.
    auto handle = [](Model m, const Track& track) {
        m.nodes[1].local = {glm::mat3_cast(track.rotation.values[0]), track.position.values[0]};
        return m.placements()[2].origin;
    };
    Result<Model> read = read_gltf(write_glb(model));
    ASSERT_TRUE(read) << read.why();
    // The reader may change local axes and keys to get rid of the mirrors, so numbers from the two
    // clips can't be compared. The place in the world where the handle ends up can.
    EXPECT_LT(glm::distance(handle(model, opening), handle(*read, read->clips.at(0)->tracks.at(0))), 1e-4f);

    std::vector<Transform> meant = model.placements(), placed = read->placements();
    for (size_t i = 0; i < 3; ++i) {
        SCOPED_TRACE(model.nodes[i].name);
        // No node may keep a flip; it has to move into the vertices and the triangles.
        EXPECT_GT(glm::determinant(read->nodes[i].local.basis), 0);
        const Surface &a = model.nodes[i].mesh->surfaces[0], &b = read->nodes[i].mesh->surfaces[0];
        // Sums over all corners in world space. They don't depend on the order of corners within a
        // triangle, which a flip has to swap.
        Vec3 middle_a(0), middle_b(0);
        for (uint32_t v : a.indices) middle_a += meant[i](a.positions[v]);
        for (uint32_t v : b.indices) middle_b += placed[i](b.positions[v]);
        EXPECT_LT(glm::distance(middle_a, middle_b), 1e-3f);
        for (size_t t = 0; t < b.triangles(); ++t) {
            const uint32_t* c = &b.indices[t * 3];
            // The cross product takes the third corner before the second, as front faces run
            // clockwise here. It must agree with the stored normal, or the face would show its
            // back.
            Vec3 out =
                glm::cross(b.positions[c[2]] - b.positions[c[0]], b.positions[c[1]] - b.positions[c[0]]);
            EXPECT_GT(glm::dot(out, b.normals[c[0]]), 0);
        }
    }
}

TEST(Gltf, BoundsWithoutReadingTheTriangles) {
    Model model = soldier();
    Result<Aabb> box = gltf_bounds(write_glb(model));
    ASSERT_TRUE(box) << box.why();
    EXPECT_LT(glm::length(box->min - model.bounds().min) + glm::length(box->max - model.bounds().max), 1e-4f);
}

TEST(Gltf, TheTextAloneTellsTheSizeUnlessNodesStandAskew) {
    Surface box = box_surface({100, 200, 300});
    const Mat3 turn = from_yaw(kPi / 4), lying(1, 0, 0, 0, 0, -1, 0, 1, 0);
    // The transpose of a rotation is its inverse, so the vertices are turned by -45 degrees and
    // the node can turn them back.
    for (Vec3& p : box.positions) p = glm::transpose(turn) * p;
    for (const bool askew : {false, true}) {
        Model model;
        // Quarter turns and scales carry a box along the axes to another such box, so the limits
        // written in the text are enough for this node.
        model.nodes.emplace_back().local = {lying * 0.01f, Vec3(5, 0, 0)};
        ModelNode& part = model.nodes.emplace_back();
        part.parent = 0;
        part.local.basis = askew ? turn : Mat3(1);  // it turns the box back
        part.mesh = make_mesh(box);
        const std::vector<std::byte> file = write_glb(model);
        const auto text = std::span(file).first(gltf_text_end(file));
        const std::optional<Aabb> outline = gltf_outline(text);
        const Result<Aabb> whole = gltf_bounds(file);
        ASSERT_TRUE(whole);
        // A node at 45 degrees would need the vertices: the turned limits enclose more than the
        // shape does. The outline then gives nothing rather than a size that is too large.
        EXPECT_EQ(outline.has_value(), !askew);
        if (outline) {
            EXPECT_LT(glm::distance(outline->min, whole->min) + glm::distance(outline->max, whole->max),
                      1e-4f);
        }
        // The file's z becomes the world's y, a hundredth as long. Turned back, the box is 300
        // deep, which gives 3. Left turned, it reaches (100 + 300) / sqrt(2), about 283, which
        // gives 2 * sqrt(2).
        EXPECT_NEAR(whole->size().y, askew ? 3 : 2 * std::sqrt(2.0f), 1e-3);
        EXPECT_NEAR(whole->center().x, 5, 1e-3);
        EXPECT_FALSE(gltf_outline(text.first(text.size() / 2)));
    }
}

TEST(Gltf, TextFormWithFilesBesideIt) {
    Model model;
    model.nodes.emplace_back().mesh = make_mesh(box_surface({1, 2, 3}));
    Glb glb(write_glb(model));
    ASSERT_TRUE(glb.change(R"("buffers":[{)", R"("buffers":[{"uri":"numbers%201.bin",)"));
    // The span looks into glb.text and holds until that string changes. The text goes in without
    // join(), so it is read as the plain JSON form.
    std::span<const std::byte> text = std::as_bytes(std::span(glb.text));
    // Nobody supplies the bytes of the named file yet, so this has to fail.
    EXPECT_FALSE(read_gltf(text));

    GltfOptions options;
    options.beside = [&](std::string_view path) -> Result<std::vector<std::byte>> {
        // The name must arrive decoded, with %20 as a space.
        if (path != "numbers 1.bin") return Error{"no such file"};
        auto* begin = reinterpret_cast<const std::byte*>(glb.numbers.data());
        return std::vector<std::byte>(begin, begin + glb.numbers.size());
    };
    Result<Model> read = read_gltf(text, "box", options);
    ASSERT_TRUE(read) << read.why();
    EXPECT_EQ(read->bounds().size(), Vec3(1, 2, 3));
    ASSERT_TRUE(glb.change("numbers%201.bin", "../numbers%201.bin"));
    // The path now leads out of the folder. The span is made anew because the change may have
    // moved the text.
    EXPECT_FALSE(read_gltf(std::as_bytes(std::span(glb.text)), "box", options));
}

TEST(Gltf, CurvedKeysBecomeStraightPieces) {
    Model model;
    model.nodes.emplace_back().name = "Door";
    auto clip = std::make_shared<Clip>();
    // Two keys thus need six values: slope, value, slope, then the same again. With all slopes
    // zero the door rests at both ends of its way.
    Vec3 still(0), open(0, 2, 0);  // the format puts each value between its slopes
    Track track{
        "Door", {{0, 1, 2, 3, 4, 5}, {still, still, still, still, open, still}}, {}, {{0, 1}, {{}, {}}}};
    clip->tracks = {track};
    model.clips = {clip};
    Glb glb(write_glb(model));
    // The writer gave the position six times, one per value. The change points its sampler to the
    // two times of the scale track, which is what that track is there for.
    ASSERT_TRUE(
        glb.change(R"("input":1,"interpolation":"LINEAR")", R"("input":3,"interpolation":"CUBICSPLINE")"));
    Result<Model> read = read_gltf(glb.join());
    ASSERT_TRUE(read) << read.why();
    const Keys<Vec3>& keys = read->clips.at(0)->tracks.at(0).position;
    // One second is cut into 30 straight pieces, which have 31 ends.
    ASSERT_EQ(keys.times.size(), 31u);
    for (size_t i = 0; i < keys.times.size(); ++i) {
        // Between two resting ends the cubic is 3t^2 - 2t^3, the same as smoothstep; halfway the
        // door stands at 1 of 2.
        EXPECT_NEAR(keys.values[i].y, 2 * smoothstep(0, 1, keys.times[i]), 1e-5f);
    }
}

}  // namespace
}  // namespace engine
