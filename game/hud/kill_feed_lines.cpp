/*
 * Draws the kill feed as right-aligned lines, one below another. runs_of cuts an entry into
 * coloured pieces, and both measuring and drawing go through it, so a panel fits its text.
 * draw_kill_feed measures the whole block first and hands it to hud.stand with a callback that
 * paints the lines.
 */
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

// A message takes the whole line and hides the other fields; without a killer the line is "morreu"
// and the victim.
std::vector<Run> runs_of(const KillFeedEntry& it) {
    if (!it.message.empty()) return {{it.message, it.mcolor}};
    const Run victim{it.victim, it.vcolor, true};
    if (it.killer.empty()) return {{"morreu  ", white(0.7f)}, victim};
    return {{it.killer, it.kcolor, true},
            {printf_text("  [%s%s]  ", it.weapon, it.headshot ? " +cabeca" : ""), white(0.7f)},
            victim};
}

constexpr float kSize = 15, kPitch = 27;  // units

float width_of(const HudPaint& hud, const KillFeedEntry& entry) {
    // 8 units of margin on either side of the text.
    float width = 16 * hud.s;
    for (const Run& run : runs_of(entry)) width += hud.width(run.text, kSize, false, run.typed);
    return width;
}

void draw_line(const HudPaint& hud, const KillFeedEntry& entry, float y) {
    const float s = hud.s, width = width_of(hud, entry);
    float x = hud.w - 20 * s - width;
    hud.panel({x, y - 17 * s, width, 23 * s});
    x += 8 * s;
    for (const Run& run : runs_of(entry)) {
        hud.text({x, y}, run.text, {.size = kSize, .color = run.color, .typed = run.typed});
        x += hud.width(run.text, kSize, false, run.typed);
    }
}

}  // namespace

void draw_kill_feed(const HudPaint& hud, const std::vector<KillFeedEntry>& feed) {
    constexpr float kFirst = 82;  // units
    if (feed.empty()) return;
    const float s = hud.s;
    float widest = 0;
    for (const KillFeedEntry& entry : feed) widest = std::max(widest, width_of(hud, entry));
    // At scale 1, three lines take 65 to 146: panels are 23 high at a pitch of 27, so 4 stay free
    // below each.
    const Rect all{hud.w - 20 * s - widest, (kFirst - 17) * s, widest, kPitch * float(feed.size()) * s};
    // The feed is copied but hud is only referred to, so hud must outlive the callback.
    hud.stand(HudColumn::news, Weight::news, all, [&hud, feed](float) {
        float y = kFirst * hud.s;
        for (const KillFeedEntry& entry : feed) {
            draw_line(hud, entry, y);
            y += kPitch * hud.s;
        }
    });
}

}  // namespace game
