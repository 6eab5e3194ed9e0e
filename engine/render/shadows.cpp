#include "engine/render/shadows.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// The smallest ball round a part of the view's pyramid. It keeps its size when the camera turns, and so do the texels.
struct Ball {
    float along, radius;                 // metres before the eye
};
Ball ball_of(float near, float far, float slope2) {  // slope2: square of the corners' slope
    float along = 0.5f * (near + far) * (1 + slope2);
    if (along > far) return {far, far * std::sqrt(slope2)};
    return {along, std::sqrt((far - along) * (far - along) + far * far * slope2)};
}

// Depths of shadow maps always run from 0 in front to 1.
Mat4 for_card(Mat4 m, bool zero_to_one) {
    if (zero_to_one) return m;
    Mat4 wide(1);
    wide[2][2] = 2;
    wide[3][2] = -1;
    return wide * m;
}

const Mat4 kToTile(Vec4(0.5f, 0, 0, 0), Vec4(0, 0.5f, 0, 0), Vec4(0, 0, 1, 0), Vec4(0.5f, 0.5f, 0, 1));

}  // namespace

void Shadows::place_tiles(const ViewFrame& view, int cascades) {
    GLint largest = 2048;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    int wanted = std::clamp(view.scene.options.shadow_map, 256, largest);
    sun_tile_ = cascades > 2 ? wanted / 2 : std::min(wanted, largest / 2);
    lamp_tile_ = sun_tile_ / 2;          // four in a row below the sun's
    size_ = {sun_tile_ * 2, sun_tile_ * (cascades > 2 ? 2 : 1) + lamp_tile_};
    shape(glm::min(size_, IVec2(largest)));
}

void Shadows::shape(IVec2 size) {
    size_ = size;
    map_.shape(size_, 0, GL_DEPTH_COMPONENT24);
    glBindTexture(GL_TEXTURE_2D, map_.depth());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

Vec4 Shadows::tile_rect(IVec2 at, int size) const { return Vec4(Vec2(at) / Vec2(size_), Vec2(float(size)) / Vec2(size_)); }

void Shadows::look_from_sun(ViewFrame& view, const SunLight& sun, int slot, Surfaces& surfaces, PosedSkins& skins) {
    int count = sun.cascades > 2 ? 4 : 2;
    float slope_y = 1 / view.projection[1][1], slope_x = 1 / view.projection[0][0];
    float slope2 = slope_x * slope_x + slope_y * slope_y;
    float ends[5] = {0, sun.splits[0], sun.splits[1], sun.splits[2], 1};
    if (count == 2) ends[1] = sun.splits[1], ends[2] = 1;

    Mat3 turn = orthonormalised(sun.drawn().basis);  // z toward the sun
    Vec3 right = turn[0], up = turn[1], toward = turn[2];
    for (int i = 0; i < count; ++i) {
        Ball ball = ball_of(ends[i] * sun.shadow_distance, ends[i + 1] * sun.shadow_distance, slope2);
        if (view.camera.ortho_height > 0) {
            float half = view.camera.ortho_height * 0.5f;
            ball = {std::min(view.camera.far, sun.shadow_distance) * 0.5f, glm::length(Vec3(half * view.aspect, half, std::min(view.camera.far, sun.shadow_distance) * 0.5f))};
        }
        float rim = 1 + 8 * std::max(sun.shadow_blur, 0.5f) / float(sun_tile_);  // for the taps beside the point
        float radius = std::ceil(ball.radius * rim * 16) / 16, texel = 2 * radius / float(sun_tile_);
        Vec3 center = -view.place.basis[2] * ball.along;
        // In whole texels of the world, or edges would crawl while the camera moves.
        glm::dvec3 eye(view.place.origin);
        for (Vec3 axis : {right, up}) {
            double at = glm::dot(glm::dvec3(axis), eye + glm::dvec3(center));
            center += axis * float(std::floor(at / texel) * texel - at);
        }
        float depth = 2.2f * radius;
        Mat4 to_clip(0);
        for (int c = 0; c < 3; ++c) to_clip[c] = {right[c] / radius, up[c] / radius, -toward[c] / depth, 0};
        to_clip[3] = {-glm::dot(right, center) / radius, -glm::dot(up, center) / radius, glm::dot(toward, center) / depth + 0.5f, 1};

        Tile tile{IVec2(i % 2, i / 2) * sun_tile_, sun_tile_, 0, view.block};
        tile.block.to_clip = for_card(to_clip, card_.programs.zero_to_one);
        tile.block.depth_range = {0, 1, 0, 1};
        tile.block.eye_right.w = 1;
        tile.block.switches = Vec4(0);

        // All that stands between the sun and the box, however far up.
        SceneWorld::Sight sight{view.place.origin, {}, 5, sun.casters, 1, true, texel * 1.5f};
        Vec3 middle = view.place.origin + center;
        const Vec3 sides[5] = {right, -right, up, -up, toward};
        for (int p = 0; p < 5; ++p) sight.planes[p] = Vec4(sides[p], radius - glm::dot(sides[p], middle));
        list_.fill(view.world, sight, view.place.origin, {view.detail.pixels, view.detail.error * 2}, skins);
        tile.list = surfaces.add(list_, Surfaces::For::shadow);
        tiles_.push_back(tile);

        view.block.cascade[i] = kToTile * to_clip;
        view.block.cascade_tile[i] = tile_rect(tile.at, tile.size);
        bool last = i + 1 == count;
        view.block.cascade_form[i] = {texel, depth, last ? 0.1f : sun.blend_splits ? 0.08f : 0.0f, std::max(sun.shadow_blur, 0.5f)};
    }
    view.block.shadow_form = {float(view.scene.options.shadow_softness), float(size_.x), float(count), float(size_.y)};
    view.block.sun_toward[slot].w = sun.shadow_opacity;
    view.block.sun_reach[slot].y = 1.0f + sun.shadow_bias * 5;
    view.block.sun_reach[slot].z = sun.shadow_normal_bias;
}

void Shadows::look_from_lamps(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins) {
    struct Near {
        const SpotLight* light;
        float distance;
    };
    std::vector<Near> all;
    for (const Light* any : view.world.lights) {
        auto* light = any->shadows && any->energy > 0 ? dynamic_cast<const SpotLight*>(any) : nullptr;
        if (!light || !light->visible_in_world()) continue;
        float distance = glm::distance(light->drawn_position(), view.place.origin);
        if (light->fade_begin <= 0 || distance < light->fade_begin + light->fade_length) all.push_back({light, distance - light->range});
    }
    std::sort(all.begin(), all.end(), [](const Near& a, const Near& b) { return a.distance < b.distance; });
    if (all.size() > kLamps) all.resize(kLamps);

    for (size_t i = 0; i < all.size(); ++i) {
        const SpotLight& light = *all[i].light;
        Transform place = light.drawn();
        Mat3 turn = orthonormalised(place.basis);
        Vec3 from = place.origin - view.place.origin;
        float near = 0.1f, far = std::max(light.range, 0.2f), slope = std::tan(radians(std::min(light.angle, 80.0f)) * 1.02f);
        Mat4 to_light = Mat4(glm::transpose(turn)) * Mat4(Vec4(1, 0, 0, 0), Vec4(0, 1, 0, 0), Vec4(0, 0, 1, 0), Vec4(-from, 1));
        Mat4 lens(0);
        lens[0][0] = lens[1][1] = 1 / slope;
        lens[2] = {0, 0, -far / (far - near), -1};
        lens[3] = {0, 0, -far * near / (far - near), 0};
        Mat4 to_clip = lens * to_light;

        Tile tile{{int(i) * lamp_tile_, size_.y - lamp_tile_}, lamp_tile_, 0, view.block};
        tile.block.to_clip = for_card(to_clip, card_.programs.zero_to_one);
        tile.block.depth_range = {0, 1, 0, 1};
        tile.block.switches = Vec4(0);
        SceneWorld::Sight sight{view.place.origin, {}, 6, light.casters, 1, true, 0};
        planes_of(to_clip, view.place.origin, sight.planes);
        list_.fill(view.world, sight, view.place.origin, {view.detail.pixels, view.detail.error * 2}, skins);
        tile.list = surfaces.add(list_, Surfaces::For::shadow);
        tiles_.push_back(tile);
        float texel = 2 * slope / float(lamp_tile_);
        lamps_.push_back({&light, kToTile * to_clip, tile_rect(tile.at, tile.size),
                          {light.shadow_bias * near * far / (far - near), light.shadow_normal_bias, std::max(light.shadow_blur, 0.5f), texel}});
    }
}

void Shadows::look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins) {
    tiles_.clear(), lamps_.clear();
    const SunLight* sun = nullptr;
    int slot = 0;
    for (int i = 0; i < int(view.suns.size()) && !sun; ++i)
        if (view.suns[size_t(i)]->shadows && view.suns[size_t(i)]->shadow_distance > 0) sun = view.suns[size_t(i)], slot = i;
    bool any = sun != nullptr;
    for (const Light* light : view.world.lights) any |= light->shadows;
    if (!any || view.unlit) return;
    place_tiles(view, sun ? sun->cascades : 2);
    view.block.shadow_form = {float(view.scene.options.shadow_softness), float(size_.x), 0, float(size_.y)};
    if (sun) look_from_sun(view, *sun, slot, surfaces, skins);
    look_from_lamps(view, surfaces, skins);
}

void Shadows::draw(Surfaces& surfaces) {
    if (tiles_.empty()) return;
    map_.bind();
    glClearDepthf(1);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    for (const Tile& tile : tiles_) {
        glViewport(tile.at.x, tile.at.y, tile.size, tile.size);
        block_.write(&tile.block, sizeof tile.block);
        glBindBufferBase(GL_UNIFORM_BUFFER, block::view, block_.get());
        surfaces.draw_depth(tile.list);
    }
}

void Shadows::bind() {
    if (size_.x == 0) shape({16, 16});   // programs want a map even where none is read
    card_.bind(unit::shadow_map, GL_TEXTURE_2D, map_.depth());
}

}  // namespace engine
