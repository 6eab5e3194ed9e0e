/*
 * Makes height, colour, roughness and metal maps for metal, painted and plastic surfaces from
 * seeded noise. Each painter prepares masks such as rust, chips or seams, builds the height, calls
 * find_open and then derives the other maps from the same masks, so that a dent, its stain and its
 * shine fall on the same pixels. fill hands out u and v in turns of the picture while change hands
 * out the pixel, so masks kept in sheets are applied to a map in a second pass. The objects at the
 * end tie each painter to the asset it stands for.
 */
#include "engine/base/exact.h"
#include "engine/base/rng.h"
#include "standin/kit/assets.h"
#include "standin/textures/surface_set.h"

namespace standin {
namespace {

constexpr int kSide = SurfaceMaps::kSide;

// Zinc-coated sheet with upright waves, three sheets to a turn, screwed to rails every metre.
void corrugated(SurfaceMaps& m) {
    // Whole numbers keep the picture repeating. The screw grid below also needs kWaves to be
    // divisible by 3; 27 waves on 3 sheets make 9 to a sheet.
    constexpr int kWaves = 27, kSheets = 3, kRails = 2;
    Sheet laps(kSide), screws(kSide), washers(kSide), below_screws(kSide);
    // The 0.4 moves the edges off the picture's border: they fall where u * 3 + 0.4 is whole, at u
    // = 0.2, 0.533 and 0.867. At u = 0.3 the sum is 1.3, and on a 2 m side the fraction gives 0.3
    // * 2 / 3 = 0.2 m.
    auto lap_edge = [&](float u) {  // metres right of the edge of the sheet on top
        float x = u * kSheets + 0.4f;
        return (x - std::floor(x)) * m.metres / kSheets;
    };
    each_row(kSide, [&](int y) {
        float v = (float(y) + 0.5f) / kSide;
        for (int x = 0; x < kSide; ++x) {
            float u = (float(x) + 0.5f) / kSide;
            // Reaches 1 within 2.2 mm of the edge and stays there up to the next edge, so a lap
            // shows as a narrow groove and not as a raised band.
            laps.at(x, y) = ramp(0.0f, 0.0022f, lap_edge(u));
            // On every third crest, at the rails.
            float wave = u * kWaves / 3 - 0.25f / 3, rail = v * kRails;
            // Metres from the middle of a cell three waves wide, which is 2 * 3 / 27 = 0.222 m on
            // a 2 m side. With dx and dy both in metres the screws stay round whatever the two
            // spacings are.
            float dx = (wave - std::floor(wave) - 0.5f) * m.metres * 3 / kWaves;
            int row = int(std::floor(rail));
            uint32_t id = scramble(uint32_t(std::floor(wave)), uint32_t(row), 61);
            float dy = (rail - float(row) - 0.5f) * m.metres / kRails + 0.004f * (unit(id) - 0.5f);
            float d = std::sqrt(dx * dx + dy * dy);
            // With the larger bound first, ramp falls as d grows: full within 4.6 mm, gone beyond
            // 5.8 mm. The washer is a wider disc round the same centre, so the ring in view is
            // washers * (1 - screws).
            screws.at(x, y) = ramp(0.0058f, 0.0046f, d);
            washers.at(x, y) = ramp(0.0098f, 0.0085f, d);
            // y grows downwards, so a positive dy is under the screw. The run is 0.10 to 0.26 m
            // long by the screw's id, and on a 2 m side it fades out before the half metre left in
            // its cell ends.
            if (dy > 0)
                below_screws.at(x, y) =
                    ramp(0.012f, 0.002f, std::fabs(dx)) * ramp(0.10f + 0.16f * unit(id * 3), 0.0f, dy);
        }
    });

    TileNoise dent{62, 5, 7, 3}, dent_fine{63, 30, 9, 3};
    m.height.fill([&](float u, float v) {
        double phase = 6.283185307179586 * double(u) * kWaves;
        float wave = 0.0088f * float(exact::sin(phase));
        return wave + 0.0016f * dent.at(u, v) + 0.0005f * dent_fine.at(u, v);
    });
    m.height.change([&](float h, int x, int y) {
        return h + 0.0012f * laps.at(x, y) + 0.0012f * washers.at(x, y) + 0.0028f * screws.at(x, y);
    });
    // Stands after the last change of height and before paint, which reads m.open.
    m.find_open(0.7f);

    TileNoise rust_at{64, 14, 9, 6, 0.66f}, streak{65, 130, 4, 4, 0.6f}, grime{66, 12, 8, 5, 0.6f},
        bloom{67, 30, 26, 5, 0.65f};
    TileNoise rust_tone{68, 50, 50, 4, 0.7f}, bend{69, 50, 50, 3, 0.6f};
    TileCells spangle{70, 150, 150};
    Grain grain{71, kSide, 0.3f};
    Sheet rust(kSide);
    rust.fill([&](float u, float v) {
        // Strongest at the lap itself and gone 3 cm to its right.
        float lap = ramp(0.03f, 0.0f, lap_edge(u));
        return rust_at.at(u, v) + 0.1f * streak.at(u, v) + 0.3f * lap;
    });
    rust.change([&](float r, int x, int y) {
        // The sources add up before the threshold. With the noise at zero a full run gives 0.42
        // and passes 0.36, while a washer's ring at 0.15 or a lap at 0.3 needs help from the noise
        // to rust.
        r += 0.42f * below_screws.at(x, y) + 0.15f * washers.at(x, y) * (1 - screws.at(x, y));
        return ramp(0.36f, 0.6f, r);
    });
    m.paint([&](float u, float v, int x, int y) {
        // bend shifts the lookup to make the crystals' borders wavy. The roughness pass repeats
        // this expression; change both together, or a crystal's brightness and its gloss no longer
        // share an outline.
        TileCells::Hit crystal = spangle.at(u + 0.003f * bend.at(u, v), v);
        float light = 0.93f + 0.14f * unit(crystal.id) + 0.09f * bloom.at(u, v) + 0.06f * grain.at(x, y);
        light *= 1 - 0.2f * ramp(0.0f, 0.5f, streak.at(u, v)) - 0.14f * ramp(-0.2f, 0.5f, grime.at(u, v));
        double phase = 6.283185307179586 * double(u) * kWaves;
        // 1 at the bottom of a wave, 0 at its top; squaring it below keeps the dirt low. With
        // grime at zero the bottom loses 0.22 * 0.7, about 15 % of its light.
        float valley = 0.5f - 0.5f * float(exact::sin(phase));
        light *= 1 - 0.22f * valley * valley * (0.7f + 0.6f * grime.at(u + 0.3f, v));
        Vec3 c = light * Vec3(0.43f, 0.475f, 0.45f);
        Vec3 red =
            lerp(Vec3(0.21f, 0.095f, 0.045f), Vec3(0.33f, 0.17f, 0.08f), clamp01(0.5f + rust_tone.at(u, v)));
        // The order is that of the layers: rust over zinc, the tint of the run over both, the
        // washer last so that neither colours it.
        c = lerp(c, red * (1 + 0.15f * grain.at(x, y)), 0.85f * rust.at(x, y));
        c = lerp(c, c * Vec3(0.92f, 0.7f, 0.5f), 0.4f * below_screws.at(x, y));
        c = lerp(c, Vec3(0.12f, 0.12f, 0.12f), washers.at(x, y) * (1 - screws.at(x, y)) * 0.7f);
        return c * lerp(0.4f, 1.0f, m.open.at(x, y));
    });
    m.roughness.fill([&](float u, float v) {
        TileCells::Hit crystal = spangle.at(u + 0.003f * bend.at(u, v), v);
        return 0.46f + 0.1f * unit(crystal.id * 3) + 0.12f * grime.at(u, v) + 0.1f * streak.at(u, v);
    });
    m.roughness.change([&](float r, int x, int y) { return lerp(r, 0.92f, rust.at(x, y)); });
    // Dull zinc oxide over zinc.
    m.metal.change([&](float, int x, int y) { return 0.55f * (1 - rust.at(x, y)); });
}

// Scratches of all directions, long thin ones and short deep ones.
Sheet scratches(uint32_t seed, int count, float longest, float width) {
    Sheet out(kSide);
    // Each draw is a statement of its own, which fixes their order for a seed. Adding or moving
    // one changes the scratches that come after it.
    Rng rng(seed);
    for (int i = 0; i < count; ++i) {
        float x = float(rng.real(0, kSide));
        float y = float(rng.real(0, kSide));
        double angle = rng.real(0, 6.28);
        double share = rng.real();
        // The cube makes long scratches rare: with longest = 190 a share of 0.5 gives 190 * 0.125
        // + 6, about 30 pixels, and 0.9 gives about 145. The 6 keeps the shortest from vanishing.
        float length = longest * float(share * share * share) + 6;
        float value = float(rng.real(0.15, 1));
        double bow = rng.real(-0.3, 0.3);
        Vec2 from{x, y};
        for (int part = 0; part < 4; ++part) {
            // Four straight parts, each turned by a quarter of bow, bend a scratch by at most 0.3
            // radians in all.
            angle += bow / 4;
            Vec2 to = from + length / 4 * Vec2(float(exact::cos(angle)), float(exact::sin(angle)));
            float fade = part == 0 || part == 3 ? 0.4f : 1.0f;
            draw_max(out, {from, to, width, width, part == 0 ? 0 : value, value * fade});
            from = to;
        }
    }
    return out;
}

// Sprayed paint on steel: a soft orange peel, dust, fine scratches, few chips down to primer and steel.
void painted(SurfaceMaps& m) {
    Sheet fine = scratches(72, 420, 190, 0.5f);
    Sheet deep = scratches(73, 34, 70, 0.9f);
    TileNoise peel{74, 130, 130, 2}, sag{75, 8, 8, 3}, chip_at{76, 46, 46, 5, 0.62f},
        chip_where{77, 9, 9, 4, 0.6f};
    TileNoise dust{78, 24, 19, 6, 0.68f}, smear{79, 34, 8, 4, 0.6f}, fade{80, 5, 5, 4};
    Grain grain{82, kSide, 0.4f};
    Sheet chips(kSide), primer(kSide);
    // One noise cut at two levels gives nested masks. Primer starts at 0.41 and is full at 0.445,
    // before steel starts at 0.46, so a steel chip lies inside full primer and has a rim of it all
    // round. The min lets chip_where hold chips back in some areas but not add to them.
    auto chip = [&](float u, float v, float from) {
        return ramp(from, from + 0.035f, chip_at.at(u, v) + 0.2f * std::min(0.0f, chip_where.at(u, v)));
    };
    chips.fill([&](float u, float v) { return chip(u, v, 0.46f); });
    primer.fill([&](float u, float v) { return chip(u, v, 0.41f); });
    m.height.fill([&](float u, float v) { return 0.00016f * peel.at(u, v) + 0.0007f * sag.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        // The depths add up: down at the steel, primer and chips together take 0.4 + 0.3 = 0.7 mm.
        return h - 0.0004f * primer.at(x, y) - 0.0003f * chips.at(x, y) - 0.0003f * deep.at(x, y) -
               0.00007f * fine.at(x, y);
    });
    m.find_open(2);
    m.paint([&](float u, float v, int x, int y) {
        float dirt = dust.at(u, v) + 0.4f * smear.at(u, v);
        float light = 0.138f * (1 + 0.05f * fade.at(u, v) + 0.04f * grain.at(x, y) - 0.13f * dirt);
        light *= 1 + 0.3f * fine.at(x, y);
        Vec3 c = light * Vec3(1 + 0.03f * dirt, 1, 1 - 0.04f * dirt);
        c = lerp(c, Vec3(0.2f, 0.19f, 0.175f), 0.8f * std::max(primer.at(x, y), deep.at(x, y)));
        // Steel must come after primer, because primer is full under it too and would otherwise
        // cover most of the steel's colour.
        return lerp(c, Vec3(0.13f, 0.085f, 0.06f), chips.at(x, y));
    });
    m.roughness.fill([&](float u, float v) { return 0.44f + 0.1f * dust.at(u, v) + 0.08f * smear.at(u, v); });
    m.roughness.change([&](float r, int x, int y) {
        r += 0.1f * fine.at(x, y) + 0.02f * grain.at(x, y);
        return lerp(r, 0.75f, std::max(primer.at(x, y), deep.at(x, y)));
    });
    m.metal.change([&](float, int x, int y) { return 0.5f * chips.at(x, y); });
}

// Moulded plastic: the finest grain, scuffs and a little dust.
void plastic(SurfaceMaps& m) {
    // One sheet of scuffs lowers the height, darkens the colour and raises the roughness, so the
    // three agree. The metal map is left as SurfaceMaps made it.
    Sheet scuffs = scratches(83, 360, 110, 0.5f);
    TileNoise mould{84, 200, 200, 2, 0.7f}, sag{85, 5, 5, 3}, dust{86, 24, 24, 6, 0.68f},
        mottle{87, 26, 26, 4, 0.6f};
    TileNoise smear{88, 40, 11, 4, 0.6f};
    Grain grain{89, kSide, 0.35f};
    m.height.fill([&](float u, float v) { return 0.00022f * mould.at(u, v) + 0.0008f * sag.at(u, v); });
    m.height.change(
        [&](float h, int x, int y) { return h + 0.00007f * grain.at(x, y) - 0.00011f * scuffs.at(x, y); });
    m.find_open(2);
    m.paint([&](float u, float v, int x, int y) {
        float dirt = dust.at(u, v) + 0.35f * smear.at(u, v);
        float light =
            1 + 0.04f * mottle.at(u, v) + 0.03f * grain.at(x, y) - 0.08f * dirt - 0.07f * scuffs.at(x, y);
        return light * Vec3(0.371f + 0.006f * dirt, 0.386f, 0.412f - 0.01f * dirt);
    });
    m.roughness.fill([&](float u, float v) {
        return 0.52f + 0.1f * dust.at(u, v) + 0.05f * smear.at(u, v) + 0.03f * mottle.at(u, v);
    });
    m.roughness.change(
        [&](float r, int x, int y) { return r + 0.09f * scuffs.at(x, y) + 0.03f * grain.at(x, y); });
}

// An aircraft's skin: plates butted together, each held by two rows of rivets. Its colour is the game's.
void riveted_plates(SurfaceMaps& m) {
    // kPlates has to stay even: odd rows are shifted by half a plate, and with an odd count two
    // unshifted rows would meet where the picture repeats. On a 4.5 m side a plate is 1.125 m and
    // rivets are about 80 mm apart.
    constexpr int kPlates = 4, kRivets = 14;  // a side; along each seam of a plate
    TileNoise dent{91, 6, 6, 3}, pull{92, 24, 24, 2}, dust{93, 9, 9, 5, 0.62f}, streak{94, 50, 5, 4, 0.6f};
    Grain grain{95, kSide, 0.3f};
    Sheet seams(kSide), rivets(kSide);
    const float plate = m.metres / kPlates, apart = plate / kRivets;
    each_row(kSide, [&](int y) {
        for (int x = 0; x < kSide; ++x) {
            float v = (float(y) + 0.5f) / kSide * kPlates, row = std::floor(v);
            float u = (float(x) + 0.5f) / kSide * kPlates + (int(row) % 2 ? 0.5f : 0.0f);
            Vec2 in = Vec2(u - std::floor(u), v - row) * plate;  // metres from the plate's corner
            Vec2 edge = glm::min(in, Vec2(plate) - in);          // to its nearest sides
            seams.at(x, y) = ramp(0.0085f, 0.0035f, std::min(edge.x, edge.y));
            float nearest = 1;
            for (int side = 0; side < 2; ++side) {
                float along = side ? in.x : in.y, off = (side ? edge.y : edge.x) - 0.042f;
                // The half step puts rivets at 0.5, 1.5 and so on up to 13.5 spacings, the same
                // from either corner. At 0.12 m along, 0.12 / 0.0804 - 0.5 = 0.993 rounds to 1,
                // which leaves 0.5 mm to that rivet's centre.
                float step = along / apart - 0.5f;
                float beside = (step - std::round(step)) * apart;
                // Near a corner the first rivets of both rows lie less than 3 mm apart; taking the
                // smaller distance merges them into one head.
                nearest = std::min(nearest, std::sqrt(beside * beside + off * off));
            }
            rivets.at(x, y) = ramp(0.0130f, 0.0060f, nearest);
        }
    });
    m.height.fill([&](float u, float v) { return 0.003f * dent.at(u, v) + 0.0002f * pull.at(u, v); });
    m.height.change([&](float h, int x, int y) {
        return h - 0.005f * seams.at(x, y) + 0.0032f * rivets.at(x, y) + 0.00004f * grain.at(x, y);
    });
    m.find_open(0.8f);
    m.roughness.fill(
        [&](float u, float v) { return 0.55f + 0.1f * dust.at(u, v) + 0.07f * streak.at(u, v); });
    m.roughness.change(
        [&](float r, int x, int y) { return r + 0.2f * seams.at(x, y) - 0.08f * rivets.at(x, y); });
    m.metal.fill([](float, float) { return 1.0f; });
}
const Asset aircraft(
    {"assets/realistic/textures/metal_plate_02_nor.jpg", "assets/realistic/textures/metal_plate_02_arm.jpg"},
    [] {
        SurfaceMaps maps(4.5f);
        riveted_plates(maps);
        // The images follow the order of the two paths above. No colour image is among them, and
        // riveted_plates accordingly leaves the colour alone.
        return std::vector<Bytes>{write_jpeg(maps.normal_image(), 92), write_jpeg(maps.packed_image(), 88)};
    });

const SurfaceSet iron("corrugated_iron", 2, {40.4f, 45.2f, 42.9f}, corrugated);
const SurfaceSet paint("painted_metal_acg", 1.6f, {13.8f, 13.8f, 13.8f}, painted);
// The triple is a hundred times the colour that plastic starts from, 0.371, 0.386 and 0.412;
// painted and its 0.138 are paired in the same way.
const SurfaceSet smooth("plastic_acg", 2, {37.1f, 38.6f, 41.2f}, plastic);

}  // namespace
}  // namespace standin
