#pragma once
// The connection service: opens a room on this machine or joins one, greets machines that come, starts the match on
// every machine, and keeps the seat of a player whose line fell. It lives beside the scenes for the whole run, and
// goes on in a pause. What machines tell each other in a match is the work of NetGame (net_game.h).
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/files/value.h"
#include "engine/net/net.h"
#include "game/net/callers.h"
#include "game/net/host_search.h"
#include "game/net/room_state.h"
#include "game/net/waiting_room.h"
#include "game/shared/network.h"

namespace game {

struct Hello;

class Net : public Object, public Network {
public:
    static constexpr int PORT = 7777;
    static constexpr int MAX_PLAYERS = 20;      // clients of a room
    static constexpr size_t NAME_LETTERS = 16;  // of a player
    // Further clients that may connect, to be told that the room is full.
    static constexpr int AT_THE_DOOR = 44;
    static constexpr int OF_ADDRESS = 10;  // players that a server takes from one address, such as a school's
    // [s] that a seat is kept for a player who dropped out of a match
    static constexpr float REJOIN_WINDOW = 120;
    static constexpr float SILENCE = 5;  // [s] without a word from the host, after which a match pauses
    static constexpr float MIGRATE_AFTER = 10;  // [s] more, after which the line is given up
    static constexpr float RETRY_TIME = 60;     // [s] for which a client tries to get back to its host
    static Net& node();

    std::map<int, std::string> players;  // names by peer; a dedicated server is not among them
    Signal<> players_changed;
    Signal<> connected_ok;
    Signal<std::string> connection_failed;  // both tell the reason
    Signal<std::string> session_ended;
    // For screens that come too late for session_ended, such as the menu after a match.
    std::string ended_because;

    // --- the room ------------------------------------------------------------------------------------------
    int host_game(int port = PORT);  // 0, or the system's error
    int join_game(std::string_view address, int port = PORT);
    void host_over(std::unique_ptr<Transport> transport);
    void join_over(std::unique_ptr<Transport> transport);
    struct Lines {  // how this machine reaches others: by ENet, unless a test sets something else
        std::function<std::unique_ptr<Transport>(int port, int* error)> open;
        std::function<std::unique_ptr<Transport>(const std::string& address, int port, int* error)> knock;
    } lines;
    void save_name(std::string_view name);
    void leave() override;                        // is also called at the end of the game
    void end_session(const std::string& reason);  // leaves, and goes back to the menu

    // --- the match -----------------------------------------------------------------------------------------
    void start_match(int bots, int difficulty, std::string_view mode = "br");
    bool can_rematch() const override;
    void rematch() override;
    void world_built(int64_t fingerprint) override;
    int team_of(int peer) const;
    std::vector<int> match_peers() const;
    std::set<int> lost_hosts;  // their numbers in the match: they may come back, but nobody waits for them

    // --- a server without a player of its own (net_dedicated.cpp) ------------------------------------------
    // Plays one match after another with everybody who comes. Returns 0, or the system's error; -1 bots: as many as
    // fit the mode.
    int start_dedicated(std::string_view mode, int port = PORT, int bots = -1, int difficulty = 1);
    void serve_over(std::unique_ptr<Transport> transport, std::string_view mode, int bots, int difficulty);
    bool dedicated() const override { return server_.has_value(); }
    int most_of_address = MAX_PLAYERS;  // players from one address; friends may all be behind one router

    // On a client: as its server told it last; empty in a room that a player has opened.
    std::optional<RoomState> room;
    Signal<> room_changed;
    bool reopen_lobby = false;  // the server's match is over, and the menu shows its room

    // --- coming back into a match (net_return.cpp) ---------------------------------------------------------
    static bool can_rejoin_saved();  // this game ended in the middle of an online match, not long ago
    int rejoin_saved();              // 0, or the system's error
    std::optional<Record> take_rejoin_snapshot() { return std::exchange(brought_along_, {}); }
    // Saves soon: otherwise a player who closes the game would keep what was just dropped.
    void kit_changed() { kit_changed_ = true; }
    bool reconnecting() const override { return lost_.has_value(); }
    int retry_seconds() const override;
    std::string next_host_name() const override;
    bool follows_host() const override;
    void refresh_succession();  // tells all clients which machine is to follow this host

    bool is_online() const override { return role_ != Role::OFFLINE; }
    bool is_host() const override { return role_ == Role::HOST; }
    bool owns(const Object& body) const override;
    int my_id() const override;
    int room_size() const override { return static_cast<int>(players.size()); }
    int ping_ms() const override;
    static std::string my_look();
    static std::string clean_name(std::string_view name);  // one line of at most 16 letters
    static std::string clean_line(std::string_view text, size_t letters);

    void enter() override;
    void ready() override;
    void frame(float dt) override;

private:
    enum class Role : uint8_t { OFFLINE, HOST, CLIENT };

    Messenger& messenger() const { return game().state<Messenger>(); }
    void listen();
    void greet_host();
    void take_hello(const Hello& hello, int from);
    // For the log: who it is, and the address that a firewall can shut out.
    std::string called(int peer) const;
    void tell_owner(const std::string& line);  // of a server, once a day
    void note_other_game(const Hello& hello, int from);
    std::string why_not(const Hello& hello) const;  // why that machine cannot play here; empty: it can
    std::string why_not_now(int from) const;        // why it cannot join now; empty: it can
    bool is_full() const;
    int here_from(const std::string& address) const;
    std::string free_name(std::string_view wanted) const;
    void refuse(int peer, const std::string& reason, std::optional<int64_t> match = {});
    void client_left(int peer);
    void throw_out(int peer);
    void players_are_new();
    bool in_match() const { return !match_settings.mode.empty(); }
    bool match_runs() const;  // on this machine, with its map loaded
    void begin(const MatchSettings& settings);
    void compare_worlds();
    void fail(const std::string& reason);
    void open_room(std::unique_ptr<Transport> transport);
    void forget_match();

    void listen_to_server();
    void serve();
    void tell_room(int peer);
    void reset_room();
    void make_room();  // whoever did not play gives way to the next who comes

    void listen_for_returns();
    void keep_seat(int peer, const std::string& token, const std::string& address);
    void give_up_seats(float dt);
    bool back_to_seat(const Hello& hello, int from);
    void renumber(int before, int now);

    void listen_for_succession();
    void listen_to_silence(float dt);
    void lost_host();
    HostSearch::Lines ways();
    const Heir* next_host() const;
    void seek_host(float wait);
    void seek(float dt);
    void refused(const std::string& reason, int64_t match);
    void become_host();
    void look_for_others(float dt);
    void follow_others(HostSearch::Found found);
    void play_on();

    float time_passed();  // [s] since the last frame
    void keep_return();
    void save_return(const Record& snapshot);
    void forget_return();
    bool seek_saved_match();

    Role role_ = Role::OFFLINE;
    int64_t looked_ = 0;    // [ms] when the clock was last read
    int id_in_match_ = 0;   // of a client; stays the same while the line is down
    std::string my_token_;  // by which the host knows this machine again
    std::vector<int64_t> assets_;
    std::map<int, std::string> looks_, tokens_, addresses_;  // by peer, on the host; digests of the tokens
    std::map<int, int64_t> worlds_;
    std::set<int64_t> played_;                 // seeds of this room's matches
    std::optional<MatchOptions> own_options_;  // the options from before the room's match

    struct Server {
        std::string mode;
        int bots = -1, difficulty = 1;
        WaitingRoom room;
        int64_t looked = 0, told = 0;           // [ms] when last
        std::set<std::string> told_owner = {};  // on that day
        int64_t day = 0;
        Callers callers = {};
        std::set<int> idle = {};  // people whose machines told nothing of them during the last match
    };
    std::optional<Server> server_;

    struct Seat {
        int peer;  // its number in the settings of the match
        float left = REJOIN_WINDOW;
        int host_was = 0;                         // this machine's number when that player was here last
        std::vector<Renumbered> renumbered = {};  // players whose number has changed since
        std::string address = {};    // where that machine may be a host, while it is on its way to a new one
        std::string came_from = {};  // its address while it was here
    };
    std::map<std::string, Seat> kept_;  // by the digest of its token, on the host
    struct Lost {                       // what a client does once it has lost its host
        float left = RETRY_TIME;        // [s] until it gives up
        // Begins once the line is given up; until then the host may answer again.
        std::optional<HostSearch> search;
        std::string asked;     // the address that has answered
        float since = 0;       // [s]
        float unsearched = 0;  // [s] that the search has yet to be told of
    };
    std::optional<Lost> lost_;
    // On a host that nobody answers: the others may play on without it. On a client: it was such a host, and has just
    // found them.
    std::optional<HostSearch> elsewhere_;
    float alone_ = 0, asks_ = 0;  // [s] without an answer; the second of those that it has found
    std::vector<Heir> heirs_;
    bool host_said_bye_ = false;
    int64_t my_world_ = 0;  // as in WorldBuilt
    std::string address_;   // of the host
    int port_ = PORT;
    std::optional<Record> brought_along_;  // what the player had, for the match that they come back to
    std::string saved_host_;               // of that match
    Record kept_return_;                   // the same, as it stands in this match's file
    bool kit_changed_ = false;             // since that file was written
};

}  // namespace game
