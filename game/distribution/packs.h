#pragma once
// Packs that were downloaded or put beside the program, mounted before anything of the game runs: data packs
// ("dados_*.zip") add files, and on phones a code pack replaces some for this very build.
#include <cstdint>
#include <string>
#include <vector>

namespace game {

inline constexpr int64_t APK_BUILD = 200000;  // the number of this build

struct PackFolders {
    std::string code;               // of the code pack; empty: none is looked for
    std::vector<std::string> data;  // only the first folder that holds a data pack counts
    static PackFolders of_this_machine();
};

void mount_packs(const PackFolders& folders = PackFolders::of_this_machine());
bool pacotes_carregados();  // data packs were found at the start, even damaged ones
void mount_data_pack(const std::string& full_path);

}  // namespace game
