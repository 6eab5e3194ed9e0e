/*
 * Makes walls, paving, a roof and a floor out of separate pieces. Each function works out which
 * brick, stone or tile a pixel belongs to and draws that piece's shape and colour from a random
 * id. In the walls and floors the depth within the piece goes into a sheet called inside, which
 * blends piece with joint in height and colour alike; the roof looks its tile up anew for both.
 * Height comes before find_open, and find_open before the paint, which reads m.open.
 */
#include "standin/textures/surface_set.h"

namespace standin {
namespace {

constexpr int kSide = SurfaceMaps::kSide;

constexpr float kMetres = 2.4f;
// kCourses has to be even. Every other course is shifted by half a brick, and with an odd number
// two courses shifted alike would meet at the tile's edge.
constexpr int kCourses = 32, kAcross = 10;  // 75 mm and 240 mm with their joints
constexpr float kJoint = 0.011f;            // metres

struct Brick {
    uint32_t id;
    Vec2 at;    // metres from its middle, x to the right, y down
    Vec2 half;  // metres, to the middle of the joints
};

Brick brick_at(float u, float v) {
    float row = v * kCourses;
    int course = int(std::floor(row));
    float x = u * kAcross + (course % 2 ? 0.5f : 0.0f);
    int i = int(std::floor(x));
    // Wrapping the column gives both ends of a cut brick one id: in course 1, u = 0.97 gives x =
    // 10.2 and column 10, which wraps to the column 0 found at u = 0.02.
    uint32_t id = scramble(uint32_t(pos_mod(i, kAcross)), uint32_t(pos_mod(course, kCourses)), 81);
    Vec2 half{kMetres / kAcross / 2, kMetres / kCourses / 2};
    return {id, {(x - float(i) - 0.5f) * 2 * half.x, (row - float(course) - 0.5f) * 2 * half.y}, half};
}

void bricks(SurfaceMaps& m) {
    TileNoise bend{41, 40, 40, 4, 0.6f}, bend2{42, 40, 40, 4, 0.6f}, chips{43, 90, 90, 4, 0.6f};
    TileNoise face{44, 130, 160, 4, 0.65f}, mortar{45, 120, 120, 3, 0.7f}, soot{46, 9, 9, 5, 0.6f};
    TileNoise bloom{47, 14, 14, 6, 0.62f}, lost{48, 22, 22, 4, 0.6f}, blotch{49, 60, 60, 4, 0.6f};
    TileNoise runs{50, 50, 6, 4, 0.6f};
    Grain grain{51, kSide, 0.3f};
    TileCells pits{52, 190, 190};

    Sheet inside(kSide), pitted(kSide);  // 1 on a brick, 0 in a joint
    inside.fill([&](float u, float v) {
        Brick b = brick_at(u, v);
        Vec2 p = b.at + 0.0028f * Vec2(bend.at(u, v), bend2.at(u, v));
        // Each trait takes the id times another odd number, so that place, tilt, height and colour
        // vary apart from one another; using a factor twice would tie two of them together.
        p += 0.002f * Vec2(unit(b.id * 3) - 0.5f, unit(b.id * 5) - 0.5f);
        p.y += p.x * 0.016f * (unit(b.id * 7) - 0.5f);  // laid a little askew
        Vec2 half = b.half - Vec2(kJoint / 2);
        float round = 0.005f;
        // q is 0 in the core of the brick, which is its face less the corner radius. Outside the
        // core the length of q is the distance from it, and this rounds the corners.
        Vec2 q = glm::max(glm::abs(p) - half + round, Vec2(0));
        float to_edge = round - std::sqrt(q.x * q.x + q.y * q.y);
        // In the core the formula above would stay at 0.005, so the distance to the nearest side
        // takes over; the two agree where they meet.
        if (q.x == 0 && q.y == 0)
            to_edge = round + std::min(half.x - round - std::fabs(p.x), half.y - round - std::fabs(p.y));
        // Only noise above 0.12 bites; at 0.62 it takes 6 mm off the edge.
        float chipped = 0.006f * std::max(0.0f, chips.at(u, v) - 0.12f) / 0.5f;
        return ramp(-0.0004f, 0.0032f, to_edge - chipped);
    });
    pitted.fill([&](float u, float v) {
        TileCells::Hit p = pits.at(u, v);
        return unit(p.id) < 0.12f ? ramp(0.4f, 0.1f, p.first) : 0.0f;
    });
    // The old height is ignored and replaced. change is used because it hands over x and y, which
    // the sheets need.
    m.height.change([&](float, int x, int y) {
        float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
        Brick b = brick_at(u, v);
        float lean = b.at.x * 0.018f * (unit(b.id * 11) - 0.5f) + b.at.y * 0.05f * (unit(b.id * 13) - 0.5f);
        float brick = 0.0016f * unit(b.id * 17) + lean + 0.0011f * face.at(u, v) - 0.0026f * pitted.at(x, y);
        float joint = -0.0042f + 0.0012f * mortar.at(u, v) - 0.003f * ramp(0.2f, 0.45f, lost.at(u, v));
        return lerp(joint, brick, inside.at(x, y)) + 0.0005f * grain.at(x, y);
    });
    m.find_open(0.9f);

    m.paint([&](float u, float v, int x, int y) {
        Brick b = brick_at(u, v);
        float fire = unit(b.id * 19);  // burnt hard and dark, or soft and pale
        Vec3 c = lerp(Vec3(0.40f, 0.17f, 0.09f), Vec3(0.27f, 0.105f, 0.065f), fire);
        c = lerp(c, Vec3(0.185f, 0.088f, 0.066f), ramp(0.8f, 1.0f, unit(b.id * 23)) * 0.8f);
        c *= 0.92f + 0.16f * unit(b.id * 29);
        c *= 1 + 0.28f * blotch.at(u, v) + 0.24f * face.at(u, v) + 0.13f * grain.at(x, y);
        c *= 1 - 0.4f * pitted.at(x, y);
        Vec3 lime = Vec3(0.36f, 0.32f, 0.26f) *
                    (1 + 0.35f * mortar.at(u, v) + 0.12f * grain.at(x, y) + 0.3f * soot.at(u, v));
        c = lerp(lime, c, inside.at(x, y));
        // The bloom comes after bricks and joints are mixed, so it crosses both. It thins out
        // where face strays far from 0.
        float white = ramp(0.12f, 0.5f, bloom.at(u, v)) * ramp(0.9f, 0.2f, std::fabs(face.at(u, v)));
        c = lerp(c, Vec3(0.45f, 0.40f, 0.35f), 0.3f * white);
        c *= 1 + 0.22f * soot.at(u, v) - 0.16f * ramp(0.0f, 0.5f, runs.at(u, v));
        return c * lerp(0.42f, 1.0f, m.open.at(x, y));
    });
    m.roughness.change([&](float, int x, int y) { return lerp(0.95f, 0.84f, inside.at(x, y)); });
}

// Fieldstones as they came, bedded in sandy mortar.
void fieldstones(SurfaceMaps& m) {
    TileNoise bend{701, 9, 9, 4, 0.6f}, bend2{702, 9, 9, 4, 0.6f}, face{703, 24, 24, 6, 0.6f},
        mortar{704, 90, 90, 4, 0.7f};
    TileNoise lichen_at{705, 18, 18, 6, 0.66f}, soot{706, 10, 10, 5, 0.6f}, vein{707, 30, 46, 4, 0.6f};
    TileCells stones{708, 8, 13, 0.82f};
    Grain grain{709, kSide, 0.3f};
    // Here inside is a raw depth that also runs below 0, not a share from 0 to 1; the ramps
    // further down turn it into one.
    Sheet inside(kSide), tone(kSide), lean(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            TileCells::Hit s = stones.at(u + 0.016f * bend.at(u, v), v + 0.011f * bend2.at(u, v));
            // Corners that lie far from the stone's middle are knocked off.
            inside.at(x, y) =
                s.border - 0.035f - 0.3f * std::max(0.0f, s.first - 0.5f) + 0.03f * face.at(u, v);
            tone.at(x, y) = unit(s.id);
            lean.at(x, y) = s.offset.x * (unit(s.id * 3) - 0.5f) + s.offset.y * (unit(s.id * 5) - 0.5f);
        }
    });
    m.height.fill([&](float u, float v) { return 0.003f * face.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide, in = inside.at(x, y);
        // Rises fast at the edge and is flat from 0.2 inwards: in = 0.1 gives 0.75. Clamping holds
        // it at 0 outside the stone.
        float round = 1 - clamp01(1 - in / 0.2f) * clamp01(1 - in / 0.2f);
        float stone = -0.004f + 0.024f * round + 0.012f * lean.at(x, y) + 0.008f * tone.at(x, y) + 2 * h;
        float joint = 0.0016f * mortar.at(u, v) + 0.001f;
        // The paint uses the same ramp, so the colour changes where the height does.
        return lerp(joint, stone, ramp(-0.01f, 0.03f, in)) + 0.0006f * grain.at(x, y);
    });
    m.find_open(0.8f);
    m.paint([&](float u, float v, int x, int y) {
        float t = tone.at(x, y);
        Vec3 c = t < 0.5f ? lerp(Vec3(0.27f, 0.19f, 0.115f), Vec3(0.22f, 0.175f, 0.125f), t * 2)
                          : lerp(Vec3(0.22f, 0.175f, 0.125f), Vec3(0.31f, 0.205f, 0.11f), t * 2 - 1);
        // The sheet keeps the tone but not the id, so a second random number is made from the
        // tone's own bits; brightness then does not simply follow the hue.
        c *= 0.82f + 0.36f * unit(uint32_t(t * 0x1p24f) * 0x9e3779b1u);
        c *= 1 + 0.35f * face.at(u, v) + 0.2f * vein.at(u, v) + 0.12f * grain.at(x, y);
        Vec3 lime = Vec3(0.30f, 0.235f, 0.16f) * (1 + 0.3f * mortar.at(u, v) + 0.12f * grain.at(x, y));
        c = lerp(lime, c, ramp(-0.01f, 0.03f, inside.at(x, y)));
        float lichen = ramp(0.16f, 0.45f, lichen_at.at(u, v));
        c = lerp(c, Vec3(0.25f, 0.235f, 0.16f), 0.35f * lichen);
        return c * (1 + 0.15f * soot.at(u, v)) * lerp(0.3f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.88f + 0.08f * face.at(u, v); });
}

// Split stones of a hand's breadth in wavy rows, worn round, with sand and some green between them.
void cobbles(SurfaceMaps& m) {
    TileNoise bend{721, 5, 5, 3}, bend2{722, 5, 5, 3}, edge{723, 60, 60, 4, 0.6f},
        face{724, 80, 80, 4, 0.65f}, sand{725, 150, 150, 3, 0.7f};
    TileNoise green_at{726, 9, 9, 5, 0.62f}, dirt{727, 12, 12, 5, 0.62f};
    Grain grain{728, kSide, 0.3f};
    constexpr int kRows = 28, kPerRow = 26;
    Sheet inside(kSide), tone(kSide), lean(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            float row = (v + 0.012f * bend.at(u, v)) * kRows;
            int r = int(std::floor(row));
            uint32_t row_id = uint32_t(pos_mod(r, kRows));
            // A joint moves by at most 0.21 either way, so neighbours keep their order and a stone
            // is 0.58 to 1.42 columns wide.
            auto joint = [&](int i) {
                return float(i) + 0.42f * (unit(scramble(uint32_t(pos_mod(i, kPerRow)), row_id, 729)) - 0.5f);
            };
            // Each row gets a random start of its own, so that joints do not line up from row to
            // row.
            float column = (u + 0.008f * bend2.at(u, v)) * kPerRow + unit(scramble(row_id, 1, 730));
            int c = int(std::floor(column));
            // Since joints move by less than half a column, the right stone is at most one away: a
            // column of 4.1 with joint 4 at 4.15 belongs to stone 3.
            if (column < joint(c))
                --c;
            else if (column >= joint(c + 1))
                ++c;
            float wide = joint(c + 1) - joint(c), px = (column - joint(c)) / wide - 0.5f,
                  py = row - float(r) - 0.5f;
            uint32_t id = scramble(uint32_t(pos_mod(c, kPerRow)), row_id, 731);
            Vec2 half = Vec2(wide * 0.5f, 0.5f) - 0.012f - 0.035f * Vec2(unit(id * 3), unit(id * 5));
            Vec2 q = glm::abs(Vec2(px * wide, py)) - half + 0.2f;
            Vec2 out = glm::max(q, Vec2(0));
            // Depth within a box with rounded corners, positive inside. With both parts of q below
            // 0 the last term adds the way further in: -0.1 and -0.2 give 0.3.
            float d = 0.2f - std::sqrt(out.x * out.x + out.y * out.y) - std::min(0.0f, std::max(q.x, q.y));
            inside.at(x, y) = d + 0.05f * edge.at(u, v);
            tone.at(x, y) = unit(id);
            lean.at(x, y) = px * (unit(id * 7) - 0.5f) + py * (unit(id * 11) - 0.5f);
        }
    });
    m.height.fill([&](float u, float v) { return 0.0012f * face.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide, in = inside.at(x, y);
        float slope = clamp01(1 - in / 0.3f);
        float stone = 0.013f * (1 - slope * slope) + 0.007f * lean.at(x, y) + 0.003f * tone.at(x, y) + h;
        float between = 0.002f + 0.001f * sand.at(u, v);
        // max lets the sand cover whatever part of a stone lies lower, so its rim sinks into the
        // joint without a ditch.
        return std::max(between, lerp(-0.002f, stone, ramp(-0.03f, 0.06f, in))) + 0.0004f * grain.at(x, y);
    });
    m.find_open(0.9f);
    m.paint([&](float u, float v, int x, int y) {
        float t = tone.at(x, y);
        Vec3 c = lerp(Vec3(0.31f, 0.285f, 0.245f), Vec3(0.36f, 0.32f, 0.26f), t);
        if (t > 0.82f) c = Vec3(0.27f, 0.255f, 0.235f);
        c *= 0.86f + 0.28f * unit(uint32_t(t * 0x1p24f) * 0x9e3779b1u);
        c *= 1 + 0.25f * face.at(u, v) + 0.13f * grain.at(x, y) + 0.12f * dirt.at(u, v);
        float green = ramp(0.0f, 0.4f, green_at.at(u, v));
        Vec3 joint = lerp(Vec3(0.17f, 0.14f, 0.1f), Vec3(0.1f, 0.11f, 0.045f), 0.7f * green) *
                     (1 + 0.4f * sand.at(u, v));
        // The colour starts to change at 0, the height already at -0.03, so sand seems to lap over
        // the foot of the stones.
        return lerp(joint, c, ramp(0.0f, 0.1f, inside.at(x, y))) * lerp(0.4f, 1.0f, m.open.at(x, y));
    });
    m.roughness.change(
        [&](float, int x, int y) { return lerp(0.95f, 0.72f, ramp(0.05f, 0.3f, inside.at(x, y))); });
}

// Half-round clay tiles. Each row covers the upper end of the one below.
void roof_tiles(SurfaceMaps& m) {
    constexpr int kRows = 8, kColumns = 12;
    TileNoise face{741, 60, 60, 5, 0.62f}, moss_at{742, 12, 12, 6, 0.65f}, burnt{743, 40, 24, 4, 0.6f},
        soot{744, 12, 9, 5, 0.6f};
    Grain grain{746, kSide, 0.3f};
    struct Tile {
        uint32_t id;
        float x, y;  // 0 to 1 across; 0 at the upper end, 1 at the lower edge
        bool cover;  // the round one on top, else the channel between
    };
    auto tile_at = [&](float u, float v) {
        float row = v * kRows + 0.5f, column = u * kColumns + 0.25f;
        int r = int(std::floor(row)), c = int(std::floor(column));
        uint32_t id = scramble(uint32_t(pos_mod(c, kColumns)), uint32_t(pos_mod(r, kRows)), 747);
        float shift = 0.08f * (unit(id * 3) - 0.5f);  // laid by hand
        float y = row - float(r) + shift;
        // The shift can push a point past its row: 1.02 becomes 0.02 in the next row down, with
        // that row's id. Without this y would leave the range from 0 to 1.
        if (y >= 1 || y < 0) {
            r += y >= 1 ? 1 : -1;
            id = scramble(uint32_t(pos_mod(c, kColumns)), uint32_t(pos_mod(r, kRows)), 747);
            y -= std::floor(y);
        }
        float x = column - float(c);
        bool cover = std::fabs(x - 0.5f) < 0.34f;
        return Tile{cover ? id : id * 0x9e3779b1u, x, y, cover};
    };
    m.height.fill([&](float u, float v) {
        Tile t = tile_at(u, v);
        // The arch would reach the ground at 0.36, but the cover ends at 0.34, so its side stops
        // at about 0.018, above the channel's 0.004, and leaves a clear step.
        float across = (t.x - 0.5f) / 0.36f;
        float arch = t.cover ? 0.055f * std::sqrt(std::max(0.0f, 1 - across * across)) : 0.004f;
        // Rising towards the lower edge makes each row end about 0.02 above the start of the next,
        // so it seems to lie on top.
        return arch + 0.02f * t.y + 0.004f * unit(t.id * 5) + 0.0012f * face.at(u, v);
    });
    m.height.change([&](float h, int x, int y) { return h + 0.0004f * grain.at(x, y); });
    m.find_open(0.7f);
    m.paint([&](float u, float v, int x, int y) {
        Tile t = tile_at(u, v);
        Vec3 c = lerp(Vec3(0.36f, 0.098f, 0.03f), Vec3(0.28f, 0.085f, 0.032f), unit(t.id * 7));
        c *= 0.85f + 0.3f * unit(t.id * 11);
        c *= 1 + 0.3f * face.at(u, v) + 0.22f * burnt.at(u, v) + 0.12f * grain.at(x, y);
        c *= 1 - 0.3f * ramp(0.0f, 0.5f, soot.at(u, v)) - (t.cover ? 0.0f : 0.3f);
        // Channels and upper ends turn green first: moss begins at a noise of 0.22 at a cover's
        // lower edge, but already at -0.15 at the upper end of a channel.
        float moss =
            ramp(0.1f, 0.5f, moss_at.at(u, v) + 0.25f * (1 - t.y) + (t.cover ? 0.0f : 0.12f) - 0.12f);
        c = lerp(c, Vec3(0.13f, 0.1f, 0.035f) * (1 + 0.5f * face.at(u, v)), 0.55f * moss);
        return c * lerp(0.22f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.86f + 0.08f * face.at(u, v); });
}

// Stoneware tiles of 25 cm with grey joints; worn in the middle, dirty along the joints.
void floor_tiles(SurfaceMaps& m) {
    // This hides the kAcross of the bricks: 8 tiles on 2 metres make the 25 cm.
    constexpr int kAcross = 8;
    TileNoise glaze{761, 60, 60, 4, 0.62f}, swell{762, 9, 9, 3}, cloud{763, 14, 14, 5, 0.62f},
        dirt{764, 12, 12, 5, 0.65f}, grit{765, 200, 200, 2, 0.7f};
    TileNoise chip{766, 80, 80, 4, 0.65f};
    Grain grain{767, kSide, 0.3f};
    Sheet inside(kSide), tone(kSide), lean(kSide);
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
            // The half shift puts the map's edge in the middle of a tile. The remainder by kAcross
            // then gives both halves one id.
            float a = u * kAcross + 0.5f, b = v * kAcross + 0.5f, px = a - std::floor(a) - 0.5f,
                  py = b - std::floor(b) - 0.5f;
            uint32_t id = scramble(uint32_t(int(a) % kAcross), uint32_t(int(b) % kAcross), 768);
            // Turned into metres with m.metres, so the joints keep their width if the size of the
            // set changes.
            float to_edge = (0.5f - std::max(std::fabs(px), std::fabs(py))) * m.metres / kAcross;
            float chipped = 0.006f * ramp(0.42f, 0.6f, chip.at(u, v));
            inside.at(x, y) = ramp(0.0024f, 0.0046f, to_edge - chipped);
            tone.at(x, y) = unit(id);
            lean.at(x, y) = px * (unit(id * 7) - 0.5f) + py * (unit(id * 11) - 0.5f);
        }
    });
    m.height.fill([&](float u, float v) { return 0.00025f * swell.at(u, v) + 0.0001f * glaze.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        float tile = 0.0019f + 0.0012f * lean.at(x, y) + h;
        return lerp(0.0002f * grain.at(x, y), tile, inside.at(x, y));
    });
    m.find_open(1.2f);
    m.paint([&](float u, float v, int x, int y) {
        float t = tone.at(x, y);
        Vec3 c = Vec3(0.215f, 0.178f, 0.163f) * (0.95f + 0.1f * t);
        // Adding the tile's tone to u gives each tile its own cut of the clouds, so they do not
        // run on across the joints.
        c *= 1 + 0.2f * cloud.at(u + t, v) + 0.12f * glaze.at(u, v) + 0.1f * grit.at(u, v) +
             0.05f * grain.at(x, y);
        Vec3 joint = Vec3(0.12f, 0.108f, 0.095f) * (1 + 0.25f * grit.at(u, v));
        c = lerp(joint, c, inside.at(x, y));
        return c * (1 - 0.16f * ramp(-0.1f, 0.5f, dirt.at(u, v))) * lerp(0.55f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.4f + 0.14f * dirt.at(u, v) + 0.08f * glaze.at(u, v); });
    m.roughness.change([&](float r, int x, int y) { return lerp(0.92f, r, inside.at(x, y)); });
}

const SurfaceSet stone("rustic_stone_wall_02", 2, {25.1f, 18.0f, 11.0f}, fieldstones);
const SurfaceSet paving("cobblestone_floor_08", 3, {29.8f, 27.1f, 22.7f}, cobbles);
const SurfaceSet roof("clay_roof_tiles_02", 2.5f, {30.1f, 8.4f, 2.6f}, roof_tiles);
const SurfaceSet tiles("floor_tiles_06", 2, {20.5f, 17.0f, 15.6f}, floor_tiles);
// brick_at uses kMetres as well, so the size of the bricks and that of the set stay in step.
const SurfaceSet set("red_brick", kMetres, {27.7f, 13.8f, 8.4f}, bricks);

}  // namespace
}  // namespace standin
