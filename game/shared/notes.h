#pragma once
// Lines about the program itself that lie over any picture: its frame rate, that it is being measured. Whoever has such a
// label adds it here, and the texts of the HUD keep off it.
#include <vector>

#include "engine/tree/game.h"
#include "engine/ui/control.h"

namespace game {
using namespace engine;

struct Notes {
    std::vector<Ref<Control>> all;
    void add(Control& label) {
        std::erase_if(all, [](const Ref<Control>& it) { return !it; });
        all.emplace_back(&label);
    }
    static Notes& current() { return Game::current().state<Notes>(); }
};

}  // namespace game
