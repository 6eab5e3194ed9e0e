/*
 * Runs a deathmatch round the chests of one place and moves it to another on request. ready_ground
 * runs at the start and again from go_to; it settles which place is current and rewrites the map's
 * spawns before the base mode goes on. Spawns and objectives both come from the chests of now_, a
 * pointer into places_, so that vector must not change once now_ is set.
 */
#include "tools/worlds/played/place_fight.h"

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/battle_royale/br_mode.h"
#include "game/shared/makers.h"
#include "game/shared/navigation.h"
#include "game/worldkit/builder/map_builder.h"

using namespace game;

void PlaceFight::prepare() {
    TdmMode::prepare();
    map = Makers::current().map("ilha");
    content = "br";
    world_seed = BRMode::MAP_SEED;  // the same world, with what was kept of it
    ground = {.kept_as = printf_text("%s_br", to_lower(map->map_name)),
              .merge = BRMode::MERGE_CELL,
              .merge_bodies = BRMode::MERGE_BODIES,
              .nav_cell = nav::COARSE_CELL};
    // Stands in only until choose_spots clears the list.
    map->spawns = {Vec3(0)};
    map->spawn_max_y = kInfinity;
}

Sequence PlaceFight::ready_ground() {
    // Gathered once only: a second filling would leave now_ and the caller's pointers dangling.
    if (places_.empty()) gather_places();
    if (!now_) now_ = first_.empty() ? &places_.front() : find(first_);
    if (!now_) now_ = &places_.front();
    choose_spots(*now_);
    co_await TdmMode::ready_ground();
}

// A chest belongs to the place whose edge is nearest.
void PlaceFight::gather_places() {
    // Small places take part in the search for the nearest one, so a lone house's chest is dropped
    // and not given to a neighbour.
    const std::vector<MapPlace> all = map->all_places();
    for (const MapPlace& place : all)
        if (place.r > 12) places_.push_back({place, {}});  // no lone houses
    for (const ChestSpot& chest : map->b->spots->chest_spots) {
        constexpr float kFarthest = 160;  // [m]
        // Negative inside the place's circle.
        auto away = [&](const MapPlace& it) { return flat_distance(it.pos, chest.pos) - it.r; };
        const MapPlace& nearest = *std::ranges::min_element(all, {}, away);
        const auto place =
            std::ranges::find(places_, nearest.name, [](const Place& it) { return it.at.name; });
        if (place != places_.end() && away(nearest) < kFarthest) place->chests.push_back(chest);
    }
    std::erase_if(places_, [](const Place& it) { return it.chests.empty(); });
}

// The first match in the order of places_, or null; the pointer leads into that vector.
const PlaceFight::Place* PlaceFight::find(std::string_view name) const {
    const auto it =
        std::ranges::find_if(places_, [&](const Place& it) { return it.at.name.starts_with(name); });
    return it == places_.end() ? nullptr : &*it;
}

void PlaceFight::choose_spots(const Place& place) {
    map->pois.clear();  // or all would turn round every 18 seconds
    map->spawns.clear();
    for (const ChestSpot& chest : place.chests)
        for (int i = 0; i < 6; ++i) {
            // Six directions 60 degrees apart, by turns 36 m and 18 m from the chest.
            const Vec3 p = chest.pos + from_yaw_front(float(i) * kPi / 3) * (i % 2 ? 18.0f : 36.0f);
            const Vec3 open(p.x, map->terrain_height(p), p.z);
            constexpr float kWades = -2.2f;  // [m]
            // Searched at the chest's height, so that a deck over deep water can serve where the
            // terrain lies too low.
            const Vec3 deck = Navigation::current().nav_closest(Vec3(p.x, chest.pos.y, p.z));
            if (open.y > kWades)
                map->spawns.push_back(open);
            else if (flat_distance(deck, p) < 1.5f && deck.y > kWades)
                map->spawns.push_back(deck);
        }
    if (map->spawns.empty()) map->spawns.push_back(Navigation::current().nav_closest(place.chests[0].pos));
}

ObjectiveSpot PlaceFight::get_objective_spot(const Fighter&) {
    const std::vector<ChestSpot>& chests = now_->chests;
    const ChestSpot& chest = chests[size_t(game().fx_rng.whole(0, int(chests.size()) - 1))];
    return {Navigation::current().nav_closest(chest.pos), false};
}

// The place must be an element of places(), as its address is kept.
void PlaceFight::go_to(const Place& place) {
    now_ = &place;
    run(*this, ready_ground());
    time_left = TIME_LIMIT;
    ++zone_version;
    for (const Ref<Fighter>& one : combatants)
        if (auto* bot = dynamic_cast<BotSoldier*>(one.get())) {
            // Only bots start anew; other combatants keep their score and position.
            bot->kills = bot->deaths = 0;
            respawn_bot(*bot);
        }
}
