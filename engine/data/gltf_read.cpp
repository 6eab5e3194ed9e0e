/*
 * Builds a whole model out of the bytes of a file. read_gltf_packed() opens it, lets read_nodes()
 * turn the tree and its meshes into nodes, then reads the clips and last the pictures, because
 * materials are first asked for while surfaces are read. read_nodes() keeps skins and meshes in
 * maps, so that nodes with the same mesh, skin and mirroring share one. The first error ends the
 * reading and is passed on. gltf_bounds() tries the cheap outline first and loads the model
 * without pictures if that gives nothing.
 */
#include <map>

#include "engine/data/gltf_clips.h"
#include "engine/data/gltf_outline.h"
#include "engine/data/gltf_surfaces.h"
#include "engine/data/gltf_tree.h"

namespace engine {
namespace {

struct BoundSkin {
    SkinPtr skin;
    Transform to_rest;  // moves the vertices to where they stand at rest
};

// Needs a skin with at least one joint, which read_tree() has made sure of. Without matrices the
// binds stay at the default Transform.
Result<BoundSkin> read_skin(GltfFile& file, const GltfTree& tree, int index) {
    const tinygltf::Skin& from = file.model().skins[size_t(index)];
    GltfRows ways;
    if (from.inverseBindMatrices >= 0) {
        Result<GltfRows> rows = file.rows(from.inverseBindMatrices, 16);
        if (!rows) return Error{rows.why()};
        if (rows->count() < from.joints.size()) return damaged("a skin with too few matrices");
        ways = std::move(*rows);
    }
    BoundSkin out{std::make_shared<Skin>(), {}};
    for (size_t i = 0; i < from.joints.size(); ++i) {
        Transform way;
        // The matrices are stored column by column with four numbers each, and the fourth is
        // skipped: k = 5 is column 1, row 2, at 1 * 4 + 2 = 6.
        for (int k = 0; k < 9 && ways.count() > 0; ++k)
            way.basis[k / 3][k % 3] = ways.real(i, k / 3 * 4 + k % 3);
        for (int k = 0; k < 3 && ways.count() > 0; ++k) way.origin[k] = ways.real(i, 12 + k);
        if (!finite(way)) return damaged("a skin without a place");
        out.skin->binds.push_back({tree.names[size_t(from.joints[i])], way});
    }

    // Vertices may be kept in other units or lie down; only the bones set that right. Seen from the first
    // bone they are brought to where they are shown, so that boxes, hulls and cuts can trust them.
    const std::vector<Bone>& bones = tree.skeletons[size_t(tree.skeleton_of_skin[size_t(index)])]->bones;
    // Follows a vertex through the first bind and then up the rests of the bones to the skeleton,
    // which gives its place at rest.
    Transform shown = out.skin->binds[0].mesh_to_bone;
    for (int b = tree.bones[size_t(from.joints[0])]; b >= 0; b = bones[size_t(b)].parent) {
        shown = bones[size_t(b)].rest * shown;
    }
    // How far shown is from changing nothing: the longest difference in the origin or in a column.
    float off = glm::length(shown.origin);
    for (int k = 0; k < 3; ++k) off = std::max(off, glm::length(shown.basis[k] - Mat3(1)[k]));
    Transform back = shown.inverse();
    Vec3 size = shown.scale();
    // Written with a negation so that a NaN counts as flat too. The product of the scales makes
    // the limit independent of the model's units.
    bool flat = !(std::abs(glm::determinant(shown.basis)) > 1e-6f * size.x * size.y * size.z);
    if (off < 1e-4f || flat || !finite(back)) return out;
    out.to_rest = shown;
    // The vertices will be moved by shown, so the binds undo that first: bind * back * shown is
    // the old bind, and the posed mesh stays the same.
    for (Skin::Bind& bind : out.skin->binds) bind.mesh_to_bone = bind.mesh_to_bone * back;
    return out;
}

Result<MeshPtr> read_mesh(GltfSurfaces& surfaces, const tinygltf::Mesh& from, size_t bones,
                          const Transform& at) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = from.name;
    for (const tinygltf::Primitive& primitive : from.primitives) {
        Result<Surface> surface = surfaces.read(primitive, bones);
        if (!surface) return Error{surface.why()};
        if (surface->indices.empty()) continue;
        if (at == Transform{}) {
            mesh->surfaces.push_back(std::move(*surface));
        } else {
            append(mesh->surfaces.emplace_back(), *surface, at);
        }
    }
    mesh->update_bounds();
    return mesh;
}

// Reads the nodes and hangs their meshes on them, the same one where mesh, skin and place of the vertices are the same.
Result<GltfTree> read_nodes(GltfFile& file, GltfSurfaces& surfaces) {
    Result<GltfTree> tree = read_tree(file.model());
    if (!tree) return tree;
    std::map<int, BoundSkin> skins;
    std::map<std::tuple<int, int, int>, MeshPtr> meshes;
    for (const GltfTree::Hung& hung : tree->meshes) {
        // Skin -1 gets an entry as well, whose null pointer is what unskinned nodes receive below.
        auto [skin, new_skin] = skins.try_emplace(hung.skin);
        if (new_skin && hung.skin >= 0) {
            Result<BoundSkin> read = read_skin(file, *tree, hung.skin);
            if (!read) return Error{read.why()};
            skin->second = std::move(*read);
        }
        // One bit for each axis: a mirror of (-1, 1, -1) gives 1 + 4 = 5.
        int mirrored = (hung.mirror.x < 0) + 2 * (hung.mirror.y < 0) + 4 * (hung.mirror.z < 0);
        auto [mesh, new_mesh] = meshes.try_emplace({hung.mesh, hung.skin, mirrored});
        if (new_mesh) {
            size_t bones = hung.skin < 0 ? 0 : skin->second.skin->binds.size();
            Transform at = hung.skin < 0 ? scaling(hung.mirror) : skin->second.to_rest;
            Result<MeshPtr> read = read_mesh(surfaces, file.model().meshes[size_t(hung.mesh)], bones, at);
            if (!read) return Error{read.why()};
            // A mesh without extent leaves a null entry, so other nodes that hang it skip it
            // without reading it again.
            if (!(*read)->bounds.empty()) mesh->second = std::move(*read);
        }
        if (!mesh->second) continue;
        tree->nodes[size_t(hung.node)].mesh = mesh->second;
        tree->nodes[size_t(hung.node)].skin = skin->second.skin;
    }
    return tree;
}

}  // namespace

Result<Model> read_gltf(std::span<const std::byte> bytes, std::string name, const GltfOptions& options) {
    return read_gltf_packed(bytes, std::move(name), options, {});
}

Result<Model> read_gltf_packed(std::span<const std::byte> bytes, std::string name, const GltfOptions& options,
                               ReadFile again) {
    Result<GltfFile> file = GltfFile::open(bytes, options);
    if (!file) return Error{file.why()};
    GltfMaterials materials(*file, name, std::move(again));
    GltfSurfaces surfaces(*file, materials);
    Result<GltfTree> tree = read_nodes(*file, surfaces);
    if (!tree) return Error{tree.why()};

    Model out;
    out.name = std::move(name);
    out.nodes = std::move(tree->nodes);
    out.skeletons = std::move(tree->skeletons);
    for (const tinygltf::Animation& from : file->model().animations) {
        Result<ClipPtr> clip = read_clip(*file, from, *tree);
        if (!clip) return Error{clip.why()};
        out.clips.push_back(std::move(*clip));
    }
    if (options.pictures) {
        Result<int> pictures = materials.read_pictures();
        if (!pictures) return Error{pictures.why()};
    }
    return out;
}

Result<Aabb> gltf_bounds(std::span<const std::byte> file, GltfOptions options) {
    if (const std::optional<Aabb> box = gltf_outline(file)) return *box;
    options.pictures = false;
    Result<Model> model = read_gltf(file, {}, options);
    if (!model) return Error{model.why()};
    return model->bounds();
}

}  // namespace engine
