#pragma once
// One tree of files over the packaged folders and packs ("assets/...", "shaders/..."), and the user's folder
// for what the game writes. Paths are relative, with "/"; "..", "\", absolute ones and names that Windows refuses are
// refused everywhere.
#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/result.h"

namespace engine {

bool plain_path(std::string_view path);  // relative, without "..", and with a name that every system allows

class Files {  // packaged, read only
public:
    // A folder or pack that is mounted comes before all earlier ones, or behind them. False for a damaged pack.
    static bool mount(const std::string& folder_or_pack, bool replaces = false);
    static void unmount_all();
    static bool exists(std::string_view path);
    static int64_t length(std::string_view path);  // in bytes; 0 for none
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
    // Written beside the target, flushed and renamed over it: a cut leaves the old file whole. Makes missing
    // folders.
    static bool write(std::string_view path, std::span<const std::byte> bytes);
    static bool write_text(std::string_view path, std::string_view text);
    // The same on another thread. Of several texts for one file that wait, only the last is written. Other
    // calls for the file wait for it, and so does the end of the program.
    // The old content of the file goes to `copy`, if one is named.
    static void write_later(std::string_view path, std::string text, std::string_view copy = {});
    static void finish_writes();
    static bool refused(std::string_view path);  // the last such text for the file could not be written
    static bool copy(std::string_view from, std::string_view to);
    static bool rename(std::string_view from, std::string_view to);
    static bool remove(std::string_view path);
    static bool make_folder(std::string_view path);
    static std::vector<std::string> list(std::string_view folder);  // names in order, folders end in "/"
    // Of a folder's files whose names begin so and go on with their date ("2026-12-31_12-05-09"), only the newest stay.
    static void keep_newest(std::string_view folder, std::string_view begins, size_t most);
    // Claims the folder for this program for as long as it runs; false when another program has claimed it.
    static bool claim();
};

}  // namespace engine
