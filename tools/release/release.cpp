// What a publisher needs for updates:
//
//     release keys                          a new pair of keys: the open one goes into the build, the other to nobody
//     release manifest FOLDER BUILD VERSION     the list of the folder's files, on the console
//     release sign KEY_FILE MANIFEST            MANIFEST.sig beside it, with the secret key in that file
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>

#include "engine/base/text.h"
#include "engine/files/json.h"
#include "game/distribution/install.h"

using namespace game;
namespace fs = std::filesystem;

static int fail(const std::string& why) { return std::cerr << why << "\n", 1; }

static std::string text_of(const std::string& path) {  // empty: it cannot be read
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

static int print_manifest(const std::string& folder, const std::string& build, const std::string& version) {
    const std::optional<int64_t> number = read_whole(build);  // players take only what has a higher one
    if (!number || *number <= 0) return fail("Not the number of a build: \"" + build + "\"");
    std::error_code error;
    std::vector<std::string> names;
    for (const auto& it : fs::recursive_directory_iterator(folder, error))
        if (it.is_regular_file()) names.push_back(fs::relative(it.path(), folder).generic_string());
    if (names.empty()) return fail("There are no files in " + folder);
    std::ranges::sort(names);
    List files;
    for (const std::string& name : names) {
        if (name == LOCAL_MANIFEST || name == "servidor_atualizacao.txt") continue;
        if (!updatable_name(name)) return fail("Cannot be updated under this name: " + name);
        const Result<std::string> digest = sha256_of_file(folder + "/" + name);
        if (!digest) return fail(name + " " + digest.why());
        Record entry;
        entry["nome"] = name;
        entry["sha256"] = *digest;
        entry["tamanho"] = fs::file_size(folder + "/" + name);
        files.push_back(std::move(entry));
    }
    Record manifest;
    manifest["build"] = *number;
    manifest["versao"] = version;
    manifest["arquivos"] = std::move(files);
    std::cout << write_json(manifest, JsonStyle::indented) << "\n";
    return 0;
}

static int sign(const std::string& key_file, const std::string& manifest) {
    const std::string text = text_of(manifest);
    if (!Manifest::read(text)) return fail(manifest + " is no manifest");
    const std::string name = fs::path(manifest).filename().string();
    const Bytes signature = signature_of(trimmed(text_of(key_file)), signed_text(name, text));
    if (signature.empty()) return fail("There is no secret key in " + key_file);
    std::ofstream out(manifest + ".sig", std::ios::binary);
    out.write(reinterpret_cast<const char*>(signature.data()), std::ssize(signature));
    return out.flush() ? 0 : fail("Cannot write " + manifest + ".sig");
}

int main(int count, char** words) {
    const std::vector<std::string> args(words + 1, words + count);
    if (args == std::vector<std::string>{"keys"}) {
        const SigningKeys keys = new_signing_keys();
        std::cout << "open   " << keys.open << "\nsecret " << keys.secret << "\n";
        return 0;
    }
    if (args.size() == 4 && args[0] == "manifest") return print_manifest(args[1], args[2], args[3]);
    if (args.size() == 3 && args[0] == "sign") return sign(args[1], args[2]);
    std::cerr << "release keys | manifest FOLDER BUILD VERSION | sign KEY_FILE MANIFEST\n";
    return 2;
}
