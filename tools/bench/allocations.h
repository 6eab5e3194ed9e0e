#pragma once
#include <cstdint>

int64_t allocations();  // so far, of the whole program
