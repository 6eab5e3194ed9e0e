/*
 * Steps a room through waiting, countdown, match and result. The server calls go_on with the time
 * that has passed; enter sets a state and its timer together, and a task is handed out once, in
 * the call that changes the state.
 */
#include "game/net/waiting_room.h"

#include <algorithm>
#include <cmath>

namespace game {

WaitingRoom::Task WaitingRoom::enter(State state, double seconds, Task task) {
    state_ = state;
    left_ = seconds;
    return task;
}

WaitingRoom::Task WaitingRoom::go_on(double seconds, People people, bool match_over) {
    left_ = std::max(left_ - seconds, 0.0);
    switch (state_) {
        case State::espera:
            if (people.here > 0) enter(State::contagem, LOBBY_WAIT);
            break;
        case State::contagem:
            if (people.here == 0) return enter(State::espera, 0);
            if (left_ <= 0 || people.here >= people.most) return enter(State::jogando, 0, Task::start_match);
            break;
        case State::jogando:
            // With nobody left to play the timer starts at 0, so the next call resets the room
            // without an end_match.
            if (people.playing == 0) return enter(State::fim, 0);
            if (match_over) return enter(State::fim, MATCH_END_WAIT, Task::end_match);
            break;
        case State::fim:
            if (left_ > 0) break;
            return enter(people.here > 0 ? State::contagem : State::espera, LOBBY_WAIT, Task::reset);
    }
    return Task::none;
}

std::string_view WaitingRoom::name_of(State state) {
    constexpr std::string_view names[] = {"espera", "contagem", "jogando", "fim"};
    return names[size_t(state)];
}

// With 0.2 s left this gives 1; it gives 0 when the time is up.
int WaitingRoom::seconds_left() const { return int(std::ceil(left_)); }

}  // namespace game
