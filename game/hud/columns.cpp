#include "game/hud/columns.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace game {

void Columns::settle(float farthest) {
    std::vector<Block> blocks = std::exchange(waiting_, {});
    std::ranges::stable_sort(blocks, [](const Block& a, const Block& b) {
        return std::tuple(a.column, b.weight) < std::tuple(b.column, a.weight);
    });
    std::vector<std::pair<const Block*, float>> placed;
    for (const Block& it : blocks) {
        float moved = 0;
        if (!find_place(it, it.column == HudColumn::in_the_world ? 0 : farthest, moved)) continue;
        taken_.push_back({it.r.x, it.r.y + moved, it.r.w, it.r.h});
        placed.emplace_back(&it, moved);
    }
    const size_t count = taken_.size();
    for (const auto& [block, moved] : placed) block->draw(moved);
    taken_.resize(count);  // boxes that belong to a block have their place already
}

// Each time that something is in the way, the block moves on to its end.
bool Columns::find_place(const Block& block, float farthest, float& moved) const {
    const Rect& r = block.r;
    const bool upward = block.column == HudColumn::over_map;
    const auto in_the_way = [&] {
        return std::ranges::find_if(taken_, [&](const Rect& it) {
            return overlap({r.x, r.y + moved, r.w, r.h}, it);
        });
    };
    for (auto it = in_the_way(); it != taken_.end(); it = in_the_way()) {
        const float before = moved;
        moved = upward ? std::min(std::floor(it->y - r.h - r.y), before - 1)
                       : std::max(std::ceil(it->y + it->h - r.y), before + 1);
        if (std::abs(moved) > farthest) return false;
    }
    return true;
}

}  // namespace game
