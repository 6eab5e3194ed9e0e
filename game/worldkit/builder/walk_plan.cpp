#include "game/worldkit/builder/walk_plan.h"

namespace game {
namespace {

constexpr double BODY = 0.38, ROOM = 0.9;  // [m] kept from walls, and from furniture
constexpr int kStep = 1, kReach = 3;       // squares from where he stands to a point, and to what he takes

}  // namespace

WalkPlan::WalkPlan(const FloorRect& floor, std::span<const FloorRect> solid, std::vector<FloorPoint> points)
    : floor_(floor.grown(-BODY)), points_(std::move(points)) {
    columns_ = std::max(column(floor_.x1) + 1, 0), rows_ = std::max(row(floor_.z1) + 1, 0);
    blocked_.resize(size_t(columns_) * size_t(rows_));
    for (const FloorRect& it : solid) block(blocked_, it.grown(BODY));
    walked_ = walked(blocked_);
    std::erase_if(points_, [&](const FloorPoint& p) { return !any_near(walked_, p.x, p.z, kStep); });
}

void WalkPlan::block(Squares& squares, const FloorRect& rect) const {
    // A square is blocked with its middle.
    const int x0 = std::max(column(rect.x0 + CELL / 2), 0),
              x1 = std::min(column(rect.x1 - CELL / 2), columns_ - 1),
              z0 = std::max(row(rect.z0 + CELL / 2), 0), z1 = std::min(row(rect.z1 - CELL / 2), rows_ - 1);
    for (int z = z0; z <= z1; ++z)
        for (int x = x0; x <= x1; ++x) squares[size_t(z * columns_ + x)] = 1;
}

WalkPlan::Squares WalkPlan::walked(const Squares& blocked) const {
    Squares seen(blocked.size());
    if (points_.empty()) return seen;
    std::vector<std::pair<int, int>> next;
    auto visit = [&](int x, int z) {
        if (x < 0 || z < 0 || x >= columns_ || z >= rows_) return;
        const size_t at = size_t(z * columns_ + x);
        if (blocked[at] || seen[at]) return;
        seen[at] = 1;
        next.emplace_back(x, z);
    };
    const int x = column(points_[0].x), z = row(points_[0].z);
    for (int dz = -kStep; dz <= kStep && next.empty(); ++dz)
        for (int dx = -kStep; dx <= kStep && next.empty(); ++dx) visit(x + dx, z + dz);
    while (!next.empty()) {
        const auto [cx, cz] = next.back();
        next.pop_back();
        visit(cx - 1, cz), visit(cx + 1, cz), visit(cx, cz - 1), visit(cx, cz + 1);
    }
    return seen;
}

bool WalkPlan::any_near(const Squares& walked, double x, double z, int squares) const {
    const int cx = column(x), cz = row(z);
    for (int dz = -squares; dz <= squares; ++dz)
        for (int dx = -squares; dx <= squares; ++dx) {
            const int at_x = cx + dx, at_z = cz + dz;
            if (at_x >= 0 && at_z >= 0 && at_x < columns_ && at_z < rows_ &&
                walked[size_t(at_z * columns_ + at_x)])
                return true;
        }
    return false;
}

bool WalkPlan::leaves_ways(const FloorRect& piece) const {
    Squares blocked = blocked_;
    block(blocked, piece.grown(ROOM));
    const Squares left = walked(blocked);
    return std::ranges::all_of(points_, [&](const FloorPoint& p) { return any_near(left, p.x, p.z, kStep); });
}

void WalkPlan::put(const FloorRect& piece) {
    block(blocked_, piece.grown(ROOM));
    walked_ = walked(blocked_);
}

bool WalkPlan::comes_near(double x, double z) const { return any_near(walked_, x, z, kReach); }

}  // namespace game
