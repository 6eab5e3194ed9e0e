// gallery [SCENE] [--es]: shows the scenes in a window; Page Up and Page Down change them. For other keys see
// looker.h.
#include <chrono>
#include <iostream>

#include "engine/app/app.h"
#include "engine/base/log.h"
#include "game/start/start.h"
#include "tools/call.h"
#include "tools/gallery/gallery.h"
#include "tools/looker.h"

using namespace engine;

namespace {
// Changes the scene on Page Up and Page Down and reports those key presses as used. Releases and
// other keys are passed on.
struct Changer : Object {
    bool early_input(const InputEvent& event) override {
        int by = event.is_key(key::page_down) ? 1 : event.is_key(key::page_up) ? -1 : 0;
        if (!by || !event.pressed) return false;
        auto names = game().scenes();
        auto at = std::find(names.begin(), names.end(), game().scene_name()) - names.begin();
        // Wraps at both ends: with 10 scenes, going back from the first gives pos_mod(-1, 10) = 9,
        // the last.
        game().change_scene(names[size_t(pos_mod(int(at) + by, int(names.size())))]);
        say("{}", names[size_t(pos_mod(int(at) + by, int(names.size())))]);
        return true;
    }
};
}  // namespace

int main(int count, char** words) {
    Game game;
    gallery::register_all(game);
    game::register_scenes(game);
    AppOptions options;
    // The gallery registers first, so without a name the window opens on the first of its scenes.
    // If several names are given, the last one counts.
    std::string scene = game.scenes().front();
    for (int i = 1; i < count; ++i)
        if (std::string(words[i]) == "--es")
            options.kind = RenderKind::phone;
        else
            scene = words[i];
    tools::begin(Machine::user_folder());
    App app(game, options);
    if (!app.has_display())
        return std::cerr
                   << "There is no display here; `snapshot` writes pictures of the scenes without one.\n",
               1;
    game::start_services(game);
    game.root().add<Changer>();
    tools::Looker& looker = game.root().add<tools::Looker>();
    game.change_scene(scene);
    using Clock = std::chrono::steady_clock;
    // Each round gets the time since the round before began, so the time that drawing took is
    // included. The looker's pace is applied before the app sees it.
    for (Clock::time_point before = Clock::now(); !game.wants_to_quit();) {
        Clock::time_point now = Clock::now();
        app.advance(looker.pace(std::chrono::duration<double>(now - before).count()), true);
        before = now;
    }
    return game.exit_code();
}
