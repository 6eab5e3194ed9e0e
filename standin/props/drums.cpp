// Drums of steel, and an oak barrel.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// The profile runs from bottom to top as (height, radius) pairs in cm, out from the axis, up the
// wall and back to the axis, so the solid closes. The lids sit 1.2 and 1.5 cm inside the rims, and
// hoops stand out at 34% and 67% of the height: for 90 cm, at 30.6 and 60.3. Below about 14 cm the
// hoops and rims would run into each other.
Solid drum(float height, float radius) {
    float y1 = height * 0.34f, y2 = height * 0.67f, r = radius;
    return turned_up({{1.2f, 0},
                      {1.2f, r - 1.6f},
                      {0, r - 1.2f},
                      {0, r},
                      {1.6f, r},
                      {2.2f, r - 1},
                      {y1 - 2.2f, r - 1},
                      {y1, r},
                      {y1 + 2.2f, r - 1},
                      {y2 - 2.2f, r - 1},
                      {y2, r},
                      {y2 + 2.2f, r - 1},
                      {height - 2.2f, r - 1},
                      {height - 1.6f, r},
                      {height, r},
                      {height, r - 1.2f},
                      {height - 1.5f, r - 1.6f},
                      {height - 1.5f, 0}},
                     28);
}

// Relies on drum's upper lid being 1.5 cm below the top: both plugs start at 1.6, sunk into it so
// that no gap shows, and end at 0.4 and 0.5, still below the rim.
void caps(Thing& it, float top, int steel) {
    it.add(turned_up({{top - 1.6f, 3.4f}, {top - 0.5f, 3.2f}, {top - 0.4f, 0}}, 12, {0, 0, 19}), steel, 1.5f);
    it.add(turned_up({{top - 1.6f, 1.8f}, {top - 0.6f, 1.7f}, {top - 0.5f, 0}}, 8, {0, 0, -20}), steel, 1.5f);
}

// A triangle that stands on its side; 1 on its border and sign, 0.5 within.
float hazard(Vec2 p, float size) {
    p /= size;
    // The greatest of the signed distances to the edges, negative inside. In units of size the
    // base is at -0.5 and the tip at 1, so a size of 0.2 m reaches from 10 cm below the centre to
    // 20 cm above it.
    float d = std::max({-p.y - 0.5f, p.y * 0.5f + std::abs(p.x) * 0.866f - 0.5f});
    if (d > 0) return 0;
    bool sign = std::abs(p.x) < 0.07f - p.y * 0.02f && p.y > -0.12f && p.y < 0.42f;
    bool dot = glm::length(p - Vec2(0, -0.26f)) < 0.075f;
    return d > -0.09f || sign || dot ? 1 : 0.5f;
}

Bytes make_fuel_drum() {
    Thing it("barril", {0.6f, 0.9f, 0.6f});
    Finish red = coated({.color = {0.36f, 0.025f, 0.015f}, .gloss = 0.35f, .rust = 0.7f, .chips = 0.8f}, 101);
    auto on_side = [](const Spot& s) {  // way round the drum, and height
        float side = s.position.z < 0 ? -1.0f : 1.0f;
        return Vec2(s.position.x * side, s.position.y - 0.45f);
    };
    Finish yellow = coated({.color = {0.62f, 0.4f, 0.02f}, .gloss = 0.4f, .rust = 0.35f, .chips = 0.7f}, 102);
    Finish black = coated({.color = Vec3(0.015f), .gloss = 0.3f, .rust = 0.3f, .chips = 0.6f}, 103);
    // Yellow fills the whole triangle first; black then covers the border and sign, where hazard
    // gives 1 and so passes 0.6. The other order would bury the black.
    red = marked(red, yellow, [=](const Spot& s) {
        return hazard(on_side(s), 0.2f) > 0 && std::abs(s.position.z) > 0.1f ? 1.0f : 0.0f;
    });
    red = marked(red, black, [=](const Spot& s) {
        return hazard(on_side(s), 0.2f) > 0.6f && std::abs(s.position.z) > 0.1f ? 1.0f : 0.0f;
    });
    // Ageing wraps the painted drum last, so dirt and streaks lie over the warning signs too.
    int paint = it.finish(aged(red, {.dirt = 0.5f, .splash = 0.6f, .streaks = 0.6f}));
    it.add(drum(90, 30), paint);
    caps(it, 90, it.finish(rusty(0.6f, 104)));
    return it.file();
}
const Asset fuel(prop("barril"), make_fuel_drum);

Bytes make_gas_drum() {
    Thing it("barril_b", {0.58f, 0.9f, 0.58f});
    int paint = it.finish(
        aged(coated({.color = {0.1f, 0.16f, 0.2f}, .gloss = 0.3f, .rust = 0.68f, .chips = 0.8f}, 111),
             {.dirt = 0.5f, .splash = 0.6f, .streaks = 0.5f}));
    int brass = it.finish(metal({0.5f, 0.34f, 0.13f}, 0.45f));
    int steel = it.finish(aged(zinc(112)));
    it.add(drum(81, 29), paint);
    // The stem starts at 79, under the lid at 81 - 1.5 = 79.5, so it grows out of the steel.
    it.add(turned_up({{79, 5}, {81, 4.4f}, {82.5f, 2}, {86, 2}, {86, 0}}, 12), brass, 1.5f);
    it.add(rod({0, 84.5f, 0}, {6, 84.5f, 0}, 1.1f, 8), brass, 1.5f);
    it.add(turned_up({{87, 0}, {87, 4}, {88, 4.6f}, {90, 4}, {90, 0}}, 10),
           it.finish(coated({.color = {0.35f, 0.03f, 0.02f}}, 113)), 1.5f);
    // Each piece is one post and one top bar, whose end meets the top of the post a quarter turn
    // on, so four of them close the ring.
    for (float a : {0.0f, 90.0f, 180.0f, 270.0f})  // the guard round the valve
        it.add(bent_pipe({{11, 79, 0}, {11, 88.5f, 0}, {0, 88.5f, 11}}, 0.9f, 5, 6).turned({0, 1, 0}, a),
               steel);
    return it.file();
}
const Asset gas(prop("barril_b"), make_gas_drum);

Bytes make_old_drum() {
    Thing it("barril_metal", {0.6f, 0.9f, 0.6f});
    Finish skin = coated({.color = {0.05f, 0.085f, 0.1f}, .gloss = 0.1f, .rust = 0.95f, .chips = 0.9f}, 121);
    int steel = it.finish(aged(skin, {.dirt = 0.6f, .splash = 0.8f, .streaks = 0.6f}));
    // The walls have points only at rims and hoops, so they are divided first to give the dents
    // something to move. The first dent is full within 3 cm of its centre and gone at 19: at 11 cm
    // it pushes 0.5 * 4 = 2 cm inward. It ends below 52 + 19 = 71, so the lid stays where caps
    // expects it.
    Solid body = divided(drum(90, 30), 14).shaped([](Vec3 p) {
        float dent = smoothstep(19.0f, 3.0f, glm::distance(p, Vec3(24, 52, 16))) * 4 +
                     smoothstep(16.0f, 2.0f, glm::distance(p, Vec3(-27, 24, -10))) * 3;
        return p - normalise(flat(p)) * dent;
    });
    it.add(simplified(body, 1100, 0.35f), steel);
    caps(it, 90, steel);
    return it.file();
}
const Asset old(prop("sf/barril_metal"), make_old_drum);

Bytes make_oak_barrel() {
    Thing it("barril_vinho", {0.7f, 0.95f, 0.7f});
    // Staves are drawn on a round body; every gap is a groove.
    constexpr int kStaves = 22;
    Finish oak = timber({{0.3f, 0.17f, 0.075f}, {0.13f, 0.065f, 0.028f}, {0, 1, 0}, 0.25f, 0.1f}, 131);
    Finish staves = [=](const Spot& s) {
        // The angle counted in staves: 3.2 is on stave 3, 0.2 from its edge. Rounding down, not
        // toward zero, puts -0.3 on stave -1 and not on stave 0.
        float a = float(exact::atan2(s.position.z, s.position.x)) / (2 * kPi) * kStaves;
        float place = a - std::floor(a), gap = std::min(place, 1 - place);
        Spot own = s;
        own.part = int(std::floor(a)) + 100;
        // Staves split by angle would turn into wedges on a lid, so boards are laid across x
        // there. Their part numbers lie near 200, clear of the staves' 89 to 111.
        bool lid = std::abs(s.normal.y) > 0.8f;
        if (lid)
            gap = std::abs(s.position.x * 9 - std::round(s.position.x * 9)) * 1.6f,
            own.part = round_i(s.position.x * 9) + 200;
        Paint out = oak(own);
        // Full groove up to 0.012 from the gap, none from 0.05 on.
        float dark = smoothstep(0.05f, 0.012f, gap);
        out.color *= 1 - 0.8f * dark;
        out.height -= dark * 0.003f;
        return out;
    };
    int wood = it.finish(aged(staves, {.dirt = 0.5f, .splash = 0.6f, .streaks = 0.5f}));
    int iron = it.finish(aged(rusty(0.9f, 132), {.dirt = 0.4f}));
    auto radius = [](float y) {
        // A parabola: 34.2 cm at mid-height, 27.6 at both ends.
        float u = (y - 47.5f) / 47.5f;
        return 34.2f - 6.6f * u * u;
    };
    // Both heads sit 4 cm inside the ends; the loop's last point, at 95, is where the closing
    // points take over.
    std::vector<Vec2> profile{{4, 0}, {4, radius(0) - 2.2f}, {0, radius(0) - 2}};
    for (int i = 0; i <= 10; ++i) profile.push_back({9.5f * float(i), radius(9.5f * float(i))});
    profile.insert(profile.end(), {{95, radius(95) - 2}, {91, radius(95) - 2.2f}, {91, 0}});
    it.add(turned_up(profile, kStaves), wood);
    for (float y : {3.0f, 16.0f, 33.0f, 57.0f, 74.0f, 87.0f}) {
        // A hoop reaches 0.85 cm into the wood and 0.7 out of it. It has as many sides as the
        // body, so its flats follow those beneath.
        float a = radius(y) + 0.15f, b = radius(y + 5) + 0.15f;
        it.add(
            turned_up({{y, a - 1}, {y, a + 0.55f}, {y + 5, b + 0.55f}, {y + 5, b - 1}, {y, a - 1}}, kStaves),
            iron);
    }
    return it.file();
}
const Asset oak(prop("barril_vinho"), make_oak_barrel);

}  // namespace
}  // namespace standin
