#pragma once
// The list of all files of a release, as the update server publishes it and as the game keeps it for the release that
// is installed.
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/folder.h"
#include "engine/files/value.h"

namespace game {
using namespace engine;

struct FileEntry {
    std::string nome;  // its path below the folder that is updated
    std::string sha256;
    int64_t tamanho = 0;  // [bytes]
    std::string url = {};
};
struct CodeEntry : FileEntry {  // replaces files of one build of the phones' game
    int64_t apk_build = 0;
    std::string versao = {};
};

struct Manifest {
    static constexpr std::string_view CODE_PACK = "codigo.zip", CODE_INFO = "codigo.json";

    Record received;  // the whole text, which is kept once the release is installed
    int64_t build = 0;
    std::string versao = "?";
    std::vector<FileEntry> arquivos;
    int64_t apk_build = 0;
    std::string apk;
    std::optional<CodeEntry> codigo;

    // Every name in it is a plain path that the restart script can contain, and none is a file that updating itself
    // needs.
    static Result<Manifest> read(std::string_view json);
    bool lists(std::string_view nome) const;  // in whatever capitals: on Windows it is the same file
};

// A manifest from the server. Its signature covers the file's name, a line feed and the bytes as they came.
Result<Manifest> accepted(std::string_view public_key, std::string_view file_name, std::string_view received,
                          std::span<const std::byte> signature);
std::string signed_text(std::string_view file_name, std::string_view received);

// The manifest of the installed release, or an empty record.
Record installed_manifest(const Folder& folder, std::string_view file_name);

// The files that are new, changed or missing, in the manifest's order.
std::vector<FileEntry> to_download(const Manifest& now, const Record& installed, const Folder& folder);

bool updatable_name(std::string_view nome);
std::string address_of(const FileEntry& entry, std::string_view base);

}  // namespace game
