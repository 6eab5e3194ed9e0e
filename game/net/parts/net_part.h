#pragma once
// One family of what the machines tell each other in a match. A part lives as long as the game. It listens to what
// happens here (events.h, mode_events.h) and tells it, and repeats here what others tell:
//
//     void TalkPart::enter() {
//         take<Ping>([this](const Ping& it, int from) { repeat([&] { Events::current().marked(...); }); });
//     }
//     void TalkPart::match_loads() {
//         tell(Events::current().marked, [this](const Marker& it) { send(Ping{...}); });
//     }
//
// Its messages are structs in a header beside it. Whatever the host has stands in the WorldData, which each part
// writes and applies in one pair of functions: a client goes through them at the start, when it loads late and when it
// comes back.
#include <type_traits>
#include <utility>

#include "game/net/net.h"
#include "game/net/net_game.h"
#include "game/net/parts/world_data.h"

namespace game {

class NetPart : public Object {
public:
    explicit NetPart(NetGame& all) : match(all) {}

    virtual void match_loads() {}                             // a new scene: its events are new
    virtual void write(WorldData&, int /*whom*/) {}           // the host: all that stands
    virtual void apply(const WorldData&) {}                   // a client: what it has already stays
    virtual void tell_late(int /*whom*/) {}                   // after that, what has a message of its own
    virtual void send_states(int64_t /*number*/) {}           // 20 times a second
    virtual void send_world() {}                              // the host, 4 times a second
    virtual void renumber(int /*before*/, int /*now*/) {}     // somebody is back, under another number
    virtual void is_away(int /*peer*/, bool /*for_good*/) {}  // his line fell
    virtual void take_over(int /*my_old*/) {}  // this machine is the host now, no more a client

protected:
    static constexpr int AT_REST = 10;  // states of what lies still by now: one of them arrives
    NetGame& match;
    Net& net() const { return Net::node(); }
    Messenger& line() const { return game().state<Messenger>(); }
    bool is_host() const { return net().is_host(); }

    template <class M>
    void send(M it, int to = kEveryone) {
        line().send(std::move(it), to);
    }
    // What others tell counts while the match runs here.
    template <class M>
    void take(std::function<void(const M&, int from)> then) {
        line().on<M>(*this, [this, then](const M& it, int from) {
            if (match.runs()) then(it, from);
        });
    }
    // What happens here, and was not told by another machine.
    template <class... A>
    void tell(Signal<A...>& event, std::type_identity_t<std::function<void(A...)>> then) {
        event.connect(*this, [this, then](A... it) {
            if (match.tells() && !match.repeats()) then(it...);
        });
    }
    // The same for what lasts: on a line that is silent for a while it comes late.
    template <class... A>
    void tell_surely(Signal<A...>& event, std::type_identity_t<std::function<void(A...)>> then) {
        event.connect(*this, [this, then](A... it) {
            if (match.runs() && !match.repeats()) then(it...);
        });
    }
    // Announces what another machine has told; nothing of it goes out again.
    template <class What>
    void repeat(What what) {
        NetGame::Repeating here(match);
        what();
    }
};

}  // namespace game
