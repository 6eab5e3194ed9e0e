// A year of play. What the player does next follows from the career alone, so a life that is cut off at
// random moments and taken up again from the disk must end with the very career of a life that ran through.
#include <atomic>
#include <climits>
#include <thread>

#include "engine/base/hash.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/career_file.h"
#include "game/core/career/progress.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

constexpr int kDays = 365;
constexpr int kMatchesADay = 2;
// Counted down by the thread that plays and watched by the one that kills, hence atomic. In a life
// without a set end it stays far above zero.
std::atomic<int> events_left = INT_MAX;  // until this process is due to die

// Adds up all modes, as the whole run is steered by totals: matches give the day and the mode, and
// together with kills and deaths the seed.
ModeStats all_modes() {
    ModeStats sum;
    for (const auto& [mode, s] : Career::get().stats) {
        sum.matches += s.matches;
        sum.wins += s.wins;
        sum.losses += s.losses;
        sum.kills += s.kills;
        sum.deaths += s.deaths;
    }
    return sum;
}

// Takes all that is waiting, tries an exchange in a random slot and wears one of the owned skins.
// It draws from the given rng alone, so the same career leads to the same choices.
void visit_the_menus(Rng& rng) {
    for (int i : BattlePass::claimable()) BattlePass::claim(i);
    Progress::reroll(rng.whole(0, 9));
    auto skins = BattlePass::unlocked("arma");
    if (!skins.empty()) BattlePass::set_weapon_skin("ak47", skins[rng.u32() % skins.size()]);
    BattlePass::set_gear("tiro", "azul");
}

// Leaves either a death or a kill behind, so one of the totals goes up and the next seed is
// another one. In "bomba" it adds a bomb event.
void fight(std::string_view mode, Rng& rng) {
    constexpr std::string_view families[] = {"rifle", "smg", "sniper", "pistol", "shotgun", "knife"};
    std::string_view family = families[rng.whole(0, 5)];
    if (rng.real() < 0.3)
        Progress::on_death(mode);
    else
        Progress::on_kill(mode, family, rng.real() < 0.3, family == "knife");
    if (mode == "bomba") Progress::on_bomb_event(rng.real() < 0.5 ? "plant" : "round");
}

void live(const std::string& folder) {
    UserFiles::set_folder(folder);
    // The saved day is read straight from the file and set on the clock before the Game exists.
    // The career is thus taken up on the day it was left, and not on some other that would draw
    // new missions.
    auto left_off = CareerFile("progresso").read();
    int64_t day = left_off ? left_off->get("diarias", "day").whole() : kNoon / kDay;
    Clock::replace(day * kDay);
    Game game;
    for (;;) {
        ModeStats so_far = all_modes();
        if (so_far.matches >= kDays * kMatchesADay) return;
        // Whole division keeps two matches on a day: matches 4 and 5 both give day 2, counted from
        // 0.
        Clock::replace(kNoon + so_far.matches / kMatchesADay * kDay);
        // The seed comes from the career's totals and not from a running generator. A life that
        // lost its last events has the old totals again, so it draws the same numbers and repeats
        // the same deeds.
        Rng rng(static_cast<uint64_t>(stable_hash(so_far.matches, so_far.kills, so_far.deaths)));
        game.fx_rng.set_state(rng.next());
        constexpr std::string_view modes[] = {"br", "tdm", "bomba", "zona"};
        std::string_view mode = modes[so_far.matches % 4];
        double what = rng.real();  // each of these reaches the disk as a whole or not at all
        // One event in five ends a match. From 0.2 to 0.3 the menus are visited before the fight,
        // and the rest is fighting alone.
        if (what < 0.2) {
            bool won = rng.real() < 0.4;
            Progress::on_match_end(mode, won, won ? 1 : rng.whole(2, 50));
        } else {
            if (what < 0.3) visit_the_menus(rng);
            fight(mode, rng);
        }
        game.turn(kStep);
        // Now and then waits for the disk, so that deaths also fall on moments when nothing is
        // left to write.
        if (what < 0.05) UserFiles::finish_writes();
        constexpr int kAtMost = 50;  // more events, however late the machine gets round to ending it
        // Past the limit it stands still until the other thread ends the process, so a slow
        // machine can't play on much further than was asked.
        if (--events_left < -kAtMost) std::this_thread::sleep_for(std::chrono::minutes(1));
    }
}

[[noreturn]] void live_until_death(const std::string& folder, int events) {  // 0: to the end
    if (events > 0) {
        events_left = events;
        // Ends the process from outside the game loop. It is detached since nobody is left to join
        // it: both ways out go through _Exit.
        std::thread([events] {
            using std::chrono::microseconds;
            while (events_left > 0) std::this_thread::sleep_for(microseconds(100));
            // A delay of 0 to 2999 microseconds that differs with the number: 7 events give 6979 %
            // 3000 = 979.
            std::this_thread::sleep_for(microseconds(events * 997 % 3000));  // while it writes, perhaps
            std::_Exit(1);
        }).detach();
    }
    live(folder);
    std::_Exit(0);
}

TEST_F(CoreTest, AYearOfPlayAddsUpHoweverOftenItIsCutOff) {
    std::string calm = (folder / "calm").string(), wild = (folder / "wild").string();
    // live() makes a Game of its own, so the fixture's has to go first.
    game.reset();
    if (own_part()) live_until_death(wild, std::atoi(own_part()));
    live(calm);
    // Seeded with the process id, so each run of the test cuts the life at other places. Only the
    // cuts depend on it, not what is played.
    Rng rng(static_cast<uint64_t>(Machine::process_id()));
    int deaths = 0;
    UserFiles::set_folder(folder.string());
    while (run_own_process(std::to_string(deaths < 25 ? rng.whole(1, 60) : 0)) != 0) ++deaths;
    // After 25 deaths the child gets 0 and plays to the end of the year, so a further death would
    // be a real crash.
    EXPECT_EQ(deaths, 25);

    auto career_in = [](const std::string& place) {
        UserFiles::set_folder(place);
        return UserFiles::read_text("progresso.cfg").value_or("");
    };
    // The whole text of both files is compared, so anything saved twice or lost shows, not only
    // the totals below.
    EXPECT_EQ(career_in(wild), career_in(calm));
    EXPECT_NE(career_in(calm), "");

    restart();
    int64_t earned = Progress::xp();
    // The XP inside the present level and the cost of all levels before it must give the total
    // again.
    for (int level = 1; level < Progress::level(); ++level) earned += Progress::xp_to_next(level);
    EXPECT_EQ(Progress::total_xp(), earned);
    ModeStats sum = all_modes();
    EXPECT_EQ(sum.matches, kDays * kMatchesADay);
    EXPECT_EQ(sum.wins + sum.losses, sum.matches);
    // At least, not exactly: missions and wins may add to the pass beyond the plain sum for kills
    // and matches.
    EXPECT_GE(Career::get().pass.xp, sum.kills * Progress::XP_KILL + sum.matches * Progress::XP_MATCH);
    std::cout << "level " << Progress::level() << ", tier " << BattlePass::tier() << ", " << sum.kills
              << " kills, killed " << deaths << " times\n";
}

}  // namespace
}  // namespace game
