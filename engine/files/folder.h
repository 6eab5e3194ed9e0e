#pragma once
// Careful reading and writing below one folder of the machine: the user's data, the game's own folder. Paths are
// relative, as everywhere (plain_path), and those that are not are refused.
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/result.h"

namespace engine {

class Folder {
public:
    // Without a path nothing is found or written.
    explicit Folder(std::string path = {}) : path_(std::move(path)) {}
    const std::string& path() const { return path_; }
    std::string full_path(std::string_view path) const;  // empty for a refused one

    bool exists(std::string_view path) const;
    // When it was last written, by the system's clock; 0: unknown.
    int64_t time_of(std::string_view path) const;
    int64_t size_of(std::string_view path) const;  // [bytes]; -1: no such file
    Result<Bytes> read(std::string_view path) const;
    Result<std::string> read_text(std::string_view path) const;
    // Written beside the target, flushed and renamed over it: a cut leaves the old file whole. Makes missing folders.
    bool write(std::string_view path, std::span<const std::byte> bytes) const;
    bool write_text(std::string_view path, std::string_view text) const;
    // Replaces what stands at `to`; makes missing folders.
    bool rename(std::string_view from, std::string_view to) const;
    bool remove(std::string_view path) const;
    bool make_folder(std::string_view path) const;
    std::vector<std::string> list(std::string_view folder = {}) const;  // names in order, folders end in "/"

    // Tests: called before each step of a write ("open", "write", "flush", "rename") and after the last ("done"), so
    // that a test can stop the write there.
    static std::function<void(std::string_view)> on_step;

private:
    std::string path_;
};

}  // namespace engine
