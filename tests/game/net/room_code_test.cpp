#include "game/net/room_code.h"

#include <gtest/gtest.h>

using namespace game;

TEST(RoomCodes, StandForAnAddress) {
    for (auto [address, code] : {std::pair<std::string, std::string>{"192.168.0.10", "52CJ-22C"},
                                 {"0.0.0.0", "2222-222"},
                                 {"255.255.255.255", "5ZZZ-ZZZ"},
                                 {"26.10.0.5", room_code("26.10.0.5")}}) {
        EXPECT_EQ(room_code(address), code);
        EXPECT_EQ(code_address(code), address);
    }
    for (const char* typed : {"52cj 22c", "  52CJ-22C \r\n", "52CJ22C"})
        EXPECT_EQ(code_address(typed), "192.168.0.10");
    for (const char* wrong :
         {"", "6222-222", "BX4K-9QT", "52CJ-220", "52CJ-22I", "52CJ-22", "52CJ-22CC", "52CJ-22é"})
        EXPECT_EQ(code_address(wrong), "") << wrong;
    for (const char* wrong : {"", "192.168.0", "fe80::1", "1.2.3.x", "1.2.3.256", "1.2.3.4.5"})
        EXPECT_EQ(room_code(wrong), "") << wrong;
}

TEST(LocalAddresses, BeginWithTheNetworksBetweenHouses) {
    EXPECT_EQ(reachable({"127.0.0.1", "192.168.1.20", "fe80::1", "26.10.0.5", "169.254.3.3", "10.0.0.2",
                         "25.1.1.1"}),
              (std::vector<std::string>{"26.10.0.5", "25.1.1.1", "192.168.1.20", "10.0.0.2"}));
    for (const std::string& address : local_addresses()) EXPECT_NE(room_code(address), "") << address;
}
