// What lies about at the start, and who takes it.
#include <algorithm>

#include "game/battle_royale/br_mode.h"
#include "game/loot/kit.h"
#include "game/player/player.h"
#include "game/shared/hud_calls.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

constexpr float kReach = 2.6f, kBotReach = 1.8f, kLate = 1.5f;  // [m]; the last that others may be ahead

}  // namespace

void BRMode::strew() {
    Rng& rng = game().fx_rng;
    auto gun = [&]() -> LootItem {
        const auto& guns = WeaponData::PRIMARIES;
        const std::string_view id = guns[rng.u32() % std::size(guns)];
        return {.type = "weapon",
                .id = std::string(id),
                .ammo = WeaponData::get_def(id).mag,
                .reserve = 2 * WeaponData::get_def(id).mag};
    };
    const MapSpots& spots = *built().b.spots;
    for (const ChestSpot& spot : spots.chest_spots) _drop(gun(), spot.pos + Vec3(0, 0.2f, 0));
    for (const GroundLootSpot& spot : spots.ground_loot_spots)
        _drop(spot.kind == "arma"   ? gun()
              : spot.kind == "cura" ? LootItem{.type = "bandage"}
                                    : LootItem{.type = "armor"},
              spot.pos);
}

// Each bot once in a few steps.
void BRMode::let_bots_take() {
    constexpr size_t kSlices = 18;
    slice_ = (slice_ + 1) % kSlices;
    for (size_t i = slice_; i < combatants.size(); i += kSlices) {
        auto* bot = dynamic_cast<BotSoldier*>(combatants[i].get());
        if (!bot || !bot->alive || bot->puppet || bot->is_skydiving()) continue;
        for (WorldItem* it : items_.near(bot->world_position(), kBotReach)) {
            const bool primary = it->item.type == "weapon" && WeaponData::get_def(it->item.id).slot == 0;
            if (primary && !bot->has_primary())
                bot->set_weapon(it->item.id, it->item.optic, it->item.skin);
            else if (it->item.type == "armor" && bot->plates < Player::MAX_PLATES)
                ++bot->plates;
            else if (it->item.type == "bandage" && bot->bandages < Player::MAX_BANDAGES)
                ++bot->bandages;
            else
                continue;
            remove_loot(*it);
        }
    }
}

void BRMode::remove_loot(WorldItem& item) {
    ModeEvents::current().loot_removed(item);
    item.free();
}

void BRMode::want_loot(Fighter& who, WorldItem& it) {
    const float reach = &who == player ? kReach : kReach + kLate;
    if (!who.alive || it.freed() || glm::distance(who.world_position(), it.world_position()) > reach) return;
    const LootItem item = it.item;
    remove_loot(it);
    ModeEvents::current().loot_given(who, item);
}

void BRMode::take_given(const LootItem& item) {
    if (const LootItem left = kit::take(*player, item)) kit::drop(*player, left);
}

void BRMode::frame(float dt) {
    WorldItem* nearest = nullptr;
    if (state == State::PLAYING && plays_here() && player->alive && !player->downed &&
        !player->is_skydiving() && !player->vehicle) {
        float least = kReach;
        for (WorldItem* it : items_.near(player->feet(), kReach))
            if (const float away = glm::distance(it->world_position(), player->feet()); away < least)
                least = away, nearest = it;
    }
    if (!nearest) return GameMode::frame(dt);
    const bool room = kit::can_take(*player, nearest->item);
    HudCalls::current().interact_text =
        (room ? "[F] Pegar " : "") + nearest->label() + (room ? "" : " (mochila cheia)");
    if (room && player->_just("interact") && player->can_act()) Host::current().want_loot(*player, *nearest);
}

}  // namespace game
