#pragma once
// How a match begins on all machines at once. The state in which it begins is in WorldData (parts/world_data.h).
#include "engine/net/net.h"

namespace game {
using namespace engine;

struct ClientLoaded {
    static constexpr Message message = Message{"_client_loaded", Sender::client}.at_most(1);
    int64_t seed = 0;  // of the match, since the one before may just have been loaded
    void fields(Fields& f) { f(seed, 0, UINT32_MAX); }
};

struct WaitText {  // whom all machines are waiting for
    static constexpr Message message{"_wait_text", Sender::host};
    std::string text;
    void fields(Fields& f) { f(text, 300); }
};

}  // namespace game
