// What the painter does, and texts at the sizes that the game uses.
#include "engine/ui/controls.h"
#include "engine/ui/font.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace engine;

// Paints test sheets for the interface: boxes, lines, polygons and pictures on one page and texts
// on another. sheet adds a layer with a canvas and scales the painter, so that the four sections
// can use fixed coordinates of a screen 720 high whatever the window's size. The sections lie one
// below the other at literal heights, so making one taller means moving those beneath it. The page
// of texts does without that scaling, so its sizes are those it passes to the painter.
constexpr Color kOrange{1, 0.45f, 0.12f, 1}, kWhite{1, 1, 1, 1}, kGround{0.13f, 0.16f, 0.18f, 1};

// A sheet that paints in units of a 720 line screen.
template <class Painting>
void sheet(Placed& root, Painting painting) {
    root.add<Layer>(1)
        .add<Canvas>([painting](Painter& p, Vec2 size) {
            // The ground is painted before the transform is pushed, because size is in the
            // canvas's own units.
            p.rect({0, 0, size.x, size.y}, kGround);
            // On a canvas 1080 high the factor is 1.5, so y = 720 lands on the lower edge. A width
            // of 1920 leaves 1280 units for the sections.
            p.push_transform(Vec2(0), 0, Vec2(size.y / 720));
            painting(p);
            p.pop();
        })
        .fill_parent();
}

void caption(Painter& p, float x, float y, const char* text) { p.text({x, y}, text, 14, {1, 1, 1, 0.55f}); }

TexturePtr chequers() {
    // Eight by four squares of 8 pixels. The picture is twice as wide as high, so the ways to fit
    // it into a square frame look different.
    Image image(64, 32);
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 64; ++x)
            image.set(x, y, (x / 8 + y / 8) % 2 ? Color{0.9f, 0.88f, 0.82f, 1} : Color{0.25f, 0.4f, 0.5f, 1});
    return make_texture("chequers", std::move(image));
}

// Gives two corners for each point, turn about on the radius and on its inner share, starting
// straight up because y grows downwards. Five points give ten corners 36 degrees apart; with a
// radius of 48 and an inner of 0.42 the odd ones lie 20.2 from the center.
std::vector<Vec2> star(Vec2 center, float radius, int points, float inner) {
    std::vector<Vec2> corners;
    for (int i = 0; i < 2 * points; ++i) {
        float angle = kPi * float(i) / float(points) - kPi / 2;
        corners.push_back(center + Vec2(std::cos(angle), std::sin(angle)) * radius * (i % 2 ? inner : 1));
    }
    return corners;
}

void boxes(Painter& p) {
    caption(p, 40, 40, "boxes: round and cut corners, borders, shadows");
    // The cut, striped and dropped boxes below start as copies of this one, so a change here shows
    // in them too.
    Box panel{
        .fill = {0.05f, 0.06f, 0.07f, 0.94f}, .radius = 8, .shadow = {0, 0, 0, 0.5f}, .shadow_size = 14};
    panel.with_border(1, {1, 1, 1, 0.2f});
    p.box({40, 60, 130, 80}, panel);
    Box cut = panel;
    cut.radius = {0, 16, 0, 16}, cut.cut_corners = true;
    p.box({200, 60, 130, 80}, cut.with_border(1, kOrange.with_alpha(0.6f)));
    Box stripe = panel;
    // Three sides are set to zero, which leaves a bar of 4 at the left.
    stripe.border = kOrange, stripe.border_top = stripe.border_right = stripe.border_bottom = 0,
    stripe.border_left = 4;
    p.box({360, 60, 130, 80}, stripe);
    // The radius is far more than half the height of 20, so the round ends depend on the painter
    // limiting it.
    Box pill{.fill = kOrange, .radius = 100, .shadow = kOrange.with_alpha(0.5f), .shadow_size = 24};
    p.box({520, 80, 130, 40}, pill);
    Box dropped = panel;
    dropped.radius = 0, dropped.shadow_offset = {8, 10};
    p.box({690, 60, 130, 80}, dropped);
    p.rect_gradient({860, 60, 130, 80}, kOrange, {1, 0.8f, 0.3f, 1}, {0.2f, 0.05f, 0, 1}, {0.5f, 0.1f, 0, 1});
    p.ellipse_gradient({1020, 55, 200, 90}, kOrange, kOrange.with_alpha(0));
}

void lines(Painter& p) {
    caption(p, 40, 190, "lines, arcs and rings");
    // The first line is level and each further one drops 8 more over its length, with widths from
    // 0.5 to 5.5. The upright lines after them go from 0.5 to 2.5 in steps of a half.
    for (int i = 0; i < 6; ++i)
        p.line({40, 210 + 14.0f * float(i)}, {170, 210 + 22.0f * float(i)}, kWhite, 0.5f + float(i));
    for (int i = 0; i < 5; ++i)
        p.line({190 + 9.0f * float(i), 210}, {190 + 9.0f * float(i), 310}, kWhite, float(i + 1) / 2);
    p.ring({310, 260}, 44, {0, 0, 0, 0.45f}, 9);
    // Angles start at the right and grow clockwise, so -pi / 2 is the top. The arc covers 0.7 of a
    // turn over the dim ring, like a gauge at 70 percent.
    p.arc({310, 260}, 44, -kPi / 2, -kPi / 2 + 2 * kPi * 0.7f, {0.45f, 1, 0.55f, 1}, 6);
    p.arc({430, 260}, 44, -kPi / 2 - 0.4f, -kPi / 2 + 0.4f, {1, 0.15f, 0.1f, 0.85f}, 12);
    p.disc({430, 260}, 4, kWhite);
    std::vector<Vec2> wave;
    for (int i = 0; i <= 60; ++i) wave.push_back({510 + 3 * float(i), 260 + 40 * std::sin(float(i) * 0.21f)});
    p.polyline(wave, kOrange, 3);
    // The radius doubles from disc to disc, from 0.2 up to 12.8, to show how very small ones come
    // out.
    for (int i = 0; i < 7; ++i) p.disc({730 + 26.0f * float(i), 260}, 0.5f * float(1 << i) / 2.5f, kWhite);
}

void polygons(Painter& p) {
    caption(p, 40, 350, "polygons, also concave; turned, clipped and faded");
    p.polygon(star({90, 420}, 48, 5, 0.42f), kOrange);
    // Drawn after the filled star so that the outline lies on top of it; the last argument joins
    // the end to the start.
    p.polyline(star({90, 420}, 48, 5, 0.42f), {0.6f, 0.25f, 0.05f, 1}, 2, true);
    p.polygon(star({210, 420}, 48, 16, 0.78f), {0.5f, 0.1f, 0.08f, 1});
    for (int i = 0; i < 3; ++i) {
        float y = 380 + 24 * float(i);
        p.polygon({{280, y + 20}, {325, y}, {370, y + 20}, {370, y + 32}, {325, y + 12}, {280, y + 32}},
                  {0.93f, 0.74f, 0.32f, 1});
    }
    Vec2 triangle[] = {{400, 460}, {450, 375}, {500, 460}};
    Color corners[] = {{1, 0.3f, 0.2f, 1}, {0.3f, 1, 0.4f, 1}, {0.3f, 0.5f, 1, 1}};
    // One colour for each corner, so both arrays need the same length.
    p.polygon(triangle, corners);
    for (int i = 0; i < 5; ++i) {
        // The transform moves the origin to the middle of the box, so the box turns about its own
        // center. Without the pop the turns would add up and carry on into what follows.
        p.push_transform({590, 420}, float(i) * 0.3f);
        p.rect_outline({-40, -25, 80, 50}, kOrange.with_alpha(1 - float(i) * 0.18f), 2);
        p.pop();
    }
    // The rings grow to a radius of 75 around a point near the corner of this clip, so they would
    // run well past it. The same pop that ends a transform ends the clip.
    p.push_clip({670, 380, 90, 80});
    for (int i = 0; i < 6; ++i) p.ring({680, 400}, 15 * float(i), kWhite, 4);
    p.pop();
    for (int i = 0; i < 5; ++i) {
        // The opacity covers the fill and the border together and falls from 1 to 0.2.
        p.push_opacity(1 - 0.2f * float(i));
        p.box({800 + 34 * float(i), 385, 30, 70}, Box{.fill = kOrange, .radius = 4}.with_border(2, kWhite));
        p.pop();
    }
}

void pictures(Painter& p) {
    caption(p, 40, 510, "pictures: stretched, fitted, covering, tiled, turned, brighter than white");
    // The painting runs again and again, so the texture is made on the first call only and then
    // kept.
    static const TexturePtr picture = chequers();
    using Fit = Painter::Fit;
    float x = 40;
    // The frame is square and the picture is not, so each fit shows its own way to deal with the
    // difference. The loop leaves x at 600, and the two pictures after it count from there.
    for (Fit fit : {Fit::stretch, Fit::fitted, Fit::covering, Fit::tiled}) {
        p.rect_outline({x - 1, 529, 112, 112}, {1, 1, 1, 0.25f});
        p.picture(picture, {x, 530, 110, 110}, {}, fit);
        x += 140;
    }
    p.push_transform({x + 60, 585}, 0.5f);
    p.picture(picture, {-55, -28, 110, 56}, {1, 0.5f, 0.4f, 0.8f});
    p.pop();
    // A tint of 2 doubles the colours, past what white can show.
    p.picture(picture, {x + 150, 555, 110, 56}, {2, 2, 2, 1});
}

GALLERY("painter", "Shapes, boxes, lines and pictures of the interface") {
    // All four paint with the same scaled painter, so each has to pop whatever it pushes before
    // the next begins.
    sheet(root, [](Painter& p) { boxes(p), lines(p), polygons(p), pictures(p); });
}

GALLERY("texts", "Texts from 11 to 92 pixels, with accents and outlines") {
    root.add<Layer>(1)
        .add<Canvas>([](Painter& p, Vec2 size) {
            p.rect({0, 0, size.x, size.y}, kGround);
            // A bright ground under half of it: outlined texts must be readable on anything.
            p.rect_gradient({size.x * 0.62f, 0, size.x * 0.38f, size.y}, {0.8f, 0.85f, 0.9f, 1},
                            {0.8f, 0.85f, 0.9f, 1}, {0.35f, 0.42f, 0.3f, 1}, {0.35f, 0.42f, 0.3f, 1});
            float y = 8;
            for (int px : {11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 24, 26, 30, 36, 42, 56, 92}) {
                // The step comes before the text and grows with its size, so that larger lines get
                // more room. The 19 sizes add up to 504, which puts the last one at about y = 629.
                y += float(px) * 1.12f + 3;
                const char* text = px <= 42   ? "  Munição ∞  ÇÃÕÉ órgão 2º [F] 30/120"
                                   : px <= 56 ? "  Munição ∞  ÇÃÕÉ"
                                              : " VITÓRIA";
                p.text({16, y}, std::to_string(px) + text, px, kWhite);
                // The outline stays at 3 up to size 18 and is a sixth of the size from there on: 7
                // at 42.
                Painter::TextStyle outlined{.size = px,
                                            .color = px % 2 ? kWhite : Color{1, 0.78f, 0.3f, 1},
                                            .outline = std::max(3.0f, float(px) / 6),
                                            .outline_color = {0, 0, 0, 0.55f},
                                            .bold = true};
                // The right side is only 0.38 of the width, so the largest size is left out there
                // and sizes from 36 up get a shorter text.
                if (px < 92)
                    p.text({size.x * 0.62f + 16, y},
                           px < 36 ? "Último Inimigo à vista 128 m" : "TIRO NA CABEÇA", outlined);
            }
        })
        .fill_parent();
}

}  // namespace
