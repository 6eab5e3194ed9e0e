// What a publisher needs for updates (docs/publishing.md):
//
//     release keys KEY_FILE                 a new pair of keys: the secret one in KEY_FILE, the open one in KEY_FILE.pub
//     release make FOLDER VERSION [UPLOAD KEY_FILE ADDRESS]
//                                           makes the folder, which holds the game, a release that knows its number. With
//                                           the rest, it also asks for updates at that address, and UPLOAD gets what belongs there
//     release sign KEY_FILE MANIFEST        MANIFEST.sig beside it: for phones, whose list is written by hand
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <set>
#include <thread>

#include "engine/base/text.h"
#include "engine/files/json.h"
#include "engine/net/web.h"
#include "game/distribution/atualizador.h"
#include "game/distribution/install.h"

using namespace game;
namespace fs = std::filesystem;

static int fail(const std::string& why) { return std::cerr << why << "\n", 1; }

static std::string text_of(const std::string& path) {  // empty: it cannot be read
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
}

static bool write(const std::string& path, std::string_view text) {
    std::ofstream file(path, std::ios::binary);
    file << text;
    return bool(file.flush());
}

static int make_keys(const std::string& key_file) {
    if (fs::exists(key_file)) return fail(key_file + " is there already, and players believe no other key");
    const SigningKeys keys = new_signing_keys();
    if (!write(key_file, "") || !write(key_file + ".pub", keys.open + "\n"))
        return fail("Cannot write " + key_file);
    // Before there is a secret in it.
    fs::permissions(key_file, fs::perms::owner_read | fs::perms::owner_write);
    return write(key_file, keys.secret + "\n") ? 0 : fail("Cannot write " + key_file);
}

// What is wrong with a pair of keys; "" if players' games, which know the open one, believe what the secret one signs.
static std::string fault_of(const std::string& key_file) {
    const Bytes signature = signature_of(trimmed(text_of(key_file)), "");
    if (signature.empty()) return "There is no secret key in " + key_file;
    const std::string open = trimmed(text_of(key_file + ".pub"));
    if (open.empty() || signed_by(open, "", signature)) return "";
    return key_file + ".pub belongs to another secret key: players would refuse every update";
}

static int sign(const std::string& key_file, const std::string& manifest) {
    const std::string text = text_of(manifest);
    if (const Result<Manifest> read = Manifest::read(text); !read) return fail(manifest + " " + read.why());
    if (const std::string fault = fault_of(key_file); !fault.empty()) return fail(fault);
    const std::string name = fs::path(manifest).filename().string();
    const Bytes signature = signature_of(trimmed(text_of(key_file)), signed_text(name, text));
    const std::string_view bytes(reinterpret_cast<const char*>(signature.data()), signature.size());
    return write(manifest + ".sig", bytes) ? 0 : fail("Cannot write " + manifest + ".sig");
}

// What players are offered at the address now.
static Result<Manifest> published(std::string address, const std::string& open_key) {
    constexpr std::string_view kList = "manifesto.json";
    if (address.ends_with('/')) address.pop_back();
    Game game;
    const Game::Use use(game);
    WebAnswer text, signature;
    int left = 2;
    auto ask = [&](std::string_view ending, WebAnswer& to) {
        game.state<Web>().ask(
            game.root(),
            {.address = fmt::format("{}/{}{}?t={}", address, kList, ending, std::time(nullptr)),
             .seconds = 20},
            [&](const WebAnswer& it) { to = it, --left; });
    };
    ask("", text), ask(".sig", signature);
    while (left > 0) {
        game.turn(0.02);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    if (text.result == 0 && text.status == 404) return Manifest();  // this is the first one
    if (!text.ok() || !signature.ok()) return Error{"cannot be asked"};
    return accepted(open_key, kList, text.body, std::as_bytes(std::span(signature.body)));
}

// Players take only a release with a greater number than theirs: the date and time, as 2701311859.
static int64_t next_build(int64_t last) {
    const auto now = std::chrono::system_clock::now();
    const auto day = std::chrono::floor<std::chrono::days>(now);
    const std::chrono::year_month_day date(day);
    const int64_t minutes = std::chrono::floor<std::chrono::minutes>(now - day).count();
    const int64_t days = (int(date.year()) % 100 * 100 + unsigned(date.month())) * 100 + unsigned(date.day());
    return std::max(days * 10'000 + minutes / 60 * 100 + minutes % 60, last + 1);
}

// The files of a release, but for those that belong to one installation.
static std::vector<std::string> files_of(const std::string& folder) {
    std::error_code error;
    std::vector<std::string> names;
    for (const auto& it : fs::recursive_directory_iterator(folder, error)) {
        const std::string name = fs::relative(it.path(), folder).generic_string();
        if (it.is_regular_file() && name != LOCAL_MANIFEST && name != Atualizador::URL_FILE)
            names.push_back(name);
    }
    std::ranges::sort(names);
    return names;
}

// A path that was a folder and is a file now, or the other way round. Games from before cannot install such a release.
static std::string turned(const Manifest& last, const std::vector<std::string>& names) {
    auto folders_of = [](const std::string& name, auto&& each) {
        for (size_t end = name.find('/'); end != name.npos; end = name.find('/', end + 1))
            each(name.substr(0, end));
    };
    std::set<std::string> files(names.begin(), names.end()), folders;
    for (const std::string& name : names)
        folders_of(name, [&](const std::string& it) { folders.insert(it); });
    std::string found;
    for (const FileEntry& entry : last.arquivos) {
        if (folders.contains(entry.nome)) found = entry.nome;
        folders_of(entry.nome, [&](const std::string& it) {
            if (files.contains(it)) found = it;
        });
    }
    return found;
}

static int make(const std::string& folder, const std::string& version, const std::string& upload,
                const std::string& key_file, const std::string& address) {
    const std::string list = upload + "/manifesto.json";
    const Manifest made = Manifest::read(text_of(list)).value_or({});
    Manifest last = made;
    if (!upload.empty()) {
        if (const std::string fault = fault_of(key_file); !fault.empty()) return fail(fault);
        const Result<Manifest> theirs = published(address, trimmed(text_of(key_file + ".pub")));
        if (!theirs)
            std::cerr << "The list of releases at " << address << " " << theirs.why()
                      << ", so this release is numbered by the clock alone\n";
        else if (theirs->build > last.build)
            last = *theirs;
    }
    const std::vector<std::string> names = files_of(folder);
    if (names.empty()) return fail("There are no files in " + folder);
    if (const std::string name = turned(last, names); !name.empty())
        return fail(name + " is a folder in one of the last two releases and a file in the other: rename it");

    Record manifest;
    const int64_t build = next_build(last.build);
    const std::string place = std::to_string(build);
    List files;
    for (const std::string& name : names) {
        if (!updatable_name(name)) return fail("Cannot be updated under this name: " + name);
        const Result<std::string> digest = sha256_of_file(folder + "/" + name);
        if (!digest) return fail(name + " " + digest.why());
        Record entry;
        entry["nome"] = name;
        entry["sha256"] = *digest;
        entry["tamanho"] = fs::file_size(folder + "/" + name);
        // Nobody gets a file of another release, however long an upload takes.
        entry["url"] = place + "/" + name;
        files.push_back(std::move(entry));
    }
    manifest["build"] = build;
    manifest["versao"] = version;
    manifest["arquivos"] = std::move(files);
    const std::string text = write_json(manifest, JsonStyle::indented) + "\n";
    if (!write(folder + "/" + std::string(LOCAL_MANIFEST), text)) return fail("Cannot write into " + folder);
    if (upload.empty()) return 0;

    if (!write(folder + "/" + std::string(Atualizador::URL_FILE), address + "\n"))
        return fail("Cannot write into " + folder);
    if (made.build > 0) fs::remove_all(fs::path(upload) / std::to_string(made.build));
    for (const std::string& name : names) {
        const fs::path to = fs::path(upload) / place / name;
        fs::create_directories(to.parent_path());
        fs::copy_file(folder + "/" + name, to);
    }
    if (!write(list, text)) return fail("Cannot write " + list);
    return sign(key_file, list);
}

int main(int count, char** words) try {
    const std::vector<std::string> args(words + 1, words + count);
    const std::string what = args.empty() ? "" : args[0];
    if (what == "keys" && args.size() == 2) return make_keys(args[1]);
    if (what == "make" && args.size() == 3) return make(args[1], args[2], {}, {}, {});
    if (what == "make" && args.size() == 6) return make(args[1], args[2], args[3], args[4], args[5]);
    if (what == "sign" && args.size() == 3) return sign(args[1], args[2]);
    std::cerr
        << "release keys KEY_FILE | make FOLDER VERSION [UPLOAD KEY_FILE ADDRESS] | sign KEY_FILE MANIFEST\n";
    return 2;
} catch (const fs::filesystem_error& error) {
    return fail(error.what());
}
