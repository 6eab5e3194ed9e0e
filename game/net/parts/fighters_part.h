#pragma once
// Fighters: each machine tells where its player is, the host where its bots are, and everywhere else replicas show it.
#include <map>
#include <set>

#include "game/net/parts/net_part.h"

namespace game {

struct BotRecord;
struct HumanState;
class Fighter;
class VehicleBody;

class FightersPart : public NetPart {
public:
    using NetPart::NetPart;
    static constexpr float NEAR = 300;   // [m] beyond which a fighter's state is sent rarely:
    static constexpr int FAR_EVERY = 8;  // in every so many states
    static constexpr float HANGS = 60;   // [s] without a state, though the line stands
    static constexpr double SILENT = 8;  // [s] without a sign: that game has crashed, or its line is down

    void enter() override;
    void match_loads() override;
    void write(WorldData& world, int whom) override;
    void apply(const WorldData& world) override;
    void step(float dt) override;
    void send_states(int64_t number) override;
    void send_world() override;
    void renumber(int before, int now) override;
    void is_away(int peer, bool for_good) override;
    void take_over(int my_old) override;
    void meet_people();  // makes a replica for every person who is there and plays on another machine
    void know_again();   // after a time away, in which numbers may have changed more than once
    void vanish(int peer);
    bool has_told(int peer) const { return heard_.contains(peer); }  // a state, in this match
    void free_number_of_host();  // for the next one; the last host's player keeps the seat
    bool others_live() const;    // people on other machines are alive, or were when their line fell

private:
    void meet(int peer);
    Ref<BotSoldier> add_replica(int code, const std::string& name, int team, const std::string& look,
                                std::string_view weapon);
    const VehicleBody* ridden_by(const Fighter& who);
    void send_own(int64_t number);
    void send_bots(int64_t number);
    void tell_watching();
    static Referee::Moment as_shown(BotSoldier& who, const HumanState& state, bool carried);
    void see_own();  // fighters of the host itself, and all vehicles
    void miss_silent();
    bool matters(Vec3 where, int peer, int key, int64_t number) const;
    void show(size_t bot, const BotRecord& state, double at);
    double date(int from, uint8_t count) { return match.date(from, count); }

    BotRecord record_of(size_t bot) const;

    struct Pace {
        Vec3 at{0};
        float since = 0;  // [s] that the bot has been there
    };
    std::vector<Pace> paces_;      // of the host's bots
    Ref<VehicleBody> stood_on_;    // by this machine's player, until the player stands elsewhere
    int told_watching_ = 0;        // what this client has told its host
    std::set<int> may_return_;     // people who were alive when their line fell
    std::map<int, float> silent_;  // [s] since each person's machine told anything, on the host
    // States of each person, on the host. By the sender's own count a changed client could leave out whoever is far.
    std::map<int, int64_t> heard_;
};

}  // namespace game
