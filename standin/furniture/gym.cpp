// What a gym in a large room needs. One walks through its middle from front to back.
#include "engine/base/exact.h"
#include "standin/scenery/thing.h"

namespace standin {
namespace {

const Age kIndoors{.dirt = 0.4f, .splash = 0.1f, .streaks = 0};
constexpr Vec3 kX{1, 0, 0}, kY{0, 1, 0}, kZ{0, 0, 1};

// The thing must stay the first member: the finishes below register themselves with it as they are
// built, and the numbers they get back are what the parts name.
struct Gym {
    // The size is in units a hundred times those of the parts: the frame at the back is 460 wide,
    // the room here 4.6.
    Thing it{"academia", {4.6f, 2.2f, 4.2f}};
    int frame = it.finish(aged(
            coated({.color = Vec3(0.035f), .gloss = 0.6f, .rust = 0.05f, .chips = 0.35f}, 1161), kIndoors)),
        yellow = it.finish(
            aged(coated({.color = {0.62f, 0.38f, 0.02f}, .gloss = 0.6f, .rust = 0.05f, .chips = 0.4f}, 1162),
                 kIndoors)),
        chrome = it.finish(metal(Vec3(0.55f), 0.22f, 0.5f, 1163)),
        iron = it.finish(aged(metal(Vec3(0.09f), 0.6f, 0.5f, 1164), kIndoors)),
        vinyl = it.finish(aged(old_leather({0.2f, 0.018f, 0.016f}, 1165), kIndoors)),
        rubber = it.finish(aged(black_rubber(1166), kIndoors)),
        blue = it.finish(aged(moulded({0.03f, 0.11f, 0.3f}, 0.85f, 0.6f, 1167), kIndoors)),
        screen = it.finish(dark_glass(0.2f));

    // A bar with its discs, along z.
    void barbell(Vec3 middle, float half, const std::vector<float>& discs) {
        it.add(rod(middle - kZ * half, middle + kZ * half, 1.4f, 8), chrome);
        for (float side : {-1.0f, 1.0f}) {
            // Discs start at 0.66 of the half length and go outward in the list's order, each 4.2
            // thick with a gap of 0.6. For a half of 84 and two discs they run from about 55.4 on,
            // and the collar sits at 65.
            float out = half * 0.66f;
            for (float radius : discs) {
                it.add(rod(middle + kZ * (side * out), middle + kZ * (side * (out + 4.2f)), radius, 20, 0.6f),
                       iron);
                out += 4.8f;
            }
            it.add(rod(middle + kZ * (side * out), middle + kZ * (side * (out + 3)), 3, 8), chrome, 0.6f);
        }
    }
    // Runs toward -x, where its console stands.
    void treadmill(Vec3 foot) {
        // Places are given from the foot, so the machine can be set down anywhere.
        auto p = [&](float x, float y, float z) { return foot + Vec3(x, y, z); };
        it.add(block(p(0, 9, 0), {172, 12, 74}, 2), frame);
        it.add(block(p(8, 15.6f, 0), {146, 1.4f, 52}, 0.3f), rubber);
        for (float side : {-1.0f, 1.0f}) {
            it.add(block(p(6, 16.4f, side * 31.5f), {158, 2.6f, 9}, 0.6f), iron);
            it.add(beam(p(-76, 14, side * 33), p(-66, 126, side * 33), 7, 5, kZ), frame);
            it.add(
                bent_pipe({p(-66, 118, side * 33), p(-30, 96, side * 33), p(-6, 92, side * 33)}, 2.1f, 6, 8),
                rubber, 0.8f);
        }
        // Built around the origin, tilted there and moved last; tilting it in place would swing it
        // away from the posts.
        it.add(block({}, {9, 30, 70}, 3).turned(kZ, 24).moved(p(-68, 130, 0)), frame);
        // Takes the same tilt as the console and sits 5.4 nearer the runner, so it lies on that
        // face.
        it.add(block({}, {1.4f, 17, 36}, 0.4f).turned(kZ, 24).moved(p(-62.6f, 132, 0)), screen);
        it.add(block(p(-72, 20, 0), {30, 14, 72}, 4), yellow);
    }
    void rack(Vec3 foot) {  // for squats, with its weights on the pegs
        // Half distances: the posts stand at plus and minus x and z, so the cage is 124 by 104
        // between their middles.
        constexpr float x = 62, z = 52, high = 216;
        it.copies({at(foot + Vec3(x, 0, z)), at(foot + Vec3(-x, 0, z)), at(foot + Vec3(x, 0, -z)),
                   at(foot + Vec3(-x, 0, -z))},
                  block({0, high / 2, 0}, {7, high, 7}, 0.7f), yellow);
        for (float y : {4.0f, high}) {
            for (float s : {-1.0f, 1.0f}) {
                // The extra 7 is a post's thickness, so the beams end flush with the outer faces.
                it.add(block(foot + Vec3(0, y, s * z), {2 * x + 7, 7, 7}, 0.7f), frame);
                it.add(block(foot + Vec3(s * x, y, 0), {7, 7, 2 * z + 7}, 0.7f), frame);
            }
        }
        it.add(rod(foot + Vec3(-x, 206, z + 2), foot + Vec3(x, 206, z + 2), 1.7f, 8), chrome);
        for (float s : {-1.0f, 1.0f}) {
            it.add(block(foot + Vec3(x + 7, 128, s * z), {10, 3, 6}, 0.5f), chrome, 0.6f);
            // The larger discs, 20 in radius, hang on the lower pegs and those of 15 above.
            for (float y : {40.0f, 84.0f})
                it.add(rod(foot + Vec3(-x - 4, y, s * z), foot + Vec3(-x - 12, y, s * z), y < 60 ? 20 : 15,
                           20, 0.6f),
                       iron);
        }
        // The bar lies just above the holders, whose tops are at 129.5.
        barbell(foot + Vec3(x + 8, 132, 0), 84, {18, 15});
    }
    void bench(Vec3 foot) {  // one lies with the head toward +x, under the bar
        it.add(cushion(foot + Vec3(-16, 44, 0), {118, 8, 28}, 3, 0.8f), vinyl);
        it.add(block(foot + Vec3(-16, 37, 0), {112, 5, 8}, 0.6f), frame);
        for (float x : {-64.0f, 36.0f}) {
            it.add(block(foot + Vec3(x, 18, 0), {6, 35, 6}, 0.6f), frame);
            it.add(block(foot + Vec3(x, 3, 0), {7, 5, 56}, 0.6f), frame);
        }
        for (float s : {-1.0f, 1.0f}) {
            // The posts stand at 44 to either side, while this bar's discs begin at about 58, so
            // they hang clear outside.
            it.add(block(foot + Vec3(46, 52, s * 44), {6, 104, 6}, 0.6f), frame);
            it.add(block(foot + Vec3(42, 98, s * 44), {12, 3, 5}, 0.5f), chrome, 0.6f);
        }
        it.add(block(foot + Vec3(46, 20, 0), {5, 5, 88}, 0.6f), frame);
        barbell(foot + Vec3(40, 101.5f, 0), 88, {21, 21, 14});
    }
    void dumbbells(Vec3 foot) {  // two shelves along z, the heavy ones below
        for (float s : {-1.0f, 1.0f}) {
            it.add(beam(foot + Vec3(12, 0, s * 66), foot + Vec3(16, 86, s * 66), 7, 5, kZ), frame);
            it.add(block(foot + Vec3(0, 2.5f, s * 66), {46, 5, 7}, 0.6f), frame);
        }
        for (int shelf = 0; shelf < 2; ++shelf) {
            // The lower shelf is at 34 with full size, the upper at 74 with three quarters of it,
            // which scales the dumbbells and their height over the shelf alike.
            const float y = 34 + 40.0f * float(shelf), size = 1 - 0.25f * float(shelf);
            it.add(block({}, {32, 2, 138}, 0.4f).turned(kZ, 12).moved(foot + Vec3(0, y, 0)), frame);
            for (int i = 0; i < 6; ++i) {
                // Six places from -57 to 57, evenly along the shelf.
                const Vec3 middle = foot + Vec3(0, y + 9 * size, -57 + 22.8f * float(i));
                // The radius grows along the shelf: 6.4 to 8.9 below, 4.8 to about 6.7 above.
                const float r = (6.4f + 0.5f * float(i)) * size;
                it.add(rod(middle - kX * 14.0f * size, middle + kX * 14.0f * size, 1.5f, 6), chrome, 0.6f);
                // The heads have six sides. The first and fourth pairs are iron, the others
                // rubber.
                for (float s : {-1.0f, 1.0f})
                    it.add(rod(middle + kX * (s * 6 * size), middle + kX * (s * 15 * size), r, 6, 0.8f),
                           i % 3 ? rubber : iron, 0.7f);
            }
        }
    }
    void bicycle(Vec3 foot) {
        auto p = [&](float x, float y, float z) { return foot + Vec3(x, y, z); };
        for (float x : {-46.0f, 46.0f}) it.add(block(p(x, 4, 0), {8, 6, 52}, 2), frame);
        it.add(beam(p(-46, 7, 0), p(46, 7, 0), 8, 6, kZ), frame);
        it.add(rod(p(-24, 34, -4), p(-24, 34, 4), 26, 26, 1.5f), iron);
        // Thicker than the wheel by 1.5 on each side, so it shows on both faces instead of lying
        // in them.
        it.add(rod(p(-24, 34, -5.5f), p(-24, 34, 5.5f), 18, 20, 1), yellow, 0.7f);
        it.add(beam(p(-12, 14, 0), p(20, 88, 0), 6, 6, kZ), frame);
        it.add(beam(p(-4, 34, 0), p(-36, 104, 0), 6, 6, kZ), frame);
        it.add(cushion(p(22, 92, 0), {27, 8, 22}, 3.5f, 1), rubber);
        it.add(
            bent_pipe({p(-26, 110, -21), p(-46, 108, -19), p(-40, 104, 0), p(-46, 108, 19), p(-26, 110, 21)},
                      1.7f, 5, 7),
            rubber, 0.7f);
        it.add(block({}, {3, 14, 20}, 1).turned(kZ, 30).moved(p(-42, 117, 0)), screen);
        for (float s : {-1.0f, 1.0f}) {
            // The sign turns the cranks opposite ways: one pedal ends at height 20, the other at
            // 44, and both swing around the same middle at 32.
            it.add(beam(p(-2, 32, s * 9), p(-2 - s * 12, 32 - s * 12, s * 9), 3, 2, kZ), chrome, 0.6f);
            it.add(block(p(-2 - s * 12, 32 - s * 12, s * 15), {9, 2.4f, 10}, 0.5f), rubber, 0.6f);
        }
    }
};

// Treadmills and rack go to the left, bench, dumbbells and bicycle to the right. Between about x
// -58 and 32 nothing stands but the low frame at the back; keep that strip free when moving
// things.
Bytes make_gym() {
    Gym g;
    g.treadmill({-144, 0, 44}), g.treadmill({-144, 0, 150});
    g.rack({-156, 0, -142});
    g.bench({130, 0, -118}), g.dumbbells({204, 0, 30}), g.bicycle({150, 0, 168});
    // The second mat lies 1.6 higher, which is one mat's thickness, and a little out of line, so
    // the two read as a stack.
    for (Vec3 at : {Vec3(110, 0.8f, 34), Vec3(110, 2.4f, 36)})
        g.it.add(block(at, {62, 1.6f, 150}, 0.6f), g.blue);
    g.it.add(ball({62, 31, -180}, {30, 30, 30}, 18), g.blue);
    // Mirrors hang on the wall behind: their frame gives the room its back.
    g.it.add(block({0, 2.5f, -208}, {460, 5, 4}, 0.5f), g.frame, 0.4f);
    return g.it.file();
}
const Asset gym(prop("pacote2/academia"), make_gym);

Bytes make_guitar() {
    Thing it("violao", {0.38f, 1, 0.12f});
    it.image = 512;
    it.wear = 0.003f;
    const Finish spruce = timber({{0.5f, 0.3f, 0.11f}, {0.36f, 0.19f, 0.06f}, kY, 0, 0.9f, 0.5f}, 1171),
                 mahogany = timber({{0.16f, 0.05f, 0.022f}, {0.07f, 0.02f, 0.01f}, kY, 0, 0.95f}, 1172);
    // Faces that look forward within about 45 degrees take the spruce, the sides and back the
    // mahogany, so one solid carries both woods.
    const int body = it.finish(
                  marked(mahogany, spruce, [](const Spot&s) { return s.normal.z > 0.7f ? 1.0f : 0.0f; })),
              neck = it.finish(timber({{0.2f, 0.09f, 0.04f}, {0.1f, 0.04f, 0.02f}, kY, 0, 0.8f}, 1173)),
              ebony =
                  it.finish(timber({{0.03f, 0.022f, 0.018f}, {0.014f, 0.01f, 0.008f}, kY, 0, 0.6f}, 1174)),
              bone = it.finish(moulded({0.62f, 0.56f, 0.42f}, 0.4f, 0.3f, 1175)),
              wire = it.finish(metal({0.5f, 0.45f, 0.35f}, 0.3f));
    // The points go up the right side and down the left as its mirror image. Change both halves
    // together, or the body becomes lopsided. The waist is at height 31.
    Outline shape;
    for (Vec3 p : curve({{0, 0, 0},
                         {13, 2.5f, 0},
                         {19, 12, 0},
                         {16, 23, 0},
                         {11.8f, 31, 0},
                         {13.6f, 40, 0},
                         {10, 47.5f, 0},
                         {0, 49.5f, 0},
                         {-10, 47.5f, 0},
                         {-13.6f, 40, 0},
                         {-11.8f, 31, 0},
                         {-16, 23, 0},
                         {-19, 12, 0},
                         {-13, 2.5f, 0}},
                        4, true))
        shape.push_back({p.x, p.y});
    // The front lies at z 4.6; what is set on it starts at 4.5, a little inside, so no gap shows.
    it.add(extrude(shape, -5, 4.6f, 0.4f), body);
    // The hole is not cut: a dark disc stands 0.15 above the top in its stead.
    it.add(extrude(circle({0, 33}, 5, 20), 4.5f, 4.75f), ebony);  // the sound hole and its rosette
    it.add(extrude(circle({0, 33}, 6.2f, 24), 4.5f, 4.7f, 0, {circle({0, 33}, 5.4f, 24)}), neck);
    it.add(block({0, 14, 5.1f}, {15, 2.6f, 1}, 0.3f), ebony),
        it.add(block({0, 14.6f, 5.8f}, {8, 0.4f, 0.6f}), bone);
    // The fingerboard's underside and the neck's front meet at z 4.5, and both narrow toward the
    // head.
    it.add(extrude(outline({{-2.9f, 34}, {2.9f, 34}, {2.4f, 82}, {-2.4f, 82}}), 4.5f, 5.4f, 0.15f), ebony);
    it.add(extrude(outline({{-2.8f, 46}, {2.8f, 46}, {2.3f, 82}, {-2.3f, 82}}), 2.6f, 4.5f, 0.7f), neck);
    for (int i = 0; i < 14; ++i) {
        // Each fret shortens the string by a twelfth root of two. From the nut at 82 with a length
        // of 67, fret 12 falls halfway, at 48.5. The first, i 0, is the nut itself, in bone.
        const float y = 82 - 67 * (1 - float(exact::pow(2, -i / 12.0)));
        it.add(block({0, y, 5.5f}, {4.8f, 0.16f, 0.16f}), i ? wire : bone, 0.5f);
    }
    // The head tilts back by 9 degrees around the point where it meets the neck, so the joint
    // stays closed.
    it.add(extrude(outline({{-2.5f, 82},
                            {2.5f, 82},
                            {3.7f, 86},
                            {3.4f, 99, 0.6f},
                            {0, 100, 0.6f},
                            {-3.4f, 99, 0.6f},
                            {-3.7f, 86}}),
                   2.6f, 4.5f, 0.2f)
               .turned(kX, -9, {0, 82, 4}),
           neck);
    for (int i = 0; i < 3; ++i)
        for (float s : {-1.0f, 1.0f}) {
            // Three pegs on each side, at 87.5, 91.5 and 95.5. Their depth falls by 0.15 for each
            // unit of height to follow the tilted head: at 95.5 it is about 1.6. Change the tilt
            // and this slope together.
            const float y = 87.5f + 4 * float(i);
            it.add(rod({s * 3, y, 3.6f - 0.15f * (y - 82)}, {s * 5.6f, y, 3.6f - 0.15f * (y - 82)}, 0.35f, 6),
                   wire, 0.6f);
            it.add(ball({s * 6, y, 3.6f - 0.15f * (y - 82)}, {0.9f, 1.1f, 0.5f}, 8), bone, 0.7f);
        }
    for (int i = 0; i < 6; ++i) {
        // The strings lie wider apart at the bridge than at the nut, where they span -1.9 to 1.9.
        // They get thinner from left to right, 0.13 to 0.07 in radius, and pass above the frets,
        // whose tops are at 5.58.
        const float a = -2.5f + float(i), b = -1.9f + 0.76f * float(i);
        it.add(rod({a * 0.95f, 14, 6}, {b, 82, 5.8f}, 0.07f + 0.012f * float(5 - i), 3), wire, 0.4f);
    }
    return it.file();
}
const Asset guitar(prop("sf/violao"), make_guitar);

}  // namespace
}  // namespace standin
