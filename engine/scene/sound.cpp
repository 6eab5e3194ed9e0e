#include "engine/scene/sound.h"

#include <algorithm>

#include "engine/scene/graphics.h"

namespace engine {

namespace {
uint64_t next_voice = 1;
constexpr float kFadeShare = 0.1f;  // of the largest distance: loops must not break off at it
}  // namespace

void SoundPlayer::play(float from) {
    if (!inside()) {
        waits_from_ = from;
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
    waits_from_.reset();
    if (frees_itself && inside()) free();
}

void SoundPlayer::enter() {
    game().state<Hearing>().players_.push_back(this);
    if (waits_from_) play(*std::exchange(waits_from_, {}));
}

void SoundPlayer::leave() {
    std::erase(game().state<Hearing>().players_, this);
    voices_.clear();
}

float SoundPlayer3D::loudness_at(float distance) const {
    float fade = clamp01((largest_distance - distance) / (largest_distance * kFadeShare));
    return fade * std::min(reference_distance / std::max(distance, 0.01f), 1.0f);
}

SoundBus& Hearing::bus(std::string_view name) {
    for (SoundBus& it : buses_)
        if (it.name == name) return it;
    return buses_.emplace_back(SoundBus{std::string(name)});
}

std::optional<Transform> Hearing::listener() {
    const Ref<Camera>& camera = Graphics::of_current().camera;
    if (!camera) return {};
    return camera->drawn();
}

Hearing& Hearing::of_current() { return Game::current().state<Hearing>(); }

void Hearing::draw(float dt) {
    for (SoundPlayer* player : players_) {
        if (player->voices_.empty() || !player->running()) continue;
        float passed = dt * std::max(player->pitch, 0.01f);
        for (SoundPlayer::Voice& voice : player->voices_)
            if (!std::exchange(voice.begins, false)) voice.position += passed;
        std::erase_if(player->voices_, [](const SoundPlayer::Voice& voice) {
            return !voice.sound->loop && voice.position >= voice.sound->seconds();
        });
        if (player->voices_.empty() && player->frees_itself) player->free();
    }
}

}  // namespace engine
