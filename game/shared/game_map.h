#pragma once
// The map that is being played: every map derives from this, whatever it is made of. Where there is none, grass
// reaches as far as one walks, all of it inland.
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/image.h"
#include "engine/tree/sequence.h"
#include "game/shared/seam.h"

namespace engine {
class NavMesh;
}

namespace game {

class MapBuilder;

struct MapPlace {
    std::string name;
    Vec3 pos{0};
    float r = 22;           // [m]
    std::string kind = {};  // of the island's further places
    float clear = 0;        // [m] round it that nothing else may take; 0: as its radius
    bool slope = false;     // the ground under it keeps its slope
};

inline float poi_clear(const MapPlace& place) { return place.clear > 0 ? place.clear : place.r; }

struct RoadLine {
    std::vector<Vec3> pts;
    float w = 0;  // [m], as its length
    bool asphalt = false;
    float len = 0;
};

struct BombSite {
    Vec3 center{0};
    std::vector<IVec2> cells;
};

struct BombPlan {                           // of an arena for bomb rounds
    std::vector<Vec3> spawns_t, spawns_ct;  // of the attackers, of the defenders
    std::map<std::string, BombSite> sites;  // "A", "B"
    std::map<std::string, std::vector<std::vector<std::string>>> routes;  // to a site, by waypoints
    std::map<std::string, Vec3> waypoints;
    std::map<std::string, std::vector<Vec3>> holds;  // "A", "B", "meio"
};

struct Critter {  // an animal that the match sets free
    std::string_view kind;
    Vec3 pos{0};
    float yaw = 0;
};
struct AnimalPen {
    Vec3 center{0};
    Vec2 half{0};  // [m] across and along
    float yaw = 0;
    std::string_view kind = {};  // "vaca", "porco", "galinha"
};
struct Found {  // what the places of a map leave for the match besides the builder's records
    std::vector<Critter> critters = {};
    std::vector<AnimalPen> animal_pens = {};
    std::vector<Vec3> bear_lairs = {};  // on the ground
    std::vector<Vec3> balls = {};       // where a football falls onto its pitch
};

class GameMap : public Seam<GameMap> {
public:
    virtual ~GameMap() = default;

    // --- building ------------------------------------------------------------------------------------------
    std::function<void(float share, std::string_view stage)> on_progress;
    virtual Sequence build(MapBuilder&) { co_return; }
    MapBuilder* b = nullptr;  // the builder that has built this map

    // --- its shape and names -------------------------------------------------------------------------------
    static constexpr float BOTTOM = -30;  // [m] whatever is below it has fallen out of the world
    float half = 120;                     // [m] from the middle to the edge of its square
    std::string map_name;
    std::vector<Vec3> bases;
    std::vector<MapPlace> pois;
    virtual std::vector<MapPlace> all_places() const { return pois; }
    virtual std::string_view ground_surface(Vec3) const { return "grama"; }  // of the terrain
    virtual float terrain_height(Vec3) const { return 0; }
    Found found;

    // --- its pictures --------------------------------------------------------------------------------------
    TexturePtr minimap_texture;
    virtual float minimap_half() const { return half; }  // [m] that it covers each way
    TexturePtr top_tex;  // the map from above, when the mode has had a picture made
    Vec3 top_center{0};
    float top_half = 0;

    // --- water and coast -----------------------------------------------------------------------------------
    virtual bool is_water(Vec3) const { return false; }
    virtual void freeze_water() {}
    virtual bool has_coast() const { return false; }
    virtual float coast_dist(Vec3) const { return -kInfinity; }  // [m], negative inland
    virtual Vec3 land_point(Vec3 point, float /*margin*/) const { return point; }
    // [m] to the nearest shore, from either side.
    virtual float shore_dist(Vec3 p) const { return std::abs(coast_dist(p)); }
    Vec3 island_c{0};  // a smaller island beside the main one, with its radius [m]; 0: there is none
    float island_r = 0;
    // [m] from its middle, less what its coast bulges on that side: whoever is nearer than its radius stands on it.
    virtual float island_dist(Vec3 p) const { return island_r > 0 ? flat_distance(p, island_c) : kInfinity; }

    // --- roads ---------------------------------------------------------------------------------------------
    virtual const std::vector<RoadLine>& road_lines() const { return no_roads_; }
    struct OnLine {
        Vec3 point{0}, direction{0, 0, -1};
    };
    virtual OnLine line_sample(const RoadLine&, float /*s*/) const { return {}; }
    // Along the roads; empty where no road leads there or the nearest is more than `max_off` metres away.
    virtual std::vector<Vec3> road_route(Vec3 /*from*/, Vec3 /*to*/, float /*max_off*/ = 80) const {
        return {};
    }

    // [m] the highest ledge that hands hold: nobody leaves an arena over its roofs
    float highest_ledge = kInfinity;

    // --- arenas --------------------------------------------------------------------------------------------
    std::vector<Vec3> spawns;
    bool indoor = false;
    float view_half = 60;                           // [m] that the picture from above covers each way
    float spawn_max_y = 1;                          // [m]
    virtual void keep_connected(const NavMesh&) {}  // drops spawns that most others cannot reach
    virtual const BombPlan* bomb_plan() const { return nullptr; }
    virtual std::string_view site_at(Vec3) const { return ""; }  // "A", "B" or ""

private:
    std::vector<RoadLine> no_roads_;
};

}  // namespace game
