/*
 * Points UserFiles at an empty folder while the object lives, then resets it and deletes the
 * folder. In a process started by run_own_process() the parent's folder is used instead and left
 * for the parent to remove.
 */
#pragma once
// A user's folder of its own for one test, gone with it.
#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "engine/files/file_tree.h"
#include "engine/scene/window.h"
#include "tests/support/own_process.h"

struct TempFolder {
    TempFolder() {
        if (given_folder()) {
            path = given_folder();
            engine::UserFiles::set_folder(path);
            return;
        }
        // Tells apart several folders within one test.
        static int count = 0;
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        std::string name = std::string(test ? test->test_suite_name() : "") + "." +
                           (test ? test->name() : "") + "." + std::to_string(++count);
        // Names of parameterised tests contain slashes, which would make nested folders.
        std::replace(name.begin(), name.end(), '/', '_');
        name += "." + std::to_string(engine::Machine::process_id());  // others may test here too
        path = (std::filesystem::temp_directory_path() / ("plaxentor-test-" + name)).string();
        // Clears what an earlier process with the same id may have left.
        std::filesystem::remove_all(path);
        std::filesystem::create_directories(path);
        engine::UserFiles::set_folder(path);
    }
    ~TempFolder() {
        engine::UserFiles::set_folder({});
        if (given_folder()) return;
        std::filesystem::remove_all(path);
    }
    std::string path;
};
