#pragma once
// The window, the devices and the loop round a Game. The only folder that knows SDL.
#include <memory>
#include <string>

#include "engine/render/renderer.h"
#include "engine/scene/window.h"

namespace engine {

struct AppOptions {
    std::string title = "PLAXENTOR";
    std::string preparing;  // a word above the bar, while shaders are built
    bool display = true;
    bool sound = true;
    bool offscreen = false;  // a real context without a display
    // Shows a picture as soon as it is read, as on a display; else each frame waits for all pictures.
    bool hasty = false;
    RenderKind kind = Machine::android ? RenderKind::phone : RenderKind::desktop;
    IVec2 size{1280, 720};
};

class App {
public:
    App(Game& game, const AppOptions& options);
    ~App();
    bool has_display() const;  // false: none was found, or none was asked for
    bool has_screen() const;   // a screen may be there without the OpenGL that a display needs
    int run();                 // until the game wants to quit; returns its exit code
    // One turn of exactly this length, drawn only if asked: for tools.
    void advance(double seconds, bool draw);
    Image picture();  // what was drawn last

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
