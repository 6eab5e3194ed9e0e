#pragma once
// "JOGAR ONLINE", over the main menu: rooms of official servers, a room on this machine, and the ways into a
// friend's. It shows what Net is doing. Everything that must outlast a new size of the window is in its fields; the
// controls are built from them.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/controls.h"
#include "game/menu/server_list.h"
#include "game/net/net.h"

namespace game {

class LobbyMenu : public Control {
public:
    static constexpr int BOT_CHOICES[] = {0, 7, 15, 23, 31, 41, 49, 59};
    static constexpr int TDM_BOT_CHOICES[] = {0, 3, 5, 7, 9, 11, 15};  // deathmatch and gun game
    static constexpr float LIST_TIMEOUT = 6;                           // [s]

    // `port`: of rooms that are opened or joined here.
    explicit LobbyMenu(int port = Net::PORT) : port_(port) {}

    void enter() override;
    bool leftover_input(const InputEvent& event) override;
    const std::string& status() const { return status_; }

private:
    enum class Section : uint8_t { choose, connecting, room };

    // --- what it looks like (lobby_look.cpp) ---------------------------------------------------------------
    void build();
    void add_name(Column& rows);
    void add_choose(Column& rows);
    void add_servers(Column& rows);
    void add_friends(Column& rows);
    void add_room(Column& rows);
    void add_host_box(Column& rows);
    void refresh_players();
    void refresh_room();

    // --- what its buttons do -------------------------------------------------------------------------------
    void fetch_servers();
    void join_server(const ListedServer& server);
    void create_room();
    void join_typed();
    void rejoin();
    void _start();
    void go_back();
    void share_code();
    void save_name();
    void paste_code();

    void go_to(Section section);
    void say(std::string status, bool translated = true);
    void failed(const std::string& reason);
    void is_in();
    // For a match that is hosted here; empty: the mode has its own number.
    std::vector<int> bot_choices() const;

    const int port_;
    Section section_ = Section::choose;
    std::string status_;
    bool status_translated_ = true;
    std::string typed_name_, typed_address_;
    std::string joins_;                                 // the address of the room that was asked last
    bool waits_ = false;                                // there, until its match is over
    std::string room_address_;                          // code and addresses of the room that is open here
    int mode_ = 0;                                      // of ONLINE_MATCHES
    size_t bots_ = 3;                                   // of bot_choices()
    std::optional<std::vector<ListedServer>> servers_;  // empty: the list is still being fetched
    bool asked_ = false;

    Vec2 built_for_{0};
    Ref<TextLine> name_, address_;
    Ref<Label> status_line_, players_, room_line_;
};

void open_lobby(const Control& from);  // over the menu that this control belongs to

}  // namespace game
