// What one hides behind.
#include <algorithm>

#include "game/maps/bomb/bomb_arena.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {
using Map = MapBuilder;
}  // namespace

// Turns the cover characters of the layout into solid boxes and models, and answers whether a cell
// lies under a roof. _covers places cars and containers by whole rectangles first and then visits
// the cells for everything else, with one generator running through both passes. Where the
// catalogue has a model, a shell gives the look and the box beneath remains for its solidity. The
// questions about roofs go through _covered_near, which also decides how high a pillar stands.
bool BombArena::_covered_near(IVec2 c) const {
    return std::ranges::any_of(BombLayout::NEIGHBOURS, [&](IVec2 d) { return l.at(c + d) == ','; });
}

// A car or a container is covered as a whole: its roof has no hole over the one cell that touches the street.
bool BombArena::covered(IVec2 c) const {
    // Other characters are judged by their own cell alone; only 'k' and 'v' spread to connected
    // cells of the same character.
    const char ch = l.at(c);
    if (ch != 'k' && ch != 'v') return cell_covered(c);
    std::vector<IVec2> whole{c};
    // The list is both the queue and the record of visited cells. It grows inside the loop, so it
    // is walked by index; iterators or references into it would dangle.
    for (size_t i = 0; i < whole.size(); ++i) {
        if (cell_covered(whole[i])) return true;
        for (IVec2 d : BombLayout::NEIGHBOURS)
            if (const IVec2 next = whole[i] + d; l.at(next) == ch && !std::ranges::count(whole, next))
                whole.push_back(next);
    }
    return false;
}

// A ',' is covered by itself, and a pillar 'o' by one such neighbour. Other covers also need that
// no neighbour is walkable without being ',': a crate between ',' and a wall is covered, one
// between ',' and an open street cell is not.
bool BombArena::cell_covered(IVec2 c) const {
    const char ch = l.at(c);
    if (ch == ',') return true;
    if (std::string_view("kvcbxro").find(ch) == std::string_view::npos || !_covered_near(c)) return false;
    return ch == 'o' || std::ranges::none_of(BombLayout::NEIGHBOURS, [&](IVec2 d) {
               return l.at(c + d) != ',' && l.walkable(c + d);
           });
}

void BombArena::_covers() {
    Rng rng = generator(7);
    // kNone leaves a cell out of the rectangles. The key is the character itself, so a car and a
    // container side by side do not merge.
    auto key = [&](IVec2 c) { return l.at(c) == 'k' || l.at(c) == 'v' ? int(l.at(c)) : kNone; };
    for (const CellRect& r : _rects(key)) cover_rect(r, rng);
    // single_cover ignores 'k' and 'v', so nothing is placed twice.
    l.each_cell([&](IVec2 c) { single_cover(c, rng); });
}

void BombArena::cover_rect(const CellRect& r, Rng& rng) {
    const Ground g = _rect_box(r);
    if (r.key == 'v') {
        // The car points along the longer side of its rectangle, half of the time the other way
        // round, and up to 0.15 radians askew.
        const double across = g.depth >= g.width ? 0 : kTurn / 4;
        const double back = rng.real() < 0.5 ? kTurn / 2 : 0;
        return car(b, g.center, across + back + rng.real(-0.15, 0.15));
    }
    // The 0.1 leaves 5 cm free on each side, so neighbouring rectangles do not share a face.
    const Vec3 size(g.width - 0.1, big() ? 2.6 : 2.2, g.depth - 0.1),
        middle = g.center + Vec3(0, size.y / 2, 0);
    if (old_town()) {
        stack_of_crates(g.center, size);
        return;
    }
    // The pick depends on the place and takes no number from rng, so it leaves later covers alone.
    const std::string_view model = _pick_by_place(CONTAINERS, g.center);
    const bool there = has_model_(model);
    // A corner at 3, 2 gives (3 * 7 + 2) % 6 = 5; the list of colours must hold at least six.
    b.box(middle, size, Map::CONTAINER_COLORS[(r.x0 * 7 + r.y0) % 6], Vec3(0), P::METAL, !there);
    // Turned when x is the longer side, which lays the model's own z along it.
    if (there) _put_building({model, size.x > size.z}, g.center, size, {});
}

// To the eye a crate of the catalogue, in any size.
void BombArena::crate(Vec3 foot, Vec3 size, double yaw) {
    // A box is placed by its middle and a shell by its foot, hence the half height in the first
    // call only.
    const bool there = has_model_("crate");
    b.box(foot + Vec3(0, size.y / 2, 0), size, Map::WOOD, Vec3(0, yaw, 0), P::WOOD, !there);
    if (there) b.shells.push_back({"crate", {from_yaw(float(yaw)), foot}, size});
}

// As many as have room, solid as a whole.
void BombArena::stack_of_crates(Vec3 foot, Vec3 size) {
    constexpr double kSide = 1.3;  // [m] of one, more or less
    const bool there = has_model_("crate");
    b.box(foot + Vec3(0, size.y / 2, 0), size, Map::WOOD, Vec3(0), P::WOOD, !there);
    // At least one per axis. A stack of 4 by 2.2 by 2 m gets 3 by 2 by 2 crates of 1.33 by 1.1 by
    // 1 m, so they fill the box exactly.
    auto count = [](double length) { return std::max(round_i(length / kSide), 1); };
    const IVec3 all(count(size.x), count(size.y), count(size.z));
    const Vec3 one = size / Vec3(all);
    for (int x = 0; x < all.x && there; ++x)
        for (int y = 0; y < all.y; ++y)
            for (int z = 0; z < all.z; ++z) {
                // The half steps centre a crate in its place across the floor; y has none because
                // a shell stands on its foot.
                const Vec3 at = one * (Vec3(x, y, z) + Vec3(0.5f, 0, 0.5f)) - Vec3(size.x, 0, size.z) / 2.0f;
                // Quarter turns vary the visible sides. An odd number of them swaps width and
                // depth, so the size is swapped beforehand and the crate still fits its place.
                const float turned = float((x + 2 * y + 3 * z) % 4) * kPi / 2;
                const Vec3 own = (x + 2 * y + 3 * z) % 2 ? Vec3(one.z, one.y, one.x) : one;
                b.shells.push_back({"crate", {from_yaw(turned), foot + at}, own});
            }
}

// A block of concrete as roads are closed with: worn at its foot, and painted where cars should see it.
void BombArena::barrier(Vec3 foot, double side) {
    constexpr double kHigh = 1.1;
    b.box(foot + Vec3(0, kHigh / 2, 0), Vec3(side, kHigh, side), Map::CONCRETE, Vec3(0), P::CONCRETE);
    // Bands are for the eye only and a little wider than the block, because faces in one plane
    // would flicker.
    auto band = [&](double y, double high, double wider, Color color, P pattern) {
        b.visual_box(foot + Vec3(0, y, 0), Vec3(side + wider, high, side + wider), color, Vec3(0), pattern);
    };
    band(0.07, 0.14, 0.05, Map::CONCRETE.darkened(0.45f), P::CONCRETE);
    // The cap reaches from 1.01 to 1.11 m, one centimetre above the block, so the two tops do not
    // coincide.
    if (old_town()) return band(kHigh - 0.04, 0.1, 0.08, Map::STONE.darkened(0.15f), P::STONE);
    constexpr double kStripe = 0.17, kAt = 0.86;  // [m]
    band(kAt, kStripe, 0.012, {0.9f, 0.68f, 0.12f}, P::PAINT);
    // A side of 2.4 m gets round(2.4 / 0.34) = 7 dark stripes, about as wide as the gaps between
    // them.
    const int stripes = std::max(round_i(side / (2 * kStripe)), 1);
    for (int i = 0; i < stripes; ++i) {
        const double u = side * ((i + 0.5) / stripes - 0.5);
        // One bar runs right through the block and shows on two opposite faces. Being 0.02 wider
        // against 0.012, it stands 4 mm before the yellow paint.
        for (const bool on_x : {false, true})
            b.visual_box(foot + (on_x ? Vec3(0, kAt, u) : Vec3(u, kAt, 0)),
                         on_x ? Vec3(side + 0.02, kStripe, kStripe) : Vec3(kStripe, kStripe, side + 0.02),
                         {0.08f, 0.08f, 0.08f}, Vec3(0), P::PAINT);
    }
}

void BombArena::single_cover(IVec2 c, Rng& rng) {
    const Vec3 p = flat(l.cell_pos(c));
    const char ch = l.at(c);
    auto up = [&](double y) { return p + Vec3(0, y, 0); };
    switch (ch) {
        case 'c': {
            const double s = big() ? 2.1 : 1.35;
            const float yaw = float(rng.real(-0.12, 0.12));
            crate(p, Vec3(s), yaw);
            if (rng.real() >= 0.5) break;
            // Drawn one by one, since C++ leaves the order of evaluation among arguments open and
            // the map must come out the same everywhere.
            const double x = rng.real(-0.2, 0.2);
            const double z = rng.real(-0.2, 0.2);
            const float turn = float(rng.real(-0.5, 0.5));
            crate(up(s) + Vec3(x, 0, z), Vec3(0.6 * s), turn);
            break;
        }
        case 'b': {
            barrier(p, big() ? 2.4 : l.cell);
            break;
        }
        case 'x': {
            // Open ground to either side along x decides which way the sandbags face.
            const bool passes_x = l.walkable(c + IVec2(1, 0)) || l.walkable(c - IVec2(1, 0));
            sandbags(b, p, passes_x ? 0 : kTurn / 4, big() ? 2.8 : 1.6);
            break;
        }
        case 'r': {
            const bool explodes = rng.real() < 0.5;
            const double x = rng.real(-0.2, 0.2);
            const double z = rng.real(-0.2, 0.2);
            const std::string_view plain = old_town() ? "barril_vinho" : "barril_metal";
            prop(b, explodes ? "exploding_barrel" : plain, p + Vec3(x, 0, z), rng.real() * kTurn);
            break;
        }
        case 'o': {
            // A pillar next to a covered cell carries the roof; one in the open ends at 3.2 m.
            const double h = _covered_near(c) ? BombLayout::ROOF_Y : 3.2;
            const P stuff = old_town() ? P::STONE : P::CONCRETE;
            b.box(up(h / 2), Vec3(0.7, h, 0.7), theme.trim, Vec3(0), stuff);
            for (double y : {0.15, h - 0.15})
                b.visual_box(up(y), {0.95f, 0.3f, 0.95f}, theme.trim.darkened(0.2f), Vec3(0), stuff);
            break;
        }
        case 't': {
            const double side = 0.9 * l.cell;
            b.box(up(0.35), Vec3(side, 0.7, side), theme.walls.front().darkened(0.15f), Vec3(0),
                  theme.pattern);
            const double yaw = rng.real() * kTurn;
            // Set 10 cm below the top of its planter, which is 0.7 m high, so no gap shows at the
            // foot.
            _look(old_town() ? "coqueiro_b" : "arvore_cha_y", up(0.6), yaw, old_town() ? 0.42 : 0.9);
            break;
        }
        case 'j': {
            // Walkable on both sides along x means that one looks through along x, so the wall is
            // thin in that direction.
            const bool thin_x = l.walkable(c + IVec2(1, 0)) && l.walkable(c - IVec2(1, 0));
            auto wall = [&](double low, double high, double wider) {
                const double thick = 0.4 + wider, wide = l.cell + wider;
                return std::pair(up((low + high) / 2),
                                 thin_x ? Vec3(thick, high - low, wide) : Vec3(wide, high - low, thick));
            };
            // The gap between 1 and 2 m is the opening to see and shoot through. The sill below is
            // only visual and does not narrow it for collisions.
            for (const auto& [low, high] : {std::pair(0.0, 1.0), std::pair(2.0, 7.0)}) {
                const auto [at, size] = wall(low, high, 0);
                b.box(at, size, theme.walls.front(), Vec3(0), theme.pattern);
            }
            const auto [at, size] = wall(1, 1.06, 0.12);
            b.visual_box(at, size, Map::WOOD, Vec3(0), P::WOOD);
            break;
        }
        default: break;
    }
}

}  // namespace game
