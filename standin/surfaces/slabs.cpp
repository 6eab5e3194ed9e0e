/*
 * Paints stone floors by finding, for each pixel, its row and then the slab in that row, and
 * keeping the result in four sheets which the height, colour and roughness passes read. The
 * central one is inside, the signed distance in metres to the slab's worn edge: above zero on
 * stone, below zero in the joint. Later blends of slab and joint are ramps over it. Chance comes
 * from hashes of wrapped row and slab numbers, so that the picture repeats.
 */
#include "standin/textures/surface_set.h"

// Floors of large slabs in rows, each slab with its own tone and lean.
namespace standin {
namespace {

constexpr int kSide = SurfaceMaps::kSide;

struct Slabs {
    // Values from seed to seed + 9 are used, so two floors need seeds at least 10 apart to share
    // none.
    uint32_t seed;
    int rows, per_row;
    float joint;      // [m]
    float worn;       // how far edges are rounded and chipped
    Vec3 pale, dark;  // colours, linear
    Vec3 between;     // of the joints
    // 0 leaves out both the green in the joints and the tint on the stone.
    float moss = 0;
};

void lay_slabs(SurfaceMaps& m, const Slabs& s) {
    TileNoise bend{s.seed, 6, 6, 3}, chips{s.seed + 1, 70, 70, 4, 0.62f}, face{s.seed + 2, 60, 60, 5, 0.62f},
        cloud{s.seed + 3, 8, 8, 5, 0.6f}, dirt{s.seed + 4, 14, 14, 5, 0.64f},
        grit{s.seed + 5, 180, 180, 2, 0.7f}, split{s.seed + 6, 7, 7, 5, 0.5f};
    Grain grain{s.seed + 7, kSide, 0.3f};
    Sheet inside(kSide), tone(kSide), lean(kSide), crack(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            const float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            // No joint at the picture's edge.
            const float row = (v + 0.0015f * bend.at(u, v)) * float(s.rows) + 0.4f;
            // r can pass the last row and has to wrap. With 6 rows and bend at zero, v = 0.95
            // gives 5.7 + 0.4 = 6.1, so r = 6 and row_id = 0, the row at the top. Distances keep
            // using the unwrapped r.
            const int r = int(std::floor(row));
            const auto row_id = uint32_t(pos_mod(r, s.rows));
            // Joints of neighbouring rows never meet; slabs are of different widths.
            auto end = [&](int i) {
                return float(i) +
                       0.5f * (unit(scramble(uint32_t(pos_mod(i, s.per_row)), row_id, s.seed + 8)) - 0.5f);
            };
            const float column =
                u * float(s.per_row) + (row_id % 2 ? 0.5f : 0.0f) + 0.2f * unit(scramble(row_id, 1, s.seed));
            // An end strays by at most 0.25 from its whole number, so floor is wrong by one slab
            // at most. If end(2) is 2.2, a column of 2.1 starts as c = 2 and steps back to 1.
            int c = int(std::floor(column));
            if (column < end(c))
                --c;
            else if (column >= end(c + 1))
                ++c;
            // Multiples of this id serve below as further draws for the same slab.
            const uint32_t id = scramble(uint32_t(pos_mod(c, s.per_row)), row_id, s.seed + 9);
            const float wide = m.metres / float(s.per_row), high = m.metres / float(s.rows);
            const float to_side = std::min(column - end(c), end(c + 1) - column) * wide,
                        to_end = std::min(row - float(r), float(r + 1) - row) * high;
            const float chipped = s.worn * 0.02f * ramp(0.1f, 0.6f, chips.at(u, v));
            // For the street, 20 mm from a joint's middle gives 0.02 - 0.008 = 0.012; full
            // chipping takes another 0.5 * 0.02 = 0.01 and leaves 2 mm of stone.
            inside.at(x, y) = std::min(to_side, to_end) - s.joint / 2 - chipped;
            tone.at(x, y) = unit(id);
            // Two tilts of at most 0.25 each, so a corner moves by up to 0.5 * 7 = 3.5 mm in the
            // height below. The divisor is at least half a slab and cannot reach zero.
            lean.at(x, y) = ((column - end(c)) / (end(c + 1) - end(c)) - 0.5f) * (unit(id * 7) - 0.5f) +
                            (row - float(r) - 0.5f) * (unit(id * 11) - 0.5f);
            // Cracks follow the lines where split passes zero. That noise runs on under the
            // neighbours, but a slab shows it by its own draw, so a crack can end at a joint.
            if (unit(id * 13) < 0.22f) crack.at(x, y) = ramp(0.014f, 0.003f, std::fabs(split.at(u, v)));
        }
    });
    m.height.fill([&](float u, float v) { return 0.0014f * face.at(u, v) + 0.0004f * grit.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        const float round = ramp(-0.001f, 0.004f + 0.02f * s.worn, inside.at(x, y));
        const float slab = 0.012f * round + 0.007f * lean.at(x, y) + h - 0.004f * crack.at(x, y);
        return lerp(0.3f * h, slab, ramp(-0.002f, 0.004f, inside.at(x, y))) + 0.0003f * grain.at(x, y);
    });
    m.find_open(0.9f);
    m.paint([&](float u, float v, int x, int y) {
        const float t = tone.at(x, y);
        // Adding the tone to u reads the clouds elsewhere for each slab, so they break off at the
        // joints.
        Vec3 c = lerp(s.dark, s.pale, t) * (1 + 0.2f * cloud.at(u + t, v) + 0.22f * face.at(u, v) +
                                            0.12f * grit.at(u, v) + 0.1f * grain.at(x, y));
        c *= 1 - 0.45f * crack.at(x, y) - 0.14f * ramp(0.0f, 0.5f, dirt.at(u, v));
        const Vec3 green{0.08f, 0.09f, 0.03f};
        // Swapping u and v gets a second pattern out of dirt, so moss does not simply repeat the
        // dark patches.
        Vec3 joint =
            lerp(s.between, green, s.moss * ramp(-0.1f, 0.4f, dirt.at(v, u))) * (1 + 0.3f * grit.at(u, v));
        c = lerp(c, c * Vec3(0.8f, 0.86f, 0.62f), s.moss * ramp(0.12f, 0.5f, dirt.at(v, u)));
        return lerp(joint, c, ramp(-0.001f, 0.005f, inside.at(x, y))) * lerp(0.45f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.74f + 0.1f * dirt.at(u, v) + 0.06f * face.at(u, v); });
    m.roughness.change(
        [&](float r, int x, int y) { return lerp(0.95f, r, ramp(0, 0.006f, inside.at(x, y))); });
}

void street_slabs(SurfaceMaps& m) {
    lay_slabs(m, {991,
                  6,
                  5,
                  0.016f,
                  0.5f,
                  {0.165f, 0.155f, 0.14f},
                  {0.115f, 0.108f, 0.1f},
                  {0.05f, 0.047f, 0.042f},
                  0.35f});
}
void hall_slabs(SurfaceMaps& m) {
    // moss is not given and stays 0, so the joints keep their own colour.
    lay_slabs(
        m, {1011, 8, 6, 0.01f, 0.9f, {0.35f, 0.33f, 0.31f}, {0.25f, 0.24f, 0.225f}, {0.15f, 0.14f, 0.125f}});
}

const SurfaceSet street("piso_lajes", 5, {14.0f, 13.0f, 12.0f}, street_slabs);
const SurfaceSet hall("piso_castelo", 6, {29.9f, 28.4f, 27.0f}, hall_slabs);

}  // namespace
}  // namespace standin
