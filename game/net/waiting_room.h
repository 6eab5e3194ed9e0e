#pragma once
// The room of a server that plays one match after another: people who come wait there for the next. It knows no
// network: the server tells it how things stand, and does what it says.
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
        int here = 0, playing = 0;  // people in the room; those of them who are playing
        int most = 20;              // with so many the room is full, and the match starts at once
    };
    Task go_on(double seconds, People people, bool match_over);

    State state() const { return state_; }
    std::string_view state_name() const { return name_of(state_); }
    static std::string_view name_of(State state);
    int seconds_left() const;  // seconds that have begun count whole

private:
    Task enter(State state, double seconds, Task task = Task::none);
    State state_ = State::espera;
    double left_ = 0;  // [s]
};

}  // namespace game
