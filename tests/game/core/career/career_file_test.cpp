/*
 * Checks that the career survives on disk through restarts, damaged files, a disk that refuses to
 * write and a process that dies in the middle of a save. A save goes through a temporary file and
 * keeps the former content as a ".bak" copy, which is read when the main file is broken. Changes
 * are gathered and written around the turn of a frame, so tests run a frame and then
 * finish_writes() before they look at the files. Folder::on_step lets them count or interrupt the
 * single steps of a write.
 */
#include "game/core/career/career_file.h"

#include <fstream>

#include "engine/base/log.h"
#include "engine/files/folder.h"
#include "game/core/career/career.h"
#include "game/core/career/progress.h"
#include "game/core/career/save_notice.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

class CareerFileTest : public CoreTest {
protected:
    void write(const std::string& name, std::string_view text) { std::ofstream(folder / name) << text; }
    // Finds the files set aside as damaged, which have "_quebrado_" in their names.
    std::vector<std::string> broken() {
        std::vector<std::string> names;
        for (const std::string& name : UserFiles::list("")) {
            if (name.find("_quebrado_") != std::string::npos) names.push_back(name);
        }
        return names;
    }
    // The level is set past Progress, so touch() has to tell the career that it changed before
    // save() writes it.
    void play_to(int level) {
        Career::get().level = level;
        Career::get().touch();
        Career::get().save();
    }
    ErrorCatcher errors;
};

TEST_F(CareerFileTest, KeepsEverything) {
    Progress::add_xp(50000, "");
    Progress::on_match_end("tdm", true);
    Progress::reroll(2);
    Career& before = Career::get();
    before.pass.claimed = {0, 2};
    before.locker = {"marinha", "oceano", "gelo", "x", {{"ak47", "selva"}}, {{"tiro", "azul"}}};
    before.touch();
    // Taken by value, because what is compared after the restart must not be read through the old
    // reference.
    Locker locker = before.locker;
    PassState pass = before.pass;
    auto dailies = before.dailies;
    auto stats = before.stats;
    int64_t xp = before.xp, total = before.total_xp;
    restart();
    Career& after = Career::get();
    EXPECT_EQ(after.locker, locker);
    EXPECT_EQ(after.pass, pass);
    EXPECT_EQ(after.dailies, dailies);
    EXPECT_EQ(after.stats, stats);
    EXPECT_EQ(after.xp, xp);
    EXPECT_EQ(after.total_xp, total);
    // One of the three exchanges of the day was used above, and the file must remember that too.
    EXPECT_EQ(after.rerolls_left, 2);
}

TEST_F(CareerFileTest, ABrokenFileNeverReplacesTheGoodCopy) {
    // The two ways a file can be damaged here: cut off in the middle of a value, and empty.
    for (const char* text : {"[carreira]\nlevel=", ""}) {
        play_to(40);
        play_to(41);  // the copy holds level 40
        restart();
        write("progresso.cfg", text);
        EXPECT_EQ(Progress::level(), 40);
        // This save finds a broken main file. If it made its copy from that as usual, level 40
        // would be lost; the second round of damage below shows whether it did.
        play_to(42);
        restart();
        write("progresso.cfg", text);
        EXPECT_EQ(Progress::level(), 40) << "the copy was overwritten with the broken file";
    }
    EXPECT_FALSE(broken().empty());
}

TEST_F(CareerFileTest, WithoutACopyTheBrokenFileIsSetAside) {
    restart();
    std::filesystem::remove(folder / "progresso.cfg");
    write("progresso.cfg", "[carreira");
    EXPECT_EQ(Progress::level(), 1);
    Career::get().save();
    // The name carries the clock's time, which stands at kNoon in the test, so the exact file name
    // can be expected.
    EXPECT_EQ(broken(), std::vector<std::string>{"progresso_quebrado_" + std::to_string(kNoon) + ".cfg"});
    EXPECT_TRUE(UserFiles::exists("progresso.cfg"));
}

TEST_F(CareerFileTest, ManyChangesOfAFrameMakeOneWrite) {
    // Loads the career and gets anything due onto the disk first, or those writes would be counted
    // as well.
    Progress::level();
    frame();
    UserFiles::finish_writes();
    // Atomic because the writing may go on in another thread while the test reads the count.
    std::atomic<int> writes = 0;
    Folder::on_step = [&](std::string_view step) { writes += step == "open"; };
    Progress::on_kill("tdm", "rifle", true, false);
    Progress::on_kill("tdm", "rifle", false, false);
    Progress::on_match_end("tdm", true);
    EXPECT_EQ(writes, 0);  // no frame waits for the disk
    frame();
    frame();
    UserFiles::finish_writes();
    // The hook refers to a local variable and must be gone before the test returns.
    Folder::on_step = {};
    EXPECT_EQ(writes, 2);  // the file, and the copy of what it held
}

TEST_F(CareerFileTest, TheCopyIsOneSaveOldAndNotAMatch) {
    play_to(40);
    // Each frame saves once. Saving 41 copies 40, then saving 42 copies 41, so the copy ends one
    // save behind however long the process runs.
    for (int level : {41, 42}) {
        Career::get().level = level;
        Career::get().touch();
        frame();
        UserFiles::finish_writes();
    }
    auto copy = ConfigFile::load("progresso.cfg.bak");
    ASSERT_TRUE(copy) << copy.why();
    EXPECT_EQ(copy->get("carreira", "level").whole(), 41);
}

TEST_F(CareerFileTest, ThePlayerSeesThatTheDiskRefusesIt) {
    Progress::level();
    const SaveNotice& notice = game->root().add<SaveNotice>();
    // Lets time pass, waits for the disk and gives the notice one more frame to learn how the
    // write ended before its label is looked at.
    auto after = [&](double seconds) {
        game->run(seconds);
        UserFiles::finish_writes();
        frame();
        return notice.find<Label>()->visible();
    };
    EXPECT_FALSE(after(1));
    // A directory with the temporary file's name makes every attempt to write fail until it is
    // removed.
    const std::filesystem::path in_the_way = folder / "progresso.cfg.tmp";
    std::filesystem::create_directory(in_the_way);
    Progress::add_xp(100, "");
    EXPECT_TRUE(after(1));
    std::filesystem::remove(in_the_way);
    // The save must be tried again by itself; the XP gained while the disk refused is found after
    // the restart.
    EXPECT_FALSE(after(40));  // without another change of the career
    restart();
    EXPECT_EQ(Career::get().xp, 100);
}

// The process dies before each step of a save in turn; the next start finds the career before it or after it.
TEST_F(CareerFileTest, SurvivesDeathAtEveryStep) {
    // This part runs in the child process. The number it is given is the count of steps it lives
    // through: 0 dies before the first one.
    if (own_part()) {
        int left = std::atoi(own_part());
        Folder::on_step = [&](std::string_view) {
            if (left-- == 0) std::_Exit(1);
        };
        // One save, one level up. If it gets through all steps the child leaves with 0, which ends
        // the parent's loop. _Exit skips the usual clean-up, so nothing is written late.
        play_to(Progress::level() + 1);
        std::_Exit(0);
    }
    // Two saves, so that both the file and its copy exist before the first death.
    play_to(10);
    play_to(11);
    int deaths = 0;
    for (bool died = true; died; ++deaths) {
        int before = Progress::level();
        died = run_own_process(std::to_string(deaths)) != 0;
        restart();
        int level = Progress::level();
        EXPECT_TRUE(level == before || level == before + 1)
            << "step " << deaths << ": " << before << " became " << level;
        // A death may leave the old career or the new one, but not a file that has to be set
        // aside.
        EXPECT_TRUE(broken().empty());
    }
    EXPECT_GE(deaths, 8);  // file and copy: open, write, flush, rename
}

}  // namespace
}  // namespace game
