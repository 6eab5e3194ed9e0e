#pragma once
// An arena for bomb rounds as it is drawn: a grid of characters in a file of the game data. The questions of the
// match and the records that are built both come from here.
//
//     #  a block          .  street       ,  covered passage    d  arch            T C  where sides start
//     h  floor at 1.6 m   u  at 3.2 m     /  stairs             A B  bomb sites    p  where defenders wait
//     0 to 9  waypoints
//     k  crates or a container   v  car   c  crate   b  barrier   x  sandbags   r  barrel   o  pillar
//     t  tree   j  wall with a window
#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

struct BombDrawing {  // as it stands in the file
    struct Callout {
        std::string name;
        IVec2 cell{0};
    };
    double cell = 1.5;              // [m]
    std::vector<std::string> grid;  // the first row is the most northern
    std::vector<Callout> callouts;
    std::map<std::string, std::vector<std::vector<std::string>>> routes;  // to a site, by waypoints
    std::vector<std::pair<std::string, IVec2>> waypoints;
    std::vector<std::pair<std::string, std::vector<IVec2>>> holds;  // "A", "B", "meio"
};

class BombLayout {
public:
    static constexpr std::array<std::string_view, 2> LAYOUTS{"deserto", "colonia"};
    static constexpr double RAISE = 1.6, UPPER = 3.2, UPPER_ROOF = 6.3, ROOF_Y = 4.0;  // [m]
    static constexpr IVec2 NEIGHBOURS[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

    BombLayout(std::string_view id, BombDrawing drawing);
    static const BombDrawing& built_in();  // used when there is no file that can be played

    std::string layout_id;
    double cell;
    int W, H;
    BombDrawing drawing;

    struct Stair {
        double low, high;  // [m] of its two edges
        IVec2 up;          // the step that leads up
        double top;        // [m] of the floor that its run leads to
    };

    char at(IVec2 c) const;  // '#' outside
    static bool is_floor(char ch);
    static double level_of(char ch);
    bool walkable(IVec2 c) const { return is_floor(at(c)); }
    const Stair* stair(IVec2 c) const;
    double floor_h(IVec2 c) const;
    Vec3 cell_pos(IVec2 c) const;
    IVec2 cell_of(Vec3 p) const;
    double half() const { return std::max(W, H) * cell / 2 + 8; }  // [m] of the square that maps show

    std::vector<IVec2> site_cells(char site) const;
    Vec3 site_center(char site) const;  // the cell of the site that is nearest to the middle of all its cells

    struct Net {  // a net over the place where a side starts, with a post at each corner
        Vec3 middle{0};
        double width = 0, depth = 0;  // [m] along x and z
        std::vector<Vec3> posts() const;
    };
    std::optional<Net> net(char side) const;

    template <class F>
    void each_cell(F f) const {  // row by row
        for (int y = 0; y < H; ++y)
            for (int x = 0; x < W; ++x) f(IVec2(x, y));
    }
    template <class F>
    void each_inner_cell(F f) const {  // without the outer ring
        for (int y = 1; y < H - 1; ++y)
            for (int x = 1; x < W - 1; ++x) f(IVec2(x, y));
    }

    std::string fault() const;  // why no match can be played on it; empty: one can
    // Walkable cells that cannot be reached from where attackers start, by steps that a soldier can take.
    std::vector<IVec2> unreachable() const;
    // The shortest way between two cells, both included; empty: there is none.
    std::vector<IVec2> way(IVec2 from, IVec2 to) const;

private:
    bool steps(IVec2 from, IVec2 way) const;  // whether a soldier can walk over that edge
    std::map<std::pair<int, int>, Stair> stairs_;
    void find_stairs();
};

}  // namespace game
