#pragma once
// The running match on several machines. Modes, players and weapons don't know it: they announce what happens
// (events.h, mode_events.h), and here that becomes messages; what arrives is announced on this machine in the same
// way, and the mode obeys. It lives for the whole run, as messages may come before a scene is ready.
//
// The start and the turn stand in net_game.cpp. The messages lie in parts/, in families; net_part.h shows how one is
// written.
#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/net/late.h"
#include "engine/net/net.h"
#include "game/net/endurance.h"
#include "game/net/referee.h"
#include "game/net/roll.h"
#include "game/shared/replication.h"

namespace game {

class FightersPart;
class FightsPart;
class Net;
class NetPart;
class RequestsPart;
class TalkPart;
class VehiclesPart;
class WildPart;
struct WorldData;

class NetGame : public Object, public Replication {
public:
    static constexpr float READY_TIMEOUT = 300;  // [s] that the host waits for the maps of the others
    static constexpr float LATE = 60;            // [s] that a server waits once the first client has its map
    static constexpr float GATHERING = 20;       // [s] that a new host expects the others to come
    static constexpr int STATES_EVERY = 3;       // steps: 20 times a second
    static constexpr int WORLD_EVERY = 15;       // steps: 4 times a second

    Roll roll;
    Referee referee;  // on the host
    Endurance endurance;
    bool runs() const;  // this machine is in the match that is being played
    bool tells() const { return runs() && !paused_; }
    bool repeats() const { return repeats_ > 0; }  // another machine has told what is being announced now
    struct Repeating {
        explicit Repeating(NetGame& it) : match(it) { ++match.repeats_; }
        ~Repeating() { --match.repeats_; }
        NetGame& match;
    };
    double date(int from, uint8_t count);  // when a state was made, on this machine's clock
    void is_away(int peer, bool for_good);
    // Whether the host lets that player be alive; otherwise the player dies here, whatever that machine says.
    bool may_live(int peer, Vec3 feet, uint16_t flags);
    WorldData all_that_stands(int whom);  // the state of the match, as this machine knows it

    void enter() override;
    void step(float dt) override;

    void attach() override;
    void host_ready(std::function<void()> start) override;
    void client_ready() override;
    void host_started() override;
    void register_bot(Fighter& bot) override;
    void forward_damage(Object& victim, float amount, Vec3 at, Zone zone, Object* attacker,
                        const Damage& damage) override;
    void chat_send(std::string_view text) override;
    void peer_held(int peer) override;
    void peer_left(int peer) override;
    void remap_peer(int before, int now) override;
    void pause_net() override { paused_ = true; }
    void resume_net() override { paused_ = false; }
    void lose_net() override;
    void rejoin_net() override;
    void host_changed(int its_old) override;
    void become_host(int my_old, const std::string& the_last_one) override;
    bool match_over() const override;
    bool has_told(int peer) const override;
    bool awaits_return() const override { return gathering_ > 0; }

private:
    Net& net() const;
    Messenger& messenger() const { return game().state<Messenger>(); }
    void try_start();
    std::string waits_for() const;  // whom the start waits for; empty: nobody
    void tell_all_that_stands(int peer);
    void take_all_that_stands(const WorldData& world);

    std::vector<NetPart*> parts_;  // in the order in which they take the world
    FightersPart* fighters_ = nullptr;
    FightsPart* fights_ = nullptr;
    VehiclesPart* vehicles_ = nullptr;
    TalkPart* talk_ = nullptr;
    WildPart* wild_ = nullptr;
    RequestsPart* requests_ = nullptr;
    std::map<int, SenderClock> clocks_;  // by machine
    std::set<int> immortals_;  // players whose machines never told of their death: they stand in the log

    std::set<int> ready_;          // machines whose map is loaded
    std::function<void()> start_;  // not empty while the host waits
    std::string told_;             // what those who wait have been told
    float waited_ = 0;             // [s]
    float first_ready_ = 0;        // [s] since the first client had its map
    int64_t steps_ = 0;
    int repeats_ = 0;
    bool started_ = false;
    bool has_started_ = false;  // knows the state of the match, though the line may have fallen since
    bool paused_ = false;
    bool map_stands_ = false;  // on a client: its map is loaded
    float gathering_ = 0;      // [s]
};

}  // namespace game
