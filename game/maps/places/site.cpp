#include "game/maps/places/site.h"

#include <algorithm>

#include "game/worldkit/builder/props.h"

namespace game {

// On plans.
constexpr Color kThing{0.33f, 0.34f, 0.33f}, kBags{0.5f, 0.45f, 0.32f}, kWall{0.45f, 0.4f, 0.36f};

Vec3 Site::ground(double x, double z) const {
    Vec3 p = at(x, 0, z);
    if (!flat) p.y = float(b.terrain_height(p));
    return p;
}

Site Site::on(double x, double z, double turn) const {
    Site site = *this;
    site.center = ground(x, z);
    site.yaw += turn;
    return site;
}
Site Site::within(Vec3 middle, double turn) const {
    Site site = *this;
    site.center = (*this)(middle);
    site.yaw += turn;
    return site;
}

void Site::box(Vec3 middle, Vec3 size, Color color, P pattern, Vec3 rotation) const {
    places._solid((*this)(middle), size, color, turned(rotation), pattern);
}
void Site::seen(Vec3 middle, Vec3 size, Color color, P pattern, Vec3 rotation) const {
    b.visual_box((*this)(middle), size, color, turned(rotation), pattern);
}
void Site::unseen(Vec3 middle, Vec3 size, P pattern, Vec3 rotation) const {
    places._solid((*this)(middle), size, MapBuilder::CONCRETE, turned(rotation), pattern, false);
}

void Site::beam(Vec3 from, Vec3 to, Vec2 section, Color color, P pattern, bool solid) const {
    const Vec3 way = (*this)(to) - (*this)(from);
    const Vec3 rotation = to_euler(looking_along(way));
    const Vec3 middle = (*this)((from + to) * 0.5f), size(section.x, section.y, glm::length(way));
    if (solid)
        places._solid(middle, size, color, rotation, pattern);
    else
        b.visual_box(middle, size, color, rotation, pattern);
}

void Site::wall(Vec3 from, Vec3 to, double height, double thickness, Color color, P pattern) const {
    b.wall_line((*this)(from), (*this)(to), height, thickness, color, pattern);
    places.draw_on_plan((*this)((from + to) * 0.5f), thickness, glm::length(to - from) + thickness, kWall,
                        yaw + yaw_front(to - from));
}
void Site::plane(Vec3 middle, Vec2 size, Color color, double lift, P pattern, double turn) const {
    b.plane((*this)(middle), size, color, yaw + turn, lift, pattern);
}
MapBody& Site::cylinder(Vec3 base, double radius, double height, Color color, int sides, P pattern) const {
    return b.cylinder((*this)(base), radius, height, color, sides, pattern);
}
void Site::seen_cylinder(Vec3 middle, double radius, double height, Color color, P pattern, int sides,
                         Vec3 rotation) const {
    b.visual_cylinder((*this)(middle), radius, height, color, turned(rotation), pattern, sides);
}
void Site::ramp(Vec3 foot, double width, double rise, double run, Color color, double turn) const {
    b.ramp((*this)(foot), width, rise, run, color, yaw + turn);
}

MapProp& Site::prop(std::string_view name, Vec3 base, double turn, double scale) const {
    const Vec3 size = glm::max(b.prop_box(name).size() * float(scale), Vec3(0.6f));
    places.draw_on_plan((*this)(base), size.x, size.z, kThing, yaw + turn);
    return game::prop(b, name, (*this)(base), yaw + turn, scale);
}
MapProp& Site::prop(std::string_view name, double x, double z, double turn, double scale) const {
    return on(x, z).prop(name, Vec3(0), turn, scale);
}
void Site::decor(std::string_view name, Vec3 base, double turn, double scale) const {
    game::prop(b, name, (*this)(base), yaw + turn, scale, false);
}
void Site::decor(std::string_view name, double x, double z, double turn, double scale) const {
    on(x, z).decor(name, Vec3(0), turn, scale);
}
void Site::parked(Vec3 base, double turn) const {
    car(b, (*this)(base), yaw + turn);
    places.draw_on_plan((*this)(base), 1.8, 4.2, kThing, yaw + turn);
}
void Site::bags(Vec3 base, double turn, double length) const {
    sandbags(b, (*this)(base), yaw + turn, length);
    places.draw_on_plan((*this)(base), length, 0.7, kBags, yaw + turn);
}

// Its floor lies over all of the ground inside its walls, or grass grows in the kitchen.
static double floor_level(const MapBuilder& b, const Site& in, Vec3 size) {
    constexpr double kSunk = 0.03;  // [m] less than its floor rises over its level
    const int across = int(size.x) + 1, along = int(size.z) + 1;
    double level = in.center.y;
    for (int i = 0; i <= across; ++i)
        for (int k = 0; k <= along; ++k) {
            const Vec3 p((double(i) / across - 0.5) * size.x, 0, (double(k) / along - 0.5) * size.z);
            level = std::max(level, b.terrain_height(in(p)) - kSunk);
        }
    return level;
}

SiteHouse Site::house(Vec3 base, Vec3 size, Color color, double turn, P pattern,
                      const BuildingOptions& options) const {
    Site in = within(base, turn);
    in.indoors = true;
    if (!flat) in.center.y = float(floor_level(b, in, size));
    return {building(b, in.center, size, color, in.yaw, pattern, options), in, size.x, size.z};
}
void Site::ladder(Vec3 foot, double height, double turn) const {
    // Climbers press forward: where there is no wall they would come out behind it.
    constexpr double kThin = 0.04, kBelowTop = 0.6;
    const Site it = within(foot, turn);
    MapBody& back =
        b.box(it(Vec3(0, (height - kBelowTop) / 2, -kThin / 2)), Vec3(0.6, height - kBelowTop, kThin),
              MapBuilder::GRAY, Vec3(0, it.yaw, 0), P::METAL, false);
    back.see_through = true;
    back.soft = 0.95f;
    b.ladders.push_back({(*this)(foot), float(yaw + turn), float(height)});
}

ChestSpot& Site::chest(Vec3 base, double turn, bool rare) const {
    return b.spots->chest_spots.emplace_back(
        ChestSpot{.pos = (*this)(base), .yaw = float(yaw + turn), .inside = indoors, .rare = rare});
}
void Site::loot(Vec3 base, std::string_view kind) const {
    b.spots->ground_loot_spots.push_back({.pos = (*this)(base), .kind = kind, .inside = indoors});
}
void Site::lamp(Vec3 middle, std::string_view kind) const {
    b.spots->light_spots.push_back({(*this)(middle), kind});
}
void Site::footprint(double x0, double z0, double x1, double z1) const {
    b._mark_footprint(center, from_yaw(float(yaw)), Vec3(x0, 0, z0), Vec3(x1, 0, z1));
}

}  // namespace game
