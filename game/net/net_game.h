#pragma once
// The running match on several machines. Modes, players and weapons don't know it: they announce what happens
// (events.h, mode_events.h), and here it becomes messages; what comes is announced on this machine in the same
// way, and the mode obeys. It lives for the whole run, as its messages may come before a scene is ready.
#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/net/net.h"
#include "game/shared/replication.h"

namespace game {

class Net;
struct InitClient;

class NetGame : public Object, public Replication {
public:
    static constexpr float READY_TIMEOUT = 300;  // [s] the host waits for the others' maps
    static constexpr float WORLD_RATE = 4;       // a second

    void enter() override;
    void step(float dt) override;

    void attach() override;
    void host_ready(std::function<void()> start) override;
    void client_ready() override;
    void host_started() override;
    void peer_held(int peer) override;
    void peer_left(int peer) override;

private:
    Net& net() const;
    Messenger& messenger() const { return game().state<Messenger>(); }
    std::vector<int> remote_peers() const;  // who plays this match on another machine and is connected
    void try_start();
    std::string waits_for() const;  // empty: for nobody
    void init_client(int peer);
    void start_client(const InitClient& it);
    void tell_clock();

    std::set<int> ready_;                 // their maps stand
    std::function<void()> start_;         // as long as the host waits
    std::string told_;                    // to those who wait too
    float waited_ = 0, since_clock_ = 0;  // [s]
    bool started_ = false;
    bool map_stands_ = false;  // on a client
};

}  // namespace game
