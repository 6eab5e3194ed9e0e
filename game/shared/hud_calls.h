#pragma once
// What the game reports to the screen of this machine's player. The screen hears of hits, falls and broken armour by
// itself (events.h).
#include <string>
#include <string_view>

#include "game/shared/seam.h"

namespace game {

class HudCalls : public Seam<HudCalls> {
public:
    virtual ~HudCalls() = default;
    std::string interact_text;  // the prompt; empty hides it
    virtual void kill_mark(bool /*headshot*/, std::string_view /*weapon*/, std::string_view /*victim*/ = {},
                           float /*distance*/ = -1) {}
    virtual void pickup_flash(std::string_view /*text*/, Color) {}
    virtual void armor_break() {}
    virtual void enemy_downed() {}
    virtual void flash_blind(float /*seconds*/) {}
    virtual void mark_view() {}  // the player points at what is in the middle of the view
    virtual void chat_line(std::string_view /*who*/, std::string_view /*text*/) {}
};

}  // namespace game
