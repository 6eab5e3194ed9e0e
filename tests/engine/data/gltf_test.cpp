#include <gtest/gtest.h>

#include "tests/engine/data/soldier.h"

namespace engine {
namespace {

void expect_near(const Transform& a, const Transform& b) {
    for (int k = 0; k < 3; ++k) EXPECT_LT(glm::length(a.basis[k] - b.basis[k]), 1e-4f);
    EXPECT_LT(glm::length(a.origin - b.origin), 1e-4f);
}

void expect_same(const Surface& a, const Surface& b) {
    ASSERT_EQ(a.indices.size(), b.indices.size());
    ASSERT_EQ(a.bones_per_vertex, b.bones_per_vertex);
    size_t bones = size_t(a.bones_per_vertex);
    int different = 0;
    for (size_t i = 0; i < a.indices.size(); ++i) {
        size_t v = a.indices[i], w = b.indices[i];
        bool same = a.positions[v] == b.positions[w] && glm::length(a.normals[v] - b.normals[w]) < 1e-5f &&
                    glm::length(a.tangents[v] - b.tangents[w]) < 1e-5f && a.uv[v] == b.uv[w];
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
        for (size_t k = 0; a.skin && k < 3; ++k) {
            EXPECT_EQ(a.skin->binds[k].bone, b.skin->binds.at(k).bone);
            expect_near(a.skin->binds[k].mesh_to_bone, b.skin->binds.at(k).mesh_to_bone);
        }
    }
    ASSERT_EQ(read->skeletons.size(), 1u);
    ASSERT_EQ(read->skeletons[0]->bones.size(), 3u);
    for (size_t b = 0; b < 3; ++b) {
        EXPECT_EQ(read->skeletons[0]->bones[b].name, model.skeletons[0]->bones[b].name);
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
    EXPECT_TRUE(cloth.texture("albedo_tex")->srgb);
    EXPECT_EQ(cloth.texture("normal_tex")->image.pixels, wanted.texture("normal_tex")->image.pixels);
    EXPECT_FALSE(cloth.texture("normal_tex")->srgb);
    Color rough = cloth.texture("roughness_tex")->image.color(3, 3);
    EXPECT_NEAR(rough.rgba()[int(cloth.real("roughness_channel"))], 200.0f / 255, 0.01f);

    const Material& hair = *read->nodes[4].mesh->surfaces[0].material;
    EXPECT_EQ(hair.blend, Blend::cut_out);
    EXPECT_EQ(hair.cut_at, 0.25f);
    EXPECT_TRUE(hair.two_sided);
    EXPECT_TRUE(near(hair.color("albedo_color").rgba(), {2, 2, 2, 0.5f}));
    Vec3 light = srgb_to_linear(hair.color("emission_color").rgb()) * hair.real("emission_energy", 1);
    EXPECT_LT(glm::distance(light, srgb_to_linear({3, 1.5f, 0})), 1e-3f);
}

}  // namespace
}  // namespace engine
