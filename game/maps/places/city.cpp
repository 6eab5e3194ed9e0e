// Cities of three by three blocks, whole or ruined, round a plaza.
#include <algorithm>
#include <span>

#include "game/maps/places/kerb.h"
#include "game/maps/places/places.h"
#include "game/maps/places/wear.h"
#include "game/worldkit/builder/props.h"
#include "game/worldkit/builder/trees.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double kQuarter = kTurn / 4;
// [m] from a roof to a rope's end, so that its rider clears the parapet.
constexpr double kHang = 1.95 + 0.25;

// One record per building, kept for string_ropes. bx and bz are the block's place in the grid,
// from -1 to 1; both halves of a split block carry the same pair, so no rope joins them. y is the
// height of the roof, while center lies on the ground.
struct Roof {
    int bx, bz;
    Vec3 center;
    // A rope's end less than this far from the center lies on the roof whichever way the house is
    // turned.
    double y, half;  // half of its shorter side
};

// Built from its first four fields; the others have defaults worked out from those, in the order
// of declaration. The steps hand data on through it: lay_streets sets buses, the houses fill
// roofs, and scatter_cover fills covers, which beside_others reads. They share one random stream,
// so an added or moved draw changes whatever comes later.
struct City {
    MapBuilder& b;
    Vec3 c;
    double r, ruin;
    // With r = 100, half is 95, step 62 and block 54. The middles of the blocks then lie at -62, 0
    // and 62 and those of the streets at -31 and 31. The 8 m between blocks hold a street of 7 m
    // and half a metre on either side.
    double half = 0.95 * r, step = 0.62 * r, block = step - 8;
    std::vector<Roof> roofs = {};
    Vec3 buses[4] = {};
    std::vector<Vec3> covers = {};  // cars, barriers and sandbags in the streets

    bool ruined() const { return ruin > 0; }
    Vec3 at(double x, double z) const { return c + Vec3(x, 0, z); }
    double real(double from, double to) { return b.rng.real(from, to); }
    int pick(int count) { return int(b.rng.u32() % uint32_t(count)); }
    // The streets are the same along x and z, so swapping the two coordinates gives an equally
    // good spot, and checks made on along hold for both outcomes.
    Vec3 along_or_across(double along, double lane) {
        const bool is_along = b.rng.real() < 0.5;
        return is_along ? at(along, lane) : at(lane, along);
    }

    void lay_streets();
    void one_house(Vec3 at, double yaw, int bx, int bz, bool tall);
    void two_houses(Vec3 at, double yaw, int bx, int bz);
    void string_ropes();
    void scatter_cover();
    void scatter_small_things();
    void stand_lamps_and_buses();
    void burn();
    void keep_corners_bare();
    Vec3 beside_others(Vec3 p, double yaw) const;
};

// Places no bus yet, but fixes where they will stand, since the scattering steps must keep clear
// of them before they are built.
void City::lay_streets() {
    const Color stones = Map::PAVING.darkened(float(0.12 + 0.25 * ruin));
    b.plane(c, Vec2(2 * half), stones, 0, 0.02, P::PAVING);
    wear(b, {c, Vec2(2 * half), 0.02, stones, P::PAVING});
    const Color asphalt = Map::ASPHALT.darkened(float(0.3 * ruin));
    for (double k : {-0.5, 0.5}) {
        b.road(at(k * step, -half), at(k * step, half), 7, asphalt, 0.05);
        // Slightly higher than the streets of the other direction, so that the two surfaces don't
        // share a plane where they cross.
        b.road(at(-half, k * step), at(half, k * step), 7, asphalt, 0.065);
    }
    constexpr double kBeside = 3.5 + 0.12;  // [m] from the middle of a street
    const auto crossing = [&](Vec3 p) {
        // Taking the absolute value twice folds the four crossings onto one. With r = 100 a point
        // at (-30, 33) from the center becomes (1, 2), both under 4.12, so it counts as a
        // crossing; at (-30, 0) the second value is 31 and it doesn't.
        const Vec3 off = glm::abs(glm::abs(p - c) - float(step / 2));
        return off.x < kBeside + 0.5 && off.z < kBeside + 0.5;
    };
    for (double k : {-0.5, 0.5})
        for (double side : {-kBeside, kBeside}) {
            kerb(b, at(k * step + side, -half), at(k * step + side, half), crossing);
            kerb(b, at(-half, k * step + side), at(half, k * step + side), crossing);
        }
    // Even numbers stand in streets along z, odd ones in streets along x, 3 m beside the middle.
    // With r = 100 they come to (-28, -14.25), (21.4, -34), (34, 14.25) and (-21.4, 28). The turns
    // in stand_lamps_and_buses rely on this order.
    for (int i = 0; i < 2; ++i) {
        const double k = i - 0.5;
        buses[2 * i] = at(k * step + 3, k * half * 0.3);
        buses[2 * i + 1] = at(-k * half * 0.45, k * step - 3);
    }
}

// Draws go into named values one after another, because C++ doesn't fix the order in which
// arguments of a call are evaluated.
void City::one_house(Vec3 place, double yaw, int bx, int bz, bool tall) {
    const double wide = real(15, 18);
    const int storeys = tall ? b.rng.whole(5, 7) : b.rng.whole(3, 4);
    const double deep = real(12, 15);
    // In a small city the block sets the limit: r = 30 gives a block of 10.6, so the house is 8.6
    // wide and 7.6 deep whatever was drawn.
    const Vec3 size(std::min(block - 2, wide), Places::FLOOR(storeys), std::min(block - 3, deep));
    // Drawn in ruins too, where the result is dropped further down, so that the draws after it
    // don't depend on ruin.
    const bool ladder = b.rng.real() < 0.6;
    const double damage = real(0.35, 0.85);
    const Color color = Map::WALL_COLORS[pick(6)];
    const BuildingResult house =
        building(b, place, size, color, yaw, P::by_color,
                 {.damage = ruin * damage, .pitched = false, .ladder = ladder && !ruined()});
    roofs.push_back({bx, bz, place, house.roof_y, std::min(size.x, size.z) / 2});
}

void City::two_houses(Vec3 place, double yaw, int bx, int bz) {
    // With a block of 54 either house is 25.5 wide and its middle lies 13.5 from that of the
    // block. That leaves 1.5 m between the two and 0.75 m to the block's edges.
    const double width = (block - 3) / 2;
    for (int side : {-1, 1}) {
        const double height = Places::FLOOR(b.rng.whole(2, 4));
        const double depth = real(10, std::min(block - 3, 14.0));
        const Vec3 p = place_in(place, yaw, Vec3(side * (width / 2 + 0.75), 0, 0));
        const Color color = Map::WALL_COLORS[pick(6)];
        const bool ladder = b.rng.real() < 0.4;
        const double damage = real(0.35, 0.85);
        const BuildingResult house =
            building(b, p, Vec3(width, height, depth), color, yaw, P::by_color,
                     {.damage = ruin * damage, .pitched = false, .ladder = ladder && !ruined()});
        roofs.push_back({bx, bz, p, house.roof_y, std::min(width, depth) / 2});
    }
}

// From roof to roof of neighbouring blocks. Which ones is drawn apart, so that nothing after it shifts.
void City::string_ropes() {
    // Comes after the houses, as it needs the complete list of roofs, and reorders that list in
    // place. The limit of eight then falls on a random choice instead of on the first blocks
    // built.
    constexpr size_t kMost = 8;
    Rng own(b.rng.state());
    own.shuffle(roofs);
    // Ropes that other places strung earlier don't count toward the limit.
    const size_t before = b.ziplines.size();
    for (size_t i = 0; i < roofs.size(); ++i)
        for (size_t j = i + 1; j < roofs.size(); ++j) {
            const Roof &a = roofs[i], &z = roofs[j];
            if (b.ziplines.size() - before >= kMost) return;
            // A sum of 1 means blocks that face each other across one street: 0 is the same block,
            // 2 a diagonal or the far side. The lower roof must also lie at least 6 m above the
            // city's ground.
            if (std::abs(a.bx - z.bx) + std::abs(a.bz - z.bz) != 1 || std::min(a.y, z.y) < c.y + 6) continue;
            const Vec3 way = normalise(flat(z.center - a.center));
            // Both ends stand 1.6 m inside the roof's inner circle: a half of 6 puts the end 4.4 m
            // from the center, toward the other house.
            Vec3 from = a.center + way * float(a.half - 1.6), to = z.center - way * float(z.half - 1.6);
            from.y = float(a.y + kHang), to.y = float(z.y + kHang);
            b.ziplines.push_back({from, to});
            // Roof i gets at most one rope to a later roof, though several earlier ones may still
            // end on it.
            break;
        }
}

// Needs buses from lay_streets. A city with r = 100 makes 24 attempts; a spot that isn't free is
// given up, not moved, so fewer things may stand in the end.
void City::scatter_cover() {
    const int count = trunc_i(8 + r / 6);
    for (int i = 0; i < count; ++i) {
        const double along = real(-half + 5, half - 5);
        const double side = pick(2) - 0.5;
        const double off = real(-2, 2);
        const Vec3 p = along_or_across(along, side * step + off);
        // Roll and yaw are drawn before the spot is judged, and the model of a car even where none
        // will stand, so that a refused spot uses up these draws as well.
        const double roll = b.rng.real();
        const double yaw = b.rng.real() * kTurn;
        // The crossings lie at plus and minus step / 2 along either direction of street, so this
        // keeps 7 m clear around them.
        bool free = std::abs(along - step / 2) > 7 && std::abs(along + step / 2) > 7;
        for (Vec3 bus : buses) free = free && flat_distance(p, bus) >= 9;
        for (Vec3 other : covers) free = free && flat_distance(p, other) >= 3;
        // Any free spot gets a car, a barrier or sandbags below, so an entry here stands for
        // something that is really built.
        if (free) covers.push_back(p);
        if (roll < 0.5) {
            // The remainder keeps the index inside CARS if it holds fewer than eight models.
            const size_t model = size_t(pick(8)) % CARS.size();
            if (free) prop(b, CARS[model], p, yaw, 0.85);
        } else if (free && roll < 0.75) {
            prop(b, "barrier_large", p, yaw, 0.9);
        } else if (free) {
            sandbags(b, p, yaw);
        }
    }
}

void City::scatter_small_things() {
    constexpr std::string_view whole[] = {"lixeira", "saco_lixo", "hidrante", "caixa_jornal",
                                          "placa_cavalete"},
                               broken[] = {"lixeira", "saco_lixo", "saco_lixo", "caixote", "botijao"};
    const int count = trunc_i(6 + r / 5);
    for (int i = 0; i < count; ++i) {
        const double along = real(-half + 4, half - 4);
        const double side = pick(2) - 0.5;
        // Beyond the kerb, which lies 3.62 m from the middle of the street.
        const double kerb = pick(2) ? 4.6 : -4.6;
        const Vec3 p = along_or_across(along, side * step + kerb);
        const int kind = pick(5);
        const double yaw = b.rng.real() * kTurn;
        const double scale = real(0.9, 1.1);
        // Both lists must stay as long as the range of kind. A name that appears twice is picked
        // twice as often.
        const std::string_view thing = (ruined() ? broken : whole)[kind];
        constexpr float kRoom = 0.9f, kBus = 7;  // [m]
        bool free = std::ranges::none_of(buses, [&](Vec3 bus) { return flat_distance(p, bus) < kBus; });
        // Tests the corners of a square of 1.8 m, so a thing whose middle is free but whose side
        // would touch a house is left out.
        for (float x : {-kRoom, kRoom})
            for (float z : {-kRoom, kRoom}) free = free && !b.in_footprint(p + Vec3(x, 0, z));
        if (free) prop(b, thing, p, yaw, scale, thing == "lixeira");  // as high as a fighter who crouches
    }
}

void City::stand_lamps_and_buses() {
    for (double k : {-0.5, 0.5})
        for (double l : {-0.5, 0.5})
            prop(b, "street_light", at(k * step + 4.5, l * step + 4.5), 0, 0.8, false);
    if (!ruined())
        for (double k : {-0.5, 0.5})
            prop(b, k < 0 ? "parada_moderna" : "ponto_onibus", at(k * step + 5.2, -k * half * 0.55));
    const std::string_view first = ruined() ? "onibus_destruido" : "onibus_cidade",
                           second = ruined() ? "onibus_destruido" : "onibus_escolar";
    prop(b, first, buses[0], 0);
    prop(b, second, buses[1], kQuarter);
    // Half a turn from the first bus, since it stands in the opposite street along z.
    prop(b, second, buses[2], 2 * kQuarter);
    prop(b, first, buses[3], kQuarter);
    // With r = 100 the posts stand at -88, -74 and so on up to 80.
    for (double d = -half + 7; d < half - 7; d += 14)
        for (double k : {-0.5, 0.5}) {
            if (std::abs(d - k * step) <= 6) continue;
            std::string_view kind = "street_light";
            if (ruined() && trunc_i(d) % 3 == 0) kind = "poste_madeira";
            // The remainder of a negative number is negative or zero, so this comparison with 2
            // needs the absolute value, while the test for zero above doesn't. For d = -88 it
            // gives 0 and so poste_cidade, for d = -74 it gives 2 and the street light stays.
            if (!ruined() && trunc_i(std::abs(d)) % 4 < 2) kind = "poste_cidade";
            prop(b, kind, at(d, k * step + 4.3), kQuarter, 0.85, false);
            prop(b, kind, at(k * step - 4.3, d), 0, 0.85, false);
        }
}

// The nearest spot where a container stands in no house, bus or car.
Vec3 City::beside_others(Vec3 p, double yaw) const {
    constexpr double kStep = 1.5, kFarthest = 15;                       // [m]
    constexpr float kBus = 7.5f, kCar = 5, kLong = 3.3f, kWide = 1.5f;  // [m]; half of its sides, with room
    // Measures to the middles of buses and covers, then tests fifteen points, three across and
    // five along, of the turned rectangle against the footprints of what is built.
    auto is_free = [&](Vec3 q) {
        for (Vec3 bus : buses)
            if (flat_distance(q, bus) < kBus) return false;
        for (Vec3 other : covers)
            if (flat_distance(q, other) < kCar) return false;
        for (float x : {-kWide, 0.0f, kWide})
            for (float z : {-kLong, -kLong / 2, 0.0f, kLong / 2, kLong})
                if (b.in_footprint(place_in(q, yaw, Vec3(x, 0, z)))) return false;
        return true;
    };
    // Searches in rings 1.5 m apart, in eight directions, so the first hit lies on the nearest
    // ring that has one. When nothing is free up to 15 m, p itself comes back.
    for (double away = 0; away <= kFarthest; away += kStep)
        for (int k = 0; k < 8; ++k)
            if (const Vec3 q = p + from_yaw_front(float(k * kTurn / 8)) * float(away); is_free(q)) return q;
    return p;
}

// Must follow scatter_cover and stand_lamps_and_buses: the search for the containers' spots reads
// covers and the footprints.
void City::burn() {
    auto anywhere = [&] {
        const double x = real(-half, half);
        const double z = real(-half, half);
        return at(x, z);
    };
    for (int i = 0; i < 8; ++i) {
        const Vec3 p = anywhere();
        const double radius = real(1.5, 3.2);
        b.visual_cylinder(p + Vec3(0, 0.03, 0), radius, 0.06, {0.08f, 0.07f, 0.06f}, Vec3(0), P::DIRT, 14);
    }
    for (int i = 0; i < 4; ++i) {
        const Vec3 p = anywhere();
        const double yaw = b.rng.real() * kTurn;
        // The search and the container need the same yaw, or the rectangle tested wouldn't be the
        // one that is filled.
        container(b, beside_others(p, yaw), yaw);
    }
}

// Its paving reaches out of the circle that trees keep clear of.
void City::keep_corners_bare() {
    constexpr float kCell = 2;  // [m] half of it
    // Lays squares of 4 m over the city and marks those whose middle lies more than r - 3 from the
    // center. With r = 100 the one at (-93, -93) is 131 m away and marked; the one at (-93, -1)
    // isn't.
    for (double x = -half + kCell; x < half; x += 2 * kCell)
        for (double z = -half + kCell; z < half; z += 2 * kCell)
            if (x * x + z * z > (r - 3) * (r - 3))
                b._mark_footprint(at(x, z), Mat3(1), Vec3(-kCell, 0, -kCell), Vec3(kCell, 0, kCell));
}

}  // namespace

// Walks the nine blocks, then dresses the streets. Marking the corners comes last, after the steps
// that ask in_footprint whether a spot is taken.
void Places::_grid_city(Vec3 c, double r, double ruin) {
    City city{b, c, r, ruin};
    city.lay_streets();
    for (int bx = -1; bx <= 1; ++bx)
        for (int bz = -1; bz <= 1; ++bz) {
            const Vec3 place = city.at(bx * city.step, bz * city.step);
            const double yaw = _face_yaw(bx, bz);
            if (bx == 0 && bz == 0) {
                _praca(place, city.block, ruin);
                // The plaza adds no roof, so no rope starts or ends in the middle block.
                continue;
            }
            // With a drawn coast the four corner blocks count; without one just the two where bx
            // and bz differ, (-1, 1) and (1, -1).
            const bool corner = bx != 0 && bz != 0 && (m.drawn_coast || bx != bz);
            if (!city.ruined() && m.size_mult > 2.5 && corner) {
                const double side = std::min(city.block - 4, 16.0);
                const int storeys = b.rng.whole(9, 13);
                const Vec3 size(side, FLOOR(storeys), side);
                // Nothing hangs on its walls, since glass stands before them.
                const BuildingResult tower =
                    building(b, place, size, {0.55f, 0.58f, 0.62f}, yaw, P::CONCRETE,
                             {.plain = true, .pitched = false, .ladder = false, .moveis_ate = storeys});
                _glass_facade(place, size, yaw);
                // Towers join the list as well, so ropes may lead down from them to neighbouring
                // houses.
                city.roofs.push_back({bx, bz, place, tower.roof_y, side / 2});
                continue;
            }
            const bool tall = !city.ruined() && m.drawn_coast;
            // Drawn even when tall already decides for one house.
            const bool one = b.rng.real() < 0.45;
            if (one || tall)
                city.one_house(place, yaw, bx, bz, tall);
            else
                city.two_houses(place, yaw, bx, bz);
        }
    if (!city.ruined()) city.string_ropes();
    city.scatter_cover();
    city.scatter_small_things();
    city.stand_lamps_and_buses();
    if (city.ruined()) city.burn();
    city.keep_corners_bare();
}

// The fountain or its ruined basin stands in the middle, with trees, benches and bins on the
// diagonals. For a size of 54 the trees stand about 12 m out along x and z, and the two phone
// boxes beyond them at 22.7 m, on opposite corners.
void Places::_praca(Vec3 c, double size, double ruin) {
    const bool ruined = ruin > 0;
    b.plane(c, Vec2(size), Map::STONE.lightened(0.15f).darkened(float(0.3 * ruin)), 0, 0.035, P::LAJE);
    if (ruined) {
        b.cylinder(c, 3, 0.8, Map::CONCRETE, 16);
        b.cylinder(c, 0.6, 1.4, Map::STONE, 10);
    } else {
        prop(b, "fonte_lago", c);
        for (int s : {-1, 1})
            prop(b, "cabine_tel", c + Vec3(s * size * 0.42, 0, -s * size * 0.42), s * kQuarter);
    }
    for (int corner = 0; corner < 4; ++corner) {
        const float angle = float((corner + 0.5) * kQuarter);
        const Vec3 p = c + from_yaw_front(float(kQuarter) - angle) * float(0.32 * size);
        tree(b, p, 0.9, ruined ? "queimada" : "alta");
        // The trees stand on the diagonals, so neither coordinate equals that of the center and
        // the sign is clear.
        const float east = p.x > c.x ? 1 : -1, south = p.z > c.z ? 1 : -1;  // away from the fountain
        prop(b, "banco_madeira", p + Vec3(2 * east, 0, 0), kQuarter - angle);
        const double yaw = b.rng.real() * kTurn;
        prop(b, "lixeira", p + Vec3(0.6f * east, 0, 2 * south), yaw);
    }
}

}  // namespace game
