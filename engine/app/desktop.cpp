#include "engine/app/desktop.h"

#include "engine/base/log.h"

#ifdef _WIN32
#include <windows.h>
// needs what stands above
#include <SDL_syswm.h>
#include <dbghelp.h>

#include <atomic>
#include <exception>
#include <filesystem>

namespace engine {

static std::wstring wide(const std::string& text) {
    return std::filesystem::path(std::u8string(text.begin(), text.end())).wstring();
}
static std::string narrow(const std::filesystem::path& path) {
    const std::u8string text = path.u8string();
    return {text.begin(), text.end()};
}

void tell_person(const std::string& text) {
    complain("{}", text);
    MessageBoxW(nullptr, wide(text).c_str(), L"PLAXENTOR", MB_OK | MB_ICONWARNING | MB_SETFOREGROUND);
}

// --- crashes -----------------------------------------------------------------------------------------------
namespace {

constexpr DWORD kTimeToWrite = 10'000;     // [ms]; the thread that crashed may hold what the log needs
constexpr ULONG kStackForTheEnd = 32'768;  // left to a program that has used up its own

decltype(&MiniDumpWriteDump) dump_writer = nullptr;  // found while all is well
std::wstring dump_path;
std::string dump_folder;

struct Crash {
    std::string reason;
    EXCEPTION_POINTERS* state = nullptr;
    DWORD thread = GetCurrentThreadId();
};

void find_dump_writer() {
    HMODULE library = LoadLibraryExW(L"dbghelp.dll", nullptr, LOAD_LIBRARY_SEARCH_SYSTEM32);
    if (library)
        dump_writer = reinterpret_cast<decltype(dump_writer)>(
            reinterpret_cast<void*>(GetProcAddress(library, "MiniDumpWriteDump")));
}

DWORD WINAPI write_dump(void* told) {
    const Crash& crash = *static_cast<const Crash*>(told);
    HANDLE file = CreateFileW(dump_path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS,
                              FILE_ATTRIBUTE_NORMAL, nullptr);
    if (!dump_writer || file == INVALID_HANDLE_VALUE) return 1;
    MINIDUMP_EXCEPTION_INFORMATION place{crash.thread, crash.state, FALSE};
    dump_writer(GetCurrentProcess(), GetCurrentProcessId(), file, MiniDumpNormal,
                crash.state ? &place : nullptr, nullptr, nullptr);
    CloseHandle(file);
    return 0;
}
DWORD WINAPI write_reason(void* told) {
    complain("[queda] {}", static_cast<const Crash*>(told)->reason);
    return 0;
}
DWORD WINAPI tell_of_it(void*) {
    const std::wstring text = wide(
        "O jogo encontrou um erro e precisa fechar.\n\nPara ajudar a corrigi-lo, envie os arquivos erros.log "
        "e "
        "queda.dmp, que estão nesta pasta:\n" +
        dump_folder);
    MessageBoxW(nullptr, text.c_str(), L"PLAXENTOR", MB_OK | MB_ICONERROR | MB_SETFOREGROUND);
    return 0;
}

// On threads of their own: the one that crashed may have no stack left.
void end_with(Crash& crash) {
    static std::atomic<bool> ending = false;
    if (ending.exchange(true)) Sleep(INFINITE);  // another thread is at it
    const auto run = [&](LPTHREAD_START_ROUTINE work, DWORD time) {
        HANDLE thread = CreateThread(nullptr, 0, work, &crash, 0, nullptr);
        if (thread) WaitForSingleObject(thread, time);
        return thread;
    };
    run(write_reason, kTimeToWrite);
    HANDLE dump = run(write_dump, kTimeToWrite);
    run(tell_of_it, INFINITE);
    if (dump) WaitForSingleObject(dump, kTimeToWrite);  // a slow machine may still be at it
    TerminateProcess(GetCurrentProcess(), 3);
}

// Where in the program, whatever address it was loaded at: a release's own file with its names tells the function.
std::string place_of(const void* address) {
    HMODULE module = nullptr;
    wchar_t name[MAX_PATH] = {};
    GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT,
                       static_cast<LPCWSTR>(address), &module);
    if (module) GetModuleFileNameW(module, name, MAX_PATH);
    return fmt::format("{}+{:x}", narrow(std::filesystem::path(name).filename()),
                       static_cast<const char*>(address) - reinterpret_cast<const char*>(module));
}

LONG WINAPI crashed(EXCEPTION_POINTERS* state) {
    const EXCEPTION_RECORD& it = *state->ExceptionRecord;
    Crash crash{fmt::format("code {:x} at {}", it.ExceptionCode, place_of(it.ExceptionAddress)), state};
    end_with(crash);
    return EXCEPTION_EXECUTE_HANDLER;
}

[[noreturn]] void terminated() {
    std::string what = "std::terminate";
    try {
        if (std::exception_ptr thrown = std::current_exception()) std::rethrow_exception(thrown);
    } catch (const std::exception& error) {
        what = error.what();
    } catch (...) {
        what = "an unknown exception";
    }
    Crash crash{what + " at " + place_of(__builtin_return_address(0))};
    end_with(crash);
    std::abort();
}

}  // namespace

void report_crashes(const std::string& folder) {
    dump_folder = narrow(std::filesystem::path(wide(folder)).make_preferred());
    dump_path = wide(folder) + L"\\queda.dmp";
    ULONG stack = kStackForTheEnd;
    SetThreadStackGuarantee(&stack);
    find_dump_writer();
    SetUnhandledExceptionFilter(crashed);
    std::set_terminate(terminated);
}

// --- the window --------------------------------------------------------------------------------------------
struct WindowHelp::Inside {
    static constexpr UINT_PTR kTimer = 0x504c58;
    static constexpr UINT kBetween = 10;  // ms

    static inline Inside* only = nullptr;
    HWND window = nullptr;
    WNDPROC others = nullptr;
    std::function<void()> turn;
    STICKYKEYS usual{sizeof(STICKYKEYS), 0};

    static LRESULT CALLBACK take(HWND window, UINT message, WPARAM w, LPARAM l) {
        if (message == WM_ENTERSIZEMOVE || message == WM_ENTERMENULOOP)
            SetTimer(window, kTimer, kBetween, nullptr);
        if (message == WM_EXITSIZEMOVE || message == WM_EXITMENULOOP) KillTimer(window, kTimer);
        if (message == WM_TIMER && w == kTimer) {
            only->turn();
            return 0;
        }
        return CallWindowProcW(only->others, window, message, w, l);
    }

    void ask_about_shift(bool asks) {
        STICKYKEYS keys = usual;
        if (!asks && !(keys.dwFlags & SKF_STICKYKEYSON))
            keys.dwFlags &= ~DWORD(SKF_HOTKEYACTIVE | SKF_CONFIRMHOTKEY);
        SystemParametersInfoW(SPI_SETSTICKYKEYS, sizeof(keys), &keys, 0);
    }
};

WindowHelp::WindowHelp(SDL_Window* window, std::function<void()> turn) : inside_(std::make_unique<Inside>()) {
    SystemParametersInfoW(SPI_GETSTICKYKEYS, sizeof(STICKYKEYS), &inside_->usual, 0);
    SDL_SysWMinfo system;
    SDL_VERSION(&system.version);
    if (!SDL_GetWindowWMInfo(window, &system)) return;
    Inside::only = inside_.get();
    inside_->turn = std::move(turn);
    inside_->window = system.info.win.window;
    inside_->others = reinterpret_cast<WNDPROC>(
        SetWindowLongPtrW(inside_->window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(&Inside::take)));
}

WindowHelp::~WindowHelp() {
    inside_->ask_about_shift(true);
    if (!inside_->window) return;
    SetWindowLongPtrW(inside_->window, GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(inside_->others));
    Inside::only = nullptr;
}

void WindowHelp::focus_changed(bool gained) { inside_->ask_about_shift(!gained); }
bool WindowHelp::is_minimised(bool told) const { return inside_->window ? IsIconic(inside_->window) : told; }

}  // namespace engine
#else
#include <SDL_messagebox.h>

#include <csignal>

namespace engine {

struct WindowHelp::Inside {};

void tell_person(const std::string& text) {
    complain("{}", text);
    // The library makes events of these signals, which nobody takes while the box is open.
    const auto interrupt = std::signal(SIGINT, SIG_DFL), end = std::signal(SIGTERM, SIG_DFL);
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_WARNING, "PLAXENTOR", text.c_str(), nullptr);
    std::signal(SIGINT, interrupt);
    std::signal(SIGTERM, end);
}
void report_crashes(const std::string&) {}
WindowHelp::WindowHelp(SDL_Window*, std::function<void()>) {}
WindowHelp::~WindowHelp() = default;
void WindowHelp::focus_changed(bool) {}
bool WindowHelp::is_minimised(bool told) const { return told; }

}  // namespace engine
#endif
