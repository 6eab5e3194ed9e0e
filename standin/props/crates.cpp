// Boxes of boards: a transport crate, a low case on runners, a fruit crate.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

constexpr Vec3 kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

Timber deal(Vec3 along, float grey = 0.45f) {
    return {{0.44f, 0.3f, 0.165f}, {0.25f, 0.15f, 0.075f}, along, grey};
}

Bytes make_crate() {
    Thing it("caixa_madeira_b", {1, 1, 1});
    // Points in centimetres on the faces at z 50 and x 50: two on a slant in each corner, then
    // four along the upper and lower rails between them.
    std::vector<Vec3> nails;
    for (float x : {-45.0f, 45.0f})
        for (float y : {5.0f, 95.0f})
            for (float d : {-2.5f, 2.5f})
                nails.push_back({x + d, y + d, 50}), nails.push_back({50, y + d, x + d});
    for (float u = -30; u <= 30; u += 20)
        for (float y : {5.0f, 95.0f}) nails.push_back({u, y, 50}), nails.push_back({50, y, u});
    auto wood = [&](Vec3 along, uint32_t seed) {
        return it.finish(
            aged(nailed(timber(deal(along), seed), nails), {.dirt = 0.6f, .splash = 0.5f}, seed));
    };
    // Grain runs in a fixed direction in space, so boards that lie along different axes need
    // finishes of their own. The last two follow the braces on the z and x sides.
    int flat = wood(kX, 1), up = wood(kY, 2), deep = wood(kZ, 3), slant = wood(normalise(Vec3(1, 1, 0)), 4),
        slant_z = wood(normalise(Vec3(0, 1, -1)), 5);

    // Faces that are built alike, with the finishes of their boards. A brace of -1 marks the top
    // and bottom, which have none.
    struct Side {
        std::vector<Transform> places;
        int rail, stile, brace;
    };
    std::vector<Side> sides{{{facing(kZ, {0, 50, 50}), facing(-kZ, {0, 50, -50})}, flat, up, slant},
                            {{facing(kX, {50, 50, 0}), facing(-kX, {-50, 50, 0})}, deep, up, slant_z},
                            {{facing(kY, {0, 100, 0}), facing(-kY, {0, 0, 0})}, flat, deep, -1}};
    uint32_t seed = 10;
    for (const Side& side : sides) {
        bool lid = side.brace < 0;
        // `seed` is shared by reference and raised at each call, so no two calls cut the same
        // board.
        auto put = [&](Vec3 centre, Vec3 size, int finish) {
            it.copies(side.places, board(centre, size, ++seed, 0.22f), finish);
        };
        // The other side's frame covers the corner.
        float edge = side.stile == up && side.rail == deep ? 47.5f : 50;
        // Slats 14.5 wide at steps of 15 leave gaps of 0.5. Their faces are at -2.5, just behind
        // the frame boards, which go from -2.5 to 0.
        for (int i = 0; i < 6; ++i) put({-37.5f + 15.0f * float(i), 0, -3.6f}, {14.5f, 92, 2.2f}, side.stile);
        // From afar little else is left of the crate on phones: so no board darkens it, and it is as high as the crate,
        // or the sky would show between two that are stacked.
        it.studio = at({200.0f + float(seed), 0, 0});
        it.copies(side.places, pane({0, 0, lid ? -4.0f : -3.0f}, {94, lid ? 94.0f : 99.6f}), side.stile,
                  0.4f);
        // Cleared before the next boards, so that it holds for the pane alone.
        it.studio.reset();
        if (lid) {
            for (float y : {-36.0f, 36.0f}) put({0, y, -1.25f}, {94.6f, 9.5f, 2.4f}, side.rail);
            // Must leave before the brace below, whose -1 is no finish.
            continue;
        }
        for (float y : {-45.0f, 45.0f}) put({0, y, -1.25f}, {edge * 2, 10, 2.5f}, side.rail);
        for (float x : {-edge + 5, edge - 5}) put({x, 0, -1.25f}, {10, 79.6f, 2.5f}, side.stile);
        // At 45 degrees the length of 108 reaches about 41 both ways, so the ends run into the
        // frame. The face lies 0.35 behind the frame's, which hides them.
        it.copies(side.places,
                  board({}, {108, 9.5f, 2.2f}, ++seed, 0.2f).turned(kZ, 45).moved({0, 0, -1.45f}),
                  side.brace);
    }
    return it.file();
}
const Asset crate(prop("caixa_madeira_b"), make_crate);

Bytes make_case() {
    Thing it("caixa_madeira", {1.2f, 0.48f, 1});
    auto wood = [&](Vec3 along, uint32_t seed) {
        return it.finish(aged(timber(deal(along, 0.6f), seed), {.dirt = 0.7f, .splash = 0.7f}, seed));
    };
    int flat = wood(kX, 21), up = wood(kY, 22), deep = wood(kZ, 23);
    int steel = it.finish(aged(zinc(24)));
    uint32_t seed = 30;
    std::vector<Transform> ends{facing(kX, {60, 28, 0}), facing(-kX, {-60, 28, 0})},
        sides{facing(kZ, {0, 28, 50}), facing(-kZ, {0, 28, -50})}, runners = row({0, 0, -42}, {0, 0, 42}, 3);
    // These heights are measured from the sides' origin at 28, so the boards are centred at 16.5,
    // 28.4 and 40.3.
    for (int i = 0; i < 3; ++i) {
        float y = -11.5f + 11.9f * float(i);
        it.copies(sides, board({0, y, -1.2f}, {115, 11.4f, 2.2f}, ++seed), flat);
        // 95 long and set deeper, to fit between the side boards, whose inner faces are 47.7 from
        // the middle.
        it.copies(ends, board({0, y, -3.4f}, {95, 11.4f, 2.2f}, ++seed), deep);
    }
    for (float x : {-54.0f, 0.0f, 54.0f})
        it.copies(sides, board({x, -1, 0.2f}, {9, 36, 2.2f}, ++seed, 0.1f), up);
    for (int i = 0; i < 9; ++i)
        it.add(board({-53.4f + 13.35f * float(i), 46.6f, 0}, {12.8f, 2.2f, 99}, ++seed), deep);
    // Lies 0.1 below the lid's boards and closes the gaps of 0.55 between them.
    it.add(pane({0, 45.4f, 0}, {116, 96}, kY), deep, 0.2f);
    for (int i = 0; i < 6; ++i)
        it.add(board({-50 + 20.0f * float(i), 11, 0}, {12, 2, 99}, ++seed), deep, 0.6f);
    it.copies(runners, board({0, 5, 0}, {118, 9.6f, 9}, ++seed), flat, 0.7f);
    for (float x : {-30.0f, 30.0f}) {  // straps round all of it
        it.copies(sides, block({x, 2, 1.4f}, {2, 38, 0.25f}), steel);
        // Half of 102.8 is 51.4, where the straps on the sides stand, so the steel meets at the
        // edges.
        it.add(block({x, 47.9f, 0}, {2, 0.25f, 102.8f}), steel);
    }
    return it.file();
}
const Asset low_case(prop("caixa_madeira"), make_case);

Bytes make_fruit_crate() {
    Thing it("caixote", {0.65f, 0.55f, 0.55f});
    auto wood = [&](Vec3 along, uint32_t seed) {
        return it.finish(aged(timber({{0.5f, 0.36f, 0.21f}, {0.32f, 0.2f, 0.1f}, along, 0.3f}, seed),
                              {.dirt = 0.45f}, seed));
    };
    int flat = wood(kX, 41), up = wood(kY, 42), deep = wood(kZ, 43);
    uint32_t seed = 50;
    std::vector<Transform> ends{facing(kX, {32.5f, 0, 0}), facing(-kX, {-32.5f, 0, 0})},
        sides{facing(kZ, {0, 0, 27.5f}), facing(-kZ, {0, 0, -27.5f})};
    // Here the sides' origin is on the ground, so y is the true height: 7, 20.4, 33.8 and 47.2,
    // with gaps of 2.8.
    for (int i = 0; i < 4; ++i) {
        float y = 7 + 13.4f * float(i);
        it.copies(sides, board({0, y, -0.6f}, {64.5f, 10.6f, 1}, ++seed), flat);
        it.copies(ends, board({0, y, -0.7f}, {52.4f, 10.6f, 1}, ++seed), deep);
    }
    // The posts reach 31.1 along x and the end boards begin at 31.3, so the posts stand inside the
    // boards.
    it.copies(corners(29.4f, 24.4f, 27), board({}, {3.4f, 53.5f, 3.4f}, ++seed, 0.1f), up);
    for (int i = 0; i < 4; ++i)
        it.add(board({0, 2, -18.6f + 12.4f * float(i)}, {62, 1, 11.6f}, ++seed), flat, 0.7f);
    it.image = 512;
    return it.file();
}
const Asset fruit_crate(prop("caixote"), make_fruit_crate);

}  // namespace
}  // namespace standin
