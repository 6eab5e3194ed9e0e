#pragma once
// Who stands where on the screen. Texts that come and go are put into a column, with what they weigh:
//
//     hud.tell(HudColumn::under_crosshair, Weight::hint, "[5] CURAR", {16, white(1), true});
//
// What stands alone stands at its own height, or at the first of its column. Where two meet, the heavier one stays and the
// other takes the next free height. What finds none near its own is left out until there is room again. So no panel knows
// the height of another.
#include <cstdint>
#include <functional>
#include <vector>

#include "engine/base/math.h"

namespace game {
using namespace engine;

enum class HudColumn : uint8_t {  // the earlier ones choose first
    under_clock,                  // what goes on in the match
    medals,                       // of the player's kills
    over_crosshair,               // bands across the screen: a round is over, the line is down
    for_the_dead,
    under_crosshair,  // what the player does, and can do here
    news,             // at the right edge
    over_map,         // in the corner of the small map, upward
    in_the_world,     // at a point of the view, from which it cannot move
};
enum class Weight : uint8_t { hint, news, state, danger };  // the later ones stay where they are

inline bool overlap(Rect a, Rect b) {
    return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

class Columns {
public:
    using Draw = std::function<void(float moved)>;  // by so many whole pixels, downward
    void put(HudColumn column, Weight weight, Rect r, Draw draw) {
        waiting_.push_back({column, weight, r, std::move(draw)});
    }
    bool empty() const { return waiting_.empty(); }
    void take(Rect r) { taken_.push_back(r); }  // a box that never moves
    // Finds a place for all that has been put, and calls `draw` for what has one. `farthest`: pixels from its own.
    void settle(float farthest);

private:
    struct Block {
        HudColumn column;
        Weight weight;
        Rect r;
        Draw draw;
    };
    bool find_place(const Block& block, float farthest, float& moved) const;

    std::vector<Block> waiting_;
    std::vector<Rect> taken_;
};

}  // namespace game
