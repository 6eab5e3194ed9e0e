#pragma once
// What the machines of a room tell each other outside a match.
#include "engine/net/net.h"
#include "game/net/host_search.h"
#include "game/shared/match_options.h"
#include "game/shared/version.h"

namespace game {

inline constexpr size_t kMostPeople = 21;  // in a room, its host included

struct Hello {
    static constexpr Message message = Message{"_hello", Sender::stranger}.at_most(1);
    std::string name, version, look, token;
    std::vector<int64_t> assets;
    int64_t match = 0;  // seed of the match that this player is in and whose host is lost
    void fields(Fields& f) {
        f(name, 64);
        f(version, 100);
        // Another version's message may be longer, or shorter.
        if (f.reading() && version != VERSION) return skip(f);
        f(look, 2000);
        f.secret(token, 64);
        f(assets, 20, 0, INT64_MAX);
        f(match, 0, UINT32_MAX);
    }
    static void skip(Fields& f) {
        for (uint8_t byte = 0; f.ok() && !f.left().empty();) f(byte, 0, 255);
    }
};

inline constexpr const char* MATCH_RUNS = "A partida ja comecou. Espere ela acabar.";

struct Refused {
    static constexpr Message message{"_refused", Sender::host};
    std::string reason;
    int64_t match = 0;  // seed of the match that is played there, or of the greeted one if it has ended there
    void fields(Fields& f) {
        f(reason, 500);
        f(match, 0, UINT32_MAX);
    }
};

struct SetPlayers {
    static constexpr Message message{"_set_players", Sender::host};
    std::map<int, std::string> players;
    void fields(Fields& f) { f(players, kMostPeople, 100); }
};

inline void fields_of(MatchSettings& it, Fields& f) {
    f(it.seed, 0, UINT32_MAX);
    f(it.bots, 0, 100);
    f(it.difficulty, 0, 2);
    f(it.teams, kMostPeople, 0, 200);
    f(it.names, kMostPeople, 100);
    f(it.looks, kMostPeople, 2000);
    f(it.mode, 20);
    f(it.dedicated);
    f(it.tdm_map, 40);
    f(it.bomb_map, 40);
    f(it.season, 20);
    f(it.event, 20);
}

struct Begin {
    static constexpr Message message{"_begin", Sender::host};
    MatchSettings settings;
    void fields(Fields& f) { fields_of(settings, f); }
};

// A player is back in the seat, under another number.
struct RemapPeer {
    static constexpr Message message{"_remap_peer", Sender::host};
    int before = 0, now = 0;
    MatchSettings settings;
    void fields(Fields& f) {
        f(before, kHost, INT32_MAX);
        f(now, kHost, INT32_MAX);
        fields_of(settings, f);
    }
};

struct RejoinOk {  // only to that player
    static constexpr Message message{"_rejoin_ok", Sender::host};
    MatchSettings settings;
    void fields(Fields& f) { fields_of(settings, f); }
};

// The machines that go on with the match when this host is lost, in their order.
struct SetSuccession {
    static constexpr Message message{"_set_succession", Sender::host};
    std::vector<Heir> heirs;
    void fields(Fields& f) { f(heirs, kMostPeople); }
};

// To a machine that has found a new host: the number that this host had, and which others have another number now.
struct HostChanged {
    static constexpr Message message{"_host_changed", Sender::host};
    int former = 0;  // 0: it is the host that the machine knows
    std::vector<Renumbered> others;
    void fields(Fields& f) {
        f(former, 0, INT32_MAX);
        f(others, 1000);
    }
};

// The sender's map is loaded; the host compares the worlds.
struct WorldBuilt {
    static constexpr Message message = Message{"_world_built", Sender::client}.at_most(1);
    int64_t seed = 0;  // of the match, since the one before may still be loading on some machine
    int64_t fingerprint = 0;
    void fields(Fields& f) {
        f(seed, 0, UINT32_MAX);
        f(fingerprint, 0, INT64_MAX);
    }
};

struct ToRoom {  // a server's match is over: back to its room
    static constexpr Message message{"_to_room", Sender::host};
    void fields(Fields&) {}
};

struct HostClosing {
    static constexpr Message message{"_host_closing", Sender::host};
    void fields(Fields&) {}
};

}  // namespace game
