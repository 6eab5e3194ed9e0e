#pragma once
// A plain drawing of a model, to look at while it is built: a studio with two soft lamps, no shadows.
#include <vector>

#include "engine/data/model.h"

namespace standin {

using namespace engine;

struct PreviewCamera {
    Vec3 eye, target;
    float fov = 0;  // degrees from top to bottom; 0 draws without perspective, `height` metres tall
    float height = 1;
    Vec3 up{0, 1, 0};
    float near = 0.03f;
};
Image draw(const Model& model, const PreviewCamera& camera, IVec2 size);
// From the left, from the right, from above and at a slant, on one sheet.
Image contact_sheet(const Model& model, int width = 1600);

}  // namespace standin
