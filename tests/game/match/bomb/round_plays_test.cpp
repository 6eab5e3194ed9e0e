/*
 * Feeds made-up rounds to a fresh RoundPlays and compares the sentence it picks for team 0, which
 * pins both the wording and the order in which deeds outrank one another.
 */
#include "game/match/bomb/round_plays.h"

#include <gtest/gtest.h>

#include "game/shared/bot.h"

namespace game {
namespace {

TEST(RoundPlays, TheHighlightNamesTheBestDeed) {
    Game game;
    Game::Use use(game);
    auto hero = make<BotSoldier>(), victim = make<BotSoldier>();
    hero->team = 0, hero->display_name = "Lobo";
    victim->team = 1;
    struct Case {
        int kills, heads;
        bool plant, defuse;
        int alive;  // of the bot's team
        std::string_view text;
    };
    // Rows that fit several deeds show which one is told: five kills by the last one alive who
    // also defused give the ace, while a plant with one kill is told as a plant even though its
    // maker was alone.
    const Case cases[] = {
        {0, 0, false, false, 3, ""},
        {1, 1, false, false, 3, "Lobo fez o abate com AK-47 (1 na cabeca)"},
        {2, 0, false, false, 3, "Lobo fez 2 abates com AK-47"},
        {2, 0, false, false, 1, "CLUTCH! Lobo ganhou sozinho, com 2 abates"},
        {5, 2, false, true, 1, "ACE! Lobo eliminou o time inteiro com AK-47 (2 na cabeca)"},
        {2, 0, false, true, 3, "Lobo desarmou a bomba e fez 2 abates"},
        {1, 0, true, false, 1, "Lobo armou a bomba e fez 1 abate"},
    };
    for (const Case& it : cases) {
        RoundPlays plays;
        for (int i = 0; i < it.kills; ++i) plays.count({hero.get(), *victim, i < it.heads, "AK-47"});
        plays.count({hero.get(), *hero, false, "Granada"});  // counts for nothing
        if (it.plant) plays.of(*hero).plant = true;
        if (it.defuse) plays.of(*hero).defuse = true;
        EXPECT_EQ(plays._best_play(0, it.alive), it.text);
    }
}

}  // namespace
}  // namespace game
