// One wall across the building, a second one in large ones, and a bathroom in a corner.
#include "game/worldkit/builder/rooms.h"

#include <algorithm>
#include <array>

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

// [m] of inner walls; between a wall's middle and the rooms beside it.
constexpr double THICK = 0.12, GAP = 0.27;
constexpr double DOOR_H = 2.1;
constexpr double BATH_OFF_DOORS = 1.4;  // [m] from the walls of doorways: one has to get past
constexpr double BATH_X = 2.5, BATH_Z = 2.1;
constexpr Color kFrame{0.36f, 0.25f, 0.16f}, kDoor{0.5f, 0.36f, 0.24f};

struct Range {
    double from = 0, to = 0;
    double length() const { return to - from; }
    double middle() const { return (from + to) / 2; }
};
struct Segment {
    Range range;
    double door = 0;  // its middle along the wall
};
struct Divider {
    bool on_z = false;  // it stands at a z and runs along x; else the other way round
    double at = 0;
    std::vector<Segment> segs;
};

FloorRect _line_rect(bool on_z, double at, Range range, double thickness) {
    const double half = thickness / 2;
    return on_z ? FloorRect{range.from, at - half, range.to, at + half}
                : FloorRect{at - half, range.from, at + half, range.to};
}
Range across(const FloorRect& r, bool on_z) { return on_z ? Range{r.z0, r.z1} : Range{r.x0, r.x1}; }
Range along(const FloorRect& r, bool on_z) { return across(r, !on_z); }

std::pair<FloorRect, FloorRect> _split_zone(const FloorRect& area, bool on_z, double at) {
    FloorRect low = area, high = area;
    (on_z ? low.z1 : low.x1) = at - GAP;
    (on_z ? high.z0 : high.x0) = at + GAP;
    return {low, high};
}

class Layout {
public:
    explicit Layout(BuildingContext& context) : c(context), rng_(uint64_t(c.hash) + 313) {
        const double longer = std::max(c.width, c.depth);
        large_ = longer > 13;
        compact_ = longer < 8.5;
        doorway_ = compact_ ? 1.25 : 1.2;
        if (c.stairs.exists) stair_ = c.stairs.rect.grown(1.5);
    }
    bool plan();
    void build(int storeys);

private:
    bool _divider_hits_window(bool on_z, double at) const;
    bool ends_in_window(int side, double at, double y0) const;
    std::optional<double> _pick_divider(bool on_z, const FloorRect& area, const std::vector<double>& avoid);
    std::vector<Segment> _divider_segs(bool on_z, double at, Range range);
    void cut_again(const Divider& main);
    void entry_first();

    void _room_wall(bool on_z, double at, Range range, double low, double high);
    void _room_door_frame(bool on_z, double at, Range doorway, double y0);
    void _room_door(bool on_z, double at, Range doorway, double y0);
    void build_segment(const Divider& wall, const Segment& seg, int storey);
    FloorRect _bathroom(double y0, double height);
    void fixtures(int cx, int cz, double y0);

    Vec3 on_wall(bool on_z, double at, double u, double y) const {
        return on_z ? Vec3(u, y, at) : Vec3(at, y, u);
    }

    BuildingContext& c;
    Rng rng_;
    bool large_ = false, compact_ = false;
    double doorway_ = 1.2;
    FloorRect stair_;
    std::vector<Divider> walls_;
};

// --- the plan ----------------------------------------------------------------------------------------------

// Whether an inner wall there would end in the window, if it reaches that side of the house.
bool in_window(const WallWindow& window, double at) {
    const double u = window.side == 1 || window.side == 2 ? -window.u : window.u;
    return std::abs(u - at) < window.half_width + 0.12;
}

// Of a wall through the whole house, on all storeys.
bool Layout::_divider_hits_window(bool on_z, double at) const {
    return std::ranges::any_of(c.windows, [&](const WallWindow& window) {
        return (window.side % 2 == 1) == on_z && in_window(window, at);
    });
}

// Of a bathroom's wall, which reaches one side of the house on one storey.
bool Layout::ends_in_window(int side, double at, double y0) const {
    return std::ranges::any_of(c.windows, [&](const WallWindow& window) {
        return window.side == side && std::abs(window.y - y0) < 1 && in_window(window, at);
    });
}

std::optional<double> Layout::_pick_divider(bool on_z, const FloorRect& area,
                                            const std::vector<double>& avoid) {
    const double lo = across(area, on_z).from + ROOM_MIN, hi = across(area, on_z).to - ROOM_MIN;
    if (hi < lo) return {};
    const double door = _door_u(c.width);
    auto acceptable = [&](double at) {
        if (at < lo || at > hi || _divider_hits_window(on_z, at)) return false;
        if (!on_z && (std::abs(at - door) < 1.6 || std::abs(at + door) < 1.6)) return false;
        if (c.stairs.exists) {
            const Range stairs = across(c.stairs.rect, on_z);
            if (at > stairs.from - ROOM_MIN && at < stairs.from + 1.4) return false;
            if (at > stairs.to - 1.4 && at < stairs.to + ROOM_MIN) return false;
        }
        return std::ranges::none_of(avoid, [&](double other) { return std::abs(at - other) < 1; });
    };
    const double aside = 0.08 * (hi - lo + ROOM_MIN);
    const double wanted = (lo + hi) / 2 + (rng_.real() < 0.5 ? aside : -aside);
    std::optional<double> best;
    auto offer = [&](double at) {
        if (acceptable(at) && (!best || std::abs(at - wanted) < std::abs(*best - wanted))) best = at;
    };
    const double length = on_z ? c.depth - 2 * Map::WALL_T : c.width;
    const int columns = std::max(1, trunc_i(length / 3));
    for (int k = 1; k < columns; ++k) offer(-length / 2 + k * length / columns);
    if (!best)
        for (int k = 0; lo + 0.25 * k <= hi + 0.001; ++k) offer(lo + 0.25 * k);
    return best;
}

std::vector<Segment> Layout::_divider_segs(bool on_z, double at, Range range) {
    std::vector<Range> pieces{range};
    if (!stair_.empty()) {
        const Range depth = across(stair_, on_z), length = along(stair_, on_z);
        if (at > depth.from && at < depth.to)
            pieces = {{range.from, std::min(length.from, range.to)},
                      {std::max(length.to, range.from), range.to}};
    }
    std::vector<Segment> segs;
    for (const Range& piece : pieces) {
        if (piece.length() < 2.4) continue;
        const double edge = 0.5 + doorway_ / 2;
        segs.push_back({piece, lerp(piece.from + edge, piece.to - edge, rng_.real(0.25, 0.75))});
    }
    return segs;
}

bool Layout::plan() {
    const FloorRect whole{-c.inner_x(), -c.inner_z(), c.inner_x(), c.inner_z()};
    c.zones = {whole};
    if (std::max(c.width, c.depth) < 6.5 || std::min(c.width, c.depth) < 4.8) return false;
    for (bool on_z : {c.depth >= c.width, c.depth < c.width}) {
        const std::optional<double> at = _pick_divider(on_z, whole, {});
        if (!at) continue;
        std::vector<Segment> segs = _divider_segs(on_z, *at, along(whole, on_z));
        if (segs.empty()) continue;
        walls_.push_back({on_z, *at, std::move(segs)});
        break;
    }
    if (walls_.empty()) return false;
    const auto [low, high] = _split_zone(whole, walls_[0].on_z, walls_[0].at);
    c.zones = {low, high};
    if (large_) cut_again(Divider(walls_[0]));
    entry_first();
    return true;
}

void Layout::cut_again(const Divider& main) {
    auto area = [](const FloorRect& r) { return r.width() * r.depth(); };
    std::array<size_t, 2> order{0, 1};
    if (area(c.zones[1]) > area(c.zones[0])) order = {1, 0};
    std::vector<double> doors;
    for (const Segment& seg : main.segs) doors.push_back(seg.door);
    const bool on_z = !main.on_z;
    for (size_t i : order) {
        const FloorRect half = c.zones[i];
        const std::optional<double> at = _pick_divider(on_z, half, doors);
        if (!at) continue;
        const Range range = along(half, on_z);
        std::vector<Segment> segs = _divider_segs(on_z, *at, {range.from - GAP, range.to + GAP});
        if (segs.empty()) continue;
        walls_.push_back({on_z, *at, std::move(segs)});
        const auto [low, high] = _split_zone(half, on_z, *at);
        c.zones = {c.zones[1 - i], low, high};
        return;
    }
}

void Layout::entry_first() {
    const double x = _door_u(c.width), z = c.inner_z() - 0.3;
    auto entry = std::ranges::find_if(c.zones, [&](const FloorRect& room) { return room.contains(x, z); });
    if (entry != c.zones.end()) std::rotate(c.zones.begin(), entry, entry + 1);
}

// --- walls and doors ---------------------------------------------------------------------------------------

void Layout::_room_wall(bool on_z, double at, Range range, double low, double high) {
    if (range.length() <= 0.05 || high <= low) return;
    const int storey = trunc_i(low / c.storey_height + 0.01);
    const bool above_door = low - storey * c.storey_height > 1;
    if (!above_door) c.inner_walls.push_back({storey, _line_rect(on_z, at, range, THICK)});
    auto size = [&](double length) {
        return on_z ? Vec3(length, high - low, THICK) : Vec3(THICK, high - low, length);
    };
    const Vec3 middle = on_wall(on_z, at, range.middle(), (low + high) / 2);
    _hpart(c, middle, size(range.length()), c.inner, c.inner_pattern, Vec3(0), true, false);
    // To the eye it reaches into the wall beside the doorway, or a line would show where they meet.
    visual_part(c, middle, size(range.length() + (above_door ? 0.08 : 0)), c.inner, c.inner_pattern);
}

void Layout::_room_door_frame(bool on_z, double at, Range doorway, double y0) {
    const double middle = doorway.middle(), wide = doorway.length();
    auto world = [&](double across_by, double y) {
        const Vec3 p = on_wall(on_z, at + across_by, middle, y);
        return c.world(p.x, p.y, p.z);
    };
    c.b.nav_links.push_back({world(-0.9, y0 + 0.05), world(0.9, y0 + 0.05)});
    c.b._add_passage(world(0, y0));
    for (double side : {-0.9, 0.9}) {
        const Vec3 p = on_wall(on_z, at + side, middle, 0);
        c.ways.push_back({round_i(y0 / c.storey_height), p.x, p.z});
    }
    for (double u : {doorway.from - 0.035, doorway.to + 0.035})  // a little before the ends of the walls
        visual_part(c, on_wall(on_z, at, u, y0 + DOOR_H / 2),
                    on_z ? Vec3(0.08, DOOR_H, 0.16) : Vec3(0.16, DOOR_H, 0.08), kFrame, P::WOOD);
    visual_part(c, on_wall(on_z, at, middle, y0 + DOOR_H + 0.02),
                on_z ? Vec3(wide + 0.16, 0.08, 0.16) : Vec3(0.16, 0.08, wide + 0.16), kFrame, P::WOOD);
}

void Layout::_room_door(bool on_z, double at, Range doorway, double y0) {
    const Vec3 hinge =
        on_z ? Vec3(doorway.from + 0.02, y0 + 0.02, at) : Vec3(at, y0 + 0.02, doorway.to - 0.02);
    MapDoor door;
    door.hinge = {from_yaw(float(c.yaw + (on_z ? 0 : kPi / 2))), c.world(hinge.x, hinge.y, hinge.z)};
    door.color = kDoor;
    door.width = float(doorway.length() - 0.04);
    door.height = 2.05f;
    c.b.doors.push_back(door);
}

void Layout::build_segment(const Divider& wall, const Segment& seg, int storey) {
    const double y0 = storey * c.storey_height, top = y0 + c.storey_height - 0.14;
    const Range door{seg.door - doorway_ / 2, seg.door + doorway_ / 2};
    _room_wall(wall.on_z, wall.at, door, y0 + DOOR_H, top);
    _room_door_frame(wall.on_z, wall.at, door, y0);
    if (rng_.real() < 0.5) _room_door(wall.on_z, wall.at, door, y0);
    c.blocks.push_back({storey, _line_rect(wall.on_z, wall.at, {door.from - 0.2, door.to + 0.2}, 2.4)});
    _room_wall(wall.on_z, wall.at, {seg.range.from, door.from}, y0, top);
    _room_wall(wall.on_z, wall.at, {door.to, seg.range.to}, y0, top);
    c.blocks.push_back({storey, _line_rect(wall.on_z, wall.at, seg.range, 0.5)});
}

void Layout::build(int storeys) {
    for (int f = 0; f < storeys; ++f) {
        for (const Divider& wall : walls_)
            for (const Segment& seg : wall.segs) build_segment(wall, seg, f);
        if (compact_ || rng_.real() >= 0.75) continue;
        const FloorRect bath = _bathroom(f * c.storey_height, c.storey_height - 0.14);
        if (!bath.empty()) c.blocks.push_back({f, bath.grown(1.1), bath});
    }
}

// --- the bathroom ------------------------------------------------------------------------------------------

FloorRect Layout::_bathroom(double y0, double height) {
    const double x1 = c.inner_x(), z1 = c.inner_z(), wide = large_ ? 1.2 : 1.05, door = _door_u(c.width);
    std::array<std::pair<int, int>, 4> corners{{{-1, -1}, {1, -1}, {-1, 1}, {1, 1}}};
    for (int i = 3; i > 0; --i) std::swap(corners[size_t(i)], corners[rng_.u32() % uint32_t(i + 1)]);
    for (const auto& [cx, cz] : corners) {
        const double x0 = cx > 0 ? x1 - BATH_X : -x1, z0 = cz > 0 ? z1 - BATH_Z : -z1;
        const FloorRect room{x0, z0, x0 + BATH_X, z0 + BATH_Z};
        const FloorRect near = room.grown(1);
        bool free = !(c.stairs.exists && stair_.overlaps(room)) && !near.contains(door, z1) &&
                    !near.contains(-door, -z1);
        for (const Divider& wall : walls_)
            for (const Segment& seg : wall.segs)
                free = free && !_line_rect(wall.on_z, wall.at, seg.range, 0.8).overlaps(room) &&
                       !_line_rect(wall.on_z, wall.at,
                                   {seg.door - doorway_ / 2 - 0.2, seg.door + doorway_ / 2 + 0.2},
                                   2 * BATH_OFF_DOORS)
                            .overlaps(room);
        const double wall_z = cz * (z1 - BATH_Z), wall_x = cx * (x1 - BATH_X);
        if (!free || ends_in_window(cx > 0 ? 1 : 3, wall_z, y0) || ends_in_window(cz > 0 ? 0 : 2, wall_x, y0))
            continue;

        const Range doorway = cx < 0 ? Range{-x1 + 0.3, -x1 + 0.3 + wide} : Range{x1 - 0.3 - wide, x1 - 0.3};
        _room_wall(true, wall_z, {room.x0, doorway.from}, y0, y0 + height);
        _room_wall(true, wall_z, {doorway.to, room.x1}, y0, y0 + height);
        _room_wall(true, wall_z, doorway, y0 + 2.05, y0 + height);
        _room_wall(false, wall_x, {room.z0, room.z1}, y0, y0 + height);
        const double floor = y0 > 0 ? y0 : 0.04;  // the ground floor lies over its slab's edge
        visual_part(c, Vec3(room.x(), floor + 0.012, room.z()), {2.45f, 0.02f, 2.05f}, {0.86f, 0.88f, 0.88f},
                    P::FLOOR_TILE);
        fixtures(cx, cz, y0);
        c.ways.push_back({round_i(y0 / c.storey_height), doorway.middle(), wall_z + cz * 0.7});
        return room;
    }
    return {};
}

void Layout::fixtures(int cx, int cz, double y0) {
    constexpr Color china{0.93f, 0.93f, 0.92f}, steel{0.75f, 0.76f, 0.78f};
    const double x1 = c.inner_x(), inward = -cz, back = cz * c.inner_z() - 0.02 * cz;
    struct Part {
        double x, y, z;  // its middle, from the end wall on
        Vec3 size;
        Color color;
        P pattern = P::PLAIN;
        bool solid = false;
    };
    const double toilet = x1 - 0.4, sink = x1 - 0.95, shower = x1 - 1.95;
    constexpr size_t kMirror = 6;
    const Part parts[] = {{toilet, 0.2, 0.38, {0.36f, 0.4f, 0.5f}, china, P::PLAIN, true},
                          {toilet, 0.42, 0.42, {0.4f, 0.05f, 0.46f}, {0.98f, 0.98f, 0.97f}},
                          {toilet, 0.62, 0.11, {0.44f, 0.4f, 0.18f}, china, P::PLAIN, true},
                          {sink, 0.4, 0.25, {0.6f, 0.8f, 0.45f}, {0.45f, 0.33f, 0.24f}, P::WOOD, true},
                          {sink, 0.83, 0.25, {0.62f, 0.06f, 0.48f}, china},
                          {sink, 0.95, 0.08, {0.03f, 0.18f, 0.03f}, steel, P::METAL},
                          {sink, 1.55, 0.03, {0.55f, 0.7f, 0.02f}, {0.7f, 0.78f, 0.82f}, P::METAL},
                          {shower, 0.03, 0.45, {0.8f, 0.06f, 0.85f}, {0.9f, 0.9f, 0.9f}},
                          {shower, 2.0, 0.03, {0.18f, 0.04f, 0.18f}, steel, P::METAL},
                          {shower, 2.1, 0.01, {0.03f, 0.2f, 0.03f}, steel, P::METAL}};
    const int storey = round_i(y0 / c.storey_height);
    const bool window = std::ranges::any_of(c.windows, [&](const WallWindow& it) {
        return it.side == (cz > 0 ? 0 : 2) && std::abs(it.y - y0) < 1 &&
               std::abs(it.u - cx * cz * sink) < it.half_width + 0.3;
    });
    for (const Part& part : parts) {
        if (&part == &parts[kMirror] && window) continue;
        if (part.solid)
            c.inner_walls.push_back(
                {storey, FloorRect::around(cx * part.x, back + part.z * inward, part.size.x, part.size.z)});
        _hpart(c, Vec3(cx * part.x, y0 + part.y, back + part.z * inward), part.size, part.color, part.pattern,
               Vec3(0), part.solid);
    }

    const double screen = back + 0.88 * inward;  // of the shower
    c.b.panes.push_back(
        {c.world(cx * shower, y0 + 1.035, screen), c.place.basis[2], 0.4f, 0.975f, c.glass_block(), false});
}

}  // namespace

double _door_u(double width) {
    int columns = std::max(1, trunc_i(width / 3));
    double column = width / columns;
    return -width / 2 + (columns / 2 + 0.5) * column;
}

void _rooms(BuildingContext& c, int storeys) {
    Layout layout(c);
    if (layout.plan()) layout.build(storeys);
}

}  // namespace game
