#include "game/battle_royale/surroundings.h"

#include <gtest/gtest.h>

#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "game/shared/water.h"
#include "tests/support/pack_folder.h"

namespace game {
namespace {

TEST(SurroundingsTest, BirdsAndSurfAreHeardFromTheGroundAndNotFromThePlane) {
    struct Beach : GameMap {
        bool has_coast() const override { return true; }
        float coast_dist(Vec3 p) const override { return p.x; }
    } beach;
    Game game;
    Game::Use use(game);
    Files::mount(pack_folder());
    forget_resources();
    beach.make_current();
    Water::get().water_test = [](Vec3 p) { return p.x > 0; };
    Surroundings around(game.root().add<Placed>());
    around.begin();
    auto loudness = [&](std::string_view recording) {
        for (const SoundPlayer* it : Hearing::of_current().players())
            if (it->sound->name.ends_with(recording)) return it->volume_db;
        return -60.0f;
    };
    struct Case {
        const char* where;
        Vec3 place;
        bool birds, surf;
    };
    for (const Case& it : {Case{"in the plane", {0, 310, 0}, false, false},
                           {"on the beach", {0, 0, 0}, true, true},
                           {"inland", {-300, 0, 0}, true, false},
                           {"under a parachute", {0, 150, 0}, false, false}}) {
        SCOPED_TRACE(it.where);
        for (int i = 0; i < 600; ++i) around.step(kStep, it.place);
        EXPECT_EQ(loudness("passaros") > -20, it.birds);
        EXPECT_EQ(loudness("mar_loop") > -20, it.surf);
    }
    Files::unmount_all();
    forget_resources();
}

}  // namespace
}  // namespace game
