#include "game/hud/kill_feed_lines.h"

#include <vector>

#include "engine/base/printf_text.h"

namespace game {
namespace {

struct Run {
    std::string text;
    Color color;
    bool typed = false;
};

std::vector<Run> runs_of(const KillFeedEntry& it) {
    if (!it.message.empty()) return {{it.message, it.mcolor}};
    const Run victim{it.victim, it.vcolor, true};
    if (it.killer.empty()) return {{"morreu  ", white(0.7f)}, victim};
    return {{it.killer, it.kcolor, true},
            {printf_text("  [%s%s]  ", it.weapon, it.headshot ? " +cabeca" : ""), white(0.7f)},
            victim};
}

}  // namespace

void draw_kill_feed(const HudPaint& hud, const std::vector<KillFeedEntry>& feed, TopRow row) {
    constexpr float kSize = 15, kFirst = 82, kWidest = 380;  // units
    const float s = hud.s;
    const bool beside = hud.w / 2 - (row.half + 20 + kWidest) * s >= 0;
    float y = std::max(kFirst, beside ? 0 : row.bottom + 22) * s;
    for (const KillFeedEntry& entry : feed) {
        const std::vector<Run> runs = runs_of(entry);
        float width = 16 * s;
        for (const Run& run : runs) width += hud.width(run.text, kSize, false, run.typed);
        float x = hud.w - 20 * s - width;
        hud.panel({x, y - 17 * s, width, 23 * s});
        x += 8 * s;
        for (const Run& run : runs) {
            hud.text({x, y}, run.text, {.size = kSize, .color = run.color, .typed = run.typed});
            x += hud.width(run.text, kSize, false, run.typed);
        }
        y += 27 * s;
    }
}

}  // namespace game
