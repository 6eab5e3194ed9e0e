/*
 * Turns walls, floors, stairs, roofs and boxes into flat polygons and gathers them by material.
 * The shapes are cut into quads, polygon settles which way each one faces from a given outward
 * direction, and add stores it in the part of its material, moved by the current place. So place
 * has to be set before a shape is added, and finish comes last, since it hands the parts to the
 * Thing. Walls and floors make openings in one way: they cut the surface along the openings' edges
 * and leave out the cells whose middle lies in one.
 */
#include "standin/houses/kit/rooms.h"

#include <fmt/format.h>

#include "standin/kit/sides.h"

namespace standin {
namespace {

// Along +x this gives +z, as x cross y is z. wall, casing and stairs rely on it for their sides.
Vec3 right_of(Vec3 way) { return glm::cross(way, kUp); }

// The edges of all pieces, so that neighbours meet corner to corner.
std::vector<float> cuts(std::vector<float> at, float from, float to) {
    at.insert(at.end(), {from, to});
    std::erase_if(at, [&](float x) { return x < from - 0.01f || x > to + 0.01f; });
    std::ranges::sort(at);
    // Edges closer than 0.05 count as one and the lower stays, so 300 and 300.02 leave no sliver
    // between them.
    at.erase(std::unique(at.begin(), at.end(), [](float a, float b) { return b - a < 0.05f; }), at.end());
    return at;
}

}  // namespace

MaterialPtr Rooms::look(const std::string& surface, Vec3 color) {
    // The key holds the colour to three decimals, so calls for the same look share one pointer;
    // add tells parts apart by that pointer.
    MaterialPtr& it = looks_[fmt::format("{} {:.3f} {:.3f} {:.3f}", surface, color.x, color.y, color.z)];
    if (!it) it = plain_material("mundo_" + surface, color, 0.85f);
    return it;
}

void Rooms::add(const Solid& solid, const MaterialPtr& look) {
    auto known = std::ranges::find(parts_, look, &std::pair<MaterialPtr, Solid>::first);
    if (known == parts_.end()) known = parts_.insert(known, {look, {}});
    // The solid takes the place of this moment; a later change of place does not move it.
    known->second.add(solid, place);
}

void Rooms::polygon(std::vector<Vec3> corners, Vec3 out, const MaterialPtr& look) {
    if (corners.size() < 3) return;
    // The first three corners give the normal, so they must not lie on one line. Only the sign
    // against out counts, so out needs no unit length.
    const Vec3 n = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
    if (glm::dot(n, out) < 0) std::ranges::reverse(corners);
    Solid s;
    s.points = std::move(corners);
    // A fan from corner 0, which suits convex outlines: five corners give 0 1 2, 0 2 3 and 0 3 4.
    for (uint32_t i = 2; i < s.points.size(); ++i) s.faces.push_back({0, i - 1, i});
    add(s, look);
}

void Rooms::quad(Vec3 corner, Vec3 u, Vec3 v, Vec3 out, const MaterialPtr& look) {
    polygon({corner, corner + u, corner + u + v, corner + v}, out, look);
}

void Rooms::box(Vec3 low, Vec3 high, const MaterialPtr& look, int without) {
    box_sides(low, high, without,
              [&](Vec3 corner, Vec3 u, Vec3 v, Vec3 out) { quad(corner, u, v, out, look); });
}

void Rooms::beam(Vec3 from, Vec3 to, Vec2 size, const MaterialPtr& look) {
    beam_sides(from, to, size, [&](Vec3 corner, Vec3 u, Vec3 v, Vec3 out) { quad(corner, u, v, out, look); });
}

void Rooms::wall(Vec3 a, Vec3 b, float high, float thick, const Faces& faces, const std::vector<Gap>& gaps,
                 bool corners, bool top) {
    const Vec3 way = normalise(b - a), out = right_of(way), in = -out * thick;
    const float length = glm::distance(a, b), corner = corners ? thick : 0;
    // With corners, a cut one thickness from each end lets the inner face stop where the
    // neighbouring wall's begins, while the outer face runs on to the end.
    std::vector<float> across{corner, length - corner}, up;
    for (const Gap& gap : gaps) {
        across.insert(across.end(), {gap.from, gap.from + gap.wide});
        up.insert(up.end(), {gap.low, gap.low + gap.high});
    }
    across = cuts(across, 0, length), up = cuts(up, 0, high);
    auto at = [&](float u, float v) { return a + way * u + Vec3(0, v, 0); };
    for (size_t i = 0; i + 1 < across.size(); ++i)
        for (size_t k = 0; k + 1 < up.size(); ++k) {
            const float u = across[i], v = up[k], wide = across[i + 1] - u, tall = up[k + 1] - v;
            // The cuts follow the gaps' edges, so the middle of a cell tells whether it is open. A
            // wall of 1000 by 300, without corners, and with a gap 100 wide and 225 high from 450
            // on, has six cells, of which one is dropped.
            const Vec2 middle(u + wide / 2, v + tall / 2);
            if (std::ranges::any_of(gaps, [&](const Gap& gap) {
                    return middle.x > gap.from && middle.x < gap.from + gap.wide && middle.y > gap.low &&
                           middle.y < gap.low + gap.high;
                }))
                continue;
            quad(at(u, v), way * wide, Vec3(0, tall, 0), out, faces.out);
            if (middle.x > corner && middle.x < length - corner)
                quad(at(u, v) + in, way * wide, Vec3(0, tall, 0), -out, faces.in);
        }
    for (const Gap& gap : gaps) {
        const float end = gap.from + gap.wide, head = std::min(gap.low + gap.high, high);
        const Vec3 tall(0, head - gap.low, 0);
        quad(at(gap.from, gap.low), in, tall, way, faces.trim);
        quad(at(end, gap.low), in, tall, -way, faces.trim);
        // A gap that reaches the top gets no lintel, and one that starts at the foot gets no sill.
        if (head < high - 0.1f) quad(at(gap.from, head), in, way * gap.wide, -kUp, faces.trim);
        if (gap.low > 0.1f) quad(at(gap.from, gap.low), in, way * gap.wide, kUp, faces.trim);
    }
    for (size_t i = 0; top && i + 1 < across.size(); ++i) {
        const float middle = (across[i] + across[i + 1]) / 2;
        const bool open = std::ranges::any_of(gaps, [&](const Gap& gap) {
            return middle > gap.from && middle < gap.from + gap.wide && gap.low + gap.high > high - 0.1f;
        });
        if (!open) quad(at(across[i], high), way * (across[i + 1] - across[i]), in, kUp, faces.trim);
    }
}

void Rooms::round(Vec2 low, Vec2 high, float foot, float up, float thick, const Faces& faces,
                  const std::array<std::vector<Gap>, 4>& gaps, bool top) {
    // Taken in this order, each wall has the outside on its right, and its index is that of its
    // gaps.
    const Vec3 corners[] = {
        {low.x, foot, high.y}, {high.x, foot, high.y}, {high.x, foot, low.y}, {low.x, foot, low.y}};
    for (size_t i = 0; i < 4; ++i)
        wall(corners[i], corners[(i + 1) % 4], up, thick, faces, gaps[i], true, top);
}

void Rooms::floor(Vec2 low, Vec2 high, float top, float thick, const MaterialPtr& above,
                  const MaterialPtr& below, const std::vector<Hole>& holes) {
    std::vector<float> xs, zs;
    for (const Hole& hole : holes) {
        xs.insert(xs.end(), {hole.low.x, hole.high.x});
        zs.insert(zs.end(), {hole.low.y, hole.high.y});
    }
    xs = cuts(xs, low.x, high.x), zs = cuts(zs, low.y, high.y);
    const Vec3 down(0, -thick, 0);
    for (size_t i = 0; i + 1 < xs.size(); ++i)
        for (size_t k = 0; k + 1 < zs.size(); ++k) {
            const Vec3 at(xs[i], top, zs[k]), u(xs[i + 1] - xs[i], 0, 0), v(0, 0, zs[k + 1] - zs[k]);
            const Vec3 middle = at + (u + v) * 0.5f;
            if (std::ranges::any_of(holes, [&](const Hole& hole) {
                    return middle.x > hole.low.x && middle.x < hole.high.x && middle.z > hole.low.y &&
                           middle.z < hole.high.y;
                }))
                continue;
            quad(at, u, v, kUp, above);
            quad(at + down, u, v, -kUp, below);
        }
    auto rim = [&](Vec2 a, Vec2 b, float out) {  // 1 round the floor, -1 round a hole
        const Vec3 x(b.x - a.x, 0, 0), z(0, 0, b.y - a.y), p(a.x, top, a.y);
        quad(p, x, down, Vec3(0, 0, -out), below), quad(p + z, x, down, Vec3(0, 0, out), below);
        quad(p, z, down, Vec3(-out, 0, 0), below), quad(p + x, z, down, Vec3(out, 0, 0), below);
    };
    rim(low, high, 1);
    for (const Hole& hole : holes) rim(hole.low, hole.high, -1);
}

void Rooms::stairs(Vec3 foot, Vec3 way, float wide, float rise, float run, const MaterialPtr& treads,
                   const MaterialPtr& sides) {
    constexpr float kStep = 19;
    // Steps of about 19, fitted so that the last tread ends at rise: 300 gives 16 steps of 18.75.
    const int steps = std::max(1, round_i(rise / kStep));
    const float up = rise / float(steps), on = run / float(steps);
    const Vec3 right = right_of(way) * (wide / 2);
    for (int i = 0; i < steps; ++i) {
        const Vec3 p = foot + way * (on * float(i)), tall(0, up * float(i + 1), 0);
        quad(p - right + tall, way * on, right * 2.0f, kUp, treads);
        quad(p - right + tall, right * 2.0f, Vec3(0, -up, 0), -way, treads);
        // tall reaches from the foot up to this tread, so the sides are closed down to the ground.
        for (float s : {-1.0f, 1.0f}) quad(p + right * s, way * on, tall, right * s, sides);
    }
    quad(foot + way * run - right, right * 2.0f, Vec3(0, rise, 0), way, sides);
}

void Rooms::roof(float z0, float z1, const Cover& cover, const MaterialPtr& above, const MaterialPtr& below,
                 const Faces& gable, float gable_thick) {
    auto at = [&](float across, float y, float along) {
        return cover.along_x ? Vec3(along, y, across) : Vec3(across, y, along);
    };
    const std::vector<Vec2>& walls = cover.profile;
    std::vector<Vec2> line = walls;  // slopes go on beyond the walls
    const size_t last = line.size() - 1;
    // Carries the end slope on by overhang, measured across: from (0, 300) towards (400, 500), 25
    // moves the eaves to (-25, 287.5). The step divides by the difference in x, so the first two
    // and the last two points must differ in it.
    line[0] += (line[0] - line[1]) * (cover.overhang / std::abs(line[0].x - line[1].x));
    line[last] +=
        (line[last] - line[last - 1]) * (cover.overhang / std::abs(line[last].x - line[last - 1].x));
    const Vec3 along = at(0, 0, z1 - z0 + 2 * cover.overhang), up(0, cover.thick, 0);
    const float from = z0 - cover.overhang;
    for (size_t i = 0; i < last; ++i) {
        const Vec3 foot = at(line[i].x, line[i].y, from),
                   slope = at(line[i + 1].x, line[i + 1].y, from) - foot;
        const Vec2 way = line[i + 1] - line[i];
        // The perpendicular of the slope, flipped where the profile runs towards smaller x, so
        // that it points up either way.
        const Vec3 out = normalise(at(-way.y, way.x, 0)) * (way.x > 0 ? 1.0f : -1.0f);
        quad(foot + up, along, slope, out, above);
        quad(foot, along, slope, -out, below);
        for (float end : {0.0f, 1.0f}) quad(foot + along * end, slope, up, at(0, 0, end * 2 - 1), below);
    }
    quad(at(line[0].x, line[0].y, from), along, up, at(line[0].x - line[1].x, 0, 0), below);
    quad(at(line[last].x, line[last].y, from), along, up, at(line[last].x - line[0].x, 0, 0), below);
    for (float s : {-1.0f, 1.0f}) {
        auto wall = [&](float in, const MaterialPtr& look, float out) {
            std::vector<Vec3> corners;
            // Gables follow the profile without its overhang. Taking away s * in moves the inner
            // face into the house at both ends: to z0 + in, or to z1 - in.
            for (Vec2 p : walls) corners.push_back(at(p.x, p.y, (s < 0 ? z0 : z1) - s * in));
            polygon(std::move(corners), at(0, 0, out), look);
        };
        wall(0, gable.out, s), wall(gable_thick, gable.in, -s);
    }
}

void Rooms::casing(Vec3 a, Vec3 b, const Gap& gap, const MaterialPtr& look, float wide, float proud) {
    const Vec3 way = normalise(b - a), out = right_of(way), back = -out * proud;
    // An opening above the floor gets a board beneath it, a doorway does not: low 90 with boards
    // of 9 gives a foot of 81, low 0 stays 0.
    const float from = gap.from, end = gap.from + gap.wide, head = gap.low + gap.high,
                foot = gap.low > 1 ? gap.low - wide : gap.low;
    auto at = [&](float u, float v) { return a + way * u + out * proud + Vec3(0, v, 0); };
    auto board = [&](float u0, float u1, float v0, float v1) {
        quad(at(u0, v0), way * (u1 - u0), Vec3(0, v1 - v0, 0), out, look);
    };
    board(from - wide, from, gap.low, head), board(end, end + wide, gap.low, head);
    board(from - wide, end + wide, head, head + wide);
    if (foot < gap.low) board(from - wide, end + wide, foot, gap.low);
    // Closes the edges of the boards from their front back to the wall; outward is 1 for the outer
    // outline and -1 for the edges towards the opening.
    auto rim = [&](float u0, float u1, float v0, float v1, float outward) {
        const Vec3 across = way * (u1 - u0), tall(0, v1 - v0, 0);
        quad(at(u0, v0), tall, back, -way * outward, look), quad(at(u1, v0), tall, back, way * outward, look);
        quad(at(u0, v1), across, back, kUp * outward, look);
        if (foot < gap.low) quad(at(u0, v0), across, back, -kUp * outward, look);
    };
    rim(from - wide, end + wide, foot, head + wide, 1);
    rim(from, end, gap.low, head, -1);
}

void Rooms::finish() {
    for (auto& [look, solid] : parts_) thing_.plain(solid, look, 25);
    // Cleared so that a second finish hands over only what was added after the first.
    parts_.clear();
}

}  // namespace standin
