// What bots ask of the fire and of the match: where it is safe, and where to go.
#include <algorithm>

#include "game/battle_royale/br_mode.h"
#include "game/core/tables/weapon_data.h"
#include "game/loot/chest.h"

namespace game {
namespace {

Vec3 near_by(Rng& rng, Vec3 place, double reach) {  // at most `reach` metres away
    const float x = float(rng.real(-reach, reach)), z = float(rng.real(-reach, reach));
    return place + Vec3(x, 0, z);
}

}  // namespace

std::optional<StormView> BRMode::storm() const {
    return StormView{storm_->now.center, storm_->now.radius, view_.next.look};
}

// Where the next metres bring the bot no nearer, there is water or a wall: then it is sent the whole way round.
Vec3 BRMode::pace_toward(Vec3 from, Vec3 to) const {
    const Vec3 way = flat(to - from);
    const float away = glm::length(way);
    if (away <= PACE) return navigation.nav_closest(to);
    const Vec3 next = navigation.nav_closest(from + way * (PACE / away));
    return away - flat_distance(next, to) > 0.4f * PACE ? next : navigation.nav_closest(to);
}

Vec3 BRMode::fire_way_out(Vec3 from) {
    return pace_toward(from, storm_->next.any_point(game().fx_rng, 0.5f));
}

Vec3 BRMode::keep_out_of_fire(Vec3 goal) const {
    return storm_->is_clear(goal) ? goal : navigation.nav_closest(storm_->edge_toward(goal));
}

// Most of the bots nearby go there, and fight for it. Some roofs have no way up, so bots stop trying after a while.
std::optional<Vec3> BRMode::crate_to_reach(const Fighter& who) {
    constexpr float kReach = 120;  // [m]
    constexpr double kTempted = 0.6;
    constexpr int kTries = 6;
    const Vec3 here = who.world_position();
    const ChestBody* crate = open_supply_near(here);
    if (!crate || glm::distance(crate->world_position(), here) > kReach || game().fx_rng.real() >= kTempted)
        return {};
    std::vector<Vec3>& sought = sought_[Ref<Fighter>(const_cast<Fighter*>(&who))];
    const Vec3 there = crate->world_position();
    if (std::ranges::count(sought, there) >= kTries) return {};
    sought.push_back(there);
    return pace_toward(here, there);
}

// A gun for a bot that has none, also out of a chest, and a light for one that needs it. No bot goes twice where no
// way leads.
std::optional<Vec3> BRMode::thing_to_fetch(const BotSoldier& bot) {
    constexpr float kForGun = 70, kForLight = 60, kSafe = 10;  // [m]
    constexpr int kGunsUntil = 1, kLightsUntil = 2;            // phases
    constexpr double kWantsLight = 0.6;
    const Vec3 here = bot.world_position();
    const bool gun = !bot.has_primary() && storm_->phase <= kGunsUntil;
    const bool light = !gun && bot.night && !bot.has_lantern && storm_->phase <= kLightsUntil &&
                       game().fx_rng.real() < kWantsLight;
    if (!gun && !light) return {};
    std::vector<Vec3>& sought = sought_[Ref<Fighter>(const_cast<BotSoldier*>(&bot))];
    std::optional<Vec3> nearest;
    float least = gun ? kForGun : kForLight;
    auto look_at = [&](const Placed& thing) {
        const Vec3 there = thing.world_position();
        const float away = glm::distance(there, here);
        if (away < least && std::ranges::find(sought, there) == sought.end() && off_lairs(there) == there)
            least = away, nearest = there;
    };
    for (const WorldItem* it : items_.near(here, least)) {
        const LootItem& item = it->item;
        const bool wanted =
            gun ? item.type == "weapon" && WeaponData::get_def(item.id).slot == 0 : item.type == "lanterna";
        if (wanted && is_safe(it->world_position(), kSafe)) look_at(*it);
    }
    if (gun)
        for (const Chest* it : Chest::closed())
            if (!it->falling()) look_at(*it);
    if (nearest) sought.push_back(*nearest);
    return nearest || !gun ? nearest : place_to_search(here, sought);
}

// Nothing lies near: on to the nearest place that has a name, and from there to the next.
std::optional<Vec3> BRMode::place_to_search(Vec3 here, std::vector<Vec3>& sought) const {
    constexpr float kThere = 25;  // [m]
    std::optional<Vec3> nearest;
    float least = kInfinity;
    for (const MapPlace& place : places_) {
        const float away = flat_distance(place.pos, here);
        if (away >= least || !is_safe(place.pos) || std::ranges::find(sought, place.pos) != sought.end())
            continue;
        if (away < kThere)
            sought.push_back(place.pos);
        else
            least = away, nearest = place.pos;
    }
    return nearest ? std::optional(pace_toward(here, *nearest)) : std::nullopt;
}

ObjectiveSpot BRMode::get_objective_spot(const Fighter& who) {
    constexpr float kSafe = 25, kLeast = 3;  // [m]
    constexpr double kCrouch = 0.3;
    Rng& rng = game().fx_rng;
    const Vec3 here = who.world_position();
    const auto* bot = dynamic_cast<const BotSoldier*>(&who);
    if (const std::optional<Vec3> crate = crate_to_reach(who)) return {*crate, false};
    if (const std::optional<Vec3> thing = bot ? thing_to_fetch(*bot) : std::nullopt) return {*thing, false};
    const bool safe = is_safe(here, kSafe);
    if (storm_->phase < 0 && safe) {
        const Vec3 to = navigation.nav_closest(off_lairs(near_by(rng, here, 30)));
        return {to, rng.real() < kCrouch};
    }
    const Storm::Circle inner{storm_->next.center, std::max(0.75f * storm_->next.radius, kLeast)};
    Vec3 to = inner.any_point(rng);
    if (safe && rng.real() < 0.5) to = near_by(rng, here, 12);
    return {off_lairs(pace_toward(here, to)), rng.real() < kCrouch};
}

}  // namespace game
