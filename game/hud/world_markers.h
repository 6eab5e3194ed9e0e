#pragma once
// What players point at: an enemy, a thing, a place to go to. Pings keeps the marks of the match; the HUD shows them
// over the view.
#include <optional>
#include <string>
#include <vector>

#include "game/core/tables/catalogue.h"
#include "game/hud/hud_paint.h"
#include "game/shared/events.h"

namespace game {

class Player;

class Pings {
public:
    static constexpr size_t MAX_MARKS = 6;
    static constexpr float ENEMY_LIFE = 5, LIFE = 12;  // [s]
    static constexpr std::string_view CHEST = "BAU";   // its label
    struct Kind {
        std::string_view id;
        Color color;
        std::string_view title;
        float life;
    };
    static const Catalogue<Kind> KINDS;
    static const Kind& kind_of(std::string_view id);  // "destino" for an unknown id

    struct Mark {
        Vec3 pos;
        std::string kind, label, by;
        float t;  // [s] of the clock
    };
    std::vector<Mark> marks;  // the oldest first
    float clock = 0;          // [s]

    void add(const Marker& marker);
    void tick(float dt);
    void clear() { marks.clear(); }

    struct Target {
        Vec3 pos;
        std::string_view kind;
        std::string label;
    };
    static std::optional<Target> probe(const Player& player);  // what the player looks at

    static Pings& current() { return Game::current().scene_state<Pings>(); }
};

// A place in the world as the screen shows it. A place behind the player is shown low, on the side to turn to.
struct ScreenSpot {
    Vec2 at{0};  // [pixels]
    bool behind = false;
    static ScreenSpot of(Vec3 place);
    Vec2 within(const HudPaint& hud, float top, float bottom) const;  // margins in units
};

struct MarkersView {
    struct Mark {
        ScreenSpot spot;
        Color color;
        std::string title;
        bool typed = false;  // a player has typed the title
        float age = 0, distance = 0;
    };
    std::vector<Mark> marks;
};
void fill(MarkersView& view, const Player& player);
void draw_markers(const HudPaint& hud, const MarkersView& view);
// Words at a point of the view, centred there; they are left out where something else is to be read.
void mark_text(const HudPaint& hud, Vec2 baseline, std::string text, HudPaint::Text look);

}  // namespace game
