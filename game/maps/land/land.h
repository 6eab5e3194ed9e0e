#pragma once
// How a map lies before anything stands on it: its places, roads and river, its coast and heights. Everything that
// is built on a map asks here. Nothing here takes random numbers or touches a builder, so any thread may ask.
//
//     double Land::coast_dist(p)   // [m] to the sea: negative on land, positive in the water
//
// The answers of this class are those of a meadow far inland, as the arenas need it.
#include "engine/base/noise.h"
#include "game/maps/land/river.h"

namespace game {

struct Bunker {
    Vec3 center{0};
    float yaw = 0;     // direction of the way into it
    float ground = 0;  // [m] of the level ground above it
};
struct BurnZone {  // ground over which a fire has gone
    Vec3 center{0};
    double radius = 0;
};

struct LevelGround {  // [m] a rectangle
    double x0, z0, x1, z1;
    double distance(Vec3 p) const;
};

struct LondonIsle {  // an island of its own, flat, behind a long bridge
    Vec3 center{0};
    Vec3 way{0, 0, 1};  // from there to the middle of the map, along the bridge
    double radius = 0;
    Vec3 landing{0};  // where the bridge's ramp meets its ground
    Vec3 beach{0};    // the middle of the one that faces it over the bay
    double sea = 0;   // [m] from its middle to the water's edge there
    Vec3 head{0};     // where the bridge's road begins on the mainland
    static constexpr double BEACH_ARC = 0.27, BEACH_SAND = 41;  // [rad] half of that beach; [m] its width
};

class Land {
public:
    virtual ~Land() = default;

    // [m] half the side of the square that is played on, of its outer walls, and of the ground
    double half = 120, wall = 122, ground = 210;
    double size_mult = 1;      // size of the map, with the valley's as 1
    bool drawn_coast = false;  // its coast follows a picture

    std::vector<Vec3> bases, houses, shelters;
    std::vector<MapPlace> pois,
        extra_pois;                       // they are built in this order, in which random numbers are taken
    std::vector<MapPlace> future_places;  // nothing stands there yet, but the ground is kept free
    std::vector<Bunker> bunkers;
    std::vector<BurnZone> burn_zones;
    Roads roads;
    River river;

    virtual double coast_dist(Vec3) const { return -kInfinity; }
    virtual double beach_width(Vec3) const { return 0; }  // [m]
    virtual double coast_sand(Vec3) const { return 0; }   // 0 to 1
    virtual double swamp_at(Vec3) const { return 0; }     // 0 to 1
    virtual double forest_at(Vec3) const { return 0; }    // 0 to 1
    virtual bool near_sea(Vec3, double /*margin*/) const { return false; }
    virtual bool is_water(Vec3) const { return false; }
    virtual Vec3 land_point(Vec3 p, double /*margin*/) const { return p; }  // the nearest dry point
    // The way through the rocks of that place; empty for none.
    virtual const std::vector<Vec3>& cave_path(Vec3 /*place*/) const {
        static const std::vector<Vec3> none;
        return none;
    }
    double burn_at(Vec3) const;  // 0 to 1
    // -1 to 1, before places and roads make the ground level.
    double hills_at(Vec3 p) const { return hills_.at(p.x, p.z); }
    double relief_at(Vec3 p) const {  // [m] the same
        const double h = 15 * hills_at(p);
        return h < 0 ? 0.55 * h : h;
    }
    virtual LondonIsle london() const { return {}; }

    virtual double _height_at(Vec3) const { return 0; }
    // Weights of dirt, of dry grass and of rock; and how little it is burnt.
    virtual Color _terrain_tint(Vec3, Vec3 /*normal*/) const { return {0, 0, 0, 1}; }

protected:
    SimplexNoise hills_{7, 0.013, 3, 0.42}, detail_{11, 0.045};
};

}  // namespace game
