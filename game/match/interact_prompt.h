#pragma once
// Offers the player the nearest thing that can be used: doors, ropes, vehicles. A match holds hundreds of them, so
// each frame looks at a few, and only those near the player are asked.
#include <vector>

#include "engine/tree/ref.h"

namespace engine {
class Object;
}

namespace game {

class Player;

class InteractPrompt {
public:
    static constexpr int SLICE = 40;                 // objects looked at in a frame
    static constexpr float NEAR = 30, REACH = 2.2f;  // [m]
    static constexpr float CHOOSE_EVERY = 0.08f;     // [s]

    enum class Offers : uint8_t { nearest, looked_at };
    // False: there is nothing to offer. What only the crosshair may choose then leaves the text as it was.
    bool _process_usables(Player& player, float dt, Offers offers = Offers::nearest);

private:
    void _usable_slice(const Player& player);
    engine::Object* _usable_closest(const Player& player, Offers offers);

    std::vector<engine::Ref<engine::Object>> all_;  // a copy of the group's list
    size_t next_ = 0;                               // the next of them to look at
    std::vector<engine::Ref<engine::Object>> close_;
    engine::Ref<engine::Object> near_;
    Offers chose_ = Offers::nearest;
    float choose_in_ = 0;
};

}  // namespace game
