#pragma once
// How the nodes of a glTF file stand in a model: which are bones, where skeletons begin, what hangs on what.
#include "engine/data/gltf_file.h"

namespace engine {

inline Transform scaling(Vec3 by) { return {Mat3(by.x, 0, 0, 0, by.y, 0, 0, 0, by.z), Vec3(0)}; }

struct GltfTree {
    std::vector<ModelNode> nodes;  // without their meshes and skins
    std::vector<SkeletonDataPtr> skeletons;

    // A mesh of the file, with its skin or -1, and the node that gets it. A node is never mirrored, since that would
    // turn front faces into back faces: the mesh is mirrored instead, by 1 or -1 along each axis.
    struct Hung {
        int node, mesh, skin;
        Vec3 mirror{1};
    };
    std::vector<Hung> meshes;
    std::vector<int> skeleton_of_skin;

    // By the file's numbers: the name that clips know a node by (none if nothing can move it), and its bone.
    std::vector<std::string> names;
    std::vector<int> bones;
    std::vector<Vec3> mirrors;  // of the nodes above each node: its keys are given within them
};

Result<GltfTree> read_tree(const tinygltf::Model& file);

}  // namespace engine
