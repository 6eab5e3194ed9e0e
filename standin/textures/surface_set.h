#pragma once
// A surface set in the register: the colour, normal and packed images of one name.
#include <string>

#include "standin/textures/surface_maps.h"

namespace standin {

struct SurfaceSet {
    // name as in the file names; metres: side length on a wall; mean: linear colour in percent.
    SurfaceSet(std::string name, float metres, Vec3 mean, void (*make)(SurfaceMaps&), float relief_scale = 1,
               const char* file = __builtin_FILE());
};

}  // namespace standin
