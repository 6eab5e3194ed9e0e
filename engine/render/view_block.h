#pragma once
// The twin of the block in shaders/engine/view.glsl.
#include "engine/base/math.h"

namespace engine {

struct ViewBlock {
    static constexpr int kSuns = 4, kCascades = 4, kRooms = 8;
    Mat4 to_clip{1}, from_clip{1}, last_to_clip{1};
    Vec4 eye{0}, eye_right{0}, eye_up{0}, eye_forward{0};
    Vec4 picture{1}, depth_form{0, 0, 0, 1}, depth_range{0, 1, 0, 1};
    Vec4 ambient{0}, sky_form{0}, fog{0}, fog_form{0};
    Vec4 cluster_form{1, 1, 1, 0}, cluster_depth{0};
    Vec4 switches{0}, roofs{0}, roofs_wide{0}, houses{0}, haze_form{0}, shadow_form{0, 1, 1, 0};
    Vec4 sun_toward[kSuns] = {}, sun_color[kSuns] = {}, sun_reach[kSuns] = {};
    Mat4 cascade[kCascades] = {};
    Vec4 cascade_tile[kCascades] = {}, cascade_form[kCascades] = {};
    Vec4 rooms{0}, room[kRooms][6] = {};
};

}  // namespace engine
