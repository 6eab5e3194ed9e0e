/*
 * Turns a drawn grid of characters into answers about a bomb arena: where a cell lies in the
 * world, how high its floor is, which cells connect and whether a match can be played. The
 * constructor evens out the grid and then works out the stairs once; the other methods are const
 * and read the result. Cells are looked up through at(), while the heights of stairs come from
 * stairs_, because the character alone does not tell them. steps() joins both into one rule of
 * movement, on which unreachable() and way() rest. fault() does not look at reachability, so the
 * two questions have to be asked separately.
 */
#include "game/maps/bomb/layout.h"

#include <algorithm>
#include <set>

namespace game {

BombLayout::BombLayout(std::string_view id, BombDrawing from)
    : layout_id(id), cell(from.cell), drawing(std::move(from)) {
    H = int(drawing.grid.size());
    // The first row sets the width. An empty grid has no front(), so its width is 0, which fault()
    // refuses.
    W = H ? int(drawing.grid.front().size()) : 0;
    // Shorter rows are filled up with blocks and longer ones are cut, so at() can index every row
    // by W. find_stairs() reads through at() and has to come after this.
    for (std::string& row : drawing.grid) row.resize(size_t(W), '#');
    find_stairs();
}

char BombLayout::at(IVec2 c) const {
    // Answering with a block lets callers look at neighbours without testing bounds, and it ends
    // the scans in find_stairs() where stairs touch the edge.
    if (c.x < 0 || c.y < 0 || c.x >= W || c.y >= H) return '#';
    return drawing.grid[size_t(c.y)][size_t(c.x)];
}

bool BombLayout::is_floor(char ch) {
    return (ch >= '0' && ch <= '9') || std::string_view(".,ABTCphu/d").find(ch) != std::string_view::npos;
}

double BombLayout::level_of(char ch) { return ch == 'h' ? RAISE : ch == 'u' ? UPPER : 0; }

const BombLayout::Stair* BombLayout::stair(IVec2 c) const {
    const auto found = stairs_.find({c.y, c.x});
    return found == stairs_.end() ? nullptr : &found->second;
}

double BombLayout::floor_h(IVec2 c) const {
    const Stair* it = stair(c);
    return it ? (it->low + it->high) / 2 : level_of(at(c));
}

Vec3 BombLayout::cell_pos(IVec2 c) const {
    // The grid is centred on the origin and rows grow towards +z. With W = 40 and cells of 1.5 m,
    // column 0 has its middle at (0 - 20 + 0.5) * 1.5 = -29.25.
    return Vec3((c.x - W / 2.0 + 0.5) * cell, floor_h(c), (c.y - H / 2.0 + 0.5) * cell);
}

IVec2 BombLayout::cell_of(Vec3 p) const {
    // Undoes cell_pos(): -29.25 / 1.5 + 20 = 0.5, which is column 0. Nothing is clamped, so a
    // point beyond the grid gives a cell outside it.
    return {floor_i(p.x / cell + W / 2.0), floor_i(p.z / cell + H / 2.0)};
}

void BombLayout::find_stairs() {
    each_cell([&](IVec2 c) {
        if (at(c) != '/') return;
        for (IVec2 way : NEIGHBOURS) {
            // ahead ends as the distance to the first cell past the stairs, behind as the number
            // of stairs at the back of this one. For the middle one of three these are 2 and 1, so
            // the run is 3.
            int ahead = 1, behind = 0;
            while (at(c + way * ahead) == '/') ++ahead;
            while (at(c - way * (behind + 1)) == '/') ++behind;
            const double top = level_of(at(c + way * ahead)), low = level_of(at(c - way * (behind + 1)));
            // The first direction that rises wins. Where none does, the cell gets no entry and
            // stair() returns null for it.
            if (top <= low + 0.1) continue;
            const double run = ahead + behind;
            // Each cell takes its share of the climb: the middle one of three from 0 to 1.6 m goes
            // from 0.53 to 1.07, and so meets its neighbours without a ledge.
            stairs_[{c.y, c.x}] = {lerp(low, top, behind / run), lerp(low, top, (behind + 1) / run), way,
                                   top};
            return;
        }
    });
}

std::vector<IVec2> BombLayout::site_cells(char site) const {
    std::vector<IVec2> cells;
    each_cell([&](IVec2 c) {
        if (at(c) == site) cells.push_back(c);
    });
    return cells;
}

std::optional<BombLayout::Net> BombLayout::net(char side) const {
    const std::vector<IVec2> cells = site_cells(side);
    if (cells.empty()) return {};
    IVec2 low = cells.front(), high = low;
    for (IVec2 c : cells) low = glm::min(low, c), high = glm::max(high, c);
    Net net;
    net.middle = flat(cell_pos(low) + cell_pos(high)) * 0.5f;
    // Half the distance between the outermost cell middles, capped. The built-in start areas are
    // two columns wide, so this is 1 * 1.5 * 0.5 = 0.75, which is below 1 and gives no net.
    net.width = std::min((high.x - low.x) * cell * 0.5, 7.0);
    net.depth = std::min((high.y - low.y) * cell * 0.5, 5.0);
    if (net.width < 1 || net.depth < 1) return {};
    return net;
}

std::vector<Vec3> BombLayout::Net::posts() const {
    std::vector<Vec3> all;
    for (double x : {-width / 2, width / 2})
        for (double z : {-depth / 2, depth / 2}) all.push_back(middle + Vec3(x, 0, z));
    return all;
}

Vec3 BombLayout::site_center(char site) const {
    const std::vector<IVec2> cells = site_cells(site);
    if (cells.empty()) return Vec3(0);
    Vec3 middle{0};
    for (IVec2 c : cells) middle += cell_pos(c);
    middle /= float(cells.size());
    // The mean can fall on crates, as in the built-in sites, where they fill the middle. Hence the
    // nearest cell of the site itself; on a tie the first in row order.
    auto away = [&](IVec2 c) {
        const Vec3 d = cell_pos(c) - middle;
        return glm::dot(d, d);
    };
    return cell_pos(*std::ranges::min_element(cells, {}, away));
}

std::string BombLayout::fault() const {
    // Written as a negated range so that NaN is refused too.
    if (!(cell > 0.2 && cell < 100)) return "cells of no sensible size";
    if (W < 3 || H < 3 || W > 400 || H > 400) return "a grid of no sensible size";
    std::set<std::string> names;
    bool attackers = false, defenders = false;
    each_cell([&](IVec2 c) {
        const char ch = at(c);
        attackers |= ch == 'T', defenders |= ch == 'C';
        // Digits in the grid are waypoints as well. All names must be gathered before the routes
        // are checked against them below.
        if (ch >= '0' && ch <= '9') names.insert(std::string(1, ch));
    });
    if (!attackers || !defenders) return "a side has no place to start";
    auto inside = [&](IVec2 c) { return c.x >= 0 && c.y >= 0 && c.x < W && c.y < H; };
    for (const auto& [name, c] : drawing.waypoints) {
        if (!inside(c)) return "the waypoint " + name + " lies outside";
        names.insert(name);
    }
    for (const BombDrawing::Callout& it : drawing.callouts)
        if (!inside(it.cell)) return "the callout " + it.name + " lies outside";
    for (const auto& [area, cells] : drawing.holds)
        if (!std::ranges::all_of(cells, inside)) return "a hold point of " + area + " lies outside";
    for (const char site : {'A', 'B'}) {
        const std::vector<IVec2> cells = site_cells(site);
        // A site needs one cell beside something that cannot be walked on, or else a hold list of
        // its own that is not empty.
        const bool covered = std::ranges::any_of(cells, [&](IVec2 c) {
            return std::ranges::any_of(NEIGHBOURS, [&](IVec2 way) { return !walkable(c + way); });
        });
        const bool held = std::ranges::any_of(drawing.holds, [&](const auto& it) {
            return it.first == std::string(1, site) && !it.second.empty();
        });
        if (cells.empty() || (!covered && !held)) return std::string("nowhere to hold site ") + site;
        const auto routes = drawing.routes.find(std::string(1, site));
        if (routes == drawing.routes.end() || routes->second.empty())
            return std::string("no route to site ") + site;
        for (const auto& route : routes->second)
            for (const std::string& name : route)
                if (!names.contains(name)) return "a route leads over " + name + ", which is nowhere";
    }
    return {};
}

bool BombLayout::steps(IVec2 from, IVec2 way) const {
    constexpr double kStep = 0.35;  // [m] between the edges of two cells
    auto edge = [&](IVec2 c, IVec2 toward) {
        const Stair* it = stair(c);
        if (!it) return level_of(at(c));
        // Across the slope a stair counts with its middle height. The first of three stairs up to
        // 1.6 m has 0.27 there and can be entered from the side at ground level; the second has
        // 0.8 and cannot.
        return toward == it->up ? it->high : toward == -it->up ? it->low : (it->low + it->high) / 2;
    };
    return walkable(from + way) && std::abs(edge(from, way) - edge(from + way, -way)) <= kStep;
}

std::vector<IVec2> BombLayout::unreachable() const {
    std::vector<bool> seen(size_t(W) * size_t(H));
    auto number = [&](IVec2 c) { return size_t(c.y) * size_t(W) + size_t(c.x); };
    std::vector<IVec2> open;
    each_cell([&](IVec2 c) {
        if (open.empty() && at(c) == 'T') open.push_back(c), seen[number(c)] = true;
    });
    while (!open.empty()) {
        const IVec2 c = open.back();
        open.pop_back();
        for (IVec2 way : NEIGHBOURS) {
            const IVec2 to = c + way;
            // steps() has to come first: it refuses cells outside the grid, for which number()
            // would give no valid index.
            if (!steps(c, way) || seen[number(to)]) continue;
            seen[number(to)] = true;
            open.push_back(to);
        }
    }
    std::vector<IVec2> left;
    each_cell([&](IVec2 c) {
        if (walkable(c) && !seen[number(c)]) left.push_back(c);
    });
    return left;
}

std::vector<IVec2> BombLayout::way(IVec2 from, IVec2 to) const {
    std::map<std::pair<int, int>, IVec2> came{{{to.x, to.y}, to}};
    std::vector<IVec2> open{to};
    // Breadth first and backwards from the goal, so came holds for each cell the next one towards
    // it. The list below then needs no reversing.
    for (size_t i = 0; i < open.size() && open[i] != from; ++i)
        for (IVec2 d : NEIGHBOURS)
            if (const IVec2 next = open[i] + d;
                steps(open[i], d) && came.insert({{next.x, next.y}, open[i]}).second)
                open.push_back(next);
    std::vector<IVec2> cells;
    if (!came.contains({from.x, from.y})) return cells;
    for (IVec2 c = from; c != to; c = came.at({c.x, c.y})) cells.push_back(c);
    cells.push_back(to);
    return cells;
}

// Small and plain: two sites in the north and the south, a middle between them, three ways to each.
const BombDrawing& BombLayout::built_in() {
    // Built on the first call; later calls return the same object.
    static const BombDrawing drawing = [] {
        BombDrawing it;
        it.grid = {
            "########################################",  //
            "########################################",  //
            "##............##..............k.......##",  //
            "##............dd..............k..AAAA.##",  //
            "##...####.....dd......c..........AkkA.##",  //
            "##...####.....##..............b..AkkA.##",  //
            "##...####..r..##.................AAAA.##",  //
            "##...#########################........##",  //
            "##...#########hhhhhh##############....##",  //
            "##...###,,,///hhhhhh//..........####..##",  //
            "##...###,,,///hhhhhh//..........####..##",  //
            "##...,,,,,,,,##....####.........,,,...##",  //
            "##TT.,,,,,,,,......####...t.....,,,.CC##",  //
            "##TT...####.......o.............####CC##",  //
            "##TT...####........kk...........####CC##",  //
            "##TT...####........kk...........####CC##",  //
            "##TT.,,,,,,,,......####...t.....,,,.CC##",  //
            "##...,,,,,,,,......####.........,,,...##",  //
            "##...###########.............#######..##",  //
            "##...###########,,###########hhh###...##",  //
            "##...###########,,########...hhh//....##",  //
            "##...####.....##,,........x..hhh//....##",  //
            "##...####..r..##.................BBBB.##",  //
            "##...####.....dd.............b...BkkB.##",  //
            "##............dd......c..........BkkB.##",  //
            "##............##......c.......k..BBBB.##",  //
            "##............##..............k.......##",  //
            "########################################",  //
            "########################################",  //
        };
        // Cells are column, then row, both from 0: {3, 14} is a T in the fifteenth row.
        it.callouts = {
            {"A", {35, 4}}, {"B", {35, 23}}, {"Meio", {20, 13}}, {"Base T", {3, 14}}, {"Base CT", {36, 14}}};
        it.waypoints = {{"norte", {10, 3}},     {"portao_a", {18, 4}}, {"meio", {18, 13}},
                        {"leste", {30, 13}},    {"base", {36, 12}},    {"sul", {10, 25}},
                        {"portao_b", {18, 23}}, {"corredor", {16, 19}}};
        it.routes = {{"A", {{"norte", "portao_a"}, {"meio", "leste", "base"}}},
                     {"B", {{"sul", "portao_b"}, {"meio", "corredor"}, {"meio", "leste", "base"}}}};
        return it;
    }();
    return drawing;
}

}  // namespace game
