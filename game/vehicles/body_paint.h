#pragma once
// The paint of cars and jet-skis. Their models say by a material's name what is bodywork; glass, lamps and tyres
// keep their look.
#include <string_view>
#include <vector>

#include "engine/data/material.h"
#include "engine/tree/placed.h"

namespace game {
using namespace engine;

struct BodyPaint {
    Color color;
    float metal = -1, rough = -1;  // below 0: as the model has them
    bool solid = false;            // the colour alone, without the model's pictures
};

bool is_body_paint(std::string_view material);
// Put over the model's own materials, whatever paint it had. The new materials belong to this vehicle only.
std::vector<MaterialPtr> paint_body(Placed& model, const BodyPaint& paint);

}  // namespace game
