#pragma once
// The name over a mate. Where two would lie over each other on the screen, the one further away fades out.
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class NameTag : public WorldText {
public:
    void enter() override;
    void leave() override;
    void frame(float dt) override;

private:
    // On a plane 1 m before the camera [m].
    struct Spot {
        Vec2 middle{0}, half{0};
        float away = 0;  // [m]
    };
    Spot spot() const;
    bool covered() const;

    bool gives_way_ = false;
};

}  // namespace game
