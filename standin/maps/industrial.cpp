/*
 * Builds the model of an industrial map and registers it as an asset. One Works is made for each
 * build; its methods draw one part of the site after the other into the shared Place p, and the
 * result is scaled, shifted and written as one file. Shapes are grouped under the name last put in
 * p.piece, so a method sets that before it draws. The parts are tied together by plain
 * coordinates: an opening in a wall, the window band that fills it, the gangway that ends there
 * and the gap in a rail before a stair are given in separate calls and must be changed together.
 */
#include "standin/kit/assets.h"
#include "standin/maps/kit/place.h"
#include "standin/scenery/thing.h"

// An old steelworks. Four quarters lie round a boiler house with a chimney that is seen from everywhere: the foundry
// (orange, north-west), the tanks (white, north-east), the workshop (blue, south-east) and the containers (south-west).
// Streets cross between them, and a ring of gangways runs through all of it at the height of an upper floor.
//
// Drawn in the game's metres about the middle of its field, 100 x 94 m. North is -z.
namespace standin {
namespace {

// The floors of the buildings lie at y = 0, a quarter of a metre above the street. Outer walls
// start at kGround, so heights in them count from there: the sill of a door onto a deck is 4.2 +
// 0.25 = 4.45 up the wall.
constexpr float kGround = -0.25f, kDeck = 4.2f, kWay = 1.1f;  // [m]; half the width of a gangway
// The model is written at 1 / 1.25 = 0.8 of its size, so that a metre drawn here is a metre again
// once the game has enlarged it.
constexpr float kShown = 1.25f;                               // the game enlarges the file so much
constexpr Vec3 kMiddle{32, 0, -7};                            // of the field, in the file

// Holds the drawing and its materials. Members are initialised in the order of their declaration,
// so p must stay first, since the materials are made by it, and treads must stay after grate, from
// which it is derived.
struct Works {
    Place p;
    MaterialPtr asphalt = p.surface("asfalto", "asphalt_02", 4),
                pad = p.surface("concreto_piso", "concrete_wall_008", 3.5f, {0.78f, 0.78f, 0.77f}),
                gravel = p.surface("gravel", "chao_terra", 3, {0.8f, 0.78f, 0.74f}),
                concrete = p.surface("concreto", "concrete_wall_008", 3.5f, {0.92f, 0.92f, 0.9f}),
                brick = p.surface("tijolo", "red_brick", 2),
                orange = p.surface("hangar_laranja", "corrugated_iron", 2, {0.95f, 0.6f, 0.36f}),
                blue = p.surface("hangar_azul", "corrugated_iron", 2, {0.42f, 0.62f, 0.8f}),
                sheet = p.surface("corrugate_telhado", "corrugated_iron", 2, {0.66f, 0.62f, 0.58f}),
                steel = p.surface("metal_viga", "painted_metal_acg", 1.6f),
                grate = p.surface("metal_piso", "painted_metal_acg", 1.2f, {0.95f, 0.92f, 0.88f}),
                white = p.surface("tank_branco", "plastic_acg", 2, {1, 0.98f, 0.92f}),
                wood = p.surface("wood_caixa", "weathered_planks", 2),
                tiles = p.surface("piso_oficina", "floor_tiles_06", 2),
                yellow = p.surface("metal_amarelo", "", 1, {0.83f, 0.6f, 0.13f}, 0, 0.55f),
                red = p.surface("concreto_vermelho", "", 1, {0.62f, 0.16f, 0.12f}, 0, 0.8f),
                green = p.surface("pipe_verde", "plastic_acg", 1.5f, {0.4f, 0.62f, 0.5f}),
                silver = p.surface("pipe_prata", "plastic_acg", 1.5f, {0.9f, 0.9f, 0.9f}),
                rust = p.surface("metal_ferrugem", "", 1, {0.42f, 0.24f, 0.15f}, 0, 0.85f),
                dark = p.surface("metal_escuro", "", 1, {0.13f, 0.14f, 0.15f}, 0, 0.6f),
                rubber = p.surface("borracha", "", 1, {0.07f, 0.07f, 0.07f}, 0, 0.9f),
                glass = p.glass("vidro", {0.45f, 0.55f, 0.56f, 0.35f}), treads = p.passable(grate, "degraus"),
                glow = p.lamp("luz", {1, 0.93f, 0.75f}, 2);

    void ground();
    void foundry();
    void workshop();
    void tanks();
    void boiler_house();
    void gangways();
    void north_street();
    void rails();
    void east_yard();
    void south_street();
    void perimeter();
    void markings();
    void surroundings();
    void lamps();

    // --- what several quarters use -------------------------------------------------------------------------
    struct Gap {
        // Both are world coordinates along the rail, not distances from its start. This differs
        // from the openings of a wall, whose from counts from the wall's first end.
        float from, to;
    };
    // At the height of the decks, along x or z, with gaps in its rails where stairs and other ways meet it.
    void gangway(Vec2 a, Vec2 b, std::vector<Gap> left, std::vector<Gap> right, bool legs = true);
    // The gaps must be sorted by rising coordinate and must not overlap, because one pass goes
    // from the lower end to the higher. It does not matter which end is given as a.
    void rail_with_gaps(Vec3 a, Vec3 b, const std::vector<Gap>& gaps);
    // The roof is cut along x into equal bays, one for each flag, starting at low.x; false leaves
    // a bay without sheets but keeps its trusses. The list must not be empty, because the width is
    // divided by its size. Eaves and ridge are world heights, not heights above the ground.
    void roof(Vec2 low, Vec2 high, float eaves, float ridge, const std::vector<bool>& bays);
    // Fills an opening that p.wall has already left, so from, to, low and high have to repeat its
    // numbers in world coordinates. The band must run along x or z; its height comes from low and
    // high, not from the y of the two ends.
    void windows(Vec3 from, Vec3 to, float low, float high);
    // The foot is the middle of the underside, so a second crate stands on a first one of size 1.3
    // when its foot is 1.3 higher. The bands are 0.05 wider than the wood and so stand out 0.025
    // on each side.
    void crate(Vec3 foot, float size, float yaw) {
        p.turned_box(foot + Vec3(0, size / 2, 0), Vec3(size), yaw, wood);
        for (float at : {0.07f, 0.93f})  // bands round it
            p.turned_box(foot + Vec3(0, size * at, 0), {size + 0.05f, 0.08f, size + 0.05f}, yaw, rust);
    }
    // A machine in its sheet housing: doors with their seams, and louvres.
    void housing(Vec3 low, Vec3 high, const MaterialPtr& look) {
        // kDoor is the width aimed at, not the one drawn. kProud is how far the dark strips reach
        // out of the sheet, so that they do not lie in the same plane as it.
        constexpr float kDoor = 1.1f, kProud = 0.02f;
        p.box(low, high, look);
        p.box({low.x - 0.05f, high.y, low.z - 0.05f}, {high.x + 0.05f, high.y + 0.06f, high.z + 0.05f}, dark);
        const bool along_x = high.x - low.x > high.z - low.z;
        const float from = along_x ? low.x : low.z, to = along_x ? high.x : high.z;
        // Rounded so that whole doors fill the longer side: 4.8 m gives round(4.36) = 4 doors of
        // 1.2 m. At least one is kept, because the door count divides below.
        const int doors = std::max(1, round_i((to - from) / kDoor));
        // Here a and z are the two ends along the longer side, whichever axis that is, and y0 and
        // y1 are world heights. The strip is put on both long faces, so a housing looks the same
        // from front and back.
        auto strip = [&](float a, float z, float y0, float y1) {
            for (const float side : {along_x ? low.z : low.x, along_x ? high.z : high.x}) {
                const Vec3 u = along_x ? Vec3(a, y0, side - kProud) : Vec3(side - kProud, y0, a);
                const Vec3 v = along_x ? Vec3(z, y1, side + kProud) : Vec3(side + kProud, y1, z);
                p.box(u, v, dark);
            }
        };
        for (int i = 0; i < doors; ++i) {
            const float a = lerp(from, to, float(i) / float(doors)),
                        z = lerp(from, to, float(i + 1) / float(doors));
            // The first door has no seam at its start, because that is the edge of the housing
            // itself.
            if (i) strip(a - 0.012f, a + 0.012f, low.y + 0.08f, high.y - 0.05f);
            // Five louvres go down from 0.25 below the top in steps of 0.09, the lowest 0.61 below
            // it. They keep 0.2 clear at either end, so a door has to be wider than 0.4.
            for (int k = 0; k < 5; ++k) {
                const float y = high.y - 0.25f - 0.09f * float(k);
                strip(a + 0.2f, z - 0.2f, y, y + 0.03f);
            }
            // The handle: a short upright strip near the far end of the door, from 0.12 below half
            // height to 0.06 above it.
            strip(z - 0.16f, z - 0.12f, (low.y + high.y) / 2 - 0.12f, (low.y + high.y) / 2 + 0.06f);
        }
    }
    // A brick hut without a way in: nobody sees over it.
    void hut(Vec2 low, Vec2 high, float up = 2.5f) {
        // The argument up is the world height of the wall's top, so the default of 2.5 gives a
        // wall of 2.75 above the street. The y of the two corners is the world's z.
        p.box({low.x, kGround, low.y}, {high.x, up, high.y}, brick);
        p.box({low.x - 0.15f, up, low.y - 0.15f}, {high.x + 0.15f, up + 0.18f, high.y + 0.15f}, concrete);
    }
    void sleepers(Vec2 low, Vec2 high, float up = 2.1f) {  // a heap of them, layer across layer
        constexpr float kThick = 0.26f;
        const Vec2 middle = (low + high) * 0.5f, half = (high - low) * 0.5f;
        // Only whole layers that end at or below up are laid. With the default, 9 layers fit,
        // since -0.25 + 9 * 0.26 = 2.09, while a tenth would pass 2.1.
        for (int layer = 0; kGround + kThick * float(layer + 1) <= up; ++layer) {
            const float y = kGround + kThick * float(layer), in = layer % 2 ? 0.12f : 0;
            // Even layers have the full length in x and are drawn in by 0.12 in z; for odd ones
            // the two insets change places, so the ends alternate. The 0.03 left out at the top of
            // a layer shows as a joint.
            p.box({middle.x - half.x + in, y, middle.y - half.y + 0.12f - in},
                  {middle.x + half.x - in, y + kThick - 0.03f, middle.y + half.y - 0.12f + in}, wood);
        }
    }
    void barrier(Vec3 foot, Vec3 half_way) {  // of concrete, as long as twice that
        // Half the size of the box: the cross product points sideways and gives 0.2 of half
        // thickness, and half_way gives the length. (1.6, 0, 0) becomes (1.6, 0, 0.2), a barrier
        // 3.2 long and 0.4 thick. It has to lie along x or z, because a slanting vector would
        // widen the box instead of turning it, and it must not be zero.
        const Vec3 across = glm::abs(glm::cross(normalise(half_way), kUp)) * 0.2f + glm::abs(half_way);
        p.box(foot - across, foot + across + Vec3(0, 1.05f, 0), concrete);
    }
};

// --- shared pieces -----------------------------------------------------------------------------------------

void Works::rail_with_gaps(Vec3 a, Vec3 b, const std::vector<Gap>& gaps) {
    const bool along_x = std::abs(b.x - a.x) > std::abs(b.z - a.z);
    // The point on the rail at world coordinate s. The height and the other coordinate are taken
    // from a alone, so both ends should share them.
    auto at = [&](float s) { return along_x ? Vec3(s, a.y, a.z) : Vec3(a.x, a.y, s); };
    float done = along_x ? std::min(a.x, b.x) : std::min(a.z, b.z);
    const float end = along_x ? std::max(a.x, b.x) : std::max(a.z, b.z);
    for (const Gap& gap : gaps) {
        // Stretches of 0.2 or less are left out, so a gap that begins or ends at the end of a rail
        // leaves no stump. Along the north gangway, from -15.85 to 31.1 with gaps 10.65 to 13.35
        // and 28.9 to 31.1, two rails are drawn and nothing after the second gap.
        if (gap.from > done + 0.2f) p.rail({at(done), at(gap.from)}, yellow);
        done = gap.to;
    }
    if (end > done + 0.2f) p.rail({at(done), at(end)}, yellow);
}

void Works::gangway(Vec2 a, Vec2 b, std::vector<Gap> left, std::vector<Gap> right, bool legs) {
    constexpr float kThick = 0.12f, kSpan = 9;
    const bool along_x = std::abs(b.x - a.x) > std::abs(b.y - a.y);
    // Sorting the ends fixes what left and right mean, whichever way the gangway is given: left is
    // the side of lower z for one along x, and of lower x for one along z. The deck is widened by
    // kWay across its way but is not lengthened at its ends.
    const Vec2 low = glm::min(a, b), high = glm::max(a, b), half = along_x ? Vec2(0, kWay) : Vec2(kWay, 0);
    p.box({low.x - half.x, kDeck - kThick, low.y - half.y}, {high.x + half.x, kDeck, high.y + half.y}, grate);
    for (float side : {-1.0f, 1.0f}) {
        const Vec2 off = half * side;
        const Vec3 from(low.x + off.x, kDeck, low.y + off.y), to(high.x + off.x, kDeck, high.y + off.y);
        rail_with_gaps(from, to, side < 0 ? left : right);
        p.beam(from - Vec3(0, 0.26f, 0), to - Vec3(0, 0.26f, 0), 0.22f, steel);
    }
    if (!legs) return;
    const float length = std::max(high.x - low.x, high.y - low.y);
    // The length is cut into spans of about 9 m, but into two at least, so that a short way still
    // gets a pair of legs in its middle. The north one, 46.95 long, gets 5 spans of 9.39.
    const int spans = std::max(2, round_i(length / kSpan));
    // Neither end gets legs, because there the gangway meets a building or another gangway.
    for (int i = 1; i < spans; ++i) {
        const Vec2 at = lerp(low, high, float(i) / float(spans));
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 foot(at.x + half.x * side * 0.9f, kGround, at.y + half.y * side * 0.9f);
            p.beam(foot, {foot.x, kDeck - 0.3f, foot.z}, 0.2f, steel);
            p.box(foot - Vec3(0.28f, 0, 0.28f), foot + Vec3(0.28f, 0.25f, 0.28f), concrete);
        }
    }
}

// Its ridge runs along x. Where a bay has lost its sheets, light falls in.
void Works::roof(Vec2 low, Vec2 high, float eaves, float ridge, const std::vector<bool>& bays) {
    constexpr float kOver = 0.6f, kThick = 0.12f;
    const float half = (high.y - low.y) / 2, middle = (low.y + high.y) / 2,
                width = (high.x - low.x) / float(bays.size());
    // How far the sheet sinks over the overhang when it goes on in the same slope. For the foundry
    // the roof rises 3.35 over 15 m, so 0.6 of overhang lowers its edge by 0.134.
    const float drop = (ridge - eaves) / half * kOver;
    auto sheets = [&](float x0, float x1) {
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 top(0, ridge, middle), foot(0, eaves - drop, middle + side * (half + kOver));
            // The slope runs side * half in z while it falls by ridge - eaves in y; this vector is
            // at right angles to that and points up, so the thickness is added squarely to the
            // sheet.
            const Vec3 out = normalise(Vec3(0, half, side * (ridge - eaves)));
            // The three loops fix the numbers of the corners, on which the faces below rely: 4 for
            // the second x, plus 2 for the foot, plus 1 for the upper side. Corner 6 is thus the
            // underside of the foot at x1. Changing the order of the loops breaks the faces.
            Solid s;
            for (float x : {x0, x1})
                for (Vec3 at : {top, foot})
                    for (float up : {0.0f, kThick}) s.points.push_back(Vec3(x, at.y, at.z) + out * up);
            auto quad = [&](uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
                // A face may be listed either way round, as long as its corners follow its edge.
                // If its normal points to the middle of the solid, b and d change places, which
                // reverses both triangles, so that the face looks outwards.
                const Vec3 n = glm::cross(s.points[b] - s.points[a], s.points[c] - s.points[a]);
                Vec3 center(0);
                for (Vec3 q : s.points) center += q / 8.0f;
                if (glm::dot(n, s.points[a] - center) < 0) std::swap(b, d);
                s.faces.push_back({a, b, c}), s.faces.push_back({a, c, d});
            };
            quad(1, 3, 7, 5), quad(0, 2, 6, 4), quad(0, 1, 5, 4), quad(2, 3, 7, 6), quad(0, 1, 3, 2),
                quad(4, 5, 7, 6);
            p.add(s, sheet);
        }
    };
    for (size_t i = 0; i < bays.size(); ++i)
        if (bays[i]) sheets(low.x + float(i) * width, low.x + float(i + 1) * width);
    // There is one truss more than there are bays, since one stands at each border, also beside an
    // open bay.
    for (size_t i = 0; i <= bays.size(); ++i) {
        // The outermost trusses are moved 0.2 inwards so that they do not stand in the gable
        // walls. In the foundry they stand at -45.8, -41, -36 and so on up to -16.2.
        const float x = std::clamp(low.x + float(i) * width, low.x + 0.2f, high.x - 0.2f);
        const Vec3 top(x, ridge - 0.1f, middle);
        p.beam({x, eaves - 0.1f, low.y}, {x, eaves - 0.1f, high.y}, 0.2f, steel);
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 foot(x, eaves - 0.1f, middle + side * half);
            p.beam(foot, top, 0.16f, steel);
            // A brace from the middle of the rafter down to the tie beam, halfway between its
            // middle and its end.
            p.beam(lerp(foot, top, 0.5f), {x, eaves - 0.1f, middle + side * half * 0.5f}, 0.1f, steel);
        }
        p.beam(top, {x, eaves - 0.1f, middle}, 0.1f, steel);
    }
}

// A band of panes between posts, in an opening of a wall.
void Works::windows(Vec3 from, Vec3 to, float low, float high) {
    // At right angles to the band and level, so the pane becomes 0.06 thick across its way whether
    // it runs along x or z.
    const Vec3 way = normalise(to - from), thin = glm::abs(glm::cross(way, kUp)) * 0.03f;
    const float length = glm::distance(from, to);
    const Vec3 a = glm::min(from, to), b = glm::max(from, to);
    p.box(Vec3(a.x, low, a.z) - thin, Vec3(b.x, high, b.z) + thin, glass);
    // Panes of about 1.2 m: a band of 6 m gets 5 panes between 6 posts. A band has to be long
    // enough for one whole pane after rounding, because the count divides in the loop.
    const int posts = round_i(length / 1.2f);
    for (int i = 0; i <= posts; ++i) {
        const Vec3 at = lerp(from, to, float(i) / float(posts));
        p.beam({at.x, low, at.z}, {at.x, high, at.z}, 0.07f, dark);
    }
    for (float y : {low, (low + high) / 2, high}) p.beam({from.x, y, from.z}, {to.x, y, to.z}, 0.07f, dark);
}

// --- the ground --------------------------------------------------------------------------------------------

void Works::ground() {
    p.piece = "patio";
    for (float x : {-75.0f, -25.0f, 25.0f})
        for (float z : {-72.0f, -24.0f, 24.0f}) {
            // Nine tiles of 50 x 48 m cover the yard and the land around it. The name ends in
            // column and row: for x = -25 and z = 24 these are 50 / 50 = 1 and 96 / 48 = 2, which
            // gives patio_12. The cast comes before the division, so whole numbers are divided.
            p.piece = "patio_" + std::to_string(int(x + 75) / 50) + std::to_string(int(z + 72) / 48);
            p.floor({x, z}, {x + 50, z + 48}, kGround, asphalt, 0.16f);
        }
    p.piece = "patio_conteineres";
    // Laid 4 cm above the asphalt, which goes on beneath it, so that the two surfaces do not
    // flicker through each other. The yellow lines lie another 2 cm higher for the same reason.
    p.floor({-48, 14}, {-11, 45}, kGround + 0.04f, pad, 0.2f);
    for (float x : {-33.0f, -21.5f}) p.floor({x, 15}, {x + 0.15f, 44}, kGround + 0.06f, yellow, 0);
    p.piece = "patio_tanques";
    p.floor({15, -43}, {47, -13}, kGround + 0.04f, gravel, 0.2f);
}

// --- north-west: the foundry -------------------------------------------------------------------------------

void Works::foundry() {
    constexpr float x0 = -46, x1 = -16, z0 = -42, z1 = -12, kHigh = 9.5f;
    // Both count from the foot of the wall at kGround: up brings a sill level with the decks, and
    // band is the sill of the high windows, at 5.75 in world height.
    const float up = kDeck - kGround, band = 6;  // [m] above the ground: doors of the decks; windows
    p.piece = "fundicao";
    // The slab reaches 0.15 beyond the walls and 0.3 below the street, and its top is the floor at
    // y = 0, to which the things inside refer.
    p.box({x0 - 0.15f, kGround - 0.3f, z0 - 0.15f}, {x1 + 0.15f, 0, z1 + 0.15f}, pad);
    // The walls below run from west to east or from north to south, so the from of an opening
    // counts from the western or northern corner.
    const Vec3 nw(x0, kGround, z0), ne(x1, kGround, z0), sw(x0, kGround, z1), se(x1, kGround, z1);
    p.piece = "fundicao_sul";
    // The opening with low = up spans x = -29 to -27 and lets in the western gangway, whose middle
    // is at x = -28. The two bands of windows get their panes from the calls after this one.
    p.wall(sw, se, kHigh, orange,
           {{.from = 9, .wide = 6, .high = 4.2f},
            {.from = 25.4f, .wide = 1.8f, .high = 2.7f},
            {.from = 17, .wide = 2, .low = up, .high = 2.3f},
            {.from = 2, .wide = 6, .low = band, .high = 2},
            {.from = 20, .wide = 5, .low = band + 0.6f, .high = 1.6f}});
    windows({x0 + 2, 0, z1}, {x0 + 8, 0, z1}, kGround + band, kGround + band + 2);
    windows({x0 + 20, 0, z1}, {x0 + 25, 0, z1}, kGround + band + 0.6f, kGround + band + 2.2f);
    p.piece = "fundicao_norte";
    p.wall(nw, ne, kHigh, orange,
           {{.from = 17, .wide = 1.8f, .high = 2.7f},
            {.from = 3, .wide = 10, .low = band, .high = 2},
            {.from = 21, .wide = 7, .low = band, .high = 2}});
    windows({x0 + 3, 0, z0}, {x0 + 13, 0, z0}, kGround + band, kGround + band + 2);
    windows({x0 + 21, 0, z0}, {x0 + 28, 0, z0}, kGround + band, kGround + band + 2);
    p.piece = "fundicao_lados";
    p.wall(nw, sw, kHigh, orange,
           {{.from = 13, .wide = 1.8f, .high = 2.7f}, {.from = 18, .wide = 9, .low = band, .high = 2}});
    windows({x0, 0, z0 + 18}, {x0, 0, z0 + 27}, kGround + band, kGround + band + 2);
    // The second opening spans z = -21 to -19 at deck height, where the northern gangway arrives
    // along z = -20. The first is the eastern gate, z = -38 to -33.
    p.wall(ne, se, kHigh, orange,
           {{.from = 4, .wide = 5, .high = 4.2f},
            {.from = 21, .wide = 2, .low = up, .high = 2.3f},
            {.from = 24.5f, .wide = 1.8f, .high = 2.7f}});
    p.piece = "fundicao_telhado";
    // The eaves are the top of the walls, 9.25 in world height. The second and the fifth bay are
    // open, x = -41 to -36 and -26 to -21.
    roof({x0, z0}, {x1, z1}, kGround + kHigh, 12.6f, {true, false, true, true, false, true});

    p.piece = "fundicao_dentro";
    // These columns stand at the borders between the roof's bays of 5 m, so each is beneath a
    // truss. Other bays would need other columns.
    for (float x : {-41.0f, -36.0f, -31.0f, -26.0f, -21.0f})
        for (float z : {z0 + 0.45f, z1 - 0.45f}) p.beam({x, 0, z}, {x, 9, z}, 0.35f, steel);
    // Two furnaces with their hoods, and what they are fed with.
    for (float x : {-39.5f, -30.5f}) {
        // Brickwork, hood and pipe stand on each other: 4.6, then 4.6 + 2.2 = 6.8, then a pipe of
        // 7 up to 13.8, which passes the ridge at 12.6. The last number of a drum is its upper
        // radius, so the hood narrows from 2.4 to 0.7.
        p.drum({x, 0, -35.5f}, 2.3f, 4.6f, brick, 18);
        p.drum({x, 4.6f, -35.5f}, 2.4f, 2.2f, rust, 18, 0.7f);
        p.drum({x, 6.8f, -35.5f}, 0.7f, 7, rust, 12);
        p.turned_box({x, 0.9f, -32.9f}, {1.6f, 1.4f, 0.5f}, 0, dark);
    }
    p.box({-36.6f, 0, -34.6f}, {-33.4f, 1.2f, -33.2f}, concrete);
    // The line on which moulds were cast: one sees over it and hides behind it.
    p.box({-41, 0, -27.2f}, {-33, 0.95f, -25.6f}, dark);
    // The second half of the line starts 2.5 m after the first ends, which leaves a way through
    // the middle of the hall.
    p.box({-30.5f, 0, -27.2f}, {-22.5f, 0.95f, -25.6f}, dark);
    for (float x : {-39.5f, -36.5f, -28.5f, -24.5f}) p.box({x, 0.95f, -27}, {x + 1.2f, 1.5f, -25.8f}, rust);
    // Coils, and ladles that hung on the crane.
    for (Vec3 at : {Vec3(-41.5f, 0.8f, -20.5f), Vec3(-41.5f, 0.8f, -18.4f), Vec3(-23.5f, 0.8f, -31)})
        p.lying_drum(at - Vec3(0.7f, 0, 0), at + Vec3(0.7f, 0, 0), 0.8f, silver, 16);
    p.drum({-31.5f, 0, -20}, 1.1f, 1.7f, rust, 16, 1.35f);
    // The third crate stands on the first: its foot is at 1.3, the size of the one below.
    crate({-35.5f, 0, -18.5f}, 1.3f, 0.2f), crate({-34.1f, 0, -18.1f}, 1.1f, -0.1f),
        crate({-35.3f, 1.3f, -18.5f}, 0.9f, 0.5f);
    crate({-20.3f, 0, -38.6f}, 1.3f, 0.1f), crate({-27, 0, -39.8f}, 1.2f, 0.4f);
    // The crane under the roof.
    for (float z : {z0 + 1, z1 - 1}) p.beam({x0 + 0.4f, 7.6f, z}, {x1 - 0.4f, 7.6f, z}, 0.35f, steel);
    // The two girders of the bridge lie across the runway beams at 7.6 and stay below the trusses,
    // whose ties are at 9.15. The trolley encloses both girders, and its rope goes from 7.4 down
    // to the hook block, which ends at 5.2.
    for (float x : {-33.6f, -32.2f}) p.beam({x, 8, z0 + 1}, {x, 8, z1 - 1}, 0.45f, yellow);
    p.box({-34, 7.4f, -24.5f}, {-31.8f, 8.2f, -22.5f}, dark);
    p.beam({-32.9f, 5.2f, -23.5f}, {-32.9f, 7.4f, -23.5f}, 0.08f, dark);
    p.drum({-32.9f, 4.5f, -23.5f}, 0.4f, 0.7f, rust, 10);

    // Galleries along two walls; stairs at the west end.
    p.piece = "fundicao_galeria";
    // Two decks that meet in the south-eastern corner, the first along the south wall, the second
    // along the east wall. The doors of both gangways open onto them, so one can cross from the
    // western gangway to the northern one through the hall.
    p.box({-36.5f, kDeck - 0.12f, -14.5f}, {x1 - 0.15f, kDeck, z1 - 0.15f}, grate);
    p.box({-18.5f, kDeck - 0.12f, -30}, {x1 - 0.15f, kDeck, -14.5f}, grate);
    // These rails follow the inner edges and the northern end. The western end has none, because
    // the stairs come up there.
    rail_with_gaps({-36.5f, kDeck, -14.5f}, {-18.5f, kDeck, -14.5f}, {});
    rail_with_gaps({-18.5f, kDeck, -30}, {-18.5f, kDeck, -14.5f}, {});
    rail_with_gaps({-18.5f, kDeck, -30}, {x1 - 0.2f, kDeck, -30}, {});
    for (float x : {-36.0f, -31.0f, -25.0f, -19.0f})
        p.beam({x, 0, -14.4f}, {x, kDeck - 0.1f, -14.4f}, 0.18f, steel);
    for (float z : {-29.6f, -24.0f, -18.5f}) p.beam({-18.4f, 0, z}, {-18.4f, kDeck - 0.1f, z}, 0.18f, steel);
    // kSteep is the ground a stair takes for each metre it rises. The foot is set back by that
    // length, so that the top step arrives at the gallery's western edge, x = -36.5. Inside, the
    // rise is 4.2, since the floor is at 0.
    p.stairs({-36.5f - kDeck * Place::kSteep, 0, -13.3f}, {1, 0, 0}, 2.2f, kDeck, grate, treads, yellow);
}

// --- south-east: the workshop ------------------------------------------------------------------------------

void Works::workshop() {
    constexpr float x0 = 10, x1 = 46, z0 = 14, z1 = 42, kHigh = 8.6f, kBrick = 3;
    const float up = kDeck - kGround;
    const Vec3 nw(x0, kGround, z0), ne(x1, kGround, z0), sw(x0, kGround, z1), se(x1, kGround, z1);
    p.piece = "oficina";
    p.box({x0 - 0.15f, kGround - 0.3f, z0 - 0.15f}, {x1 + 0.15f, 0, z1 + 0.15f}, tiles);
    // Brick below, sheets above.
    auto wall = [&](Vec3 a, Vec3 b, std::vector<Opening> openings) {
        std::vector<Opening> low, high;
        for (const Opening& it : openings) {
            // The share of an opening that lies in the brick, cut off at 3 m. A gate 4.2 high is
            // thus 3 high here, and a door that starts at deck height, 4.45, does not appear in
            // this list.
            if (it.low < kBrick)
                low.push_back({it.from, it.wide, it.low, std::min(it.high, kBrick - it.low)});
            // The share above the brick, counted from the foot of the upper wall. The same gate
            // leaves 1.2 at height 0; the door at 4.45 with a height of 2.3 becomes low 1.45 and
            // keeps its 2.3. A window that ends at 2.5 is left out.
            if (const float top = it.low + it.high; top > kBrick)
                high.push_back(
                    {it.from, it.wide, std::max(it.low - kBrick, 0.0f), top - std::max(it.low, kBrick)});
        }
        p.wall(a, b, kBrick, brick, low, 0.4f);
        // The upper wall starts where the brick ends and is thinner, 0.25 against 0.4. The two
        // heights add up to kHigh, on which the roof rests.
        p.wall(a + Vec3(0, kBrick, 0), b + Vec3(0, kBrick, 0), kHigh - kBrick, blue, high, 0.25f);
    };
    p.piece = "oficina_norte";
    // The opening at deck height spans x = 29 to 31 for the eastern gangway at x = 30. The gate, x
    // = 36 to 42, has its stripes painted in markings().
    wall(nw, ne,
         {{.from = 26, .wide = 6, .high = 4.2f},
          {.from = 6, .wide = 1.8f, .high = 2.7f},
          {.from = 19, .wide = 2, .low = up, .high = 2.3f},
          {.from = 9.5f, .wide = 7, .low = 5.4f, .high = 2}});
    windows({x0 + 9.5f, 0, z0}, {x0 + 16.5f, 0, z0}, kGround + 5.4f, kGround + 7.4f);
    p.piece = "oficina_oeste";
    // Here the opening at deck height spans z = 27 to 29, for the southern gangway along z = 28.
    wall(nw, sw,
         {{.from = 6, .wide = 4.5f, .high = 3.8f},
          {.from = 13, .wide = 2, .low = up, .high = 2.3f},
          {.from = 25.8f, .wide = 1.8f, .high = 2.7f},
          {.from = 17, .wide = 6, .low = 5.4f, .high = 2}});
    windows({x0, 0, z0 + 17}, {x0, 0, z0 + 23}, kGround + 5.4f, kGround + 7.4f);
    p.piece = "oficina_sul";
    wall(sw, se,
         {{.from = 14, .wide = 1.8f, .high = 2.7f},
          {.from = 3, .wide = 9, .low = 5.4f, .high = 2},
          {.from = 18, .wide = 7, .low = 1.2f, .high = 1.3f}});
    windows({x0 + 3, 0, z1}, {x0 + 12, 0, z1}, kGround + 5.4f, kGround + 7.4f);
    p.piece = "oficina_leste";
    wall(ne, se,
         {{.from = 9, .wide = 1.8f, .high = 2.7f}, {.from = 13, .wide = 4, .low = 1.2f, .high = 1.3f}});
    p.piece = "oficina_telhado";
    // The third and the fifth bay are open. With bays of 6 m these are x = 22 to 28, over part of
    // the lorry, and 34 to 40.
    roof({x0, z0}, {x1, z1}, kGround + kHigh, 11.4f, {true, true, false, true, false, true});

    p.piece = "oficina_dentro";
    // A lorry that never left its pit, benches, shelves and the machines.
    auto lorry = [&](Vec3 at) {
        // Drawn about a point on the floor, with its front towards +x. The dark box for the
        // windows is 0.02 larger than the cab at the sides and in front, so that it shows on three
        // sides.
        p.box(at + Vec3(-4.2f, 0.9f, -1.2f), at + Vec3(1.9f, 1.2f, 1.2f), dark);
        p.box(at + Vec3(-4.2f, 1.2f, -1.25f), at + Vec3(1.7f, 2.9f, 1.25f), green);
        p.box(at + Vec3(2.2f, 0.6f, -1.15f), at + Vec3(4.3f, 2.6f, 1.15f), yellow);
        p.box(at + Vec3(3.2f, 1.7f, -1.17f), at + Vec3(4.32f, 2.4f, 1.17f), dark);
        for (float x : {-3.0f, -1.8f, 3.2f})
            for (float z : {-1.0f, 1.0f})
                p.lying_drum(at + Vec3(x, 0.5f, z - 0.16f), at + Vec3(x, 0.5f, z + 0.16f), 0.5f, rubber, 14);
    };
    lorry({24, 0, 24});
    for (Vec3 at : {Vec3(17, 0, 31), Vec3(21.5f, 0, 35.5f), Vec3(28, 0, 32)}) {
        p.box(at - Vec3(1.3f, 0, 0.55f), at + Vec3(1.3f, 0.9f, 0.55f), green);
        p.box(at + Vec3(-1.2f, 0.9f, -0.45f), at + Vec3(-0.4f, 1.75f, 0.45f), green);
        p.box(at + Vec3(0.7f, 0.9f, -0.3f), at + Vec3(1.2f, 1.3f, 0.3f), dark);
    }
    for (float z : {17.5f, 20.2f}) {
        // Two racks, each with its lowest board near the floor and two more at 0.9 and 1.8. The
        // boxes are set on the boards and are a little less deep than they are.
        p.box({33, 0, z}, {38, 0.12f, z + 0.8f}, rust);
        for (float y : {0.9f, 1.8f}) p.box({33, y, z}, {38, y + 0.06f, z + 0.8f}, rust);
        for (float x : {33.1f, 35.5f, 37.9f}) p.beam({x, 0, z + 0.4f}, {x, 2.6f, z + 0.4f}, 0.09f, steel);
        for (float x : {33.6f, 34.7f, 36.3f})
            p.box({x, 0.12f, z + 0.05f}, {x + 0.8f, 0.75f, z + 0.75f}, wood);
        p.box({35.8f, 0.96f, z + 0.05f}, {37.6f, 1.5f, z + 0.75f}, wood);
    }
    crate({19, 0, 19}, 1.3f, 0.2f), crate({31.5f, 0, 27.5f}, 1.2f, -0.2f),
        crate({31.3f, 1.2f, 27.6f}, 0.9f, 0.3f);
    // x = 28 is a border between two bays, so these columns stand beneath a truss, and the middle
    // one, z = 28, is under the ridge.
    for (float z : {19.0f, 28.0f, 37.0f}) p.beam({28, 0, z}, {28, 8.3f, z}, 0.35f, steel);

    // Offices in the corner, with a room above that looks over the floor.
    p.piece = "oficina_escritorio";
    const float ox = 36, oz = 32;
    // These inner walls start on the floor at y = 0 and not at kGround, so their openings count
    // from the floor. The one with low = 1.1 is a window left without panes.
    p.wall({ox, 0, oz}, {ox, 0, z1}, 3, concrete,
           {{.from = 5.5f, .wide = 2.2f, .high = 2.3f}, {.from = 1, .wide = 3, .low = 1.1f, .high = 1.1f}},
           0.2f);
    p.wall({ox, 0, oz}, {x1, 0, oz}, 3, concrete, {{.from = 3, .wide = 2.2f, .high = 2.3f}}, 0.2f);
    // One slab serves as ceiling of the offices and as floor of the room above, so that room's
    // things start at 3.2. It also reaches 0.1 over the two inner walls.
    p.box({ox - 0.1f, 3, oz - 0.1f}, {x1 - 0.2f, 3.2f, z1 - 0.2f}, concrete);
    p.rail({{ox, 3.2f, oz}, {ox, 3.2f, z1 - 0.3f}}, yellow);
    // The stairs below are 2.4 wide about x = 43.85, from 42.65 to 45.05; the gap leaves 0.05 more
    // on either side. If the stairs move, the gap must move with them.
    rail_with_gaps({ox, 3.2f, oz}, {x1 - 0.3f, 3.2f, oz}, {{42.6f, 45.1f}});
    p.stairs({43.85f, 0, oz - 3.2f * Place::kSteep}, {0, 0, 1}, 2.4f, 3.2f, grate, treads, yellow);
    p.box({38, 0, 38}, {40, 0.76f, 39}, wood), p.box({42, 0, 35}, {43, 0.76f, 37}, wood);
    p.box({38.5f, 3.2f, 35}, {40.5f, 4.3f, 36}, dark), p.box({42, 3.2f, 39}, {43.4f, 4.1f, 40.4f}, wood);

    // Galleries along the north and the west wall.
    p.piece = "oficina_galeria";
    // The decks form an L: one along the north wall to x = 34, one along the west wall to z = 31.
    // They join the doors of the eastern and the southern gangway, so the way at deck height goes
    // on through the workshop.
    p.box({x0 + 0.2f, kDeck - 0.12f, z0 + 0.2f}, {34, kDeck, z0 + 2.5f}, grate);
    p.box({x0 + 0.2f, kDeck - 0.12f, z0 + 2.5f}, {x0 + 2.5f, kDeck, 31}, grate);
    rail_with_gaps({x0 + 2.5f, kDeck, z0 + 2.5f}, {34, kDeck, z0 + 2.5f}, {});
    // Closes the eastern end, where the deck stops in the open hall. The southern end of the other
    // arm stays open for the stairs.
    rail_with_gaps({34, kDeck, z0 + 0.3f}, {34, kDeck, z0 + 2.5f}, {});
    rail_with_gaps({x0 + 2.5f, kDeck, z0 + 2.5f}, {x0 + 2.5f, kDeck, 31}, {});
    for (float x : {18.0f, 26.0f, 33.6f})
        p.beam({x, 0, z0 + 2.4f}, {x, kDeck - 0.1f, z0 + 2.4f}, 0.18f, steel);
    for (float z : {25.5f, 30.6f}) p.beam({x0 + 2.4f, 0, z}, {x0 + 2.4f, kDeck - 0.1f, z}, 0.18f, steel);
    // The stairs climb northwards and arrive at z = 31. About x = 11.35 and 2.2 wide, they fit
    // within the deck, which goes from 10.2 to 12.5.
    p.stairs({x0 + 1.35f, 0, 31 + kDeck * Place::kSteep}, {0, 0, -1}, 2.2f, kDeck, grate, treads, yellow);
}

// --- north-east: the tanks ---------------------------------------------------------------------------------

void Works::tanks() {
    p.piece = "tanques";
    struct Tank {
        Vec3 at;
        float radius, high;
    };
    // Each tank is a foot, a shell, three hoops and a flat cone, all placed from the point on the
    // ground. The shell starts 0.45 up, so the cone and the railing start at high + 0.45.
    for (const Tank& it : {Tank{{23, kGround, -33}, 5.2f, 8.5f}, Tank{{38.5f, kGround, -34}, 6, 10},
                           Tank{{40, kGround, -19}, 4, 7}}) {
        p.drum(it.at, it.radius + 0.4f, 0.45f, concrete, 28);
        p.drum(it.at + Vec3(0, 0.45f, 0), it.radius, it.high, white, 32);
        for (float y : {0.3f, 0.62f, 0.97f})
            p.drum(it.at + Vec3(0, it.high * y, 0), it.radius + 0.07f, 0.14f, white, 32);
        p.drum(it.at + Vec3(0, it.high + 0.45f, 0), it.radius, 1, white, 32, 0.5f);
        // The posts stand 15 degrees apart, 0.1 inside the edge of the shell.
        for (int i = 0; i < 24; ++i) {
            const Vec3 rim = it.at + Vec3(0, it.high + 0.45f, 0) +
                             from_yaw_front(float(i) * kPi / 12) * (it.radius - 0.1f);
            p.beam(rim, rim + Vec3(0, 1, 0), 0.05f, yellow);
        }
    }
    // A low wall keeps in what leaks out: cover all round, with gaps to walk through.
    p.piece = "tanques_muro";
    // Each entry is a straight piece from (x, y) to (z, w), with y and w as the world's z. The
    // ways through are what lies between two pieces: on the south side x = 20 to 23 and 33.5 to
    // 37.
    for (Vec4 it : {Vec4(15, -13, 20, -13), Vec4(23, -13, 33.5f, -13), Vec4(37, -13, 47, -13),
                    Vec4(15, -43, 28, -43), Vec4(31, -43, 47, -43), Vec4(15, -43, 15, -37),
                    Vec4(15, -33, 15, -24), Vec4(47, -43, 47, -28), Vec4(47, -24, 47, -13)})
        p.wall({it.x, kGround, it.y}, {it.z, kGround, it.w}, 1.15f, concrete, {}, 0.3f);
    // Pipes from tank to tank, and a pump house between them.
    p.piece = "tanques_canos";
    for (float y : {0.5f, 0.95f}) {
        // Both ends reach a little into the shells, which face each other at about x = 28.2 and
        // 32.5, so that no gap shows between pipe and tank.
        p.lying_drum({28, y, -33.5f}, {32.6f, y, -33.5f}, 0.16f, green, 10);
        p.lying_drum({39.2f, y, -28}, {39.2f, y, -23}, 0.16f, green, 10);
    }
    p.box({29, kGround, -28.5f}, {33.5f, 2.4f, -25}, brick),
        p.box({28.7f, 2.4f, -28.8f}, {33.8f, 2.6f, -24.7f}, concrete);
    // The door is only a plate that stands 0.06 out of the brickwork; the pump house is solid.
    p.box({33.5f, 0, -27.6f}, {33.56f, 1.9f, -26.6f}, dark);
    for (float x : {18.5f, 20.5f}) {
        p.drum({x, kGround, -17}, 0.75f, 2.4f, white, 16);
        p.drum({x, kGround + 2.4f, -17}, 0.75f, 0.35f, white, 16, 0.2f);
    }
    barrier({25, kGround, -23.5f}, {1.6f, 0, 0}), barrier({35.5f, kGround, -22}, {0, 0, 1.5f});
}

// --- the middle --------------------------------------------------------------------------------------------

void Works::boiler_house() {
    // Half the length and half the depth of the house, which lies about the origin. The doors are
    // laid out in pairs that a half turn brings onto each other: the northern one is about x =
    // -4.5 and the southern about 4.5, the western about z = 3.7 and the eastern about -3.7.
    constexpr float x = 7, z = 6, kHigh = 6.2f;
    p.piece = "caldeira";
    p.box({-x - 0.2f, kGround - 0.3f, -z - 0.2f}, {x + 0.2f, 0, z + 0.2f}, pad);
    // Its four doors lie so that nobody looks through from one to the other.
    p.wall({-x, kGround, -z}, {x, kGround, -z}, kHigh, brick,
           {{.from = 1.6f, .wide = 1.8f, .high = 2.7f}, {.from = 6, .wide = 5.5f, .low = 3.4f, .high = 1.5f}},
           0.4f);
    p.wall({-x, kGround, z}, {x, kGround, z}, kHigh, brick,
           {{.from = 10.6f, .wide = 1.8f, .high = 2.7f},
            {.from = 2.5f, .wide = 5.5f, .low = 3.4f, .high = 1.5f}},
           0.4f);
    p.wall({-x, kGround, -z}, {-x, kGround, z}, kHigh, brick, {{.from = 8.8f, .wide = 1.8f, .high = 2.7f}},
           0.4f);
    p.wall({x, kGround, -z}, {x, kGround, z}, kHigh, brick, {{.from = 1.4f, .wide = 1.8f, .high = 2.7f}},
           0.4f);
    // The same spans as the high openings above: 6 from the corner at -7 is x = -1 in the north,
    // and 2.5 from it is x = -4.5 in the south.
    windows({-1, 0, -z}, {4.5f, 0, -z}, kGround + 3.4f, kGround + 4.9f);
    windows({-4.5f, 0, z}, {1, 0, z}, kGround + 3.4f, kGround + 4.9f);
    p.box({-x - 0.5f, kGround + kHigh, -z - 0.5f}, {x + 0.5f, kGround + kHigh + 0.35f, z + 0.5f}, concrete);
    p.piece = "caldeira_dentro";
    p.lying_drum({-3.6f, 1.9f, 0}, {3.6f, 1.9f, 0}, 1.5f, rust, 20);
    for (float at : {-2.4f, 2.4f}) p.box({at - 0.4f, 0, -1.2f}, {at + 0.4f, 1.2f, 1.2f}, concrete);
    p.box({-0.6f, 0, -0.9f}, {0.6f, 0.8f, 0.9f}, dark);
    // The pipe starts inside the boiler, whose top is at 1.9 + 1.5 = 3.4, and ends at 6.2 within
    // the roof slab, so neither joint is open.
    p.drum({2.6f, 3.2f, 0}, 0.4f, 3, rust, 12);
    housing({-6.2f, 0, -5.2f}, {-5.5f, 1.9f, -3.9f}, green), p.box({4.8f, 0, 2.6f}, {6.2f, 1, 3.6f}, wood);
    // The chimney, in red and white: whoever sees it knows where the middle is.
    p.piece = "chamine";
    const Vec3 foot(-10, kGround, 0.5f);
    p.box(foot - Vec3(2.2f, 0, 2.2f), foot + Vec3(2.2f, 3.2f, 2.2f), brick);
    constexpr int kRings = 9;
    // Nine rings of 4.2 m on a base of 3.2 m. The lower radius of each is the upper one of the
    // ring beneath it, so the taper from 1.75 to 1.1 has no steps. The first four are brick; above
    // them red and concrete take turns, with red at the top.
    for (int i = 0; i < kRings; ++i) {
        const float low = lerp(1.75f, 1.1f, float(i) / kRings),
                    high = lerp(1.75f, 1.1f, float(i + 1) / kRings);
        p.drum(foot + Vec3(0, 3.2f + 4.2f * float(i), 0), low, 4.2f,
               i < 4   ? brick
               : i % 2 ? concrete
                       : red,
               20, high);
    }
    p.drum(foot + Vec3(0, 3.2f + 4.2f * kRings, 0), 1.3f, 0.5f, dark, 20);
    // It bridges the space between the chimney and the house: at this height the chimney reaches
    // to about x = -8.25, and the wall is at -7.
    p.box({-8, 4.6f, -0.3f}, {-7, 5.6f, 1.3f}, rust);  // the flue
}

// --- gangways ----------------------------------------------------------------------------------------------

void Works::gangways() {
    // The height from the street to the deck, 4.45, and the ground a stair needs for it. Outdoor
    // stairs start at kGround, so they are longer than those in the halls.
    const float rise = kDeck - kGround, run = rise * Place::kSteep;
    p.piece = "passarela_norte";
    // It starts just outside the foundry's wall at x = -16. Both gaps are on the south side: one
    // for the stairs about x = 12, the other as wide as the eastern gangway, 30 - 1.1 to 30 + 1.1.
    gangway({-15.85f, -20}, {31.1f, -20}, {}, {{10.65f, 13.35f}, {28.9f, 31.1f}});
    // The foot is run away from the deck's southern edge at -20 + 1.1 = -18.9, so that the top
    // step meets it. The other stairs here are placed in the same way.
    p.stairs({12, kGround, -18.9f + run}, {0, 0, -1}, 2.6f, rise, grate, treads, yellow);
    p.piece = "passarela_leste";
    // A gangway has no rail across its ends, so this one closes the corner where the northern way
    // turns into the eastern.
    rail_with_gaps({31.1f, kDeck, -21.1f}, {31.1f, kDeck, -18.9f}, {});
    // It begins at the edge of the northern deck and not at its middle, so that the two decks meet
    // without lying in each other. It ends just before the workshop's wall at z = 14.
    gangway({30, -18.9f}, {30, 13.85f}, {}, {{-1.35f, 1.35f}});
    p.stairs({31.1f + run, kGround, 0}, {-1, 0, 0}, 2.6f, rise, grate, treads, yellow);
    p.piece = "passarela_sul";
    // The gap on the north side, -28 - 1.1 to -28 + 1.1, is where the western gangway joins. The
    // short rail after it closes the western end.
    gangway({-29.1f, 28}, {9.8f, 28}, {{-29.1f, -26.9f}}, {});
    rail_with_gaps({-29.1f, kDeck, 26.9f}, {-29.1f, kDeck, 29.1f}, {});
    p.piece = "passarela_oeste";
    // Stairs meet it on both sides, about z = 23 from the west and about z = 1 from the east. Each
    // gap is 2.7 long for stairs 2.6 wide.
    gangway({-28, -11.85f}, {-28, 26.9f}, {{21.65f, 24.35f}}, {{-0.35f, 2.35f}});
    p.stairs({-29.1f - run, kGround, 23}, {1, 0, 0}, 2.6f, rise, grate, treads, yellow);
    p.stairs({-26.9f + run, kGround, 1}, {-1, 0, 0}, 2.6f, rise, grate, treads, yellow);
}

// --- streets and yards -------------------------------------------------------------------------------------

void Works::north_street() {
    p.piece = "subestacao";
    // The corners of the substation. Its walls stand on kGround, while the cabinets inside stand
    // on the slab at 0. The openings with a sill are left without panes.
    const float x0 = -8, x1 = 6, z0 = -42, z1 = -33;
    p.box({x0 - 0.2f, kGround - 0.3f, z0 - 0.2f}, {x1 + 0.2f, 0, z1 + 0.2f}, pad);
    p.wall({x0, kGround, z1}, {x1, kGround, z1}, 4.4f, brick,
           {{.from = 2, .wide = 1.8f, .high = 2.7f}, {.from = 7, .wide = 4, .low = 1.5f, .high = 1.3f}},
           0.35f);
    p.wall({x0, kGround, z0}, {x1, kGround, z0}, 4.4f, brick, {{.from = 10, .wide = 1.8f, .high = 2.7f}},
           0.35f);
    p.wall({x0, kGround, z0}, {x0, kGround, z1}, 4.4f, brick,
           {{.from = 3, .wide = 3, .low = 1.5f, .high = 1.3f}}, 0.35f);
    p.wall({x1, kGround, z0}, {x1, kGround, z1}, 4.4f, brick, {{.from = 5.5f, .wide = 1.8f, .high = 2.7f}},
           0.35f);
    p.box({x0 - 0.4f, kGround + 4.4f, z0 - 0.4f}, {x1 + 0.4f, kGround + 4.7f, z1 + 0.4f}, concrete);
    p.piece = "subestacao_dentro";
    // The cabinets are 1.4 wide and stand 1.6 apart, except between the third and the fourth:
    // there x = -1.4 to 0.4 is left free as a way through the row.
    for (float x : {-6.0f, -4.4f, -2.8f, 0.4f, 2.0f})
        housing({x, 0, -38.4f}, {x + 1.4f, 2.1f, -37.5f}, green);
    // Transformers in the open, behind a fence.
    p.piece = "transformadores";
    for (float x : {-13.0f, -10.6f}) {
        // The transformer stands on the street, so its housing starts at kGround. The three stubs
        // start at its top, 1.7, and go through the dark lid, which is 0.06 thick.
        housing({x - 0.8f, kGround, -30.6f}, {x + 0.8f, 1.7f, -28.8f}, green);
        for (float z : {-30.2f, -29.7f, -29.2f}) p.drum({x, 1.7f, z}, 0.09f, 0.7f, rust, 8);
    }
    barrier({6.5f, kGround, -27.5f}, {1.6f, 0, 0}), barrier({-5.5f, kGround, -24.5f}, {0, 0, 1.6f}),
        barrier({8.6f, kGround, -39}, {0, 0, 1.8f});
    p.piece = "rua_norte";
    crate({-6.6f, kGround, -14.5f}, 1.3f, 0.2f), crate({-5.2f, kGround, -14.2f}, 1.2f, -0.3f),
        crate({-6.5f, kGround + 1.3f, -14.5f}, 0.9f, 0.5f);
    housing({3.6f, kGround, -13.6f}, {8.4f, 2.3f, -11.4f}, green);  // an old generator in its housing
    p.box({3.9f, 2.3f, -13.2f}, {5, 3, -11.8f}, dark);
    // Pipes on portals over the street: they tie the two halves together.
    p.piece = "ponte_de_canos";
    // Four portals, each of two posts with two crossbars that stand out 0.1 beyond them. The thin
    // pipes run between the crossbars and the thick one over the upper bar.
    for (float x : {-13.0f, -3.0f, 7.0f, 16.5f}) {
        for (float z : {-9.8f, -7.8f}) p.beam({x, kGround, z}, {x, 7.4f, z}, 0.24f, steel);
        for (float y : {6.1f, 7.2f}) p.beam({x, y, -9.9f}, {x, y, -7.7f}, 0.2f, steel);
    }
    for (float z : {-9.5f, -9.0f, -8.4f})
        p.lying_drum({-17, 6.45f, z}, {17, 6.45f, z}, 0.17f, z < -9.2f ? green : silver, 10);
    // Its underside is at 7.62 - 0.32 = 7.3, so it lies just over the upper crossbars, whose axis
    // is at 7.2.
    p.lying_drum({-17, 7.62f, -8.8f}, {17, 7.62f, -8.8f}, 0.32f, silver, 12);
}

void Works::rails() {
    p.piece = "trilhos";
    for (float z : {5.3f, 6.7f}) p.box({-50, kGround, z - 0.04f}, {-13, kGround + 0.1f, z + 0.04f}, rust);
    // A sleeper every 1.2 m, lower than the rails, which stand 0.1 above the street while the wood
    // stands 0.04.
    for (float x = -49.5f; x < -13; x += 1.2f)
        p.box({x, kGround, 4.9f}, {x + 0.22f, kGround + 0.04f, 7.1f}, wood);
    // The underframe and four pairs of wheels, given by the wagon's two ends. The wheels' lowest
    // point is 0.28 - 0.42 = -0.14, just over the top of the rails at -0.15. What the wagon
    // carries starts at 0.85.
    auto wagon = [&](float x0, float x1) {
        p.box({x0, 0.55f, 4.7f}, {x1, 0.85f, 7.3f}, dark);
        for (float x : {x0 + 1.2f, x0 + 2.6f, x1 - 2.6f, x1 - 1.2f})
            for (float z : {5.3f, 6.7f})
                p.lying_drum({x, 0.28f, z - 0.07f}, {x, 0.28f, z + 0.07f}, 0.42f, dark, 14);
    };
    p.piece = "vagoes";
    wagon(-46, -36);
    p.box({-46, 0.85f, 4.7f}, {-36, 3.5f, 7.3f}, rust),
        p.box({-46.1f, 3.5f, 4.6f}, {-35.9f, 3.65f, 7.4f}, dark);
    // Ribs along both sides that stand 0.04 out of the body and start a little above its floor.
    for (float x = -45.6f; x < -36; x += 1.55f)
        for (float z : {4.66f, 7.3f}) p.box({x, 0.9f, z}, {x + 0.1f, 3.5f, z + 0.04f}, dark);
    wagon(-24, -14);  // flat, with planks and coils: one climbs onto it
    p.box({-23.8f, 0.85f, 4.9f}, {-20.5f, 1.9f, 7.1f}, wood);
    for (float x : {-18.5f, -16.4f}) p.lying_drum({x, 1.65f, 5.1f}, {x, 1.65f, 6.9f}, 0.8f, silver, 16);
    p.piece = "patio_oeste";
    barrier({-36, kGround, -4}, {1.8f, 0, 0}), barrier({-44, kGround, -8}, {0, 0, 1.5f}),
        barrier({-18, kGround, -5.5f}, {1.6f, 0, 0});
    // Scrap, sorted into bays.
    for (float x : {-46.0f, -41.5f, -37.0f})
        p.wall({x, kGround, -3}, {x, kGround, 1.2f}, 1.7f, concrete, {}, 0.35f);
    // With the three walls before it, this back wall makes two bays that are open to the north.
    // The heap below lies in the western one.
    p.wall({-46, kGround, 1.2f}, {-37, kGround, 1.2f}, 1.7f, concrete, {}, 0.35f);
    for (int i = 0; i < 14; ++i) {
        // Steps of 2.4 radians are close to the golden angle, and a radius that grows with the
        // root of i spreads the plates evenly; the last lies 1.26 from the middle. Their height
        // falls as i grows, from 1.05 to 0.4 above the ground, which makes the heap a mound.
        const float a = float(i) * 2.4f, r = 0.35f * std::sqrt(float(i));
        p.turned_box(
            {-43.8f + r * std::cos(a), kGround + 0.35f + 0.05f * float(14 - i), -0.6f + r * std::sin(a)},
            {1.1f, 0.12f + 0.05f * float(i % 4), 0.6f}, a, i % 3 ? rust : dark);
    }
    crate({-32.5f, kGround, -8}, 1.3f, 0.3f), sleepers({-24.6f, 8.9f}, {-21.4f, 10.9f});
    crate({-33, kGround, 10.2f}, 1.3f, 0.2f);
}

void Works::east_yard() {
    p.piece = "patio_leste";
    // A trailer without its lorry, pipes in a heap, rolls of cable.
    p.box({14, 1, -6.2f}, {24, 1.3f, -3.8f}, dark), p.box({14, 1.3f, -6.25f}, {24, 3.6f, -3.75f}, blue);
    for (float x : {15.2f, 16.5f, 22.8f})
        for (float z : {-5.9f, -4.1f})
            p.lying_drum({x, 0.25f, z - 0.15f}, {x, 0.25f, z + 0.15f}, 0.5f, rubber, 14);
    for (int row = 0; row < 3; ++row)
        for (int i = 0; i < 4 - row; ++i) {
            // Rows of 4, 3 and 2 pipes. Each row is moved by half the distance of 0.92 and raised
            // by 0.8, so a pipe lies in the hollow between two: the axes are sqrt(0.46² + 0.8²) =
            // 0.92 apart, just over twice the radius of 0.45.
            const float z = -8.6f + 0.92f * (float(i) + 0.5f * float(row)),
                        y = kGround + 0.46f + 0.8f * float(row);
            p.lying_drum({39.5f, y, z}, {46, y, z}, 0.45f, rust, 12);
        }
    for (Vec3 at : {Vec3(17.5f, 0.75f, 6.5f), Vec3(21.5f, 0.75f, 8), Vec3(42, 0.75f, 8.6f)}) {
        // The dark core is held between two wooden discs of radius 1. With the axis at 0.75 the
        // discs touch the street at -0.25, and the core stays clear of it.
        p.lying_drum(at - Vec3(0, 0, 0.55f), at + Vec3(0, 0, 0.55f), 0.55f, dark, 14);
        for (float z : {-0.6f, 0.6f})
            p.lying_drum(at + Vec3(0, 0, z - 0.05f), at + Vec3(0, 0, z + 0.05f), 1, wood, 16);
    }
    barrier({25, kGround, 4}, {0, 0, 1.7f}), barrier({36.5f, kGround, 6}, {1.8f, 0, 0}),
        barrier({34, kGround, -7}, {0, 0, 1.5f}), barrier({45, kGround, 1}, {1.6f, 0, 0});
    crate({27, kGround, -9.5f}, 1.3f, 0.2f), crate({26.8f, kGround + 1.3f, -9.5f}, 1, 0.6f),
        crate({12.6f, kGround, 10.4f}, 1.3f, 0.1f);
    barrier({9.6f, kGround, 9}, {0, 0, 1.8f});
}

void Works::south_street() {
    // The water tower is the mark of the south.
    p.piece = "caixa_dagua";
    // The point on the ground under the middle of the tower. The heights below count from it and
    // are thus 0.25 lower in the world.
    const Vec3 at(-2, kGround, 38);
    for (float x : {-2.2f, 2.2f})
        for (float z : {-2.2f, 2.2f}) {
            p.beam(at + Vec3(x, 0, z), at + Vec3(x, 10.5f, z), 0.32f, steel);
            p.box(at + Vec3(x - 0.45f, 0, z - 0.45f), at + Vec3(x + 0.45f, 0.5f, z + 0.45f), concrete);
        }
    // For each height the inner loop draws two opposite sides at a time, one pair along x and one
    // along z, so that a closed square ties the four legs.
    for (float y : {3.6f, 7.2f, 10.5f})
        for (float s : {-2.2f, 2.2f})
            p.beam(at + Vec3(-2.2f, y, s), at + Vec3(2.2f, y, s), 0.2f, steel),
                p.beam(at + Vec3(s, y, -2.2f), at + Vec3(s, y, 2.2f), 0.2f, steel);
    p.drum(at + Vec3(0, 10.6f, 0), 3.3f, 0.2f, steel, 24);
    // The parts rest on each other: the platform ends at 10.8, where the tank starts, and the tank
    // ends at 15.2, where its roof starts. The pipe in the middle goes from the street to the
    // platform.
    p.drum(at + Vec3(0, 10.8f, 0), 3, 4.4f, blue, 26),
        p.drum(at + Vec3(0, 15.2f, 0), 3.1f, 1.3f, rust, 26, 0.2f);
    p.drum(at, 0.3f, 10.6f, silver, 12);
    p.piece = "guarita";
    // The gatehouse has doors to the south and the west, and openings with a sill, left without
    // panes, to the north and the east.
    const float x0 = 2, x1 = 7, z0 = 17, z1 = 21.5f;
    p.box({x0 - 0.15f, kGround - 0.3f, z0 - 0.15f}, {x1 + 0.15f, 0, z1 + 0.15f}, pad);
    p.wall({x0, kGround, z0}, {x1, kGround, z0}, 3, brick,
           {{.from = 1, .wide = 2.6f, .low = 1.3f, .high = 1.1f}}, 0.25f);
    p.wall({x0, kGround, z1}, {x1, kGround, z1}, 3, brick, {{.from = 2.4f, .wide = 2.2f, .high = 2.6f}},
           0.25f);
    p.wall({x0, kGround, z0}, {x0, kGround, z1}, 3, brick, {{.from = 0.8f, .wide = 2.2f, .high = 2.6f}},
           0.25f);
    p.wall({x1, kGround, z0}, {x1, kGround, z1}, 3, brick,
           {{.from = 1.2f, .wide = 2, .low = 1.3f, .high = 1.1f}}, 0.25f);
    p.box({x0 - 0.4f, kGround + 3, z0 - 0.4f}, {x1 + 0.4f, kGround + 3.2f, z1 + 0.4f}, concrete);
    p.box({5.4f, 0, 17.4f}, {6.7f, 0.8f, 18.1f}, wood);
    p.piece = "rua_sul";
    barrier({-5, kGround, 15.5f}, {1.7f, 0, 0}), barrier({-7.5f, kGround, 24}, {0, 0, 1.6f}),
        barrier({4.5f, kGround, 33}, {1.7f, 0, 0}), barrier({7, kGround, 42.5f}, {0, 0, 1.8f});
    crate({-7.6f, kGround, 33.5f}, 1.3f, 0.2f), crate({-7.5f, kGround + 1.3f, 33.5f}, 0.9f, 0.4f),
        crate({2.2f, kGround, 26}, 1.3f, 0.1f);
    p.box({0.4f, kGround, 40.6f}, {3, 1.5f, 42.2f}, green);  // a skip
    crate({-20, kGround, 43.4f}, 1.2f, 0.1f), crate({-45.8f, kGround, 36}, 1.3f, 0.2f);
}

// Along the outer walls one could see from end to end, were it not for what stands there by turns on either side.
void Works::perimeter() {
    // Half the field. The huts reach to the wall itself, so one passes them on the field's side,
    // while the heaps of sleepers stand off it and leave a way behind them, 1.6 m at the eastern
    // wall (50 - 48.4).
    constexpr float x = 50, z = 47, kHigh = 12, kBay = 10;  // [m]
    p.piece = "muro_oeste";
    hut({-x, -38}, {-47.7f, -35}), sleepers({-48.1f, -24.5f}, {-46.2f, -21.5f});
    hut({-x, -7}, {-48.2f, -4}), hut({-x, 27}, {-47.6f, 30});
    p.piece = "muro_norte";
    hut({-13.5f, -z}, {-10.5f, -44.4f}), sleepers({9, -45.3f}, {12, -41.8f});
    hut({31, -z}, {33.5f, -45});
    p.piece = "muro_leste";
    sleepers({47.2f, -12.8f}, {48.4f, -10}), hut({48, 10.5f}, {x, 13.5f});
    p.piece = "muro_sul";
    hut({7.5f, 44.3f}, {10.5f, z}), sleepers({-9, 42}, {-6, 44.9f}), hut({-33, 44}, {-30, z});
    p.piece = "balanca";  // the long street is no range either
    hut({-14.6f, 10}, {-12, 13.8f});
    p.piece = "carvoeira";
    for (float x : {-5.5f, -2.5f}) p.box({x, kGround, 6.2f}, {x + 0.3f, 2.3f, 10.4f}, brick);
    p.box({-5.5f, kGround, 10.1f}, {-2.2f, 2.3f, 10.4f}, brick);
    // What fills the bunker stops 0.4 below its walls. The bunker has walls on three sides and is
    // open to the north.
    p.box({-5.2f, kGround, 6.2f}, {-2.5f, 1.9f, 10.1f}, dark);
    p.piece = "fundicao_frente";  // before its eastern door
    housing({-12.7f, kGround, -18.4f}, {-11.5f, 2.2f, -13.2f}, green);

    // The walls themselves: posts, a pipe from post to post, and a band in the colour of the quarter.
    const MaterialPtr sand = p.surface("concreto_amarelo", "", 1, {0.72f, 0.55f, 0.2f}, 0, 0.85f);
    for (const bool along_x : {true, false}) {
        // away is how far the wall lies from the middle, and run is half its length. For the walls
        // along x these are 47 and 50, for the others the reverse.
        const float away = along_x ? z : x, run = along_x ? x : z;
        // Turns a place on a wall into a point of the world: along the wall, its height, how far
        // in from the wall, and which of the two opposite walls. The code below is therefore
        // written once for all four.
        auto at = [&](float along, float y, float in, float side) {
            return along_x ? Vec3(along, y, side * (away - in)) : Vec3(side * (away - in), y, along);
        };
        auto slab = [&](float a, float b, float low, float high, float thick, float side,
                        const MaterialPtr& look) {
            // Which of the two corners is the lower one depends on the side, since in counts
            // towards the middle. So they are sorted before the box is made.
            const Vec3 u = at(a, low, 0, side), v = at(b, high, thick, side);
            p.box(glm::min(u, v), glm::max(u, v), look);
        };
        for (const float side : {-1.0f, 1.0f}) {
            // The number is 0 for west, 1 for east, 2 for north and 3 for south, so each wall has
            // pieces of its own.
            p.piece = "pilares_" + std::to_string(2 * along_x + (side > 0));
            // The first post stands half a bay from the end. Along x they go from -45 to 45, along
            // z from -42 to 38; lamps() hangs its arms at some of these places.
            for (float a = kBay / 2 - run; a < run; a += kBay)
                slab(a - 0.4f, a + 0.4f, kGround, kHigh, 0.4f, side, concrete);
            p.piece = "faixa_" + std::to_string(2 * along_x + (side > 0));
            for (const float half : {-1.0f, 1.0f}) {
                // The band changes its colour in the middle of a wall, so each half asks which
                // quarter it belongs to. On the north wall, the half with positive x is north but
                // not west and becomes white, like the tanks.
                const bool west = along_x ? half < 0 : side < 0, north = along_x ? side < 0 : half < 0;
                const MaterialPtr& look = north ? (west ? orange : white) : (west ? sand : blue);
                slab(std::min(0.0f, half * run), std::max(0.0f, half * run), 4.6f, 5.6f, 0.05f, side, look);
            }
            const MaterialPtr& metal = side > 0 ? silver : rust;
            // The pipes run before the posts, which are 0.4 thick: 0.62 - 0.16 and 0.55 - 0.09
            // both leave 0.46 between wall and pipe.
            p.lying_drum(at(-run, 3.4f, 0.62f, side), at(run, 3.4f, 0.62f, side), 0.16f, metal, 8);
            p.lying_drum(at(-run, 3.85f, 0.55f, side), at(run, 3.85f, 0.55f, side), 0.09f, green, 6);
        }
    }
}

// Paint, patches and gutters on the ground: nothing to stumble over.
void Works::markings() {
    const MaterialPtr paint = p.passable(p.surface("tinta", "", 1, {0.7f, 0.68f, 0.6f}, 0, 0.85f), "tinta"),
                      lines = p.passable(yellow, "tinta_amarela"),
                      tar =
                          p.passable(p.surface("remendo", "asphalt_02", 3, {0.84f, 0.84f, 0.86f}), "remendo"),
                      gutter = p.passable(dark, "calha");
    constexpr float y = kGround + 0.015f;
    // The corners may be given in any order. up lifts one kind of paint over another: patches lie
    // at 0, white lines at 0.01 and yellow ones at 0.02, so that none shares a plane with what it
    // crosses.
    auto rect = [&](Vec2 a, Vec2 b, const MaterialPtr& look, float up = 0) {
        p.floor(glm::min(a, b), glm::max(a, b), y + up, look, 0.1f);
    };
    p.piece = "remendos";
    // Here an entry is a corner followed by a size, x, z, width and depth, not two points as for
    // the wall round the tanks.
    for (Vec4 it : {Vec4(-14, -4, 3, 5), Vec4(-6, 9, 7, 2.2f), Vec4(12, -12, 2.5f, 6), Vec4(26, 2, 6, 3),
                    Vec4(38, 10, 5, 2.4f), Vec4(-40, -10.5f, 6, 2), Vec4(-20, 2, 4, 2.5f), Vec4(-5, 22, 3, 6),
                    Vec4(3, 36, 4, 3), Vec4(-2, -29, 3, 4), Vec4(12, -24, 2, 7), Vec4(-47.5f, -15, 1.6f, 5)})
        rect({it.x, it.y}, {it.x + it.z, it.y + it.w}, tar);
    p.piece = "linhas";
    // Dashes of 2.4 m with 2.1 m between them. The next line does the same along the northern
    // street.
    for (float x = -12; x < 46; x += 4.5f) rect({x, 11.9f}, {x + 2.4f, 12.05f}, paint, 0.01f);  // the street
    for (float z = -40; z < -12; z += 4.5f) rect({9.6f, z}, {9.75f, z + 2.4f}, paint, 0.01f);
    for (float x = 26; x <= 44; x += 3)
        rect({x, -3.5f}, {x + 0.12f, 1.5f}, paint, 0.01f);  // where cars stood
    for (int i = 0; i < 6; ++i) {                           // before the gates
        const float s = 1.1f * float(i);
        // Six stripes across each gate: the workshop's northern one from x = 36, the foundry's
        // southern one from x = -37 and its eastern one from z = -38. The last is 5 m wide instead
        // of 6, hence the factor 0.85.
        rect({36.1f + s, 12.4f}, {36.6f + s, 13.7f}, lines, 0.02f);
        rect({-36.9f + s, -11.7f}, {-36.4f + s, -10.4f}, lines, 0.02f);
        rect({-15.7f, -37.9f + 0.85f * s}, {-14.4f, -37.5f + 0.85f * s}, lines, 0.02f);
    }
    p.piece = "calhas";
    rect({10, 13.3f}, {34, 13.6f}, gutter), rect({-46, -11.4f}, {-38, -11.1f}, gutter),
        rect({-7.9f, -6}, {-7.6f, 6}, gutter), rect({7.6f, -6}, {7.9f, 6}, gutter);
}

// --- beyond the walls: nobody gets there, but all see it ---------------------------------------------------

void Works::surroundings() {
    struct Hall {
        Vec2 low, high;
        float eaves, ridge;
        bool is_blue;
    };
    for (const Hall& it :
         {Hall{{-72, -40}, {-56, 8}, 15, 19, true}, Hall{{-40, -70}, {4, -56}, 17, 21, false},
          Hall{{56, 6}, {72, 44}, 16, 20, false}, Hall{{-30, 54}, {16, 68}, 15, 18, true}}) {
        // Named by the western edge, moved by 100 so that no minus sign gets into the name; -72
        // gives vizinho_28. Two halls must not share that edge, or they share a piece.
        p.piece = "vizinho_" + std::to_string(int(it.low.x + 100));
        p.box({it.low.x, kGround, it.low.y}, {it.high.x, it.eaves, it.high.y}, it.is_blue ? blue : orange);
        // Two bays, both with sheets. The ridge runs along x here too, even for the halls that are
        // longer in z.
        roof(it.low, it.high, it.eaves, it.ridge, {true, true});
    }
    p.piece = "vizinho_torres";
    for (Vec3 at : {Vec3(62, kGround, -30), Vec3(66, kGround, -42), Vec3(-62, kGround, 30)}) {
        p.drum(at, 4.5f, 19, white, 24), p.drum(at + Vec3(0, 19, 0), 4.5f, 2.2f, white, 24, 0.5f);
        p.drum(at + Vec3(0, 12, 0), 4.6f, 0.3f, rust, 24);
    }
    for (Vec3 at : {Vec3(24, kGround, -62), Vec3(40, kGround, 60)}) {
        // Chimneys of six sections of 6 m. As with the one in the middle, each section starts with
        // the radius at which the last ended, from 2 down to 1.3.
        for (int i = 0; i < 6; ++i)
            p.drum(at + Vec3(0, 6.0f * float(i), 0), lerp(2, 1.3f, float(i) / 6), 6, i % 2 ? concrete : red,
                   16, lerp(2, 1.3f, float(i + 1) / 6));
    }
}

// On walls and posts. Each is a part of its own: by night the game puts a light where one hangs.
void Works::lamps() {
    // A lamp's place in this list becomes the number in its name, so one put in between renames
    // those after it. The lamps on arms are added behind these 26 and get the numbers from 26 on.
    std::vector<Vec3> places{{-33, 4.8f, -11.4f}, {-19.5f, 3.4f, -11.4f}, {-15.4f, 4.9f, -35.5f},
                             {-31, 7, -26},       {-40, 3.2f, -14.6f},    {12, 3.6f, 13.4f},
                             {39, 5, 13.4f},      {9.4f, 4.4f, 22.3f},    {28, 7, 20},
                             {20, 7, 36},         {40, 2.8f, 31.6f},      {-4.5f, 3.2f, -6.8f},
                             {4.5f, 3.2f, 6.8f},  {-7.8f, 3.2f, 3.7f},    {0, 5.4f, 3.5f},
                             {-5, 3.2f, -32.4f},  {6.7f, 3.2f, -35.6f},   {31, 3, -24.6f},
                             {3.2f, 2.9f, 22},    {12, 3.9f, -19},        {31.3f, 3.9f, 3},
                             {-29.3f, 3.9f, 20},  {-12, 3.9f, 29.3f},     {-28, 3.9f, -8},
                             {-2, 3.4f, 35.4f},   {20, 3.9f, -21.4f}};
    p.piece = "bracos";  // those along the outer walls hang on arms
    constexpr float kArm = 0.85f, kHigh = 4.25f, kX = 50 - kArm, kZ = 47 - kArm;
    for (const float side : {-1.0f, 1.0f}) {
        // These are places of posts along the western and eastern walls, every second one; the
        // same holds for the x values below. The arm runs 0.2 above the lamp, from over it to the
        // wall.
        for (const float z : {-32.0f, -12.0f, 8.0f, 28.0f}) {
            places.push_back({side * kX, kHigh, z});
            p.beam({side * kX, kHigh + 0.2f, z}, {side * 50, kHigh + 0.2f, z}, 0.08f, dark);
        }
        for (const float x : {-35.0f, -15.0f, 5.0f, 25.0f}) {
            places.push_back({x, kHigh, side * kZ});
            p.beam({x, kHigh + 0.2f, side * kZ}, {x, kHigh + 0.2f, side * 47}, 0.08f, dark);
        }
    }
    int number = 0;
    for (Vec3 at : places) {
        // A piece for each lamp keeps the glowing boxes apart. The dark sockets all go into one
        // piece afterwards, 0.01 above the lamps.
        p.piece = "lampada_" + std::to_string(number++);
        p.box(at - Vec3(0.2f, 0.06f, 0.2f), at + Vec3(0.2f, 0.06f, 0.2f), glow);
    }
    p.piece = "soquetes";
    for (Vec3 at : places) p.box(at + Vec3(-0.25f, 0.07f, -0.25f), at + Vec3(0.25f, 0.2f, 0.25f), dark);
}

Bytes make_industrial() {
    // A new Works for each call, so nothing is left over from an earlier one. The methods do not
    // rely on each other's results, but the model may be taken from p only after the last of them.
    Works works;
    works.ground(), works.foundry(), works.workshop(), works.tanks(), works.boiler_house(), works.gangways();
    works.north_street(), works.rails(), works.east_yard(), works.south_street(), works.perimeter(),
        works.markings(), works.surroundings(), works.lamps();
    return write_glb(works.p.model("industrial", 1 / kShown, kMiddle));
}
// Ties the path to the function that draws the map, not to finished bytes, so the map is built
// when that function is called.
const Asset industrial(prop("mapas/industrial"), make_industrial);

}  // namespace
}  // namespace standin
