// The outer walls: columns of about 3 m with a window, a door or nothing in them.
#include <algorithm>

#include "game/worldkit/builder/building_context.h"
#include "game/worldkit/builder/facade.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr Color kIron{0.12f, 0.11f, 0.1f};
constexpr double kLeast = 0.02;  // [m] what is solid is thicker

// Heights and u are in the side's own frame, with u = 0 at its middle. _wall_side keeps one of
// these and changes only u0 from column to column.
struct Column {
    int side, storey;
    double u0, width, y, depth;  // its left edge; the storey's floor; the wall's middle plane
    double u() const { return u0 + width / 2; }
    double u1() const { return u0 + width; }
};

// Tries three points 0.45 inside the room, near both edges and in the middle. The storey plays no
// part, so the wall beside the stairs is kept without windows all the way up.
bool behind_stairs(const BuildingContext& c, const Column& col) {
    if (!c.stairs.exists) return false;
    FloorRect near = c.stairs.rect.grown(1.25);
    for (double u : {col.u0 + 0.3, col.u(), col.u1() - 0.3}) {
        Vec3 inside = _side_xf(col.side, Vec3(u, 0, col.depth - Map::WALL_T / 2 - 0.45));
        if (near.contains(inside.x, inside.z)) return true;
    }
    return false;
}

// A piece of wall between two u and two heights, and the lining of the room behind it. To the eye pieces overlap
// where they meet, or their edges would draw lines on the wall.
void piece(BuildingContext& c, const Column& col, double u0, double u1, double y0, double y1) {
    constexpr double kOverlap = 0.05, kInto = 0.1;  // [m] two bevels wide where the neighbour keeps its edge
    // Callers needn't check for empty pieces: a window whose sill is at the floor simply gets
    // nothing below it.
    if (u1 - u0 <= kLeast || y1 - y0 <= kLeast) return;
    Vec3 middle((u0 + u1) / 2, (y0 + y1) / 2, col.depth);
    _hpart(c, _side_xf(col.side, middle), _side_size(col.side, Vec3(u1 - u0, y1 - y0, Map::WALL_T)), c.wall,
           c.pattern, Vec3(0), true, false);
    // In a column from -1.5 to 1.5 with a door from -1 to 1, the left piece is drawn from -1.55 to
    // -1 and keeps its edge at the door, while the one above the door is drawn from -1.1 to 1.1.
    // What is solid isn't widened.
    const bool within = u0 > col.u0 && u1 < col.u1();  // above or below an opening
    const double left = within         ? u0 - kInto
                        : u0 <= col.u0 ? u0 - kOverlap
                                       : u0,
                 right = within           ? u1 + kInto
                         : u1 >= col.u1() ? u1 + kOverlap
                                          : u1;
    // _hpart copies this into the part it draws, so it must be off again before the lining is
    // made.
    c.wall_shadow = true;
    visual_part(c, _side_xf(col.side, Vec3((left + right) / 2, middle.y, col.depth)),
                _side_size(col.side, Vec3(right - left, y1 - y0, Map::WALL_T)), c.wall, c.pattern);
    c.wall_shadow = false;
    middle.z = static_cast<float>(col.depth - Map::WALL_T / 2 - 0.012);
    visual_part(c, _side_xf(col.side, middle), _side_size(col.side, Vec3(u1 - u0, y1 - y0, 0.024)), c.inner,
                c.inner_pattern);
}

// A course of stone that keeps the wet from the wall.
void plinth(BuildingContext& c, const Column& col, double u0, double u1) {
    constexpr double high = 0.4, thick = 0.025;
    // Only at the ground. Doors call this for the wall on either side of them, windows for the
    // whole column.
    if (col.storey > 0 || !c.dressed()) return;
    const double out = col.depth + Map::WALL_T / 2 + thick / 2;
    visual_part(c, _side_xf(col.side, Vec3((u0 + u1) / 2, high / 2, out)),
                _side_size(col.side, Vec3(u1 - u0, high, thick)),
                c.favela ? Map::CONCRETE.darkened(0.4f) : Map::STONE.darkened(0.25f),
                c.favela ? P::CONCRETE : P::STONE);
}

// Before a window that reaches down to the feet.
void balcony_guard(BuildingContext& c, const Column& col, double half) {
    // Only the rail is solid. The bars are no thicker than kLeast, so _hpart would leave them out
    // if they were solid too.
    double out = col.depth + Map::WALL_T / 2 + 0.05;
    _hpart(c, _side_xf(col.side, Vec3(col.u(), col.y + 1, out)),
           _side_size(col.side, Vec3(2 * half, 0.05, 0.05)), kIron, P::METAL);
    for (int k = 0; k < 7; ++k)
        visual_part(c, _side_xf(col.side, Vec3(col.u() - half + (k + 0.5) * 2 * half / 7, col.y + 0.73, out)),
                    _side_size(col.side, Vec3(0.02, 0.54, 0.02)), kIron, P::METAL);
}

// The opening is 2 m wide and 2.35 high. _wall_side asks for a column of at least 2.4, which
// leaves 0.2 of wall or more on each side.
void door_column(BuildingContext& c, const Column& col) {
    constexpr double half = 1, head = 2.35;
    double top = col.y + c.storey_height;
    piece(c, col, col.u0, col.u() - half, col.y, top);
    piece(c, col, col.u() + half, col.u1(), col.y, top);
    piece(c, col, col.u() - half, col.u() + half, col.y + head, top);
    plinth(c, col, col.u0, col.u() - half);
    plinth(c, col, col.u() + half, col.u1());
    c.openings.push_back({col.side, col.u(), half, col.y, col.y + head});
    _door_trim(c, col.side, col.u(), col.y, col.depth);
}

void window_column(BuildingContext& c, const Column& col) {
    // At least 0.25 of wall stays on each side: a column of 1.6 has a window no wider than 1.1.
    double half = std::min(c.window.half_width, col.width / 2 - 0.25), top = col.y + c.storey_height;
    piece(c, col, col.u0, col.u() - half, col.y, top);
    piece(c, col, col.u() + half, col.u1(), col.y, top);
    piece(c, col, col.u() - half, col.u() + half, col.y, col.y + c.window.sill);
    piece(c, col, col.u() - half, col.u() + half, col.y + c.window.head, top);
    plinth(c, col, col.u0, col.u1());
    if (c.window.sill < 0.6 && col.storey > 0) balcony_guard(c, col, half);
    // An opening's heights count from the building's base, but the head in `windows` counts from
    // the storey's floor. The window must be added before its trim, which is given the last one.
    c.openings.push_back({col.side, col.u(), half, col.y + c.window.sill, col.y + c.window.head});
    c.windows.push_back({col.side, col.u(), col.y, col.depth, half, c.window.head});
    _window_trim(c, c.windows.back());
}

void plain_column(BuildingContext& c, const Column& col, bool free) {
    double top = col.y + c.storey_height;
    piece(c, col, col.u0, col.u1(), col.y, top);
    plinth(c, col, col.u0, col.u1());
    // A large wall without a hole can hide what is behind it; at 3 m high it must be 2 m wide.
    // Columns with openings give no occluder, as one sees through them.
    if (col.width * c.storey_height >= 6) {
        auto corner = [&](double u, double y) { return c.place(_side_xf(col.side, Vec3(u, y, col.depth))); };
        c.b.occluder_quad(corner(col.u0, col.y), corner(col.u1(), col.y), corner(col.u1(), top),
                          corner(col.u0, top));
    }
    // Not where a ladder or the stairs are, so `panels` lists only bare wall that is free for
    // other things.
    if (free) c.panels.push_back({col.side, col.u(), col.y, col.depth, col.width});
}

void _wall_side(BuildingContext& c, int side, int storey) {
    // Front and back take the full width, and the other two sides fit between them, so the corners
    // aren't built twice.
    bool front = side % 2 == 0;
    double length = front ? c.width : c.depth - 2 * Map::WALL_T;
    // Columns are 3 m or wider unless the whole side is shorter: 12 m gives four of 3, 8 m gives
    // two of 4.
    int columns = std::max(1, trunc_i(length / 3));
    Column col{side,
               storey,
               0,
               length / columns,
               storey * c.storey_height,
               (front ? c.depth : c.width) / 2 - Map::WALL_T / 2};
    for (int i = 0; i < columns; ++i) {
        col.u0 = -length / 2 + i * col.width;
        // With an even number of columns the door is right of the middle: of four, it is the
        // third.
        bool door = storey == 0 && i == columns / 2 && (side == 0 || (side == 2 && c.options.doors >= 2)) &&
                    col.width >= 2.4;
        bool ladder = side == 1 && c.ladder_u && std::abs(col.u() - *c.ladder_u) < col.width / 2 + 0.9;
        // The front door stays even beside the stairs, or the house might have no entry. A back
        // door gives way to them.
        bool stairs = !(door && side == 0) && behind_stairs(c, col);
        // Drawn for every column, even where a door or ladder makes it useless, so that those
        // don't shift the numbers that follow.
        bool blank = c.b.rng.real() < 0.25;
        // The ground storey never falls. With damage of 0.4 a column is lost with a chance of 0.22
        // on the first storey above it and 0.32 on the next. The hole is noted as an opening of
        // full height.
        if (c.damage > 0 && storey > 0 && c.b.rng.real() < c.damage * (0.3 + 0.25 * storey)) {
            c.openings.push_back({side, col.u(), col.width / 2, col.y, col.y + c.storey_height});
            continue;
        }
        if (door && !ladder && !stairs)
            door_column(c, col);
        else if (ladder || stairs || blank || col.width < 1.6)
            plain_column(c, col, !ladder && !stairs);
        else
            window_column(c, col);
    }
}

}  // namespace

// Quarter turns about the vertical without any shift, so they serve for directions as well as
// points. On side 1, (2, 0, 6) becomes (6, 0, -2).
Vec3 _side_xf(int side, Vec3 p) {
    switch (side) {
        case 0: return p;
        case 1: return {p.z, p.y, -p.x};
        case 2: return {-p.x, p.y, -p.z};
        default: return {-p.z, p.y, p.x};
    }
}
Vec3 _side_size(int side, Vec3 size) { return side % 2 ? Vec3(size.z, size.y, size.x) : size; }

// Fills `openings`, `windows` and `panels`, so it must run before clear_openings, which can only
// avoid the holes it finds there.
void outer_walls(BuildingContext& c) {
    for (int side = 0; side < 4; ++side)
        for (int storey = 0; storey < c.storeys; ++storey) _wall_side(c, side, storey);
}

constexpr int kRunOff = 2;  // a picture: what rain washed down from the eaves, as far as there is wall

void keep_stains(BuildingContext& c, size_t first) {
    std::vector<MapDecal>& all = c.b.decals;
    all.erase(std::remove_if(all.begin() + std::ptrdiff_t(first), all.end(),
                             [](const MapDecal& it) { return it.picture != kRunOff; }),
              all.end());
}

void clear_openings(BuildingContext& c, size_t first) {
    constexpr double kStep = 0.25, kLeastHigh = 0.35;  // [m]
    // The transpose undoes the turn only because the basis is a pure rotation; with a scale in it
    // this would be wrong.
    const Mat3 to_house = glm::transpose(c.place.basis);
    auto hangs = [&](MapDecal& it) {
        const Vec3 out = to_house * it.normal, at = to_house * (it.center - c.place.origin);
        const int side = std::abs(out.z) > 0.5f ? (out.z > 0 ? 0 : 2) : (out.x > 0 ? 1 : 3);
        const Vec3 right = _side_xf(side, Vec3(1, 0, 0));
        // `most` is how far from the middle a decal can hang without passing the wall's end. It is
        // negative for one wider than the wall.
        const double half = glm::length(it.half_width), most = (side % 2 ? c.depth : c.width) / 2 - half,
                     was = glm::dot(at, right), top = at.y + it.half_height.y;
        double foot = at.y - it.half_height.y;
        auto move = [&](double u) { it.center += c.place.basis * right * float(u - was); };
        auto across = [&](double u, const WallOpening& hole) {
            return hole.side == side && std::abs(u - hole.u) < half + hole.half_width && foot < hole.high &&
                   top > hole.low;
        };
        // The upper bound is never below the lower one, as std::clamp requires, even when `most`
        // is negative. The search below then has no step to take and the decal goes.
        const double start = std::clamp(was, -most, std::max(most, -most));
        // Stains stay under the eaves and are cut short from below instead of moved. One from 3 to
        // 6 over a window from 4 to 5 keeps only the metre above it; 0.35 or less is removed.
        if (it.picture == kRunOff) {
            for (const WallOpening& hole : c.openings)
                if (across(start, hole)) foot = hole.high;
            move(start);
            it.center.y += float((foot + top) / 2) - at.y;
            it.half_height.y = float((top - foot) / 2);
            return top - foot > kLeastHigh;
        }
        // Looks to both sides in growing steps and takes the first free place, so a decal moves
        // little. Twice `most` is enough to reach the far end from anywhere.
        for (double aside = 0; aside <= 2 * most; aside += kStep)
            for (double u : {start + aside, start - aside}) {
                auto is_across = [&](const WallOpening& hole) { return across(u, hole); };
                if (std::abs(u) > most || std::ranges::any_of(c.openings, is_across) ||
                    std::ranges::any_of(c.overgrown, is_across))
                    continue;
                move(u);
                return true;
            }
        return false;
    };
    std::vector<MapDecal>& all = c.b.decals;
    const auto hung = all.begin() + std::ptrdiff_t(first);
    all.erase(std::remove_if(hung, all.end(), [&](MapDecal& it) { return !hangs(it); }), all.end());
}

void _hpart(BuildingContext& c, Vec3 center, Vec3 size, Color color, P pattern, Vec3 rotation, bool solid,
            bool visible) {
    const float least = std::min({size.x, size.y, size.z});
    if (least <= 0 || (solid && least <= float(kLeast))) return;
    // Floors are known by their shape alone: thin, level, wider than 3 m both ways and more than 1
    // m up. A new part of that shape will break up in a ruin too.
    bool floor = size.y < 0.3f && center.y > 1 && size.x > 3 && size.z > 3 && rotation == Vec3(0);
    if (c.damage > 0 && !c.split && floor) {
        // Quarters of a big floor still look like floors, so without this flag they would be split
        // again and again.
        c.split = true;
        Vec3 quarter(size.x / 2, size.y, size.z / 2);
        for (float x : {-0.25f, 0.25f})
            for (float z : {-0.25f, 0.25f}) {
                const Vec3 middle = center + Vec3(x * size.x, 0, z * size.z);
                // With damage of 0.4 each quarter is lost with a chance of 0.2. What is lost is
                // noted in `gaps` under the storey whose floor it was.
                if (c.b.rng.real() >= 0.5 * c.damage)
                    _hpart(c, middle, quarter, color, pattern, rotation, solid, visible);
                else
                    c.gaps.push_back({round_i(middle.y / c.storey_height),
                                      FloorRect::around(middle.x, middle.z, quarter.x, quarter.z)});
            }
        c.split = false;
        return;
    }
    // The solid shape stays in the building's frame; only the drawn part is taken into the world.
    Transform at{from_euler(rotation), center};
    if (solid) c.body.shapes.push_back({MapForm::box(size), at});
    if (!visible) return;
    MapPart& part = c.b._add_part(MapForm::box(size), c.place * at, c.b.material_of(color, pattern));
    part.keep_shadow = c.wall_shadow;
    part.building = true;
}

}  // namespace game
