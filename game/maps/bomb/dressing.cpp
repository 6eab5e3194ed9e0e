// The landmark, what weather and people left on the walls, where the sides start, and things along the walls.
#include <algorithm>

#include "engine/base/hash.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {
using Map = MapBuilder;
}  // namespace

// Dresses the finished walls and streets with a landmark, marks on walls, gear where the sides
// start, dirt and loose things. _art and _decor are the two ways in, and both do nothing unless
// fine() holds. _art passes one generator through walls, then the starts of T and C, then dirt, so
// a draw added to an early step changes all that follows. _decor has a generator of its own and is
// not affected by that. Places on a wall come from a Face, whose coordinates run along the wall,
// up, and out of it.
void BombArena::_art() {
    if (!fine()) return;
    _landmark();
    Rng rng = generator(101);
    l.each_inner_cell([&](IVec2 c) {
        if (l.at(c) != '#' || under_model(c)) return;
        for (IVec2 d : BombLayout::NEIGHBOURS)
            if (std::string_view(".ABTC").find(l.at(c + d)) != std::string_view::npos) wall_art(c, d, rng);
    });
    for (const char side : {'T', 'C'}) spawn_dressing(side, rng);
    l.each_inner_cell([&](IVec2 c) {
        if (l.at(c) == '.') dirt(c, rng);
    });
}

// --- the landmark ------------------------------------------------------------------------------------------

void BombArena::_landmark() {
    IVec2 best{-1};
    double least = 1e18;
    // The margin of three cells keeps the 5 by 5 square inside the map with a cell to spare: with
    // a height of 40, y runs from 3 to 36 and the square from 1 to 38.
    for (int y = 3; y <= l.H - 4; ++y)
        for (int x = 3; x <= l.W - 4; ++x) {
            bool solid = true;
            // Counts through the square row by row: i = 7 is the offset 0, -1. All 25 cells must
            // be wall, or the landmark would stand out into a street.
            for (int i = 0; i < 25 && solid; ++i) solid = l.at({x + i % 5 - 2, y + i / 5 - 2}) == '#';
            const double dx = x - l.W / 2.0, dy = y - l.H / 2.0, away = dx * dx + dy * dy;
            // The nearest to the middle wins, and the first found on a tie. Squared distances are
            // enough for comparing.
            if (solid && away < least) least = away, best = {x, y};
        }
    // No block is thick enough, so this map has no landmark.
    if (best.x < 0) return;
    const Vec3 p = flat(l.cell_pos(best));
    old_town() ? minaret(p) : chimney(p);
}

void BombArena::minaret(Vec3 p) {
    constexpr Color stone{0.9f, 0.8f, 0.62f};
    // Only this base is solid. The parts above are stacked by hand: shaft from 16 to 23 m, gallery
    // around 23.2, lantern up to 25.5, where the dome begins. A change of one height has to move
    // everything over it.
    b.box(p + Vec3(0, 8, 0), {3.2f, 16, 3.2f}, stone, Vec3(0), P::STONE);
    b.visual_box(p + Vec3(0, 16.1, 0), {3.6f, 0.3f, 3.6f}, stone.darkened(0.2f), Vec3(0), P::STONE);
    b.visual_cylinder(p + Vec3(0, 19.5, 0), 1.25, 7, stone.lightened(0.05f), Vec3(0), P::PLASTER, 8);
    b.visual_cylinder(p + Vec3(0, 23.2, 0), 1.8, 0.35, stone.darkened(0.25f), Vec3(0), P::STONE, 16);
    b.visual_cylinder(p + Vec3(0, 24.4, 0), 1, 2.2, stone, Vec3(0), P::PLASTER, 12);
    // The dome draws from a generator of its own, so it takes no numbers from the other
    // decoration.
    Rng own(5);
    _dome(p + Vec3(0, 25.5, 0), 1, own);
    // The base is 3.2 m wide, so 1.6 puts the dark slits on its faces, 3 cm proud of them.
    for (double side : {1.6, -1.6}) {
        b.visual_box(p + Vec3(side, 12.5, 0), {0.06f, 1.6f, 0.6f}, {0.1f, 0.1f, 0.1f}, Vec3(0), P::PLAIN);
        b.visual_box(p + Vec3(0, 12.5, side), {0.6f, 1.6f, 0.06f}, {0.1f, 0.1f, 0.1f}, Vec3(0), P::PLAIN);
    }
}

void BombArena::chimney(Vec3 p) {
    b.box(p + Vec3(0, 2, 0), Vec3(4), Map::BRICK.darkened(0.1f), Vec3(0), P::BRICK);
    // Stands on the 4 m cube: 24 m around a middle at 16 reaches from 4 to 28 m, where the cap
    // closes it.
    b.visual_cylinder(p + Vec3(0, 16, 0), 1.5, 24, Map::BRICK, Vec3(0), P::BRICK, 14);
    for (double y : {8.0, 14.0, 20.0, 27.5})
        b.visual_cylinder(p + Vec3(0, y, 0), 1.6, 0.35, {0.2f, 0.2f, 0.2f}, Vec3(0), P::METAL, 14);
    b.visual_cylinder(p + Vec3(0, 28.1, 0), 1.65, 0.3, {0.12f, 0.12f, 0.12f}, Vec3(0), P::PLAIN, 14);
}

// --- walls -------------------------------------------------------------------------------------------------

void BombArena::wall_art(IVec2 c, IVec2 d, Rng& rng) {
    const Face f = face(c, d, 0);
    const Plot plot = plot_at(c);
    const double h = plot.height;
    // The parity test comes before the draw, so beams stand on every second cell at the closest
    // and the others use up no number.
    if (old_town() && (c.x + c.y) % 2 == 0 && rng.real() < 0.45)
        piece(f, Vec3(0, h - 0.55, 0.2), Vec3(0.16, 0.16, 0.5), Map::WOOD.darkened(0.3f), P::WOOD);
    // Patches of bare brick would not show on a brick wall. Their middle stays at least 1 m under
    // the top of the wall.
    if (plot.pattern != P::BRICK && rng.real() < 0.05) {
        const double wide = rng.real(0.6, 1.5);
        const double high = rng.real(0.4, 1);
        const double along = rng.real(-0.3, 0.3);
        const double y = rng.real(0.9, std::min(h - 1, 5.5));
        piece(f, Vec3(along, y, 0), Vec3(wide, high, 0.03), {0.62f, 0.38f, 0.28f}, P::BRICK);
    }
    // The streak is 2.6 m long around h - 1.4, so it ends 0.1 m below the top.
    if (rng.real() < 0.05)
        piece(f, Vec3(0, h - 1.4, 0), Vec3(rng.real(0.4, 0.9), 2.6, 0.02), {0.25f, 0.22f, 0.2f}, P::CONCRETE);
    if (!old_town() && rng.real() < 0.035) {
        const double y = rng.real(2.6, 4.2);
        // The cylinder is upright by default. A wall facing along x runs along z, so the pipe is
        // tipped about x; otherwise it is tipped about z.
        const Vec3 turn = f.n.x != 0 ? Vec3(kPi / 2, 0, 0) : Vec3(0, 0, kPi / 2);
        // The double length reaches half a cell over each neighbour, so it is used only where the
        // wall continues on both sides.
        const double length = (wall_goes_on(c, d) ? 2 : 1) * l.cell;
        b.visual_cylinder(f.point(Vec3(0, y, 0.18)), 0.12, length, {0.35f, 0.36f, 0.34f}, turn, P::METAL, 10);
        note(f, Vec3(0, y, 0.18), Vec3(length, 0.24, 0.24));
    }
    if (rng.real() < 0.02) {
        _look("caixa_luz", f.point({0, 1.3f, 0.1f}), f.yaw, 0.7);
        note(f, {0, 1.3f, 0.1f}, Vec3(0.6f));
    }
}

// --- where the sides start ---------------------------------------------------------------------------------

void BombArena::spawn_dressing(char side, Rng& rng) {
    for (IVec2 c : l.site_cells(side)) {
        for (IVec2 d : BombLayout::NEIGHBOURS) {
            // Each wall beside the cell gets its own chance of about 14 percent, and the break
            // below limits a cell to one group of things.
            if (l.at(c + d) != '#' || rng.real() > 0.14) continue;
            // The face belongs to the wall cell c + d and looks back at c, hence the negated
            // direction.
            const Face f = face(c + d, -d, 0);
            const Vec3 spot = f.point({0, 0, 0.5f});
            const double across = f.yaw + kTurn / 4;
            switch (rng.u32() % 4) {
                case 0: sandbags(b, spot, across, 1.8); break;
                case 1: {
                    // The height carries the same 1.15 as the scale, so the second case rests on
                    // the first without gap or overlap.
                    const double height = b.prop_box("caixa_militar").size().y * 1.15;
                    prop(b, "caixa_militar", spot, f.yaw, 1.15);
                    prop(b, "caixa_militar", spot + Vec3(0, height, 0), f.yaw + 0.2, 1.15, false);
                    break;
                }
                case 2:
                    prop(b, "galao_verde", spot, rng.real() * kTurn);
                    prop(b, "galao_verde", spot + Vec3(0.45, 0, 0.1), rng.real() * kTurn);
                    break;
                case 3: prop(b, "barrier_single", spot, across); break;
            }
            break;
        }
    }
    const auto net = l.net(side);
    if (!net) return;
    constexpr double kHigh = 3.3;
    // The net is visual only, while the posts below are solid and end at its height.
    b.visual_box(net->middle + Vec3(0, kHigh, 0), Vec3(net->width, 0.05, net->depth),
                 old_town() ? Color{0.62f, 0.55f, 0.4f} : Color{0.32f, 0.36f, 0.24f}, {0.04f, 0, 0},
                 P::AWNING);
    for (Vec3 post : net->posts())
        b.box(post + Vec3(0, kHigh / 2, 0), Vec3(0.12, kHigh, 0.12), Map::WOOD.darkened(0.3f), Vec3(0),
              P::WOOD);
}

void BombArena::dirt(IVec2 c, Rng& rng) {
    if (rng.real() > 0.03) return;
    Color color{0.8f, 0.68f, 0.5f};
    // Only factory maps draw a number for the colour.
    if (!old_town()) color = rng.real() < 0.5 ? Color{0.1f, 0.1f, 0.1f} : Color{0.38f, 0.33f, 0.26f};
    const double wide = rng.real(1, 2.8);
    const double deep = rng.real(0.8, 2.2);
    const float yaw = float(rng.real() * kTurn / 2);
    // Heaps that run into each other, so that its outline is that of no board.
    constexpr Vec3 heaps[] = {
        {-0.55f, -0.1f, 0.5f}, {-0.2f, 0.12f, 0.8f}, {0.15f, -0.08f, 1}, {0.5f, 0.1f, 0.62f}};
    for (int i = 0; i < 4; ++i) {
        const Vec3 off = from_yaw(yaw) * Vec3(heaps[i].x * wide / 2, 0, heaps[i].y * deep);
        // Each disc lies 1 mm higher than the one before, because overlapping tops at one height
        // would flicker.
        b.visual_cylinder(flat(l.cell_pos(c)) + off + Vec3(0, 0.054 + 0.001 * i, 0), heaps[i].z * deep / 2,
                          0.012, color, Vec3(0), old_town() ? P::PLASTER : P::DIRT, 18);
    }
    // Rubble goes to the first wall that passes its draw, and the return keeps it to one wall per
    // patch.
    for (IVec2 d : BombLayout::NEIGHBOURS) {
        if (l.at(c + d) != '#' || rng.real() >= 0.5) continue;
        const Face f = face(c + d, -d, 0.3);
        for (int i = 0; i < 3; ++i) {
            const double x = rng.real(-0.5, 0.5);
            const double z = rng.real(-0.5, 0.5);
            const double turn = rng.real() * kTurn;
            const double scale = rng.real(0.15, 0.3);
            prop(b, "rocha_c", f.at + Vec3(x, 0, z), turn, scale, false);
        }
        return;
    }
}

// --- things along the walls --------------------------------------------------------------------------------

void BombArena::_decor() {
    if (!fine()) return;
    constexpr int kRoom = 4;  // [cells] that stay free beside a thing
    Rng rng = generator(31);
    // Sites, starts and '/' cells do not count as free, so things are not set where they would
    // narrow them.
    auto open = [&](IVec2 c) {
        return l.walkable(c) && std::string_view("ABTC/").find(l.at(c)) == std::string_view::npos;
    };
    l.each_inner_cell([&](IVec2 c) {
        // Cells of other kinds return before the draw and use up no number.
        if ((l.at(c) != '.' && l.at(c) != ',') || rng.real() > 0.045) return;
        for (IVec2 d : BombLayout::NEIGHBOURS) {
            if (l.at(c + d) != '#') continue;
            // Counted away from the wall, beginning behind the thing. Fewer than four free cells
            // means a narrow way, and the cell stays empty even if another of its walls would do.
            if (run(c - d, -d, kRoom, open) < kRoom) return;
            const std::string_view what = draw_from(theme.deco, rng);
            const Face f = face(c + d, -d, 0);
            // Drawn even for large things that do not use it, so the sequence does not depend on
            // the size of a model.
            const double yaw = rng.real() * kTurn;
            const Vec3 size = b.prop_box(what).size();
            const bool large = std::max(size.x, size.z) > 0.9f;  // it lies along the wall
            // A large thing with a depth of 1.2 m has its middle 0.7 m from the wall, which leaves
            // 10 cm behind it; small ones stand at a fixed 0.45 m.
            prop(b, what, f.point({0, 0, large ? size.z / 2 + 0.1f : 0.45f}), large ? f.yaw : yaw);
            return;
        }
    });
}

}  // namespace game
