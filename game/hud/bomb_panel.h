#pragma once
// Bomb rounds: who is left on each side, the round's clock, the charge, and the arena's map with its sites.
#include <map>

#include "game/hud/match_panel.h"
#include "game/shared/mode_views.h"

namespace game {

class BombPanel : public MatchPanel {
public:
    BombView bomb;
    int team = 0;  // the player's
    bool playing = true, carries = false;
    std::string map_name;
    struct Member {
        std::string name;
        bool alive = true, me = false, carrier = false;
        float health = 1;  // share; only known of the player's own side
    };
    std::vector<Member> own, others;

    MapPeople people;
    float map_half = 60, clock = 0;  // [m], [s]
    TexturePtr map_picture;
    std::vector<MapPlace> callouts;
    std::map<std::string, Vec3> sites;
    Vec3 charge = kNowhere;  // as far as the player may know

    void fill(const Hud& hud) override;
    void draw(const HudPaint& hud) const override;
    bool attacks() const { return bomb.attackers == team; }

private:
    static constexpr float MAP = 240;  // units
    void fill_sides(const Hud& hud);
    void fill_map(const Hud& hud);
    Vec3 known_charge() const;
    void draw_scores(const HudPaint& hud) const;
    void draw_side(const HudPaint& hud, int side, float x, Color color) const;
    void _draw_bomb_roster(const HudPaint& hud, bool mine, float x, Color color) const;
    void draw_status(const HudPaint& hud) const;
    void draw_action(const HudPaint& hud) const;
    void draw_banner(const HudPaint& hud) const;
    void draw_map(const HudPaint& hud) const;
};

}  // namespace game
