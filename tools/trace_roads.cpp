// trace_roads TABLE.cpp [PICTURE.png]: leads the island's roads from place to place, over low ground and round whatever
// stands in their way, and writes the table that the game is built with. Run it again when the coast or a place has
// moved:
//
//     build/bin/trace_roads game/maps/island/road_table.cpp /tmp/roads.png
//
// It writes nothing when a road finds no way, ends where nothing is, or stands on something.
#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <iostream>
#include <queue>

#include "engine/data/image.h"
#include "engine/files/file_tree.h"
#include "game/maps/island/outback.h"
#include "game/maps/island/steps.h"
#include "game/maps/places/castle.h"
#include "game/maps/places/port.h"
#include "game/maps/played/island_images.h"

namespace {
using namespace game;

// One row of the plan, from which main() makes one road and one row of the table.
struct Plan {
    std::string_view name;
    double width;  // [m]
    bool asphalt;
    // The least to begin with: through() starts from points - 1 pieces, or one for each 40 m if
    // that is more, and adds to them while the curve is too tight.
    int points;              // of its curve
    std::vector<Vec2> over;  // it passes these; where two roads name the same, they meet
};

// Where several roads meet.
constexpr Vec2 POSTO{-280, -23}, ESCURA{-342, -88}, FAVELA{-382, -80}, OESTE{-406.9f, -264.9f},
    OESTE_BEHIND{-432, -306}, VILA_ANTIGA{-424, -479}, PEDREIRA{-236, -428}, RADAR{-113, -308},
    FAZENDA{19, -255}, RUINAS{19, -327}, MOSTEIRO{-2, -512}, PRAIA{76, -522}, PONTE{264, -244},
    LESTE{416.9f, -120.3f}, DEPOSITO{373, -180}, TOCA{580, 170}, PORTO{596, 407}, PORTO_SUL{596, 487},
    SUDESTE{440, 568}, DESTRUIDA{350, 435}, VILA{-160, 227}, VILA_LESTE{-128, 274}, VINHEDO{-163, 381},
    SUL{17, 404}, ZOO{174, 443}, FAROL{-690, 698}, OBRAS{105, -122};

// Straight over the inlet, over the lake, and up to the lighthouse.
constexpr Vec2 STRAIGHT[][2] = {
    {{-566, 462}, {-590, 566}}, {{427, -80}, {441, 26}}, {{-712, 757}, {-728, 759}}};

// The order matters. A traced road makes the ground beside it dearer for those after it, and
// picture_of() finds the plan of a road by its index here. A straight leg must name both ends
// exactly as STRAIGHT has them, in the same direction.
const std::vector<Plan> PLANS = {
    {"Oeste (anel -> cruzamento do Posto)", 7, true, 4, {{-122, -43}, POSTO}},
    {"Sudoeste (cruzamento -> Cidade Grande)", 7, true, 9, {POSTO, {-370, 322}}},
    {"Noroeste (cruzamento -> Base Oeste)", 6, true, 13, {POSTO, ESCURA, OESTE, OESTE_BEHIND}},
    {"Caverna Escura", 4.5, false, 6, {{-423, -98}, FAVELA, ESCURA}},
    {"Favela norte -> ponte -> Farol",
     6,
     false,
     25,
     {FAVELA,
      {-388, 40},
      {-388, 93},
      {-388, 146},
      STRAIGHT[0][0],
      STRAIGHT[0][1],
      FAROL,
      {-712, 757},
      {-728, 759}}},
    {"Farol -> casinha do morro", 4.5, false, 11, {FAROL, {-520, 700}}},
    {"Vila Antiga -> Base Oeste", 4.5, false, 10, {{-480, -470}, OESTE_BEHIND}},
    {"Vila Antiga -> Pedreira (pelo Bunker)", 4.5, false, 11, {VILA_ANTIGA, PEDREIRA}},
    {"Vila Antiga -> Pedreira (pelas turbinas)",
     4.5,
     false,
     10,
     {VILA_ANTIGA, {-400, -514}, {-340, -558}, {-267, -496}, PEDREIRA}},
    {"Pedreira -> Fazenda Grande", 4.5, false, 15, {PEDREIRA, RADAR, {-60, -340}, FAZENDA}},
    {"Radar -> anel", 4.5, false, 9, {RADAR, {-33, -147}}},
    {"Casinha -> Ruínas", 4.5, false, 7, {{-135, -410}, RUINAS}},
    {"Norte (anel -> Ruínas)", 7, true, 3, {{19, -145}, FAZENDA, RUINAS}},
    {"Mosteiro -> Praia", 4.5, false, 4, {MOSTEIRO, PRAIA}},
    {"Mosteiro -> Ruínas", 4, false, 6, {MOSTEIRO, {-10, -462}, {44, -339}, RUINAS}},
    {"Praia", 7, true, 10, {{70, -545}, PRAIA, PONTE}},
    {"Nordeste (anel -> ponte de Londres)", 7, true, 11, {OBRAS, PONTE}},
    {"Canteiro -> Base Leste", 6, false, 13, {OBRAS, {185, -88}, DEPOSITO, LESTE}},
    {"Base Leste -> ponte -> Cavernas", 5, false, 9, {DEPOSITO, STRAIGHT[1][0], STRAIGHT[1][1], {458, 69}}},
    {"Costa leste (Base Leste -> Toca -> Porto)", 5, false, 26, {LESTE, TOCA, PORTO, PORTO_SUL}},
    {"Porto (entrada norte)", 6, false, 7, {TOCA, {700, 131}}},
    {"Porto (entrada sul)", 6, false, 4, {PORTO, {640, 407}, {695, 407}}},
    {"Cidade Destruída -> praia -> Porto", 5, false, 11, {DESTRUIDA, SUDESTE, PORTO_SUL}},
    {"Praia sudeste", 4, false, 5, {SUDESTE, {490, 640}}},
    {"Sudeste (anel -> Fábrica -> Cidade Destruída)", 7, true, 12, {{128, 97}, {401, 325}}},
    {"Sul (anel -> Base Sul)", 7, true, 3, {{17, 145}, SUL, {17, 498}}},
    {"Sudoeste (anel -> Vila Central)", 7, true, 5, {{-77, 108}, VILA}},
    {"Vila Central -> Vinhedo", 4.5, false, 8, {VILA, VILA_LESTE, VINHEDO}},
    {"Vila Central -> Casinha", 4, false, 3, {VILA_LESTE, {-92, 296}}},
    {"Vinhedo -> Cidade Grande", 4.5, false, 6, {VINHEDO, {-311, 407}}},
    {"Vinhedo -> Zoológico", 5, false, 12, {VINHEDO, {-136, 404}, SUL, ZOO}},
    {"Zoológico -> Cidade Destruída", 4.5, false, 4, {ZOO, DESTRUIDA}},
};

// --- what stands in the way --------------------------------------------------------------------------------

struct Thing {  // a turned rectangle, or a disc if it has no depth
    // For a disc, width is the radius, while for a rectangle it is the full side.
    double x, z, width, depth = 0, yaw = 0;
    // Metres from the edge, negative inside. A rectangle 10 wide and 4 deep with yaw 0 and a point
    // 8 and 6 off its middle give u = 3 and v = 4, so 5. A point 3 and 0 off gives -2 and -2, so
    // -2.
    double distance(Vec2 p) const {
        const double dx = p.x - x, dz = p.y - z;
        if (depth == 0) return std::hypot(dx, dz) - width;
        const double u = std::abs(dx * std::cos(yaw) - dz * std::sin(yaw)) - width / 2,
                     v = std::abs(dx * std::sin(yaw) + dz * std::cos(yaw)) - depth / 2;
        return u < 0 && v < 0 ? std::max(u, v) : std::hypot(std::max(u, 0.0), std::max(v, 0.0));
    }
};
// Whatever stands on the island and would stop a car. What keeps off the roads by itself is left out.
std::vector<Thing> built_things() {
    constexpr double kStep = 0.4, kHead = 2.5, kLargest = 200;  // [m]
    Island island(read_island_images());
    MapBuilder b(20261019);
    IslandBuild build(b, island);
    // Steps are picked by how their text begins, so one whose text is changed drops out of the
    // obstacles without any error.
    for (const IslandStep& step : island_steps(island))
        if (step.text.starts_with("Esculpindo") || step.text.starts_with("Construindo bases") ||
            step.text.starts_with("Construindo: "))
            step.build(build);
    sea_bridge(build, island);
    for (const Bunker& it : island.bunkers) _bunker(b, it);

    std::vector<Thing> things;
    // These are full sides. A city with r = 100 becomes a square of 190 m that reaches 95 m from
    // its middle, which leaves a road room to end at the radius.
    constexpr double kSquare = 40, kHouse = 18, kCity = 1.9;  // [m, m]; of its radius: roads end before these
    for (Vec3 it : FOTO_CASINHAS) things.push_back({it.x, it.z, kHouse, kHouse});
    for (const MapPlace& it : island.pois) things.push_back({it.pos.x, it.pos.z, kSquare, kSquare});
    for (const MapPlace& it : island.extra_pois)
        if (it.kind == "cidade" || it.kind == "destruida")
            things.push_back({it.pos.x, it.pos.z, kCity * it.r, kCity * it.r});
    // Takes a box by its middle and half sizes and keeps its footprint on the ground. reach() adds
    // up what each half side contributes in one direction, so a tilted box gets a rectangle that
    // covers it.
    auto add = [&](const Transform& at, Vec3 half) {
        const float yaw = yaw_front(at.basis * Vec3(0, 0, 1));
        auto reach = [&](Vec3 way) {
            double sum = 0;
            for (int i = 0; i < 3; ++i) sum += std::abs(double(glm::dot(at.basis[i], way))) * half[i];
            return sum;
        };
        const double ground = std::max(b.terrain_height(at.origin), porto_floor(at.origin)),
                     high = reach(kUp);
        const double width = 2 * reach(from_yaw(yaw) * Vec3(1, 0, 0)), depth = 2 * reach(from_yaw_front(yaw));
        // Only what a car would hit counts. Something whose top is 0.3 m above the ground can be
        // driven over, and a beam whose underside is 3 m up can be driven under. The ground is
        // taken at the middle of the thing.
        if (at.origin.y + high > ground + kStep && at.origin.y - high < ground + kHead &&
            std::max(width, depth) < kLargest)
            things.push_back({at.origin.x, at.origin.z, width, std::max(depth, 0.01), yaw});
    };
    for (const MapBody& body : b.bodies) {
        if (body.terrain || !(body.layer & MapBuilder::SOLID_LAYER)) continue;
        for (const MapBody::Piece& it : body.shapes) {
            const Vec3 size = it.form.size;
            const float radius = std::max(size.x, size.z);
            // A box gives its full sides. For the other shapes the larger of x and z is used as a
            // radius and y as the full height, so a round thing is kept as the square around it.
            if (it.form.kind != MapForm::Kind::mesh)
                add(body.at * it.at,
                    it.form.kind == MapForm::Kind::box ? size * 0.5f : Vec3(radius, size.y / 2, radius));
        }
    }
    // add() expects the middle of a box at the origin of the transform, so the scaled centre of
    // the prop's box is carried into the world first. The scale goes into the half sizes as well.
    for (const MapProp& it : b.props)
        if (const Aabb box = b.prop_box(it.id); it.collide && !box.empty())
            add({it.at.basis, it.at(box.center() * it.scale)}, box.size() * (it.scale / 2));
    return things;
}

// Places that a road leads to, and not through.
std::vector<Thing> yards_of(const Island& island) {
    // These have no depth and so are discs. They never reduce the room for a road, they only raise
    // the toll inside, so that a road can still end there.
    std::vector<Thing> yards;
    for (const auto* places : {&island.pois, &island.extra_pois})
        for (const MapPlace& it : *places)
            yards.push_back({it.pos.x, it.pos.z, it.kind == "castelo" ? CASTLE_FOOT_R : double(it.r)});
    for (Vec3 base : island.bases) yards.push_back({base.x, base.z, 14});
    return yards;
}

// --- the ways ----------------------------------------------------------------------------------------------

class Tracer {
public:
    // 720 cells of 2.5 m span 1800 m, from -900 to 900 on both axes. cell() does not check its
    // argument, so points given to it must lie within that square.
    static constexpr int SIDE = 720;
    static constexpr double CELL = 2.5;  // [m]

    explicit Tracer(const Island& island) : land(island), things(built_things()), yards(yards_of(island)) {
        // Room starts at its upper limit and each thing can only lower it, so it ends as the
        // distance to the nearest thing or 12 m, whichever is less, and is negative inside a
        // thing.
        room.assign(size_t(SIDE) * SIDE, kFar), ground.resize(room.size()), used.resize(room.size());
        for (const Thing& it : things) {
            // Half the diagonal covers a rectangle however it is turned: a square of 40 m needs
            // 28.3 + 12 = 40.3 m. Cells farther out would not change. This holds for rectangles,
            // the only kind that built_things() makes.
            const double reach = kFar + std::hypot(it.width, it.depth) / 2;
            const auto column = [&](double at) {
                // Clamped so that a thing near or beyond the edge does not index outside the grid.
                return std::clamp(int(std::floor(at / CELL)) + SIDE / 2, 0, SIDE - 1);
            };
            for (int z = column(it.z - reach); z <= column(it.z + reach); ++z)
                for (int x = column(it.x - reach); x <= column(it.x + reach); ++x) {
                    float& least = room[size_t(z * SIDE + x)];
                    least = std::min(least, float(it.distance(center(z * SIDE + x))));
                }
        }
        // Worked out once for each cell, because the search and the straightening ask for prices
        // again and again. It needs the yards, which are set before the body runs.
        for (int i = 0; i < SIDE * SIDE; ++i) ground[size_t(i)] = float(toll(center(i)));
    }
    static constexpr float kFar = 12;  // [m] from things that far away a road need not keep off
    const Island& land;
    std::vector<Thing> things, yards;
    // [m] to the next thing; the price of a metre; the same beside other roads.
    std::vector<float> room, ground, used;

    // The middle of a cell, with x across and the world's z as y of the Vec2. Cell 0 lies at
    // -898.75, -898.75.
    static Vec2 center(int i) {
        return {(i % SIDE - SIDE / 2 + 0.5) * CELL, (i / SIDE - SIDE / 2 + 0.5) * CELL};
    }
    // Rounds down before it shifts, so -1 m falls in column 359 and 1 m in column 360. A plain
    // cast would put both in 360.
    static int cell(Vec2 p) {
        return int(std::floor(p.y / CELL) + SIDE / 2) * SIDE + int(std::floor(p.x / CELL) + SIDE / 2);
    }
    // coast_dist is above 0 over the sea, so the last 3 m of the shore count as wet too.
    bool wet(Vec2 p) const {
        const Vec3 at(p.x, 0, p.y);
        return land.coast_dist(at) > -3 || land.swamp_at(at) > 0.3;
    }
    // What a metre costs before things and other roads are considered, at least 1. The relief
    // counts squared, up or down alike: 6 m gives h = 2 and adds 4, so a long way round a hill can
    // be cheaper than one across it. Water is dear but not forbidden.
    double toll(Vec2 p) const {
        const Vec3 at(p.x, 0, p.y);
        const double h = land.relief_at(at) / 3, coast = land.coast_dist(at);
        const bool in_yard = std::ranges::any_of(yards, [&](const Thing& it) { return it.distance(p) < 0; });
        return 1 + h * h + (in_yard ? 8 : 0) + (wet(p) ? 14 : 0) + 3 * smoothstep(-26.0, -8.0, coast) +
               4 * land.swamp_at(at);
    }
    // A road of 7 m needs 3.5 + 0.6 = 4.1 m of room, and a cell with less is closed to it. From
    // there up to 6 m free the surcharge fades out. With kFar at 12 the widest roads still reach
    // 8.5 m free, so open ground carries no surcharge.
    double price(int i, double width) const {
        const double free = room[size_t(i)] - width / 2;
        return free < 0.6 ? kInfinity : ground[size_t(i)] + used[size_t(i)] + 3 * smoothstep(6.0, 0.6, free);
    }

    // Dijkstra's search over the cells, with the price as cost per metre. Returns the exact ends
    // with cell centres between them, or nothing if the goal was not reached.
    std::vector<Vec2> way(Vec2 from, Vec2 to, double width) const {
        // Each is used with both signs, which makes 24 directions. The longer ones allow flatter
        // angles than 45 degrees, so ways come out less jagged.
        static constexpr int STEPS[][2] = {{1, 0},  {0, 1},  {1, 1}, {1, -1}, {2, 1},  {1, 2},
                                           {2, -1}, {1, -2}, {3, 1}, {1, 3},  {3, -1}, {1, -3}};
        std::vector<float> far(room.size(), 1e18f);
        std::vector<int> came(room.size(), -1);
        std::priority_queue<std::pair<float, int>, std::vector<std::pair<float, int>>, std::greater<>> open;
        const int start = cell(from), goal = cell(to);
        far[size_t(start)] = 0, open.push({0, start});
        while (!open.empty()) {
            const auto [cost, i] = open.top();
            open.pop();
            // No step has a negative cost, so once the goal is taken from the queue its cost is
            // final.
            if (i == goal) break;
            // A cell is pushed again when a cheaper way to it turns up. Its older, dearer entries
            // stay in the queue and are passed over here.
            if (cost > far[size_t(i)]) continue;
            for (const auto& step : STEPS)
                for (int sign : {1, -1}) {
                    const int x = i % SIDE + sign * step[0], z = i / SIDE + sign * step[1];
                    if (x < 0 || z < 0 || x >= SIDE || z >= SIDE) continue;
                    const int to_cell = z * SIDE + x;
                    const double length = std::hypot(step[0], step[1]) * CELL;
                    const bool end =
                        glm::distance(center(to_cell), from) < 9 || glm::distance(center(to_cell), to) < 9;
                    // The dearer end sets the price of the step, so one that touches a closed cell
                    // is closed as well.
                    double toll = std::max(price(to_cell, width), price(i, width));
                    // Roads often end close to something. Within 9 m of either end a closed step
                    // is allowed at a high price if the room is almost enough: for 7 m of width,
                    // more than 3 m instead of 4.1.
                    if (end && toll == kInfinity && room[size_t(to_cell)] > width / 2 - 0.5) toll = 30;
                    const float sum = far[size_t(i)] + float(length * toll);
                    if (toll == kInfinity || sum >= far[size_t(to_cell)]) continue;
                    far[size_t(to_cell)] = sum, came[size_t(to_cell)] = i, open.push({sum, to_cell});
                }
        }
        // Also the result when both ends lie in the same cell, since then no step leads to the
        // goal. Points that follow each other in a plan must be farther apart.
        if (came[size_t(goal)] < 0) return {};
        std::vector<Vec2> path{to};
        for (int i = came[size_t(goal)]; i != start && i >= 0; i = came[size_t(i)]) path.push_back(center(i));
        path.push_back(from);
        std::ranges::reverse(path);
        return path;
    }
    // Makes the ground along a finished road dearer, so that later roads do not run beside it but
    // can still cross or join it. Call it after the whole road is traced, or its own legs would
    // push each other away.
    void occupy(const std::vector<Vec2>& line, double width) {
        // Six cells are 15 m, enough for the largest radius in the plan, 7 / 2 + 8 = 11.5 m.
        for (Vec2 p : line)
            for (int dz = -6; dz <= 6; ++dz)
                for (int dx = -6; dx <= 6; ++dx)
                    if (const int i = cell(p) + dz * SIDE + dx;
                        i >= 0 && i < SIDE * SIDE && std::hypot(dx, dz) * CELL < width / 2 + 8)
                        used[size_t(i)] = 4;
    }
};

// So many points at even distances along a line.
std::vector<Vec2> spread(const std::vector<Vec2>& line, int count) {
    // The length covered up to each point. The line needs at least two points, and count must be
    // at least 2 because of the division by count - 1.
    std::vector<double> along{0};
    for (size_t i = 1; i < line.size(); ++i)
        along.push_back(along.back() + glm::distance(line[i - 1], line[i]));
    std::vector<Vec2> result;
    size_t at = 1;
    for (int k = 0; k < count; ++k) {
        // With points at 0, 10 and 30 m and a count of 4, s is 0, 10, 20 and 30. For 20 the
        // segment is the second one, and (20 - 10) / 20 puts the point halfway along it. The lower
        // limit of 1e-6 keeps repeated points from dividing by zero.
        const double s = along.back() * k / (count - 1);
        while (at + 1 < line.size() && along[at] < s) ++at;
        result.push_back(
            lerp(line[at - 1], line[at],
                 float(clamp01((s - along[at - 1]) / std::max(along[at] - along[at - 1], 1e-6)))));
    }
    return result;
}
double length_of(const std::vector<Vec2>& line) {
    double sum = 0;
    for (size_t i = 1; i < line.size(); ++i) sum += glm::distance(line[i - 1], line[i]);
    return sum;
}

// Pulls a way straight where that costs nothing.
std::vector<Vec2> relaxed(const Tracer& tracer, std::vector<Vec2> line, double width) {
    constexpr double kFine = 3;  // a price that is good enough
    // Evenly spaced again, about 6 m apart: 100 m become 16 pieces. There are at least two, so
    // that a point exists between the ends to be moved.
    line = spread(line, std::max(int(length_of(line) / 6), 2) + 1);
    for (int round = 0; round < 160; ++round)
        for (size_t i = 1; i + 1 < line.size(); ++i) {
            // Moves a point most of the way to the middle between its neighbours. The ends never
            // move, and on a straight leg the points already are in that middle, so it stays as it
            // is.
            const Vec2 pulled = lerp(line[i], (line[i - 1] + line[i + 1]) * 0.5f, 0.6f);
            const double now = tracer.price(Tracer::cell(line[i]), width),
                         then = tracer.price(Tracer::cell(pulled), width);
            // A point in a closed cell may go wherever the room is no smaller, which lets it work
            // its way out. Any other may go where the price does not rise, or stays within kFine:
            // from 1 to 2.5 is accepted, from 5 to 5.5 is not. So no point moves from an open cell
            // into a closed one.
            const bool better = now == kInfinity ? tracer.room[size_t(Tracer::cell(pulled))] >=
                                                       tracer.room[size_t(Tracer::cell(line[i]))]
                                                 : then <= std::max(now, kFine);
            if (better) line[i] = pulled;
        }
    return line;
}

// The road through these points, a point every metre.
std::vector<Vec2> metres_along(const std::vector<Vec2>& control) {
    std::vector<Vec3> points;
    for (Vec2 p : control) points.push_back({p.x, 0, p.y});
    points = Roads::_smooth_road(points);
    std::vector<Vec2> line;
    for (size_t i = 1; i < points.size(); ++i) {
        const float piece = glm::distance(points[i - 1], points[i]);
        // Each piece starts anew at its own first point, so 2.5 m give points at 0, 1 and 2 m. A
        // piece without length gives none, which also avoids dividing by zero.
        for (float t = 0; t < piece; t += 1) {
            const Vec3 p = lerp(points[i - 1], points[i], t / piece);
            line.push_back({p.x, p.z});
        }
    }
    return line;
}

Vec2 on_ring(const RoadLine& ring, Vec2 p) {  // roads from the ring begin at one of its points
    // Takes the first point that is near enough, not the nearest. A place farther than 8.5 m from
    // all of them stays where the plan has it.
    for (Vec3 it : ring.pts)
        if (glm::distance(Vec2(it.x, it.z), p) < 8.5) return {it.x, it.z};
    return p;
}

// Tracing goes on after a fault so that one run reports them all. main() writes the table only if
// this is still 0.
int faults = 0;
void fault(std::string_view road, Vec2 at, std::string_view what) {
    std::cerr << fmt::format("{}: {} at {:.0f}, {:.0f}\n", road, what, at.x, at.y);
    ++faults;
}

// From each point that the plan names to the next.
std::vector<std::vector<Vec2>> legs_of(const Plan& plan, const RoadLine& ring, const Tracer& tracer) {
    std::vector<std::vector<Vec2>> legs;
    for (size_t i = 1; i < plan.over.size(); ++i) {
        const Vec2 from = on_ring(ring, plan.over[i - 1]), to = on_ring(ring, plan.over[i]);
        // Compared exactly and after the ends have been moved to the ring, so the ends of a
        // straight leg must not lie near it.
        const bool straight =
            std::ranges::any_of(STRAIGHT, [&](const auto& it) { return it[0] == from && it[1] == to; });
        auto leg = straight ? std::vector{from, to} : tracer.way(from, to, plan.width);
        if (leg.empty()) {
            fault(plan.name, to, "no way");
            leg = {from, to};
        }
        leg.front() = from, leg.back() = to;
        legs.push_back(relaxed(tracer, leg, plan.width));
    }
    return legs;
}

struct Traced {
    std::vector<Vec2> points, line;  // what the table holds, and every metre of the curve through them
    // Starts below any limit so that the loop in through() runs at least once.
    double room = -kInfinity;        // [m] beside it where it is tightest
    Vec2 tight{0};                   // there
};

// Turns the legs into the few points of the table and measures the curve through them, since the
// curve can swing wider than the legs it came from.
Traced through(const std::vector<std::vector<Vec2>>& legs, const Plan& plan, const Tracer& tracer) {
    double length = 0;
    for (const auto& leg : legs) length += length_of(leg);
    Traced it;
    // A few points more where the curve through them would cut a corner.
    const int least = std::max(plan.points - 1, int(length / 40));
    // Stops at the first count whose curve fits. A plan of 4 points over 200 m starts at 5 pieces
    // and tries up to 15. If none fits, the last attempt is returned and main() judges it.
    for (int wanted = least; wanted <= 3 * least && it.room < -0.2; ++wanted) {
        it.points = {legs.front().front()};
        for (const auto& leg : legs) {
            // Each leg gets its share by length: of 9 pieces, legs of 100 and 200 m get 3 and 6.
            // Every leg keeps at least one, so the points named in the plan remain points of the
            // road.
            const int pieces = std::max(int(std::lround(wanted * length_of(leg) / length)), 1);
            const auto spots = spread(leg, pieces + 1);
            // The first spot is left out because it is the end of the leg before.
            it.points.insert(it.points.end(), spots.begin() + 1, spots.end());
        }
        // Rounded before the curve is measured, so that what is checked is what the table will
        // hold.
        for (Vec2& p : it.points) p = Vec2(std::round(p.x * 10) / 10, std::round(p.y * 10) / 10);
        it.line = metres_along(it.points);
        it.room = kInfinity;
        for (Vec2 p : it.line) {
            const double free = tracer.room[size_t(Tracer::cell(p))] - plan.width / 2;
            if (free < it.room) it.room = free, it.tight = p;
        }
    }
    return it;
}

void print_road(const Plan& plan, const Traced& it, const Island& island, const Tracer& tracer) {
    double steepest = 0;
    for (Vec2 p : it.line) steepest = std::max(steepest, std::abs(island.relief_at({p.x, 0, p.y})));
    // The line has a point about every metre, so the number of wet points serves as metres.
    const auto wet = std::ranges::count_if(it.line, [&](Vec2 p) { return tracer.wet(p); });
    std::cout << fmt::format(
        "{:48} {:5.0f} m  {:3} points  {:4} m over water  {:4.1f} m deep cut  {:4.1f} m room\n", plan.name,
        length_of(it.line), it.points.size(), wet, steepest, it.room);
}

std::string row_of(const Plan& plan, const std::vector<Vec2>& points) {
    std::string row;
    for (Vec2 p : points) row += fmt::format("{{{:g}, {:g}}}, ", p.x, p.y);
    // Gives a row such as {"Praia", 7, true, {{70, -545}, {76, -522}}}. The name goes in
    // unescaped, so it must not contain quotes or backslashes. The last two characters cut off are
    // the comma and space after the final point.
    return fmt::format("    {{\"{}\", {:g}, {}, {{{}}}}},\n", plan.name, plan.width, plan.asphalt,
                       row.substr(0, row.size() - 2));
}

// The island from above, with what stands in the way and the roads, one for each plan.
Image picture_of(const std::vector<std::vector<Vec2>>& roads, const RoadLine& ring, const Island& island,
                 const Tracer& tracer) {
    constexpr int kSide = 1500;
    Image image(kSide, kSide);
    for (int j = 0; j < kSide; ++j)
        for (int i = 0; i < kSide; ++i) {
            // The picture covers the same 1800 m as the grid, at 1.2 m a pixel, so each pixel has
            // a cell.
            const Vec2 p((i + 0.5) / kSide * 1800 - 900, (j + 0.5) / kSide * 1800 - 900);
            const Vec3 at(p.x, 0, p.y);
            const double h = island.relief_at(at), shade = clamp01(0.5 + h / 30);
            Color color = island.coast_dist(at) > 0 ? Color(0.2f, 0.4f, 0.6f)
                                                    : Color(float(shade), float(0.3 + 0.5 * shade), 0.3f);
            if (island.swamp_at(at) > 0.3) color = lerp(color, Color(0.1f, 0.5f, 0.5f), 0.6f);
            if (tracer.room[size_t(Tracer::cell(p))] < 0.5) color = Color(0.5f, 0.2f, 0.2f);
            image.set(i, j, color.with_alpha(1));
        }
    // Paints a square of 2 * size + 1 pixels and leaves out what falls off the picture.
    auto dot = [&](Vec2 p, int size, Color color) {
        const int x = int((p.x + 900) / 1800 * kSide), y = int((p.y + 900) / 1800 * kSide);
        for (int j = -size; j <= size; ++j)
            for (int i = -size; i <= size; ++i)
                if (x + i >= 0 && y + j >= 0 && x + i < kSide && y + j < kSide)
                    image.set(x + i, y + j, color);
    };
    // Later dots cover earlier ones: the ring, then the roads, then the planned points in red on
    // top.
    for (Vec3 p : ring.pts) dot({p.x, p.z}, 3, {1, 1, 1, 1});
    for (size_t k = 0; k < roads.size(); ++k)
        for (Vec2 p : roads[k]) dot(p, 1, PLANS[k].asphalt ? Color(1, 1, 1, 1) : Color(1, 0.85f, 0.4f, 1));
    for (const Plan& plan : PLANS)
        for (Vec2 p : plan.over) dot(p, 3, {1, 0, 0, 1});
    return image;
}

}  // namespace

int main(int count, char** words) {
    if (count < 2) return std::cerr << "trace_roads TABLE.cpp [PICTURE.png]\n", 2;
    Files::mount("build/pack");
    const Island island(read_island_images());
    if (!island.has_mask()) return 1;
    const RoadLine& ring = island.roads.road_lines().front();
    Tracer tracer(island);

    std::string table;
    std::vector<std::vector<Vec2>> roads;
    for (const Plan& plan : PLANS) {
        const Traced road = through(legs_of(plan, ring, tracer), plan, tracer);
        // through() is content at -0.2, so there is a little slack before a road counts as
        // blocked.
        if (road.room < -0.3)
            fault(plan.name, road.tight, fmt::format("something {:.1f} m in its way", -road.room));
        print_road(plan, road, island, tracer);
        tracer.occupy(road.line, plan.width);
        roads.push_back(road.line);
        table += row_of(plan, road.points);
    }

    // Done before the faults are looked at, so the picture is there to show where a road went
    // wrong.
    if (count > 2) {
        const auto bytes = write_png(picture_of(roads, ring, island, tracer));
        std::ofstream(words[2], std::ios::binary)
            .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    }
    if (faults) return std::cerr << "Nothing written.\n", 1;
    // The file is opened only here, because opening it empties it. After a fault the former table
    // stays as it was.
    std::ofstream(words[1]) << "// Made by tools/trace_roads.cpp.\n#include "
                               "\"game/maps/island/road_table.h\"\n\nnamespace game {\n\n"
                               "// clang-format off\nconst std::vector<RoadRow> ROAD_TABLE = {\n"
                            << table << "};\n// clang-format on\n\n}  // namespace game\n";
}
