#pragma once
// Where does the match go on when its host is silent for good? The host has told everybody in which order the other
// machines are to take over. Each machine's turn lasts a quarter of a minute: it opens its door and becomes the host
// as soon as another machine greets it. All machines knock at the doors whose turn has come, and at the old host's
// too, which may only have been cut off for a moment.
//
// A machine whose own line had just fallen may have missed the last news, and others may have missed that it is
// back. So all also knock at the last known door of machines that are said to be away. Where several doors answer, a
// machine goes to the one that comes first in the order.
//
// So a machine that is cut off alone does not begin a match of its own, unless nobody comes until its second turn.
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/net/fields.h"
#include "engine/net/transport.h"

namespace game {
using namespace engine;

struct Heir {  // a machine in the match; the host has no address, but a seat for when it comes back
    int peer = 0;
    std::string token;    // digest of its token, by which a new host knows it again
    std::string address;  // empty: it cannot be the host, but has a seat
    std::string name;
    std::string was_at = {};  // its address before its line fell, as far as this machine has heard of it
    void fields(Fields& f) {
        f(peer, kHost, INT32_MAX);
        f.secret(token, 64);
        f(address, 64);
        f(name, 100);
    }
};

struct Renumbered {  // a machine that came back, and its numbers
    int before = 0, now = 0;
    void fields(Fields& f) {
        f(before, kHost, INT32_MAX);
        f(now, kHost, INT32_MAX);
    }
};

class HostSearch {
public:
    static constexpr float TURN = 15;  // [s] that each machine may open its door
    static constexpr float AGAIN = 4;  // [s] between two knocks at one door
    static constexpr int ROUNDS = 2;

    struct Lines {
        std::function<std::unique_ptr<Transport>()> open;  // opens this machine's door; null: it cannot
        std::function<std::unique_ptr<Transport>(const std::string& address)> knock;
    };
    // `old_host` is its address, empty once it has said goodbye. The first turn comes after `wait` seconds.
    HostSearch(Lines lines, const std::vector<Heir>& heirs, int me, const std::string& old_host, float wait);

    struct Found {
        std::unique_ptr<Transport> line;
        std::string address;  // of the host; empty: it is this machine
        bool alone = false;   // no other machine has come to it
    };
    // To be called with the time since the last call, also while an answer is being checked.
    std::optional<Found> step(float dt);

    bool new_turn() const { return new_turn_; }  // a turn has begun in the last step
    bool hopeless() const { return !heirs_.empty() && turn_ >= ROUNDS * int(heirs_.size()); }
    // What answered at that address plays something else. False: there is nothing else to try.
    bool pass_by(const std::string& address);

private:
    struct Door {
        int rank;  // place of that machine in the order; below 0: the old host
        std::unique_ptr<Transport> line = nullptr;
        bool answered = false;
        float next = 0;  // [s] until the next knock
    };
    int rank_of(int peer) const;
    bool my_turn() const;
    std::optional<Found> wait_at_door();
    std::optional<Found> knock(float dt);

    Lines lines_;
    std::vector<int> order_;   // all machines that have a seat
    std::vector<Heir> heirs_;  // those that can be reached
    int me_;
    int turn_ = -1;  // the whole order is gone through twice
    float left_;     // [s] of the turn
    bool new_turn_ = false;
    std::unique_ptr<Transport> door_;  // open during this machine's own turn
    std::map<std::string, Door> doors_;
    float chosen_ = 0;  // [s] since a door answered
};

}  // namespace game
