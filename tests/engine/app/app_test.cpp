/*
 * Runs the app with neither display nor sound and checks that steps and frames take turns and that
 * run() returns the number given to quit().
 */
#include "engine/app/app.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Server : Object {
    std::string order;
    void step(float) override { order += 's'; }
    void frame(float) override {
        order += 'f';
        // In strict turn, 40 letters are 20 steps and 20 frames.
        if (order.size() >= 40) game().quit(3);
    }
};

TEST(App, WithoutADisplayOneFrameFollowsEachStep) {
    Game game;
    AppOptions options;
    options.display = options.sound = false;
    App app(game, options);
    Server& server = game.root().add<Server>();
    EXPECT_EQ(app.run(), 3);
    for (size_t i = 0; i < server.order.size(); ++i) EXPECT_EQ(server.order[i], i % 2 ? 'f' : 's') << i;
}

}  // namespace
