#pragma once
// What a model file holds: nodes with their names in the file's order, meshes, skeletons, skins and clips.
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/result.h"
#include "engine/data/mesh.h"

namespace engine {

struct Bone {
    std::string name;
    int parent = -1;  // parents come first
    Transform rest;   // relative to the parent
};

struct SkeletonData {
    std::vector<Bone> bones;  // each name once
    // The first bone of that name, or whose name ends with "_" or ":" and it; -1 if there is none.
    int find(std::string_view name) const;
    std::vector<Transform> rest_in_skeleton() const;
};
using SkeletonDataPtr = std::shared_ptr<SkeletonData>;

// Which bone moves each entry of a mesh's bone list, and the way from the mesh to that bone at rest.
struct Skin {
    struct Bind {
        std::string bone;
        Transform mesh_to_bone;
    };
    std::vector<Bind> binds;
};
using SkinPtr = std::shared_ptr<Skin>;

template <class T>
struct Keys {
    std::vector<float> times;
    std::vector<T> values;
    bool stepped = false;
    bool empty() const { return times.empty(); }
};

struct Track {
    std::string node;  // a bone, or a node of the model
    Keys<Vec3> position;
    Keys<Quat> rotation;
    Keys<Vec3> scale;
};

struct Clip {
    std::string name;
    float length = 0;
    bool loop = false;
    bool root_locked = false;  // its horizontal hip keys have been pinned
    std::vector<Track> tracks;
    // Also found by the last part of its name: "Rig|Idle" and "x/Idle" answer to "Idle".
    std::string_view short_name() const;
};
using ClipPtr = std::shared_ptr<Clip>;

struct ModelNode {
    std::string name;
    int parent = -1;  // parents come first; otherwise the order of the file
    Transform local;
    MeshPtr mesh;
    SkinPtr skin;
    int skeleton = -1;  // the skeleton that it is or that its skin hangs on
    bool is_skeleton = false;
    int bone = -1;  // the bone that it hangs on; its parent is then the skeleton. Skinned ones hang on none
};

struct Model {
    std::string name;
    std::vector<ModelNode> nodes;
    std::vector<SkeletonDataPtr> skeletons;
    std::vector<ClipPtr> clips;
    std::vector<Transform> placements() const;        // of the nodes in the model's space, at rest
    Aabb bounds() const;                              // of all meshes in the model's space
    ClipPtr clip(std::string_view short_name) const;  // the first one of that name
};
using ModelPtr = std::shared_ptr<Model>;

struct GltfOptions {
    bool pictures = true;  // false: textures keep their names only, for machines that draw nothing
    // Reads a file that the model names, by its path from the model's folder; text forms often keep their
    // numbers and pictures beside them. Without it such a model gives an error.
    std::function<Result<std::vector<std::byte>>(std::string_view path)> beside;
};

// Binary or text glTF. A damaged file gives an error, never a crash; a damaged picture is only reported.
Result<Model> read_gltf(std::span<const std::byte> file, std::string name = {},
                        const GltfOptions& options = {});
// The model's bounds without reading its triangles and pictures.
Result<Aabb> gltf_bounds(std::span<const std::byte> file, GltfOptions options = {});
// What read_gltf reads back. Larger pictures become fine JPEG, which load in a third of the time; normals and
// pictures that can be seen through are stored without loss.
std::vector<std::byte> write_glb(const Model& model);

}  // namespace engine
