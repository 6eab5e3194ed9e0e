// Doors, shops, windows and balconies on the blocks that code makes.
#include <algorithm>

#include "engine/base/hash.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/worldkit/builder/props.h"

namespace game {
namespace {

using Map = MapBuilder;
using P = Pattern;

// Puts doors, shops, windows and balconies on the walls that no building model covers, and tells
// which colours and pattern a place has. _facades walks the wall cells with one generator, and
// facade decides for each open side whether it gets a door, windows or nothing. _block_type and
// the hash of the plot are the same for all cells of a building, which gives it one rhythm and
// mostly one kind of window. The counters signs_ and lit_ run across the whole map, so walls
// visited first use up the limits. Positions on a Face are given as along the wall, up, and out of
// it.
struct Zone {
    std::string_view layout;
    std::vector<std::string_view> callouts;
    std::vector<Color> colors;
    P pattern;
};
// The first zone with both the layout and the callout wins. The layout has to be compared as well,
// since names such as "A" and "Meio" occur in both.
const std::vector<Zone> ZONES = {
    {"deserto",
     {"A", "Selva", "Rampa", "Escada CT", "Varanda A"},
     {{0.82f, 0.55f, 0.38f}, {0.88f, 0.66f, 0.45f}, {0.76f, 0.5f, 0.36f}},
     P::PLASTER},
    {"deserto",
     {"B", "Mercado", "Beco", "Sacada", "Varanda B", "B Curto"},
     {{0.92f, 0.9f, 0.84f}, {0.8f, 0.87f, 0.9f}, {0.87f, 0.84f, 0.77f}},
     P::PLASTER},
    {"deserto",
     {"Meio", "Janela", "Conector", "Topo do meio", "Varanda do meio"},
     {{0.86f, 0.74f, 0.55f}, {0.8f, 0.68f, 0.5f}, {0.9f, 0.8f, 0.62f}},
     P::STONE},
    {"deserto", {"Palacio"}, {{0.92f, 0.78f, 0.7f}, {0.95f, 0.86f, 0.76f}}, P::STONE},
    {"deserto",
     {"Apartamentos", "Base T"},
     {{0.86f, 0.72f, 0.42f}, {0.8f, 0.62f, 0.38f}, {0.9f, 0.78f, 0.5f}},
     P::PLASTER},
    {"deserto", {"Base CT", "Rua do CT"}, {{0.72f, 0.78f, 0.82f}, {0.8f, 0.82f, 0.8f}}, P::PLASTER},
    {"colonia",
     {"A", "Plataforma", "A Principal", "Link", "Tubo", "Varanda A"},
     {Map::BRICK, {0.62f, 0.32f, 0.25f}, {0.55f, 0.3f, 0.24f}},
     P::BRICK},
    {"colonia",
     {"B", "B Principal", "Garagem", "B Curto", "Sala da janela", "Varanda B"},
     {{0.42f, 0.56f, 0.6f}, {0.5f, 0.6f, 0.62f}, {0.38f, 0.48f, 0.55f}},
     P::CONCRETE},
    {"colonia",
     {"Meio", "Topo do meio", "Bloco"},
     {{0.82f, 0.68f, 0.36f}, {0.74f, 0.62f, 0.4f}, {0.78f, 0.72f, 0.5f}},
     P::CONCRETE},
    {"colonia", {"Saguao T", "Base T"}, {{0.48f, 0.5f, 0.36f}, {0.56f, 0.55f, 0.42f}}, P::CONCRETE},
    {"colonia", {"Base CT"}, {{0.62f, 0.63f, 0.64f}, {0.7f, 0.7f, 0.68f}}, P::CONCRETE},
};

constexpr std::string_view kOldShops[] = {"PADARIA", "MERCEARIA", "CAFE",        "HOTEL",       "FARMACIA",
                                          "BAZAR",   "TAPETES",   "CASA DE CHA", "ESPECIARIAS", "BARBEARIA"};
constexpr std::string_view kWorkshops[] = {"OFICINA", "DEPOSITO", "GARAGEM",     "SERRALHERIA", "ARMAZEM 3",
                                           "FABRICA", "ELETRICA", "TRANSPORTES", "SOLDA"};
std::span<const std::string_view> shops_of(std::string_view layout) {
    // Any layout other than "deserto" gets the workshop names.
    if (layout == "deserto") return kOldShops;
    return kWorkshops;
}

}  // namespace

BombArena::ZoneStyle BombArena::_zone_style(Vec3 point) const {
    const BombDrawing::Callout* nearest = nullptr;
    double least = 1e18;
    for (const BombDrawing::Callout& it : l.drawing.callouts) {
        // Height is dropped, so a callout on a balcony competes by its distance on the ground.
        const Vec3 d = flat(l.cell_pos(it.cell) - point);
        const double away = glm::dot(d, d);
        if (away < least) least = away, nearest = &it;
    }
    // With no callouts, or a name that no zone lists, the result has no colours and the pattern of
    // the theme; callers must cope with the empty list.
    for (const Zone& zone : ZONES)
        if (nearest && zone.layout == l.layout_id &&
            std::ranges::find(zone.callouts, nearest->name) != zone.callouts.end())
            return {zone.colors, zone.pattern};
    return {{}, theme.pattern};
}

BombArena::Block BombArena::_block_type(IVec2 c) const {
    const Plot plot = plot_at(c);
    // In the old town the height alone decides: up to 6.7 m, up to 8.9 m, and above.
    if (old_town())
        return plot.height <= 6.7 ? Block::casa : plot.height <= 8.9 ? Block::sobrado : Block::predio;
    const IVec2 at = plot_of(c);
    // Hashes the plot and not the cell, so the whole building agrees on its kind and no generator
    // is used up.
    const int64_t hv = stable_hash(IVec2(at.x * 3 + 11, at.y * 3 + int(l.layout_id.size())));
    // Brick plots become Block::escritorio two times out of three. The others index kinds, where
    // Block::galpao stands twice and so gets half of the values; hv must not be negative there.
    if (plot.pattern == P::BRICK) return hv % 3 ? Block::escritorio : Block::deposito;
    constexpr Block kinds[] = {Block::galpao, Block::galpao, Block::deposito, Block::escritorio};
    return kinds[hv % 4];
}

void BombArena::_facades() {
    Rng rng = generator(0);
    l.each_cell([&](IVec2 c) {
        if (l.at(c) != '#' || under_model(c)) return;
        for (IVec2 d : BombLayout::NEIGHBOURS) facade(c, d, rng);
    });
}

// Wide doors and windows would stand out over a corner.
bool BombArena::wall_goes_on(IVec2 c, IVec2 d) const {
    // Swaps the axes of d to get the direction along the wall: a wall facing 0, 1 runs along 1, 0.
    // Both neighbours must be wall with neither wall nor '/' before them.
    const IVec2 along(std::abs(d.y), std::abs(d.x));
    auto wall = [&](IVec2 at) { return l.at(at) == '#' && l.at(at + d) != '#' && l.at(at + d) != '/'; };
    return wall(c + along) && wall(c - along);
}

void BombArena::facade(IVec2 c, IVec2 d, Rng& rng) {
    const char front = l.at(c + d);
    const bool indoors = front == ',';  // factory halls have doors too
    // Covered floor is served in factories only, and 'd' and '/' cells get nothing in front of
    // them.
    if (!BombLayout::is_floor(front) || (indoors && old_town()) || front == 'd' || front == '/') return;
    const Face f = face(c, d);
    const double h = plot_at(c).height;
    const Block kind = _block_type(c);
    // Shared by all cells of the plot; below it picks which slots have windows and of which kind.
    const int64_t bh = hash_of(plot_of(c));
    if (rng.real() < 0.03 && !indoors) {
        // At 0.45 of a cell from the middle the pipe runs near the cell's edge, away from a door
        // or window in its centre.
        const Vec3 pipe(0.45 * l.cell, h / 2, 0.1);
        b.visual_cylinder(f.point(pipe), 0.07, h, theme.trim.darkened(0.3f), Vec3(0), P::METAL, 8);
        note(f, pipe, Vec3(0.14, h, 0.14));
    }

    const int step = cells_of(3, 1);
    // The coordinate along the wall. Only multiples of step go on, so with a step of 2 the cells
    // 4, 6 and 8 become slots 2, 3 and 4.
    const int slot = d.y != 0 ? c.x : c.y;
    if (slot % step != 0) return;
    const int k = slot / step;
    const bool ground = l.floor_h(c + d) < 0.1;
    // Looks up to six cells ahead; three or fewer walkable ones make an alley, where doors and
    // windows are rarer.
    const bool alley = run(c + d, d, 6, [&](IVec2 at) { return l.walkable(at); }) <= 3;
    const bool roomy = wall_goes_on(c, d);

    // Indexed by the value of Block, so its order must follow that of the enumerators. A chance of
    // 0.1 in a factory alley becomes 0.1 * 0.5 * 1.8 = 0.09.
    constexpr double kDoors[] = {0.3, 0.16, 0.12, 0.1, 0.18, 0.14};  // by kind
    if (ground && rng.real() < kDoors[int(kind)] * (alley ? 0.5 : 1) * (old_town() ? 1 : 1.8)) {
        const bool trades = kind == Block::sobrado || kind == Block::predio || kind == Block::escritorio;
        const bool shop = !alley && !indoors && trades && rng.real() < 0.55;
        _door(f, kind, shop, roomy && !indoors && (old_town() || !alley), rng);
        // A door takes the whole slot, so no window is placed over it, not even on an upper floor.
        if (!shop) return;
        const Color awning = draw_from(theme.awnings, rng);
        b.visual_box(f.point({0, 2.85f, 0.55f}), {2, 0.06f, 1.1f}, awning, {0.25f, f.yaw, 0}, P::AWNING);
        // Past 24 signs a shop still has its door and awning, but no board.
        if (signs_ >= 24) return;
        ++signs_;
        const IVec2 along(std::abs(d.y), std::abs(d.x));
        // Records the cell under the sign and the one on either side of it.
        for (IVec2 before : {c + d - along, c + d, c + d + along}) before_signs_.insert({before.x, before.y});
        _shop_sign(f, 3.25, draw_from(shops_of(l.layout_id), rng));
        return;
    }
    if (indoors || (alley && rng.real() < (old_town() ? 0.85 : 0.3))) return;

    std::vector<double> rows;
    // Every second slot has windows, and the hash decides whether the even or the odd ones, so
    // neighbouring plots need not line up.
    const bool second = k % 2 == bh % 2;
    switch (kind) {
        case Block::casa:
            if (k % 3 == bh % 3) rows = {2};
            break;
        case Block::sobrado:
            if (second) rows = h > 6 ? std::vector{2.0, 5.0} : std::vector{2.0};
            break;
        case Block::predio:
            if (second) rows = h > 9 ? std::vector{5.0, 8.0} : std::vector{5.0};
            break;
        case Block::escritorio:
            if (second) rows = h > 6 ? std::vector{2.1, 5.0} : std::vector{2.1};
            break;
        case Block::galpao:
            // The upper strip needs h above 6.6 m to lie over 5 m. The lower one needs ground
            // level, h above 6 m and one of three slots in four. The strips are placed right here,
            // so rows stays empty for this kind.
            for (double y : {h - 1.6, 2.6})  // under the roof, and above the heads
                if (y > 5 || (ground && h > 6 && k % 4 != bh % 4))
                    _strip_window(f, y, l.cell * (roomy ? step : 1) - (y > 5 ? 0.25 : 0.8));
            break;
        case Block::deposito:
            if (second) rows = h > 6 ? std::vector{2.1, 5.0} : std::vector{2.1};
    }
    for (double y : rows) {
        // Keeps windows clear of the roof edge, and low ones off walls whose floor in front is
        // raised. With h = 6.1 the upper row at 5.0 is dropped, as it exceeds 4.9.
        if (y > h - 1.2 || (y < 3 && !ground)) continue;
        const Window window = _window_kind(bh, rng);
        // Once 22 windows are lit the draw is skipped too, so changing the limit alters what
        // follows in the sequence.
        const bool lit = lit_ < 22 && rng.real() < 0.07;
        lit_ += lit;
        _window2(f, y, window, lit, rng);
        // The slab lies 0.85 m under the middle of the window, just below its sill. A window with
        // a balcony gets no pot.
        if (y > 4 && (kind == Block::sobrado || kind == Block::predio) && rng.real() < 0.3) {
            _iron_balcony(f, y - 0.85);
        } else if (old_town() && rng.real() < 0.18) {
            const double along = rng.real(-0.3, 0.3);
            const double yaw = rng.real() * kTurn;
            _look("vaso_barro", f.point(Vec3(along, y - 0.62, 0.28)), yaw, 0.5);
        }
    }
    if (old_town() && rng.real() < 0.035) _climber(f, h, rng);
}

// --- windows -----------------------------------------------------------------------------------------------

BombArena::Window BombArena::_window_kind(int64_t bh, Rng& rng) const {
    constexpr Window old[] = {Window::arco, Window::cortina, Window::grade, Window::pequena, Window::fechada};
    constexpr Window works[] = {Window::caixilho, Window::suja, Window::quebrada, Window::caixilho};
    // The arrays differ in length, so one side is made a span to give both branches a common type.
    const std::span<const Window> kinds = old_town() ? std::span<const Window>(old) : works;
    const size_t count = kinds.size();
    // In the old town bh = 23 gives index 23 % 5 = 3 for the usual kind and (23 / 7 + 1) % 5 = 4
    // for the other. Seven windows in ten take the usual one, so a building looks of a piece.
    Window first = kinds[size_t(bh) % count];
    const Window second = kinds[size_t(bh / 7 + 1) % count];
    // Without this, buildings with shutters as their usual kind would look shut up as a whole.
    if (first == Window::fechada && rng.real() < 0.6) first = Window::cortina;
    return rng.real() < 0.7 ? first : second;
}

void BombArena::_window2(const Face& f, double y, Window kind, bool lit, Rng& rng) {
    constexpr Color dark{0.06f, 0.06f, 0.065f}, iron{0.1f, 0.1f, 0.1f}, steel{0.12f, 0.12f, 0.13f};
    const double w = kind == Window::pequena ? 0.7 : kind == Window::arco ? 0.95 : 1;
    const double h = kind == Window::pequena ? 0.7 : kind == Window::arco ? 1.3 : 1.35;
    // The noted area is wider and higher than the opening because frame and sill stand out from
    // it.
    note(f, Vec3(0, y, 0), Vec3(w + 0.3, h + 0.2, 0.2));
    piece(f, Vec3(0, y, 0), Vec3(w, h, 0.06), dark, P::PLAIN);
    // Its front is 4.5 cm out against 3 cm for the dark pane, so the light hides the dark.
    if (lit) _glow_pane(f.point(Vec3(0, y, 0.035)), f.size(Vec3(w - 0.1, h - 0.1, 0.02)));
    _frame(f, y - h / 2, w, h);
    piece(f, Vec3(0, y - h / 2 - 0.05, 0.08), Vec3(w + 0.3, 0.1, 0.22), theme.trim.darkened(0.1f), P::STONE);
    switch (kind) {
        case Window::arco:  // the lighter disc shows as a ring round the dark one
            // The ring is set 3 cm back but is thicker: its front lies at 2 cm and that of the
            // dark disc at 3 cm, so 0.1 m of trim shows round the edge.
            disc(f, Vec3(0, y + h / 2, -0.03), w / 2 + 0.1, 0.1, theme.trim, P::STONE);
            disc(f, Vec3(0, y + h / 2, 0), w / 2, 0.06, dark, P::PLAIN);
            break;
        case Window::cortina:
            // Hangs on one side only, from -0.5 to -0.05 of the width.
            piece(f, Vec3(-0.275 * w, y, 0.04), Vec3(0.45 * w, 0.9 * h, 0.03),
                  draw_from(SHUTTERS, rng).lightened(0.35f), P::PLAIN);
            break;
        case Window::grade:
            // Four bars in the middles of four equal strips: at a width of 1 m they stand at
            // -0.375, -0.125, 0.125 and 0.375.
            for (int i = 0; i < 4; ++i)
                piece(f, Vec3((i - 1.5) * w / 4, y, 0.1), Vec3(0.035, h, 0.035), iron, P::METAL);
            piece(f, Vec3(0, y, 0.1), Vec3(w, 0.035, 0.035), iron, P::METAL);
            break;
        case Window::pequena: break;
        case Window::fechada:
            piece(f, Vec3(0, y, 0.05), Vec3(w, h, 0.05), draw_from(SHUTTERS, rng), P::WOOD);
            break;
        case Window::caixilho:
        case Window::suja:
        case Window::quebrada: {
            const Color glass = kind == Window::suja ? Color{0.32f, 0.37f, 0.4f} : Color{0.2f, 0.24f, 0.27f};
            // A lit window already has its glowing pane here, so no glass is laid over it. Broken
            // ones lose theirs half of the time.
            if (!lit && (kind != Window::quebrada || rng.real() < 0.5))
                piece(f, Vec3(0, y, 0.035), Vec3(w - 0.04, h - 0.04, 0.02), glass, P::PLAIN);
            // The hole lies 1 cm before both the glass and the glowing pane, so it shows on lit
            // windows too.
            if (kind == Window::quebrada)
                piece(f, Vec3(0.2 * w, y + 0.2 * h, 0.045), Vec3(0.45 * w, 0.45 * h, 0.02), dark, P::PLAIN);
            piece(f, Vec3(0, y, 0.06), Vec3(0.05, h, 0.04), steel, P::METAL);
            piece(f, Vec3(0, y + 0.15 * h, 0.06), Vec3(w, 0.05, 0.04), steel, P::METAL);
        }
    }
}

void BombArena::_strip_window(const Face& f, double y, double width) {
    note(f, Vec3(0, y, 0), Vec3(width, 1.1, 0.2));
    piece(f, Vec3(0, y, 0), Vec3(width, 0.9, 0.06), {0.3f, 0.35f, 0.36f}, P::PLAIN);
    // The same spacing as for window bars, scaled to the width of the strip.
    for (int i = 0; i < 4; ++i)
        piece(f, Vec3((i - 1.5) * width / 4, y, 0.04), Vec3(0.05, 0.9, 0.06), {0.15f, 0.15f, 0.15f},
              P::METAL);
    piece(f, Vec3(0, y - 0.5, 0.04), Vec3(width, 0.1, 0.12), {0.2f, 0.2f, 0.2f}, P::METAL);
}

void BombArena::_frame(const Face& f, double y, double w, double h) {
    // Here y is the lower edge of the opening, not its middle as in the callers for windows; doors
    // pass 0.
    piece(f, Vec3(0, y + h + 0.05, 0.06), Vec3(w + 0.2, 0.1, 0.12), theme.trim, P::STONE);
    for (double side : {-1.0, 1.0})
        piece(f, Vec3(side * (w / 2 + 0.05), y + h / 2, 0.06), Vec3(0.1, h, 0.12), theme.trim, P::STONE);
}

void BombArena::_glow_pane(Vec3 at, Vec3 size) { b.glowing_box(at, size, {1.25f, 0.98f, 0.6f}); }

// --- doors, shops, balconies, plants -----------------------------------------------------------------------

void BombArena::_door(const Face& f, Block kind, bool shop, bool roomy, Rng& rng) {
    constexpr Color wood{0.35f, 0.24f, 0.16f}, iron{0.12f, 0.12f, 0.12f};
    constexpr Color doubles[] = {{0.2f, 0.35f, 0.5f}, {0.45f, 0.25f, 0.15f}, {0.25f, 0.4f, 0.3f}};
    constexpr Color metals[] = {{0.3f, 0.38f, 0.42f}, {0.45f, 0.2f, 0.15f}, {0.3f, 0.32f, 0.3f}};
    constexpr Color gates[] = {{0.3f, 0.42f, 0.35f}, {0.45f, 0.45f, 0.42f}, {0.5f, 0.25f, 0.2f}};
    Door style = Door::metal;
    if (old_town()) {
        // Relies on the old town doors being the first four values of Door. A shop overrides the
        // result only after the draw, so the number is used up either way.
        style = Door(rng.u32() % 4);
        if (shop) style = Door::dupla;
    } else if (kind == Block::galpao || kind == Block::deposito) {
        style = kind == Block::galpao ? Door::galpao : Door::enrolar;
    } else if (rng.real() >= 0.6) {
        style = Door::enrolar;
    }
    // Compares the order of the enumerators: Door::enrolar and those after it are the wide ones.
    // Without room they would stand out over a corner, so they fall back to a narrow metal door.
    if (!roomy && style >= Door::enrolar) style = Door::metal;

    double w = 1.15, h = 2.2;
    Color color = wood;
    P pattern = P::WOOD;
    switch (style) {
        case Door::madeira: break;
        case Door::dupla: w = 1.6, color = draw_from(doubles, rng); break;
        case Door::arco: w = 1.3, h = 2.3; break;
        case Door::ferro: color = iron, pattern = P::METAL; break;
        case Door::metal: color = draw_from(metals, rng), pattern = P::METAL; break;
        case Door::enrolar:
            w = h = 2.6, pattern = P::METAL;
            color = rng.real() < 0.6 ? Color{0.5f, 0.52f, 0.5f} : Color{0.55f, 0.4f, 0.2f};
            break;
        case Door::galpao: w = 3.6, h = 3.4, color = draw_from(gates, rng), pattern = P::METAL; break;
    }
    const Vec3 number(-(w / 2 + 0.25), h + 0.3, 0.01);
    // Asked before the door notes its own area below, since the house number overlaps that area.
    const bool numbered = room_for(f, number, {0.2f, 0.2f, 0});
    note(f, Vec3(0, h / 2, 0), Vec3(w + 0.5, h + 1.2, 0.2));  // with all that belongs to it
    piece(f, Vec3(0, h / 2, 0), Vec3(w, h, 0.1), color, pattern);
    if (style == Door::dupla)
        piece(f, Vec3(0, h / 2, 0.04), Vec3(0.05, h, 0.05), color.darkened(0.4f), pattern);
    if (style == Door::arco) {
        // As with arched windows, the trim is set further back than the leaf and wider by 0.12 m,
        // so it shows as a ring.
        disc(f, Vec3(0, h, -0.02), w / 2 + 0.12, 0.1, theme.trim, P::STONE);
        disc(f, Vec3(0, h, 0), w / 2, 0.1, color, P::WOOD);
    }
    if (style == Door::ferro)
        for (int i = 0; i < 5; ++i)
            piece(f, Vec3((i - 2) * w / 5, h / 2, 0.06), Vec3(0.04, h - 0.1, 0.04), {0.18f, 0.18f, 0.18f},
                  P::METAL);
    if (style >= Door::enrolar) {
        // Ribs every 0.3 m: a door 2.6 m high gets eight, from 0.25 to 2.35 m.
        for (double y = 0.25; y < h; y += 0.3)
            piece(f, Vec3(0, y, 0.05), Vec3(w, 0.04, 0.03), color.darkened(0.3f), P::METAL);
        piece(f, Vec3(0, h + 0.25, 0.12), Vec3(w + 0.2, 0.3, 0.3), color.darkened(0.2f), P::METAL);
        // Door::galpao passes without a draw; a roller door draws and gets a pallet half of the
        // time at most.
        if (style == Door::galpao || rng.real() < 0.5) {
            const double yaw = rng.real() * kTurn;
            // Tests the floor 0.9 m to either side of the pallet's place, so that it neither
            // blocks a corner nor ends up in a wall.
            auto free = [&](double side) {
                return l.walkable(l.cell_of(f.point(Vec3(0.6 * w + side, 0, 1.2))));
            };
            if (free(-0.9) && free(0.9)) prop(b, "pallet", f.point(Vec3(0.6 * w, 0, 1.2)), yaw);
        }
    }
    _frame(f, 0, w, h);
    piece(f, Vec3(0, 0.08, 0.2), Vec3(w + 0.5, 0.16, 0.5), theme.trim.darkened(0.15f), P::STONE);
    if (rng.real() < 0.55) {
        const Vec3 lamp = f.point(Vec3(w / 2 + 0.3, h + 0.45, 0.09));
        b.visual_box(lamp, {0.18f, 0.28f, 0.18f}, {0.15f, 0.15f, 0.15f}, Vec3(0), P::METAL);
        _glow_pane(lamp - Vec3(0, 0.15, 0), {0.12f, 0.14f, 0.12f});
    }
    if (rng.real() < 0.3) {
        // Drawn before the test for room, so a crowded wall does not shift the numbers of later
        // doors.
        const std::string text = std::to_string(rng.whole(2, 98));
        if (numbered) _text(f, number, text, 48, 0.005, {0.95f, 0.95f, 0.9f});
    }
}

void BombArena::_shop_sign(const Face& f, double y, std::string_view text) {
    const Color board = old_town() ? Color{0.18f, 0.13f, 0.09f} : Color{0.15f, 0.2f, 0.28f};
    const Color letters = old_town() ? Color{0.95f, 0.85f, 0.55f} : Color{0.9f, 0.92f, 0.95f};
    piece(f, Vec3(0, y, 0.08), Vec3(2.2, 0.5, 0.08), board, P::WOOD);
    note(f, Vec3(0, y, 0.08), Vec3(2.2, 0.5, 0.2));
    // The board's front is 0.12 m out, so the letters at 0.14 float 2 cm before it and do not
    // flicker.
    _text(f, Vec3(0, y, 0.14), std::string(text), 64, 0.0045, letters);
}

void BombArena::_iron_balcony(const Face& f, double y) {
    constexpr Color iron{0.1f, 0.1f, 0.11f};
    // Here y is the middle of the slab, and the rail lies 0.9 m over it.
    piece(f, Vec3(0, y, 0.45), Vec3(1.7, 0.12, 0.9), theme.trim, P::STONE);
    piece(f, Vec3(0, y + 0.9, 0.88), Vec3(1.7, 0.05, 0.05), iron, P::METAL);
    for (double side : {-0.83, 0.83})
        piece(f, Vec3(side, y + 0.9, 0.45), Vec3(0.05, 0.05, 0.9), iron, P::METAL);
    // Eleven bars 0.16 m apart, from -0.8 to 0.8. Each spans y + 0.06 to y + 0.9, from the top of
    // the slab to the rail.
    for (int i = 0; i <= 10; ++i)
        piece(f, Vec3(-0.8 + 0.16 * i, y + 0.48, 0.88), Vec3(0.025, 0.84, 0.025), iron, P::METAL);
}

void BombArena::_climber(const Face& f, double h, Rng& rng) {
    constexpr int kPieces = 6;
    // The upper bound must not fall below 2.5, so the wall has to be at least 3 m high.
    const double length = rng.real(2.5, std::min(h - 0.5, 6.0));
    for (int i = 0; i < kPieces; ++i) {
        // Narrows downwards from 1.6 m to 0.6 m for the last piece, give or take a fifth.
        const double width = lerp(1.6, 0.4, double(i) / kPieces) * rng.real(0.8, 1.2);
        const double along = rng.real(-0.2, 0.2);
        // Hangs from 0.2 m under the top. With h = 7 and a length of 3 the middles are at 6.55,
        // 6.05 and so on; each piece is 0.1 m longer than its share, so they overlap without gaps.
        piece(f, Vec3(along, h - 0.2 - (i + 0.5) * length / kPieces, 0.04),
              Vec3(width, length / kPieces + 0.1, 0.08), {0.26f, 0.42f, 0.2f}, P::FOLIAGE);
    }
}

}  // namespace game
