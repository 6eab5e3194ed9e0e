// Makes the player of this machine, and what the player sees beside the world.
#include "game/cameras/match_cameras.h"
#include "game/hud/chat_box.h"
#include "game/hud/hud.h"
#include "game/hud/inventory_menu.h"
#include "game/hud/pause_menu.h"
#include "game/match/game_mode.h"
#include "game/player/player.h"
#include "game/shared/network.h"

namespace game {

int GameMode::team_of_player() {
    const Network& net = Network::current();
    if (!net.is_online()) return PLAYER_TEAM;
    const auto team = net.match_settings.teams.find(net.my_id());
    return team == net.match_settings.teams.end() ? PLAYER_TEAM : team->second;
}

void GameMode::add_player() {
    const Network& net = Network::current();
    auto made = make<Player>();
    made->team = team_of_player();
    const auto& names = net.match_settings.names;  // somebody may have come to the room with the same one
    const auto mine = names.find(net.my_id());
    made->display_name = mine != names.end() ? mine->second : net.is_online() ? net.my_name : "Você";
    const Vec3 place = start_place();
    made->set_position(place);
    made->set_yaw(yaw_forward(-flat(place)));
    player = &add(std::move(made));
    player->set_inactive();
    combatants.emplace_back(player);
    if (!plays_here()) park_server_player();
}

void GameMode::park_server_player() {
    std::erase(combatants, Ref<Fighter>(player));
    player->set_visible(false);
    player->set_position({0, -500, 0});
    auto stop = [](Object& it) {
        it.set_steps(false);
        it.set_frames(false);
        return true;
    };
    stop(*player);
    player->walk(stop);
}

void GameMode::open_screens() {
    Layer& screen = add<Layer>(1);
    Hud& hud = screen.add<Hud>(*player);
    add_screens(screen, hud);
    screen.add<InventoryMenu>(*player);
    if (Network::current().is_online()) hud.chat = &screen.add<ChatBox>(*player);
    screen.add<PauseMenu>();
    add<MatchCameras>(*player);
}

}  // namespace game
