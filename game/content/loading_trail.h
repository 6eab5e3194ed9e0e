#pragma once
// What a match was loading last, in a file of the player's folder. A load that ends well removes the file, so a file
// that is found at the next start tells of a crash.
#include <string>
#include <string_view>

#include "engine/tree/game.h"

namespace game {
using namespace engine;

class LoadingTrail {
public:
    static constexpr std::string_view TRAIL_FILE = "ultimo_carregamento.txt";

    static void stage(std::string_view map, std::string_view stage);
    static void passo(std::string_view sub);  // inside the stage; nothing between loads
    static void clear_trail();
    // The note for the player, once; empty when there was no crash.
    static std::string take_crash_note();

private:
    static void write(std::string_view sub);
    std::string title_, stage_;  // no title: nothing is loading
};

}  // namespace game
