// The beach. On the drawn coast it is a small one with four houses; else it follows the bay before London, with a promenade,
// an avenue and a row of towers behind the sand.
#include "game/maps/places/beach.h"

#include "engine/base/exact.h"
#include "game/maps/land/room.h"
#include "game/maps/places/site.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double BEACH_ARC = LondonIsle::BEACH_ARC, BEACH_SAND = LondonIsle::BEACH_SAND;
constexpr Color kWhite{0.94f, 0.94f, 0.92f};
constexpr std::string_view ROCKS[] = {"rocha_a", "rocha_b", "rocha_c"};

// Gathers what the builders of both beaches share. b, m and bay are taken from s, so s must stay
// declared first. The const methods can still build, because b is a reference.
struct Beach {
    Site s;  // of the world

    MapBuilder& b = s.b;
    const Land& m = s.places.m;
    const LondonIsle bay = m.london();
    // Both luck() and turn() draw one number from the builder's shared rng, so a call added,
    // dropped or moved changes what is drawn after it.
    double luck(double from, double to) { return b.rng.real(from, to); }
    double turn() { return b.rng.real() * kTurn; }

    Vec3 _arc(double away, double t) const;
    double to_the_bay(Vec3 p) const { return yaw_front(bay.center - p); }
    bool _on_land(Vec3 p, double margin = 0) const;
    bool _free_of_places(Vec3 p, double margin) const;
    void _arc_strip(double r0, double r1, double t0, double t1, double y, int material);

    void promenade();
    void towers();
    void on_the_sand();
    void praia_foto();

    void _cantinho_de_praia(Vec3 p);
    void _lifeguard(const Site& at, const char* label) const;
    void _kiosk(const Site& at) const;
    void _volley(const Site& at) const;
};

// --- where -------------------------------------------------------------------------------------------------

// So far from the middle of the bay, seen from there t radians beside the beach's middle.
Vec3 Beach::_arc(double away, double t) const {
    const double angle = ground_angle(bay.beach - bay.center) + t;
    return bay.center + Vec3(exact::cos(angle) * away, 0, exact::sin(angle) * away);
}

// coast_dist is negative on land, so a margin of 10 asks for a point more than 10 m inland. The
// height test also keeps out low ground close to the water's level.
bool Beach::_on_land(Vec3 p, double margin) const {
    return b.terrain_height(p) > River::WATER_Y + 0.3 && m.coast_dist(p) < -margin;
}

// Places of kind praia don't count, or the beach would stand in its own way.
bool Beach::_free_of_places(Vec3 p, double margin) const {
    auto free = [&](const MapPlace& it) {
        return it.kind == "praia" || flat_distance(it.pos, p) >= it.r + margin;
    };
    return std::ranges::all_of(m.pois, free) && std::ranges::all_of(m.extra_pois, free);
}

// A level band along the bay, which one walks on.
void Beach::_arc_strip(double r0, double r1, double t0, double t1, double y, int material) {
    constexpr double kSegment = 3;  // [m]
    // Measured along the outer edge, the longer one. 0.5 rad at 120 m is 60 m, so 20 + 2 segments;
    // the 2 keeps even a very short band from having none.
    const int segments = trunc_i(std::abs(t1 - t0) * r1 / kSegment) + 2;
    // Points are kept relative to middle, which the part and the body both add again; the two must
    // use the same origin, or the ground one sees and the ground one walks on would part.
    const Vec3 middle = _arc((r0 + r1) / 2, (t0 + t1) / 2) + Vec3(0, y, 0);
    MapMesh mesh;
    for (int i = 0; i <= segments; ++i)
        for (double r : {r0, r1}) {
            const Vec3 p = _arc(r, lerp(t0, t1, double(i) / segments));
            mesh.positions.push_back(flat(p - middle));
            mesh.normals.push_back(kUp);
            mesh.uv.push_back(Vec2(p.x, p.z) * 0.25f);
        }
    for (uint32_t a = 0; a + 3 < mesh.positions.size(); a += 2)
        mesh.indices.insert(mesh.indices.end(), {a, a + 1, a + 2, a + 1, a + 3, a + 2});
    b.meshes.push_back(std::move(mesh));
    const MapForm form = MapForm::mesh(int(b.meshes.size()) - 1);
    b._add_part(form, {Mat3(1), middle}, material).shadow = false;
    MapBody& ground = b.bodies.emplace_back();
    ground.at.origin = middle;
    ground.shapes.push_back({form, {}});
    for (double t = t0; t < t1; t += 0.01) b._mark_urban_line(_arc(r0, t), _arc(r1, t), 2);
}

// --- what stands on the sand -------------------------------------------------------------------------------

void Beach::_cantinho_de_praia(Vec3 p) {
    const double yaw = to_the_bay(p) + luck(-0.35, 0.35);
    const Vec3 side(exact::cos(yaw), 0, -exact::sin(yaw));
    auto put = [&](std::string_view name, Vec3 away, double turned) {
        s.decor(name, p.x + away.x, p.z + away.z, turned);
    };
    s.prop("praia_guarda_sol", p.x, p.z, turn());
    put("praia_cadeira", side * 0.9f, yaw + luck(-0.2, 0.2));  // both look at the sea
    if (b.rng.real() < 0.6) put("praia_cadeira", side * -0.9f, yaw + luck(-0.2, 0.2));
    if (b.rng.real() < 0.55) {
        const Vec3 at = p + side * 2.3f;
        s.on(at.x, at.z).decor("praia_toalha", {0, 0.02f, 0}, yaw + luck(-0.3, 0.3));
    }
    if (b.rng.real() < 0.5) put("praia_isopor", side * -2.0f + Vec3(0.4f, 0, 0.3f), turn());
    if (b.rng.real() < 0.25) put("praia_radio", side * 1.7f - Vec3(0.5f, 0, 0.5f), turn());
    if (b.rng.real() >= 0.2) return;
    // Drawn in two statements because C++ leaves open which argument of a call is worked out
    // first; in one call, x and z could trade places.
    const double x = luck(-3, 3);
    const double z = luck(-3, 3);
    put("praia_bola", Vec3(x, 0, z), 0);
}

// On four legs, with a ladder to its door.
void Beach::_lifeguard(const Site& at, const char* label) const {
    constexpr double kFloor = 3.15, kHigh = 2.2, kHalf = 1.6, T = 0.1, kDoor = 1.2;  // [m]
    constexpr Color red{0.8f, 0.15f, 0.1f};
    for (double x : {-1.4, 1.4})
        for (double z : {-1.4, 1.4}) at.box(Vec3(x, 1.5, z), {0.2f, 3, 0.2f}, kWhite, P::PAINT);
    at.box({0, 3.05f, 0}, {3.4f, 0.2f, 3.4f}, Map::WOOD, P::WOOD);
    auto wall = [&](double x, double z, double wide, double deep) {
        at.box(Vec3(x, kFloor + kHigh / 2, z), Vec3(wide, kHigh, deep), kWhite, P::PAINT);
        at.seen(Vec3(x, 4.2, z), Vec3(wide + 0.04, 0.4, deep + 0.04), red, P::PAINT);
    };
    // The door is a gap of 1.2 m in the wall at +z, open up to the roof. With kHalf 1.6 each piece
    // beside it is 1 m wide, its middle 1.1 m out.
    constexpr double kMiddle = kHalf - T / 2, kBeside = kHalf - kDoor / 2;
    wall(0, -kMiddle, 2 * kHalf, T);
    for (double side : {-1.0, 1.0}) {
        wall(side * kMiddle, 0, T, 2 * (kHalf - T));
        wall(side * (kDoor + kBeside) / 2, kMiddle, kBeside, T);
    }
    at.box({0, 5.45f, 0}, {3.8f, 0.25f, 3.8f}, red, P::PAINT);
    at.sign(label, {0, 6.3f, 0}, 0.9);
    at.ladder({0, 0, 1.85f}, 3.2);
    at.footprint(-2, -2, 2, 3);
}

void Beach::_kiosk(const Site& at) const {
    at.cylinder(Vec3(0), 1.6, 2.6, {0.9f, 0.88f, 0.8f});
    at.places._tronco_cone(at({0, 3.2f, 0}), 0.2, 2.8, 1.2, {0.2f, 0.45f, 0.25f}, Vec3(0), P::by_color, 12);
    for (int i = 0; i < 3; ++i) {
        const double angle = kTurn * i / 3;
        at.cylinder(Vec3(3.6 * exact::cos(angle), 0, 3.6 * exact::sin(angle)), 0.45, 0.75, kWhite);
    }
}

// The net goes to the builder directly with its see-through material, so its turn and place are
// worked out in the world here. No body is added for it.
void Beach::_volley(const Site& at) const {
    for (float x : {-4.5f, 4.5f}) at.box({x, 1.2f, 0}, {0.12f, 2.4f, 0.12f}, kWhite, P::PAINT);
    MapMaterial net{.color = {0.03f, 0.03f, 0.03f, 0.55f}, .program = "standard"};
    net.transparent = net.two_sided = true;
    b._add_part(MapForm::box({9, 0.9f, 0.03f}), {from_yaw(float(at.yaw)), at({0, 2.15f, 0})},
                b.material_of(net));
}

// --- along the bay -----------------------------------------------------------------------------------------

void Beach::promenade() {
    constexpr double arc = BEACH_ARC;
    const double so = bay.sea;
    MapMaterial waves{.program = "calcadao"};
    waves.parameters = {{"bay_center", Vec2(bay.center.x, bay.center.z)}};
    _arc_strip(so + BEACH_SAND, so + 48, -arc, arc, 0.03, b.material_of(waves));
    _arc_strip(so + 48, so + 58, -arc, arc, 0.02, b.material_of(Map::ASPHALT, P::ASPHALT));
    _arc_strip(so + 58, so + 62, -arc, arc, 0.08, b.material_of(Map::PAVING, P::PAVING));
    constexpr double kKerb = 0.012, kPalms = 0.024;  // [rad]
    for (double t = -arc; t < arc; t += kKerb)
        s.beam(_arc(so + 48, t) + Vec3(0, 0.08f, 0), _arc(so + 48, t + kKerb) + Vec3(0, 0.08f, 0),
               {0.25f, 0.16f}, Map::CONCRETE, P::CONCRETE);
    int k = 0;
    // k counts in the loop's head, so the continue below can't skip it; every second palm has a
    // lamp. The palm's size comes from a sine, between 0.85 and 1.15, and needs no draw.
    for (double t = -arc + 0.01; t < arc; t += kPalms, ++k) {
        palm(b, _arc(so + 43.5, t), 0.85 + 0.3 * std::abs(exact::sin(37 * t)));
        if (k % 2) continue;
        const Vec3 lamp = _arc(so + 47.3, t + 0.01);
        s.decor("poste_duplo", lamp.x, lamp.z);
    }
}

void Beach::towers() {
    constexpr Color colors[] = {{0.92f, 0.9f, 0.84f},
                                {0.85f, 0.82f, 0.72f},
                                {0.78f, 0.84f, 0.86f},
                                {0.94f, 0.86f, 0.74f},
                                {0.8f, 0.8f, 0.8f}};
    int number = 0;
    for (double t = -BEACH_ARC + 0.02; t < BEACH_ARC - 0.015; t += 0.05) {
        const Vec3 p = _arc(bay.sea + 76, t);
        // Counted before the tests, so the pattern follows the place in the row and not the number
        // of towers built.
        const bool every_floor = ++number % 3 == 0;
        if (m.roads.road_dist(p) < 12 || !_on_land(p, 10) || !_free_of_places(p, 12)) continue;
        const int floors = b.rng.whole(4, 7);
        const Color color = colors[b.rng.u32() % 5];
        s.on(p.x, p.z, to_the_bay(p))
            .house(Vec3(0), Vec3(13, Places::FLOOR(floors), 13), color, 0, P::PLASTER,
                   {.plain = !every_floor,
                    .pitched = false,
                    .ladder = false,
                    .moveis_ate = every_floor ? floors : 2});
    }
}

void Beach::on_the_sand() {
    const double so = bay.sea, arc = BEACH_ARC;
    auto on = [&](double away, double t) {
        const Vec3 p = _arc(so + away, t);
        return s.on(p.x, p.z);
    };
    _lifeguard(on(13, 0), "POSTO 9");
    _lifeguard(on(13, -0.75 * arc), "POSTO 8");
    _lifeguard(on(13, 0.7 * arc), "POSTO 10");
    for (double t : {-0.2, -0.06, 0.1, 0.22}) _kiosk(on(34, t));
    for (double t : {-0.12, 0.14}) _volley(on(22, t));
    // These are 34 tries, not 34 corners: a spot off the land or already taken is dropped without
    // another try. The posts, kiosks and nets stand by then.
    for (int i = 0; i < 34; ++i) {
        const double away = luck(9, 36);
        const double t = luck(-arc + 0.015, arc - 0.015);
        const Vec3 p = _arc(so + away, t);
        constexpr double kRoom = 1.4;  // [m] as far as an umbrella reaches
        if (_on_land(p) && !Room(m, b).is_taken(s.ground(p.x, p.z), kRoom)) _cantinho_de_praia(p);
    }
    for (int i = 0; i < 5; ++i)
        on(18 + 9 * i, arc + 0.06 + 0.02 * (i % 2)).prop(ROCKS[i % 3], {0, -2, 0}, turn(), 12 + 2 * i);
    on(64, 0).sign("IPANEMA", {0, 4.5f, 0}, 2);
    for (double t : {-0.16, 0.03, 0.2}) {
        const Vec3 p = _arc(so + 46, t);
        s.prop("cabine_tel", p.x, p.z, to_the_bay(p));
    }
}

// --- on the drawn coast ------------------------------------------------------------------------------------

void Beach::praia_foto() {
    constexpr Color colors[] = {
        {0.93f, 0.92f, 0.88f}, {0.86f, 0.88f, 0.9f}, {0.94f, 0.9f, 0.8f}, {0.88f, 0.9f, 0.86f}};
    for (int i = 0; i < 4; ++i)
        s.on(PRAIA_CASAS[i].x, PRAIA_CASAS[i].y, 68 * kTurn / 360)
            .house(Vec3(0), {10, 3.3f, 9}, colors[i], 0, P::PLASTER,
                   {.pitched = true, .doors = 1, .roof_color = {0.5f, 0.52f, 0.55f}, .roof_pat = P::SLATE});

    for (Vec3 start : {Vec3(175, 0, -470), Vec3(215, 0, -380)}) {
        Vec3 p = start;
        // Walks in steps of 3 m toward a fixed point until the shore is 10 m behind, at most 60 m.
        // If that isn't enough, the tower stands where the walk ended.
        for (int i = 0; i < 20 && m.coast_dist(p) > -10; ++i) p += normalise(Vec3(80, 0, -440) - p) * 3.0f;
        Site tower = s.on(p.x, p.z);
        _lifeguard(tower, start.z < -420 ? "POSTO 9" : "POSTO 10");
        tower.indoors = true;
        tower.chest({0, 3.25f, 0});
    }

    constexpr Vec3 kLoneHouse{253, 0, -289};       // it will stand there
    // The lone house needs a distance of its own, because the room test can't know a house that
    // isn't built yet.
    constexpr double kRoom = 1.4, kOffHouse = 12;  // [m]
    const Room room(m, b);
    int corners = 0;
    // Stops at 30 corners or after 600 tries, so a coast with little room ends with fewer instead
    // of looping on.
    for (int i = 0; i < 600 && corners < 30; ++i) {
        const double x = luck(90, 300);
        const double z = luck(-600, -280);
        const Vec3 p(x, 0, z);
        const double inland = -m.coast_dist(p);
        if (m.coast_sand(p) < 0.6 || inland < 6 || inland > 45 || m.roads.road_dist(p) < 6 ||
            flat_distance(p, kLoneHouse) < kOffHouse || room.is_taken(s.ground(p.x, p.z), kRoom))
            continue;
        _cantinho_de_praia(p);
        ++corners;
    }
    for (int i = 0; i < 4; ++i)
        s.on(62 + 9 * i, -618 + 8 * (i % 2)).prop(ROCKS[i % 3], {0, -1.5f, 0}, turn(), 7 + 1.5 * i);
    for (Vec2 p : {Vec2(110, -575), Vec2(118, -560), Vec2(102, -540), Vec2(130, -505)})
        s.on(p.x, p.y).prop("rocha_b", {0, -0.4f, 0}, turn(), 1.6);
    s.on(120, -455).sign("PRAIA", {0, 3.2f, 0}, 1.4);
}

}  // namespace

void Places::praia(Vec3, double) {
    Beach it{Site(*this, Vec3(0))};
    if (m.drawn_coast) return _keep_rng([&] { it.praia_foto(); });
    it.promenade();
    // Up to 18 loose palms, since a point in the water is skipped. They and the towers come before
    // on_the_sand, whose corners look for ground not taken yet.
    for (int i = 0; i < 18; ++i) {
        const double t = it.luck(-BEACH_ARC + 0.01, BEACH_ARC - 0.01);
        const double away = it.bay.sea + it.luck(12, 37);
        if (const Vec3 p = it._arc(away, t); it._on_land(p)) palm(b, p, it.luck(0.8, 1.15));
    }
    it.towers();
    it.on_the_sand();
}

}  // namespace game
