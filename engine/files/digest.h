#pragma once
#include <string>
#include <string_view>

namespace engine {

// SHA-256, as 64 hexadecimal digits: tells texts and files apart without showing them.
std::string digest(std::string_view bytes);

}  // namespace engine
