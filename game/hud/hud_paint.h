#pragma once
// How all HUD panels paint: lengths in units that grow with the screen, texts with accents, outline and the
// player's own keys.
#include <string>
#include <string_view>

#include "engine/ui/painter.h"
#include "engine/ui/shades.h"

namespace game {
using namespace engine;

inline constexpr Color ACCENT{1.0f, 0.55f, 0.2f, 1};
inline constexpr Color HUD_PLAXEN{1.0f, 0.45f, 0.12f, 1};
inline constexpr Color HP_WHITE{0.95f, 0.95f, 0.93f, 1};

inline bool overlap(Rect a, Rect b) {
    return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

struct HudPaint {
    Painter& p;
    float w, h;  // of the screen, pixels
    float s;     // pixels of one unit
    Vec2 c;      // the screen's centre

    HudPaint(Painter& p, Vec2 size) : p(p), w(size.x), h(size.y), s(scale(size.y)), c(size * 0.5f) {}
    static float scale(float height) { return std::clamp(height / 900, 0.6f, 2.5f); }

    struct Text {
        float size = 16;  // units
        Color color{};
        bool bold = false;
        Align align = Align::left;
        float width = -1;    // pixels to align within
        bool typed = false;  // a player has typed it: it is shown as it stands
    };
    void text(Vec2 baseline, std::string_view text, const Text& style) const;
    // On a faint dark band: otherwise it could not be read before a bright sky.
    void centered(float y, std::string_view text, float size, Color color, bool bold = false) const;
    float width(std::string_view text, float size, bool bold = false, bool typed = false) const;  // pixels
    // For what stands in the middle of the upper third: a phone has a row of buttons there.
    static float below_buttons(float units);
    // What is told to the dead: below the medal of a kill that cost the player's own life.
    float for_the_dead() const { return 0.35f * h + below_buttons(0) * s; }
    int pixels(float size) const;  // never too small to read
    void panel(Rect r) const;      // the flat ground of boxes
    // Darkens toward the corners, over the whole screen and `beyond` of its size more.
    void vignette(Color color, float beyond = 0) const;
    // A small diamond on the screen, `half` pixels high each way.
    void diamond(Vec2 at, float half, Color color, float back) const;
    // A ring that fills clockwise from the top.
    void progress(Vec2 at, float radius, float share, Color color, float width, float back_width,
                  Color back) const;
};

void draw_plaxens(const HudPaint& hud,
                  float clock);  // sparks of a fire over the whole screen; `clock` in seconds

}  // namespace game
