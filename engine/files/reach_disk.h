#pragma once
#include <cstdio>

namespace engine {

// Waits until the disk itself holds what was written into an open file, so that a power cut leaves it whole.
bool reach_disk(std::FILE* file);

}  // namespace engine
