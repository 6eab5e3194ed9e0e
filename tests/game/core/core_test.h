#pragma once
// A game with a user folder of its own and a clock that stands still.
#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "engine/base/clock.h"
#include "engine/files/file_tree.h"
#include "engine/scene/window.h"
#include "engine/tree/game.h"
#include "tests/support/own_process.h"

namespace game {
using namespace engine;

inline constexpr int64_t kDay = 86400;
inline constexpr int64_t kNoon = 20000 * kDay + kDay / 2;  // of some day

class CoreTest : public testing::Test {
protected:
    CoreTest() {
        if (given_folder())
            folder = given_folder();
        else
            make_folder();
        UserFiles::set_folder(folder.string());
        Clock::replace(kNoon);
        restart();
    }
    ~CoreTest() override {
        game.reset();
        UserFiles::finish_writes();
        Clock::restore();
        if (!given_folder()) std::filesystem::remove_all(folder);
    }
    void make_folder() {
        std::filesystem::path memory = "/dev/shm";  // the disk's flushes would take most of the time
        folder = (std::filesystem::exists(memory) ? memory : std::filesystem::temp_directory_path()) /
                 ("core_" + std::to_string(Machine::process_id()) + "_" +
                  testing::UnitTest::GetInstance()->current_test_info()->name());
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
    }
    void restart() {  // the program ends and starts anew
        game.reset();
        game = std::make_unique<Game>();
    }
    void frame() { game->turn(kStep); }

    std::filesystem::path folder;
    std::unique_ptr<Game> game;
};

}  // namespace game
