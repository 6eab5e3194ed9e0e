/*
 * Turns the pass xp in the career into tiers, and the tiers into rewards that the player collects
 * by hand. Reaching a tier only makes its reward claimable; claim() then puts the index, tier - 1,
 * into the career's claimed set. No list of owned pass items is kept: is_unlocked() and unlocked()
 * work it out from the tier, the claimed set and REWARDS at each call. Items of the rank list skip
 * all this and hang on RankRewards alone.
 */
#include "game/core/career/battle_pass.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/text.h"
#include "game/core/career/progress.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/outfits.h"
#include "game/core/tables/weapon_data.h"

namespace game {

// Rounds down: 7,999 xp is tier 0, 8,000 is tier 1, and from 800,000 on it stays 100. The clamp
// comes before the cast, so a huge xp cannot overflow the int.
int BattlePass::tier_of(int64_t xp) {
    return static_cast<int>(std::clamp<int64_t>(xp / XP_PER_TIER, 0, TIERS));
}

// Pass xp goes on growing after tier 100, so the remainder alone would show progress towards a
// tier that does not exist: 820,000 xp would give 4,000.
int BattlePass::tier_xp() {
    return tier() >= TIERS ? 0 : static_cast<int>(Career::get().pass.xp % XP_PER_TIER);
}

std::string BattlePass::reward_name(const PassReward& reward) {
    if (reward.kind == "xp") return fmt::format("{} XP", reward.xp);
    if (reward.kind == "arma") return std::string(WeaponData::skin_name(reward.id));
    if (reward.kind == "carro") {
        const CarPaint* paint = CAR_PAINTS.find(reward.id);
        return std::string(paint ? paint->name : "");
    }
    const OutfitDef* outfit = OUTFITS.find(reward.id);
    return std::string(outfit ? outfit->name : "");
}

std::vector<int> BattlePass::claimable() {
    std::vector<int> open;
    for (int i = 0; i < tier(); ++i) {
        if (!is_claimed(i)) open.push_back(i);
    }
    return open;
}

// can_claim() also guards the index into REWARDS. The claim is recorded before xp is paid, so
// anything that the payment sets off already finds the tier claimed and cannot pay it twice.
bool BattlePass::claim(int i) {
    if (!can_claim(i)) return false;
    Career& career = Career::get();
    career.pass.claimed.insert(i);
    career.touch();
    const PassReward& reward = REWARDS[static_cast<size_t>(i)];
    if (reward.kind == "xp") Progress::add_xp(reward.xp, "passe de batalha", 0);
    return true;
}

bool BattlePass::is_complete() {
    // Needed besides the loop, because the claimed indices come from the file and may lie above
    // the tier that the xp gives.
    if (tier() < BONUS_TIERS) return false;
    for (int i = 0; i < BONUS_TIERS; ++i) {
        if (!is_claimed(i)) return false;
    }
    return true;
}

void BattlePass::add_xp(int64_t amount) {
    Career& career = Career::get();
    int before = tier();
    career.pass.xp += amount;
    // One message for each tier crossed: 20,000 xp on top of 32,000 leads from tier 4 to 6 and
    // reports REWARDS[4] and REWARDS[5]. At tier 100 the loop does not run.
    for (int t = before + 1; t <= tier(); ++t) {
        career.match_events.push_back(
            fmt::format("PASSE NIVEL {}: {} (colete no menu do passe)", t,
                        to_upper(reward_name(REWARDS[static_cast<size_t>(t) - 1]))));
    }
}

// Kind has to match as well as id, since "brasa" is both a weapon skin and a car paint.
bool BattlePass::is_unlocked(std::string_view kind, std::string_view id) {
    if (RankRewards::is_rank_item(kind, id)) return RankRewards::reached(kind, id);
    for (int i = 0; i < tier(); ++i) {
        const PassReward& reward = REWARDS[static_cast<size_t>(i)];
        if (reward.kind == kind && reward.id == id && is_claimed(i)) return true;
    }
    return false;
}

std::vector<std::string_view> BattlePass::unlocked(std::string_view kind) {
    std::vector<std::string_view> ids;
    for (int i = 0; i < tier(); ++i) {
        const PassReward& reward = REWARDS[static_cast<size_t>(i)];
        if (reward.kind == kind && is_claimed(i)) ids.push_back(reward.id);
    }
    for (std::string_view id : RankRewards::unlocked(kind)) ids.push_back(id);
    return ids;
}

bool BattlePass::owns(std::string_view kind, std::string_view id) {
    return id.empty() || is_unlocked(kind, id);
}

std::vector<std::string_view> BattlePass::obtainable(std::string_view kind) {
    std::vector<std::string_view> ids;
    auto add = [&](std::string_view of, std::string_view id) {
        if (of == kind && std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
    };
    for (const PassReward& reward : REWARDS) add(reward.kind, reward.id);
    for (const RankItem& item : RankRewards::LIST) add(item.kind, item.id);
    return ids;
}

// Asks the ranks first, in the same order as is_unlocked(). The tier is an index: the outfit
// "noturno", reward of tier 10, gives 9.
BattlePass::Source BattlePass::source_of(std::string_view kind, std::string_view id) {
    if (const RankItem* item = RankRewards::_entry(kind, id)) return {.rank = item->rank};
    for (int i = 0; i < int(REWARDS.size()); ++i)
        if (REWARDS[size_t(i)].kind == kind && REWARDS[size_t(i)].id == id) return {.tier = i};
    return {};
}

bool BattlePass::skin_allowed(std::string_view skin) {
    if (RankRewards::is_rank_item("operador", skin)) return RankRewards::reached("operador", skin);
    bool bonus = std::find(std::begin(BONUS_SKINS), std::end(BONUS_SKINS), skin) != std::end(BONUS_SKINS);
    return !bonus || is_complete();
}

std::string BattlePass::skin_lock_text(std::string_view skin) {
    const RankItem* item = RankRewards::_entry("operador", skin);
    if (!item) return "  (complete o passe)";
    return fmt::format("  (patente {})", Progress::rank_name(item->rank));
}

void BattlePass::load_from(const ConfigFile& file, PassState& pass, Locker& locker) {
    pass.xp = std::clamp<int64_t>(file.get("passe", "xp").whole(), 0, 1'000'000'000);
    pass.claimed.clear();
    // A missing entry and an empty list differ: the empty list means that nothing was collected
    // yet. Entries that are not numbers become -1, which no tier index matches.
    if (const Value* collected = file.find("passe", "coletados")) {
        if (const List* list = collected->as<List>()) {
            for (const Value& i : *list) pass.claimed.insert(static_cast<int>(i.whole(-1)));
        }
    } else {  // files from before rewards were collected by hand
        // 20,000 xp marks indices 0 and 1. This does not go through claim(), so xp rewards are not
        // paid again.
        for (int i = 0; i < tier_of(pass.xp); ++i) pass.claimed.insert(i);
    }
    load_locker(file, locker);
}

void BattlePass::save_to(ConfigFile& file, const PassState& pass, const Locker& locker) {
    file.set("passe", "xp", pass.xp);
    file.set("passe", "coletados", List(pass.claimed.begin(), pass.claimed.end()));
    save_locker(file, locker);
}

}  // namespace game
