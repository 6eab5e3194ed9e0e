#pragma once
// Makes objects that the rest only knows by their seams. The program's start names the real classes here; without
// them the neutral classes of the seams serve.
#include <functional>
#include <memory>
#include <string_view>

#include "game/shared/bot.h"
#include "game/shared/game_map.h"
#include "game/shared/vehicle.h"

namespace game {

struct Makers {
    std::function<std::unique_ptr<BotSoldier>()> bot = [] { return make<BotSoldier>(); };
    std::function<std::unique_ptr<VehicleBody>(std::string_view kind)> vehicle = [](std::string_view kind) {
        auto made = make<VehicleBody>();
        made->kind = kind;
        return made;
    };
    // "vale", "ilha", "vila", "galpao", an imported arena, or a layout for bomb rounds.
    std::function<std::unique_ptr<GameMap>(std::string_view id)> map = [](std::string_view) {
        return std::make_unique<GameMap>();
    };
    static Makers& current() { return Game::current().state<Makers>(); }
};

}  // namespace game
