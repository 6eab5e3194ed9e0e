// What walls have seen: damage, stains, writing and paper, as decals in 4 x 2 cells.
#include <functional>

#include "engine/base/exact.h"
#include "engine/base/jobs.h"
#include "engine/base/rng.h"
#include "standin/kit/assets.h"
#include "standin/textures/canvas.h"
#include "standin/textures/lettering.h"

namespace standin {
namespace {

// Paints eight wall decals into one picture of 2048 x 1024 pixels, a square cell for each. marks()
// gives every painter a Cell, which turns pixels into metres on the wall, so shapes keep their
// real proportions although the squares are stretched later. The painters run as parallel jobs on
// one shared canvas; this works because Cell::paint clamps each box to its own square. Noise and
// random numbers come from the seed passed in, so the order in which the jobs run does not matter.
constexpr int kCell = 512;

// A cell and the metres that it is stretched to. Shapes are given in metres from its upper left corner.
struct Cell {
    // Held by reference: the canvas must outlive the cell and the jobs that use it.
    Canvas& canvas;
    Vec2 corner, size;
    Vec2 metres(Vec2 pixel) const { return (pixel - corner) / float(kCell) * size; }
    Vec2 pixels(Vec2 metres) const { return corner + metres / size * float(kCell); }
    // Metres that one pixel covers along the longer side, used to soften edges. A cell of 2.2 x
    // 0.75 m gives 2.2 / 512, about 4.3 mm, which is coarser than its real step downwards of 1.5
    // mm.
    float pixel() const { return std::max(size.x, size.y) / kCell; }
    template <class Brush>
    void paint(Vec2 low, Vec2 high, Brush brush) const {
        // Boxes may reach past the cell, as those of the letters can; clamping them here keeps
        // neighbours apart, both in the picture and between jobs.
        Vec2 first = corner + 1.0f, last = corner + float(kCell - 2);  // clear at its border
        canvas.paint(glm::clamp(pixels(low), first, last), glm::clamp(pixels(high), first, last),
                     [&](Vec2 p) { return brush(metres(p)); });
    }
    template <class Brush>
    void paint(Brush brush) const {
        paint(Vec2(0), size, brush);
    }
};
// 0 at the cell's border, 1 inside.
float inside(const Cell& c, Vec2 p, float soft) {
    // Distance to the nearest side in metres, so soft is the width of the fade in metres too.
    // Outside the cell it is negative and the result stays 0.
    Vec2 edge = glm::min(p, c.size - p);
    return ramp(0, soft, std::min(edge.x, edge.y));
}

// --- damage: plaster has come off round a hit, down to the bricks
void broken_plaster(const Cell& c, uint32_t seed, bool bullets) {
    // A list of round hits is made first, then each pixel takes the union of them. Two outlines
    // come out of that: lost, where the surface is gone, and deep, a smaller one inside it that
    // shows brick or, for bullets, a dark core.
    TileNoise edge{seed, 5, 5, 5, 0.6f}, grain{seed + 1, 60, 60, 3, 0.6f}, dust{seed + 2, 7, 7, 5, 0.6f};
    Rng rng(seed);
    struct Hit {
        Vec2 at;
        float reach, deep;
    };
    std::vector<Hit> hits;
    if (bullets) {
        // Places are in metres and fit a cell of 1.3 m. The order of the draws from rng is part of
        // the picture: another draw in between moves all later hits.
        for (int i = 0; i < 15; ++i) {
            Vec2 at{float(rng.real(0.16, 1.14)), 0};
            at.y = float(rng.real(0.2, 1.1));
            float reach = float(rng.real(0.016, 0.055));
            hits.push_back({at, reach, reach * 0.42f});
        }
    } else {
        // One large hole in the middle, with small chips scattered about its edge. The chips have
        // no depth of their own, so mostly just their surface breaks.
        hits.push_back({c.size * 0.5f, 0.34f, 0.25f});
        for (int i = 0; i < 7; ++i) {
            float turn = float(rng.real(0, 6.28)), far = float(rng.real(0.26, 0.46));
            Vec2 way{float(exact::cos(double(turn))), float(exact::sin(double(turn)))};
            hits.push_back({c.size * 0.5f + way * far, float(rng.real(0.03, 0.11)), 0.0f});
        }
    }
    c.paint([&](Vec2 p) {
        Vec2 uv = p / c.size;
        float lost = -1, deep = -1, smear = 0;  // metres inside the hole
        Vec2 slope(0);
        for (const Hit& hit : hits) {
            Vec2 d = p - hit.at;
            // Roughness grows with the hit: noise of 0.5 moves the edge of the 0.34 m hole by
            // about 9 cm, but that of a 0.03 m chip by less than 1 cm. The grain adds a few
            // millimetres to both.
            float rough = hit.reach * 0.55f * edge.at(uv.x, uv.y) + 0.004f * grain.at(uv.x, uv.y);
            float in = hit.reach - glm::length(d) + rough;
            // The hit that reaches furthest over this pixel also supplies the slope, which points
            // away from its centre. The light on the rim below depends on that.
            if (in > lost) lost = in, slope = d / std::max(hit.reach, 0.01f);
            // Shares the noise of the outer edge at 0.8 strength, so the inner edge follows it
            // loosely.
            deep = std::max(deep, hit.deep - glm::length(d) + rough * 0.8f);
            smear = std::max(smear, ramp(bullets ? 2.4f : 1.6f, 0.9f,
                                         (glm::length(d) - rough * 1.5f) / (hit.reach + 0.012f)));
        }
        float px = c.pixel();
        Vec3 plaster =
            Vec3(0.33f, 0.30f, 0.25f) * (1 + 0.25f * grain.at(uv.x, uv.y) + 0.3f * dust.at(uv.x, uv.y));
        Vec3 color = plaster;
        if (bullets) {
            color = lerp(plaster, Vec3(0.045f, 0.040f, 0.036f), ramp(-0.002f, 0.008f, deep));
        } else {
            // Courses of 7.5 cm with bricks of 24 cm, each second course shifted by half a brick.
            // At p.y = 0.10 the row is 1.33, so the course is number 1 and shifted.
            float row = p.y / 0.075f, shift = int(std::floor(row)) % 2 ? 0.5f : 0.0f,
                  across = p.x / 0.24f + shift;
            // Metres to the nearest joint. Each fraction is scaled by its own brick side before
            // the two are compared. Up to 4 mm is mortar, from 8 mm on it is brick.
            float joint = std::min(std::min(pos_mod(row, 1.0f), 1 - pos_mod(row, 1.0f)) * 0.075f,
                                   std::min(pos_mod(across, 1.0f), 1 - pos_mod(across, 1.0f)) * 0.24f);
            // The same for the whole brick, so each brick has one tone.
            uint32_t id =
                scramble(uint32_t(int(std::floor(row)) + 50), uint32_t(int(std::floor(across)) + 50), seed);
            Vec3 brick = lerp(Vec3(0.27f, 0.10f, 0.06f), Vec3(0.36f, 0.165f, 0.10f), unit(id));
            brick = lerp(Vec3(0.22f, 0.20f, 0.165f), brick, ramp(0.004f, 0.008f, joint));
            brick *= 1 + 0.3f * grain.at(uv.x, uv.y) + 0.25f * dust.at(uv.x, uv.y);
            color = lerp(plaster, brick, ramp(-px, px, deep));
        }
        // The broken edge: lit below, in its own shadow above.
        float rim =
            ramp(0.014f, 0.0f, std::fabs(lost)) + (bullets ? 0.0f : ramp(0.016f, 0.0f, std::fabs(deep)));
        // slope.y is negative above the centre of a hit and positive below, so one term darkens
        // the upper rim and lightens the lower. It passes 1 outside the hit, hence the clamp.
        color *= 1 + rim * std::clamp(slope.y, -1.0f, 1.0f) * 0.55f;
        // The upper edge also throws a shadow into the hole, fading out 5 cm from the edge.
        color *= 1 - 0.45f * ramp(0.05f, 0.0f, lost) * (slope.y < 0 ? 1.0f : 0.0f) * (lost > 0 ? 1.0f : 0.0f);
        float hole = ramp(-px, px, lost);
        float soot = 0.3f * smear * (0.6f + 0.5f * dust.at(uv.x, uv.y));
        // Beyond the hole there is just soot. It fades over 12 cm at the cell's border, four times
        // as wide as the hole does, so that the square does not show.
        if (hole <= 0) return Vec4(Vec3(0.07f, 0.062f, 0.052f), soot * inside(c, p, 0.12f));
        return Vec4(color, std::max(hole, soot) * inside(c, p, 0.03f));
    });
}

// --- water: streaks that begin at a line and run out
void roof_stain(const Cell& c, uint32_t seed) {
    TileNoise runs{seed, 26, 2, 4, 0.62f}, wide{seed + 1, 5, 1, 3, 0.6f}, soft{seed + 2, 14, 9, 5, 0.6f};
    c.paint([&](Vec2 p) {
        Vec2 uv = p / c.size;
        // Both noises are read at a fixed height, so the length depends on the column alone and a
        // streak keeps its length all the way down.
        float length = 0.45f + 0.55f * wide.at(uv.x, 0.3f) + 0.55f * runs.at(uv.x, 0.2f);
        // The floor of 0.12 keeps the ramp from collapsing or turning round where the noise is
        // very low. Reading runs at 0.4 of the height draws its spots out into streaks.
        float there = ramp(std::max(0.12f, length), 0.0f, uv.y) * (0.55f + 0.6f * runs.at(uv.x, uv.y * 0.4f));
        there *= 1 + 0.5f * soft.at(uv.x, uv.y);
        Vec3 moss = lerp(Vec3(0.050f, 0.046f, 0.036f), Vec3(0.060f, 0.070f, 0.034f),
                         clamp01(0.5f + wide.at(uv.x, uv.y)));
        // The top fades within 1.5 % of the height, so the stain starts at a clear line; the other
        // sides fade slowly.
        float sides =
            ramp(0, 0.2f, uv.x) * ramp(1, 0.8f, uv.x) * ramp(0, 0.015f, uv.y) * ramp(1, 0.85f, uv.y);
        return Vec4(moss, clamp01(there * 0.85f) * sides);
    });
}

// --- what rain and feet throw against a wall
void foot_grime(const Cell& c, uint32_t seed) {
    TileNoise height{seed, 7, 1, 5, 0.6f}, spots{seed + 1, 60, 24, 3, 0.7f}, soft{seed + 2, 12, 5, 5, 0.6f};
    TileCells drops{seed + 3, 110, 42};
    c.paint([&](Vec2 p) {
        Vec2 uv = p / c.size;
        // up is the height above the foot of the wall, and top is how far the grime climbs in this
        // column.
        float up = 1 - uv.y, top = 0.42f + 0.4f * height.at(uv.x, 0.5f);
        float there = ramp(top, 0.0f, up) * (0.9f + 0.5f * soft.at(uv.x, uv.y));
        TileCells::Hit drop = drops.at(uv.x, uv.y);
        // The first number from the id decides whether a drop exists, less often higher up. Its
        // size needs a second number, from id * 3, because the first is below 0.42 for each drop
        // that exists.
        float splash = unit(drop.id) < 0.42f * ramp(top + 0.35f, 0.1f, up)
                           ? ramp(0.06f + 0.3f * unit(drop.id * 3), 0.0f, drop.first)
                           : 0.0f;
        Vec3 color = lerp(Vec3(0.085f, 0.064f, 0.042f), Vec3(0.046f, 0.050f, 0.028f),
                          ramp(0.1f, 0.5f, soft.at(uv.y, uv.x)));
        color *= 1 + 0.25f * spots.at(uv.x, uv.y);
        // There is no fade at the bottom, so the grime runs right down to the ground.
        float sides = ramp(0, 0.08f, uv.x) * ramp(1, 0.92f, uv.x) * ramp(0, 0.1f, uv.y);
        return Vec4(color, clamp01(0.85f * there + 0.4f * splash) * sides);
    });
}

// --- writing with spray cans: fat letters that lean on each other
struct Spray {
    std::string word;
    Vec3 top, bottom, rim;
    // Pixels of the lettering by which each letter is swollen.
    float fat;
};
// Three layers: mist and thrown shadow, then runs of paint, then the letters one by one, so that
// each letter's rim covers part of the one before. The word needs at least one letter, since the
// runs pick theirs by a remainder.
void writing(const Cell& c, uint32_t seed, const Spray& spray) {
    constexpr float kTall = 240;  // pixels of the lettering
    Lettering word(spray.word, kTall, -10);
    TileNoise wobble{seed, 7, 5, 3}, wobble2{seed + 1, 7, 5, 3}, wall{seed + 2, 150, 60, 3, 0.7f},
        old{seed + 3, 14, 6, 5, 0.62f};
    // The tighter of the two fits wins. In a cell of 2.2 x 0.75 m the height allows 0.51 / 240 =
    // 0.0021 m a pixel, and the width decides once the word is wider than about 894 pixels.
    float scale = std::min((c.size.x - 0.30f) / word.width(), (c.size.y - 0.24f) / kTall);  // metres a pixel
    Vec2 corner = (c.size - Vec2(word.width(), kTall) * scale) * 0.5f;
    Rng rng(seed);
    std::vector<Vec3> lean;  // shift, turn and size of each letter
    for (size_t i = 0; i < word.letters().size(); ++i)
        lean.push_back({float(rng.real(-14, 14)), float(rng.real(-0.12, 0.12)), float(rng.real(0.94, 1.08))});
    // The letters share this wobble, so neighbours bend together and do not drift apart.
    auto warped = [&](Vec2 p) {  // in pixels of the lettering
        Vec2 uv = p / c.size;
        return (p - corner) / scale + 13.0f * Vec2(wobble.at(uv.x, uv.y), wobble2.at(uv.x, uv.y));
    };
    auto letter_at = [&](size_t i, Vec2 q) {
        const Letter& letter = word.letters()[i];
        Vec2 middle{float(letter.left) + float(letter.width) / 2, kTall / 2},
            d = q - middle - Vec2(0, lean[i].x);
        // Turns the point back about the letter's middle, then undoes its size. This is the short
        // form for small angles: at 0.12 it stretches by less than 1 %.
        d = Vec2(d.x + d.y * lean[i].y, d.y - d.x * lean[i].y) / lean[i].z;
        return Lettering::at(letter, middle + d);
    };
    auto worn = [&](Vec2 p) {
        Vec2 uv = p / c.size;
        float dots = 0.5f + 0.5f * wall.at(uv.x, uv.y);
        return (0.93f - 0.3f * ramp(0.2f, 0.6f, old.at(uv.x, uv.y)) - 0.22f * ramp(0.6f, 0.9f, dots)) *
               inside(c, p, 0.03f);
    };
    float fat = spray.fat;
    c.paint([&](Vec2 p) {  // mist round it, and a thrown shadow to the lower right
        float most = -99, shadow = -99;
        // The offset is in metres and is divided by scale to get pixels of the lettering. Looking
        // up and to the left from here puts the shadow to the lower right.
        Vec2 here = warped(p), thrown_from = here - Vec2(0.026f, 0.024f) / scale;
        for (size_t i = 0; i < word.letters().size(); ++i)
            most = std::max(most, letter_at(i, here)), shadow = std::max(shadow, letter_at(i, thrown_from));
        float thrown = clamp01(shadow + fat + 6.5f);
        // The mist ends 30 pixels out, just within the 32 that Lettering::kReach knows. The shadow
        // uses the same fat and 6.5 as the letters, so it has their full outline.
        return Vec4(thrown > 0.5f ? spray.rim : spray.bottom,
                    std::max(thrown, 0.4f * ramp(-30.0f, -10.0f, most)) * worn(p));
    });
    for (int i = 0; i < 9; ++i) {  // paint that ran
        size_t which = size_t(rng.next() % word.letters().size());
        const Letter& letter = word.letters()[which];
        float x = corner.x + (float(letter.left) + float(letter.width) * float(rng.real(0.15, 0.85))) * scale;
        // Starts inside the lower tenth of the letters, which are painted afterwards and hide the
        // flat upper end.
        float from = corner.y + kTall * scale * 0.9f, to = from + float(rng.real(0.03, 0.12)),
              wide = float(rng.real(0.003, 0.006));
        c.paint({x - 0.02f, from}, {x + 0.02f, to + 0.02f}, [&](Vec2 p) {
            // Above its end a run is measured sideways only, below it from a point, which gives a
            // straight run with a round tip.
            float end = glm::length(Vec2(p.x - x, std::max(0.0f, p.y - to)));
            return Vec4(spray.rim, clamp01((wide - end) / c.pixel() + 0.5f) * worn(p));
        });
    }
    for (size_t i = 0; i < word.letters().size(); ++i)
        c.paint(
            corner + Vec2(float(word.letters()[i].left) - 50, -50) * scale,
            corner + Vec2(float(word.letters()[i].left + word.letters()[i].width) + 50, kTall + 50) * scale,
            [&](Vec2 p) {
                // With fat added, the rim lies between -6.5 and 0 and the fill begins above that.
                // Below -8 there is no cover left, so the rest can be skipped.
                float d = letter_at(i, warped(p)) + fat;
                if (d < -8) return Vec4(0);
                Vec2 uv = p / c.size;
                float down = clamp01((p.y - corner.y) / (kTall * scale));
                Vec3 fill =
                    lerp(spray.top, spray.bottom, ramp(0.2f, 0.85f, down + 0.1f * old.at(uv.x, uv.y)));
                float shine = ramp(3.5f, 1.5f, std::fabs(d - 9)) * ramp(0.45f, 0.2f, down);
                fill = lerp(fill, Vec3(0.85f), shine * 0.8f);
                return Vec4(lerp(spray.rim, fill, ramp(0.0f, 2.0f, d)), clamp01((d + 6.5f) * 0.7f) * worn(p));
            });
}

// --- paper: printed, glued, torn and bleached
struct Print {
    std::string title, line, foot;
    Vec3 paper, ink, second;
    bool rays;
};
// An odd seed tears off the upper right corner of the sheet, an even one the lower left, so 8261
// and 8272 differ. Positions are in metres for a cell of 0.85 m, with the sheet centred on x =
// 0.425.
void poster(const Cell& c, uint32_t seed, const Print& print) {
    TileNoise edge{seed, 11, 11, 5, 0.62f}, folds{seed + 1, 5, 7, 4, 0.6f}, dirt{seed + 2, 8, 8, 5, 0.62f};
    struct Line {
        Lettering word;
        float y, tall, detail;
    };
    std::vector<Line> lines;
    for (auto [text, y, tall] : {std::tuple{print.title, 0.135f, 0.115f},
                                 {print.line, 0.560f, 0.062f},
                                 {print.foot, 0.655f, 0.036f}}) {
        // Pixels for a capital letter. The foot line is just 3.6 cm tall and is drawn coarser than
        // the other two.
        float detail = tall > 0.05f ? 110.0f : 50.0f;
        lines.push_back({Lettering(text, detail, detail * 0.03f), y, tall, detail});
    }
    Vec2 low{0.145f, 0.06f}, high{0.705f, 0.79f};
    c.paint([&](Vec2 p) {
        Vec2 uv = p / c.size;
        // Moves p after uv was taken: edge and print shift together by the folds, while the noises
        // stay in place.
        p += 0.004f * Vec2(folds.at(uv.y, uv.x), folds.at(uv.x, uv.y));
        Vec2 in2 = glm::min(p - low, high - p);
        float in = std::min(in2.x, in2.y) - 0.006f * (edge.at(uv.x, uv.y) + 0.6f);
        // A corner and a strip are gone.
        Vec2 corner = seed % 2 ? Vec2(high.x, low.y) : Vec2(low.x, high.y);
        in = std::min(in, glm::length(p - corner) - 0.15f - 0.07f * edge.at(uv.x, uv.y));
        float cover = clamp01(in / c.pixel() + 0.5f);
        if (cover <= 0) return Vec4(Vec3(0.02f), 0.3f * ramp(-0.014f, 0.0f, in) * inside(c, p, 0.05f));
        Vec3 color = print.paper;
        Vec2 picture{0.425f, 0.405f};
        if (p.y > 0.285f && p.y < 0.525f && std::fabs(p.x - 0.425f) < 0.235f) {
            Vec2 d = p - picture;
            color = print.second;
            if (print.rays) {  // a rising sun
                // The sun's centre is 3.5 cm above the lower edge of the picture, which cuts off
                // its disc of 8.5 cm.
                d.y -= 0.085f;
                // Runs from -14 to 14 round the circle. The 28 wedges are an even number, so light
                // and dark still alternate where the ends meet.
                float turn = float(exact::atan2(double(d.y), double(d.x))) * 14 / 3.14159265f;
                if (int(std::floor(turn)) % 2 == 0) color = lerp(print.second, print.paper, 0.75f);
                if (glm::length(d) < 0.085f) color = print.ink;
            } else {  // a tent with a flag
                // The roof widens from 3 cm to about 13 cm each side, close to the 12.5 cm of the
                // walls. Its nine stripes are shares of that width and widen with it.
                float half = 0.03f + (d.y + 0.075f) * 0.95f;
                if (d.y > -0.075f && d.y < 0.03f && std::fabs(d.x) < half)
                    color = int(std::floor((d.x / half + 1) * 4.5f)) % 2 ? print.ink : print.paper;
                if (d.y >= 0.03f && d.y < 0.10f && std::fabs(d.x) < 0.125f)
                    color = std::fabs(d.x) < 0.028f                  ? print.second * 0.3f
                            : int(std::floor(d.x / 0.025f + 40)) % 2 ? print.ink
                                                                     : print.paper;
                if (std::fabs(d.x) < 0.002f && d.y < -0.07f && d.y > -0.108f) color = print.ink;
                if (d.x > 0 && d.x < 0.034f && std::fabs(d.y + 0.099f) < 0.010f * (1 - d.x / 0.036f))
                    color = print.ink;
            }
        }
        for (const Line& line : lines) {
            // Metres for each pixel of the lettering. Long text shrinks to a width of 0.47 m
            // instead of running off the sheet.
            float size = std::min(line.tall / line.detail, 0.47f / line.word.width());
            Vec2 q = (p - Vec2(0.425f - line.word.width() * size / 2, line.y)) / size;
            color = lerp(color, print.ink, clamp01(line.word.at(q) * size / c.pixel() + 0.5f));
        }
        // Mixing towards the paper's own colour pales the ink and picture but leaves blank paper
        // as it was.
        color = lerp(color, print.paper, 0.22f + 0.15f * dirt.at(uv.x, uv.y));  // bleached
        float slope = folds.at(uv.x + 0.004f, uv.y + 0.004f) - folds.at(uv.x, uv.y);
        color *=
            1 + 3.5f * slope - 0.25f * ramp(0.1f, 0.5f, dirt.at(uv.y, uv.x)) - 0.2f * ramp(0.012f, 0.0f, in);
        return Vec4(color, cover);
    });
}

Bytes marks() {
    Canvas canvas(4 * kCell, 2 * kCell);
    auto cell = [&](int i, Vec2 metres) {
        return Cell{canvas, Vec2(float(i % 4), float(i / 4)) * float(kCell), metres};
    };
    // The index is the cell, counted from left to right and then down. Seeds lie at least ten
    // apart, because a painter also uses the next few for its other noises.
    const std::function<void()> all[] = {
        [&] {
            broken_plaster(cell(0, {1.3f, 1.3f}), 8201, false);
        },
        [&] {
            broken_plaster(cell(1, {1.3f, 1.3f}), 8211, true);
        },
        [&] {
            roof_stain(cell(2, {1.8f, 1.5f}), 8221);
        },
        [&] {
            foot_grime(cell(3, {3.0f, 1.1f}), 8231);
        },
        [&] {
            writing(cell(4, {2.2f, 0.75f}), 8241,
                    {"LIVRES", {0.02f, 0.40f, 0.55f}, {0.02f, 0.07f, 0.34f}, {0.008f, 0.008f, 0.012f}, 5});
        },
        [&] {
            writing(cell(5, {2.2f, 0.75f}), 8251,
                    {"ZONA 7", {0.80f, 0.42f, 0.03f}, {0.62f, 0.05f, 0.03f}, {0.75f, 0.72f, 0.66f}, 3});
        },
        [&] {
            poster(cell(6, {0.85f, 0.85f}), 8261,
                   {"FEIRA",
                    "DOMINGO 8 H",
                    "FRUTAS - PEIXE - FLORES",
                    {0.62f, 0.55f, 0.40f},
                    {0.30f, 0.035f, 0.02f},
                    {0.60f, 0.27f, 0.04f},
                    true});
        },
        [&] {
            poster(cell(7, {0.85f, 0.85f}), 8272,
                   {"CIRCO",
                    "SÓ ESTA SEMANA",
                    "NO CAMPO ATRÁS DA ESTAÇÃO",
                    {0.60f, 0.57f, 0.48f},
                    {0.02f, 0.06f, 0.16f},
                    {0.50f, 0.42f, 0.12f},
                    false});
        }};
    Jobs::each(std::size(all), [&](size_t i) { all[i](); });
    return write_png(canvas.image(4, 2));
}

const Asset picture("assets/realistic/textures/fx_parede.png", marks);

}  // namespace
}  // namespace standin
