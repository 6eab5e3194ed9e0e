#pragma once
// Occlusion culling: things that hide others, such as large walls and hills. Cameras leave out whatever lies wholly
// behind them.
#include <cstdint>
#include <vector>

#include "engine/scene/visual_world.h"

namespace engine {

class Occluder : public Drawable {  // invisible triangles; they must lie inside what is visible
public:
    std::vector<Vec3> points;  // must not change once it is in a world
    std::vector<uint32_t> indices;
    Aabb local_bounds() const override;

private:
    mutable Aabb bounds_;
};

// How far one can see in each direction, in a small picture.
class HiddenParts {
public:
    void look(const std::vector<Occluder*>& occluders, const VisualWorld::Sight& sight);
    bool any() const { return any_; }
    bool hides(Vec3 middle, Vec3 half) const;  // a box in the world, by half its size

private:
    struct Near {
        const Occluder* it;
        float distance;
    };
    static constexpr int kWide = 160, kHigh = 90, kBlock = 10;
    Vec3 place(Vec3 point) const;  // across and down from -1 to 1 times the depth, then the depth
    void draw(Vec3 a, Vec3 b, Vec3 c);
    void fill(Vec3 a, Vec3 b, Vec3 c);
    void sum_up();

    Mat3 to_picture_{0};
    Vec3 eye_{0};
    bool any_ = false;
    std::vector<float> nearness_;  // 1 / depth; 0: the view is free there
    std::vector<float> least_;     // the least nearness in each block of pixels
    std::vector<Near> near_;
    std::vector<Vec3> corners_;  // of the occluder that is being drawn
};

}  // namespace engine
