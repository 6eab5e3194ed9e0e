#pragma once
// Branches as leaf cards show them: four different ones a picture, each with its stem at the lower middle.
#include "engine/data/image.h"

namespace standin {

engine::Image needle_sprays();
engine::Image broad_sprays();

}  // namespace standin
