// Roofs, what runs round a building at each storey, and what a damaged one leaves on the ground.
#include "engine/base/exact.h"
#include "game/worldkit/builder/building_context.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

// One colour and one pattern, picked together in build_roof and handed to whatever caps, bands or
// corner stones it calls for.
struct Finish {
    Color color;
    P pattern;
};

// The wall goes on up to the ridge, below the roof.
void gable(BuildingContext& c, double way, double foot, double top) {
    // What is seen is one triangle flush with the end wall; what is solid is three unseen boxes
    // behind it. `way` is 1 for the right end and -1 for the left.
    MapMesh mesh;
    const double x = way * c.width / 2, z = way * c.depth / 2;
    // z carries `way` too, so the corners run clockwise as seen from outside at both ends. Without
    // it one end would face inward.
    mesh.positions = {Vec3(x, foot, z), Vec3(x, top, 0), Vec3(x, foot, -z)};
    mesh.normals.assign(3, Vec3(way, 0, 0));
    mesh.uv = {Vec2(0, 1), Vec2(0.5, 0), Vec2(1, 1)};
    mesh.indices = {0, 1, 2};
    c.b.meshes.push_back(std::move(mesh));
    const int number = static_cast<int>(c.b.meshes.size()) - 1;
    c.b._add_part(MapForm::mesh(number), c.place, c.b.material_of(c.wall, P::PLASTER)).building = true;
    constexpr int kPieces = 3;  // of what is solid: narrower toward the ridge
    // Each box is as wide as the triangle at 0.7 of that box's height: about 0.77, 0.43 and 0.1 of
    // the depth.
    const double high = (top - foot) / kPieces;
    for (int i = 0; i < kPieces; ++i)
        _hpart(c, Vec3(x - way * 0.08, foot + (i + 0.5) * high, 0),
               Vec3(0.16, high, c.depth * (1 - (i + 0.7) / kPieces)), c.wall, P::PLASTER, Vec3(0), true,
               false);
}

void pitched_roof(BuildingContext& c) {
    constexpr double slope = 0.42;
    const double half = c.depth / 2 + 0.35, rise = exact::sin(slope) * half,
                 length = half / exact::cos(slope);
    // The tilt also keeps _hpart from taking a slab for a floor and dropping quarters of it when
    // there is damage.
    for (double way : {-1.0, 1.0})
        _hpart(c, Vec3(0, c.height + rise / 2, way * half / 2), Vec3(c.width + 0.5, 0.18, length),
               c.options.roof_color, c.options.roof_pat, Vec3(way * slope, 0, 0));
    // The slabs' middle planes meet at height + rise / 2 + half / 2 * tan(slope). The 0.1 taken
    // off brings the gable's tip to their underside, and its foot starts a little inside the wall.
    const double foot = c.height - 0.05, top = c.height + rise / 2 + half / 2 * exact::tan(slope) - 0.1;
    for (double way : {-1.0, 1.0}) gable(c, way, foot, top);
}

// To the eye it begins in the wall below, or a line would show where they meet.
void parapet(BuildingContext& c, Finish cap) {
    // The solid wall stands exactly on the roof's edge, 0.9 high; the one that is seen has the
    // same top but starts 0.1 lower.
    const double w = c.width, d = c.depth;
    auto wall = [&](double x, double z, double wide, double deep) {
        constexpr double high = 0.9, into = 0.1;
        _hpart(c, Vec3(x, c.height + high / 2, z), Vec3(wide, high, deep), c.wall, c.pattern, Vec3(0), true,
               false);
        visual_part(c, Vec3(x, c.height + (high - into) / 2, z), Vec3(wide, high + into, deep), c.wall,
                    c.pattern);
    };
    for (double way : {-1.0, 1.0}) wall(0, way * (d / 2 - 0.12), w, 0.24);
    wall(-(w / 2 - 0.12), 0, 0.24, d);
    // Takes a stretch of z, so that a gap can be left. On side 1 z is -u: with a ladder at u = 2
    // and a depth of 10, walls run from -5 to -2.6 and from -1.4 to 5.
    auto right = [&](double z0, double z1) { wall(w / 2 - 0.12, (z0 + z1) / 2, 0.24, z1 - z0); };
    if (c.ladder_u) {
        right(-d / 2, -*c.ladder_u - 0.6);
        right(-*c.ladder_u + 0.6, d / 2);
    } else {
        right(-d / 2, d / 2);
    }
    for (double way : {-1.0, 1.0})
        visual_part(c, Vec3(0, c.height + 0.95, way * (d / 2 - 0.12)), Vec3(w + 0.1, 0.1, 0.34), cap.color,
                    cap.pattern);
    // Side caps stop 0.25 short of the corners, just under the front and back caps, which cover
    // the corners themselves.
    auto side_cap = [&](double x, double z0, double z1) {
        visual_part(c, Vec3(x, c.height + 0.95, (z0 + z1) / 2), Vec3(0.34, 0.1, z1 - z0), cap.color,
                    cap.pattern);
    };
    side_cap(-(w / 2 - 0.12), -d / 2 + 0.25, d / 2 - 0.25);
    if (c.ladder_u) {
        side_cap(w / 2 - 0.12, -d / 2 + 0.25, -*c.ladder_u - 0.6);
        side_cap(w / 2 - 0.12, -*c.ladder_u + 0.6, d / 2 - 0.25);
    } else {
        side_cap(w / 2 - 0.12, -d / 2 + 0.25, d / 2 - 0.25);
    }
}

// None at the ground: three storeys of 3 m get bands at 3 and 6. The side bands are 0.48 shorter
// than the depth and so end exactly where the front and back ones begin.
void storey_bands(BuildingContext& c, Finish band) {
    for (int f = 1; f < c.storeys; ++f) {
        double y = f * c.storey_height;
        for (double way : {-1.0, 1.0})
            visual_part(c, Vec3(0, y, way * (c.depth / 2 - 0.08)), Vec3(c.width + 0.08, 0.22, 0.32),
                        band.color, band.pattern);
        for (double way : {-1.0, 1.0})
            visual_part(c, Vec3(way * (c.width / 2 - 0.08), y, 0), Vec3(0.32, 0.22, c.depth - 0.48),
                        band.color, band.pattern);
    }
}

// Solid, unlike the bands. Centred on the corner they stand out by 0.2; in a favela, thinner and
// set in, by 0.06.
void corner_pilasters(BuildingContext& c, Finish stone) {
    double inset = c.favela ? 0.1 : 0, side = c.favela ? 0.32 : 0.4;
    for (double x : {-1.0, 1.0})
        for (double z : {-1.0, 1.0})
            _hpart(c, Vec3(x * (c.width / 2 - inset), c.height / 2, z * (c.depth / 2 - inset)),
                   Vec3(side, c.height, side), stone.color, stone.pattern);
}

}  // namespace

void build_roof(BuildingContext& c) {
    const Finish concrete{Map::CONCRETE.darkened(0.3f), P::CONCRETE};
    float worn = static_cast<float>(0.4 * c.damage);
    // A random number is drawn only for a flat roof with damage of 0.7 or more. Another order of
    // these tests would shift all that the builder draws later.
    if (c.pitched)
        pitched_roof(c);
    else if (c.damage < 0.7 || c.b.rng.real() < 0.5)
        parapet(c, !c.has(BuildingFinish::house) ? Finish{c.wall, c.pattern}
                   : c.favela                    ? concrete
                                                 : Finish{Map::STONE.lightened(0.08f), P::STONE});
    if (c.has(BuildingFinish::raw)) {  // its columns and the edges of its floors
        storey_bands(c, {c.wall.darkened(0.12f), c.pattern});
        corner_pilasters(c, {c.wall.darkened(0.08f), c.pattern});
    } else if (c.has(BuildingFinish::house)) {
        storey_bands(c, c.favela ? concrete : Finish{Map::STONE, P::STONE});
        corner_pilasters(c, c.favela ? Finish{Map::CONCRETE.darkened(0.35f), P::CONCRETE}
                                     : Finish{Map::STONE.lightened(0.04f).darkened(worn), P::STONE});
    }
    // It stands just outside the right wall, at the same u where the parapet leaves its gap, and
    // ends 0.2 above the roof.
    if (c.ladder_u && !c.pitched)
        c.b.ladders.push_back({c.world(c.width / 2 + 0.1, 0, -*c.ladder_u),
                               static_cast<float>(c.yaw + kPi / 2), static_cast<float>(c.height + 0.2)});
}

void _rubble(BuildingContext& c) {
    const bool steel = c.has(BuildingFinish::steel);
    const Color colors[] = {steel ? c.wall.darkened(0.3f) : Map::CONCRETE.darkened(0.3f),
                            steel ? c.wall : Map::BRICK.darkened(0.25f),
                            steel ? c.wall.darkened(0.5f) : Map::STONE.darkened(0.35f)};
    Rng& rng = c.b.rng;
    // From 6 to 20 pieces; damage of 0.4 gives 11.
    int pieces = trunc_i(6 + 14 * c.damage);
    const double reach = c.options.founded ? 0.7 : 0.42;  // on a deck nothing lies beside the walls
    for (int i = 0; i < pieces; ++i) {
        // All nine numbers are drawn before a piece can be skipped, so a blocked piece doesn't
        // change those after it. Separate statements also fix their order, which arguments of one
        // call would not.
        double x = rng.real(-reach, reach) * c.width;
        double z = rng.real(-reach, reach) * c.depth;
        double wide = rng.real(0.4, 1.6);
        double high = rng.real(0.2, 0.8);
        double deep = rng.real(0.4, 1.4);
        Color color = colors[rng.u32() % 3];
        double pitch = rng.real(-0.3, 0.3);
        double yaw = rng.real(0, kPi);
        double roll = rng.real(-0.3, 0.3);
        const bool solid = high > 0.45;
        const Vec3 foot = c.world(x, 0, z);
        const double size = std::max(wide, deep);
        // The largest piece, 1.6 wide, must lie at least 1.46 from such a spot. Low pieces may lie
        // there, since they block nobody.
        const bool in_the_way = std::ranges::any_of(c.ways, [&](const FloorSpot& way) {
            return way.storey == 0 && exact::hypot(way.x - x, way.z - z) < 0.6 * size + 0.5;
        });
        if (solid && (in_the_way || c.b._off_passage(foot) != foot)) continue;  // not in a doorway
        // The middle is at 0.35 of the height, not half, so a piece looks sunk into the ground.
        _hpart(c, Vec3(x, 0.35 * high, z), Vec3(wide, high, deep), color, steel ? P::METAL : P::CONCRETE,
               Vec3(pitch, yaw, roll), solid);
        if (solid) c.furniture.push_back({0, FloorRect::around(x, z, size, size)});
    }
}

}  // namespace game
