#pragma once
// One wall of a house that stands, as seen from outside: where it has doors and windows, so that nothing hangs across them.
//
//     WallFace front(b, {from_yaw(yaw), base + ...}, width);      // its origin: the middle of the wall's foot
//     if (auto wall = front.free(x, 1, 2.2, 0.8)) ...             // 80 cm of wall near x, from 1 to 2.2 m up
#include <algorithm>
#include <optional>
#include <vector>

#include "game/worldkit/builder/map_builder.h"

namespace game {

class WallFace {
public:
    struct Hole {
        double x, half_width, low, high;
    };
    struct Stretch {
        double from, to;
        double fits(double x, double half) const {
            return std::clamp(x, from + half, std::max(from + half, to - half));
        }
    };

    WallFace(const MapBuilder& b, const Transform& face, double width);
    const std::optional<Hole>& door() const { return door_; }
    // Between two heights: the wall nearest to x that is at least so wide.
    std::optional<Stretch> free(double x, double low, double high, double least) const;

private:
    double edge_;  // [m] from the middle, but for the corner's stones
    std::optional<Hole> door_;
    std::vector<Hole> holes_;
};

// Takes the shapes of iron bars and panes: one looks through them, and bullets pass almost unhurt.
MapBody& grille_body(MapBuilder& b);

}  // namespace game
