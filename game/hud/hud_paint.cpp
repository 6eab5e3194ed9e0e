#include "game/hud/hud_paint.h"

#include "engine/ui/font.h"
#include "game/core/accents.h"
#include "game/core/touch_layout.h"
#include "game/shared/shop.h"
#include "game/shared/touch.h"

namespace game {
namespace {

// Clear in the middle, white in the corners.
const TexturePtr& corners() {
    static const TexturePtr texture = [] {
        constexpr int n = 128;
        Image image(n, n);
        for (int y = 0; y < n; ++y)
            for (int x = 0; x < n; ++x) {
                const Vec2 from_middle = Vec2(float(x) + 0.5f, float(y) + 0.5f) / float(n) * 2.0f - 1.0f;
                const float d = glm::length(from_middle) / std::sqrt(2.0f);
                image.set(x, y, white(clamp01((d - 0.55f) / 0.45f)));
            }
        return make_texture("vignette", std::move(image), true, false);
    }();
    return texture;
}

}  // namespace

void HudPaint::text(Vec2 baseline, std::string_view text, const Text& style) const {
    Painter::TextStyle it;
    it.size = pixels(style.size);
    it.color = style.color;
    it.outline = std::max(3.0f, std::trunc(4 * s));
    it.outline_color = black(0.55f * style.color.a);
    it.align = style.align;
    it.width = style.width;
    it.bold = style.bold;
    p.text(baseline, style.typed ? std::string(text) : Accents::fix(text), it);
}

void HudPaint::centered(float y, std::string_view text, float size, Color color, bool bold) const {
    constexpr float kDark = 0.26f, kFades = 34;  // units on each side
    const float wide = width(text, size, bold), high = 1.4f * float(pixels(size)), fades = kFades * s;
    const Color dark = black(kDark * color.a), clear = black(0);
    const Rect band{c.x - wide / 2, y - 0.78f * high, wide, high};
    p.rect(band, dark);
    p.rect_gradient({band.x - fades, band.y, fades, high}, clear, dark, dark, clear);
    p.rect_gradient({band.x + wide, band.y, fades, high}, dark, clear, clear, dark);
    this->text({0, y}, text, {size, color, bold, Align::center, w});
}

// --- in columns --------------------------------------------------------------------------------------------

float HudPaint::first_of(HudColumn column) const {
    switch (column) {
        case HudColumn::under_clock: return 108 * s;
        case HudColumn::over_crosshair: return 0.24f * h;
        case HudColumn::for_the_dead: return 0.3f * h;
        default: return c.y + 140 * s;
    }
}

void HudPaint::tell(HudColumn column, Weight weight, std::string_view text, const Line& look) const {
    constexpr float kUp = 0.85f, kDown = 0.25f;  // of the letters' size, from the baseline
    const float y = look.y < 0 ? first_of(column) : look.y, high = float(pixels(look.size));
    const float wide = width(text, look.size, look.bold);
    stand(column, weight, {c.x - wide / 2, y - kUp * high, wide, (kUp + kDown) * high},
          [this, y, look, text = std::string(text)](float) {
              if (look.on_dark) return centered(y, text, look.size, look.color, look.bold);
              this->text({0, y}, text, {look.size, look.color, look.bold, Align::center, w});
          });
}

void HudPaint::stand(HudColumn column, Weight weight, Rect r, Columns::Draw draw) const {
    columns_.put(column, weight, r, [this, draw = std::move(draw)](float moved) {
        p.push_transform({0, moved});
        draw(moved);
        p.pop();
    });
}

void HudPaint::settle() const {
    constexpr float kFarthest = 160;  // units from its own place a text would tell of something else
    if (columns_.empty()) return;
    if (touch_wanted()) take_buttons();
    columns_.settle(kFarthest * s);
}

void HudPaint::take_buttons() const {
    for (const TouchButton& it : TouchLayout::layout({w, h}, ShopScreen::present())) take(it.bounds(h / 100));
    constexpr float kWords = 5;  // hundredths of the height, above the stick: that the player runs
    const Vec2 stick = TouchLayout::resting_stick({w, h});
    const float r = TouchLayout::STICK_R * h / 100, words = kWords * h / 100;
    take({stick.x - r, stick.y - r - words, 2 * r, 2 * r + words});
}

// -----------------------------------------------------------------------------------------------------------

int HudPaint::pixels(float size) const {
    static const bool in_hands = touch_wanted();  // a phone's screen: small letters grow where there is room
    if (in_hands) size = std::max(size, std::min(1.35f * size, 18.0f));
    return std::max(int(size * s), 10);
}

float HudPaint::width(std::string_view text, float size, bool bold, bool typed) const {
    return Font::standard().width(typed ? std::string(text) : Accents::fix(text), pixels(size), bold);
}

void HudPaint::panel(Rect r) const {
    Box box = Box().with_fill({0.02f, 0.03f, 0.03f, 0.42f}).with_border(1, white(0.06f));
    box.radius = 1;
    p.box(r, box);
    take(r);
}

void HudPaint::vignette(Color color, float beyond) const {
    p.picture(corners(), {-beyond * w, -beyond * h, (1 + 2 * beyond) * w, (1 + 2 * beyond) * h}, color);
}

void HudPaint::diamond(Vec2 at, float half, Color color, float back) const {
    for (float part : {1.0f, DIAMOND_CORE}) {
        const float up = half * part, side = 0.8f * up;
        p.polygon({at + Vec2(0, -up), at + Vec2(side, 0), at + Vec2(0, up), at + Vec2(-side, 0)},
                  part == 1 ? black(back) : color);
    }
}

void HudPaint::progress(Vec2 at, float radius, float share, Color color, float width, float back_width,
                        Color back) const {
    p.ring(at, radius, back, back_width);
    if (share > 0) p.arc(at, radius, -kPi / 2, -kPi / 2 + 2 * kPi * clamp01(share), color, width);
}

}  // namespace game
