#pragma once
// The code of a room is the address of its host in seven symbols that are hard to confuse: 192.168.0.10 is 52CJ-22C.
#include <string>
#include <string_view>
#include <vector>

namespace game {

inline constexpr std::string_view CODE_CHARS = "23456789ABCDEFGHJKLMNPQRSTUVWXYZ";

std::string room_code(std::string_view address);  // empty for anything but an IPv4 address
std::string code_address(std::string_view code);  // as people type it; empty for a wrong one

// Where other machines can reach this one; addresses of private networks between houses come first.
std::vector<std::string> local_addresses();
std::vector<std::string> reachable(const std::vector<std::string>& addresses);

}  // namespace game
