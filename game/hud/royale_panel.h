#pragma once
// Battle royale on the screen: how many fighters are left, when the fire moves, what the player stands in, and the
// map of the island: small in the corner during the fall, large while its key is held.
#include "game/hud/match_panel.h"
#include "game/shared/mode_views.h"

namespace game {

class RoyalePanel : public MatchPanel {
public:
    static constexpr Color ZONE_COLORS[] = {
        {1, 0.6f, 0.2f}, {0.25f, 0.82f, 1}, {0.4f, 0.53f, 1}};  // by the look of the storm

    RoyaleView royale;
    StormView storm;
    float time = 0, clock = 0;  // [s] of the match; of the player
    int kills = 0;
    bool burns = false;    // the player stands in the fire
    bool in_next = false;  // the player stands within the next circle
    bool on_foot = false, whole_map = false, big_map = false, hurt = false, climbing = false;
    float climb_left = 1;

    LocalMap local;
    MapPeople people;
    float map_half = 600;
    TexturePtr map_picture, top_picture;
    float top_half = 0;
    std::vector<MapPlace> places;

    void fill(const Hud& hud) override;
    void draw(const HudPaint& hud) const override;

private:
    struct Map;  // places and scale of one of the maps
    Color zone_color() const { return ZONE_COLORS[std::clamp(storm.look, 0, 2)]; }
    void draw_warning(const HudPaint& hud) const;
    void draw_climb(const HudPaint& hud) const;
    void draw_counters(const HudPaint& hud) const;
    void draw_clock(const HudPaint& hud) const;
    void draw_notes(const HudPaint& hud) const;
    void draw_returns(const HudPaint& hud) const;
    void draw_local_marks(const HudPaint& hud) const;
    void draw_big_map(const HudPaint& hud) const;
    void draw_island(const HudPaint& hud, Rect r, bool big) const;
    void draw_names(const Map& map, Rect r, bool big) const;
    void draw_grid(const HudPaint& hud, Rect r) const;
    void draw_flights(const Map& map) const;
    void draw_zones(const Map& map, float beyond, float shade, float uav) const;
    void draw_way_in(const Map& map) const;
    void draw_legend(const HudPaint& hud, Vec2 at) const;
};

}  // namespace game
