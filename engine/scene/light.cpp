#include "engine/scene/light.h"

#include "engine/scene/scene.h"

namespace engine {

void Light::enter() { scene_world_of(*this).lights.push_back(this); }
void Light::leave() { std::erase(scene_world_of(*this).lights, this); }

}  // namespace engine
