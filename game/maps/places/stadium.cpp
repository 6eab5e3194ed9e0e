// The stadium: a pitch in an oval bowl of 48 sectors. From the pitch a tunnel at each end leads to the hall under the stands;
// from there ramps climb to the concourse between the tiers, aisles up to the walkway on top, and ropes hang from
// the roof. Distances d are metres out from the oval that the lowest row stands on.
#include "game/maps/places/stadium.h"

#include "engine/base/exact.h"
#include "game/maps/places/site.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr int ST_N = 48;
constexpr int ST_TUNNELS[] = {11, 12, 35, 36}, ST_AISLES[] = {3, 8, 15, 20, 27, 32, 39, 44},
              ST_RAMPS[] = {5, 17, 29, 41}, ST_ZIPS[] = {5, 9, 17, 21, 33, 41};
struct Tier {
    double from, to, low, high;  // [m] out of the oval; over the pitch
};
constexpr Tier ST_LOW{0, 8, 0.9, 4.95}, ST_UP{11, 28, 8.5, 19.9};
constexpr double ST_CONC = 5.1, ST_TOP = 19.9, ST_ROOF = 27, LOW_AISLE_D0 = -0.6;  // [m]

constexpr Color kWhite{0.95f, 0.95f, 0.95f}, kConcrete{0.62f, 0.61f, 0.58f},
    kDark = kConcrete.darkened(0.25f), kSteel{0.75f, 0.78f, 0.8f};
constexpr Color kSeats[] = {
    {0.1f, 0.25f, 0.6f}, {0.85f, 0.75f, 0.1f}, {0.9f, 0.9f, 0.88f}, {0.12f, 0.45f, 0.2f}};

bool among(std::span<const int> sectors, int i) { return std::ranges::find(sectors, i) != sectors.end(); }
double start_of(int sector) { return kTurn * sector / ST_N; }
double middle_of(int sector) { return kTurn * (sector + 0.5) / ST_N; }

struct Stadium {
    Site s;

    static Vec3 _st_point(double angle, double d, double y = 0) {
        return Vec3(exact::cos(angle) * (ST_FW / 2 + ST_EDGE + d), y,
                    exact::sin(angle) * (ST_FL / 2 + ST_EDGE + d));
    }
    static Vec3 _st_normal(double angle) {
        return normalise(Vec3(exact::cos(angle) / 58, 0, exact::sin(angle) / 71));
    }
    // Of a sector, in boxes along the chords of the oval.
    void _st_piece(int sector, double d0, double d1, double y0, double y1, Color color,
                   P pattern = P::CONCRETE, bool solid = true, int arcs = 1) const;
    void seen(int sector, double d0, double d1, double y0, double y1, Color color, P pattern = P::CONCRETE,
              int arcs = 1) const {
        _st_piece(sector, d0, d1, y0, y1, color, pattern, false, arcs);
    }

    void pitch() const;
    void line(Vec3 from, Vec3 to) const;
    void _goal(const Site& at) const;
    void bench(double z) const;

    void lower_tier(int i) const;
    void upper_tier(int i) const;
    void _st_aisle_ramp(double angle, double d0, double y0, double d1, double y1) const;
    void outside(int i) const;
    void roof(int i) const;
    void _st_inner_ramp(double angle) const;
    void _st_zipline(double angle) const;
    void boards() const;
    void chests() const;
};

void Stadium::_st_piece(int sector, double d0, double d1, double y0, double y1, Color color, P pattern,
                        bool solid, int arcs) const {
    constexpr double kOverlap = 0.35;  // [m] so that no gap opens toward the outside
    const double middle = (d0 + d1) / 2;
    for (int k = 0; k < arcs; ++k) {
        const Vec3 a = _st_point(kTurn * (sector + double(k) / arcs) / ST_N, middle),
                   z = _st_point(kTurn * (sector + double(k + 1) / arcs) / ST_N, middle);
        const Vec3 size(d1 - d0, y1 - y0, glm::distance(a, z) + kOverlap), turn(0, yaw_front(z - a), 0);
        const Vec3 at = (a + z) * 0.5f + Vec3(0, (y0 + y1) / 2, 0);
        if (solid)
            s.box(at, size, color, pattern, turn);
        else
            s.seen(at, size, color, pattern, turn);
    }
}

// --- the pitch ---------------------------------------------------------------------------------------------

void Stadium::line(Vec3 from, Vec3 to) const {
    s.seen((from + to) * 0.5f + Vec3(0, 0.05f, 0), Vec3(0.12, 0.02, glm::distance(from, to) + 0.12), kWhite,
           P::PAINT, {0, yaw_front(to - from), 0});
}

void Stadium::pitch() const {
    constexpr int kStripes = 12;
    constexpr double kWide = ST_FW + 9, kLong = ST_FL + 8;
    for (int i = 0; i < kStripes; ++i)
        s.plane(Vec3(0, 0, kLong * ((i + 0.5) / kStripes - 0.5)), Vec2(kWide, kLong / kStripes),
                i % 2 ? Color{0.24f, 0.47f, 0.18f} : Color{0.3f, 0.55f, 0.22f}, 0.03, P::PITCH);

    constexpr float x = ST_FW / 2, z = ST_FL / 2;
    line({-x, 0, 0}, {x, 0, 0});
    for (float side : {-x, x}) line({side, 0, -z}, {side, 0, z});
    constexpr int kRound = 28;
    constexpr double kCircle = 9.15;
    auto round = [](int i) {
        const double angle = kTurn * i / kRound;
        return Vec3(kCircle * exact::cos(angle), 0, kCircle * exact::sin(angle));
    };
    for (int i = 0; i < kRound; ++i) line(round(i), round(i + 1));
    for (float end : {-1.0f, 1.0f}) {
        line({-x, 0, end * z}, {x, 0, end * z});
        for (Vec2 area : {Vec2(20, 16.5f), Vec2(9, 5.5f)}) {
            const float far = end * (z - area.y);
            for (float side : {-area.x, area.x}) line({side, 0, end * z}, {side, 0, far});
            line({-area.x, 0, far}, {area.x, 0, far});
        }
        s.seen({0, 0.05f, end * (z - 11)}, {0.3f, 0.02f, 0.3f}, kWhite, P::PAINT);
        _goal(s.within({0, 0, end * z}, end > 0 ? 0 : kPi));
    }
    for (double bench_z : {-6.0, 6.0}) bench(bench_z);
}

// Its net hangs toward +z. It stops balls and people, and hardly a bullet.
void Stadium::_goal(const Site& at) const {
    constexpr double kWide = 7.32, kHigh = 2.44, kDeep = 1.8, kBar = 0.04, kStrand = 0.015;
    const auto net = [&](Vec3 middle, Vec3 size) {
        MapBody& it = at.b.box(at(middle), size, kWhite, {0, float(at.yaw), 0}, P::by_color, false);
        it.soft = 0.95f;
        it.see_through = true;
    };
    for (double x : {-kWide / 2, kWide / 2}) {
        at.box(Vec3(x, kHigh / 2, 0), Vec3(0.12, kHigh, 0.12), kWhite, P::METAL);
        at.seen(Vec3(x, kHigh, kDeep / 2), Vec3(kBar, kBar, kDeep), kWhite, P::METAL);
        at.seen(Vec3(x, kHigh / 2, kDeep), Vec3(kBar, kHigh, kBar), kWhite, P::METAL);
        net(Vec3(x, kHigh / 2, kDeep / 2), Vec3(0.06, kHigh, kDeep));
        for (int i = 0; i < 9; ++i)
            at.seen(Vec3(x, kHigh * i / 8, kDeep / 2), Vec3(kStrand, kStrand, kDeep), kWhite);
        for (int i = 0; i < 7; ++i)
            at.seen(Vec3(x, kHigh / 2, kDeep * i / 6), Vec3(kStrand, kHigh, kStrand), kWhite);
    }
    at.box(Vec3(0, kHigh, 0), Vec3(kWide + 0.12, 0.12, 0.12), kWhite, P::METAL);
    net(Vec3(0, kHigh / 2, kDeep + 0.05), Vec3(kWide, kHigh, 0.06));
    for (int i = 0; i < 25; ++i) {
        const double x = kWide * (i / 24.0 - 0.5);
        at.seen(Vec3(x, kHigh / 2, kDeep), Vec3(kStrand, kHigh, kStrand), kWhite);
        at.seen(Vec3(x, kHigh, kDeep / 2), Vec3(kStrand, kStrand, kDeep), kWhite);
    }
    for (int i = 0; i < 9; ++i) at.seen(Vec3(0, kHigh * i / 8, kDeep), Vec3(kWide, kStrand, kStrand), kWhite);
}

void Stadium::bench(double z) const {
    const double x = -ST_FW / 2 - 2.2;
    s.box(Vec3(x, 0.25, z), {1, 0.5f, 4}, {0.15f, 0.15f, 0.17f});
    s.seen(Vec3(x - 0.55, 1.25, z), {0.1f, 1.5f, 4}, kSteel, P::METAL);
    s.seen(Vec3(x, 2, z), {1.6f, 0.08f, 4.2f}, kSteel, P::METAL, {0, 0, 0.12f});
}

// --- the stands --------------------------------------------------------------------------------------------

void Stadium::lower_tier(int i) const {
    constexpr int kRows = 10;
    constexpr double kDeep = (ST_LOW.to - ST_LOW.from) / kRows, kConcourse = ST_UP.from;
    if (among(ST_TUNNELS, i)) return _st_piece(i, ST_LOW.to, kConcourse, 4.6, ST_CONC, kDark);
    const bool aisle = among(ST_AISLES, i);
    for (int row = 0; row < kRows; ++row) {
        const double d = ST_LOW.from + kDeep * row, top = lerp(ST_LOW.low, ST_LOW.high, row / (kRows - 1.0));
        if (!aisle) {
            _st_piece(i, d, d + kDeep, 0, top, kConcrete);
            seen(i, d + 0.45, d + kDeep - 0.05, top, top + 0.22, kSeats[(i / 6 + row / 5) % 4], P::PAINT);
            continue;
        }
        for (double half : {d, d + kDeep / 2}) {
            const double slope = ST_LOW.high / (ST_LOW.to - LOW_AISLE_D0);
            _st_piece(i, half, half + kDeep / 2, 0, std::max((half - LOW_AISLE_D0) * slope, 0.1), kDark);
        }
    }
    _st_piece(i, ST_LOW.to, kConcourse, 0, ST_CONC, kDark);
}

void Stadium::upper_tier(int i) const {
    constexpr int kRows = 20;
    constexpr double kDeep = (ST_UP.to - ST_UP.from) / kRows;
    const bool aisle = among(ST_AISLES, i);
    if (!aisle && !among(ST_RAMPS, i))
        _st_piece(i, ST_UP.from - 0.05, ST_UP.from + 0.25, ST_CONC, 7.6, kConcrete);
    for (int row = 0; row < kRows; ++row) {
        const double d = ST_UP.from + kDeep * row, top = lerp(ST_UP.low, ST_UP.high, row / (kRows - 1.0));
        if (!aisle) {
            _st_piece(i, d, d + kDeep, top - 1, top, kConcrete);
            seen(i, d + 0.45, d + kDeep - 0.05, top, top + 0.22, kSeats[(i / 6 + row / 7 + 1) % 4], P::PAINT);
            continue;
        }
        for (double half : {d, d + kDeep / 2}) {
            const double step = lerp(ST_CONC, ST_TOP, (half - ST_UP.from) / (ST_UP.to - ST_UP.from));
            _st_piece(i, half, half + kDeep / 2, step - 1.6, step, kDark);
        }
    }
}

// One walks on a slope over the steps.
void Stadium::_st_aisle_ramp(double angle, double d0, double y0, double d1, double y1) const {
    const Vec3 a = _st_point(angle, d0, y0), z = _st_point(angle, d1, y1), way = z - a;
    s.unseen((a + z) * 0.5f + Vec3(0, 0.05f - 0.1f, 0), Vec3(2.2, 0.2, glm::length(way)), P::CONCRETE,
             {-float(exact::atan2(way.y, glm::length(flat(way)))), yaw_front(way), 0});
}

void Stadium::outside(int i) const {
    constexpr double kEdge = 30.6;
    const Color white{0.88f, 0.88f, 0.85f};
    _st_piece(i, ST_UP.to, kEdge, ST_TOP - 0.5, ST_TOP, kDark);
    _st_piece(i, kEdge - 0.25, kEdge, ST_TOP, ST_TOP + 1.1, kConcrete);
    seen(i, kEdge, kEdge + 0.3, ST_TOP - 1.4, ST_TOP + 1.1, white);
    seen(i, ST_UP.from + 0.3, kEdge, 0, 0.06, {0.5f, 0.5f, 0.48f}, P::CONCRETE, 2);

    const double angle = start_of(i);
    const Vec3 foot = _st_point(angle, 29.5), head = _st_point(angle, 31.8, ST_ROOF), way = head - foot;
    s.box((foot + head) * 0.5f, Vec3(0.9, glm::length(way), 1.1), kConcrete.lightened(0.05f), P::CONCRETE,
          {float(exact::atan2(glm::length(flat(way)), way.y)), yaw_front(way), 0});
    seen(i, kEdge, kEdge + 0.7, 18.7, 19.4, kDark);
}

void Stadium::roof(int i) const {
    constexpr double kInner = 16.5, kOuter = 32.5, kThick = 0.35;
    constexpr Color white{0.9f, 0.9f, 0.88f};
    for (double d : {kInner, (kInner + kOuter) / 2})
        _st_piece(i, d, d + (kOuter - kInner) / 2, ST_ROOF - kThick, ST_ROOF, white, P::METAL, true, 2);
    seen(i, kInner, kInner + 0.5, ST_ROOF - 1, ST_ROOF - kThick, kSteel, P::METAL);
    if (i % 6 != 2) return;
    const Vec3 lamp = _st_point(middle_of(i), 16.8, 25.6);
    s.seen(lamp, {2.4f, 0.9f, 0.4f}, kWhite, P::PAINT, {0.6f, yaw_front(-_st_normal(middle_of(i))), 0});
    s.lamp(lamp - kUp * 0.5f, "poste");
}

// From the hall up to the concourse, along the back of it.
void Stadium::_st_inner_ramp(double angle) const {
    constexpr double kRun = 15, kWide = 2.8;
    const Vec3 out = _st_normal(angle), along(-out.z, 0, out.x);
    const Vec3 top = _st_point(angle, 12.6), foot = top - along * float(kRun);
    const float yaw = yaw_front(along), pitch = -float(exact::atan2(ST_CONC, kRun));
    const double length = exact::hypot(kRun, ST_CONC);
    s.box(top + along * 1.4f + Vec3(0, ST_CONC / 2, 0), Vec3(kWide, ST_CONC, kWide), kDark, P::CONCRETE,
          {0, yaw, 0});
    const Vec3 middle = (foot + top) * 0.5f + Vec3(0, ST_CONC / 2, 0);
    s.box(middle - Vec3(0, 0.15f, 0), Vec3(kWide, 0.3, length), kDark, P::CONCRETE, {pitch, yaw, 0});
    s.seen(middle + out * 1.45f + Vec3(0, 0.9f, 0), Vec3(0.06, 0.06, length), kSteel, P::METAL,
           {pitch, yaw, 0});
    constexpr int kPosts = 6;
    for (int i = 0; i < kPosts; ++i)
        s.seen(lerp(foot, top + Vec3(0, ST_CONC, 0), (float(i) + 0.5f) / kPosts) + out * 1.38f +
                   Vec3(0, 0.4f, 0),
               {0.05f, 1, 0.05f}, kSteel, P::METAL);
}

void Stadium::_st_zipline(double angle) const {
    constexpr float kArm = 2, kArmHigh = 2.2f, kDry = 0.6f;  // [m]
    const Vec3 out = _st_normal(angle), top = s(_st_point(angle, 31.3, ST_ROOF));
    const Vec3 tip = top + out * kArm + Vec3(0, kArmHigh, 0);
    const double ground = s.b.terrain_height(tip);
    if (ground < River::WATER_Y + kDry || s.b.in_footprint(tip)) return;
    s.b.ropes.push_back({tip, float(ground), top + Vec3(0, 0.1f, 0) - out * 1.5f});
}

void Stadium::boards() const {
    for (double end : {-1.0, 1.0}) {
        const Vec3 at = _st_point(end * kTurn / 4, 18.5, 23.6);
        s.seen(at, {12, 4, 0.5f}, {0.1f, 0.1f, 0.12f}, P::METAL);
        s.seen(at - Vec3(0, 0, 0.27 * end), {11, 3.2f, 0.06f}, {0.1f, 0.4f, 0.18f}, P::PAINT);
        for (float x : {-4.5f, 4.5f})  // it hangs from the roof
            s.seen(at + Vec3(x, (ST_ROOF - at.y + 1.9) / 2, 0), Vec3(0.16, ST_ROOF - at.y - 1.9, 0.16),
                   kSteel, P::METAL);
    }
    s.sign("ESTADIO", _st_point(-kTurn / 4, 31.2, 16.9), 3);
}

void Stadium::chests() const {
    auto put = [&](int sector, double d, double y, bool inside) {
        const double angle = middle_of(sector);
        s.chest(_st_point(angle, d, y), yaw_front(_st_normal(angle))).inside = inside;
    };
    for (int k = 0; k < 8; ++k) {
        const bool hall = k % 2;
        put(6 * k + 2, hall ? 28 : 9.5, hall ? 0.1 : ST_CONC + 0.1, hall);
    }
    for (int sector : {6, 18, 30, 42}) put(sector, 29.2, ST_TOP + 0.1, false);
    for (int k : {0, 2, 4}) put(ST_ZIPS[k], 28.5, ST_ROOF + 0.1, false);
}

}  // namespace

void Places::estadio(Vec3 c, double) {
    const Stadium it{Site(*this, c)};
    _begin_group();
    it.pitch();
    found.balls.push_back(c + Vec3(0, 0.6f, 0));
    for (int i = 0; i < ST_N; ++i) {
        it.seen(i, -6.6, 0, 0, 0.035, {0.42f, 0.2f, 0.15f}, P::ASPHALT, 2);  // the running track
        it.lower_tier(i);
        it.upper_tier(i);
        if (among(ST_AISLES, i)) {
            it._st_aisle_ramp(middle_of(i), ST_UP.from, ST_CONC, ST_UP.to, ST_TOP);
            it._st_aisle_ramp(middle_of(i), LOW_AISLE_D0, 0, ST_LOW.to, ST_LOW.high);
        }
        it.outside(i);
        it.roof(i);
        if (among(ST_RAMPS, i)) it._st_inner_ramp(middle_of(i));
        if (among(ST_ZIPS, i)) it._st_zipline(middle_of(i));
    }
    it.boards();
    it.chests();
    _end_group();
}

}  // namespace game
