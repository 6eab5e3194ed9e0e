#pragma once
// The window and the machine as the game asks for them. Without a display the calls are remembered and do
// nothing.
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/tree/game.h"
#include "engine/tree/timing.h"

namespace engine {

class Window {
public:
    static Window& of_current();

    enum class Mode : uint8_t { windowed, borderless, exclusive };
    void set_mode(Mode mode, IVec2 size);  // a window is cut to the usable area of the screen and centred
    void set_vsync(bool on);
    void set_frame_cap(int frames_a_second);  // 0: none
    int refresh_rate() const;                 // of the monitor; 0 unknown
    void copy_text(std::string text);         // for other programs and for what is pasted here
    std::string copied_text() const;
    Mode mode = Mode::windowed;
    IVec2 size{1280, 720};
    bool vsync = true;
    int frame_cap = 0;
    bool focused = true;
    Signal<> resized;

    // To be called after each piece of work that may hold up a frame, such as reading a file: when a window takes no
    // events for seconds, the system says that the game does not respond. The events reach the game in the next
    // frame.
    static void keep_alive();

    struct Device {  // the real window; null without a display
        virtual ~Device() = default;
        virtual void apply(Window&) {}  // its mode and size
        virtual void synchronise(bool) {}
        virtual int refresh_rate() { return 0; }
        virtual void copy_text(const std::string&) {}
        virtual std::string copied_text() { return {}; }
        virtual void open_address(const std::string&) {}
        virtual void keep_screen_on(bool) {}
        virtual void collect_events() {}
    };
    Device* device = nullptr;

private:
    std::string copied_;  // without a display
};

struct Machine {
#ifdef __ANDROID__
    static constexpr bool android = true;
#else
    static constexpr bool android = false;
#endif
    static int64_t physical_memory();  // bytes; 0 unknown
    static int64_t available_memory();
    static int64_t own_memory();
    static void give_room_back();            // gives freed memory back to the system; takes some milliseconds
    static inline int64_t video_memory = 0;  // the window's side sets these three
    static inline std::string adapter;
    static inline bool integrated_adapter = false;
    static bool is_integrated(std::string_view adapter);  // by its name; software renderers count too
    static int64_t largest_video_memory();                // of the installed adapters; 0 unknown
    static std::string processor();
    static int threads();
    static std::string device_model();
    static int process_id();
    static std::string program_folder();
    static std::string program_name();  // the name of its file
    // Starts another program beside this one, in that folder and without a console window.
    static bool start_program(const std::string& program, const std::vector<std::string>& arguments,
                              const std::string& folder);
    static std::string user_folder();  // the folder in which the game keeps its data
    static bool development_run();     // a setting, so that tests can run both ways
    static void set_development_run(bool on);
    static std::vector<std::string> arguments;
    static std::string argument(std::string_view key);  // "--modo=br" gives "br" for "modo"
    static bool has_argument(std::string_view key);     // "--modo" too
    static std::string variable(const char* name);      // of the environment; empty when not set
    static bool variable_set(const char* name);
};

}  // namespace engine
