/*
 * Draws terraces of town houses into a Town as flat walls, boxes and beams. row() turns a
 * rectangle on the ground into a frame with x along the street front and +z towards the street,
 * works out houses and storeys, and calls wall() for one face after another, each in a frame of
 * its own. wall() cuts the openings out of the face and passes them to sash(), door() or shop(),
 * which fill them. The frame lives in t.place, which the drawing calls share, so it has to be
 * right before anything is drawn; colors_ likewise runs on from door to door.
 */
#include "standin/london/kit/houses.h"

#include <algorithm>

namespace standin {
namespace {

constexpr float kDeep = 0.16f;                          // [m] of windows in their wall
constexpr float kStoreys[] = {3.6f, 3.3f, 3.0f, 2.7f};  // [m]
constexpr float kWing = 4.4f;                           // [m] high, at the back
constexpr float kParapet = 0.9f, kThick = 0.3f;         // [m]

// Gives the grid lines of a wall: the edges of its openings and its own two ends, in order. Lines
// less than 1 mm apart become one, so windows that line up leave no sliver between them. Nothing
// is clipped, so openings have to lie within the wall.
std::vector<float> cuts(std::vector<float> at, float from, float to) {
    at.insert(at.end(), {from, to});
    std::ranges::sort(at);
    at.erase(std::unique(at.begin(), at.end(), [](float a, float b) { return b - a < 0.001f; }), at.end());
    return at;
}

}  // namespace

// The colours are taken round, number 9 being number 1 again, so the seed of a row settles the
// whole run of its doors and shop fronts.
MaterialPtr Houses::paint(uint32_t number) {
    constexpr Vec3 kColors[] = {{0.03f, 0.06f, 0.12f}, {0.28f, 0.03f, 0.03f}, {0.02f, 0.09f, 0.05f},
                                {0.02f, 0.02f, 0.02f}, {0.45f, 0.3f, 0.05f},  {0.1f, 0.16f, 0.2f},
                                {0.16f, 0.05f, 0.09f}, {0.06f, 0.11f, 0.095f}};
    return t.look("pintura_porta", kColors[number % std::size(kColors)], 0.35f);
}

// Lays level sheets 1.4 m apart, 0.4 m in from the sides, and stops 0.2 m below the top. A main
// house of three storeys, 9.9 m high, gets six of them, from 1.4 to 8.4 m.
void Houses::fill(Vec3 low, Vec3 high) {
    constexpr float kRoom = 1.4f, kIn = 0.4f;  // [m] nobody stands upright
    for (float y = low.y + kRoom; y < high.y - 0.2f; y += kRoom)
        t.quad({low.x + kIn, y, low.z + kIn}, {high.x - low.x - 2 * kIn, 0, 0},
               {0, 0, high.z - low.z - 2 * kIn}, kUp, lead);
}

// --- openings ----------------------------------------------------------------------------------------------

void Houses::wall(Vec2 low, Vec2 high, std::vector<Opening> openings, const MaterialPtr& look) {
    std::vector<float> xs, ys;
    for (const Opening& it : openings) {
        xs.insert(xs.end(), {it.x, it.x + it.wide});
        ys.insert(ys.end(), {it.low, it.low + it.high});
    }
    xs = cuts(xs, low.x, high.x), ys = cuts(ys, low.y, high.y);
    // Goes up the wall in strips between two cuts. No edge of an opening crosses a cell, so the
    // middle of a cell speaks for all of it. A ground floor from -0.2 to 3.6 m with just a door
    // 2.75 m high has three strips, and only the one from 0 to 2.75 is broken.
    for (size_t k = 0; k + 1 < ys.size(); ++k) {
        const float y = (ys[k] + ys[k + 1]) / 2;
        auto open = [&](float x) {
            return std::ranges::any_of(openings, [&](const Opening& it) {
                return x > it.x && x < it.x + it.wide && y > it.low && y < it.low + it.high;
            });
        };
        for (size_t i = 0; i + 1 < xs.size();) {  // as wide as it goes
            size_t end = i + 1;
            const bool hole = open((xs[i] + xs[end]) / 2);
            while (end + 1 < xs.size() && open((xs[end] + xs[end + 1]) / 2) == hole) ++end;
            if (!hole)
                t.quad({xs[i], ys[k], 0}, {xs[end] - xs[i], 0, 0}, {0, ys[k + 1] - ys[k], 0}, {0, 0, 1},
                       look);
            i = end;
        }
    }
    for (const Opening& it : openings) {
        const Vec3 a(it.x, it.low, 0), u(it.wide, 0, 0), v(0, it.high, 0), in(0, 0, -kDeep);
        t.quad(a, v, in, {1, 0, 0}, trim), t.quad(a + u, v, in, {-1, 0, 0}, trim);
        t.quad(a + v, u, in, -kUp, trim);
        // No lower reveal where the opening starts at the wall's foot. A door at 0 in a wall that
        // starts at -0.2 does get one, as its threshold.
        if (it.low > low.y + 0.05f) t.quad(a, u, in, kUp, trim);
        // A hole matches none of these and stays open behind its reveals. Doors and shops use up a
        // colour each, in the order of the list.
        if (it.kind == Opening::sash) sash(it);
        if (it.kind == Opening::door) door(it, colors_++);
        if (it.kind == Opening::shop) shop(it, colors_++);
    }
}

void Houses::sash(const Opening& it) {
    constexpr float kBar = 0.05f, kSill = 0.12f, kHead = 0.22f, kOut = 0.07f;
    const float z = -kDeep, end = it.x + it.wide, top = it.low + it.high;
    t.quad({it.x, it.low, z}, {it.wide, 0, 0}, {0, it.high, 0}, {0, 0, 1}, panes);
    // Bars are single quads 2 cm in front of the glass, so that the two never share a plane.
    auto bar = [&](float x0, float y0, float x1, float y1) {
        t.quad({x0, y0, z + 0.02f}, {x1 - x0, 0, 0}, {0, y1 - y0, 0}, {0, 0, 1}, sashes);
    };
    bar(it.x, it.low + it.high / 2 - kBar / 2, end, it.low + it.high / 2 + kBar / 2);
    for (float share : {1 / 3.0f, 2 / 3.0f})
        bar(it.x + it.wide * share - kBar / 3, it.low, it.x + it.wide * share + kBar / 3, top);
    bar(it.x, it.low, it.x + kBar, top), bar(end - kBar, it.low, end, top);
    t.box({it.x - 0.08f, it.low - kSill, 0}, {end + 0.08f, it.low, kOut}, trim, Town::back);
    // The lintel is flat too, and 12 mm off the wall for the same reason.
    t.quad({it.x - 0.1f, top, 0.012f}, {it.wide + 0.2f, 0, 0}, {0, kHead, 0}, {0, 0, 1}, trim);
}

void Houses::door(const Opening& it, uint32_t color) {
    constexpr float kLight = 0.45f, kHood = 0.35f, kPost = 0.16f;
    const float z = -kDeep, end = it.x + it.wide, top = it.low + it.high, leaf = top - kLight;
    const MaterialPtr look = paint(color);
    t.quad({it.x, it.low, z}, {it.wide, 0, 0}, {0, leaf - it.low, 0}, {0, 0, 1}, look);
    t.quad({it.x, leaf, z}, {it.wide, 0, 0}, {0, kLight, 0}, {0, 0, 1}, panes);
    t.box({it.x, leaf - 0.04f, z}, {end, leaf + 0.04f, z + 0.06f}, trim, Town::back);
    const float half = it.wide / 2;  // four panels
    // Margins of 12 cm at both edges and between the two columns: a door 1.04 m wide has panels
    // from 0.12 to 0.46 and from 0.58 to 0.92. The upper pair needs an opening higher than 1.7 m,
    // or it would turn upside down.
    for (float x : {it.x + 0.12f, it.x + half + 0.06f})
        for (const Vec2 y : {Vec2(0.25f, 0.95f), Vec2(1.1f, leaf - it.low - 0.15f)})
            t.box({x, it.low + y.x, z}, {x + half - 0.18f, it.low + y.y, z + 0.025f}, look, Town::back);
    for (float x : {it.x - kPost, end}) t.box({x, it.low, 0}, {x + kPost, top, 0.1f}, trim, Town::back);
    t.box({it.x - kPost - 0.06f, top, 0}, {end + kPost + 0.06f, top + 0.22f, kHood}, trim, Town::back);
}

void Houses::shop(const Opening& it, uint32_t color) {
    constexpr float kFoot = 0.5f, kBoard = 0.55f, kOut = 0.14f, kPost = 0.1f;
    const float z = -kDeep, end = it.x + it.wide, top = it.low + it.high;
    const MaterialPtr look = paint(color);
    t.quad({it.x, it.low + kFoot, z}, {it.wide, 0, 0}, {0, it.high - kFoot, 0}, {0, 0, 1}, panes);
    t.box({it.x, it.low, z}, {end, it.low + kFoot, 0.04f}, look, Town::back);
    // Posts stand at both ends and between the bays, the last one ending flush with the opening. A
    // front of 4.05 m makes three bays and four posts.
    const int bays = std::max(2, round_i(it.wide / 1.3f));
    for (int i = 0; i <= bays; ++i) {
        const float x = lerp(it.x, end - kPost, float(i) / float(bays));
        t.box({x, it.low + kFoot, z}, {x + kPost, top, 0.05f}, look, Town::back);
    }
    // The board hangs on the wall above the opening. With the 2.7 m that row() gives a shop, it
    // and its ledge end at 3.33 m, below the band at 3.5 m.
    t.box({it.x - 0.15f, top, 0}, {end + 0.15f, top + kBoard, kOut}, look, Town::back);
    t.box({it.x - 0.2f, top + kBoard, 0}, {end + 0.2f, top + kBoard + 0.08f, kOut + 0.12f}, trim, Town::back);
}

// --- a row -------------------------------------------------------------------------------------------------

void Houses::row(const Row& row) {
    constexpr float kHouse = 6.6f, kCornice = 0.3f;
    const bool along_x = row.front == Row::south || row.front == Row::north;
    const Vec2 size = row.high - row.low;
    const float wide = along_x ? size.x : size.y, deep = along_x ? size.y : size.x;
    // In the order of Row::Front, which is the index: the corner at the left of the front as seen
    // from the street. With the quarter turns below, x then runs along the front and the houses
    // lie from z = 0 back to -deep.
    const Vec2 corners[] = {{row.low.x, row.high.y}, row.high, {row.high.x, row.low.y}, row.low};
    const Vec2 corner = corners[row.front];
    const Transform plan{from_yaw(radians(90.0f * float(row.front))), {corner.x, 0, corner.y}};
    auto side = [&](int quarter, Vec3 at) {  // a wall's own frame
        t.place = plan * Transform{from_yaw(radians(90.0f * float(quarter))), at};
    };
    t.place = plan;
    colors_ = row.seed;

    // The wing takes 42% of the depth but no more than 4.6 m: a row 12 m deep has a main house of
    // 7.4 m.
    const float wing = std::min(4.6f, deep * 0.42f), main = deep - wing;
    float high = 0;
    // kStoreys has four heights, so a row may have four storeys at most. It needs two at least,
    // since the back wall starts at kWing, which is higher than the first storey.
    for (int i = 0; i < row.storeys; ++i) high += kStoreys[i];
    const MaterialPtr& upper = row.kind == Row::brick    ? red
                               : row.kind == Row::stock  ? yellow
                               : row.kind == Row::stucco ? cream
                                                         : pale;
    const MaterialPtr& lower = row.kind == Row::stone ? pale : cream;

    // The street's side: houses of three windows.
    const int houses = std::max(1, round_i(wide / kHouse));
    const float unit = wide / float(houses), bay = unit / 3;
    for (int i = 0; i < houses; ++i) {
        const float x = unit * float(i);
        // Every other house is mirrored, which brings doors together in pairs. With seed 1 and
        // houses of 6.6 m, the first door is at 5.5 m and the second at 7.7 m. One house in five
        // keeps its windows even in a row of shops.
        const bool mirrored = (i + int(row.seed)) % 2 != 0, sells = row.shops && (i + int(row.seed)) % 5 != 4;
        // The middle of bay k counted from the door's side, so that 0 is the door whichever way
        // the house is turned.
        auto at = [&](int k) { return x + bay * (float(mirrored ? 2 - k : k) + 0.5f); };
        std::vector<Opening> ground{{Opening::door, at(0) - 0.52f, 0, 1.04f, 2.75f}};
        // In a mirrored house bay 2 lies left of bay 1, hence the smaller of the two. The front
        // spans both bays less 8% of a bay at either end.
        if (sells)
            ground.push_back({Opening::shop, std::min(at(1), at(2)) - bay * 0.42f, 0, bay * 1.84f, 2.7f});
        else
            for (int k : {1, 2}) ground.push_back({Opening::sash, at(k) - 0.55f, 0.85f, 1.1f, 1.9f});
        // Walls at the ground reach 0.2 m below it, so that a slight dip opens no gap under them.
        wall({x, -0.2f}, {x + unit, kStoreys[0]}, ground, lower);
        float foot = kStoreys[0];
        for (int storey = 1; storey < row.storeys; ++storey) {
            const float tall = storey == 1 ? 2.0f : storey == 2 ? 1.6f : 1.2f;
            std::vector<Opening> row_of;
            for (int k = 0; k < 3; ++k)
                row_of.push_back({Opening::sash, at(k) - 0.5f, foot + (storey == 1 ? 0.5f : 0.7f), 1, tall});
            wall({x, foot}, {x + unit, foot + kStoreys[storey]}, row_of, upper);
            foot += kStoreys[storey];
        }
    }
    // Covers the seam where the lower look meets the upper one.
    t.box({0, kStoreys[0] - 0.1f, 0}, {wide, kStoreys[0] + 0.14f, 0.1f}, trim, Town::back);
    t.box({-0.05f, high - 0.35f, 0}, {wide + 0.05f, high - 0.1f, kCornice}, trim, Town::back);

    // Its ends and its back.
    auto plain = [&](float length, float foot, float top) {
        std::vector<Opening> few;
        // A wall of 5 m or less stays blank, and so does the last half metre of a longer one. For
        // 7.4 m by 9.9 m this gives columns at 2.1 and 4.7 m and rows at 0.8, 4.0 and 7.2 m.
        for (float y = foot + 1; y + 1.5f < top; y += 3.2f)
            for (float x = length / 2 - 1.6f; x < length; x += 2.6f)
                if (length > 5 && x + 1.4f < length) few.push_back({Opening::sash, x, y, 0.9f, 1.5f});
        wall({0, foot}, {length, top}, few, upper);
    };
    // Quarter 1 faces +x and its x runs backwards from the street, quarter 3 faces -x and runs
    // towards it, and quarter 2 faces the yard with x running against the front's. Each starts at
    // the corner that is on its left from outside.
    side(1, {wide, 0, 0}), plain(main, -0.2f, high);
    side(3, {0, 0, -main}), plain(main, -0.2f, high);
    side(2, {wide, 0, -main});
    // Two windows to a house, and only above the wing, whose roof meets this wall at kWing.
    std::vector<Opening> behind;
    for (int i = 0; i < 2 * houses; ++i)
        for (float y = kWing + 1; y + 1.4f < high; y += 3)
            behind.push_back({Opening::sash, unit * (float(i) + 0.5f) / 2 - 0.45f, y, 0.9f, 1.4f});
    wall({0, kWing}, {wide, high}, behind, upper);

    // A wing of one storey.
    side(1, {wide, 0, -main}), wall({0, -0.2f}, {wing, kWing}, {}, upper);
    side(3, {0, 0, -deep}), wall({0, -0.2f}, {wing, kWing}, {}, upper);
    side(2, {wide, 0, -deep});
    std::vector<Opening> yard;
    for (int i = 0; i < houses; ++i) {
        yard.push_back({Opening::door, unit * float(i) + 1, 0, 0.95f, 2.5f});
        yard.push_back({Opening::sash, unit * float(i) + 3.4f, 1, 1.3f, 1.4f});
    }
    wall({0, -0.2f}, {wide, kWing}, yard, upper);

    // Back from the last wall's frame to the row's, in which all that follows is measured.
    t.place = plan;
    t.quad({0, kWing, -deep}, {wide, 0, 0}, {0, 0, wing}, kUp, lead);
    fill({0, 0, -deep}, {wide, kWing, -main});
    t.quad({0, high, -main}, {wide, 0, 0}, {0, 0, main}, kUp, lead);
    fill({0, 0, -main}, {wide, high, 0});
    t.box({0, high, -kThick}, {wide, high + kParapet, 0}, upper, Town::below);
    t.box({-0.04f, high + kParapet, -kThick - 0.04f}, {wide + 0.04f, high + kParapet + 0.08f, 0.06f}, trim);
    // The side parapets stop behind the front one, so their front faces are left out. The back
    // edge of the roof has none, which leaves the way free for the stairs.
    for (float x : {0.0f, wide - kThick})
        t.box({x, high, -main}, {x + kThick, high + kParapet, -kThick}, upper, Town::below | Town::front);
    for (int i = 0; i <= houses; ++i) {  // stacks on the walls between them
        // Keeps the outer stacks, 1.04 m wide with their caps, within the ends of the row.
        const float x = std::clamp(unit * float(i), 0.55f, wide - 0.55f), z = -main * 0.55f;
        t.box({x - 0.45f, high, z - 1.1f}, {x + 0.45f, high + 1.9f, z + 1.1f}, upper, Town::below);
        t.box({x - 0.52f, high + 1.9f, z - 1.17f}, {x + 0.52f, high + 2.02f, z + 1.17f}, trim);
        // Small things high up are one mesh for the whole city: alone they would be taken for loose details.
        const std::string piece = std::exchange(t.piece, "chamines");
        for (int k = 0; k < 4; ++k)
            t.drum({x, high + 2.02f, z - 0.8f + 0.53f * float(k)}, 0.15f, 0.55f, pots, 6, 0.11f);
        // Without this the next stack and all that is drawn later would go into the pots' mesh.
        t.piece = piece;
    }
    if (row.stairs) {
        constexpr float kWide = 1.3f;
        // The first flight runs along the back of the wing towards +x and ends 1.3 m short of the
        // corner, where a landing joins the roof. The second starts on that roof and climbs
        // towards -x. At 9.9 m high its foot is at x = 12.3 m, so the row should be longer than
        // that.
        const float z = -deep - kWide / 2 - 0.05f, z2 = -main - kWide / 2 - 0.05f;
        const Vec3 top = stairs({wide - kWide - kWing * kSteep, 0, z}, {1, 0, 0}, kWide, kWing);
        t.box({top.x, kWing - 0.1f, z - kWide / 2}, {top.x + kWide, kWing, -deep + 0.1f}, iron);
        const Vec3 up = stairs({kWide + (high - kWing) * kSteep, kWing, z2}, {-1, 0, 0}, kWide, high - kWing);
        t.box({up.x - kWide, high - 0.1f, z2 - kWide / 2}, {up.x, high, -main + 0.1f}, iron);
    }
    // Later calls draw in world coordinates again; a frame set before row() is not brought back.
    t.place = {};
}

Vec3 Houses::stairs(Vec3 foot, Vec3 way, float wide, float rise) {
    constexpr float kStep = 0.2f, kThick = 0.06f, kSunk = 0.04f, kRail = 1.0f;
    // The run is twice the rise, and `out` is square to the slope. Sunk by 4 cm, the smooth plate
    // stays below the tops of the treads.
    const Vec3 slope = way * (rise * kSteep) + Vec3(0, rise, 0), right = glm::cross(way, kUp) * (wide / 2),
               down(0, -kSunk, 0), out = normalise(Vec3(0, kSteep, 0) - way);
    t.quad(foot - right + down, right * 2.0f, slope, out, iron);
    t.quad(foot - right + down - out * kThick, right * 2.0f, slope, -out, iron);
    const int steps = round_i(rise / kStep);
    // The top of tread i is at (i + 1) / steps of the rise, so the last is level with the landing:
    // 4.4 m make 22 treads of 0.2 m. They overlap by 4 cm. Boxes follow the axes of the frame, so
    // they fit a flight along x or z.
    for (int i = 0; i < steps; ++i) {
        const Vec3 p =
            foot + slope * ((float(i) + 0.5f) / float(steps)) + Vec3(0, rise / float(steps) / 2, 0);
        const Vec3 half = glm::abs(right) + glm::abs(way) * (rise * kSteep / float(steps) / 2 + 0.02f);
        t.box(p - half - Vec3(0, 0.04f, 0), p + half, fine_iron);
    }
    for (float side : {-1.0f, 1.0f}) {
        const Vec3 edge = foot + right * side;
        t.beam(edge + Vec3(0, 0.02f, 0), edge + slope + Vec3(0, 0.02f, 0), {0.06f, 0.24f}, iron);
        t.beam(edge + Vec3(0, kRail, 0), edge + slope + Vec3(0, kRail, 0), {0.05f, 0.05f}, iron);
        for (int i = 0; i <= 4; ++i) {
            const Vec3 p = edge + slope * (float(i) / 4);
            t.beam(p, p + Vec3(0, kRail, 0), {0.04f, 0.04f}, iron);
        }
    }
    return foot + slope;
}

}  // namespace standin
