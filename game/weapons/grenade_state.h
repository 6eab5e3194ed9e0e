/*
 * Keeps the lists of live frags, fires and smoke clouds in the state of the current game.
 */
#pragma once
// What the running game knows of its grenades.
#include "game/shared/luck.h"
#include "game/weapons/grenade.h"

namespace game {

struct GrenadeState {
    std::vector<Ref<Grenade>> frags, fires;
    struct Smoke {
        Ref<StaticBody> cover;
        float radius = 0.6f;
    };
    std::vector<std::shared_ptr<Smoke>> smokes;
    static GrenadeState& get() { return Game::current().state<GrenadeState>(); }
};

// Clears out grenades that are gone before it adds one, so the list cannot pile up.
inline void note(std::vector<Ref<Grenade>>& list, Grenade& fresh) {
    std::erase_if(list, [](const Ref<Grenade>& it) { return !it; });
    list.emplace_back(&fresh);
}

}  // namespace game
