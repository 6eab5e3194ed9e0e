// Soldiers: one mesh for the whole body, the same height for all, team colours, hips that stay in place.
#include "game/content/characters.h"

#include "engine/anim/anim.h"
#include "engine/base/cache.h"
#include "engine/data/shadow_levels.h"
#include "engine/scene/drawable.h"
#include "game/core/tables/outfits.h"

namespace game {
namespace {

// Held as state of the current game, so soldiers that share a source material, a team colour and
// an outfit share the tinted material as well.
struct Tints {
    Cache<std::tuple<const Material*, uint32_t, std::string>, MaterialPtr> made{
        Lifetime::owner};                             // by colour and outfit
    MaterialPtr bare = std::make_shared<Material>();  // in place of a surface's that has none
};

// Builds a new material and leaves the source as it is, since other models may use it. The team
// colour and the outfit are set in every case; what the surface itself looked like is added after
// them.
MaterialPtr tint(const Material& source, Color team, std::string_view outfit) {
    auto it = std::make_shared<Material>();
    it->program = Assets::TEAM_SWAP_SHADER;
    it->set("target_color", team);
    Outfits::apply(*it, outfit);
    // Colour and images are carried over from a "standard" material alone. With any other program
    // the result has just the team colour and whatever the outfit sets.
    if (source.program != "standard") return it;
    it->set("albedo_color", source.color("albedo_color"));
    if (TexturePtr image = source.texture("albedo_tex")) it->set("albedo_tex", image);
    if (TexturePtr image = source.texture("normal_tex"))
        it->set("normal_tex", image), it->set("use_normal", 1);
    // The roughness image goes in under another name, "rm_tex". As with the normal map, its switch
    // is set only together with an image, so the shader isn't told to use one that is missing.
    if (TexturePtr image = source.texture("roughness_tex")) it->set("rm_tex", image), it->set("use_rm", 1);
    return it;
}

// Parts that can become one mesh: they hang on the skeleton by their skin alone.
std::vector<size_t> parts_of(const Model& model, size_t skeleton) {
    std::vector<size_t> parts;
    // A mesh that follows a single bone (bone >= 0) is not taken, nor is one that hangs anywhere
    // but directly on the skeleton's node.
    for (size_t i = 0; i < model.nodes.size(); ++i)
        if (model.nodes[i].mesh && model.nodes[i].parent == int(skeleton) && model.nodes[i].bone < 0)
            parts.push_back(i);
    for (size_t i : parts) {
        const ModelNode& part = model.nodes[i];
        // One unsuitable part rules out the whole merge, hence the empty list. A part with a
        // transform of its own can't be taken because the vertices are later joined without being
        // moved.
        if (!part.skin || part.local != Transform()) return {};
        for (const Surface& s : part.mesh->surfaces)
            if (s.positions.empty() || (s.bones_per_vertex != 4 && s.bones_per_vertex != 8)) return {};
    }
    return parts;
}

// Takes a part's bindings into the common ones; returns where each of them is now.
std::vector<uint16_t> join(Skin& all, const Skin& own) {
    // place[i] is the index in the common skin of the part's binding i. If the common skin holds
    // A, B and the part has C, A, the result is {2, 0} and the common skin becomes A, B, C.
    std::vector<uint16_t> place;
    for (const Skin::Bind& bind : own.binds) {
        size_t at = 0;
        // Both the bone and the matrix must agree. Parts bound to the same bone with different
        // matrices need separate entries, or the vertices of one would be displaced.
        while (at < all.binds.size() &&
               (all.binds[at].bone != bind.bone || all.binds[at].mesh_to_bone != bind.mesh_to_bone))
            ++at;
        if (at == all.binds.size()) all.binds.push_back(bind);
        place.push_back(uint16_t(at));
    }
    return place;
}

}  // namespace

// Returns the very pointer it was given when there is no skeleton or fewer than two parts fit;
// otherwise a changed copy, with the given model untouched. Only the first skeleton node is looked
// at.
ModelPtr with_one_body(const ModelPtr& model) {
    auto first = std::ranges::find(model->nodes, true, &ModelNode::is_skeleton);
    if (first == model->nodes.end()) return model;
    const size_t skeleton = size_t(first - model->nodes.begin());
    std::vector<size_t> parts = parts_of(*model, skeleton);
    if (parts.size() < 2) return model;

    auto mesh = std::make_shared<Mesh>();
    auto skin = std::make_shared<Skin>();
    bool simplified = false;
    for (size_t i : parts) {
        std::vector<uint16_t> place = join(*skin, *model->nodes[i].skin);
        // A copy on purpose: the bone numbers are rewritten below, and the source mesh still
        // belongs to the given model.
        for (Surface surface : model->nodes[i].mesh->surfaces) {
            simplified |= !surface.levels.empty();
            // The numbers referred to the part's own skin and now have to refer to the common one.
            // A number beyond the part's bindings becomes 0, so it can't reach outside the list.
            for (uint16_t& bone : surface.bones) bone = bone < place.size() ? place[bone] : 0;
            // Surfaces are joined when they point to the same material object, which leaves one
            // surface for each material. Two equal but separate materials stay apart.
            auto same = std::ranges::find(mesh->surfaces, surface.material, &Surface::material);
            if (same == mesh->surfaces.end())
                mesh->surfaces.push_back(std::move(surface));
            else
                append(*same, surface);
        }
    }
    // If any part came with simplified levels, the surfaces that have none after joining get them
    // too, so the body doesn't mix surfaces with and without levels.
    for (Surface& surface : mesh->surfaces)
        if (simplified && surface.levels.empty()) make_all_levels(surface);
    mesh->update_bounds();

    auto merged = std::make_shared<Model>(*model);
    merged->nodes.clear();
    std::vector<int> place;  // of each node; -1 for those that have gone
    // Drops the parts and everything below them, and renumbers the rest. Parents must come before
    // their children, since place[parent] is read here. With the skeleton as node 0, parts 1 and 2
    // and another child 3, place becomes {0, -1, -1, 1} and the new body is node 2.
    for (size_t i = 0; i < model->nodes.size(); ++i) {
        ModelNode node = model->nodes[i];
        bool goes = std::ranges::find(parts, i) != parts.end() ||
                    (node.parent >= 0 && place[size_t(node.parent)] < 0);
        place.push_back(goes ? -1 : int(merged->nodes.size()));
        if (goes) continue;
        if (node.parent >= 0) node.parent = place[size_t(node.parent)];
        merged->nodes.push_back(std::move(node));
    }
    ModelNode body;
    body.name = "CorpoUnido";
    body.parent = place[skeleton];
    body.mesh = std::move(mesh);
    body.skin = std::move(skin);
    // Needs no renumbering, unlike the parent: the copy keeps the model's list of skeletons.
    body.skeleton = model->nodes[parts[0]].skeleton;
    merged->nodes.push_back(std::move(body));
    return merged;
}

float skeleton_height(const Model& model) {
    std::vector<Transform> placed = model.placements();
    for (size_t i = 0; i < model.nodes.size(); ++i) {
        if (!model.nodes[i].is_skeleton) continue;
        const SkeletonData& skeleton = *model.skeletons[size_t(model.nodes[i].skeleton)];
        int top = skeleton.find("HeadTop_End");
        if (top < 0) top = skeleton.find("Head");
        if (top < 0) return 0;
        std::vector<Transform> rest = skeleton.rest_in_skeleton();
        float lowest = kInfinity;
        for (const Transform& bone : rest) lowest = std::min(lowest, placed[i](bone.origin).y);
        return std::max(placed[i](rest[size_t(top)].origin).y - lowest, 0.0f) *
               1.03f;  // the skin lies over it
    }
    return 0;
}

// With a box of 0.9 and bones of 1.8, 0.9 is below 0.6 * 1.8 = 1.08, so the bones decide; a box of
// 1.2 would be kept. The lower limit avoids a division by zero for a model with neither.
float character_scale(const Model& model) {
    Aabb box = model.bounds();
    float height = box.empty() ? 0 : box.size().y, bones = skeleton_height(model);
    if (bones > 0 && height < 0.6f * bones) height = bones;  // a box that misses most of the body
    return Assets::CHARACTER_HEIGHT / std::max(height, 0.001f);
}

void Assets::team_tint(Placed& model, Color team, std::string_view outfit) {
    Tints& tints = Game::current().state<Tints>();
    for (MeshObject* part : model.find_all<MeshObject>()) {
        if (!part->mesh()) continue;
        // A material already set on the object goes before the mesh's own, so the result of an
        // earlier call would be the source of the next. The resize gives each surface an entry,
        // null where nothing was set.
        std::vector<MaterialPtr> worn = part->look().surface_materials;
        worn.resize(part->mesh()->surfaces.size());
        for (size_t i = 0; i < worn.size(); ++i) {
            MaterialPtr source = worn[i] ? worn[i] : part->mesh()->surfaces[i].material;
            // One shared object, not a new one each time: its address is part of the key below.
            if (!source) source = tints.bare;
            worn[i] = tints.made.get(
                {source.get(), color_key(team), std::string(outfit)},
                [&] { return tint(*source, team, outfit); }, source);
        }
        part->change().surface_materials = std::move(worn);
    }
}

void Assets::lock_root_motion(ClipPlayer& player) {
    Object* root = player.parent();
    if (!root) return;
    std::vector<Skeleton*> skeletons = root->find_all<Skeleton>();
    for (const ClipPtr& clip : player.clips) {
        // The keys are rewritten in the clip itself, so the flag travels with the clip and the
        // work is done once, with the skeletons of the first player that brings it.
        if (std::exchange(clip->root_locked, true)) continue;
        for (Track& track : clip->tracks) {
            if (!track.node.ends_with("Hips")) continue;
            for (Skeleton* skeleton : skeletons) {
                int bone = skeleton->find_bone(track.node);
                if (bone < 0) continue;
                Vec3 rest = skeleton->rest(bone).origin, size = glm::abs(rest);
                // The hips rest well above the ground, so the largest part of their rest position
                // tells which axis points up: z for (0, 2, 98), y for (0, 1, 0.02). A tie goes to
                // y.
                int up = size.z > size.x && size.z > size.y ? 2 : 1;
                // Keeps the rise and fall of the hips and pins the other two axes to rest. With
                // rest (0, 1, 0.02), the key (0.4, 0.95, 1.3) becomes (0, 0.95, 0.02).
                for (Vec3& key : track.position.values) {
                    float height = key[up];
                    key = rest;
                    key[up] = height;
                }
                break;
            }
        }
    }
}

}  // namespace game
