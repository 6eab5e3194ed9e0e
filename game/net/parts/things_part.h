#pragma once
// Things that lie about: the host decides on them, and all machines show them under the same numbers.
#include "game/net/parts/net_part.h"
#include "game/shared/mode_events.h"
#include "game/shared/world_items.h"

namespace game {

class ThingsPart : public NetPart {
public:
    using NetPart::NetPart;
    void enter() override;
    void match_loads() override;
    void write(WorldData& world, int whom) override;
    void apply(const WorldData& world) override;

private:
    static void lay(const WorldData::Item& it);
    static void take_away(int id);
    static void put(const WorldData::Chest& it);
    void tell_taken(int id, const Fighter* by);

    std::map<int, WorldData::Box> boxes_;
    std::vector<WorldData::Item> ahead_;  // items of the WorldData that is still to come
};

}  // namespace game
