#include "game/loot/loot_looks.h"

#include <gtest/gtest.h>

#include "engine/tree/game.h"

namespace game {
namespace {

// Joining and simplifying a gun took up to 25 ms of the frame in which it was dropped.
TEST(LootLooks, TheFirstOfAKindIsPutTogetherByAWorker) {
    Game game;
    Game::Use use(game);
    const LootItem bottle{.type = "bandage"};
    auto& first = static_cast<MeshObject&>(game.root().add(LootLooks::of(bottle)));
    EXPECT_FALSE(first.mesh());
    game.finish_jobs();
    ASSERT_TRUE(first.mesh());
    EXPECT_GT(first.mesh()->triangles(), 0u);
    EXPECT_FALSE(first.children().empty()) << "the line round it";
    auto& second = static_cast<MeshObject&>(game.root().add(LootLooks::of(bottle)));
    EXPECT_EQ(second.mesh(), first.mesh());
}

}  // namespace
}  // namespace game
