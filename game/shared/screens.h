#pragma once
// What lies open on the screen of this machine's player. Whoever opens something keeps an OpenScreen, and the table in
// screens.cpp says what each of them takes from the rest of the game. Everybody else asks here:
//
//     if (!Screens::current().may_draw_texts()) return;
#include <cstdint>
#include <functional>
#include <vector>

namespace game {

enum class Screen : uint8_t {  // the later ones lie above the earlier ones
    over,                      // the match is over for the player, who only looks on
    replay,                    // how the player was killed
    opening,                   // a battle royale begins with a view of the plane
    victory,                   // the winner is shown
    map,                       // the large one, while its key is held
    table,                     // of all scores, while its key is held
    chat,                      // a message is being written
    bag,
    shop,
    pause,
    end,  // of the match
    settings,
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
    bool may_act() const;           // the player's hands: shooting, using, throwing
    bool may_walk() const;          // the player's feet
    bool may_draw_hud() const;      // the player's instruments and the panels of the match
    bool may_draw_texts() const;    // news, prompts and chat, which would lie on the map or the table too
    bool may_draw_marks() const;    // what is pointed out in the world
    bool corner_is_free() const;    // where the small map lies
    bool may_draw_cameras() const;  // texts of the cameras, which lie above the HUD

private:
    friend OpenScreen;
    bool taken(unsigned what) const;
    std::vector<OpenScreen*> open_;  // the topmost last
};

// A member of whoever opens something.
class OpenScreen {
public:
    explicit OpenScreen(Screen what) : what(what) {}
    OpenScreen(const OpenScreen&) = delete;
    ~OpenScreen() { close(); }
    const Screen what;
    void open();
    void close();
    void set(bool on) { on ? open() : close(); }
    bool is_open() const { return list_; }

private:
    friend Screens;
    Screens* list_ = nullptr;
};

}  // namespace game
