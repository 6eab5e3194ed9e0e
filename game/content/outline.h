#pragma once
// A thin line round things that can be picked up, to tell them from things that merely lie about.
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

struct Rim {
    Color color{1, 1, 1};
    float width = 1.6f;  // pixels of a screen 1080 high
    float seen = 15;     // [m] from the camera at which the line is seen
};
inline constexpr std::string_view OUTLINE_NAME = "Contorno";  // the names of all its objects begin so

MeshObject& add_outline(MeshObject& part, const Rim& rim = {});
void add_outline(Placed& thing);  // round all meshes below it
// Call while loading: making an outline takes some milliseconds.
void make_outline_ahead(const MeshPtr& mesh);

}  // namespace game
