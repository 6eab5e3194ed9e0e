/*
 * Keeps count of who may come back after a death and when, by the times that the caller passes in.
 * claim() chooses the reason, wait() starts the delay, and take_due() hands over and forgets the
 * fighters whose delay is over. set_safe() starts the span in which resurgence grants no further
 * return, though a token still does. return_spot() finds a place for the drop.
 */
#include "game/battle_royale/returns.h"

#include <algorithm>

#include "game/battle_royale/storm.h"
#include "game/shared/bot.h"
#include "game/shared/game_map.h"

namespace game {

Returns::By Returns::claim(Fighter& fallen, float time, int phase) {
    const auto safe = safe_until_.find(key(fallen));
    if (resurgence && open && (safe == safe_until_.end() || time >= safe->second)) return By::resurgence;
    // The phase is tested first, so that a token is not used up when it is too late for it.
    if (!tokens_work(phase) || !std::exchange(fallen.has_revida, false)) return By::nobody;
    return By::token;
}

void Returns::wait(Fighter& fallen, By by, float time) { waiting_[key(fallen)] = {time + RES_WAIT, by}; }
void Returns::set_safe(const Fighter& who, float time) { safe_until_[key(who)] = time + RES_SAFE_TIME; }

std::vector<Returns::Due> Returns::take_due(float time) {
    std::vector<Due> due;
    std::erase_if(waiting_, [&](const auto& it) {
        const auto& [who, wait] = it;
        if (!who) return true;
        if (time < wait.until) return false;
        const auto* bot = dynamic_cast<const BotSoldier*>(who.get());
        // A puppet is never reported as due. Its entry goes once it is alive again, or after the
        // grace: with a wait until 112 s, at 118 s.
        if (bot && bot->puppet) return who->alive || time >= wait.until + RES_PUPPET_GRACE;
        due.push_back({who, wait.by});
        return true;
    });
    return due;
}

bool Returns::closes(int phase) {
    // The exchange comes last, so that open stays true until resurgence has reached phase 3.
    return resurgence && phase >= RES_CLOSE_PHASE && std::exchange(open, false);
}

float Returns::left(const Fighter& who, float time) const {
    const auto it = waiting_.find(key(who));
    return it == waiting_.end() ? -1 : std::max(it->second.until - time, 0.0f);
}

float Returns::safe_left(const Fighter& who, float time) const {
    const auto it = safe_until_.find(key(who));
    return it == safe_until_.end() ? 0 : std::max(it->second - time, 0.0f);
}

Vec3 return_spot(const Storm& storm, const GameMap& map, Returns::By by, Rng& rng) {
    constexpr float kShore = 12, kEdge = 15;  // [m]
    const Vec3 way = from_yaw_forward(float(rng.real(0, 2 * kPi)));
    Vec3 spot(0);
    if (by == Returns::By::token) {
        const float most = map.half - kEdge;
        // The square root spreads the points evenly over the area instead of crowding them at the
        // centre.
        spot = storm.now.center + way * (0.9f * storm.now.radius * float(std::sqrt(rng.real())));
        spot = {std::clamp(spot.x, -most, most), 0, std::clamp(spot.z, -most, most)};
    } else {
        // The last circle has a radius of 0, so the present one gives the size then.
        const float next = storm.next.radius > 0 ? storm.next.radius : storm.now.radius;
        spot = storm.next.center + way * (std::min(storm.now.radius, next) * float(rng.real(0.2, 0.75)));
    }
    return flat(map.land_point(spot, kShore));
}

}  // namespace game
