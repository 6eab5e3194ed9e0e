// The game.
#include <iostream>

#include "engine/app/app.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "engine/scene/packs.h"
#include "game/distribution/packs.h"
#include "game/start/start.h"

using namespace engine;

int main(int count, char** words) {
    Machine::arguments.assign(words + 1, words + count);
    UserFiles::set_folder(Machine::user_folder());
    UserFiles::make_folder("logs");
    start_error_log(UserFiles::full_path("logs"));
    mount_packaged_files();
    game::mount_packs();

    Game game;
    game.fx_rng.set_state(static_cast<uint64_t>(Clock::unix_time()));  // no two runs alike
    game::register_scenes(game);
    App app(game, {});
    if (!app.has_display()) {
        std::cerr << "There is no display here. Without one these work:\n"
                     "  ./test                         all tests\n"
                     "  build/bin/snapshot SCENE OUT.png   a picture of any scene, with scripted input\n";
        return 1;
    }
    game::start_services(game);
    game.change_scene("atualizador");
    return app.run();
}
