// Which enemies a bot sees and hears, and which of them it fights.
#include <algorithm>

#include "game/bots/bot.h"
#include "game/shared/luck.h"
#include "game/shared/mode.h"
#include "game/weapons/sight.h"

namespace game {

float Bot::_view_dist() const {
    if (!has_primary()) return std::min(VIEW_DISTANCE, habits().pistol_view);
    return VIEW_DISTANCE * (is_sniper() ? 1.4f : 1);
}

float Bot::_night_view() const { return NIGHT_VIEW * habits().night_view; }

SenseInput Bot::sense_input() const {
    return {.pos = feet(),
            .fwd = forward(),
            .team = team,
            .best = _view_dist(),
            .night = night,
            .nv = _night_view(),
            .age = since_threat(),
            .quiet = Mode::current().quiet_speed};
}

void Bot::blind(float seconds) {
    if (puppet) return;
    eyes_.blind_until = std::max(eyes_.blind_until, time + seconds);
    _target = nullptr;
    eyes_.track_time = 0;
}

void Bot::_update_target(const Sense& sensed) {
    keep_or_lose_target();
    const Vec3 faced = forward();
    hear(sensed);
    const auto& all = Mode::current().combatants;
    int rays = 0;
    for (const Sense::Candidate& it : sensed.seen) {
        Fighter* other = all[size_t(it.who)].get();
        if (!other || !other->alive) continue;
        if (++rays > MAX_SIGHT_RAYS) break;
        if (!_can_see(*other)) continue;
        if (_target != other && clearly_nearer(it.distance)) take_target(*other, faced);
        break;
    }
    if (_target) threat_ = {_target->world_position(), time};
}

// Between two enemies about equally far a bot would look to and fro, and shoot at neither.
bool Bot::clearly_nearer(float distance) const {
    constexpr float kClearly = 0.8f;
    return !_target || distance < kClearly * glm::distance(_target->world_position(), feet());
}

// An enemy that gets out of sight is thought to run on for a moment: the better the bot, the farther.
void Bot::keep_or_lose_target() {
    if (!_target || (_target->alive && !_target->is_skydiving() && _can_see(*_target))) return;
    eyes_.lost_target = _target;
    eyes_.lost_at = time;
    if (_target->alive) threat_.pos += flat(_target->velocity) * lerp(0.3f, 0.9f, skill);
    _target = nullptr;
}

void Bot::hear(const Sense& sensed) {
    const auto& all = Mode::current().combatants;
    auto named = [&](int who) {
        return who >= 0 && who < int(all.size()) ? all[size_t(who)].get() : nullptr;
    };
    if (const Fighter* heard = named(sensed.hear))
        threat_ = {heard->world_position(), time - sensed.hear_age};
    if (const Fighter* near = named(sensed.look))
        eyes_.look_pos = near->world_position(), eyes_.look_until = time + 1.2f;
}

void Bot::take_target(Fighter& best, Vec3 faced) {
    constexpr float kStraightAhead = 0.96f;  // cosine
    const bool had_none = !_target;
    float reaction = had_none ? lerp(0.75f, 0.3f, skill) + luck(0, 0.2f) : 0.2f;
    reaction *= habits().reaction;
    if (eyes_.lost_target == &best && time - eyes_.lost_at < 2) reaction = std::min(reaction, 0.12f);
    const Vec3 way = normalise(best.world_position() - feet());
    if (glm::dot(faced, way) > kStraightAhead) reaction *= lerp(0.85f, 0.55f, skill);
    aim_at(best, reaction);
    if (had_none) _call_out();
}

void Bot::aim_at(Fighter& it, float reaction) {
    const bool had_none = !_target;
    _target = &it;
    eyes_.track_time = 0;
    eyes_.reaction = reaction;
    if (had_none) drop_reload();
}

// --- sight -------------------------------------------------------------------------------------------------

bool Bot::_can_see(const Fighter& other) const {
    return time >= eyes_.blind_until && Sight::sees(*this, other);
}

}  // namespace game
