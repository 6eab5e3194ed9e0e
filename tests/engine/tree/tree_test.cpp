/*
 * Builds small trees of objects that note, count or disturb, runs the game for set times and
 * compares what happened with the order expected. It covers callbacks, freeing and moving during a
 * step, the queue of later calls, jobs on other threads, sequences, timers, scenes and blended
 * drawing. Most of what an object asks for is bound to an owner, and several tests end that owner
 * to see that nothing more is called. Times are given to `run` or `turn`, so pauses and waits need
 * no real time to pass.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/tree/game.h"
#include "engine/tree/placed.h"
#include "engine/tree/sequence.h"
#include "engine/tree/timing.h"

using namespace engine;

namespace {

// Writes down each of its callbacks. The list is held by reference and must still be there
// whenever one of them can come.
struct Noter : Object {
    std::vector<std::string>& notes;
    explicit Noter(std::vector<std::string>& notes, std::string name) : notes(notes) {
        this->name = std::move(name);
    }
    void enter() override { notes.push_back("enter " + name); }
    void ready() override { notes.push_back("ready " + name); }
    void leave() override { notes.push_back("leave " + name); }
    void step(float) override { notes.push_back("step " + name); }
};

TEST(Tree, CallbacksComeInOrderAndAddingRunsThemAtOnce) {
    Game game;
    std::vector<std::string> notes;
    auto parent = make<Noter>(notes, "a");
    // The parent is not in the game yet, so this calls nothing. Adding the parent below then
    // brings both in: entering goes from the top down, getting ready from the bottom up.
    parent->add<Noter>(notes, "b");
    Object& it = game.root().add(std::move(parent));
    EXPECT_EQ(notes, (std::vector<std::string>{"enter a", "enter b", "ready b", "ready a"}));
    notes.clear();
    game.run(kStep);
    EXPECT_EQ(notes, (std::vector<std::string>{"step a", "step b"}));
    notes.clear();
    // Freeing waits for the end of the step, so both step once more. They leave from the bottom
    // up.
    it.free();
    game.run(kStep);
    EXPECT_EQ(notes, (std::vector<std::string>{"step a", "step b", "leave b", "leave a"}));
}

// Goes on working after `free`: its parent is still there, since the object is removed later and
// not within the call.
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
    // Two objects added one sibling each in their first and second step: 2 * 2 = 4. A third step
    // would have made more.
    EXPECT_EQ(game.root().children().size(), 4u);
}

struct Wanderer : Object {
    int steps = 0;
    std::function<void(Wanderer&)> does;
    // Counts before acting, because `does` may take the object out of the tree.
    void step(float) override { ++steps, does(*this); }
};

TEST(Tree, EachStepsOnceWhoeverMovesMeanwhile) {
    Game game;
    Object& last = game.root().add<Object>();
    std::vector<Wanderer*> all;
    for (int i = 0; i < 4; ++i) all.push_back(&game.root().add<Wanderer>());
    // In front of the four, so the walk has passed it by the time one of them moves below it.
    last.move_to_front();
    // Keeps the object that is taken out alive, so its count can still be read after it has left
    // the tree.
    std::unique_ptr<Object> pocket;
    all[0]->does = [](Wanderer& it) { it.move_to_front(); };
    all[1]->does = [&](Wanderer& it) {
        if (it.parent() != &last) it.move_to(last);
    };
    all[2]->does = [&](Wanderer& it) { pocket = it.take_out(); };
    all[3]->does = [](Wanderer&) {};
    game.run(kStep);
    for (Wanderer* it : all) EXPECT_EQ(it->steps, 1);
    game.run(kStep);
    EXPECT_EQ(all[0]->steps, 2);
    EXPECT_EQ(all[1]->steps, 2);
    // Out of the tree it gets no more steps, while the two that moved within it go on.
    EXPECT_EQ(all[2]->steps, 1);
}

TEST(Tree, WhoeverSetsOutLaterStillStepsInItsPlace) {
    // Declared before the game and so destroyed after it, because the objects in the game refer to
    // it.
    std::vector<std::string> notes;
    Game game;
    Object& a = game.root().add<Noter>(notes, "a");
    Object& idle = game.root().add<Object>();
    Object& b = game.root().add<Noter>(notes, "b");
    game.root().add<Noter>(notes, "c");
    a.set_steps(false), b.set_steps(false);
    // Two levels down, below objects that have no step of their own. The walk has to find it
    // there, in its place between a and b.
    idle.add<Object>().add<Noter>(notes, "below");
    game.run(kStep);
    a.set_steps(true), b.set_steps(true);
    notes.clear();
    game.run(kStep);
    // Those that were switched on again do not queue up at the end; they step where they stand in
    // the tree.
    EXPECT_EQ(notes, (std::vector<std::string>{"step a", "step below", "step b", "step c"}));
}

// Does something to the tree in every callback: adds, frees, moves, reorders.
struct Restless : Object {
    Rng& rng;
    int64_t steps = 0;
    // True from leaving until entering again, so a frame that reaches an object outside the tree
    // is caught.
    bool left = false;
    explicit Restless(Rng& rng) : rng(rng) {}
    // A random one of those in the tree, which may be the caller itself; the root if there are
    // none.
    Object& any() {
        auto all = game().root().find_all<Restless>();
        return all.empty() ? game().root() : *all[size_t(rng.whole(0, int(all.size()) - 1))];
    }
    void act() {
        Object& other = any();
        // Three numbers in ten add and two free, so the tree tends to grow. 9 does nothing.
        switch (rng.whole(0, 9)) {
            case 0:
            case 1:
            case 2: other.add<Restless>(rng); break;
            case 3: free(); break;
            case 4: other.free(); break;
            case 5:
                // Moving below one of its own descendants would cut the branch off from the root
                // and close it into a ring.
                if (!other.is_below(*this)) move_to(other);
                break;
            case 6: move_to_front(); break;
            // Binds to the generator itself and not to `this`, which may be gone when the call
            // comes. `other` is safe to name, since the call belongs to it and is dropped with it.
            case 7: other.later([&rng = rng, &other] { other.add<Restless>(rng); }); break;
            case 8: after(other, 0.05f, [&other] { other.free(); }); break;
        }
    }
    void enter() override { left = false; }
    void leave() override { left = true; }
    void step(float) override { ++steps, act(); }
    void frame(float) override {
        EXPECT_FALSE(left);
        act();
    }
};

TEST(Tree, StaysWholeWhateverItsObjectsDo) {
    for (uint64_t seed = 1; seed <= 20; ++seed) {
        Game game;
        Rng rng(seed);
        for (int i = 0; i < 30; ++i) game.root().add<Restless>(rng);
        for (int i = 0; i < 60; ++i) {
            // The references become empty when their object is destroyed, so those freed during
            // the step can be told from those that still owe a step.
            std::vector<std::pair<Ref<Restless>, int64_t>> before;
            for (Restless* it : game.root().find_all<Restless>()) before.push_back({it, it->steps});
            game.run(kStep);
            for (auto& [it, steps] : before) {
                if (!it) continue;
                // Exactly one more, however the object was moved about: neither skipped nor
                // visited twice.
                ASSERT_EQ(it->steps, steps + 1) << "seed " << seed << ", step " << i;
            }
            while (game.root().find_all<Restless>().size() < 10) game.root().add<Restless>(rng);
            // Goes on to the next seed, because the growing tree would make each further step
            // dearer.
            if (game.root().find_all<Restless>().size() > 300) break;
        }
    }
}

TEST(Tree, TheQueueKeepsItsOrderAndDropsCallsOfTheGone) {
    Game game;
    std::string order;
    Object& gone = game.root().add<Object>();
    game.later([&] {
        order += "a";
        // Added while the queue runs, so it goes behind c, which was already waiting.
        game.later([&] { order += "d"; });
        // b waits for this object and is dropped with it, though it was queued before the object
        // went.
        gone.free_now();
    });
    game.later(gone, [&] { order += "b"; });
    game.later([&] {
        order += "c";
        // Runs the queue from within one of its own calls. That must neither repeat c nor lose d.
        game.run_queue();
    });
    game.run(kStep);
    EXPECT_EQ(order, "acd");
}

// Works on the caller's string through a reference, which must outlive the waits.
Sequence inner(std::string& order) {
    order += "b";
    co_await frames(2);
    order += "c";
}
Sequence outer(std::string& order) {
    order += "a";
    // Goes on after the inner sequence has ended, so d comes after c.
    co_await inner(order);
    order += "d";
    co_await seconds(0.5f);
    order += "e";
}

// A host and a client in one process: each hears of its own jobs, whoever turns first.
TEST(Tree, JobsAreAnsweredInTheGameThatAskedAndOnlyWhileTheirTargetLives) {
    // Held by a pointer, so this game can be ended while one of its jobs is still to be answered.
    auto client = std::make_unique<Game>();
    Game host;
    std::vector<std::string> notes;
    std::atomic<int> ended = 0;
    auto start = [&](Game& game, const std::string& name) {
        // The first function is the work, done on another thread, which is why `ended` is atomic.
        // The second is the answer in the game. `name` is copied because the answer comes after
        // `start` has returned.
        game.start_job([&] { ++ended; },
                       [&, name] { notes.push_back(name + (&Game::current() == &game ? "" : " misled")); });
    };
    start(host, "host");
    start(*client, "client");
    Object& soldier = host.root().add<Object>();
    host.start_job(
        soldier, [&] { ++ended; }, [&] { notes.push_back("of nobody"); });
    while (ended < 3) std::this_thread::yield();
    // All three jobs have ended by now, yet the client must take its own answer and leave the
    // host's two waiting.
    client->finish_jobs();
    EXPECT_EQ(notes, std::vector<std::string>{"client"});
    // The work for the soldier is done but not answered. Its end at this point must drop the
    // answer.
    soldier.free_now();
    host.finish_jobs();
    EXPECT_EQ(notes, (std::vector<std::string>{"client", "host"}));

    start(*client, "too late");
    client.reset();
    while (ended < 4) std::this_thread::yield();
    // The job ended after its game was gone. Its answer is lost and must not turn up in the other
    // game.
    host.run(0.1);
    EXPECT_EQ(notes.size(), 2u);
}

TEST(Tree, SequencesWaitAndEndWithTheirOwner) {
    for (bool freed : {false, true}) {
        Game game;
        std::string order;
        Object& owner = game.root().add<Object>();
        run(owner, outer(order));
        // The sequence runs at once up to its first wait, before the game has turned.
        EXPECT_EQ(order, "ab");
        game.run(0.1);
        EXPECT_EQ(order, "abcd");
        // Freed during the wait of half a second, so the e that would follow never comes.
        if (freed) owner.free();
        game.run(1);
        EXPECT_EQ(order, freed ? "abcd" : "abcde");
    }
}

Sequence ends_its_owner(Object& owner, bool& asked) {
    owner.free_now();
    // The condition leaves a mark when it is asked, even once. The owner was freed in the line
    // before, so the mark must stay off.
    co_await until([&] { return asked = true; });
}

TEST(Tree, ASequenceAsksNothingMoreOnceItsOwnerIsGone) {
    Game game;
    bool asked = false;
    Object& owner = game.root().add<Object>();
    run(owner, ends_its_owner(owner, asked));
    game.run(0.1);
    EXPECT_FALSE(asked);
}

Sequence rings_after(float time, int& rings) {
    co_await seconds(time);
    ++rings;
}

TEST(Tree, InAPauseOnlyTheTimesOfThoseThatRunOnGoOn) {
    Game game;
    int held = 0, on = 0;
    Object& service = game.root().add<Object>();
    // Set on the parent alone; the object below it has to run on because of that.
    service.set_runs_when_paused(true);
    Object& below = service.add<Object>();
    Object& other = game.root().add<Object>();
    game.paused = true;
    // Three clocks for each of the two objects: a timer, a tween and a sequence. Each rings once,
    // hence the 3 below. The lambdas copy the pointer, since `rings` itself ends with the pass of
    // the loop.
    for (auto [who, rings] : {std::pair(&below, &on), std::pair(&other, &held)}) {
        after(*who, 0.2f, [rings = rings] { ++*rings; });
        Tween(*who).wait(0.2f).then([rings = rings] { ++*rings; });
        run(*who, rings_after(0.2f, *rings));
    }
    game.run(0.15);
    EXPECT_EQ(on, 0);
    game.run(0.1);
    // 0.15 + 0.1 = 0.25 seconds in all, past the 0.2 that were asked for.
    EXPECT_EQ(on, 3);
    EXPECT_EQ(held, 0);
    game.paused = false;
    // The held ones now need their 0.2 seconds for themselves; the time in the pause gave them
    // nothing.
    game.run(0.25);
    EXPECT_EQ(held, 3);
}

struct Hall : Object {
    std::vector<std::string>& notes;
    explicit Hall(std::vector<std::string>& notes) : notes(notes) {}
    // The game must name this object as its scene before the object enters, or a callback could
    // not find its own scene.
    void enter() override { notes.push_back(game().scene() == this ? "enter" : "enter unknown"); }
    void leave() override { notes.push_back("leave"); }
};

TEST(Tree, ASceneIsKnownToItsOwnCallbacksAndLeavesBeforeTheNextIsMade) {
    Game game;
    std::vector<std::string> notes;
    Object& stays = game.root().add<Object>();
    game.register_scene("hall", [&] {
        notes.push_back("make");
        return make<Hall>(notes);
    });
    struct Tide {
        float height = 0;
    };
    struct Record {
        int best = 0;
    };
    game.change_scene("hall");
    game.run(kStep);
    // Two kinds of state, told apart by the restart: the scene's begins anew at 0, the game's
    // keeps its 3. The pause ends with the old scene too.
    game.scene_state<Tide>().height = 3;
    game.state<Record>().best = 3;
    game.paused = true;
    game.restart_scene();
    game.run(kStep);
    EXPECT_EQ(game.scene_state<Tide>().height, 0);
    EXPECT_EQ(game.state<Record>().best, 3);
    EXPECT_FALSE(game.paused);
    EXPECT_EQ(notes, (std::vector<std::string>{"make", "enter", "leave", "make", "enter"}));
    game.no_scene();
    game.run(kStep);
    EXPECT_EQ(game.scene(), nullptr);
    // Added to the root beside the scene, so it does not go when the scene does.
    EXPECT_TRUE(stays.inside());
}

TEST(Tree, TimersAndTweensStopWithAPause) {
    Game game;
    Object& owner = game.root().add<Object>();
    int rings = 0;
    float value = 0;
    every(owner, 0.1f, [&] { ++rings; });
    Tween(owner)
        .to<float>(
            0.5f, Curve::linear, 10, [&] { return value; }, [&](float v) { value = v; })
        .then([&] { value = 20; });
    game.run(0.25);
    EXPECT_EQ(rings, 2);
    EXPECT_NEAR(value, 5, 0.01f);
    game.paused = true;
    game.run(1);
    EXPECT_EQ(rings, 2);
    game.paused = false;
    game.run(0.3);
    // 0.25 + 0.3 = 0.55 seconds without the pause: five rings of 0.1, and the tween is past its
    // 0.5, so `then` has set 20.
    EXPECT_EQ(rings, 5);
    EXPECT_EQ(value, 20);
}

TEST(Tree, CurvesBeginAndEndWhereTheyShould) {
    // Goes through the curves by number, from 0 to `bounce_out`.
    for (int kind = 0; kind <= int(Curve::bounce_out); ++kind) {
        EXPECT_NEAR(curve(Curve(kind), 0), 0, 1e-5f) << kind;
        EXPECT_NEAR(curve(Curve(kind), 1), 1, 1e-5f) << kind;
        float highest = 0;
        for (float t = 0; t <= 1; t += 0.01f) highest = std::max(highest, curve(Curve(kind), t));
        EXPECT_EQ(highest > 1.05f, Curve(kind) == Curve::back_out) << kind;  // chest lids alone overshoot
    }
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
    // Two whole steps bring the body to x = 2, and the half step left over draws it between 1 and
    // 2. The hand moves only with its parent and must be drawn at 1.5 too.
    game.turn(2.5 * kStep);
    EXPECT_NEAR(body.position().x, 2, 1e-5f);
    EXPECT_NEAR(hand.drawn_position().x, 1.5f, 1e-3f);
    EXPECT_NEAR(hand.drawn_position().y, 1, 1e-5f);
    body.set_position({50, 0, 0});
    // Without this the jump would be drawn as a glide from the old place to 50.
    body.snap();
    EXPECT_NEAR(hand.drawn_position().x, 50, 1e-5f);
}

}  // namespace
