#pragma once
// The course of every kind of match: its clock, its rounds, its end.
#include "game/net/parts/net_part.h"
#include "game/shared/mode_events.h"

namespace game {

class MatchPart : public NetPart {
public:
    using NetPart::NetPart;
    void enter() override;
    void match_loads() override;
    void write(WorldData& world, int whom) override;
    void apply(const WorldData& world) override;
    void tell_late(int whom) override;
    void renumber(int before, int now) override;
    void take_over(int my_old) override { renumber(my_old, kHost); }
    void send_world() override;

private:
    void tell_end(int whom);
    void write_planes(WorldData& world, const RoyaleView& royale, int whom) const;
    void take_bomb_rounds();
    void tell_bomb_rounds();
    void tell_round(const BombRound& round);

    struct Rung {
        int lvl = 0, n = 0;
    };
    std::map<int, Rung> ladder_;  // of gun game, by the numbers of roll.h
    Ref<Fighter> champion_;       // once the match is over; in bomb rounds the team that has won:
    int winner_ = 0;
};

}  // namespace game
