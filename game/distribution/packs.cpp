#include "game/distribution/packs.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/files/signed.h"
#include "engine/scene/window.h"
#include "game/distribution/install.h"
#include "game/distribution/manifest.h"

namespace game {
namespace {

bool found_data = false;

// Byte for byte the pack that a signed manifest named for this build, or it is left alone.
void mount_code_pack(const Folder& folder) {
    const std::string pack = folder.full_path(Manifest::CODE_PACK);
    if (!folder.exists(Manifest::CODE_PACK)) return;
    const Record info = installed_manifest(folder, Manifest::CODE_INFO);
    if (int64_t(info.real("apk_build")) != APK_BUILD) return;
    const Result<std::string> digest = sha256_of_file(pack);
    if (!digest || *digest != to_lower(info.text("sha256"))) return;
    if (!Files::mount(pack, true)) complain("Codigo atualizado com problema: {}", pack);
}

}  // namespace

PackFolders PackFolders::of_this_machine() {
    if (Machine::development_run()) return {};
    if (!Machine::android) return {{}, {Machine::program_folder()}};
    const std::string user = Machine::user_folder();
    return {user, {"/storage/emulated/0/Android/data/com.plaxentor.jogo/files", user}};
}

void mount_data_pack(const std::string& full_path) {
    if (!Files::mount(full_path))
        complain("Pacote de dados com problema: {}", full_path.substr(full_path.rfind('/') + 1));
}

void mount_packs(const PackFolders& folders) {
    found_data = false;
    if (!folders.code.empty()) mount_code_pack(Folder(folders.code));
    for (const std::string& path : folders.data) {
        const Folder folder(path);
        // Packs of two releases beside each other: the updater ends that first.
        if (half_installed(folder)) return;
        for (const std::string& name : folder.list())
            if (name.starts_with("dados_") && name.ends_with(".zip")) {
                found_data = true;
                mount_data_pack(folder.full_path(name));
            }
        if (found_data) return;
    }
}

bool pacotes_carregados() { return found_data; }

}  // namespace game
