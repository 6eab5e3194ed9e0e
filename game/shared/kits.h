#pragma once
// What players on other machines carry, as far as the host's mode knows.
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
};

}  // namespace game
