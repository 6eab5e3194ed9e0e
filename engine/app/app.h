#pragma once
// The window, the devices and the loop round a Game.
#include <memory>
#include <string>

#include "engine/render/renderer.h"

namespace engine {

struct AppOptions {
    std::string title;
    bool display = true;
    bool sound = true;
    bool offscreen = false;               // a real context without a display
    RenderKind kind = RenderKind::desktop;
    IVec2 size{1280, 720};
    bool development = false;
};

class App {
public:
    App(Game& game, const AppOptions& options);
    ~App();
    bool has_display() const;             // false: none was found, or none was asked for
    int run();                            // until the game wants to quit; its exit code
    // For tools: one frame of exactly this length, drawn only if asked.
    void advance(double seconds, bool draw);
    Image picture();

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
