#pragma once
// Makes rooms mirror themselves and not the sky: a few reflection probes go with the camera, from house to house.
//
//     InteriorProbes::create(map.root, b.interior_spots);
#include <vector>

#include "engine/scene/reflection_probe.h"
#include "game/worldkit/builder/map_records.h"

namespace game {

class InteriorProbes : public Placed {
public:
    static constexpr int POOL = 8;
    static constexpr float RANGE = 40, RECHECK = 0.5f;  // [m] from the camera; [s]

    static InteriorProbes& create(Object& parent, std::vector<InteriorSpot> spots);

    void ready() override;
    void frame(float dt) override;

private:
    std::vector<int> nearest(Vec3 eye) const;
    void place(Vec3 eye);

    struct Probe {
        ReflectionProbe* it = nullptr;
        int spot = -1;  // the spot at which it is; -1: none
    };
    std::vector<InteriorSpot> spots_;
    std::vector<Probe> probes_;
    float next_ = 0;  // [s]
};

}  // namespace game
