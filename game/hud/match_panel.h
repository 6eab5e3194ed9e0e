#pragma once
// What the panels of arenas have in common.
#include "game/hud/minimap.h"
#include "game/hud/panel.h"
#include "game/hud/squad_card.h"
#include "game/shared/kill_feed.h"

namespace game {

struct ShopHint {  // money and where to spend it
    int money = 0;
    bool near = false;  // the shop can be opened here
};

class MatchPanel : public HudPanel {
public:
    bool alive = true;
    SquadView squad;
    ShopHint shop;
    std::vector<KillFeedEntry> feed;

    void fill(const Hud& hud) override;

protected:
    static void draw_money(const HudPaint& hud, int money);
    static void draw_shop_key(const HudPaint& hud, std::string_view text);
    static std::string clock_text(float seconds);  // rounded up: "1:05"
    // A box with a bar for its share, a label at the left and a score at the right.
    struct Score {
        std::string label = {}, score = {};
        float share = 0;
        Color color = {};
        float score_size = 19;
        bool mine = false, typed = false;
    };
    static void draw_score(const HudPaint& hud, Rect r, const Score& score);
};

}  // namespace game
