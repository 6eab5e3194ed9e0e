#include "game/worldkit/builder/wall_face.h"

namespace game {

WallFace::WallFace(const MapBuilder& b, const Transform& face, double width) : edge_(width / 2 - 0.25) {
    const Transform to_face = face.inverse();
    for (const NavLink& it : b.nav_links) {
        if (flat_distance(it.from, face.origin) > width) continue;
        const Vec3 in = to_face(it.from), out = to_face(it.to);
        if (in.z < 0 && out.z > 0 && std::abs(in.x - out.x) < 0.1f && std::abs(in.x) < width / 2 &&
            std::abs(in.y) < 0.5f)
            door_ = {in.x, 1, 0, 2.35};
    }
    if (door_) holes_.push_back(*door_);
    for (const MapPane& it : b.panes) {
        if (flat_distance(it.center, face.origin) > width) continue;
        const Vec3 at = to_face(it.center);
        constexpr float kWall = 0.4f;  // [m]
        if (std::abs(at.z) < kWall && glm::dot(it.normal, face.basis[2]) > 0.9f)
            holes_.push_back({at.x, it.half_width, at.y - it.half_height, at.y + it.half_height});
    }
    std::ranges::sort(holes_, {}, &Hole::x);
}

std::optional<WallFace::Stretch> WallFace::free(double x, double low, double high, double least) const {
    constexpr double kTrim = 0.25;  // [m] round each opening
    std::optional<Stretch> best;
    auto away = [&](const Stretch& it) { return std::max({it.from - x, x - it.to, 0.0}); };
    double from = -edge_;
    auto offer = [&](double to) {
        const Stretch it{from, std::min(to, edge_)};
        if (it.to - it.from >= least && (!best || away(it) < away(*best))) best = it;
    };
    for (const Hole& it : holes_) {
        if (it.low - kTrim >= high || it.high + kTrim <= low) continue;
        offer(it.x - it.half_width - kTrim);
        from = std::max(from, it.x + it.half_width + kTrim);
    }
    offer(edge_);
    return best;
}

MapBody& grille_body(MapBuilder& b) {
    MapBody& body = b.group_body();
    body.surface = "metal";
    body.soft = 0.95f;
    body.see_through = true;
    return body;
}

}  // namespace game
