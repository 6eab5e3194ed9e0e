#pragma once
#include <cstddef>
#include <vector>

namespace engine {

using Bytes = std::vector<std::byte>;

}  // namespace engine
