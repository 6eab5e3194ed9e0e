/*
 * Reads the manifests of releases and works out which files have to be fetched and from where.
 * accepted() checks the signature over the received bytes before Manifest::read() parses them, and
 * read() refuses the whole manifest for one bad entry. installed_manifest() gives the kept record
 * without those checks, and to_download() compares it with the new manifest by name and hash.
 */
#include "game/distribution/manifest.h"

#include <algorithm>
#include <set>

#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/files/json.h"
#include "engine/files/signed.h"
#include "engine/net/web.h"

namespace game {
namespace {

constexpr int64_t kLargest = int64_t(1) << 40;  // [bytes]

std::optional<FileEntry> read_entry(const Record& it) {
    // A missing size becomes -1 and is refused below, while 0 is a valid, empty file.
    FileEntry entry{it.text("nome"), it.text("sha256"), int64_t(it.real("tamanho", -1)), it.text("url")};
    const bool sound = updatable_name(entry.nome) && entry.sha256.size() == 64 && entry.tamanho >= 0 &&
                       entry.tamanho <= kLargest;
    return sound ? std::optional(entry) : std::nullopt;
}

}  // namespace

bool updatable_name(std::string_view nome) {
    constexpr std::string_view kOwn[] = {"atualizar.bat", "versao_instalada.json",
                                         "versao_dados_android.json", Manifest::CODE_INFO};
    // Compared in small letters, since Windows takes "X.NOVO" and "x.novo" for one file. A listed
    // name with that ending would be mistaken for a download waiting to be moved.
    const std::string lower = to_lower(nome);
    // The signs & % ^ have a meaning of their own in a batch file, where restart_script() writes
    // these names.
    return plain_path(nome) && nome.back() != '/' && nome.find("//") == nome.npos &&
           nome.find_first_of("&%^") == nome.npos &&
           std::ranges::all_of(nome, [](char c) { return c > 0; }) &&  // plain letters only
           !lower.ends_with(".novo") && std::ranges::find(kOwn, lower) == std::end(kOwn);
}

Result<Manifest> Manifest::read(std::string_view json) {
    Result<Value> value = read_json(json);
    const Record* record = value ? value->as<Record>() : nullptr;
    if (!record) return Error{"is no record"};
    Manifest it;
    it.received = *record;
    it.build = int64_t(record->real("build"));
    it.versao = record->text("versao", "?");
    it.apk_build = int64_t(record->real("apk_build"));
    it.apk = record->text("apk");
    if (!it.apk.empty() && !updatable_name(it.apk)) return Error{"names the installer badly"};
    std::set<std::string> names;  // two that differ by capitals alone are one file on Windows
    for (const Value& one : record->list("arquivos")) {
        std::optional<FileEntry> entry = read_entry(one.record());
        // insert() reports false for a name already seen, so "Mapa.zip" after "mapa.zip" refuses
        // the manifest.
        if (!entry || !names.insert(to_lower(entry->nome)).second) return Error{"has a bad entry"};
        it.arquivos.push_back(std::move(*entry));
    }
    if (const Record& code = record->record("codigo"); !code.empty()) {
        std::optional<FileEntry> entry = read_entry(code);
        if (!entry) return Error{"has a bad code pack"};
        // A sound entry under another name is passed over without an error, and `codigo` stays
        // empty.
        if (entry->nome == CODE_PACK)
            it.codigo = CodeEntry{std::move(*entry), int64_t(code.real("apk_build")), code.text("versao")};
    }
    return it;
}

bool Manifest::lists(std::string_view nome) const {
    return std::ranges::any_of(
        arquivos, [&, name = to_lower(nome)](const FileEntry& it) { return to_lower(it.nome) == name; });
}

// With the name in the signed text, the signature of one file doesn't fit the same bytes under
// another name.
std::string signed_text(std::string_view file_name, std::string_view received) {
    return std::string(file_name) + "\n" + std::string(received);
}

Result<Manifest> accepted(std::string_view public_key, std::string_view file_name, std::string_view received,
                          std::span<const std::byte> signature) {
    if (!signed_by(public_key, signed_text(file_name, received), signature)) return Error{"is not signed"};
    return Manifest::read(received);
}

// A missing file, broken JSON and a value that is no record all give an empty record, which
// to_download() takes as nothing installed.
Record installed_manifest(const Folder& folder, std::string_view file_name) {
    const Result<std::string> text = folder.read_text(file_name);
    const Result<Value> value = text ? read_json(*text) : Result<Value>(Error{text.why()});
    const Record* record = value ? value->as<Record>() : nullptr;
    return record ? *record : Record();
}

// Asks only whether an unchanged file exists, not what it holds. A damaged pack is fetched again
// because mount_packs() has renamed it, so that its name is missing here.
std::vector<FileEntry> to_download(const Manifest& now, const Record& installed, const Folder& folder) {
    std::set<std::pair<std::string, std::string>> has;
    // Names without a hash, as turn_to() writes them, match no entry, since read_entry() demands
    // 64 characters.
    for (const Value& one : installed.list("arquivos"))
        has.insert({one.record().text("nome"), one.record().text("sha256")});
    std::vector<FileEntry> wanted;
    for (const FileEntry& entry : now.arquivos)
        if (!has.contains({entry.nome, entry.sha256}) || !folder.exists(entry.nome)) wanted.push_back(entry);
    return wanted;
}

std::string address_of(const FileEntry& entry, std::string_view base) {
    if (entry.url.starts_with("http")) return entry.url;
    std::string address(base);
    // The pieces are encoded one by one so that the slashes between them stay. Without a `url`,
    // the file's own path is taken below `base`.
    for (const std::string& piece : split(entry.url.empty() ? entry.nome : entry.url, "/"))
        address += "/" + web_encoded(piece);
    return address;
}

}  // namespace game
