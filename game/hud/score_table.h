#pragma once
// Kills and deaths of all fighters, while its key is held. It lies over the mode's own panel.
#include <string>
#include <vector>

#include "game/hud/panel.h"
#include "game/shared/mode_views.h"

namespace game {

class ScoreTable : public HudPanel {
public:
    bool open = false;
    bool ranked = false;  // shows places instead of teams
    int goal = 1;         // kills that fill the bar of a row
    std::string title;
    struct Row {
        std::string name;
        Color color;
        int kills = 0, deaths = 0, team = 0;
        bool me = false;
    };
    std::vector<Row> rows;

    void fill(const Hud& hud) override;
    void draw(const HudPaint& hud) const override;

private:
    static constexpr float WIDTH = 620;  // units
    void draw_row(const HudPaint& hud, const Row& row, int place, Rect r) const;
};

}  // namespace game
