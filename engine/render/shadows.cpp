#include "engine/render/shadows.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr float kMayMove = 0.08f;  // of its radius, until a cascade that is not due yet is drawn all the same

// The smallest ball round a part of the view's pyramid. It keeps its size when the camera turns, and so do
// the texels.
struct Ball {
    float along, radius;  // metres before the eye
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

// Planes round all that can throw a shadow onto what is seen: the view's pyramid drawn out toward the sun. `room`:
// metres by which it is taken too wide.
std::vector<Vec4> casters_for(const ViewFrame& view, Vec3 toward, float far, float room) {
    std::vector<Vec4> planes;
    if (view.camera.ortho_height > 0) return planes;
    const Mat3& turn = view.place.basis;
    const Vec3 eye = view.place.origin, across = turn[0] / view.projection[0][0],
               up = turn[1] / view.projection[1][1];
    const Vec3 corners[4] = {eye + (-across - up - turn[2]) * far, eye + (across - up - turn[2]) * far,
                             eye + (across + up - turn[2]) * far, eye + (up - across - turn[2]) * far};
    const Vec3 middle = eye - turn[2] * (far / 2);
    auto inward = [&](Vec3 normal, Vec3 point) {
        normal = normalise(normal);
        if (glm::dot(normal, middle - point) < 0) normal = -normal;
        return Vec4(normal, room - glm::dot(normal, point));
    };
    Vec4 sides[5];
    for (int i = 0; i < 4; ++i)
        sides[i] = inward(glm::cross(corners[i] - eye, corners[(i + 1) % 4] - eye), eye);
    sides[4] = inward(turn[2], corners[0]);
    // Sides that the sun's rays leave by stay; where they meet the others, new ones run along the rays.
    auto stays = [&](int side) { return glm::dot(Vec3(sides[side]), toward) >= 0; };
    auto add_edge = [&](Vec3 from, Vec3 to, int one, int other) {
        const Vec3 normal = glm::cross(normalise(to - from), toward);
        if (stays(one) != stays(other) && glm::length(normal) > 1e-3f) planes.push_back(inward(normal, from));
    };
    for (int i = 0; i < 5; ++i)
        if (stays(i)) planes.push_back(sides[i]);
    for (int i = 0; i < 4; ++i) {
        add_edge(eye, corners[i], i, (i + 3) % 4);
        add_edge(corners[i], corners[(i + 1) % 4], i, 4);
    }
    return planes;
}

const Mat4 kToTile(Vec4(0.5f, 0, 0, 0), Vec4(0, 0.5f, 0, 0), Vec4(0, 0, 1, 0), Vec4(0.5f, 0.5f, 0, 1));

}  // namespace

void Shadows::place_tiles(const ViewFrame& view, int cascades) {
    GLint largest = 2048;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
    int wanted = std::clamp(view.graphics.options.shadow_map, 256, largest);
    sun_tile_ = wanted / 2;
    lamp_tile_ = sun_tile_ / 2;  // four in a row, in two rows below the sun's
    shape(IVec2(sun_tile_ * 2, sun_tile_ * (cascades > 2 ? 3 : 2)));
}

void Shadows::shape(IVec2 size) {
    if (size != size_) cascades_ = {}, lamp_tiles_ = {};
    size_ = size;
    map_.shape(size_, 0, GL_DEPTH_COMPONENT24);
    leave_units();
    glBindTexture(GL_TEXTURE_2D, map_.depth());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

Vec4 Shadows::tile_rect(IVec2 at, int size) const {
    return Vec4(Vec2(at) / Vec2(size_), Vec2(float(size)) / Vec2(size_));
}

Shadows::Cascade Shadows::cascade_of(const ViewFrame& view, const SunLight& sun, float from, float to) const {
    float slope_y = 1 / view.projection[1][1], slope_x = 1 / view.projection[0][0];
    Ball ball = ball_of(from, to, slope_x * slope_x + slope_y * slope_y);
    if (view.camera.ortho_height > 0) {
        float half = view.camera.ortho_height * 0.5f,
              deep = std::min(view.camera.far, sun.shadow_distance) * 0.5f;
        ball = {deep, glm::length(Vec3(half * view.aspect, half, deep))};
    }
    Cascade it;
    it.turn = orthonormalised(sun.drawn().basis);
    float rim = 1 + 8 * std::max(sun.shadow_blur, 0.5f) / float(sun_tile_);  // for the taps beside the point
    it.radius = std::ceil(ball.radius * rim * 16) / 16;
    it.texel = 2 * it.radius / float(sun_tile_);
    it.center = glm::dvec3(view.place.origin) - glm::dvec3(view.place.basis[2]) * double(ball.along);
    // In whole texels of the world, or edges would crawl while the camera moves.
    for (int axis = 0; axis < 2; ++axis) {
        glm::dvec3 way(it.turn[axis]);
        double at = glm::dot(way, it.center), size = it.texel;
        it.center += way * (std::floor(at / size) * size - at);
    }
    return it;
}

// The farther half of the cascades is drawn in every other frame, and the last of four in every fourth.
bool Shadows::still_good(const Cascade& held, const Cascade& wanted, int number, int count) {
    const int turns = number == 3 ? 4 : 2;
    return !in_every_frame(number, count) && (frame_ + number) % turns != 1 && held.drawn &&
           held.radius == wanted.radius && held.texel == wanted.texel &&
           glm::dot(held.turn[2], wanted.turn[2]) > 0.99999f &&
           glm::distance(held.center, wanted.center) < double(held.radius) * kMayMove;
}

Mat4 Shadows::seen_from_sun(const Cascade& it, Vec3 eye, float depth) const {
    Vec3 center(it.center - glm::dvec3(eye)), right = it.turn[0], up = it.turn[1], toward = it.turn[2];
    Mat4 m(0);
    for (int c = 0; c < 3; ++c) m[c] = {right[c] / it.radius, up[c] / it.radius, -toward[c] / depth, 0};
    m[3] = {-glm::dot(right, center) / it.radius, -glm::dot(up, center) / it.radius,
            glm::dot(toward, center) / depth + 0.5f, 1};
    return m;
}

void Shadows::look_from_cascade(ViewFrame& view, const SunLight& sun, const Cascade& it, const Mat4& to_clip,
                                IVec2 at, float room, Surfaces& surfaces, PosedSkins& skins) {
    constexpr std::string_view kNames[] = {"sun 1", "sun 2", "sun 3", "sun 4"};
    Tile tile{kNames[&it - cascades_.data()], at, sun_tile_, 0, view.block};
    tile.block.to_clip = for_card(to_clip, card_.programs.zero_to_one);
    tile.block.depth_range = {0, 1, 0, 1};
    tile.block.eye_right.w = 1;
    tile.block.switches = Vec4(0);
    // All that stands between the sun and the box, however far up.
    VisualWorld::Sight sight{view.place.origin, {}, 5, sun.casters, 1, true, it.texel * 1.5f};
    const Vec3 sides[5] = {it.turn[0], -it.turn[0], it.turn[1], -it.turn[1], it.turn[2]};
    for (int p = 0; p < 5; ++p)
        sight.planes[p] = Vec4(sides[p], it.radius - glm::dot(sides[p], Vec3(it.center)));
    const float far = float(glm::distance(it.center, glm::dvec3(view.place.origin))) + 2 * it.radius;
    list_.fill(view.world, sight, view.place.origin,
               {view.detail.pixels, view.detail.error * 2, false, it.texel * 2}, skins,
               casters_for(view, it.turn[2], far, room));
    tile.list = surfaces.add(list_, Surfaces::For::shadow);
    tiles_.push_back(tile);
}

void Shadows::look_from_sun(ViewFrame& view, const SunLight& sun, int slot, Surfaces& surfaces,
                            PosedSkins& skins) {
    int count = sun.cascades > 2 ? 4 : 2;
    float ends[5] = {0, sun.splits[0], sun.splits[1], sun.splits[2], 1};
    if (count == 2) ends[2] = 1;
    for (int i = 0; i < count; ++i) {
        Cascade &held = cascades_[size_t(i)], wanted = cascade_of(view, sun, ends[i] * sun.shadow_distance,
                                                                  ends[i + 1] * sun.shadow_distance);
        bool draw = !still_good(held, wanted, i, count);
        if (draw) held = wanted, held.drawn = true;
        float depth = 2.2f * held.radius;
        Mat4 to_clip = seen_from_sun(held, view.place.origin, depth);
        IVec2 at = IVec2(i % 2, i / 2) * sun_tile_;
        // The camera may turn before it is drawn again: what lies at the rim then moves farther than the middle.
        const float room =
            1 + 8 * held.texel + (in_every_frame(i, count) ? 0 : 1.5f * kMayMove * held.radius);
        if (draw) look_from_cascade(view, sun, held, to_clip, at, room, surfaces, skins);

        view.block.cascade[i] = kToTile * to_clip;
        view.block.cascade_tile[i] = tile_rect(at, sun_tile_);
        bool last = i + 1 == count;
        view.block.cascade_form[i] = {held.texel, depth,
                                      last               ? 0.1f
                                      : sun.blend_splits ? 0.08f
                                                         : 0.0f,
                                      std::max(sun.shadow_blur, 0.5f)};
    }
    view.block.shadow_form = {float(view.graphics.options.shadow_softness), float(size_.x), float(count),
                              float(size_.y)};
    view.block.sun_toward[slot].w = sun.shadow_opacity;
    view.block.sun_reach[slot].y = 1.0f + sun.shadow_bias * 5;
    view.block.sun_reach[slot].z = sun.shadow_normal_bias;
}

// The tile that a lamp had before, else one that nobody of them needs any more.
Shadows::LampTile& Shadows::tile_of(const PointLight& light, std::span<const PointLight* const> all) {
    auto held = std::ranges::find(lamp_tiles_, light.id(), &LampTile::lamp);
    if (held != lamp_tiles_.end()) return *held;
    auto free = std::ranges::find_if(lamp_tiles_, [&](const LampTile& tile) {
        return std::ranges::none_of(all, [&](const PointLight* one) { return one->id() == tile.lamp; });
    });
    *free = {light.id(), {}, false};
    return *free;
}

void Shadows::look_from_lamps(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins) {
    constexpr float kWide = 65, kFadesOver = 3;  // degrees of the cone below a plain lamp; [m]
    std::vector<const PointLight*> all;
    auto away = [&](const PointLight* light) {
        return glm::distance(light->drawn_position(), view.place.origin);
    };
    for (const Light* any : view.world.lights) {
        auto* light = any->shadows && any->energy > 0 ? dynamic_cast<const PointLight*>(any) : nullptr;
        if (!light || !light->visible_in_world()) continue;
        if (card_.kind == RenderKind::phone && !dynamic_cast<const SpotLight*>(light)) continue;
        if (light->fade_begin <= 0 || away(light) < light->fade_begin + light->fade_length)
            all.push_back(light);
    }
    std::ranges::sort(all, {}, away);
    const float limit = all.size() > kLamps ? away(all[kLamps]) : kInfinity;
    if (all.size() > kLamps) all.resize(kLamps);

    for (const PointLight* it : all) {
        const PointLight& light = *it;
        auto* spot = dynamic_cast<const SpotLight*>(it);
        const Transform place = light.drawn();
        const Mat3 turn =
            spot ? orthonormalised(place.basis) : Mat3(Vec3(1, 0, 0), Vec3(0, 0, -1), Vec3(0, 1, 0));
        const Vec3 from = place.origin - view.place.origin;
        const float near = 0.1f, far = std::max(light.range, 0.2f),
                    slope = std::tan(radians(spot ? std::min(spot->angle, 80.0f) : kWide) * 1.02f);
        Mat4 to_light = Mat4(glm::transpose(turn)) *
                        Mat4(Vec4(1, 0, 0, 0), Vec4(0, 1, 0, 0), Vec4(0, 0, 1, 0), Vec4(-from, 1));
        Mat4 lens(0);
        lens[0][0] = lens[1][1] = 1 / slope;
        lens[2] = {0, 0, -far / (far - near), -1};
        lens[3] = {0, 0, -far * near / (far - near), 0};
        const Mat4 to_clip = lens * to_light;

        LampTile& held = tile_of(light, all);
        const int number = int(&held - lamp_tiles_.data());
        const IVec2 at{number % 4 * lamp_tile_, size_.y - (2 - number / 4) * lamp_tile_};
        const bool still = held.drawn && held.place == place;
        if (spot || !still || it == all.front() || frame_ % kLamps == number)
            look_from_lamp(view, to_clip, at, light, surfaces, skins);
        held.place = place, held.drawn = true;
        lamps_.push_back({&light,
                          clamp01((limit - away(it)) / kFadesOver),
                          kToTile * to_clip,
                          tile_rect(at, lamp_tile_),
                          {light.shadow_bias * near * far / (far - near), light.shadow_normal_bias,
                           std::max(light.shadow_blur, 0.5f), 2 * slope / float(lamp_tile_)}});
    }
}

void Shadows::look_from_lamp(ViewFrame& view, const Mat4& to_clip, IVec2 at, const PointLight& light,
                             Surfaces& surfaces, PosedSkins& skins) {
    Tile tile{"lamps", at, lamp_tile_, 0, view.block};
    tile.block.to_clip = for_card(to_clip, card_.programs.zero_to_one);
    tile.block.depth_range = {0, 1, 0, 1};
    tile.block.switches = Vec4(0);
    VisualWorld::Sight sight{view.place.origin, {}, 6, light.casters, 1, true, 0};
    planes_of(to_clip, view.place.origin, sight.planes);
    list_.fill(view.world, sight, view.place.origin, {view.detail.pixels, view.detail.error * 2}, skins);
    tile.list = surfaces.add(list_, Surfaces::For::shadow);
    tiles_.push_back(tile);
}

void Shadows::look(ViewFrame& view, Surfaces& surfaces, PosedSkins& skins) {
    tiles_.clear(), lamps_.clear();
    const SunLight* sun = nullptr;
    int slot = 0;
    for (int i = 0; i < int(view.suns.size()) && !sun; ++i)
        if (view.suns[size_t(i)]->shadows && view.suns[size_t(i)]->shadow_distance > 0)
            sun = view.suns[size_t(i)], slot = i;
    bool any = sun != nullptr;
    for (const Light* light : view.world.lights) any |= light->shadows;
    if (!any || view.unlit) return;
    place_tiles(view, sun ? sun->cascades : 2);
    if (std::exchange(of_, &view.world) != &view.world) cascades_ = {}, lamp_tiles_ = {};
    ++frame_;
    view.block.shadow_form = {float(view.graphics.options.shadow_softness), float(size_.x), 0,
                              float(size_.y)};
    if (sun) look_from_sun(view, *sun, slot, surfaces, skins);
    look_from_lamps(view, surfaces, skins);
}

void Shadows::draw(Surfaces& surfaces) {
    if (tiles_.empty()) return;
    map_.bind();
    glClearDepthf(1);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_SCISSOR_TEST);
    for (const Tile& tile : tiles_) {  // the others keep what they have
        card_.begin_pass(tile.name);
        glViewport(tile.at.x, tile.at.y, tile.size, tile.size);
        glScissor(tile.at.x, tile.at.y, tile.size, tile.size);
        glClear(GL_DEPTH_BUFFER_BIT);
        block_.write(&tile.block, sizeof tile.block);
        glBindBufferBase(GL_UNIFORM_BUFFER, block::view, block_.get());
        surfaces.draw_depth(tile.list);
    }
    glDisable(GL_SCISSOR_TEST);
}

void Shadows::bind() {
    if (size_.x == 0) shape({16, 16});  // programs want a map even where none is read
    card_.bind(unit::shadow_map, GL_TEXTURE_2D, map_.depth());
}

}  // namespace engine
