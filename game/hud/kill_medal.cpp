/*
 * Paints the medal for a kill: a star with an icon, wings and pips for a streak, and two lines of
 * text. kind_of picks the kind, which sets colour and icon. draw_kill_mark works out the room
 * needed and hands hud.stand a callback that runs draw_medal. There everything follows from the
 * medal's age t, with no state kept between calls, and is painted from back to front.
 */
#include "game/hud/kill_medal.h"

#include <array>
#include <cmath>

#include "engine/base/printf_text.h"
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

struct Look {
    Color color;
    std::string_view title;
};
// Indexed by int(kind), so the rows must keep the order of MedalKind's values.
constexpr Look MARKS[] = {{{0.95f, 0.2f, 0.15f, 1}, "ABATE"},
                          {{1.0f, 0.76f, 0.18f, 1}, "TIRO NA CABECA"},
                          {{0.55f, 0.8f, 1.0f, 1}, "FACADA"},
                          {{1.0f, 0.52f, 0.12f, 1}, "GRANADA"}};
// Indexed by the streak itself. title() starts reading at 2 and stays at 5, so a streak of 7 is
// still "MASSACRE!".
constexpr std::string_view STREAK_NAMES[] = {
    "", "ABATE", "DUPLO ABATE", "TRIPLO ABATE", "QUADRUPLO ABATE", "MASSACRE!"};
constexpr Color kDark{0.05f, 0.05f, 0.06f, 1};

// Paints round the medal's middle, in its own unit.
struct Icon {
    Painter& p;
    Vec2 middle;
    float k, alpha;
    // Scales the colour's own alpha, so the whole icon fades along with the medal.
    Color faded(Color c) const { return c.with_alpha(c.a * alpha); }
    Vec2 at(Vec2 v) const { return middle + v * k; }
    void disc(Vec2 v, float r, Color c) const { p.disc(at(v), r * k, faded(c)); }
    void ring(Vec2 v, float r, Color c, float width) const { p.ring(at(v), r * k, faded(c), width * k); }
    void line(Vec2 a, Vec2 b, Color c, float width) const { p.line(at(a), at(b), faded(c), width * k); }
    void box(float x, float y, float w, float h, Color c) const {
        p.rect({middle.x + x * k, middle.y + y * k, w * k, h * k}, faded(c));
    }
    // Takes at most 8 points, the size of placed; the largest shape here has 5.
    void shape(std::initializer_list<Vec2> points, Color c) const {
        std::array<Vec2, 8> placed;
        size_t count = 0;
        for (Vec2 it : points) placed[count++] = at(it);
        p.polygon(std::span(placed.data(), count), faded(c));
    }
};

void draw_skull(const Icon& i, bool aimed) {
    const Color bone{0.96f, 0.94f, 0.88f, 1};
    i.disc({0, -6}, 20, bone);
    i.box(-12, 4, 24, 16, bone);
    for (float x : {-8.0f, 8.0f}) i.disc({x, -4}, 6, kDark);
    i.shape({{0, 2}, {3.5f, 8}, {-3.5f, 8}}, kDark);
    for (float x : {-6.0f, 0.0f, 6.0f}) i.line({x, 12}, {x, 20}, kDark, 1.5f);
    if (!aimed) return;
    const Color red{1, 0.22f, 0.15f, 1};
    // The sight is centred on (0, -2); its four strokes run from 20 to 33 and so cross the ring at
    // 27.
    i.ring({0, -2}, 27, red, 2.5f);
    for (Vec2 way : {Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)})
        i.line(Vec2(0, -2) + way * 20.0f, Vec2(0, -2) + way * 33.0f, red, 2.5f);
}

void draw_knife(const Icon& i) {
    i.p.push_transform(i.middle, -0.75f);
    // The transform already puts the origin at the medal's middle, so this Icon starts from {0,
    // 0}; with the old middle the shift would count twice.
    Icon t{i.p, {0, 0}, i.k, i.alpha};
    t.shape({{-6, 4}, {-6, -18}, {0, -32}, {6, -18}, {6, 4}}, {0.85f, 0.9f, 0.95f, 1});
    t.line({0, -24}, {0, 2}, {0.6f, 0.66f, 0.72f, 1}, 2);
    t.box(-10, 4, 20, 4, {0.5f, 0.52f, 0.55f, 1});
    t.box(-4.5f, 8, 9, 20, {0.35f, 0.22f, 0.12f, 1});
    i.p.pop();
}

void draw_grenade(const Icon& i) {
    i.disc({0, 6}, 18, {0.45f, 0.55f, 0.25f, 1});
    i.box(-17, 3, 34, 5, {0.3f, 0.38f, 0.16f, 1});
    i.box(-6, -20, 12, 10, {0.45f, 0.45f, 0.46f, 1});
    i.line({6, -18}, {17, -2}, {0.7f, 0.7f, 0.72f, 1}, 3.5f);
    i.ring({-12, -18}, 6, {0.75f, 0.75f, 0.78f, 1}, 2);
}

// With no pairs, as for a single kill, nothing is drawn. Each further pair sits 15 units farther
// out, darker and shorter: the inner edge is 38 high on the first and 23 on the fourth. side
// mirrors the x offsets only.
void draw_wings(const HudPaint& hud, Vec2 at, float k, int pairs, Color color, float a) {
    for (int i = 0; i < pairs; ++i)
        for (float side : {-1.0f, 1.0f}) {
            float x = float(52 + 15 * i) * side, n = float(i);
            const Vec2 wing[] = {at + Vec2(x, -24 + 3 * n) * k, at + Vec2(x + 18 * side, -30 + 5 * n) * k,
                                 at + Vec2(x + 26 * side, 6 - 2 * n) * k,
                                 at + Vec2(x + 8 * side, 14 - 2 * n) * k};
            hud.p.polygon(wing, color.darkened(0.15f + 0.1f * n).with_alpha(0.95f * a));
            hud.p.polyline(wing, color.lightened(0.4f).with_alpha(0.8f * a), 1.5f * hud.s, true);
        }
}

}  // namespace

// The family goes before the headshot, so a knife or grenade kill keeps its own kind even when it
// hit the head.
MedalKind KillMedal::kind_of(std::string_view weapon, bool headshot) {
    const std::string_view family = WeaponData::family_named(weapon);
    if (family == "knife") return MedalKind::faca;
    if (family == "grenade") return MedalKind::granada;
    return headshot ? MedalKind::cabeca : MedalKind::abate;
}

std::string KillMedal::title() const {
    return std::string(streak > 1 ? STREAK_NAMES[std::min(streak, 5)] : MARKS[int(kind)].title);
}

std::string KillMedal::subtitle() const {
    std::string text;
    // Puts the separator only between two pieces that both have text, so an empty victim leaves no
    // stray dash.
    auto add = [&text](std::string_view piece) {
        if (!text.empty() && !piece.empty()) text += "  -  ";
        text += piece;
    };
    // From a streak of 2 the title names the streak instead of the kind, so the headshot is told
    // here.
    if (streak > 1 && headshot) add("NA CABECA");
    add(victim);  // dummies have no name
    add(weapon);
    // A negative distance means there is none to show; 0 still gives "0 m".
    if (dist >= 0) add(printf_text("%d m", round_i(dist)));
    return text;
}

void draw_kill_mark(const HudPaint& hud, const KillMedal& medal) {
    const float s = hud.s,
                wide = std::max(hud.width(medal.title(), 21, true), hud.width(medal.subtitle(), 13));
    // The margins cover the medal at rest: the pips reach 0.62 * (67 + 6), about 45 units, above
    // the middle, and the lower text line has its baseline about 79 below it.
    const float middle = 0.215f * hud.h, up = 46, down = 84;  // units, from the middle
    // medal is copied into the callback but hud is not, so hud must still be there when it runs.
    hud.stand(HudColumn::medals, Weight::news, {hud.c.x - wide / 2, middle - up * s, wide, (up + down) * s},
              [&hud, medal, middle](float) {
                  draw_medal(hud, medal, {hud.c.x, middle});
              });
}

void draw_medal(const HudPaint& hud, const KillMedal& medal, Vec2 at) {
    const float t = medal.t, s = hud.s;
    const Color color = MARKS[int(medal.kind)].color;
    // Full until 1.8, gone from 2.3 on.
    const float a = 1 - smoothstep(1.8f, 2.3f, t);
    // The size drops from 1.9 at the start to 1 at 0.13, swells to 1.07 at 0.255 and is back at 1
    // from 0.38 on.
    const float pop =
        1 + 0.9f * (1 - smoothstep(0, 0.13f, t)) + 0.07f * std::sin(kPi * clamp01((t - 0.13f) / 0.25f));
    // m is the steady unit and k the one that pops. What must not jump, like the text, is placed
    // with m.
    const float m = 0.62f * s, k = m * pop;

    hud.p.disc(at, 70 * k, color.with_alpha(0.12f * a));
    if (t < 0.45f) {
        // A ring spreads from 50 to 160 units while it thins from 6 to 2 and fades out; halfway, q
        // = 0.5 gives 105 and 4.
        float q = t / 0.45f;
        hud.p.ring(at, (50 + 110 * q) * m, color.lightened(0.3f).with_alpha(0.85f * (1 - q)),
                   (6 - 4 * q) * m);
    }
    // Before the star, which then covers the wings' inner edges at 52 units.
    draw_wings(hud, at, k, std::min(medal.streak - 1, 4), color, a);

    std::array<Vec2, 16> star;
    for (int i = 0; i < 16; ++i) {
        // Starts straight up and goes on by 22.5 degrees; even points reach 60 and odd ones 47,
        // which makes eight tips.
        float angle = -kPi / 2 + float(i) * kPi / 8, r = (i % 2 ? 47.0f : 60.0f) * k;
        star[size_t(i)] = at + Vec2(std::cos(angle), std::sin(angle)) * r;
    }
    hud.p.polygon(star, color.darkened(0.45f).with_alpha(0.95f * a));
    hud.p.polyline(star, color.with_alpha(0.9f * a), 2 * s, true);
    hud.p.disc(at, 44 * k, kDark.with_alpha(0.95f * a));
    hud.p.ring(at, 44 * k, color.with_alpha(a), 5 * k);
    hud.p.ring(at, 37 * k, color.with_alpha(0.45f * a), 1.5f * k);

    const Icon icon{hud.p, at, k, a};
    if (medal.kind == MedalKind::faca)
        draw_knife(icon);
    else if (medal.kind == MedalKind::granada)
        draw_grenade(icon);
    else
        draw_skull(icon, medal.kind == MedalKind::cabeca);

    // One pip for each kill up to 6, centred as a row: three stand at -16, 0 and 16, four at -24,
    // -8, 8 and 24. Their height uses k, so they stay clear of the star's tip while it pops.
    int pips = std::min(medal.streak, 6);
    for (int i = 0; i < pips; ++i) {
        Vec2 pip = at + Vec2((float(i) - float(pips - 1) / 2) * 16 * m, -67 * k);
        hud.p.polygon(
            {pip + Vec2(0, -6) * m, pip + Vec2(5, 0) * m, pip + Vec2(0, 6) * m, pip + Vec2(-5, 0) * m},
            color.lightened(0.25f).with_alpha(a));
    }
    float baseline = at.y + 64 * m + 20 * s;
    hud.centered(baseline, medal.title(), 21, color.lightened(0.35f).with_alpha(a), true);
    if (std::string below = medal.subtitle(); !below.empty())
        hud.centered(baseline + 19 * s, below, 13, white(0.8f * a));
}

}  // namespace game
