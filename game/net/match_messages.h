#pragma once
// What the machines tell each other in a running match. Each message is a struct here; where it is sent and taken
// stands in net_game.cpp.
#include "engine/net/net.h"

namespace game {
using namespace engine;

// --- the start ---------------------------------------------------------------------------------------------
struct ClientLoaded {
    static constexpr Message message{"_client_loaded", Sender::client};
    int64_t seed = 0;  // of the match: the one before may just have been loaded
    void fields(Fields& f) { f(seed, 0, UINT32_MAX); }
};

struct WaitText {  // for whom all are waiting
    static constexpr Message message{"_wait_text", Sender::host};
    std::string text;
    void fields(Fields& f) { f(text, 300); }
};

struct InitClient {  // the match runs, and this is how it stands
    static constexpr Message message{"_init_client", Sender::host};
    int64_t seed = 0;               // of the match
    float time = 0, time_left = 0;  // [s]
    void fields(Fields& f) {
        f(seed, 0, UINT32_MAX);
        f(time, 1e6);
        f(time_left, 1e6);
    }
};

// --- four times a second -----------------------------------------------------------------------------------
struct TdmWorld {
    static constexpr Message message{"_tdm_world", Sender::host, Delivery::ordered, 2};
    float time = 0, time_left = 0;  // [s]
    void fields(Fields& f) {
        f(time, 1e6);
        f(time_left, 1e6);
    }
};

}  // namespace game
