#include "engine/scene/window.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#ifdef _WIN32
#include <process.h>
#include <windows.h>
#else
#include <unistd.h>
#endif

namespace engine {

void Window::set_mode(Mode new_mode, IVec2 new_size) {
    mode = new_mode;
    size = new_size;
    if (device) device->apply(*this);
}
void Window::set_vsync(bool on) {
    vsync = on;
    if (device) device->apply(*this);
}
void Window::set_frame_cap(int frames_a_second) { frame_cap = frames_a_second; }
int Window::refresh_rate() const { return device ? device->refresh_rate() : 0; }

std::vector<std::string> Machine::arguments;

namespace {

bool development = false;

#ifndef _WIN32
// A line such as "MemTotal:  16316412 kB" of a system file.
int64_t kilobytes(const char* file, std::string_view name) {
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);)
        if (line.starts_with(name)) return std::atoll(line.c_str() + name.size()) * 1024;
    return 0;
}
#endif

}  // namespace

#ifdef _WIN32
int64_t Machine::physical_memory() {
    MEMORYSTATUSEX status{sizeof(status)};
    return GlobalMemoryStatusEx(&status) ? int64_t(status.ullTotalPhys) : 0;
}
int64_t Machine::available_memory() {
    MEMORYSTATUSEX status{sizeof(status)};
    return GlobalMemoryStatusEx(&status) ? int64_t(status.ullAvailPhys) : 0;
}
int64_t Machine::own_memory() { return 0; }
int Machine::process_id() { return _getpid(); }
#else
int64_t Machine::physical_memory() { return kilobytes("/proc/meminfo", "MemTotal:"); }
int64_t Machine::available_memory() { return kilobytes("/proc/meminfo", "MemAvailable:"); }
int64_t Machine::own_memory() { return kilobytes("/proc/self/status", "VmRSS:"); }
int Machine::process_id() { return getpid(); }
#endif

std::string Machine::processor() {
    std::ifstream in("/proc/cpuinfo");
    for (std::string line; std::getline(in, line);)
        if (line.starts_with("model name")) return line.substr(std::min(line.find(':') + 2, line.size()));
    return {};
}
int Machine::threads() { return int(std::thread::hardware_concurrency()); }
std::string Machine::device_model() {
    std::ifstream in("/sys/devices/virtual/dmi/id/product_name");
    std::string model;
    std::getline(in, model);
    return model;
}

std::string Machine::program_folder() {
#ifdef _WIN32
    wchar_t path[MAX_PATH];
    GetModuleFileNameW(nullptr, path, MAX_PATH);
    return std::filesystem::path(path).parent_path().string();
#else
    std::error_code none;
    return std::filesystem::read_symlink("/proc/self/exe", none).parent_path().string();
#endif
}

std::string Machine::user_folder() {
#ifdef _WIN32
    std::string base = variable("APPDATA");
#else
    std::string base = variable("XDG_DATA_HOME");
    if (base.empty()) base = variable("HOME") + "/.local/share";
#endif
    return base + "/plaxentor";
}

bool Machine::development_run() { return development; }
void Machine::set_development_run(bool on) { development = on; }

std::string Machine::argument(std::string_view key) {
    std::string begin = "--" + std::string(key) + "=";
    for (const std::string& it : arguments)
        if (it.starts_with(begin)) return it.substr(begin.size());
    return {};
}
std::string Machine::variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}
bool Machine::variable_set(const char* name) { return std::getenv(name) != nullptr; }

}  // namespace engine
