// The game's name in worn steel, cut by a spark.
#include "standin/kit/assets.h"
#include "standin/textures/canvas.h"
#include "standin/textures/lettering.h"

namespace standin {
namespace {

constexpr int kWide = 1440, kHigh = 300;

Bytes logo() {
    Lettering name("PLAXENTOR", 172, 4);
    Canvas canvas(kWide, kHigh);
    TileNoise wear{8101, 40, 40, 5, 0.62f}, brushed{8102, 6, 300, 3, 0.7f};
    Vec2 corner{(float(kWide) - name.width()) / 2, 58};
    constexpr float kSlant = 0.13f;
    auto in_name = [&](Vec2 p) {  // letters lean forward
        p -= corner;
        p.x -= (name.tall() / 2 - p.y) * kSlant;
        return p;
    };
    // The cut runs from the lower left to the upper right; what lies above it is moved along by a little.
    constexpr float kCut = 0.085f;
    auto above_cut = [&](Vec2 p) {
        return (corner.y + name.tall() * 0.60f - (p.x - kWide / 2.0f) * kCut) - p.y;
    };
    auto inside = [&](Vec2 p) {
        float above = above_cut(p);
        return std::min(name.at(in_name(p - Vec2(above > 0 ? 5.0f : -5.0f, 0))), std::fabs(above) - 3.2f);
    };
    canvas.paint(Vec2(0), Vec2(kWide, kHigh), [&](Vec2 p) {  // a soft shadow keeps it readable on any picture
        return Vec4(Vec3(0.004f), 0.6f * ramp(-26.0f, 4.0f, name.at(in_name(p - Vec2(0, 5)))));
    });
    canvas.paint(Vec2(0), Vec2(kWide, kHigh), [&](Vec2 p) {
        float d = inside(p);
        float cover = clamp01(d + 0.5f);
        if (cover <= 0) return Vec4(0);
        Vec2 uv = p / float(kWide);
        float down = (p.y - corner.y) / name.tall();
        Vec2 slope{inside(p + Vec2(1, 0)) - inside(p - Vec2(1, 0)),
                   inside(p + Vec2(0, 1)) - inside(p - Vec2(0, 1))};
        float edge = ramp(5.5f, 3.0f, d);  // a bevel, lit from the upper left
        float light = lerp(0.80f, 0.50f, down) + 0.05f * brushed.at(uv.x, uv.y);
        light += edge * 0.17f * (slope.x * 0.45f + slope.y * 0.9f);
        light *= 1 - 0.3f * ramp(0.25f, 0.5f, wear.at(uv.x, uv.y)) * ramp(0.1f, 1.0f, down);
        return Vec4(Vec3(0.97f, 0.98f, 1.0f) * light, cover);
    });
    canvas.paint(Vec2(0), Vec2(kWide, kHigh), [&](Vec2 p) {  // the spark
        float along = (p.x - corner.x + 34) / (name.width() + 68),
              thin = 2.6f * ramp(0, 0.3f, along) * ramp(1, 0.8f, along);
        float off = std::fabs(above_cut(p));
        if (along < 0 || along > 1) return Vec4(0);
        float core = clamp01(thin - off + 0.5f),
              glow = 0.5f * ramp(13.0f, 0.0f, off) * ramp(0, 0.25f, along) * ramp(1, 0.75f, along);
        return Vec4(lerp(Vec3(1.0f, 0.25f, 0.02f), Vec3(1.0f, 0.62f, 0.25f), core),
                    std::max(core, glow * glow));
    });
    return write_png(canvas.image(1, 1));
}

const Asset picture("assets/ui/logo_plaxentor.png", logo);

}  // namespace
}  // namespace standin
