#pragma once
// Paints in pixels: x to the right, y downward, angles clockwise. What is painted is recorded as triangles sorted by
// texture and replayed until the next repaint. Edges are antialiased.
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/data/image.h"

namespace engine {

class Font;

struct PaintVertex {
    Vec2 position;
    Vec2 uv;
    Color color;  // may exceed 1
};

struct PaintBatch {
    TexturePtr texture;       // null: plain colour
    bool alpha_only = false;  // the texture is a mask (glyphs)
    Rect clip;                // pixels; empty: none
    uint32_t first_index = 0, index_count = 0;
};

struct Strokes {
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<PaintBatch> batches;
    void clear() { vertices.clear(), indices.clear(), batches.clear(); }
};

enum class Align : uint8_t { left, center, right };

struct Box {  // a styled box
    Color fill{0, 0, 0, 0};
    Color border{0, 0, 0, 0};
    float border_left = 0, border_top = 0, border_right = 0, border_bottom = 0;
    float radius = 0;        // of the corners
    bool cut_corners = false;  // straight instead of round
    Color shadow{0, 0, 0, 0};
    float shadow_size = 0;
    Vec2 shadow_offset{0};
    float pad_x = 0, pad_y = 0;  // room around contents
    Box& with_border(float width, Color color) {
        border_left = border_top = border_right = border_bottom = width;
        border = color;
        return *this;
    }
};

class Painter {
public:
    explicit Painter(Strokes& into) : out_(into) {}

    // --- state, pushed and popped --------------------------------------------------------------------------
    void push_transform(Vec2 move, float turn = 0, Vec2 scale = Vec2(1));
    void push_clip(Rect clip);
    void push_opacity(float opacity);
    void pop();

    // --- shapes --------------------------------------------------------------------------------------------
    void rect(Rect r, Color color);
    void rect_outline(Rect r, Color color, float width = 1);
    void rect_gradient(Rect r, Color top_left, Color top_right, Color bottom_right, Color bottom_left);
    void box(Rect r, const Box& style);
    void line(Vec2 a, Vec2 b, Color color, float width = 1);
    void polyline(std::span<const Vec2> points, Color color, float width = 1, bool closed = false);
    void arc(Vec2 center, float radius, float from, float to, Color color, float width = 1, int segments = 32);
    void disc(Vec2 center, float radius, Color color);
    void ring(Vec2 center, float radius, Color color, float width = 1) { arc(center, radius, 0, 2 * kPi, color, width, 48); }
    void polygon(std::span<const Vec2> points, Color color);                          // also concave
    void polygon(std::span<const Vec2> points, std::span<const Color> colors);        // a colour a corner
    void ellipse_gradient(Rect r, Color center, Color edge);

    enum class Fit : uint8_t { stretch, fitted, covering, tiled };
    void picture(const TexturePtr& texture, Rect r, Color tint = {}, Fit fit = Fit::stretch, Rect part = {0, 0, 1, 1});

    // --- text: the baseline's left end; size in whole pixels ------------------------------------------------
    struct TextStyle {
        int size = 16;
        Color color;
        float outline = 0;               // pixels, under the fill
        Color outline_color{0, 0, 0, 1};
        Align align = Align::left;
        float width = -1;                // for the alignment; longer texts are clipped
        bool bold = false;
        const Font* font = nullptr;      // null: the interface's
    };
    void text(Vec2 baseline, std::string_view text, const TextStyle& style);
    void text(Vec2 baseline, std::string_view text, int size, Color color) { this->text(baseline, text, TextStyle{size, color}); }

private:
    struct State {
        Vec2 axis_x{1, 0}, axis_y{0, 1}, origin{0};
        Rect clip;
        float opacity = 1;
    };
    friend class Font;
    Strokes& out_;
    State now_;
    std::vector<State> stack_;
};

}  // namespace engine
