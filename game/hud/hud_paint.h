#pragma once
// How all HUD panels paint: lengths in units that grow with the screen, texts with accents, outline and the
// player's own keys. What may have to give way is put into a column (columns.h).
#include <string>
#include <string_view>

#include "engine/ui/painter.h"
#include "engine/ui/shades.h"
#include "game/hud/columns.h"

namespace game {
using namespace engine;

inline constexpr Color ACCENT{1.0f, 0.55f, 0.2f, 1};
inline constexpr Color HUD_PLAXEN{1.0f, 0.45f, 0.12f, 1};
inline constexpr Color HP_WHITE{0.95f, 0.95f, 0.93f, 1};

struct HudPaint {
    Painter& p;
    float w, h;  // of the screen, pixels
    float s;     // pixels of one unit
    Vec2 c;      // the screen's centre

    HudPaint(Painter& p, Vec2 size) : p(p), w(size.x), h(size.y), s(scale(size.y)), c(size * 0.5f) {}
    HudPaint(const HudPaint&) = delete;
    ~HudPaint() { settle(); }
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

    // --- in columns ----------------------------------------------------------------------------------------
    struct Line {
        float size = 16;  // units
        Color color{};
        bool bold = false;
        float y = -1;         // pixels: its own baseline, where it has one
        bool on_dark = true;  // a faint band: otherwise it could not be read before a bright sky
    };
    void tell(HudColumn column, Weight weight, std::string_view text, const Line& look) const;
    // Something larger: `r` is the place of its own, where `draw` paints it. What moves it does so by itself. `draw` is
    // called when the panel has returned: it may keep references to `hud` and the panel, but to no local variable.
    void stand(HudColumn column, Weight weight, Rect r, Columns::Draw draw) const;
    void take(Rect r) const { columns_.take(r); }  // what is in columns keeps off
    void settle() const;  // paints the columns so far; what comes after lies above. The last time by itself
    float first_of(HudColumn column) const;  // where its texts begin [pixels]

    // --- in boxes and bands of their own -------------------------------------------------------------------
    // On a faint dark band: otherwise it could not be read before a bright sky.
    void centered(float y, std::string_view text, float size, Color color, bool bold = false) const;
    float width(std::string_view text, float size, bool bold = false, bool typed = false) const;  // pixels
    int pixels(float size) const;  // never too small to read
    void panel(Rect r) const;      // the flat ground of boxes, which take their place
    // Darkens toward the corners, over the whole screen and `beyond` of its size more.
    void vignette(Color color, float beyond = 0) const;
    // A small diamond that reaches `half` pixels up and down. Its dark rim, of opacity `back`, leaves this share of it
    // for the colour.
    static constexpr float DIAMOND_CORE = 0.7f;
    void diamond(Vec2 at, float half, Color color, float back) const;
    // A ring that fills clockwise from the top.
    void progress(Vec2 at, float radius, float share, Color color, float width, float back_width,
                  Color back) const;

private:
    void take_buttons() const;
    mutable Columns columns_;
};

// Sparks of a fire over the whole screen; `clock` in seconds.
void draw_plaxens(const HudPaint& hud, float clock);

}  // namespace game
