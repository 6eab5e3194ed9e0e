// The online lobby among people.
#include "game/menu/lobby.h"

#include "engine/net/local_net.h"
#include "tools/gallery/gallery.h"

namespace {

void open_lobby_with(engine::Placed& root, int people) {
    constexpr const char* kNames[] = {"Ana", "Rui", "Beatriz", "Zé da Faca", "Um nome comprido"};
    std::map<int, std::string>& players = game::Net::node().players;
    for (int peer = 2; int(players.size()) < people; ++peer)
        players[peer] = kNames[size_t(peer) % std::size(kNames)];
    root.add<engine::Layer>(1).add<game::LobbyMenu>();
}

}  // namespace

GALLERY("lobby", "The online lobby") { root.add<engine::Layer>(1).add<game::LobbyMenu>(); }

GALLERY("lobby_friends", "A full room, as its host sees it") {
    static engine::LocalNet line(1, {});
    game::Net::node().host_over(line.host());
    open_lobby_with(root, game::Net::MAX_PLAYERS);
}

GALLERY("lobby_server", "The room of a server while a match runs") {
    static engine::LocalNet line(1, {});
    game::Net::node().join_over(line.client());
    game::Net::node().room = game::RoomState{"jogando", 0, 8, "br", 754, false};
    open_lobby_with(root, 8);
}
