#pragma once
// The outfits of soldiers, as data: colours for the material program "team_swap".
#include "engine/base/math.h"
#include "engine/data/material.h"
#include "game/core/tables/catalogue.h"

namespace game {
using namespace engine;

struct OutfitDef {
    std::string_view id, name;
    std::string_view base;  // the skin that it was made for
    int pattern = 0;        // 0 plain, 1 camouflage, 2 two colours, 3 digital, 4 dark with glowing lines
    Color c1, c2, c3;
    float metal = 0;
    Color glow{0, 0, 0};
    float glow_energy = 0;
    bool rank = false;   // earned by rank: bots never wear it
    bool react = false;  // the glow follows the wearer's kill streak
    bool ash = false;    // on a streak the wearer trails sparks
};

extern const Catalogue<OutfitDef> OUTFITS;

class Outfits {  // any text may come as an id; an unknown one gives no outfit
public:
    static bool has(std::string_view id) { return OUTFITS.has(id); }
    static std::string_view display_name(std::string_view id);
    static std::string_view base_of(std::string_view id);
    static std::string pick_for_bot(std::string_view skin);  // "": none
    static float react_energy(std::string_view id, int streak);
    static void apply(Material& tint, std::string_view id);
};

}  // namespace game
