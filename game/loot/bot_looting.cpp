#include "game/loot/bot_looting.h"

#include "engine/base/prof.h"
#include "game/content/assets.h"
#include "game/content/warm_up.h"
#include "game/core/loot_names.h"
#include "game/core/tables/weapon_data.h"
#include "game/loot/chest.h"
#include "game/loot/reach.h"
#include "game/player/body/player_rules.h"
#include "game/shared/luck.h"
#include "game/shared/world_items.h"

namespace game {
namespace {

constexpr float kChestReach = 2.2f, kReach = 1.8f;  // [m]

std::string skin_for(const LootItem& gun) {
    std::string skin = gun.skin;
    if (const auto& worn = bot_skins(); skin.empty() && luck(0, 1) < 0.25f && !worn.empty())
        skin = worn[Game::current().fx_rng.u32() % worn.size()];
    const WeaponDef& def = WeaponData::get_def(gun.id);
    return Assets::gun_ready(def, 1.25f * def.length, gun.optic, skin) ? skin : "";
}

}  // namespace

void BotLooting::step(const std::vector<Ref<Fighter>>& combatants, LootKeeper& ground) {
    slice_ = (slice_ + 1) % LOOT_SLICES;
    swapped_ = false;
    for (size_t i = slice_; i < combatants.size(); i += LOOT_SLICES) {
        auto* bot = dynamic_cast<BotSoldier*>(combatants[i].get());
        const bool has_hands = bot && bot->alive && !bot->downed && !bot->vehicle && !bot->is_skydiving();
        if (has_hands && !bot->puppet) loot(*bot, ground);
    }
}

void BotLooting::loot(BotSoldier& bot, LootKeeper& ground) {
    const Vec3 feet = bot.world_position();
    for (Chest* chest : Chest::closed_near(feet, kChestReach))
        if (!chest->falling() && can_touch(bot, *chest)) chest->open();
    for (WorldItem* thing : WorldItems::current().near(feet, kReach))
        if (can_touch(bot, *thing)) take(bot, *thing, ground);
}

void BotLooting::take(BotSoldier& bot, WorldItem& thing, LootKeeper& ground) {
    const LootItem item = thing.item;
    const int n = inv_count(item);
    auto once = [](bool& has) { return !std::exchange(has, true); };
    bool gone = false;
    if (item.type == "weapon") return swap_gun(bot, thing, ground);
    if (item.type == "optic") {
        if (!bot.has_primary() || !WeaponData::optic_fits(bot.weapon_id, item.id) ||
            WeaponData::optic_zoom(item.id) <= WeaponData::optic_zoom(bot.optic))
            return;
        const std::string before = bot.optic;
        bot.set_weapon(std::string(bot.weapon_id), item.id);
        if (!before.empty())
            ground.put_item({.type = "optic", .id = before},
                            before_walls(bot, bot.world_position() + Vec3(0.4f, 0, 0.4f)));
        gone = true;
    } else if (item.type == "armor") {
        const int taken = std::min(n, PlayerRules::MAX_PLATES - bot.plates);
        if (taken <= 0) return;
        bot.plates += taken;
        if (taken < n) ground.put_item({.type = "armor", .n = n - taken}, thing.world_position());
        gone = true;
    } else if (item.type == "bandage") {
        gone = bot.bandages < PlayerRules::MAX_BANDAGES;
        if (gone) bot.bandages = std::min(bot.bandages + n, PlayerRules::MAX_BANDAGES);
    } else if (item.type == "lanterna") {
        gone = bot.night && once(bot.has_lantern);
    } else if (item.type == "revida") {
        gone = once(bot.has_revida);
    } else if (item.type == "seringa") {
        gone = once(bot.has_syringe);
    } else if (const GrenadeKind* grenade = WeaponData::GRENADES.find(item.type)) {
        gone = take_grenade(bot, *grenade);
    }
    if (gone) ground.take_away(thing);
}

bool BotLooting::take_grenade(BotSoldier& bot, const GrenadeKind& kind) {
    using Work = GrenadeKind::Work;
    const auto take = [&kind](int& count, std::string_view& which, int most) {
        count = std::min(count + 1, most), which = kind.id;
        return true;
    };
    switch (kind.work) {
        case Work::blast: return take(bot.frags, bot.blast_kind, 2);
        case Work::smoke: return take(bot.smokes, bot.smoke_kind, 2);
        case Work::fire: return take(bot.molotovs, bot.fire_kind, 1);
        case Work::flash: return false;
    }
    return false;
}

void BotLooting::swap_gun(BotSoldier& bot, WorldItem& thing, LootKeeper& ground) {
    const LootItem found = thing.item;
    const int rarity = rarity_of(found.id, found.rarity);
    const bool better = !bot.has_primary() || rarity > bot.rarity;
    if (swapped_ || !better || WeaponData::get_def(found.id).slot != 0) return;
    swapped_ = true;
    ProfScope prof("bots_trocar_arma");
    LootItem old;
    if (bot.has_primary())
        old = {.type = "weapon",
               .id = bot.weapon_id,
               .rarity = bot.rarity,
               .optic = bot.optic,
               .skin = bot.gun_skin};
    bot.set_weapon(found.id, found.optic, skin_for(found));
    bot.rarity = rarity;
    bot.damage_factor = bot.base_damage_mult * RARITY_DAMAGE[rarity];
    ground.take_away(thing);
    if (old) ground.put_item(old, before_walls(bot, bot.world_position() + Vec3(0.4f, 0, -0.4f)));
}

}  // namespace game
