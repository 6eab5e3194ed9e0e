/*
 * Builds the shop of zone control as a panel of buttons and keeps their texts and states current.
 * build() creates the controls, and offer() pairs each button with a function that works out its
 * line. _refresh() calls these functions again, so prices, money and what is held are never stored
 * here. The controls must exist before _refresh() runs, as it writes through the pointers that
 * build() sets. Purchases go straight to Shop, while deploy() either returns to the match or asks
 * for a respawn.
 */
#include "game/hud/buy_menu.h"

#include <cmath>

#include "engine/base/printf_text.h"
#include "engine/ui/shades.h"
#include "game/core/input_setup.h"
#include "game/core/ui.h"
#include "game/hud/hud.h"
#include "game/hud/paint_ahead.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"

namespace game {

void BuyMenu::enter() {
    ShopMenu::enter();
    build();
    _refresh();
    paint_ahead(*this);
    resized.connect(*this, [this] {
        // build() notes the window size it worked for, so a signal that brings less than half a
        // pixel of change does not throw the controls away. A real change needs both calls, since
        // new buttons start without text.
        if (glm::distance(ui()->window, built_for_) < 0.5f) return;
        build();
        _refresh();
    });
}

void BuyMenu::build() {
    built_for_ = ui()->window;
    // A phone's screen is low and wide: a row for the fingers has more offers.
    in_hand_ = UI::on_phone();
    // The offers hold bare pointers to buttons, so they are dropped before the buttons themselves
    // are freed.
    offers_.clear();
    while (!children().empty()) children().back()->free_now();
    UI::backdrop(*this, 0.45f);
    Column& rows = UI::panel(*this, in_hand_ ? 1560 : 760);
    title_ = &UI::label(rows, "ARSENAL", px(32));
    title_->bold = true;
    money_ = &UI::label(rows, "", px(26), {0.5f, 1, 0.5f});
    status_ = &UI::label(rows, "", px(18), {1, 0.85f, 0.4f});
    add_weapons(rows);
    add_accessories(rows);
    add_equipment(rows);
    UI::label(rows, "Ao morrer voce perde as armas compradas, o colete e as granadas.", px(14), white(0.5f));
    deploy_ = &UI::button(
        rows, "IMPLANTAR", [this] { deploy(); }, px(24));
    deploy_->min_size.y = row_height();
}

// Rounds to whole pixels: size 18 at a scale of 1.25 is 22.5 and becomes 23.
int BuyMenu::px(int size) { return int(std::round(float(size) * UI::alone())); }
float BuyMenu::row_height() const { return (in_hand_ ? UI::FINGER : 44 * UI::alone()) * ui()->menu_scale(); }

Grid& BuyMenu::section(Control& rows, std::string title, int columns) {
    UI::label(rows, std::move(title), px(16), white(0.6f));
    const float k = ui()->menu_scale();
    return rows.add<Grid>(columns, Vec2(10, 8) * k);
}

// The button starts blank, and line is kept to be called on each _refresh(). Whatever either
// function captures must therefore live as long as the menu's controls.
void BuyMenu::offer(Grid& grid, int size, std::function<void()> buy, std::function<Line()> line) {
    Button& button = UI::button(grid, "", std::move(buy), px(size));
    button.min_size.y = row_height();
    button.grows_x = button.clips_text = true;  // so that all are equally wide
    offers_.push_back({&button, std::move(line)});
}

void BuyMenu::add_weapons(Control& rows) {
    Grid& grid = section(rows, "ARMAS", in_hand_ ? 5 : 2);
    // The callbacks copy the string_view but not its letters, so ids must come from storage that
    // outlives the menu, such as the WeaponData lists below.
    auto add = [&](std::string_view id) {
        offer(
            grid, 18, [id] { Shop::current().buy_weapon(id); },
            [this, id]() -> Line {
                const WeaponDef& def = WeaponData::get_def(id);
                // A gun already carried is marked and its button disabled, however much money
                // there is.
                const bool held = player.weapon->has_weapon(id);
                return {
                    printf_text("%s   %s%s", def.name, Hud::money_str(def.price), held ? "  (equipada)" : ""),
                    !held && Shop::current().money >= def.price};
            });
    };
    for (std::string_view id : WeaponData::PRIMARIES) add(id);
    for (std::string_view id : WeaponData::SECONDARIES) add(id);
}

void BuyMenu::add_accessories(Control& rows) {
    Grid& grid = section(rows, "ACESSORIOS (vao na arma da mao)", in_hand_ ? 6 : 3);
    for (std::string_view id : WeaponData::OPTIC_ORDER)
        offer(
            grid, 16, [id] { Shop::current().buy_optic(id); },
            [id]() -> Line {
                const Shop& shop = Shop::current();
                return {
                    printf_text("%s   %s", WeaponData::optic_name(id), Hud::money_str(shop.optic_price(id))),
                    shop.can_buy_optic(id)};
            });
    offer(
        grid, 16, [] { Shop::current().buy_mag(); },
        []() -> Line {
            const Shop& shop = Shop::current();
            return {"Carreg. estendido   " + Hud::money_str(shop.mag_price()), shop.can_buy_mag()};
        });
}

void BuyMenu::add_equipment(Control& rows) {
    Grid& grid = section(rows, "EQUIPAMENTO", in_hand_ ? 5 : 2);
    offer(
        grid, 18, [] { Shop::current().buy_armor(); },
        [this]() -> Line {
            const int price = Shop::current().armor_price();
            // Full armour disables the button even when the price can be paid.
            const bool full = player.armor >= Player::MAX_ARMOR;
            return {printf_text("Colete (3 placas)   %s%s", Hud::money_str(price), full ? "  (cheio)" : ""),
                    !full && Shop::current().money >= price};
        });
    offer(
        grid, 18, [] { Shop::current().buy_ammo(); },
        []() -> Line {
            const int price = Shop::current().ammo_price();
            return {"Municao cheia   " + Hud::money_str(price), Shop::current().money >= price};
        });
    for (const GrenadeKind& kind : WeaponData::GRENADES) {
        // Grenades meant for bomb rounds alone are not offered here.
        if (kind.bomb_only) continue;
        // Both callbacks refer to the table's own entry instead of a copy, so WeaponData::GRENADES
        // must stay in place while the menu exists.
        offer(
            grid, 18, [&kind] { Shop::current().buy_grenade(kind.id); },
            [this, &kind]() -> Line {
                const int held = player.weapon->inv.count(kind.id);
                return {printf_text("%s (%d/%d)   %s", kind.name, held, kind.max, Hud::money_str(kind.price)),
                        held < kind.max && Shop::current().money >= kind.price};
            });
    }
}

// Relies on build() having run. Besides the offers it rewrites title, money and the way out, so
// one call brings the whole menu up to date.
void BuyMenu::_refresh() {
    title_->set_text(player.alive ? "ARSENAL" : player.deaths > 0 ? "VOCE FOI ABATIDO" : "PREPARE-SE");
    money_->set_text(Hud::money_str(Shop::current().money));
    for (const Offer& it : offers_) {
        const Line line = it.line();
        it.button->set_text(line.text);
        it.button->set_disabled(!line.can);
    }
    refresh_deploy();
}

// A living player is always ready and has no status, which hides that label. A dead one must wait
// until loading is over and the timer has run out; the seconds are rounded up, so 2.3 reads 3.
void BuyMenu::refresh_deploy() {
    const float wait = Shop::current().respawn_timer;
    std::string status;
    bool ready = true;
    if (!player.alive) {
        const bool loading = Mode::current().state == Mode::State::LOADING;
        ready = !loading && wait <= 0;
        status = loading    ? "Preparando o campo de batalha..."
                 : wait > 0 ? printf_text("Voce pode voltar em %d s", int(std::ceil(wait)))
                            : printf_text("Zona atual: %s", Mode::current().zone_name());
    }
    status_->set_text(status);
    status_->set_visible(!status.empty());
    deploy_->set_disabled(!ready);
    const char* back = GameInputSounds::fingers_active() ? "VOLTAR AO JOGO" : "VOLTAR AO JOGO [N]";
    deploy_->set_text(player.alive ? back : ready ? "IMPLANTAR" : "AGUARDE...");
}

void BuyMenu::deploy() {
    player.weapon->fire_hold = true;  // the click fires nothing
    // The same button serves both cases: the living just close the menu, the dead ask Shop to
    // bring them back.
    player.alive ? close() : Shop::current().deploy_player();
}

}  // namespace game
