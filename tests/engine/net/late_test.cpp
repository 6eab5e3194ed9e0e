#include "engine/net/late.h"

#include <gtest/gtest.h>

#include "engine/base/rng.h"

namespace engine {
namespace {

// Over a line whose delay varies by a tenth of a second, a runner's states lie as evenly as they were made.
TEST(Late, StatesAreDatedByTheirSender) {
    Rng rng;
    rng.set_state(3);
    SenderClock clock;
    double before = 0, worst = 0;
    for (int i = 0; i < 2000; ++i) {  // its count goes round more than once
        const double at = clock.date(uint8_t(i), 50 + i * 0.05 + 0.1 * rng.real());
        if (i > 200) worst = std::max(worst, std::abs(at - before - 0.05));
        before = at;
    }
    EXPECT_LT(worst, 0.003);
    EXPECT_NEAR(clock.date(uint8_t(2000), 400), 400, 1e-6);  // after a long silence it begins anew
}

// A game that stood still for a moment counts on from there, and its states are later from then on.
TEST(Late, WhoLosesTimeIsSoonShownWithoutAStop) {
    Rng rng;
    rng.set_state(4);
    SenderClock clock;
    for (int i = 0; i < 400; ++i) {
        const double lost = i < 200 ? 0 : 0.4, sent = i * 0.05 + lost;
        const double at = clock.date(uint8_t(i), sent + 0.05 * rng.real());
        if (i > 100 && (i < 200 || i > 216)) {
            EXPECT_NEAR(at, sent + 0.02, 0.04) << i;
        }
    }
}

TEST(Late, TwoStepsOfAFrameShowTwoMoments) {
    ShownTime shown;
    double before = shown.step(1.0f / 60, 9.9);
    for (int frame = 1; frame < 300; ++frame)
        for (int step = 0; step < 2; ++step) {  // 30 frames a second
            const double at = shown.step(1.0f / 60, 9.9 + frame / 30.0);
            EXPECT_NEAR(at - before, 1.0 / 60, 0.002);
            before = at;
        }
    EXPECT_NEAR(before, 9.9 + 299 / 30.0, 0.02);
}

}  // namespace
}  // namespace engine
