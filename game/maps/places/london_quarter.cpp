// London on the island whose coast comes from a formula: brick houses round squares, an avenue from the bridge with its
// buses and telephone boxes, the clock tower on one side of it and the great wheel on the other.
#include "game/maps/places/london_trees.h"
#include "game/maps/places/site.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// In the quarter's own frame, which the model that fills its squares shares.
struct Plot {
    float x, z, width, depth;  // [m] its middle; along x and z
    double height;
    Vec2 facing;
};
constexpr Plot LOTES[] = {
    {56, -32, 21, 21, 24.1, {-14, -10}}, {4, 30, 21, 17, 24.1, {-2, -12}},  {-60, 6, 21, 17, 24.1, {-2, -12}},
    {-88, 58, 21, 17, 24.1, {14, -12}},  {16, 68, 13, 21, 24.1, {-2, -18}}, {-88, 38, 13, 17, 24.1, {10, 0}},
    {-60, 62, 21, 9, 24.1, {-2, -8}},    {-4, 58, 21, 9, 24.1, {2, -8}},    {-34, 4, 9, 21, 24.1, {-8, 2}},
    {-20, -34, 21, 9, 24.1, {2, 8}},     {-88, 16, 13, 13, 24.1, {10, 2}},  {-46, -18, 17, 9, 24.1, {0, 8}},
    {-6, -10, 9, 17, 24.1, {8, 0}},      {38, -24, 9, 13, 24.1, {-8, -2}},  {-56, 34, 13, 9, 24.1, {2, -8}},
    {60, -50, 13, 9, 24.1, {10, 0}},     {66, -12, 9, 13, 24.1, {8, -2}},   {110, -10, 9, 9, 12.1, {-36, 0}},
    {14, -62, 9, 9, 24.1, {0, 8}},       {42, -2, 9, 9, 9.3, {0, 8}},       {42, 42, 9, 9, 18.7, {-8, 0}},
    {82, -10, 9, 9, 17.2, {-8, 0}},      {-22, 58, 9, 9, 24.1, {0, -8}},    {82, -62, 9, 9, 24.1, {-8, 0}}};
constexpr Vec3 LONDRES_ENTRADA{-66, 0, 24};
// Brick, plaster, ...
constexpr Color LONDRES_CORES[] = {
    {0.62f, 0.42f, 0.34f}, {0.76f, 0.71f, 0.6f}, {0.58f, 0.5f, 0.44f}, {0.7f, 0.66f, 0.6f}};
constexpr double kGround = 1, kPaved = kGround + 0.12;  // [m]

struct Quarter {
    Places& places;
    MapBuilder& b;
    const LondonIsle isle;
    const Vec3 dir = isle.way, side = glm::cross(dir, kUp);
    const double yaw = yaw_front(dir) - yaw_front(LONDRES_ENTRADA);
    const Site s = Site(places, Vec3(isle.center.x, kPaved, isle.center.z), yaw);
    const Vec3 a = level(isle.landing), e = level(s(LONDRES_ENTRADA)),  // the avenue's ends
        ben = from_middle(92, 62), eye = from_middle(86, -66);

    static Vec3 level(Vec3 p, double height = kGround) { return Vec3(p.x, height, p.z); }
    Vec3 from_middle(double ahead, double aside) const {
        return level(isle.center + dir * float(ahead) + side * float(aside));
    }
    Vec3 avenue(double share, double aside) const {
        return level(lerp(a, e, float(share)) + side * float(aside), kPaved);
    }
    Vec3 lion(int beside) const { return level(e + side * float(12 * beside) + dir, kPaved); }
    void thing(std::string_view name, Vec3 at, double turn, bool solid = true) const {
        if (solid)
            Site(places, at).prop(name, Vec3(0), turn);
        else
            Site(places, at).decor(name, Vec3(0), turn);
    }

    void build_plots() const;
    void lay_avenue() const;
    void _londres_rua() const;
    void _londres_horizonte() const;
    void plant() const;
    void line_avenue() const;
};

void Quarter::build_plots() const {
    const Vec3 out = normalise(LONDRES_ENTRADA);
    for (const Plot& it : LOTES) {
        constexpr float kAvenue = 20;  // [m] before the entrance stay free, and to both sides of it
        const Vec3 p(it.x, 0, it.z);
        if (glm::dot(p, out) > kAvenue && glm::length(glm::cross(p, out)) < kAvenue) continue;
        const bool along_z = std::abs(it.facing.y) >= std::abs(it.facing.x);
        const double turn =
            along_z ? (it.facing.y >= 0 ? 0 : kTurn / 2) : (it.facing.x >= 0 ? 1 : -1) * kTurn / 4;
        const int storeys = std::clamp(trunc_i(it.height / Map::FLOOR_H), 2, 4),
                  color = std::abs(trunc_i(it.x) * 3 + trunc_i(it.z)) % 4;
        s.house(p, Vec3(along_z ? it.width : it.depth, Places::FLOOR(storeys), along_z ? it.depth : it.width),
                LONDRES_CORES[color], turn, color % 2 ? P::PLASTER : P::BRICK,
                {.pitched = false, .doors = 2});
    }
}

void Quarter::lay_avenue() const {
    b.road(a, e, 8, Map::ASPHALT, 0.2);
    b.sign("LONDRES", (a + e) * 0.5f + Vec3(0, 5, 0), 2);
}

void Quarter::_londres_rua() const {
    const Vec3 along = normalise(e - a);
    const double turn = yaw_front(along) + kTurn / 2;
    thing("onibus_turismo", avenue(0.5, 6.5), turn);
    thing("onibus_turismo", level(a + side * 10.5f - along * 2.0f, kPaved), turn);
    thing("onibus_turismo", level(a - side * 10.5f + along * 2.0f, kPaved), turn + kTurn / 2);
    for (Vec2 it : {Vec2(0.18f, 7.5f), {0.5f, -8}, {0.72f, 8}, {0.86f, -7.5f}})
        thing("cabine_tel", avenue(it.x, it.y), turn);
}

void Quarter::_londres_horizonte() const {  // behind the quarter, as one sees it from the bridge
    constexpr int kBlocks = 6;
    constexpr double kShore = 26;  // [m] that stay free
    for (int i = 0; i < kBlocks; ++i) {
        const Vec3 way = from_yaw(float(lerp(-0.8, 0.8, (i + 0.5) / kBlocks))) * -dir;
        const double away = 130 + 8 * (i % 2);
        if (away > isle.radius - kShore) continue;
        Site(places, level(isle.center + way * float(away)))
            .house(Vec3(0), Vec3(16, Places::FLOOR(5 + i % 3), 13), LONDRES_CORES[i % 4], yaw_front(way),
                   i % 2 ? P::PLASTER : P::BRICK, {.pitched = false, .doors = 2});
    }
}

void Quarter::plant() const {
    constexpr std::string_view kinds[] = {"alta", "pinheiro", "alta"};
    constexpr float kLion = 3;  // [m] round its middle
    for (Vec2 it : ARVORES) {
        const Vec3 p = level(s(Vec3(it.x, 0, it.y)));
        if (distance_to_segment(p, a, e) < 8 || flat_distance(p, ben) < 12 || flat_distance(p, eye) < 26 ||
            flat_distance(p, lion(-1)) < kLion || flat_distance(p, lion(1)) < kLion || b.in_footprint(p))
            continue;
        if (b.rng.real() < 0.55) {
            const double size = b.rng.real(0.85, 1.2);
            tree(b, p, size, kinds[std::abs(trunc_i(p.x * 3.0 + p.z * 7.0)) % 3]);
        } else {
            const double size = b.rng.real(0.9, 1.3);
            const uint32_t kind = b.rng.u32() % 3;
            tree(b, p, size, kinds[kind]);
        }
    }
}

void Quarter::line_avenue() const {
    for (int it : {-1, 1}) {
        thing("leao", lion(it), yaw_front(dir));
        for (double share : {0.0, 1.0})
            thing(it > 0 ? "poste_duplo" : "poste_gotico", avenue(share, 4.6 * it), yaw_front(side) * it,
                  false);
    }
    for (double share : {0.15, 0.55})
        for (int it : {-1, 1}) {
            const Vec3 p = avenue(share, 13 * it);
            if (flat_distance(p, ben) > 12 && flat_distance(p, eye) > 26) tree(b, p, 1.05, "alta");
        }
}

}  // namespace

void Places::londres(Vec3 c, double) {
    if (m.drawn_coast) return _keep_rng([&] { londres_foto(c); });
    const Quarter it{*this, b, m.london()};
    _londres_modelo(it.s.center, it.yaw);
    it.build_plots();
    it.lay_avenue();
    _big_ben(it.ben, it.yaw);
    _london_eye(it.eye, yaw_front(it.dir));
    it._londres_rua();
    for (int k : {-3, 0, 3})  // in at its gate
        b.nav_links.push_back(
            {it.from_middle(44, k) + Vec3(0, 0.15f, 0), it.from_middle(74, k) + Vec3(0, 0.15f, 0)});
    it.thing("parada_moderna", it.avenue(0.2, -8.5), yaw_front(it.dir) - kTurn / 4);
    it.thing("parada_moderna", it.avenue(0.85, 9), yaw_front(it.dir) + kTurn / 4);
    it._londres_horizonte();
    it.plant();
    it.line_avenue();
}

}  // namespace game
