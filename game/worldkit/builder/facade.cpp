/*
 * Dresses the shell of a building: frames, glass, bars and shutters at windows, frames and leaves
 * at doors, and then pipes, signs and roof equipment. Positions are given per side as (along the
 * wall, up, outward) or in the building's own axes, and become world positions through `c.place`.
 * Besides parts to look at, the code feeds lists that other steps read: panes, doors, navigation
 * links, way points for the furniture and anchors for the wires. `_facade_details` runs one
 * `Facade` per building, whose steps share a random generator, so their order decides what the
 * building looks like.
 */
#include "game/worldkit/builder/facade.h"

#include <set>

#include "engine/base/exact.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/rooms.h"
#include "game/worldkit/builder/wall_face.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// Trim 0.12 m deep with its middle here sinks 3 cm into the wall and stands out 9 cm, so no gap
// shows behind it.
constexpr double kOut = Map::WALL_T / 2 + 0.03;  // [m] from the wall's middle plane
constexpr Color kIron{0.12f, 0.11f, 0.1f};

struct Trim {
    Color color;
    P pattern;
};
Trim trim_of(const BuildingContext& c) {
    if (c.has(BuildingFinish::steel)) return {c.wall.darkened(0.25f), P::METAL};
    return {c.favela ? Map::CONCRETE.darkened(0.3f) : Map::STONE.lightened(0.05f), P::STONE};
}

// Parts of one side, seen from outside.
struct Side {
    BuildingContext& c;
    int side;
    // Takes `center` as (u, height, distance outward) and `size` as (along the wall, up, through
    // it). The same numbers therefore serve for each of the four sides.
    void part(Vec3 center, Vec3 size, Color color, P pattern, Vec3 rotation = Vec3(0)) const {
        visual_part(c, _side_xf(side, center), _side_size(side, size), color, pattern, rotation);
    }
};

// --- windows -----------------------------------------------------------------------------------------------

void _window_frame(BuildingContext& c, const WallWindow& w) {
    constexpr double thick = 0.06;
    const Side side{c, w.side};
    const bool steel = c.favela || c.has(BuildingFinish::steel);
    const Color color = steel ? Color{0.62f, 0.63f, 0.64f} : Color{0.88f, 0.87f, 0.83f};
    const P pattern = steel ? P::METAL : P::PAINT;
    // Heights count from the building's base: `w.y` is the storey's floor, and sill and head are
    // added to it.
    const double half = w.half_width, low = w.y + c.window.sill, high = w.y + w.head, tall = high - low,
                 middle = (low + high) / 2;
    for (double y : {low + thick / 2, high - thick / 2})
        side.part(Vec3(w.u, y, w.depth), Vec3(2 * half, thick, 0.09), color, pattern);
    for (double edge : {-1.0, 1.0})
        side.part(Vec3(w.u + edge * (half - thick / 2), middle, w.depth), Vec3(thick, tall, 0.09), color,
                  pattern);
    const int mullions = c.window.mullions;
    // Divides the width evenly: with two mullions and a half width of 0.6 m they stand at -0.2 and
    // +0.2 m from the middle.
    for (int k = 1; k <= mullions; ++k)
        side.part(Vec3(w.u - half + 2 * half * k / (mullions + 1), middle, w.depth), Vec3(0.04, tall, 0.07),
                  color, pattern);
    side.part(Vec3(w.u, low + 0.62 * tall, w.depth), Vec3(2 * half, 0.04, 0.07), color, pattern);

    // A building damaged beyond a quarter keeps its window frames but gets no panes.
    if (c.damage > 0.25) return;
    const Transform outward = c.place * Transform{from_yaw(static_cast<float>(w.side * kPi / 2)), Vec3(0)};
    // The pane is stored in world space with the wall's outward direction. Its half sizes stop at
    // the inner edge of the frame: a half width of 0.6 m leaves 0.54 m.
    c.b.panes.push_back({c.place(_side_xf(w.side, Vec3(w.u, middle, w.depth))), outward.basis[2],
                         static_cast<float>(half - thick), static_cast<float>(tall / 2 - thick),
                         c.glass_block()});
}

// Upright bars about so far apart, and two across. Nobody climbs in there.
void bars(const Side& side, const WallWindow& w, double out, double apart) {
    BuildingContext& c = side.c;
    const double sill = w.y + c.window.sill, head = w.y + w.head, edge = w.half_width - apart / 2;
    // The first barred window creates one body for the whole building, and later ones add their
    // shapes to it. As the body sits at `c.place`, the shapes stay in the building's own
    // coordinates.
    if (!c.grilles) {
        c.grilles = &grille_body(c.b);
        c.grilles->at = c.place;
    }
    // One flat box per window stands in for the bars as a shape; the bars below are only drawn.
    c.grilles->shapes.push_back({MapForm::box(_side_size(w.side, Vec3(2 * w.half_width, head - sill, 0.04))),
                                 {Mat3(1), _side_xf(w.side, Vec3(w.u, (sill + head) / 2, out))}});
    // The spacing is rounded so that bars land on both edges. For a half width of 0.6 m and 0.188
    // m apart, `edge` is 0.506, which gives 5 gaps and 6 bars about 0.2 m apart. At least one gap
    // keeps the division below valid.
    const int count = std::max(round_i(2 * edge / apart), 1);
    for (int k = 0; k <= count; ++k)
        side.part(Vec3(w.u - edge + 2 * edge * k / count, (sill + head) / 2, out),
                  Vec3(0.024, head - sill, 0.024), kIron, P::METAL);
    for (double y : {sill + 0.05, head - 0.05})
        side.part(Vec3(w.u, y, out), Vec3(2 * w.half_width - 0.05, 0.03, 0.03), kIron, P::METAL);
}

}  // namespace

void _window_trim(BuildingContext& c, const WallWindow& w) {
    // A raw building gets neither frame nor glass, since this comes before `_window_frame`.
    if (c.has(BuildingFinish::raw)) return;
    _window_frame(c, w);
    const Side side{c, w.side};
    const auto [stone, pattern] = trim_of(c);
    const double out = w.depth + kOut, half = w.half_width, sill = w.y + c.window.sill, head = w.y + w.head,
                 middle = (sill + head) / 2;
    if (c.favela) {
        bars(side, w, w.depth + 0.1, 0.188);
        side.part(Vec3(w.u, sill - 0.05, out), Vec3(2 * half + 0.15, 0.08, 0.12), stone, P::CONCRETE);
        return;
    }
    side.part(Vec3(w.u, head + 0.05, out), Vec3(2 * half + 0.2, 0.12, 0.12), stone, pattern);
    side.part(Vec3(w.u, sill - 0.05, out), Vec3(2 * half + 0.35, 0.1, 0.12), stone, pattern);
    for (double edge : {-1.0, 1.0})
        side.part(Vec3(w.u + edge * (half + 0.05), middle, out), Vec3(0.1, head - sill + 0.1, 0.12), stone,
                  pattern);
    // Shutters go only beside narrow windows with a low sill. At a half width of 0.6 m each one
    // spans 0.73 to 1.27 m from the middle, just clear of the stone, which ends at 0.7 m.
    if (!c.dressed() || c.window.half_width >= 0.7 || c.window.sill >= 1.2) return;
    for (double edge : {-1.0, 1.0})
        side.part(Vec3(w.u + edge * (half + 0.4), middle, out + 0.02),
                  Vec3(0.9 * half, head - sill - 0.05, 0.05), c.accent, P::WOOD);
}

// --- doors -------------------------------------------------------------------------------------------------

void _door_trim(BuildingContext& c, int side_number, double u, double y, double depth) {
    const Side side{c, side_number};
    const double out = depth + kOut;
    auto world = [&](double height, double away) {
        return c.place(_side_xf(side_number, Vec3(u, height, away)));
    };
    Vec3 outside = world(y, depth + 1.3);
    // The outer end of the link drops to the ground, but by half a metre at most. Ground 0.2 m
    // below the sill is met; ground 1 m below is not, and the end stays 0.5 m down.
    outside.y = static_cast<float>(std::max(outside.y - 0.5, c.b.terrain_height(outside)));
    c.b.nav_links.push_back({world(y + 0.05, depth - 1.3), outside});
    c.b._add_passage(world(y, depth));
    // In the building's own coordinates, on storey 0: `Furnisher::walk_plan` reads these points to
    // keep a way to the door open.
    const Vec3 inside = _side_xf(side_number, Vec3(u, y, depth - 0.9));
    c.ways.push_back({0, inside.x, inside.z});

    if (!c.has(BuildingFinish::raw)) {
        const auto [stone, pattern] = trim_of(c);
        side.part(Vec3(u, y + 2.45, out), Vec3(2.3, 0.2, 0.12), stone, pattern);
        for (double edge : {-1.0, 1.0})
            side.part(Vec3(u + edge * 1.08, y + 1.2, out), Vec3(0.14, 2.4, 0.12), stone, pattern);
    }

    constexpr Color paints[] = {
        {0.3f, 0.32f, 0.33f}, {0.15f, 0.3f, 0.45f}, {0.2f, 0.35f, 0.25f}, {0.4f, 0.15f, 0.15f}};
    const bool steel = c.favela || c.has(BuildingFinish::steel);
    // The paint is drawn from the map's shared generator before the test for `no_door`, so leaving
    // out the leaf doesn't shift the random numbers that follow.
    const Color color = c.favela ? paints[c.b.rng.u32() % 4] : steel ? paints[0] : c.accent.darkened(0.2f);
    if (c.no_door) return;
    MapDoor door;
    // The hinge sits half a leaf's width from the middle of the opening. The door is kept in world
    // space, hence the building's yaw plus a quarter turn per side.
    door.hinge = {from_yaw(static_cast<float>(c.yaw + side_number * kPi / 2)),
                  c.place(_side_xf(side_number, Vec3(u - 0.98, y + 0.02, depth)))};
    door.color = color;
    door.width = 1.95f;
    door.height = 2.3f;
    door.style = steel ? 2 : c.door_style;
    c.b.doors.push_back(door);
    constexpr double kAwning = 2.9;  // [m] of wall, or it would hang over the roof
    if (side_number == 0 && !c.favela && c.dressed() && c.storey_height > kAwning)
        side.part(Vec3(u, y + 3, depth + 0.7), {2.4f, 0.07f, 1.15f}, c.accent, P::AWNING, {0.38f, 0, 0});
}

// --- what was added over the years -------------------------------------------------------------------------

namespace {

std::string_view _shop_name(const BuildingContext& c) {
    constexpr std::string_view SHOPS[] = {"PADARIA", "MERCADO", "FARMACIA", "OFICINA", "BAZAR", "LANCHES"};
    // Comes from the hash and not from a generator: a hash of 1000 gives 12, and 12 % 6 picks the
    // first name.
    return SHOPS[static_cast<size_t>(c.hash / 80) % std::size(SHOPS)];
}

// Holds what the steps share: the building, its pipe colour and a generator seeded from the
// building's hash. Each step takes its numbers from where the one before stopped, so an added or
// skipped draw changes the steps after it.
class Facade {
public:
    explicit Facade(BuildingContext& context) : c(context), rng_(uint64_t(c.hash) + 77) {}

    void downpipes();
    void gutters();
    void hang_at(const WallWindow& window);
    void shop_sign();
    void roof_things();

private:
    // Light mode leaves out what is only seen.
    void show(Vec3 center, Vec3 size, Color color, P pattern) {
        // Callers make their random draws whether or not the part is shown. Light mode thus uses
        // up the same numbers, and solid things such as tanks and condensers end up in the same
        // corners.
        if (!c.b.leve) visual_part(c, center, size, color, pattern);
    }
    bool has_room(double x, double z) const;
    void tank(double x, double z);
    void condenser(double x, double z);
    void vents(double x, double z);
    void antenna(double x, double z);

    BuildingContext& c;
    Rng rng_;
    const Color pipe_ = c.favela ? Color{0.2f, 0.2f, 0.21f} : Color{0.45f, 0.46f, 0.47f};
};

void Facade::downpipes() {
    // Along the back wall, as the front door is at +z.
    const double z = -c.depth / 2 - 0.08;
    for (double end : {-1.0, 1.0}) {
        if (rng_.real() >= 0.7) continue;
        const double x = end * (c.width / 2 - 0.45);
        show(Vec3(x, c.height / 2, z), Vec3(0.09, c.height, 0.09), pipe_, P::METAL);
        show(Vec3(x, 0.1, z - 0.12), Vec3(0.1, 0.09, 0.26), pipe_, P::METAL);
        // A short arm from the pipe out under the eaves, long enough to meet the gutter 0.42 m
        // from the wall.
        if (c.pitched) show(Vec3(x, c.height - 0.09, z - 0.17), Vec3(0.09, 0.09, 0.42), pipe_, P::METAL);
        // Brackets every 2.5 m: a wall of 6 m gets two, at 1.5 and 4 m.
        for (int k = 0; k < trunc_i(c.height / 2.5); ++k)
            show(Vec3(x, 1.5 + 2.5 * k, z + 0.04), Vec3(0.14, 0.04, 0.06), pipe_.darkened(0.3f), P::METAL);
    }
}

void Facade::gutters() {
    for (double way : {-1.0, 1.0})
        show(Vec3(0, c.height - 0.04, way * (c.depth / 2 + 0.42)), Vec3(c.width + 0.5, 0.1, 0.14), pipe_,
             P::METAL);
}

// An air conditioner upstairs, bars below.
void Facade::hang_at(const WallWindow& w) {
    const Side side{c, w.side};
    const double wall = w.depth + Map::WALL_T / 2;
    if (w.y <= 0.5) {
        // Favela houses are left out because their bars come from `_window_trim`; a second set
        // would stand in the first.
        if (!c.favela && rng_.real() < 0.3) bars(side, w, wall + 0.08, 0.22);
        return;
    }
    const bool over_entrance = w.side == 0 && std::abs(w.u - _door_u(c.width)) < 1.8;
    // With storeys of 3 m this covers the floor at 3 m but not the one at 6 m.
    const bool where_signs_hang = w.side == 0 && w.y < 1.5 * c.storey_height && std::abs(w.u) < 1.8;
    // The draw comes first in the condition, so it is made for each upper window, whatever the
    // other tests say.
    if (rng_.real() >= 0.22 || c.b.leve || over_entrance || where_signs_hang) return;
    // `y` is the middle of a box 0.5 m high, so its top ends at least 0.1 m below the sill. A sill
    // of 0.9 m gives 0.55 m over the floor, one of 0.8 m gives 0.45 m.
    const double y = w.y + std::min(0.55, c.window.sill - 0.35);  // its top stays below the glass
    side.part(Vec3(w.u, y, wall + 0.2), {0.8f, 0.5f, 0.36f}, {0.8f, 0.8f, 0.78f}, P::PAINT);
    side.part(Vec3(w.u + 0.12, y, wall + 0.385), {0.42f, 0.4f, 0.02f}, {0.16f, 0.16f, 0.17f}, P::METAL);
    side.part(Vec3(w.u, y - 0.28, wall + 0.2), {0.74f, 0.04f, 0.42f}, {0.22f, 0.22f, 0.23f}, P::METAL);
    // Its drain goes into the wall.
    side.part(Vec3(w.u - 0.3, y - 0.35, wall + 0.06), {0.025f, 0.14f, 0.025f}, {0.85f, 0.85f, 0.83f},
              P::PAINT);
    side.part(Vec3(w.u - 0.3, y - 0.42, wall + 0.03), {0.025f, 0.025f, 0.085f}, {0.85f, 0.85f, 0.83f},
              P::PAINT);
}

void Facade::shop_sign() {
    constexpr Color colors[] = {{0.7f, 0.15f, 0.1f},
                                {0.1f, 0.3f, 0.55f},
                                {0.85f, 0.65f, 0.1f},
                                {0.15f, 0.45f, 0.25f},
                                {0.9f, 0.9f, 0.88f}};
    if (c.favela || c.height <= 5 || rng_.real() >= 0.4) return;
    const Color color = colors[rng_.u32() % 5];
    // Windows that reach down to the floor upstairs, and their shutters, leave no room for it.
    constexpr double half = 1.3, shutters = 0.65, middle = 3.6, low = 3.3, high = 3.9;  // over the awning
    // An opening with a half width of 0.6 m blocks the sign if its middle is less than 2.55 m from
    // the facade's middle and it reaches into the band from 3.3 to 3.9 m.
    if (std::ranges::any_of(c.openings, [&](const WallOpening& it) {
            return it.side == 0 && std::abs(it.u) < half + it.half_width + shutters && it.low < high &&
                   it.high > low;
        }))
        return;
    show(Vec3(0, middle, c.depth / 2 + 0.07), {2.6f, 0.55f, 0.1f}, color, P::PAINT);
    if (c.b.leve) return;
    // The brightest channel decides: blue at 0.55 gets light letters, red at 0.7 gets dark ones.
    const bool dark = std::max({color.r, color.g, color.b}) < 0.6f;
    MapText& text = c.b.texts.emplace_back();
    text.text = _shop_name(c);
    text.at = c.world(0, middle, c.depth / 2 + 0.13);
    text.pixel_size = 0.0055f;
    text.outline = 0;
    text.color = dark ? color.lightened(0.6f) : color.darkened(0.7f);
    text.painted = true;
    text.basis = c.place.basis;
}

// --- on the roof -------------------------------------------------------------------------------------------

// Chests keep their corners, and stairs and ladders their landings.
bool Facade::has_room(double x, double z) const {
    // Callers pass points 1.3 m in from the roof's edges. On a roof 4 m wide that is 0.7 m from
    // the middle, too crowded, so such a roof stays bare.
    if (std::abs(x) < 1 || std::abs(z) < 1) return false;
    if (c.stairs.exists && c.stairs.rect.grown(1.9).contains(x, z)) return false;
    if (c.ladder_u && x > 0 && z < 0) return false;
    for (const Furniture& gap : c.gaps)
        if (gap.storey == c.storeys && gap.rect.grown(0.6).contains(x, z)) return false;
    return std::ranges::none_of(
        c.roof_chests, [&](const FloorSpot& chest) { return exact::hypot(chest.x - x, chest.z - z) < 1.5; });
}

void Facade::roof_things() {
    int number = 0;
    for (double ex : {-1.0, 1.0})
        for (double ez : {-1.0, 1.0}) {
            const double x = ex * (c.width / 2 - 1.3), z = ez * (c.depth / 2 - 1.3);
            if (!has_room(x, z)) continue;
            // A corner without room makes no draw. In the first free corner the odds are 30% tank,
            // 25% condenser, 20% vents, 10% antenna and 15% nothing. In later ones a draw below
            // 0.3 falls through to the condenser, so a roof has one tank at most.
            const double kind = rng_.real();
            if (kind < 0.3 && number == 0)
                tank(x, z);
            else if (kind < 0.55)
                condenser(x, z);
            else if (kind < 0.75)
                vents(x, z);
            else if (kind < 0.85)
                antenna(x, z);
            ++number;
        }
}

void Facade::tank(double x, double z) {
    // The plain box is there to collide with and isn't drawn; the prop placed below is what one
    // sees.
    _hpart(c, Vec3(x, c.height + 0.45, z), {1.1f, 0.9f, 1.1f}, {}, P::PLAIN, Vec3(0), true, false);
    const double turn = rng_.real() * kTurn;
    prop(c.b, c.height >= Map::ZIP_MIN_H ? "caixa_predio" : "caixa_azul", c.world(x, c.height, z), turn, 1,
         false);
}

void Facade::condenser(double x, double z) {
    _hpart(c, Vec3(x, c.height + 0.35, z), {0.95f, 0.7f, 0.45f}, {0.78f, 0.78f, 0.76f}, P::PAINT);
    show(Vec3(x, c.height + 0.38, z + 0.23), {0.5f, 0.5f, 0.02f}, {0.15f, 0.15f, 0.16f}, P::METAL);
}

void Facade::vents(double x, double z) {
    if (c.b.leve) return;
    for (double aside : {-0.3, 0.3}) {
        c.b.visual_cylinder(c.world(x + aside, c.height + 0.35, z), 0.06, 0.7, pipe_, Vec3(0), P::METAL, 8);
        c.b.visual_cylinder(c.world(x + aside, c.height + 0.72, z), 0.12, 0.05, pipe_.darkened(0.2f), Vec3(0),
                            P::METAL, 8);
    }
}

void Facade::antenna(double x, double z) {
    if (c.b.leve) return;
    constexpr Color steel{0.3f, 0.3f, 0.3f};
    c.b.visual_cylinder(c.world(x, c.height + 1.2, z), 0.025, 2.4, steel, Vec3(0), P::METAL, 6);
    for (int k = 0; k < 3; ++k)
        show(Vec3(x, c.height + 1.7 + 0.25 * k, z), Vec3(0.9 - 0.2 * k, 0.02, 0.02), steel, P::METAL);
}

}  // namespace

// To be called when `c.windows` and `c.openings` are filled, and also the stairs, gaps and chests
// that `has_room` checks. Pitched roofs get gutters, flat ones equipment.
void _facade_details(BuildingContext& c) {
    Facade facade(c);
    facade.downpipes();
    if (c.pitched) facade.gutters();
    for (const WallWindow& window : c.windows) facade.hang_at(window);
    facade.shop_sign();
    if (!c.pitched) facade.roof_things();
    // The two front corners, where `wires` can fasten a cable: 6 m up, or 0.4 m below the top of a
    // lower wall. A height of 5 m gives 4.6 m.
    const double high = std::min(c.height - 0.4, 6.0), out = c.depth / 2 + 0.05;
    c.b._wire_anchors.push_back(
        {c.world(c.width / 2 - 0.3, high, out), c.world(-c.width / 2 + 0.3, high, out)});
}

}  // namespace game
