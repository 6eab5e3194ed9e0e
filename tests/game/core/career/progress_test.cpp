/*
 * Checks how XP turns into levels, ranks and pass tiers, and how the daily missions are drawn,
 * advanced, paid and exchanged. The tests set up the shared Career by hand, call Progress as a
 * match would, and read the outcome from the same Career. What happened is also logged as lines in
 * match_events, whose texts and order are part of what is expected, until on_match_end sums them
 * up and clears them. The day comes from Clock, which tests move to get new missions.
 */
#include "game/core/career/progress.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/core/career/battle_pass.h"
#include "game/core/tables/weapon_data.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

class ProgressTest : public CoreTest {
protected:
    Career& career() { return Career::get(); }
    // Sets the level with nothing gained inside it. The total XP stays as it was and no event is
    // logged.
    void reach(int level) {
        career().level = level;
        career().xp = 0;
    }
    // Renews first, so that the day's ten missions exist and aren't drawn over these later. Slots
    // beyond the given ids keep what was drawn, and there must not be more ids than slots.
    void give_missions(std::vector<std::string> ids) {  // the first ones of the day
        Progress::renew_dailies();
        for (size_t i = 0; i < ids.size(); ++i) {
            const MissionKind& kind = Progress::DAILY_POOL[ids[i]];
            career().dailies[i] = {ids[i],
                                   std::string(kind.text),
                                   kind.goal,
                                   kind.xp,
                                   std::string(kind.cat),
                                   std::string(kind.event),
                                   0,
                                   false};
        }
    }
    // Counts the events that begin with a text, as the rest of a line may hold names or numbers.
    int logged(std::string_view begin) {
        const auto& log = career().match_events;
        return static_cast<int>(
            std::count_if(log.begin(), log.end(), [&](auto& line) { return line.starts_with(begin); }));
    }
};

TEST_F(ProgressTest, LevelsFollowTheirCost) {
    Progress::add_xp(3999, "");
    EXPECT_EQ(Progress::level(), 1);
    // Level 1 costs 4000: 3999 stay inside it, and one more moves on with 0 left.
    Progress::add_xp(1, "");
    EXPECT_EQ(Progress::level(), 2);
    EXPECT_EQ(Progress::xp(), 0);
    reach(1);
    career().match_events.clear();
    // Two levels in one go: 4000 for the first and 4200 for the second use up the 8200 exactly.
    // The gain itself is logged last, after the levels it brought.
    Progress::add_xp(8200, "teste");
    EXPECT_EQ(Progress::level(), 3);
    EXPECT_EQ(Progress::xp(), 0);
    EXPECT_EQ(logged("SUBIU PARA O NIVEL"), 2);
    EXPECT_EQ(career().match_events.back(), "+8200 XP  teste");
}

TEST_F(ProgressTest, RanksCoverAllLevels) {
    int64_t cost = 0;
    // The XP needed in all to enter each of the 17 ranks. The cost rises by 200 a level, so the 31
    // levels of the first rank make 31 * 4000 + 200 * 465 = 217000.
    int64_t first[] = {0,       217000,   626200,   1227600,  2021200,  3007000,  4185000,  5555200, 7117600,
                       8872200, 10819000, 12958000, 15289200, 17812600, 20528200, 23436000, 26846200};
    for (int level = 1; level <= Progress::MAX_LEVEL; ++level) {
        int rank = Progress::rank_of(level);
        EXPECT_LE(Progress::rank_first_level(rank), level);
        EXPECT_GE(Progress::rank_last_level(rank), level);
        if (Progress::rank_first_level(rank) == level) {
            EXPECT_EQ(cost, first[rank]) << rank;
        }
        // Added after the check, so that cost holds what the levels before this one took.
        cost += Progress::xp_to_next(level);
    }
}

TEST_F(ProgressTest, ANewRankTellsItsPrize) {
    // The step from 31 to 32 costs 10000, which also passes the 8000 of the first pass tier. The
    // events must come in this order: tier, level, rank, prize, gain.
    reach(31);
    Progress::add_xp(Progress::xp_to_next(31), "vitoria");
    EXPECT_EQ(
        career().match_events,
        (std::vector<std::string>{"PASSE NIVEL 1: SELVA (colete no menu do passe)", "SUBIU PARA O NIVEL 32!",
                                  "NOVA PATENTE: CABO!", "LIBEROU: ACO QUENTE", "+10000 XP  vitoria"}));
}

TEST_F(ProgressTest, TheTopLevelFeedsOnlyThePass) {
    reach(499);
    // The 777 beyond the last level are dropped and don't stay as XP inside it.
    Progress::add_xp(Progress::xp_to_next(499) + 777, "");
    EXPECT_EQ(Progress::current_rank(), 16);
    EXPECT_EQ(Progress::xp(), 0);
    int64_t total = Progress::total_xp(), match = career().match_xp, pass = career().pass.xp;
    Progress::add_xp(1000, "contrato");
    EXPECT_EQ(Progress::total_xp(), total);
    EXPECT_EQ(career().match_xp, match);
    // At the top a gain counts for neither the total nor the match, but the pass takes it in full.
    EXPECT_EQ(career().pass.xp, pass + 1000);
    EXPECT_EQ(career().match_events.back(), "+1000 XP  contrato");
}

TEST_F(ProgressTest, SumsUpAMatch) {
    // Fills all ten slots with missions that the end of a "br" match doesn't advance. A mission
    // drawn for the day might otherwise pay in the middle and change the sums.
    give_missions({"kills_br", "kills_br_hard", "headshots_br", "kills_tdm", "tdm_win", "knife_tdm",
                   "bomb_win", "bomb_plant", "kills_bomb", "kills_knife"});
    std::string text = Progress::on_match_end("br", true, 1);
    // A win in first place is worth 5000: 4000 finish level 1 and 1000 of 4200 remain in level 2.
    EXPECT_EQ(text, "+5000 XP nesta partida\nSUBIU PARA O NIVEL 2!\nNivel 2  -  Soldado   (1000 / 4200 XP)");
    EXPECT_EQ(career().match_xp, 0);
    EXPECT_TRUE(career().match_events.empty());
    // Starting with a bare 500 also shows that the first match's XP was cleared and not counted
    // again.
    EXPECT_TRUE(Progress::on_match_end("br", false, 11).starts_with("+500 XP"));
    EXPECT_EQ(Progress::stat_of("br"), (ModeStats{2, 1, 1, 0, 0}));
    EXPECT_EQ(Progress::stat_of("zona"), ModeStats{});
}

TEST_F(ProgressTest, TheLargestSumStaysTheLargest) {
    // Only 5 below the limit, so adding 100 would overflow; the sum has to stop at the largest
    // value.
    career().total_xp = std::numeric_limits<int64_t>::max() - 5;
    Progress::add_xp(100, "");
    EXPECT_EQ(career().total_xp, std::numeric_limits<int64_t>::max());
}

TEST_F(ProgressTest, OneKillAdvancesAllItsMissions) {
    give_missions({"kills_any", "headshots", "kills_knife", "kills_tdm", "kills_tdm_hard", "headshots_tdm",
                   "knife_tdm", "kills_br", "kills_rifle", "kills_bomb"});
    // One knife kill with a headshot in "tdm" counts for the first seven missions, which ask for a
    // kill, a headshot or a knife there or anywhere. Those of "br", rifles and "bomba" stay at 0.
    Progress::on_kill("tdm", "knife", true, true);
    std::vector<int> progress;
    for (const Mission& m : career().dailies) progress.push_back(m.prog);
    EXPECT_EQ(progress, (std::vector{1, 1, 1, 1, 1, 1, 1, 0, 0, 0}));
    EXPECT_EQ(Progress::stat_of("tdm").kills, 1);
}

// Whatever a day may ask for, some deed in some match counts for it.
TEST_F(ProgressTest, EveryMissionCanBeDone) {
    // Does every deed there is to count: a headshot with each weapon in three modes, a match won
    // in first place and each bomb event.
    auto play = [] {
        for (const char* mode : {"br", "tdm", "bomba"}) {
            for (const WeaponDef& gun : WeaponData::DEFS) Progress::on_kill(mode, gun.model, true, gun.melee);
            Progress::on_match_end(mode, true, 1);
        }
        for (const char* deed : {"plant", "defuse", "round"}) Progress::on_bomb_event(deed);
    };
    for (const MissionKind& kind : Progress::DAILY_POOL) {
        // Only slot 0 is looked at, and each kind starts there again from 0.
        give_missions({std::string(kind.id)});
        play();
        EXPECT_GT(career().dailies[0].prog, 0) << kind.id;
    }
}

TEST_F(ProgressTest, MissionsAndTheirBonusPayOnce) {
    Progress::renew_dailies();
    // All missions are finished by hand, without pay. The first is then replaced by one at 19, so
    // a single kill completes it and the whole day with it.
    for (Mission& m : career().dailies) {
        m.done = true;
        m.prog = m.goal;
    }
    give_missions({"kills_tdm"});
    career().dailies[0].prog = 19;
    career().match_events.clear();
    int64_t before = Progress::total_xp(), pass = career().pass.xp;
    Progress::advance("kills_tdm");
    // The second call must change nothing: the mission and the bonus have both been paid.
    Progress::advance("kills_tdm");
    EXPECT_EQ(Progress::total_xp() - before, 1500 + 8000);
    // The pass gets half of what missions and their bonus pay: 750 of 1500 and 4000 of 8000.
    EXPECT_EQ(career().pass.xp - pass, 750 + 4000);
    EXPECT_EQ(logged("MISSAO COMPLETA"), 2);
    EXPECT_TRUE(Progress::today_list().back().done);
    EXPECT_FALSE(Progress::reroll(0));
}

TEST_F(ProgressTest, EverybodyGetsTheSameMissionsOfADay) {
    // Renews before reading, so the list follows the clock at the moment of the call.
    auto ids = [&] {
        std::vector<std::string> list;
        Progress::renew_dailies();
        for (const Mission& m : career().dailies) list.push_back(m.id);
        return list;
    };
    // Pinned: machines of all versions must draw the same.
    EXPECT_EQ(join(ids(), " "),
              "br_win br_top10 br_matches knife_tdm headshots_tdm kills_tdm_hard bomb_win bomb_defuse "
              "kills_bomb kills_smg");
    auto monday = ids();
    Clock::replace(kNoon + kDay);
    EXPECT_NE(ids(), monday);
    Clock::replace(kNoon);
    // Back on the first day the same list appears, so the draw depends on the day and not on what
    // was drawn between.
    EXPECT_EQ(ids(), monday);
    std::vector<std::string> cats;
    for (const Mission& m : career().dailies) cats.push_back(m.cat);
    // Three missions for each of the modes and one general one, in fixed places; the exchange test
    // counts on slot 4 being "tdm".
    EXPECT_EQ(join(cats, " "), "br br br tdm tdm tdm bomba bomba bomba geral");
}

TEST_F(ProgressTest, RerollsStayInTheirCategory) {
    for (int left = 3; left > 0; --left) {
        EXPECT_EQ(Progress::rerolls_left(), left);
        auto before = career().dailies;
        ASSERT_TRUE(Progress::reroll(4));
        EXPECT_EQ(career().dailies[4].cat, "tdm");
        // The new mission must differ from all ten of before, so it neither comes back itself nor
        // doubles another.
        for (const Mission& m : before) EXPECT_NE(career().dailies[4].id, m.id);
    }
    EXPECT_FALSE(Progress::reroll(4));
    Clock::replace(kNoon + kDay);
    // The next day has its three exchanges again. Slots run from 0 to 9, and asking for one
    // outside must not use any up.
    EXPECT_FALSE(Progress::reroll(10));
    EXPECT_FALSE(Progress::reroll(-1));
    EXPECT_EQ(Progress::rerolls_left(), 3);
}

TEST_F(ProgressTest, TellsTheTimeToTheNextDay) {
    EXPECT_EQ(Progress::time_to_reset(), "12H 0M");
    // 61 seconds before midnight: seconds are cut off and not rounded up, which leaves one minute.
    Clock::replace(kNoon + kDay / 2 - 61);
    EXPECT_EQ(Progress::time_to_reset(), "0H 1M");
}

}  // namespace
}  // namespace game
