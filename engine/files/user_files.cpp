#include <algorithm>
#include <cerrno>
#include <condition_variable>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/files/file_tree.h"
#ifdef _WIN32
#include <io.h>
#else
#include <fcntl.h>
#include <unistd.h>
#endif

namespace engine {

namespace fs = std::filesystem;

std::function<void(std::string_view)> UserFiles::on_step;

namespace {

std::string the_folder;

fs::path native(const std::string& utf8) { return fs::path(std::u8string(utf8.begin(), utf8.end())); }

// Windows refuses a file that another program has open, as virus scanners and backups do for a moment.
#ifdef _WIN32
constexpr int kTries = 50;
#else
constexpr int kTries = 1;
#endif
constexpr std::chrono::milliseconds kBetweenTries(20);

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
        return std::error_code(file ? 0 : errno, std::generic_category());
    });
    return file;
}

bool reach_disk(std::FILE* file) {
#ifdef _WIN32
    return std::fflush(file) == 0 && _commit(_fileno(file)) == 0;
#else
    return std::fflush(file) == 0 && fsync(fileno(file)) == 0;
#endif
}

void reach_disk(const fs::path& folder) {  // the new name of a file is kept by its folder
#ifndef _WIN32
    int held = ::open(folder.c_str(), O_RDONLY);
    if (held < 0) return;
    fsync(held);
    ::close(held);
#else
    (void)folder;
#endif
}

void step(std::string_view name) {
    if (UserFiles::on_step) UserFiles::on_step(name);
}

bool write_now(const fs::path& target, std::span<const std::byte> bytes) {
    fs::path beside = target;
    beside += ".tmp";
    std::error_code error;
    fs::create_directories(target.parent_path(), error);
    step("open");
    std::FILE* file = open(beside, "wb");
    if (!file) return false;
    step("write");
    bool ok = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size();
    step("flush");
    ok = reach_disk(file) && ok;
    ok = std::fclose(file) == 0 && ok;
    if (ok) {
        step("rename");
        ok = rename_now(beside, target);
    }
    if (ok)
        reach_disk(target.parent_path());
    else
        fs::remove(beside, error);
    step("done");
    return ok;
}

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

// Texts on their way to the disk. A thread lives while there are any.
class LateWrites {
public:
    ~LateWrites() { finish(); }

    void add(fs::path path, std::string text, fs::path copy) {
        std::lock_guard lock(mutex_);
        auto same =
            std::find_if(waiting_.begin(), waiting_.end(), [&](const Late& one) { return one.path == path; });
        if (same != waiting_.end())
            same->text = std::move(text);
        else
            waiting_.push_back({std::move(path), std::move(text), std::move(copy)});
        if (!std::exchange(running_, true)) std::thread([this] { run(); }).detach();
    }

    void finish() {
        std::unique_lock lock(mutex_);
        ended_.wait(lock, [&] { return !running_; });
    }

private:
    struct Late {
        fs::path path;
        std::string text;
        fs::path copy;  // gets what the file held before
    };

    void run() {
        std::unique_lock lock(mutex_);
        while (!waiting_.empty()) {
            Late next = std::move(waiting_.front());
            waiting_.erase(waiting_.begin());
            lock.unlock();
            if (!next.copy.empty())
                if (Result<Bytes> old = read_now<Bytes>(next.path)) write_now(next.copy, *old);
            write_now(next.path, std::as_bytes(std::span(next.text)));
            lock.lock();
        }
        running_ = false;
        ended_.notify_all();
    }

    std::mutex mutex_;
    std::condition_variable ended_;
    std::vector<Late> waiting_;
    bool running_ = false;
} late;

// The place of a file of the user's folder, once nothing is on its way there; none for a path that leads out.
fs::path settled(std::string_view path) {
    late.finish();
    return native(UserFiles::full_path(path));
}

}  // namespace

void UserFiles::set_folder(std::string folder) {
    late.finish();
    the_folder = std::move(folder);
}

const std::string& UserFiles::folder() { return the_folder; }

std::string UserFiles::full_path(std::string_view path) {
    if (the_folder.empty() || !plain_path(path)) return {};
    return the_folder + "/" + std::string(path);
}

bool UserFiles::exists(std::string_view path) {
    std::error_code error;
    return fs::exists(settled(path), error);
}

template <class Held>
static Result<Held> read_all(std::string_view path) {
    Result<Held> held = read_now<Held>(settled(path));
    if (!held) return Error{std::string(path) + " " + held.why()};
    return held;
}
Result<Bytes> UserFiles::read(std::string_view path) { return read_all<Bytes>(path); }
Result<std::string> UserFiles::read_text(std::string_view path) { return read_all<std::string>(path); }

bool UserFiles::write(std::string_view path, std::span<const std::byte> bytes) {
    fs::path to = settled(path);
    return !to.empty() && write_now(to, bytes);
}

bool UserFiles::write_text(std::string_view path, std::string_view text) {
    return write(path, std::as_bytes(std::span(text)));
}

void UserFiles::write_later(std::string_view path, std::string text, std::string_view copy) {
    fs::path to = native(full_path(path));
    if (!to.empty()) late.add(std::move(to), std::move(text), native(full_path(copy)));
}

void UserFiles::finish_writes() { late.finish(); }

bool UserFiles::copy(std::string_view from, std::string_view to) {
    Result<Bytes> bytes = read(from);
    return bytes && write(to, *bytes);
}

bool UserFiles::rename(std::string_view from, std::string_view to) {
    fs::path a = settled(from), b = settled(to);
    return !a.empty() && !b.empty() && rename_now(a, b);
}

bool UserFiles::remove(std::string_view path) {
    fs::path gone = settled(path);
    bool there = false;
    std::error_code error;
    return !gone.empty() && patiently([&] { return there = fs::remove(gone, error), error; }) && there;
}

bool UserFiles::make_folder(std::string_view path) {
    fs::path made = settled(path);
    std::error_code error;
    if (made.empty()) return false;
    fs::create_directories(made, error);
    return fs::is_directory(made, error);
}

std::vector<std::string> UserFiles::list(std::string_view folder) {
    std::vector<std::string> names;
    std::error_code error;
    for (fs::directory_iterator at(folder.empty() ? native(the_folder) : settled(folder), error), end;
         !error && at != end; at.increment(error)) {
        std::u8string name = at->path().filename().u8string();
        names.push_back(std::string(name.begin(), name.end()) + (at->is_directory(error) ? "/" : ""));
    }
    std::sort(names.begin(), names.end());
    return names;
}

}  // namespace engine
