#include "engine/scene/packs.h"

#include <filesystem>

#include "engine/files/file_tree.h"
#include "engine/scene/window.h"

namespace engine {

bool mount_packaged_files() {
    if (Machine::android)  // all lies in the package itself
        return Files::mount(Machine::program_folder() + "/" + Machine::program_name()) &&
               !Files::list("assets").empty();
    namespace fs = std::filesystem;
    bool assets = false, shaders = false;
    std::string program = Machine::program_folder();
    fs::path folder = std::u8string(program.begin(), program.end());
    for (int up = 0; up < 5 && !folder.empty(); ++up, folder = folder.parent_path()) {
        std::error_code none;
        for (const fs::path& place : {folder, folder / "pack"}) {
            bool has_assets = fs::is_directory(place / "assets", none),
                 has_shaders = fs::is_directory(place / "shaders", none);
            if (has_assets || (has_shaders && !shaders)) {
                const std::u8string name = place.u8string();
                // Beside the sources: they go before the build's stand-ins.
                const bool own = has_assets && assets;
                Files::mount({name.begin(), name.end()}, own);
            }
            assets |= has_assets;
            shaders |= has_shaders;
        }
        if ((assets && shaders) || folder == folder.root_path()) break;
    }
    return assets;
}

}  // namespace engine
