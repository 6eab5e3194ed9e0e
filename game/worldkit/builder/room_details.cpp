// Rugs, pictures, clocks, shelves and curtains.
#include <algorithm>

#include "game/worldkit/builder/furniture.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

constexpr Color RUG_COLORS[] = {{0.5f, 0.16f, 0.14f},
                                {0.17f, 0.25f, 0.42f},
                                {0.55f, 0.45f, 0.3f},
                                {0.25f, 0.35f, 0.28f},
                                {0.4f, 0.38f, 0.36f}},
                CURTAIN_COLORS[] = {{0.72f, 0.66f, 0.55f},
                                    {0.5f, 0.2f, 0.17f},
                                    {0.25f, 0.33f, 0.45f},
                                    {0.82f, 0.8f, 0.74f},
                                    {0.42f, 0.48f, 0.35f}};
constexpr std::string_view CLUTTER_CASA[] = {"vaso_flor", "lixeira_casa", "brinquedos", "vaso_barro"};

class Decorator {
public:
    explicit Decorator(BuildingContext& context) : c(context), rng_(uint64_t(c.hash) + 7) {}

    void rug(int storey, double y);
    void clutter(int storey, double y);
    void decorate(const WallPanel& panel, int most_shelves);
    void curtains(const WallWindow& window);

private:
    Color any(double s0, double s1, double v0, double v1) {
        const double hue = rng_.real();
        const double saturation = rng_.real(s0, s1);
        const double value = rng_.real(v0, v1);
        return hsv(float(hue), float(saturation), float(value));
    }
    bool blocked(int storey, const FloorRect& rect) const {
        return std::ranges::any_of(c.blocks, [&](const RoomBlock& block) {
            return block.storey == storey && block.rect.overlaps(rect);
        });
    }
    bool furnished(int storey, double x, double z) const;
    static FloorRect below(const WallPanel& panel);
    bool behind_furniture(const WallPanel& panel, double low) const;
    bool in_bathroom(const WallPanel& panel) const;
    // On the inner face of a wall.
    void hang(int side, double u, double y, double depth, Vec3 size, Color color, P pattern = P::PLAIN) {
        if (!hidden_)
            visual_part(c, _side_xf(side, Vec3(u, y, depth)), _side_size(side, size), color, pattern);
    }

    BuildingContext& c;
    Rng rng_;
    int shelves_ = 0;
    bool hidden_ = false;  // what is drawn by lot now would stand in something
};

void Decorator::rug(int storey, double y) {
    const FloorRect& room = c.zones[0];
    const double rw = std::min(0.42 * room.width(), 3.4), rd = std::min(0.34 * room.depth(), 2.4);
    const FloorRect rect = FloorRect::around(room.x(), room.z(), rw, rd);
    const bool free = !(c.stairs.exists && c.stairs.rect.grown(0.2).overlaps(rect)) && !blocked(storey, rect);
    const double roll = rng_.real();
    if (!free || roll >= 0.7) return;
    if (roll < 0.3 && std::min(room.width(), room.depth()) > 4.5) {
        prop(c.b, "tapete_persa", c.world(room.x(), y, room.z()), c.yaw + (c.width > c.depth ? kTurn / 4 : 0),
             1, false);
        return;
    }
    const Color color = RUG_COLORS[rng_.u32() % 5];
    visual_part(c, Vec3(room.x(), y, room.z()), Vec3(rw, 0.015, rd), color, P::PLAIN);
    visual_part(c, Vec3(room.x(), y + 0.004, room.z()), Vec3(rw - 0.3, 0.015, rd - 0.3),
                color.lightened(0.15f), P::PLAIN);
}

void Decorator::clutter(int storey, double y) {
    const double wall = c.width / 2 - Map::WALL_T - 0.5;
    const double x = rng_.real() < 0.5 ? wall : -wall;
    const double z = rng_.real(-0.25, 0.25) * c.depth;
    const bool free = !(c.stairs.exists && c.stairs.rect.grown(1.4).contains(x, z)) &&
                      !blocked(storey, FloorRect::around(x, z, 0.001, 0.001));
    const bool wanted = rng_.real() < 0.55;
    if (!wanted || !free || std::sqrt(c.width * c.width + c.depth * c.depth) <= 7) return;
    const std::string_view item = CLUTTER_CASA[rng_.u32() % 4];
    if (c.b.prop_box(item).empty()) return;
    const double turn = rng_.real() * kTurn;
    for (double aside : {0.0, 0.5, -0.5, 1.0, -1.0, 1.5, -1.5})
        if (const double at = z + aside; std::abs(at) < 0.4 * c.depth && !furnished(storey, x, at))
            return void(prop(c.b, item, c.world(x, y, at), c.yaw + turn, 0.8, false));
}

bool Decorator::furnished(int storey, double x, double z) const {
    constexpr double kRoom = 0.3;  // [m]
    auto there = [&](const Furniture& it) {
        return it.storey == storey && it.rect.grown(kRoom).contains(x, z);
    };
    return std::ranges::any_of(c.furniture, there) || std::ranges::any_of(c.inner_walls, there);
}

// The floor below a thing as wide as a shelf in the middle of the panel.
FloorRect Decorator::below(const WallPanel& panel) {
    constexpr double kWide = 1.3, kDeep = 0.25;  // [m]
    const Vec3 at = _side_xf(panel.side, Vec3(panel.u, 0, panel.depth - Map::WALL_T / 2 - kDeep / 2)),
               size = _side_size(panel.side, Vec3(kWide, 0, kDeep));
    return FloorRect::around(at.x, at.z, size.x, size.z);
}

bool Decorator::behind_furniture(const WallPanel& panel, double low) const {
    const int storey = round_i(panel.y / c.storey_height);
    return std::ranges::any_of(c.furniture, [&](const Furniture& it) {
        return it.storey == storey && it.high > low && it.rect.overlaps(below(panel));
    });
}

// There the mirror and the shower hang.
bool Decorator::in_bathroom(const WallPanel& panel) const {
    const int storey = round_i(panel.y / c.storey_height);
    return std::ranges::any_of(c.blocks, [&](const RoomBlock& it) {
        return it.storey == storey && !it.bathroom.empty() && it.bathroom.overlaps(below(panel));
    });
}

void Decorator::decorate(const WallPanel& panel, int most_shelves) {
    const int side = panel.side;
    const double d = panel.depth - Map::WALL_T / 2 - 0.04, u = panel.u, y0 = panel.y, roll = rng_.real();
    hidden_ = in_bathroom(panel);
    if (roll < 0.4) {
        const double w = rng_.real(0.5, 1.1);
        const double h = rng_.real(0.4, 0.8);
        const double y = y0 + rng_.real(1.45, 1.7);
        const Color canvas = any(0.25, 0.6, 0.35, 0.8);
        hang(side, u, y, d, Vec3(w, h, 0.03), {0.14f, 0.09f, 0.05f});
        hang(side, u, y, d - 0.02, Vec3(w - 0.1, h - 0.1, 0.02), canvas);
        hang(side, u + 0.14 * w, y - 0.1 * h, d - 0.032, Vec3(0.34 * w, 0.3 * h, 0.012),
             canvas.lightened(0.35f));
    } else if (roll < 0.5 && !c.favela) {
        hang(side, u, y0 + 2, d, {0.34f, 0.34f, 0.03f}, {0.9f, 0.88f, 0.82f});
        hang(side, u, y0 + 2.06, d - 0.02, {0.02f, 0.14f, 0.01f}, {0.05f, 0.05f, 0.05f});
    } else if (roll < 0.75 && shelves_ < most_shelves) {
        ++shelves_;
        const double y = y0 + rng_.real(1.35, 1.75);
        hidden_ = hidden_ || behind_furniture(panel, y - y0 - 0.05);
        hang(side, u, y, d - 0.1, {1.3f, 0.04f, 0.22f}, {0.3f, 0.2f, 0.12f}, P::WOOD);
        for (double at = u - 0.58; at < u + 0.5;) {
            const double w = rng_.real(0.03, 0.07);
            const double h = rng_.real(0.16, 0.27);
            const Color color = any(0.3, 0.7, 0.2, 0.6);
            hang(side, at + w / 2, y + 0.02 + h / 2, d - 0.1, Vec3(w, h, 0.15), color);
            at += w + 0.005;
        }
    }
    hidden_ = false;
}

void Decorator::curtains(const WallWindow& window) {
    if (rng_.real() > 0.6) return;
    const double head = window.y + window.head, d = window.depth - Map::WALL_T / 2 - 0.07,
                 length = std::min(head - window.y - 0.05, 1.9);
    const Color color = CURTAIN_COLORS[rng_.u32() % 5];
    hang(window.side, window.u, head + 0.03, d, Vec3(2 * window.half_width + 0.5, 0.03, 0.03),
         {0.15f, 0.13f, 0.1f});
    for (int s : {-1, 1})
        for (int k = 0; k < 3; ++k)
            hang(window.side, window.u + s * (window.half_width + 0.17 - 0.13 * k), head - length / 2,
                 k == 1 ? d : d - 0.02, Vec3(0.12, length, 0.02), color.darkened(0.08f * float(k)));
}

}  // namespace

void _room_details(BuildingContext& c, int storeys) {
    Decorator decorator(c);
    for (int f = 0; f < storeys; ++f) {
        const double y = f * c.storey_height + (f == 0 ? 0.05 : 0.03);
        decorator.rug(f, y);
        decorator.clutter(f, y);
    }
    for (const WallPanel& panel : c.panels) decorator.decorate(panel, 3 * storeys);
    if (!c.favela)
        for (const WallWindow& window : c.windows) decorator.curtains(window);
}

}  // namespace game
