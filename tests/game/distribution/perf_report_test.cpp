/*
 * Feeds measured frames by hand and compares lines of the finished report, spaces included. Frames
 * that belong to loading are left out, and the list of spikes has an upper bound.
 */
#include "game/distribution/perf_report.h"

#include <gtest/gtest.h>

namespace game {

TEST(PerfReport, TellsWhereAndByWhatAMatchWasSlow) {
    PerfMeasures it;
    for (int i = 0; i < 98; ++i) it.frame(10, {{"bots", 2000}}, "Porto", 3, 12, i);
    it.frame(40, {{"bots", 30'000}, {"hud", 1000}}, "Castelo", 5, 11, 98);
    it.frame(1200, {}, "Porto", 0, 0, 99);  // of loading: no frame of the match
    it.second({.time = 1, .fps = 60, .worst_ms = 40, .place = "Porto", .work = {.gpu_ms = 4, .draws = 500}});
    // 98 + 1 frames count, and the one of 1200 ms is dropped. Only the 40 ms frame is a spike; it
    // lies above the report's 33 ms line and below that of 50.
    EXPECT_EQ(it.frames.size(), 99u);
    EXPECT_EQ(it.spikes.size(), 1u);

    const std::string text = perf_report({.version = "v2.00", .mode = "Battle Royale", .bots = 59}, it);
    for (const char* line :
         {"PLAXENTOR v2.00 - gravacao de desempenho (Battle Royale )\n",
          "  quadros acima de 33 ms (abaixo de 30 fps): 1   |   acima de 50 ms: 0\n",
          "  bots                   2.26\n",
          "  Porto                  fps medio  100   pior quadro    10 ms   (98 quadros)",
          "    40.0 ms  t=  0.0s  Castelo            bots perto  5  vivos  11  |  bots 30.0  hud 1.0  \n"})
        EXPECT_NE(text.find(line), text.npos) << line << "\n" << text;
    EXPECT_NE(text.back(), '\n');

    // 30 ms is under the 33 ms line and still enters the spikes, so 500 such frames fill the list
    // up to its limit.
    for (int i = 0; i < 500; ++i) it.frame(30, {}, "Porto", 0, 0, i);
    EXPECT_EQ(it.spikes.size(), PerfMeasures::MAX_SPIKES);
}

}  // namespace game
