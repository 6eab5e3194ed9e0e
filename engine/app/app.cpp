#include "engine/app/app.h"

#include <SDL.h>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/app/desktop.h"
#include "engine/app/devices.h"
#include "engine/audio/audio.h"
#include "engine/base/clock.h"
#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/scene/frame_work.h"
#include "engine/scene/resources.h"

namespace engine {

constexpr IVec2 kLeastSize{1024, 576};    // of a window that one draws smaller: letters stay readable
constexpr double kTurnUnseen = 1.0 / 60;  // [s] between turns while the window is minimised
constexpr int64_t kBetweenBars = 50'000;  // microseconds, while programs are built

struct App::Inside : Window::Device {
    Game& game;
    Window& window;
    SDL_Window* handle = nullptr;
    SDL_GLContext context = nullptr;
    bool offscreen = false;  // keeps the size that was asked for
    std::string preparing;
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<InputDevices> devices;
    std::unique_ptr<AudioOutput> audio;
    std::unique_ptr<WindowHelp> help;
    bool screen = false;  // there is one, with OpenGL or without
    bool minimised = false;
    bool turning = false;
    // The last turn of run().
    std::chrono::steady_clock::time_point before = std::chrono::steady_clock::now();

    Inside(Game& game, const AppOptions& options) : game(game), window(game.state<Window>()) {
        if (options.display && !open(options)) close();
        Graphics::set_has_display(handle != nullptr);
        Graphics::set_render_kind(options.kind);
        if (options.sound) audio = std::make_unique<AudioOutput>();
        if (!handle) return;
        renderer = std::make_unique<Renderer>(options.kind, options.offscreen && !options.hasty);
        Machine::adapter = renderer->adapter();
        CrashReport::name_card(Machine::adapter);
        Machine::integrated_adapter = Machine::is_integrated(Machine::adapter);
        Machine::video_memory = Machine::largest_video_memory();
        devices = std::make_unique<InputDevices>(game.state<Input>(), handle);
        window.device = this;
        take_size();
        if (!offscreen)
            help = std::make_unique<WindowHelp>(handle, [this] {
                if (!turning) live_on();
            });
    }

    ~Inside() override { close(); }

    bool open(const AppOptions& options) {
        offscreen = options.offscreen;
        preparing = options.preparing;
        Uint32 look = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
#ifdef _WIN32
        if (offscreen) look |= SDL_WINDOW_HIDDEN;  // without a window there is no OpenGL
#else
        if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
#endif
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");  // the game asks before it ends
        if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER) != 0) {
            complain("No display: {}", SDL_GetError());
            return false;
        }
        // Where there is no screen the library falls back to drivers that show nothing.
        const std::string_view driver = SDL_GetCurrentVideoDriver();
        if (!options.offscreen && (driver == "offscreen" || driver == "dummy")) return false;
        screen = true;
        if (!offscreen) look |= SDL_WINDOW_HIDDEN;  // until it has the size that its owner chose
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
        if (handle && !offscreen) SDL_SetWindowMinimumSize(handle, kLeastSize.x, kLeastSize.y);
        if (handle) context = SDL_GL_CreateContext(handle);
        if (!context) complain("No OpenGL {}: {}", phone ? "ES 3.2" : "4.3", SDL_GetError());
        return context != nullptr;
    }

    void close() {
        window.device = nullptr;
        help.reset();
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
        Uint32 full = w.mode == Window::Mode::borderless  ? SDL_WINDOW_FULLSCREEN_DESKTOP
                      : w.mode == Window::Mode::exclusive ? SDL_WINDOW_FULLSCREEN
                                                          : 0;
        SDL_DisplayMode desktop;  // else the monitor would switch to the mode nearest to the window's size
        if (full && SDL_GetDesktopDisplayMode(display(), &desktop) == 0)
            SDL_SetWindowDisplayMode(handle, &desktop);
        SDL_SetWindowFullscreen(handle, full);
        if (full) return take_size();
        SDL_RestoreWindow(handle);  // maximised it would keep its size, with the picture in a corner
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
    // A frame that comes late must not wait for the monitor's next picture: 17 ms on 60 Hz would be 30 frames a second.
    void synchronise(bool on) override {
        if (offscreen) return;
        constexpr int kFree = 0, kWaits = 1, kWaitsUnlessLate = -1;
        if (!on)
            SDL_GL_SetSwapInterval(kFree);
        else if (SDL_GL_SetSwapInterval(kWaitsUnlessLate) != 0)  // not every driver can
            SDL_GL_SetSwapInterval(kWaits);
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
        if (event.event == SDL_WINDOWEVENT_MINIMIZED) minimised = true;
        if (event.event == SDL_WINDOWEVENT_RESTORED) minimised = false;
        bool gained = event.event == SDL_WINDOWEVENT_FOCUS_GAINED;
        if (!gained && event.event != SDL_WINDOWEVENT_FOCUS_LOST) return;
        window.focused = gained;
        if (help) help->focus_changed(gained);
        if (!gained) game.state<Input>().release_all();
    }

    void turn(double seconds, bool draw) {
        turning = true;
        const int64_t began = Clock::microseconds();
        game.turn(seconds);
        if (audio) audio->play(game);
        if (handle && draw) {
            const Graphics& graphics = game.state<Graphics>();
            renderer->draw(game, graphics.window);
            const int64_t own = Clock::microseconds() - began, card = graphics.stats.gpu_microseconds;
            // Some phones do not tell how long the card takes, and it may be what makes them slow.
            game.state<FrameWork>().seconds = card > 0 ? double(std::max(own, card)) / 1e6 : 0;
            SDL_GL_SwapWindow(handle);
        }
        turning = false;
    }
    bool unseen() const { return help ? help->is_minimised(minimised) : minimised; }
    bool awaits_picture() const {  // a match that loads draws its map, whether one looks or not
        return std::ranges::any_of(game.state<Graphics>().views,
                                   [](const View* it) { return !it->read_backs.empty(); });
    }
    void live_on() {  // a turn as long as the time since the last one
        const auto now = std::chrono::steady_clock::now();
        const double seconds = std::chrono::duration<double>(now - std::exchange(before, now)).count();
        turn(seconds, !unseen() || awaits_picture());
    }

    // The first start after an installation takes half a minute here: a word and a bar tell that it goes on.
    void prepare() {
        SDL_ShowWindow(handle);
        take_events();
        if (window.mode == Window::Mode::windowed) apply(window);  // some systems only know its frame now
        int64_t shown = 0;
        renderer->prepare_programs([&](float done) {
            const int64_t now = Clock::microseconds();
            if (now - shown < kBetweenBars) return true;
            shown = now;
            renderer->draw_bar(game.state<Graphics>().window, preparing, done);
            SDL_GL_SwapWindow(handle);
            return !SDL_QuitRequested();
        });
    }
};

// Left to itself the C library asks the system for each large block anew, which clears it page by page: half of all that a
// match costs while it loads. What it keeps instead goes back by Machine::give_room_back().
static void keep_room() {
#ifdef __GLIBC__
    constexpr int kLarge = 32 << 20, kKept = 64 << 20, kAtOnce = 1 << 20;  // bytes
    mallopt(M_MMAP_THRESHOLD, kLarge);
    mallopt(M_TRIM_THRESHOLD, kKept);
    mallopt(M_TOP_PAD, kAtOnce);
#endif
}

App::App(Game& game, const AppOptions& options) {
    keep_room();
    inside_ = std::make_unique<Inside>(game, options);
}
App::~App() = default;

bool App::has_display() const { return inside_->handle != nullptr; }
bool App::has_screen() const { return inside_->screen; }
void App::advance(double seconds, bool draw) {
    if (inside_->handle) inside_->take_events();
    inside_->turn(seconds, draw);
}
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
    Game& game = inside_->game;
    if (!has_display()) return game.serve();
    if (!inside_->offscreen) inside_->prepare();
    Steady::time_point due = inside_->before = Steady::now();
    while (!game.wants_to_quit()) {
        const int cap = inside_->window.frame_cap;
        const double least = inside_->unseen() ? kTurnUnseen : cap > 0 ? 1.0 / cap : 0;
        if (least > 0) {
            due = std::max(
                due + std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(least)),
                Steady::now());
            wait_until(due);
        }
        inside_->take_events();
        inside_->live_on();
    }
    return game.exit_code();
}

}  // namespace engine
