// Sets of furniture along the walls of each room.
#include "game/worldkit/builder/furniture.h"

#include <algorithm>
#include <array>
#include <span>

#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/rooms.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;
using Set = std::span<const std::string_view>;

// Items are placed in this order, so the first ones get the better choice of slots. A name that
// stands twice is placed twice.
constexpr std::string_view SET_SALA[] = {"sofa", "mesinha", "tv", "poltrona", "estante"},
                           SET_COZINHA[] = {"armario_cozinha", "fogao", "mesa_redonda", "cadeira", "cadeira"},
                           SET_QUARTO[] = {"cama", "comoda", "mesinha", "poltrona_antiga"},
                           SET_ESCRITORIO[] = {"mesa_escritorio", "cadeira_escritorio", "estante",
                                               "comoda_nova"};
constexpr Color BLANKETS[] = {{0.62f, 0.18f, 0.16f},
                              {0.2f, 0.3f, 0.5f},
                              {0.35f, 0.42f, 0.3f},
                              {0.75f, 0.68f, 0.55f},
                              {0.45f, 0.35f, 0.5f}};
constexpr double MIDDLE_SIDE = 3.4;  // [m] of the square round a group in the middle of a room

Set _room_set(int storey, size_t room) {
    constexpr Set ground[] = {SET_SALA, SET_COZINHA, SET_ESCRITORIO},
                  above[] = {SET_QUARTO, SET_ESCRITORIO, SET_QUARTO, SET_SALA};
    // On the ground storey the rooms from the third on share the last set. Upstairs the sets
    // repeat every four rooms: room 5 gets the same as room 1.
    return storey == 0 ? ground[std::min<size_t>(room, 2)] : above[room % 4];
}

struct Slot {  // a place at a room's edge, and where what stands there looks
    double x, z;
    int nx, nz;
};

// Fills one storey after another. `used_` starts afresh on each, while `rng_` runs on, so a change
// on one storey alters those above it. Each storey appends its own plan to `c.walks`, and the
// methods work on the last one; `furnish` has to add it before the first call to `fill`.
class Furnisher {
public:
    Furnisher(BuildingContext& context) : c(context), rng_(uint64_t(c.hash)) {}

    void furnish(int storey) {
        // The ground plate's top lies at 0.04 m; upper slabs have theirs exactly at a multiple of
        // the storey height.
        const double y = storey == 0 ? 0.04 : storey * c.storey_height;
        c.b.room_spots.push_back({c.world(0, y, 0), c.place.basis, float(c.width), float(c.depth)});
        used_ = keep_out();
        c.walks.push_back(walk_plan(storey));
        for (const RoomBlock& block : c.blocks)
            if (block.storey == storey) used_.push_back(block.rect);
        for (size_t i = 0; i < c.zones.size(); ++i) fill(c.zones[i], _room_set(storey, i), storey, y);
    }

private:
    std::vector<FloorRect> keep_out() const;
    WalkPlan walk_plan(int storey) const;
    void fill(const FloorRect& room, Set set, int storey, double y);
    void place(const FloorRect& room, std::string_view item, std::span<const Slot> slots, int storey,
               double y);
    void group_in_the_middle(const FloorRect& room, bool kitchen, int storey, double y);
    void _bed_dressing(Vec3 center, double yaw, Vec3 size);
    bool hides_window(const FloorRect& rect, double high, int storey) const;
    bool free(const FloorRect& rect) const {
        // Rectangles that merely touch don't count as overlapping, so pieces may stand edge to
        // edge with a reserved area.
        return std::ranges::none_of(used_, [&](const FloorRect& other) { return other.overlaps(rect); });
    }

    BuildingContext& c;
    Rng rng_;
    std::vector<FloorRect> used_;
};

// Before the doors, in the corners, where chests stand, and round the stairs.
std::vector<FloorRect> Furnisher::keep_out() const {
    // `inner_x` and `inner_z` are half sizes measured from the building's middle. The rectangles
    // may overlap each other, as `free` only asks whether one of them is hit.
    const double x1 = c.inner_x(), z1 = c.inner_z(), door = _door_u(c.width);
    std::vector<FloorRect> rects;
    for (double x : {0.0, door}) rects.push_back({x - 1.5, z1 - 1.6, x + 1.5, z1});
    for (double x : {0.0, door, -door}) rects.push_back({x - 1.5, -z1, x + 1.5, -z1 + 1.6});
    for (double x : {-x1, x1 - 1.3})
        for (double z : {-z1, z1 - 1.1}) rects.push_back({x, z, x + 1.3, z + 1.1});
    if (c.stairs.exists) {
        const FloorRect& stairs = c.stairs.rect;
        // A margin of 1.4 m all round, and below it 2.2 m past both ends of the stairs, where
        // people step on and off.
        rects.push_back(stairs.grown(1.4));
        constexpr double landing = 2.2;  // one turns round there, from one flight to the next
        rects.push_back(c.stairs.along_z
                            ? FloorRect{stairs.x0, stairs.z0 - landing, stairs.x1, stairs.z1 + landing}
                            : FloorRect{stairs.x0 - landing, stairs.z0, stairs.x1 + landing, stairs.z1});
    }
    return rects;
}

WalkPlan Furnisher::walk_plan(int storey) const {
    std::vector<FloorRect> solid;
    if (c.stairs.exists) solid.push_back(c.stairs.rect);
    for (const Furniture& wall : c.inner_walls)
        if (wall.storey == storey) solid.push_back(wall.rect);
    std::vector<FloorPoint> points;
    // The points come from `_door_trim` and `_stairs`, so doors and flights must be built before
    // the furniture. Otherwise the plan has no ways to keep open.
    for (const FloorSpot& way : c.ways)
        if (way.storey == storey) points.push_back({way.x, way.z});
    return {{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()}, solid, std::move(points)};
}

void Furnisher::fill(const FloorRect& room, Set set, int storey, double y) {
    std::array<Slot, 20> slots;
    size_t count = 0;
    // Five places on each of the four walls make the 20 slots. Each one looks away from its wall
    // into the room.
    for (double u : {0.12, 0.3, 0.5, 0.7, 0.88}) {
        const double x = lerp(room.x0, room.x1, u), z = lerp(room.z0, room.z1, u);
        slots[count++] = {room.x1, z, -1, 0};
        slots[count++] = {room.x0, z, 1, 0};
        slots[count++] = {x, room.z1, 0, -1};
        slots[count++] = {x, room.z0, 0, 1};
    }
    // Shuffles the slots once per room. Every item then tries them in the same order, and `used_`
    // keeps two from taking the same place.
    for (uint32_t i = 19; i > 0; --i) std::swap(slots[i], slots[rng_.u32() % (i + 1)]);
    const double area = room.width() * room.depth();
    constexpr double kTwice = 45, kThrice = 90;  // [m²]
    // A room of 50 m² gets its set twice, one of 100 m² three times. Items that find no slot are
    // left out.
    for (int left = area > kThrice ? 3 : area > kTwice ? 2 : 1; left > 0; --left)
        for (std::string_view item : set) place(room, item, slots, storey, y);
    // Spans have no comparison of their own, so the set is known by the address of its first
    // element.
    const bool kitchen = set.data() == SET_COZINHA;
    if (area > 30 && (kitchen || set.data() == SET_SALA)) group_in_the_middle(room, kitchen, storey, y);
}

void Furnisher::place(const FloorRect& room, std::string_view item, std::span<const Slot> slots, int storey,
                      double y) {
    const Aabb box = c.b.prop_box(item);
    // An item without a box has no size to plan with and is skipped.
    if (box.empty()) return;
    const Vec3 size = box.size();
    for (const Slot& slot : slots) {
        const double away = size.z / 2 + 0.04, x = slot.x + slot.nx * away, z = slot.z + slot.nz * away;
        // Against a side wall the piece is turned by a quarter, so its width runs along z: 2 by
        // 0.9 m takes up 0.9 by 2 m.
        const FloorRect rect = FloorRect::around(x, z, slot.nz ? size.x : size.z, slot.nz ? size.z : size.x);
        // The centimetre of tolerance keeps rounding from rejecting a piece that fits exactly. The
        // walk plan is asked before anything is placed, so that the ways between doors and stairs
        // stay open.
        if (!room.grown(0.01).encloses(rect) || !free(rect) || !c.walks.back().leaves_ways(rect)) continue;
        if (hides_window(rect, size.y, storey)) continue;
        const double yaw = c.yaw + yaw_front(Vec3(slot.nx, 0, slot.nz));
        const Vec3 wanted = c.world(x, y, z);
        const MapProp& piece = prop_centered(c.b, item, wanted, yaw);
        // It may have been moved out of a passage.
        const Vec3 moved = flat(piece.at(box.center()) - wanted);
        FloorRect stands = rect;
        if (glm::length(moved) > 0.05f) {
            // The shift is measured in the world, while rectangles follow the building's axes; the
            // transposed basis turns it back.
            const Vec3 by = glm::transpose(c.place.basis) * moved;
            stands = {rect.x0 + by.x, rect.z0 + by.z, rect.x1 + by.x, rect.z1 + by.z};
            if (!room.grown(0.1).encloses(stands)) {  // and into a wall
                // Takes back the prop just added, after which `piece` must not be used. The next
                // slot is tried.
                c.b.props.pop_back();
                continue;
            }
            used_.push_back(stands.grown(0.35));
        }
        // The planned place is reserved even if the piece was moved, with 0.35 m around it; the
        // walk plan gets only the place where it really stands.
        used_.push_back(rect.grown(0.35));
        c.walks.back().put(stands);
        c.furniture.push_back({storey, stands, size.y});
        if (item == "cama") _bed_dressing(wanted, yaw, size);
        return;
    }
}

// One climbs out by the windows.
bool Furnisher::hides_window(const FloorRect& rect, double high, int storey) const {
    constexpr double kOver = 0.3, kBefore = 0.8;  // [m] over the sill; from the wall
    // With a sill of 0.9 m, things lower than 1.2 m may stand before a window.
    if (high < c.window.sill + kOver) return false;
    return std::ranges::any_of(c.windows, [&](const WallWindow& it) {
        if (round_i(it.y / c.storey_height) != storey) return false;
        // A strip as wide as the window, reaching from the wall's middle plane 0.8 m into the
        // room.
        const Vec3 before = _side_xf(it.side, Vec3(it.u, 0, it.depth - kBefore / 2)),
                   size = _side_size(it.side, Vec3(2 * it.half_width, 0, kBefore));
        return FloorRect::around(before.x, before.z, size.x, size.z).overlaps(rect);
    });
}

void Furnisher::group_in_the_middle(const FloorRect& room, bool kitchen, int storey, double y) {
    // Two random spots are tried, and if neither is free the room goes without a group. A room
    // narrower than 3.4 m can't take one at all.
    for (int tries = 0; tries < 2; ++tries) {
        const double x = lerp(room.x0, room.x1, rng_.real(0.3, 0.7));
        const double z = lerp(room.z0, room.z1, rng_.real(0.3, 0.7));
        const FloorRect rect = FloorRect::around(x, z, MIDDLE_SIDE, MIDDLE_SIDE);
        if (!room.encloses(rect) || !free(rect) || !c.walks.back().leaves_ways(rect)) continue;
        // The whole square is reserved before the pieces are set, so their offsets from its middle
        // need no checks of their own.
        used_.push_back(rect);
        c.walks.back().put(rect);
        c.furniture.push_back({storey, rect});
        auto put = [&](std::string_view item, double dx, double dz, double turn) {
            if (!c.b.prop_box(item).empty())
                prop_centered(c.b, item, c.world(x + dx, y, z + dz), c.yaw + turn);
        };
        if (kitchen) {
            put("mesa_redonda", 0, 0, 0);
            put("cadeira", 1.05, 0, -kPi / 2);
            put("cadeira", -1.05, 0, kPi / 2);
        } else {
            put("sofa", 0, 0, 0);
            put("mesinha", 0, 1.3, 0);
            put("poltrona_antiga", 1.5, 1.2, -kPi / 2);
        }
        return;
    }
}

void Furnisher::_bed_dressing(Vec3 center, double yaw, Vec3 size) {
    // The height of the bedding is guessed from the box, which includes the headboard: 1 m gives
    // 0.42 m, while 1.5 m would give 0.63 and is held at 0.55.
    const double w = 0.86 * size.x, l = 0.84 * size.z, top = std::clamp(0.42 * size.y, 0.32, 0.55);
    auto lay = [&](double up, double z, Vec3 box, Color color) {
        c.b.visual_box(center + from_yaw(float(yaw)) * Vec3(0, up, z), box, color, {0, float(yaw), 0},
                       P::PLAIN);
    };
    lay(top, 0, Vec3(w, 0.18, l), {0.9f, 0.89f, 0.86f});
    // Shifted toward the foot, the blanket covers from -0.25 to 0.49 of the length and leaves the
    // head end free for the pillow at -0.38.
    lay(top + 0.1, 0.12 * l, Vec3(w + 0.04, 0.05, 0.74 * l), BLANKETS[rng_.u32() % 5]);
    lay(top + 0.15, -0.38 * l, Vec3(0.7 * w, 0.12, 0.32), {0.95f, 0.95f, 0.93f});
}

}  // namespace

void _furnish(BuildingContext& c, int storeys) {
    // These are half sizes, so a building less than 3.2 m across inside stays empty and gets no
    // room spots or walk plans either.
    if (c.inner_x() < 1.6 || c.inner_z() < 1.6) return;
    Furnisher furnisher(c);
    for (int f = 0; f < storeys; ++f) furnisher.furnish(f);
}

}  // namespace game
