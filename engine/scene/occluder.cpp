#include "engine/scene/occluder.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float kNear = 0.1f;          // [m] before the eye
constexpr float kFarthest = 250;       // [m] farther ones hide little
constexpr size_t kMostCorners = 6000;  // of the nearest ones

}  // namespace

Aabb Occluder::local_bounds() const {
    Aabb box;
    for (Vec3 p : points) box.add(p);
    return box;
}

Vec3 HiddenParts::place(Vec3 point) const { return to_picture_ * (point - eye_); }

void HiddenParts::look(const std::vector<Occluder*>& occluders, const VisualWorld::Sight& sight) {
    any_ = false;
    if (occluders.empty() || sight.shadow_casters || sight.plane_count < 4) return;
    // The sides of the view's pyramid say where on the picture a point lies. Those of a box-shaped view are parallel:
    // all of it is seen from one direction, and little hidden.
    const Vec3 left(sight.planes[0]), right(sight.planes[1]), low(sight.planes[2]), high(sight.planes[3]);
    const Vec3 ahead = left + right, upward = low + high;
    if (glm::length(ahead) < 1e-3f || glm::length(upward) < 1e-3f) return;
    const Vec3 depth = normalise(ahead);
    to_picture_ =
        glm::transpose(Mat3((left - right) / glm::length(ahead), (high - low) / glm::length(upward), depth));
    eye_ = sight.eye;
    nearness_.assign(size_t(kWide * kHigh), 0);

    struct Near {
        const Occluder* it;
        float distance;
    };
    std::vector<Near> near;
    for (const Occluder* it : occluders) {
        const Vec3 size = it->local_bounds().size();
        const float distance = glm::distance(it->world_position(), eye_) - 0.5f * std::max(size.x, size.z);
        if (distance < kFarthest) near.push_back({it, distance});
    }
    std::ranges::sort(near, {}, &Near::distance);
    size_t drawn = 0;
    std::vector<Vec3> corners;
    for (const Near& one : near) {
        corners.clear();
        for (Vec3 p : one.it->points) corners.push_back(place(one.it->world()(p)));
        const std::vector<uint32_t>& order = one.it->indices;
        for (size_t i = 0; i + 2 < order.size(); i += 3)
            draw(corners[order[i]], corners[order[i + 1]], corners[order[i + 2]]);
        if ((drawn += corners.size()) > kMostCorners) break;
    }
}

// Cut where it passes the eye, and laid onto the picture: x and y in pixels, z the nearness.
void HiddenParts::draw(Vec3 a, Vec3 b, Vec3 c) {
    const Vec3 corners[3] = {a, b, c};
    if (std::ranges::all_of(corners, [](Vec3 p) { return p.z < kNear; })) return;
    for (int axis = 0; axis < 2; ++axis)
        if (std::ranges::all_of(corners, [&](Vec3 p) { return p[axis] > p.z; }) ||
            std::ranges::all_of(corners, [&](Vec3 p) { return p[axis] < -p.z; }))
            return;
    Vec3 seen[4];
    int count = 0;
    auto add = [&](Vec3 p) {
        seen[count++] = {(p.x / p.z * 0.5f + 0.5f) * kWide, (p.y / p.z * 0.5f + 0.5f) * kHigh, 1 / p.z};
    };
    for (int i = 0; i < 3; ++i) {
        const Vec3 from = corners[i], to = corners[(i + 1) % 3];
        if (from.z >= kNear) add(from);
        if ((from.z >= kNear) != (to.z >= kNear)) {
            Vec3 cut = from + (to - from) * ((kNear - from.z) / (to.z - from.z));
            cut.z = kNear;
            add(cut);
        }
    }
    if (count >= 3) fill(seen[0], seen[1], seen[2]);
    if (count == 4) fill(seen[0], seen[2], seen[3]);
}

void HiddenParts::fill(Vec3 a, Vec3 b, Vec3 c) {
    const float area = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
    if (std::abs(area) < 1e-3f) return;
    const Vec2 low = glm::min(glm::min(Vec2(a), Vec2(b)), Vec2(c)),
               high = glm::max(glm::max(Vec2(a), Vec2(b)), Vec2(c));
    const int x0 = int(std::clamp(low.x, 0.0f, float(kWide))),
              x1 = int(std::clamp(high.x + 1, 0.0f, float(kWide))),
              y0 = int(std::clamp(low.y, 0.0f, float(kHigh))),
              y1 = int(std::clamp(high.y + 1, 0.0f, float(kHigh)));
    // The nearness grows evenly over the picture; a pixel counts with its farthest corner.
    const float across = ((b.z - a.z) * (c.y - a.y) - (c.z - a.z) * (b.y - a.y)) / area,
                down = ((c.z - a.z) * (b.x - a.x) - (b.z - a.z) * (c.x - a.x)) / area,
                spread = 0.5f * (std::abs(across) + std::abs(down));
    auto side = [&](Vec3 from, Vec3 to, Vec2 p) {
        return ((to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x)) *
               (area < 0 ? -1.0f : 1.0f);
    };
    for (int y = y0; y < y1; ++y)
        for (int x = x0; x < x1; ++x) {
            const Vec2 p(float(x) + 0.5f, float(y) + 0.5f);
            if (side(a, b, p) < 0 || side(b, c, p) < 0 || side(c, a, p) < 0) continue;
            const float here = a.z + across * (p.x - a.x) + down * (p.y - a.y) - spread;
            float& held = nearness_[size_t(y * kWide + x)];
            held = std::max(held, here);
            any_ = true;
        }
}

// Its outline on the picture is taken a pixel wider, since pixels at a wall's edge count as hidden though they are
// only half covered.
bool HiddenParts::hides(Vec3 min, Vec3 max) const {
    Vec2 low(kInfinity), high(-kInfinity);
    float nearest = 0;
    for (int i = 0; i < 8; ++i) {
        const Vec3 p = place({i & 1 ? max.x : min.x, i & 2 ? max.y : min.y, i & 4 ? max.z : min.z});
        if (p.z < kNear) return false;
        const Vec2 at = Vec2(p) / p.z;
        low = glm::min(low, at), high = glm::max(high, at);
        nearest = std::max(nearest, 1 / p.z);
    }
    auto pixel = [](float at, int side) {
        return floor_i((std::clamp(at, -1.0f, 1.0f) * 0.5f + 0.5f) * float(side));
    };
    const int x0 = std::max(pixel(low.x, kWide) - 1, 0), x1 = std::min(pixel(high.x, kWide) + 1, kWide - 1),
              y0 = std::max(pixel(low.y, kHigh) - 1, 0), y1 = std::min(pixel(high.y, kHigh) + 1, kHigh - 1);
    for (int y = y0; y <= y1; ++y)
        for (int x = x0; x <= x1; ++x)
            if (nearness_[size_t(y * kWide + x)] <= nearest) return false;
    return true;
}

}  // namespace engine
