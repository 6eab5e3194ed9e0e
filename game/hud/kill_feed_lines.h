#pragma once
// Kills and news at the right edge, the oldest at the top.
#include "game/hud/hud_paint.h"
#include "game/shared/kill_feed.h"

namespace game {

void draw_kill_feed(const HudPaint& hud, const std::vector<KillFeedEntry>& feed);

}  // namespace game
