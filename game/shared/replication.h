#pragma once
// What a match asks of the machines that play it together. Offline there is nobody to wait for. What merely happens
// needs no call: the network hears it by events.h.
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
    virtual void attach() {}  // a new match begins to load; Mode::current() is that match
    // Calls `start` once all machines have loaded the map.
    virtual void host_ready(std::function<void()> start) { start(); }
    virtual void client_ready() {}
    virtual void host_started() {}
    virtual void register_bot(Fighter&) {}

    // --- a hit on a fighter that another machine plays -----------------------------------------------------
    virtual void forward_damage(Object& /*victim*/, float /*amount*/, Vec3 /*at*/, Zone, Object* /*attacker*/,
                                const Damage&) {}

    virtual void chat_send(std::string_view /*line*/) {}

    // --- a machine that is lost, by its number in the match's settings -------------------------------------
    virtual void peer_held(int /*peer*/) {}                  // it may come back
    virtual void peer_left(int /*peer*/) {}                  // it will not come back
    virtual void remap_peer(int /*before*/, int /*now*/) {}  // it is back, under a new number

    // --- this machine's own line ---------------------------------------------------------------------------
    virtual void pause_net() {}   // the host is silent
    virtual void resume_net() {}  // the host answers again
    virtual void lose_net() {}    // the line is given up
    virtual void rejoin_net() {}  // a new line stands, and the host sends the whole state again
    // The new host was a client before, under that number.
    virtual void host_changed(int /*its_old*/) {}
    // There is no other host any more: this machine, which had that number, becomes the host.
    virtual void become_host(int /*my_old*/, const std::string& /*the_last_one*/) {}
    // No person is left who would mind if another match began: this one has ended, or only bots play on.
    virtual bool match_over() const { return false; }
    // That player's machine has told where the player is, at least once in this match.
    virtual bool has_told(int /*peer*/) const { return true; }
    // Somebody is on the way back into the match, so a mode that counts the living waits.
    virtual bool awaits_return() const { return false; }
};

}  // namespace game
