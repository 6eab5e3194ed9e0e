#pragma once
// What the asset library does to soldiers before the first of them is built.
#include "game/content/assets.h"

namespace game {
using namespace engine;

ModelPtr with_one_body(
    const ModelPtr& model);                 // its parts as one mesh "CorpoUnido"; itself where they can't be
float skeleton_height(const Model& model);  // [m] standing at rest; 0 without a head
float character_scale(const Model& model);  // to CHARACTER_HEIGHT
uint32_t color_key(Color color);            // the same for colours that look alike

}  // namespace game
