/*
 * Builds five grenade models and ties them to file paths through the Asset constants at the end.
 * Four go through Gun: finishes are registered first because the body calls need their numbers,
 * then solids are added in millimetres and model dresses them at lift 0. These four stand upright
 * around y, and three of them get their head, lever and ring from add_fuse. The fifth skips Gun,
 * lies along x and gives its parts plain materials and nodes of their own.
 */
#include "engine/base/exact.h"
#include "standin/guns/kit/gun.h"
#include "standin/kit/grain.h"

namespace standin {
namespace {

// Turned about y instead of x: profile points are (height, radius).
Solid upright(const std::vector<Vec2>& profile, int sides = 28) {
    return lathe(profile, sides).turned({0, 0, 1}, 90);
}

// Fuse head with its lever down one side and the pull ring; it sits on top of a body at height y.
void add_fuse(Gun& g, float y, float body_radius, float lever_foot, int steel, int bright) {
    // The foot starts 3 mm below y so that it sinks into the body: the smoke grenade passes 46
    // while its top is at 44, so the two overlap from 43 to 44.
    g.body(upright({{y - 3, 8}, {y, 10.5f}, {y + 5, 10.5f}, {y + 7, 8.5f}, {y + 16, 8.5f}, {y + 18, 7}}, 20),
           steel);
    g.body(block({1, y + 17, 0}, {20, 6, 11}, 1.2f), steel);
    // With body_radius 28 the lever's middle line passes x 30.4 at y - 4, swells to 31 and returns
    // to 29 at lever_foot. A radius smaller than the real body would bury the lever in it.
    std::vector<Vec3> way = curve({{-8, y + 20.5f, 0},
                                   {6, y + 21, 0},
                                   {body_radius * 0.72f, y + 14, 0},
                                   {body_radius + 2.4f, y - 4, 0},
                                   {body_radius + 3, lever_foot + 14, 0},
                                   {body_radius + 1, lever_foot, 0}},
                                  5);
    g.body(sweep(rounded_rect({}, {1.8f, 11}, 0.6f, 90), way), steel, 1.2f);
    g.body(rod({-3, y + 15, -9}, {-3, y + 15, 9}, 1.1f, 8), bright);
    std::vector<Vec3> ring;
    // Points 15 degrees apart on a circle of radius 11; the z term swings by 2.75 mm, so the ring
    // hangs tilted. The list ends at 345 degrees without repeating its start, and the true given
    // to sweep joins the ends.
    for (int i = 0; i < 24; ++i) {
        double a = i * (3.14159265358979323846 / 12);
        ring.push_back({-14 + 11 * static_cast<float>(exact::cos(a)),
                        y + 8 + 11 * static_cast<float>(exact::sin(a)),
                        9 + 0.25f * static_cast<float>(exact::sin(a)) * 11});
    }
    g.body(sweep(circle({}, 1.1f, 8), ring, {0, 0, 1}, true), bright);
}

Model make_frag() {
    Gun g("r_granada");
    int olive = g.finish(painted({0.05f, 0.062f, 0.022f}, 141)), steel = g.finish(parkerised()),
        bright = g.finish(bright_steel());
    int yellow = g.finish(painted({0.45f, 0.3f, 0.03f}, 142));
    // An egg of iron, grooved into segments.
    std::vector<std::vector<Vec3>> rows;
    constexpr int kRows = 45, kSides = 64;
    for (int r = 0; r <= kRows; ++r) {
        // The 0.01 and 0.02 keep the angle just inside 0 and pi, so neither end row sits exactly
        // on a pole.
        double up = 3.14159265358979323846 * (r + 0.01) / (kRows + 0.02);
        float height = -static_cast<float>(exact::cos(up)) * 38,
              radius = static_cast<float>(exact::sin(up)) * 29;
        // Zero at multiples of pi / 7, which gives six level grooves between the poles; sector
        // below is zero at eight angles, which gives eight upright ones.
        float band = std::abs(static_cast<float>(exact::sin(up * 7)));
        std::vector<Vec3> ring;
        for (int i = 0; i < kSides; ++i) {
            double a = i * 2 * 3.14159265358979323846 / kSides;
            float sector = std::abs(static_cast<float>(exact::sin(a * 4)));
            // The smaller value makes a groove wherever either is near zero. At the equator, with
            // radius 29, k is 26.6 at a = 0 and 29 at 22.5 degrees. The second factor fades the
            // segments out as the radius drops from 14 to 5.
            float swell = smoothstep(0.0f, 0.42f, std::min(sector, band)) * smoothstep(5, 14, radius);
            float k = radius - 2.4f + 2.4f * swell;
            // Near the poles k falls below zero, since 2.4 is taken from almost nothing; the floor
            // of 0.2 keeps those rows from turning inside out.
            ring.push_back({std::max(k, 0.2f) * static_cast<float>(exact::cos(a)), height,
                            std::max(k, 0.2f) * static_cast<float>(exact::sin(a))});
        }
        rows.push_back(ring);
    }
    g.body(simplified(loft(rows), 4200), olive, 1.2f);
    g.body(upright({{33, 12}, {35, 14.6f}, {39, 14.6f}, {40, 12}}), yellow);
    add_fuse(g, 39, 28, -14, steel, bright);
    return g.model(0, Gun::small(512));
}

Model make_smoke() {
    Gun g("r_fumaca");
    int grey = g.finish(painted({0.13f, 0.14f, 0.14f}, 151)), steel = g.finish(parkerised()),
        bright = g.finish(bright_steel());
    int band = g.finish(painted({0.62f, 0.6f, 0.52f}, 152)),
        green = g.finish(painted({0.03f, 0.2f, 0.06f}, 153)), dark = g.finish(rubber());
    g.body(upright({{-62, 0},
                    {-62, 24},
                    {-60, 28},
                    {-57, 29.6f},
                    {-55, 28.4f},
                    {34, 28.4f},
                    {36, 29.6f},
                    {39, 29},
                    {42, 25},
                    {44, 14},
                    {44, 0}},
                   36),
           grey, 1.1f);
    g.body(upright({{8, 28.4f}, {8.4f, 28.9f}, {21.6f, 28.9f}, {22, 28.4f}}, 36), green);
    g.body(upright({{-34, 28.4f}, {-33.6f, 28.8f}, {-26.4f, 28.8f}, {-26, 28.4f}}, 36), band);
    // Nothing is cut here: four dark discs are set at 45, 135, 225 and 315 degrees. The shoulder
    // is at height 43.2 there, and the discs span 43 to 43.5.
    for (int i = 0; i < 4; ++i) {
        Solid hole = lathe({{0, 0}, {0, 3}, {0.5f, 3.4f}}, 14).turned({0, 0, 1}, 90).moved({18.5f, 43, 0});
        g.body(hole.turned({0, 1, 0}, 45 + 90.0f * static_cast<float>(i)), dark);
    }
    add_fuse(g, 46, 28, -20, steel, bright);
    return g.model(0, Gun::small(512));
}

Model make_flash() {
    Gun g("r_flash");
    int body = g.finish(parkerised(161)), steel = g.finish(blued(162)), bright = g.finish(bright_steel()),
        inner = g.finish(anodised({0.25f, 0.25f, 0.26f}, 163));
    int band = g.finish(painted({0.05f, 0.17f, 0.3f}, 164));
    // A sleeve with two rows of holes round a paler charge.
    Solid sleeve = upright({{-48, 14}, {-48, 19}, {42, 19}, {42, 14}, {-48, 14}}, 36);
    // Six angles at three heights make 18 cuts. The cutter runs from 10 to 30 along one radius, so
    // it pierces the wall of 14 to 19 on one side alone; the middle row is turned by 30 degrees to
    // stand between its neighbours.
    for (int i = 0; i < 6; ++i)
        for (float y : {-26.0f, 0.0f, 26.0f}) {
            float turn = 60.0f * static_cast<float>(i) + (y == 0 ? 30.0f : 0.0f);
            sleeve = cut(sleeve, lathe({{10, 6}, {30, 6}}, 12).turned({0, 1, 0}, turn).moved({0, y, 0}));
        }
    g.body(sleeve, body, 1.2f);
    g.body(upright({{-46, 14.6f}, {40, 14.6f}}, 24), inner, 0.6f);
    for (float y : {-60.0f, 40.0f})
        g.body(upright({{y, 17}, {y + 2, 21.5f}, {y + 12, 21.5f}, {y + 14, 17}}, 6), steel);
    g.body(upright({{11.4f, 19}, {11.6f, 19.4f}, {14.6f, 19.4f}, {14.8f, 19}}, 36), band);
    add_fuse(g, 55, 21.5f, -26, steel, bright);
    return g.model(0, Gun::small(512));
}

Model make_molotov() {
    Gun g("r_molotov");
    // Brown glass: darker where the petrol stands.
    int glass = g.finish([](const Spot& spot) {
        // Positions arrive in metres, because Gun::model sets a scale of 0.001; times 1000 they
        // match the heights of the profile below. That match also needs the lift of 0.
        Vec3 p = spot.position * 1000.0f;
        // With its edges given high to low, smoothstep is 1 below the level and 0 above it. At
        // level 62, y 60 gives full = 1 and a rim of about 0.13; rim is 1 within 0.6 mm of the
        // level.
        float level = 62 + 2 * lumps(p * 0.05f, 3), full = smoothstep(level + 1, level - 1, p.y),
              rim = smoothstep(2.4f, 0.6f, std::abs(p.y - level));
        Paint out;
        out.color = lerp(Vec3(0.10f, 0.055f, 0.014f), Vec3(0.045f, 0.017f, 0.004f), full) +
                    Vec3(0.12f, 0.07f, 0.02f) * rim;
        out.color *= 0.85f + 0.3f * layers(p * 0.03f, 2, 8);
        float dust = layers(p * 0.12f, 3, 9);
        out.roughness = 0.07f + 0.16f * smoothstep(0.5f, 0.8f, dust);
        return out;
    });
    int paper = g.finish([](const Spot& spot) {
        Vec3 p = spot.position * 1000.0f;
        float stain = layers(p * 0.08f, 3, 21), stripe = band(p.y, 24, 34, 0.5f) + band(p.y, -16, -12, 0.5f);
        Paint out;
        out.color = lerp(Vec3(0.5f, 0.43f, 0.28f), Vec3(0.3f, 0.03f, 0.02f), clamp01(stripe)) *
                    (0.55f + 0.6f * stain);
        out.roughness = 0.85f;
        out.height = 0.00004f * lumps(p * 0.6f, 22);
        return out;
    });
    int cloth = g.finish([](const Spot& spot) {
        Vec3 p = spot.position * 1000.0f;
        // One noise is stretched along y, the other across it. Soot goes by height, not by the way
        // along the rag, so the bend near 168 darkens more than the tip, which hangs back to 140.
        float weave = 0.5f + 0.25f * (lumps({p.x * 1.4f, p.y * 0.3f, p.z * 1.4f}, 31) +
                                      lumps({p.x * 0.3f, p.y * 1.4f, p.z * 0.3f}, 32)),
              soot = smoothstep(150, 176, p.y + 14 * layers(p * 0.1f, 2, 33));
        Paint out;
        out.color = lerp(Vec3(0.46f, 0.42f, 0.34f) * weave, Vec3(0.03f, 0.025f, 0.02f), soot * 0.85f);
        out.roughness = 0.95f;
        out.height = 0.0002f * weave;
        return out;
    });
    g.body(upright({{-96, 0},
                    {-94, 24},
                    {-96, 28},
                    {-94, 32.5f},
                    {-88, 34.5f},
                    {38, 34.5f},
                    {54, 33},
                    {72, 26},
                    {88, 17.5f},
                    {104, 13.6f},
                    {136, 12.6f},
                    {137, 15},
                    {144, 15},
                    {146, 13.6f},
                    {146, 10}},
                   36),
           glass);
    g.body(upright({{-52, 34.4f}, {-51.8f, 34.8f}, {41.8f, 34.6f}, {42, 34.2f}}, 36), paper);
    // A rag that hangs out of the neck.
    std::vector<std::vector<Vec3>> rag;
    std::vector<Vec3> way = curve(
        {{0, 128, 0}, {0, 146, 0}, {3, 158, 1}, {10, 168, 3}, {19, 168, 5}, {25, 156, 6}, {27, 140, 7}}, 4);
    for (size_t i = 0; i < way.size(); ++i) {
        float t = static_cast<float>(i) / static_cast<float>(way.size() - 1);
        Vec3 along = normalise(way[std::min(i + 1, way.size() - 1)] - way[i > 0 ? i - 1 : 0]),
             side = {0, 0, 1}, out = glm::cross(side, along);
        std::vector<Vec3> ring;
        for (int k = 0; k < 24; ++k) {
            double a = k * (3.14159265358979323846 / 12);
            // Five folds go round the rag, growing from 0.09 to 0.31 of the radius toward the tip
            // while 3 * t twists them. The section below goes from a round 9.4 in the neck to a
            // flat 15 by 3.2.
            float fold = 1 + 0.22f * static_cast<float>(exact::sin(a * 5 + t * 3)) * (0.4f + t);
            ring.push_back(way[i] + side * (lerp(9.4f, 15.0f, t) * fold * static_cast<float>(exact::cos(a))) +
                           out * (lerp(9.4f, 3.2f, t) * fold * static_cast<float>(exact::sin(a))));
        }
        rag.push_back(ring);
    }
    g.body(loft(rag), cloth, 1.2f);
    return g.model(0, Gun::small(512));
}

// The low-detail grenade of pictures and slots: flat colours, lying along x.
Model make_toon_grenade() {
    Model model;
    model.name = "grenade";
    auto add = [&](const char* name, const Solid& solid, MaterialPtr material) {
        ModelNode node;
        node.name = name;
        node.mesh = make_mesh(plain_surface(solid, std::move(material), 0.001f), name);
        model.nodes.push_back(std::move(node));
    };
    std::vector<Vec2> egg{{-50, 0}, {-49, 9}};
    for (int i = 0; i <= 20; ++i) {  // ribs round the body
        // t runs the body from x -47 to 17. At i = 10 the radius is 31.5, less 2.4 because 10 % 4
        // is 2; 2, 6, 14 and 18 do the same, which makes five grooves.
        const double t = i / 20.0, round = exact::sin(kPi * (0.12 + 0.76 * t));
        egg.push_back({float(-47 + 64 * t), float(31.5 * round) - (i % 4 == 2 ? 2.4f : 0.0f)});
    }
    egg.insert(egg.end(), {{20, 12}, {20, 0}});
    add("Corpo", lathe(egg, 26), plain_material("green", {0.09f, 0.13f, 0.04f}, 0.7f));
    add("Espoleta", lathe({{18, 9}, {20, 11}, {28, 11}, {30, 8}, {42, 8}, {44, 6}, {44, 0}}, 18),
        plain_material("grey_metal", {0.2f, 0.2f, 0.21f}, 0.45f, 0.6f));
    add("Alavanca",
        sweep({{-1.2f, -6}, {1.2f, -6}, {1.2f, 6}, {-1.2f, 6}},
              {{49, 3, 0}, {47, 10, 0}, {34, 13, 0}, {12, 26, 0}, {-12, 33.5f, 0}}),
        plain_material("black_metal", {0.04f, 0.04f, 0.042f}, 0.5f, 0.5f));
    return model;
}

const Asset frag("assets/guns/r_granada.glb", [] { return write_glb(make_frag()); });
const Asset smoke("assets/guns/r_fumaca.glb", [] { return write_glb(make_smoke()); });
const Asset flash("assets/guns/r_flash.glb", [] { return write_glb(make_flash()); });
const Asset molotov("assets/guns/r_molotov.glb", [] { return write_glb(make_molotov()); });
const Asset toon("assets/toon_shooter/grenade.glb", [] { return write_glb(make_toon_grenade()); });

}  // namespace
}  // namespace standin
