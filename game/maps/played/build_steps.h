#pragma once
// Tells the screen how far the build of a map is. With PLAXEN_TEMPOS set, the console learns how long each step took.
#include <string>

#include "game/shared/game_map.h"

namespace game {

class BuildSteps {
public:
    explicit BuildSteps(const GameMap& map) : map_(map) {}
    ~BuildSteps();
    void _step(float share, std::string_view text);

private:
    void tell();
    const GameMap& map_;
    std::string text_;
    int64_t began_ = 0;
};

}  // namespace game
