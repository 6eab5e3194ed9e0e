/*
 * Draws the menu's cards and the small parts on them. A card paints its fill first, holds the
 * picture and the mark as children, and paints band, words and border in paint_over(). Portraits
 * ask for their texture frame by frame and fade in if it came late.
 */
#include "game/menu/card.h"

#include <array>
#include <ranges>

#include "engine/base/text.h"
#include "engine/ui/font.h"

namespace game {

// shown_ is -1 until the first call. A texture ready then sets it to 1 and skips the fade;
// otherwise it waits at 0, fully opaque, and the fade starts in the frame that brings the texture.
// It takes 0.18 s: a dt of 0.09 adds one half.
void PortraitTile::animate(float dt) {
    if (!texture) {
        texture = ask_();
        if (texture) repaint();
        if (!texture || shown_ < 0) {
            shown_ = texture ? 1.0f : 0.0f;
            set_opacity(1);
            return;
        }
    }
    if (shown_ >= 1) return;
    shown_ = std::min(shown_ + dt / 0.18f, 1.0f);
    set_opacity(std::max(shown_, 0.01f));  // at 0 it would not be asked again
}

void Marca::paint(Painter& p) {
    const float s = std::min(size().x, size().y);
    const Vec2 c = size() / 2.0f;
    // Shares of the shorter side, counted from the middle with y downward, so a mark keeps its
    // shape in any rectangle.
    auto at = [&](float x, float y) { return c + s * Vec2(x, y); };
    switch (kind) {
        case Mark::none: break;
        case Mark::check:
            p.polyline(std::array{at(-0.38f, 0), at(-0.1f, 0.3f), at(0.42f, -0.34f)}, color,
                       std::max(0.16f * s, 2.0f));
            break;
        case Mark::cadeado:
            p.arc(at(0, 0.05f), 0.23f * s, kPi, 2 * kPi, color, std::max(0.1f * s, 1.5f));
            p.rect({c.x - 0.34f * s, c.y + 0.05f * s, 0.68f * s, 0.5f * s}, color);
            break;
        case Mark::alerta:
            p.disc(c, 0.48f * s, color);
            p.rect({c.x - 0.07f * s, c.y - 0.3f * s, 0.14f * s, 0.36f * s}, black(1));
            p.disc(at(0, 0.24f), 0.08f * s, black(1));
            break;
    }
}

Card::Card(const MenuKit& kit, CardLook wanted, std::unique_ptr<Control> picture)
    : look(std::move(wanted)), kit_(kit) {
    clips = true;
    if (picture) {
        // The tint must be set before the move below empties the pointer. Controls other than
        // Picture stay untinted.
        if (auto* it = dynamic_cast<Picture*>(picture.get()); it && look.locked) it->tint = LOCKED;
        const Rect& free = look.picture;
        add(std::move(picture))
            .place({0, kit._u(free.x)}, {0, kit._u(free.y)}, {1, -kit._u(free.w)}, {1, -kit._u(free.h)});
    }
    if (look.mark != Mark::none) {
        const float wide = kit._u(24), in = kit._u(12);
        Marca& mark = add<Marca>(look.mark, look.mark_color);
        if (look.mark_left)
            mark.place({in, in, wide, wide});
        else
            mark.place({1, -in - wide}, {0, in}, {1, -in}, {0, in + wide});
    }
}

void Card::paint(Painter& p) { p.rect({0, 0, size().x, size().y}, look.fill.lightened(0.08f * glow_)); }

void Card::paint_over(Painter& p) {
    const float w = size().x, h = size().y, side = kit_._u(12);
    const Font& font = Font::standard();
    if (look.band > 0)
        p.rect({0, h - kit_._u(look.band), w, kit_._u(look.band)}, {0.02f, 0.025f, 0.03f, 0.82f});
    // Small letters do not shrink with the window: in a low one each line pushes those above it up.
    float taken = kit_._u(8);
    // The lines are listed from above but stacked from below, hence the reverse.
    for (const CardLine& line : std::views::reverse(look.lines)) {
        const int px = kit_._fs(line.size);
        const float room = w - 2 * side;
        // With design units at half a pixel, lines at 30 and 52 and letters of 14 px, the lower
        // line gets max(15, 4 + 14 + 1) = 19 and the upper max(26, 19 + 14 + 1) = 34, so they do
        // not overlap.
        taken = std::max(kit_._u(line.up), taken + float(px) + 1);
        const std::string text = font.shortened(to_upper(ui()->translated(line.text)), px, room, true);
        p.text({side, font.baseline(h - taken, 1.2f * float(px), px)}, text,
               {.size = px, .color = line.color, .align = line.align, .width = room, .bold = true});
    }
    const Rect all{0, 0, w, h};
    if (look.chosen)
        p.rect_outline(all, look.edge, std::max(kit_._u(look.edge_width), 2.0f));
    else
        p.rect_outline(all, white(0.16f + 0.5f * glow_), 1 + std::round(glow_));
}

}  // namespace game
