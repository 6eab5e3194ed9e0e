#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// The sky, the sea and what hangs or falls between them.
namespace standin {
namespace {

// Noise that comes and goes with a slow one, as wind in cloth and water on sand.
Signal gusty(Rng& rng, Signal s, double pace, double depth) {
    Signal slow = low_pass(noise(rng, double(s.size()) / kRate), pace);
    float most = 1e-9f;
    for (float v : slow) most = std::max(most, std::fabs(v));
    for (size_t i = 0; i < s.size(); ++i) s[i] *= float(std::max(0.0, 1 + depth * double(slow[i] / most)));
    return s;
}

Bytes canopy_opens() {  // lines run out, then the cloth fills with a clap
    Rng rng(9501);
    Signal s(samples(0.9));
    Signal rush = gusty(rng, band_pass(noise(rng, 0.4), 1500, 0.5), 45, 0.9);
    mix(s, swelled(std::move(rush), 0.27, 0.07), 0, 1.5);
    patter(s, rng, 0.05, 0.28, {20, 1600, 5200, 0.2, 320});
    blast(s, 0.3, 0.006, 0.9);
    mix(s, shaped(low_pass(noise(rng, 0.3), 1300), 0.002, 17), 0.3, 3.2);
    mix(s, shaped(band_pass(noise(rng, 0.1), 2600, 0.6), 0.0006, 50), 0.3, 1.6);
    thump(s, 0.3, 130, 48, 30, 0.9, 12);
    for (int flap = 0; flap < 4; ++flap) {  // it settles
        const double at = 0.42 + flap * rng.real(0.08, 0.1);
        mix(s, shaped(low_pass(noise(rng, 0.1), 900), 0.004, 45), at, 1.3 - flap * 0.28);
    }
    return write_wav(finished(std::move(s), 0.9, -12));
}

Bytes crate_released() {  // hooks let go, the load slides over rollers into the wind
    Rng rng(9511);
    Signal s(samples(1));
    strike(s, rng, 0, 0.9, {340, 5200, 20, 30, 0.5, 0.35});
    mix(s, shaped(high_pass(noise(rng, 0.03), 1800), 0.0002, 220), 0, 1.1);
    for (double at = 0.09, gap = 0.085; at < 0.6; at += gap, gap *= 0.86)
        strike(s, rng, at, 0.34, {190, 2600, 12, 45, 0.5, 0.5});
    mix(s, swelled(band_pass(noise(rng, 0.6), 320, 0.6), 0.3, 0.25), 0.05, 2.2);
    mix(s, swelled(gusty(rng, band_pass(noise(rng, 0.6), 900, 0.5), 18, 0.8), 0.25, 0.3), 0.38, 1.5);
    Place sky{9512, 1.4, 2400, 0.05, 0.4, 8, 0.3};
    return write_wav(finished(in_place(s, sky, 1), 1, -12));
}

Bytes crate_lands() {
    Rng rng(9521);
    Signal s(samples(0.8));
    thump(s, 0, 120, 38, 32, 1.2, 10);
    mix(s, shaped(low_pass(noise(rng, 0.3), 700), 0.001, 20), 0, 3.4);
    strike(s, rng, 0, 0.9, {130, 2400, 20, 20, 0.55, 0.5});  // planks and what is inside
    strike(s, rng, 0.13, 0.5, {170, 2800, 16, 26, 0.55, 0.5});
    strike(s, rng, 0.2, 0.25, {700, 5200, 12, 50, 0.5, 0.4});
    patter(s, rng, 0.05, 0.6, {36, 900, 4200, 0.14, 280});
    Place field{9522, 0.7, 2600, 0.01, 0.12, 8, 0.12};
    return write_wav(finished(in_place(s, field, 0.8), 0.8, -11));
}

Bytes falling_bomb() {  // a whistle whose pitch sinks as it comes
    Rng rng(9531);
    Signal s(samples(1));
    double turn = 0;
    Signal breath = band_pass(noise(rng, 1), 1400, 0.6);
    for (size_t i = 0; i < s.size(); ++i) {
        double t = double(i) / kRate, hz = 1650 - 850 * t * t + 9 * std::fabs(double(breath[i])) * 20;
        turn += hz / kRate;
        double wave = std::fabs(turn - std::floor(turn) - 0.5) * 4 - 1;  // a triangle, rounded below
        s[i] = float(wave * 0.5) + 0.5f * breath[i];
    }
    s = low_pass(std::move(s), 3200);
    return write_wav(finished(swelled(std::move(s), 0.75, 0.06), 1, -14));
}

Bytes hook_clicks() {
    Rng rng(9541);
    Signal s(samples(0.3));
    strike(s, rng, 0, 0.7, {1300, 8200, 18, 48, 0.45, 0.3});
    mix(s, shaped(high_pass(noise(rng, 0.012), 2200), 0.0002, 420), 0, 0.8);
    strike(s, rng, 0.055, 0.9, {900, 7600, 20, 34, 0.45, 0.3});  // the gate snaps shut
    strike(s, rng, 0.058, 0.35, {190, 1500, 10, 18, 0.4, 0.3});  // the cable answers
    return write_wav(finished(std::move(s), 0.3, -15, softer(10)));
}

Bytes pulley_runs() {  // a whirr over a humming cable; eight turns of the wheel
    constexpr double kSeconds = 1.6;
    Rng rng(9551);
    Signal s = gusty(rng, band_pass(noise(rng, kSeconds + 0.4), 2300, 0.8), 30, 0.5);
    Signal hum = gusty(rng, band_pass(noise(rng, kSeconds + 0.4), 310, 4), 12, 0.5);
    for (size_t i = 0; i < s.size(); ++i) s[i] = 0.7f * s[i] + 2.2f * hum[i];
    s = joined(std::move(s), 0.4);
    Signal ticks(s.size());
    for (int i = 0; i < 64; ++i)
        strike(ticks, rng, kSeconds * i / 64, i % 8 ? 0.10 : 0.22, {1500, 6200, 7, 130, 0.4, 0.3});
    mix(s, wrapped(std::move(ticks), kSeconds));
    s.resize(samples(kSeconds));
    return write_wav(looped(s));
}

// Waves of different strength run up the sand, each with its hiss as it draws back.
Bytes beach() {
    constexpr double kSeconds = 14;
    Rng rng(9561);
    Signal s(samples(kSeconds));
    for (double at : {0.0, 4.2, 9.1}) {
        double force = rng.real(0.7, 1.1);
        // It comes, breaks, and leaves foam.
        mix(s, swelled(closing(noise(rng, 4.2), 1100, 420, 0.5), 1.7, 2.3), at, 1.8 * force);
        mix(s, swelled(closing(noise(rng, 2.6), 5200, 1200, 1.1), 0.35, 2.1), at + 1.7, 1.0 * force);
        mix(s, swelled(high_pass(low_pass(noise(rng, 3.4), 7800), 2600), 0.9, 2.3), at + 2.6, 0.34 * force);
        for (int i = 0; i < 5; ++i)
            patter(s, rng, at + 2.6 + i * 0.5, at + 3.2 + i * 0.5, {60, 1800, 6500, 0.045, 380});
    }
    s = wrapped(std::move(s), kSeconds);
    Signal far = joined(low_pass(noise(rng, kSeconds + 1), 300), 1);
    mix(s, far, 0, 1.3);
    s.resize(samples(kSeconds));
    return write_wav(looped(s));
}

// --- birds: short phrases of whistled notes, each bird with its own
struct Bird {
    // Pitch; seconds of a note and between; octaves it slides; trills a second.
    double hz, note, gap, sweep, trill;
    int notes;
    double gain;
};
void sing(Signal& s, Rng& rng, const Bird& bird, double at) {
    for (int n = 0; n < bird.notes; ++n) {
        double base = bird.hz * (1 + 0.16 * double(n % 3) - 0.1 * double(n % 2)) * rng.real(0.98, 1.02),
               turn = 0;
        Signal note(samples(bird.note * rng.real(0.85, 1.15)));
        for (size_t i = 0; i < note.size(); ++i) {
            double t = double(i) / double(note.size()), wobble = bird.trill * double(i) / kRate;
            double up = std::fabs(wobble - std::floor(wobble) - 0.5) * 4 - 1;
            turn += base * (1 + bird.sweep * (t - 0.5) + (bird.trill > 0 ? 0.05 * up : 0)) / kRate;
            double phase = turn - std::floor(turn);
            // Near a sine.
            note[i] = float(phase < 0.5 ? 16 * phase * (0.5 - phase) : -16 * (phase - 0.5) * (1 - phase));
        }
        double seconds = double(note.size()) / kRate;
        mix(s, swelled(std::move(note), seconds * 0.25, seconds * 0.5), at, bird.gain * rng.real(0.8, 1));
        at += bird.note + bird.gap;
    }
}
Bytes birdsong() {
    constexpr double kSeconds = 32;
    Rng rng(9571);
    const Bird birds[] = {{3100, 0.09, 0.05, 0.35, 0, 7, 0.5},
                          {4300, 0.05, 0.045, -0.3, 0, 11, 0.32},
                          {2300, 0.24, 0.12, -0.14, 0, 3, 0.42},
                          {3700, 0.5, 0.2, 0.08, 26, 2, 0.26},
                          {5200, 0.035, 0.08, 0.2, 0, 6, 0.2}};
    Signal s(samples(kSeconds));
    for (const Bird& bird : birds)
        for (double at = rng.real(0, 12); at < kSeconds - 0.5; at += rng.real(9, 19)) {
            Signal phrase(samples(2.5));
            sing(phrase, rng, bird, 0);
            double far = rng.real(0.25, 1);  // near ones are brighter
            mix(s, low_pass(std::move(phrase), 3500 + 6000 * far), at, far);
        }
    Place wood{9572, 1.1, 3600, 0.02, 0.2, 10, 0.3};
    s = wrapped(in_place(s, wood, kSeconds + 2), kSeconds);
    // Leaves.
    mix(s, joined(gusty(rng, band_pass(noise(rng, kSeconds + 1), 900, 0.4), 0.5, 0.5), 1), 0, 0.03);
    s.resize(samples(kSeconds));
    return write_wav(looped(s, 0.3));  // nobody shall take it for steps
}

const Asset canopy("assets/sounds/eventos/paraquedas_abre.wav", canopy_opens);
const Asset released("assets/sounds/eventos/drop_solta.wav", crate_released);
const Asset landed("assets/sounds/eventos/drop_cai.wav", crate_lands);
const Asset whistle("assets/sounds/eventos/bomba_assobio.wav", falling_bomb);
const Asset hook("assets/sounds/eventos/tirolesa_engata.wav", hook_clicks);
const Asset pulley("assets/sounds/eventos/tirolesa_corre.wav", pulley_runs);
const Asset waves("assets/sounds/eventos/mar_loop.wav", beach);
const Asset birds("assets/sounds/ambiente/passaros.wav", birdsong);

}  // namespace
}  // namespace standin
