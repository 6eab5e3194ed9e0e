#pragma once
// Decides what players ask for. Offline and on the host this is the mode; on a client it is the network, which asks
// the host, whose network then calls the same functions there.
#include <string_view>
#include <vector>

#include "game/shared/fighter.h"
#include "game/shared/loot_item.h"
#include "game/shared/seam.h"

namespace game {

class ChestBody;
class WorldItem;

class Host : public Seam<Host> {
public:
    virtual ~Host() = default;
    virtual void want_loot(Fighter& /*who*/, WorldItem&) {}
    virtual void drop_item(Fighter& /*who*/, const LootItem&, Vec3) {}
    virtual void want_chest(Fighter& /*who*/, ChestBody&) {}
    virtual void want_vehicle(Fighter& who, VehicleBody& vehicle) { who.enter_vehicle(vehicle); }
    virtual void want_plant(Fighter& /*who*/, Vec3) {}
    virtual void want_defuse(Fighter& /*who*/) {}

    struct Death {
        Object* killer = nullptr;
        bool headshot = false;
        std::string_view weapon;
        std::vector<LootItem> drops;
        bool comes_back = false;
    };
    virtual void report_death(Fighter& /*victim*/, const Death&) {}
};

}  // namespace game
