// The styled box: shadow, fill and border follow one outline.
#include <array>

#include "engine/ui/painter.h"

namespace engine {

namespace {

constexpr int kShadowBands = 6;

struct Sides {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// A rectangle with round corners, its sides moved inward. Every call with the same number of pieces gives as
// many points in the same order, so that two outlines can be joined.
std::vector<Vec2> outline(Rect r, const Corners& radius, bool cut, int pieces, Sides in = {}) {
    struct Corner {
        Vec2 at, inward;
        float radius, side_x, side_y;
    };
    const Corner corners[] = {{{r.x, r.y}, {1, 1}, radius.top_left, in.left, in.top},
                              {{r.x + r.w, r.y}, {-1, 1}, radius.top_right, in.right, in.top},
                              {{r.x + r.w, r.y + r.h}, {-1, -1}, radius.bottom_right, in.right, in.bottom},
                              {{r.x, r.y + r.h}, {1, -1}, radius.bottom_left, in.left, in.bottom}};
    // A cut stays parallel at the right distance when its ends move by less than the sides do.
    float share = cut ? 2 - std::sqrt(2.0f) : 1, most = std::min(r.w, r.h) / 2;
    std::vector<Vec2> points;
    points.reserve(size_t(4 * (pieces + 1)));
    float step = kPi / 2 / float(pieces), c = std::cos(step), s = std::sin(step);
    Vec2 from{-1, 0};  // a quarter of a turn for each corner
    for (const Corner& corner : corners) {
        Vec2 sides{corner.side_x, corner.side_y},
            round = glm::max(std::min(corner.radius, most) - sides * share, Vec2(0));
        Vec2 way = from, center = corner.at + corner.inward * (sides + round);
        for (int i = 0; i <= pieces; ++i) {
            points.push_back(center + way * round);
            way = {way.x * c - way.y * s, way.x * s + way.y * c};
        }
        from = {-from.y, from.x};
    }
    return points;
}

}  // namespace

Box blend(const Box& a, const Box& b, float t) {
    Box mixed = b;
    auto mix = [t](Color from, Color to) {  // a colour that is not there has no hue either
        if (from.a <= 0) from = to.with_alpha(0);
        if (to.a <= 0) to = from.with_alpha(0);
        return lerp(from, to, t);
    };
    mixed.fill = mix(a.fill, b.fill), mixed.border = mix(a.border, b.border),
    mixed.shadow = mix(a.shadow, b.shadow);
    return mixed;
}

void Painter::box(Rect r, const Box& style) {
    if (unseen() || !(r.w > 0 && r.h > 0)) return;
    r = on_pixels(r);
    const Corners& c = style.radius;
    float largest = std::max({c.top_left, c.top_right, c.bottom_right, c.bottom_left});
    bool cut = style.cut_corners;
    int pieces = cut || largest <= 0 ? 1 : std::clamp(int(std::sqrt(largest * scale()) * 2), 2, 24);
    auto mapped = [&](std::vector<Vec2> points) {
        for (Vec2& p : points) p = map(p);
        return points;
    };
    use_plain();

    if (style.shadow.a > 0 && style.shadow_size > 0) {
        Rect under = {r.x + style.shadow_offset.x, r.y + style.shadow_offset.y, r.w, r.h};
        int fine = cut ? 1 : std::max(pieces, 6);
        uint32_t count = uint32_t(4 * (fine + 1)), first = uint32_t(out_.vertices.size());
        for (int k = 0; k <= kShadowBands; ++k) {
            float way = float(k) / kShadowBands, by = -style.shadow_size * way;
            Color color = shown(style.shadow.with_alpha(style.shadow.a * (1 - way) * (1 - way)));
            for (Vec2 p : mapped(outline(under, c, cut, fine, {by, by, by, by}))) vertex(p, color);
        }
        for (uint32_t k = 0; k < kShadowBands; ++k)
            for (uint32_t i = 0; i < count; ++i) {
                uint32_t a = first + k * count, b = a + count, next = (i + 1) % count;
                quad(a + i, b + i, b + next, a + next);
            }
        if (style.shadow_offset != Vec2(0))  // it shows from under the box, so it has a middle
            for (uint32_t i = 1; i + 1 < count; ++i) triangle(first, first + i, first + i + 1);
    }

    Sides border{style.border_left, style.border_top, style.border_right, style.border_bottom};
    if (upright())  // whole pixels
        for (float* width : {&border.left, &border.top, &border.right, &border.bottom})
            *width = *width > 0 ? std::max(std::round(*width * scale()), 1.0f) / scale() : 0;
    bool bordered = style.border.a > 0 && border.left + border.top + border.right + border.bottom > 0;
    if (largest > 0) {
        std::vector<Vec2> outside = mapped(outline(r, c, cut, pieces));
        if (Color color = shown(style.fill); color.a > 0) fill(outside, std::span(&color, 1));
        if (bordered) band(outside, mapped(outline(r, c, cut, pieces, border)), shown(style.border));
        return;
    }
    if (style.fill.a > 0) rect(r, style.fill);
    if (!bordered) return;
    float inner = r.h - border.top - border.bottom;
    rect({r.x, r.y, r.w, border.top}, style.border);
    rect({r.x, r.y + r.h - border.bottom, r.w, border.bottom}, style.border);
    rect({r.x, r.y + border.top, border.left, inner}, style.border);
    rect({r.x + r.w - border.right, r.y + border.top, border.right, inner}, style.border);
}

}  // namespace engine
