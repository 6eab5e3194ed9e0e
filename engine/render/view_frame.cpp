#include "engine/render/view_frame.h"

#include <algorithm>

#include "engine/render/materials.h"

namespace engine {

Mat4 DepthForm::projection(const Camera& camera, float aspect) const {
    float n = camera.near, f = std::max(camera.far, n + 0.01f);
    Mat4 m(0);
    if (camera.ortho_height > 0) {
        m[1][1] = 2 / camera.ortho_height;
        m[0][0] = m[1][1] / aspect;
        m[2][2] = reversed ? 1 / (f - n) : -2 / (f - n);
        m[3][2] = reversed ? f / (f - n) : -(f + n) / (f - n);
        m[3][3] = 1;
        return m;
    }
    m[1][1] = 1 / std::tan(radians(camera.fov) / 2);
    m[0][0] = m[1][1] / aspect;
    m[2][2] = reversed ? 0 : -(f + n) / (f - n);  // reversed, nothing is too far away
    m[3][2] = reversed ? n : -2 * f * n / (f - n);
    m[2][3] = -1;
    return m;
}

Vec4 DepthForm::to_metres(const Camera& camera) const {
    float n = camera.near, f = std::max(camera.far, n + 0.01f);
    if (camera.ortho_height > 0) return reversed ? Vec4(n - f, f, 0, 1) : Vec4(f - n, n, 0, 1);
    return reversed ? Vec4(0, n, 1, 0) : Vec4(0, n * f, n - f, f);
}

Vec4 DepthForm::ranges(bool weapon) const {
    if (!weapon) return {0, 1, 2, 3};
    return reversed ? Vec4(0, 0.9f, 0.9f, 1) : Vec4(0.1f, 1, 0, 0.1f);
}

// Inward planes in the world, from a matrix that takes places relative to the eye.
void planes_of(const Mat4& m, Vec3 eye, Vec4 planes[6]) {
    for (int i = 0; i < 6; ++i) {
        Vec4 p;
        for (int c = 0; c < 4; ++c) p[c] = m[c][3] + (i % 2 ? -1.0f : 1.0f) * m[c][i / 2];
        float length = glm::length(Vec3(p));
        if (length < 1e-6f) {  // an endless side cuts nothing
            planes[i] = {0, 0, 0, 1};
            continue;
        }
        p /= length;
        planes[i] = Vec4(Vec3(p), p.w - glm::dot(Vec3(p), eye));
    }
}

void place_view(ViewFrame& v, const DepthForm& depth, double seconds) {
    v.place = v.camera.drawn();
    v.place.basis = orthonormalised(v.place.basis);
    v.place.origin += v.place.basis[0] * v.camera.shift_x;
    v.aspect = float(v.size.x) / float(std::max(v.size.y, 1));
    v.projection = depth.projection(v.camera, v.aspect);

    ViewBlock& b = v.block;
    Mat4 turn(glm::transpose(v.place.basis));
    b.to_clip = v.projection * turn;
    b.from_clip = glm::inverse(b.to_clip);
    b.eye = Vec4(v.place.origin, float(std::fmod(seconds, 3600.0)));
    b.eye_right = Vec4(v.place.basis[0], 0);
    b.eye_up = Vec4(v.place.basis[1], v.graphics.options.roughness_limiter);
    float pixels = float(v.size.y) * 0.5f * v.projection[1][1];
    b.eye_forward = Vec4(-v.place.basis[2], pixels);
    b.picture = {v.size, 1.0f / float(v.size.x), 1.0f / float(v.size.y)};
    b.depth_form = depth.to_metres(v.camera);
    b.depth_range = depth.ranges(bool(v.camera.sees & draw_layers::weapon));

    v.sight.eye = v.place.origin;
    v.sight.layers = v.camera.sees;
    planes_of(b.to_clip, v.place.origin, v.sight.planes);
    if (depth.reversed && v.camera.ortho_height <= 0)
        v.sight.farthest = v.camera.far;  // the matrix has no end
    constexpr float kUnaided = 1.6f;      // a view 64 degrees high, as without a scope
    v.sight.magnifies = std::max(v.projection[1][1] / kUnaided, 1.0f);
    v.detail = {v.full_detail ? 0 : pixels, v.graphics.options.detail_error, v.camera.ortho_height > 0};
    if (v.detail.parallel) {  // nothing is nearer than the rest
        v.sight.smallest = 0.5f / pixels;
        v.sight.range_scale = 1e6f;
    }
}

// The first is the sky's sun, which fog and shadows follow.
void collect_suns(ViewFrame& v) {
    for (const Light* any : v.world.lights)
        if (auto* sun = exactly<SunLight>(any); sun && sun->energy > 0 && sun->visible_in_world())
            v.suns.push_back(sun);
    std::stable_sort(v.suns.begin(), v.suns.end(),
                     [](const SunLight* a, const SunLight* b) { return a->shadows > b->shadows; });
    if (v.suns.size() > ViewBlock::kSuns) v.suns.resize(ViewBlock::kSuns);
    for (size_t i = 0; i < v.suns.size(); ++i) {
        v.block.sun_toward[i] = Vec4(normalise(v.suns[i]->drawn().basis[2]), 0);
        v.block.sun_color[i] = Vec4(light_of(v.suns[i]->color) * v.suns[i]->energy, v.suns[i]->specular);
        v.block.sun_reach[i] = Vec4(float(v.suns[i]->reaches.bits), 0, 0, 0);
    }
    v.block.fog_form.w = float(v.suns.size());
}

}  // namespace engine
