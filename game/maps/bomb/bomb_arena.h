#pragma once
// Builds the arena that a layout draws.
//
//     BombArena arena(builder, layout);
//     for (const BombStep& step : BOMB_STEPS) step.build(arena);
//
// Each step has a random generator of its own, so that a change in one does not change the others.
#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/maps/bomb/layout.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

struct BombTheme {  // the look of a layout
    std::vector<Color> walls;
    Pattern pattern;
    Color floor;
    Pattern floor_p;
    float dirt;  // of the ground's tint
    Color indoor, trim;
    std::vector<Color> awnings;
    std::vector<std::string_view> deco;
    static const BombTheme& of(std::string_view layout_id);
};

class BombArena {
public:
    // The models of buildings that the game data has; they must be the same on every machine.
    using HasModel = std::function<bool(std::string_view id)>;
    BombArena(MapBuilder& builder, const BombLayout& drawn, HasModel has_model = {});

    MapBuilder& b;
    const BombLayout& l;
    const BombTheme& theme;

    // --- ground and blocks (blocks.cpp, building_models.cpp) -----------------------------------------------
    void ground();
    void street_floors();
    void blocks();
    void skyline();

    // --- what blocks and streets are dressed with ----------------------------------------------------------
    void _facades();         // facades.cpp
    void _stencils();        // street_details.cpp
    void _street_details();  // there too
    void _art();             // dressing.cpp: landmark, walls, where sides start, dirt
    void _decor();           // there too
    void _site_marks();      // markings.cpp
    void _street_lights();   // there too
    void _border();          // there too

    // --- what decides where one walks, stands and hides (relief.cpp, covers.cpp) ---------------------------
    void _platforms();
    void _stairs_build();
    void _arches();
    void _roofs();
    void _covers();

private:
    using P = Pattern;
    struct CellRect {  // both ends included
        int x0, y0, x1, y1, key;
    };
    static constexpr int kNone = -1;
    // Joins neighbouring cells whose key is equal.
    std::vector<CellRect> _rects(const std::function<int(IVec2)>& key) const;
    struct Ground {  // of a rectangle
        Vec3 center;
        double width, depth;  // [m] along x and z
    };
    Ground _rect_box(const CellRect& r) const;

    // The side of a block's cell that looks at its neighbour d. Places and sizes are (along, up, out).
    struct Face {
        Vec3 at, n, along;
        float yaw;  // of what has its front at +z
        Vec3 point(Vec3 place) const { return at + along * place.x + kUp * place.y + n * place.z; }
        Vec3 size(Vec3 s) const { return n.x != 0 ? Vec3(s.z, s.y, s.x) : s; }
    };
    Face face(IVec2 c, IVec2 d, double out = 0.04) const;
    // What hangs on walls, in the order of the build: writing goes where there is room for it.
    std::vector<Aabb> on_walls_;
    static Aabb on_wall(const Face& f, Vec3 place, Vec3 size);
    void note(const Face& f, Vec3 place, Vec3 size) { on_walls_.push_back(on_wall(f, place, size)); }
    bool room_for(const Face& f, Vec3 place, Vec3 size) const;  // on a bare wall that goes on so far
    void piece(const Face& f, Vec3 place, Vec3 size, Color color, P pattern);
    void disc(const Face& f, Vec3 place, double radius, double depth, Color color, P pattern);
    void _text(const Face& f, Vec3 place, std::string text, int font_size, double pixel_size, Color color);

    Rng generator(int64_t k) const;
    bool old_town() const { return l.layout_id != "colonia"; }
    bool fine() const { return l.cell <= 2; }  // large cells are planned without details
    bool big() const { return l.cell >= 2.5; }
    int cells_of(double metres, int least) const { return std::max(round_i(metres / l.cell), least); }
    int run(IVec2 from, IVec2 way, int most, const std::function<bool(IVec2)>& goes_on) const;
    static int64_t hash_of(IVec2 c);
    // A thing of the catalogue that is only looked at, in any size.
    void _look(std::string_view id, Vec3 at, double yaw, double scale);

    // --- blocks --------------------------------------------------------------------------------------------
    struct Plot {  // squares of 24 m, by which blocks are cut and coloured
        double height = 8;
        P pattern{};
        Color color;
    };
    std::map<int, Plot> plots_;
    int _lot = 8;  // [cells] a side of a plot
    IVec2 plot_of(IVec2 c) const { return {c.x / _lot, c.y / _lot}; }
    static int plot_key(IVec2 plot) { return plot.y * 1000 + plot.x; }
    Plot plot_at(IVec2 c) const;
    double plot_height(IVec2 plot) const;
    std::vector<CellRect> _split_rect(const CellRect& r) const;
    void foot_of_wall(const Ground& g, Color color);
    void procedural_block(const Ground& g, double h, Color color, P pattern, Rng& rng);
    void roof_clutter(const Ground& g, double h, Color dark, P pattern, Rng& rng);
    void _dome(Vec3 base, double radius, Rng& rng);
    void _shed_roof(Vec3 base, Vec3 size, Color color, Rng& rng);
    struct ZoneStyle {
        std::span<const Color> colors;
        P pattern;
    };
    ZoneStyle _zone_style(Vec3 point) const;

    // --- models of buildings -------------------------------------------------------------------------------
    struct Fit {
        std::string_view id;  // empty: none
        bool turned = false, flipped = false;
        double height = 0;
    };
    HasModel has_model_;
    std::map<std::string_view, int> _building_used;
    std::set<std::pair<int, int>> _model_cells;  // y, x
    Fit _fit_building(double width, double depth, Rng& rng);
    void _put_building(const Fit& fit, Vec3 center, Vec3 size, Color tint, bool shadow = true);
    bool under_model(IVec2 c) const { return _model_cells.contains({c.y, c.x}); }

    // --- facades -------------------------------------------------------------------------------------------
    enum class Block { casa, sobrado, predio, galpao, deposito, escritorio };
    enum class Window { arco, cortina, grade, pequena, fechada, caixilho, suja, quebrada };
    enum class Door { madeira, dupla, arco, ferro, metal, enrolar, galpao };
    int signs_ = 0, lit_ = 0;
    std::set<std::pair<int, int>> before_signs_;  // cells in which a post would hide letters
    Block _block_type(IVec2 c) const;
    void facade(IVec2 c, IVec2 d, Rng& rng);
    bool wall_goes_on(IVec2 c, IVec2 d) const;  // the wall goes on to both sides of this cell
    Window _window_kind(int64_t bh, Rng& rng) const;
    void _window2(const Face& f, double y, Window kind, bool lit, Rng& rng);
    void _strip_window(const Face& f, double y, double width);
    void _door(const Face& f, Block kind, bool shop, bool roomy, Rng& rng);
    void _frame(const Face& f, double y, double w, double h);
    void _shop_sign(const Face& f, double y, std::string_view text);
    void _iron_balcony(const Face& f, double y);
    void _climber(const Face& f, double h, Rng& rng);
    void _glow_pane(Vec3 at, Vec3 size);

    // --- dressing ------------------------------------------------------------------------------------------
    void _landmark();
    void minaret(Vec3 p);
    void chimney(Vec3 p);
    void wall_art(IVec2 c, IVec2 d, Rng& rng);
    void spawn_dressing(char side, Rng& rng);
    void dirt(IVec2 c, Rng& rng);
    bool line_across(IVec2 c, IVec2 way, std::vector<Vec3>& anchors, Rng& rng);
    void _stencil(IVec2 middle);
    std::vector<std::string> ways_from(const Face& f) const;
    void signpost(const Face& f, const std::vector<std::string>& lines);
    void _stall(IVec2 c, Rng& rng);

    // --- relief and covers ---------------------------------------------------------------------------------
    void parapet(IVec2 c, IVec2 d);
    void cover_rect(const CellRect& r, Rng& rng);
    void crate(Vec3 foot, Vec3 size, double yaw);
    void stack_of_crates(Vec3 foot, Vec3 size);
    void barrier(Vec3 foot, double side);
    void single_cover(IVec2 c, Rng& rng);
    bool _covered_near(IVec2 c) const;
    bool cell_covered(IVec2 c) const;
    bool covered(IVec2 c) const;  // true under the roof of a passage, also where something stands in it
    void upper_roof(const Ground& g);
};

struct BombStep {
    float share;  // share of the whole build that is done before this step
    std::string_view text;
    void (*build)(BombArena&);
};
extern const std::span<const BombStep> BOMB_STEPS;

inline constexpr Color SHUTTERS[] = {
    {0.2f, 0.4f, 0.55f}, {0.25f, 0.45f, 0.3f}, {0.5f, 0.3f, 0.2f}, {0.55f, 0.5f, 0.35f}, {0.6f, 0.25f, 0.2f}};

template <class List>
const auto& draw_from(const List& list, Rng& rng) {
    return list[rng.u32() % std::size(list)];
}

}  // namespace game
