/*
 * Rolls what lies on the ground and in chests. The `random_` functions make single items, and
 * `in_chest` puts them together by the kind of chest and strikes out empty ones at the end. All
 * rolls share one generator, so their number and order are part of the result: a roll that is
 * added, moved or skipped changes everything drawn after it.
 */
#include "game/loot/loot_tables.h"

#include <numeric>

#include "game/core/loot_names.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/chest.h"
#include "game/shared/weather.h"

namespace game {
namespace {

using Weight = LootTables::Weight;

Rng& rng() { return Game::current().fx_rng; }
float luck() { return float(rng().real()); }
template <size_t N>
std::string_view one_of(const std::string_view (&names)[N]) {
    return names[rng().u32() % N];
}

// The chance of a row is its weight over the sum. The weapon weights add up to 106; a draw of 20
// falls to 12, then 4, then -9, which gives the third row, `ump45`. The table must not be empty
// and its sum must be above zero, as the draw is a remainder by it.
std::string weighted(std::span<const Weight> table) {
    const int total = std::accumulate(table.begin(), table.end(), 0,
                                      [](int sum, const Weight& it) { return sum + it.weight; });
    int left = int(rng().u32() % uint32_t(total));
    for (const Weight& it : table)
        if ((left -= it.weight) < 0) return std::string(it.id);
    return std::string(table.back().id);
}

// Grenades that do the same share their chance.
std::string_view one_like(std::string_view type) {
    const GrenadeKind* wanted = WeaponData::GRENADES.find(type);
    if (!wanted) return type;
    std::vector<std::string_view> alike;
    for (const GrenadeKind& it : WeaponData::GRENADES)
        if (it.work == wanted->work && !it.bomb_only) alike.push_back(it.id);
    // No number is drawn unless there are at least two to choose from. What is not a grenade comes
    // back unchanged further up.
    return alike.size() < 2 ? type : alike[rng().u32() % alike.size()];
}

LootItem thing(std::string_view type, int n = 0) { return {.type = std::string(one_like(type)), .n = n}; }
LootItem optic(std::string id) { return {.type = "optic", .id = std::move(id)}; }

}  // namespace

// --- single things -----------------------------------------------------------------------------------------

int LootTables::random_rarity(int bonus) {
    const float u = luck();
    // Without a bonus the tiers 0 to 4 have chances of 45, 30, 15, 7 and 3%. The bonus shifts them
    // and the clamp gathers the rest at the top: with 2, each roll above 0.75 gives 4, a quarter
    // of all.
    const int tier = int(u > 0.45f) + int(u > 0.75f) + int(u > 0.9f) + int(u > 0.97f);
    return std::clamp(tier + bonus, 0, 4);
}

LootItem LootTables::random_weapon(int bonus) {
    LootItem gun{.type = "weapon", .id = weighted(WEAPON_WEIGHTS)};
    gun.rarity = random_rarity(bonus);
    gun.ammo = WeaponData::get_def(gun.id).mag;
    return gun;
}

std::string LootTables::random_optic(int largest_zoom) {
    std::vector<Weight> fitting;
    // Rows that are too strong drop out, and the others share their chance in proportion to their
    // weights.
    for (const Weight& it : OPTIC_WEIGHTS)
        if (WeaponData::optic_zoom(it.id) <= largest_zoom) fitting.push_back(it);
    // `weighted` needs at least one row.
    if (fitting.empty()) fitting.push_back({"1x", 1});
    return weighted(fitting);
}

LootItem LootTables::random_ammo() {
    LootItem ammo{.type = "ammo", .id = weighted(AMMO_WEIGHTS)};
    ammo.n = inv_count(ammo);
    return ammo;
}

LootItem LootTables::random_mag() {
    const float u = luck();
    return {.type = "mag", .id = u < 0.45f ? "fuzil" : u < 0.8f ? "leve" : "sniper"};
}

LootItem LootTables::ammo_for(std::string_view weapon) {
    const std::string_view kind = WeaponData::get_def(weapon).ammo;
    const auto row = std::ranges::find(AMMO_DROP, kind, &AmmoDrop::id);
    // The empty item counts as false, by which `in_chest` removes it.
    if (row == std::end(AMMO_DROP)) return {};
    return {.type = "ammo", .id = std::string(kind), .n = row->n};
}

// --- on the ground -----------------------------------------------------------------------------------------

LootItem LootTables::random_item() {
    // Each of these first tests has a roll of its own and applies only to what the earlier ones
    // left: goggles come in 0.91 * 4.5%, about 4.1% of night rolls. By day these two rolls are not
    // made at all.
    if (WeatherView::current().is_night) {
        if (luck() < 0.09f) return thing("lanterna");
        if (luck() < 0.045f) return thing("visao_noturna");
    }
    if (luck() < 0.025f) return thing("medkit");
    if (luck() < 0.035f) return thing("quick");
    // One roll for the whole ladder, so each step is the difference to the one before: 30% guns,
    // 15% optics, 7% magazines, 16% ammo. By day about 94% of the calls get here, which makes guns
    // some 28% of all.
    const float u = luck();
    if (u < 0.3f) return random_weapon();
    if (u < 0.45f) return optic(random_optic());
    if (u < 0.52f) return random_mag();
    if (u < 0.68f) return random_ammo();
    return thing(u < 0.8f    ? "armor"
                 : u < 0.92f ? "bandage"
                 : u < 0.96f ? "frag"
                 : u < 0.98f ? "molotov"
                             : "smoke");
}

LootItem LootTables::random_of(std::string_view kind) {
    if (kind == "arma") return random_weapon();
    const float u = luck();
    if (kind == "cura") return thing(u < 0.15f ? "medkit" : "bandage");
    // Reached by any other kind, not just one name: 45% armor, 30% ammo, 13% grenades, 12% optics.
    if (u < 0.45f) return thing("armor");
    if (u < 0.75f) return random_ammo();
    if (u < 0.88f) return thing(one_of({"frag", "smoke", "molotov"}));
    return optic(random_optic());
}

// --- in chests ---------------------------------------------------------------------------------------------

static LootItem premium_gun() {
    LootItem gun = LootTables::random_weapon();
    // Replaces the rarity that `random_weapon` has rolled, so only 3 and 4 occur here.
    gun.rarity = luck() < 0.3f ? 4 : 3;
    const bool sniper = WeaponData::get_def(gun.id).model == "sniper";
    const std::string_view optic = sniper ? "8x" : one_of({"holo", "2x", "4x"});
    if (WeaponData::optic_fits(gun.id, optic)) gun.optic = optic;
    gun.mag = WeaponData::mag_ext_fits(gun.id);
    // Must follow the choice of the magazine, since the number of rounds depends on it.
    gun.ammo = WeaponData::mag_size(gun.id, gun.mag);
    gun.silencer = sniper;
    return gun;
}

// A scope, or an extended magazine that fits the gun beside it.
static LootItem accessory(const LootItem& gun) {
    // Rolled before it is known whether it will be used, so the numbers it takes are spent in
    // either case.
    LootItem scope = optic(LootTables::random_optic());
    if (luck() < 0.65f) return scope;
    if (WeaponData::mag_ext_fits(gun.id))
        return {.type = "mag", .id = std::string(WeaponData::mag_kind(gun.id))};
    // For a gun that takes no extended magazine, any kind may come.
    return LootTables::random_mag();
}

static std::vector<LootItem> in_plain_chest() {
    // The bonus of 1 means that no gun in a plain chest has rarity 0.
    const LootItem gun = LootTables::random_weapon(1);
    std::vector<LootItem> items{gun, LootTables::ammo_for(gun.id), accessory(gun)};
    // Names that stand twice have twice the chance: 2 in 7 for armor and for bandages, 1 in 7 for
    // each of the others.
    items.push_back(thing(one_of({"armor", "frag", "smoke", "molotov", "armor", "bandage", "bandage"})));
    // Four separate rolls, so a chest may hold several gadgets; about 78% (0.94 to the fourth)
    // hold none.
    for (const std::string_view gadget : {"vant", "mochila", "revida", "seringa"})
        if (luck() < LootTables::CHEST_UAV_CHANCE) items.push_back(thing(gadget));
    if (luck() < LootTables::CHEST_MILITARY_CHANCE) items.push_back(thing("mochila_militar"));
    return items;
}

// A gun that lies nowhere else, and all gadgets.
static std::vector<LootItem> in_crate() {
    struct Gun {
        std::string_view id;
        int ammo;
        std::string_view optic, kind;
        int n;
    };
    static constexpr Gun GUNS[] = {{"rpg", 1, "", "foguete", 4},
                                   {"awm_ouro", 5, "8x", "sniper", 15},
                                   {"groza", 30, "holo", "fuzil", 60},
                                   {"rambo", 100, "1x", "", 0}};
    const Gun& gun = GUNS[rng().u32() % std::size(GUNS)];
    std::vector<LootItem> items{
        {.type = "weapon", .id = std::string(gun.id), .ammo = gun.ammo, .optic = std::string(gun.optic)}};
    for (const std::string_view gadget : {"vant", "revida", "seringa"}) items.push_back(thing(gadget));
    items.push_back(thing(luck() < LootTables::SUPPLY_MILITARY_CHANCE ? "mochila_militar" : "mochila"));
    // A gun with `n` 0 brings no spare rounds, so a crate holds 7 things with `rambo` and 8 with
    // the others.
    if (gun.n) items.push_back({.type = "ammo", .id = std::string(gun.kind), .n = gun.n});
    // All six are made before two are picked, so the rolls inside them happen every time. After
    // the shuffle each has a chance of 2 in 6.
    std::vector<LootItem> extras{thing("armor", 2), thing("bandage", 3),      optic("8x"),
                                 optic("4x"),       LootTables::random_mag(), thing("frag", 2)};
    rng().shuffle(extras);
    items.insert(items.end(), extras.begin(), extras.begin() + 2);
    return items;
}

std::vector<LootItem> LootTables::in_chest(const ChestBody& chest) {
    std::vector<LootItem> items;
    // Asked first, so a supply drop gets the crate's contents whatever its kind or `premium` say.
    if (chest.is_in(Group::supply_drop)) {
        items = in_crate();
    } else if (chest.premium) {
        const LootItem gun = premium_gun(), ammo = ammo_for(gun.id);
        items = {gun, ammo, ammo, thing("armor", 2), thing("bandage", 3)};
    } else if (chest.kind == "raro") {
        const LootItem gun = random_weapon(2), ammo = ammo_for(gun.id);
        items = {gun, ammo, ammo, optic(random_optic()), thing("armor", 2), thing("bandage", 2)};
    } else if (chest.kind == "municao") {
        for (int i = 0; i < 3; ++i) items.push_back(random_ammo());
        items.push_back(thing("frag"));
        items.push_back(thing(one_of({"smoke", "molotov"})));
    } else if (chest.kind == "medica") {
        items = {thing("bandage", 3), thing("medkit"), thing("armor", 2)};
    } else {
        items = in_plain_chest();
    }
    // Guns without a row in `AMMO_DROP` leave empty ammo items in the lists above, two of them in
    // the premium and `raro` chests.
    std::erase_if(items, [](const LootItem& it) { return !it; });
    return items;
}

}  // namespace game
