/*
 * Builds a house from a few kinds of wall bay, each modelled once in a cell 300 cm wide and high
 * and copied to the places where its kind belongs. Shell first sorts those places in set_bays; the
 * steps that model bays come after it, because put drops whatever has no place yet. Corners and
 * roof are then added straight to the whole house. The finishes are made in the constructor, apart
 * from a few that a single step needs, and are passed on as numbers. Shell measures in
 * centimetres, but finishes are given positions in metres, hence their factors of 100.
 */
#include "standin/buildings/kit/house.h"

#include "standin/textures/noise.h"

namespace standin {
namespace {

constexpr float kStorey = 300, kBay = 300;
constexpr float kRecess = 7;  // walls lie so far behind pilasters, bands and sills

Outline rect(float x0, float x1, float y0, float y1) { return {{x0, y0}, {x1, y0}, {x1, y1}, {x0, y1}}; }

// Bricks: 12 a bay, 40 rows a storey. 1 in the mortar.
float mortar(Vec2 uv, uint32_t& which) {
    // Odd rows are shifted by half a brick. At uv.x = 0.99 such a row gives 12.38, which wraps to
    // brick 0, so the half bricks at both edges of a bay share one tone and the pattern repeats
    // without a seam. The even number of rows does the same from storey to storey.
    float row = uv.y * 40, line = std::floor(row), across = uv.x * 12 + (int(line) & 1 ? 0.5f : 0.0f);
    which = scramble(uint32_t(pos_mod(floor_i(double(across)), 12)), uint32_t(pos_mod(int(line), 40)), 7);
    // Both distances are 0 in the middle of a brick and 0.5 at its edge. A brick is 25 cm long but
    // 7.5 cm high, so the limits differ to give joints of like width: 0.045 * 25 and 0.12 * 7.5
    // are each about 1 cm from the edge.
    float u = std::abs(across - std::floor(across) - 0.5f), v = std::abs(row - line - 0.5f);
    return std::max(smoothstep(0.455f, 0.485f, u), smoothstep(0.38f, 0.46f, v));
}

}  // namespace

// Leaves the front at z = 0 and the inner faces of the openings. The back and the four outer sides
// go, as neighbouring bays hide them. An opening that starts at y0, as a door does, loses its
// bottom face too.
Solid pierced(float x0, float x1, float y0, float y1, const std::vector<Outline>& openings, float deep) {
    Solid s = extrude(rect(x0, x1, y0, y1), -deep, 0, 0, openings);
    std::erase_if(s.faces, [&](const Solid::Face& f) {
        Vec3 a = s.points[f.a], b = s.points[f.b], c = s.points[f.c];
        auto all = [&](int axis, float at) {
            // The three distances are summed, so a face goes only if all its corners lie on the
            // plane; one that merely touches it stays.
            return std::abs(a[axis] - at) + std::abs(b[axis] - at) + std::abs(c[axis] - at) < 0.01f;
        };
        return all(2, -deep) || all(0, x0) || all(0, x1) || all(1, y0) || all(1, y1);
    });
    return s;
}

// Corner and bay are in centimetres and must match the grid of bays, since the bricks, the peeled
// patch and the soot are placed within a bay and a storey of 3 m.
Finish facade(Wall wall, Vec3 color, Vec2 corner, Vec2 bay, uint32_t seed, float peeled) {
    TileNoise broad{seed, 3, 3, 5}, mid{seed + 1, 17, 17, 3}, fine{seed + 2, 170, 170, 1},
        run{seed + 3, 50, 2, 2};
    return [=](const Spot& s) {
        bool front = std::abs(s.normal.z) >= std::abs(s.normal.x);
        // Example: with the corner at -500 and bays of 333, a point at x = 0 gives 1.5, the middle
        // of the second bay.
        float along = ((front ? s.position.x : s.position.z) * 100 - (front ? corner.x : corner.y)) /
                      (front ? bay.x : bay.y);
        Vec2 uv{along - std::floor(along), s.position.y / 3 - std::floor(s.position.y / 3)};
        float b = broad.at(uv.x, uv.y), m = mid.at(uv.x, uv.y), f = fine.at(uv.x, uv.y),
              r = run.at(uv.x, uv.y);
        uint32_t brick = 0;
        Paint out;
        auto bricks = [&] {
            float joint = mortar(uv, brick), tone = unit(brick);
            Vec3 c = lerp(Vec3(0.34f, 0.13f, 0.075f), Vec3(0.46f, 0.23f, 0.14f), tone) *
                     (1 + 0.18f * m + 0.1f * f);
            out.height = -0.006f * joint + 0.0012f * f;
            return lerp(c, Vec3(0.4f, 0.37f, 0.32f), joint);
        };
        if (wall == Wall::brick) {
            out.color = bricks() * color * 1.8f;
        } else {
            out.color = color * (1 + 0.12f * b + 0.06f * m + 0.05f * f);
            out.height = 0.0008f * f + 0.0015f * m;
            if (wall == Wall::plaster) {
                // Where it has come off one sees the bricks.
                float away = glm::length((uv - Vec2(0.8f, 0.05f)) * Vec2(0.7f, 1.5f)) / peeled;
                float off = smoothstep(1.05f, 0.98f, away + 0.5f * b + 0.25f * m);
                if (off > 0) {
                    // The call to bricks overwrites the height in out, so the plaster is kept
                    // first. The bricks then lie 12 mm deeper than their own relief.
                    Paint before = out;
                    Vec3 c = bricks() * 0.95f;
                    out.color = lerp(before.color, c, off);
                    out.height = lerp(before.height, out.height - 0.012f, off);
                }
            } else {
                float pit = smoothstep(0.62f, 0.75f, m);
                out.color *= 1 - 0.25f * pit;
                out.height -= pit * 0.003f;
            }
        }
        // Soot that rain carried down, most below sills and at the foot of the wall.
        float below = smoothstep(0.33f, 0.1f, uv.y) * smoothstep(0.3f, 0.2f, std::abs(uv.x - 0.5f)) *
                      smoothstep(0.0f, 0.07f, uv.y);
        // Three sources add up: streaks, strongest in the middle of the bay under a sill at 92 of
        // 300 cm; splashes within half a metre of the ground; and sheltered corners. The last term
        // turns negative where open exceeds 0.75 and takes some soot away, so the sum is clamped.
        float dark =
            clamp01(smoothstep(0.05f, 0.6f, r + b * 0.4f) * (0.16f + 0.4f * below) +
                    smoothstep(0.5f, 0.0f, s.position.y + 0.25f * b) * 0.4f + (0.75f - s.open) * 0.7f);
        out.color = lerp(out.color, out.color * Vec3(0.4f, 0.36f, 0.31f), dark);
        out.roughness = 0.92f;
        return out;
    };
}

namespace {

// One house while it is put together, in centimetres.
class Shell {
public:
    explicit Shell(const House& house);
    void set_bays();
    void upper_windows();
    void balconies();
    void pairs_of_windows();  // where there are no balconies
    void ground_windows();
    void doors();
    void shop_fronts();
    void corners();
    void flat_roof();
    void hipped_roof();
    Thing it;

private:
    // Every bay of every storey, by its kind. Right is x of the bay, out is z.
    enum Kind { window, other, ground, door, shop, kinds };

    Finish boards() const;
    Finish louvred() const;
    Finish curtained(float bay_x, float half_wide, Vec3 cloth_color, float drawn) const;
    void put(Kind kind, const Solid& solid, int finish, float detail = 1);
    void casement(Kind kind, float x0, float x1, float y0, float y1, int columns, int rows);
    void sill(Kind kind, float x0, float x1, float y);
    void band(float y, float high, float out, int finish, float detail);
    void chimneys();

    // The order of these members matters, since each is worked out from those before it. The house
    // is held by reference and must outlive the Shell. As the Thing is declared even earlier, the
    // constructor makes it from its argument and not from h.
    const House& h;
    // The size of the house includes what juts out, so the walls stand in by reach on each side.
    const float reach = h.reach * 100, wide = h.size.x * 100 - 2 * reach, deep = h.size.z * 100 - 2 * reach,
                top = h.size.y * 100;
    const float walls = float(h.storeys) * kStorey;
    // A wall 1000 cm wide gets 3 bays of 333 cm. There are at least two, however narrow the house.
    const int bays_x = std::max(2, round_i(double(wide / kBay))),
              bays_z = std::max(2, round_i(double(deep / kBay)));
    const Vec2 bay{wide / float(bays_x), deep / float(bays_z)};
    const float x = wide / 2, z = deep / 2;  // of the corner
    const std::vector<Transform> opposite{at({}), at({}, 180)};
    const Age old{.dirt = 0.35f, .splash = 0.3f, .streaks = 0.5f};
    const Finish pane_glass = dark_glass(0.3f, {0.02f, 0.027f, 0.032f}, h.seed + 3);
    int wall, bare, trim, frame, louvres, glass, iron, shutter, tiles;
    // The last name of Kind serves as the count here, so new kinds go before it.
    std::vector<Transform> places[kinds];
};

Shell::Shell(const House& house) : it(house.file, house.size), h(house) {
    it.image = h.image;
    it.wear = 0.03f;
    it.reach = 0.5f;
    wall = it.finish(facade(h.wall, h.color, {-wide / 2, -deep / 2}, bay, h.seed));
    // The same wall with the same seed, but with the size of its bare patch fixed; the ground
    // floor windows use it.
    bare = it.finish(facade(h.wall, h.color, {-wide / 2, -deep / 2}, bay, h.seed, 0.2f));
    trim = it.finish(aged(
        concrete(h.wall == Wall::concrete ? h.color * 0.85f : Vec3(0.55f, 0.52f, 0.46f), 0.4f, h.seed + 1),
        old));
    frame = it.finish(boards());
    louvres = it.finish(louvred());
    glass = it.finish(pane_glass);
    iron = it.finish(
        aged(coated({.color = Vec3(0.07f), .gloss = 0.3f, .rust = 0.6f, .chips = 0.6f}, h.seed + 4), old));
    shutter = it.finish(
        aged(coated({.color = {0.2f, 0.23f, 0.23f}, .gloss = 0.3f, .rust = 0.4f, .chips = 0.3f}, h.seed + 6),
             old));
    tiles = it.finish(aged(clay({0.42f, 0.19f, 0.1f}, h.seed + 5),
                           {.dirt = 0.6f, .splash = 0, .streaks = 0.4f, .moss = 0.3f}));
}

Finish Shell::boards() const {
    return aged(timber({.along = {0, 1, 0},
                        .grey = 0.4f,
                        .paint = h.shutters ? Vec3(0.12f, 0.2f, 0.17f) : Vec3(0.5f, 0.49f, 0.45f),
                        .paint_left = 0.9f},
                       h.seed + 2),
                old);
}

Finish Shell::louvred() const {
    return [boards = boards()](const Spot& s) {
        Paint out = boards(s);
        // Fourteen slats a metre. Each leans out by up to 12 mm towards its top and then drops
        // back, and its lower edge is darkened as if shaded by the next.
        float slat = s.position.y * 14 - std::floor(s.position.y * 14);
        out.color *= 0.45f + 0.75f * smoothstep(0.0f, 0.35f, slat);
        out.height += slat * 0.012f;
        return out;
    };
}

// Behind the panes hang curtains; the middle is the dark of the room.
Finish Shell::curtained(float bay_x, float half_wide, Vec3 cloth_color, float drawn) const {
    const TileNoise folds{h.seed + 9, 100, 3, 2};
    // The glass is copied into the closure. Naming the member alone would capture the Shell's
    // address, and the Thing that keeps this finish outlives the Shell.
    return [=, pane_glass = pane_glass](const Spot& s) {
        Paint out = pane_glass(s);
        // 0 in the middle of the window and 1 at its edge. Cloth begins at about drawn, so 0.52
        // leaves the middle half clear and 0.3 closes the curtains further. The folds make its hem
        // waver.
        const float side = std::abs(s.position.x * 100 - bay_x) / half_wide;
        const float fold = 0.5f + 0.5f * folds.at(s.position.x / 4, s.position.y / 9);
        const float hangs = smoothstep(drawn - 0.05f, drawn + 0.05f, side + (fold - 0.5f) * 0.12f);
        out.color = lerp(out.color, cloth_color * (0.35f + 0.9f * fold), hangs * 0.75f);
        return out;
    };
}

void Shell::set_bays() {
    for (int side = 0; side < 4; ++side) {
        bool front = side % 2 == 0;
        int bays = front ? bays_x : bays_z;
        // The walls stand back by kRecess, so that trim 7 cm thick ends flush with the outer faces
        // of the corners.
        float away = (front ? deep : wide) / 2 - kRecess, scale = (front ? bay.x : bay.y) / kBay;
        Mat3 turn = from_yaw(radians(90.0f * float(side)));
        for (int i = 0; i < bays; ++i)
            for (int storey = 0; storey < h.storeys; ++storey) {
                float along = (float(i) - float(bays - 1) / 2) * kBay * scale;
                // The stretch applies to the bay's own x before it is turned. Bays thus fill the
                // wall exactly, while heights and depths stay as modelled.
                Transform t{turn * Mat3(scale, 0, 0, 0, 1, 0, 0, 0, 1),
                            turn * Vec3(along, 0, away) + Vec3(0, kStorey * float(storey), 0)};
                bool way_in = i == bays / 2;
                // Upstairs each third bay is of the other kind, shifted by storey and side: on the
                // front's first upper floor these are bays 0, 3, 6. Below, each of the four sides
                // has its door in bay bays / 2, right of the middle if the count is even. Shops
                // take the rest of both front and back.
                Kind kind = storey > 0         ? ((i + storey + side) % 3 == 1 ? other : window)
                            : way_in           ? door
                            : h.shops && front ? shop
                                               : ground;
                places[kind].push_back(t);
            }
    }
}

// Bays are painted in front of the house, where nothing throws its shade on them.
void Shell::put(Kind kind, const Solid& solid, int finish, float detail) {
    if (places[kind].empty()) return;
    // The kinds stand two bays apart, so they don't overlap, and whole bays from the corner, so
    // the pattern of facade falls as it does on the house. Upper kinds are raised by a storey to
    // keep them clear of the soot at the foot of the wall.
    it.studio = {
        Mat3(bay.x / kBay, 0, 0, 0, 1, 0, 0, 0, 1),
        Vec3(-wide / 2 + bay.x * (0.5f + 2 * float(kind)), kind >= ground ? 0 : kStorey, deep / 2 + 500)};
    it.copies(places[kind], solid, finish, detail);
    it.studio.reset();
}

void Shell::casement(Kind kind, float x0, float x1, float y0, float y1, int columns, int rows) {
    // The middle of the opening where put has it painted, so both formulas must agree. With a
    // width of 900 and bays of 300, kind other is centred on 300, and an opening from -92 to -14
    // on 247.
    const float bay_x = -wide / 2 + bay.x * (0.5f + 2 * float(kind)) + (x0 + x1) / 2 * bay.x / kBay;
    // A curtain is tied to one position, so each opening above the ground floor adds a finish of
    // its own.
    const int lived_in =
        kind == ground
            ? glass
            : it.finish(curtained(bay_x, (x1 - x0) / 2 * bay.x / kBay,
                                  kind == window ? Vec3(0.34f, 0.31f, 0.25f) : Vec3(0.26f, 0.17f, 0.13f),
                                  kind == window ? 0.52f : 0.3f));
    put(kind, pane({(x0 + x1) / 2, (y0 + y1) / 2, -16}, {x1 - x0, y1 - y0}), lived_in, 0.8f);
    Solid bars;
    auto bar_at = [&](Vec3 p, Vec3 size) {
        // From afar a bar is only its front face, moved forward by half its depth to where the
        // block would have it.
        bars.add(h.distant ? pane(p + Vec3(0, 0, size.z / 2), {size.x, size.y}) : block(p, size));
    };
    // The outer bars are moved in by half their width of 5 cm to end flush with the opening. Both
    // counts must be at least 1, as they divide here.
    for (int i = 0; i <= columns; ++i)
        bar_at({lerp(x0 + 2.5f, x1 - 2.5f, float(i) / float(columns)), (y0 + y1) / 2, -14},
               {i % columns ? 3.5f : 5.0f, y1 - y0, 4});
    // These are a little shallower than the uprights, so that their front faces do not coincide
    // where they cross.
    for (int i = 0; i <= rows; ++i)
        bar_at({(x0 + x1) / 2, lerp(y0 + 2.5f, y1 - 2.5f, float(i) / float(rows)), -14},
               {x1 - x0, i % rows ? 3.0f : 5.0f, 3.6f});
    put(kind, bars, frame);
}

void Shell::sill(Kind kind, float x0, float x1, float y) {
    // It runs from the back of the opening, at -18, to 7 cm in front of the wall, with its top at
    // y.
    put(kind, block({(x0 + x1) / 2, y - 3.5f, -5.5f}, {x1 - x0 + 14, 7, 25}), trim);
}

void Shell::upper_windows() {
    put(window, pierced(-150, 150, 0, kStorey, {rect(-56, 56, 92, 234)}, 18), wall);
    casement(window, -56, 56, 92, 234, 2, 2), sill(window, -56, 56, 92);
    put(window, block({0, 240, 3.5f}, {132, 12, 7}), trim);
    if (h.shutters)
        for (float s : {-1.0f, 1.0f}) put(window, block({s * 84, 163, 2}, {52, 142, 4}), louvres);
}

void Shell::balconies() {
    put(other, pierced(-150, 150, 0, kStorey, {rect(-72, 72, 8, 228)}, 18), wall);
    casement(other, -72, 72, 8, 228, 3, 2);
    // The balcony ends at the limit of the house's size: kRecess brings it level with the corners
    // and reach carries it beyond. Without reach only a 7 cm ledge is left, too shallow for the
    // side rails below.
    float out = reach > 0 ? reach + kRecess : kRecess;
    put(other, block({0, 3, out / 2 - 6}, {210, 14, out + 12}), trim);
    Solid rail = block({0, 102, out - 3}, {208, 4, 4});
    for (int i = 0; i <= 12; ++i) rail.add(block({-102 + 17.0f * float(i), 56, out - 3}, {2, 90, 2}));
    if (out > 20)
        for (float s : {-1.0f, 1.0f})
            rail.add(block({s * 102, 102, out / 2}, {4, 4, out}))
                .add(block({s * 102, 56, out * 0.45f}, {2, 90, 2}));
    put(other, rail, iron);
}

void Shell::pairs_of_windows() {
    put(other, pierced(-150, 150, 0, kStorey, {rect(-92, -14, 100, 234), rect(14, 92, 100, 234)}, 18), wall);
    casement(other, -92, -14, 100, 234, 1, 3), casement(other, 14, 92, 100, 234, 1, 3);
    sill(other, -92, -14, 100), sill(other, 14, 92, 100);
}

void Shell::ground_windows() {
    put(ground, pierced(-150, 150, 0, kStorey, {rect(-60, 60, 112, 236)}, 18), bare);
    casement(ground, -60, 60, 112, 236, 2, 1), sill(ground, -60, 60, 112);
    Solid grille;
    // The bars stand within the opening, in front of the glass and behind the face of the wall.
    for (int i = 0; i < 8; ++i) grille.add(block({-52.5f + 15.0f * float(i), 174, -5}, {1.8f, 122, 1.8f}));
    for (float y : {122.0f, 174.0f, 226.0f}) grille.add(block({0, y, -5}, {120, 3, 1}));
    put(ground, grille, iron);
}

void Shell::doors() {
    put(door, pierced(-150, 150, 0, kStorey, {rect(-62, 62, 0, 246)}, 18), wall);
    put(door, pane({0, 123, -17.5f}, {124, 246}), frame, 0.8f);
    Solid leaves;
    for (float across : {-31.0f, 31.0f})
        for (float y : {46.0f, 146.0f})
            leaves.add(extrude(rect(across - 23, across + 23, y - 36, y + (y > 100 ? 50.0f : 36.0f)), -17.4f,
                               -14, 1.5f));
    leaves.add(block({0, 204, -14}, {124, 7, 7}));
    put(door, leaves, frame), put(door, pane({0, 226, -16}, {114, 36}), glass, 0.7f);
    put(door,
        block({0, 252, 3.5f}, {150, 13, 7})
            .add(block({-68, 123, 3.5f}, {12, 246, 7}))
            .add(block({68, 123, 3.5f}, {12, 246, 7})),
        trim);
}

void Shell::shop_fronts() {
    put(shop, pierced(-150, 150, 0, kStorey, {rect(-118, 118, 0, 232)}, 18), wall);
    Solid roller;
    // Sixteen slats of 14.5 cm fill the 232 cm of the opening. The 2 cm gaps between them are
    // closed by the sheet behind.
    for (int i = 0; i < 16; ++i) roller.add(block({0, 7.25f + 14.5f * float(i), -14}, {236, 12.5f, 3}));
    put(shop, roller, shutter), put(shop, pane({0, 116, -15.8f}, {236, 232}), shutter, 0.3f);
    put(shop, block({0, 256, 3.5f}, {250, 30, 7}), trim);
}

// All round the house.
void Shell::band(float y, float high, float out, int finish, float detail) {
    // The pieces at front and back take in the corners; those at the sides are 12 cm shorter at
    // each end, so the four meet without overlapping.
    it.copies(opposite, block({0, y, z + out - 6}, {(x + out) * 2, high, 12}), finish, detail);
    it.copies(opposite, block({x + out - 6, y, 0}, {12, high, (z + out) * 2 - 24}), finish, detail);
}

// With the band over the ground floor, and pipes for the rain beside two of them.
void Shell::corners() {
    std::vector<Transform> posts;
    for (float sx : {1.0f, -1.0f})
        for (float sz : {1.0f, -1.0f})
            posts.push_back({Mat3(sx, 0, 0, 0, 1, 0, 0, 0, sz), Vec3(x * sx, 0, z * sz)});
    it.copies(posts, block({-17, walls / 2, -17}, {34, walls, 34}), trim, 0.8f);
    band(kStorey - 4, 16, 0, trim, 0.6f);
    const int gutter = it.finish(aged(zinc(h.seed + 7), old));
    Solid pipe_down = rod({0, 8, 0}, {0, walls - 12, 0}, 4.2f, 7);
    for (float y : {70.0f, 330.0f, 600.0f})
        if (y < walls - 60) pipe_down.add(block({0, y, -1}, {11, 5, 8}));
    // At 2.8 cm behind the edge a pipe of radius 4.2 just touches the wall, which stands back 7.
    // The 42 cm from the corner clear the post of 34.
    it.copies({at({x - 42, 0, z - 2.8f}), at({-x + 42, 0, -z + 2.8f})}, pipe_down, gutter, 0.6f);
}

void Shell::flat_roof() {
    const float parapet = std::min(top - walls, 110.0f);
    band(walls - 9, 18, reach, trim, 0.6f);
    if (reach > 6)
        it.add(block({0, walls - 9, 0}, {x * 2 + reach * 2 - 10, 14, z * 2 + reach * 2 - 10}), trim, 0.3f);
    // It lies 1.5 cm above the slab, so the two surfaces do not fight.
    it.add(pane({0, walls - 0.5f, 0}, {x * 2 - 10, z * 2 - 10}, {0, 1, 0}), trim, 0.3f);
    if (parapet > 12) {
        constexpr float kThick = 14;
        it.copies(opposite, block({0, walls + parapet / 2, z - kThick / 2}, {x * 2, parapet, kThick}), wall,
                  0.7f);
        it.copies(opposite,
                  block({x - kThick / 2, walls + parapet / 2, 0}, {kThick, parapet, z * 2 - kThick * 2}),
                  wall, 0.7f);
    }
    // With walls of 900 and a top of 1250 the parapet takes 110, and the remaining height is
    // reached by chimneys or, without them, by the stair head.
    if (h.stacks)
        chimneys();
    else if (top - walls > parapet + 10)  // where the stairs come out
        it.add(block({x * 0.35f, (walls + top) / 2, -z * 0.3f}, {x * 0.6f, top - walls, z * 0.6f}), wall,
               0.7f);
}

void Shell::chimneys() {
    const int soot = it.finish(aged(facade(Wall::brick, {0.5f, 0.46f, 0.42f}, {0, 0}, bay, h.seed + 8),
                                    {.dirt = 0.8f, .splash = 0, .streaks = 0.9f}));
    for (const float side : {-0.55f, 0.2f}) {
        // The shaft ends 16 cm below the top and the cap starts 20 below it, so they overlap by 4.
        it.add(block({x * side, (walls + top) / 2 - 8, -z * 0.35f}, {95, top - walls - 16, 95}), soot, 0.7f);
        it.add(block({x * side, top - 10, -z * 0.35f}, {116, 20, 116}), trim, 0.6f);
    }
}

// Rows of tiles that run down four slopes.
void Shell::hipped_roof() {
    // One run for all sides gives the four slopes the same pitch. With half sizes 600 and 400 and
    // a reach of 40, run is 440 and ridge 200: the eaves measure 640 by 440 and the ridge 200 by
    // 0, in halves. A square house gets a point.
    float e = reach, foot = walls, run = std::min(x, z) + e, rise = top - foot;
    float ridge = std::abs(x - z);
    bool long_x = x >= z;
    it.add(block({0, foot + 2, 0}, {(x + e) * 2, 8, (z + e) * 2}), trim, 0.3f);
    int rows = std::max(5, round_i(double(run / 34)));
    Solid slopes;
    for (int i = 0; i < rows; ++i) {
        float t0 = float(i) / float(rows), t1 = float(i + 1) / float(rows), y0 = foot + 6 + (rise - 8) * t0,
              y1 = foot + 6 + (rise - 8) * t1;
        auto ring = [&](float t, float y) {
            float rx = long_x ? ridge + run * (1 - t) : run * (1 - t),
                  rz = long_x ? run * (1 - t) : ridge + run * (1 - t);
            return std::vector<Vec3>{{-rx, y, rz}, {rx, y, rz}, {rx, y, -rz}, {-rx, y, -rz}};
        };
        // Each row rises 4.5 cm at its lower edge and ends 1 cm above the start of the next, which
        // makes the steps of the tiles. Stopping at 0.995 keeps the two sides of the ridge from
        // falling together.
        slopes.add(
            loft({ring(t0, y0), ring(t0, y0 + 4.5f), ring(std::min(t1, 0.995f), y1 + 1)}, i + 1 == rows));
    }
    it.add(slopes, tiles, 0.5f);
}

}  // namespace

Thing build_house(const House& house) {
    Shell its(house);
    its.set_bays();
    its.upper_windows();
    // Either choice fills the bays of kind other; with neither, they would be holes in the wall.
    house.balconies ? its.balconies() : its.pairs_of_windows();
    its.ground_windows();
    its.doors();
    its.shop_fronts();
    its.corners();
    house.roof == Roof::flat ? its.flat_roof() : its.hipped_roof();
    // A member is not moved on return by itself, and without this the whole Thing would be copied.
    return std::move(its.it);
}

}  // namespace standin
