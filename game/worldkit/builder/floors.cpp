/*
 * Builds the horizontal plates of a building, the openings in them and the stairs that lead
 * through. `build_floors` lays the ground plate and then one slab per storey, with a well wherever
 * a flight comes up; `build_flights` puts a flight into each well. Both pick the strip for a
 * flight by the same rule, and that must stay so, or stairs would end under a closed floor.
 * `Climb` turns a flight into directions and sizes, so that the drawing code needn't care which
 * way it runs. Flights also leave navigation links and way points behind.
 */
#include "game/worldkit/builder/floors.h"

#include "engine/base/exact.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr Color kRail{0.15f, 0.15f, 0.16f}, kSteel{0.42f, 0.43f, 0.44f};
constexpr double kFloor = 0.25;  // [m] thick

// For cargo and machines.
bool is_hall(const BuildingContext& c) {
    return c.has(BuildingFinish::steel) || (c.plain && c.pattern == P::METAL);
}

// A flight as seen by someone who climbs it: `ahead` metres from its foot, `up` from there, `right` of its
// middle.
struct Climb {
    // `angle` and `slope` belong to the straight line from foot to head: a run of 4 m and a height
    // of 3 m give about 37 degrees and 5 m.
    double y, run, height, angle, wide, slope;
    Vec3 foot, way, side;  // side: toward +x, or +z for a flight along x
    bool along_z, reverse;

    Climb(const BuildingContext& c, const Flight& flight)
        : y(flight.y),
          run(c.stairs.run),
          height(c.storey_height),
          angle(exact::atan2(height, run)),
          wide(c.stairs.along_z ? flight.strip.width() : flight.strip.depth()),
          slope(exact::hypot(run, height)),
          along_z(c.stairs.along_z),
          reverse(flight.reverse) {
        const FloorRect& s = flight.strip;
        // A plain flight climbs toward -z or -x and so starts at the strip's far edge (`z1` or
        // `x1`). A reverse one starts at the near edge.
        float forth = reverse ? 1 : -1;
        way = along_z ? Vec3(0, 0, forth) : Vec3(forth, 0, 0);
        side = along_z ? Vec3(1, 0, 0) : Vec3(0, 0, 1);
        foot = along_z ? Vec3(s.x(), y, reverse ? s.z0 : s.z1) : Vec3(reverse ? s.x0 : s.x1, y, s.z());
    }
    Vec3 at(double ahead, double up, double right = 0) const {
        return foot + way * static_cast<float>(ahead) + side * static_cast<float>(right) +
               Vec3(0, static_cast<float>(up), 0);
    }
    Vec3 size(double across, double up, double along) const {
        return along_z ? Vec3(across, up, along) : Vec3(along, up, across);
    }
    Vec3 tilt() const {  // so that it rises along the climb
        // The sign follows the direction of the climb. With the wrong one the ramp would slope
        // down while the steps rise.
        float a = static_cast<float>(reverse ? -angle : angle);
        return along_z ? Vec3(a, 0, 0) : Vec3(0, 0, -a);
    }
};

}  // namespace

void _slab(BuildingContext& c, double y, const FloorRect& hole, Color color, P pattern) {
    // To the eye the plates beside a well reach into the others, or a line would show where they meet.
    auto plate = [&](double x0, double x1, double z0, double z1, double into = 0) {
        // `y` is the walking surface, so the plate's middle lies half its thickness lower.
        const Vec3 middle((x0 + x1) / 2, y - kFloor / 2, (z0 + z1) / 2), size(x1 - x0, kFloor, z1 - z0);
        const bool whole = c.damage == 0;
        // In an undamaged building the solid plate is hidden and a separate one is drawn, which
        // may be wider by `into`. A damaged building shows the solid plates themselves.
        _hpart(c, middle, size, color, pattern, Vec3(0), true, !whole);
        if (whole) visual_part(c, middle, size + Vec3(2 * into, 0, 0), color, pattern);
    };
    // The slab ends in the middle of the walls, which hides its edge.
    double x = c.width / 2 - Map::WALL_T / 2, z = c.depth / 2 - Map::WALL_T / 2;
    if (hole.empty()) return plate(-x, x, -z, z);
    // Four plates round the hole: two run the full depth beside it, and two fill in before and
    // behind it at the hole's own width.
    plate(-x, hole.x0, -z, z);
    plate(hole.x1, x, -z, z);
    plate(hole.x0, hole.x1, hole.z1, z, 0.1);
    plate(hole.x0, hole.x1, -z, hole.z0, 0.1);
}

void _well_rail(BuildingContext& c, double y, const FloorRect& well, bool next_over, bool reverse) {
    constexpr double high = 1, thick = 0.08, out = 0.05;
    const Color color = Map::STONE.darkened(0.2f);
    auto rail = [&](double x, double z, double wide, double deep) {
        _hpart(c, Vec3(x, y + high / 2, z), Vec3(wide, high, deep), color, P::METAL);
    };
    if (c.stairs.along_z) {
        rail(well.x1 + out, well.z(), thick, well.depth());
        if (reverse) rail(well.x0 - out, well.z(), thick, well.depth());
        // This rail closes the end above the flight's foot; the other end stays open because
        // people step off there. With `next_over` the next flight starts at this end, so it must
        // stay open too. The extra 0.18 m reaches the outer faces of the side rails, 0.09 m beyond
        // the well on each side.
        if (!next_over) rail(well.x(), reverse ? well.z0 - out : well.z1 + out, well.width() + 0.18, thick);
    } else {
        rail(well.x(), well.z1 + out, well.width(), thick);
        if (!next_over) rail(well.x1 + out, well.z(), thick, well.depth() + 0.18);
    }
}

void build_floors(BuildingContext& c) {
    const StairPlan& s = c.stairs;
    auto worn = [&](double share) { return static_cast<float>(share * c.damage); };
    const bool hall = is_hall(c), raw = c.has(BuildingFinish::raw);
    // The top of this plate lies at 0.04 m, the height at which `Furnisher` sets things down on
    // the ground storey.
    _hpart(c, Vec3(0, -0.02f, 0), Vec3(c.width - 0.05, 0.12, c.depth - 0.05),
           (hall || raw ? Map::CONCRETE : Color{0.72f, 0.7f, 0.66f}).darkened(worn(0.4)),
           hall || raw ? P::CONCRETE : P::FLOOR_TILE);
    for (int f = 1; f <= c.storeys; ++f) {
        double y = f * c.storey_height;
        bool top = f == c.storeys;
        // Under a pitched roof the last plate is a plain ceiling, closed even where stairs exist.
        if (top && c.pitched) {
            _hpart(c, Vec3(0, y - 0.12, 0), Vec3(c.width - 0.05, 0.24, c.depth - 0.05), c.wall, c.pattern);
            continue;
        }
        bool well = s.exists && f <= s.flights;
        // Slab f lies over flight f - 1, hence the shift by one against the index in
        // `build_flights`.
        FloorRect hole = well ? s.strips[static_cast<size_t>(f - 1) % s.strips.size()] : FloorRect{};
        if (top)
            _slab(c, y, hole, Map::STONE.darkened(0.1f + worn(0.3)), P::CONCRETE);
        else if (hall)
            _slab(c, y, hole, kSteel.darkened(worn(0.3)), P::METAL);
        else if (raw)
            _slab(c, y, hole, Map::CONCRETE.darkened(0.1f + worn(0.3)), P::CONCRETE);
        else
            _slab(c, y, hole, Color{0.55f, 0.42f, 0.3f}.darkened(worn(0.3)), P::FLOOR_WOOD);
        // Wells have a flight leaving from their far end only if the flights don't alternate and
        // another one follows.
        if (well) _well_rail(c, y, hole, f < s.flights && !s.alternating, s.alternating && (f - 1) % 2 == 1);
    }
}

void build_flights(BuildingContext& c) {
    const StairPlan& s = c.stairs;
    for (int f = 0; f < s.flights; ++f) {
        bool reverse = s.alternating && f % 2 == 1;
        // The space below is closed off for the lowest flight, and for each one when flights
        // alternate. Reverse flights get panels on both sides.
        _stairs(c, {f * c.storey_height, s.strips[static_cast<size_t>(f) % s.strips.size()], reverse,
                    f == 0 || s.alternating, reverse});
    }
}

void _stairs(BuildingContext& c, const Flight& flight) {
    const Climb climb(c, flight);
    const bool hall = is_hall(c), concrete = c.favela || c.has(BuildingFinish::raw);
    const Color color = hall ? kSteel : concrete ? Map::CONCRETE.darkened(0.15f) : Map::WOOD.darkened(0.1f);
    const P pattern = hall ? P::METAL : concrete ? P::CONCRETE : P::WOOD;
    // A storey of 3 m gives 17 steps of about 0.176 m. The minimum of four also guards the
    // divisions below.
    const int steps = std::max(4, round_i(climb.height / 0.18));
    const double rise = climb.height / steps, tread = climb.run / steps;

    c.b.nav_links.push_back(
        {c.place(climb.at(-0.9, 0.05)), c.place(climb.at(climb.run + 0.65, climb.height + 0.05))});
    // Way points are sorted by storey, so the number is worked back from the height: one lies
    // before the foot, the other past the head on the storey above.
    const int storey = round_i(climb.y / climb.height);
    const Vec3 foot = climb.at(-0.9, 0), head = climb.at(climb.run + 0.65, 0);
    c.ways.push_back({storey, foot.x, foot.z});
    c.ways.push_back({storey + 1, head.x, head.z});
    c.b._add_passage(c.place(climb.at(-0.9, 0)));
    c.b._add_passage(c.place(climb.at(climb.run + 0.65, climb.height)));

    // What feet feel is a ramp.
    auto along = [&](double right, double up) {
        return climb.at(climb.run / 2, climb.height / 2 + up, right);
    };
    // The solid ramp isn't drawn. Its top runs about half a rise above the line from foot to head,
    // which is where the middle of each tread lies, so feet seem to touch the steps.
    _hpart(c, along(0, rise / 2 - 0.1), climb.size(climb.wide, 0.2, climb.slope), color, pattern,
           climb.tilt(), true, false);
    visual_part(c, along(0, -0.22), climb.size(climb.wide, 0.16, climb.slope), color.darkened(0.1f), pattern,
                climb.tilt());
    for (int i = 0; i < steps; ++i) {
        // Each step reaches 0.24 m down behind the one below to leave no gap, but not below the
        // flight's foot: the first is just one rise high.
        double top = (i + 1) * rise, high = std::min(rise + 0.24, top);
        visual_part(c, climb.at((i + 0.5) * tread, top - high / 2),
                    climb.size(climb.wide, high, tread + 0.01), color, pattern);
    }

    const double edge = climb.wide / 2;
    visual_part(c, along(edge - 0.05, 0.95), climb.size(0.05, 0.05, climb.slope), kRail, P::METAL,
                climb.tilt());
    visual_part(c, along(edge + 0.03, -0.02), climb.size(0.08, 0.62, climb.slope - 0.5), color.darkened(0.2f),
                pattern, climb.tilt());  // stands out a little from the closet below
    for (double t : {0.15, 0.5, 0.85})
        visual_part(c, climb.at(climb.run * t, climb.height * t + 0.5, edge - 0.05),
                    climb.size(0.05, 0.95, 0.05), kRail, P::METAL);
    if (flight.closed) _stair_closet(c, flight);
}

void _stair_closet(BuildingContext& c, const Flight& flight) {
    constexpr int panels = 5;
    const Climb climb(c, flight);
    // `end` is the share of the climb at which the flight is 1.7 m up. For a storey of 3 m that is
    // 0.57, and only the space lower than that is closed. The extra centimetre makes neighbouring
    // panels overlap.
    const double end = std::clamp(1.7 / climb.height, 0.2, 0.9), long_one = climb.run * end / panels + 0.01;
    auto panel = [&](double ahead, double right, double high, Vec3 size) {
        _hpart(c, climb.at(ahead, high / 2, right), size, c.inner, c.inner_pattern);
    };
    for (double side : {1.0, -1.0}) {
        if (side < 0 && !flight.both_sides) continue;
        for (int k = 0; k < panels; ++k) {
            // Each panel ends 5 cm below the line of the climb at its own middle, so the five form
            // a staircase under the slope. Those lower than 0.1 m are dropped.
            double t = end * (k + 0.5) / panels, high = climb.height * t - 0.05;
            if (high >= 0.1)
                panel(climb.run * t, side * (climb.wide / 2 + 0.03), high, climb.size(0.06, high, long_one));
        }
    }
    // The cross panel shuts the high end. It stays 0.3 m lower than the flight there, 1.4 m for a
    // storey of 3 m, so as not to poke through the steps.
    double high = climb.height * end - 0.3;
    panel(climb.run * end, 0, high, climb.size(climb.wide, high, 0.06));
}

}  // namespace game
