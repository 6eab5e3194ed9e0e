// Writing that shows the way, and what hangs over streets and stands in covered passages.
#include <algorithm>

#include "engine/base/hash.h"
#include "engine/base/text.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {
// Two entry points dress the map, and both leave at once when fine() is false. One goes through
// the drawing's callouts, looks for a wall near each and has ways_from work out the arrows, which
// end up as text on the wall or on a signpost. The other walks the inner cells twice, first for
// discs and wires, then for stalls. One generator is handed through both walks, so an added or
// dropped draw shifts whatever is placed after it.
constexpr Color kCloths[] = {{0.85f, 0.82f, 0.75f},
                             {0.7f, 0.25f, 0.2f},
                             {0.25f, 0.4f, 0.65f},
                             {0.85f, 0.7f, 0.3f},
                             {0.35f, 0.55f, 0.4f}};
}  // namespace

void BombArena::_stencils() {
    if (!fine()) return;
    for (const BombDrawing::Callout& callout : l.drawing.callouts)
        if (callout.name != "A" && callout.name != "B" && !callout.name.starts_with("Base "))
            _stencil(callout.cell);
}

// On the nearest wall that has room for it, in smaller letters where none has room for large ones.
void BombArena::_stencil(IVec2 middle) {
    constexpr int kReach = 5;  // [cells]
    struct Place {
        IVec2 cell, way;
        int away;
    };
    std::vector<Place> places;
    for (int dy = -kReach; dy <= kReach; ++dy)
        for (int dx = -kReach; dx <= kReach; ++dx)
            for (IVec2 d : BombLayout::NEIGHBOURS) {
                const IVec2 c = middle + IVec2(dx, dy);
                if (l.at(c) == '#' && std::string_view(".,AB").find(l.at(c + d)) != std::string_view::npos)
                    places.push_back({c, d, std::abs(dx) + std::abs(dy)});
            }
    // Nearest first, by steps along both axes; stable, so places equally far keep the order of the
    // scan and the choice stays the same from run to run.
    std::ranges::stable_sort(places, {}, &Place::away);
    // Size is the outer loop, so large letters ten cells off win over small ones on the nearest
    // wall.
    for (float size : {1.0f, 0.6f})
        for (const Place& it : places) {
            const Face f = face(it.cell, it.way, 0.06);
            const std::vector<std::string> lines = ways_from(f);
            // Close to both sites there is nothing to say, and this ends the search for the whole
            // callout, not just for this place.
            if (lines.empty()) return;
            if (under_model(it.cell)) return signpost(f, lines);
            const Vec3 at(0, 1.9, 0);
            if (!room_for(f, at, Vec3(1.7, 0.85 * double(lines.size()), 0) * size)) continue;
            return _text(f, at, engine::join(lines, "\n"), 96, 0.009 * double(size),
                         {0.92f, 0.9f, 0.82f, 0.9f});
        }
}

// Which way the sites lie for whoever reads it there.
std::vector<std::string> BombArena::ways_from(const Face& f) const {
    constexpr float kClose = 8;  // [m] from a site, where its way needs no sign
    // A reader looks against the wall's normal: with n = (0, 0, 1) the look is (0, 0, -1) and
    // right comes out as (1, 0, 0).
    const Vec3 right = glm::cross(-f.n, kUp);
    std::vector<std::string> lines;
    for (const char site : {'A', 'B'}) {
        const Vec3 there = flat(l.site_center(site) - f.at);
        if (glm::length(there) < kClose) continue;
        lines.push_back(glm::dot(there, right) > 0 ? std::string(1, site) + "  >"
                                                   : std::string("<  ") + site);
    }
    return lines;
}

// Not before a house with windows and balconies, which nobody would paint over.
void BombArena::signpost(const Face& f, const std::vector<std::string>& lines) {
    const Color board = old_town() ? Color{0.3f, 0.2f, 0.12f} : Color{0.1f, 0.2f, 0.35f};
    const P pattern = old_town() ? P::WOOD : P::PAINT;
    // Outward from the wall, the post ends at 0.34, the boards at 0.38, and the writing lies at
    // 0.39, clear of the board.
    piece(f, Vec3(0, 1.3, 0.3), Vec3(0.08, 2.6, 0.08), board.darkened(0.3f), pattern);
    double y = 2.35;
    for (const std::string& line : lines) {
        piece(f, Vec3(0, y, 0.36), Vec3(1.1, 0.4, 0.04), board, pattern);
        _text(f, Vec3(0, y, 0.39), line, 64, 0.0055, {0.95f, 0.92f, 0.8f});
        y -= 0.45;
    }
}

void BombArena::_street_details() {
    if (!fine()) return;
    Rng rng = generator(77);
    std::vector<Vec3> anchors;
    l.each_inner_cell([&](IVec2 c) {
        if (l.at(c) != '.') return;
        if (hash_of(c * 7) % 70 == 0)
            b.visual_cylinder(flat(l.cell_pos(c)) + Vec3(0, 0.055, 0), 0.4, 0.02, {0.18f, 0.18f, 0.19f},
                              Vec3(0), P::METAL, 14);
        // The second direction is tried only where the first fails. A failed try returns before
        // its first draw, so it leaves the generator as it was.
        if (hash_of(c) % 9 == 0 && !line_across(c, {1, 0}, anchors, rng))
            line_across(c, {0, 1}, anchors, rng);
    });
    l.each_inner_cell([&](IVec2 c) {
        if (l.at(c) == ',' && rng.real() <= 0.07) _stall(c, rng);
    });
}

// A wire from wall to wall, with washing or a lamp.
bool BombArena::line_across(IVec2 c, IVec2 way, std::vector<Vec3>& anchors, Rng& rng) {
    constexpr int kWidest = 5;   // [cells] to each side
    constexpr float kApart = 9;  // [m]
    auto free = [&](IVec2 at) { return l.walkable(at) && l.at(at) != '/'; };
    const int behind = run(c - way, -way, kWidest, free), ahead = run(c + way, way, kWidest, free);
    // A full count means no wall within reach, and a lane one cell wide gets no wire. That leaves
    // spans of two to nine cells.
    if (behind == kWidest || ahead == kWidest || behind + ahead < 1) return false;
    const IVec2 first = c - way * behind, last = c + way * ahead;
    if (l.at(first - way) != '#' || l.at(last + way) != '#') return false;
    const Vec3 here = flat(l.cell_pos(c));
    for (Vec3 other : anchors)
        if (glm::length(other - here) < kApart) return false;
    anchors.push_back(here);

    const Vec3 along(way.x, 0, way.y);
    const double length = (behind + ahead + 1) * l.cell, y = 4.6 + rng.real(-0.3, 0.4);
    // Half a cell back from the first cell's middle is the face of the wall. With one free cell
    // behind and two ahead, the wire is four cells long.
    const Vec3 from = flat(l.cell_pos(first)) - along * float(l.cell / 2) + Vec3(0, y, 0);
    auto sized = [&](double lengthwise, double high, double across) {
        return way.x ? Vec3(lengthwise, high, across) : Vec3(across, high, lengthwise);
    };
    b.visual_box(from + along * float(length / 2), sized(length, 0.02, 0.02), {0.2f, 0.2f, 0.2f}, Vec3(0),
                 P::METAL);
    if (!old_town()) {
        const Vec3 lamp = from + along * float(length / 2) - Vec3(0, 0.35, 0);
        b.visual_box(lamp + Vec3(0, 0.17, 0), {0.02f, 0.34f, 0.02f}, {0.2f, 0.2f, 0.2f}, Vec3(0), P::METAL);
        b.visual_box(lamp, {0.35f, 0.12f, 0.35f}, {0.25f, 0.27f, 0.25f}, Vec3(0), P::METAL);
        b.glowing_box(lamp - Vec3(0, 0.07, 0), {0.18f, 0.05f, 0.18f}, {1, 0.92f, 0.7f});
        return true;
    }
    // Cloths are at most 0.8 wide and their middles at least 0.8 apart, so neighbours can touch
    // but not overlap. The first may reach the wall at 0, the last stops 0.1 short.
    for (double at = 0.4; at < length - 0.5;) {
        if (rng.real() < 0.75) {
            // Drawn into names first, because the order in which a call's arguments are evaluated
            // is not fixed.
            const double wide = rng.real(0.4, 0.8);
            const double high = rng.real(0.5, 1);
            b.visual_box(from + along * float(at) - Vec3(0, high / 2, 0), sized(wide, high, 0.02),
                         draw_from(kCloths, rng), Vec3(0), P::PLAIN);
        }
        at += rng.real(0.8, 1.3);
    }
    return true;
}

void BombArena::_stall(IVec2 c, Rng& rng) {
    for (IVec2 d : BombLayout::NEIGHBOURS) {
        if (l.at(c + d) != '#') continue;
        // The count starts at the stall's own cell, so the passage must be five cells deep from
        // this wall. The first wall found decides; the others are not tried.
        if (run(c, -d, 6, [&](IVec2 at) { return l.at(at) == ','; }) < 5) return;
        const Face f = face(c + d, -d, 0);
        b.box(f.point({0, 0.42f, 0.5f}), f.size({1.4f, 0.84f, 0.8f}), MapBuilder::WOOD, Vec3(0), P::WOOD);
        if (!old_town()) {
            prop(b, "caixa_militar", f.point({0, 0.84f, 0.5f}), rng.real() * kTurn, 1, false);
            return;
        }
        for (int i = 0; i < 3; ++i)
            piece(f, Vec3((i - 1) * 0.44, 0.91, 0.5), Vec3(0.36, 0.14, 0.6),
                  kCloths[(c.x + c.y + i) % 5].darkened(0.1f), P::PLAIN);
        return;
    }
}

}  // namespace game
