#pragma once
#include "engine/files/file_tree.h"

namespace engine {

// The first bytes of a packaged file, or all where it is shorter.
Result<Bytes> read_beginning(std::string_view path, size_t most);

}  // namespace engine
