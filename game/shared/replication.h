#pragma once
// What a match asks of the machines that play it together. Offline there is nobody to wait for. What happens
// needs no call: the network hears it (events.h).
#include <functional>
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
    virtual void pause_net() {}                              // this machine's own line fell
    virtual void resume_net() {}
};

}  // namespace game
