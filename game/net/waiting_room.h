#pragma once
// The room of a server that plays one match after another: whoever comes waits there for the next. It knows no
// network. Whoever serves tells it how things stand, and does what it says.
#include <cstdint>
#include <string_view>

namespace game {

class WaitingRoom {
public:
    static constexpr double LOBBY_WAIT = 30;      // [s] until a match starts
    static constexpr double MATCH_END_WAIT = 15;  // [s] to look at its result

    enum class State : uint8_t { espera, contagem, jogando, fim };
    enum class Task : uint8_t { none, start_match, end_match, reset };
    struct People {
        int here = 0, playing = 0;  // the second are among the first
        int most = 20;              // nobody else can come: the match starts at once
    };
    Task go_on(double seconds, People people, bool match_over);

    State state() const { return state_; }
    std::string_view state_name() const;
    int seconds_left() const;  // begun ones count

private:
    Task enter(State state, double seconds, Task task = Task::none);
    State state_ = State::espera;
    double left_ = 0;  // [s]
};

}  // namespace game
