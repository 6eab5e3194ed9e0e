#pragma once
// What a client asks the host for. The host does not answer a request that it refuses.
#include "game/net/parts/world_data.h"
#include "game/net/sent_item.h"

namespace game {

struct WantLoot {
    static constexpr Message message = Message{"_want_loot", Sender::client}.at_most(30);
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};

struct WantChest {
    static constexpr Message message = Message{"_want_chest", Sender::client}.at_most(kPresses);
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};

struct DropRequest {
    static constexpr Message message = Message{"_drop_req", Sender::client}.at_most(20);
    SentItem item;
    Vec3 pos{0};
    void fields(Fields& f) {
        f(item);
        f(pos, kFarthest);
    }
};

struct WantPlant {
    static constexpr Message message = Message{"_want_plant", Sender::client}.at_most(2);
    Vec3 pos{0};
    void fields(Fields& f) { f(pos, kFarthest); }
};

struct WantDefuse {
    static constexpr Message message = Message{"_want_defuse", Sender::client}.at_most(2);
    void fields(Fields&) {}
};

}  // namespace game
