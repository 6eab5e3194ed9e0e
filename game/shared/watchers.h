#pragma once
// Fighters that dead players on other machines watch. The host moves them as often as fighters near a living player.
#include <map>

#include "game/shared/fighter.h"

namespace game {

struct Watchers {
    std::map<Ref<const Object>, Ref<Fighter>> watched;  // by the player who watches
    static Watchers& current() { return Game::current().scene_state<Watchers>(); }
};

}  // namespace game
