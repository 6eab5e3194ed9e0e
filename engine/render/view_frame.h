#pragma once
// One view during one frame: what it looks at, from where, how, and onto what.
#include <typeinfo>

#include "engine/render/view_block.h"
#include "engine/scene/draw_list.h"
#include "engine/scene/graphics.h"

namespace engine {

struct ViewFrame {
    Graphics& graphics;
    VisualWorld& world;
    const Camera& camera;
    Environment& air;
    IVec2 size;  // of the 3D picture, pixels
    Antialiasing antialiasing;
    bool transparent = false, unlit = false, full_detail = false, main = false;
    bool whole = false;  // waits until all its pictures are read
    IVec2 grown{0};  // [pixels] of what temporal antialiasing makes of several pictures; 0: as each of them

    std::vector<const SunLight*> suns{};  // as in the block
    Transform place{};                    // of the camera, as drawn
    float aspect = 1;
    Mat4 projection{1};
    ViewBlock block{};
    VisualWorld::Sight sight{};
    DrawList::Detail detail{};
};

// Depths run from far to near where the graphics card can place them between 0 and 1: then surfaces do not flicker
// through each other, even a kilometre away.
struct DepthForm {
    bool reversed;
    Mat4 projection(const Camera& camera, float aspect) const;
    Vec4 to_metres(const Camera& camera) const;  // for eye_depth()
    Vec4 ranges(bool weapon) const;              // of the world and of the weapon in hand
};

// The light if it is of exactly that class, else null. Worlds have a thousand lamps, and dynamic_cast is slow.
template <class T>
const T* exactly(const Light* light) {
    return typeid(*light) == typeid(T) ? static_cast<const T*>(light) : nullptr;
}

void collect_suns(ViewFrame& view);
void place_view(ViewFrame& view, const DepthForm& depth, double seconds);
void planes_of(const Mat4& to_clip, Vec3 eye, Vec4 planes[6]);

}  // namespace engine
