#pragma once
// Values as text that a person can read and that reads back as the same kind:
//   true   3   1.0   "text"   [1, 2]   {"key": 1, 7: "seven"}   vec3(0.0, 1.0, 0.0)   color(...)   null
#include <string>
#include <string_view>

#include "engine/base/result.h"
#include "engine/files/value.h"

namespace engine {

std::string write_value(const Value& value);
Result<Value> read_value(std::string_view text);

// Reads the value at the place `at` of a longer text and moves on behind it.
Result<Value> read_value(std::string_view text, size_t& at);
std::string quoted(std::string_view text);

}  // namespace engine
