#include "engine/scene/occluder.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float kNear = 0.1f;          // [m] before the eye
constexpr float kFarthest = 250;       // [m] farther ones hide little
constexpr size_t kMostCorners = 6000;  // of the nearest ones

}  // namespace

Aabb Occluder::local_bounds() const {
    if (bounds_.empty())
        for (Vec3 p : points) bounds_.add(p);
    return bounds_;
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

    near_.clear();
    for (const Occluder* it : occluders) {
        const Aabb bounds = it->local_bounds();
        const Vec3 size = bounds.size();
        const float distance = glm::distance(it->world_position(), eye_) - 0.5f * std::max(size.x, size.z);
        if (distance >= kFarthest) continue;
        const Vec3 middle = it->world()(bounds.center());
        const float radius = 0.5f * glm::length(size);
        if (std::all_of(sight.planes, sight.planes + 4,
                        [&](Vec4 side) { return glm::dot(Vec3(side), middle) + side.w > -radius; }))
            near_.push_back({it, distance});
    }
    std::ranges::sort(near_, {}, &Near::distance);
    size_t drawn = 0;
    for (const Near& one : near_) {
        corners_.clear();
        const Transform& at = one.it->world();
        const Mat3 turn = to_picture_ * at.basis;
        const Vec3 from = place(at.origin);
        for (Vec3 p : one.it->points) corners_.push_back(turn * p + from);
        const std::vector<uint32_t>& order = one.it->indices;
        for (size_t i = 0; i + 2 < order.size(); i += 3)
            draw(corners_[order[i]], corners_[order[i + 1]], corners_[order[i + 2]]);
        if ((drawn += corners_.size()) > kMostCorners) break;
    }
    if (any_) sum_up();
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
    const float low = std::min({a.y, b.y, c.y}), high = std::max({a.y, b.y, c.y});
    const int y0 = int(std::clamp(low, 0.0f, float(kHigh))),
              y1 = int(std::clamp(high + 1, 0.0f, float(kHigh)));
    // The nearness grows evenly over the picture; a pixel counts with its farthest corner.
    const float across = ((b.z - a.z) * (c.y - a.y) - (c.z - a.z) * (b.y - a.y)) / area,
                down = ((c.z - a.z) * (b.x - a.x) - (b.z - a.z) * (c.x - a.x)) / area,
                spread = 0.5f * (std::abs(across) + std::abs(down));
    struct Side {
        float from, to, x, slope;  // rows; where it passes the first, and how it goes on
    };
    auto side = [](Vec3 from, Vec3 to) {
        const float high = to.y - from.y, slope = high != 0 ? (to.x - from.x) / high : 0;
        return Side{from.y, to.y, from.x, slope};
    };
    const Side sides[3] = {side(a, b), side(b, c), side(c, a)};
    for (int y = y0; y < y1; ++y) {
        const float middle = float(y) + 0.5f;
        float left = kInfinity, right = -kInfinity;  // where two of its sides cross the row
        for (const Side& it : sides) {
            if ((it.from < middle) == (it.to < middle)) continue;
            const float x = it.x + it.slope * (middle - it.from);
            left = std::min(left, x), right = std::max(right, x);
        }
        const int first = int(std::clamp(left + 0.5f, 0.0f, float(kWide))),
                  end = int(std::clamp(right + 0.5f, 0.0f, float(kWide)));
        float* row = &nearness_[size_t(y * kWide)];
        const float start = a.z + across * (0.5f - a.x) + down * (middle - a.y) - spread;
        for (int x = first; x < end; ++x) row[x] = std::max(row[x], start + across * float(x));
        any_ |= first < end;
    }
}

void HiddenParts::sum_up() {
    least_.assign(size_t(kWide / kBlock * kHigh / kBlock), kInfinity);
    for (int y = 0; y < kHigh; ++y)
        for (int x = 0; x < kWide; ++x) {
            float& least = least_[size_t(y / kBlock * (kWide / kBlock) + x / kBlock)];
            least = std::min(least, nearness_[size_t(y * kWide + x)]);
        }
}

// Its outline on the picture is taken a pixel wider, since pixels at a wall's edge count as hidden though they are
// only half covered.
bool HiddenParts::hides(Vec3 middle, Vec3 half) const {
    const Vec3 at = place(middle),
               sides[3] = {to_picture_[0] * half.x, to_picture_[1] * half.y, to_picture_[2] * half.z};
    const float depth = at.z - std::abs(sides[0].z) - std::abs(sides[1].z) - std::abs(sides[2].z);
    if (depth < kNear) return false;
    const float nearest = 1 / depth;
    auto pixel = [](float at, int side) {
        return int((std::clamp(at, -1.0f, 1.0f) * 0.5f + 0.5f) * float(side));
    };
    // Most of what can be seen shows its middle.
    const int x = std::min(pixel(at.x / at.z, kWide), kWide - 1),
              y = std::min(pixel(at.y / at.z, kHigh), kHigh - 1);
    if (nearness_[size_t(y * kWide + x)] <= nearest) return false;
    Vec2 low(kInfinity), high(-kInfinity);
    for (int i = 0; i < 8; ++i) {
        const Vec3 p = at + (i & 1 ? sides[0] : -sides[0]) + (i & 2 ? sides[1] : -sides[1]) +
                       (i & 4 ? sides[2] : -sides[2]);
        const Vec2 seen = Vec2(p) / p.z;
        low = glm::min(low, seen), high = glm::max(high, seen);
    }
    const int x0 = std::max(pixel(low.x, kWide) - 1, 0), x1 = std::min(pixel(high.x, kWide) + 1, kWide - 1),
              y0 = std::max(pixel(low.y, kHigh) - 1, 0), y1 = std::min(pixel(high.y, kHigh) + 1, kHigh - 1);
    for (int v = y0 / kBlock; v <= y1 / kBlock; ++v)
        for (int u = x0 / kBlock; u <= x1 / kBlock; ++u) {
            if (least_[size_t(v * (kWide / kBlock) + u)] > nearest) continue;
            for (int y = std::max(y0, v * kBlock); y <= std::min(y1, v * kBlock + kBlock - 1); ++y)
                for (int x = std::max(x0, u * kBlock); x <= std::min(x1, u * kBlock + kBlock - 1); ++x)
                    if (nearness_[size_t(y * kWide + x)] <= nearest) return false;
        }
    return true;
}

}  // namespace engine
