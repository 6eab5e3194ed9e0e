#pragma once
// The bears and the football: the host tells how they move, and a client whose player shoots a bear tells the host.
#include <set>

#include "game/net/parts/net_part.h"

namespace game {

class Bear;

class WildPart : public NetPart {
public:
    using NetPart::NetPart;
    void enter() override;
    void match_loads() override;
    void send_states(int64_t number) override;
    void hit(const Bear& bear, float amount, Zone zone, const Damage& damage);

private:
    void send_balls(int64_t number);
    void send_bears(int64_t number);
    std::set<int> told_hoards_;  // by bear
    std::vector<int> rests_;     // states sent since each ball came to rest
};

}  // namespace game
