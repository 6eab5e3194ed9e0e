/*
 * Starts the error log several times over one folder and reads back which file each line went to.
 * A new start moves the previous log aside, and a process running beside takes a numbered file.
 */
#include "engine/base/log.h"

#include <gtest/gtest.h>

#include "tests/support/temp_folder.h"

using namespace engine;

TEST(ErrorLog, EachGameWritesItsOwn) {
    TempFolder folder;
    auto play = [&](std::string_view said) { start_error_log(folder.path + "/logs"), error_line(said); };
    auto log = [](const std::string& name) {
        std::string text = UserFiles::read_text("logs/" + name).value_or("none");
        std::erase(text, '\r');  // Windows ends lines with it
        return text;
    };
    if (own_part()) {
        play("the second game");
        // Skips destructors, so the child does not destroy its folder object while the parent
        // still has files to read.
        std::_Exit(0);
    }
    UserFiles::make_folder("logs");
    play("yesterday");
    play("today");
    EXPECT_EQ(run_own_process("beside"), 0);
    error_line("still here");
    EXPECT_EQ(log("erros.log"), "today\nstill here\n");
    EXPECT_EQ(log("erros_antes.log"), "yesterday\n");
    EXPECT_EQ(log("erros_2.log"), "the second game\n");
    start_error_log({});
}
