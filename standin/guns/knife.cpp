/*
 * Builds two knives out of solids and writes each as a GLB under its own asset path. A maker first
 * registers its finishes, whose numbers it then passes along with the solids, and ends by asking
 * for the model. Both blades go through ground_blade, which splits a table of cross-sections into
 * a core and a cutting strip so that the two can wear different finishes. Lengths are millimetres,
 * and y runs from pommel to tip.
 */
#include "engine/base/exact.h"
#include "standin/guns/kit/gun.h"

namespace standin {

// Where spine, start of the grind and edge run at each height.
struct Cut {
    // Apart from the height y and the full thickness thick, these are x positions, and they must
    // fall from spine to grind to edge because the edge faces -x.
    float y, spine, grind, edge, thick;
};
struct Ground {
    Solid body, edge;
};
// Makes one ring of eight points and one of four per cut, in the same order each time, so that
// loft can join corner to corner; the cuts must therefore run in order from handle to tip. For the
// first cut of make_knife, t is 2.2 and lip is -2 - 0.72 * 12 = -10.64.
static Ground ground_blade(const std::vector<Cut>& cuts) {
    std::vector<std::vector<Vec3>> body, bevel;
    for (const Cut& c : cuts) {
        float t = c.thick / 2, lip = lerp(c.grind, c.edge, 0.72f);
        body.push_back({{c.spine, c.y, -t * 0.8f},
                        {c.spine, c.y, t * 0.8f},
                        {c.spine - 1, c.y, t},
                        {c.grind, c.y, t},
                        {lip, c.y, t * 0.42f},
                        {lip, c.y, -t * 0.42f},
                        {c.grind, c.y, -t},
                        {c.spine - 1, c.y, -t}});
        // Starts on the same two lip points as the body, so core and edge meet without a step, and
        // narrows to 0.12 mm at the cutting edge.
        bevel.push_back(
            {{lip, c.y, -t * 0.42f}, {lip, c.y, t * 0.42f}, {c.edge, c.y, 0.06f}, {c.edge, c.y, -0.06f}});
    }
    return {loft(body), loft(bevel)};
}

// Stands on its pommel: tip up, edge toward -x, the hand round the origin.
static Model make_knife() {
    Gun knife("r_faca2");
    Look coat{{0.028f, 0.029f, 0.031f}, 0.5f, 0.5f, 0.01f, {0.42f, 0.42f, 0.42f}, 0.3f, 1, 0.6f, 0.4f};
    int blade = knife.finish(metal_finish(coat, 131)), edge = knife.finish(bright_steel(132)),
        steel = knife.finish(parkerised(133));
    int grip = knife.finish(checkered(rubber(134), {{-12, -40}, {10, -40}, {10, 30}, {-12, 30}}, 3, 0.4f)),
        cord = knife.finish(polymer_finish(
            {{0.06f, 0.065f, 0.035f}, 0.9f, 0, 0.1f, {0.12f, 0.12f, 0.08f}, 0.9f, 0, 0.3f, 0.8f}, 135));

    const Ground ground = ground_blade({{48, 14, -2, -14, 4.4f},
                                        {60, 14, -3, -17, 4.4f},
                                        {90, 14, -3, -18.5f, 4.4f},
                                        {130, 14, -2, -20, 4.4f},
                                        {160, 14, -1, -20.5f, 4.2f},
                                        {182, 12, 0, -19, 3.8f},
                                        {204, 6, -1, -15, 3.2f},
                                        {222, 1, -3, -10, 2.3f},
                                        {234, -2, -3.6f, -6, 1.3f},
                                        {240, -3.6f, -3.7f, -3.9f, 0.3f}});
    // The cuts are made on a copy before it joins the knife. The fuller is measured from 2.2, half
    // the blade's 4.4 mm; the seven saw notches are cylinders of radius 2.6 centred at x 15.6, so
    // they bite about 1 mm into the spine at 14 and reach through both faces.
    Solid main = ground.body;
    main = recessed(main, outline({{6, 64, 2.5f}, {10, 64, 2.5f}, {10, 150, 2.5f}, {6, 150, 2.5f}}), 2.2f,
                    0.7f);  // fuller
    // The saw back.
    for (int i = 0; i < 7; ++i)
        main = cut(main, lathe({{-4, 2.6f}, {4, 2.6f}}, 8)
                             .turned({0, 1, 0}, 90)
                             .moved({15.6f, 62 + 7.0f * static_cast<float>(i), 0}));
    knife.body(main, blade, 1.3f);
    knife.body(ground.edge, edge, 1.2f);

    // Guard, handle with finger hollows, pommel with a cord.
    knife.body(extrude(outline({{-25, 40, 3}, {-22, 47, 3}, {20, 49, 3}, {21, 42, 3}, {0, 39, 4}}), -7, 7, 2),
               steel);
    std::vector<std::vector<Vec3>> handle;
    for (int i = 0; i <= 26; ++i) {
        float y = lerp(-50, 41, static_cast<float>(i) / 26);
        // At y -8 the wave is 1.5 and moves the finger side in by 3 mm; 11 mm further on it is
        // -1.5 and the offset vanishes, which leaves a ridge.
        float wave = static_cast<float>(exact::cos((y + 8) * 0.2856)) * 1.5f;  // a hollow every 22 mm
        // Half the width, so the ring is 31 mm across in the middle and 34 mm at both ends before
        // its two sides are moved.
        float wide = 15.5f + 1.5f * smoothstep(-20, -50, y) + 1.5f * smoothstep(24, 41, y);
        std::vector<Vec3> ring;
        for (Vec2 p : rounded_rect({}, {wide * 2, 15}, 7.2f, 30))
            ring.push_back({p.x < 0 ? p.x + 1.5f + wave : p.x - 1.5f, y, p.y});
        handle.push_back(ring);
    }
    knife.body(loft(handle), grip, 1.3f);
    Solid pommel = cut(extrude(outline({{-15, -48, 2}, {15, -48, 2}, {12, -60, 4}, {-11, -60, 4}}), -7, 7, 2),
                       lathe({{-10, 3}, {10, 3}}, 12).turned({0, 1, 0}, 90).moved({1, -54, 0}));
    knife.body(pommel, steel);
    knife.body(sweep(circle({}, 1.4f, 8),
                     curve({{1, -54, -8},
                            {1, -58.5f, -6},
                            {2, -58.5f, 0},
                            {1, -58.5f, 6},
                            {1, -54, 8},
                            {1, -50, 6},
                            {0, -50, -6}},
                           4, true),
                     {1, 0, 0}, true),
               cord);
    return knife.model(0, Gun::small());
}

// A hunter's: the blade sweeps back to its tip, the handle is of horn and wood with brass at both ends.
static Model make_hunting_knife() {
    Gun knife("r_faca1");
    const int blade = knife.finish(bright_steel(141)),
              edge = knife.finish(metal_finish({{0.5f, 0.5f, 0.5f}, 0.22f, 1}, 142)),
              gold = knife.finish(brass(143)),
              wood = knife.finish(wood_finish({0.26f, 0.1f, 0.035f}, {0.09f, 0.03f, 0.012f}, {0, 1, 0}, 144)),
              horn = knife.finish(polymer_finish(
                  {{0.3f, 0.23f, 0.13f}, 0.45f, 0, 0.25f, {0.5f, 0.42f, 0.3f}, 0.4f, 0, 0.5f, 0.6f}, 145));
    // The back sinks toward the tip while the belly runs out and up: nothing of it is straight.
    const Ground ground = ground_blade({{47, 12, 3, -12, 4.6f},
                                        {58, 12, 2, -13, 4.6f},
                                        {64, 12, 1, -18, 4.6f},
                                        {90, 9.5f, -3, -22, 4.6f},
                                        {120, 6.5f, -7, -25, 4.4f},
                                        {150, 5.5f, -8, -25.5f, 4.2f},
                                        {175, 7, -6, -22, 3.8f},
                                        {198, 10.5f, -1, -14, 3.1f},
                                        {217, 15, 6, -3, 2.3f},
                                        {231, 19, 14, 9.5f, 1.4f},
                                        {240, 22, 21.8f, 21.6f, 0.3f}});
    // The groove leans from x 2..7 to -3..1.5 to follow the sinking back, and 2.3 is half the
    // blade's 4.6 mm at the groove's lower end.
    knife.body(
        recessed(ground.body, outline({{2, 66, 2.5f}, {7, 66, 2.5f}, {1.5f, 132, 2.5f}, {-3, 132, 2.5f}}),
                 2.3f, 0.7f),
        blade, 1.3f);
    knife.body(ground.edge, edge, 1.2f);
    knife.body(extrude(outline({{-30, 34, 3},
                                {-25, 44, 4},
                                {20, 50, 3},
                                {25, 56, 3},
                                {27, 49, 3},
                                {20, 41, 3},
                                {-20, 37, 3}}),
                       -6.5f, 6.5f, 2),
               gold);

    struct Piece {
        float from, to;
        int look;
    };
    // The pieces must touch end to end, each starting where the last one stopped, or the handle
    // would show a gap.
    for (const Piece& piece :
         {Piece{-47, -20, horn}, {-20, -17, gold}, {-17, 17, wood}, {17, 20, gold}, {20, 41, horn}}) {
        std::vector<std::vector<Vec3>> rings;
        // A 3 mm ring needs only its two end sections, while the longer pieces take nine to follow
        // the bend.
        const int steps = piece.to - piece.from > 10 ? 8 : 1;
        for (int i = 0; i <= steps; ++i) {
            const float y = lerp(piece.from, piece.to, float(i) / float(steps));
            // The horn's end hooks toward the edge.
            const float bend = 6 * (y / 47) * (y / 47) * (y < 0 ? -1.0f : 0.2f);
            // Width and bend depend on y alone, so neighbours share the same section where they
            // meet, and the brass stands 0.4 mm proud of it on each side.
            const float wide = 27 + 5 * std::abs(y) / 47, proud = piece.look == gold ? 0.8f : 0;
            std::vector<Vec3> ring;
            for (Vec2 p : rounded_rect({}, {wide + proud, 17 + proud}, 8, 30))
                ring.push_back({p.x + bend, y, p.y});
            rings.push_back(ring);
        }
        knife.body(loft(rings), piece.look, 1.3f);
    }
    knife.body(
        extrude(outline({{-27, -46, 3}, {9, -46, 3}, {5, -57, 4}, {-16, -60, 4}, {-28, -53, 3}}), -9, 9, 3),
        gold);
    return knife.model(0, Gun::small());
}

static const Asset hunting("assets/guns/r_faca1.glb", [] { return write_glb(make_hunting_knife()); });
static const Asset asset("assets/guns/r_faca2.glb", [] { return write_glb(make_knife()); });

}  // namespace standin
