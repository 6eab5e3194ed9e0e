#pragma once
#include <cstddef>
#include <string>

namespace engine {

// Random text that nobody can guess, for tokens and keys. Two hexadecimal digits a byte.
std::string random_key(size_t bytes);

}  // namespace engine
