#pragma once
// How the tools are called and begin. After what a tool must know come words in any order, "--people 4" or "--plain".
#include <cstdio>
#include <filesystem>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/packs.h"
#include "engine/scene/window.h"

namespace tools {

// Where a word's value goes. A bool has none: the word alone sets it. Several numbers are written 60,30,144, a size 640x360.
using Place =
    std::variant<bool*, int*, double*, uint64_t*, std::string*, std::vector<double>*, engine::IVec2*>;

inline bool read_value(const std::string& text, const Place& to) {
    auto number = [](std::string_view from, auto& into) {
        const std::optional<double> value = engine::read_real(from);
        if (value) into = std::remove_reference_t<decltype(into)>(*value);
        return value.has_value();
    };
    if (auto* const* it = std::get_if<int*>(&to)) return number(text, **it);
    if (auto* const* it = std::get_if<double*>(&to)) return number(text, **it);
    if (auto* const* it = std::get_if<uint64_t*>(&to)) return number(text, **it);
    if (auto* const* it = std::get_if<std::string*>(&to)) return (**it = text, !text.empty());
    if (auto* const* it = std::get_if<engine::IVec2*>(&to)) {
        const std::vector<std::string> sides = engine::split(text, "x");
        return sides.size() == 2 && number(sides[0], (*it)->x) && number(sides[1], (*it)->y);
    }
    auto& numbers = **std::get_if<std::vector<double>*>(&to);
    numbers.clear();
    for (const std::string& one : engine::split(text, ","))
        if (!number(one, numbers.emplace_back())) return false;
    return true;
}

// False when a word is unknown, or its value missing or wrong: then the tool tells how it is called.
inline bool read_words(std::span<char*> words,
                       std::initializer_list<std::pair<std::string_view, Place>> known) {
    for (size_t i = 0; i < words.size(); ++i) {
        const auto* it =
            std::ranges::find(known, std::string_view(words[i]), &std::pair<std::string_view, Place>::first);
        if (it == known.end()) return false;
        if (bool* const* alone = std::get_if<bool*>(&it->second))
            **alone = true;
        else if (++i == words.size() || !read_value(words[i], it->second))
            return false;
    }
    return true;
}

// The game's files, and a folder of the tool's own in place of the player's. Lines are seen as they are written.
inline void begin(const std::string& user_folder) {
    std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
    engine::UserFiles::set_folder(user_folder);
    if (!engine::mount_packaged_files())
        std::fputs(
            "There are no assets beside this program: all is plain, the island too. Build standin_assets.\n",
            stderr);
    engine::Machine::set_development_run(true);
}
inline std::string own_folder(const std::string& tool) {
    return (std::filesystem::temp_directory_path() / ("plaxentor-" + tool)).string();
}

// One that is empty at first and goes with the tool: nothing that others do, or that it did before, changes what comes
// out.
struct NewFolder {
    const std::string path;
    explicit NewFolder(const std::string& tool)
        : path(own_folder(tool + "-" + std::to_string(engine::Machine::process_id()))) {
        std::filesystem::remove_all(path);
        std::filesystem::create_directories(path);
    }
    ~NewFolder() {
        engine::UserFiles::finish_writes();
        std::error_code error;
        std::filesystem::remove_all(path, error);
    }
    NewFolder(const NewFolder&) = delete;
};

}  // namespace tools
