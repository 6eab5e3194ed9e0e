#pragma once
// Recorded-like sounds from noise, resonances and rooms. Times in seconds, pitches in hertz, 1 is full scale.
#include <vector>

#include "engine/base/rng.h"
#include "engine/data/sound.h"

namespace standin {

using namespace engine;

using Signal = std::vector<float>;
inline constexpr int kRate = 44100;
inline size_t samples(double seconds) { return static_cast<size_t>(seconds * kRate); }

Signal noise(Rng& rng, double seconds);
void mix(Signal& to, const Signal& from, double at = 0, double gain = 1);  // grows the first if need be

// --- colour
Signal low_pass(Signal s, double hz, double sharpness = 0.707);
Signal high_pass(Signal s, double hz, double sharpness = 0.707);
Signal band_pass(Signal s, double hz, double sharpness);
// A low pass that closes from one pitch towards another; rate: how fast, in e-folds a second.
Signal closing(Signal s, double from_hz, double to_hz, double rate);

// Sounds of one kind are told apart by what stands out of them. Between the two pitches lie six bands, of which each
// voice (0 to 19) raises another three and lowers the rest; the first four voices differ most.
Signal voiced(Signal s, int voice, double db, double low_hz = 60, double high_hz = 9000);

// --- shape
Signal shaped(Signal s, double attack, double rate);  // rises over attack, then falls with e^(-rate t)
Signal swelled(Signal s, double rise, double fall);   // a hill: up over rise, down over fall until the end

// --- tones
void ring(Signal& s, double at, double hz, double gain, double rate);  // one resonance that dies away
void thump(Signal& s, double at, double from_hz, double to_hz, double drop, double gain, double rate);
// What a body answers to a blow: many resonances between two pitches, the high ones shorter.
struct Body {
    double low, high;  // hertz
    int modes;
    double rate;         // decay of the lowest, e-folds a second
    double damping = 1;  // how much faster the highest one dies, as an exponent of its pitch over the lowest
    double tilt = 0.5;   // how much weaker the highest one is, likewise
};
void strike(Signal& s, Rng& rng, double at, double gain, const Body& body);
// A burst of pressure: a jump up, then a longer shallow suction. width: of the first part.
void blast(Signal& s, double at, double width, double gain);
// Many tiny hits, most of them soon, each somewhere between two pitches and dying at the given rate. Grit and
// splinters click like noise, shards of glass ring.
struct Bits {
    int count;
    double low, high, gain, rate;
    bool ring = false;
};
void patter(Signal& s, Rng& rng, double from, double to, const Bits& bits);

// --- place
// The answer of a place: single echoes, then a diffuse tail whose highs die first. Mixed under the sound
// itself.
struct Place {
    uint64_t seed;
    double tail;         // seconds until it has fallen by 60 dB
    double bright;       // hertz: highs of the tail at its start
    double first, last;  // single echoes between these times
    int echoes;
    double wet;  // level of the tail's energy against the sound's
};
Signal in_place(const Signal& s, const Place& place, double seconds);

// --- last steps
// Bends the highest peaks over until the loudest twentieth of a second reaches this level (or they would
// sound torn), then sets the peak and fades the end out. Steps and hands are quiet beside shots.
constexpr double kFullPeak = 0.97;
Sound finished(Signal s, double seconds, double level, double peak = kFullPeak);
double softer(double db);  // the peak of what the game would play too loudly from full scale
// For sounds that repeat: what rings on past the end is heard under the beginning.
Signal wrapped(Signal s, double seconds);
// Steady noises: the last part passes over into the first.
Signal joined(Signal s, double overlap);
Sound looped(const Signal& s, double peak = 0.946);
Sound stereo(Signal left, Signal right, double fade_out);
double loudness(const Signal& s);    // of the loudest twentieth of a second, dB
double a_loudness(const Signal& s);  // the same, A-weighted: what is deep counts little
Signal signal_of(const Sound& mono);
void louder(Sound& s, double db);

}  // namespace standin
