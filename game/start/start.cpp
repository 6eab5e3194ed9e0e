/*
 * Prepares a run in steps: begin() sets up folders, logs, packs and the scene makers,
 * start_services() hangs the lasting services under the root, and serve() does the latter for a
 * server and then runs it. Makers carries functions that build maps, bots and vehicles, so that
 * other code can ask for one without knowing its class. serve() neither sets the folder nor
 * registers scenes, so begin() has to come before it.
 */
#include "game/start/start.h"

#include "engine/base/clock.h"
#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/scene/packs.h"
#include "engine/scene/resources.h"
#include "engine/scene/window.h"
#include "game/battle_royale/br_mode.h"
#include "game/bots/bot.h"
#include "game/core/career/save_notice.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/distribution/atualizador.h"
#include "game/distribution/fps_overlay.h"
#include "game/distribution/install.h"
#include "game/distribution/packs.h"
#include "game/distribution/perf_guard.h"
#include "game/maps/played/bomb_map.h"
#include "game/maps/played/imported_map.h"
#include "game/maps/played/island_map.h"
#include "game/maps/played/tdm_map.h"
#include "game/maps/played/vale_map.h"
#include "game/match/bomb/bomb_mode.h"
#include "game/match/deathmatch/tdm_mode.h"
#include "game/match/training.h"
#include "game/match/zone/zone_mode.h"
#include "game/menu/menu.h"
#include "game/net/net.h"
#include "game/net/net_game.h"
#include "game/shared/makers.h"
#include "game/shared/match_options.h"
#include "game/shared/user_data.h"
#include "game/vehicles/vehicle.h"

namespace game {
namespace {

// Never null: an id that no line knows gives a plain GameMap. Imported maps are asked before the
// bomb layouts, so an imported one wins if both have the name.
std::unique_ptr<GameMap> make_map(std::string_view id) {
    if (id == "vila") return std::make_unique<TdmMap>();
    if (id == "galpao") return std::make_unique<TdmGalpao>();
    if (id == "ilha") return std::make_unique<IslandMap>();
    if (id == "vale") return std::make_unique<ValeMap>();
    if (std::ranges::count(TdmImportado::available(), id)) return std::make_unique<TdmImportado>(id);
    if (std::ranges::find(BombMap::LAYOUTS, id) != BombMap::LAYOUTS.end())
        return std::make_unique<BombMap>(id);
    return std::make_unique<GameMap>();
}

}  // namespace

void begin(Game& game, std::vector<std::string> arguments) {
    Machine::arguments = std::move(arguments);
    // The folder comes first: the paths of the error log and of the crash reports are both made
    // from it.
    UserFiles::set_folder(Machine::user_folder());
    UserFiles::make_folder(LOGS);
    start_error_log(UserFiles::full_path(LOGS));
    CrashReport::start(UserFiles::full_path(LOGS), installed_release());
    constexpr size_t kMostCrashes = 30;  // on Windows two files each
    UserFiles::keep_newest(std::string(LOGS) + "/", CrashReport::BEGINS, kMostCrashes);
    mount_packaged_files();
    mount_packs();
    game.fx_rng.set_state(static_cast<uint64_t>(Clock::unix_time()));  // no two runs alike
    auto& options = game.state<MatchOptions>();
    options.season = options.event = {};  // by the calendar, and drawn
    register_scenes(game);
}

void register_scenes(Game& game) {
    game.state<Makers>().map = make_map;
    game.register_scene("atualizador", [] { return make<Atualizador>(); });
    game.register_scene("menu", [] { return make<MainMenu>(); });
    game.register_scene("training", [] { return make<Training>(); });
    game.register_scene("br", [] { return make<BRMode>(); });
    game.register_scene("tdm", [] { return make<TdmMode>(); });
    game.register_scene("bomba", [] { return make<BombMode>(); });
    game.register_scene("zona", [] { return make<ZoneMode>(); });
}

void start_services(Game& game) {
    auto& makers = game.state<Makers>();
    makers.bot = [] { return make<Bot>(); };
    makers.vehicle = [](std::string_view kind) {
        auto it = make<Vehicle>();
        // Set before the vehicle is handed over, so its kind is known by the time it enters the
        // tree.
        it->kind = kind;
        return it;
    };
    // The three objects added to the settings hang below them and share their life, not that of a
    // scene.
    auto& settings = game.root().add<GameSettings>();
    settings.add<FpsOverlay>();
    settings.add<PerfGuard>();
    settings.add<SaveNotice>();
    game.root().add<GameInputSounds>();
    game.root().add<Net>();
    game.root().add<NetGame>();
}

int serve(Game& game) {
    // Raised before the services start, so that whichever of them asks keeps_user_data() already
    // hears no.
    another_game_keeps_data = true;  // the player's files are not the server's
    spare_pictures();
    start_services(game);
    return game.serve();
}

}  // namespace game
