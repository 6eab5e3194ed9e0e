#pragma once
// Gives the audible players of a game voices of the sound card.
#include <future>
#include <memory>
#include <string>

#include "engine/scene/sound.h"

namespace engine {

class AudioOutput {
public:
    // `device`: "" for the usual one, "loopback" to render into memory, for tests and files. Without a sound card it
    // stays silent.
    explicit AudioOutput(const std::string& device = {});
    ~AudioOutput();
    void play(Game& game);                       // to be called once a frame, after the game's turn
    std::vector<int16_t> render(float seconds);  // loopback only: stereo, 44,100 a second
    bool silent() const;

private:
    struct Card;
    void look_for_card();

    std::string name_;
    std::unique_ptr<Card> card_;
    std::string tried_with_;                      // the cards that there were at the last try without success
    bool had_card_ = false;                       // one was open and has gone
    std::future<std::unique_ptr<Card>> opening_;  // takes up to 50 ms
    bool lost_ = false;                           // the sound card has gone, or there was none at the start
    int64_t next_look_ = 0;                       // microseconds
};

}  // namespace engine
