#pragma once
// How soldiers move.
#include "standin/soldiers/kit/figure.h"

namespace standin {

std::vector<ClipPtr> make_clips(const Figure& figure);

}  // namespace standin
