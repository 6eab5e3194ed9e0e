#include "game/hud/compass.h"

#include <cmath>

#include "game/core/teams.h"
#include "game/player/player.h"
#include "game/shared/mode.h"

namespace game {
namespace {

constexpr std::string_view LABELS[] = {"N", "NE", "L", "SE", "S", "SO", "O", "NO"};  // every 45 degrees
constexpr float kSpan = 130;  // degrees across the strip

float wrapped(float degrees) { return degrees - 360 * std::round(degrees / 360); }

}  // namespace

void fill(CompassView& it, const Player& me) {
    it.heading = degrees(compass(me.forward()));
    const Vec3 zone = Mode::current().zone_pos();
    it.objective = somewhere(zone);
    if (!it.objective) return;
    it.bearing = degrees(compass(zone - me.world_position()));
    const int owner = Mode::current().zone_owner;
    it.color = owner >= 0 ? Teams::color(owner) : CompassView{}.color;
}

void draw_compass(const HudPaint& hud, const CompassView& it, float alpha) {
    if (alpha <= 0.01f) return;
    const float s = hud.s, top = 10 * s, bottom = top + 28 * s, width = 460 * s;
    auto x_of = [&](float difference) { return hud.c.x + difference / kSpan * width; };
    auto letters = [&](float x, float baseline, std::string_view text, float size, Color color) {
        hud.text({x - 20 * s, baseline}, text, {size, color, true, Align::center, 40 * s});
    };
    hud.p.line({hud.c.x - width / 2, bottom - 2 * s}, {hud.c.x + width / 2, bottom - 2 * s},
               white(0.18f * alpha), 1);

    for (int mark = 0; mark < 360; mark += 5) {
        float difference = wrapped(float(mark) - it.heading);
        if (std::abs(difference) > kSpan / 2) continue;
        float x = x_of(difference), o = (1 - 0.8f * std::abs(difference) / (kSpan / 2)) * alpha;
        if (mark % 45 == 0) {
            letters(x, top + 18 * s, LABELS[mark / 45], mark % 90 == 0 ? 16 : 13,
                    mark == 0 ? ACCENT.with_alpha(o) : white(o));
        } else if (mark % 15 == 0) {
            letters(x, top + 17 * s, std::to_string(mark), 12, white(0.75f * o));
            hud.p.line({x, bottom - 7 * s}, {x, bottom - 2 * s}, white(0.6f * o), 1);
        } else {
            hud.p.line({x, bottom - 6 * s}, {x, bottom - 2 * s}, white(0.4f * o), 1);
        }
    }
    if (it.objective) {
        Vec2 at(x_of(std::clamp(wrapped(it.bearing - it.heading), -kSpan / 2, kSpan / 2)), bottom + 7 * s);
        hud.p.polygon({at + Vec2(0, -6) * s, at + Vec2(5, 0) * s, at + Vec2(0, 6) * s, at + Vec2(-5, 0) * s},
                      it.color.with_alpha(alpha));
    }
    hud.p.polygon({{hud.c.x, bottom}, {hud.c.x + 5 * s, bottom + 6 * s}, {hud.c.x - 5 * s, bottom + 6 * s}},
                  white(alpha));
    int shown = pos_mod(floor_i(it.heading), 360);
    // Beside the strip: below it stand clocks and scores.
    hud.text({hud.c.x + width / 2 + 8 * s, top + 18 * s}, std::to_string(shown),
             {13, white(0.9f * alpha), true});
}

}  // namespace game
