#include "game/hud/tdm_buy_menu.h"

#include <cmath>

#include "engine/base/printf_text.h"
#include "engine/ui/shades.h"
#include "game/core/input_setup.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"

namespace game {

std::vector<ColumnShop::ShopColumn> TdmBuyMenu::_columns() const {
    std::vector<ShopColumn> columns = {guns("PISTOLAS", {"pistol"}),
                                       guns("MEDIAS", {"smg", "shotgun"}),
                                       guns("FUZIS", {"rifle"}),
                                       guns("PRECISAO", {"sniper"}),
                                       {"ACESSORIOS", {"optic_1x", "optic_holo", "optic_2x", "mag_ext"}},
                                       grenades(false)};
    if (Shop::current().groza_available()) columns[2].items.push_back("groza");
    return columns;
}

ColumnShop::Item TdmBuyMenu::_info(std::string_view id) const {
    Item it{.id = id};
    if (is_accessory(id)) {
        _accessory(it);
        it.price = 0, it.afford = true;
        return it;
    }
    if (const GrenadeKind* kind = WeaponData::GRENADES.find(id)) {
        const int held = player.weapon->inv.count(id);
        it.name = kind->name, it.count = printf_text("%d/%d", held, kind->max), it.owned = held >= kind->max;
    } else {
        it.name = id == "groza" ? "Groza (5 abates)" : WeaponData::get_def(id).name;
        it.owned = owns_gun(id);
    }
    it.can = !it.owned, it.afford = true;
    return it;
}

bool TdmBuyMenu::_buy(std::string_view id) {
    Shop& shop = Shop::current();
    if (is_accessory(id)) return buy_accessory(id);
    if (WeaponData::GRENADES.has(id)) return shop.buy_grenade(id);
    return _take_in_hand(id) || shop.buy_weapon(id);
}

// --- the way back ------------------------------------------------------------------------------------------

bool TdmBuyMenu::_close_enabled() const {
    return player.alive ||
           (Shop::current().respawn_timer <= 0 && Mode::current().state == Mode::State::PLAYING);
}

std::string TdmBuyMenu::_close_label() const {
    return player.alive ? "VOLTAR AO JOGO [N]" : _close_enabled() ? "IMPLANTAR" : "AGUARDE...";
}

void TdmBuyMenu::_on_close() {
    if (!_close_enabled()) return;
    player.weapon->fire_hold = true;  // the click fires nothing
    player.alive ? close() : Shop::current().deploy_player();
}

// --- texts -------------------------------------------------------------------------------------------------

void TdmBuyMenu::_draw_header(const Sheet& sheet, Rect r) const {
    const float k = sheet.k;
    const std::string_view title = player.alive        ? "ARSENAL"
                                   : player.deaths > 0 ? "VOCE FOI ABATIDO"
                                                       : "PREPARE-SE";
    sheet.text({r.x, r.y + 42 * k}, title, {40, white(1)});
    sheet.text({r.x, r.y + 76 * k}, "Mata-mata  -  tudo de graca, municao so no chao", {19, white(0.6f)});
    sheet.text({r.x, r.y + 46 * k}, "GRATIS", {44, GREEN, Align::right, r.w});
    sheet.text({r.x, r.y + 46 * k}, status(), {22, GOLD, Align::center, r.w});
}

std::string TdmBuyMenu::status() const {
    const Shop& shop = Shop::current();
    if (player.alive) return shop.near_own_base() ? "Sua escolha fica salva: volta com ela ao renascer" : "";
    if (shop.respawn_timer > 0) return printf_text("Voce volta em %d s", int(std::ceil(shop.respawn_timer)));
    return "Escolha as armas e IMPLANTE";
}

ColumnShop::Hint TdmBuyMenu::_empty_hint() const {
    return {GameInputSounds::fingers_active() ? "Toque numa arma para levar com você."
            : GameInputSounds::pad_active()   ? "Aponte para uma arma para ver os detalhes."
                                              : "Passe o mouse numa arma para ver os detalhes.",
            "A arma vem com o pente cheio e mais 2 pentes: o resto da municao é nas caixas do chao."};
}

std::string TdmBuyMenu::_weapon_line(const WeaponDef& def) const {
    return printf_text("Pente: %d   -   vem com %d balas de reserva", def.mag, 2 * def.mag);
}

}  // namespace game
