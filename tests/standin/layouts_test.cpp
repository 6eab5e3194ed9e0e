/*
 * Checks that the grids of two bomb maps can be walked and that the places named in them lie on
 * walkable ground. Each JSON file becomes a Grid, which is flooded from the 'T' cells and compared
 * cell by cell with what counts as walkable. Callouts, waypoints and holds are then gathered into
 * one table of cells and looked up in the grid. Routes are checked by name only, against the
 * waypoints.
 */
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/files/json.h"
#include "tests/standin/manifest.h"

namespace {

using namespace engine;
using namespace standin_test;

using Cell = std::pair<int, int>;
const std::string kWalked = ".,ABTCphu/d0123456789";

struct Grid {
    std::vector<std::string> rows;
    // Anything outside the grid reads as '#', which isn't among the walked signs, so neighbours
    // can be asked for without a check of the borders.
    char at(Cell c) const {
        auto [x, y] = c;
        bool inside = y >= 0 && y < int(rows.size()) && x >= 0 && x < int(rows[size_t(y)].size());
        return inside ? rows[size_t(y)][size_t(x)] : '#';
    }
    bool walked(Cell c) const { return kWalked.find(at(c)) != std::string::npos; }
    // One walks on level ground, and on or off a stair at its ends.
    bool joined(Cell a, Cell b) const {
        // 'u' and 'h' are levels of their own, and all other signs share the ground. From '.' to
        // 'A' one can walk; from '.' to 'u' only by a stair.
        auto level = [&](Cell c) { return at(c) == 'u' || at(c) == 'h' ? at(c) : '.'; };
        if (!walked(a) || !walked(b)) return false;
        if (at(a) != '/' && at(b) != '/') return level(a) == level(b);
        if (at(a) == '/' && at(b) == '/') return true;
        Cell stair = at(a) == '/' ? a : b, end = at(a) == '/' ? b : a;
        // The cell across the stair from where one steps on must be a stair as well, so stairs
        // can't be entered from the side. With the stair at 5, 3 and the end at 4, 3, that is 6,
        // 3. A stair of a single cell joins nothing.
        Cell other{stair.first * 2 - end.first, stair.second * 2 - end.second};
        return at(other) == '/';
    }
    std::set<Cell> reached_from(char start) const {
        std::set<Cell> seen;
        std::vector<Cell> open;
        for (int y = 0; y < int(rows.size()); ++y)
            for (int x = 0; x < int(rows[0].size()); ++x)
                if (at({x, y}) == start) open.push_back({x, y});
        while (!open.empty()) {
            Cell c = open.back();
            open.pop_back();
            // A cell can be pushed by several neighbours before its turn comes; only the first
            // visit goes on.
            if (!seen.insert(c).second) continue;
            auto [x, y] = c;
            for (Cell next : {Cell{x + 1, y}, Cell{x - 1, y}, Cell{x, y + 1}, Cell{x, y - 1}})
                if (joined(c, next)) open.push_back(next);
        }
        return seen;
    }
};

Cell cell(const List& list, size_t first) { return {int(list[first].whole()), int(list[first + 1].whole())}; }

TEST(StandinPack, BombLayoutsCanBePlayed) {
    for (std::string name : {"deserto", "colonia"}) {
        std::vector<std::byte> bytes = read_made("assets/mapas_bomba/" + name + ".json");
        Result<Value> read = read_json({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        ASSERT_TRUE(read) << name << ": " << read.why();
        const Record& layout = read->record();
        Grid grid;
        for (const Value& row : layout.list("grid")) grid.rows.push_back(row.text());
        ASSERT_FALSE(grid.rows.empty()) << name;
        // The loops take their width from the first row, so all rows must be as long.
        for (const std::string& row : grid.rows) ASSERT_EQ(row.size(), grid.rows[0].size()) << name;

        std::set<Cell> reached = grid.reached_from('T');
        // Works both ways: no walkable cell may be cut off from 'T', and none that is reached may
        // be unwalkable.
        for (int y = 0; y < int(grid.rows.size()); ++y)
            for (int x = 0; x < int(grid.rows[0].size()); ++x)
                EXPECT_EQ(grid.walked({x, y}), reached.count({x, y}) > 0) << name << " " << x << " " << y;

        std::map<std::string, Cell> places;
        for (const Value& it : layout.list("callouts")) places[it.list()[0].text()] = cell(it.list(), 1);
        for (const auto& [key, at] : layout.record("waypoints"))
            places[std::get<std::string>(key)] = cell(at.list(), 0);
        // The key is the point itself, so a point held in two areas is looked up once.
        for (const auto& [area, points] : layout.record("holds"))
            for (const Value& it : points.list()) places["hold " + write_json(it)] = cell(it.list(), 0);
        for (const auto& [place, at] : places) EXPECT_TRUE(grid.walked(at)) << name << ": " << place;
        for (std::string site : {"A", "B"}) {
            const List& routes = layout.record("routes").list(site);
            EXPECT_GE(routes.size(), 3u) << name << " " << site;
            for (const Value& route : routes)
                for (const Value& key : route.list())
                    EXPECT_TRUE(layout.record("waypoints").has(key.text())) << name << ": " << key.text();
        }
    }
}

}  // namespace
