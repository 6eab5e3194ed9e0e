#include "engine/scene/sound.h"

#include <algorithm>

#include "engine/scene/scene.h"

namespace engine {

namespace {
uint64_t next_voice = 1;
}

void SoundPlayer::play(float from) {
    if (!inside()) {
        plays_when_ready_ = true;
        return;
    }
    if (!sound) {
        if (frees_itself) free();
        return;
    }
    while (int(voices_.size()) >= std::max(most_voices, 1)) voices_.erase(voices_.begin());
    voices_.push_back({sound, from, next_voice++});
}

void SoundPlayer::stop() {
    voices_.clear();
    plays_when_ready_ = false;
}

void SoundPlayer::enter() {
    game().state<Hearing>().players.push_back(this);
    if (std::exchange(plays_when_ready_, false)) play();
}

void SoundPlayer::leave() {
    std::erase(game().state<Hearing>().players, this);
    voices_.clear();
}

Hearing::Hearing() { buses_.reserve(16), buses_.push_back({}); }

SoundBus& Hearing::bus(const std::string& name) {
    for (SoundBus& it : buses_)
        if (it.name == name) return it;
    assert(buses_.size() < buses_.capacity());  // callers keep what they were given
    buses_.push_back({name});
    return buses_.back();
}

Transform Hearing::listener() const {
    const Ref<Camera>& camera = Scene::of_current().camera;
    return camera ? camera->drawn() : Transform();
}

void Hearing::draw(float dt) {
    for (size_t i = 0; i < players.size(); ++i) {
        SoundPlayer& player = *players[i];
        if (player.voices_.empty() || !player.running()) continue;
        for (SoundPlayer::Voice& voice : player.voices_) voice.position += dt * std::max(player.pitch, 0.01f);
        std::erase_if(player.voices_, [](const SoundPlayer::Voice& voice) {
            return !voice.sound->loop && voice.position >= voice.sound->seconds();
        });
        if (player.voices_.empty() && player.frees_itself) player.free();
    }
}

}  // namespace engine
