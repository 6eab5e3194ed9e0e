#pragma once
// Birds that circle high up, and scatter where it is loud. One mesh, many times over.
#include "engine/scene/drawable.h"

namespace game {
using namespace engine;

class Flock : public InstancedMesh {
public:
    explicit Flock(Vec3 home);

    Vec3 center;        // of its birds now
    float scatter = 0;  // [s] left
    void _step_flock(float dt, float time);

private:
    static const MeshPtr& _bird_mesh();
    struct Bird {
        Vec3 off;  // from the centre
        float ph;  // [rad]
    };
    Vec3 home_;
    float radius_, speed_, ang_;  // [m, rad/s, rad] of the circle
    std::vector<Bird> birds_;
};

}  // namespace game
