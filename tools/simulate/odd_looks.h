#pragma once
// Bots that would look odd to a player who watches them: they get nowhere, stare at a wall, turn to and fro, burn,
// or shoot at an enemy whom nobody could see.
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/bots/bot.h"
#include "game/match/game_mode.h"

namespace game {

class OddLooks {
public:
    static constexpr float EVERY = 0.5f;  // [s] that pass between two looks
    void look_at(const GameMode& match);
    void print(size_t places = 4) const;  // and so many of the worst

private:
    enum Kind : uint8_t { nowhere, wall, stands, spins, turns, burns, blind, KINDS };
    static constexpr std::string_view NAMES[] = {"get nowhere",
                                                 "stare at a wall",
                                                 "stand about",
                                                 "spin round",
                                                 "turn to and fro",
                                                 "burn",
                                                 "shoot at whom they cannot see"};
    struct Watched {
        Vec3 around{0};
        float since = 0, stares = 0,
              idle = 0;             // [s] that the bot gets nowhere, has a wall before it, stands upright
        float yaw = 0, turned = 0;  // [rad] with its sign, in the last look
        float restless = 0;         // falls by itself, rises with each turn back
    };
    struct Place {
        float seconds = 0;
        Vec3 at{0};
        std::string doing;
    };
    void look_at(const GameMode& match, const Bot& bot);
    void count(Kind kind, const Bot& bot, float seconds = EVERY);

    std::map<Ref<Fighter>, Watched> watched_;
    std::array<float, KINDS> seconds_{};
    std::array<std::map<std::pair<int, int>, Place>, KINDS> places_;  // squares of 4 m
    float lived_ = 0;                                                 // [s] of all
};

}  // namespace game
