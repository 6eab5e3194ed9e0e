#pragma once
// Walls of light round the zone, its core, and the place that it moves to next.
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class ZoneRings : public Placed {
public:
    void enter() override;
    void show(Vec3 zone, int owner, Vec3 next);  // next is kNowhere while nothing is announced

private:
    struct Ring {
        MeshObject* wall = nullptr;
        MaterialPtr look;
        float height = 0;  // [m]
        void stand(Vec3 at) const { wall->set_position(at + Vec3(0, 0.5f * height, 0)); }
    };
    Ring add_ring(float radius, float height, Color color);
    Ring zone_, core_, next_;
    int owner_ = -100;  // the owner whose colour is shown
};

}  // namespace game
