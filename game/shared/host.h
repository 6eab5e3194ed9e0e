#pragma once
// Who decides what players ask for: offline and on the host the mode, on a client the network, which asks the
// host. The host's network calls the same functions for the people on other machines.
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
