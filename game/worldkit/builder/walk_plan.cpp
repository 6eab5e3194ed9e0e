#include "game/worldkit/builder/walk_plan.h"

#include <utility>

namespace game {
namespace {

constexpr double BODY = 0.38, ROOM = 0.9;  // [m] kept from walls, and from furniture
constexpr int kStep = 1, kReach = 3;  // squares from where a person stands to a point, and to a thing to take

// All of the free bits that hang together with some of the seeds.
uint64_t spread(uint64_t seeds, uint64_t free) {
    seeds &= free;
    uint64_t up = seeds | (free & ~(free + seeds));  // a carry runs through them
    for (int by = 1; by < 64; by *= 2) up |= free & up >> by, free &= free >> by;
    return up;
}

}  // namespace

WalkPlan::WalkPlan(const FloorRect& floor, std::span<const FloorRect> solid, std::vector<FloorPoint> points)
    : floor_(floor.grown(-BODY)), points_(std::move(points)) {
    columns_ = std::max(column(floor_.x1) + 1, 0), rows_ = std::max(row(floor_.z1) + 1, 0);
    free_.words = (columns_ + 63) / 64;
    free_.bits.resize(size_t(free_.words) * size_t(rows_));
    for (int z = 0; z < rows_; ++z)
        for (int x = 0; x < columns_; ++x) free_.set(x, z);
    for (const FloorRect& it : solid) block(free_, it.grown(BODY));
    walked_ = walked(free_);
    std::erase_if(points_, [&](const FloorPoint& p) { return !any_near(walked_, p.x, p.z, kStep); });
}

void WalkPlan::block(Squares& free, const FloorRect& rect) const {
    // A square is blocked with its middle.
    const int x0 = std::max(column(rect.x0 + CELL / 2), 0),
              x1 = std::min(column(rect.x1 - CELL / 2), columns_ - 1),
              z0 = std::max(row(rect.z0 + CELL / 2), 0), z1 = std::min(row(rect.z1 - CELL / 2), rows_ - 1);
    for (int z = z0; z <= z1; ++z)
        for (int x = x0; x <= x1; ++x) free.row(z)[x / 64] &= ~(uint64_t(1) << (x % 64));
}

WalkPlan::Squares WalkPlan::walked(const Squares& free) const {
    Squares seen{free.words, std::vector<uint64_t>(free.bits.size())};
    if (points_.empty()) return seen;
    const int x = column(points_[0].x), z = row(points_[0].z);
    auto start = [&] {
        for (int dz = -kStep; dz <= kStep; ++dz)
            for (int dx = -kStep; dx <= kStep; ++dx) {
                const int at_x = x + dx, at_z = z + dz;
                if (at_x < 0 || at_z < 0 || at_x >= columns_ || at_z >= rows_ || !free.at(at_x, at_z))
                    continue;
                return seen.set(at_x, at_z), true;
            }
        return false;
    };
    if (!start()) return seen;
    // Down and up over the rows until no more comes; each takes what reaches it from the rows and words beside it.
    auto take = [&](int at) {
        bool more = false;
        for (int word = 0; word < free.words; ++word) {
            uint64_t& own = seen.row(at)[word];
            uint64_t seeds = own;
            if (at > 0) seeds |= seen.row(at - 1)[word];
            if (at + 1 < rows_) seeds |= seen.row(at + 1)[word];
            if (word > 0) seeds |= seen.row(at)[word - 1] >> 63;
            if (word + 1 < free.words) seeds |= seen.row(at)[word + 1] << 63;
            const uint64_t all = spread(seeds, free.row(at)[word]);
            more |= std::exchange(own, all) != all;
        }
        return more;
    };
    for (bool more = true; more;) {
        more = false;
        for (int at = 0; at < rows_; ++at) more |= take(at);
        for (int at = rows_; at-- > 0;) more |= take(at);
    }
    return seen;
}

bool WalkPlan::any_near(const Squares& walked, double x, double z, int squares) const {
    const int cx = column(x), cz = row(z);
    for (int dz = -squares; dz <= squares; ++dz)
        for (int dx = -squares; dx <= squares; ++dx) {
            const int at_x = cx + dx, at_z = cz + dz;
            if (at_x >= 0 && at_z >= 0 && at_x < columns_ && at_z < rows_ && walked.at(at_x, at_z))
                return true;
        }
    return false;
}

bool WalkPlan::leaves_ways(const FloorRect& piece) const {
    Squares free = free_;
    block(free, piece.grown(ROOM));
    const Squares left = walked(free);
    return std::ranges::all_of(points_, [&](const FloorPoint& p) { return any_near(left, p.x, p.z, kStep); });
}

void WalkPlan::put(const FloorRect& piece) {
    block(free_, piece.grown(ROOM));
    walked_ = walked(free_);
}

bool WalkPlan::comes_near(double x, double z) const { return any_near(walked_, x, z, kReach); }

}  // namespace game
