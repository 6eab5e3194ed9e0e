#include "engine/base/log.h"

#include <cstdio>
#include <filesystem>
#include <mutex>
#include <utility>

namespace engine {

namespace {

// Never destroyed: workers may still write while the program ends.
struct Log {
    std::mutex mutex;
    std::FILE* errors = nullptr;
    ErrorCatcher* catcher = nullptr;
};
Log& the_log() {
    static Log* log = new Log;
    return *log;
}

std::FILE* open_to_add(const std::string& path) {
#ifdef _WIN32
    return _wfopen(std::filesystem::path(std::u8string(path.begin(), path.end())).c_str(), L"a");
#else
    return std::fopen(path.c_str(), "a");
#endif
}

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

void set_error_log(const std::string& path) {
    Log& log = the_log();
    std::lock_guard lock(log.mutex);
    if (log.errors) std::fclose(log.errors);
    log.errors = path.empty() ? nullptr : open_to_add(path);
}

ErrorCatcher::ErrorCatcher() {
    std::lock_guard lock(the_log().mutex);
    outer_ = std::exchange(the_log().catcher, this);
}

ErrorCatcher::~ErrorCatcher() {
    std::lock_guard lock(the_log().mutex);
    the_log().catcher = outer_;
}

}  // namespace engine
