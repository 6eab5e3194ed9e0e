#include "engine/scene/light.h"

#include "engine/scene/graphics.h"

namespace engine {

void Light::enter() { visual_world_of(*this).lights.push_back(this); }
void Light::leave() { std::erase(visual_world_of(*this).lights, this); }

}  // namespace engine
