#include "game/net/bot_record.h"

#include <gtest/gtest.h>

#include "game/shared/doing.h"

namespace game {
namespace {

BotRecord sent(const BotRecord& it, float half) {
    Bytes bytes;
    it.write(bytes, BotRecord::step_for(half));
    EXPECT_EQ(bytes.size(), BotRecord::SIZE);
    return BotRecord::read(bytes, BotRecord::step_for(half));
}

TEST(BotRecords, ReachAsFarAsTheirMap) {
    EXPECT_NEAR(sent({{12.345f, -3, 0}}, 60).pos.x, 12.345f, 0.011f);
    EXPECT_NEAR(sent({{700, 0, 0}}, 60).pos.x, 655.34f, 0.01f);  // whoever is beyond stands at its edge
    EXPECT_NEAR(sent({{-700, 0, 0}}, 60).pos.x, -655.36f, 0.01f);
    EXPECT_NEAR(sent({{1100, 0, -1199}}, 1000).pos.z, -1199, 0.02f);
}

TEST(BotRecords, TellDirectionAndState) {
    Bytes bytes;
    BotRecord{{}, -0.01f, NF_ALIVE | NF_DOWN, 5}.write(bytes, 0.02f);
    EXPECT_EQ(bytes[6], std::byte(0));
    EXPECT_EQ(bytes[8], std::byte(133));
    for (float yaw : {-3.0f, -0.1f, 0.5f, 3.1f, 9.5f})
        EXPECT_NEAR(std::remainder(sent({{}, yaw}, 60).yaw - yaw, 2 * kPi), 0, 0.013f) << yaw;
    const BotRecord down = BotRecord::read(bytes, 0.02f);
    EXPECT_EQ(down.flags, NF_ALIVE | NF_DOWN);
    EXPECT_EQ(down.weapon, 5);
}

}  // namespace
}  // namespace game
