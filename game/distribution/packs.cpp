#include "game/distribution/packs.h"

#include <map>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/files/json.h"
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

// Data packs have gigabytes, so the bytes of one that came with a release are read again only when its size or time has
// changed since it was last seen whole.
class KnownPacks {
public:
    explicit KnownPacks(const Folder& folder) : folder_(folder) {
        for (std::string_view list : {LOCAL_MANIFEST, ANDROID_MANIFEST}) {
            const Record installed = installed_manifest(folder, list);
            for (const Value& it : installed.list("arquivos"))
                digests_[it.record().text("nome")] = to_lower(it.record().text("sha256"));
        }
        if (Result<std::string> text = folder.read_text(SEEN))
            if (Result<Value> value = read_json(*text))
                if (const Record* record = value->as<Record>()) seen_ = *record;
    }
    ~KnownPacks() {
        if (changed_) folder_.write_text(SEEN, write_json(seen_));
    }

    bool whole(const std::string& name) {
        const auto published = digests_.find(name);
        if (published == digests_.end()) return true;  // put there by the player
        const std::string& digest = published->second;
        const std::string now = digest + ' ' + std::to_string(folder_.size_of(name)) + ' ' +
                                std::to_string(folder_.time_of(name));
        const std::string before = seen_.text(name);
        if (now == before) return true;
        if (before.starts_with(digest)) {  // this release's, and something has changed it
            const Result<std::string> found = sha256_of_file(folder_.full_path(name));
            if (!found || *found != digest) return false;
        }
        seen_[name] = now;
        changed_ = true;
        return true;
    }

private:
    static constexpr std::string_view SEEN = "pacotes_vistos.json";
    const Folder& folder_;
    std::map<std::string, std::string> digests_;
    Record seen_;
    bool changed_ = false;
};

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
        KnownPacks known(folder);
        for (const std::string& name : folder.list())
            if (name.starts_with("dados_") && name.ends_with(".zip")) {
                found_data = true;
                if (known.whole(name)) {
                    mount_data_pack(folder.full_path(name));
                } else {
                    complain("Pacote de dados com problema: {}", name);
                    folder.rename(name, name + std::string(DAMAGED));  // the updater fetches what is missing
                }
            }
        if (found_data) return;
    }
}

bool pacotes_carregados() { return found_data; }

}  // namespace game
