/*
 * Reads JSON text into a Value and writes a Value as JSON, with its keys sorted on request.
 */
#pragma once
#include <string>
#include <string_view>

#include "engine/base/result.h"
#include "engine/files/value.h"

namespace engine {

Result<Value> read_json(std::string_view text);
enum class JsonStyle { compact, indented };  // two blanks
std::string write_json(const Value& value, JsonStyle style = JsonStyle::compact, bool sorted_keys = false);

}  // namespace engine
