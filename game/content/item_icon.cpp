#include "game/content/item_icon.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

// Paints in units of the icon's size round its centre. Line widths are pixels unless they say otherwise.
struct Frame {
    Painter& p;
    Vec2 middle;
    float s;

    Vec2 at(float x, float y) const { return middle + Vec2(x, y) * s; }
    void box(float x, float y, float w, float h, Color c) const {
        p.rect({middle.x + x * s, middle.y + y * s, w * s, h * s}, c);
    }
    void disc(float x, float y, float radius, Color c) const { p.disc(at(x, y), radius * s, c); }
    void ring(float x, float y, float radius, Color c, float pixels) const {
        p.ring(at(x, y), radius * s, c, pixels);
    }
    void line(Vec2 a, Vec2 b, Color c, float pixels) const { p.line(at(a.x, a.y), at(b.x, b.y), c, pixels); }
    void shape(std::initializer_list<Vec2> points, Color c, float shrunk = 1) const {
        std::array<Vec2, 8> placed;
        size_t count = 0;
        for (Vec2 it : points) placed[count++] = at(it.x * shrunk, it.y * shrunk);
        p.polygon(std::span(placed.data(), count), c);
    }
};

struct Shades {
    Color c, light, dark;
};

constexpr Color grey(float v) { return {v, v, v, 1}; }

void ammunition(const Frame& f, const Shades& k) {
    for (float x : {-0.26f, 0.0f, 0.26f}) {
        f.box(x - 0.085f, -0.124f, 0.17f, 0.384f, k.dark);
        f.box(x - 0.085f, -0.124f, 0.17f, 0.074f, {0, 0, 0, 0.35f});
        f.shape({{x - 0.085f, -0.124f}, {x + 0.085f, -0.124f}, {x, -0.341f}}, k.light);
    }
}

// What one sees through each: a bare dot, a frame with a ring, a cross that grows with the magnification.
void optic(const Frame& f, const Shades& k, std::string_view kind) {
    const Color dot{1, 0.2f, 0.2f, 1};
    const float wide = 0.08f * f.s;
    if (kind == "holo") {
        const Vec2 corner = f.at(-0.42f, -0.34f);
        f.p.rect_outline({corner.x, corner.y, 0.84f * f.s, 0.68f * f.s}, k.c, wide);
        f.ring(0, 0, 0.17f, dot, 2);
        return f.disc(0, 0, 0.04f, dot);
    }
    f.ring(0, 0, 0.36f, k.c, wide);
    if (kind == "1x") return f.disc(0, 0, 0.08f, dot);
    const float from = kind == "2x" ? 0.26f : 0.1f;
    for (Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)})
        f.line(way * 0.45f, way * from, k.light, 2);
    f.disc(0, 0, 0.04f, dot);
}

void bandage(const Frame& f, const Shades&) {
    f.box(-0.2f, -0.2f, 0.32f, 0.56f, {0.95f, 0.5f, 0.1f, 1});
    f.box(-0.17f, -0.05f, 0.26f, 0.22f, {0.96f, 0.94f, 0.88f, 1});
    f.box(-0.24f, -0.38f, 0.4f, 0.16f, {0.96f, 0.96f, 0.95f, 1});
    const Color white = grey(0.95f), red{0.85f, 0.15f, 0.12f, 1};
    f.disc(0.15f, 0.22f, 0.075f, white);
    f.box(0.15f, 0.145f, 0.07f, 0.15f, white);
    f.disc(0.29f, 0.22f, 0.075f, red);
    f.box(0.22f, 0.145f, 0.07f, 0.15f, red);
}

void plate(const Frame& f, const Shades& k) {
    std::initializer_list<Vec2> outline = {
        {-0.36f, -0.38f}, {0.36f, -0.38f}, {0.32f, 0.1f}, {0, 0.44f}, {-0.32f, 0.1f}};
    f.shape(outline, k.dark);
    f.shape(outline, k.c, 0.72f);
}

void medkit(const Frame& f, const Shades& k) {
    f.box(-0.4f, -0.3f, 0.8f, 0.62f, k.c);
    f.box(-0.12f, -0.42f, 0.24f, 0.14f, k.dark);
    f.box(-0.2f, -0.04f, 0.4f, 0.12f, grey(1));
    f.box(-0.06f, -0.18f, 0.12f, 0.4f, grey(1));
}

void frag(const Frame& f, const Shades& k) {
    f.disc(0, 0.08f, 0.3f, k.dark);
    f.disc(-0.08f, 0, 0.08f, {1, 1, 1, 0.15f});
    f.box(-0.08f, -0.32f, 0.16f, 0.14f, grey(0.4f));
    f.line({0.08f, -0.28f}, {0.28f, -0.05f}, grey(0.6f), 3);
    f.ring(-0.16f, -0.3f, 0.08f, grey(0.75f), 2);
}

void molotov(const Frame& f, const Shades&) {
    const Color glass{0.25f, 0.42f, 0.22f, 1};
    f.box(-0.13f, -0.04f, 0.26f, 0.42f, glass);
    f.box(-0.05f, -0.22f, 0.1f, 0.2f, glass);
    f.shape({{-0.1f, -0.2f}, {0.1f, -0.2f}, {0.02f, -0.45f}}, {1, 0.55f, 0.15f, 1});
}

void flash(const Frame& f, const Shades&) {
    f.box(-0.13f, -0.1f, 0.26f, 0.46f, {0.42f, 0.44f, 0.4f, 1});
    f.box(-0.13f, 0.08f, 0.26f, 0.07f, {0.95f, 0.95f, 0.5f, 1});
    for (int i = 0; i < 8; ++i) {
        Vec2 way(std::cos(float(i) * kPi / 4), std::sin(float(i) * kPi / 4)), from(0, -0.25f);
        f.line(from + way * 0.07f, from + way * 0.19f, {1, 1, 0.65f, 1}, 2);
    }
}

void smoke(const Frame& f, const Shades& k) {
    f.box(-0.16f, -0.1f, 0.32f, 0.5f, {0.35f, 0.36f, 0.38f, 1});
    f.box(-0.16f, 0.1f, 0.32f, 0.08f, k.c);
    for (Vec2 puff : {Vec2(-0.18f, -0.25f), Vec2(0, -0.33f), Vec2(0.18f, -0.25f)})
        f.disc(puff.x, puff.y, 0.12f, grey(0.85f).with_alpha(0.85f));
}

void rifle_magazine(const Frame& f, const Shades& k) {
    f.shape({{-0.12f, -0.42f}, {0.12f, -0.42f}, {0.22f, 0.4f}, {-0.06f, 0.44f}}, k.dark);
    f.line({-0.09f, -0.38f}, {0.01f, 0.38f}, k.light, 2);
}

void pistol_magazine(const Frame& f, const Shades& k) {
    f.box(-0.09f, -0.44f, 0.18f, 0.86f, k.dark);
    f.box(-0.12f, 0.34f, 0.24f, 0.1f, k.light);
    f.line({0, -0.38f}, {0, 0.28f}, k.light, 2);
}

void sniper_magazine(const Frame& f, const Shades& k) {
    f.box(-0.22f, -0.3f, 0.44f, 0.6f, k.dark);
    for (int i = 0; i < 3; ++i) f.box(-0.16f, -0.22f + 0.16f * float(i), 0.32f, 0.07f, k.light);
}

void drone(const Frame& f, const Shades& k) {
    for (int i = 0; i < 4; ++i) {
        float angle = kPi / 4 + float(i) * kPi / 2;
        Vec2 end = Vec2(std::cos(angle), std::sin(angle)) * 0.34f;
        f.line({0, 0}, end, k.dark, 4);
        f.ring(end.x, end.y, 0.12f, k.c, 2);
    }
    f.box(-0.1f, -0.1f, 0.2f, 0.2f, k.c);
}

void flashlight(const Frame& f, const Shades& k) {
    f.shape({{0.05f, -0.1f}, {0.45f, -0.35f}, {0.45f, 0.35f}, {0.05f, 0.1f}}, k.c.with_alpha(k.c.a * 0.35f));
    f.box(-0.42f, -0.08f, 0.36f, 0.16f, {0.25f, 0.25f, 0.27f, 1});
    f.box(-0.08f, -0.13f, 0.14f, 0.26f, {0.35f, 0.35f, 0.37f, 1});
}

void goggles(const Frame& f, const Shades& k) {
    f.box(-0.4f, -0.06f, 0.8f, 0.12f, {0.15f, 0.15f, 0.16f, 1});
    for (float x : {-0.2f, 0.2f}) {
        f.disc(x, 0, 0.17f, {0.12f, 0.12f, 0.13f, 1});
        f.disc(x, 0, 0.11f, k.c);
        f.disc(x - 0.04f, -0.04f, 0.03f, {1, 1, 1, 0.6f});
    }
}

void heart(const Frame& f, const Shades& k) {
    f.disc(-0.2f, -0.14f, 0.24f, k.c);
    f.disc(0.2f, -0.14f, 0.24f, k.c);
    f.shape({{-0.43f, -0.06f}, {0.43f, -0.06f}, {0, 0.46f}}, k.c);
}

void syringe(const Frame& f, const Shades& k) {
    const Color steel{0.85f, 0.87f, 0.9f, k.c.a};
    f.line({-0.32f, 0.32f}, {0.12f, -0.12f}, k.c, 0.2f * f.s);
    f.line({0.12f, -0.12f}, {0.42f, -0.42f}, steel, 2);
    f.line({-0.32f, 0.32f}, {-0.44f, 0.44f}, steel, 0.1f * f.s);
}

void gun(const Frame& f, const Shades& k) {
    f.box(-0.48f, -0.06f, 0.2f, 0.2f, k.light);
    f.box(-0.3f, -0.1f, 0.5f, 0.14f, k.light);
    f.box(0.2f, -0.07f, 0.28f, 0.05f, k.light);
    f.box(-0.16f, 0.04f, 0.08f, 0.24f, k.light);
    f.box(0, 0.04f, 0.1f, 0.22f, k.dark);
}

void unknown(const Frame& f, const Shades& k) {
    f.disc(0, 0, 0.3f, k.dark);
    f.disc(0, 0, 0.18f, k.c);
}

constexpr std::pair<std::string_view, void (*)(const Frame&, const Shades&)> FIGURES[] = {
    {"bandage", bandage},
    {"plate", plate},
    {"medkit", medkit},
    {"frag", frag},
    {"molotov", molotov},
    {"flash", flash},
    {"smoke", smoke},
    {"mag_fuzil", rifle_magazine},
    {"mag_leve", pistol_magazine},
    {"mag_sniper", sniper_magazine},
    {"vant", drone},
    {"lanterna", flashlight},
    {"visao_noturna", goggles},
    {"revida", heart},
    {"seringa", syringe},
    {"weapon", gun}};

bool is_drawn(std::string_view id) {
    return std::ranges::any_of(FIGURES, [id](const auto& it) { return it.first == id; });
}

// A grenade without a figure of its own looks like the first that does the same.
std::string_view known(std::string_view id) {
    const GrenadeKind* grenade = WeaponData::GRENADES.find(id);
    if (!grenade || is_drawn(id)) return id;
    for (const GrenadeKind& it : WeaponData::GRENADES)
        if (it.work == grenade->work && is_drawn(it.id)) return it.id;
    return id;
}

}  // namespace

void ItemIcon::draw_icon(Painter& p, std::string_view id, Rect r, Color c) {
    const Frame frame{p, r.center(), std::min(r.w, r.h)};
    const Shades shades{c, c.lightened(0.35f), c.darkened(0.45f)};
    if (id.starts_with("ammo_")) return ammunition(frame, shades);
    if (id.starts_with("optic_")) return optic(frame, shades, id.substr(6));
    const auto figure = std::ranges::find(FIGURES, known(id), [](const auto& it) { return it.first; });
    figure != std::end(FIGURES) ? figure->second(frame, shades) : unknown(frame, shades);
}

}  // namespace game
