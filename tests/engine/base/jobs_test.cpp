/*
 * Tests work shared among threads, and with it the clock, the profiler and the catching of errors.
 * Work given to Jobs runs on other threads, while its answers come back to the owner's thread
 * during finish, where they may start more work. Atomics and spinning jobs make wrong threads and
 * lost calls visible. The clock tests put in a time of their own and move it by hand, so durations
 * come out as exact numbers.
 */
#include "engine/base/jobs.h"

#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <thread>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/first_job.h"
#include "engine/base/log.h"
#include "engine/base/prof.h"

using namespace engine;

TEST(Jobs, EachCallsEveryIndexOnceAlsoInsideAnother) {
    std::vector<std::atomic<int>> calls(40 * 40);
    // i * 40 + j gives each pair a slot of its own: i = 2 and j = 5 count in slot 85. The inner
    // call runs inside the outer one, so waiting for it must not block the threads it needs.
    Jobs::each(40, [&](size_t i) { Jobs::each(40, [&](size_t j) { ++calls[i * 40 + j]; }); });
    for (auto& count : calls) EXPECT_EQ(count, 1);
    Jobs::each(0, [](size_t) { FAIL(); });
}

TEST(Jobs, AnswersComeOnTheOwnersThreadAndMayStartMore) {
    auto main = std::this_thread::get_id();
    std::atomic<int> worked = 0;
    // Plain ints are enough here, because the answers run on this thread; worked is raised by the
    // workers and has to be atomic.
    int done = 0, later = 0;
    Jobs jobs;
    for (int i = 0; i < 20; ++i) {
        jobs.start([&] { ++worked; },
                   [&] {
                       EXPECT_EQ(std::this_thread::get_id(), main);
                       ++done;
                       jobs.start([&] { ++worked; }, [&] { ++later; });
                   });
    }
    // Must also wait for jobs started by answers: 20 first ones and 20 later ones make the 40.
    jobs.finish();
    EXPECT_EQ(worked, 40);
    EXPECT_EQ(done, 20);
    EXPECT_EQ(later, 20);
    EXPECT_EQ(jobs.running(), 0u);
}

// A frame must not wait for a long job because it happened to help with it.
TEST(Jobs, EachNeverPicksUpASingleJob) {
    std::atomic<bool> release = false, wrong_thread = false;
    auto main = std::this_thread::get_id();
    Jobs jobs;
    for (int i = 0; i < 50; ++i) {
        // On the main thread the job just sets the flag and returns. If it waited there, the
        // release below would not be reached and a failure would hang instead of being told.
        jobs.start([&] {
            if (std::this_thread::get_id() == main)
                wrong_thread = true;
            else
                while (!release) std::this_thread::yield();
        });
    }
    for (int i = 0; i < 200; ++i) Jobs::each(16, [](size_t) {});
    // Has to come before finish, which would otherwise wait for jobs that are themselves waiting
    // for the release.
    release = true;
    jobs.finish();
    EXPECT_FALSE(wrong_thread);
}

// Whoever heard of the end takes down what the work was about.
TEST(Jobs, AFirstOneHoldsNothingOnceItsEndIsTold) {
    for (int i = 0; i < 100; ++i) {
        auto held = std::make_shared<int>(0);
        const std::weak_ptr<int> seen = held;
        // Moving held into the closure leaves the job as sole owner. The weak pointer therefore
        // expires only when the closure is destroyed, which has to happen before the future
        // becomes ready.
        const std::future<void> end = begin_first([held = std::move(held)] { ++*held; });
        end.wait();
        EXPECT_TRUE(seen.expired());
        EXPECT_FALSE(is_going_on(end));
    }
}

TEST(Clock, StandsStillInTestsAndMovesByHand) {
    Clock::replace(1767182400, 500);  // noon of 2025-12-31, UTC
    EXPECT_EQ(Clock::milliseconds(), 500);
    Clock::advance(0.25);
    // Starts at 500 ms and adds 0.25 s: 750 ms, or 750000 microseconds.
    EXPECT_EQ(Clock::microseconds(), 750000);
    int64_t day = Clock::local_day();
    Clock::advance(86400);
    EXPECT_EQ(Clock::unix_time(), 1767182400 + 86400);
    EXPECT_EQ(Clock::local_day(), day + 1);
    Clock::restore();
    EXPECT_EQ((Date{2026, 1, 2, 3, 4, 5}.iso()), "2026-01-02T03:04:05");
}

TEST(Prof, AddsOnlyWhileOn) {
    Clock::replace(0);
    auto work = [] {
        ProfScope scope("bots");
        Clock::advance(0.002);
    };
    work();
    Prof::on = true;
    work(), work();
    Prof::on = false;
    // The run made while off adds nothing; the other two add 2000 microseconds each. Taking also
    // empties the totals, as the next line checks.
    EXPECT_EQ(Prof::take(), (std::map<std::string, int64_t>{{"bots", 4000}}));
    EXPECT_TRUE(Prof::take().empty());
    Clock::restore();
}

TEST(Log, ErrorsOfAScopeCanBeCaught) {
    ErrorCatcher outer;
    {
        // The innermost catcher gets the line, and the outer one must not see it as well.
        ErrorCatcher inner;
        complain("Pacote com problema: {}", 7);
        EXPECT_EQ(inner.lines, std::vector<std::string>{"Pacote com problema: 7"});
    }
    EXPECT_TRUE(outer.lines.empty());
}
