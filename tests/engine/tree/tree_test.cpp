#include <gtest/gtest.h>

#include "engine/tree/game.h"
#include "engine/tree/placed.h"
#include "engine/tree/sequence.h"
#include "engine/tree/timing.h"

using namespace engine;

namespace {

struct Noter : Object {
    std::vector<std::string>& notes;
    explicit Noter(std::vector<std::string>& notes, std::string name) : notes(notes) { this->name = std::move(name); }
    void enter() override { notes.push_back("enter " + name); }
    void ready() override { notes.push_back("ready " + name); }
    void leave() override { notes.push_back("leave " + name); }
    void step(float) override { notes.push_back("step " + name); }
};

TEST(Tree, CallbacksComeInOrderAndAddingRunsThemAtOnce) {
    Game game;
    std::vector<std::string> notes;
    auto parent = make<Noter>(notes, "a");
    parent->add<Noter>(notes, "b");
    Object& it = game.root().add(std::move(parent));
    EXPECT_EQ(notes, (std::vector<std::string>{"enter a", "enter b", "ready b", "ready a"}));
    notes.clear();
    game.run(kStep);
    EXPECT_EQ(notes, (std::vector<std::string>{"step a", "step b"}));
    notes.clear();
    it.free();
    game.run(kStep);
    EXPECT_EQ(notes, (std::vector<std::string>{"step a", "step b", "leave b", "leave a"}));
}

struct FreesItself : Object {
    int steps = 0;
    void step(float) override {
        if (++steps == 2) free();
        parent()->add<Object>();
    }
};

TEST(Tree, ObjectsFreedInTheirOwnCallbackAndSiblingsAddedThere) {
    Game game;
    Ref<FreesItself> a = &game.root().add<FreesItself>();
    Ref<FreesItself> b = &game.root().add<FreesItself>();
    game.run(3 * kStep);
    EXPECT_FALSE(a);
    EXPECT_FALSE(b);
    EXPECT_EQ(game.root().children().size(), 4u);
}

TEST(Tree, TheQueueKeepsItsOrderAndDropsCallsOfTheGone) {
    Game game;
    std::string order;
    Object& gone = game.root().add<Object>();
    game.later([&] { order += "a"; game.later([&] { order += "d"; }); gone.free_now(); });
    game.later(gone, [&] { order += "b"; });
    game.later([&] { order += "c"; });
    game.run(kStep);
    EXPECT_EQ(order, "acd");
}

Sequence inner(std::string& order) {
    order += "b";
    co_await frames(2);
    order += "c";
}
Sequence outer(std::string& order) {
    order += "a";
    co_await inner(order);
    order += "d";
    co_await seconds(0.5f);
    order += "e";
}

TEST(Tree, SequencesWaitAndEndWithTheirOwner) {
    for (bool freed : {false, true}) {
        Game game;
        std::string order;
        Object& owner = game.root().add<Object>();
        run(owner, outer(order));
        EXPECT_EQ(order, "ab");
        game.run(0.1);
        EXPECT_EQ(order, "abcd");
        if (freed) owner.free();
        game.run(1);
        EXPECT_EQ(order, freed ? "abcd" : "abcde");
    }
}

TEST(Tree, TimersAndTweensStopWithAPause) {
    Game game;
    Object& owner = game.root().add<Object>();
    int rings = 0;
    float value = 0;
    every(owner, 0.1f, [&] { ++rings; });
    Tween(owner).to<float>(0.5f, Curve::linear, 10, [&] { return value; }, [&](float v) { value = v; }).then([&] { value = 20; });
    game.run(0.25);
    EXPECT_EQ(rings, 2);
    EXPECT_NEAR(value, 5, 0.01f);
    game.paused = true;
    game.run(1);
    EXPECT_EQ(rings, 2);
    game.paused = false;
    game.run(0.3);
    EXPECT_EQ(rings, 5);
    EXPECT_EQ(value, 20);
}

struct Mover : Placed {
    void step(float) override { set_position(position() + Vec3(1, 0, 0)); }
};

TEST(Tree, BodiesAreDrawnBetweenTheirLastTwoStepsUnlessTheyJumped) {
    Game game;
    Mover& body = game.root().add<Mover>();
    body.set_blended(true);
    Placed& hand = body.add<Placed>();
    hand.set_position({0, 1, 0});
    game.turn(2.5 * kStep);
    EXPECT_NEAR(body.position().x, 2, 1e-5f);
    EXPECT_NEAR(hand.drawn_position().x, 1.5f, 1e-3f);
    EXPECT_NEAR(hand.drawn_position().y, 1, 1e-5f);
    body.set_position({50, 0, 0});
    body.snap();
    EXPECT_NEAR(hand.drawn_position().x, 50, 1e-5f);
}

}  // namespace
