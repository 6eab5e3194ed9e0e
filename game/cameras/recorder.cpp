#include "game/cameras/recorder.h"

#include <algorithm>

#include "game/cameras/watched_hands.h"
#include "game/shared/mode.h"

namespace game {

Moment Moment::of(const Fighter& who, float at) {
    return {at, who.world_position(), yaw_of(who), aim_pitch(who), shown_doing(who), who.vehicle};
}

void Recorder::step(float dt) {
    rec_time += dt;
    since_last_ += dt;
    if (since_last_ + kCountdownEnd < 1.0f / REC_HZ) return;
    since_last_ = 0;
    for (const Ref<Fighter>& one : Mode::current().combatants) {
        if (!one || !one->alive) continue;
        History& history = history_[one->id()];
        history.push_back(Moment::of(*one, rec_time));
        if (history.size() > MOST) history.pop_front();
    }
}

History Recorder::until_now(const Object& who) const {
    const auto known = history_.find(who.id());
    if (known == history_.end()) return {};
    History history = known->second;
    if (const auto* fighter = dynamic_cast<const Fighter*>(&who))
        history.push_back(Moment::of(*fighter, now()));
    if (history.size() > MOST) history.pop_front();
    return history;
}

void Recorder::go_on(const Object& who, History& history) const {
    const auto known = history_.find(who.id());
    if (known == history_.end() || history.empty()) return;
    const float end = history.back().at;
    std::ranges::copy_if(known->second, std::back_inserter(history),
                         [end](const Moment& it) { return it.at > end; });
}

std::optional<Moment> Recorder::_sample(const History& history, float t) {
    // [s, m] after which the fighter was dead meanwhile, or was put somewhere else
    constexpr float kGap = 0.3f, kJump = 4;
    if (history.empty()) return {};
    const auto next = std::ranges::lower_bound(history, t, {}, &Moment::at);
    if (next == history.begin()) return history.front();
    if (next == history.end()) return history.back();
    const Moment &a = *std::prev(next), &b = *next;
    Moment it = b;
    if (b.at - a.at > kGap || glm::distance(a.feet, b.feet) > kJump) return it;
    const float k = clamp01((t - a.at) / std::max(b.at - a.at, 0.001f));
    it.at = t;
    it.feet = lerp(a.feet, b.feet, k);
    it.yaw = angle_blend(a.yaw, b.yaw, k);
    it.pitch = lerp(a.pitch, b.pitch, k);
    return it;
}

}  // namespace game
