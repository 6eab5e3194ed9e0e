/*
 * Writes four pieces of music from numbers: a tension loop, the menu's theme, a fanfare and a
 * lament. Score holds a left and a right buffer; note, harp, drum and cymbal each build a mono
 * sound and hand it to place, which shares it between the two. A piece lays down all its notes
 * first, then calls hall, which replaces both buffers with their echoing form, and turns them into
 * stereo WAV bytes at the end. The two long pieces pass through wrapped on the way, the other two
 * do not. All random detail comes from the Score's one Rng, so changing a note also alters the
 * later ones.
 */
#include <array>
#include <span>

#include "engine/base/exact.h"
#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// Four pieces for strings, horns, a harp and drums, all round D. The menu's theme is the call of victory in minor.
namespace standin {
namespace {

struct Voice {
    // An upper limit: note also stops at 9000 Hz, so key 81 at 880 Hz gets ten of the sixteen
    // partials of kStrings.
    int partials;
    double tilt;  // how fast the partials grow weaker
    // In seconds. The release is added to a note's length, and an attack below 0.05 makes note
    // treat the voice as plucked.
    double attack, release;
    double spread;  // players apart in pitch, as a share
    int players;
    double vibrato = 0;  // [cents], once a note has stood for a while
    double dull = 0;     // hertz from which it opens up as the breath comes; 0: at once
};
constexpr Voice kStrings{16, 0.95, 0.22, 0.35, 0.0032, 4};
constexpr Voice kSoftStrings{12, 1.2, 1.1, 1.6, 0.0036, 4, 8};
constexpr Voice kPluckedStrings{16, 0.85, 0.012, 0.09, 0.003, 3};
constexpr Voice kBrass{16, 0.95, 0.06, 0.18, 0.0016, 3, 22, 700};
constexpr Voice kHorn{9, 1.35, 0.14, 0.5, 0.0012, 2, 16, 400};
// Its attack of 0.05 is not below the limit in note, so it is held like a bowed string and not
// plucked.
constexpr Voice kBass{9, 1.25, 0.05, 0.3, 0.002, 2};

// Twelve keys double the frequency: 69 gives 440 Hz, 81 gives 880 and 62 about 293.7.
double pitch(int key) { return 440 * exact::pow(2, (key - 69) / 12.0); }  // 62 is the D above middle C

// Stretches and squeezes what stands there by turns, which bends its pitch.
Signal trembling(const Signal& s, double cents, double turns, double phase) {
    constexpr double kSettled = 0.3, kFull = 0.7;  // [s]
    // How far to move the reading place, in samples, so that its greatest speed bends the pitch by
    // just cents. For 22 cents at 5.5 turns a second that is about 0.37 ms. Slower turns need a
    // longer way for the same bend.
    const double bend = (exact::pow(2, cents / 1200) - 1) / (2 * kPi * turns) * kRate;
    Signal out(s.size());
    for (size_t i = 0; i < s.size(); ++i) {
        const double t = double(i) / kRate;
        // Nothing moves before 0.3 s, half the depth is reached at 0.5 and all of it at 0.7.
        const double deep = bend * std::clamp((t - kSettled) / (kFull - kSettled), 0.0, 1.0);
        // Stopping at size - 2 keeps s[k + 1] inside the signal. A signal of fewer than two
        // samples would turn the limits round, so it must not come here.
        const double at =
            std::clamp(double(i) + deep * exact::sin(2 * kPi * turns * t + phase), 0.0, double(s.size()) - 2);
        const auto k = size_t(at);
        const float share = float(at - double(k));
        // The reading place falls between samples; blending the two neighbours avoids the
        // roughness of jumping from one to the next.
        out[i] = s[k] * (1 - share) + s[k + 1] * share;
    }
    return out;
}

struct Score {
    Rng rng;
    Signal left, right;
    Score(uint64_t seed, double seconds) : rng(seed), left(samples(seconds)), right(samples(seconds)) {}

    // side: -1 left to 1 right.
    void place(const Signal& s, double at, double gain, double side) {
        // The squares of the two shares add up to gain squared, so a sound keeps its strength
        // wherever it sits: 0.707 on both sides in the middle. Beyond -1 or 1 a root would be
        // taken of a negative number.
        mix(left, s, at, gain * std::sqrt((1 - side) / 2));
        mix(right, s, at, gain * std::sqrt((1 + side) / 2));
    }
    void note(const Voice& v, int key, double at, double seconds, double gain, double side) {
        // Each player is built apart, with its own detuning, partials and vibrato, since copies of
        // one signal would sound like one louder player.
        for (int player = 0; player < v.players; ++player) {
            Signal s(samples(seconds + v.release));
            // With a spread of 0.0032 a player lands up to 0.32 percent, some 5.5 cents, off the
            // key.
            double hz = pitch(key) * (1 + v.spread * rng.real(-1, 1));
            // Plucked partials die faster the higher they are. The held ones hardly fade by
            // themselves and leave the shape to swelled.
            for (int k = 1; k <= v.partials && hz * k < 9000; ++k)
                ring(s, 0, hz * k, exact::pow(k, -v.tilt) * rng.real(0.8, 1.2),
                     v.attack < 0.05 ? 2.0 * k : 0.02);
            // Runs upwards here, from dull to 7500 Hz, so brass starts covered and brightens.
            if (v.dull > 0) s = closing(std::move(s), v.dull, 7500, 14);
            // A note of half a second or less would end before the vibrato had grown. It then
            // draws no numbers either, so crossing this limit changes the random detail of later
            // notes.
            if (v.vibrato > 0 && seconds > 0.5) {
                const double begins = rng.real(0, 6.28), fast = rng.real(5.1, 5.8);
                s = trembling(s, v.vibrato * rng.real(0.7, 1.15), fast, begins);
            }
            // Goes from -1 to 1 across the players, for four of them -1, -0.33, 0.33 and 1. The
            // max keeps a voice with one player from dividing by zero, and the clamp below keeps
            // side in the range that place needs.
            double apart = player * 2.0 / std::max(1, v.players - 1) - 1;
            place(swelled(std::move(s), v.attack, v.release), at, gain / v.players,
                  std::clamp(side + 0.3 * apart, -1.0, 1.0));
        }
    }
    void chord(const Voice& v, std::span<const int> keys, double at, double seconds, double gain) {
        // Spreads the keys evenly from -0.7 to 0.7 in the order given, so the lowest sits on the
        // left. A single key stays in the middle, and no keys make no sound.
        for (size_t i = 0; i < keys.size(); ++i)
            note(v, keys[i], at, seconds, gain,
                 keys.size() > 1 ? double(i) * 1.4 / double(keys.size() - 1) - 0.7 : 0);
    }
    void harp(int key, double at, double gain, double side) {
        Signal s(samples(2.6));
        const double hz = pitch(key);
        // Upper partials are stretched a little, as on a real string: the eighth lies 1.9 percent
        // above eight times the pitch. They also fade sooner than the lower ones.
        for (int k = 1; k <= 8 && hz * k < 9000; ++k)
            ring(s, 0, hz * k * (1 + 0.0003 * k * k), exact::pow(k, -1.5) * rng.real(0.8, 1.2),
                 1.6 + 0.9 * k);
        mix(s, shaped(band_pass(noise(rng, 0.02), 2 * hz, 1), 0.0006, 260), 0, 0.25);  // the finger
        place(s, at, gain, side);
    }
    void drum(double at, double gain, double hz, double side) {
        Signal s(samples(1));
        // The skin's pitch drops from 2.4 times hz to hz, for the drum at 52 from about 125 Hz.
        thump(s, 0, hz * 2.4, hz, 35, 1, 6.5);
        mix(s, shaped(low_pass(noise(rng, 0.15), 900), 0.001, 40), 0, 1.2);
        strike(s, rng, 0, 0.2, {hz * 2.2, hz * 16, 8, 22, 0.6, 0.8});
        place(s, at, gain, side);
    }
    void cymbal(double at, double seconds, double gain) {  // rises up to its end
        Signal s = high_pass(noise(rng, seconds), 4200);
        for (size_t i = 0; i < s.size(); ++i) {
            float t = float(i) / float(s.size());
            // The cube holds the swell back: halfway through it has reached an eighth of its
            // height.
            s[i] *= t * t * t;
        }
        // The crash is set where the swell ends, so a caller picks at and seconds to make their
        // sum the beat it should fall on.
        mix(s, shaped(high_pass(noise(rng, 2.2), 3800), 0.001, 2.4), seconds, 0.8);
        place(s, at, gain, 0.15);
    }
    // Call it once, after the last note: what is placed later stays dry. Each side gets its own
    // seed and slightly different times, so the echoes differ between the ears.
    void hall(double seconds, double wet) {
        left = in_place(left, {rng.next(), 2.4, 4200, 0.019, 0.09, 14, wet}, seconds);
        right = in_place(right, {rng.next(), 2.4, 4200, 0.023, 0.1, 14, wet}, seconds);
    }
};

// Sixteen bars. Every four bars the ground changes and somebody joins in, until all play; over it two violins hold notes
// that are half a tone apart.
Bytes tension() {
    constexpr double kBeat = 0.5, kBar = 4 * kBeat, kLength = 16 * kBar;
    struct Ground {
        std::array<int, 3> chord;
        std::array<int, 6> scale;  // that the figure walks on, from its root
    };
    // One for each four bars. The second and third keys of chord also serve the horns, and the
    // first serves the bass.
    constexpr std::array<Ground, 4> kGrounds{{{{38, 45, 53}, {62, 64, 65, 67, 69, 70}},
                                              {{34, 46, 53}, {58, 60, 62, 64, 65, 67}},
                                              {{31, 43, 50}, {55, 57, 58, 60, 62, 63}},
                                              {{33, 45, 49}, {57, 58, 61, 62, 64, 65}}}};
    // Steps on that scale, an eighth each; below 0 a rest. The last bar of four climbs.
    constexpr int kFigures[4][8] = {{0, 0, 2, 0, 1, 0, -1, 0},
                                    {0, 0, 2, 0, 3, 2, 1, 0},
                                    {0, 4, 2, 0, 1, 0, 4, 2},
                                    {0, 1, 2, 1, 2, 3, 4, 5}};
    Score p(9501, kLength + 0.5);
    for (int bar = 0; bar < 16; ++bar) {
        const int part = bar / 4;
        const Ground& ground = kGrounds[size_t(part)];
        const double at = bar * kBar, near = 0.45 + bar * 0.04;
        if (bar % 4 == 0) {
            // Held for all four bars, and stronger with each part, from 0.2 to 0.35.
            p.chord(kStrings, ground.chord, at, 4 * kBar, 0.2 + 0.05 * part);
            // The bass lies an octave below the root, except in the third part, where the root is
            // already down at 31, about 49 Hz.
            p.note(kBass, ground.chord[0] - (part == 2 ? 0 : 12), at, 4 * kBar, 0.16, 0);
        }
        for (int eighth = 0; eighth < 8; ++eighth) {
            // Adding part turns the order of the rows by one every four bars: bars 0 to 3 take
            // rows 0, 1, 2, 3 and bars 4 to 7 take 1, 2, 3, 0.
            const int step = kFigures[(bar + part) % 4][eighth];
            // Rests have to leave here, because -1 as an index below would reach far outside the
            // scale.
            if (step < 0 || (part == 0 && eighth % 2 && bar % 4 != 3))
                continue;  // first only every other one
            const int key = ground.scale[size_t(step)];
            const double accent = eighth == 0       ? 1
                                  : eighth % 2 == 0 ? 0.75
                                                    : 0.55,
                         when = at + eighth * kBeat / 2;
            p.note(kPluckedStrings, key, when, 0.12, (0.7 + 0.1 * part) * accent, -0.35);
            if (part >= 1) p.note(kPluckedStrings, key + 12, when, 0.1, (0.2 + 0.1 * part) * accent, 0.45);
            // Falls an eighth of a second after the main note, one step lower on the scale; the
            // max holds step 0 where it is.
            if (part == 3)  // doubled in sixteenths
                p.note(kPluckedStrings, ground.scale[size_t(std::max(step - 1, 0))], when + kBeat / 4, 0.08,
                       0.5 * accent, 0.1);
        }
        if (part >= 2) {
            // Key 81 lasts slightly longer than its bar to hide the seam. Its neighbour 82 comes
            // in a beat late in odd bars but still ends with the bar, and both grow louder from
            // bar 8 on.
            p.note(kStrings, 81, at, kBar * 1.02, 0.05 + 0.012 * (bar - 8), 0.6);
            p.note(kStrings, 82, at + kBeat * (bar % 2), kBar - kBeat * (bar % 2), 0.05 + 0.014 * (bar - 8),
                   0.35);
        }
        if (part >= 1 && bar % 2) {  // horns push from below
            p.note(kBrass, ground.chord[1], at + 2 * kBeat, 0.7 * kBeat, 0.12 + 0.07 * part, -0.1);
            p.note(kBrass, ground.chord[2], at + 3 * kBeat, 0.8 * kBeat, 0.12 + 0.07 * part, 0.2);
        }
        p.drum(at, near, 52, -0.15);
        if (part >= 1) p.drum(at + 1.5 * kBeat, near * 0.6, 58, 0.2);
        if (part >= 1 || bar % 2) p.drum(at + 2.5 * kBeat, near * 0.75, 52, -0.15);
        if (part == 3) p.drum(at + 3.25 * kBeat, near * 0.5, 64, 0.25);
        // A fill before the ground changes. It has 4, 6, 8 and then 10 strokes, a quarter of a
        // beat apart, and is counted back from the bar's end, so the last falls at beat 3.75
        // however many there are.
        if (bar % 4 == 3)
            for (int i = 0; i < 4 + 2 * part; ++i)
                p.drum(at + (4 - (4 + 2 * part - i) * 0.25) * kBeat, near * (0.4 + 0.06 * i), 70,
                       0.3 - 0.08 * i);
        for (int beat = 0; beat < 4; ++beat) {
            Signal tick(samples(0.06));
            ring(tick, 0, beat % 2 ? 2350 : 2900, 0.3, 130);
            // The clock swings from left to right and steps back from 0.5 to 0.26 as the others
            // join.
            p.place(tick, at + beat * kBeat, 0.5 - 0.08 * part, beat % 2 ? 0.7 : -0.7);
        }
    }
    // The crash falls exactly on kLength, the point where wrapped brings the end and the beginning
    // together.
    p.cymbal(kLength - 3 * kBeat, 3 * kBeat, 0.12);
    // Runs three seconds past the piece so that wrapped is handed the echo of the last bar as
    // well.
    p.hall(kLength + 3, 0.16);
    return write_wav(stereo(wrapped(std::move(p.left), kLength), wrapped(std::move(p.right), kLength), 0));
}

// For the hall behind the menu, where one stays long: eight chords of eight seconds, a harp, a horn that remembers the
// call of victory, drums far away.
Bytes menu() {
    constexpr double kBeat = 1, kChord = 8 * kBeat, kLength = 8 * kChord;
    struct Note {
        // Counted from the start of its chord, not of the piece.
        double beat, beats;
        int key;
    };
    struct Ground {
        std::array<int, 5> keys;
        std::vector<Note> song;
    };
    const std::array<Ground, 8> grounds{
        {{{38, 50, 57, 62, 65}, {{4, 0.7, 69}, {4.75, 0.25, 69}, {5, 1, 69}, {6, 2, 74}}},
         {{34, 46, 53, 62, 65}, {{0, 3, 72}, {3, 1, 70}, {4, 3.6, 65}}},
         {{29, 41, 57, 60, 65}, {{0, 3, 69}, {3, 1, 70}, {4, 3, 72}, {7, 1, 70}}},
         {{36, 48, 55, 60, 64}, {{0, 4, 67}, {4, 2, 64}, {6, 1.8, 67}}},
         {{31, 43, 50, 58, 62}, {{0, 3, 70}, {3, 1, 69}, {4, 3.8, 67}}},
         {{33, 45, 57, 62, 65}, {{0, 3, 69}, {3, 1, 67}, {4, 3.8, 65}}},
         {{34, 46, 53, 58, 62}, {{0, 3, 65}, {3, 1, 67}, {4, 2, 70}, {6, 2, 69}}},
         {{33, 45, 52, 57, 64}, {{0, 3, 64}, {3, 1, 62}, {4, 3.6, 61}}}}};
    // Of the chord's keys, half a beat each.
    constexpr int kRoll[] = {1, 2, 3, 4, 3, 2, 4, 3, 1, 3, 2, 4, 3, 4, 2, 3};
    Score p(9504, kLength + 0.5);
    for (size_t part = 0; part < grounds.size(); ++part) {
        const Ground& ground = grounds[part];
        const double at = double(part) * kChord;
        const bool second = part >= 4;
        // From 1, as the root belongs to the bass. The four keys sit at -0.65, -0.2, 0.25 and 0.7.
        for (size_t i = 1; i < ground.keys.size(); ++i)
            p.note(kSoftStrings, ground.keys[i], at, kChord, second ? 0.2 : 0.15, double(i) * 0.45 - 1.1);
        // The last chord has no third of its own: 62 is held for 3.4 s, then 61 takes over at 3.6
        // and lasts to the end of the chord. The long release lets the first fade under the
        // second.
        if (part == 7)  // the fourth waits for its third
            p.note(kSoftStrings, 62, at, 3.4, 0.16, 0.1), p.note(kSoftStrings, 61, at + 3.6, 4.4, 0.18, 0.1);
        p.note(kBass, ground.keys[0], at, kChord * 0.98, 0.34, 0);
        for (int i = 0; i < 16; ++i) {
            const double gain = (i % 8 == 0 ? 0.3 : 0.2) * p.rng.real(0.8, 1.1);
            // Up to 12 ms late, so the roll does not sound like a machine.
            const double late = p.rng.real(0, 0.012);
            p.harp(ground.keys[size_t(kRoll[i])] + 12, at + i * kBeat / 2 + late, gain, i % 2 ? 0.45 : -0.3);
        }
        for (const Note& note : ground.song) {
            // The horn plays an octave below what is written. In the second half the strings join
            // an octave above it, two octaves from the horn.
            p.note(kHorn, note.key - 12, at + note.beat * kBeat, note.beats * kBeat * 0.96, 0.5, -0.25);
            if (second)
                p.note(kSoftStrings, note.key + 12, at + note.beat * kBeat, note.beats * kBeat, 0.1, 0.5);
        }
        // The first four chords get one stroke, at beat 4; the others get four, at 0, 2, 4 and 6.
        // The times are added as plain seconds, which equal beats while kBeat is 1.
        for (int beat = second ? 0 : 4; beat < 8; beat += second ? 2 : 4)
            p.drum(at + beat, beat ? 0.16 : 0.3, 46, beat % 4 ? 0.3 : -0.1);
        if (part == 3 || part == 7) {
            // Swells for three seconds into the start of the next chord, or of the piece itself
            // after the last one. The six strokes fill the final second and grow from 0.07 to
            // 0.195.
            p.cymbal(at + 5, 3, 0.05);
            for (int i = 0; i < 6; ++i) p.drum(at + 7 + i / 6.0, 0.07 + 0.025 * i, 62, 0.25);
        }
    }
    p.hall(kLength + 3, 0.3);
    return write_wav(stereo(wrapped(std::move(p.left), kLength), wrapped(std::move(p.right), kLength), 0));
}

Bytes victory() {
    constexpr double kBeat = 0.42;
    Score p(9502, 9);
    // Peaks at beat 2, together with the first long note and the first full chord.
    p.cymbal(0, 2 * kBeat, 0.3);
    struct Call {
        double beat, beats;
        int key;
    };
    // The first entry names its type so that the type of the list can be deduced; the others can
    // then be bare braces.
    for (Call c : {Call{0, 0.7, 69},
                   {0.75, 0.25, 69},
                   {1, 1, 69},
                   {2, 2, 74},
                   {4, 1, 73},
                   {5, 1, 74},
                   {6, 2, 76},
                   {8, 1, 73},
                   {9, 1, 76},
                   {10, 7, 78}}) {
        // The 0.94 leaves a breath between notes, without which the repeated 69 would run
        // together.
        p.note(kBrass, c.key, c.beat * kBeat, c.beats * kBeat * 0.94, 0.62, -0.2);
        p.note(kBrass, c.key - 12, c.beat * kBeat, c.beats * kBeat * 0.94, 0.35, 0.3);
    }
    // One chord for every two beats, under the long notes of the call, until the last holds for
    // seven.
    p.chord(kBrass, std::array{50, 57, 62, 66}, 2 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{49, 57, 61, 64}, 4 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{47, 55, 62, 67}, 6 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{45, 57, 61, 64}, 8 * kBeat, 1.9 * kBeat, 0.42);
    p.chord(kBrass, std::array{38, 50, 57, 62, 66}, 10 * kBeat, 7 * kBeat, 0.55);
    p.chord(kStrings, std::array{62, 69, 74, 81}, 10 * kBeat, 7 * kBeat, 0.42);
    p.cymbal(8.6 * kBeat, 1.4 * kBeat, 0.4);
    // Ten strokes from beat 8 to 9.8, growing from 0.25 to 0.61, lead into the heavy one at beat
    // 10, where the cymbal peaks too.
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
    // The bars follow without a gap, each starting where the one before ends, and the song sinks
    // through 69, 67, 65 to 62.
    for (const Bar& b : {Bar{0, 1.8, {38, 50, 57, 65}, 69},
                         {1.8, 1.8, {34, 46, 58, 65}, 67},
                         {3.6, 1.8, {31, 43, 58, 62}, 65},
                         {5.4, 3.1, {38, 45, 57, 62}, 62}}) {
        p.chord(kStrings, b.keys, b.at, b.seconds, 0.6);
        // Enters 0.1 s after the strings and leaves 0.15 s before the bar ends, so the horn seems
        // to answer and not to lead.
        p.note(kBrass, b.song, b.at + 0.1, b.seconds - 0.25, 0.2, 0.25);
        p.note(kStrings, b.song + 12, b.at, b.seconds, 0.2, -0.4);
        p.drum(b.at, 0.55, 48, 0);
    }
    // An octave below the root of the last bar, for which it starts at 5.4 s. With its release it
    // is over at 8.9, inside the 9.5 s.
    p.note(kBass, 26, 5.4, 3.2, 0.6, 0);
    p.hall(9.5, 0.3);
    return write_wav(stereo(std::move(p.left), std::move(p.right), 1.5));
}

const Asset tense("assets/sounds/musica/tensao.wav", tension);
const Asset calm("assets/sounds/musica/menu.wav", menu);
const Asset won("assets/sounds/musica/vitoria.wav", victory);
const Asset lost("assets/sounds/musica/derrota.wav", defeat);

}  // namespace
}  // namespace standin
