#include "engine/app/desktop.h"

#include "engine/base/crash_report.h"
#include "engine/base/log.h"

#ifdef _WIN32
#include <windows.h>
// needs what stands above
#include <SDL_syswm.h>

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

static std::wstring crash_text;

void tell_of_crashes(const std::string& folder) {
    crash_text = wide(
        "O jogo encontrou um erro e precisa fechar.\n\nPara ajudar a corrigi-lo, envie os arquivos mais "
        "novos "
        "cujo nome começa com \"queda\", que estão nesta pasta:\n" +
        narrow(std::filesystem::path(wide(folder)).make_preferred()));
    CrashReport::tell_player = [] {
        MessageBoxW(nullptr, crash_text.c_str(), L"PLAXENTOR", MB_OK | MB_ICONERROR | MB_SETFOREGROUND);
    };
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
void tell_of_crashes(const std::string&) {}
WindowHelp::WindowHelp(SDL_Window*, std::function<void()>) {}
WindowHelp::~WindowHelp() = default;
void WindowHelp::focus_changed(bool) {}
bool WindowHelp::is_minimised(bool told) const { return told; }

}  // namespace engine
#endif
