/*
 * Builds the maps of a red brick wall that repeats after 2.4 metres. brick_at finds the brick a
 * point belongs to and the place within it; bricks turns that into two masks, brick against joint
 * and pits, which then steer height, colour and roughness. The masks come first because the later
 * steps read them, and the height is finished before find_open, after which the colours read
 * m.open.
 */
#include "standin/textures/surface_set.h"

namespace standin {
namespace {

constexpr float kMetres = 2.4f;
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
    // Odd courses are shifted by half a brick. At their right edge i reaches 10, which pos_mod
    // takes back to 0, so the brick cut by the seam has one id on both sides. kCourses must stay
    // even, or the shift would not match from bottom to top.
    float x = u * kAcross + (course % 2 ? 0.5f : 0.0f);
    int i = int(std::floor(x));
    uint32_t id = scramble(uint32_t(pos_mod(i, kAcross)), uint32_t(pos_mod(course, kCourses)), 81);
    Vec2 half{kMetres / kAcross / 2, kMetres / kCourses / 2};
    return {id, {(x - float(i) - 0.5f) * 2 * half.x, (row - float(course) - 0.5f) * 2 * half.y}, half};
}

void bricks(SurfaceMaps& m) {
    constexpr int kSide = SurfaceMaps::kSide;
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
        // Each trait takes its own multiple of the id, so that shift, slant and colour vary
        // independently; a multiple used twice would tie two traits together.
        p += 0.002f * Vec2(unit(b.id * 3) - 0.5f, unit(b.id * 5) - 0.5f);
        p.y += p.x * 0.016f * (unit(b.id * 7) - 0.5f);  // laid a little askew
        Vec2 half = b.half - Vec2(kJoint / 2);
        float round = 0.005f;
        // Distance to the edge of a rounded rectangle, positive inside. Where q is zero the
        // nearest side counts instead: in the middle of a brick, 0.005 + 0.027 gives 32 mm.
        Vec2 q = glm::max(glm::abs(p) - half + round, Vec2(0));
        float to_edge = round - std::sqrt(q.x * q.x + q.y * q.y);
        if (q.x == 0 && q.y == 0)
            to_edge = round + std::min(half.x - round - std::fabs(p.x), half.y - round - std::fabs(p.y));
        float chipped = 0.006f * std::max(0.0f, chips.at(u, v) - 0.12f) / 0.5f;
        return ramp(-0.0004f, 0.0032f, to_edge - chipped);
    });
    pitted.fill([&](float u, float v) {
        TileCells::Hit p = pits.at(u, v);
        return unit(p.id) < 0.12f ? ramp(0.4f, 0.1f, p.first) : 0.0f;
    });
    m.height.change([&](float, int x, int y) {
        float u = (float(x) + 0.5f) / kSide, v = (float(y) + 0.5f) / kSide;
        Brick b = brick_at(u, v);
        // Tips each face about its middle, by up to roughly 1 mm at the ends and 1 mm at the long
        // edges.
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
        float white = ramp(0.12f, 0.5f, bloom.at(u, v)) * ramp(0.9f, 0.2f, std::fabs(face.at(u, v)));
        c = lerp(c, Vec3(0.45f, 0.40f, 0.35f), 0.3f * white);
        c *= 1 + 0.22f * soot.at(u, v) - 0.16f * ramp(0.0f, 0.5f, runs.at(u, v));
        return c * lerp(0.42f, 1.0f, m.open.at(x, y));
    });
    m.roughness.change([&](float, int x, int y) { return lerp(0.95f, 0.84f, inside.at(x, y)); });
}

const SurfaceSet set("red_brick", kMetres, {27.7f, 13.8f, 8.4f}, bricks);

}  // namespace
}  // namespace standin
