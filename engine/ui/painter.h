#pragma once
// Paints in pixels: x to the right, y downward, angles clockwise. What is painted is recorded as triangles and
// replayed until the next repaint. Edges are antialiased; upright rectangles, boxes, lines and texts stand on whole
// pixels, so that they are sharp at every scale.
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
    TexturePtr texture;       // never null: plain shapes use a white spot of the glyphs' picture
    bool alpha_only = false;  // the texture is a mask (glyphs)
    Rect clip;                // whole pixels, placed like the vertices; empty: none
    uint32_t first_index = 0, index_count = 0;
};

struct Strokes {
    std::vector<PaintVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<PaintBatch> batches;
    struct Writing {
        std::string text;
        Rect r;  // of its letters, as far as they are seen
        float alpha = 1;
        uint32_t end = 0;  // what is painted over it has later indices
    };
    // Tests and tools that read the screen turn it on (seen_texts.h).
    static inline bool keeps_writings = false;
    std::vector<Writing> writings;
    void clear() { vertices.clear(), indices.clear(), batches.clear(), writings.clear(); }
};

enum class Align : uint8_t { left, center, right };

struct Corners {
    float top_left = 0, top_right = 0, bottom_right = 0, bottom_left = 0;
    constexpr Corners() = default;
    constexpr Corners(float all) : Corners(all, all, all, all) {}
    constexpr Corners(float tl, float tr, float br, float bl)
        : top_left(tl), top_right(tr), bottom_right(br), bottom_left(bl) {}
    bool operator==(const Corners&) const = default;
};

struct Box {  // a styled box
    Color fill{0, 0, 0, 0};
    Color border{0, 0, 0, 0};  // over the fill, inside the box
    float border_left = 0, border_top = 0, border_right = 0, border_bottom = 0;
    Corners radius{};
    bool cut_corners = false;  // straight instead of round
    Color shadow{0, 0, 0, 0};  // round the box, fading over its size
    float shadow_size = 0;
    Vec2 shadow_offset{0};
    float pad_x = 0, pad_y = 0;  // room around contents
    Box& with_border(float width, Color color) {
        border_left = border_top = border_right = border_bottom = width;
        border = color;
        return *this;
    }
    Box& with_pad(float x, float y) {
        pad_x = x, pad_y = y;
        return *this;
    }
    Box& with_fill(Color color) {
        fill = color;
        return *this;
    }
};

Box blend(const Box& a, const Box& b, float t);  // their colours are blended; sizes are those of b

class Painter {
public:
    explicit Painter(Strokes& into) : out_(into) {}

    // --- state, pushed and popped --------------------------------------------------------------------------
    void push_transform(Vec2 move, float turn = 0, Vec2 scale = Vec2(1));
    void push_clip(Rect clip);         // within the clip so far
    void push_opacity(float opacity);  // times the opacity so far
    void pop();

    // --- shapes --------------------------------------------------------------------------------------------
    void rect(Rect r, Color color) { rect_gradient(r, color, color, color, color); }
    void rect_outline(Rect r, Color color, float width = 1);  // inside the rectangle
    void rect_gradient(Rect r, Color top_left, Color top_right, Color bottom_right, Color bottom_left);
    void box(Rect r, const Box& style);
    void line(Vec2 a, Vec2 b, Color color, float width = 1);
    void polyline(std::span<const Vec2> points, Color color, float width = 1, bool closed = false);
    // Angles grow clockwise from the right; always as round as the size needs.
    void arc(Vec2 center, float radius, float from, float to, Color color, float width = 1);
    void disc(Vec2 center, float radius, Color color);
    void ring(Vec2 center, float radius, Color color, float width = 1) {
        arc(center, radius, 0, 2 * kPi, color, width);
    }
    void polygon(std::span<const Vec2> points, Color color);                    // also concave
    void polygon(std::span<const Vec2> points, std::span<const Color> colors);  // a colour a corner
    void polygon(std::initializer_list<Vec2> points, Color color) {
        polygon(std::span(points.begin(), points.size()), color);
    }
    void ellipse_gradient(Rect r, Color center, Color edge);

    enum class Fit : uint8_t { stretch, fitted, covering, tiled };
    void picture(const TexturePtr& texture, Rect r, Color tint = {}, Fit fit = Fit::stretch,
                 Rect part = {0, 0, 1, 1});

    // --- text ----------------------------------------------------------------------------------------------
    // At the left end of its baseline.
    struct TextStyle {
        int size = 16;  // whole pixels
        Color color{};
        float outline = 0;  // stroke along the letters' edges, pixels; half of it is outside
        Color outline_color{0, 0, 0, 1};
        Align align = Align::left;
        float width = -1;  // for the alignment; longer texts are clipped
        bool bold = false;
        const Font* font = nullptr;  // null: the interface's
    };
    void text(Vec2 baseline, std::string_view text, const TextStyle& style);
    void text(Vec2 baseline, std::string_view text, int size, Color color) {
        this->text(baseline, text, TextStyle{size, color});
    }

private:
    struct State {
        Vec2 axis_x{1, 0}, axis_y{0, 1}, origin{0};
        Rect clip;
        float opacity = 1;
        bool nothing = false;  // all of it is clipped away
    };
    Vec2 map(Vec2 p) const { return now_.axis_x * p.x + now_.axis_y * p.y + now_.origin; }
    bool upright() const {
        return now_.axis_x.y == 0 && now_.axis_y.x == 0 && now_.axis_x.x > 0 && now_.axis_y.y > 0;
    }
    float scale() const {
        return std::sqrt(std::abs(now_.axis_x.x * now_.axis_y.y - now_.axis_x.y * now_.axis_y.x));
    }
    bool unseen() const { return now_.nothing || now_.opacity <= 0; }
    Rect on_pixels(Rect r) const;  // an upright rectangle with its sides on whole pixels
    Color shown(Color c) const { return c.with_alpha(c.a * now_.opacity); }

    // From here on, points are pixels of the recorded strokes.
    void use(const TexturePtr& texture, bool alpha_only);
    void use_plain();
    uint32_t vertex(Vec2 at, Color color, Vec2 uv);
    uint32_t vertex(Vec2 at, Color color) { return vertex(at, color, white_); }
    void triangle(uint32_t a, uint32_t b, uint32_t c);
    void quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) { triangle(a, b, c), triangle(a, c, d); }
    // A part of the picture in use: its corner, the ways along its two sides.
    void tile(Vec2 corner, Vec2 x, Vec2 y, Rect uv, Color color);
    void fill(std::span<const Vec2> points, std::span<const Color> colors);
    void stroke(std::span<const Vec2> points, Color color, float width, bool closed);
    void band(std::span<const Vec2> outside, std::span<const Vec2> inside, Color color);
    // What has been written since that vertex.
    void note(std::string_view text, uint32_t first_vertex, float alpha);

    Strokes& out_;
    State now_;
    std::vector<State> stack_;
    Vec2 white_{0};
};

}  // namespace engine
