#pragma once
// What lies about and can be taken.
#include "game/net/parts/world_data.h"

namespace game {

struct LootAdd {
    static constexpr Message message{"_loot_add", Sender::host};
    WorldData::Item it;
    void fields(Fields& f) { f(it); }
};
struct LootDel {
    static constexpr Message message{"_loot_del", Sender::host};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};
struct GiveLoot {  // to the player who asked first
    static constexpr Message message{"_give_loot", Sender::host};
    SentItem item;
    void fields(Fields& f) { f(item); }
};

struct ChestOpen {
    static constexpr Message message{"_chest_open", Sender::host};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};
struct ChestReset {  // it is closed again, and full
    static constexpr Message message{"_chest_reset", Sender::host};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};

struct DoorMoved {  // by the sender's player, or by a bot
    static constexpr Message message = Message{"_door", Sender::anyone}.at_most(kPresses);
    Vec3 hinge{0}, from{0};
    bool opens = false;
    void fields(Fields& f) {
        f(hinge, kFarthest);
        f(from, kFarthest);
        f(opens);
    }
};

// --- what comes out of the air -----------------------------------------------------------------------------
struct SupplyStart {
    static constexpr Message message{"_supply_start", Sender::host};
    Vec3 start{0}, dir{0}, target{0};
    void fields(Fields& f) {
        f(start, kFarthest);
        f(dir, 1.1);
        f(target, kFarthest);
    }
};
struct SupplyRelease {
    static constexpr Message message{"_supply_release", Sender::host};
    Vec3 target{0};
    int crate = 0;
    void fields(Fields& f) {
        f(target, kFarthest);
        f(crate, 1, kMostThings);
    }
};
struct RaidStart {
    static constexpr Message message{"_raid_start", Sender::host};
    Vec3 center{0}, dir{0};
    float radius = 0;
    int64_t seed = 0;
    void fields(Fields& f) {
        f(center, kFarthest);
        f(radius, 1000);
        f(dir, 1.1);
        f(seed, 0, UINT32_MAX);
    }
};

// --- ammunition boxes of deathmatch ------------------------------------------------------------------------
struct BoxAdd {
    static constexpr Message message{"_box_add", Sender::host};
    WorldData::Box box;
    void fields(Fields& f) { f(box); }
};
struct BoxDel {
    static constexpr Message message{"_box_del", Sender::host};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};
struct BoxAmmo {  // to the player who took it
    static constexpr Message message{"_box_ammo", Sender::host};
    void fields(Fields&) {}
};

}  // namespace game
