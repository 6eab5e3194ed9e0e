#include "engine/app/app.h"

#include <SDL.h>

#include <chrono>
#include <thread>

#include "engine/app/devices.h"
#include "engine/audio/audio.h"
#include "engine/base/log.h"
#include "engine/scene/resources.h"

namespace engine {

constexpr int kLeastWidth = 320, kLeastHeight = 180;  // of a window that one draws smaller

struct App::Inside : Window::Device {
    Game& game;
    Window& window;
    SDL_Window* handle = nullptr;
    SDL_GLContext context = nullptr;
    bool offscreen = false;  // keeps the size that was asked for
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<InputDevices> devices;
    std::unique_ptr<AudioOutput> audio;

    Inside(Game& game, const AppOptions& options) : game(game), window(game.state<Window>()) {
        if (options.display && !open(options)) close();
        Graphics::set_has_display(handle != nullptr);
        Graphics::set_render_kind(options.kind);
        if (options.sound) audio = std::make_unique<AudioOutput>();
        if (!handle) return;
        renderer = std::make_unique<Renderer>(options.kind);
        Machine::adapter = renderer->adapter();
        Machine::integrated_adapter = Machine::is_integrated(Machine::adapter);
        Machine::video_memory = Machine::largest_video_memory();
        devices = std::make_unique<InputDevices>(game.state<Input>(), handle);
        window.device = this;
        take_size();
        if (!offscreen) renderer->prepare_programs();  // none is built in play
    }

    ~Inside() override { close(); }

    bool open(const AppOptions& options) {
        offscreen = options.offscreen;
        Uint32 look = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
#ifdef _WIN32
        if (offscreen) look |= SDL_WINDOW_HIDDEN;  // without a window there is no OpenGL
#else
        if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
#endif
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) {
            complain("No display: {}", SDL_GetError());
            return false;
        }
        // Where there is no screen the library falls back to drivers that show nothing.
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        if (!options.offscreen && (driver == "offscreen" || driver == "dummy")) return false;
        bool phone = options.kind == RenderKind::phone;
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK,
                            phone ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, phone ? 3 : 4);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, phone ? 2 : 3);
        SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // the picture is composed elsewhere
        window.size = options.size;
        handle = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                  options.size.x, options.size.y, look);
        if (handle && !offscreen) SDL_SetWindowMinimumSize(handle, kLeastWidth, kLeastHeight);
        if (handle) context = SDL_GL_CreateContext(handle);
        if (!context) complain("No OpenGL {}: {}", phone ? "ES 3.2" : "4.3", SDL_GetError());
        return context != nullptr;
    }

    void close() {
        window.device = nullptr;
        devices.reset();
        renderer.reset();
        if (context) SDL_GL_DeleteContext(context);
        if (handle) SDL_DestroyWindow(handle);
        context = nullptr;
        handle = nullptr;
        SDL_Quit();
    }

    // --- what the game asks of the window ------------------------------------------------------------------
    void apply(Window& w) override {
        if (offscreen) return;
        SDL_GL_SetSwapInterval(w.vsync ? 1 : 0);
        Uint32 full = w.mode == Window::Mode::borderless  ? SDL_WINDOW_FULLSCREEN_DESKTOP
                      : w.mode == Window::Mode::exclusive ? SDL_WINDOW_FULLSCREEN
                                                          : 0;
        SDL_DisplayMode desktop;  // else the monitor would switch to the mode nearest to the window's size
        if (full && SDL_GetDesktopDisplayMode(display(), &desktop) == 0)
            SDL_SetWindowDisplayMode(handle, &desktop);
        SDL_SetWindowFullscreen(handle, full);
        if (full) return take_size();
        SDL_Rect usable;
        if (SDL_GetDisplayUsableBounds(display(), &usable) != 0) return;
        int top = 0, left = 0, bottom = 0, right = 0;  // of the window's frame, which has to fit too
        SDL_GetWindowBordersSize(handle, &top, &left, &bottom, &right);
        usable = {usable.x + left, usable.y + top, usable.w - left - right, usable.h - top - bottom};
        int width = std::min(w.size.x, usable.w), height = std::min(w.size.y, usable.h);
        SDL_SetWindowSize(handle, width, height);
        SDL_SetWindowPosition(handle, usable.x + (usable.w - width) / 2, usable.y + (usable.h - height) / 2);
        take_size();
    }
    int display() const { return std::max(SDL_GetWindowDisplayIndex(handle), 0); }
    int refresh_rate() override {
        SDL_DisplayMode mode;
        return SDL_GetDesktopDisplayMode(display(), &mode) == 0 ? mode.refresh_rate : 0;
    }
    void copy_text(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }
    std::string copied_text() override {
        std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
        return text ? text.get() : "";
    }
    void open_address(const std::string& address) override { SDL_OpenURL(address.c_str()); }
    void keep_screen_on(bool on) override { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }
    void collect_events() override { SDL_PumpEvents(); }

    void take_size() {
        int w, h;
        SDL_GL_GetDrawableSize(handle, &w, &h);
        Game::Use use(game);
        game.state<Graphics>().window = {w, h};
        game.state<Controls>().window = {w, h};
        window.resized();
    }

    void take_events() {
        SDL_Event event;
        while (SDL_PollEvent(&event)) {
            if (event.type == SDL_QUIT)
                game.quit();
            else if (event.type == SDL_WINDOWEVENT)
                take_window_event(event.window);
            else
                devices->take(event);
        }
    }
    void take_window_event(const SDL_WindowEvent& event) {
        if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) take_size();
        bool gained = event.event == SDL_WINDOWEVENT_FOCUS_GAINED;
        if (!gained && event.event != SDL_WINDOWEVENT_FOCUS_LOST) return;
        window.focused = gained;
        if (!gained) game.state<Input>().release_all();
        Game::Use use(game);
        window.focus_changed(gained);
    }

    void turn(double seconds, bool draw) {
        if (handle) take_events();
        game.turn(seconds);
        if (audio) audio->play(game);
        if (!handle || !draw) return;
        IVec2 size = game.state<Graphics>().window;
        renderer->draw(game, size);
        SDL_GL_SwapWindow(handle);
    }
};

App::App(Game& game, const AppOptions& options) : inside_(std::make_unique<Inside>(game, options)) {}
App::~App() = default;

bool App::has_display() const { return inside_->handle != nullptr; }
void App::advance(double seconds, bool draw) { inside_->turn(seconds, draw); }
Image App::picture() { return inside_->renderer ? inside_->renderer->picture() : Image(); }

// Sleeping ends late, on some systems by a millisecond; the last bit is spent awake.
static void wait_until(std::chrono::steady_clock::time_point due) {
#ifdef _WIN32
    constexpr std::chrono::microseconds kLate(1500);
#else
    constexpr std::chrono::microseconds kLate(150);
#endif
    std::this_thread::sleep_until(due - kLate);
    while (std::chrono::steady_clock::now() < due) std::this_thread::yield();
}

int App::run() {
    using Steady = std::chrono::steady_clock;
    auto span = [](double seconds) {
        return std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(seconds));
    };
    Game& game = inside_->game;
    if (!has_display()) return game.serve();
    Steady::time_point before = Steady::now(), due = before;
    while (!game.wants_to_quit()) {
        if (int cap = inside_->window.frame_cap; cap > 0) {
            due = std::max(due + span(1.0 / cap), Steady::now());
            wait_until(due);
        }
        Steady::time_point now = Steady::now();
        inside_->turn(std::chrono::duration<double>(now - before).count(), true);
        before = now;
    }
    return game.exit_code();
}

}  // namespace engine
