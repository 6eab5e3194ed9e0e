#pragma once
// What lies open on the screen of this machine's player. Whoever opens something keeps an OpenScreen, and the table in
// screens.cpp says what each of them takes from the rest of the game. Everybody else asks here:
//
//     if (!Screens::current().may_draw_texts()) return;
//
// Whether the mouse points or turns the view follows from it, and so does what Esc closes.
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/input/input.h"

namespace game {
using namespace engine;

enum class Screen : uint8_t {  // the later ones lie above the earlier ones
    over,                      // the match is over for the player, who only looks on
    opening,                   // a battle royale begins with a view of the plane
    map,                       // the large one, while its key is held
    table,                     // of all scores, while its key is held
    bag,
    chat,     // a message is being written
    victory,  // the winner is shown
    shop,
    pause,
    end,  // of the match
    main_menu,
    settings,
    touch_layout,
};

class OpenScreen;

class Screens {  // of the running scene
public:
    static Screens& current();
    Screens() = default;
    Screens(const Screens&) = delete;
    ~Screens();

    bool is_open(Screen what) const;

    // --- what is left to the others --------------------------------------------------------------------------
    bool may_act() const;         // the player's hands: shooting, using, throwing
    bool may_walk() const;        // the player's feet
    bool may_draw_hud() const;    // the player's instruments and the panels of the match
    bool may_draw_texts() const;  // news, prompts and chat, which would lie on the map or the table too
    bool in_menu() const;         // which lies over the whole match

    // If the event is that key, it closes the topmost thing, and nothing else. False: there was nothing to close.
    bool escape(const InputEvent& event) const;
    // The mouse turns the view unless something open needs it. Happens by itself whenever something opens or closes.
    void set_pointer() const;

private:
    friend class OpenScreen;
    bool taken(unsigned what) const;
    std::vector<OpenScreen*> open_;  // the topmost last
};

// A member of whoever opens something. What is still open when its owner goes, goes with it.
class OpenScreen {
public:
    // Esc calls `back`, which answers whether it closed anything. Without it the pause menu opens above.
    explicit OpenScreen(Screen what, std::function<bool()> back = {}) : what(what), back_(std::move(back)) {}
    OpenScreen(const OpenScreen&) = delete;
    ~OpenScreen();
    const Screen what;
    void open();
    void close();
    void set(bool on) { on ? open() : close(); }
    bool is_open() const { return list_; }
    bool on_top() const;  // open, and nothing lies above it

private:
    friend class Screens;
    std::function<bool()> back_;
    Screens* list_ = nullptr;
};

}  // namespace game
