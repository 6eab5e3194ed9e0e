#pragma once
// What people say, and what they point at.
#include <deque>

#include "game/net/parts/net_part.h"

namespace game {

struct Ping;

class TalkPart : public NetPart {
public:
    using NetPart::NetPart;
    static constexpr size_t MOST_LINES = 6;  // that one person may send within LINES_TIME
    static constexpr double LINES_TIME = 3;  // [s]

    void enter() override;
    void match_loads() override;
    void chat_send(std::string_view text);

private:
    static constexpr size_t LABEL = 32;  // letters
    static bool is_there(const Ping& it);
    std::string name_of(int peer) const;
    bool says_too_much(int peer);
    std::map<int, std::deque<double>> said_;  // when, by peer
};

}  // namespace game
