// Its tables, and where all of it lies.
#include "game/maps/island/island.h"

#include <algorithm>

#include "engine/base/exact.h"
#include "game/maps/island/outback.h"
#include "game/maps/island/road_table.h"
#include "game/maps/places/beach.h"
#include "game/maps/places/outlying.h"

namespace game {
namespace {

constexpr double S = Island::MAP_SCALE / 3;  // what was planned for a smaller island

struct Row {  // a place on the drawn coast, and on the coast from the formula
    std::string_view name, kind;
    double x, z, r, clear;
    double plain_x, plain_z, plain_r, plain_clear;  // no radius: it is not there
    bool slope = false;
};

// In the order in which they are built.
constexpr Row CLASSIC[] = {
    {"Vila Central", "", -155, 253, 22, 0, -96 * S, 152 * S, 22, 0},
    {"Fazenda", "", -237, 203, 22, 0, -250, 200, 22, 0},
    {"Fabrica", "", 271, 202, 22, 0, 250, 200, 22, 0},
    {"Ruinas", "", 17, -355, 22, 0, 0, -350, 22, 0},
    {"Posto", "", -274, -77, 22, 0, -166 * S, -46 * S, 22, 0},
    {"Deposito", "", 296, -76, 22, 0, 275, -75, 22, 0},
};
constexpr double kCastleFoot = 66;
constexpr Row EXTRA[] = {
    {"Cidade Grande", "cidade", -388, 401, 78, 0, -400, 395, 78, 0},
    {"Cidade Destruida", "destruida", 424, 401, 74, 0, 400, 395, 74, 0},
    {"Zoologico", "zoologico", 174, 404, 36, 0, 155, 400, 36, 0},
    {"Vinhedo", "vinhedo", -168, 410, 30, 0, -183.25, 405, 30, 0},
    {"Favela", "favela", -510, 67, 105, 112, -308 * S, 40 * S, 105, 112, true},
    {"Cavernas", "cavernas", 494, 76, 34, 0, 470, 75, 34, 0},
    {"Pedreira", "pedreira", -186, -485, 34, 0, -200, -480, 34, 0},
    {"Mosteiro", "mosteiro", -32, -504, 30, 0, -20 * S, -303 * S, 30, 0},
    {"Londres", "londres", 420 * S, -408 * S, 60, 20, 420 * S, -408 * S, 120 * S, 142 * S + 6},
    {"Praia", "praia", 186, -441, 25, 70 * S, 0, 0, 62 * S, 70 * S},  // without the picture: in the bay
    {"Estadio", "estadio", 17, 0, 90, 0, 0, 0, 58, 88},
    {"Vila Antiga", "vila_antiga", -456, -473, 42, 0, -276 * S, -284 * S, 42, 0},
    {"Fazenda Grande", "fazenda_grande", 110, -270, 38, 0, 42 * S, -192 * S, 38, 0},
    {"Caverna Escura", "caverna_escura", -491, -101, 34, 0, -294 * S, -61 * S, 34, 0},
    {"Toca do Urso", "caverna_urso", 614, 101, 32, 0, 366 * S, 60 * S, 32, 0},
    {"Castelo", "castelo", 511, 236, 24, kCastleFoot, 306 * S, 141 * S, 24, kCastleFoot},
    {"Cemiterio", "cemiterio", 364, 236, 30, 0, 219 * S, 141 * S, 30, 0},
    {"Sitio Velho", "ponto", -343, 299, 16, 0, -344, 299, 16, 0},
    {"Borracharia", "ponto", -250, 393, 16, 0, -251, 393, 16, 0},
    {"Galpao do Sul", "ponto", 218, 480, 16, 0, 216, 480, 16, 0},
    {"Posto Militar", "posto_militar", 168, 31, 20, 0, 0, 0, 0, 0},
    {"Parque Eolico", "parque_eolico", -430, -560, 24, 0, 0, 0, 0, 0},
    {"Estacao Radar", "estacao_radar", -262, -240, 40, 60, 0, 0, 0, 0},
    {"Aeroporto", "aeroporto", -702, -40, 30, 60, 0, 0, 0, 0},
    {"Canteiro de Obras", "canteiro_obras", 235, -190, 30, 70, 0, 0, 0, 0},
    {"Porto", "porto", 719, 277, 30, 60, 0, 0, 0, 0},
    {"Aldeia Alagada", "aldeia_alagada", -87, 600, 20, 40, 0, 0, 0, 0},
    {"Navio Encalhado", "navio_encalhado", 128, 628, 20, 40, 0, 0, 0, 0},
    {"Farol", "farol", -748, 754, 18, 36, 0, 0, 0, 0},
};
constexpr Vec3 BASES[] = {{18, 0, 506}, {-427, 0, -278}, {440, 0, -127}},
               PLAIN_BASES[] = {{0, 0, 500}, {-440, 0, -275}, {float(262 * S), 0, float(-76 * S)}};
constexpr Vec2 RIVER_PATH[] = {{-440, 150}, {-370, 150}, {-312, 150}, {-258, 138}, {-212, 86}, {-160, 50},
                               {-105, 66},  {-48, 116},  {25, 126},   {84, 112},   {120, 56},  {136, 10},
                               {176, 20},   {222, -2},   {298, -28},  {350, -30},  {440, -26}};
// Without the picture what the last rows name is not built, but the ground is kept for it.
const MapPlace FUTURE[] = {{"Parque Eolico", {-440, 0, -590}, 75}, {"Estacao Radar", {-265, 0, -245}, 60},
                           {"Aeroporto", {-700, 0, -50}, 105},     {"Canteiro de Obras", {330, 0, -215}, 48},
                           {"Porto", {690, 0, 240}, 100},          {"Aldeia Alagada", {-90, 0, 615}, 80},
                           {"Navio Encalhado", {125, 0, 625}, 50}, {"Farol", {-750, 0, 752}, 32}};

Vec3 beach_direction() {  // from London
    constexpr double angle = 155 * 3.14159265358979 / 180;
    return Vec3(exact::cos(angle), 0, exact::sin(angle));
}

}  // namespace

Island::Island(IslandImages images) : images_(std::move(images)) {
    size_mult = MAP_SCALE;
    drawn_coast = has_mask();
    island_c = Vec3(420 * S, 0, -408 * S);
    island_r = 142 * S;
    place_all();
    if (has_mask()) {
        half = IslandImages::MASK_WORLD / 2 - 75;
        wall = IslandImages::MASK_WORLD / 2 + 25;
        ground = IslandImages::MASK_WORLD / 2 + 67;
        stadium_c = Vec3(17, 0, 0);
        london_flat = 175;
        follow_coast();
    } else {
        half = 120 * MAP_SCALE;
        wall = half + 240 * S;
        ground = half + 265 * S;
        london_flat = 165;
        sea_outer = 288 * S;
        bridge.start *= S, bridge.length *= S, bridge.ramp *= S, bridge.width *= S, bridge.scale = S;
    }
    beach_c = island_c + beach_direction() * float(sea_outer + 14 * S);
    if (!has_mask()) std::ranges::find(extra_pois, "Praia", &MapPlace::name)->pos = beach_c;
    make_cave_paths();
    roads = Roads(island_road_lines(*this));
    river.river_bed = 10 * std::sqrt(MAP_SCALE), river.river_bank = 20 * std::sqrt(MAP_SCALE);
    river.river_floor = -8.4;
    if (has_mask()) return;  // its water is what the picture has
    std::vector<Vec3> course;
    for (Vec2 p : RIVER_PATH) course.push_back(Vec3(p.x * S, 0, p.y * S));
    river.follow(course);
}

void Island::place_all() {
    auto add = [&](std::vector<MapPlace>& list, const Row& row) {
        const bool drawn = has_mask();
        const double r = drawn ? row.r : row.plain_r;
        if (r == 0) return;
        const Vec3 at = drawn ? Vec3(row.x, 0, row.z) : Vec3(row.plain_x, 0, row.plain_z);
        list.push_back({std::string(row.name), at, float(r), std::string(row.kind),
                        float(drawn ? row.clear : row.plain_clear), row.slope});
    };
    for (const Row& row : CLASSIC) add(pois, row);
    for (const Row& row : EXTRA) add(extra_pois, row);
    if (has_mask()) {
        bases.assign(std::begin(BASES), std::end(BASES));
    } else {
        bases.assign(std::begin(PLAIN_BASES), std::end(PLAIN_BASES));
        future_places.assign(std::begin(FUTURE), std::end(FUTURE));
    }
    level_corners();
}

// What is laid out as a rectangle reaches out of its circle, and houses may stand apart.
void Island::level_corners() {
    auto level = [&](Vec3 middle, double x, double z) {
        level_.push_back({middle.x - x, middle.z - z, middle.x + x, middle.z + z});
    };
    for (const MapPlace& it : pois) level(it.pos, 20, 20);  // their paved squares
    for (const MapPlace& it : extra_pois) {
        if (it.kind == "cidade" || it.kind == "destruida") level(it.pos, 0.95 * it.r, 0.95 * it.r);
        if (it.kind == "zoologico") level(it.pos, 0.88 * it.r, 0.78 * it.r);
        if (it.kind == "cemiterio") level(it.pos, 28, 22);
    }
    if (!has_mask()) return;
    for (Vec2 house : PRAIA_CASAS) level(Vec3(house.x, 0, house.y), 7, 7);
    for (Vec3 house : FOTO_CASINHAS) level(house, 9, 9);
    for (const LevelSpot& it : OUTLYING) level(Vec3(it.x, 0, it.z), it.half, it.half);
}

// London keeps its place. The mainland begins where the picture has it, and the bridge reaches from one shore to the
// other.
void Island::follow_coast() {
    sea_outer = _first_land(beach_direction(), 280);
    double shore = 0;
    while (shore < 400 && coast_dist(island_c + bridge_dir() * float(shore)) < 0) shore += 2;
    bridge.start = shore - 12;
    bridge.ramp = 50;
    bridge.length = _first_land(bridge_dir(), shore + 10) + 6 - bridge.start;
    bridge.scale = bridge.length / SeaBridge().length;
    bridge.width = SeaBridge().width * bridge.scale;
}

// [m] from London's middle to the next land that is more than a rock: forty metres of it on end.
double Island::_first_land(Vec3 direction, double from) const {
    constexpr double kStep = 2, kFarthest = 1200;
    constexpr int kOnEnd = 20;
    auto coast = [&](double d) { return coast_dist(island_c + direction * float(d)); };
    double d = from;
    while (d < kFarthest && coast(d) < 0) d += kStep;
    while (d < kFarthest) {
        while (d < kFarthest && coast(d) > 0) d += kStep;
        int dry = 0;
        while (dry < kOnEnd && coast(d + dry * kStep) <= 0) ++dry;
        if (dry == kOnEnd) break;
        d += kStep;
    }
    return d;
}

void Island::make_cave_paths() {
    struct Path {
        std::string_view kind;
        int points;
        double from, to, bend, turns, shift;
    };
    constexpr Path PATHS[] = {{"cavernas", 19, -27, 27, 9, 1.3, -4},
                              {"caverna_escura", 24, -30, 30, 10, 3, 0},
                              {"caverna_urso", 9, -26, -2, 4, 1, 0}};
    constexpr double pi = 3.14159265358979;
    for (const MapPlace& place : extra_pois) {
        const auto path = std::ranges::find(PATHS, std::string_view(place.kind), &Path::kind);
        if (path == std::end(PATHS)) continue;
        std::vector<Vec3> points;
        for (int i = 0; i < path->points; ++i) {
            const double t = double(i) / (path->points - 1);
            points.push_back(place.pos + Vec3(lerp(path->from, path->to, t), 0,
                                              path->bend * exact::sin(path->turns * pi * t) + path->shift));
        }
        cave_paths_.emplace_back(place.pos, std::move(points));
    }
}

const std::vector<Vec3>& Island::cave_path(Vec3 place) const {
    static const std::vector<Vec3> none;
    const auto found = std::ranges::find(cave_paths_, flat(place), &decltype(cave_paths_)::value_type::first);
    return found == cave_paths_.end() ? none : found->second;
}

std::vector<MapPlace> Island::all_places() const {
    constexpr float kHouse = 11, kShelter = 8, kBunker = 5;  // [m]
    constexpr double kFloor = -4.5 + 0.2;                    // of a bunker, under the ground round it
    std::vector<MapPlace> all = pois;
    for (size_t i = 0; i < bases.size(); ++i) all.push_back({std::string(BASE_NAMES[i]), bases[i]});
    all.insert(all.end(), extra_pois.begin(), extra_pois.end());
    for (Vec3 house : houses) all.push_back({"Casinha", house, kHouse});
    for (Vec3 shelter : shelters) all.push_back({"Abrigo", shelter, kShelter});
    for (const Bunker& it : bunkers)
        all.push_back({"Bunker", Vec3(it.center.x, it.ground + kFloor, it.center.z), kBunker});
    return all;
}

LondonIsle Island::london() const {
    const Vec3 way = bridge_dir(), landing = island_c + way * float(bridge.start - bridge.ramp + 1);
    return {island_c, way, island_r, landing, beach_c, sea_outer, bridge_head()};
}

double Island::minimap_half() const { return has_mask() ? IslandImages::MASK_WORLD / 2 : half + 225 * S; }

}  // namespace game
