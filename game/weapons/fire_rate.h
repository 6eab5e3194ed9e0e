#pragma once
// A gun fires every 60 / rpm seconds on average, though its trigger is only asked 60 times a second: the time by
// which one shot came too late is taken off the wait for the next.
#include "engine/tree/game.h"
#include "game/core/tables/weapon_data.h"

namespace game {

// `left` is what is left of the last wait as the shot leaves; far below 0 the trigger had been at rest.
inline float next_shot(float left, float interval) {
    return interval + (left > -kStep ? std::min(left, 0.0f) : 0);
}
inline float shot_interval(const WeaponDef& def) { return 60 / def.rpm; }

}  // namespace game
