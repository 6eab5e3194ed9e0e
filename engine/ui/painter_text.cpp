/*
 * Turns a string into textured tiles, one for each letter with a picture, from glyphs made for the
 * size on the screen. The pen moves in the caller's units while glyph boxes are in glyph pixels,
 * and ratio leads from the second to the first. An outline is a layer of its own, drawn before the
 * letters. If Strokes::keeps_writings is on, the place of the text is then measured from the
 * vertices that the letters added.
 */
#include "engine/base/text.h"
#include "engine/ui/atlas.h"
#include "engine/ui/font.h"
#include "engine/ui/painter.h"

namespace engine {

void Painter::text(Vec2 baseline, std::string_view text, const TextStyle& style) {
    if (unseen() || text.empty() || style.size <= 0) return;
    const Font& font = style.font ? *style.font : Font::standard();

    float left = -kInfinity, right = kInfinity;  // of the clipped part
    if (style.width >= 0) {
        float spare = style.width - font.width(text, style.size, style.bold);
        // A text too wide for its space starts at the left whatever its alignment, and is cut at
        // both limits.
        if (spare < 0)
            left = baseline.x, right = baseline.x + style.width;
        else if (style.align == Align::center)
            baseline.x += spare / 2;
        else if (style.align == Align::right)
            baseline.x += spare;
    }

    // Letters are drawn at the size that they have on the screen, so scaled texts are sharp too.
    float scale = this->scale();
    int size = std::clamp(int(std::round(float(style.size) * scale)), 1, 1000);
    float ratio = float(style.size) / float(size);  // from the glyph's pixels to ours
    // Letters sit on whole pixels if rounding changed their size by less than 2 percent. A size of
    // 10 at scale 1.25 becomes 13 instead of 12.5, almost 4 percent off, and is mapped freely.
    bool sharp = upright() && std::abs(ratio * scale - 1) < 0.02f;

    auto layer = [&](float stroke, Color color) {
        color = shown(color);
        if (color.a <= 0) return;
        float pen = baseline.x, last_start = 0;
        char32_t last = 0;
        Font::Before before[2];  // the last letter, the one before it
        for (size_t at = 0; at < text.size();) {
            char32_t letter = next_letter(text, at);
            if (last) pen += font.kerning(last, letter, style.size, style.bold);
            last = letter;
            Vec2 start = map({pen, baseline.y});
            int quarter = 0;
            if (sharp) {
                float step = size < 40 ? 4 : 1;  // large letters need no finer places
                // 10.3 becomes 10.25, which is column 10 with quarter 1; from size 40 on, quarter
                // stays 0.
                start = {std::round(start.x * step) / step, std::round(start.y)};
                quarter = int((start.x - std::floor(start.x)) * 4);
                start.x = std::floor(start.x);
            }
            const Glyph& whole = font.glyph(letter, size, style.bold, stroke / ratio, quarter);
            int way = int(start.x - last_start);
            last_start = start.x;
            // Both distances are measured to the present letter, so the older one grows by this
            // step.
            before[0].way = way, before[1].way += way;
            const Glyph& glyph = sharp && stroke > 0 ? font.apart(whole, before) : whole;
            // The pointers are used for the next two letters, so the references from font.glyph
            // have to hold that long.
            before[1] = before[0], before[0] = {&whole, 0};
            float from = pen;
            pen += font.advance(letter, style.size, style.bold);
            // The pen has already moved on, so a space counts although nothing is drawn.
            if (glyph.box.w <= 0) continue;

            Rect box = glyph.box, uv = glyph.uv;
            if (left > -kInfinity) {
                float low = (left - from) / ratio, high = (right - from) / ratio;
                float x0 = std::max(box.x, low), x1 = std::min(box.x + box.w, high);
                if (x1 <= x0) continue;
                // The picture is cut by the same shares as the box, and before it, since the old
                // place and width are needed here.
                uv.x += uv.w * (x0 - box.x) / box.w, uv.w *= (x1 - x0) / box.w;
                box.x = x0, box.w = x1 - x0;
            }
            Vec2 x = sharp ? Vec2(1, 0) : now_.axis_x * ratio, y = sharp ? Vec2(0, 1) : now_.axis_y * ratio;
            use(Atlas::shared().page(glyph.page), true);
            tile(start + x * box.x + y * box.y, x * box.w, y * box.h, uv, color);
        }
    };
    if (style.outline > 0) layer(style.outline, style.outline_color);
    // Taken after the outline, so that the noted rectangle is that of the letters alone.
    const auto first = uint32_t(out_.vertices.size());
    layer(0, style.color);
    if (Strokes::keeps_writings) note(text, first, shown(style.color).a);
}

void Painter::note(std::string_view text, uint32_t first_vertex, float alpha) {
    // If no vertices were added, low stays above high and nothing is noted.
    Vec2 low(kInfinity), high(-kInfinity);
    for (size_t i = first_vertex; i < out_.vertices.size(); ++i) {
        low = glm::min(low, out_.vertices[i].position);
        high = glm::max(high, out_.vertices[i].position);
    }
    if (const Rect& clip = now_.clip; clip.w > 0) {
        low = glm::max(low, Vec2(clip.x, clip.y));
        high = glm::min(high, Vec2(clip.x + clip.w, clip.y + clip.h));
    }
    if (low.x < high.x && low.y < high.y)
        out_.writings.push_back({std::string(text),
                                 {low.x, low.y, high.x - low.x, high.y - low.y},
                                 alpha,
                                 uint32_t(out_.indices.size())});
}

}  // namespace engine
