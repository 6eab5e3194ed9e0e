// Rubbish bins: a round one for streets and rooms, and three on wheels.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

Bytes make_round_bin() {
    Thing it("lixeira", {0.5f, 0.9f, 0.5f});
    Vec3 green{0.03f, 0.075f, 0.05f};
    int paint = it.finish(aged(coated({.color = green, .gloss = 0.45f, .rust = 0.35f, .chips = 0.6f}, 401),
                               {.dirt = 0.55f, .splash = 0.6f, .streaks = 0.6f}));
    int steel =
        it.finish(aged(coated({.color = green * 0.7f, .gloss = 0.5f, .rust = 0.5f, .chips = 0.8f}, 402)));
    int dark = it.finish(moulded(Vec3(0.012f), 0.7f, 0.3f, 403));
    // The line runs in to the axis at 70, so the pail is shut at the top, and its dark surface
    // passes for depth.
    it.add(turned_up({{3, 20}, {70, 21}, {70, 0}}, 24), dark, 0.3f);  // the pail within
    // Upright slats round it.
    Solid slat = block({0, 37, 22.4f}, {4.3f, 66, 0.8f});
    std::vector<Transform> round;
    for (int i = 0; i < 24; ++i) round.push_back(at({0, 0, 0}, 15.0f * float(i)));
    it.copies(round, slat, paint, 1.4f);
    // The line comes back to its first point, which makes a closed band. Its inside at 22.9 just
    // clears the slats, whose outer faces lie at 22.8.
    for (float y : {4.0f, 36.0f, 69.0f})
        it.add(turned_up({{y, 22.9f}, {y, 24}, {y + 3.4f, 24}, {y + 3.4f, 22.9f}, {y, 22.9f}}, 24), steel);
    // Foot and post are joined into one solid, so four turns place both. The posts reach from 70
    // to 80 and carry the lid, which begins at 79.
    it.copies({at({0, 0, 0}, 45), at({0, 0, 0}, 135), at({0, 0, 0}, 225), at({0, 0, 0}, 315)},
              block({0, 2.5f, 20}, {4, 5, 4}, 0.5f).add(rod({0, 70, 21.5f}, {0, 80, 21.5f}, 0.9f, 6)), steel);
    it.add(turned_up({{79, 24.2f}, {79, 25}, {81, 25}, {86, 18}, {89, 9}, {90, 0}}, 24), paint);
    // Closes the lid from below. Half the diagonal of the square is about 24.04, so its corners
    // stay within the rim's 24.2.
    it.add(pane({0, 79.2f, 0}, {34, 34}, {0, -1, 0}), dark, 0.3f);
    return it.file();
}
const Asset round_bin(prop("lixeira"), make_round_bin);

// What sets one wheeled bin apart from another; the rest is worked out from these.
struct Wheeled {
    // The text is not copied here, so it must outlive the call; the callers below pass literals.
    const char* file;
    Vec3 size;  // metres
    Vec3 color;
    const char* text;
    // Four gives the wide bin on castors. Another number gives the kind with two wheels behind.
    int wheels;
    // The two numbers after it are used as well, for the lid and the zinc, so leave room between
    // bins.
    uint32_t seed;
};

Bytes make_wheeled_bin(const Wheeled& w) {
    Thing it(w.file, w.size);
    Vec3 s = w.size * 100.0f;
    bool big = w.wheels == 4;
    // In centimetres. A size of 0.75 by 1.2 by 0.8 with two wheels gives foot 4, rim 112, and hx
    // and hz both 35. The tub stays inside the full size to leave room for rim, lid and hinge.
    float foot = big ? 17 : 4, rim = s.y - (big ? 17 : 8), hx = s.x / 2 - 2.5f, hz = s.z / 2 - 5;
    Finish skin = moulded(w.color, 0.55f, 0.85f, w.seed);
    // The letters are a tenth of the width high, or less if the text is long: 14 letters on a
    // width of 120 give 90 / 14, about 6.4, in place of 12. Bytes are counted, so an accented
    // letter counts as more than one.
    skin = written(skin, Vec3(0.55f), w.text, facing({0, 0, 1}, {0, s.y * 0.62f, hz}),
                   std::min(s.x * 0.1f, s.x * 0.75f / float(std::string_view(w.text).size())), 0.4f);
    int plastic = it.finish(aged(skin, {.dirt = 0.55f, .splash = 0.6f, .streaks = 0.7f}, w.seed));
    int lid = it.finish(aged(moulded(w.color * 0.8f, 0.5f, 0.8f, w.seed + 1), {.dirt = 0.7f}, w.seed + 1));
    int tyre_skin = it.finish(aged(black_rubber(), {.dirt = 0.5f})),
        steel = it.finish(aged(zinc(w.seed + 2)));

    // A tub that widens upward, with a rim and ribs.
    auto ring = [&](float y, float k, float grow) {
        std::vector<Vec3> out;
        for (Vec2 p : rounded_rect({}, {hx * 2 * k + grow, hz * 2 * k + grow}, 4 + grow / 2, 45))
            out.push_back({p.x, y, -p.y});
        return out;
    };
    float narrow = big ? 0.86f : 0.8f;
    // The rings go from the ground up. The step of 2.4 within one centimetre makes the lip under
    // the rim, and the last ring draws it in again.
    it.add(loft({ring(foot, narrow - 0.03f, 0), ring(foot + 3, narrow, 0), ring(rim - 9, 0.985f, 0),
                 ring(rim - 8, 0.985f, 2.4f), ring(rim, 1, 3), ring(rim + 1, 1, 0)}),
           plastic);
    for (float x : {-0.55f, 0.0f, 0.55f})
        for (float z : {-1.0f, 1.0f}) {
            // The rib follows the slope of the wall: its foot takes the narrow scale, its head the
            // 0.985 the tub has below the lip.
            Vec3 a{x * hx * narrow, foot + 6, z * hz * narrow}, b{x * hx, rim - 10, z * hz * 0.985f};
            if (z > 0 && x == 0) continue;  // room for the writing
            it.add(beam(a, b, 2.4f, 1.6f, {1, 0, 0}), plastic);
        }
    // The lid: domed, hinged at the back, with a grip in front.
    auto cover = [&](float y, float k, float back) {
        std::vector<Vec3> out;
        for (Vec2 p : rounded_rect({}, {hx * 2 * k + 4, hz * 2 * k + 4}, 5, 45))
            out.push_back({p.x, y + (p.y > 0 ? back : 0), -p.y});
        return out;
    };
    float top = s.y - rim;
    it.add(loft({cover(rim + 0.5f, 1, 0), cover(rim + 2.5f, 1, 0), cover(rim + top * 0.6f, 0.9f, 0.5f),
                 cover(s.y, 0.62f, 0)}),
           lid);
    it.add(block({0, rim + 1.5f, hz + 3}, {hx * 0.9f, 2, 4}, 0.7f), lid);
    it.add(rod({-hx * 0.9f, rim + 1, -hz - 3.5f}, {hx * 0.9f, rim + 1, -hz - 3.5f}, 1.5f, 8), lid);
    for (float x : {-0.7f, 0.0f, 0.7f}) it.add(block({x * hx, rim - 2, -hz - 2}, {4, 6, 4}, 0.8f), plastic);

    float r = big ? 9 : 10;
    // Made about the origin with its axle along x. The two hub plates reach 0.66 of the radius, a
    // little past the 0.62 given to the tyre, so no gap shows.
    Solid wheel = tyre(r, 4.4f, r * 0.62f, 18)
                      .add(lathe({{-1.6f, r * 0.66f}, {-1, r * 0.3f}, {-2.6f, r * 0.25f}, {-2.6f, 0}}, 12))
                      .add(lathe({{1.6f, r * 0.66f}, {1, r * 0.3f}, {2.6f, r * 0.25f}, {2.6f, 0}}, 12));
    // The centres lie at height r, so the wheels touch the ground. The forks use the same corners
    // and must keep doing so; their cheeks start at 2.7, just outside the hubs at 2.6.
    if (big) {
        it.copies(corners(hx * 0.66f, hz * 0.66f, r), wheel, tyre_skin);
        it.copies(corners(hx * 0.66f, hz * 0.66f, r),
                  block({0, r * 0.95f, 0}, {7, 2, 8}, 0.3f)
                      .add(block({3, r * 0.4f, 0}, {0.6f, r, 4}))
                      .add(block({-3, r * 0.4f, 0}, {0.6f, r, 4})),
                  steel);
        // They start inside the tub wall and end at the full width of the bin.
        for (float x : {-1.0f, 1.0f})  // pins by which the lorry lifts it
            it.add(rod({x * (hx - 1), rim - 16, 0}, {x * (s.x / 2), rim - 16, 0}, 2, 10), steel);
    } else {
        // The second wheel is mirrored, so the pair matches about the middle, with the axle at the
        // same height and depth.
        it.copies({at({hx - 2.4f, r, -hz * 0.8f}), mirrored_at({-hx + 2.4f, r, -hz * 0.8f})}, wheel,
                  tyre_skin);
        it.add(rod({-hx + 3, r, -hz * 0.8f}, {hx - 3, r, -hz * 0.8f}, 1.1f, 8), steel);
        // This block reaches from the ground to 6, into the tub whose foot is at 4, and holds up
        // the front where there are no wheels.
        it.add(block({0, 3, hz * 0.6f}, {hx * 1.3f, 6, 4}, 1), plastic);
    }
    return it.file();
}
const Asset office(prop("sf/lixeira_grande"), [] {
    return make_wheeled_bin({"lixeira_grande", {0.75f, 1.2f, 0.8f}, {0.028f, 0.045f, 0.1f}, "PAPEL", 2, 411});
});
const Asset green(prop("sf/lixeira_a"), [] {
    return make_wheeled_bin({"lixeira_a", {0.6f, 0.95f, 0.7f}, {0.022f, 0.085f, 0.04f}, "LIMPEZA", 2, 421});
});
const Asset grey(prop("sf/lixeira_b"), [] {
    return make_wheeled_bin(
        {"lixeira_b", {1.2f, 1.15f, 0.85f}, {0.1f, 0.105f, 0.11f}, "LIMPEZA URBANA", 4, 431});
});

Bytes make_skip() {  // open, for builders' rubble
    Thing it("cacamba", {1.9f, 1.35f, 1.2f});
    Coat blue{.color = {0.018f, 0.06f, 0.1f}, .gloss = 0.4f, .rust = 0.45f, .chips = 0.8f};
    int paint = it.finish(aged(coated(blue, 431), {.dirt = 0.6f, .splash = 0.7f, .streaks = 0.8f})),
        inside = it.finish(rusty(0.6f, 432)), rubble = it.finish(aged(concrete(), {.dirt = 0.7f})),
        wood = it.finish(timber({}, 433));
    // A tub that widens toward both ends, with a floor inside.
    auto ring = [](float y, float hx, float hz) {
        return std::vector<Vec3>{{-hx, y, hz}, {hx, y, hz}, {hx, y, -hz}, {-hx, y, -hz}};
    };
    // The inner shape starts at 14, which leaves a floor 4 thick, and ends at 130, above the tub's
    // 128, so that the top is cut open. Each shape gets its finish before the cut, so the walls
    // are painted outside and rusty within.
    Solid tub = cut(loft({ring(10, 62, 46), ring(128, 90, 54)}).finished(paint),
                    loft({ring(14, 61, 45), ring(130, 89.5f, 53.5f)}).finished(inside));
    // In place of a material number, since the two finishes were given above.
    it.add(tub, -1);
    for (float side : {-1.0f, 1.0f}) {
        it.add(block({0, 130, side * 55}, {188, 8, 8}, 1), paint);
        it.add(block({side * 91, 130, 0}, {8, 8, 112}, 1), paint);
        it.add(block({0, 5, side * 36}, {120, 10, 10}, 1), paint);  // it stands on two skids
        // The posts lean out with the walls: from 0.7 of x at the foot to x at the rim, and from
        // 48.5 to 56.5 in z.
        for (float x : {-56.0f, -19.0f, 19.0f, 56.0f})
            it.add(beam({x * 0.7f, 12, side * 48.5f}, {x, 127, side * 56.5f}, 7, 5), paint);
        // The pins start at 80, inside the wall, which is near 84 at this height; the wider head
        // keeps a chain from slipping off.
        for (float z : {-38.0f, 38.0f})  // chains take it up by these
            it.add(rod({side * 80, 102, z}, {side * 94, 102, z}, 3.4f, 10)
                       .add(rod({side * 93, 102, z}, {side * 95, 102, z}, 5.2f, 10)),
                   inside);
    }
    // The heap hangs from 33 to about 91: its underside is out of sight, and its top lies well
    // below the rim.
    it.add(dented(block({0, 62, 0}, {126, 58, 84}, 16), 7, 30, 434), rubble);
    it.add(board({6, 101, 12}, {76, 4, 14}, 435).turned({0, 0, 1}, 24), wood);
    it.wear = 0.025f;
    it.hidden = true;
    return it.file();
}
const Asset skip(prop("cacamba"), make_skip);

}  // namespace
}  // namespace standin
