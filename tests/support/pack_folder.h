#pragma once
// Where the build has put the assets that were made for the game: beside the folder of the test programs.
#include <filesystem>
#include <string>

#include "engine/scene/window.h"

inline std::string pack_folder() {
    return (std::filesystem::path(engine::Machine::program_folder()).parent_path() / "pack").string();
}
