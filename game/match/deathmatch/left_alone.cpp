#include "game/match/deathmatch/left_alone.h"

#include <algorithm>
#include <utility>

namespace game {
namespace {

constexpr float kEvery = 1;  // [s]

}  // namespace

void LeftAlone::look_round(const std::vector<Ref<Fighter>>& all, float dt) {
    since_ += dt;
    if (since_ < kEvery) return;
    count(all);
    const auto it = std::ranges::find(all, sought_);
    if (it == all.end() || alone_[size_t(it - all.begin())] < PATIENCE) sought_ = nullptr;
    if (!sought_ || !who_seeks_ || !who_seeks_->alive || searched_ > SEARCH) choose_nearest(all);
    // Told again and again, since every shot that the bot hears leads it elsewhere.
    constexpr float kUnhurt = 3;  // [s]
    if (who_seeks_ && !who_seeks_->target() && who_seeks_->since_damage > kUnhurt)
        who_seeks_->hunt(sought_->world_position(), 2 * kEvery);
}

// A fighter who sees an enemy is not alone, and neither is one who is seen.
void LeftAlone::count(const std::vector<Ref<Fighter>>& all) {
    alone_.resize(all.size());
    for (size_t i = 0; i < all.size(); ++i) alone_[i] = all[i] && all[i]->alive ? alone_[i] + since_ : 0;
    searched_ += std::exchange(since_, 0.0f);
    for (size_t i = 0; i < all.size(); ++i) {
        const auto* bot = dynamic_cast<const BotSoldier*>(all[i].get());
        const Fighter* seen = bot && bot->alive ? bot->target() : nullptr;
        if (!seen) continue;
        alone_[i] = 0;
        const auto it = std::ranges::find(all, seen, &Ref<Fighter>::get);
        if (it != all.end()) alone_[size_t(it - all.begin())] = 0;
    }
}

void LeftAlone::choose_nearest(const std::vector<Ref<Fighter>>& all) {
    const Ref<BotSoldier> last = std::exchange(who_seeks_, nullptr);
    searched_ = 0;
    const auto longest = std::ranges::max_element(alone_);
    if (longest == alone_.end() || *longest < PATIENCE) return;
    sought_ = all[size_t(longest - alone_.begin())];
    float nearest = kInfinity;
    for (const Ref<Fighter>& one : all) {
        auto* bot = dynamic_cast<BotSoldier*>(one.get());
        if (!bot || !bot->alive || bot->puppet || bot->target() || one == sought_ || bot == last) continue;
        const float way = glm::distance(bot->world_position(), sought_->world_position());
        if (way < nearest) nearest = way, who_seeks_ = bot;
    }
}

}  // namespace game
