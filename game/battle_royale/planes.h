#pragma once
// The transport planes as they are seen and heard, with the bots that still sit in them. Each machine flies them by
// itself.
#include <vector>

#include "engine/tree/placed.h"
#include "game/battle_royale/flight.h"

namespace game {

class Aircraft;
class BotSoldier;

class Planes {
public:
    void take_off(Placed& parent, const std::vector<Flight>& flights, int mine, float half);
    void board(BotSoldier& bot, size_t plane, const DropPlan::Jump& jump);

    bool flying() const { return !planes_.empty(); }
    float travel() const { return travel_; }  // [m]
    Placed* mine() const;
    const Flight& my_flight() const { return flights_[mine_]; }
    const std::vector<Flight>& flights() const { return flights_; }
    Placed& plane(size_t i) const { return *planes_[i]; }
    size_t nearest(Vec3 place) const;

    void step(float dt);
    void correct(float travel);  // gives the host's value, which only counts when it differs by much
    bool at_end() const { return travel_ >= length_ - 10; }
    // The bots whose time to jump has come; at the end all that are left.
    std::vector<Ref<BotSoldier>> take_jumpers();
    void go();  // they vanish

    // A transport plane with its sound, or a smaller one that drops supplies ("drop").
    static std::unique_ptr<Placed> build(std::string_view kind);
    static void make_ahead(int small);  // before the match, since making one would hold up a frame of it

private:
    void place();
    struct Seat {
        Ref<BotSoldier> who;
        DropPlan::Jump jump;
    };
    std::vector<Flight> flights_;
    std::vector<Ref<Placed>> planes_;
    std::vector<Seat> seats_;
    size_t mine_ = 0;
    float travel_ = 0, length_ = 0;  // [m]
};

}  // namespace game
