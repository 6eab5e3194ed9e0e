#include "engine/audio/audible.h"

#include <algorithm>

namespace engine {

namespace {

constexpr float kSilence = 0.001f;  // -60 dB: not worth a voice of the card

// The card's filter falls on beyond the tones by which it is set, so that a small gain there makes a low-pass
// far below them.
float high_gain(float cutoff) {
    float ratio = cutoff / kHighTones;
    return ratio * ratio / (1 + ratio * ratio);
}

void pass_through(const SoundBus& bus, AudibleVoice& it) {
    it.gain *= from_db(bus.volume_db);
    if (bus.low_pass > 0 && bus.low_pass_on) it.high *= high_gain(bus.low_pass);
}

void hear_at(const SoundPlayer3D& player, const Transform& to_ear, AudibleVoice& it) {
    it.placed = true;
    it.place = to_ear(player.drawn_position());
    float distance = glm::length(it.place);
    it.gain *= player.loudness_at(distance);
    it.high *= from_db(-player.damping_db / 2 * clamp01(distance / player.largest_distance));
}

}  // namespace

std::vector<AudibleVoice> audible_voices(Game& game) {
    auto& hearing = game.state<Hearing>();
    std::optional<Transform> listener = Hearing::listener();
    Transform to_ear = listener ? listener->inverse() : Transform();
    std::vector<AudibleVoice> all;
    for (const SoundPlayer* player : hearing.players()) {
        if (player->voices().empty() || !player->running()) continue;
        AudibleVoice it{nullptr, from_db(player->volume_db), 1, std::max(player->pitch, 0.01f)};
        if (auto* placed = dynamic_cast<const SoundPlayer3D*>(player)) {
            if (!listener) continue;
            hear_at(*placed, to_ear, it);
        }
        pass_through(hearing.main(), it);
        if (!player->bus.empty()) pass_through(hearing.bus(player->bus), it);
        if (it.gain < kSilence) continue;
        for (const SoundPlayer::Voice& voice : player->voices()) {
            if (voice.sound->samples.empty()) continue;
            it.voice = &voice;
            all.push_back(it);
        }
    }
    return all;
}

}  // namespace engine
