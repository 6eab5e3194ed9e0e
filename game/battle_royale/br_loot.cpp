// The things of the match: strewn before it begins, offered to the player, taken, and spilled out of chests.
#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/prof.h"
#include "engine/scene/draw_ahead.h"
#include "engine/scene/graphics.h"
#include "game/battle_royale/br_mode.h"
#include "game/core/sound/combat_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/loot/chest.h"
#include "game/loot/kit.h"
#include "game/loot/loot_looks.h"
#include "game/loot/loot_tables.h"
#include "game/loot/reach.h"
#include "game/loot/spill.h"
#include "game/loot/strewing.h"
#include "game/player/player.h"
#include "game/shared/hud_calls.h"
#include "game/shared/loading.h"
#include "game/shared/match_options.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr float kReach = 3;  // [m]

bool in_reach(const Fighter& who, const Placed& thing, bool here) {
    return who.alive && !thing.freed() &&
           glm::distance(who.world_position(), thing.world_position()) <=
               kReach + (here ? 0 : GameMode::AHEAD);
}

// Things that any fighter takes, and rounds only for a gun that the fighter has.
bool takes_along(const Player& who, const LootItem& item) {
    if (item.type != "ammo") return item.type == "armor" || item.type == "bandage" || item.type == "medkit";
    return std::ranges::any_of(who.weapon->slots, [&](const std::optional<GunSlot>& gun) {
        return gun && WeaponData::get_def(gun->id).ammo == item.id;
    });
}

}  // namespace

// --- before it begins --------------------------------------------------------------------------------------

Sequence BRMode::ready_ground() {
    if (plays_here() && Graphics::has_display()) {
        const std::vector<LootItem> common = LootLooks::common_items();
        int64_t turn = Clock::microseconds();
        for (const LootItem& item : common) {
            LootLooks::warm_one(item);
            if (Clock::microseconds() - turn < WARM_UP_TIME) continue;
            co_await engine::frames();
            turn = Clock::microseconds();
        }
        co_await until([&] { return std::ranges::all_of(common, LootLooks::ready); }, 30);
        for (const LootItem& item : common) draw_ahead(LootLooks::of(item));  // or the first chest is felt
        SupplyFlights::warm();
        co_await engine::frames();
        for (const auto sound : {Sfx::chute_flutter, Sfx::chute_open, Sfx::crack, Sfx::splash,
                                 Chest::_hum_sound, CombatSounds::boom_sound, CombatSounds::tick_sound}) {
            sound();  // now, and not in the frame that needs it first
            co_await engine::frames();
        }
        co_await until([] { return left_to_draw_ahead() == 0; }, 30);
        map->road_route(Vec3(0), Vec3(10, 0, 10));
    }
}

Sequence BRMode::strew() {
    Loading::current().set_progress(0.96f, "Espalhando armas e baus");
    Strewing strewing(*map, *map->b, MatchOptions::current().bot_count, *this);
    co_await strewing._spawn_loot();
    loot_zone = strewing.loot_zone;
}

bool BRMode::loot_zone_active() const {
    return loot_zone.r > 0 && std::ranges::any_of(Chest::premiums(), [this](const Chest* it) {
               return flat_distance(it->world_position(), loot_zone.pos) < loot_zone.r;
           });
}

// --- what every machine hears of ---------------------------------------------------------------------------

WorldItem* BRMode::put_item(const LootItem& item, Vec3 place) {
    ProfScope prof("loot_novo");
    WorldItem* it = items_.spawn(*this, place, item);
    Things::current().add(*it);
    ModeEvents::current().loot_added(*it);
    return it;
}

void BRMode::take_away(WorldItem& item) {
    ModeEvents::current().loot_removed(item);
    item.free();
}

ChestBody* BRMode::put_chest(const ChestRecord& record) {
    ChestBody& chest = *items_.spawn_chest(world(), record);
    Things::current().add(chest);
    chest.opened.connect(*this, [this](ChestBody& it) { _on_chest_opened(it); });
    return &chest;
}

void BRMode::_on_chest_opened(ChestBody& chest) {
    if (asked_for_ == &chest) asked_for_ = nullptr;  // it may be filled up again
    if (!decides()) return;
    ModeEvents::current().chest_opened(chest);
    _pop_items(chest, LootTables::in_chest(chest), *this);
}

// --- asked for ---------------------------------------------------------------------------------------------

void BRMode::want_loot(Fighter& who, WorldItem& thing) {
    if (!in_reach(who, thing, &who == player)) return;
    if (&who != player) {  // that player's own machine puts it into the backpack
        const LootItem item = thing.item;
        take_away(thing);
        return ModeEvents::current().loot_given(who, item);
    }
    const LootItem left = kit::take(*player, thing.item);
    const Vec3 place = thing.world_position();
    take_away(thing);
    if (left) put_item(left, place);  // anew, so that all machines hear how much
}

static void add_start_kit(Belongings& owned) {
    owned.add({.type = "weapon", .id = "pistola", .reserve = WeaponData::get_def("pistola").reserve});
    owned.add({.type = "armor", .n = Player::START_PLATES});
}

Belongings& BRMode::belongings_of(Fighter& who) {
    const auto [owned, is_new] = belongings_.try_emplace(Ref<Fighter>(&who));
    if (is_new) add_start_kit(owned->second);
    return owned->second;
}

bool BRMode::lets_go(Fighter& who, const LootItem& item) {
    const bool fires = item.type == "rocket";
    return !knows_belongings_ ||
           belongings_of(who).take(fires ? LootItem{.type = "ammo", .id = "foguete", .n = 1} : item);
}

bool BRMode::may_hold(Fighter& who, std::string_view weapon) {
    return !knows_belongings_ || WeaponData::get_def(weapon).slot > 1 || belongings_of(who).has_gun(weapon);
}

std::optional<Kits::Remedies> BRMode::remedies(Fighter& who) {
    if (!knows_belongings_) return {};
    const Belongings& owned = belongings_of(who);
    return Remedies{owned.count("bandage"), owned.count("medkit"), owned.count("plate"),
                    owned.count("seringa")};
}

// Things that were just taken may still be on their way to the player, so everything given before still counts.
void BRMode::report_death(Fighter& victim, const Death& told) {
    Belongings& owned = belongings_of(victim);
    Death death = told;
    death.comes_back &= resurgence || !knows_belongings_ || owned.take({.type = "revida"});
    GameMode::report_death(victim, death);
    add_start_kit(owned);
    if (resurgence)
        for (const std::string_view rifle : Returns::RES_RIFLES)
            owned.add({.type = "weapon", .id = std::string(rifle), .reserve = Returns::RES_LAST_AMMO});
}

void BRMode::want_chest(Fighter& who, ChestBody& chest) {
    if (!chest.is_open && !chest.falling() && in_reach(who, chest, &who == player)) chest.open();
}

void BRMode::take_given(const LootItem& item) {
    if (const LootItem left = kit::take(*player, item))
        Host::current().drop_item(*player, left, player->feet());
}

// --- offered -----------------------------------------------------------------------------------------------

void BRMode::_player_take(Placed& thing) {
    if (auto* chest = dynamic_cast<ChestBody*>(&thing)) {
        if (!chest->is_open && asked_for_ != chest) contract_step("baus");
        asked_for_ = chest;
        return Host::current().want_chest(*player, *chest);
    }
    auto& item = dynamic_cast<WorldItem&>(thing);
    if (kit::can_take(*player, item.item)) return Host::current().want_loot(*player, item);
    HudCalls::current().pickup_flash("Mochila cheia", {1, 0.4f, 0.35f});
}

// Simple goods at the player's feet need no key. What the player has dropped stays where it is.
void BRMode::pick_up(float dt) {
    constexpr float kEvery = 0.1f, kAgain = 1;  // [s]
    constexpr size_t kForgets = 300;            // things
    pick_up_in_ -= dt;
    if (pick_up_in_ > 0) return;
    pick_up_in_ = kEvery;
    if (not_before_.size() > kForgets) not_before_.clear();
    if (!player->alive || player->downed || player->is_skydiving() || player->vehicle) return;
    for (WorldItem* it : items_.near(player->feet(), AUTO_PICK_R)) {
        const float up = std::abs(it->world_position().y - player->feet().y);
        if (up > AUTO_PICK_R || it->item.largado || !takes_along(*player, it->item)) continue;
        float& next = not_before_[Ref<Placed>(it)];
        if (match_time < next || !kit::can_take(*player, it->item)) continue;
        next = match_time + kAgain;
        _player_take(*it);
    }
}

// Nobody flees through a door whose key swaps two guns instead.
bool BRMode::offers_thing(float dt) {
    constexpr float kEvery = 0.08f;  // [s]
    if (player->vehicle_just_changed()) return false;
    offer_in_ -= dt;
    if (offer_in_ <= 0 || !offered_ || offered_->freed()) {
        offer_in_ = kEvery;
        offered_ = nearest_interactable(*player);
    }
    if (!offered_) return false;
    if (adds_nothing(*player, *offered_) && offers_usable(dt, InteractPrompt::Offers::looked_at)) return true;
    HudCalls::current().interact_text = interact_label(*player, *offered_);
    if (player->_just("interact") && player->can_act()) {
        _player_take(*offered_);
        offered_ = nullptr;
    }
    return true;
}

void BRMode::frame(float dt) {
    ProfScope prof("modo_quadro");
    LootLooks::warm_step();
    const bool playing = state == State::PLAYING && plays_here() && HudCalls::present();
    if (playing) pick_up(dt);
    if (!playing || !offers_thing(dt)) GameMode::frame(dt);
}

}  // namespace game
