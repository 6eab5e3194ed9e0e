// The cards of a column shop, and what its lower panel tells about the one under the pointer.
#include <cmath>

#include "engine/base/printf_text.h"
#include "engine/ui/shades.h"
#include "game/content/item_icon.h"
#include "game/content/weapon_portrait.h"
#include "game/core/input_setup.h"
#include "game/hud/column_shop.h"
#include "game/hud/hud.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/shared/touch.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

std::string price_text(int price) { return price == 0 ? "GRATIS" : Hud::money_str(price); }

// Some items borrow the icon of another. An id without an entry comes back as the same view, so
// its text must outlive the result.
std::string_view icon_of(std::string_view id) {
    if (id == "colete") return "plate";
    if (id == "mag_ext") return "mag_fuzil";
    if (id == "mag_rapido") return "mag_leve";
    if (id == "municao") return "ammo_fuzil";
    return id;
}

void draw_kit(Painter& p, Rect r, float alpha) {  // for defusing: a small case
    const Color blue{0.35f, 0.6f, 0.95f, alpha};
    // Sizes are shares of the shorter side, except for the lines' width of 3. The alpha goes into
    // each color by hand, because draw_picture calls this before it pushes an opacity.
    const float side = std::min(r.w, r.h);
    const Vec2 c = r.center();
    const Rect body{c.x - 0.36f * side, c.y - 0.17f * side, 0.72f * side, 0.42f * side};
    p.rect({c.x - 0.1f * side, body.y - 0.1f * side, 0.2f * side, 0.1f * side}, blue.darkened(0.5f));
    p.rect(body, blue.darkened(0.3f));
    p.rect({body.x, body.y, body.w, 0.08f * side}, blue);
    const Vec2 middle = body.center();
    const float arm = 0.1f * side;
    // way flips the slope, so the two passes cross in an X.
    for (float way : {-1.0f, 1.0f})
        p.line(middle + Vec2(-arm, way * arm), middle + Vec2(arm, -way * arm), {0.85f, 0.85f, 0.85f, alpha},
               3);
    p.disc(middle + Vec2(2 * arm, 0), 0.03f * side, {1, 0.25f, 0.2f, alpha});
}

// Words for things that get no bars: _draw_details comes here with grenades and with ids that have
// no weapon definition. An unknown id gives an empty text, which leaves the panel with name and
// price.
std::string description(std::string_view id) {
    if (id == "lanterna")
        return std::string(GameInputSounds::can_press("flashlight") ? "Tecla [L] liga e desliga. "
                                                                    : "Use-a na mochila para ligar. ") +
               "De noite ajuda muito, mas a luz entrega você de longe.";
    if (id == "kit")
        return printf_text("So para quem defende: desarma a C4 em %d s em vez de %d s.",
                           int(BombGoods::DEFUSE_KIT_TIME), int(BombGoods::DEFUSE_TIME));
    if (const GrenadeKind* grenade = WeaponData::GRENADES.find(id)) {
        std::string text(grenade->text);
        // The reward for a kill is told only for kinds that work by blast.
        if (grenade->work == GrenadeKind::Work::blast)
            text +=
                printf_text(" Abate com granada: +%s.", Hud::money_str(BombGoods::kill_reward("grenade")));
        return text;
    }
    constexpr std::pair<std::string_view, std::string_view> kTexts[] = {
        {"colete", "Protege o peito e a barriga: absorve 100 de dano. Fica com voce se sobreviver ao round."},
        {"optic_1x", "Red dot na arma da mao: mira mais limpa, sem aumentar o zoom."},
        {"optic_2x",
         "Mira 2x: aproxima o dobro, boa para media distancia. Nao serve em pistola nem escopeta."},
        {"optic_holo", "Mira holografica na arma da mao: visao larga, sem aumentar o zoom."},
        {"mag_ext", "Carregador ampliado na arma da mao: mais balas no pente."},
        {"mag_rapido", "Carregador rapido na arma da mao: recarrega bem mais depressa."},
        {"municao", "Um pente a mais da sua arma. A arma comprada vem só com o pente que está nela."}};
    for (const auto& [item, text] : kTexts)
        if (item == id) return std::string(text);
    return {};
}

}  // namespace

// Asks _info afresh at each paint, so a purchase or a change of money shows with the next one.
// What can be bought or is owned gets full strength, the rest 0.45.
void ColumnShop::_draw_card(const Sheet& sheet, const Card& card) const {
    const Item it = _info(card.id);
    const Rect r = card.r;
    const float k = sheet.k, dim = it.can || it.owned ? 1 : 0.45f;
    const bool hover = _hover == card.id, chosen = card.column == _col;
    Color ground = hover && it.can      ? Color{0.2f, 0.23f, 0.2f, 0.98f}
                   : it.can || it.owned ? Color{0.11f, 0.13f, 0.15f, 0.95f}
                                        : Color{0.08f, 0.085f, 0.095f, 0.92f};
    if (const auto flash = _flash.find(card.id); flash != _flash.end()) {
        // Fades from 0.6 to 0 as the time runs out: with 0.175 s of 0.35 s left the share is 0.3.
        // The ground's own alpha stays, so a flash does not change how much shines through.
        const float share = flash->second / FLASH * 0.6f;
        ground = {lerp(ground.r, 0.4f, share), lerp(ground.g, 0.8f, share), lerp(ground.b, 0.4f, share),
                  ground.a};
    }
    sheet.p.rect(r, ground);
    // Owned wins over hovered, and hovered over the chosen column, so an owned card stays green
    // under the pointer.
    sheet.p.rect_outline(r,
                         it.owned ? GREEN.with_alpha(0.7f)
                         : hover  ? GOLD.with_alpha(0.9f)
                         : chosen ? GOLD.with_alpha(0.45f)
                                  : white(0.07f),
                         it.owned || hover ? 2 : 1);
    // Leaves 30 units above for the number and the price and 36 below for the name, hence the 66.
    draw_picture(sheet, it, {r.x + 14 * k, r.y + 30 * k, r.w - 28 * k, r.h - 66 * k}, dim);

    const Rect number{r.x, r.y, 28 * k, 26 * k};
    sheet.p.rect(number, chosen ? GOLD.with_alpha(0.9f) : black(0.35f));
    sheet.text({r.x, r.y + 19 * k}, printf_text("%d", card.number),
               {17, chosen ? Color{0.08f, 0.08f, 0.08f} : white(0.75f), Align::center, number.w});
    // Green or red speaks of the money alone: a card can be dimmed although there is enough for
    // it. The floor of 0.7 keeps the price readable there.
    sheet.text({r.x, r.y + 21 * k}, price_text(it.price),
               {19, (it.afford ? GREEN : RED).with_alpha(std::max(dim, 0.7f)), Align::right, r.w - 10 * k});
    sheet.text({r.x + 12 * k, r.y + r.h - 12 * k}, it.name,
               {19, white(std::max(dim, 0.6f)), Align::left, r.w - 24 * k});
    draw_tag(sheet, it, r);
}

// An id that is both a weapon and a grenade counts as a grenade and gets no portrait.
// ColumnShop::enter calls this too and drops the result, to have the portraits begun early.
TexturePtr ColumnShop::picture_of(std::string_view id) {
    if (!WeaponData::DEFS.has(id) || WeaponData::GRENADES.has(id)) return nullptr;
    return WeaponPortrait::get_tex(id, WeaponData::usual_optic(id));
}

void ColumnShop::draw_picture(const Sheet& sheet, const Item& it, Rect r, float dim) const {
    if (WeaponData::DEFS.has(it.id) && !WeaponData::GRENADES.has(it.id)) {
        // Pictures of guns are empty above and below.
        const Rect tall{r.x, r.y - 0.2f * r.h, r.w, 1.4f * r.h};
        // tall reaches a fifth of the height past r at both ends: 100 pixels become 140 around the
        // same middle.
        return sheet.p.picture(picture_of(it.id), tall, white(dim), Painter::Fit::fitted);
    }
    const float side = std::min(r.w, r.h);
    const Rect square{r.center().x - side / 2, r.center().y - side / 2, side, side};
    if (it.id == "kit") return draw_kit(sheet.p, square, dim);
    const Color color = it.id == "colete" ? Color{0.55f, 0.6f, 0.5f} : Color{0.45f, 0.5f, 0.4f};
    // These colors carry no alpha, so the dimming goes through the painter's stack. The pop must
    // match the push, or what is painted afterwards would be dimmed as well.
    sheet.p.push_opacity(dim);
    ItemIcon::draw_icon(sheet.p, icon_of(it.id), square, color);
    sheet.p.pop();
}

// Above the price's line of a narrow card there is no room beside the name, so it stands over it.
void ColumnShop::draw_tag(const Sheet& sheet, const Item& it, Rect r) const {
    // A note comes before ownership, and ownership before the bare count, since there is room for
    // one of them.
    std::string tag = it.count;
    Color color = white(0.6f);
    if (!it.note.empty()) {
        tag = it.note, color = white(0.45f);
    } else if (it.owned) {
        color = GREEN;
        // An owned gun can still be taken in hand, so its tag tells how with the pad, a finger or
        // the pointer. For other things, a count means that no more fit.
        if (owns_gun(it.id))
            tag = player.weapon->is_gun() && player.weapon->def.id == it.id ? "NA MAO"
                  : GameInputSounds::pad_active()                           ? "A: MAO"
                  : touch_wanted()                                          ? "TOQUE: MAO"
                                                                            : "CLIQUE: MAO";
        else
            tag = it.count.empty() ? "COMPRADO" : "CHEIO";
    }
    sheet.text({r.x, r.y + r.h - 34 * sheet.k}, tag, {15, color, Align::right, r.w - 10 * sheet.k});
}

void ColumnShop::_draw_details(const Sheet& sheet, Rect r, const Item& it) const {
    const float k = sheet.k, x = r.x + 24 * k;
    sheet.text({x, r.y + 40 * k}, it.name, {28, white(1)});
    sheet.text({x, r.y + 72 * k}, price_text(it.price), {22, it.afford ? GREEN : RED});
    // Grenades are treated as having no definition even if they have one, so that they get a
    // description instead of a gun's bars.
    const WeaponDef* def = WeaponData::GRENADES.has(it.id) ? nullptr : WeaponData::DEFS.find(it.id);
    if (!def) {
        sheet.text({x, r.y + 110 * k}, description(it.id), {19, white(0.75f), Align::left, r.w - 48 * k});
        return;
    }
    sheet.text({x, r.y + 108 * k}, _weapon_line(*def), {18, white(0.7f)});
    // Rounded, not cut: a speed_mult of 0.93 can come out as 6.9999 and should read 7%. Guns that
    // do not slow the player get the other text.
    const int slower = int(std::lround((1 - def->speed_mult) * 100));
    sheet.text({x, r.y + 134 * k}, slower > 0 ? printf_text("Mais lento: %d%%", slower) : "Mobilidade boa",
               {16, white(0.5f)});
    draw_stats(sheet, r, *def);
}

void ColumnShop::draw_stats(const Sheet& sheet, Rect r, const WeaponDef& def) const {
    // One shot with all its pellets in the chest, in the current mode: 8 pellets of 12 at a scale
    // of 1 make 96, which fills 0.96 of the bar.
    const float chest = def.dmg.peito * float(def.pellets) * Mode::current().damage_scale;
    // Each share is measured against a full bar: 100 damage, 900 shots a minute, 100 m. Recoil
    // counts backwards, so 0.09 gives half a bar and 0.18 none.
    const struct {
        std::string_view label;
        float share;
        std::string value;
    } stats[] = {{"Dano", chest / 100, printf_text("%d no peito", int(std::lround(chest)))},
                 {"Cadencia", def.rpm / 900, printf_text("%d tiros/min", int(def.rpm))},
                 {"Alcance", def.range_far / 100, printf_text("%d m", int(def.range_far))},
                 {"Precisao", 1 - def.recoil / 0.18f, ""}};
    const float k = sheet.k, x = r.x + 0.42f * r.w, left = x + 110 * k, wide = 0.32f * r.w;
    float y = r.y + 26 * k;
    for (const auto& it : stats) {
        sheet.text({x, y + 13 * k}, it.label, {17, white(0.75f)});
        sheet.p.rect({left, y, wide, 14 * k}, white(0.1f));
        // The bar stays between 5% and its full width: 1200 shots a minute would be 1.33 and stop
        // at 1, while the text beside it still tells the real value.
        sheet.p.rect({left, y, wide * std::clamp(it.share, 0.05f, 1.0f), 14 * k}, GOLD);
        sheet.text({left + wide + 12 * k, y + 13 * k}, it.value, {16, white(0.6f)});
        y += 30 * k;
    }
}

}  // namespace game
