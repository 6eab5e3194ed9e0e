// The wall that stands where a block of the bomb arenas is too thin for a house.
#include "standin/buildings/kit/house.h"

namespace standin {
namespace {

constexpr float kLong = 800, kThick = 60;

// Hewn blocks of 30 x 60 cm. The ends are stretched to the thickness of the wall's block: there they are narrower.
Finish ashlar(Finish stone) {
    return [=](const Spot& s) {
        constexpr float kHigh = 0.3f, kWide = 0.6f, kJoint = 0.012f;  // [m]
        Paint out = stone(s);
        const bool end = std::abs(s.normal.x) > 0.7f;
        const float up = s.position.y / kHigh, row = std::floor(up),
                    along = (end ? s.position.z * 100 / kThick * 5 : s.position.x / kWide) +
                            (int(row) & 1 ? 0.5f : 0.0f);
        auto edge = [](float t, float joint) {
            const float off = 0.5f - std::abs(t - std::floor(t) - 0.5f);
            return 1 - smoothstep(joint * 0.5f, joint * 1.5f, off);
        };
        const float joint = std::max(edge(up, kJoint / kHigh), edge(along, end ? 0.05f : kJoint / kWide));
        const float shade = 0.5f + 0.5f * std::sin(row * 12.9f + std::floor(along) * 78.2f);  // each its own
        out.color = lerp(out.color * (0.86f + 0.28f * shade), Vec3(0.3f, 0.25f, 0.18f), joint * 0.7f);
        return out;
    };
}

Bytes make_wall() {
    Thing it("ind_p_muro", {8, 6.5f, 0.6f});
    it.image = 1536;
    it.wear = 0.03f;
    it.reach = 0.5f;
    const Age old{.dirt = 0.4f, .splash = 0.5f, .streaks = 0.7f, .moss = 0.2f};
    const int plaster = it.finish(facade(Wall::plaster, {0.62f, 0.57f, 0.48f}, {-kLong / 2, 0},
                                         {kLong / 2, kThick}, 1751, 0.22f)),
              hewn = it.finish(ashlar(aged(concrete({0.56f, 0.46f, 0.32f}, 0.8f, 1752), old))),
              stone_cut = it.finish(aged(concrete({0.5f, 0.46f, 0.39f}, 0.8f, 1753), old)),
              tiles = it.finish(aged(clay({0.42f, 0.19f, 0.1f}, 1754),
                                     {.dirt = 0.6f, .splash = 0, .streaks = 0.4f, .moss = 0.3f})),
              door = it.finish(aged(
                  coated({.color = {0.16f, 0.25f, 0.24f}, .gloss = 0.3f, .rust = 0.6f, .chips = 0.7f}, 1755),
                  old)),
              iron = it.finish(aged(
                  coated({.color = Vec3(0.06f), .gloss = 0.3f, .rust = 0.7f, .chips = 0.6f}, 1756), old));

    // It is made five times as thick in play and stops bullets as a box, so nothing lies deeper than a finger behind its
    // face. In front a gate and windows that were walled up, behind barred ones under the eaves.
    const float face = kThick / 2 - 0.8f;
    const Outline gate = outline({{-290, 0}, {-110, 0}, {-110, 250}, {-200, 290, 130}, {-290, 250}}, 15);
    auto window = [](float x) {
        return outline({{x - 62, 200}, {x + 62, 200}, {x + 62, 370, 62}, {x - 62, 370, 62}}, 15);
    };
    it.add(pierced(-kLong / 2, kLong / 2, 0, 600, {gate, window(110), window(290)}, 1.5f).moved({0, 0, face}),
           plaster);
    it.add(pane({200, 290, face - 1.2f}, {330, 190}), hewn);
    Solid leaves;
    for (const float x : {-244.0f, -156.0f}) {
        leaves.add(block({x, 145, face - 1.2f}, {87, 290, 1}));
        for (const float y : {50.0f, 130.0f, 210.0f}) leaves.add(block({x, y, face - 0.6f}, {78, 6, 0.6f}));
        for (const float side : {-38.0f, 38.0f})
            leaves.add(block({x + side, 145, face - 0.6f}, {6, 286, 0.6f}));
    }
    it.add(leaves, door);
    it.add(block({-200, 128, face - 0.2f}, {26, 5, 0.8f}).add(block({-192, 118, face - 0.1f}, {8, 12, 0.8f})),
           iron);
    const Transform back = at({}, 180);
    auto opening = [](float x) {
        return outline({{x - 48, 330}, {x + 48, 330}, {x + 48, 420}, {x - 48, 420}});
    };
    it.add(pierced(-kLong / 2, kLong / 2, 0, 600, {opening(-265), opening(-135), opening(135), opening(265)},
                   1.5f)
               .moved({0, 0, face})
               .placed(back),
           plaster);
    std::vector<Transform> four;
    for (const float x : {-265.0f, -135.0f, 135.0f, 265.0f}) four.push_back(at({-x, 0, 0}, 180));
    it.copies(four, pane({0, 375, face - 1.3f}, {96, 90}),
              it.finish(dark_glass(0.5f, {0.02f, 0.025f, 0.027f}, 1757)));
    Solid bars;
    for (int i = 0; i < 7; ++i) bars.add(block({-42.0f + 14.0f * float(i), 375, face - 0.5f}, {2, 90, 0.4f}));
    it.copies(four, bars, iron);
    // Stone round the openings, at the foot and under the cap.
    Solid frames;
    for (const float x : {110.0f, 290.0f}) frames.add(block({x, 194, face}, {150, 12, 1.6f}));
    for (const float x : {-300.0f, -100.0f}) frames.add(block({x, 130, face}, {20, 260, 1.6f}));
    it.add(frames, stone_cut);
    it.copies(four, block({0, 324, face}, {112, 12, 1.6f}), stone_cut);
    it.add(block({-355, 42, face}, {90, 84, 1.6f}).add(block({155, 42, face}, {490, 84, 1.6f})), stone_cut,
           0.8f);
    it.add(block({0, 42, face}, {kLong, 84, 1.6f}).placed(back), stone_cut, 0.8f);
    // Pillars; the ends of the wall are stretched most, and get the most texels.
    for (const float x : {-kLong / 2 + 18, 0.0f, kLong / 2 - 18})
        it.add(block({x, 300, 0}, {36, 600, kThick}), hewn, x == 0 ? 1 : 2);
    it.add(block({0, 571, 0}, {kLong, 30, kThick}), hewn, 0.8f);
    it.add(block({0, 594, 0}, {kLong, 16, kThick}), stone_cut, 0.7f);
    it.add(block({0, 608, 0}, {kLong, 12, kThick}), hewn, 0.7f);
    // Two rows of tiles that meet on top.
    Solid roof;
    constexpr int kTiles = 40;
    for (int i = 0; i < kTiles; ++i) {
        const float x = -kLong / 2 + kLong / kTiles * (float(i) + 0.5f);
        roof.add(loft({{{x - 10, 614, 30}, {x, 622, 30}, {x + 10, 614, 30}, {x, 612, 30}},
                       {{x - 8, 636, 0}, {x, 646, 0}, {x + 8, 636, 0}, {x, 632, 0}}}));
    }
    std::erase_if(roof.faces, [&](const Solid::Face& f) {  // what lies on the wall or under the next row
        const Vec3 a = roof.points[f.a],
                   out = normalise(glm::cross(roof.points[f.b] - a, roof.points[f.c] - a));
        return out.y < -0.3f || out.z < -0.5f;
    });
    it.copies({at({}), back}, roof, tiles, 0.8f);
    it.add(block({0, 643, 0}, {kLong, 14, 13}), tiles, 0.7f);
    return it.file();
}
const Asset wall(prop("sf/ind_p_muro"), make_wall);

}  // namespace
}  // namespace standin
