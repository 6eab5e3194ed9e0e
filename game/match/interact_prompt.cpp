#include "game/match/interact_prompt.h"

#include <algorithm>

#include "engine/tree/game.h"
#include "game/player/player.h"
#include "game/shared/collision.h"
#include "game/shared/hud_calls.h"
#include "game/shared/usable.h"
#include "game/worldkit/zipline.h"

namespace game {

static const Body* in_crosshair(const Player& player) {
    constexpr float kSight = 5;  // [m]
    const Transform eye = player.camera->world();
    return PhysicsWorld::of_current()
        .ray(eye.origin, eye.origin - kSight * normalise(eye.basis[2]),
             {.mask = collision::world | collision::doors, .self = &player})
        .body;
}

bool InteractPrompt::_process_usables(Player& player, float dt, Offers offers) {
    std::string& text = HudCalls::current().interact_text;
    if (player.vehicle) return text.clear(), false;
    if (player.vehicle_just_changed()) return false;

    _usable_slice(player);
    choose_in_ -= dt;
    const bool chose_otherwise = std::exchange(chose_, offers) != offers;
    if (choose_in_ <= 0 || chose_otherwise || (near_.id() && !near_)) {
        choose_in_ = CHOOSE_EVERY;
        near_ = _usable_closest(player, offers);
    }
    auto* usable = dynamic_cast<Usable*>(near_.get());
    if (!usable) {
        if (offers == Offers::nearest) text.clear();
        return false;
    }
    text = usable->use_label(player);
    if (player._just("interact")) {
        usable->use(player);
        choose_in_ = 0;
    }
    return true;
}

void InteractPrompt::_usable_slice(const Player& player) {
    if (next_ >= all_.size()) {
        auto group = player.game().group(Group::usable);
        all_.assign(group.begin(), group.end());
        next_ = 0;
    }
    for (const size_t end = std::min(next_ + SLICE, all_.size()); next_ < end; ++next_) {
        auto* it = dynamic_cast<Placed*>(all_[next_].get());
        if (!it) continue;
        const auto known = std::ranges::find(close_, all_[next_]);
        // The ends of a rope are far from its middle.
        const bool near =
            dynamic_cast<Zipline*>(it) || glm::distance(it->world_position(), player.feet()) < NEAR;
        if (near && known == close_.end())
            close_.push_back(all_[next_]);
        else if (!near && known != close_.end())
            close_.erase(known);
    }
}

Object* InteractPrompt::_usable_closest(const Player& player, Offers offers) {
    if (!player.alive || player.downed || player.is_skydiving() || player.state != MoveState::NORMAL)
        return nullptr;
    std::erase_if(close_, [](const auto& it) { return !it; });
    const Body* struck = offers == Offers::looked_at ? in_crosshair(player) : nullptr;
    auto counts = [&](const Object* it, const Usable& usable) {
        return offers == Offers::nearest || it == struck || usable.is_looked_at(player.camera->world());
    };
    Object* best = nullptr;
    float least = REACH;
    for (const auto& it : close_) {
        const auto* usable = dynamic_cast<const Usable*>(it.get());
        const float distance = usable ? usable->usable_dist(player) : kInfinity;
        if (distance < least && counts(it.get(), *usable)) least = distance, best = it.get();
    }
    return best;
}

}  // namespace game
