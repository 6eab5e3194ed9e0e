/*
 * Runs a shop by keys, pointer and paint over shared state: the chosen column, the hovered id and
 * the rectangles of the last paint. paint has arrange turn the subclass's columns into cards; the
 * drawing steps and pointer_event then read those, so a click goes by what was last painted. Both
 * ways to buy meet in choose, which calls the subclass's _buy and starts the flash that animate
 * runs down. Ids are kept as string_view in cards, hover and flash, so their text has to outlive
 * them.
 */
#include "game/hud/column_shop.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/ui/shades.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/core/ui.h"
#include "game/hud/paint_ahead.h"
#include "game/player/player.h"
#include "game/shared/touch.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kHead = 48, kGap = 10, kCard = 124, kBetween = 14;  // units
constexpr float kDetails = 150;

}  // namespace

void ColumnShop::Sheet::text(Vec2 baseline, std::string_view text, const Text& style) const {
    Painter::TextStyle it;
    // The size comes in units and is scaled here, while baseline and width are pixels already.
    // Size 19 at k = 0.55 gives 10, and 12 with touch.
    it.size = std::max(int(style.size * k * (touch_wanted() ? 1.2f : 1)), 10);  // a phone is small
    it.color = style.color;
    it.align = style.align;
    it.width = style.width;
    it.bold = true;
    p.text(baseline, Accents::fix(text), it);
}

void ColumnShop::enter() {
    ShopMenu::enter();
    for (const ShopColumn& column : _columns())  // drawn while the match loads
        for (std::string_view id : column.items) picture_of(id);
    paint_ahead(*this);
}

void ColumnShop::open() {
    // A column left chosen from the last visit would turn the first digit into a purchase.
    _col = -1;
    _hover = {};
    ShopMenu::open();
}

void ColumnShop::animate(float dt) {
    for (auto& [id, left] : _flash) left -= dt;
    // Removed in a second pass, since erasing inside the loop above would invalidate its iterator.
    std::erase_if(_flash, [](const auto& it) { return it.second <= 0; });
    ShopMenu::animate(dt);
}

// --- keys and pointer --------------------------------------------------------------------------------------

bool ColumnShop::early_input(const InputEvent& event) {
    if (ShopMenu::early_input(event)) return true;
    if (!screen_.on_top() || event.kind != InputEvent::Kind::key || !event.pressed || event.repeat)
        return false;
    // With a column chosen, Escape only takes that choice back; without one it is not handled here
    // and goes on.
    if (event.code == key::escape && _col >= 0) {
        _col = -1;
        return true;
    }
    return event.code >= '1' && event.code <= '9' && number_key(event.code - '1');
}

// The first digit picks a column, the second an item in it: 2 and then 3 buys the third item of
// the second column. A digit without a column or item is still swallowed, so that it does nothing
// else while the shop is on top.
bool ColumnShop::number_key(int n) {
    const std::vector<ShopColumn> columns = _columns();
    if (_col < 0) {
        if (n < int(columns.size())) {
            _col = n;
            GameInputSounds::hover();
        }
        return true;
    }
    // The choice is dropped before the item is looked up, so a wrong second digit also leads back
    // to picking a column.
    const auto& items = columns[size_t(std::exchange(_col, -1))].items;
    if (n < int(items.size())) choose(items[size_t(n)]);
    return true;
}

void ColumnShop::choose(std::string_view id) {
    // A refused purchase ends here, with neither flash nor click.
    if (!_buy(id)) return;
    _flash[id] = FLASH;
    GameInputSounds::click();
}

bool ColumnShop::pointer_event(const InputEvent& event, Vec2 at) {
    // Kept for draw_foot, which lights the closing button by it.
    pointer_ = at;
    const auto card = std::ranges::find_if(cards_, [at](const Card& it) { return it.r.contains(at); });
    const std::string_view id = card == cards_.end() ? std::string_view() : card->id;
    if (event.kind == InputEvent::Kind::mouse_motion) {
        // The exchange stores the new id in any case, an empty one too, so leaving a card clears
        // the hover without a sound.
        if (std::exchange(_hover, id) != id && !id.empty()) GameInputSounds::hover();
        return true;
    }
    if (!event.is_button(mouse::left) || !event.pressed) return false;
    if (_close_rect.contains(at)) {
        GameInputSounds::click();
        _on_close();
    } else if (!id.empty()) {
        // A click needs no column, so a choice half made with the keys is dropped along with it.
        choose(id);
        _col = -1;
    }
    return true;
}

Rect ColumnShop::card(std::string_view id) const {
    // An id that was not laid out gives an empty rectangle.
    const auto it = std::ranges::find(cards_, id, &Card::id);
    return it == cards_.end() ? Rect{} : it->r;
}

// --- what accessories and guns have in common --------------------------------------------------------------

const GunSlot* ColumnShop::accessory_gun() const {
    // The result points into the player's slots, so use it at once and do not keep it: it is good
    // only as long as that gun stays there.
    const auto& gun = player.weapon->slots[size_t(Shop::current().accessory_slot())];
    return gun ? &*gun : nullptr;
}

ColumnShop::ShopColumn ColumnShop::guns(std::string_view title,
                                        std::initializer_list<std::string_view> families) {
    ShopColumn column{title, {}};
    for (std::string_view family : families)
        for (std::string_view gun : WeaponData::guns_for_all(family)) column.items.push_back(gun);
    return column;
}

ColumnShop::ShopColumn ColumnShop::grenades(bool of_bomb_rounds) {
    ShopColumn column{"GRANADAS", {}};
    for (const GrenadeKind& it : WeaponData::GRENADES)
        if (of_bomb_rounds || !it.bomb_only) column.items.push_back(it.id);
    return column;
}

bool ColumnShop::is_accessory(std::string_view id) {
    return id.starts_with("optic_") || id.starts_with("mag_");
}

bool ColumnShop::buy_accessory(std::string_view id) {
    Shop& shop = Shop::current();
    if (id == "mag_ext") return shop.buy_mag();
    if (id == "mag_rapido") return shop.buy_quick_mag();
    // Whatever is not one of the two magazines is taken for an optic: "optic_2x" is passed on as
    // "2x". Check is_accessory first, as substr throws for an id shorter than the prefix.
    return shop.buy_optic(id.substr(std::string_view("optic_").size()));
}

// The caller sets the id; name, price and state are filled in here. Without a gun in the accessory
// slot nothing counts as owned.
void ColumnShop::_accessory(Item& it) const {
    const Shop& shop = Shop::current();
    const GunSlot* gun = accessory_gun();
    bool fits = gun;
    if (it.id == "mag_ext") {
        it.name = "Pente ampliado", it.price = shop.mag_price(), it.can = shop.can_buy_mag();
        it.owned = gun && gun->mag;
        fits = gun && WeaponData::mag_ext_fits(gun->id);
    } else if (it.id == "mag_rapido") {
        it.name = "Pente rapido", it.price = BombGoods::BOMB_QUICK_PRICE, it.can = shop.can_buy_quick_mag();
        it.owned = gun && gun->quick;
        fits = gun && WeaponData::mag_ext_fits(gun->id);
    } else {
        const std::string_view optic = it.id.substr(std::string_view("optic_").size());
        it.name = WeaponData::optic_name(optic), it.price = shop.optic_price(optic);
        it.can = shop.can_buy_optic(optic);
        it.owned = gun && gun->optic == optic;
        fits = gun && WeaponData::optic_fits(gun->id, optic);
    }
    // A missing gun is told first. What is mounted already gets no remark about fitting, which
    // would hide its tag of ownership in draw_tag.
    it.note = !gun ? "SEM ARMA" : !it.owned && !fits ? "NAO SERVE" : "";
    it.afford = shop.money >= it.price;
}

bool ColumnShop::owns_gun(std::string_view id) const {
    return std::ranges::any_of(player.weapon->slots, [id](const auto& gun) { return gun && gun->id == id; });
}

bool ColumnShop::_take_in_hand(std::string_view id) {
    Weapon& weapon = *player.weapon;
    for (int slot = 0; slot < int(weapon.slots.size()); ++slot) {  // the player may have swapped the guns
        const auto& gun = weapon.slots[size_t(slot)];
        if (!gun || gun->id != id) continue;
        // The gun already in hand is left as it is, yet the answer is true: false means that the
        // player does not own it.
        if (weapon.current != slot) {
            weapon._store_current();
            weapon._equip(slot);
        }
        return true;
    }
    return false;
}

// --- the sheet ---------------------------------------------------------------------------------------------

void ColumnShop::paint(Painter& p) {
    constexpr float kWhole = 1020;  // units, with the way back below all cards
    const Vec2 whole = size();
    // At 1920 x 1080 k is 1 and the content 1560 wide, starting at x = 180. At 800 x 480 the lower
    // bound of 0.55 would make the sheet too high, so the height caps k at 480 / 1020 = 0.47.
    const float wanted = std::clamp(std::min(whole.y / 1080, whole.x / 1920), 0.55f, 1.6f);
    const float k = std::min(wanted, whole.y / kWhole);
    const float width = std::min(whole.x - 60 * k, 1560 * k);
    const Sheet sheet{p, k, (whole.x - width) / 2, width};
    p.rect({0, 0, whole.x, whole.y}, {0.02f, 0.025f, 0.035f, 0.9f});
    _draw_header(sheet, {sheet.x, 34 * k, width, 100 * k});
    p.rect({sheet.x, 134 * k, width, 2 * k}, white(0.12f));
    // Has to come before the drawing below, which reads the cards, heads and rows that it fills.
    arrange(sheet, 152 * k);
    draw_columns(sheet);
    for (const Card& card : cards_) _draw_card(sheet, card);
    // In units 152 + 48 + 10 + 4 * 134 + 6 = 752. This counts four large cards whatever the number
    // of rows, which holds because arrange shrinks the cards to that height.
    draw_foot(sheet, (152 + kHead + kGap + 4 * (kCard + kGap) + 6) * k);
}

void ColumnShop::arrange(const Sheet& sheet, float top) {
    shown_ = _columns();
    cards_.clear();
    heads_.clear();
    rows_ = 4;
    // The longest column sets the height of the cards in all of them; four rows are the least, so
    // short columns do not get huge cards.
    for (const ShopColumn& it : shown_) rows_ = std::max(rows_, int(it.items.size()));
    const float k = sheet.k, count = float(shown_.size());
    // Five columns on 1560 pixels at k = 1 have four gaps of 14 between them, so each is 300.8
    // wide.
    const float wide = (sheet.width - kBetween * k * (count - 1)) / count;
    // All columns are as high as four large cards.
    const float high = (4 * (kCard + kGap) / float(rows_) - kGap) * k;
    for (int column = 0; column < int(shown_.size()); ++column) {
        const float x = sheet.x + float(column) * (wide + kBetween * k);
        heads_.push_back({x, top, wide, kHead * k});
        float y = top + (kHead + kGap) * k;
        int number = 1;
        for (std::string_view id : shown_[size_t(column)].items) {
            cards_.push_back({id, {x, y, wide, high}, column, number++});
            y += high + kGap * k;
        }
    }
}

void ColumnShop::draw_columns(const Sheet& sheet) const {
    const float k = sheet.k;
    for (size_t i = 0; i < heads_.size(); ++i) {
        const Rect r = heads_[i];
        const bool chosen = int(i) == _col;
        const Color color = chosen ? Color{0.08f, 0.08f, 0.08f} : white(1);
        sheet.p.rect(r, chosen ? Color{0.95f, 0.75f, 0.25f, 0.9f} : Color{0.13f, 0.15f, 0.18f, 0.95f});
        sheet.p.rect({r.x, r.y, 40 * k, r.h}, black(0.25f));
        sheet.text({r.x, r.y + 33 * k}, printf_text("%d", int(i) + 1), {24, color, Align::center, 40 * k});
        std::string title(shown_[i].title);
        // The heading names the gun that the accessories go to, so that the player sees it before
        // paying; with that slot empty the plain title stays.
        if (const GunSlot* gun = accessory_gun(); gun && title == "ACESSORIOS")
            title = "PARA: " + to_upper(WeaponData::get_def(gun->id).name);
        sheet.text({r.x + 52 * k, r.y + 32 * k}, title, {21, color, Align::left, r.w - 56 * k});
    }
}

void ColumnShop::draw_foot(const Sheet& sheet, float top) {
    const float k = sheet.k;
    const Rect details{sheet.x, top, sheet.width, kDetails * k};
    sheet.p.rect(details, {0.08f, 0.09f, 0.11f, 0.92f});
    sheet.p.rect({details.x, details.y, 4 * k, details.h}, _side_color());
    if (_hover.empty()) {
        const Hint hint = _empty_hint();
        sheet.text({details.x + 24 * k, top + 44 * k}, hint.first, {20, white(0.5f)});
        sheet.text({details.x + 24 * k, top + 80 * k}, hint.second, {18, white(0.45f)});
    } else {
        _draw_details(sheet, details, _info(_hover));
    }

    const float y = top + (kDetails + 16) * k;
    // The line about keys is of no use to fingers or a pad, so it stays empty for them.
    const bool has_keys = !GameInputSounds::fingers_active() && !GameInputSounds::pad_active();
    const std::string keys =
        !has_keys ? ""
        : _col < 0
            ? printf_text("[1-%d] escolhe a categoria e depois [1-%d] o item   -   ou clique no item",
                          int(shown_.size()), rows_)
            : printf_text("Categoria %s: aperte o numero do item   [ESC] volta", shown_[size_t(_col)].title);
    sheet.text({sheet.x, y + 26 * k}, keys, {18, white(0.6f), Align::left, sheet.width - 260 * k});

    const Vec2 close = touch_wanted() ? Vec2(380, UI::FINGER) * k : Vec2(240, 42) * k;
    // Stored at each paint, because pointer_event tests its clicks against it; that is why this
    // method is not const.
    _close_rect = {sheet.x + sheet.width - close.x, y, close.x, close.y};
    // pointer_ keeps its last place after the pointer has left, so hovered() is needed to put the
    // light out.
    const bool enabled = _close_enabled(), lit = enabled && hovered() && _close_rect.contains(pointer_);
    sheet.p.rect(
        _close_rect,
        (lit ? Color{0.3f, 0.33f, 0.28f} : Color{0.18f, 0.2f, 0.18f}).with_alpha(enabled ? 1 : 0.5f));
    sheet.p.rect_outline(_close_rect, {1, 0.85f, 0.3f, lit ? 0.6f : 0.25f});
    sheet.text({_close_rect.x, y + close.y / 2 + 7 * k}, _close_label(),
               {20, white(enabled ? 1 : 0.5f), Align::center, _close_rect.w});
}

}  // namespace game
