// Writing on things, as a stencil or a brush leaves it.
#include <memory>

#include "standin/kit/grain.h"
#include "standin/scenery/weather.h"
#include "standin/textures/lettering.h"

namespace standin {

Finish written(Finish base, Vec3 color, std::string text, Transform at, float height, float worn) {
    constexpr float kTall = 48;  // pixels of a capital letter
    auto word = std::make_shared<const Lettering>(text, kTall, kTall * 0.08f, 6);
    const float pixel = height * 0.01f / kTall;   // [m]
    const float reach = 0.05f + height * 0.003f;  // [m] also on round things
    const Transform back = Transform{at.basis, at.origin * 0.01f}.inverse();
    return [=](const Spot& s) {
        const Vec3 q = back(s.position);
        Paint out = base(s);
        if (std::abs(q.z) > reach || (back.basis * s.normal).z < 0.3f) return out;
        const Vec2 p = Vec2(q.x, -q.y) / pixel + Vec2(word->width(), kTall) / 2.0f;
        const float margin = kTall * 0.3f;
        if (p.x < -margin || p.x > word->width() + margin || p.y < -margin || p.y > kTall + margin)
            return out;
        const float wear = layers(s.position * 60.0f, 3, 77), in = word->at(p) / kTall;
        const float ink = smoothstep(-0.012f, 0.012f, in + (0.5f - wear) * 0.045f) *
                          smoothstep(worn * 0.62f - 0.03f, worn * 0.62f + 0.06f, wear);
        out.color = lerp(out.color, color, ink * 0.92f);
        out.roughness = lerp(out.roughness, 0.6f, ink);
        return out;
    };
}

}  // namespace standin
