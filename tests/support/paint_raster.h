/*
 * Turns recorded strokes into an image that tests can read. draw() goes through the batches in
 * order, narrows the drawable area by the clips and passes each three indices to triangle(), which
 * finds the covered pixels, samples the texture and blends over what is there. Later strokes
 * therefore cover earlier ones.
 */
#pragma once
// Draws recorded strokes on the CPU, as the renderer would: to look at pixels without a display.
#include <cmath>

#include "engine/ui/painter.h"

struct PaintRaster {
    engine::Image image;  // rgba8
    PaintRaster(int w, int h, engine::Color ground = {0.2f, 0.24f, 0.28f, 1}) : image(w, h) {
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x) image.set(x, y, ground);
    }

    // `at` moves the vertices and each batch's own clip, while `clip` is in pixels of the image
    // and stays put. A clip without width means no limit.
    void draw(const engine::Strokes& strokes, engine::Vec2 at = engine::Vec2(0), float opacity = 1,
              engine::Rect clip = {}) {
        for (const auto& batch : strokes.batches) {
            int x0 = 0, y0 = 0, x1 = image.width, y1 = image.height;
            auto cut = [&](engine::Rect r) {
                x0 = std::max(x0, int(r.x)), y0 = std::max(y0, int(r.y));
                x1 = std::min(x1, int(r.x + r.w)), y1 = std::min(y1, int(r.y + r.h));
            };
            if (clip.w > 0) cut(clip);
            if (batch.clip.w > 0) cut({batch.clip.x + at.x, batch.clip.y + at.y, batch.clip.w, batch.clip.h});
            for (uint32_t i = batch.first_index; i < batch.first_index + batch.index_count; i += 3)
                triangle(batch, &strokes.vertices[0], &strokes.indices[i], at, opacity, x0, y0, x1, y1);
        }
    }

private:
    static engine::Color sample(const engine::Texture& texture, engine::Vec2 uv) {
        const engine::Image& from = texture.image;
        // Texel centres lie at halves: uv.x 0.5 in a picture 4 wide gives 1.5, an even blend of
        // texels 1 and 2.
        float u = uv.x * float(from.width) - 0.5f, v = uv.y * float(from.height) - 0.5f;
        int x = int(std::floor(u)), y = int(std::floor(v));
        float fx = u - float(x), fy = v - float(y);
        auto texel = [&](int tx, int ty) {
            // At the border, repeating textures take the neighbour from the opposite side; others
            // stay at the edge texel.
            if (texture.repeat) tx = engine::pos_mod(tx, from.width), ty = engine::pos_mod(ty, from.height);
            return from.color(std::clamp(tx, 0, from.width - 1), std::clamp(ty, 0, from.height - 1));
        };
        return engine::lerp(engine::lerp(texel(x, y), texel(x + 1, y), fx),
                            engine::lerp(texel(x, y + 1), texel(x + 1, y + 1), fx), fy);
    }

    void triangle(const engine::PaintBatch& batch, const engine::PaintVertex* vertices, const uint32_t* index,
                  engine::Vec2 at, float opacity, int x0, int y0, int x1, int y1) {
        using engine::Vec2;
        engine::PaintVertex a = vertices[index[0]], b = vertices[index[1]], c = vertices[index[2]];
        // Exact, so that neighbours agree on a shared edge.
        auto cross = [](glm::dvec2 p, glm::dvec2 q, glm::dvec2 r) {
            return (q.x - p.x) * (r.y - p.y) - (q.y - p.y) * (r.x - p.x);
        };
        // Twice the signed area. Zero has no inside and would be divided by below.
        double area = cross(a.position, b.position, c.position);
        if (area == 0) return;
        // Swapping two corners gives every triangle the same winding, so that inside means no
        // negative weight.
        if (area < 0) std::swap(b, c), area = -area;
        Vec2 pa = a.position + at, pb = b.position + at, pc = c.position + at;
        Vec2 low = glm::min(pa, glm::min(pb, pc)), high = glm::max(pa, glm::max(pb, pc));
        x0 = std::max(x0, int(std::floor(low.x))), y0 = std::max(y0, int(std::floor(low.y)));
        x1 = std::min(x1, int(std::ceil(high.x))), y1 = std::min(y1, int(std::ceil(high.y)));
        // Edges shared by two.
        auto owns = [](Vec2 p, Vec2 q) { return p.y > q.y || (p.y == q.y && p.x < q.x); };
        for (int y = y0; y < y1; ++y)
            for (int x = x0; x < x1; ++x) {
                Vec2 p(float(x) + 0.5f, float(y) + 0.5f);
                // Each weight belongs to the corner opposite its edge; divided by the area, the
                // three add up to 1.
                double wa = cross(pb, pc, p), wb = cross(pc, pa, p), wc = cross(pa, pb, p);
                if (wa < 0 || wb < 0 || wc < 0) continue;
                if ((wa == 0 && !owns(pb, pc)) || (wb == 0 && !owns(pc, pa)) || (wc == 0 && !owns(pa, pb)))
                    continue;
                float fa = float(wa / area), fb = float(wb / area), fc = float(wc / area);
                auto mix = [&](auto get) { return get(a) * fa + get(b) * fb + get(c) * fc; };
                engine::Vec4 color = mix([](const engine::PaintVertex& v) { return v.color.rgba(); });
                engine::Color texel =
                    sample(*batch.texture, mix([](const engine::PaintVertex& v) { return v.uv; }));
                // Here the texture's red is coverage and the vertex alone gives the colour.
                if (batch.alpha_only)
                    color.a *= texel.r;
                else
                    color *= texel.rgba();
                color.a = std::clamp(color.a * opacity, 0.0f, 1.0f);
                engine::Color under = image.color(x, y);
                // Blends towards an opaque colour, so an opaque ground stays opaque.
                image.set(x, y, engine::lerp(under, engine::Color{color.r, color.g, color.b, 1}, color.a));
            }
    }
};
