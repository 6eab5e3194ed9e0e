#pragma once
#include "game/net/parts/world_data.h"

namespace game {

struct Chat {
    static constexpr Message message = Message{"_chat", Sender::anyone}.at_most(3);
    std::string text;
    void fields(Fields& f) { f(text, 480); }
};

struct Ping {  // a player points at a place
    static constexpr Message message = Message{"_ping", Sender::anyone}.at_most(kPresses);
    Vec3 pos{0};
    std::string kind, label, author;
    void fields(Fields& f) {
        f(pos, kFarthest);
        f(kind, 16);
        f(label, 200);
        f(author, 100);
    }
};

}  // namespace game
