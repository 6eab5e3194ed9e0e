#pragma once
// Small maps for deathmatch. Each is a list of steps, so that the loading screen goes on while a map is built.
//
//     for (const ArenaStep& step : VILLAGE) step.build(arena);
#include <span>
#include <string_view>
#include <vector>

#include "game/maps/places/site.h"

namespace game {

class Arena {
public:
    explicit Arena(MapBuilder& builder) : b(builder), places(builder, land, found) { places.plan = &_mm; }
    Arena(const Arena&) = delete;

    MapBuilder& b;
    Land land;
    Found found;
    Places places;
    Site s{places, Vec3(0)};
    std::vector<MinimapRect> _mm;  // the later ones cover the earlier

    void _rect(double x0, double z0, double x1, double z1, Color color);
    void rect_around(Vec3 at, double width, double depth, Color color, double yaw = 0) {
        places.draw_on_plan(at, width, depth, color, yaw);
    }

    void _house(Vec3 center, Vec3 size, Color color, double yaw = 0, Pattern pattern = Pattern::by_color,
                const BuildingOptions& options = {});
    void _container(Vec3 p, double yaw, int stacked = 0);
    void _crates(Vec3 p, int count = 2, double yaw = 0);
    void _stall(Vec3 p, double yaw);
};

struct ArenaStep {
    float share;  // share of the whole build that is done before this step
    std::string_view text;
    void (*build)(Arena&);
};

extern const std::span<const ArenaStep> VILLAGE, WAREHOUSE;

namespace village {
inline constexpr double EDGE = 34, STREET_W = 6, PLAZA = 14;  // [m] half the side of the square; widths
std::vector<RoadLine> streets();
}  // namespace village
namespace warehouse {
inline constexpr double HX = 32, HZ = 24, HEIGHT = 9, DECK_Y = 3.6;  // [m]
}

}  // namespace game
