#include "game/hud/inventory_menu.h"

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/tree/timing.h"
#include "engine/ui/controls.h"
#include "engine/ui/shades.h"
#include "game/content/weapon_portrait.h"
#include "game/core/input_setup.h"
#include "game/core/ui.h"
#include "game/hud/paint_ahead.h"
#include "game/loot/kit.h"
#include "game/loot/reach.h"
#include "game/player/player.h"
#include "game/shared/mode_views.h"
#include "game/shared/touch.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Color PANEL_BG{0.04f, 0.05f, 0.06f, 0.78f}, TEXT_DIM{1, 1, 1, 0.55f};

std::string puts_away() {
    return GameInputSounds::pad_active() ? " (A tira e guarda na mochila)"
           : touch_wanted()              ? " (um toque tira e guarda na mochila)"
                                         : " (clique tira e guarda na mochila)";
}

class ValueBar : public ProgressBar {  // with a line between its cells
public:
    ValueBar(Color color, int cells) : color_(color), cells_(cells) {}
    void paint(Painter& p) override {
        const float w = size().x, h = size().y, full = w * clamp01(value());
        p.rect({0, 0, w, h}, white(0.08f));
        p.rect({0, 0, full, h}, color_);
        p.rect({0, 0, full, 0.35f * h}, white(0.18f));
        for (int i = 1; i < cells_; ++i)
            p.rect({std::round(w * float(i) / float(cells_)) - 1, 0, 2, h}, black(0.8f));
        p.rect_outline({0, 0, w, h}, white(0.25f));
    }

private:
    Color color_;
    int cells_;
};

// What is dropped on an area beside its tiles.
class DropArea : public Panel {
public:
    DropArea(Box style, BackpackMoves& moves, BagSpot spot) : Panel(style), moves_(moves), spot_(spot) {}
    bool can_drop(const Drag& drag, Vec2) override { return moves_.can_drop(spot_, ItemTile::spot_of(drag)); }
    void drop(const Drag& drag, Vec2) override { moves_.do_drop(spot_, ItemTile::spot_of(drag)); }

protected:
    BackpackMoves& moves_;
    BagSpot spot_;
};

class GunArea : public DropArea {  // is dragged itself too
public:
    GunArea(Box style, BackpackMoves& moves, int slot, const Player& player)
        : DropArea(style, moves, {BagPlace::arma, slot}), player_(player) {}
    Drag drag_from(Vec2) override {
        const auto& gun = player_.weapon->slots[size_t(spot_.i)];
        if (!gun) return {};
        Drag drag;
        drag.kind = int(BagPlace::arma);
        drag.index = spot_.i;
        drag.source = this;
        drag.preview = [picture = WeaponPortrait::get_tex(gun->id, gun->optic, gun->skin)](Painter& p) {
            p.picture(picture, {-120, -48, 240, 96}, white(0.85f), Painter::Fit::fitted);
        };
        return drag;
    }
    bool pointer_event(const InputEvent& event, Vec2) override { return event.is_button(mouse::left); }

private:
    const Player& player_;
};

}  // namespace

// --- opening and closing -----------------------------------------------------------------------------------

void InventoryMenu::enter() {
    fill_parent();
    build();
    set_visible(false);
    _refresh();
    paint_ahead(*this);
    resized.connect(*this, [this] {
        if (glm::distance(ui()->window, built_for_) >= 0.5f) build();
    });
}

void InventoryMenu::open() {
    set_visible(true);
    screen_.open();
    opened_wounded_ = player_.downed;
    tip_->set_text("");
    _refresh();
}

void InventoryMenu::close() {
    set_visible(false);
    screen_.close();
}

bool InventoryMenu::early_input(const InputEvent& event) {
    if (!screen_.on_top() || !PadPointer::steps_back(event)) return false;
    close();
    return true;
}

bool InventoryMenu::leftover_input(const InputEvent& event) {
    const Input& input = Input::of_current();
    const Mode& mode = Mode::current();
    if (Screens::current().in_menu()) return false;
    if (!input.presses(event, "inventory") && !(mode.bag_for_score && input.presses(event, "scoreboard")))
        return false;
    if (screen_.is_open())
        close();
    else if (player_.alive && mode.state == Mode::State::PLAYING && !player_.input_locked() &&
             !player_.is_skydiving())
        open();
    return true;
}

// The pictures of the player's guns are there when the screen opens.
void InventoryMenu::frame(float dt) {
    constexpr float kAsk = 0.5f;  // [s]
    ask_left_ -= dt;
    if (visible() || ask_left_ > 0) return;
    ask_left_ = kAsk;
    for (const auto& gun : player_.weapon->slots)
        if (gun) WeaponPortrait::get_tex(gun->id, gun->optic, gun->skin);
}

void InventoryMenu::animate(float) {
    const bool in_shop = Screens::current().is_open(Screen::shop);  // which takes its place
    if (!player_.alive || Mode::current().state != Mode::State::PLAYING || in_shop) return close();
    opened_wounded_ = opened_wounded_ && player_.downed;     // one may get up over it, and be shot down again
    if (player_.downed && !opened_wounded_) return close();  // only a click on the world uses the syringe
    _refresh();
}

void InventoryMenu::paint(Painter& p) {
    constexpr int kStrips = 12;
    const Vec2 whole = size();
    p.rect({0, 0, whole.x, whole.y}, {0, 0.01f, 0.02f, 0.66f});
    for (int i = 0; i < kStrips; ++i) {
        const float wide = 0.18f * whole.x * (1 - float(i) / kStrips);
        p.rect({0, 0, wide, whole.y}, black(0.035f));
        p.rect({whole.x - wide, 0, wide, whole.y}, black(0.035f));
    }
}

// --- what it is made of ------------------------------------------------------------------------------------

Label& InventoryMenu::label(Control& parent, int size, Color color, bool bold) {
    Label& it = parent.add<Label>("", ui()->font_size(float(size)), color);
    it.bold = bold;
    return it;
}

void InventoryMenu::build() {
    built_for_ = ui()->window;
    while (!children().empty()) children().back()->free_now();
    tiles_.clear();
    ground_rows_.clear();
    const float k = ui()->menu_scale();
    Margin& margin = add<Margin>(50 * k, 34 * k, 50 * k, 26 * k);
    margin.fill_parent();
    Column& rows = margin.add<Column>(12 * k);

    Row& head = rows.add<Row>(10 * k);
    label(head, 38, white(1)).set_text("MOCHILA");
    stats_ = &label(head, 22, ItemTile::ACCENT);
    stats_->grows_x = true;
    stats_->align = Align::right;
    if (touch_wanted()) {  // a phone has no key for it
        Button& done = UI::button(head, "FECHAR", [this] { close(); });
        done.min_size = {200 * k, 64 * k};
    }
    rows.add<Panel>(Box().with_fill(ItemTile::ACCENT)).min_size.y = std::max(3 * k, 2.0f);

    Row& areas = rows.add<Row>(16 * k);
    areas.grows_y = true;
    areas.by_ratio = true;
    build_ground(areas);
    build_equipment(areas);
    build_guns(areas);

    tip_ = &label(rows, 18, white(0.85f));
    tip_->align = Align::center;
    tip_->min_size.y = 26 * k;
    hints_ = &rows.add<Row>(10 * k);
    hints_->along = Lie::center;
    hints_for_pad_ = {};
    refresh_hints();
}

Column& InventoryMenu::area(Control& row, std::string title, float share, BagSpot spot) {
    const float k = ui()->menu_scale();
    Box box = Box().with_fill(PANEL_BG).with_border(1, white(0.07f)).with_pad(16 * k, 14 * k);
    box.radius = 4 * k;
    Panel& panel = spot.place == BagPlace::none ? row.add<Panel>(box) : row.add<DropArea>(box, moves, spot);
    panel.grows_x = true;
    panel.grow_share = share;
    Column& column = panel.add<Column>(8 * k);
    label(column, 20, ItemTile::ACCENT).set_text(std::move(title));
    return column;
}

ItemTile& InventoryMenu::tile(Control& parent, BagSpot spot, bool wide, std::function<void()> click,
                              std::function<void()> right_click) {
    return parent.add<ItemTile>(
        spot, wide,
        ItemTile::Actions{.click = std::move(click),
                          .right_click = std::move(right_click),
                          .hover = [this](const std::string& tip) { tip_->set_text(tip); },
                          .accepts = [this](BagSpot to, BagSpot from) { return moves.can_drop(to, from); },
                          .take = [this](BagSpot to, BagSpot from) { moves.do_drop(to, from); }});
}

void InventoryMenu::build_ground(Control& row) {
    Column& column = area(row, "NO CHAO", 0.9f, {BagPlace::chao, -1});
    nothing_ = &label(column, 17, TEXT_DIM);
    nothing_->set_text("Nada por perto.");
    for (int i = 0; i < GROUND_ROWS; ++i) {
        ItemTile& it = tile(column, {BagPlace::chao, i}, true, [this, i] { moves._on_pick_ground(i); });
        it.min_size.y = 54 * ui()->menu_scale();
        ground_rows_.push_back(&it);
    }
}

void InventoryMenu::build_equipment(Control& row) {
    const float k = ui()->menu_scale();
    Column& column = area(row, "EQUIPAMENTO", 1.25f, {BagPlace::mochila, -1});
    auto bar = [&](std::string_view title, Label*& text, Color color, int cells) {
        Row& line = column.add<Row>();
        label(line, 16, TEXT_DIM).set_text(std::string(title));
        text = &label(line, 17, white(0.95f));
        text->grows_x = true;
        text->align = Align::right;
        ValueBar& it = column.add<ValueBar>(color, cells);
        it.min_size.y = 16 * k;
        return &it;
    };
    health_ = bar("VIDA", health_text_, {0.35f, 0.95f, 0.45f}, 1);
    armor_ = bar("COLETE", armor_text_, {0.35f, 0.68f, 1}, 3);
    counters_ = &label(column, 16, white(0.8f));
    column.add<Panel>(Box().with_fill(white(0.08f))).min_size.y = 1;
    bag_title_ = &label(column, 18, ItemTile::ACCENT);

    Grid& grid = column.add<Grid>(5, Vec2(8 * k));
    for (int i = 0; i < Inventory::MAX_SLOTS; ++i) {
        auto use = [this, i] {  // a double click must not fire the gun, which would end the remedy
            constexpr float kDoubleClick = 0.35f;  // [s]
            if (moves._on_use_slot(i)) after(*this, kDoubleClick, [this] { close(); });
        };
        ItemTile& it = tile(grid, {BagPlace::mochila, i}, false, use, [this, i] { moves._on_drop_slot(i); });
        it.min_size = Vec2(96 * k);
        tiles_.push_back(&it);
    }
}

void InventoryMenu::build_guns(Control& row) {
    Column& column = area(row, "ARMAS", 1, {});
    for (int slot = 0; slot < 2; ++slot) build_gun(column, slot);
}

void InventoryMenu::build_gun(Column& column, int slot) {
    const float k = ui()->menu_scale();
    GunCard& card = cards_[slot];
    Box box =
        Box().with_fill({0.1f, 0.11f, 0.13f, 0.7f}).with_border(1, white(0.07f)).with_pad(12 * k, 10 * k);
    Column& rows = column.add<GunArea>(box, moves, slot, player_).add<Column>(6 * k);
    Row& head = rows.add<Row>(10 * k);
    Box badge = Box().with_fill(ItemTile::ACCENT).with_pad(8 * k, 2 * k);
    label(head.add<Panel>(badge), 18, {0.08f, 0.08f, 0.08f}).set_text(printf_text("%d", slot + 1));
    card.name = &label(head, 20, white(1));
    card.name->grows_x = true;
    card.stripe = &rows.add<ProgressBar>();
    card.stripe->min_size.y = std::max(3 * k, 2.0f);
    card.picture = &rows.add<Picture>();
    card.picture->min_size.y = 104 * k;

    Row& rounds = rows.add<Row>(4 * k);
    card.rounds = &label(rounds, 28, white(1));
    card.reserve = &label(rounds, 17, TEXT_DIM);
    card.skin = &label(rounds, 15, TEXT_DIM);
    card.skin->grows_x = true;
    card.skin->align = Align::right;

    Row& parts = rows.add<Row>(8 * k);
    card.optic = &tile(parts, {BagPlace::mira, slot}, true, [this, slot] { moves._on_detach_optic(slot); });
    card.mag = &tile(parts, {BagPlace::carregador, slot}, true, [this, slot] { moves._on_detach_mag(slot); });
    for (ItemTile* it : {card.optic, card.mag}) {
        it->min_size = Vec2(190, 62) * k;
        it->grows_x = true;
    }
}

// The player may have taken a gamepad since.
void InventoryMenu::refresh_hints() {
    const bool on_pad = GameInputSounds::pad_active();
    if (std::exchange(hints_for_pad_, on_pad) == on_pad) return;
    while (!hints_->children().empty()) hints_->children().back()->free_now();
    using Hints = std::vector<std::pair<std::string_view, std::string_view>>;
    const Hints hints = on_pad  // its stick points, and the player stands meanwhile
                            ? Hints{{"A", "usar / equipar / pegar"},
                                    {"SEGURAR A", "arrastar: trocar de lugar, equipar, largar no chão"},
                                    {"B", "fechar"}}
                            : touch_wanted() ? Hints{{"TOCAR", "usar / equipar / pegar"},
                                                     {"ARRASTAR", "trocar de lugar, equipar, largar no chão"}}
                                             : Hints{{"CLIQUE", "usar / equipar / pegar"},
                                                     {"ARRASTAR", "trocar de lugar, equipar, largar"},
                                                     {"BOTAO DIREITO", "largar no chao"},
                                                     {"{WASD|move_forward}", "andar"},
                                                     {"{I|inventory}", "fechar"}};
    const float k = ui()->menu_scale();
    for (const auto& [key, what] : hints) {
        Box badge = Box().with_fill({0.8f, 0.82f, 0.84f, 0.9f}).with_pad(8 * k, 2 * k);
        label(hints_->add<Panel>(badge), 15, {0.08f, 0.08f, 0.08f}).set_text(std::string(key));
        label(*hints_, 16, TEXT_DIM).set_text(std::string(what));
    }
}

// --- what it shows -----------------------------------------------------------------------------------------

void InventoryMenu::_refresh() {
    player_.weapon->_store_current();
    refresh_hints();
    refresh_body();
    refresh_bag();
    refresh_ground();
    for (int slot = 0; slot < 2; ++slot) refresh_gun(slot);
}

void InventoryMenu::refresh_body() {
    const int left = Mode::current().fighters_left();
    stats_->set_text(left >= 0 ? printf_text("ABATES %d     VIVOS %d", player_.kills, left) : "");
    health_->set_value(player_.health / std::max(player_.max_health, 1.0f));
    health_text_->set_text(printf_text("%d / %d", int(player_.health), int(player_.max_health)));
    armor_->set_value(player_.armor / Player::MAX_ARMOR);
    armor_text_->set_text(printf_text("%d / %d", int(player_.armor), int(Player::MAX_ARMOR)));
    counters_->set_text(printf_text("Placas %d/%d      Pilulas %d      Kits %d", player_.plates(),
                                    Player::MAX_PLATES, player_.bandages(),
                                    player_.weapon->inv.count("medkit")));
}

void InventoryMenu::refresh_bag() {
    const Inventory& bag = player_.weapon->inv;
    bag_title_->set_text(printf_text("MOCHILA  (%d espacos)", bag.capacity));
    for (size_t i = 0; i < tiles_.size(); ++i) {
        tiles_[i]->set_visible(i < bag.slots.size());
        if (i >= bag.slots.size() || bag.slots[i].empty()) {
            tiles_[i]->set_item({});
            continue;
        }
        const InventorySlot& slot = bag.slots[i];
        const ItemInfo info = Inventory::info(slot.id);
        tiles_[i]->set_item(
            {.id = slot.id,
             .text = std::string(info.short_name),
             .count = slot.n,
             .max_count = info.max,
             .color = info.color,
             .tip = printf_text(GameInputSounds::pad_active()
                                    ? "%s  x%d   (A: usar · arraste para o chão: largar)"
                                : touch_wanted() ? "%s  x%d   (toque: usar · arraste para o chão: largar)"
                                                 : "%s  x%d   (clique: usar · botão direito: largar)",
                                info.name, slot.n)});
    }
}

void InventoryMenu::refresh_ground() {
    moves.look_around();
    nothing_->set_visible(moves.ground.empty());
    const std::string takes = GameInputSounds::pad_active() ? "A para pegar: "
                              : touch_wanted()              ? "Toque para pegar: "
                                                            : "Clique para pegar: ";
    for (size_t i = 0; i < ground_rows_.size(); ++i) {
        const WorldItem* it = i < moves.ground.size() ? moves.ground[i].get() : nullptr;
        ground_rows_[i]->set_visible(it);
        if (!it) continue;
        const bool gun = it->item.type == "weapon";
        ground_rows_[i]->set_item(
            {.id = gun ? "weapon" : inv_id(it->item),
             .text = it->label(),
             .color = it->color(),
             .tip = kit::can_take(player_, it->item) ? takes + it->label()
                                                     : interact_label(player_, *it),  // why not
             .picture = gun ? WeaponPortrait::get_tex(it->item.id, it->item.optic, it->item.skin) : nullptr});
    }
}

void InventoryMenu::refresh_gun(int slot) {
    const GunCard& card = cards_[slot];
    const auto& held = player_.weapon->slots[size_t(slot)];
    const GunSlot* gun = held ? &*held : nullptr;
    refresh_parts(card, gun);
    if (!gun) {
        card.name->set_text("VAZIO");
        card.name->set_color(TEXT_DIM);
        card.stripe->front = card.stripe->back = Box().with_fill(white(0.08f));
        for (Label* it : {card.rounds, card.reserve, card.skin}) it->set_text("");
        card.picture->texture = nullptr;
        card.picture->repaint();
        return;
    }
    const WeaponDef& def = WeaponData::get_def(gun->id);
    const Rarity& rarity = RARITIES[rarity_of(gun->id, gun->rarity)];
    card.name->set_text(to_upper(printf_text("%s  (%s)", def.name, rarity.name)));
    card.name->set_color(white(1));
    card.stripe->front = card.stripe->back = Box().with_fill(rarity.color);
    card.stripe->repaint();
    if (TexturePtr picture = WeaponPortrait::get_tex(gun->id, gun->optic, gun->skin);
        picture && picture != card.picture->texture) {
        card.picture->texture = std::move(picture);
        card.picture->repaint();
    }
    const std::string ammo = Inventory::ammo_id(gun->id);
    card.rounds->set_text(printf_text("%d", gun->ammo));
    card.reserve->set_text(printf_text(" / %d    %s %d", WeaponData::mag_size(gun->id, gun->mag),
                                       Inventory::info(ammo).short_name, player_.weapon->inv.count(ammo)));
    card.skin->set_text(gun->skin.empty() ? "" : "SKIN " + to_upper(WeaponData::skin_name(gun->skin)));
}

void InventoryMenu::refresh_parts(const GunCard& card, const GunSlot* gun) {
    const WeaponDef* def = gun ? &WeaponData::get_def(gun->id) : nullptr;
    card.optic->set_visible(def && def->optic_max > 0);
    card.mag->set_visible(gun && WeaponData::mag_ext_fits(gun->id));
    if (!gun) return;
    const bool fixed = !def->fixed_optic.empty(), mounted = !gun->optic.empty();
    ItemTile::Item optic{.text = "SEM MIRA", .color = {0.45f, 0.95f, 0.9f}, .disabled = !mounted || fixed};
    if (mounted) {
        optic.id = "optic_" + gun->optic;
        optic.text = to_upper(WeaponData::optic_name(gun->optic)) + (fixed ? " (FIXA)" : "");
        if (!fixed) optic.tip = "Mira montada" + puts_away();
    }
    card.optic->set_item(std::move(optic));

    const MagKind* kind = WeaponData::MAG_KINDS.find(WeaponData::mag_kind(gun->id));
    if (!kind) return;
    card.mag->empty_text = kind->short_name;
    if (gun->mag)
        card.mag->set_item({.id = "mag_" + std::string(kind->id),
                            .text = std::string(kind->short_name),
                            .color = kind->color,
                            .tip = std::string(kind->name) + puts_away()});
    else
        card.mag->set_item({.tip = "Aceita: " + to_lower(kind->name), .disabled = true});
}

}  // namespace game
