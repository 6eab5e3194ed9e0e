/*
 * Packs the four bytes of an IPv4 address into one 32-bit number, writes it in base 32 and reads
 * such a code back; malformed input gives an empty string. It also filters and orders this
 * machine's addresses.
 */
#include "game/net/room_code.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <cstdint>

#include "engine/base/text.h"
#include "engine/net/addresses.h"

namespace game {
using namespace engine;

std::string room_code(std::string_view address) {
    std::vector<std::string> parts = split(address, ".");
    if (parts.size() != 4) return {};
    uint32_t number = 0;
    for (const std::string& part : parts) {
        // What is no number becomes -1 and fails the same test as 256.
        int64_t byte = read_whole(part).value_or(-1);
        if (byte < 0 || byte > 255) return {};
        number = number << 8 | static_cast<uint32_t>(byte);
    }
    std::string code(7, ' ');
    for (size_t i = 7; i-- > 0; number /= 32) code[i] = CODE_CHARS[number % 32];
    return code.substr(0, 4) + "-" + code.substr(4);
}

std::string code_address(std::string_view code) {
    std::string symbols = to_upper(code);
    std::erase_if(symbols, [](char c) { return c == '-' || std::isspace(static_cast<unsigned char>(c)); });
    if (symbols.size() != 7) return {};
    uint64_t number = 0;
    for (char c : symbols) {
        size_t value = CODE_CHARS.find(c);
        if (value == CODE_CHARS.npos) return {};
        number = number * 32 + value;
    }
    // Seven symbols hold 35 bits, an address only 32: 5ZZZ-ZZZ still fits, 6222-222 is 2^32 and is
    // refused.
    if (number > UINT32_MAX) return {};
    return fmt::format("{}.{}.{}.{}", number >> 24, number >> 16 & 255, number >> 8 & 255, number & 255);
}

std::vector<std::string> reachable(const std::vector<std::string>& addresses) {
    auto begins = [](const std::string& address, std::initializer_list<const char*> with) {
        return std::ranges::any_of(with, [&](const char* start) { return address.starts_with(start); });
    };
    std::vector<std::string> list;
    // A colon marks IPv6, which has no code here; 127. is the machine itself, and 169.254. holds
    // on one link only.
    for (const std::string& it : addresses)
        if (it.find(':') == it.npos && !begins(it, {"127.", "169.254."})) list.push_back(it);
    // Stable, so that both groups keep the order in which they came.
    std::stable_partition(list.begin(), list.end(), [&](const std::string& it) {
        return begins(it, {"26.", "25.", "10.147.", "172.2"});
    });
    return list;
}

std::vector<std::string> local_addresses() { return reachable(machine_addresses()); }

}  // namespace game
