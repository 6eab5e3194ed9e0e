// Shipping containers of four owners.
#include "standin/scenery/thing.h"

namespace standin {
namespace {

// Centimetres: width along x, height along y, length along z. They repeat the size in metres given
// to the Thing.
constexpr float kW = 244, kH = 259, kL = 606;

// One container takes the seeds from `seed` to `seed` + 4, so owners must differ by at least 5 to
// share none.
struct Owner {
    const char* file;
    Vec3 color, letters;
    const char *name, *number;
    float rust;
    uint32_t seed;
};

Bytes make_container(const Owner& o) {
    Thing it(o.file, {2.44f, 2.59f, 6.06f});
    it.image = 1536;
    it.wear = 0.03f;
    it.reach = 0.35f;
    Coat coat{.color = o.color, .gloss = 0.35f, .rust = o.rust, .chips = 0.55f};
    Age age{.dirt = 0.45f, .splash = 0.7f, .streaks = 0.75f};
    Finish skin = coated(coat, o.seed);
    Finish side = written(skin, o.letters, o.name, facing({1, 0, 0}, {kW / 2, 172, 30}), 62, 0.3f);
    side = written(side, o.letters, o.number, facing({1, 0, 0}, {kW / 2, 224, -205}), 15, 0.25f);
    int panel = it.finish(aged(side, age, o.seed + 1));
    Finish front = written(skin, o.letters, o.number, facing({0, 0, 1}, {62, 214, kL / 2}), 11, 0.25f);
    // Three lines, 11 cm apart, at heights 194, 183 and 172, below the number at 214.
    for (int i = 0; i < 3; ++i)
        front = written(front, o.letters,
                        i == 0   ? "MAX 30480"
                        : i == 1 ? "TARA 2230"
                                 : "NET 28250",
                        facing({0, 0, 1}, {62, 194 - 11.0f * float(i), kL / 2}), 6.5f, 0.25f);
    int doors = it.finish(aged(front, age, o.seed + 2));
    // Changes the coat after the skin was made from it, so just the frame gets the darker, rustier
    // paint. With rust 0.4 it becomes 0.6; the minimum holds it at 1.
    coat.rust = std::min(1.0f, o.rust + 0.2f), coat.chips = 0.8f, coat.color *= 0.8f;
    int frame = it.finish(aged(coated(coat, o.seed + 3), age, o.seed + 3));
    int steel = it.finish(aged(zinc(o.seed + 4), age, o.seed + 4));
    int rubber = it.finish(black_rubber());

    // Long sides in one, then the closed end; the ribs stay inside the frame.
    it.copies({facing({1, 0, 0}, {kW / 2 - 5, 15, 0}), facing({-1, 0, 0}, {-kW / 2 + 5, 15, 0})},
              ribbed_sheet(kL - 26, kH - 26, 27.5f, 3.6f, 0.26f, 0.24f), panel);
    it.add(ribbed_sheet(kW - 24, kH - 26, 24, 3.6f, 0.26f, 0.24f)
               .placed(facing({0, 0, -1}, {0, 15, -kL / 2 + 5})),
           panel, 0.8f);
    // The matrix is given by columns and lays the sheet flat: its length goes along z, its height
    // along x, and its face looks up. A sheet's height starts at its origin, so it runs from x
    // -115 over 230 cm to 115.
    it.add(ribbed_sheet(kL - 20, kW - 14, 42, 1.6f, 0.5f, 0.12f)
               .placed({Mat3(0, 0, 1, 1, 0, 0, 0, 1, 0), Vec3(-kW / 2 + 7, kH - 5.5f, 0)}),
           panel, 0.6f);
    it.add(pane({0, 10, 0}, {kW - 14, kL - 14}, {0, -1, 0}), frame, 0.25f);
    // Posts, rails and the cast corners by which they are lifted.
    it.copies(corners(kW / 2 - 7.5f, kL / 2 - 7.5f, 0), block({0, kH / 2, 0}, {13, kH - 24, 13}, 1), frame,
              0.8f);
    // Pockets are cut into the +z face and, by the quarter turn, the +x face. They start at 5
    // inside the block, so they are 3.9 and 3.1 cm deep and do not go through.
    Solid casting = cut(cut(block({0, 6, 0}, {16.2f, 12, 17.8f}, 0.6f),
                            extrude(rounded_rect({-0.5f, 6}, {5.5f, 7.5f}, 2.6f, 45), 5, 20)),
                        extrude(rounded_rect({0, 6}, {7, 5.5f}, 2.6f, 45), 5, 20).turned({0, 1, 0}, 90));
    // The offsets are half the casting's size, so its faces lie exactly on the outer measures, 1
    // cm proud of the posts.
    it.copies(corners(kW / 2 - 8.1f, kL / 2 - 8.9f, 0), casting, frame, 0.8f);
    it.copies(corners(kW / 2 - 8.1f, kL / 2 - 8.9f, kH - 12), casting, frame, 0.8f);
    for (float y : {8.0f, kH - 6.5f}) {
        // The test picks out the lower rail, at y 8, which is 13 high; the upper one is 8. End
        // rails are 2 higher.
        float high = y < 50 ? 13 : 8;
        it.copies({at({kW / 2 - 4, y, 0}), mirrored_at({-kW / 2 + 4, y, 0})},
                  block({}, {6, high, kL - 32}, 0.6f), frame, 0.5f);
        it.copies({at({0, y, kL / 2 - 5}), mirrored_at({0, y, -kL / 2 + 5}, 2)},
                  block({}, {kW - 30, high + 2, 7}, 0.6f), frame, 0.6f);
    }
    // Two doors with their bars, handles and hinges.
    for (float x : {-1.0f, 1.0f}) {
        // The inner edges are 0.7 from the middle. The rubber strip, 1.8 wide, covers the gap of
        // 1.4 between the doors.
        Solid door = block({x * 53.7f, kH / 2 + 1, kL / 2 - 6}, {106, kH - 29, 4});
        for (float y : {62.0f, 130.0f, 198.0f})
            door.add(
                extrude(rounded_rect({x * 53.7f, y}, {84, 50}, 3, 90), kL / 2 - 4.2f, kL / 2 - 2.8f, 1.2f));
        it.add(door, doors, 1.3f);
    }
    it.add(block({0, kH / 2 + 1, kL / 2 - 4.6f}, {1.8f, kH - 30, 3}), rubber, 0.5f);
    // Built once about x 0 with its handle towards +x. On the left door the handles point to the
    // middle, and mirroring does the same on the right. The inner ones reach from 24 to 4, short
    // of the gap.
    Solid bar = rod({0, 9, 0}, {0, kH - 8, 0}, 1.5f, 8);
    for (float y : {12.0f, 70.0f, 190.0f, kH - 12}) bar.add(block({0, y, -0.6f}, {7, 5, 3.4f}, 0.4f));
    bar.add(block({9, 104, 1.4f}, {22, 3.2f, 1}, 0.3f))
        .add(block({0, 104, 0.4f}, {5, 6, 3.4f}, 0.4f))
        .add(block({17, 104, 0}, {3, 9, 2.6f}, 0.4f));
    std::vector<Transform> bars;
    for (float x : {-86.0f, -24.0f})
        bars.push_back(at({x, 0, kL / 2 - 1.9f})), bars.push_back(mirrored_at({-x, 0, kL / 2 - 1.9f}));
    it.copies(bars, bar, steel, 1.3f);
    Solid hinges;
    for (float y : {32.0f, 95.0f, 164.0f, 226.0f}) hinges.add(block({0, y, 0}, {9, 12, 2.4f}, 0.5f));
    it.copies({at({108, 0, kL / 2 - 3}), mirrored_at({-108, 0, kL / 2 - 3})}, hinges, frame);
    return it.file();
}

const Owner kOwners[] = {
    {"conteiner_a", {0.3f, 0.035f, 0.022f}, {0.62f, 0.58f, 0.52f}, "NORTAMAR", "NRTU 482061 7", 0.4f, 201},
    {"conteiner_b", {0.022f, 0.075f, 0.17f}, {0.62f, 0.62f, 0.6f}, "LINHA SUL", "LSLU 130774 2", 0.35f, 221},
    {"conteiner_c", {0.03f, 0.11f, 0.06f}, {0.6f, 0.58f, 0.45f}, "VERDE LOG", "VDLU 905518 3", 0.45f, 241},
    {"conteiner_d", {0.42f, 0.21f, 0.03f}, {0.05f, 0.045f, 0.04f}, "CARGA RIO", "CGRU 271960 5", 0.5f, 261}};
// An Asset's maker takes no arguments, so a lambda picks the owner. A new owner needs a row above
// and a line here.
const Asset a(prop("sf/conteiner_a"), [] { return make_container(kOwners[0]); });
const Asset b(prop("sf/conteiner_b"), [] { return make_container(kOwners[1]); });
const Asset c(prop("sf/conteiner_c"), [] { return make_container(kOwners[2]); });
const Asset d(prop("sf/conteiner_d"), [] { return make_container(kOwners[3]); });

}  // namespace
}  // namespace standin
