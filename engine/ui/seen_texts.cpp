/*
 * Works on the finished list of painted layers, from the lowest to the highest. Noted writings are
 * moved to window coordinates, cut to their clip and dropped if too faint. Then each pair is
 * tested for a common rectangle, and for those that have one the triangles painted later are gone
 * through, to find how much they leave of both texts at its centre.
 */
#include "engine/ui/seen_texts.h"

#include <algorithm>
#include <map>

#include "engine/data/card_only.h"

namespace engine {
namespace {

constexpr float kReadable = 0.25f;  // of full strength

// Rectangles that do not meet give a width or height of 0, not a negative one.
Rect common(Rect a, Rect b) {
    const Vec2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    const Vec2 high(std::min(a.x + a.w, b.x + b.w), std::min(a.y + a.h, b.y + b.h));
    return {low.x, low.y, std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)};
}

bool within(Vec2 p, Vec2 a, Vec2 b, Vec2 c) {
    auto side = [p](Vec2 from, Vec2 to) {
        return (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x);
    };
    const float d = side(a, b), e = side(b, c), f = side(c, a);
    // Either sign will do, so the direction of a triangle does not matter; a point on an edge
    // counts as inside.
    return (d >= 0 && e >= 0 && f >= 0) || (d <= 0 && e <= 0 && f <= 0);
}

bool lets_through(const TexturePtr& texture) {
    static std::map<TexturePtr, bool> known;  // every pixel has to be looked at
    const auto [found, is_new] = known.try_emplace(texture);
    if (is_new) found->second = !opaque(pixels_of(texture));
    return found->second;
}

// How much of a point is still seen through the shapes and pictures that these strokes have from that index on.
float seen_through(const Controls::Painted& it, Vec2 point, uint32_t from) {
    const Strokes& s = *it.strokes;
    // This clip is in window coordinates, so it is tested before the shift; those of the batches
    // are in the coordinates of the strokes.
    if (it.clip.w > 0 && !it.clip.contains(point)) return 1;
    point -= it.at;
    float seen = 1;
    for (const PaintBatch& batch : s.batches) {
        if (batch.clip.w > 0 && !batch.clip.contains(point)) continue;
        const uint32_t end = batch.first_index + batch.index_count;
        for (uint32_t i = std::max(batch.first_index, from); i + 2 < end; i += 3) {
            const PaintVertex &a = s.vertices[s.indices[i]], &b = s.vertices[s.indices[i + 1]],
                              &c = s.vertices[s.indices[i + 2]];
            // The corners of a letter have different places in the texture, those of a plain shape
            // in such a batch share one. Letters do not count as a cover.
            const bool letter = batch.alpha_only && (a.uv != b.uv || b.uv != c.uv);
            if (letter || !within(point, a.position, b.position, c.position) ||
                (!batch.alpha_only && lets_through(batch.texture)))
                continue;
            // Covers multiply: two of half strength leave 0.25. The alpha is the mean of the
            // corners, not that at the point.
            seen *= 1 - clamp01((a.color.a + b.color.a + c.color.a) / 3 * it.opacity);
        }
    }
    return seen;
}

struct Text {
    TextsThatOverlap::One seen;
    float alpha;
    size_t layer;
    uint32_t end;  // of it in the strokes of its layer
};

std::vector<Text> texts_of(std::span<const Controls::Painted> painted) {
    std::vector<Text> found;
    for (size_t layer = 0; layer < painted.size(); ++layer) {
        const Controls::Painted& it = painted[layer];
        for (const Strokes::Writing& writing : it.strokes->writings) {
            Rect r{writing.r.x + it.at.x, writing.r.y + it.at.y, writing.r.w, writing.r.h};
            if (it.clip.w > 0) r = common(r, it.clip);
            // A writing of 0.4 in a layer of opacity 0.5 comes to 0.2 and is dropped.
            const float alpha = writing.alpha * it.opacity;
            if (r.w > 0 && alpha >= kReadable)
                found.push_back({{writing.text, r}, alpha, layer, writing.end});
        }
    }
    return found;
}

bool is_seen(std::span<const Controls::Painted> painted, const Text& text, Vec2 point) {
    // In its own layer a text is covered only by what was painted after it, in higher layers by
    // everything. No factor is above 1, so the loop may end as soon as too little is left.
    float seen = text.alpha * seen_through(painted[text.layer], point, text.end);
    for (size_t i = text.layer + 1; i < painted.size() && seen >= kReadable; ++i)
        seen *= seen_through(painted[i], point, 0);
    return seen >= kReadable;
}

// A title with its own shadow, or a name that two lists have at the same place.
bool is_one_text(const TextsThatOverlap::One& a, const TextsThatOverlap::One& b) {
    // At a height of 20, a shadow less than 10 pixels away still belongs to its title.
    return a.text == b.text && std::abs(a.r.x - b.r.x) < a.r.h / 2 && std::abs(a.r.y - b.r.y) < a.r.h / 2;
}

}  // namespace

std::vector<TextsThatOverlap> texts_that_overlap(std::span<const Controls::Painted> painted) {
    // pixels; of the lower one's height: tails and accents may meet
    constexpr float kBeside = 2, kShare = 0.2f;
    const std::vector<Text> texts = texts_of(painted);
    std::vector<TextsThatOverlap> found;
    for (size_t i = 0; i < texts.size(); ++i)
        for (size_t k = 0; k < i; ++k) {
            const Text &below = texts[k], &above = texts[i];
            const Rect both = common(below.seen.r, above.seen.r);
            // Heights of 20 and 30 have to share more than 4 pixels. The costly search through the
            // triangles comes last.
            if (both.w > kBeside && both.h > kShare * std::min(below.seen.r.h, above.seen.r.h) &&
                !is_one_text(below.seen, above.seen) && is_seen(painted, below, both.center()) &&
                is_seen(painted, above, both.center()))
                found.push_back({below.seen, above.seen});
        }
    return found;
}

}  // namespace engine
