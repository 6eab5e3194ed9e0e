#include "game/hud/item_tile.h"

#include "engine/base/printf_text.h"
#include "engine/ui/shades.h"
#include "game/content/item_icon.h"
#include "game/core/accents.h"

namespace game {
namespace {

constexpr Color TILE_BG{0.1f, 0.11f, 0.13f, 0.92f}, TILE_HOVER{0.18f, 0.19f, 0.22f, 0.95f};

}  // namespace

void ItemTile::set_item(Item item) {
    if (item == item_) return;
    item_ = std::move(item);
    repaint();
}

void ItemTile::animate(float) {  // a drag that has gone on is not announced
    if (drop_ok_ && !screen_rect().contains(Input::of_current().pointer())) drag_ended();
}

void ItemTile::paint(Painter& p) {
    const Vec2 whole = size();
    const bool lit = hovered() && !item_.id.empty() && !item_.disabled;
    Box box = Box().with_fill(lit ? TILE_HOVER : TILE_BG);
    if (drop_ok_)
        box.with_border(2, ACCENT);
    else
        box.with_border(1, white(lit ? 0.25f : 0.07f));
    p.box({0, 0, whole.x, whole.y}, box);
    paint_item(p, whole);
}

void ItemTile::paint_item(Painter& p, Vec2 size) const {
    const float k = Controls::of_current().menu_scale();
    Painter::TextStyle style;
    style.bold = true;
    auto write = [&](Vec2 at, std::string_view text, float pixels, Color color, Align align, float width) {
        style.size = std::max(int(pixels * k), 10);
        style.color = color, style.align = align, style.width = width;
        p.text(at, Accents::fix(text), style);
    };
    const std::string& shown = item_.text.empty() ? empty_text : item_.text;
    if (wide_) {
        const float side = size.y - 14 * k, left = side * (item_.picture ? 2.2f : 1) + 16 * k;
        if (item_.picture)
            p.picture(item_.picture, {8 * k, 7 * k, 2.2f * side, side}, {}, Painter::Fit::fitted);
        else if (!item_.id.empty())
            ItemIcon::draw_icon(p, item_.id, {8 * k, 7 * k, side, side}, item_.color);
        const float x = item_.id.empty() ? 12 * k : left;
        write({x, size.y / 2 + 6 * k}, shown, 16, white(item_.text.empty() ? 0.4f : 0.92f), Align::left,
              size.x - x - 6 * k);
        return;
    }
    if (item_.id.empty())
        return write({0, size.y / 2 + 4 * k}, shown, 13, white(0.22f), Align::center, size.x);
    const float side = 0.5f * size.x;
    ItemIcon::draw_icon(p, item_.id, {(size.x - side) / 2, 0.2f * size.y, side, side}, item_.color);
    write({0, size.y - 7 * k}, shown, 12, white(0.85f), Align::center, size.x);
    if (item_.count > 1 || item_.max_count > 1)
        write({0, 16 * k}, printf_text("%d", item_.count), 15, white(1), Align::right, size.x - 6 * k);
}

void ItemTile::hover_changed() {
    if (do_.hover) do_.hover(hovered() ? item_.tip : "");
    repaint();
}

bool ItemTile::pointer_event(const InputEvent& event, Vec2 at) {
    if (event.is_button(mouse::right) && event.pressed) {
        if (do_.right_click) do_.right_click();
        return true;
    }
    if (!event.is_button(mouse::left)) return false;
    const bool inside = Rect{0, 0, size().x, size().y}.contains(at);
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
    drag.preview = [copy = Ref<ItemTile>(this), item = item_, size = size()](Painter& p) {
        if (!copy) return;
        p.push_opacity(0.8f);
        p.push_transform(-0.5f * size);
        p.box({0, 0, size.x, size.y}, Box().with_fill(TILE_HOVER).with_border(1, ACCENT));
        copy->paint_item(p, size);
        p.pop();
        p.pop();
    };
    return drag;
}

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
