#pragma once
// Part of a test in a process of its own, which may end or die there. The test program starts itself once more with
// this test alone and the same user's folder; the test finds there what its part is.
//
//     TempFolder folder;
//     if (own_part()) write_and_die();
//     EXPECT_EQ(run_own_process("any text"), 7);
#include <gtest/gtest.h>

#include <cstdlib>
#include <string>
#include <utility>
#ifdef _WIN32
#include <process.h>
#else
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#endif

#include "engine/files/file_tree.h"

inline const char* own_part() { return std::getenv("TEST_PART"); }        // null in the test itself
inline const char* given_folder() { return std::getenv("TEST_FOLDER"); }  // the same

inline void set_variable(const char* name, const std::string& value) {  // empty: not set
#ifdef _WIN32
    _putenv_s(name, value.c_str());
#else
    value.empty() ? unsetenv(name) : setenv(name, value.c_str(), 1);
#endif
}

// What it ends with; -1 for a crash.
inline int run_own_process(const std::string& part) {
    const auto* test = testing::UnitTest::GetInstance()->current_test_info();
    const std::string filter = std::string("--gtest_filter=") + test->test_suite_name() + "." + test->name();
    std::pair<const char*, std::string> environment[] = {
        {"TEST_PART", part},
        {"TEST_FOLDER", engine::UserFiles::folder()},
        {"GTEST_TOTAL_SHARDS", ""},  // its test is the only one
        {"GTEST_SHARD_INDEX", ""}};
    auto swap_environment = [&] {
        for (auto& [name, value] : environment) {
            const char* now = std::getenv(name);
            std::string before = now ? now : "";
            set_variable(name, value);
            value = before;
        }
    };
    int result = -1;
    swap_environment();
#ifdef _WIN32
    result = int(_spawnl(_P_WAIT, _pgmptr, "test", filter.c_str(), "--gtest_brief=1", nullptr));
#else
    std::string words[] = {"test", filter, "--gtest_brief=1"};
    char* pointers[] = {words[0].data(), words[1].data(), words[2].data(), nullptr};
    pid_t process = 0;
    int status = -1;
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, pointers, environ) == 0)
        waitpid(process, &status, 0);
    if (WIFEXITED(status)) result = WEXITSTATUS(status);
#endif
    swap_environment();
    return result;
}
