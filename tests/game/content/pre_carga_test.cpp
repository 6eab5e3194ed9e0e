// The menu makes the next battle royale shorter, once there is such a scene.
#include "game/content/pre_carga.h"

#include "engine/scene/graphics.h"
#include "engine/scene/resources.h"
#include "game/content/map_cache.h"
#include "game/content/warm_up.h"
#include "game/shared/mode.h"
#include "game/shared/world_items.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

// Entering makes the scene the current Mode and puts it in PLAYING, the state in which the second
// test expects the preload to hold back. That test later sets LOADING on the current Mode by hand.
struct Match : Object, Mode {
    void enter() override { Mode::make_current(), state = State::PLAYING; }
};
// Stands in for the world's items and only records what it is asked to warm. Its two common items
// have no skin, so the expected total is these two plus one for each bot skin job.
struct Items : Object, WorldItems {
    std::vector<LootItem> warmed;
    void enter() override { WorldItems::make_current(); }
    std::vector<LootItem> common_items() const override { return {{.type = "armor"}, {.type = "frag"}}; }
    void warm_one(const LootItem& item) override { warmed.push_back(item); }
};

class PreCargaTest : public CoreTest {
protected:
    PreCargaTest() {
        Files::unmount_all();  // no assets: of those there are a thousand
        forget_resources();
        Graphics::set_has_display(true);
        game->register_scene("menu", [] { return make<Items>(); });
        game->register_scene("match", [] { return make<Match>(); });
        go_to("menu");
    }
    ~PreCargaTest() override {
        PreCarga::release();
        Graphics::set_has_display(false);
    }
    // The frame after the change lets the new scene take over before the caller goes on; the tests
    // start the preload or read Mode::current() afterwards.
    void go_to(const char* scene) {
        game->change_scene(scene);
        frame();
    }
    PreCarga* running() { return game->root().find<PreCarga>(); }
    // The queue is run at once because the tests look for the running PreCarga straight after this
    // call, with no frame between.
    void start() {
        Game::Use use(*game);
        PreCarga::start();
        game->run_queue();
    }
};

TEST_F(PreCargaTest, ReadsTheIslandAndMakesItsThingsWhileTheMenuIsOpen) {
    Game::Use use(*game);
    const std::string nav = MapCache::nav_path("vale_br");
    MapCache::write(nav, Value("ways"));
    start();
    EXPECT_EQ(running(), nullptr) << "nobody can play it yet";

    game->register_scene("br", [] { return make<Match>(); });
    const int before = MapCache::reads_started();
    start(), start();  // the menu was left and opened again
    EXPECT_EQ(game->root().find_all<PreCarga>().size(), 1u);
    // The second start() must neither add another PreCarga nor read the island's file again.
    EXPECT_EQ(MapCache::reads_started() - before, 1);
    EXPECT_LT(running()->progress(), 1);
    EXPECT_EQ(MapCache::read_cache(nav), Value("ways"));
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_EQ(running()->progress(), 1);
    const auto& warmed = static_cast<Items*>(game->scene())->warmed;
    EXPECT_EQ(warmed.size(), 2 + bot_skin_jobs().size());
    EXPECT_EQ(warmed.back().skin, bot_skins().back());
    game->run(4.2);
    EXPECT_EQ(running(), nullptr);
}

TEST_F(PreCargaTest, PutsNoGunsTogetherWhileSomebodyPlays) {
    Game::Use use(*game);
    game->register_scene("br", [] { return make<Match>(); });
    go_to("match");
    start();
    game->run(1);
    // A whole second of play leaves the progress under a tenth, yet half a second in LOADING
    // finishes the work and removes the object.
    EXPECT_LT(running()->progress(), 0.1f);
    Mode::current().state = Mode::State::LOADING;
    game->run(0.5);
    EXPECT_EQ(running(), nullptr);  // done, and nobody sees its card
}

}  // namespace
}  // namespace game
