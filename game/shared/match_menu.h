#pragma once
// How a match ends on the screen: the mode says so here, the pause menu shows it.
#include <functional>
#include <string>

#include "game/shared/screens.h"
#include "game/shared/seam.h"

namespace game {

class MatchMenu : public Seam<MatchMenu> {
public:
    virtual ~MatchMenu() = default;
    // Lets the dead player watch others, which the end view then offers; may be empty.
    std::function<void()> spectate_cb;
    std::string end_title, end_subtitle;  // with spectate_cb: the key swaps between end view and watching
    std::string next;                     // what comes after the match; empty: the players decide

    // The mode's shop or the backpack lies open, and the player returns to it from the menu.
    static bool other_menu() {
        const Screens& screens = Screens::current();
        return screens.is_open(Screen::shop) || screens.is_open(Screen::bag);
    }

    // A title that begins with VITORIA, VENCEU or CAMPE gets the banner of a victory.
    virtual void open_end(std::string /*title*/, std::string /*subtitle*/) {}
};

}  // namespace game
