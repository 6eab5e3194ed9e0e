#pragma once
// The connection service: opens a room on this machine or joins one, greets whoever comes, and starts the
// match on every machine. It lives beside the scenes for the whole run, and goes on in a pause.
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/net/net.h"
#include "game/shared/network.h"

namespace game {

struct Hello;

class Net : public Object, public Network {
public:
    static constexpr int PORT = 7777;
    static constexpr int MAX_PLAYERS = 20;   // clients of a room
    static constexpr int MAX_TOTAL = 100;    // fighters of a match, people and bots
    static constexpr int BR_MAX_TOTAL = 60;  // of battle royale
    static Net& node();

    std::map<int, std::string> players;  // names by peer; a dedicated server is not among them
    Signal<> players_changed;
    Signal<> connected_ok;
    Signal<std::string> connection_failed;  // these two say why
    Signal<std::string> session_ended;
    std::string
        ended_because;  // for whoever comes too late for session_ended, such as the menu after a match

    // --- the room ------------------------------------------------------------------------------------------
    int host_game(int port = PORT);  // 0, or the system's error
    int join_game(std::string_view address, int port = PORT);
    void host_over(std::unique_ptr<Transport> transport);
    void join_over(std::unique_ptr<Transport> transport);
    void save_name(std::string_view name);
    void leave() override;
    void end_session(const std::string& reason);  // and back to the menu

    // --- the match -----------------------------------------------------------------------------------------
    void start_match(int bots, int difficulty, std::string_view mode = "br");
    bool can_rematch() const override;
    void rematch() override;
    void world_built(int64_t print) override;
    int team_of(int peer) const;
    std::vector<int> match_peers() const;

    bool is_online() const override { return role_ != Role::OFFLINE; }
    bool is_host() const override { return role_ == Role::HOST; }
    int my_id() const override;
    bool dedicated() const override { return dedicated_; }
    int room_size() const override { return static_cast<int>(players.size()); }
    int ping_ms() const override;
    static std::string my_look();
    static std::string clean_name(std::string_view name);  // one line of at most 16 letters

    void enter() override;

private:
    enum class Role : uint8_t { OFFLINE, HOST, CLIENT };

    Messenger& messenger() const { return game().state<Messenger>(); }
    void listen();
    void greet_host();
    void take_hello(const Hello& hello, int from);
    std::string why_not(const Hello& hello) const;  // it cannot play here; empty: it can
    std::string free_name(std::string_view wanted) const;
    void refuse(int peer, const std::string& reason);
    void client_left(int peer);
    void players_are_new();
    bool in_match() const { return !match_settings.mode.empty(); }
    void begin(const MatchSettings& settings);
    void compare_worlds();
    void fail(const std::string& reason);

    Role role_ = Role::OFFLINE;
    bool dedicated_ = false;
    std::string my_token_;  // by which the host knows this machine again
    std::vector<int64_t> assets_;
    std::map<int, std::string> looks_, tokens_;  // by peer, on the host
    std::map<int, int64_t> worlds_;
    std::optional<MatchOptions> own_options_;  // from before the room's match
};

}  // namespace game
