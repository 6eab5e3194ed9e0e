/*
 * Builds one small Model from fixed numbers and seeds, made afresh at each call. Skeleton, skin
 * and materials come first, because the nodes refer to them. The nodes refer to each other by
 * place in the list: Body 0, Rig 1, Badge 2, Torso 3, Hair 4, Lamp 5, Squeezed 6. A node put in
 * between shifts the numbers after it, and the parents given as plain numbers must follow.
 */
#pragma once
// A small model with all that a model file can hold.
#include "engine/base/rng.h"
#include "engine/data/model.h"

namespace engine {

inline Transform at(Vec3 origin, Vec3 turn = Vec3(0), float scale = 1) {
    return {from_euler(turn) * scale, origin};
}

inline Image picture(int size, uint32_t seed) {
    Rng rng(seed);
    Image image(size, size);
    for (std::byte& b : image.pixels) b = std::byte(rng.u32());
    return image;
}

// A body of two meshes on three bones, with a badge on one of them, and a lamp beside it.
inline Model soldier() {
    auto skeleton = std::make_shared<SkeletonData>();
    skeleton->bones = {{"Hips", -1, at({0, 1, 0})},
                       {"Spine", 0, at({0, 0.3f, 0}, {0.1f, 0, 0})},
                       {"Head", 1, at({0, 0.4f, 0})}};
    auto skin = std::make_shared<Skin>();
    std::vector<Transform> rest = skeleton->rest_in_skeleton();
    // Each bind undoes the rest placement of its bone within the skeleton. In the rest pose the
    // two cancel out, and a skinned vertex stays where it was modelled.
    for (size_t b = 0; b < 3; ++b) skin->binds.push_back({skeleton->bones[b].name, rest[b].inverse()});

    MaterialPtr cloth = make_material({0.5f, 0.25f, 0.125f}, 0.75f);
    cloth->name = "pintura";
    cloth->set("albedo_tex", Param(make_texture("cloth", picture(16, 1))));
    cloth->set("normal_tex", Param(make_texture("folds", picture(8, 2), false)));
    Image rough(8, 8, PixelFormat::r8);
    for (std::byte& b : rough.pixels) b = std::byte(200);
    cloth->set("roughness_tex", Param(make_texture("rough", rough, false)));
    MaterialPtr hair = make_material({2, 2, 2, 0.5f});
    hair->name = "hair";
    hair->blend = Blend::cut_out;
    hair->cut_at = 0.25f;
    hair->two_sided = true;
    hair->set("emission_color", Color{3, 1.5f, 0});

    auto skinned = [&](Surface s, Vec3 place, int bones, MaterialPtr material) {
        Surface out;
        append(out, s, at(place));
        out.material = std::move(material);
        out.bones_per_vertex = bones;
        // Comes after append, so that there are positions to count. With 4 bones the indices are
        // 0, 1, 2, 0 at 0.25 each, so the first bone pulls with 0.5; with 8 they go round the
        // three bones at 0.125 each. Both sets of weights add up to 1.
        for (size_t v = 0; v < out.positions.size(); ++v) {
            for (int k = 0; k < bones; ++k) {
                out.bones.push_back(uint16_t(k % 3));
                out.weights.push_back(1.0f / float(bones));
            }
        }
        return out;
    };
    Model model;
    model.skeletons = {skeleton};
    auto node = [&](std::string name, int parent, Transform local) {
        ModelNode n;
        n.name = std::move(name), n.parent = parent, n.local = local;
        model.nodes.push_back(n);
        // The pointer is good only until the next call, which may move the nodes as the list
        // grows. Finish with it before adding another node.
        return &model.nodes.back();
    };
    node("Body", -1, at({0, 0, 0}));
    ModelNode* rig = node("Rig", 0, at({1, 0, 0}, {0, kPi / 2, 0}));
    rig->is_skeleton = true, rig->skeleton = 0;
    ModelNode* badge = node("Badge", 1, at({0, 0.1f, 0.2f}));
    badge->bone = 1;
    badge->mesh = make_mesh(quad_surface({0.1f, 0.1f}));
    badge->mesh->surfaces[0].material = cloth;
    for (int bones : {4, 8}) {
        Surface part = bones == 4 ? box_surface({0.5f, 1, 0.25f}) : sphere_surface(0.125f, 8, 6);
        ModelNode* n = node(bones == 4 ? "Torso" : "Hair", 1, {});
        n->mesh = make_mesh(skinned(part, {0, bones == 4 ? 1 : 1.75f, 0}, bones, bones == 4 ? cloth : hair),
                            n->name);
        n->skin = skin, n->skeleton = 0;
    }
    node("Lamp", -1, at({0, 3, 0}, {0.5f, 0.25f, 0.125f}, 2));
    // The first two axes are not at right angles: a shear, which no turn and scale along the axes
    // can express. Its parent, 5, is the lamp.
    node("Squeezed", 5, {Mat3(1, 0.5f, 0, 0, 1, 0, 0, 0, 1), Vec3(1, 2, 3)});

    auto clip = std::make_shared<Clip>();
    clip->name = "Rig|Run";
    clip->loop = true;
    clip->length = 0.5f;
    // This track goes by the name of a bone, the next one by that of a plain node.
    Track hips{"Hips", {{0, 0.5f}, {{0, 1, 0}, {0, 0.9f, 0}}}, {{0, 0.25f, 0.5f}, {}, true}, {}};
    for (float a : {0.0f, 0.5f, 1.0f}) hips.rotation.values.push_back(glm::quat_cast(from_yaw(a)));
    Track lamp{"Lamp", {}, {}, {{0.0f}, {{2, 2, 2}}}};
    clip->tracks = {hips, lamp};
    model.clips = {clip};
    return model;
}

}  // namespace engine
