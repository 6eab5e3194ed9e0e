// The favela: ten terraces up a hill with a street and a row of narrow houses on each, stairs between them, a plaza, and
// the wires that hang over it all. In its frame x runs along the rows and z uphill; row k lies 2k metres up.
#include <array>
#include <map>
#include <optional>

#include "engine/base/exact.h"
#include "engine/base/text.h"
#include "game/maps/places/favela_ground.h"
#include "game/maps/places/site.h"
#include "game/worldkit/builder/cables.h"
#include "game/worldkit/builder/wall_face.h"

namespace game {
namespace {

using P = Pattern;
using Map = MapBuilder;

constexpr double kStorey = 2.9, FAV_SLAB = 13.1, kFullLength = 2 * FAV_V;  // [m]
// Read for the stairs, the gaps in the parapet and the spaces between houses, so that a changed
// number moves the three together. The numbers must ascend, since the parapet is built from gap to
// gap.
constexpr double FAV_STAIRS[] = {-60, -20, 20, 60}, kGap = 3;              // [m] along a row; in its parapet
constexpr double FAV_POLES[] = {-75, -40, -5, 30, 65};                     // [m] along a row
constexpr Vec2 FAV_HOUSE{5.6f, 8};                                         // [m] of those outside
constexpr Vec2 FAV_FORA[] = {
    {-575, -16}, {-546, -18}, {-518, -23}, {-466, -16}};  // where these are, in the world
constexpr int FAV_PLAZA_ROW = 3;
constexpr double kPlazaHalf = 13;  // [m] of its row without houses
constexpr double kLean = 0.09;     // [rad] that a house stands askew in its row

// Its text may have one line break at most, as longest_line measures two lines.
struct ShopSign {
    const char* text;
    Color board;
};
constexpr ShopSign FAV_SIGNS[] = {{"LAN HOUSE\nR$ 2,00 a hora", {0.95f, 0.75f, 0.1f}},
                                  {"BAR DO ZÉ", {0.8f, 0.15f, 0.12f}},
                                  {"MERCADINHO\nSAO JORGE", {0.15f, 0.45f, 0.8f}},
                                  {"ACAI", {0.45f, 0.15f, 0.55f}},
                                  {"CABELEIREIRO", {0.9f, 0.4f, 0.6f}},
                                  {"BORRACHARIA", {0.95f, 0.85f, 0.2f}},
                                  {"ADEGA", {0.1f, 0.55f, 0.3f}}};
constexpr std::string_view FAV_TAGS[] = {
    "PAZ",       "FÉ EM DEUS", "VOCÊ NÃO ESTÁ SOZINHO", "AMOR DE MAE", "JP", "RZ",
    "VIDA LOKA", "NAO PARE",   "PROIBIDO JOGAR LIXO",   "PLAXENTOR"};
constexpr Color kBlackPaint{0.08f, 0.08f, 0.08f}, kWire{0.04f, 0.04f, 0.04f};

// roof is the height above the house's own floor, in its frame, not above the sea.
struct Hanging {  // a house that wires reach
    Site in;
    double width, depth, roof;
};

// Gathers what the wires need while the rows are built: row_of_houses fills houses and
// row_of_poles fills poles. _favela_wires reads both at the end and collects the tubes in
// wires_near. It is built from s alone, and s must stay the first field because b is taken from
// it.
struct Favela {
    Site s;  // its level is the sea's, so that heights are absolute
    MapBuilder& b = s.b;
    std::vector<Hanging> houses = {};
    std::map<std::pair<int, int>, Vec3> poles = {};          // by row and number: where wires are tied
    std::map<std::pair<int, int>, MapMesh> wires_near = {};  // by cells

    double real(double from, double to) { return b.rng.real(from, to); }
    int pick(size_t count) { return int(b.rng.u32() % uint32_t(count)); }
    // Tells whether there is a model of that name, by its box. Some draws are made behind this
    // test, so which models exist also changes the random numbers that follow.
    bool has(std::string_view thing) const { return !b.prop_box(thing).empty(); }

    void floor(int row);
    void wall_below(int row);
    void _favela_stair(const Site& foot, double width, double height, double run);
    void row_of_houses(int row);
    void _favela_largo(const Site& in);
    void row_of_poles(int row);

    Hanging _favela_house(const Site& in, double width, double depth, double away);
    void plaster(const Site& in, const WallFace& face, double width, double height);
    void on_the_roof(const Site& roof, double width, double depth, int floors);
    void on_the_front(const Site& in, const WallFace& face, double width, double front);

    void _favela_wires();
    std::optional<Vec3> pole_for(const Hanging& house, Vec3 target) const;
    void _wire(const Cable& wire);
    void _wall_text(std::string text, const Site& at, double size, Color color, float outline = 0);
};

// --- terraces ----------------------------------------------------------------------------------------------

double front_of(int row) { return -FAV_U + FAV_ROW * row; }
double level_of(int row) { return FAV_STEP * row; }

void Favela::floor(int row) {
    // The slab is 0.6 m thick and its upper side lies at the row's level.
    s.box(Vec3(0, level_of(row) - 0.3, front_of(row) + FAV_SLAB / 2), Vec3(kFullLength, 0.6, FAV_SLAB),
          Map::CONCRETE.darkened(0.2f), P::CONCRETE);
}

// Closes the step from the row below to this one, so it needs a row below and isn't called for row
// 0.
void Favela::wall_below(int row) {
    const double u = front_of(row), y = level_of(row), lower = y - FAV_STEP;
    const Color dark = Map::CONCRETE.darkened(0.3f);
    // Reaches 0.6 m under the lower level, as deep as the slab there. For row 1 that is from -0.6
    // to 2, with its middle at 0.7.
    s.box(Vec3(0, (lower - 0.6 + y) / 2, u - 0.25), Vec3(kFullLength, FAV_STEP + 0.6, 0.5), dark);
    double from = -FAV_V;
    // One round more than there are stairs: a piece ends 1.5 m before a stair and the next begins
    // 1.5 m after it, and the last one runs to the end of the row. The first gap is from -61.5 to
    // -58.5.
    for (size_t i = 0; i <= std::size(FAV_STAIRS); ++i) {
        const double to = i < std::size(FAV_STAIRS) ? FAV_STAIRS[i] - kGap / 2 : FAV_V;
        s.box(Vec3((from + to) / 2, y + 0.45, u - 0.25), Vec3(to - from, 0.9, 0.3), {0.55f, 0.53f, 0.5f},
              P::PLASTER);
        from = to + kGap;
    }
    // Begins on the lower terrace 5.1 m before the edge and runs 4.6 m, so it ends at the front of
    // the wall, 0.5 m before the edge.
    for (double stair : FAV_STAIRS) _favela_stair(s.within(Vec3(stair, lower, u - 5.1)), 2.6, FAV_STEP, 4.6);
    // Fills from the bottom of the lower slab's level up to the underside of this one's: for row 1
    // from -0.6 to 1.4.
    s.box(Vec3(0, lower + 0.4, u + 3.6), Vec3(kFullLength, 2, 7.2), dark);  // no cave under the floor
    for (int i = 0; i < 3; ++i) {
        const double v = real(-0.9 * FAV_V, 0.9 * FAV_V);
        const int tag = pick(std::size(FAV_TAGS));
        // 3 cm in front of the wall, and turned by half so that it is read from the lower street.
        _wall_text(std::string(FAV_TAGS[tag]), s.within(Vec3(v, lower + 1.5, u - 0.53), kPi), 0.34,
                   i == 1 ? Color{0.9f, 0.9f, 0.85f} : kBlackPaint);
    }
}

// Up along +z. One walks on a slope under the steps.
void Favela::_favela_stair(const Site& foot, double width, double height, double run) {
    // A height of 2 m gives 8 steps of 0.25 m. The height must be at least 0.24 m, or there would
    // be no step and the next line would divide by zero.
    const int steps = trunc_i(height / 0.24);
    const double rise = height / steps, length = exact::hypot(run, height);
    const float pitch = -float(exact::atan2(height, run));
    // A step is a block from the ground up to its tread, so the stair is closed from the side; the
    // extra 2 cm make neighbours overlap.
    for (int i = 0; i < steps; ++i)
        foot.seen(Vec3(0, (i + 1) * rise / 2, run * (i + 0.5) / steps),
                  Vec3(width, (i + 1) * rise, run / steps + 0.02), Map::CONCRETE.lightened(0.05f));
    foot.unseen(Vec3(0, height / 2 + 0.1, run / 2), Vec3(width, 0.2, length), P::CONCRETE, {pitch, 0, 0});
    constexpr Color iron{0.12f, 0.12f, 0.13f};
    for (double x : {-width / 2 - 0.04, width / 2 + 0.04}) {
        foot.seen(Vec3(x, height / 2 + 0.95, run / 2), Vec3(0.05, 0.05, length), iron, P::METAL,
                  {pitch, 0, 0});
        for (double t : {0.0, 0.5, 1.0})
            foot.seen(Vec3(x, height * t + 0.5, run * t), {0.05f, 1, 0.05f}, iron, P::METAL);
    }
}

// The far side is treated as a straight line: at depth z it lies at side + lean * (z - middle),
// which is close enough for such small angles.
struct Neighbour {  // the last house of a row: its far side, which leans about its middle
    double side, middle, half_depth, lean;
};

// Two houses that lean toward each other would meet at a corner, and windows look into a wall.
double lean_beside(const Neighbour& last, double side, double middle, double half_depth, double wished) {
    constexpr double kApart = 0.45;  // [m]
    // Starts from the leans allowed and narrows them at both ends of the depth the two houses
    // share. The sides are straight, so if they keep 0.45 m apart at these ends, they do in
    // between.
    double least = -kLean, most = kLean;
    for (double z : {std::max(last.middle - last.half_depth, middle - half_depth),
                     std::min(last.middle + last.half_depth, middle + half_depth)}) {
        // How far the near side must move at this depth. Example: the last house has side 0,
        // middle 0, half_depth 4 and lean 0.09, the new one side 0.6 and the same middle and
        // depth. At z = 4 this is 0.21, so least becomes 0.0525, and a wish of -0.05 is raised to
        // that.
        const double needed = last.side + last.lean * (z - last.middle) + kApart - side;
        // Dividing by a negative distance turns the inequality round, so behind the middle one
        // gets a lower limit and before it an upper one. At the middle itself the lean changes
        // nothing, and no division happens.
        if (z > middle)
            least = std::max(least, needed / (z - middle));
        else if (z < middle)
            most = std::min(most, needed / (z - middle));
    }
    // If no lean suits both ends, the house stands parallel to its neighbour.
    return least < most ? std::clamp(wished, least, most) : last.lean;
}

// Walks along the row with v and tries a house of random size at each stop. A stop where none may
// stand still moves v on by the width drawn and a gap.
void Favela::row_of_houses(int row) {
    constexpr double kRoom = FAV_ROW - FAV_STREET - 0.5;  // [m] behind the street
    const double u = front_of(row), y = level_of(row);
    std::optional<Neighbour> last;
    for (double v = -FAV_V + 1; v < FAV_V - 5;) {
        const double width = real(4.4, 6.6);
        const double depth = real(6.5, 9.5);
        const double middle = v + width / 2;
        bool free = v + width < FAV_V - 5;
        // Leaves 1.4 m on either side of a stair's middle, enough for its width of 2.6 m.
        for (double stair : FAV_STAIRS) free = free && std::abs(middle - stair) >= width / 2 + 1.4;
        if (row == FAV_PLAZA_ROW && std::abs(middle) < kPlazaHalf) free = false;
        // The chance is drawn just for spots that are free. About one in seventeen stays empty and
        // gets a washing line.
        if (free && b.rng.real() > 0.06) {
            // Sets the house back at random within kRoom, which must therefore be at least the
            // greatest depth.
            const double back = real(0, kRoom - depth);
            const double z = u + FAV_STREET + back + depth / 2;
            double lean = real(-kLean, kLean);
            if (last) lean = lean_beside(*last, v, z, depth / 2, lean);
            // Half a turn makes the front look downhill onto the street. The last argument grows
            // from 0 at the middle of the row toward 1 at its ends, where houses are lower.
            houses.push_back(_favela_house(s.within(Vec3(middle, y, z), kTurn / 2 + lean), width, depth,
                                           std::abs(middle) / FAV_V));
            last = {v + width, z, depth / 2, lean};
        } else {
            // After an empty spot the next house has no neighbour to mind and may lean as drawn.
            last.reset();
            if (free)
                s.decor(trunc_i(std::abs(middle)) % 2 ? "varal_b" : "varal_a",
                        Vec3(middle, y, u + FAV_STREET + kRoom / 2));
        }
        v += width + real(0.5, 1.4);
    }
}

// The caller turns this frame by a quarter, so its long side, z, lies along the row.
void Favela::_favela_largo(const Site& in) {
    in.plane(Vec3(0), {FAV_HOUSE.y + 1, 24}, Map::CONCRETE.darkened(0.3f), 0.03);
    constexpr float kApart = 2.6f;  // [m]
    std::vector<Vec3> tables;
    for (int i = 0; i < 5; ++i) {
        const double x = real(-3, 3);
        const double z = real(-10, 10);
        const double turn = has("mesa_redonda") ? b.rng.real() * kTurn : 0;
        const Site table = in.within(Vec3(x, 0, z));
        // A table within 2.6 m of an earlier one is dropped with its chairs, so there are one to
        // five.
        if (std::ranges::any_of(tables, [&](Vec3 it) { return glm::distance(it, table.center) < kApart; }))
            continue;
        tables.push_back(table.center);
        if (has("mesa_redonda")) table.prop("mesa_redonda", Vec3(0), turn);
        if (!has("cadeira_plastico")) continue;
        // Two chairs on opposite sides, each turned toward the table. Using i as the angle gives
        // every table another direction without a draw.
        for (double angle : {double(i), i + kTurn / 2}) {
            const Vec3 away = from_yaw_front(float(kTurn / 4 - angle));
            table.decor("cadeira_plastico", away * 0.95f, yaw_front(-away));
        }
    }
    in.decor("street_light", {-4, 0, 0});
}

void Favela::row_of_poles(int row) {
    for (int i = 0; i < int(std::size(FAV_POLES)); ++i) {
        const Site foot = s.within(Vec3(FAV_POLES[i], level_of(row), front_of(row) + 0.9));
        if (i % 2) {
            foot.decor("poste_madeira", Vec3(0), kTurn / 2, 0.85);
            // Gives the wooden post a plain body 8 m high, the height of the cylinder used for the
            // even ones.
            foot.unseen({0, 4, 0}, {0.26f, 8, 0.26f});
        } else {
            foot.cylinder(Vec3(0), 0.13, 8, {0.5f, 0.48f, 0.44f}, 6);
            // Adding the row to the number shifts the pattern from row to row, so these extras
            // don't line up uphill.
            if ((row + i) % 3 == 0)
                foot.seen_cylinder({0.35f, 6.6f, 0}, 0.25, 0.7, {0.35f, 0.37f, 0.36f}, P::METAL, 8);
            if ((row + i) % 4 == 0) foot.lamp({0, 7.2f, 0}, "poste");
        }
        // The same height for both kinds of post, so _favela_wires needn't tell them apart.
        poles[{row, i}] = foot({0, 7.6f, 0});
    }
}

// --- a house -----------------------------------------------------------------------------------------------

Hanging Favela::_favela_house(const Site& at, double width, double depth, double away) {
    // In the middle of a row this gives 1.15 to 4.83, so one to four floors after rounding and
    // clamping; at the very end 0.65 to 2.73, so one to three.
    const double tall = real(1, 4.2) * (1.15 - 0.5 * away);  // lower toward the ends of a row
    const int floors = std::clamp(round_i(tall), 1, 4);
    // The front lies 2 cm before the wall, so that flat things put there don't coincide with it.
    const double height = kStorey * floors, front = depth / 2 + 0.02;

    // One draw picks the kind: 35 in 100 are bare brick, 50 grey plaster and 15 painted. Plaster
    // patches are added later to brick ones.
    const double kind = b.rng.real();
    const bool brick = kind < 0.35;
    Color color;
    if (brick) {
        const float blend = 0.4f * float(b.rng.real());
        const float darker = float(real(0.05, 0.3));
        constexpr Color clay{0.6f, 0.32f, 0.22f};
        color = Color{lerp(Map::BRICK.r, clay.r, blend), lerp(Map::BRICK.g, clay.g, blend),
                      lerp(Map::BRICK.b, clay.b, blend)}
                    .darkened(darker);
    } else if (kind < 0.85) {
        color = Color{0.58f, 0.56f, 0.52f}.darkened(0.2f * float(b.rng.real()));
    } else {
        constexpr Color paints[] = {
            {0.72f, 0.55f, 0.55f}, {0.75f, 0.7f, 0.5f}, {0.55f, 0.65f, 0.7f}, {0.6f, 0.7f, 0.55f}};
        color = paints[pick(4)].darkened(0.15f);
    }
    const Site in = at.house(Vec3(0), Vec3(width, height, depth), color, 0, brick ? P::BRICK : P::PLASTER,
                             {.favela = true, .pitched = false, .ladder = false, .doors = 1})
                        .in;
    // Knows the wall's door and its free stretches. What is fixed to the front asks it for room,
    // and is left out when free returns nothing.
    const WallFace face(b, {from_yaw(float(in.yaw)), in.at(0, 0, depth / 2)}, width);
    const Site roof = in.within(Vec3(0, height, 0));
    roof.seen({0, 0.05f, 0}, Vec3(width - 0.15, 0.06, depth - 0.15),
              Color{0.6f, 0.6f, 0.58f}.darkened(0.2f * float(b.rng.real())));
    if (brick) plaster(in.within(Vec3(0, 0, front)), face, width, height);
    if (b.rng.real() < 0.45)
        in.seen(Vec3(face.door() ? face.door()->x : 0, 2.55, front + 0.5), {2.2f, 0.04f, 1},
                {0.55f, 0.55f, 0.52f}, P::METAL, {0.3f, 0, 0});
    // The device hangs at 4.8 m, which is on the second storey, hence the need for more than one
    // floor.
    if (floors > 1 && b.rng.real() < 0.5 && has("ar_condicionado")) {
        const double x = real(-0.3, 0.3) * width;
        constexpr double kHalf = 0.3, kHigh = 0.4;  // [m]
        // fits may shift x, so that the device's whole width stays within the free stretch.
        if (const auto wall = face.free(x, 4.8, 4.8 + kHigh, 2 * kHalf))
            in.decor("ar_condicionado", Vec3(wall->fits(x, kHalf), 4.8, front + 0.1), 0, 0.6);
    }
    on_the_roof(roof, width, depth, floors);
    on_the_front(in, face, width, front);
    if (b.rng.real() < 0.3 && has("saco_lixo")) {
        const double x = real(-0.35, 0.35) * width;
        in.decor("saco_lixo", Vec3(x, 0, front + 0.5), b.rng.real() * kTurn);
    }
    return {in, width, depth, height};
}

// Where bricks were covered once.
void Favela::plaster(const Site& in, const WallFace& face, double width, double height) {
    constexpr double kLeast = 0.5;  // [m]
    const int patches = b.rng.whole(1, 3);
    for (int i = 0; i < patches; ++i) {
        const double side = b.rng.real() < 0.5 ? -1 : 1;
        const double wide = real(0.8, 1.8);
        const double high = real(0.8, 2.2);
        // Keeps a patch's inner edge 0.75 m from the middle of the front.
        const double nearest = 0.75 + wide / 2;
        // In a narrow house the outer limit would fall below nearest: with a width of 4.4 and a
        // patch of 1.8 it is 1.05 against 1.65. The second value, here 1.7, keeps the range in
        // order.
        const double x = side * real(nearest, std::max(width / 2 - 0.25 - wide / 2, 0.8 + wide / 2));
        const double low = real(0.3, height - high - 0.2);
        const float shade = 0.25f * float(b.rng.real());
        // Asked after the draws, so a patch without room doesn't shift those that follow.
        const auto wall = face.free(x, low, low + high, kLeast);
        if (!wall) continue;
        // Where the free stretch is narrower than the patch, the patch shrinks to it.
        const double half = std::min(wide, wall->to - wall->from) / 2;
        in.seen(Vec3(wall->fits(x, half), low + high / 2, 0.015), Vec3(2 * half, high, 0.03),
                Color{0.55f, 0.53f, 0.5f}.darkened(shade));
    }
}

void Favela::on_the_roof(const Site& roof, double width, double depth, int floors) {
    if (b.rng.real() < 0.8) {
        // Beside the well of the stairs one still gets past it.
        // [m], the last two from the edges.
        constexpr double kHalf = 0.53, kWay = 1.3, kRail = 1.84, kParapet = 0.24;
        // The inner limit keeps a way of 1.3 m beside the stairs' rail, the outer one keeps the
        // tank inside the parapet. The outer one is applied last and wins: at a width of 4.4 they
        // are 1.47 and 1.43, so the tank stands at 1.43 and the way is 4 cm narrower.
        const double x = std::min(std::max(real(-0.25, 0.25) * width, kRail - width / 2 + kWay + kHalf),
                                  width / 2 - kParapet - kHalf);
        const double turn = b.rng.real() * kTurn;
        const Vec3 tank(x, 0, -0.25 * depth);
        roof.decor("caixa_azul", tank, turn);
        roof.unseen(tank + Vec3(0, 0.47, 0), {1.05f, 0.95f, 1.05f});
    }
    constexpr Color rust{0.32f, 0.18f, 0.1f};
    // Steel for a storey that was never built.
    auto rods = [&](double edge, double lean, double middle, double height, double apart, bool columns) {
        for (double sx : {-1.0, 1.0})
            for (double sz : {-1.0, 1.0}) {
                // The middle of a corner's column, half of edge inside both walls.
                const Vec3 corner(sx * (width - edge) / 2, 0, sz * (depth - edge) / 2);
                if (columns) roof.box(corner + Vec3(0, 1.4, 0), {0.3f, 2.8f, 0.3f}, Map::CONCRETE);
                for (int i = -1; i <= 1; ++i) {
                    const float x = float(real(-lean, lean));
                    const float z = float(real(-lean, lean));
                    roof.seen_cylinder(corner + Vec3(i * apart, middle, 0), 0.008, height, rust, P::by_color,
                                       4, {x, 0, z});
                }
            }
    };
    // Columns are 2.8 m high and their rods span about 2.8 to 3.6 m, so they stick out of the top.
    // Houses of four floors, the most there are, don't get them but may still get the lower rods.
    if (b.rng.real() < 0.3 && floors < 4)
        rods(0.4, 0.1, 3.2, 0.8, 0.08, true);
    else if (b.rng.real() < 0.6)
        rods(0.3, 0.15, 1.25, 0.7, 0.06, false);
    if (b.rng.real() >= 0.3) return;
    constexpr Color clothes[] = {
        {0.85f, 0.85f, 0.82f}, {0.2f, 0.3f, 0.55f}, {0.75f, 0.2f, 0.2f}, {0.9f, 0.75f, 0.2f}};
    roof.seen(Vec3(0, 1.7, 0.2 * depth), Vec3(0.8 * width, 0.015, 0.015), kWire);
    for (double side : {-0.4, 0.4})
        roof.seen(Vec3(side * width, 0.88, 0.2 * depth), {0.05f, 1.76f, 0.05f}, rust, P::METAL);
    // The four pieces hang at 15, 37, 59 and 81 hundredths of the way between the posts. Their
    // colours follow from the number of floors and need no draw.
    for (int i = 0; i < 4; ++i)
        roof.seen(Vec3(lerp(-0.4, 0.4, 0.15 + 0.22 * i) * width, 1.7 - 0.33, 0.2 * depth),
                  {0.45f, 0.55f, 0.02f}, clothes[(floors + i) % 4]);
}

// After half of its words, when there are more than two.
std::string two_lines(std::string_view text) {
    std::string broken(text);
    const auto words = std::ranges::count(text, ' ') + 1;
    if (words <= 2) return broken;
    // Finds the space after half of the words, rounded down, and puts the break in its place. Four
    // words split after the second; three, as in FÉ EM DEUS, after the first. This counts on
    // single spaces between words.
    size_t end = 0;
    for (int i = 0; i < words / 2; ++i) end = text.find(' ', end + 1);
    broken[end] = '\n';
    return broken;
}

size_t longest_line(std::string_view text) {  // in letters
    // Without a break find returns npos, and the cut becomes the text's length. The second part
    // must then start at the length too, since substr throws beyond it; it is empty and counts 0.
    // Callers divide by the result, so the text must not be empty.
    const size_t cut = std::min(text.find('\n'), text.size());
    return std::max(letters(text.substr(0, cut)), letters(text.substr(std::min(cut + 1, text.size()))));
}

void Favela::on_the_front(const Site& in, const WallFace& face, double width, double front) {
    // One draw decides: below 0.14 a shop sign, up to 0.5 a painted text, else nothing.
    const double what = b.rng.real(), door = face.door() ? face.door()->x : 0;
    if (what < 0.14) {
        const ShopSign& sign = FAV_SIGNS[pick(std::size(FAV_SIGNS))];
        in.seen(Vec3(door, 2.75, front + 0.06), {2.4f, 0.7f, 0.06f}, sign.board, P::PAINT);
        const std::string_view text = sign.text;  // all of it stays on the board
        // The size is the smaller of a fixed height and what the longest line allows. BORRACHARIA
        // with 11 letters gets 0.34 instead of 0.42, while ACAI keeps 0.42.
        const double high = std::ranges::count(text, '\n') > 0 ? 0.3 : 0.42,
                     wide = 3.7 / double(longest_line(text));
        // The board is 6 cm thick, so 4.5 cm from its middle puts the letters 1.5 cm before its
        // face.
        return _wall_text(std::string(text), in.within(Vec3(door, 2.75, front + 0.06 + 0.045)),
                          std::min(high, wide), {1, 1, 1}, 8);
    }
    if (what >= 0.5) return;
    const std::string text = two_lines(FAV_TAGS[pick(std::size(FAV_TAGS))]);
    const double side = b.rng.real() < 0.5 ? -1 : 1;
    const Color color = b.rng.real() < 0.6 ? kBlackPaint : Color{0.9f, 0.9f, 0.88f};
    // Short texts stop at 0.5 and long ones shrink: a longest line of 10 letters gives 0.26.
    const double size = std::clamp(2.6 / double(longest_line(text)), 0.16, 0.5);
    const double high = real(1, 1.8);
    const double turn = real(-0.02, 0.02);
    constexpr double kWide = 0.6, kLeast = 0.7;  // of a letter's size; [m]
    const double wide = kWide * size * double(longest_line(text)), x = side * (width / 2 - 0.95);
    // Accepts a stretch narrower than the text, down to 0.7 m, since the text can be made smaller
    // to fit.
    const auto wall = face.free(x, high - size, high + size, std::min(wide, kLeast));
    if (!wall) return;
    // Ten letters of 0.26 are 1.56 m wide; on a stretch of 1 m the share is 0.64, and the letters
    // become 0.17.
    const double share = std::min((wall->to - wall->from) / wide, 1.0);
    _wall_text(text, in.within(Vec3(wall->fits(x, share * wide / 2), high, front + 0.04), turn), share * size,
               color);
}

void Favela::_wall_text(std::string text, const Site& at, double size, Color color, float outline) {
    // The reference holds until texts grows again, so the fields are set before anything else is
    // added.
    MapText& it = b.texts.emplace_back();
    it.text = std::move(text);
    it.at = at.center;
    it.basis = from_yaw(float(at.yaw));
    // Scaled by the font's size, so that size is in metres whatever font_size is.
    it.pixel_size = float(size / it.font_size);
    it.color = color;
    it.outline = outline;
    it.painted = it.lit = true;
    it.until = 70;
}

// --- wires -------------------------------------------------------------------------------------------------

void Favela::_favela_wires() {
    // Joins a pole to the one with the same number a row up and to the next in its row. Looking in
    // these two directions gives every pair once, and the map's order keeps the draws in a fixed
    // order.
    for (const auto& [key, anchor] : poles)
        for (IVec2 next : {IVec2(1, 0), IVec2(0, 1)}) {
            const auto other = poles.find({key.first + next.x, key.second + next.y});
            if (other == poles.end()) continue;
            const int count = b.rng.whole(4, 8);
            for (int i = 0; i < count; ++i) {
                const double aside = real(-0.1, 0.1);
                const double sag = real(0.5, 1.4);
                _wire(
                    {anchor + Vec3(0, -0.12 * i, aside), other->second + Vec3(0, -0.15 * i, 0), float(sag)});
            }
        }
    for (const Hanging& house : houses) {
        const double x = real(-0.4, 0.4) * house.width;
        // Just before the front wall and 0.3 m under the roof, but at most 5.5 m up: a house of
        // one floor is reached at 2.6 m.
        const Vec3 target = house.in.at(x, std::min(house.roof - 0.3, 5.5), house.depth / 2 + 0.05);
        const std::optional<Vec3> anchor = pole_for(house, target);
        if (!anchor) continue;
        const int count = b.rng.whole(2, 4);
        for (int i = 0; i < count; ++i)
            _wire(
                {*anchor + Vec3(0, -0.3 - 0.1 * i, 0), target + Vec3(0.1 * i, 0, 0), float(real(0.3, 0.9))});
    }
    // Runs after the last wire, since the meshes are moved away here. One part per cell lets
    // distant wires disappear by area instead of all together.
    const int material = b.material_of(kWire, P::PLAIN);
    for (auto& [cell, mesh] : wires_near) {
        b.meshes.push_back(std::move(mesh));
        // The part refers to its mesh by index, so the mesh must be pushed first.
        MapPart& part = b._add_part(MapForm::mesh(int(b.meshes.size()) - 1), {}, material);
        part.shadow = false;
        part.until = 150;
    }
}

// The nearest from which a wire gets there past all houses.
std::optional<Vec3> Favela::pole_for(const Hanging& house, Vec3 target) const {
    constexpr float kReach = 14, kSag = 0.6f;  // [m]
    std::optional<Vec3> best;
    float least = kReach;
    for (const auto& [key, pole] : poles) {
        const float away = flat_distance(pole, house.in.center);
        // The distance is compared first, so the costlier test is made just for poles that would
        // beat the best so far. It uses one middling sag; _wire tests the real wire again and may
        // still drop it.
        if (away <= least && !runs_through_a_house(b, {pole, target, kSag})) least = away, best = pole;
    }
    return best;
}

// A thin square tube that hangs through, as a part of the mesh of its surroundings.
void Favela::_wire(const Cable& wire) {
    constexpr float kCell = 64, kHalf = 0.011f;  // [m]
    constexpr int kPieces = 5;
    // Sees the houses built by now, so wires must come after the last row. A wire that would cross
    // one is left out whole.
    if (runs_through_a_house(b, wire)) return;
    const Vec3 middle = (wire.from + wire.to) * 0.5f;
    // Filed by its middle. Rounding down, not toward zero, keeps the cells equal on both sides of
    // the origin: x = -10 falls in cell -1 and x = 10 in cell 0.
    MapMesh& mesh = wires_near[{floor_i(middle.x / kCell), floor_i(middle.z / kCell)}];
    const Mat3 across = looking_along(wire.to - wire.from);
    constexpr Vec2 corners[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
    // The mesh may hold other wires already, so this wire's indices must start after their points.
    const uint32_t first = uint32_t(mesh.positions.size());
    // Six rings of four points make 24 points. The rings share one orientation, taken from the
    // straight line between the ends, and just their middles follow the sag.
    for (int i = 0; i <= kPieces; ++i) {
        const float t = float(i) / kPieces;
        const Vec3 p = wire.at(t);
        for (Vec2 corner : corners) {
            const Vec3 out = across * Vec3(corner, 0);
            mesh.positions.push_back(p + out * kHalf);
            mesh.normals.push_back(normalise(out));
            mesh.uv.push_back({t, 0});
        }
    }
    for (uint32_t ring = 0; ring < kPieces; ++ring)
        for (uint32_t side = 0; side < 4; ++side) {
            // The remainder closes the ring: side 3 is joined to side 0. Two triangles per side
            // and piece make 120 indices; the ends stay open.
            const uint32_t p = first + 4 * ring + side, q = first + 4 * ring + (side + 1) % 4;
            mesh.indices.insert(mesh.indices.end(), {p, q, p + 4, q, q + 4, p + 4});
        }
}

}  // namespace

// Builds from the lowest row up. The height of c is dropped by flat, as the rows' levels count
// from the sea.
void Places::favela(Vec3 c, double) {
    Favela it{Site(*this, flat(c), 0, true)};
    for (int row = 0; row < FAV_ROWS; ++row) {
        it.floor(row);
        if (row > 0) it.wall_below(row);
        it.row_of_houses(row);
        if (row == FAV_PLAZA_ROW)
            it._favela_largo(it.s.within(Vec3(0, level_of(row), front_of(row) + 5), kTurn / 4));
        it.row_of_poles(row);
    }
    it._favela_wires();
    // These stand after the wires were strung and their results aren't kept, so no wire reaches
    // them. An away of 0.5 gives them one to four floors.
    _keep_rng([&] {
        const Site world(*this, Vec3(0));
        for (Vec2 p : FAV_FORA)
            it._favela_house(world.on(p.x, p.y, kTurn / 2), FAV_HOUSE.x, FAV_HOUSE.y, 0.5);
    });
}

}  // namespace game
