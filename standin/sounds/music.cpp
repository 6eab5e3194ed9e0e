#include <array>
#include <span>

#include "engine/base/exact.h"
#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// Three short pieces for strings, brass and drums, all round D.
namespace standin {
namespace {

struct Voice {
    int partials;
    double tilt;  // how fast the partials grow weaker
    double attack, release;
    double spread;  // players apart in pitch, as a share
    int players;
};
constexpr Voice kStrings{16, 0.95, 0.22, 0.35, 0.0032, 4};
constexpr Voice kPluckedStrings{16, 0.85, 0.012, 0.09, 0.003, 3};
constexpr Voice kBrass{16, 0.95, 0.06, 0.18, 0.0016, 3};
constexpr Voice kBass{9, 1.25, 0.05, 0.3, 0.002, 2};

double pitch(int key) { return 440 * exact::pow(2, (key - 69) / 12.0); }  // 62 is the D above middle C

struct Score {
    Rng rng;
    Signal left, right;
    Score(uint64_t seed, double seconds) : rng(seed), left(samples(seconds)), right(samples(seconds)) {}

    // side: -1 left to 1 right.
    void place(const Signal& s, double at, double gain, double side) {
        mix(left, s, at, gain * std::sqrt((1 - side) / 2));
        mix(right, s, at, gain * std::sqrt((1 + side) / 2));
    }
    void note(const Voice& v, int key, double at, double seconds, double gain, double side) {
        for (int player = 0; player < v.players; ++player) {
            Signal s(samples(seconds + v.release));
            double hz = pitch(key) * (1 + v.spread * rng.real(-1, 1));
            for (int k = 1; k <= v.partials && hz * k < 9000; ++k)
                ring(s, 0, hz * k, exact::pow(k, -v.tilt) * rng.real(0.8, 1.2),
                     v.attack < 0.05 ? 2.0 * k : 0.02);
            double apart = player * 2.0 / std::max(1, v.players - 1) - 1;
            place(swelled(std::move(s), v.attack, v.release), at, gain / v.players,
                  std::clamp(side + 0.3 * apart, -1.0, 1.0));
        }
    }
    void chord(const Voice& v, std::span<const int> keys, double at, double seconds, double gain) {
        for (size_t i = 0; i < keys.size(); ++i)
            note(v, keys[i], at, seconds, gain,
                 keys.size() > 1 ? double(i) * 1.4 / double(keys.size() - 1) - 0.7 : 0);
    }
    void drum(double at, double gain, double hz, double side) {
        Signal s(samples(1));
        thump(s, 0, hz * 2.4, hz, 35, 1, 6.5);
        mix(s, shaped(low_pass(noise(rng, 0.15), 900), 0.001, 40), 0, 1.2);
        strike(s, rng, 0, 0.2, {hz * 2.2, hz * 16, 8, 22, 0.6, 0.8});
        place(s, at, gain, side);
    }
    void cymbal(double at, double seconds, double gain) {  // rises up to its end
        Signal s = high_pass(noise(rng, seconds), 4200);
        for (size_t i = 0; i < s.size(); ++i) {
            float t = float(i) / float(s.size());
            s[i] *= t * t * t;
        }
        mix(s, shaped(high_pass(noise(rng, 2.2), 3800), 0.001, 2.4), seconds, 0.8);
        place(s, at, gain, 0.15);
    }
    void hall(double seconds, double wet) {
        left = in_place(left, {rng.next(), 2.4, 4200, 0.019, 0.09, 14, wet}, seconds);
        right = in_place(right, {rng.next(), 2.4, 4200, 0.023, 0.1, 14, wet}, seconds);
    }
};

// Sixteen bars: low strings press on, a clock ticks, the drums come nearer.
Bytes tension() {
    constexpr double kBeat = 0.5, kBar = 4 * kBeat, kLength = 16 * kBar;
    constexpr std::array<std::array<int, 3>, 4> kChords{
        {{38, 45, 53}, {34, 46, 53}, {31, 43, 50}, {33, 45, 49}}};
    constexpr std::array<int, 8> kFigure{0, 0, 3, 0, 1, 0, -1, 0};
    constexpr std::array<int, 4> kRoots{62, 58, 55, 57};
    Score p(9501, kLength + 0.5);
    for (size_t part = 0; part < 4; ++part) {
        double at = double(part) * 4 * kBar;
        p.chord(kStrings, kChords[part], at, 4 * kBar, 0.2 + 0.05 * double(part));
        p.note(kBass, kChords[part][0] - 12 + (part == 2 ? 12 : 0), at, 4 * kBar, 0.16, 0);
        if (part >= 2)
            p.note(kStrings, part == 2 ? 82 : 81, at, 4 * kBar, 0.14, 0.5);  // a high line that grinds
        for (int eighth = 0; eighth < 32; ++eighth) {
            int key = kRoots[part] + kFigure[size_t(eighth % 8)];
            double accent = eighth % 8 == 0 ? 1 : eighth % 2 == 0 ? 0.75 : 0.55;
            p.note(kPluckedStrings, key, at + eighth * kBeat / 2, 0.12, (0.75 + 0.12 * double(part)) * accent,
                   -0.35);
            if (part % 2 == 1)
                p.note(kPluckedStrings, key + 12, at + eighth * kBeat / 2, 0.1, 0.4 * accent, 0.45);
        }
    }
    for (int bar = 0; bar < 16; ++bar) {
        double at = bar * kBar, near = 0.5 + bar * 0.035;
        p.drum(at, near, 52, -0.15);
        p.drum(at + 1.5 * kBeat, near * 0.6, 58, 0.2);
        p.drum(at + 2.5 * kBeat, near * 0.75, 52, -0.15);
        if (bar % 4 == 3)
            for (int i = 0; i < 4; ++i)
                p.drum(at + (3 + i * 0.25) * kBeat, near * (0.5 + 0.12 * i), 70, 0.3 - 0.2 * i);
        for (int beat = 0; beat < 4; ++beat) {
            Signal tick(samples(0.06));
            ring(tick, 0, beat % 2 ? 2350 : 2900, 0.3, 130);
            p.place(tick, at + beat * kBeat, 0.5, beat % 2 ? 0.7 : -0.7);
        }
    }
    p.hall(kLength + 3, 0.16);
    return write_wav(stereo(wrapped(std::move(p.left), kLength), wrapped(std::move(p.right), kLength), 0));
}

Bytes victory() {
    constexpr double kBeat = 0.42;
    Score p(9502, 9);
    p.cymbal(0, 2 * kBeat, 0.3);
    struct Call {
        double beat, beats;
        int key;
    };
    for (Call c : {Call{0, 0.7, 69},
                   {0.75, 0.25, 69},
                   {1, 1, 69},
                   {2, 2, 74},
                   {4, 1, 73},
                   {5, 1, 74},
                   {6, 2, 76},
                   {8, 1, 74},
                   {9, 1, 76},
                   {10, 7, 78}}) {
        p.note(kBrass, c.key, c.beat * kBeat, c.beats * kBeat * 0.94, 0.62, -0.2);
        p.note(kBrass, c.key - 12, c.beat * kBeat, c.beats * kBeat * 0.94, 0.35, 0.3);
    }
    p.chord(kBrass, std::array{50, 57, 62, 66}, 2 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{49, 57, 61, 64}, 4 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{47, 55, 62, 67}, 6 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{45, 57, 61, 64}, 8 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{38, 50, 57, 62, 66}, 10 * kBeat, 7 * kBeat, 0.55);
    p.chord(kStrings, std::array{62, 69, 74, 81}, 10 * kBeat, 7 * kBeat, 0.42);
    p.cymbal(8.6 * kBeat, 1.4 * kBeat, 0.4);
    for (int i = 0; i < 10; ++i) p.drum((8 + i * 0.2) * kBeat, 0.25 + i * 0.04, 73, 0.2);
    for (double beat : {2.0, 4.0, 6.0, 8.0, 10.0, 14.0}) p.drum(beat * kBeat, 0.8, 62, 0);
    p.hall(9, 0.2);
    return write_wav(stereo(std::move(p.left), std::move(p.right), 0.8));
}

Bytes defeat() {
    Score p(9503, 9.5);
    struct Bar {
        double at, seconds;
        std::array<int, 4> keys;
        int song;
    };
    for (const Bar& b : {Bar{0, 1.8, {38, 50, 57, 65}, 69},
                         {1.8, 1.8, {34, 46, 58, 65}, 67},
                         {3.6, 1.8, {31, 43, 58, 62}, 65},
                         {5.4, 3.1, {38, 45, 57, 62}, 62}}) {
        p.chord(kStrings, b.keys, b.at, b.seconds, 0.6);
        p.note(kBrass, b.song, b.at + 0.1, b.seconds - 0.25, 0.2, 0.25);
        p.note(kStrings, b.song + 12, b.at, b.seconds, 0.2, -0.4);
        p.drum(b.at, 0.55, 48, 0);
    }
    p.note(kBass, 26, 5.4, 3.2, 0.6, 0);
    p.hall(9.5, 0.3);
    return write_wav(stereo(std::move(p.left), std::move(p.right), 1.5));
}

const Asset tense("assets/sounds/musica/tensao.wav", tension);
const Asset won("assets/sounds/musica/vitoria.wav", victory);
const Asset lost("assets/sounds/musica/derrota.wav", defeat);

}  // namespace
}  // namespace standin
