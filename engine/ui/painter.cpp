/*
 * Turns shapes into triangles and appends them to the Strokes given to the painter. Each push
 * saves the current state and changes a copy, which pop drops again. The shapes take their places,
 * opacity and clip from that state, so a later push does not touch what is already recorded. A
 * shape first picks its batch through use() or use_plain() and then adds its triangles, because
 * these are counted in the last batch.
 */
#include "engine/ui/painter.h"

#include <cassert>

#include "engine/ui/atlas.h"

namespace engine {

// --- state -------------------------------------------------------------------------------------------------

void Painter::push_transform(Vec2 move, float turn, Vec2 scale) {
    stack_.push_back(now_);
    State inner = now_;
    // Mapped by the outer axes, so the move is measured in the units around it and is neither
    // turned nor scaled by this call.
    inner.origin = map(move);
    if (turn != 0) {
        float c = std::cos(turn), s = std::sin(turn);
        // Both axes are made from the outer ones. A quarter turn takes the plain x axis (1, 0) to
        // (0, 1), which is downward and so clockwise.
        inner.axis_x = now_.axis_x * c + now_.axis_y * s;
        inner.axis_y = now_.axis_y * c - now_.axis_x * s;
    }
    inner.axis_x *= scale.x, inner.axis_y *= scale.y;
    now_ = inner;
}

void Painter::push_clip(Rect r) {
    stack_.push_back(now_);
    // The clip is the upright box around the four mapped corners. A square of 10 turned by 45
    // degrees therefore clips to about 14 by 14.
    Vec2 low(kInfinity), high(-kInfinity);
    for (Vec2 corner :
         {Vec2(r.x, r.y), Vec2(r.x + r.w, r.y), Vec2(r.x, r.y + r.h), Vec2(r.x + r.w, r.y + r.h)})
        low = glm::min(low, map(corner)), high = glm::max(high, map(corner));
    low = glm::round(low), high = glm::round(high);
    if (now_.clip.w > 0) {
        low = glm::max(low, Vec2(now_.clip.x, now_.clip.y));
        high = glm::min(high, Vec2(now_.clip.x + now_.clip.w, now_.clip.y + now_.clip.h));
    }
    now_.clip = {low.x, low.y, high.x - low.x, high.y - low.y};
    // An empty clip means no clip to the batches and to the next push_clip, so emptiness needs its
    // own flag. It stays set for inner clips until pop.
    now_.nothing |= !(now_.clip.w > 0 && now_.clip.h > 0);
}

void Painter::push_opacity(float opacity) {
    stack_.push_back(now_);
    now_.opacity *= clamp01(opacity);
}

void Painter::pop() {
    assert(!stack_.empty());
    now_ = stack_.back();
    stack_.pop_back();
}

// --- triangles ---------------------------------------------------------------------------------------------

void Painter::use(const TexturePtr& texture, bool alpha_only) {
    if (!out_.batches.empty()) {
        const PaintBatch& last = out_.batches.back();
        // Only the last batch may be continued; joining an earlier one would change the order of
        // painting.
        if (last.texture == texture && last.alpha_only == alpha_only && last.clip == now_.clip) return;
    }
    out_.batches.push_back({texture, alpha_only, now_.clip, uint32_t(out_.indices.size()), 0});
}

void Painter::use_plain() {
    Atlas& atlas = Atlas::shared();
    // Set before the early return, since vertex() and rect_gradient() read it next. An open mask
    // batch is continued whatever its page, so this spot has to be white on each of them.
    white_ = atlas.white();
    if (!out_.batches.empty() && out_.batches.back().alpha_only && out_.batches.back().clip == now_.clip)
        return;
    use(atlas.page(0), true);
}

uint32_t Painter::vertex(Vec2 at, Color color, Vec2 uv) {
    out_.vertices.push_back({at, uv, color});
    return uint32_t(out_.vertices.size() - 1);
}

void Painter::triangle(uint32_t a, uint32_t b, uint32_t c) {
    out_.indices.insert(out_.indices.end(), {a, b, c});
    out_.batches.back().index_count += 3;
}

void Painter::tile(Vec2 corner, Vec2 x, Vec2 y, Rect uv, Color color) {
    uint32_t a = uint32_t(out_.vertices.size());
    out_.vertices.insert(out_.vertices.end(), {{corner, {uv.x, uv.y}, color},
                                               {corner + x, {uv.x + uv.w, uv.y}, color},
                                               {corner + x + y, {uv.x + uv.w, uv.y + uv.h}, color},
                                               {corner + y, {uv.x, uv.y + uv.h}, color}});
    out_.indices.insert(out_.indices.end(), {a, a + 1, a + 2, a, a + 2, a + 3});
    out_.batches.back().index_count += 6;
}

// --- rectangles --------------------------------------------------------------------------------------------

Rect Painter::on_pixels(Rect r) const {
    if (!upright() || r.w <= 0 || r.h <= 0) return r;
    // The sides are rounded, not the size, so neighbours that share a side still meet. At scale 1,
    // a span from 10.2 to 10.4 rounds to 10 and 10, then widens to 10 and 11.
    Vec2 k{now_.axis_x.x, now_.axis_y.y}, low = glm::round(map({r.x, r.y})),
                                          high = glm::round(map({r.x + r.w, r.y + r.h}));
    high = glm::max(high, low + 1.0f);  // a thin line stays
    // Back to the caller's units, so that map() lands on the whole pixels. upright() has made sure
    // that k is above zero.
    low = (low - now_.origin) / k, high = (high - now_.origin) / k;
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void Painter::rect_gradient(Rect r, Color top_left, Color top_right, Color bottom_right, Color bottom_left) {
    if (unseen() || !(r.w > 0 && r.h > 0)) return;
    r = on_pixels(r);
    Vec2 points[] = {map({r.x, r.y}), map({r.x + r.w, r.y}), map({r.x + r.w, r.y + r.h}),
                     map({r.x, r.y + r.h})};
    Color colors[] = {shown(top_left), shown(top_right), shown(bottom_right), shown(bottom_left)};
    use_plain();
    if (!upright()) return fill(points, colors);
    if (colors[0] == colors[1] && colors[0] == colors[2] && colors[0] == colors[3]) {
        // The uv has no size, so all four corners read the same white spot.
        Vec2 way = points[2] - points[0];
        return tile(points[0], {way.x, 0}, {0, way.y}, {white_.x, white_.y, 0, 0}, colors[0]);
    }
    // Four colours that do not lie on one slope would show the diagonal between two triangles.
    Vec4 bent = glm::abs(colors[0].rgba() + colors[2].rgba() - colors[1].rgba() - colors[3].rgba());
    // Zero for a plain slope from left to right, which needs one quad. One opaque black corner
    // among three white ones gives 3, and so 8 by 8 quads.
    float bend = bent.x + bent.y + bent.z + bent.w;
    uint32_t parts = bend > 0.02f ? 8 : 1, first = uint32_t(out_.vertices.size());
    for (uint32_t y = 0; y <= parts; ++y)
        for (uint32_t x = 0; x <= parts; ++x) {
            Vec2 share = Vec2(x, y) / float(parts);
            Color above = lerp(colors[0], colors[1], share.x), below = lerp(colors[3], colors[2], share.x);
            vertex(points[0] + (points[2] - points[0]) * share, lerp(above, below, share.y));
        }
    for (uint32_t y = 0; y < parts; ++y)
        for (uint32_t x = 0; x < parts; ++x) {
            // A row has parts + 1 vertices, so b lies right below a.
            uint32_t a = first + y * (parts + 1) + x, b = a + parts + 1;
            quad(a, a + 1, b + 1, b);
        }
}

void Painter::rect_outline(Rect r, Color color, float width) { box(r, Box().with_border(width, color)); }

void Painter::picture(const TexturePtr& texture, Rect r, Color tint, Fit fit, Rect part) {
    if (unseen() || !texture || !(r.w > 0 && r.h > 0)) return;
    Vec2 size{float(texture->image.width) * part.w, float(texture->image.height) * part.h};
    if (fit != Fit::stretch && size.x > 0 && size.y > 0) {
        // A picture of 200 by 100 in a square of 100 has the factors 0.5 and 1. Fitted, it is 100
        // by 50 with 25 free above and below; covering, the middle half of its width fills the
        // square.
        float fitted = std::min(r.w / size.x, r.h / size.y), covering = std::max(r.w / size.x, r.h / size.y);
        if (fit == Fit::fitted) {
            Vec2 inner = size * fitted, center = r.center();
            r = {center.x - inner.x / 2, center.y - inner.y / 2, inner.x, inner.y};
        } else if (fit == Fit::covering) {
            Vec2 share = Vec2(r.w, r.h) / (size * covering);
            part = {part.x + part.w * (1 - share.x) / 2, part.y + part.h * (1 - share.y) / 2,
                    part.w * share.x, part.h * share.y};
        } else {
            // One unit of r shows one texel. The part grows beyond 1 when r is larger than the
            // picture, which repeats only if the texture is sampled that way.
            part.w = r.w / float(texture->image.width), part.h = r.h / float(texture->image.height);
        }
    }
    // After the fitting, because centring can leave the sides between pixels.
    r = on_pixels(r);
    use(texture, false);
    tile(map({r.x, r.y}), now_.axis_x * r.w, now_.axis_y * r.h, part, shown(tint));
}

}  // namespace engine
