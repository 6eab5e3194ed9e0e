#pragma once
// A thin line round what can be picked up, so that it is found among all that merely lies about.
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

struct Rim {
    Color color{1, 1, 1};
    float width = 1.6f;  // pixels of a screen 1080 high
    float seen = 15;     // [m]
};
inline constexpr std::string_view OUTLINE_NAME = "Contorno";  // their names begin so

MeshObject& add_outline(MeshObject& part, const Rim& rim = {});
void add_outline(Placed& thing);               // round all meshes below it
void make_outline_ahead(const MeshPtr& mesh);  // or the first one costs it

}  // namespace game
