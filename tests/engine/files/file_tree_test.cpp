/*
 * Checks which paths are taken, how mounted packs cover each other, and how user files are
 * written, listed and kept whole. A TempFolder holds the user files for as long as it lives, so a
 * test makes one before it writes. Mounts, the clock and Folder::on_step are shared by the whole
 * program, so the tests that change them put them back. Two tests run themselves again as a child
 * process: own_part() tells the child which part to play, and the parent looks at the exit code
 * and the files left behind.
 */
#include "engine/files/file_tree.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/base/clock.h"
#include "engine/files/config_file.h"
#include "engine/files/folder.h"
#include "tests/support/temp_folder.h"

using namespace engine;

namespace {

void put(const std::string& path, std::string_view text) {
    // An ofstream makes no folders, so they must be there first. The stream below is a temporary
    // and closes at the end of its statement, so the text can be read as soon as put returns.
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    std::ofstream(path) << text;
}

}  // namespace

TEST(Paths, OnlyPlainRelativeOnesAreTaken) {
    // Near misses: a name may begin with two dots, and "coma", "com10" and "nulo" merely start
    // like the device names of Windows.
    for (const char* good : {"a", "cache/x.bin", "..a/..b", "a/", "coma", "com10/á b", "nulo.txt"})
        EXPECT_TRUE(plain_path(good)) << good;
    for (const char* bad : {"", "/a", "..", "../a", "a/../b", "a/..", "a\\b", "C:/a"})
        EXPECT_FALSE(plain_path(bad)) << bad;
    // Windows drops dots and spaces at the end of a name, and reserves device names in any case
    // and with any ending: "nul .tar.gz" is still "nul".
    for (const char* bad : {"a?", "a\nb", "a./b", "a ", "Con", "a/aux.txt", "nul .tar.gz", "LPT1/x"})
        EXPECT_FALSE(plain_path(bad)) << bad << " on Windows";
    TempFolder folder;
    EXPECT_FALSE(UserFiles::write_text("../plaxentor-out", "x"));
    EXPECT_FALSE(UserFiles::read("/etc/hostname"));
    EXPECT_FALSE(Files::read("../etc/hostname"));
}

TEST(PackagedFiles, PacksReplaceOrFillUp) {
    TempFolder folder;
    put(folder.path + "/base/models/a.txt", "base");
    put(folder.path + "/data/models/a.txt", "data");
    put(folder.path + "/data/models/b.txt", "data");
    put(folder.path + "/code/models/a.txt", "code");
    put(folder.path + "/damaged.zip", "this is no pack");
    // Starts from nothing, whatever was mounted before.
    Files::unmount_all();
    EXPECT_TRUE(Files::mount(folder.path + "/base"));
    EXPECT_TRUE(Files::mount(folder.path + "/data"));
    // Both packs hold a.txt and the one mounted first wins; b.txt is filled in from the second.
    EXPECT_EQ(*Files::read_text("models/a.txt"), "base");
    EXPECT_EQ(*Files::read_text("models/b.txt"), "data");
    // With true the new pack goes ahead of those already mounted.
    EXPECT_TRUE(Files::mount(folder.path + "/code", true));
    EXPECT_EQ(*Files::read_text("models/a.txt"), "code");
    EXPECT_FALSE(Files::mount(folder.path + "/damaged.zip"));
    // The refused pack has changed nothing. Folders are listed with a slash at the end, and a name
    // held by several packs appears once.
    EXPECT_EQ(Files::list(""), std::vector<std::string>{"models/"});
    EXPECT_EQ(Files::list("models"), (std::vector<std::string>{"a.txt", "b.txt"}));
    EXPECT_FALSE(Files::exists("models/c.txt"));
    Files::unmount_all();
}

TEST(UserFiles, WriteListCopyRenameRemove) {
    TempFolder folder;
    EXPECT_TRUE(UserFiles::write_text("cache/b.bin", "one"));
    EXPECT_TRUE(UserFiles::copy("cache/b.bin", "cache/á.bin"));
    EXPECT_TRUE(UserFiles::rename("cache/b.bin", "cache/c.bin"));
    // The order is that of the bytes: in UTF-8 "á" begins with 0xC3, which comes after "c".
    EXPECT_EQ(UserFiles::list("cache"), (std::vector<std::string>{"c.bin", "á.bin"}));
    EXPECT_EQ(UserFiles::list(""), std::vector<std::string>{"cache/"});
    EXPECT_TRUE(UserFiles::remove("cache/c.bin"));
    EXPECT_FALSE(UserFiles::remove("cache/c.bin"));
    EXPECT_FALSE(UserFiles::exists("cache/c.bin"));
    EXPECT_EQ(*UserFiles::read_text("cache/á.bin"), "one");
}

TEST(UserFiles, TheNewestReportsStayEvenAfterAClockThatRanAhead) {
    TempFolder folder;
    Clock::replace(1'800'000'000);  // 2027-01-15
    for (const char* name : {"partida_2026-05-01_10-00-00.txt", "partida_2027-01-14_10-00-00.txt",
                             "partida_2099-01-01_10-00-00.txt", "other.txt"})
        UserFiles::write_text(std::string("desempenho/") + name, "x");
    // The report of 2099 lies ahead of the clock and goes first. By name alone it would count as
    // the newest and push out the one of 2026. other.txt lacks the prefix and is neither counted
    // nor removed.
    UserFiles::keep_newest("desempenho/", "partida_", 2);
    Clock::restore();
    EXPECT_EQ(UserFiles::list("desempenho"),
              (std::vector<std::string>{"other.txt", "partida_2026-05-01_10-00-00.txt",
                                        "partida_2027-01-14_10-00-00.txt"}));
}

// A virus scanner or a backup has the file open for a moment, and Windows then lets nobody replace it.
TEST(UserFiles, AFileThatOthersReadIsReplaced) {
    TempFolder folder;
    ASSERT_TRUE(UserFiles::write_text("progresso.cfg", "old"));
    std::ifstream reader(folder.path + "/progresso.cfg");
    // Reading a letter proves that the file is open before the write begins.
    ASSERT_EQ(reader.get(), 'o');
    std::thread closes([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        reader.close();
    });
    EXPECT_TRUE(UserFiles::write_text("progresso.cfg", "new"));
    // The thread uses the local reader, and destroying a thread that was not joined ends the
    // program.
    closes.join();
    EXPECT_EQ(*UserFiles::read_text("progresso.cfg"), "new");
}

TEST(UserFiles, LateWritesEndWithTheLastTextAndAreSeenAtOnce) {
    TempFolder folder;
    for (int i = 0; i <= 200; ++i) {
        ConfigFile file;
        file.set("settings", "volume", i);
        file.save_later("settings.cfg");
    }
    // Loaded without finish_writes: a reader must see a late write that may still be waiting.
    EXPECT_EQ(ConfigFile::load("settings.cfg")->get("settings", "volume").whole(), 200);
}

TEST(UserFiles, ATextThatWasRefusedNeverReplacesANewerOne) {
    TempFolder folder;
    const std::string in_the_way = folder.path + "/progresso.cfg.tmp";
    // A folder under the name of the temporary file makes the write fail when it opens that file.
    std::filesystem::create_directory(in_the_way);
    Folder::on_step = [&, refused = false](std::string_view step) mutable {
        if (step != "open") return;
        // At the first open the newer text is queued while the old one is being written, and the
        // folder still stands, so the old one is refused. From the second open on the way is free.
        if (std::exchange(refused, true))
            std::filesystem::remove(in_the_way);
        else
            UserFiles::write_later("progresso.cfg", "new");
    };
    UserFiles::write_later("progresso.cfg", "old");
    UserFiles::finish_writes();
    // The hook refers to locals of this test and would outlive them.
    Folder::on_step = {};
    EXPECT_EQ(*UserFiles::read_text("progresso.cfg"), "new");
    // Another write gives a refused text its next chance, and even then "old" must not come back.
    UserFiles::write_later("settings.cfg", "what was refused is tried again with it");
    EXPECT_EQ(*UserFiles::read_text("progresso.cfg"), "new");
}

TEST(UserFiles, LateWritesAreFinishedWhenTheProgramEnds) {
    TempFolder folder;
    if (own_part()) {
        UserFiles::write_later("settings.cfg", std::string(1000000, 'x'));
        // std::exit still runs the handlers and static destructors in which waiting writes can be
        // finished, but does not destroy the local folder, so the parent finds the file.
        std::exit(0);
    }
    EXPECT_EQ(run_own_process("write"), 0);
    EXPECT_EQ(UserFiles::read_text("settings.cfg")->size(), 1000000u);
}

// A kill between any two steps leaves the old file or the new one, whole.
TEST(UserFiles, SurviveAKillAtEachStepOfAWrite) {
    const std::string before(100000, 'a'), after(200000, 'b');
    if (const char* stop = own_part()) {
        TempFolder folder;
        Folder::on_step = [stop](std::string_view step) {
            // Ends at once, with no destructors or flushing, much as a kill would. The 7 tells the
            // parent that the step was really reached; a run that never met it ends with 0.
            if (step == stop) std::_Exit(7);
        };
        UserFiles::write_text("progresso.cfg", after);
        std::_Exit(0);
    }
    for (const char* stop : {"open", "write", "flush", "rename", "done"}) {
        TempFolder folder;
        ASSERT_TRUE(UserFiles::write_text("progresso.cfg", before));
        ASSERT_EQ(run_own_process(stop), 7) << stop;
        Result<std::string> held = UserFiles::read_text("progresso.cfg");
        ASSERT_TRUE(held);
        // The hook is called before the step it names, so a stop at "rename" still finds the old
        // text. Only at "done" has the new one taken its place.
        EXPECT_TRUE(*held == (std::string_view(stop) == "done" ? after : before)) << stop;
        // What the kill left behind is no hindrance.
        EXPECT_TRUE(UserFiles::write_text("progresso.cfg", after));
        EXPECT_EQ(UserFiles::list(""), std::vector<std::string>{"progresso.cfg"});
    }
}
