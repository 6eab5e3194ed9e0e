/*
 * Draws one tile and turns pointer events into the callbacks it was given; the tile itself moves
 * no items. set_item stores what to show, and paint draws it as a wide row or a square. A drag
 * carries the tile's spot as two numbers; the tile under it asks accepts, marks itself through
 * drop_ok_, and hands both spots to take on a drop.
 */
#include "game/hud/item_tile.h"

#include "engine/base/printf_text.h"
#include "engine/ui/font.h"
#include "engine/ui/shades.h"
#include "game/content/item_icon.h"
#include "game/core/accents.h"

namespace game {
namespace {

constexpr Color TILE_BG{0.1f, 0.11f, 0.13f, 0.92f}, TILE_HOVER{0.18f, 0.19f, 0.22f, 0.95f};

}  // namespace

// An equal item changes nothing, so setting it in every frame costs no repaint. The new item is
// stored before hover is called, so the tip passed on is the new one.
void ItemTile::set_item(Item item) {
    if (item == item_) return;
    item_ = std::move(item);
    if (hovered() && do_.hover) do_.hover(item_.tip);
    repaint();
}

void ItemTile::animate(float) {  // a drag that has gone on is not announced
    if (drop_ok_ && !screen_rect().contains(Input::of_current().pointer())) drag_ended();
}

void ItemTile::paint(Painter& p) {
    const Vec2 whole = size();
    const bool lit = hovered() && filled() && !item_.disabled;
    paint_item(p, whole, lit);
    if (!drop_ok_) return;
    p.rect_outline({1, 1, whole.x - 2, whole.y - 2}, ACCENT, 2);
}

void ItemTile::paint_item(Painter& p, Vec2 size, bool lit) const {
    const float k = Controls::of_current().menu_scale();
    Box box = Box().with_fill(lit ? TILE_HOVER : TILE_BG);
    box.with_border(1, filled() ? item_.color.with_alpha(0.5f) : white(0.06f));
    box.radius = 6 * k;
    p.box({0, 0, size.x, size.y}, box);
    if (!filled())
        return write(p, {0, size.y / 2 + 4 * k}, empty_text, 13, white(0.22f), Align::center, size.x);

    // The bar is at least 2 thick: at a scale of 0.5, 3 * k is 1.5 and gives way to 2.
    const float bar = std::max(3 * k, 2.0f), edge = 6 * k;  // between the round corners
    p.rect({edge, size.y - bar, size.x - 2 * edge, bar}, item_.color.with_alpha(0.9f));
    wide_ ? paint_row(p, size) : paint_square(p, size);
}

void ItemTile::write(Painter& p, Vec2 at, std::string_view text, float pixels, Color color, Align align,
                     float width) const {
    Painter::TextStyle style;
    // Truncated, and at least 10: 12 at a scale of 0.75 is 9 and becomes 10. The text is shortened
    // at this same size, so the cut matches what is drawn.
    style.size = std::max(int(pixels * Controls::of_current().menu_scale()), 10);
    style.color = color, style.align = align, style.width = width;
    style.bold = true;
    p.text(at, Font::standard().shortened(Accents::fix(text), style.size, width, true), style);
}

void ItemTile::paint_row(Painter& p, Vec2 size) const {
    const float k = Controls::of_current().menu_scale(), side = size.y - 12 * k;
    const Rect icon{6 * k, 6 * k, side * (item_.picture ? 2.6f : 1), side};
    if (item_.picture)
        p.picture(item_.picture, icon, {}, Painter::Fit::fitted);
    else if (!item_.id.empty())
        ItemIcon::draw_icon(p, item_.id, icon, item_.color);
    // The start follows the id, not the picture, so an item with a picture needs an id too. At
    // scale 1 and height 60 a picture is 48 * 2.6 = 124.8 wide and the text starts at 140.8.
    const float x = item_.id.empty() ? 12 * k : icon.x + icon.w + 10 * k;
    write(p, {x, size.y / 2 + 6 * k}, item_.text, 17, white(item_.disabled ? 0.7f : 1), Align::left,
          size.x - x - 6 * k);
}

void ItemTile::paint_square(Painter& p, Vec2 size) const {
    const float k = Controls::of_current().menu_scale();
    ItemIcon::draw_icon(p, item_.id, {0.2f * size.x, 14 * k, 0.6f * size.x, 0.5f * size.y}, item_.color);
    write(p, {2 * k, size.y - 9 * k}, item_.text, 12, white(0.85f), Align::center, size.x - 4 * k);
    // A lone item shows no number, but one with a maximum shows it even at 0, as x0.
    if (item_.count > 1 || item_.max_count > 0)
        write(p, {0, 17 * k}, printf_text("x%d", item_.count), 15, white(1), Align::right, size.x - 6 * k);
}

void ItemTile::hover_changed() {
    if (hovered() && do_.hover) do_.hover(item_.tip);
    repaint();
}

bool ItemTile::pointer_event(const InputEvent& event, Vec2 at) {
    if (event.is_button(mouse::right) && event.pressed) {
        if (do_.right_click) do_.right_click();
        return true;
    }
    if (!event.is_button(mouse::left)) return false;
    const bool inside = Rect{0, 0, size().x, size().y}.contains(at);
    // A left press only arms; the click comes on release. The exchange stands first, so a release
    // outside the tile disarms it as well.
    if (event.pressed)
        armed_ = !item_.disabled;
    else if (std::exchange(armed_, false) && inside && do_.click)
        do_.click();
    return true;
}

// --- drag and drop -----------------------------------------------------------------------------------------

Control::Drag ItemTile::drag_from(Vec2) {
    if (item_.id.empty() || item_.disabled) return {};
    Drag drag;
    drag.kind = int(spot_.place);
    drag.index = spot_.i;
    drag.source = this;
    // The Ref is tested because the tile may be gone while its preview is still drawn. Moving back
    // by half the size centres the copy on the origin.
    drag.preview = [copy = Ref<ItemTile>(this), size = size()](Painter& p) {
        if (!copy) return;
        p.push_opacity(0.8f);
        p.push_transform(-0.5f * size);
        copy->paint_item(p, size, true);
        p.pop();
        p.pop();
    };
    return drag;
}

// {mira, 1} becomes {arma, 1}, while any ground row becomes {chao, -1}.
BagSpot ItemTile::as_target() const {
    if (spot_.place == BagPlace::chao) return {BagPlace::chao, -1};
    const bool part = spot_.place == BagPlace::mira || spot_.place == BagPlace::carregador;
    return {part ? BagPlace::arma : spot_.place, spot_.i};
}

bool ItemTile::can_drop(const Drag& drag, Vec2) {
    const bool ok = do_.accepts && do_.accepts(as_target(), spot_of(drag));
    if (std::exchange(drop_ok_, ok) != ok) repaint();
    return ok;
}

// take is called untested, so a tile whose accepts can say yes must have one.
void ItemTile::drop(const Drag& drag, Vec2) {
    drop_ok_ = false;
    repaint();
    do_.take(as_target(), spot_of(drag));
}

void ItemTile::drag_ended() {
    armed_ = false;
    if (std::exchange(drop_ok_, false)) repaint();
}

}  // namespace game
