#pragma once
// Zone control: the points of the three teams, where the zone is and where it goes next, the map of the valley.
#include "game/hud/match_panel.h"
#include "game/hud/world_markers.h"
#include "game/shared/mode_views.h"

namespace game {

class ZonePanel : public MatchPanel {
public:
    ZoneView zone;
    int owner = -1;  // -1 nobody, -2 contested
    std::string name;
    Vec3 place{0};
    bool inside = false, in_core = false;
    bool marked = false;  // shown over the view, too
    ScreenSpot spot;
    float distance = 0;

    MapPeople people;
    float map_half = 120;
    TexturePtr map_picture;
    std::vector<Vec3> bases;
    std::vector<MapPlace> places;

    void fill(const Hud& hud) override;
    void draw(const HudPaint& hud) const override;
    static std::string score_str(float score);  // "12" or "12.4"

private:
    Color owner_color() const;
    void draw_scores(const HudPaint& hud) const;
    void draw_marker(const HudPaint& hud) const;
    void draw_map(const HudPaint& hud) const;
};

}  // namespace game
