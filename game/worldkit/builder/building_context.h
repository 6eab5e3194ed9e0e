#pragma once
// What the steps that build one house share, from its outer walls to its furniture. Only for those files.
#include <optional>

#include "game/worldkit/builder/building.h"
#include "game/worldkit/builder/walk_plan.h"

namespace game {

struct WindowStyle {  // [m] heights from the storey's floor
    double half_width, sill, head;
    int mullions;
};

struct StairPlan {
    bool exists = false, to_roof = false;
    bool along_z = true;
    bool alternating = false;  // two strips side by side, every second flight climbs back
    double run = 0;            // [m] a flight's length on the ground
    int flights = 0;
    FloorRect rect;
    std::vector<FloorRect> strips;
};

// Sides: 0 front (+z), 1 right, 2 back, 3 left. u runs to the right as seen from outside, depth outward.
struct WallWindow {
    int side;
    double u, y, depth;       // of its middle; the storey's floor; the wall's middle plane
    double half_width, head;  // of the opening
};
struct WallOpening {  // a door, a window, or where the wall fell
    int side;
    double u, half_width, low, high;
};
struct WallPanel {  // without an opening
    int side;
    double u, y, depth, width;
};

struct RoomBlock {  // where nothing may stand, for a door or a wall
    int storey = 0;
    FloorRect rect;
    FloorRect bathroom = {};  // of a bathroom's block
};
struct FloorSpot {
    int storey = 0;
    double x = 0, z = 0;
};
struct Furniture {
    int storey = 0;
    FloorRect rect;
    double high = 0;  // [m] where it counts
};

struct BuildingContext {
    BuildingContext(MapBuilder& b, Vec3 base, Vec3 size, Color color, double yaw, Pattern pattern,
                    const BuildingOptions& options);

    MapBuilder& b;
    MapBody& body;               // each solid part is one of its shapes
    MapBody* grilles = nullptr;  // but iron bars
    BuildingOptions options;
    Vec3 base{0};
    double yaw = 0;
    Transform place;  // from the building's frame into the world
    double width = 0, depth = 0, height = 0;
    int storeys = 1;
    double storey_height = 3;

    double damage = 0;
    bool favela = false, plain = false, pitched = false;
    Color wall, accent, inner;
    Pattern pattern = Pattern::PLASTER, inner_pattern = Pattern::WALL_IN;
    int64_t hash = 0;  // made of the place: for choices that take no random number of the builder
    bool no_door = false;
    int door_style = 0;
    WindowStyle window{};
    StairPlan stairs;
    std::optional<double> ladder_u;  // on side 1

    bool wall_shadow = false;  // while walls are made: they cast shadows however small they are
    bool split = false;        // while a damaged floor falls apart
    std::vector<WallWindow> windows;
    std::vector<WallOpening> openings;
    std::vector<WallOpening> overgrown;  // where ivy hides the wall
    std::vector<WallPanel> panels;
    std::vector<FloorRect> zones;  // the rooms of a storey, that of the entry first
    std::vector<RoomBlock> blocks;
    std::vector<Furniture> furniture;
    std::vector<Furniture> inner_walls;  // and what is built in
    std::vector<FloorSpot> ways;         // before doors and stairs, where one must come
    std::vector<Furniture> gaps;         // what has fallen out of the floors of a ruin
    std::vector<WalkPlan> walks;         // of the furnished storeys, and of a ruin's
    std::vector<FloorSpot> chests, roof_chests;

    bool has(BuildingFinish finish) const { return options.finish == finish; }
    bool dressed() const { return !plain && has(BuildingFinish::house); }
    double inner_x() const { return width / 2 - MapBuilder::WALL_T; }
    double inner_z() const { return depth / 2 - MapBuilder::WALL_T; }
    double long_side() const { return std::max(width, depth); }
    double short_side() const { return std::min(width, depth); }
    // All glass of a building is drawn with one square of the map.
    IVec2 glass_block() const { return {floor_i(base.x / 96), floor_i(base.z / 96)}; }
    Vec3 world(double x, double y, double z) const { return place(Vec3(x, y, z)); }
};

// A box in the building's frame. Damaged floors lose parts of it.
void _hpart(BuildingContext& c, Vec3 center, Vec3 size, Color color, Pattern pattern, Vec3 rotation = Vec3(0),
            bool solid = true, bool visible = true);
inline void visual_part(BuildingContext& c, Vec3 center, Vec3 size, Color color, Pattern pattern,
                        Vec3 rotation = Vec3(0)) {
    _hpart(c, center, size, color, pattern, rotation, false);
}

// From (u, y, depth) of a side to the building's frame, and sizes along u, up and across.
Vec3 _side_xf(int side, Vec3 point);
Vec3 _side_size(int side, Vec3 size);

void outer_walls(BuildingContext& c);
// Decals from number `first` on hang on walls: moves those aside that have no wall there or are hidden by ivy, or
// removes them.
void clear_openings(BuildingContext& c, size_t first);
void keep_stains(BuildingContext& c, size_t first);  // of these: nobody pastes bills on a ship
void build_roof(BuildingContext& c);
void _rubble(BuildingContext& c);

}  // namespace game
