#pragma once
#include <cstdio>
#include <filesystem>

namespace engine {

// Opens a file to write at its end, for this program alone: null while another program has it open.
std::FILE* open_alone(const std::filesystem::path& path);

}  // namespace engine
