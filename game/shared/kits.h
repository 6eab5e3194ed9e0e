#pragma once
// What players on other machines carry, as far as the host's mode knows.
#include <optional>

#include "game/shared/fighter.h"
#include "game/shared/loot_item.h"
#include "game/shared/seam.h"

namespace game {

class Kits : public Seam<Kits> {
public:
    virtual ~Kits() = default;
    // The player throws or drops it, and has it no more. False: the player cannot have had it.
    virtual bool lets_go(Fighter& /*who*/, const LootItem&) { return true; }
    virtual bool may_hold(Fighter& /*who*/, std::string_view /*weapon*/) { return true; }
    struct Remedies {
        int pills = 0, medkits = 0, plates = 0, syringes = 0;
    };
    // All that the player has found since the match began, used up or not. Empty: that is not known.
    virtual std::optional<Remedies> remedies(Fighter& /*who*/) { return {}; }
};

}  // namespace game
