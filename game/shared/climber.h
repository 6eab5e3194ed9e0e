#pragma once
// Who climbs ladders and rides ropes: the player. The ladders and ropes of the world know him by this.
#include "engine/tree/ref.h"

namespace game {

class Ladder;
class Zipline;

class Climber {
public:
    virtual ~Climber() = default;
    engine::Ref<Ladder> ladder;                                 // in whose reach he stands
    virtual void start_zipline(Zipline& zipline, int end) = 0;  // boards at its end 0 or 1
};

}  // namespace game
