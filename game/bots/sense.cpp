#include "game/bots/sense.h"

#include <algorithm>

#include "game/bots/bot_numbers.h"
#include "game/weapons/sight.h"

namespace game {
namespace {

using N = BotNumbers;

constexpr float kFreshShot = 0.3f;               // [s]
constexpr float kSureOfShots = 1, kSure = 1.5f;  // [s] for which a bot goes by what it knows already
constexpr float kShotAge = 2, kStepAge = 2.7f;   // [s]
constexpr float kFeltNear = 12;                  // [m] within which a bot notices an enemy behind it
constexpr float kWideAngle = 0.35f;              // cosine
constexpr float kUnderWater = 4;                 // [m]

void listen(const SenseInput& me, const Sensed& other, int who, float distance, Sense& out) {
    float& age = out.hear_age;
    const float carries = Sight::HEAR_DISTANCE * (other.flags & Sensed::SILENCED ? Sight::SILENCED : 1);
    if (distance < carries && other.shot_age < kFreshShot && age > kSureOfShots) {
        out.hear = who, age = kShotAge;
        return;
    }
    const bool steps = (other.flags & Sensed::ON_FLOOR) && !(other.flags & Sensed::CROUCHING) && age > kSure;
    if (!steps) return;
    if (me.quiet > 0) {
        if (distance < N::STEP_HEAR && other.hspd >= me.quiet) out.hear = who, age = kShotAge;
    } else if (distance < N::HEAR_STEPS && other.hspd >= N::STEP_SPEED) {
        out.hear = out.look = who, age = kStepAge;
    }
}

bool may_see(const SenseInput& me, const Sensed& other, float distance) {
    if (distance > me.best) return false;
    if (me.night && distance > me.nv && !(other.flags & Sensed::LIGHT)) return false;
    if ((other.flags & Sensed::UNDERWATER) && distance > kUnderWater) return false;
    return distance <= kFeltNear || glm::dot(me.fwd, other.pos - me.pos) / distance >= kWideAngle;
}

}  // namespace

void sense(const SenseInput& me, const std::vector<Sensed>& all, Sense& out) {
    out.seen.clear();
    out.hear = out.look = -1;
    out.hear_age = me.age;
    for (int who = 0; who < int(all.size()); ++who) {
        const Sensed& other = all[size_t(who)];
        constexpr int kNobody = Sensed::SKYDIVING | Sensed::SHIELDED;
        if (!(other.flags & Sensed::ALIVE) || (other.flags & kNobody) || other.team == me.team) continue;
        const float distance = glm::distance(me.pos, other.pos);
        listen(me, other, who, distance, out);
        if (!may_see(me, other, distance)) continue;
        const auto at = std::ranges::upper_bound(out.seen, distance, {}, &Sense::Candidate::distance);
        out.seen.insert(at, {who, distance});
    }
}

}  // namespace game
