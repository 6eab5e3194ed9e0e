#pragma once
// Lets bots think: few in a frame, those near people first. It senses for all of them at once on the workers,
// then they think one after another until the frame's time is spent.
#include <deque>
#include <vector>

#include "engine/tree/game.h"
#include "game/bots/sense.h"

namespace game {

class Bot;

class BotBrain : public Object {  // "CerebroBots", one a match
public:
    static constexpr int64_t BUDGET_US = 1800;  // [µs] a frame, unless BotPace says otherwise
    static constexpr size_t MAX_PER_FRAME = 16, MIN_PER_FRAME = 2, STEADY_PER_FRAME = 3;

    static void queue_think(Bot& bot);
    static BotBrain& of(Object& match);  // the one that belongs to this match

    void push(Bot& bot);
    void frame(float dt) override;

private:
    void take_batch(size_t at_most);
    void _sense_batch();
    void put_back(size_t from);

    std::deque<Ref<Bot>> _near, _far;
    struct Thinker {
        Ref<Bot> who;
        SenseInput input;
        Sense sense;
    };
    std::vector<Thinker> batch_{MAX_PER_FRAME};  // its memory serves every frame
    size_t count_ = 0;
    std::vector<Sensed> all_;
};

}  // namespace game
