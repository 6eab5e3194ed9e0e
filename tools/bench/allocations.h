#pragma once
#include <cstdint>

int64_t allocations();  // since the program began
