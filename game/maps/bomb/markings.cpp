// What is painted on the ground of the sites, the street lights, and the walls that keep everybody inside.
#include "engine/base/hash.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/worldkit/builder/props.h"

namespace game {

void BombArena::_site_marks() {
    for (const char site : {'A', 'B'}) {
        // A site that is not drawn has to be skipped here, since site_center() would answer with
        // the origin.
        const std::vector<IVec2> cells = l.site_cells(site);
        if (cells.empty()) continue;
        const Color color = site == 'A' ? Color{0.95f, 0.55f, 0.12f} : Color{0.2f, 0.6f, 0.95f};
        for (IVec2 c : cells)
            for (IVec2 d : BombLayout::NEIGHBOURS)
                if (l.walkable(c + d) && l.at(c + d) != site)
                    piece(face(c, d, -0.12), Vec3(0, 0.055, 0), Vec3(l.cell, 0.01, 0.18),
                          {0.95f, 0.8f, 0.15f}, P::PAINT);
        MapText floor;
        floor.text = std::string(1, site);
        floor.at = l.site_center(site) + Vec3(0, 0.07, 0);
        floor.font_size = 256;
        floor.pixel_size = 0.02f;
        floor.color = color.with_alpha(0.75f);
        floor.outline = 0;
        floor.painted = true;
        floor.basis = from_euler({-kPi / 2, 0, 0});
        // Copied before floor is moved away below; what is not set again, such as the pixel size,
        // stays the same.
        MapText sign = floor;
        sign.at = l.site_center(site) + Vec3(0, 7.5, 0);
        sign.font_size = 120;
        sign.color = color;
        sign.outline = 16;
        sign.painted = false;
        b.texts.push_back(std::move(floor));
        b.texts.push_back(std::move(sign));
    }
}

void BombArena::_street_lights() {
    const int gap = cells_of(15, 3);
    std::set<std::pair<int, int>> lit;
    l.each_inner_cell([&](IVec2 c) {
        const std::pair square(c.x / gap, c.y / gap);
        // The hash picks the cells, so a layout gets the same lights each time, at most one to a
        // square of gap by gap cells.
        if (l.at(c) != '.' || hash_of(c) % 3 != 0 || lit.contains(square)) return;
        if (before_signs_.contains({c.x, c.y})) return;
        for (IVec2 d : BombLayout::NEIGHBOURS) {
            if (l.at(c + d) != '#') continue;
            const Face f = face(c + d, -d, 0);
            // The hash is a multiple of 3 here, which still leaves it odd or even: 6 gives the
            // double post, 9 the wooden one.
            prop(b, hash_of(c) % 2 ? "poste_madeira" : "poste_duplo", f.point({0, 0, 0.35f}), f.yaw, 0.85,
                 false);
            lit.insert(square);
            return;
        }
    });
}

void BombArena::_border() {
    constexpr double kHigh = 40;
    const double width = l.W * l.cell, depth = l.H * l.cell;
    for (double side : {-1.0, 1.0}) {
        // Inner faces lie on the edge of the grid: a width of 60 m puts a wall from 30 to 31. The
        // extra 2 m of length close the corners.
        b.invisible_wall(Vec3(0, kHigh / 2, side * (depth / 2 + 0.5)), Vec3(width + 2, kHigh, 1));
        b.invisible_wall(Vec3(side * (width / 2 + 0.5), kHigh / 2, 0), Vec3(1, kHigh, depth + 2));
    }
}

}  // namespace game
