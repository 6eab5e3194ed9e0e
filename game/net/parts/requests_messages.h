#pragma once
// What a client asks the host for. The host does not answer a request that it refuses.
#include "game/net/parts/world_data.h"
#include "game/net/sent_item.h"

namespace game {

struct WantLoot {
    static constexpr Message message{"_want_loot", Sender::client};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};

struct WantChest {
    static constexpr Message message{"_want_chest", Sender::client};
    int id = 0;
    void fields(Fields& f) { f(id, 1, kMostThings); }
};

struct DropRequest {
    static constexpr Message message{"_drop_req", Sender::client};
    SentItem item;
    Vec3 pos{0};
    void fields(Fields& f) {
        f(item);
        f(pos, kFarthest);
    }
};

struct WantPlant {
    static constexpr Message message{"_want_plant", Sender::client};
    Vec3 pos{0};
    void fields(Fields& f) { f(pos, kFarthest); }
};

struct WantDefuse {
    static constexpr Message message{"_want_defuse", Sender::client};
    void fields(Fields&) {}
};

}  // namespace game
