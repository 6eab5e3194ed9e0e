// The order of the build, the ground, the roads, the river, and where both meet.
#include <algorithm>
#include <optional>

#include "engine/base/exact.h"
#include "game/maps/vale/vale_build.h"
#include "game/worldkit/builder/facade.h"
#include "game/worldkit/builder/terrain.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

constexpr ValeStep STEPS[] = {
    {0.04f, "Esculpindo o vale", [](ValeBuild& v) { v._carve(); }},
    {0.22f, "Abrindo estradas e o rio",
     [](ValeBuild& v) { v._strips(), v._bridges(), v._footbridges(), v._sidewalks(), v._water(); }},
    {0.3f, "Construindo bases e vilas",
     [](ValeBuild& v) {
         for (int team = 0; team < 3; ++team) v._base(team);
         const auto& at = v.m.pois;
         v._vila(at[0].pos), v._fazenda(at[1].pos), v._fabrica(at[2].pos);
         v._ruinas(at[3].pos), v._posto(at[4].pos), v._deposito(at[5].pos);
         wires(v.b);
     }},
    {0.66f, "Plantando as florestas", [](ValeBuild& v) { v._forests(); }},
    {0.76f, "Espalhando pedras, troncos e grama",
     [](ValeBuild& v) {
         v._burn_details(), v._scatter(), v._samambaias(), v._tea_trees();
         v._road_props(), v._grass();
     }},
};

// What lies outside the paved square of the central village, where a road would run through its houses.
std::vector<std::pair<Vec3, Vec3>> outside_village(Vec3 a, Vec3 b) {
    constexpr double kHalf = 19.5;  // [m]
    const Vec3 way = b - a;
    double in = 0, out = 1;
    for (int axis : {0, 2}) {
        if (std::abs(way[axis]) < 1e-6f) {
            if (std::abs(a[axis]) > kHalf) return {{a, b}};
            continue;
        }
        const double first = (-kHalf - a[axis]) / way[axis], second = (kHalf - a[axis]) / way[axis];
        in = std::max(in, std::min(first, second)), out = std::min(out, std::max(first, second));
    }
    if (in >= out) return {{a, b}};
    std::vector<std::pair<Vec3, Vec3>> pieces;
    if (in > 0) pieces.push_back({a, a + way * float(in)});
    if (out < 1) pieces.push_back({a + way * float(out), b});
    return pieces;
}

}  // namespace

const std::span<const ValeStep> VALE_STEPS = STEPS;

void ValeBuild::_carve() {
    std::vector<River::KeepOut> places;
    for (Vec3 base : m.bases) places.push_back({base, 22});
    for (const MapPlace& place : m.pois) places.push_back({place.pos, place.r});
    m.river._pick_river(Vale::HALF, places, m.roads);
    _pick_burn_zones();
    terrain(
        b, Vale::GROUND, 2.5, Vale::HALF + 6, [&](Vec3 p) { return m._height_at(p); },
        [&](Vec3 p, Vec3 normal) { return m._terrain_tint(p, normal); });
    constexpr double w = Vale::WALL;
    for (double side : {-w, w}) {
        b.invisible_wall(Vec3(side, 30, 0), Vec3(1, 120, 2 * w + 4));
        b.invisible_wall(Vec3(0, 30, side), Vec3(2 * w + 4, 120, 1));
    }
}

void ValeBuild::_strips() {
    const std::vector<double> lifts = m.roads._road_lifts();
    for (size_t i = 0; i < lifts.size(); ++i) {
        const RoadLine& line = m.roads.road_lines()[i];
        for (const auto& [from, to] : outside_village(line.pts.front(), line.pts.back())) {
            const Vec3 points[] = {from, to};
            b.road_strip(points, line.w, line.asphalt ? Map::ASPHALT : Map::DIRT, lifts[i]);
        }
    }
}

// --- bridges -----------------------------------------------------------------------------------------------

void ValeBuild::_bridges() {
    constexpr double kShore = 4, kDryBetween = 6;  // [m]
    const std::vector<Vec3>& river = m.river.river();
    for (const RoadLine& line : m.roads.road_lines()) {
        struct Span {
            double from, to;  // [m] along the road
        };
        std::vector<Span> spans;
        double along = 0;
        for (size_t i = 1; i < line.pts.size(); ++i) {
            const Vec3 a = line.pts[i - 1], z = line.pts[i];
            for (size_t k = 1; k < river.size(); ++k) {
                const auto it = crossing(a, z, river[k - 1], river[k]);
                if (!it) continue;
                const double at = along + double(glm::distance(a, it->at)),
                             half = (River::river_bank + kShore) / std::max(it->sine, 0.45);
                if (!spans.empty() && at - half <= spans.back().to + kDryBetween)
                    spans.back().to = std::max(spans.back().to, at + half);
                else
                    spans.push_back({at - half, at + half});
            }
            along += double(glm::distance(a, z));
        }
        for (const Span& span : spans) {
            const auto [point, way] = Roads::line_sample(line, (span.from + span.to) / 2);
            bridge(point, way, span.to - span.from, line.w + 2);
        }
    }
}

void ValeBuild::bridge(Vec3 c, Vec3 way, double length, double width) {
    constexpr double kThick = 0.6, kProud = 0.02;  // [m] above the ground, or both would flicker
    const float yaw = yaw_front(way);
    const Vec3 turn{0, yaw, 0}, right = glm::cross(way, kUp);
    b.box(c + Vec3(0, kProud - kThick / 2, 0), Vec3(width, kThick, length), Map::CONCRETE, turn, P::CONCRETE);
    for (double side : {-1.0, 1.0}) {
        const Vec3 rim = c + right * float(side * (width / 2 - 0.15)), half = way * float(length / 2);
        b.wall_line(rim - half, rim + half, 1, 0.25, Map::CONCRETE, P::CONCRETE);
    }
    for (double pier : {-0.25, 0.25})
        b.box(c + way * float(pier * length) + Vec3(0, -0.3 + River::river_floor / 2, 0),
              Vec3(0.7 * width, -River::river_floor, 1.2), Map::CONCRETE.darkened(0.15f), turn, P::CONCRETE);
}

// The southern team alone lives beyond the river. All of it would queue on one bridge, while the others walk
// straight to every place.
void ValeBuild::_footbridges() {
    constexpr Vec3 kEnds[][2] = {{{-17, 0, 78.6f}, {-35.5f, 0, 60.5f}}, {{11, 0, 82}, {30, 0, 62.5f}}};
    constexpr double kWide = 2.6, kThick = 0.3;  // [m]
    for (const auto& [south, north] : kEnds) {
        const Vec3 a = on_ground(south, 0.06), z = on_ground(north, 0.06), way = z - a,
                   right = normalise(glm::cross(way, kUp));
        const float yaw = yaw_forward(way), flat_way = glm::length(flat(way));
        const Vec3 turn(exact::atan2(way.y, flat_way), yaw, 0);
        b.ramp(a - Vec3(0, kThick / 2, 0), kWide, way.y, flat_way, Map::WOOD, yaw);
        b._mark_footprint(lerp(a, z, 0.5f), from_yaw(yaw), Vec3(-2, 0, -flat_way / 2 - 3),
                          Vec3(2, 0, flat_way / 2 + 3));
        for (float side : {-1.0f, 1.0f}) {
            const Vec3 edge = right * (side * float(kWide / 2 - 0.08));
            b.visual_box(lerp(a, z, 0.5f) + edge + Vec3(0, 1, 0), {0.08f, 0.1f, glm::length(way)},
                         Map::WOOD.darkened(0.2f), turn, P::WOOD);
            constexpr int kPosts = 9;
            for (int i = 0; i <= kPosts; ++i) {
                const Vec3 top = lerp(a, z, float(i) / kPosts) + edge + Vec3(0, 1, 0);
                const double high = top.y - std::min(b.terrain_height(top), top.y - 1.0);
                b.visual_box(top - Vec3(0, high / 2, 0), Vec3(0.12, high, 0.12), Map::WOOD.darkened(0.3f),
                             {0, yaw, 0}, P::WOOD);
            }
        }
    }
}

// --- along and between -------------------------------------------------------------------------------------

void ValeBuild::_sidewalks() {
    constexpr double kPiece = 6, kShown = 5.96;  // [m]
    const std::vector<RoadLine>& lines = m.roads.road_lines();
    for (int number = 0; number < std::ssize(lines); ++number) {
        const RoadLine& line = lines[size_t(number)];
        if (!line.asphalt) continue;
        const int pieces = trunc_i(line.len / kPiece);
        for (int i = 0; i < pieces; ++i) {
            const double s = line.len / 2 + (i + 0.5 - pieces / 2.0) * kPiece;
            const GameMap::OnLine on = Roads::line_sample(line, s);
            const Vec3 p = on.point, way = on.direction;
            if (m.river.river_dist(p) < River::river_bank + 8 || m.roads.road_dist(p, number) < 9 ||
                !m._clear_of_features(p, -6) ||
                std::ranges::any_of(m.bases, [&](Vec3 base) { return flat_distance(p, base) < 34; }))
                continue;
            const Vec3 right = glm::cross(way, kUp), turn{0, yaw_front(way), 0};
            for (double side : {-1.0, 1.0}) {
                const Vec3 kerb = p + right * float(side * (line.w / 2 + 0.12)),
                           walk = p + right * float(side * (line.w / 2 + 1.05));
                b.visual_box(on_ground(kerb, 0.06), Vec3(0.22, 0.28, kShown), Map::CONCRETE.lightened(0.05f),
                             turn, P::CONCRETE);
                b.visual_box(on_ground(walk, 0.02), Vec3(1.65, 0.2, kShown), Map::PAVING.darkened(0.05f),
                             turn, P::PAVING);
            }
        }
    }
}

void ValeBuild::_water() {
    const std::vector<Vec3>& river = m.river.river();
    if (!m.river.exists()) return;
    constexpr double kHalf = River::river_bed + 0.85 * (River::river_bank - River::river_bed), kPicture = 10;
    MapMesh mesh;
    double along = 0;
    for (size_t i = 0; i < river.size(); ++i) {
        const Vec3 before = river[i ? i - 1 : 0], after = river[std::min(i + 1, river.size() - 1)];
        const Vec3 side = glm::cross(normalise(after - before), kUp) * float(kHalf),
                   middle = river[i] + Vec3(0, River::WATER_Y - 0.02, 0);
        if (i) along += double(glm::distance(river[i - 1], river[i]));
        for (float to : {1.0f, -1.0f}) {
            mesh.positions.push_back(middle + side * to);
            mesh.normals.push_back(kUp);
            mesh.uv.push_back(Vec2(along / kPicture, to * kHalf / kPicture));
        }
    }
    for (uint32_t a = 0; a + 3 < mesh.positions.size(); a += 2)
        mesh.indices.insert(mesh.indices.end(), {a, a + 1, a + 2, a + 1, a + 3, a + 2});
    b.meshes.push_back(std::move(mesh));
    MapMaterial water{.program = "water"};
    water.transparent = true;
    b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {}, b.material_of(water)).shadow = false;
}

}  // namespace game
