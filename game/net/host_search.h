#pragma once
// Where does the match go on when its host is silent for good? The host has told everybody in which order the others
// are to take over. Each one's turn is a quarter of a minute: he opens his door and becomes the host as soon as
// somebody greets him. All knock where a turn has come, and at the old host's too, who may have been cut off for a moment.
//
// Whoever's line had just fallen may have missed the last news, or others that he is back. So all knock at the last known
// door of those too who are said to be away, and where several answer they go to who comes first in the order.
//
// So nobody who is cut off alone founds a match of his own, unless nobody comes until his second turn.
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

struct Heir {  // a player of the match other than its host
    int peer = 0;
    std::string token;    // its digest, by which a new host knows him again
    std::string address;  // empty: he is no candidate, but has a seat
    std::string name;
    std::string was_at = {};  // his address before his line fell, as far as this machine has heard of it
    void fields(Fields& f) {
        f(peer, kHost + 1, INT32_MAX);
        f.secret(token, 64);
        f(address, 64);
        f(name, 100);
    }
};

struct Renumbered {  // a player who came back
    int before = 0, now = 0;
    void fields(Fields& f) {
        f(before, kHost, INT32_MAX);
        f(now, kHost, INT32_MAX);
    }
};

class HostSearch {
public:
    static constexpr float TURN = 15;  // [s] of each heir
    static constexpr float AGAIN = 4;  // [s] between two knocks at one door
    static constexpr int ROUNDS = 2;

    struct Lines {
        std::function<std::unique_ptr<Transport>()> open;  // this machine's door; null: it cannot
        std::function<std::unique_ptr<Transport>(const std::string& address)> knock;
    };
    // `old_host` is his address, empty once he has said goodbye. The first turn comes after `wait` seconds.
    HostSearch(Lines lines, const std::vector<Heir>& heirs, int me, const std::string& old_host, float wait);

    struct Found {
        std::unique_ptr<Transport> line;
        std::string address;  // of the host; empty: it is this machine
        bool alone = false;   // nobody has come to it
    };
    std::optional<Found> step(float dt);  // since the last one, also while somebody found was asked

    bool new_turn() const { return new_turn_; }  // began in the last step
    bool hopeless() const { return !heirs_.empty() && turn_ >= ROUNDS * int(heirs_.size()); }
    // Whoever lives there plays something else. False: there is nobody else to ask.
    bool pass_by(const std::string& address);

private:
    struct Door {
        int rank;  // of who lives there, in the order of all; below 0 the old host
        std::unique_ptr<Transport> line = nullptr;
        bool answered = false;
        float next = 0;  // [s] until the next knock
    };
    int rank_of(int peer) const;
    bool my_turn() const;
    std::optional<Found> wait_at_door();
    std::optional<Found> knock(float dt);

    Lines lines_;
    std::vector<int> order_;   // all who have a seat
    std::vector<Heir> heirs_;  // who can be reached
    int me_;
    int turn_ = -1;  // counts on in the second round
    float left_;     // [s] of it
    bool new_turn_ = false;
    std::unique_ptr<Transport> door_;  // open during the own turn
    std::map<std::string, Door> doors_;
    float chosen_ = 0;  // [s] since somebody answered
};

}  // namespace game
