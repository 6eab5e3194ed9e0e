#include "game/hud/weapon_panel.h"

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/content/item_icon.h"
#include "game/content/weapon_portrait.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "game/core/loot_names.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Color kRed{1, 0.35f, 0.3f, 1}, kAlarm{1, 0.4f, 0.3f, 1};
constexpr Color kMain = white(0.95f), kDim = white(0.55f);

struct WeaponPanel {  // measured in units of 0.9
    const HudPaint& hud;
    float v;
    Rect r;

    void text(float x, float baseline, std::string_view text, float size, Color color,
              bool bold = false) const {
        hud.text({r.x + x * v, r.y + baseline}, text, {size * 0.9f, color, bold});
    }
    // Below the number at the right if there is no room beside it: the letters are larger on a phone.
    void keys(std::string_view text, float number = 0) const {
        constexpr float kSize = 12 * 0.9f;
        const bool fits = hud.width(text, kSize) + number < r.w - 26 * v;
        hud.text({r.x + 14 * v, r.y + (fits ? 52 : 69) * v}, text, {kSize, kDim});
    }
    // Ends so many units left of the right edge.
    void right(float inset, float baseline, std::string_view text, float size, Color color,
               bool bold = false) const {
        hud.text({r.x, r.y + baseline}, text, {size * 0.9f, color, bold, Align::right, r.w - inset * v});
    }
};

void draw_gun(const WeaponPanel& panel, const WeaponView& gun) {
    const float v = panel.v, bottom = panel.r.h;
    // The gun in hand lies right behind it: dark under the name, and toward the rounds.
    const Color dark = black(0.5f), clear = black(0);
    const Rect& r = panel.r;
    panel.hud.p.rect_gradient({r.x, r.y + r.h - 30 * v, r.w, 30 * v}, clear, clear, dark, dark);
    panel.hud.p.rect_gradient({r.x + r.w - 170 * v, r.y, 170 * v, r.h}, clear, dark, dark, clear);
    if (gun.portrait)
        panel.hud.p.picture(gun.portrait, {panel.r.x + 8 * v, panel.r.y + 8 * v, 150 * v, bottom - 16 * v},
                            white(0.95f), Painter::Fit::fitted);
    std::string reserve = printf_text("/%d", gun.reserve);
    panel.right(12, 52 * v, reserve, 18, kDim);
    float room = panel.hud.width(reserve, 18 * 0.9f) / v + 12 + 6;
    panel.right(room, 54 * v, std::to_string(gun.ammo), 40, gun.ammo <= gun.magazine / 4 ? kRed : kMain,
                true);
    panel.right(12, bottom - 6 * v,
                gun.automatic                                                     ? "AUTO"
                : gun.can_be_automatic && GameInputSounds::can_press("fire_mode") ? "SEMI [B]"
                                                                                  : "SEMI",
                11, kDim);
    panel.text(10, bottom - 6 * v, to_upper(gun.name), 11, gun.has_rarity ? gun.rarity : white(0.8f), true);
}

void draw_in_hand(const WeaponPanel& panel, const WeaponView& weapon) {
    const float v = panel.v;
    if (weapon.hand == WeaponView::Hand::gun) return draw_gun(panel, weapon);
    if (weapon.hand == WeaponView::Hand::knife) {
        panel.text(14, 30 * v, "FACA", 18, kMain, true);
        return panel.keys("{Esq.|fire}: golpe   {Dir.|ads}: estocada (pelas costas mata)");
    }
    panel.text(14, 30 * v, to_upper(weapon.name), 18, kMain, true);
    const std::string count = weapon.endless_grenades ? "x∞" : printf_text("x%d", weapon.grenades);
    panel.keys("{Esq.|fire}: longe   {Dir.|ads}: perto   [4] troca o tipo",
               panel.hud.width(count, 34 * 0.9f, true));
    panel.right(12, 54 * v, count, 34, kMain, true);
}

void draw_other(const WeaponPanel& panel, const WeaponView::Other& other) {
    const float v = panel.v;
    panel.hud.p.rect(panel.r, {0.02f, 0.03f, 0.03f, 0.14f});
    panel.text(8, 17 * v, std::to_string(other.number), 12, ACCENT, true);
    if (other.name.empty()) return;
    panel.text(24, 17 * v, to_upper(other.name), 12, white(0.6f));
    panel.right(10, 17 * v, printf_text("%d/%d", other.ammo, other.magazine), 13, white(0.7f));
}

void draw_gadget(const HudPaint& hud, Rect tile, float v, const GadgetView& it, float alpha) {
    auto faded = [alpha](Color c) { return c.with_alpha(c.a * alpha); };
    hud.p.rect(tile, faded(it.active ? ACCENT.with_alpha(0.18f) : Color{0.02f, 0.03f, 0.03f, 0.45f}));
    hud.p.rect_outline(tile, faded(it.active ? ACCENT.with_alpha(0.9f) : white(0.12f)), 1);
    const Color ink = faded(white(it.count > 0 ? 0.9f : 0.25f));
    if (it.item == "faca") {
        Vec2 from(tile.x + 9, tile.y + tile.h - 9), to(tile.x + tile.w - 9, tile.y + 9);
        hud.p.line(from, to, ink, 3 * v);
        hud.p.line(from, from + normalise(to - from) * 6.0f, ink, 6 * v);
    } else {
        ItemIcon::draw_icon(hud.p, it.item, tile.grown(-7 * v), ink);
        hud.text({tile.x, tile.y + 12 * v}, std::to_string(it.count),
                 {11 * 0.9f, faded(white(it.count > 0 ? 0.85f : 0.3f)), true, Align::right, tile.w - 3 * v});
    }
    hud.text({tile.x - 20 * v, tile.y + tile.h + 13 * v}, it.key,
             {11 * 0.9f, faded(white(0.55f)), false, Align::center, tile.w + 40 * v});
}

void draw_prompt(const HudPaint& hud, const WeaponView& weapon) {
    if (weapon.hand != WeaponView::Hand::gun) return;
    const float v = 0.9f, y = hud.c.y + 64 * v * hud.s;
    if (weapon.reloading)
        hud.tell(HudColumn::under_crosshair, Weight::state, "RECARREGANDO", {16 * v, kMain, false, y, false});
    else if (weapon.ammo <= 0)
        hud.tell(HudColumn::under_crosshair, Weight::danger,
                 weapon.reserve > 0 ? "[R] RECARREGAR" : "SEM MUNICAO", {18 * v, kAlarm, true, y, false});
}

void fill_gadgets(std::vector<GadgetView>& all, const Player& me, const Weapon& weapon) {
    all.clear();
    auto add = [&all](std::string_view item, std::string_view action, int count, bool active) {
        // Buttons on the screen are larger, and have their names.
        const bool told = GameInputSounds::can_press(action) && !GameInputSounds::fingers_active();
        all.push_back({item, told ? GameInputSounds::key_of(action) : "", count, active});
    };
    if (!weapon.infinite_grenades)
        for (std::string_view kind : WeaponData::GRENADE_ORDER) {
            int count = weapon.inv.count(kind);
            bool always = WeaponData::GRENADES[kind].start > 0;
            if (count > 0 || always)
                add(kind, "grenade", count, weapon.is_holding_grenade() && weapon.grenade_kind == kind);
        }
    if (!weapon.no_knife || weapon.is_melee()) add("faca", "weapon_3", 1, weapon.is_melee());
    if (!Mode::current().shows_gadgets) return;
    add("bandage", "heal", me.bandages(), me.is_healing());
    add("plate", "plate", me.plates(), false);
    struct Extra {
        std::string_view item, action;
        bool active;
    };
    for (const Extra& it : {Extra{"medkit", "medkit", false},
                            {"vant", "uav", false},
                            {"lanterna", "flashlight", me.flashlight_on},
                            {"visao_noturna", "night_vision", me.night_vision_on},
                            {"seringa", "", false}})
        if (int count = weapon.inv.count(it.item)) add(it.item, it.action, count, it.active);
}

}  // namespace

void fill(WeaponView& it, const Player& me) {
    const Weapon& weapon = *me.weapon;
    using Hand = WeaponView::Hand;
    it.hand = weapon.is_gun() ? Hand::gun : weapon.is_melee() ? Hand::knife : Hand::grenade;
    it.name = weapon.def.name;
    it.ammo = weapon.ammo;
    it.magazine = weapon.mag_size();
    it.reserve = weapon.reserve();
    it.automatic = weapon.is_auto();
    it.can_be_automatic = weapon.def.automatic;
    it.endless_grenades = weapon.infinite_grenades;
    if (it.hand == Hand::grenade) {
        it.name = WeaponData::GRENADES[weapon.grenade_kind].name;
        it.grenades = weapon.inv.count(weapon.grenade_kind);
    }
    int other = weapon.current == 0 ? 1 : 0;
    it.other = {other + 1, {}, 0, 0};
    if (const auto& slot = weapon.slots[size_t(other)]) {
        const WeaponDef& def = WeaponData::get_def(slot->id);
        it.other = {other + 1, def.name, slot->ammo, def.mag};
    }
    const auto* in_hand = weapon.is_gun() && weapon.slots[size_t(weapon.current)]
                              ? &*weapon.slots[size_t(weapon.current)]
                              : nullptr;
    it.portrait = in_hand ? WeaponPortrait::get_tex(in_hand->id, in_hand->optic, in_hand->skin) : nullptr;
    it.has_rarity = in_hand && in_hand->rarity;
    if (it.has_rarity) it.rarity = RARITIES[rarity_of(in_hand->id, in_hand->rarity)].color;
    fill_gadgets(it.gadgets, me, weapon);
    it.reloading = weapon.reloading;
    it.cook_left = weapon.cook_left();
}

void draw_weapon_panel(const HudPaint& hud, const WeaponView& weapon, float gadget_alpha) {
    const float v = 0.9f * hud.s;
    Rect r{hud.w - (330 + 24) * v, hud.h - (54 + 74) * v, 330 * v, 74 * v};
    hud.take({r.x, r.y, r.w, r.h + 28 * v});
    hud.p.rect(r, {0.02f, 0.03f, 0.03f, 0.2f});
    bool rare = weapon.hand == WeaponView::Hand::gun && weapon.has_rarity;
    hud.p.rect({r.x, r.y, r.w, 2 * v}, rare ? weapon.rarity : ACCENT);
    draw_in_hand({hud, v, r}, weapon);
    draw_other({hud, v, {r.x, r.y + r.h + 4 * v, r.w, 24 * v}}, weapon.other);

    if (gadget_alpha > 0.01f && !weapon.gadgets.empty()) {
        const float below = weapon.gadgets.front().key.empty() ? 6 : 22;  // where their keys stand
        Rect tile{r.x + r.w - 40 * v, r.y - (below + 40) * v, 40 * v, 40 * v};
        for (const GadgetView& it : weapon.gadgets) {
            hud.take({tile.x, tile.y, tile.w, tile.h + 16 * v});
            draw_gadget(hud, tile, v, it, gadget_alpha);
            tile.x -= 46 * v;
        }
    }
    draw_prompt(hud, weapon);
}

void draw_fuse(const HudPaint& hud, float cook_left) {
    if (cook_left < 0) return;
    hud.tell(
        HudColumn::under_crosshair, Weight::danger, printf_text("SEM PINO  %.1f s", cook_left),
        {20, cook_left < 1 ? Color{1, 0.3f, 0.2f, 1} : Color{1, 0.85f, 0.4f, 1}, true, hud.c.y + 70 * hud.s});
}

}  // namespace game
