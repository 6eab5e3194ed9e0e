#include "tools/simulate/royale_record.h"

#include <algorithm>
#include <cstdio>

#include "game/shared/bot.h"

namespace game {
namespace {

constexpr float kGunsAt = 200;  // [s]

float median(std::vector<float> all) {
    if (all.empty()) return -1;
    std::ranges::sort(all);
    return all[all.size() / 2];
}

}  // namespace

void RoyaleRecord::look_at(const Mode& match, float seconds) {
    const RoyaleView* royale = match.royale_view();
    if (!royale) return;
    if (std::exchange(phase_, royale->phase) != royale->phase)
        alive_at_[royale->phase].push_back(float(royale->alive_count));
    int armless = 0;
    for (const Ref<Fighter>& who : match.combatants) {
        if (!who) continue;
        look_at(*who, match.match_time, seconds);
        const auto* bot = dynamic_cast<const BotSoldier*>(who.get());
        armless += who->alive && bot && !bot->has_primary();
    }
    if (unarmed_ < 0 && match.match_time >= kGunsAt) unarmed_ = armless;
}

void RoyaleRecord::look_at(const Fighter& who, float time, float seconds) {
    Life& life = lives_[Ref<Fighter>(const_cast<Fighter*>(&who))];
    const auto* bot = dynamic_cast<const BotSoldier*>(&who);
    if (!who.alive || who.is_skydiving() || !bot) return;
    if (life.landed < 0) life.landed = time, life.gun = who.weapon_id;
    if (life.armed < 0 && bot->has_primary()) life.armed = time - life.landed;
    if (life.met < 0 && bot->target()) life.met = time;
    const bool news = bot->target() || who.time - who.last_shot_time < seconds || life.gun != who.weapon_id;
    life.gun = who.weapon_id;
    life.quiet = news ? 0 : life.quiet + seconds;
    quiet_now_ = std::max(quiet_now_, life.quiet);
}

void RoyaleRecord::count_end(const Mode& match) {
    if (!match.royale_view()) return;
    ++matches_;
    lengths_.push_back(match.match_time);
    for (const auto& [who, life] : lives_) {
        if (life.landed >= 0) landed_.push_back(life.landed);
        if (life.armed >= 0) armed_.push_back(life.armed);
        if (life.met >= 0) met_.push_back(life.met);
    }
    longest_quiet_.push_back(quiet_now_);
    if (unarmed_ >= 0) unarmed_after_.push_back(float(unarmed_));
    lives_.clear();
    phase_ = unarmed_ = -1;
    quiet_now_ = 0;
}

void RoyaleRecord::print() const {
    if (!matches_) return;
    std::printf(
        "%d matches of battle royale, medians:\n    %.0f s long, the longest %.0f s; alive at each circle:",
        matches_, double(median(lengths_)), double(*std::ranges::max_element(lengths_)));
    for (const auto& [phase, alive] : alive_at_)
        if (phase >= 0) std::printf(" %.0f", double(median(alive)));
    std::printf("\n    landed after %.0f s, a gun %.0f s later, the first enemy in sight after %.0f s\n",
                double(median(landed_)), double(median(armed_)), double(median(met_)));
    std::printf("    %.0f without a gun after %.0f s; nothing happened to somebody for %.0f s\n",
                double(median(unarmed_after_)), double(kGunsAt), double(median(longest_quiet_)));
}

}  // namespace game
