#pragma once
// Shows the state of the player's life in the match, and of the connection.
#include <string>

#include "game/hud/vitals.h"

namespace game {

struct NetView {
    bool online = false, reconnecting = false;
    int retry_seconds = 0;
    std::string next_host = {};
    bool next_is_me = false, shows_next = false;
    int ping = -1;  // [ms]; -1: unknown
};
void fill(NetView& view);
void draw_net_status(const HudPaint& hud, const VitalsView& vitals, const NetView& net);

}  // namespace game
