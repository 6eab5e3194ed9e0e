/*
 * Does the disk work for the files beneath path_. Each method turns its relative path into a full
 * one with full_path, which gives an empty text for a refused path or an unset folder; on an empty
 * path the operation fails and touches nothing. Writing goes to a file beside the target, which is
 * flushed and then renamed over it. Opening, renaming and removing pass through patiently, which
 * waits out short locks on Windows.
 */
#include "engine/files/folder.h"

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "engine/files/file_tree.h"
#include "engine/files/reach_disk.h"
#ifdef _WIN32
#include <io.h>
#else
#include <fcntl.h>
#include <unistd.h>
#endif

namespace engine {

namespace fs = std::filesystem;

// write_now calls this with the name of each step just before taking it, and with "done" at the
// end, on the thread that writes.
std::function<void(std::string_view)> Folder::on_step;

namespace {

// Going through u8string marks the text as UTF-8; Windows would read a plain string in its own
// code page.
fs::path native(const std::string& utf8) { return fs::path(std::u8string(utf8.begin(), utf8.end())); }

// Windows refuses a file that another program has open, as virus scanners and backups do for a moment.
#ifdef _WIN32
constexpr int kTries = 50;
#else
constexpr int kTries = 1;
#endif
// 50 tries have 49 pauses between them, so a file that stays locked holds the caller for about a
// second: 49 * 20 = 980 ms.
constexpr std::chrono::milliseconds kBetweenTries(20);

// Repeats the act only while the system denies permission; any other error ends it at once. The
// act may run many times, so it must be fit to be repeated.
template <class Act>
bool patiently(Act act) {  // which gives the system's error
    for (int left = kTries;; std::this_thread::sleep_for(kBetweenTries)) {
        const std::error_code error = act();
        if (!error) return true;
        if (error != std::errc::permission_denied || --left == 0) return false;
    }
}

bool rename_now(const fs::path& from, const fs::path& to) {
    std::error_code error;
    // The comma makes the rename run first and then hands back the error it has set.
    return patiently([&] { return fs::rename(from, to, error), error; });
}

std::FILE* open(const fs::path& path, const char* mode) {
    std::FILE* file = nullptr;
    patiently([&] {
#ifdef _WIN32
        file = _wfopen(path.c_str(), std::wstring(mode, mode + std::char_traits<char>::length(mode)).c_str());
#else
        file = std::fopen(path.c_str(), mode);
#endif
        // errno is read right after the failed opening, before another call can change it.
        return std::error_code(file ? 0 : errno, std::generic_category());
    });
    return file;
}

void keep_names(const fs::path& folder) {  // the new name of a file is kept by its folder
#ifndef _WIN32
    // Failures are passed over here: the file already stands under its new name.
    int held = ::open(folder.c_str(), O_RDONLY);
    if (held < 0) return;
    fsync(held);
    ::close(held);
#else
    (void)folder;
#endif
}

void step(std::string_view name) {
    if (Folder::on_step) Folder::on_step(name);
}

// Until the rename, the target keeps its old content, and any failure removes the new file
// instead. Two writes to one target must not overlap, as both would use the same ".tmp" name.
bool write_now(const fs::path& target, std::span<const std::byte> bytes) {
    fs::path beside = target;
    // "a.cfg" is written as "a.cfg.tmp" in the same folder, so the rename stays within one file
    // system.
    beside += ".tmp";
    std::error_code error;
    // An error is not looked at here: if the folder is still missing, the opening below fails.
    fs::create_directories(target.parent_path(), error);
    step("open");
    std::FILE* file = open(beside, "wb");
    if (!file) return false;
    step("write");
    bool ok = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
    step("flush");
    // Flushed before the rename, or a power cut could leave the new name without its content. The
    // calls stand before `ok` so that the file is flushed and closed even after a failed write.
    ok = reach_disk(file) && ok;
    ok = std::fclose(file) == 0 && ok;
    if (ok) {
        step("rename");
        ok = rename_now(beside, target);
    }
    if (ok)
        keep_names(target.parent_path());
    else
        fs::remove(beside, error);
    step("done");
    return ok;
}

// Takes the size first and then reads exactly that much: a file that shrinks meanwhile is an
// error, one that grows is cut at the old size. An empty file is a valid, empty result.
template <class Held>
Result<Held> read_now(const fs::path& from) {
    std::error_code error;
    auto size = from.empty() ? 0 : fs::file_size(from, error);
    std::FILE* file = from.empty() || error ? nullptr : open(from, "rb");
    if (!file) return Error{"cannot be read"};
    Held held;
    held.resize(size);
    size_t got = std::fread(held.data(), 1, held.size(), file);
    std::fclose(file);
    if (got != held.size()) return Error{"ends too early"};
    return held;
}

}  // namespace

// fflush moves the C library's buffer to the system, and the second call moves the system's to the
// disk. The other way round, the buffered bytes would be missed.
bool reach_disk(std::FILE* file) {
#ifdef _WIN32
    return std::fflush(file) == 0 && _commit(_fileno(file)) == 0;
#else
    return std::fflush(file) == 0 && fsync(fileno(file)) == 0;
#endif
}

std::string Folder::full_path(std::string_view path) const {
    if (path_.empty() || !plain_path(path)) return {};
    return path_ + "/" + std::string(path);
}

bool Folder::exists(std::string_view path) const {
    std::error_code error;
    return fs::exists(native(full_path(path)), error);
}

// Ticks of the file clock, fit for comparing files with each other but not for showing as a date.
// 0 means that the time could not be read.
int64_t Folder::time_of(std::string_view path) const {
    std::error_code error;
    const auto time = fs::last_write_time(native(full_path(path)), error);
    return error ? 0 : int64_t(time.time_since_epoch().count());
}

int64_t Folder::size_of(std::string_view path) const {
    std::error_code error;
    const auto size = fs::file_size(native(full_path(path)), error);
    // -1 tells a missing file from an empty one.
    return error ? -1 : int64_t(size);
}

Result<Bytes> Folder::read(std::string_view path) const { return read_now<Bytes>(native(full_path(path))); }
Result<std::string> Folder::read_text(std::string_view path) const {
    return read_now<std::string>(native(full_path(path)));
}

bool Folder::write(std::string_view path, std::span<const std::byte> bytes) const {
    const fs::path to = native(full_path(path));
    // Without the test for an empty path, a refused name would become a file called ".tmp" in the
    // working folder.
    return !to.empty() && write_now(to, bytes);
}
bool Folder::write_text(std::string_view path, std::string_view text) const {
    return write(path, std::as_bytes(std::span(text)));
}

bool Folder::rename(std::string_view from, std::string_view to) const {
    const fs::path a = native(full_path(from)), b = native(full_path(to));
    std::error_code none;
    if (a.empty() || b.empty()) return false;
    fs::create_directories(b.parent_path(), none);
    return rename_now(a, b);
}

bool Folder::remove(std::string_view path) const {
    const fs::path gone = native(full_path(path));
    bool there = false;
    std::error_code error;
    // fs::remove reports no error when nothing was there, so `there` decides whether something was
    // really removed.
    return !gone.empty() && patiently([&] { return there = fs::remove(gone, error), error; }) && there;
}

bool Folder::make_folder(std::string_view path) const {
    const fs::path made = native(full_path(path));
    std::error_code error;
    if (made.empty()) return false;
    fs::create_directories(made, error);
    // create_directories gives false for a folder that already exists, so the answer comes from
    // looking at the result.
    return fs::is_directory(made, error);
}

std::vector<std::string> Folder::list(std::string_view folder) const {
    std::vector<std::string> names;
    std::error_code error;
    // An empty name means the folder itself. If the walk fails midway, the names found so far are
    // returned.
    for (fs::directory_iterator at(native(folder.empty() ? path_ : full_path(folder)), error), end;
         !error && at != end; at.increment(error)) {
        const std::u8string name = at->path().filename().u8string();
        names.push_back(std::string(name.begin(), name.end()) + (at->is_directory(error) ? "/" : ""));
    }
    // The system gives the entries in no fixed order.
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace engine
