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

static std::string text_of(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

static int print_manifest(const std::string& folder, const std::string& build, const std::string& version) {
    std::vector<std::string> names;
    for (const auto& it : fs::recursive_directory_iterator(folder))
        if (it.is_regular_file()) names.push_back(fs::relative(it.path(), folder).generic_string());
    std::ranges::sort(names);
    List files;
    for (const std::string& name : names) {
        if (name == LOCAL_MANIFEST || name == "servidor_atualizacao.txt") continue;
        if (!updatable_name(name))
            return std::cerr << "Cannot be updated under this name: " << name << "\n", 1;
        Record entry;
        entry["nome"] = name;
        entry["sha256"] = *sha256_of_file(folder + "/" + name);
        entry["tamanho"] = fs::file_size(folder + "/" + name);
        files.push_back(std::move(entry));
    }
    Record manifest;
    manifest["build"] = read_whole(build).value_or(0);
    manifest["versao"] = version;
    manifest["arquivos"] = std::move(files);
    std::cout << write_json(manifest, JsonStyle::indented) << "\n";
    return 0;
}

int main(int count, char** words) {
    const std::vector<std::string> args(words + 1, words + count);
    if (args == std::vector<std::string>{"keys"}) {
        const SigningKeys keys = new_signing_keys();
        std::cout << "open   " << keys.open << "\nsecret " << keys.secret << "\n";
        return 0;
    }
    if (args.size() == 4 && args[0] == "manifest") return print_manifest(args[1], args[2], args[3]);
    if (args.size() == 3 && args[0] == "sign") {
        const std::string name = fs::path(args[2]).filename().string();
        const Bytes signature = signature_of(trimmed(text_of(args[1])), signed_text(name, text_of(args[2])));
        if (signature.empty()) return std::cerr << "There is no secret key in " << args[1] << "\n", 1;
        std::ofstream(args[2] + ".sig", std::ios::binary)
            .write(reinterpret_cast<const char*>(signature.data()), std::ssize(signature));
        return 0;
    }
    std::cerr << "release keys | manifest FOLDER BUILD VERSION | sign KEY_FILE MANIFEST\n";
    return 2;
}
