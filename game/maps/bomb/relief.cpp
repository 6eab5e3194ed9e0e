// Raised floors, stairs, arches, and the roofs of passages: where one can walk.
#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/bomb/bomb_arena.h"

namespace game {
namespace {
using Map = MapBuilder;
constexpr Color kBeams = Map::WOOD.darkened(0.25f);
}  // namespace

void BombArena::upper_roof(const Ground& g) {
    // The centre is raised by half the thickness, so the underside lies at UPPER_ROOF.
    b.box(g.center + Vec3(0, BombLayout::UPPER_ROOF + 0.15, 0), Vec3(g.width, 0.3, g.depth),
          Map::CONCRETE.darkened(0.1f), Vec3(0), theme.pattern);
}

void BombArena::_platforms() {
    const Color top = theme.walls.front();
    // The character itself is the key, so floors of different height never share a rectangle, and
    // level_of() can read it back below.
    auto key = [&](IVec2 c) { return l.at(c) == 'h' || l.at(c) == 'u' ? int(l.at(c)) : kNone; };
    for (const CellRect& r : _rects(key)) {
        const Ground g = _rect_box(r);
        const double lv = BombLayout::level_of(char(r.key));
        const bool upper = r.key == 'u';
        b.box(g.center + Vec3(0, lv / 2, 0), Vec3(g.width, lv, g.depth), top.darkened(0.12f), Vec3(0),
              theme.pattern);
        foot_of_wall(g, top.darkened(0.12f));
        // A thin covering that is only drawn; the box above it in this loop carries whoever walks
        // here.
        b.visual_box(g.center + Vec3(0, lv + 0.03, 0), Vec3(g.width, 0.06, g.depth),
                     upper ? Map::WOOD : theme.floor.darkened(0.05f), Vec3(0),
                     upper ? P::FLOOR_WOOD : theme.floor_p);
        if (!upper) continue;
        upper_roof(g);
        const bool along_x = g.width >= g.depth;
        const double length = std::max(g.width, g.depth), across = std::min(g.width, g.depth);
        // Beams cross the shorter side. A length of 6 m puts them at -2.25, -0.75, 0.75 and 2.25
        // from the middle.
        for (double at = 0.75; at < length; at += 1.5) {
            const double off = at - length / 2, y = BombLayout::UPPER_ROOF - 0.08;
            b.visual_box(g.center + (along_x ? Vec3(off, y, 0) : Vec3(0, y, off)),
                         along_x ? Vec3(0.18, 0.18, across) : Vec3(across, 0.18, 0.18), kBeams, Vec3(0),
                         P::WOOD);
        }
    }
    l.each_cell([&](IVec2 c) {
        const double level = BombLayout::level_of(l.at(c));
        if (level == 0) return;
        for (IVec2 d : BombLayout::NEIGHBOURS) {
            const char next = l.at(c + d);
            // Only the higher side builds, so an edge gets one parapet. Stairs stay open, and
            // blocks or crates need none as they are not floor.
            if (BombLayout::is_floor(next) && next != '/' && BombLayout::level_of(next) < level)
                parapet(c, d);
        }
    });
}

void BombArena::parapet(IVec2 c, IVec2 d) {
    const Color top = theme.walls.front();
    const double lv = BombLayout::level_of(l.at(c)), roof = BombLayout::UPPER_ROOF;
    const Face f = face(c, d, -0.1);
    auto solid = [&](Vec3 place, Vec3 size, Color color, P pattern) {
        b.box(f.point(place), f.size(size), color, Vec3(0), pattern);
    };
    // The lower level ends with this plain wall. Everything after it is for the upper level, which
    // has a roof to carry.
    if (l.at(c) == 'h')
        return solid(Vec3(0, lv + 0.45, 0), Vec3(l.cell, 0.9, 0.2), top.darkened(0.2f), theme.pattern);
    solid(Vec3(0, lv + 0.5, 0), Vec3(l.cell, 1, 0.22), top.darkened(0.15f), theme.pattern);
    piece(f, Vec3(0, lv + 1.04, 0), Vec3(l.cell, 0.08, 0.32), kBeams, P::WOOD);
    piece(f, Vec3(0, roof - 0.15, 0), Vec3(l.cell, 0.3, 0.3), kBeams, P::WOOD);
    // Every second cell along an edge gets a post, standing on the parapet and reaching the roof:
    // from 3.2 + 1 = 4.2 up to 6.3 m.
    if ((c.x + c.y) % 2 == 0)
        solid(Vec3(-(l.cell / 2 - 0.12), (lv + 1 + roof) / 2, 0), Vec3(0.22, roof - lv - 1, 0.22), kBeams,
              P::WOOD);
    // Along a straight edge this picks one cell in five, in either direction.
    if (old_town() && (3 * c.x + c.y) % 5 == 0)
        piece(f, Vec3(0, lv + 0.45, 0.14), Vec3(1.1, 0.95, 0.03), SHUTTERS[(c.x + c.y) % 5].lightened(0.1f),
              P::PLAIN);
}

void BombArena::_stairs_build() {
    const Color color = theme.walls.front().darkened(0.1f);
    l.each_cell([&](IVec2 c) {
        if (l.at(c) != '/') return;
        const Vec3 p = flat(l.cell_pos(c));
        const BombLayout::Stair* stair = l.stair(c);
        // No direction rises from here, so the cell is paved flat.
        if (!stair) {
            b.visual_box(p + Vec3(0, 0.04, 0), Vec3(l.cell, 0.08, l.cell), color, Vec3(0), P::STONE);
            return;
        }
        const double rise = stair->high - stair->low;
        const Vec3 up(stair->up.x, 0, stair->up.y);
        for (int i = 0; i < 3; ++i) {
            // Each third is as high as its upper end. From 0 to 0.53 m the steps are 0.18, 0.36
            // and 0.53 high, all standing on the ground.
            const double height = lerp(stair->low, stair->high, (i + 1) / 3.0);
            const double deep = l.cell / 3;
            b.visual_box(p + up * float(((i + 0.5) / 3 - 0.5) * l.cell) + Vec3(0, height / 2, 0),
                         up.x != 0 ? Vec3(deep, height, l.cell) : Vec3(l.cell, height, deep), color, Vec3(0),
                         P::STONE);
        }
        // One walks on a smooth ramp, not on the steps.
        b.box(p + Vec3(0, (stair->low + stair->high) / 2 - 0.1, 0),
              Vec3(l.cell, 0.2, std::sqrt(l.cell * l.cell + rise * rise) + 0.05), color,
              Vec3(exact::atan2(rise, l.cell), yaw_forward(up), 0), P::STONE, false);
        // Fills the space below the ramp. The lowest stair of a run from the ground starts at 0
        // and needs no filling; one that starts at 0.53 gets a block up to 0.43.
        if (stair->low > 0.05) {
            const double high = stair->low - 0.1;
            b.box(p + Vec3(0, high / 2, 0), Vec3(l.cell, high, l.cell), color, Vec3(0), P::STONE, false);
        }
        // top belongs to the whole run, so its lower cells are roofed as well and not just the
        // last one.
        if (stair->top >= BombLayout::UPPER - 0.1) upper_roof({p, l.cell, l.cell});
    });
}

void BombArena::_arches() {
    constexpr double kLow = 2.8, kHigh = 6.6;
    for (const CellRect& r : _rects([&](IVec2 c) { return l.at(c) == 'd' ? 1 : kNone; })) {
        const Ground g = _rect_box(r);
        // Closes the wall above the opening, from 2.8 to 6.6 m. The trim below it reaches down to
        // 2.64, which is the height left to pass through.
        b.box(g.center + Vec3(0, (kLow + kHigh) / 2, 0), Vec3(g.width, kHigh - kLow, g.depth), theme.walls[1],
              Vec3(0), theme.pattern);
        b.visual_box(g.center + Vec3(0, 2.72, 0), Vec3(g.width + 0.1, 0.16, g.depth + 0.1), theme.trim,
                     Vec3(0), P::STONE);
    }
}

void BombArena::_roofs() {
    constexpr float kLampSeen = 45;  // [m]
    for (const CellRect& r : _rects([&](IVec2 c) { return covered(c) ? 1 : kNone; })) {
        const Ground g = _rect_box(r);
        // The slab is centred on ROOF_Y, so its underside is at 3.8 m; the lamps below hang from
        // that.
        b.box(g.center + Vec3(0, BombLayout::ROOF_Y, 0), Vec3(g.width, 0.4, g.depth),
              Map::CONCRETE.darkened(0.15f), Vec3(0), P::CONCRETE);
        b.visual_box(g.center + Vec3(0, 0.02, 0), Vec3(g.width, 0.04, g.depth), theme.indoor, Vec3(0),
                     P::FLOOR_TILE);
    }
    const int every = cells_of(4.5, 1);
    l.each_cell([&](IVec2 c) {
        // Lamps sit where a row and a column both divide by every, counted from the corner of the
        // grid and not of the passage. A passage that holds no such crossing stays without one.
        if (l.at(c) != ',' || c.x % every != 0 || c.y % every != 0) return;
        const Vec3 p = flat(l.cell_pos(c)) + Vec3(0, BombLayout::ROOF_Y, 0);
        // The light hangs 0.3 m below the glowing box that stands for its lamp.
        b.light(p - Vec3(0, 0.55, 0), {1, 0.9f, 0.7f}, 1.4, 7, 1).fade_begin = kLampSeen;
        b.glowing_box(p - Vec3(0, 0.25, 0), {0.9f, 0.06f, 0.25f}, {1, 0.95f, 0.8f});
    });
}

}  // namespace game
