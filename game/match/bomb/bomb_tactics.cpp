/*
 * Gives bots of a bomb round their plans and turns a plan into a place to go. begin_round empties
 * the state of the last round and has _plan_bots draw a site and a way for attackers and a post
 * for defenders. Later get_objective_spot is asked for a bot: it picks a branch by phase and side,
 * falls back to the centre of the bot's site, and moves the result onto the navigation mesh.
 * Places are drawn at random in most branches, so the same question can get different answers.
 */
#include "game/match/bomb/bomb_tactics.h"

#include "engine/physics/physics.h"
#include "game/bots/bot_numbers.h"
#include "game/maps/played/bomb_map.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/shared/bodies.h"

namespace game {
namespace {

constexpr int kTries = 6;  // for a place round the charge

Rng& dice() { return Game::current().fx_rng; }

// The list must not be empty, or the upper end of the draw would be -1; callers that draw from
// holds() test for that first. The result refers into the list and lives as long as it does.
template <class List>
const auto& any_of(const List& list) {
    return list[size_t(dice().whole(0, int(list.size()) - 1))];
}

const std::string kSites[] = {"A", "B"};
const std::string& any_site() { return kSites[dice().real() < 0.5 ? 0 : 1]; }

}  // namespace

// A name other than "A" gives "A", so "B" leads to "A" and "A" to "B".
const std::string& BombTactics::other_site(const std::string& site) { return kSites[site == "A" ? 1 : 0]; }

void BombTactics::begin_round() {
    // Must be empty before _plan_bots runs: an empty map is its sign to draw a new target site,
    // and plans left from the last round would push defenders away from places that are free now.
    _plans.clear();
    _bot_action.clear();
    _pushed.clear();
    _deaths.clear();
    _switched = _rotated = _bomb_smoked = false;
    _plan_bots();
}

// --- the plans ---------------------------------------------------------------------------------------------

// Attackers go to one site by its ways; the last of them may try the other. Two defenders to each site, and one to
// the middle.
void BombTactics::_plan_bots() {
    constexpr double kSplits = 0.3;
    // A planning in mid-round finds plans here and keeps the target, so the team doesn't turn
    // round because one bot lacked a plan. After the plant the site is settled too.
    if (_plans.empty() && mode_.round().phase != "plantada") _target_site = any_site();
    std::vector<BotSoldier*> attackers, defenders;
    for (BotSoldier* bot : mode_.own_bots()) (mode_.is_attacker(*bot) ? attackers : defenders).push_back(bot);
    for (BotSoldier* bot : attackers) {
        // The carrier is kept out of the split, so the charge goes where most of the team goes. If
        // the carrier is last in the list, nobody splits off.
        const bool last = bot == attackers.back() && mode_.carrier() != bot;
        const std::string site = last && dice().real() < kSplits ? other_site(_target_site) : _target_site;
        _plans[bot->id()] = {site, any_of(mode_.plan().routes.at(site))};
    }
    std::vector<std::string> areas{"A", "A", "B", "B", "meio"};
    // Shuffled so that chance decides who gets which area, and which areas stay open when there
    // are fewer than five defenders. A sixth would begin the list again, as 5 % 5 is 0.
    dice().shuffle(areas);
    for (size_t i = 0; i < defenders.size(); ++i) {
        std::string area = areas[i % areas.size()];
        // The map may name no places for an area, such as the middle. Defenders with an even
        // number then go to A, the others to B.
        if (holds(area).empty()) area = kSites[i % 2];
        // "meio" is an area but no site, and the plan's site is later looked up among sites and
        // ways. A defender of the middle therefore gets one of the two by lot.
        Plan plan{.site = area == "meio" ? any_site() : area};
        // Posted before its plan is stored, and stored before the next defender is posted: in a
        // fresh round a defender doesn't count itself, but does count those placed earlier.
        post(plan, area);
        _plans[defenders[i]->id()] = plan;
    }
}

// What a defender who crouches in a place sees of each way to a site: where an attacker comes into sight, and not
// too near.
std::vector<Vec3> BombTactics::outlook(Vec3 place, const std::string& site) const {
    constexpr float kNear = 8, kFar = 45, kChest = shape_of(Posture::stands).chest,
                    kEyes = shape_of(Posture::crouches).eyes;  // [m]
    PhysicsWorld& world = PhysicsWorld::of_current();
    std::vector<Vec3> seen;
    // On a map of another kind there are no ways to look at; the empty result leaves post() with
    // the first place it drew and nothing to watch.
    const auto* map = dynamic_cast<const BombMap*>(mode_.map.get());
    if (!map) return seen;
    // Gives at most one point for a way, looking at every second one from its start. With
    // distances of 50, 40 (behind a wall) and 30 m (open) the third is taken; with 50 and then 6 m
    // the way gives nothing, because the attacker would be too near before being seen.
    for (const std::vector<Vec3>& way : map->ways(site))
        for (size_t i = 0; i < way.size(); i += 2) {
            const float far = glm::distance(way[i], place);
            if (far < kNear) break;
            // The ray runs from crouching eyes to a standing chest, so low cover that hides the
            // defender's body doesn't count as blocking the view.
            if (far > kFar ||
                world.ray(place + kUp * kEyes, way[i] + kUp * kChest, {.mask = collision::world}))
                continue;
            seen.push_back(way[i]);
            break;
        }
    return seen;
}

// Of the places in an area a defender takes the one that sees best what the others don't watch yet.
void BombTactics::post(Plan& plan, const std::string& area) const {
    constexpr int kPlaces = 10;
    constexpr float kApart = 2.5f, kSame = 6, kGood = 22;  // [m]
    float most = -kInfinity;
    // Ten draws, in which a place can come up again. For an area without places the loop doesn't
    // start, spot stays kNowhere, and get_objective_spot sends the bot to the centre of its site.
    for (int i = 0; i < kPlaces && !holds(area).empty(); ++i) {
        const Vec3 place = Navigation::current().nav_closest(any_of(holds(area)));
        // The first place drawn is kept in case no place sees any way; a score below replaces it.
        if (!somewhere(plan.spot)) plan.spot = place;
        float crowd = 0;
        for (const auto& [who, other] : _plans) crowd += glm::distance(other.spot, place) < kApart;
        for (const Vec3 comes : outlook(place, plan.site)) {
            float watched = 0;
            for (const auto& [who, other] : _plans) watched += glm::distance(other.watch, comes) < kSame;
            // Distance counts up to 22 m: 11 m gives 0.5, 33 m gives 1. Someone watching the same
            // point takes off 0.4, and someone within 2.5 m takes off 1, as much as distance can
            // ever earn. Thus 11 m with one other watcher gives 0.1, plus up to 0.3 by chance,
            // which varies the choice between places of similar worth.
            const float score = std::min(glm::distance(place, comes) / kGood, 1.0f) - 0.4f * watched - crowd +
                                0.3f * float(dice().real());
            if (score > most) most = score, plan.spot = place, plan.watch = comes;
        }
    }
}

// A bot without a plan counts as going to the attackers' target. The reference can point into
// _plans, so don't keep it across a new planning.
const std::string& BombTactics::site_of(const Fighter& bot) const {
    const auto plan = _plans.find(bot.id());
    return plan == _plans.end() ? _target_site : plan->second.site;
}

const std::vector<Vec3>& BombTactics::holds(const std::string& area) const {
    // Static, because the function returns a reference that must outlive the call.
    static const std::vector<Vec3> none;
    const auto it = mode_.plan().holds.find(area);
    return it == mode_.plan().holds.end() ? none : it->second;
}

Vec3 BombTactics::hold_point(const std::string& area, Vec3 otherwise) const {
    return holds(area).empty() ? otherwise : any_of(holds(area));
}

// The site must be one of the plan's, as at() throws for an unknown name.
Vec3 BombTactics::center(const std::string& site) const { return mode_.plan().sites.at(site).center; }

// --- where they lead ---------------------------------------------------------------------------------------

ObjectiveSpot BombTactics::get_objective_spot(const Fighter& bot) {
    // One bot without a plan, such as one that joined late, has the whole team planned again,
    // which puts routes back to their first waypoint.
    if (!_plans.contains(bot.id())) _plan_bots();
    const Plan& plan = _plans[bot.id()];
    const bool planted = mode_.round().phase == "plantada", attacks = mode_.is_attacker(bot);
    ObjectiveSpot spot = planted && attacks ? spot_at_charge(bot, 3, 14)
                         : planted          ? defuser_spot(bot)
                         : attacks          ? attacker_spot(bot, plan)
                                            : ObjectiveSpot{plan.spot, true};
    // Comes before the navigation lookup, so that the centre is moved onto walkable ground as
    // well.
    if (!somewhere(spot.pos)) spot.pos = center(site_of(bot));
    spot.pos = Navigation::current().nav_closest(spot.pos);
    return spot;
}

ObjectiveSpot BombTactics::attacker_spot(const Fighter& bot, const Plan& plan) {
    const BombView& round = mode_.round();
    // A charge on the ground goes before the route, but just for the nearest attacker; the others
    // carry on with their plans.
    if (round.bomb_state == "chao" && closest_attacker() == &bot) {
        const Vec3 danger = _bomb_danger();
        // The bot is warned before it walks to where a teammate may have been shot. The call goes
        // through closest_attacker() because `bot` is const here.
        if (somewhere(danger)) closest_attacker()->alert(danger);
        return {round.bomb_pos, false};
    }
    if (plan.on_way()) return {mode_.plan().waypoints.at(plan.route[plan.stage]), false};
    const bool carries = round.bomb_carrier == &bot;
    const auto& places = holds(plan.site);
    if (places.empty()) return {center(plan.site), !carries};
    // Uses no dice, so the bot gets the same place at each request in a round and moves on by one
    // in the next. Bot 7 in round 3 with five places takes number 0, in round 4 number 1.
    const Vec3 place = places[(bot.id() + uint64_t(round.round_no)) % places.size()];
    // Some places only look at the site, and no bot could plant there.
    if (carries && !mode_.is_in_zone(place)) return {center(plan.site), false};
    return {place, !carries};
}

ObjectiveSpot BombTactics::spot_at_charge(const Fighter& bot, float nearest, float farthest) {
    const Vec3 charge = mode_.round().bomb_pos;
    // If the site has no places, hold_point returns the charge itself, whose distance of 0 fails
    // the test, and the loop runs out to the fallback below.
    for (int i = 0; i < kTries; ++i) {
        const Vec3 place = hold_point(mode_.round().bomb_site, charge);
        const float away = glm::distance(place, charge);
        if (away > nearest && away < farthest) return {place, true};
    }
    return {charge, mode_.is_attacker(bot)};
}

// One defuses, the others watch over it; a bot that would come too late saves its gun.
ObjectiveSpot BombTactics::defuser_spot(const Fighter& bot) {
    const Vec3 charge = mode_.round().bomb_pos;
    const float way = glm::distance(bot.world_position(), charge);
    // phase_t is the time left. With 5 s to defuse and 4 s to walk the bot gives up below 8.5 s;
    // the half second lets it try when it is just short by this estimate. Tested before the choice
    // of the defuser, so that one gives up as well.
    if (mode_.round().phase_t < _defuse_need(bot) + way / BotNumbers::RUN_SPEED - 0.5f)
        return {mode_._side_spawns(bot.team).front(), false};
    if (_defuser() == &bot) return {charge, false};
    return spot_at_charge(bot, 4, 16);
}

// Steps near the fight are heard.
bool BombTactics::bot_sneak(const Fighter& bot) const {
    const BombView& round = mode_.round();
    if (round.phase == "jogo" && mode_.is_attacker(bot)) {
        // Attackers sneak in a ring from 9 to 26 m round their site while at least 35 s are left;
        // with less time they run.
        const float way = glm::distance(bot.world_position(), center(site_of(bot)));
        return round.phase_t >= 35 && way > 9 && way < 26;
    }
    if (round.phase != "plantada" || mode_.is_attacker(bot)) return false;
    const float way = glm::distance(bot.world_position(), round.bomb_pos);
    // Reckons with a slow 2 m/s and 6 s to spare: with 5 s to defuse and 10 m to go, the bot
    // sneaks while more than 16 s are left.
    return way > 5 && way < 22 && round.phase_t > _defuse_need(bot) + way / 2 + 6;
}

}  // namespace game
