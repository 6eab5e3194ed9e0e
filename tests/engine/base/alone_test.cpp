/*
 * Checks that a path opened alone cannot be opened again until its holder closes it.
 */
#ifndef _WIN32
#include "engine/base/alone.h"

#include <gtest/gtest.h>
#include <unistd.h>

TEST(Alone, AFileIsFreeOnceItsProgramHasEndedWhateverItHasStarted) {
    const std::filesystem::path path =
        std::filesystem::temp_directory_path() / ("alone-" + std::to_string(getpid()));
    std::FILE* mine = engine::open_alone(path);
    ASSERT_TRUE(mine);
    EXPECT_FALSE(engine::open_alone(path));
    // The child starts while the file is held and outlives the close, so a lock it kept by
    // inheritance would make the next open fail.
    std::FILE* started = popen("exec sleep 1", "r");
    std::fclose(mine);
    std::FILE* next = engine::open_alone(path);
    EXPECT_TRUE(next);
    if (next) std::fclose(next);
    pclose(started);
    std::filesystem::remove(path);
}
#endif
