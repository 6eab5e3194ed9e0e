#pragma once
// The arena of bomb rounds, as the match plays it.
#include "game/maps/bomb/layout.h"
#include "game/shared/game_map.h"

namespace game {

class BombMap : public GameMap {
public:
    static constexpr auto& LAYOUTS = BombLayout::LAYOUTS;
    static std::string_view name_of(std::string_view layout_id);  // "DESERTO"

    explicit BombMap(std::string_view id = {});  // any other id chooses one at random
    Sequence build(MapBuilder& builder) override;

    const BombLayout& layout() const { return layout_; }
    const std::string& layout_id() const { return layout_.layout_id; }
    const BombPlan* bomb_plan() const override { return &plan_; }
    using Ways = std::vector<std::vector<Vec3>>;  // points of a way, one for each cell
    // The attackers' ways, by the site's routes.
    const Ways& ways(const std::string& site) const { return ways_.at(site); }
    std::string_view site_at(Vec3 p) const override;
    bool in_site(Vec3 p, char site) const;
    std::string_view ground_surface(Vec3) const override { return "concreto"; }

    // From its file; with the built-in drawing, and a line in the log, when that can't be played.
    static BombDrawing read_drawing(std::string_view layout_id);

private:
    BombLayout layout_;
    BombPlan plan_;
    std::map<std::string, Ways> ways_;
    void plan();
    void free_views_first(std::vector<Vec3>& starts, char side) const;
    void lay_ways();
    void _make_minimap();
};

}  // namespace game
