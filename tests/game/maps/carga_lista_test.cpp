// Nearly all that an arena is built of is read ahead. What is missing in carga_lista.cpp is only read later.
#include "game/content/carga_lista.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/files/file_tree.h"
#include "engine/tree/game.h"
#include "game/maps/arena.h"
#include "game/maps/bomb/bomb_arena.h"
#include "game/maps/vale/vale_build.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

// Compares the list of files to be read ahead for an arena with the models that its builder ends
// up holding. Each test case runs the building steps on a bare MapBuilder, without a scene, and
// hands it to this function, which looks through props, shells and single models. The pack folder
// must be mounted first.
void expect_listed(std::string_view content, const MapBuilder& b) {
    const std::vector<std::string> paths = CargaLista::of(content);
    std::set<std::string> all, missing;
    auto look_for = [&](std::string_view id) {
        const std::string file = CargaLista::file_of(id);
        // An id without a file has nothing to read ahead.
        if (file.empty()) return;
        all.insert(file);
        if (std::ranges::find(paths, file) == paths.end()) missing.insert(std::string(id));
    };
    for (const MapProp& prop : b.props) look_for(prop.id);
    for (const MapShell& shell : b.shells) look_for(shell.id);
    for (const std::string& model : b.models) look_for(model);
    std::string names;
    for (const std::string& id : missing) names += "\"" + id + "\", ";
    // A tenth may be missing, rounded down: of 57 files 5, and of fewer than 10 none.
    EXPECT_LE(missing.size(), all.size() / 10) << content << " misses " << names;
}

TEST(CargaLista, HoldsWhatEachArenaIsBuiltOf) {
    Game game;
    Game::Use use(game);
    Files::mount(pack_folder());
    for (auto [content, steps] : {std::pair{"tdm", VILLAGE}, std::pair{"galpao", WAREHOUSE}}) {
        MapBuilder b(4242);
        Arena arena(b);
        for (const ArenaStep& step : steps) step.build(arena);
        expect_listed(content, b);
    }
    {
        MapBuilder b(77);
        Vale vale;
        ValeBuild build(b, vale);
        for (const ValeStep& step : VALE_STEPS) step.build(build);
        expect_listed("zona", b);
    }
    for (const char* id : {"deserto", "colonia"}) {
        MapBuilder b(5151);
        const BombLayout layout(id, BombLayout::built_in());
        // Says yes to every model, so none is passed over for want of a real file.
        BombArena arena(b, layout, [](std::string_view) { return true; });
        for (const BombStep& step : BOMB_STEPS) step.build(arena);
        expect_listed(id, b);
    }
    Files::unmount_all();
}

}  // namespace
}  // namespace game
