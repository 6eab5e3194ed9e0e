// Writing on things: capital letters and figures as a stencil or a brush leaves them.
#include <array>

#include "standin/kit/grain.h"
#include "standin/scenery/weather.h"

namespace standin {
namespace {

// Strokes on a grid of 4 by 6, from the lower left: points "xy", a bar lifts the brush.
struct Letter {
    char sign;
    const char* strokes;
};
constexpr Letter kLetters[] = {
    {'A', "00 26 40|12 32"},
    {'B', "00 06 36 45 44 33 03|33 42 41 30 00"},
    {'C', "45 36 16 05 01 10 30 41"},
    {'D', "00 06 26 44 42 20 00"},
    {'E', "46 06 00 40|03 33"},
    {'F', "46 06 00|03 33"},
    {'G', "45 36 16 05 01 10 30 41 43 23"},
    {'H', "00 06|40 46|03 43"},
    {'I', "20 26"},
    {'J', "46 41 30 10 01"},
    {'K', "00 06|46 03 40"},
    {'L', "06 00 40"},
    {'M', "00 06 23 46 40"},
    {'N', "00 06 40 46"},
    {'O', "10 01 05 16 36 45 41 30 10"},
    {'P', "00 06 36 45 44 33 03"},
    {'Q', "10 01 05 16 36 45 41 30 10|22 40"},
    {'R', "00 06 36 45 44 33 03|23 40"},
    {'S', "45 36 16 05 04 13 33 42 41 30 10 01"},
    {'T', "06 46|26 20"},
    {'U', "06 01 10 30 41 46"},
    {'V', "06 20 46"},
    {'W', "06 10 23 30 46"},
    {'X', "00 46|06 40"},
    {'Y', "06 23 46|23 20"},
    {'Z', "06 46 00 40"},
    {'0', "10 01 05 16 36 45 41 30 10"},
    {'1', "14 26 20"},
    {'2', "05 16 36 45 44 00 40"},
    {'3', "05 16 36 45 44 33 23|33 42 41 30 10 01"},
    {'4', "30 36 02 42"},
    {'5', "46 06 03 33 42 41 30 10 01"},
    {'6', "45 36 16 05 01 10 30 41 42 33 03"},
    {'7', "06 46 10"},
    {'8', "13 04 05 16 36 45 44 33 13 02 01 10 30 41 42 33"},
    {'9', "01 10 30 41 45 36 16 05 04 13 43"},
    {'-', "13 33"},
    {'.', "20 21"},
    {'!', "26 22|20 21"},
    {'+', "13 33|22 24"},
};

float distance_to(const char* strokes, Vec2 p) {
    float best = 9;
    Vec2 last(-1);
    for (const char* c = strokes; *c; ++c) {
        if (*c == '|') {
            last = Vec2(-1);
            continue;
        }
        if (*c == ' ') continue;
        Vec2 next(float(c[0] - '0'), float(c[1] - '0'));
        ++c;
        if (last.x >= 0) best = std::min(best, distance_to_segment({p, 0}, {last, 0}, {next, 0}));
        last = next;
    }
    return best;
}

}  // namespace

Finish written(Finish base, Vec3 color, std::string text, Transform at, float height, float worn) {
    const float cell = height * 0.01f / 6, advance = 5.6f;
    const float width = advance * float(text.size()) - 1.6f;
    const float reach = 0.05f + height * 0.003f;  // [m] also on round things
    const Transform back = Transform{at.basis, at.origin * 0.01f}.inverse();
    std::array<const char*, 128> strokes{};
    for (const Letter& letter : kLetters) strokes[size_t(letter.sign)] = letter.strokes;
    return [=](const Spot& s) {
        Vec3 q = back(s.position);
        if (std::abs(q.z) > reach || (back.basis * s.normal).z < 0.3f) return base(s);
        Vec2 p = Vec2(q.x, q.y) / cell + Vec2(width / 2, 3);
        if (p.x < -1 || p.x > width + 1 || p.y < -1 || p.y > 7) return base(s);
        Paint out = base(s);
        int i = floor_i(double((p.x + 0.8f) / advance));
        if (i < 0 || i >= int(text.size())) return out;
        const char* letter = strokes[size_t(text[size_t(i)]) & 127];
        if (!letter) return out;
        float d = distance_to(letter, {p.x - advance * float(i), p.y});
        float wear = layers(s.position * 60.0f, 3, 77);
        float ink = smoothstep(0.56f, 0.44f, d + (wear - 0.5f) * 0.25f) *
                    smoothstep(worn * 0.62f - 0.03f, worn * 0.62f + 0.06f, wear);
        out.color = lerp(out.color, color, ink * 0.92f);
        out.roughness = lerp(out.roughness, 0.6f, ink);
        return out;
    };
}

}  // namespace standin
