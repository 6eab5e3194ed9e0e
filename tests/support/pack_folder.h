#pragma once
// Where the build has put the assets that were made for the game: beside the folder of the test programs.
#include <filesystem>
#include <string>

inline std::string pack_folder() {
    return (std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "pack").string();
}
