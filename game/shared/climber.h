#pragma once
// A fighter that climbs ladders and rides ropes: the player. The ladders and ropes of the world know only this.
#include "engine/tree/ref.h"

namespace game {

class Ladder;
class Zipline;

class Climber {
public:
    virtual ~Climber() = default;
    engine::Ref<Ladder> ladder;                                 // the ladder in reach
    virtual void start_zipline(Zipline& zipline, int end) = 0;  // boards the rope at its end 0 or 1
};

}  // namespace game
