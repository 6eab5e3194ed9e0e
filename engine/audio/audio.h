#pragma once
// Gives the audible players of a game voices of the sound card.
#include <future>
#include <memory>
#include <string>

#include "engine/scene/sound.h"

namespace engine {

class AudioOutput {
public:
    // "" the usual device, "loopback" renders into memory for tests and files; no card gives one that stays
    // silent.
    explicit AudioOutput(const std::string& device = {});
    ~AudioOutput();
    void play(Game& game);                       // once a frame, after its turn
    std::vector<int16_t> render(float seconds);  // loopback only: stereo, 44,100 a second
    bool silent() const;

private:
    struct Card;
    void look_for_card();

    std::string name_;
    std::unique_ptr<Card> card_;
    std::future<std::unique_ptr<Card>> opening_;  // takes up to 50 ms
    bool lost_ = false;                           // the card that there was, or none was there at the start
    int64_t next_look_ = 0;                       // microseconds
};

}  // namespace engine
