/*
 * Sends lines to the console and errors also to a file, all under one mutex, so that lines from
 * different threads do not mix. While an ErrorCatcher lives, error lines go to it and to neither
 * of the other places. start_error_log() may be called again to change the folder.
 */
#include "engine/base/log.h"

#include <cstdio>
#include <filesystem>
#include <mutex>
#include <utility>

#include "engine/base/alone.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr int kMostGames = 9;  // beside each other, each with a log of its own

// Never destroyed: workers may still write while the program ends.
struct Log {
    std::mutex mutex;
    std::FILE* errors = nullptr;
    // The innermost one alive, for the whole process: errors from other threads land there too.
    ErrorCatcher* catcher = nullptr;
};
Log& the_log() {
    static Log* log = new Log;
    return *log;
}

// Call it with the mutex held. The flush brings each line out at once, so a crash later does not
// take it along.
void put(std::FILE* to, std::string_view line) {
    std::fwrite(line.data(), 1, line.size(), to);
    std::fputc('\n', to);
    std::fflush(to);
}

}  // namespace

void print_line(std::string_view line) {
    std::lock_guard lock(the_log().mutex);
    put(stdout, line);
}

void error_line(std::string_view line) {
    Log& log = the_log();
    std::lock_guard lock(log.mutex);
    if (log.catcher) {
        log.catcher->lines.emplace_back(line);
        return;
    }
    put(stderr, line);
    if (log.errors) put(log.errors, line);
}

void start_error_log(const std::string& folder) {
    Log& log = the_log();
    std::lock_guard lock(log.mutex);
    if (log.errors) std::fclose(std::exchange(log.errors, nullptr));
    if (folder.empty()) return;
    // The folder's name is read as UTF-8, whatever the system's own encoding is.
    const fs::path in(std::u8string(folder.begin(), folder.end()));
    for (int game = 1; game <= kMostGames && !log.errors; ++game) {
        const std::string name = game == 1 ? "erros" : fmt::format("erros_{}", game);
        const fs::path path = in / (name + ".log");
        std::FILE* last_run = open_alone(path);
        // This name cannot be had, so the next is tried; when all nine fail, errors go to the
        // console only.
        if (!last_run) continue;
        std::fclose(last_run);  // Windows renames no open file
        // With an error code a failed rename does not throw, and the log is opened all the same.
        std::error_code error;
        fs::rename(path, in / (name + "_antes.log"), error);
        log.errors = open_alone(path);
    }
}

ErrorCatcher::ErrorCatcher() {
    std::lock_guard lock(the_log().mutex);
    // Catchers nest: each remembers the one before and puts it back, so they must end in reverse
    // order.
    outer_ = std::exchange(the_log().catcher, this);
}

ErrorCatcher::~ErrorCatcher() {
    std::lock_guard lock(the_log().mutex);
    the_log().catcher = outer_;
}

}  // namespace engine
