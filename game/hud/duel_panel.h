#pragma once
// Deathmatch and gun game: the player against the leader, the clock, and the kills that the next step takes.
#include "game/hud/match_panel.h"
#include "game/shared/mode_views.h"

namespace game {

class DuelPanel : public MatchPanel {
public:
    static constexpr float SHOP_HINT = 8;  // [s] after each return

    DuelView duel;
    std::string leader;  // empty: there is none
    bool leads = false;  // the player is the leader
    bool playing = true;
    float since_spawn = 0, shield_left = 0;  // [s]
    LocalMap map;

    void fill(const Hud& hud) override;
    void draw(const HudPaint& hud) const override;

private:
    void draw_scores(const HudPaint& hud) const;
    void draw_goal(const HudPaint& hud) const;
    void draw_hints(const HudPaint& hud) const;
};

}  // namespace game
