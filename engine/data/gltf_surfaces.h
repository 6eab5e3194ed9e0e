#pragma once
#include "engine/data/gltf_file.h"
#include "engine/data/gltf_materials.h"

namespace engine {

// Reads the triangles of a file.
class GltfSurfaces {
public:
    GltfSurfaces(GltfFile& file, GltfMaterials& materials) : file_(file), materials_(materials) {}

    // With as many bones as the skin binds; 0 for a mesh without a skin. Lines and points give an empty
    // surface.
    Result<Surface> read(const tinygltf::Primitive& from, size_t bones);

private:
    // All of these return what is wrong, or nothing.
    std::string read_triangles(const tinygltf::Primitive& from, size_t rows, Surface& out);
    std::string read_looks(const tinygltf::Primitive& from, size_t rows, Surface& out);
    std::string read_weights(const tinygltf::Primitive& from, size_t rows, size_t bones, Surface& out);

    GltfFile& file_;
    GltfMaterials& materials_;
    // Many surfaces may share one long list of vertices: each takes only the rows that its triangles use.
    std::vector<uint32_t> place_, used_;
};

}  // namespace engine
