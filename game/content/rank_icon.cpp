#include "game/content/rank_icon.h"

#include <algorithm>
#include <array>

namespace game {
namespace {

constexpr Color GREEN{0.16f, 0.22f, 0.13f}, GREEN_D{0.1f, 0.14f, 0.08f}, GOLD{0.93f, 0.74f, 0.32f},
    GOLD_D{0.62f, 0.45f, 0.16f}, SILVER{0.88f, 0.9f, 0.93f};
constexpr int kFirstOfficer = 7, kFirstGeneral = 14;

Vec2 round_about(Vec2 center, float radius, float angle) {
    return center + radius * Vec2(std::cos(angle), std::sin(angle));
}

void shield(Painter& p, Rect r, bool officer) {
    std::vector<Vec2> outline;
    const float middle = r.x + r.w / 2;
    if (officer) {
        for (int i = 0; i <= 8; ++i)
            outline.push_back(round_about({middle, r.y + r.w / 2}, r.w / 2, kPi + float(i) * kPi / 8));
    } else {
        outline = {{r.x, r.y + 0.45f * r.w}, {middle, r.y}, {r.x + r.w, r.y + 0.45f * r.w}};
    }
    outline.push_back({r.x + r.w, r.y + r.h});
    outline.push_back({r.x, r.y + r.h});
    std::vector<Vec2> field = outline;
    for (Vec2& at : field) at = lerp(r.center(), at, 0.86f);
    p.polygon(outline, GREEN);
    p.polygon(field, lerp(GREEN_D, GREEN, 0.5f));
    p.polyline(outline, GOLD_D, std::max(0.025f * r.h, 1.0f), true);
    if (officer) p.disc({middle, r.y + 0.32f * r.w}, 0.11f * r.w, GOLD);
}

void chevron(Painter& p, Vec2 at, float unit) {
    const Vec2 left = at + unit * Vec2(-1, 0.36f), tip = at - unit * Vec2(0, 0.1f),
               right = at + unit * Vec2(1, 0.36f), thick = unit * Vec2(0, 0.2f);
    p.polygon({left, tip, right, right + thick, tip + thick, left + thick}, GOLD);
    p.polyline(std::array{left + thick, tip + thick, right + thick}, GOLD_D);
}

void rocker(Painter& p, Vec2 at, float unit) {
    p.arc(at - unit * Vec2(0, 0.9f), 1.05f * unit, 0.28f * kPi, 0.72f * kPi, GOLD, 0.18f * unit);
}

void star(Painter& p, Vec2 at, float radius, Color color, bool filled = true) {
    std::array<Vec2, 10> points;
    for (size_t i = 0; i < points.size(); ++i)
        points[i] = round_about(at, i % 2 ? 0.42f * radius : radius, -kPi / 2 + float(i) * kPi / 5);
    if (!filled) return p.polyline(points, color, std::max(0.18f * radius, 1.0f), true);
    p.polygon(points, color);
    p.polyline(points, color.darkened(0.35f), 1, true);
}

void star_in_laurel(Painter& p, Vec2 at, float unit) {
    const float radius = 0.46f * unit;
    p.arc(at, radius, 0.6f * kPi, 1.45f * kPi, GOLD, 0.22f * radius);
    p.arc(at, radius, -0.45f * kPi, 0.4f * kPi, GOLD, 0.22f * radius);
    for (int i = 0; i < 5; ++i)
        for (float side : {-1.0f, 1.0f})
            p.disc(round_about(at, radius, kPi / 2 + side * (0.5f + 0.4f * float(i))), 0.16f * radius,
                   GOLD_D);
    star(p, at, 0.24f * unit, GOLD);
}

}  // namespace

void RankIcon::draw_rank(Painter& p, int rank, Rect area) {
    Rect r = area;
    r.w = std::min(area.w, 0.62f * area.h);
    r.x += (area.w - r.w) / 2;
    const float unit = 0.36f * r.w;
    auto on = [&](float height, float units = 0) {
        return Vec2(r.x + r.w / 2, r.y + height * r.h + units * unit);
    };
    auto column = [&](int count, float height, float spacing, auto mark) {
        for (int i = 0; i < count; ++i) mark(on(height, (float(i) - float(count - 1) / 2) * spacing));
    };
    auto chevrons = [&](int count, float height) {
        column(count, height, 0.4f, [&](Vec2 at) { chevron(p, at, unit); });
    };
    auto stars = [&](int count, float height, float spacing, float radius, Color color) {
        column(count, height, spacing, [&](Vec2 at) { star(p, at, radius * unit, color); });
    };

    shield(p, r, rank >= kFirstOfficer);
    if (rank < 0) return;
    if (rank <= 2) return chevrons(rank + 1, 0.48f);
    if (rank <= 4) {
        chevrons(3, 0.36f);
        for (int i = 0; i < rank - 2; ++i) rocker(p, on(0.68f, 0.38f * float(i)), unit);
        return;
    }
    if (rank <= 6) {
        chevrons(3, 0.38f);
        const float side = rank == 6 ? 0.31f * unit : 0;
        star(p, on(0.8f) - Vec2(side, 0), 0.3f * unit, GOLD);
        if (side > 0) star(p, on(0.8f) + Vec2(side, 0), 0.3f * unit, GOLD);
        return;
    }
    if (rank == 7) return star(p, on(0.62f), 0.42f * unit, GOLD, false);
    if (rank <= 10) return stars(rank - 7, 0.58f, 0.85f, 0.36f, GOLD);
    if (rank < kFirstGeneral)
        return column(rank - 10, 0.62f, 0.92f, [&](Vec2 at) { star_in_laurel(p, at, unit); });
    if (rank != 16) return stars(rank - 12, 0.52f, 0.78f, 0.34f, SILVER);
    for (float row : {-0.45f, 0.45f})
        for (float side : {-0.4f, 0.4f}) star(p, on(0.46f, row) + Vec2(side * unit, 0), 0.34f * unit, SILVER);
}

}  // namespace game
