#pragma once
// The frame of a place, so that its recipe reads like a plan: x across, z along and y up, in metres from its
// middle and turned with it.
//
//     Site s(places, c, yaw);
//     s.prop("gerador", 31, 9, 0.5);                        // on the ground there, turned half a radian further
//     s.box({4, 0.5f, 2}, {2, 1, 2}, Map::WOOD);            // its middle half a metre above the site's own level
//     s.wall({-9, 0, 8}, {9, 0, 8}, 2.4, 0.3, Map::BRICK);
//     Site yard = s.on(40, 12, kTurn / 4);                  // a plan within the plan, level with the ground there
//     SiteHouse shed = yard.house({0, 0, -6}, {14, 4.5f, 9}, Map::WALL_A, 0, P::PLASTER, {.sem_moveis = true});
//     shed.stock(2, {"arma", "cura"});                      // chests in its corners, loot along its axis
//
// Two numbers mean "on the ground there", whatever the terrain does; a point has its height over the site's level.
// So things that belong together are built around one level, and things that merely stand about follow the hill. On
// a quay or a deck, `.flat = true` makes the site's level its ground.
//
// Solid boxes join one body between `places._begin_group()` and `_end_group()`: do so where there are hundreds. On
// maps with a plan, solid things draw themselves on it.
#include <initializer_list>

#include "game/maps/places/places.h"

namespace game {

class Site;
struct SiteHouse;

inline constexpr Color OBRA_AMARELO{0.92f, 0.68f, 0.14f};  // of machines, cranes and lines that warn

class Site {
public:
    using P = Pattern;

    Site(Places& places, Vec3 center, double yaw = 0, bool flat = false)
        : places(places), b(places.b), center(center), yaw(yaw), flat(flat) {}

    Places& places;
    MapBuilder& b;
    Vec3 center{0};  // its y is the site's level
    double yaw = 0;
    bool flat = false;     // its ground is its own level, not the terrain
    bool indoors = false;  // chests and loot that are put down in it lie indoors

    // --- where ---------------------------------------------------------------------------------------------
    Vec3 at(double x, double y, double z) const { return (*this)(Vec3(x, y, z)); }
    Vec3 operator()(Vec3 local) const { return place_in(center, yaw, local); }  // in the world
    Vec3 ground(double x, double z) const;                                      // in the world
    Site on(double x, double z, double turn = 0) const;                         // level with the ground there
    Site within(Vec3 middle, double turn = 0) const;

    // --- shapes; a rotation is pitch, yaw and roll on top of the site's turn -------------------------------
    void box(Vec3 middle, Vec3 size, Color color, P pattern = P::by_color, Vec3 rotation = Vec3(0)) const;
    void seen(Vec3 middle, Vec3 size, Color color, P pattern = P::by_color, Vec3 rotation = Vec3(0)) const;
    void unseen(Vec3 middle, Vec3 size, P pattern = P::by_color, Vec3 rotation = Vec3(0)) const;
    // A bar from one point to another. The size is its section: across, and up or along z for upright ones.
    void beam(Vec3 from, Vec3 to, Vec2 section, Color color, P pattern = P::METAL, bool solid = false) const;
    void wall(Vec3 from, Vec3 to, double height, double thickness, Color color,
              P pattern = P::by_color) const;
    void plane(Vec3 middle, Vec2 size, Color color, double lift, P pattern = P::by_color,
               double turn = 0) const;
    MapBody& cylinder(Vec3 base, double radius, double height, Color color, int sides = 10,
                      P pattern = P::by_color) const;
    void seen_cylinder(Vec3 middle, double radius, double height, Color color, P pattern = P::by_color,
                       int sides = 12, Vec3 rotation = Vec3(0)) const;
    // Stairs that climb from their foot along -z, turned.
    void ramp(Vec3 foot, double width, double rise, double run, Color color, double turn = 0) const;

    // --- things --------------------------------------------------------------------------------------------
    MapProp& prop(std::string_view name, double x, double z, double turn = 0, double scale = 1) const;
    MapProp& prop(std::string_view name, Vec3 base, double turn = 0, double scale = 1) const;
    void decor(std::string_view name, double x, double z, double turn = 0, double scale = 1) const;
    // Fighters and bullets pass through it.
    void decor(std::string_view name, Vec3 base, double turn = 0, double scale = 1) const;
    void parked(Vec3 base, double turn) const;  // a random car, or the wreck of one
    void bags(Vec3 base, double turn = 0, double length = 3) const;
    SiteHouse house(Vec3 base, Vec3 size, Color color, double turn = 0, P pattern = P::by_color,
                    const BuildingOptions& options = {}) const;
    // A ladder that is climbed from its +z side, and left over its top.
    void ladder(Vec3 foot, double height, double turn = 0) const;
    void sign(std::string text, Vec3 middle, double scale = 1) const {
        b.sign(std::move(text), (*this)(middle), scale);
    }

    // --- what a match finds there --------------------------------------------------------------------------
    ChestSpot& chest(Vec3 base, double turn = 0, bool rare = false) const;
    void loot(Vec3 base, std::string_view kind) const;             // "arma", "cura", "suporte"
    void lamp(Vec3 middle, std::string_view kind = "casa") const;  // lit at night; "casa", "poste", "vela"
    void footprint(double x0, double z0, double x1, double z1) const;  // nothing grows here

private:
    Vec3 turned(Vec3 rotation) const { return {rotation.x, rotation.y + float(yaw), rotation.z}; }
};

struct SiteHouse : BuildingResult {
    Site in;  // its frame: the front door at +z
    double width = 0, depth = 0;
    void stock(int chests, std::initializer_list<std::string_view> kinds) const {
        in.places._inner_spots(*this, in.center, in.yaw, width, depth, chests, {kinds.begin(), kinds.size()});
    }
};

}  // namespace game
