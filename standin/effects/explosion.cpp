/*
 * Paints a sheet of 36 frames, six by six, of a ground explosion from flash to thinning smoke.
 * Each cell gets a Blast set up for one moment t between 0 and 1, which paint_cloud asks for
 * density and heat; splinters then draws streaks on top. Fixed seeds make the frames replay the
 * same balls and sparks at later moments. Cells are painted as parallel jobs that share the noises
 * and the image.
 */
#include "engine/base/exact.h"
#include "engine/base/rng.h"
#include "engine/data/image.h"
#include "standin/kit/assets.h"
#include "standin/textures/cloud.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

constexpr int kCells = 6, kSide = 256, kBalls = 15;
constexpr float kGround = -0.4f;  // the quad stands a fifth of its width above the blast

float fall(float rate, float t) { return float(exact::exp(double(-rate * t))); }

// Fireballs thrown out of the ground. They reach their size within a few frames, cool from the crests of
// their billows inward, rise and thin into smoke.
class Blast {
public:
    struct Noises {
        SpaceNoise lumps{211, SpaceNoise::billow}, swirl{223, SpaceNoise::smooth, 8, 2},
            wisps{227, SpaceNoise::smooth};
    };

    // Works out once a frame what depends on time alone. Only a reference to noises is kept, so
    // they must outlive the Blast.
    Blast(float t, const Noises& noises) : t_(t), noises_(noises) {
        // Runs from 0 towards 1: 0.27 in the second frame (t = 1/35) and already 0.89 at t = 0.2.
        float burst = 1 - fall(11, t);
        Rng rng(15);
        for (Ball& ball : balls_) {
            float turn = float(rng.real(0, 6.28));
            float up = float(rng.real(-0.1, 1));
            float reach = float(rng.real(0.3, 0.68));
            float size = float(rng.real(0.14, 0.32));
            float side = std::sqrt(std::max(0.0f, 1 - up * up));
            Vec3 way{side * float(exact::cos(double(turn))), up,
                     0.8f * side * float(exact::sin(double(turn)))};
            ball.centre = Vec3(0, kGround + 0.08f + 0.17f * t, 0) + way * reach * burst;
            ball.centre.y += 0.1f * t * (1 - std::fabs(way.x));
            ball.size = (0.1f + size * burst) * (1 + 0.25f * t);
        }
        // Replaces the first ball by a core that stays over the centre. Its random numbers were
        // still drawn, and the other balls depend on that order.
        balls_[0] = {{0, kGround + 0.14f * burst + 0.2f * t, 0}, 0.16f + 0.3f * burst + 0.1f * t};
        heat_ = 1.3f * fall(2.5f, std::max(0.0f, t - 0.03f));
        thick_ = lerp(40.0f, 14.0f, ramp(0.0f, 0.5f, t)) * ramp(1.05f, 0.6f, t);
        torn_ = ramp(0.25f, 1.0f, t);
        spread_ = 0.45f + 0.55f * burst + 0.25f * t;
    }

    Puff operator()(Vec3 p) const {
        float inside = -1;
        for (const Ball& ball : balls_) {
            Vec3 d = p - ball.centre;
            // 1 at a ball's centre, 0 on its surface, negative outside. Taking the largest value
            // merges the balls into one body.
            inside = std::max(inside, 1 - std::sqrt(d.x * d.x + d.y * d.y + d.z * d.z) / ball.size);
        }
        // Out here a lump would need more than 1.02 / 1.15 = 0.89 to give any depth before
        // tearing, so the noise is skipped.
        if (inside < -0.7f) return halo(p);
        // The billows grow with the blast and roll upward.
        Vec3 at = p / spread_ * 0.27f + Vec3(0.1f, 0.3f - 0.16f * t_, 0.06f * t_);
        at += 0.05f * Vec3(noises_.swirl.at(at), noises_.swirl.at(at + 0.31f), noises_.swirl.at(at + 0.57f));
        float lump = 0.68f * noises_.lumps.at(at) + 0.32f * noises_.lumps.at(at * 3.3f);
        float depth = inside - 0.32f + 1.15f * lump;
        if (torn_ > 0) depth -= torn_ * (0.22f + 0.9f * noises_.wisps.at(at * 1.7f));
        if (depth <= 0) return halo(p);
        float rim = ramp(0.98f, 0.8f, std::fabs(p.x)) * ramp(0.98f, 0.8f, std::fabs(p.y));
        float density = rim * thick_ * ramp(0.0f, lerp(0.1f, 0.5f, torn_), depth);
        // The crests have met the air and are sooty; the valleys still glow.
        float soot = ramp(0.05f, 0.5f, t_);
        // At the start heat_ is 1.3 and there is no soot: a valley (lump 0) gets 1.59, a crest
        // (lump 1) 0.61. By t = 0.5 they are at about 0.37 and -0.93.
        return {density, heat_ * (1.22f - 0.75f * lump) - soot * (0.12f + 1.0f * lump)};
    }

private:
    // The flash lights up the air around.
    Puff halo(Vec3 p) const {
        float light = ramp(0.2f, 0.0f, t_);
        if (light <= 0) return {};
        float near = 1 - glm::length(p - Vec3(0, kGround + 0.2f, 0)) / 0.85f;
        return near > 0 ? Puff{1.3f * light * near * near, 0.5f} : Puff{};
    }

    struct Ball {
        Vec3 centre;
        float size;
    };
    float t_, heat_, thick_, torn_, spread_;
    std::array<Ball, kBalls> balls_;
    const Noises& noises_;
};

// Burning splinters on their way out, drawn as streaks over the fire.
void splinters(Image& image, int left, int top, float t) {
    Rng rng(31);
    for (int i = 0; i < 46; ++i) {
        float side = float(rng.real(-1, 1));
        float up = float(rng.real(0.15, 1));
        float speed = float(rng.real(4, 13));
        float life = float(rng.real(0.14, 0.42));
        float size = float(rng.real(0.5, 1.15));
        // This comes after the five draws, so a spark that is not shown still uses up its numbers
        // and the others keep their paths. The lower limit also keeps t - 0.016 above zero.
        if (t <= 0.02f || t > life) continue;
        auto at = [&](float when) {  // slowed by the air, pulled down
            // Integral of a speed that decays at rate 8; it levels off at speed / 8, so 13 gives
            // at most 1.6 half-cells.
            float way = (1 - fall(8, when)) / 8 * speed;
            return Vec2(side * way, kGround + 0.06f + up * way - 0.8f * when * when);
        };
        Vec2 a = at(t - 0.016f), b = at(t);
        float fade = 1 - t / life;
        for (int step = 0; step <= 24; ++step) {
            Vec2 p = a + (b - a) * (float(step) / 24);
            float px = (p.x + 1) / 2 * kSide, py = (1 - p.y) / 2 * kSide;
            for (int y = int(py) - 2; y <= int(py) + 2; ++y) {
                for (int x = int(px) - 2; x <= int(px) + 2; ++x) {
                    // The border of one pixel keeps a streak out of the neighbouring frames, which
                    // other jobs may be painting.
                    if (x < 1 || y < 1 || x >= kSide - 1 || y >= kSide - 1) continue;
                    float dx = float(x) + 0.5f - px, dy = float(y) + 0.5f - py;
                    float cover = ramp(1.5f * size, 0.2f, std::sqrt(dx * dx + dy * dy)) *
                                  std::min(1.0f, 2 * fade) * 0.6f;
                    uint8_t* to = image.at(left + x, top + y);
                    // Colours are stored without alpha multiplied in, hence the division by alpha
                    // below. Stamps overlap and build up: a cover of 0.6 on a clear pixel gives
                    // 0.6, a second one 0.84.
                    float below = float(to[3]) / 255, alpha = cover + below * (1 - cover);
                    if (alpha <= 0) continue;
                    Vec3 color{255, lerp(130.0f, 250.0f, fade), lerp(40.0f, 225.0f, fade)};
                    for (int c = 0; c < 3; ++c)
                        to[c] =
                            uint8_t((color[c] * cover + float(to[c]) * below * (1 - cover)) / alpha + 0.5f);
                    to[3] = uint8_t(alpha * 255 + 0.5f);
                }
            }
        }
    }
}

Bytes explosion() {
    Image image(kCells * kSide, kCells * kSide);
    Blast::Noises noises;
    Jobs::each(kCells * kCells, [&](size_t i) {
        // Dividing by 35 puts the last frame at exactly t = 1. Frame 7 has t = 0.2 and lands in
        // column 1, row 1.
        float t = float(i) / (kCells * kCells - 1);
        int left = int(i) % kCells * kSide, top = int(i) / kCells * kSide;
        CloudLight light;
        light.smoke = lerp(Vec3(0.075f, 0.06f, 0.05f), Vec3(0.19f, 0.175f, 0.16f), ramp(0.2f, 0.9f, t));
        light.glow = 6;
        paint_cloud(image, left, top, kSide, Blast(t, noises), light);
        // Must follow paint_cloud, because it blends with the pixels already in the cell.
        splinters(image, left, top, t);
    });
    bleed_colors(image, kCells, kCells);
    return write_png(image);
}

const Asset fireball("assets/realistic/textures/fx_explosao.png", explosion);

}  // namespace
}  // namespace standin
