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
    bool sharp = upright() && std::abs(ratio * scale - 1) < 0.02f;

    auto layer = [&](float stroke, Color color) {
        color = shown(color);
        if (color.a <= 0) return;
        float pen = baseline.x;
        char32_t before = 0;
        for (size_t at = 0; at < text.size();) {
            char32_t letter = next_letter(text, at);
            if (before) pen += font.kerning(before, letter, style.size, style.bold);
            before = letter;
            Vec2 start = map({pen, baseline.y});
            int quarter = 0;
            if (sharp) {
                float step = size < 40 ? 4 : 1;  // large letters need no finer places
                start = {std::round(start.x * step) / step, std::round(start.y)};
                quarter = int((start.x - std::floor(start.x)) * 4);
                start.x = std::floor(start.x);
            }
            const Glyph& glyph = font.glyph(letter, size, style.bold, stroke / ratio, quarter);
            float from = pen;
            pen += font.advance(letter, style.size, style.bold);
            if (glyph.box.w <= 0) continue;

            Rect box = glyph.box, uv = glyph.uv;
            if (left > -kInfinity) {
                float low = (left - from) / ratio, high = (right - from) / ratio;
                float x0 = std::max(box.x, low), x1 = std::min(box.x + box.w, high);
                if (x1 <= x0) continue;
                uv.x += uv.w * (x0 - box.x) / box.w, uv.w *= (x1 - x0) / box.w;
                box.x = x0, box.w = x1 - x0;
            }
            Vec2 x = sharp ? Vec2(1, 0) : now_.axis_x * ratio, y = sharp ? Vec2(0, 1) : now_.axis_y * ratio;
            use(Atlas::shared().page(glyph.page), true);
            uint32_t first = uint32_t(out_.vertices.size());
            for (Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)})
                vertex(start + x * (box.x + box.w * corner.x) + y * (box.y + box.h * corner.y), color,
                       {uv.x + uv.w * corner.x, uv.y + uv.h * corner.y});
            quad(first, first + 1, first + 2, first + 3);
        }
    };
    if (style.outline > 0) layer(style.outline, style.outline_color);
    layer(0, style.color);
}

}  // namespace engine
