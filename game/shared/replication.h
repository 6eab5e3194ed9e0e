#pragma once
// What a match asks of the machines that play it together. Offline there is nobody to wait for. What happens
// needs no call: the network hears it (events.h).
#include <functional>
#include <string>
#include <string_view>

#include "game/shared/damage.h"
#include "game/shared/seam.h"

namespace game {

class Fighter;

class Replication : public Seam<Replication, Lasts::game> {
public:
    virtual ~Replication() = default;

    // --- the start -----------------------------------------------------------------------------------------
    virtual void attach() {}  // a new match begins to load; the current Mode is its own
    virtual void host_ready(std::function<void()> start) { start(); }  // once all have loaded the map
    virtual void client_ready() {}
    virtual void host_started() {}
    virtual void register_bot(Fighter&) {}

    // --- a hit on somebody whom another machine owns -------------------------------------------------------
    virtual void forward_damage(Object& /*victim*/, float /*amount*/, Vec3 /*at*/, Zone, Object* /*attacker*/,
                                const Damage&) {}

    virtual void chat_send(std::string_view /*line*/) {}

    // --- whose line falls, by his number in the match's settings -------------------------------------------
    virtual void peer_held(int /*peer*/) {}                  // he may come back
    virtual void peer_left(int /*peer*/) {}                  // he will not
    virtual void remap_peer(int /*before*/, int /*now*/) {}  // he is back

    // --- this machine's own line ---------------------------------------------------------------------------
    virtual void pause_net() {}   // the host is silent
    virtual void resume_net() {}  // he speaks again
    virtual void lose_net() {}    // the line is given up
    virtual void rejoin_net() {}  // another one stands, and the host tells anew how all is
    // Its other end is somebody who was a client, under that number.
    virtual void host_changed(int /*his_old*/) {}
    // There is no other host any more: this machine, which had that number, goes on.
    virtual void become_host(int /*my_old*/, const std::string& /*the_last_one*/) {}
    // Nobody minds when another match begins: it has ended, or bots alone play on.
    virtual bool match_over() const { return false; }
    // Somebody is on his way back: whoever counts the living waits for him.
    virtual bool awaits_return() const { return false; }
};

}  // namespace game
