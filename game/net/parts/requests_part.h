#pragma once
// Requests of a client's player go to the host's mode, which compares them with where it sees that player.
#include "game/net/parts/fights_messages.h"
#include "game/net/parts/net_part.h"
#include "game/net/parts/requests_messages.h"
#include "game/shared/host.h"

namespace game {

class RequestsPart : public NetPart, public Host {
public:
    using NetPart::NetPart;
    static constexpr float LAST_WILL = 2;  // [s] after the death in which a player may still drop something

    void enter() override;
    void match_loads() override;
    void write(WorldData& world, int whom) override;
    void send_states(int64_t number) override;
    void renumber(int before, int now) override;
    void take_over(int) override { dead_.clear(), out_.clear(), untold_.reset(); }

    // As that player's machine tells, or as the host has counted. False: the host knows of it already.
    bool take_death(const DeathReport& it, int of, bool told);
    bool is_out(int peer) const { return out_.contains(peer); }
    bool somebody_returns() const;  // a dead player is on the way back into the match

    // --- a client asks -------------------------------------------------------------------------------------
    void want_loot(Fighter& who, WorldItem& item) override;
    void drop_item(Fighter& who, const LootItem& item, Vec3 place) override;
    void want_chest(Fighter& who, ChestBody& chest) override;
    void want_vehicle(Fighter& who, VehicleBody& vehicle) override;
    void want_plant(Fighter& who, Vec3 place) override;
    void want_defuse(Fighter& who) override;
    void report_death(Fighter& victim, const Death& death) override;

private:
    struct Dead {
        float since;            // [s] of the match
        bool reported = false;  // that player's machine has told of the death: once a life
        bool comes_back = false;
    };
    bool died_just_now(int peer) const;
    void remember_who_is_out();
    void tell_let_go();
    void tell_death();
    std::map<int, Dead> dead_;           // by peer, on the host
    std::set<int> out_;                  // of a battle royale, without a way back
    std::optional<DeathReport> untold_;  // this player's own death, while the line had fallen
    std::vector<DropRequest> let_go_;    // what this player has dropped meanwhile
};

}  // namespace game
