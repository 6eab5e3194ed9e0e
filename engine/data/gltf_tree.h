#pragma once
// How the nodes of a glTF file stand in a model: which are bones, where skeletons begin, what hangs on what.
#include "engine/data/gltf_file.h"

namespace engine {

struct GltfTree {
    std::vector<ModelNode> nodes;  // without their meshes and skins
    std::vector<SkeletonDataPtr> skeletons;

    // A mesh of the file, with its skin or -1, and the node that gets it.
    struct Hung {
        int node, mesh, skin;
    };
    std::vector<Hung> meshes;
    std::vector<int> skeleton_of_skin;

    // By the file's numbers: the name that clips know a node by (none if nothing can move it), and its bone.
    std::vector<std::string> names;
    std::vector<int> bones;
};

Result<GltfTree> read_tree(const tinygltf::Model& file);

}  // namespace engine
