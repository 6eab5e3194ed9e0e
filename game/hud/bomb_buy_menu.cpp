/*
 * Stocks and words the shop of bomb rounds through the hooks that ColumnShop leaves to it.
 * _columns() lays out the item ids, _info() turns one id into a name, a price, a count and whether
 * it can be bought now, and _buy() sends the same id to the matching call of Shop. Plain strings
 * link the three, so an item that is no gun, grenade or accessory needs its own branch in both
 * _info() and _buy(). The header and the status line read the round's state afresh through
 * round().
 */
#include "game/hud/bomb_buy_menu.h"

#include <cmath>

#include "engine/base/printf_text.h"
#include "engine/ui/shades.h"
#include "game/core/input_setup.h"
#include "game/hud/hud.h"
#include "game/player/player.h"
#include "game/shared/mode_views.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

// Falls back to a blank view while the current mode has no bomb view, so callers read its fields
// without a null test. It hands out a reference, not a copy.
const BombView& round() {
    static const BombView none;
    const BombView* view = Mode::current().bomb_view();
    return view ? *view : none;
}

}  // namespace

bool BombBuyMenu::attacks() const { return round().attackers == player.team; }
Color BombBuyMenu::_side_color() const { return attacks() ? T_COLOR : CT_COLOR; }

std::vector<ColumnShop::ShopColumn> BombBuyMenu::_columns() const {
    return {{"EQUIPAMENTO", {"colete", "kit", "lanterna", "municao"}},
            guns("PISTOLAS", {"pistol"}),
            guns("MEDIAS", {"smg", "shotgun"}),
            guns("FUZIS", {"rifle", "sniper"}),
            {"ACESSORIOS", {"optic_1x", "optic_holo", "optic_2x", "mag_ext", "mag_rapido"}},
            grenades(true)};
}

ColumnShop::Item BombBuyMenu::_info(std::string_view id) const {
    const Shop& shop = Shop::current();
    const Inventory& bag = player.weapon->inv;
    Item it{.id = id};
    if (is_accessory(id)) {
        _accessory(it);
        return it;
    }
    if (id == "municao") {
        const std::string gun = shop.ammo_weapon_id();
        it.name = "Municao (1 pente)", it.price = BombGoods::AMMO_MAG_PRICE;
        // With no gun to take ammunition there is no id to look up, so the count stays blank.
        if (!gun.empty()) it.count = printf_text("%d", bag.count(Inventory::ammo_id(gun)));
        it.can = shop.can_buy_ammo();
        it.afford = shop.money >= it.price;
        return it;
    }
    if (id == "colete") {
        it.name = printf_text("Colete (%d)", BombGoods::VEST), it.price = BombGoods::VEST_PRICE;
        it.owned = player.armor >= float(BombGoods::VEST);
    } else if (id == "kit") {
        it.name = "Kit de desarme", it.price = BombGoods::KIT_PRICE, it.owned = shop.has_kit();
        // The note also blocks the purchase: can demands an empty note further down, so attackers
        // are refused the kit even with enough money.
        if (attacks()) it.note = "SÓ DEFESA";
    } else if (id == "lanterna") {
        it.name = "Lanterna", it.price = BombGoods::LANTERN_PRICE, it.owned = bag.count(id) > 0;
    } else if (const GrenadeKind* kind = WeaponData::GRENADES.find(id)) {
        // Grenades are held in numbers, so owned means that the limit is reached: with a max of 2,
        // one in the bag reads 1/2 and another may still be bought.
        it.name = kind->name, it.price = kind->price;
        it.count = printf_text("%d/%d", bag.count(id), kind->max);
        it.owned = bag.count(id) >= kind->max;
    } else {
        const WeaponDef& def = WeaponData::get_def(id);
        it.name = def.name, it.price = def.price, it.owned = owns_gun(id);
    }
    it.afford = shop.money >= it.price;
    // Has to come after the branches above, because they set the price, owned and note that it
    // combines.
    it.can = shop.near_own_base() && !it.owned && it.note.empty() && it.afford;
    return it;
}

bool BombBuyMenu::_buy(std::string_view id) {
    Shop& shop = Shop::current();
    if (is_accessory(id)) return buy_accessory(id);
    if (id == "municao") return shop.buy_ammo();
    if (id == "colete") return shop.buy_armor();
    if (id == "kit") return shop.buy_kit();
    if (id == "lanterna") return shop.buy_flashlight();
    if (WeaponData::GRENADES.has(id)) return shop.buy_grenade(id);
    // When _take_in_hand() returns true the call ends there and no money is spent through
    // buy_weapon(), which runs only after a false.
    return _take_in_hand(id) || shop.buy_weapon(id);
}

void BombBuyMenu::_on_close() {
    player.weapon->fire_hold = true;  // the click fires nothing
    close();
}

std::string BombBuyMenu::_weapon_line(const WeaponDef& def) const {
    return printf_text("Pente: %d   -   Abate: +%s", def.mag,
                       Hud::money_str(BombGoods::kill_reward(def.model)));
}

// --- texts -------------------------------------------------------------------------------------------------

void BombBuyMenu::_draw_header(const Sheet& sheet, Rect r) const {
    const float k = sheet.k;
    const BombView& it = round();
    // Used as an index into score, so that the player's side is named first: team 1 with scores
    // {3, 5} reads 5 x 3, team 0 reads 3 x 5.
    const bool second = player.team == 1;
    sheet.text({r.x, r.y + 42 * k}, "LOJA", {40, white(1)});
    sheet.text({r.x + 118 * k, r.y + 42 * k}, attacks() ? "ATAQUE" : "DEFESA", {24, _side_color()});
    sheet.text({r.x, r.y + 76 * k},
               printf_text("Round %d   -   %d x %d", it.round_no, it.score[second], it.score[!second]),
               {19, white(0.6f)});
    sheet.text({r.x, r.y + 46 * k}, Hud::money_str(Shop::current().money), {44, GREEN, Align::right, r.w});
    sheet.text({r.x, r.y + 76 * k}, "dinheiro", {17, white(0.5f), Align::right, r.w});
    sheet.text({r.x, r.y + 46 * k}, _status_text(), {22, GOLD, Align::center, r.w});
}

// The first case that fits wins: death hides the rest, then the buying phase, then nearness to the
// own base. Seconds are rounded up, so 0.2 s left still reads 1.
std::string BombBuyMenu::_status_text() const {
    const BombView& it = round();
    if (!player.alive) return "Voce morreu: volta no proximo round";
    if (it.phase == "compra") return printf_text("O round comeca em %d s", int(std::ceil(it.phase_t)));
    if (Shop::current().near_own_base())
        return printf_text("Compra liberada por mais %d s",
                           int(std::ceil(BombGoods::BUY_TIME - it.round_elapsed)));
    return "FORA DA AREA DE COMPRA";
}

std::string BombBuyMenu::_close_label() const {
    return GameInputSounds::fingers_active() ? "FECHAR" : "FECHAR  [N]";
}

ColumnShop::Hint BombBuyMenu::_empty_hint() const {
    return {GameInputSounds::fingers_active() ? "Toque num item para comprar."
            : GameInputSounds::pad_active()   ? "Aponte para um item para ver os detalhes."
                                              : "Passe o mouse num item para ver os detalhes.",
            "Sobreviveu ao round: fica com as armas e o colete. Morreu: volta so com a pistola."};
}

}  // namespace game
