#pragma once
// How the bear is seen: its model with clips, or boxes on pivots where there is none. Its head has a place either way.
#include "game/wildlife/animal_look.h"

namespace game {

class BearLook : public Placed {
public:
    BearLook();
    const Placed& head() const { return *head_; }
    void pose(float pace, bool awake, float dt);  // [m/s], each frame
    void lunge();
    void fall_over();

private:
    void add_boxes();
    Placed* head_ = nullptr;
    std::vector<Placed*> legs_;
    AnimalLook* model_ = nullptr;
    float clock_ = 0;  // [s]
    float lunge_ = 0;  // [s] left of the blow
};

}  // namespace game
