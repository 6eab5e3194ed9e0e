#pragma once
// One family of messages in a match. A part lives as long as the game. It listens to what happens on this machine
// (events.h, mode_events.h) and sends it, and announces here what other machines send:
//
//     void TalkPart::enter() {
//         take<Ping>([this](const Ping& it, int from) { repeat([&] { Events::current().marked(...); }); });
//     }
//     void TalkPart::match_loads() {
//         tell(Events::current().marked, [this](const Marker& it) { send(Ping{...}); });
//     }
//
// Its messages are structs in a header beside it. The state of the match is in the WorldData, which each part writes
// and applies in one pair of functions: a client applies it at the start, when it loads late and when it comes back.
#include <type_traits>
#include <utility>

#include "game/net/net.h"
#include "game/net/net_game.h"
#include "game/net/parts/world_data.h"

namespace game {

class NetPart : public Object {
public:
    explicit NetPart(NetGame& all) : match(all) {}

    virtual void match_loads() {}                          // a new scene begins, whose events are new
    virtual void write(WorldData&, int /*whom*/) {}        // the host: adds the state that this part knows
    virtual void apply(const WorldData&) {}                // a client: keeps what it has already
    virtual void tell_late(int /*whom*/) {}                // after that, state that has messages of its own
    virtual void send_states(int64_t /*number*/) {}        // 20 times a second
    virtual void send_world() {}                           // on the host, 4 times a second
    virtual void renumber(int /*before*/, int /*now*/) {}  // a player is back, under another number
    virtual void is_away(int /*peer*/, bool /*for_good*/) {}  // a player's line has fallen
    virtual void take_over(int /*my_old*/) {}                 // this machine was a client and is the host now

protected:
    // A thing that has come to rest is sent ten more times, since messages get lost.
    static constexpr int AT_REST = 10;
    NetGame& match;
    Net& net() const { return Net::node(); }
    Messenger& line() const { return game().state<Messenger>(); }
    bool is_host() const { return net().is_host(); }

    template <class M>
    void send(M it, int to = kEveryone) {
        line().send(std::move(it), to);
    }
    // Takes a message of another machine, while the match runs here.
    template <class M>
    void take(std::function<void(const M&, int from)> then) {
        line().on<M>(*this, [this, then](const M& it, int from) {
            if (match.runs()) then(it, from);
        });
    }
    // Sends what happens on this machine, but not what another machine has told.
    template <class... A>
    void tell(Signal<A...>& event, std::type_identity_t<std::function<void(A...)>> then) {
        event.connect(*this, [this, then](A... it) {
            if (match.tells() && !match.repeats()) then(it...);
        });
    }
    // The same for a change that lasts: while the line is silent for a moment the message waits, and comes late.
    template <class... A>
    void tell_surely(Signal<A...>& event, std::type_identity_t<std::function<void(A...)>> then) {
        event.connect(*this, [this, then](A... it) {
            if (match.runs() && !match.repeats()) then(it...);
        });
    }
    // Announces what another machine has told, without sending it on.
    template <class What>
    void repeat(What what) {
        NetGame::Repeating here(match);
        what();
    }
};

}  // namespace game
