#pragma once
// Tells the loading screen how far the build of a map is. With PLAXEN_TEMPOS set, the console tells how long each
// step took.
#include <string>

#include "game/shared/game_map.h"

namespace game {

class BuildTimes {  // only for the console; any thread may use it
public:
    ~BuildTimes() { tell(); }
    void begin(std::string_view text);

private:
    void tell() const;
    std::string text_;
    int64_t began_ = 0;
};

class BuildSteps {
public:
    explicit BuildSteps(const GameMap& map) : map_(map) {}
    void _step(float share, std::string_view text);

private:
    const GameMap& map_;
    BuildTimes times_;
};

}  // namespace game
