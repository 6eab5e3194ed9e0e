#pragma once
// Numbers for fighters in messages: a person is the number of their machine, the host's bot i is -(i + 1), bear i is
// BEARS - i, and 0 is nobody. A vehicle is its place in the list; things have their own numbers (things.h).
#include <map>
#include <vector>

#include "game/shared/bot.h"

namespace game {

struct Roll {
    static constexpr int BEARS = -1'000'000;
    std::vector<Ref<BotSoldier>> bots;      // of the host, or their replicas
    std::map<int, Ref<BotSoldier>> humans;  // replicas of people on other machines, by machine
    std::vector<Ref<VehicleBody>> vehicles;

    int code_of(const Object* who) const;
    Fighter* node_of(int code) const;
    BotSoldier* bot(size_t index) const { return index < bots.size() ? bots[index].get() : nullptr; }
    BotSoldier* human(int peer) const;
    VehicleBody* vehicle(int number) const;
};

}  // namespace game
