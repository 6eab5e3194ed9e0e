#pragma once
#include <map>

#include "engine/data/card_only.h"
#include "engine/data/gltf_file.h"
#include "engine/data/gltf_packed.h"

namespace engine {

// Makes the materials that are asked for, each once, and afterwards their pictures.
class GltfMaterials {
public:
    GltfMaterials(const GltfFile& file, std::string name, ReadFile again)
        : file_(file), in_(file.model()), name_(std::move(name)), again_(std::move(again)) {}

    // -1 gives the plain material; nothing for a wrong number.
    MaterialPtr get(int index, bool vertex_colors);
    Result<int> read_pictures();  // how many; damaged ones are reported and taken out of their materials

private:
    TexturePtr texture(int index, bool srgb);
    TexturePtr packed_texture(int image) const;
    void take_out(const std::vector<TexturePtr>& textures);

    const GltfFile& file_;
    const tinygltf::Model& in_;
    std::string name_;  // of the model, for reports
    ReadFile again_;
    std::map<std::pair<int, bool>, MaterialPtr> materials_;
    std::map<std::pair<int, bool>, TexturePtr> textures_;
    std::map<int, std::vector<TexturePtr>> users_;  // of each image
};

}  // namespace engine
