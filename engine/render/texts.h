#pragma once
// The letters of texts in the world, as meshes made by the interface's painter.
#include <string>
#include <unordered_map>

#include "engine/scene/drawable.h"

namespace engine {

class Texts {
public:
    struct Made {
        MeshPtr mesh;  // a surface for each picture of letters
        std::vector<MaterialPtr> materials;
    };
    const Made& get(const WorldText& text);
    void sweep();

private:
    struct Held {
        Ref<WorldText> owner;
        std::string signature;
        Made made;
    };
    std::unordered_map<uint64_t, Held> held_;
};

}  // namespace engine
