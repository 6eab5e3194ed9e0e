// A round fountain whose water runs: rings of drops fall from bowl to bowl, each drawn out until it meets the next one.
// Rings in the pool widen until they are where those before them were.
#include <functional>

#include "engine/base/exact.h"
#include "standin/scenery/parts.h"
#include "standin/scenery/thing.h"
#include "standin/textures/noise.h"

namespace standin {
namespace {

constexpr float kLoop = 1.2f;  // [s]
// [cm]; kWider: a ring against the one within it.
constexpr float kPool = 62, kInner = 300, kOuter = 350, kWider = 1.13f;

float wave(double turns) { return float(exact::sin(turns * 2 * kPi)); }

// Points p(u, t) for u along the way down or out and t round the axis, both 0 to 1.
Solid round_sheet(int along, int round, const std::function<Vec3(float, float)>& p) {
    Solid s;
    for (int i = 0; i <= along; ++i)
        for (int k = 0; k < round; ++k)
            s.points.push_back(p(float(i) / float(along), float(k) / float(round)));
    for (uint32_t i = 0; i < uint32_t(along); ++i)
        for (uint32_t k = 0; k < uint32_t(round); ++k) {
            const uint32_t n = (k + 1) % uint32_t(round), a = i * uint32_t(round), b = a + uint32_t(round);
            s.faces.push_back({a + k, a + n, b + k}), s.faces.push_back({a + n, b + n, b + k});
        }
    return s;
}

struct Fall {
    const char* name;
    Vec2 from, to;  // (radius, height)
    float up;       // [cm] that it rises first
    int drops;      // round the axis
    float thick;    // [cm] at its start; it spreads with the radius
    // At a share of its way.
    float height(float t) const { return lerp(from.y, to.y, t * t) + 4 * up * t * (1 - t); }
};
constexpr int kRings = 5;  // of each fall under way

// A drop is 1 m long and hangs down from the ring's height.
Solid ring_of_drops(const Fall& f) {
    const Solid drop = turned_up({{-100, 0}, {-90, 0.75f}, {-55, 1}, {-20, 0.75f}, {0, 0}}, 5);
    Solid ring;
    for (int i = 0; i < f.drops; ++i) {
        const double t = double(i) / f.drops;
        const float wide = f.thick * (0.75f + 0.5f * unit(scramble(uint32_t(i), uint32_t(f.drops), 41)));
        ring.add(drop.scaled({wide, 1, wide}).moved({f.from.x * wave(t + 0.25), 0, f.from.x * wave(t)}));
    }
    return ring;
}

// Of one ring, which starts a share of the loop later than the first one.
Track falling(const Fall& f, const std::string& node, float later) {
    constexpr int kKeys = 10;
    constexpr float kBack = 0.001f;  // [s]
    Track track;
    track.node = node;
    auto key = [&](float time, float t) {
        const float length =
            std::max(std::abs(f.height(t) - f.height(std::min(1.0f, t + 1.0f / kRings))), 3.0f);
        track.position.times.push_back(time), track.scale.times.push_back(time);
        track.position.values.push_back({0, f.height(t) * 0.01f, 0});
        const float wide = lerp(f.from.x, f.to.x, t) / f.from.x;
        track.scale.values.push_back({wide, length * 0.01f, wide});
    };
    const float again = kLoop * (1 - later);  // when it is back at the top
    for (int i = 0; i <= kKeys; ++i) {
        const float time = kLoop * float(i) / kKeys, before = kLoop * float(i - 1) / kKeys;
        if (later > 0 && again > before && again <= time) key(again - kBack, 1), key(again, 0);
        if (later == 0 || std::abs(again - time) > kBack)
            key(time, i == kKeys && later == 0 ? 1 : std::fmod(float(i) / kKeys + later, 1.0f));
    }
    return track;
}

Bytes make_fountain() {
    Model model;
    model.name = "chafariz_animado";
    auto add = [&](const std::string& name, const Solid& solid, const MaterialPtr& look, float crease = 40) {
        Surface surface = plain_surface(solid, look, 0.01f, crease);
        surface.uv.assign(surface.positions.size(), Vec2(0));
        ModelNode& node = model.nodes.emplace_back();
        node.name = name;
        node.mesh = make_mesh(std::move(surface), name);
    };
    const MaterialPtr stone = plain_material("pedra", {0.5f, 0.47f, 0.41f}, 0.85f),
                      water = plain_material("agua", {0.5f, 0.72f, 0.82f}, 0.06f, 0.25f, 0.62f);
    water->two_sided = true;

    Solid basin = turned_up({{0, kOuter},
                             {14, kOuter},
                             {18, kOuter - 10},
                             {70, kOuter - 14},
                             {74, kOuter},
                             {88, kOuter},
                             {92, kOuter - 6},
                             {92, kInner + 6},
                             {88, kInner},
                             {20, kInner},
                             {20, 0}},
                            40);
    for (int i = 0; i < 10; ++i) {  // pilasters round it
        const Vec3 way{wave(i / 10.0 + 0.25), 0, wave(i / 10.0)};
        basin.add(block({}, {36, 56, 16}, 2).placed(facing(way, way * (kOuter - 12) + Vec3(0, 44, 0))));
    }
    add("h_1_tanque", basin, stone);
    // A foot, two bowls on a turned shaft, a bud on top.
    add("h_1_coluna",
        turned_up(
            {{20, 62},   {96, 62},   {102, 54},  {110, 34},  {128, 28}, {138, 46}, {144, 90}, {160, 148},
             {172, 168}, {180, 170}, {180, 160}, {166, 138}, {152, 60}, {156, 26}, {206, 20}, {226, 19},
             {232, 30},  {238, 58},  {250, 88},  {258, 96},  {264, 97}, {264, 90}, {252, 74}, {244, 24},
             {250, 14},  {276, 11},  {290, 18},  {302, 18},  {314, 10}, {320, 0}},
            32),
        stone);

    Clip clip;
    clip.name = "jorrar";
    clip.length = kLoop;
    clip.loop = true;
    for (const Fall& f : {Fall{"agua_broto", {14, 318}, {64, 256}, 42, 14, 0.7f},
                          Fall{"agua_alta", {96, 262}, {112, 174}, 2, 30, 2},
                          Fall{"agua_baixa", {169, 178}, {192, kPool}, 2, 44, 2.6f}})
        for (int i = 0; i < kRings; ++i) {
            const std::string name = f.name + std::to_string(i);
            add(name, ring_of_drops(f), water, 80);
            Track track = falling(f, name, float(i) / kRings);
            const Vec3 size = track.scale.values.front();
            model.nodes.back().local = {Mat3(size.x, 0, 0, 0, size.y, 0, 0, 0, size.z),
                                        track.position.values.front()};
            clip.tracks.push_back(std::move(track));
        }
    for (const auto& [name, inner, outer, height] :
         {std::tuple{"agua_tanque", 52.0f, kInner + 4, kPool}, {"agua_prato", 24.0f, 152.0f, 174.0f}}) {
        const float from = inner, share = float(exact::log(double(outer / inner)));
        add(name,
            round_sheet(outer > 200 ? 70 : 44, 40,
                        [=](float u, float t) {
                            const float r = from * float(exact::exp(double(u * share)));
                            const double rings = double(u * share) / exact::log(double(kWider));
                            return Vec3(r * wave(double(t) + 0.25), 0.9f * wave(rings), r * wave(t));
                        }),
            water, 80);
        model.nodes.back().local.origin.y = height * 0.01f;
        Track track;
        track.node = name;
        track.scale = {{0, kLoop}, {Vec3(1), Vec3(kWider, 1, kWider)}};
        clip.tracks.push_back(std::move(track));
    }
    model.clips.push_back(std::make_shared<Clip>(std::move(clip)));
    return write_glb(model);
}
const Asset fountain(prop("pacote2/chafariz_animado"), make_fountain);

}  // namespace
}  // namespace standin
