/*
 * Turns what happens in a match into XP, levels, ranks, mission progress and statistics per mode.
 * Reports of kills, bomb events and the end of a match go to add_xp, which pays the battle pass,
 * raises the level and writes the match log, and to advance, which moves the daily missions and
 * pays them through add_xp in turn. They share the Career that Career::get() returns. on_match_end
 * has to come last: it builds the end screen's text from match_xp and match_events, then clears
 * both.
 */
#include "game/core/career/progress.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "engine/base/text.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/sound/music.h"

namespace game {
namespace {

// The index is the rank number that rank_of returns and that RankItem::rank is compared with, so a
// row put in between would shift the unlocks of the ranks above it.
constexpr RankName kRanks[] = {
    {"Soldado", "Praca"},
    {"Cabo", "Praca"},
    {"Terceiro-Sargento", "Praca"},
    {"Segundo-Sargento", "Praca"},
    {"Primeiro-Sargento", "Praca"},
    {"Subtenente", "Praca"},
    {"Primeiro-Subtenente", "Praca"},
    {"Aspirante", "Oficial"},
    {"2º Tenente", "Oficial"},
    {"1º Tenente", "Oficial"},
    {"Capitao", "Oficial"},
    {"Major", "Oficial"},
    {"Tenente-Coronel", "Oficial"},
    {"Coronel", "Oficial"},
    {"Brigadeiro", "Oficial-general"},
    {"General de Divisao", "Oficial-general"},
    {"General de Exercito", "Oficial-general"},
};
// Index of the last row of kRanks. The clamps in rank_of and rank_name rely on it, so it has to
// change along with the table.
constexpr int kTopRank = 16;

// An empty reason keeps the reward out of the log; on_kill uses this so that kills don't flood it.
void log_reward(Career& career, int64_t amount, std::string_view reason) {
    if (!reason.empty()) career.match_events.push_back(fmt::format("+{} XP  {}", amount, reason));
}

void log_rank(Career& career, int rank) {
    career.match_events.push_back(fmt::format("NOVA PATENTE: {}!", to_upper(Progress::rank_name(rank))));
    std::string prize = RankRewards::text_of(rank);
    if (prize != RankRewards::INSIGNIA) career.match_events.push_back("LIBEROU: " + to_upper(prize));
}

// Creates a zeroed entry for a mode that has none yet, unlike Progress::stat_of, which leaves the
// map as it is.
ModeStats& stats_of(Career& career, std::string_view mode) { return career.stats[std::string(mode)]; }

int win_xp(std::string_view mode) {
    for (const auto& [name, xp] : Progress::XP_WIN) {
        if (name == mode) return xp;
    }
    return 2000;
}

// The lines of the log that the end screen repeats.
bool is_news(std::string_view line) {
    // These prefixes have to match the texts that add_xp, log_rank and the daily missions push.
    // Lines such as "+500 XP  partida terminada" fall through, since the summary opens with their
    // sum.
    return line.starts_with("SUBIU") || line.starts_with("NOVA") || line.starts_with("LIBEROU") ||
           line.starts_with("MISSAO") || line.starts_with("PASSE");
}

std::string summary(const Career& career) {
    std::vector<std::string> lines{fmt::format("+{} XP nesta partida", career.match_xp)};
    std::copy_if(career.match_events.begin(), career.match_events.end(), std::back_inserter(lines), is_news);
    lines.push_back(fmt::format("Nivel {}  -  {}   ({} / {} XP)", career.level,
                                Progress::rank_name(Progress::rank_of(career.level)), career.xp,
                                Progress::xp_to_next(career.level)));
    return join(lines, "\n");
}

}  // namespace

const std::span<const RankName> Progress::RANKS{kRanks};

// Level 31 gives 30 / 31 = 0 and level 32 gives 1. Levels 497 to 499 would already divide to 16,
// but the clamp holds them at 15, so that the top rank begins at MAX_LEVEL.
int Progress::rank_of(int level) {
    return level >= MAX_LEVEL ? kTopRank : std::clamp((level - 1) / LEVELS_PER_RANK, 0, kTopRank - 1);
}

std::string_view Progress::rank_name(int rank) {
    return RANKS[static_cast<size_t>(std::clamp(rank, 0, kTopRank))].name;
}

// Expects a rank of 0 or more: rank 1 begins at 1 + 31 = 32, rank 15 at 466.
int Progress::rank_first_level(int rank) { return rank >= kTopRank ? MAX_LEVEL : 1 + LEVELS_PER_RANK * rank; }

int Progress::rank_last_level(int rank) {
    if (rank >= kTopRank) return MAX_LEVEL;
    // Rank 15 takes the levels left over by the division: it ends at 499 instead of 31 * 16 = 496,
    // in step with the clamp in rank_of.
    return rank == kTopRank - 1 ? MAX_LEVEL - 1 : LEVELS_PER_RANK * (rank + 1);
}

ModeStats Progress::stat_of(std::string_view mode) {
    const auto& stats = Career::get().stats;
    auto it = stats.find(mode);
    return it == stats.end() ? ModeStats{} : it->second;
}

void Progress::add_xp(int64_t amount, std::string_view reason, double pass_share) {
    Career& career = Career::get();
    if (amount <= 0) return;
    career.touch();
    // Comes before the test for the top level, so the pass goes on earning when the career can't
    // rise any more. The fraction is cut off: 75 at a share of 0.5 gives 37.
    BattlePass::add_xp(static_cast<int64_t>(static_cast<double>(amount) * pass_share));
    if (career.level >= MAX_LEVEL) return log_reward(career, amount, reason);

    constexpr int64_t kMost = std::numeric_limits<int64_t>::max();
    // Adds up to the largest int64_t and stops there; a plain sum could overflow, which is
    // undefined for signed numbers.
    for (int64_t* sum : {&career.match_xp, &career.total_xp, &career.xp})
        *sum += std::min(amount, kMost - *sum);
    int rank = current_rank();
    // One reward can lift several levels. At level 1 with 3900 XP, 8000 more make 11900: minus
    // 4000 is level 2, minus 4200 is level 3, and the 3700 left are below the 4400 needed next.
    while (career.level < MAX_LEVEL && career.xp >= xp_to_next(career.level)) {
        career.xp -= xp_to_next(career.level);
        ++career.level;
        career.match_events.push_back(fmt::format("SUBIU PARA O NIVEL {}!", career.level));
    }
    if (career.level == MAX_LEVEL) career.xp = 0;
    // Compared after the loop, so a reward that crosses several levels announces just the rank it
    // ends in.
    if (current_rank() != rank) log_rank(career, current_rank());
    log_reward(career, amount, reason);
}

// One kill can move several missions: a rifle headshot in tdm pays 150 XP and advances kills_any,
// headshots, kills_rifle, kills_tdm and headshots_tdm. A family outside the list of guns simply
// has no event of its own.
void Progress::on_kill(std::string_view mode, std::string_view family, bool headshot, bool melee) {
    add_xp(XP_KILL + (headshot ? XP_HEADSHOT : 0), "");
    advance("kills_any");
    if (headshot) advance("headshots");
    if (melee) advance("kills_knife");
    for (std::string_view gun : {"rifle", "smg", "sniper", "pistol", "shotgun"}) {
        if (family == gun) advance("kills_" + std::string(gun));
    }
    if (mode == "tdm") {
        advance("kills_tdm");
        if (headshot) advance("headshots_tdm");
        if (melee) advance("knife_tdm");
    } else if (mode == "bomba") {
        advance("kills_bomb");
    } else if (mode == "br") {
        advance("kills_br");
        if (headshot) advance("headshots_br");
    }
    Career& career = Career::get();
    ++stats_of(career, mode).kills;
    career.touch();
}

void Progress::on_death(std::string_view mode) {
    Career& career = Career::get();
    ++stats_of(career, mode).deaths;
    career.touch();
}

void Progress::on_bomb_event(std::string_view kind) {
    if (kind == "plant") {
        add_xp(XP_PLANT, "bomba armada");
        advance("bomb_plant");
    } else if (kind == "defuse") {
        add_xp(XP_DEFUSE, "bomba desarmada");
        advance("bomb_defuse");
    } else if (kind == "round") {
        add_xp(XP_ROUND_WIN, "round vencido");
        advance("bomb_rounds");
    }
}

std::string Progress::on_match_end(std::string_view mode, bool won, int placement) {
    Music::finish(won);
    Career& career = Career::get();
    add_xp(XP_MATCH, "partida terminada");
    if (won) add_xp(win_xp(mode), "vitoria");
    if (mode == "br" && placement >= 1 && placement <= 10) {
        // First place gives 10 * 150 = 1500 XP, tenth 150. The range test above keeps out 0, which
        // stands for no placement.
        add_xp((11 - placement) * 150, fmt::format("top {}", placement));
        advance("br_top10");
        if (placement <= 3) advance("br_top3");
    }
    if (mode == "br" && won) advance("br_win");
    advance("matches_any");

    ModeStats& stats = stats_of(career, mode);
    ++stats.matches;
    ++(won ? stats.wins : stats.losses);
    career.touch();

    if (mode == "br") advance("br_matches");
    if (mode == "tdm") advance("tdm_matches");
    if (mode == "tdm" && won) advance("tdm_win");
    if (mode == "bomba") advance("bomb_matches");
    if (mode == "bomba" && won) advance("bomb_win");

    // Has to follow the rewards and missions above, whose lines it collects, and precede
    // reset_match, which empties the log it reads.
    std::string text = summary(career);
    reset_match();
    return text;
}

void Progress::reset_match() {
    Career& career = Game::current().state<Career>();  // does not read the file
    career.match_xp = 0;
    career.match_events.clear();
}

}  // namespace game
