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
struct GiveLoot {  // to him who asked first
    static constexpr Message message{"_give_loot", Sender::host};
    SentItem item;
    void fields(Fields& f) { f(item); }
};

struct ChestOpen {
    static constexpr Message message{"_chest_open", Sender::host};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};
struct ChestReset {  // closed again, and full
    static constexpr Message message{"_chest_reset", Sender::host};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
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
struct BoxAmmo {  // to him who took it
    static constexpr Message message{"_box_ammo", Sender::host};
    void fields(Fields&) {}
};

}  // namespace game
