#include "engine/scene/window.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#ifdef _WIN32
#include <windows.h>
// needs what stands above
#include <process.h>
#include <psapi.h>
#else
#include <unistd.h>
#endif
#ifdef __GLIBC__
#include <malloc.h>
#endif
#ifdef __ANDROID__
#include <dlfcn.h>
#endif

#include "engine/base/clock.h"
#include "engine/base/text.h"

namespace engine {

constexpr int64_t kBetweenEvents = 100'000;  // microseconds, while a frame takes long
static const std::thread::id kMainThread = std::this_thread::get_id();  // workers read files too

Window& Window::of_current() { return Game::current().state<Window>(); }

void Window::set_mode(Mode new_mode, IVec2 new_size) {
    mode = new_mode;
    size = new_size;
    if (device) device->apply(*this);
}
void Window::set_vsync(bool on) {
    vsync = on;
    if (device) device->synchronise(on);
}
void Window::set_frame_cap(int frames_a_second) { frame_cap = frames_a_second; }
int Window::refresh_rate() const { return device ? device->refresh_rate() : 0; }
void Window::copy_text(std::string text) {
    if (device) return device->copy_text(text);
    copied_ = std::move(text);
}
std::string Window::copied_text() const { return device ? device->copied_text() : copied_; }

void Window::keep_alive() {
    static int64_t last = 0;
    if (std::this_thread::get_id() != kMainThread || !Game::has_current()) return;
    const int64_t now = Clock::microseconds();
    if (now - last < kBetweenEvents) return;
    last = now;
    if (Device* device = of_current().device) device->collect_events();
}

std::vector<std::string> Machine::arguments;

namespace {

bool development = false;

std::string utf8(const std::filesystem::path& path) {  // names of users have accents
    std::u8string text = path.u8string();
    return {text.begin(), text.end()};
}

#ifdef _WIN32
MEMORYSTATUSEX memory_status() {
    MEMORYSTATUSEX status{};
    status.dwLength = sizeof(status);
    GlobalMemoryStatusEx(&status);
    return status;
}
std::string registry_text(const char* key, const char* value) {
    char text[256] = {};
    DWORD length = sizeof(text) - 1;
    if (RegGetValueA(HKEY_LOCAL_MACHINE, key, value, RRF_RT_REG_SZ, nullptr, text, &length) != ERROR_SUCCESS)
        return {};
    return text;
}
#else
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
int64_t Machine::physical_memory() { return int64_t(memory_status().ullTotalPhys); }
int64_t Machine::available_memory() { return int64_t(memory_status().ullAvailPhys); }
int64_t Machine::own_memory() {
    PROCESS_MEMORY_COUNTERS used{};
    return K32GetProcessMemoryInfo(GetCurrentProcess(), &used, sizeof(used)) ? int64_t(used.WorkingSetSize)
                                                                             : 0;
}
int Machine::process_id() { return _getpid(); }
std::string Machine::processor() {
    return registry_text("HARDWARE\\DESCRIPTION\\System\\CentralProcessor\\0", "ProcessorNameString");
}
std::string Machine::device_model() {
    return registry_text("HARDWARE\\DESCRIPTION\\System\\BIOS", "SystemProductName");
}
#else
int64_t Machine::physical_memory() { return kilobytes("/proc/meminfo", "MemTotal:"); }
int64_t Machine::available_memory() { return kilobytes("/proc/meminfo", "MemAvailable:"); }
int64_t Machine::own_memory() { return kilobytes("/proc/self/status", "VmRSS:"); }
int Machine::process_id() { return getpid(); }

std::string Machine::processor() {
    std::ifstream in("/proc/cpuinfo");
    for (std::string line; std::getline(in, line);)
        if (line.starts_with("model name")) return line.substr(std::min(line.find(':') + 2, line.size()));
    return {};
}
std::string Machine::device_model() {
    std::ifstream in("/sys/devices/virtual/dmi/id/product_name");
    std::string model;
    std::getline(in, model);
    return model;
}
#endif

void Machine::give_room_back() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

int Machine::threads() { return int(std::thread::hardware_concurrency()); }

static std::filesystem::path program_path() {
#ifdef _WIN32
    std::wstring path(1 << 15, 0);  // the longest that there are
    path.resize(GetModuleFileNameW(nullptr, path.data(), DWORD(path.size())));
    return path;
#elif defined __ANDROID__
    // The installed package. What runs is a program of the system's, and this a library in the package
    // ("base.apk!/lib/...") or beside it ("lib/...").
    Dl_info own{};
    dladdr(reinterpret_cast<void*>(&program_path), &own);
    const std::string library = own.dli_fname ? own.dli_fname : "";
    return library.substr(0, std::min(library.find("/base.apk!"), library.find("/lib/"))) + "/base.apk";
#else
    std::error_code none;
    return std::filesystem::read_symlink("/proc/self/exe", none);
#endif
}
std::string Machine::program_folder() { return utf8(program_path().parent_path()); }
std::string Machine::program_name() { return utf8(program_path().filename()); }

bool Machine::start_program(const std::string& program, const std::vector<std::string>& arguments,
                            const std::string& folder) {
#ifdef _WIN32
    auto wide = [](const std::string& text) {
        return std::filesystem::path(std::u8string(text.begin(), text.end())).wstring();
    };
    std::wstring line = L"\"" + wide(program) + L"\"";
    for (const std::string& argument : arguments) line += L" " + wide(argument);
    STARTUPINFOW how{};
    how.cb = sizeof how;
    PROCESS_INFORMATION made{};
    if (!CreateProcessW(nullptr, line.data(), nullptr, nullptr, FALSE, CREATE_NO_WINDOW, nullptr,
                        wide(folder).c_str(), &how, &made))
        return false;
    CloseHandle(made.hThread);
    CloseHandle(made.hProcess);
    return true;
#else
    std::vector<std::string> words{program};
    words.insert(words.end(), arguments.begin(), arguments.end());
    std::vector<char*> pointers;
    for (std::string& word : words) pointers.push_back(word.data());
    pointers.push_back(nullptr);
    const pid_t process = fork();
    if (process == 0) {
        if (chdir(folder.c_str()) == 0) execvp(pointers[0], pointers.data());
        _exit(127);
    }
    return process > 0;
#endif
}

std::string Machine::user_folder() {
#ifdef __ANDROID__
    // A package may write only here: on the volume that it is installed on, in a folder for each user of the phone.
    constexpr uid_t kOfOneUser = 100'000;
    const std::string program = program_path(), volume = program.substr(0, program.find("/app/"));
    std::string package;
    std::ifstream line("/proc/self/cmdline");
    std::getline(line, package, '\0');
    return volume + "/user/" + std::to_string(getuid() / kOfOneUser) + "/" + package + "/files";
#else
#ifdef _WIN32
    std::string base = variable("APPDATA");
#else
    std::string base = variable("XDG_DATA_HOME");
    if (base.empty()) base = variable("HOME") + "/.local/share";
#endif
    return base + "/plaxentor";
#endif
}

bool Machine::is_integrated(std::string_view adapter) {
    std::string name = to_lower(adapter);
    auto has = [&](std::string_view word) { return name.find(word) != std::string::npos; };
    if (has("llvmpipe") || has("swiftshader") || has("softpipe") || has("microsoft basic")) return true;
    if (has("intel")) return !has("arc");
    // "Radeon Graphics" and "Vega 8" sit in the processor, "RX Vega 64" doesn't.
    return has("radeon") && !has("rx") && !has("pro") && (has("graphics") || has("vega"));
}

#ifdef _WIN32
int64_t Machine::largest_video_memory() {
    int64_t largest = 0;
    for (int i = 0; i < 4; ++i) {
        std::string key =
            "SYSTEM\\CurrentControlSet\\Control\\Class\\{4d36e968-e325-11ce-bfc1-08002be10318}\\000" +
            std::to_string(i);
        int64_t size = 0;
        DWORD length = sizeof(size);
        if (RegGetValueA(HKEY_LOCAL_MACHINE, key.c_str(), "HardwareInformation.qwMemorySize",
                         RRF_RT_REG_QWORD, nullptr, &size, &length) == ERROR_SUCCESS) {
            largest = std::max(largest, size);
        }
    }
    return largest;
}
#else
int64_t Machine::largest_video_memory() { return 0; }
#endif

bool Machine::development_run() { return development; }
void Machine::set_development_run(bool on) { development = on; }

std::string Machine::argument(std::string_view key) {
    std::string begin = "--" + std::string(key) + "=";
    for (const std::string& it : arguments)
        if (it.starts_with(begin)) return it.substr(begin.size());
    return {};
}
bool Machine::has_argument(std::string_view key) {
    const std::string alone = "--" + std::string(key);
    return std::ranges::any_of(
        arguments, [&](const std::string& it) { return it == alone || it.starts_with(alone + "="); });
}
std::string Machine::variable(const char* name) {
#ifdef _WIN32
    const wchar_t* value = _wgetenv(std::wstring(name, name + std::char_traits<char>::length(name)).c_str());
    return value ? utf8(value) : "";
#else
    const char* value = std::getenv(name);
    return value ? value : "";
#endif
}
bool Machine::variable_set(const char* name) { return std::getenv(name) != nullptr; }

}  // namespace engine
