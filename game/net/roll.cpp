/*
 * Turns a fighter into the number that messages carry, and such a number back into the fighter on
 * this machine. Both ways test the cases in turn, and what fits none gives 0 or null.
 */
#include "game/net/roll.h"

#include <algorithm>

#include "game/shared/network.h"
#include "game/wildlife/bear.h"

namespace game {

int Roll::code_of(const Object* who) const {
    if (!who) return 0;
    if (who == Fighter::local()) return Network::current().my_id();
    const auto& bears = Bear::all();
    // The number is the place in this list, so it holds only while the list keeps its order.
    if (const auto it = std::ranges::find(bears, who); it != bears.end())
        return BEARS - int(it - bears.begin());
    const auto* replica = dynamic_cast<const Replica*>(who);
    return replica ? replica->net_code : 0;
}

Fighter* Roll::node_of(int code) const {
    if (code == 0) return nullptr;
    if (code == Network::current().my_id()) return Fighter::local();
    // Tested before the bots, whose numbers are negative too: -1000002 is bear 2, while -3 is bot
    // 2.
    if (code <= BEARS) {
        const size_t index = size_t(BEARS - int64_t(code));
        return index < Bear::all().size() ? Bear::all()[index] : nullptr;
    }
    return code > 0 ? human(code) : bot(size_t(-(int64_t(code) + 1)));
}

BotSoldier* Roll::human(int peer) const {
    const auto it = humans.find(peer);
    return it == humans.end() ? nullptr : it->second.get();
}

VehicleBody* Roll::vehicle(int number) const {
    return number >= 0 && size_t(number) < vehicles.size() ? vehicles[size_t(number)].get() : nullptr;
}

}  // namespace game
