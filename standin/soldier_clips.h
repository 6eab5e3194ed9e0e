#pragma once
// How soldiers move.
#include "standin/soldier_figure.h"

namespace standin {

std::vector<ClipPtr> make_clips(const Figure& figure);

}  // namespace standin
