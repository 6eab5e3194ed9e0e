// The three skies. The clear one holds heaps of cloud between 1,100 and 2,500 m: rays march through them, and at each step
// others toward the sun. North (-z) is at both edges, the zenith on top; below the horizon its colour goes on.
#include <array>
#include <cmath>

#include "engine/base/exact.h"
#include "standin/kit/assets.h"
#include "standin/textures/cloud.h"
#include "standin/textures/sheet.h"

namespace standin {
namespace {

constexpr int kWide = 2048, kHigh = 1024;
const Vec3 kSun(0.468f, 0.610f, -0.639f);
constexpr float kEarth = 6.371e6f;  // [m]

// --- the file: three mantissas and a common exponent ---------------------------------------------------------

void pack_row(const std::vector<Vec3>& row, Bytes& out) {
    auto put = [&](size_t byte) { out.push_back(std::byte(byte)); };
    std::vector<std::array<uint8_t, 4>> texels(row.size());
    for (size_t x = 0; x < row.size(); ++x) {
        int exponent = 0;
        const float most = std::max({row[x].x, row[x].y, row[x].z, 1e-9f});
        std::frexp(most, &exponent);
        const float unit = std::ldexp(256.0f, -exponent);
        for (int c = 0; c < 3; ++c) texels[x][size_t(c)] = uint8_t(std::min(row[x][c] * unit, 255.0f));
        texels[x][3] = uint8_t(exponent + 128);
    }
    put(2), put(2), put(row.size() / 256), put(row.size() % 256);
    for (size_t c = 0; c < 4; ++c)
        for (size_t x = 0; x < row.size();) {
            size_t same = 1;
            while (x + same < row.size() && same < 127 && texels[x + same][c] == texels[x][c]) ++same;
            if (same > 3) {
                put(128 + same), put(texels[x][c]);
                x += same;
                continue;
            }
            size_t count = 1;  // plain ones, up to the next run
            while (x + count < row.size() && count < 128 &&
                   !(x + count + 3 < row.size() && texels[x + count][c] == texels[x + count + 1][c] &&
                     texels[x + count][c] == texels[x + count + 2][c] &&
                     texels[x + count][c] == texels[x + count + 3][c]))
                ++count;
            put(count);
            for (size_t i = 0; i < count; ++i) put(texels[x + i][c]);
            x += count;
        }
}

template <class Seen>
Bytes panorama(Seen seen) {
    std::vector<std::vector<Vec3>> rows(kHigh / 2, std::vector<Vec3>(kWide));
    each_row(kHigh / 2, [&](int y) {
        const double down = (y + 0.5) / kHigh * kPi;
        for (int x = 0; x < kWide; ++x) {
            const double round = (x + 0.5) / kWide * 2 * kPi;
            rows[size_t(y)][size_t(x)] = seen(Vec3(exact::sin(round) * exact::sin(down), exact::cos(down),
                                                   -exact::cos(round) * exact::sin(down)));
        }
    });
    const std::string head = "#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n-Y " + std::to_string(kHigh) + " +X " +
                             std::to_string(kWide) + "\n";
    Bytes out;
    for (char c : head) out.push_back(std::byte(c));
    for (int y = 0; y < kHigh; ++y) pack_row(rows[size_t(std::min(y, kHigh / 2 - 1))], out);
    return out;
}

// --- clear air -----------------------------------------------------------------------------------------------

Vec3 air(Vec3 way) {
    const float up = float(exact::pow(double(std::max(way.y, 0.0f)), 0.42));
    return lerp(Vec3(0.47f, 0.65f, 0.88f), Vec3(0.045f, 0.135f, 0.40f), up);
}
constexpr Vec3 kVeil(0.54f, 0.68f, 0.86f);  // what far things fade into

// --- heaps of cloud ------------------------------------------------------------------------------------------

class Cells {  // distance to the nearest of scattered points, 0 to 1; repeats after a turn of 1, eight cells
public:
    explicit Cells(uint32_t seed) : v_(size_t(kSide) * kSide * kSide) {
        each_row(kSide, [&](int z) {
            for (int y = 0; y < kSide; ++y)
                for (int x = 0; x < kSide; ++x)
                    v_[index(x, y, z)] = nearest(Vec3(x, y, z) * (float(kCells) / kSide), seed);
        });
    }
    float at(Vec3 p) const {
        p = (p - glm::floor(p)) * float(kSide);
        const IVec3 i(p);
        const Vec3 f = p - Vec3(i);
        auto v = [&](int x, int y, int z) {
            return v_[index((i.x + x) % kSide, (i.y + y) % kSide, (i.z + z) % kSide)];
        };
        auto row = [&](int y, int z) { return lerp(v(0, y, z), v(1, y, z), f.x); };
        return lerp(lerp(row(0, 0), row(1, 0), f.y), lerp(row(0, 1), row(1, 1), f.y), f.z);
    }

private:
    static constexpr int kSide = 96, kCells = 8;
    static size_t index(int x, int y, int z) { return (size_t(z) * kSide + size_t(y)) * kSide + size_t(x); }
    static float nearest(Vec3 p, uint32_t seed) {
        const IVec3 cell(glm::floor(p));
        float best = 9;
        for (int k = 0; k < 27; ++k) {
            const IVec3 c = cell + IVec3(k % 3, k / 3 % 3, k / 9) - 1;
            const uint32_t h = scramble(uint32_t(pos_mod(c.x, kCells)), uint32_t(pos_mod(c.y, kCells)),
                                        seed + uint32_t(pos_mod(c.z, kCells)) * 977);
            const Vec3 point = Vec3(c) + Vec3(unit(h), unit(h * 747796405u + 1), unit(h * 2891336453u + 7));
            best = std::min(best, glm::distance(point, p));
        }
        return std::min(best, 1.0f);
    }
    std::vector<float> v_;
};

class Heaps {
public:
    static constexpr float kBase = 1100, kTop = 2500;  // [m]

    // 0 to 1 of what a cloud can hold. `alt` is the height over the curved ground.
    float density(Vec3 p, float alt, bool fine) const {
        const float h = (alt - kBase) / (kTop - kBase);
        if (h <= 0 || h >= 1) return 0;
        const float c = cover_.sample(p.x / kTexel + 9000, p.z / kTexel + 9000);
        if (c <= 0) return 0;
        // Flat below; the more cloud there is, the higher it heaps up.
        const float heap = 1 - large_.at(Vec3(p.x, alt * 1.15f, p.z) / 4160.0f);
        const float room = c * 1.5f - h * (2.3f - 0.9f * c);
        float d = room + (heap - 0.52f) * 0.95f;
        if (d <= -0.05f) return 0;
        const float puffs = middle_.at(Vec3(p.x, alt, p.z) / 1360.0f);
        d -= 0.34f * puffs * (0.5f + 0.5f * h);
        if (fine)
            d -= 0.16f * (fine_.at(Vec3(p.x, alt, p.z) / 480.0f) + 0.4f) +
                 0.16f * small_.at(Vec3(p.x, alt, p.z) / 560.0f);
        return std::clamp(d * 3.2f, 0.0f, 1.0f) * smoothstep(0, 0.05f, h);
    }

private:
    static constexpr float kTexel = 20;  // [m]
    static constexpr int kSide = 2048;
    Cells large_{11}, middle_{12}, small_{14};       // 520, 170 and 70 m
    SpaceNoise fine_{13, SpaceNoise::smooth, 8, 3};  // 60 m
    Sheet cover_ = [] {
        const TileNoise wide{41, 8, 8, 1}, close{42, 27, 27, 2};  // 5 and 1.5 km
        Sheet it(kSide);
        it.fill([&](float u, float v) {
            return std::clamp((wide.at(u, v) * 0.6f + close.at(u, v) * 0.95f - 0.12f) * 1.7f, 0.0f, 1.0f);
        });
        return it;
    }();
};

float reach(Vec3 way, float alt) {  // how far it is to that height over a curved ground
    const float bends = (1 - way.y * way.y) / (2 * kEarth);
    return 2 * alt / (way.y + std::sqrt(way.y * way.y + 4 * bends * alt));
}
float height_of(Vec3 p) { return p.y + (p.x * p.x + p.z * p.z) / (2 * kEarth); }

float sun_through(const Heaps& heaps, Vec3 p) {  // optical depth toward the sun
    constexpr float kSteps[] = {25, 45, 80, 140, 240, 400};
    float depth = 0, went = 0;
    for (float step : kSteps) {
        const Vec3 q = p + kSun * (went + step * 0.5f);
        depth += heaps.density(q, height_of(q), went < 100) * step;
        went += step;
    }
    return depth;
}

// Thin streaks of ice, 8 km up.
Vec3 veiled(const TileNoise& wisps, Vec3 way) {
    const Vec3 color = air(way);
    if (way.y < 0.03f) return color;
    const float far = reach(way, 8000);
    const Vec2 p = Vec2(way.x + 0.5f * way.z, way.z * 0.22f - way.x * 0.11f) *
                   (far / 90000.0f);  // drawn out by the wind
    const float bend = wisps.at(p.y * 0.7f + 0.3f, p.x * 0.7f) * 0.05f;
    const float thick =
        smoothstep(0.05f, 0.75f,
                   wisps.at(p.x + bend, p.y + bend) + 0.35f * wisps.ridged(p.x * 2 + 0.1f, p.y * 2) - 0.1f);
    return lerp(color, Vec3(0.95f, 0.97f, 1.0f), 0.42f * thick * smoothstep(0.03f, 0.25f, way.y));
}

Vec3 clear_sky(const Heaps& heaps, const TileNoise& wisps, Vec3 way, float begin) {
    const Vec3 behind = veiled(wisps, way);
    if (way.y < 0.004f) return behind;
    constexpr float kThick = 0.045f;  // of light that a metre takes
    const float from = reach(way, Heaps::kBase), to = std::min(reach(way, Heaps::kTop), 70000.0f),
                near = std::max(glm::dot(way, kSun), 0.0f);
    const float ahead =
        0.75f + 0.9f * float(exact::pow(double(near), 6.0)) + 1.6f * float(exact::pow(double(near), 40.0));
    Vec3 color(0);
    float stays = 1, weight = 0, far = 0;
    for (float t = from; t < to && stays > 0.01f;) {
        const float step = std::clamp(t * 0.006f, 18.0f, 140.0f);
        const Vec3 p = way * (t + begin * step);
        const float alt = height_of(p), d = heaps.density(p, alt, t < 25000);
        if (d <= 0) {
            t += step * 1.6f;
            continue;
        }
        const float tau = sun_through(heaps, p) * kThick,
                    h = (alt - Heaps::kBase) / (Heaps::kTop - Heaps::kBase);
        // Light that was thrown about within the cloud reaches deeper than what comes straight.
        const float sun =
            (0.62f * float(exact::exp(-double(tau))) + 0.32f * float(exact::exp(-0.30 * double(tau))) +
             0.28f * float(exact::exp(-0.05 * double(tau)))) *
            ahead;
        const float open = 0.54f + 0.46f * std::sqrt(std::min(h * 1.6f, 1.0f));
        const Vec3 here = Vec3(1.60f, 1.54f, 1.45f) * sun + Vec3(0.56f, 0.62f, 0.70f) * open;
        const float share = 1 - float(exact::exp(-double(kThick * d * step)));
        color += here * (stays * share);
        weight += stays * share, far += t * stays * share;
        stays *= 1 - share;
        t += step;
    }
    if (weight <= 0) return behind;
    const float veil = 1 - float(exact::exp(-double(far / weight) / 32000));
    color = lerp(color / weight, kVeil * 1.08f, veil) * weight;
    return color + behind * (1 - weight);
}

// --- closed and misty skies ----------------------------------------------------------------------------------

struct Ceiling {  // seen from below: light comes through where it is thin
    TileNoise rolls{51, 9, 7, 3}, lumps{52, 34, 28, 4};
    float thick(Vec2 p) const {  // [km]
        const Vec2 uv = p / 24.0f;
        const float bend = rolls.at(uv.x + 0.3f, uv.y) * 0.03f;
        return 0.5f + 0.55f * rolls.at(uv.x, uv.y + bend) + 0.32f * (lumps.billow(uv.x + bend, uv.y) - 0.45f);
    }
    Vec3 seen(Vec3 way) const {
        const float far = reach(way, 1000) / 1000;  // [km]
        const Vec2 p(way.x * far, way.z * far);
        const float here = thick(p), lit = here - thick(p + Vec2(kSun.x, kSun.z) * 0.22f);
        const float light = std::clamp(0.98f - 0.62f * here + 0.75f * lit, 0.25f, 1.15f);
        const Vec3 color = Vec3(0.80f, 0.84f, 0.89f) * light * (0.78f + 0.30f * way.y);
        return lerp(color, Vec3(0.60f, 0.635f, 0.675f), 1 - float(exact::exp(-double(far) / 9)));
    }
};

Vec3 misty_sky(const Ceiling& ceiling, Vec3 way) {
    const float near = std::max(glm::dot(way, kSun), 0.0f), up = std::max(way.y, 0.0f);
    const Vec3 pale =
        lerp(Vec3(0.80f, 0.80f, 0.79f), Vec3(0.60f, 0.67f, 0.75f), float(exact::pow(double(up), 0.8)));
    const float light =
        float(exact::pow(double(near), 4.0)) * 0.22f + float(exact::pow(double(near), 24.0)) * 0.35f;
    return lerp(pale, ceiling.seen(way) * 1.08f, 0.30f * smoothstep(0.08f, 0.6f, up)) +
           Vec3(1, 0.95f, 0.86f) * light;
}

const std::string kFolder = "assets/realistic/sky/kloofendal_";
const Asset clear(kFolder + "38d_partly_cloudy_puresky.hdr", [] {
    const Heaps heaps;
    const TileNoise wisps{61, 9, 9, 6, 0.62f};
    return panorama([&](Vec3 way) {  // two rays a pixel, half a step apart
        return (clear_sky(heaps, wisps, way, 0.25f) + clear_sky(heaps, wisps, way, 0.75f)) * 0.5f;
    });
});
const Asset overcast(kFolder + "overcast_puresky.hdr", [] {
    const Ceiling ceiling;
    return panorama([&](Vec3 way) { return ceiling.seen(way); });
});
const Asset misty(kFolder + "misty_morning_puresky.hdr", [] {
    const Ceiling ceiling;
    return panorama([&](Vec3 way) { return misty_sky(ceiling, way); });
});

}  // namespace
}  // namespace standin
