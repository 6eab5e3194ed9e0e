/*
 * Gathers figures from matches of battle royale and prints their medians. look_at() follows the
 * running match at regular intervals and keeps a Life for each fighter; count_end() moves what was
 * learnt into lists that outlast the match and clears the rest for the next one. Other modes have
 * no royale view and are passed over.
 */
#include "tools/simulate/royale_record.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/printf_text.h"
#include "game/shared/bot.h"
#include "game/shared/chest.h"

namespace game {
namespace {

constexpr float kGunsAt = 200;  // [s]

// Of an even number it takes the upper of the two in the middle: 10, 20, 30, 40 gives 30. Empty
// gives -1, which is then printed as it is.
float median(std::vector<float> all) {
    if (all.empty()) return -1;
    std::ranges::sort(all);
    return all[all.size() / 2];
}

}  // namespace

void RoyaleRecord::look_at(const Mode& match, float seconds) {
    const RoyaleView* royale = match.royale_view();
    if (!royale) return;
    // Stores the new phase and compares the old one, so the number alive is noted once at each
    // change.
    if (std::exchange(phase_, royale->phase) != royale->phase)
        alive_at_[royale->phase].push_back(float(royale->alive_count));
    int armless = 0;
    for (const Ref<Fighter>& who : match.combatants) {
        if (!who) continue;
        look_at(*who, match.match_time, seconds);
        const auto* bot = dynamic_cast<const BotSoldier*>(who.get());
        const bool lacks = who->alive && bot && !bot->has_primary();
        armless += lacks;
        const Vec3 at = who->world_position();
        // unarmed_ is set after the loop, so this one look, the first at 200 s or later, names
        // every living bot without a gun.
        if (lacks && unarmed_ < 0 && match.match_time >= kGunsAt)
            std::printf("    no gun after %.0f s: %s at %.0f %.0f %.0f, landed after %.0f s\n",
                        double(kGunsAt), who->display_name.c_str(), double(at.x), double(at.y), double(at.z),
                        double(lives_[who].landed));
    }
    if (unarmed_ < 0 && match.match_time >= kGunsAt) unarmed_ = armless;
}

void RoyaleRecord::look_at(const Fighter& who, float time, float seconds) {
    Life& life = lives_[Ref<Fighter>(const_cast<Fighter*>(&who))];
    const auto* bot = dynamic_cast<const BotSoldier*>(&who);
    if (!who.alive || who.is_skydiving() || !bot) return;
    // Must come before the next line, which counts from the landing: landed at 40 s with a gun at
    // 65 s gives 25. met, however, is counted from the start of the match.
    if (life.landed < 0) life.landed = time, life.gun = who.weapon_id;
    if (life.armed < 0 && bot->has_primary()) life.armed = time - life.landed;
    if (life.met < 0 && bot->target()) life.met = time;
    const int bag = bot->plates + bot->bandages + bot->frags + bot->smokes + bot->molotovs + bot->has_lantern;
    // A bag that shrinks is no find, since things get used; any change of weapon counts as one.
    const bool found = life.gun != who.weapon_id || bag > life.bag;
    life.gun = who.weapon_id, life.bag = bag;
    // The whole condition up to the question mark sets the clock to 0: an enemy, a find, or a shot
    // since the last look.
    life.quiet = bot->target() || found || who.time - who.last_shot_time < seconds ? 0 : life.quiet + seconds;
    // Goes on just for a new record of this match. While the same quiet lasts, each look writes
    // the text anew, so it ends up telling the last moment.
    if (life.quiet <= quiet_now_) return;
    quiet_now_ = life.quiet;
    const Vec3 at = who.world_position();
    quietest_ = printf_text("%s until %.0f s, %s, at %.0f %.0f %.0f", who.display_name, time,
                            bot->has_primary() ? "armed" : "no gun", at.x, at.y, at.z);
}

void RoyaleRecord::count_end(const Mode& match) {
    if (!match.royale_view()) return;
    ++matches_;
    lengths_.push_back(match.match_time);
    for (const auto& [who, life] : lives_) {
        // What never happened is still -1 and is left out, so each median covers those to whom it
        // did happen.
        if (life.landed >= 0) landed_.push_back(life.landed);
        if (life.armed >= 0) armed_.push_back(life.armed);
        if (life.met >= 0) met_.push_back(life.met);
    }
    longest_quiet_.push_back(quiet_now_);
    std::printf("    nothing happened for %.0f s to %s\n", double(quiet_now_), quietest_.c_str());
    // Reads the crates from the current game, so this must run while the match's scene still
    // stands.
    for (const Object* it : Game::current().group(Group::supply_drop))
        if (const auto* crate = dynamic_cast<const ChestBody*>(it)) ++crates_, opened_ += crate->is_open;
    // A match that ended before the look at 200 s adds nothing.
    if (unarmed_ >= 0) unarmed_after_.push_back(float(unarmed_));
    lives_.clear();
    // Back to -1, so that the next match notes its first circle and counts its unarmed again.
    phase_ = unarmed_ = -1;
    quiet_now_ = 0;
}

void RoyaleRecord::print() const {
    // Without a match the list of lengths is empty and has no longest entry to read.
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
    std::printf("    %d of %d crates from the air were opened\n", opened_, crates_);
}

}  // namespace game
