#pragma once
// One tree of files over the packaged folders and packs ("assets/...", "shaders/..."), and the user's folder for
// what the game writes. Paths are relative, with "/"; "..", "\" and absolute ones are refused.
#include <cstddef>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/result.h"

namespace engine {

using Bytes = std::vector<std::byte>;

bool plain_path(std::string_view path);  // relative and without ".."

class Files {  // packaged, read only
public:
    static void mount(const std::string& folder_or_pack, bool replaces = false);  // later ones replace earlier or not
    static void unmount_all();
    static bool exists(std::string_view path);
    static Result<Bytes> read(std::string_view path);
    static Result<std::string> read_text(std::string_view path);
    static std::vector<std::string> list(std::string_view folder);  // names in order, folders end in "/"
};

class UserFiles {  // the user's data folder
public:
    static void set_folder(std::string folder);  // tests and tools put it elsewhere
    static const std::string& folder();
    static std::string full_path(std::string_view path);
    static bool exists(std::string_view path);
    static Result<Bytes> read(std::string_view path);
    static Result<std::string> read_text(std::string_view path);
    // Written beside the target, flushed and renamed over it: a cut leaves the old file whole.
    static bool write(std::string_view path, std::span<const std::byte> bytes);
    static bool write_text(std::string_view path, std::string_view text);
    static bool copy(std::string_view from, std::string_view to);
    static bool rename(std::string_view from, std::string_view to);
    static bool remove(std::string_view path);
    static bool make_folder(std::string_view path);
    static std::vector<std::string> list(std::string_view folder);

    // Called with the name of each step of a write ("open", "write", "flush", "rename", ...); tests stop there.
    static std::function<void(std::string_view)> on_step;
};

}  // namespace engine
