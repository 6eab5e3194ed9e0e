#pragma once
// The player's own card beside the minimap, team-mates above it, and the name of the place where the player is.
#include <string>
#include <vector>

#include "game/hud/vitals.h"

namespace game {

struct SquadView {
    static constexpr size_t MOST_MATES = 5;
    bool alive = true;
    std::string area, name;
    VitalsView vitals;
    struct Mate {
        std::string name;
        bool alive = true;
        float health = 1, armor = 0;  // shares
    };
    std::vector<Mate> mates;
};
void fill(SquadView& view, const Player& player);
std::string _area_name(Vec3 place);
Vec2 _squad_origin(const HudPaint& hud, float map_size);  // the card's lower left corner; `map_size` in units
void draw_squad(const HudPaint& hud, const SquadView& squad, float map_size);

}  // namespace game
