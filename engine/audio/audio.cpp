#include "engine/audio/audio.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <map>

#include "engine/audio/audible.h"
#include "engine/audio/openal.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/resources.h"

namespace engine {

namespace {

constexpr size_t kMostHeard = 64;          // voices at once; the loudest win
constexpr float kHeldOn = 1.4f;            // how much louder another must be to take a source
constexpr int64_t kFadeTime = 60'000'000;  // ns; the card spreads a new loudness over up to 25 ms
constexpr float kLastBit = 0.15f;          // [s] that the card may be behind the game at a sound's end
constexpr float kNear = 0.5f;              // [m] closer than that, both ears hear it
constexpr float kWidth = 0.8f;             // how much of a sound at one side the other ear hears; 0: nothing
constexpr float kMostGain = 8;
constexpr int kLoopbackRate = 44100;
constexpr int64_t kLookForCard = 2'000'000;  // microseconds between tries once a card has gone

template <class F>
void ask(F& function, void* address) {  // of an extension
    function = reinterpret_cast<F>(address);
}

// Where a sound is after so many seconds, its loop counted.
double place_in(const Sound& sound, double seconds) {
    if (!sound.loop) return seconds;
    double begin = double(sound.loop_begin) / sound.rate;
    double end = sound.loop_end < 0 ? double(sound.seconds()) : double(sound.loop_end) / sound.rate;
    return seconds < end || end <= begin ? seconds : begin + std::fmod(seconds - begin, end - begin);
}

// For the card what has a place is mono, which it moves, and all else stereo, which it leaves alone.
std::vector<int16_t> samples_for_card(const Sound& sound, bool placed) {
    if (sound.channels == (placed ? 1 : 2)) return sound.samples;
    std::vector<int16_t> out;
    if (placed) {
        for (size_t i = 0; i + 1 < sound.samples.size(); i += 2)
            out.push_back(int16_t((sound.samples[i] + sound.samples[i + 1]) / 2));
    } else {
        for (int16_t sample : sound.samples) out.insert(out.end(), 2, sample);
    }
    return out;
}

// Without a card the library would tell an error at each try, for as long as the game runs. We say it once.
void quieten_library() {
#ifndef _WIN32
    setenv("ALSOFT_LOGLEVEL", "0", 0);
#endif
}

std::string names_of_cards() {  // one after another, each with its end
    const char* all = openal_found() ? alcGetString(nullptr, ALC_ALL_DEVICES_SPECIFIER) : nullptr;
    const char* end = all;
    while (end && *end) end += std::strlen(end) + 1;
    return {all, end};
}

}  // namespace

// An open card. When it goes (a headset is unplugged), another is opened and the voices go on there.
struct AudioOutput::Card {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    bool loopback = false;
    float width = kWidth;
    LPALGENFILTERS gen_filters = nullptr;
    LPALDELETEFILTERS delete_filters = nullptr;
    LPALFILTERI filter_i = nullptr;
    LPALFILTERF filter_f = nullptr;
    LPALCRENDERSAMPLESSOFT render = nullptr;
    LPALCGETINTEGER64VSOFT get_integers = nullptr;

    struct Source {
        ALuint id = 0, filter = 0;
        uint64_t voice = 0;     // the number of the one it plays
        int64_t silent_at = 0;  // ns of the card's clock; fades out until then
        bool free() const { return !voice && !silent_at; }
    };
    std::vector<Source> sources;

    struct Buffer {
        SoundPtr sound;  // kept, so that its address stays its own
        ALuint id = 0;
    };
    std::map<std::pair<const Sound*, bool>, Buffer> buffers;  // true: of a sound with a place

    explicit Card(const std::string& name) : loopback(name == "loopback") {
        if (!openal_found()) return;
        quieten_library();
        if (loopback) {
            LPALCLOOPBACKOPENDEVICESOFT open;
            ask(open, alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
            if (open) device = open(nullptr);
        } else {
            device = alcOpenDevice(name.empty() ? nullptr : name.c_str());
        }
        if (!device) return;
        const ALCint shape[] = {ALC_FORMAT_CHANNELS_SOFT,
                                ALC_STEREO_SOFT,
                                ALC_FORMAT_TYPE_SOFT,
                                ALC_SHORT_SOFT,
                                ALC_FREQUENCY,
                                kLoopbackRate,
                                0};
        // A fight adds up to more than a card can say: it is turned down, not cut off.
        const ALCint limited[] = {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE, 0};
        const bool limits = alcIsExtensionPresent(device, "ALC_SOFT_output_limiter");
        context = alcCreateContext(device, loopback ? shape : limits ? limited : nullptr);
        if (!context) {
            alcCloseDevice(std::exchange(device, nullptr));
            return;
        }
        alcMakeContextCurrent(context);
        if (alcIsExtensionPresent(device, "ALC_EXT_EFX")) {
            ask(gen_filters, alGetProcAddress("alGenFilters"));
            ask(delete_filters, alGetProcAddress("alDeleteFilters"));
            ask(filter_i, alGetProcAddress("alFilteri"));
            ask(filter_f, alGetProcAddress("alFilterf"));
        }
        ask(render, alcGetProcAddress(device, "alcRenderSamplesSOFT"));
        ask(get_integers, alcGetProcAddress(device, "alcGetInteger64vSOFT"));
        ALCint headphones = 0;
        if (alcIsExtensionPresent(device, "ALC_SOFT_HRTF"))
            alcGetIntegerv(device, ALC_HRTF_SOFT, 1, &headphones);
        if (headphones) width = 0;  // the card itself knows what the other ear hears
        alDistanceModel(AL_NONE);   // the players know how loud they are
    }

    ~Card() {
        if (!device) return;
        alcMakeContextCurrent(context);
        for (Source& s : sources) {
            alDeleteSources(1, &s.id);
            if (s.filter) delete_filters(1, &s.filter);
        }
        for (auto& [key, buffer] : buffers) alDeleteBuffers(1, &buffer.id);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }

    bool gone() const {
        if (loopback || !alcIsExtensionPresent(device, "ALC_EXT_disconnect")) return false;
        ALCint connected = 1;
        alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
        return !connected;
    }

    int64_t clock() const {  // ns of sound played
        ALCint64SOFT now = 0;
        if (get_integers) get_integers(device, ALC_DEVICE_CLOCK_SOFT, 1, &now);
        return get_integers ? now : Clock::microseconds() * 1000;
    }

    ALuint buffer_of(const SoundPtr& sound, bool placed) {
        Buffer& buffer = buffers[{sound.get(), placed}];
        if (buffer.id) return buffer.id;
        buffer.sound = sound;
        std::vector<int16_t> samples = samples_for_card(*sound, placed);
        alGenBuffers(1, &buffer.id);
        alBufferData(buffer.id, placed ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                     ALsizei(samples.size() * sizeof(int16_t)), sound->rate);
        int frames = int(samples.size()) / (placed ? 1 : 2);
        ALint loop[] = {sound->loop_begin, sound->loop_end < 0 ? frames : std::min(sound->loop_end, frames)};
        if (sound->loop && loop[0] < loop[1]) alBufferiv(buffer.id, AL_LOOP_POINTS_SOFT, loop);
        return buffer.id;
    }

    Source* source_for(const AudibleVoice& it) {
        for (Source& s : sources)
            if (s.voice == it.voice->number) return &s;
        for (Source& s : sources)
            if (s.free()) return start(s, it);
        Source fresh;
        alGetError();
        alGenSources(1, &fresh.id);
        if (alGetError() != AL_NO_ERROR) return nullptr;  // the card has no more
        if (gen_filters) {
            gen_filters(1, &fresh.filter);
            filter_i(fresh.filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
        }
        alSourcei(fresh.id, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(fresh.id, AL_MAX_GAIN, kMostGain);  // otherwise it cuts at 0 dB
        return start(sources.emplace_back(fresh), it);
    }

    Source* start(Source& s, const AudibleVoice& it) {
        const Sound& sound = *it.voice->sound;
        s.voice = it.voice->number;
        alSourcei(s.id, AL_BUFFER, ALint(buffer_of(it.voice->sound, it.placed)));
        alSourcei(s.id, AL_LOOPING, sound.loop);
        set(s, it);
        // From 0 a sound starts hard, from elsewhere the card fades it in.
        double at = place_in(sound, it.voice->position);
        if (at > 0) alSourcef(s.id, AL_SEC_OFFSET, float(at));
        alSourcePlay(s.id);
        return &s;
    }

    void set(Source& s, const AudibleVoice& it) {
        alSourcef(s.id, AL_GAIN, std::min(it.gain, kMostGain));
        alSourcef(s.id, AL_PITCH, it.pitch);
        alSourcefv(s.id, AL_POSITION, &it.place.x);
        alSourcef(s.id, AL_SOURCE_RADIUS, std::max(kNear, width * glm::length(it.place)));
        if (!s.filter) return;
        filter_f(s.filter, AL_LOWPASS_GAINHF, it.high * (1 - duller_behind(it.place)));
        alSourcei(s.id, AL_DIRECT_FILTER, ALint(s.filter));
    }

    // Two loudspeakers cannot tell behind from before. An ear's shell makes duller what is behind it, and so does this.
    float duller_behind(Vec3 place) const {
        constexpr float kMost = 0.65f;  // share of the treble that is lost straight behind
        return width > 0 ? kMost * std::clamp(place.z / std::max(glm::length(place), kNear), 0.0f, 1.0f) : 0;
    }

    // Its voice has ended, was cut or cannot be heard any more.
    void let_go(Source& s) {
        ALint looping = 0;
        ALfloat at = 0, pitch = 1;
        alGetSourcei(s.id, AL_LOOPING, &looping);
        alGetSourcef(s.id, AL_SEC_OFFSET, &at);
        alGetSourcef(s.id, AL_PITCH, &pitch);
        float left = looping ? kInfinity : length_of(s) - at;
        bool at_its_end = left < kLastBit * pitch;
        if (!at_its_end) alSourcef(s.id, AL_GAIN, 0);
        s.silent_at = clock() + (at_its_end ? int64_t(2e9 * kLastBit) : kFadeTime);
        s.voice = 0;
    }

    static float length_of(const Source& s) {
        ALint id = 0, size = 0, channels = 1, rate = 1;
        alGetSourcei(s.id, AL_BUFFER, &id);
        alGetBufferi(ALuint(id), AL_SIZE, &size);
        alGetBufferi(ALuint(id), AL_CHANNELS, &channels);
        alGetBufferi(ALuint(id), AL_FREQUENCY, &rate);
        return float(size) / float(2 * channels * rate);
    }

    void keep_loudest(std::vector<AudibleVoice>& all) const {
        if (all.size() <= kMostHeard) return;
        auto weight = [&](const AudibleVoice& it) {
            bool has_source = std::any_of(sources.begin(), sources.end(),
                                          [&](const Source& s) { return s.voice == it.voice->number; });
            return has_source ? it.gain * kHeldOn : it.gain;
        };
        std::vector<std::pair<float, AudibleVoice>> weighed;
        for (const AudibleVoice& it : all) weighed.push_back({weight(it), it});
        std::nth_element(weighed.begin(), weighed.begin() + kMostHeard, weighed.end(),
                         [](const auto& a, const auto& b) { return a.first > b.first; });
        all.clear();
        for (size_t i = 0; i < kMostHeard; ++i) all.push_back(weighed[i].second);
    }

    void play(std::vector<AudibleVoice> all) {
        alcMakeContextCurrent(context);
        keep_loudest(all);
        int64_t now = clock();
        for (Source& s : sources) {
            auto plays = [&](const AudibleVoice& it) { return it.voice->number == s.voice; };
            if (s.voice && std::none_of(all.begin(), all.end(), plays)) let_go(s);
            if (!s.silent_at || now < s.silent_at) continue;
            alSourceStop(s.id);
            alSourcei(s.id, AL_BUFFER, 0);
            s.silent_at = 0;
        }
        for (const AudibleVoice& it : all)
            if (Source* s = source_for(it)) set(*s, it);
    }
};

AudioOutput::AudioOutput(const std::string& device) : name_(device), card_(std::make_unique<Card>(device)) {
    if (silent()) say("[som] sem placa de som");
    lost_ = silent() && openal_found();  // a headset may come
    had_card_ = !silent();
    if (lost_) tried_with_ = names_of_cards();
}
AudioOutput::~AudioOutput() = default;
bool AudioOutput::silent() const { return !card_ || !card_->device; }

void AudioOutput::look_for_card() {
    if (!opening_.valid()) {
        if (Clock::microseconds() < next_look_) return;
        card_.reset();  // before another opens
        // Each try without a card makes the system's libraries write to the console, so none follows until the cards
        // are others.
        opening_ =
            std::async(std::launch::async, [name = name_, had = std::exchange(had_card_, false), this] {
                const std::string before = std::exchange(tried_with_, names_of_cards());
                return had || tried_with_ != before ? std::make_unique<Card>(name) : nullptr;
            });
    }
    if (opening_.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    card_ = opening_.get();
    lost_ = silent();
    had_card_ = !lost_;
    next_look_ = Clock::microseconds() + kLookForCard;
}

void AudioOutput::play(Game& game) {
    if (!silent() && card_->gone()) lost_ = true;
    if (lost_) look_for_card();
    if (silent()) return;
    Game::Use use(game);
    card_->play(audible_voices(game));
}

std::vector<int16_t> AudioOutput::render(float seconds) {
    std::vector<int16_t> samples(size_t(seconds * kLoopbackRate) * 2);
    if (card_ && card_->loopback && card_->device && card_->render)
        card_->render(card_->device, samples.data(), ALCsizei(samples.size() / 2));
    return samples;
}

}  // namespace engine
