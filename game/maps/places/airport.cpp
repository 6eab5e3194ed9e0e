// The airport: a runway along z, and toward +x from it a taxiway, aprons, two hangars full of chests, offices and a tower. All
// of it lies level.
#include "game/maps/places/kerb.h"
#include "game/maps/places/site.h"
#include "game/maps/places/wear.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double AERO_PISTA_X = -738, AERO_TAXI_X = -700;  // [m] their middles
constexpr double kRunwayFrom = -235, kRunwayTo = 165;      // [m] along z
// A front is built at +z; a quarter turn back makes it look toward -x, where the runway lies.
constexpr double kToRunway = -kTurn / 4;                   // the way that fronts look
constexpr Color kMarking{0.92f, 0.92f, 0.9f};
constexpr std::string_view kKinds[] = {"arma", "suporte", "cura"};

struct Hangar {
    double x, z;
    Vec3 size;  // wide along the front
};
constexpr Hangar AERO_HANGARES[] = {{-657, -171, {36, 11, 46}}, {-650, -106, {56, 10, 34}}};
constexpr Vec2 AERO_PREDIOS[] = {{-660, -7}, {-662, 22}, {-644, 63}}, AERO_TORRE{-640, -40};

void pave(const Site& s) {
    const Color asphalt = Map::ASPHALT.darkened(0.15f), concrete = Map::CONCRETE.darkened(0.12f);
    const double middle = (kRunwayFrom + kRunwayTo) / 2;
    // Each a centimetre over the last, or they would flicker where they meet.
    for (const PavedField& apron : {PavedField{{-668, 0, -105}, {52, 190}, 0.02, concrete},
                                    PavedField{{-660, 0, 30}, {48, 90}, 0.03, concrete}}) {
        s.plane(apron.middle, apron.size, apron.color, apron.lift, apron.pattern);
        wear(s.b, apron);
    }
    s.plane(Vec3(AERO_TAXI_X, 0, -55), {14, 320}, concrete, 0.04, P::CONCRETE);
    for (float z : {-195.0f, -35.0f, 105.0f}) s.plane({-719, 0, z}, {38, 14}, concrete, 0.05, P::CONCRETE);
    s.plane(Vec3(AERO_PISTA_X, 0, middle), Vec2(25, kRunwayTo - kRunwayFrom), asphalt, 0.06, P::ASPHALT);

    auto mark = [&](double x, double z, double wide, double along) {
        s.seen(Vec3(x, 0.08, z), Vec3(wide, 0.02, along), kMarking, P::PAINT);
    };
    for (double z = kRunwayFrom + 30; z < kRunwayTo - 30; z += 18) mark(AERO_PISTA_X, z, 0.6, 9);
    for (double side : {-11.5, 11.5}) mark(AERO_PISTA_X + side, middle, 0.4, 396);
    // Eight bars 1.4 m wide, 2.6 m from middle to middle. From the fifth on they are shifted by 1
    // m, so the gap at the centre is 2.2 m and the others 1.2.
    for (double end : {kRunwayFrom + 8, kRunwayTo - 8})
        for (int i = 0; i < 8; ++i) mark(AERO_PISTA_X - 9 + 2.6 * i + (i >= 4), end, 1.4, 12);
    s.within({-712, 0, -35}).footprint(-40, -206, 40, 206);
    s.within({-664, 0, -40}).footprint(-30, -170, 30, 120);
}

// Where the aprons end at the grass.
void edge_aprons(const Site& s) {
    // Tells kerb() which points a building covers: within 1 m of a hall's walls or 8 m of the
    // tower's middle. The line at x -642 crosses both halls.
    const auto built = [&](Vec3 p) {
        for (const Hangar& it : AERO_HANGARES)  // their fronts look along x
            if (std::abs(p.x - it.x) < it.size.z / 2 + 1 && std::abs(p.z - it.z) < it.size.x / 2 + 1)
                return true;
        return flat_distance(p, {AERO_TORRE.x, 0, AERO_TORRE.y}) < 8;
    };
    // Left open between its last point and its first: there, at x -693, the apron meets the
    // taxiway.
    constexpr Vec2 kLine[] = {{-693, -200}, {-642, -200}, {-642, -15}, {-636, -15},
                              {-636, 75},   {-684, 75},   {-684, -10}, {-693, -10}};
    for (size_t i = 1; i < std::size(kLine); ++i)
        kerb(s.b, s(Vec3(kLine[i - 1].x, 0.03, kLine[i - 1].y)), s(Vec3(kLine[i].x, 0.03, kLine[i].y)),
             built);
}

void _hangar(const Site& s, Vec3 size) {
    constexpr double T = 0.3, kGate = 0.7, kLintel = 3;  // [m], share of the front, [m]
    constexpr Color wall{0.62f, 0.64f, 0.66f}, roof{0.5f, 0.52f, 0.55f};
    const double W = size.x, H = size.y, D = size.z;
    s.places._begin_group();
    s.plane(Vec3(0), Vec2(W, D), Map::CONCRETE.darkened(0.05f), 0.07, P::CONCRETE);
    for (double side : {-1.0, 1.0}) {
        s.box(Vec3(side * W / 2, H / 2, 0), Vec3(T, H, D), wall, P::METAL);
        // What the gate leaves of the front is split in two. With W 36 the gate takes 25.2 m and
        // each piece is 5.4 m wide, its middle 15.3 m from the centre.
        s.box(Vec3(side * (1 + kGate) / 4 * W, H / 2, D / 2), Vec3((1 - kGate) / 2 * W, H, T), wall,
              P::METAL);
    }
    s.box(Vec3(0, H / 2, -D / 2), Vec3(W, H, T), wall, P::METAL);
    s.box(Vec3(0, H - kLintel / 2, D / 2), Vec3(kGate * W, kLintel, T), wall, P::METAL);
    s.box(Vec3(0, H + 0.2, 0), Vec3(W + 0.6, 0.4, D + 0.6), roof, P::METAL);
    for (int i = 0; i < trunc_i(D / 6); ++i)
        s.seen(Vec3(0, H - 0.25, -D / 2 + 3 + 6 * i), Vec3(W - 0.6, 0.5, 0.3), roof.darkened(0.3f), P::METAL);
    s.places._end_group();
    s.footprint(-W / 2, -D / 2, W / 2, D / 2);
    // Must match a beam of the loop above: with D 46 it gives -2, the fourth of seven beams. The
    // plate hangs right under that beam and the lamp under the plate.
    const double beam = -D / 2 + 3 + 6 * trunc_i(D / 12);  // in the middle of the hall; its lamp hangs there
    s.seen(Vec3(0, H - 0.57, beam), {1.2f, 0.14f, 0.5f}, roof, P::METAL);
    s.lamp(Vec3(0, H - 0.8, beam), "poste");
}

// The best lies against the back wall, across all of the open floor.
void stock(const Site& s, Vec3 size) {
    const double hx = size.x / 2 - 1.5, hz = size.z / 2 - 1.5;
    const Vec2 places[] = {Vec2(-hx, -hz),     Vec2(hx, -hz), Vec2(-hx, 0.3 * hz),
                           Vec2(hx, 0.3 * hz), Vec2(0, -hz),  Vec2(-0.5 * hx, -hz)};
    // The last argument is true for the two back corners and the chest at -0.5 * hx, but not for
    // the middle one. The 0.1 allows for p.y having been rounded to float.
    for (Vec2 p : places) s.chest({p.x, 0.1f, p.y}, 0, p.y <= 0.1 - hz && std::abs(p.x) > 1);
    constexpr std::string_view kinds[] = {"arma", "suporte", "cura", "arma"};
    // Four columns by three rows; i / 4 is a whole number, so the rows lie at 0, 0.5 and 1 of the
    // way. Each column holds one kind.
    for (int i = 0; i < 12; ++i)
        s.loot(Vec3(lerp(2 - hx, hx - 2, (i % 4 + 0.5) / 4), 0.14, lerp(-0.5 * hz, 0.6 * hz, i / 4 / 2.0)),
               kinds[i % 4]);
    for (Vec3 p : {Vec3(-0.4 * hx, 0, 0), Vec3(0.4 * hx, 0, -0.4 * hz), Vec3(0, 0, 0.5 * hz)}) {
        s.prop("crate", p, 0, 1.4);
        s.prop("barril_metal", p + Vec3(2, 0, 1), -s.yaw);
    }
}

void control_tower(const Site& s) {
    const SiteHouse tower =
        s.house(Vec3(AERO_TORRE.x, 0, AERO_TORRE.y), Vec3(9, Places::FLOOR(4), 9), {0.85f, 0.85f, 0.83f},
                kToRunway, P::CONCRETE, {.pitched = false, .doors = 1});
    // roof_y less the site's own height gives the step up that within() takes, so what follows is
    // placed from the roof.
    const Site roof = tower.in.within(Vec3(0, tower.roof_y - s.center.y, 0));
    MapMaterial glass{.color = {0.35f, 0.5f, 0.6f, 0.35f}, .program = "standard"};
    glass.parameters = {{"roughness", 0.06f}, {"specular", 0.9f}};
    glass.transparent = glass.two_sided = true;  // people inside can be seen
    s.b._add_part(MapForm::box({7.5f, 3, 7.5f}), {from_yaw(float(roof.yaw)), roof({0, 1.6f, 0})},
                  s.b.material_of(glass));
    for (float x : {-3.75f, 3.75f})
        for (float z : {-3.75f, 3.75f})
            roof.seen({x, 1.6f, z}, {0.14f, 3, 0.14f}, {0.3f, 0.3f, 0.32f}, P::METAL);
    roof.box({0, 3.25f, 0}, {9, 0.3f, 9}, {0.3f, 0.3f, 0.32f}, P::METAL);
}

}  // namespace

// Neither argument is used. The site has its origin at the world's, so the constants above are
// world coordinates.
void Places::aeroporto(Vec3, double) {
    const Site s(*this, Vec3(0), 0, true);
    pave(s);
    edge_aprons(s);
    for (const Hangar& it : AERO_HANGARES) {
        Site hangar = s.within(Vec3(it.x, 0, it.z), kToRunway);
        hangar.indoors = true;
        _hangar(hangar, it.size);
        stock(hangar, it.size);
    }
    for (Vec2 p : AERO_PREDIOS)
        s.house({p.x, 0, p.y}, {12, 3.4f, 10}, {0.78f, 0.78f, 0.76f}, kToRunway, P::CONCRETE,
                {.pitched = false, .doors = 1});
    control_tower(s);
    // Two rows of three, 14 m apart along x and 20 m along z. The chest and loot keep the same
    // offset whichever way the container is turned.
    for (int i = 0; i < 6; ++i) {
        const Vec3 p(-680 + 14 * (i % 3), 0, -40 + 20 * (i / 3));
        s.prop(CONTAINERS[size_t(i % 4)], p, i % 2 ? 0 : kTurn / 4);
        s.chest(p + Vec3(0, 0.1f, 4.5f));
        s.loot(p + Vec3(3.5f, 0.14f, -3.5f), kKinds[i % 3]);
    }
    s.sign("AEROPORTO", {-640, 3, 95}, 1.4);
}

}  // namespace game
