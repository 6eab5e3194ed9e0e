#include "engine/audio/audio.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>

#include <algorithm>
#include <unordered_map>

#include "engine/base/log.h"
#include "engine/scene/resources.h"

namespace engine {

namespace {

constexpr size_t kMostSources = 64;
constexpr float kSilence = 0.001f;       // -60 dB: not worth a source
constexpr int kLoopbackRate = 44100;
constexpr float kFilterReference = 5000;  // Hz at which the card's filter reaches its gain for high tones

struct Functions {  // of extensions, asked once
    LPALGENFILTERS gen_filters;
    LPALDELETEFILTERS delete_filters;
    LPALFILTERI filter_i;
    LPALFILTERF filter_f;
    LPALCLOOPBACKOPENDEVICESOFT open_loopback;
    LPALCRENDERSAMPLESSOFT render;
};
template <class F>
void ask(F& function, const char* name) { function = reinterpret_cast<F>(alGetProcAddress(name)); }

// What a low-pass at `cutoff` leaves of the tones at the filter's reference.
float high_gain(float cutoff) {
    if (cutoff <= 0) return 1;
    float ratio = cutoff / kFilterReference;
    return clamp01(ratio * ratio / std::sqrt(1 + ratio * ratio * ratio * ratio));
}

}  // namespace

struct AudioOutput::Inside {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    Functions al{};
    bool loopback = false;

    struct Source {
        ALuint id = 0, filter = 0;
        uint64_t voice = 0;
        bool used = false;
    };
    std::vector<Source> sources;
    std::unordered_map<const Sound*, std::pair<SoundPtr, ALuint>> buffers;

    explicit Inside(const std::string& name) {
        loopback = name == "loopback";
        if (loopback) {
            auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
            if (open) device = open(nullptr);
        } else {
            device = alcOpenDevice(name.empty() ? nullptr : name.c_str());
        }
        if (!device) {
            say("[som] sem placa de som");
            return;
        }
        const ALCint shape[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT,
                                ALC_FREQUENCY, kLoopbackRate, 0};
        context = alcCreateContext(device, loopback ? shape : nullptr);
        alcMakeContextCurrent(context);
        ask(al.gen_filters, "alGenFilters");
        ask(al.delete_filters, "alDeleteFilters");
        ask(al.filter_i, "alFilteri");
        ask(al.filter_f, "alFilterf");
        al.render = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(device, "alcRenderSamplesSOFT"));
        alDistanceModel(AL_NONE);  // the loudness is ours
    }

    ~Inside() {
        if (!device) return;
        alcMakeContextCurrent(context);
        for (Source& s : sources) {
            alDeleteSources(1, &s.id);
            if (s.filter) al.delete_filters(1, &s.filter);
        }
        for (auto& [sound, held] : buffers) alDeleteBuffers(1, &held.second);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }

    ALuint buffer_of(const SoundPtr& sound) {
        auto& held = buffers[sound.get()];
        if (held.second) return held.second;
        held.first = sound;
        alGenBuffers(1, &held.second);
        alBufferData(held.second, sound->channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, sound->samples.data(),
                     ALsizei(sound->samples.size() * sizeof(int16_t)), sound->rate);
        int frames = int(sound->samples.size()) / std::max(sound->channels, 1);
        if (sound->loop && (sound->loop_begin > 0 || sound->loop_end > 0)) {
            ALint points[] = {sound->loop_begin, sound->loop_end > 0 ? std::min(sound->loop_end, frames) : frames};
            alBufferiv(held.second, AL_LOOP_POINTS_SOFT, points);
        }
        return held.second;
    }

    struct Wish {
        const SoundPlayer* player;
        const SoundPlayer::Voice* voice;
        float gain, high;  // high: share of the high tones
        Vec3 toward;       // in the listener's space; 0 without a place
    };

    std::vector<Wish> wishes(Game& game) {
        auto& hearing = game.state<Hearing>();
        Transform to_ear = hearing.listener().inverse();
        float main_gain = from_db(hearing.main().volume_db);
        float main_high = hearing.main().low_pass_on ? high_gain(hearing.main().low_pass) : 1;
        std::vector<Wish> all;
        for (const SoundPlayer* player : hearing.players) {
            if (player->voices().empty() || !player->running()) continue;
            Wish wish{player, nullptr, main_gain * from_db(player->volume_db), main_high, Vec3(0)};
            if (!player->bus.empty()) {
                const SoundBus& bus = hearing.bus(player->bus);
                wish.gain *= from_db(bus.volume_db);
                if (bus.low_pass_on) wish.high *= high_gain(bus.low_pass);
            }
            if (auto* placed = dynamic_cast<const SoundPlayer3D*>(player)) {
                Vec3 there = to_ear(placed->drawn_position());
                float distance = glm::length(there);
                if (distance >= placed->largest_distance) continue;
                wish.gain *= std::min(placed->reference_distance / std::max(distance, 0.01f), 1.0f);
                wish.high *= from_db(-placed->damping_db * distance / placed->largest_distance);
                wish.toward = normalise(there);
            }
            if (wish.gain < kSilence) continue;
            for (const auto& voice : player->voices()) {
                wish.voice = &voice;
                all.push_back(wish);
            }
        }
        if (all.size() > kMostSources) {
            std::nth_element(all.begin(), all.begin() + kMostSources, all.end(), [](const Wish& a, const Wish& b) { return a.gain > b.gain; });
            all.resize(kMostSources);
        }
        return all;
    }

    Source* source_of(const Wish& wish) {
        for (Source& s : sources)
            if (s.voice == wish.voice->number) return &s;
        for (Source& s : sources)
            if (!s.voice) return start(s, wish);
        if (sources.size() >= kMostSources) return nullptr;
        Source fresh;
        alGenSources(1, &fresh.id);
        if (al.gen_filters) {
            al.gen_filters(1, &fresh.filter);
            al.filter_i(fresh.filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
        }
        alSourcei(fresh.id, AL_SOURCE_RELATIVE, AL_TRUE);
        sources.push_back(fresh);
        return start(sources.back(), wish);
    }

    Source* start(Source& s, const Wish& wish) {
        const Sound& sound = *wish.voice->sound;
        s.voice = wish.voice->number;
        alSourcei(s.id, AL_BUFFER, ALint(buffer_of(wish.voice->sound)));
        alSourcei(s.id, AL_LOOPING, sound.loop);
        float length = sound.seconds();
        float at = float(wish.voice->position);
        if (sound.loop && length > 0) at = std::fmod(at, length);
        set(s, wish);
        if (at > 0.05f) alSourcef(s.id, AL_SEC_OFFSET, std::min(at, std::max(length - 0.001f, 0.0f)));
        alSourcePlay(s.id);
        return &s;
    }

    void set(Source& s, const Wish& wish) {
        alSourcef(s.id, AL_GAIN, std::min(wish.gain, 8.0f));
        alSourcef(s.id, AL_PITCH, std::clamp(wish.player->pitch, 0.05f, 8.0f));
        alSourcefv(s.id, AL_POSITION, &wish.toward.x);
        if (!s.filter) return;
        al.filter_f(s.filter, AL_LOWPASS_GAINHF, clamp01(wish.high));
        alSourcei(s.id, AL_DIRECT_FILTER, ALint(s.filter));
    }

    void play(Game& game) {
        alcMakeContextCurrent(context);
        auto all = wishes(game);
        for (Source& s : sources) {
            bool wanted = std::any_of(all.begin(), all.end(), [&](const Wish& w) { return w.voice->number == s.voice; });
            if (!s.voice || wanted) continue;
            alSourceStop(s.id);
            alSourcei(s.id, AL_BUFFER, 0);
            s.voice = 0;
        }
        for (const Wish& wish : all)
            if (Source* s = source_of(wish)) set(*s, wish);
    }
};

AudioOutput::AudioOutput(const std::string& device) : inside_(std::make_unique<Inside>(device)) {
    set_sound_decoder(decode_sound);
}
AudioOutput::~AudioOutput() = default;
bool AudioOutput::silent() const { return !inside_->device; }

void AudioOutput::play(Game& game) {
    if (silent()) return;
    Game::Use use(game);
    inside_->play(game);
}

std::vector<int16_t> AudioOutput::render(float seconds) {
    std::vector<int16_t> samples(size_t(seconds * kLoopbackRate) * 2);
    if (inside_->loopback && inside_->device && inside_->al.render)
        inside_->al.render(inside_->device, samples.data(), ALCsizei(samples.size() / 2));
    return samples;
}

}  // namespace engine
