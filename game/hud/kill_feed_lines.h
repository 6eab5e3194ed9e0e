#pragma once
// Kills and news at the right edge, the oldest at the top.
#include "game/hud/hud_paint.h"
#include "game/shared/kill_feed.h"

namespace game {

// The panels in the middle at the top, in units: how far they reach to the right of it, and down. On a narrow screen the
// lines begin below them.
struct TopRow {
    float half = 0, bottom = 0;
};
void draw_kill_feed(const HudPaint& hud, const std::vector<KillFeedEntry>& feed, TopRow row = {});

}  // namespace game
