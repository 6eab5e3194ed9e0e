/*
 * Makes sounds as float samples at 44100 a second, shapes them and turns them into 16-bit Sounds
 * at the end. Filters and envelopes work on a copy and return it. ring, thump, strike, blast and
 * patter add to a signal that is already there and stop at its end, so it must be long enough
 * beforehand; mix grows its target instead. in_place convolves a signal with the invented answer
 * of a room, and finished, stereo and looped set the peak and round to integers.
 */
#include "standin/synth/signal.h"

#include <algorithm>
#include <cmath>
#include <complex>

#include "engine/base/exact.h"

namespace standin {

namespace {

constexpr double kTurn = 6.283185307179586;

// The coefficients are already divided by a0, and a1 and a2 are subtracted as feedback. The memory
// starts at zero, so each run begins from silence.
struct Biquad {
    double b0, b1, b2, a1, a2;

    void run(Signal& s) const {
        double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        for (float& v : s) {
            double x = double(v), y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = x1, x1 = x, y2 = y1, y1 = y;
            v = float(y);
        }
    }
};

enum class Pass { low, high, band };

Biquad biquad(Pass pass, double hz, double sharpness) {
    // Clamping to between 10 and 21168 Hz keeps w below half a turn, so alpha stays above zero for
    // a positive sharpness and the filter is stable.
    double w = kTurn * std::clamp(hz, 10.0, 0.48 * kRate) / kRate;
    double c = exact::cos(w), alpha = exact::sin(w) / (2 * sharpness), a0 = 1 + alpha;
    double a1 = -2 * c / a0, a2 = (1 - alpha) / a0;
    switch (pass) {
        case Pass::low: return {(1 - c) / 2 / a0, (1 - c) / a0, (1 - c) / 2 / a0, a1, a2};
        case Pass::high: return {(1 + c) / 2 / a0, -(1 + c) / a0, (1 + c) / 2 / a0, a1, a2};
        case Pass::band: break;
    }
    return {alpha / a0, 0, -alpha / a0, a1, a2};
}

// e^(-rate t) from sample to sample.
struct Fall {
    double value = 1, step;
    explicit Fall(double rate) : step(exact::exp(-rate / kRate)) {}
    double next() {
        double v = value;
        value *= step;
        return v;
    }
};

// A Fourier transform in place; the size must be a power of two. Nothing is scaled, so going there
// and back multiplies by n, which in_place divides out.
void transform(std::vector<std::complex<double>>& v, bool back) {
    size_t n = v.size();
    // Puts the values in bit-reversed order. j counts with its carry running down from the top
    // bit: for n = 8, i = 1, 2, 3 gives j = 4, 2, 6. Testing i < j keeps a pair from being swapped
    // back.
    for (size_t i = 1, j = 0; i < n; ++i) {
        size_t bit = n >> 1;
        for (; j & bit; bit >>= 1) j ^= bit;
        j ^= bit;
        if (i < j) std::swap(v[i], v[j]);
    }
    std::vector<std::complex<double>> turns(n / 2);
    for (size_t i = 0; i < n / 2; ++i) {
        double angle = (back ? kTurn : -kTurn) * double(i) / double(n);
        turns[i] = {exact::cos(angle), exact::sin(angle)};
    }
    for (size_t length = 2; length <= n; length *= 2) {
        size_t half = length / 2, stride = n / length;
        for (size_t i = 0; i < n; i += length)
            for (size_t k = 0; k < half; ++k) {
                std::complex<double> t = turns[k * stride], b = v[i + k + half], a = v[i + k];
                b = {b.real() * t.real() - b.imag() * t.imag(), b.real() * t.imag() + b.imag() * t.real()};
                v[i + k] = a + b, v[i + k + half] = a - b;
            }
    }
}

double energy(const Signal& s) {
    double sum = 0;
    for (float v : s) sum += double(v) * double(v);
    return sum;
}

float pressed(double x) {  // close to a hyperbolic tangent
    // At 3 the fraction is 3 * 36 / 108 = 1, so the curve meets the clamp without a step.
    x = std::clamp(x, -3.0, 3.0);
    return float(x * (27 + x * x) / (27 + 9 * x * x));
}

}  // namespace

Signal noise(Rng& rng, double seconds) {
    Signal s(samples(seconds));
    for (float& v : s) v = float(rng.real(-1, 1));
    return s;
}

void mix(Signal& to, const Signal& from, double at, double gain) {
    size_t start = samples(at);
    if (to.size() < start + from.size()) to.resize(start + from.size());
    for (size_t i = 0; i < from.size(); ++i) to[start + i] += float(gain) * from[i];
}

Signal low_pass(Signal s, double hz, double sharpness) {
    biquad(Pass::low, hz, sharpness).run(s);
    return s;
}
Signal high_pass(Signal s, double hz, double sharpness) {
    biquad(Pass::high, hz, sharpness).run(s);
    return s;
}
Signal band_pass(Signal s, double hz, double sharpness) {
    biquad(Pass::band, hz, sharpness).run(s);
    return s;
}

Signal voiced(Signal s, int voice, double db, double low_hz, double high_hz) {
    constexpr int kBands = 6;
    constexpr uint8_t kRaised[] = {0b010101, 0b101001, 0b100110, 0b011010, 0b000111, 0b111000, 0b001011,
                                   0b110100, 0b001101, 0b110010, 0b001110, 0b110001, 0b010011, 0b101100,
                                   0b010110, 0b011001, 0b011100, 0b100011, 0b100101, 0b101010};
    // Equal steps in log pitch: 60 to 9000 Hz gives a factor of about 2.72 from band to band. The
    // sharpness makes a band as wide as one step, so neighbours meet halfway.
    const double apart = exact::log(high_hz / low_hz) / (kBands - 1);
    const double sharpness = 1 / (exact::exp(apart / 2) - exact::exp(-apart / 2));
    for (int i = 0; i < kBands; ++i) {
        // Bit 0 is the lowest band, so voice 0 raises bands 0, 2 and 4. Voice 20 is voice 0 again.
        const bool raised = (kRaised[size_t(voice) % std::size(kRaised)] >> i & 1) != 0;
        const double hz = std::min(low_hz * exact::exp(apart * i), 0.45 * kRate), w = kTurn * hz / kRate;
        // lift acts twice, in the numerator and in the denominator, hence 40 and not 20: 6 dB
        // gives 1.41, squared about 2.
        const double lift = exact::pow(10, (raised ? db : -db) / 40), alpha = exact::sin(w) / (2 * sharpness),
                     a0 = 1 + alpha / lift, c = -2 * exact::cos(w) / a0;
        Biquad{(1 + alpha * lift) / a0, c, (1 - alpha * lift) / a0, c, (1 - alpha / lift) / a0}.run(s);
    }
    return s;
}

Signal closing(Signal s, double from_hz, double to_hz, double rate) {
    Fall fall(rate);
    double a = 0, b = 0;
    for (float& v : s) {
        double hz = to_hz + (from_hz - to_hz) * fall.next();
        // k stays below 1 however high the pitch, so neither stage can overshoot. Near 7019 Hz w
        // is 1 and k is one half.
        double w = kTurn * hz / kRate, k = w / (1 + w);
        a += (double(v) - a) * k;
        b += (a - b) * k;
        v = float(b);
    }
    return s;
}

Signal shaped(Signal s, double attack, double rate) {
    Fall fall(rate);
    // At least one sample, so an attack of 0 does not divide by zero. The fall runs from the first
    // sample on, also during the rise.
    double rise = std::max(1.0, attack * kRate);
    for (size_t i = 0; i < s.size(); ++i) s[i] *= float(fall.next() * std::min(1.0, double(i) / rise));
    return s;
}

Signal swelled(Signal s, double rise, double fall) {
    double length = double(s.size()) / kRate;
    for (size_t i = 0; i < s.size(); ++i) {
        double t = double(i) / kRate, up = std::clamp(t / rise, 0.0, 1.0),
               down = std::clamp((length - t) / fall, 0.0, 1.0);
        s[i] *= float(up * up * (3 - 2 * up) * down * down * (3 - 2 * down));
    }
    return s;
}

void ring(Signal& s, double at, double hz, double gain, double rate) {
    if (hz > 0.45 * kRate) return;
    double fall = exact::exp(-rate / kRate), w = kTurn * hz / kRate;
    // x and y are a pointer that is turned by w and shortened by fall at each sample, which saves
    // a sine per step. x starts at 0, so the tone sets in without a jump.
    double real = fall * exact::cos(w), imaginary = fall * exact::sin(w), x = 0, y = gain;
    double faint = std::fabs(gain) * 1e-4;
    for (size_t i = samples(at); i < s.size(); ++i) {
        s[i] += float(x);
        double next = x * real + y * imaginary;
        y = y * real - x * imaginary, x = next;
        // Stops about 80 dB down. Both parts count, since x alone also comes near zero whenever
        // the wave crosses it.
        if (i % 64 == 0 && std::fabs(x) + std::fabs(y) < faint) break;
    }
}

void thump(Signal& s, double at, double from_hz, double to_hz, double drop, double gain, double rate) {
    Fall pitch(drop), level(rate);
    double phase = 0;
    size_t start = samples(at);
    for (size_t i = start; i < s.size() && level.value > 1e-4; ++i) {
        // Adds up turns sample by sample, because a changing pitch multiplied by the time would
        // give the wrong phase.
        phase += (to_hz + (from_hz - to_hz) * pitch.next()) / kRate;
        phase -= std::floor(phase);
        double rise = std::min(1.0, double(i - start) / 40);
        s[i] += float(gain * level.next() * rise * exact::sin(kTurn * phase));
    }
}

void strike(Signal& s, Rng& rng, double at, double gain, const Body& body) {
    double span = body.high / body.low;
    for (int i = 0; i < body.modes; ++i) {
        // Spreads the modes evenly in log pitch, with jitter. From 100 to 1600 Hz the middle one
        // of five has place 0.5 before jitter, so up is 4 and the pitch 400 Hz; with tilt 0.5 and
        // damping 1 it is half as strong and dies four times as fast.
        double place = (i + rng.real(-0.45, 0.45)) / std::max(1, body.modes - 1);
        double up = exact::pow(span, std::clamp(place, 0.0, 1.0));  // times the lowest pitch
        double level = rng.real(0.35, 1) * exact::pow(up, -body.tilt);
        double rate = body.rate * exact::pow(up, body.damping) * rng.real(0.75, 1.3);
        bool turned = rng.real() < 0.5;
        ring(s, at, body.low * up, (turned ? -gain : gain) * level, rate);
    }
}

void blast(Signal& s, double at, double width, double gain) {
    size_t start = samples(at);
    for (size_t i = start; i < s.size(); ++i) {
        double t = double(i - start) / kRate / width;
        if (t > 14) break;
        double rise = std::min(1.0, double(i - start + 1) / 3);
        // Crosses zero at t = 1 and is lowest near t = 2.1, at about -0.17 of the gain. By t = 14
        // it is so faint that stopping leaves no step to hear.
        s[i] += float(gain * rise * (1 - t) * exact::exp(-0.9 * t));
    }
}

void patter(Signal& s, Rng& rng, double from, double to, const Bits& bits) {
    for (int i = 0; i < bits.count; ++i) {
        double share = rng.real();
        // Squaring crowds the hits towards the start: a share of 0.5 lands a quarter of the way.
        double at = from + (to - from) * share * share;
        double hz = bits.low * exact::pow(bits.high / bits.low, rng.real());
        double level = rng.real();
        double gain = bits.gain * level * level * (1 - 0.7 * share), rate = bits.rate * rng.real(0.6, 1.6);
        if (bits.ring) {
            ring(s, at, hz, gain, rate);
        } else {
            Signal click = shaped(band_pass(noise(rng, std::min(0.04, 6 / rate)), hz, 1.3), 0.0001, rate);
            for (size_t k = 0, start = samples(at); k < click.size() && start + k < s.size(); ++k)
                s[start + k] += float(3 * gain) * click[k];
        }
    }
}

Signal in_place(const Signal& s, const Place& place, double seconds) {
    Rng rng(place.seed);
    Signal answer(samples(std::min(seconds, place.tail * 1.2)));
    Signal tail = noise(rng, double(answer.size()) / kRate);
    // 6.9 is about the logarithm of 1000, so the tail is down by 60 dB after place.tail seconds.
    tail = shaped(closing(std::move(tail), place.bright, place.bright * 0.12, 3.2 / place.tail), place.first,
                  6.9 / place.tail);
    double scale = 1 / std::sqrt(std::max(1e-12, energy(tail)));
    for (size_t i = 0; i < tail.size(); ++i) answer[i] = tail[i] * float(scale);
    for (int i = 0; i < place.echoes; ++i) {
        // Echo times grow by equal ratios, with jitter inside each slot: from 0.01 to 0.16 s, four
        // slots begin at 0.01, 0.02, 0.04 and 0.08.
        double at = place.first * exact::pow(place.last / place.first, (i + rng.real()) / place.echoes);
        double level = 0.55 * place.first / at * rng.real(0.5, 1.0) + 0.04;
        Signal echo(60);
        echo[0] = float(rng.real() < 0.5 ? -level : level);
        mix(answer, low_pass(std::move(echo), place.bright * rng.real(0.3, 0.9)), at);
    }

    // Room for both lengths together, or the end of the convolution would wrap round onto its
    // start.
    size_t n = 1;
    while (n < s.size() + answer.size()) n *= 2;
    std::vector<std::complex<double>> both(n);  // the sound in the real part, the answer in the imaginary one
    for (size_t i = 0; i < s.size(); ++i) both[i].real(double(s[i]));
    for (size_t i = 0; i < answer.size(); ++i) both[i].imag(double(answer[i]));
    transform(both, false);
    std::vector<std::complex<double>> product(n);
    for (size_t i = 0; i < n; ++i) {
        // The mirrored bin separates the spectra of the two real signals. The mask turns index n,
        // reached at i = 0, into 0.
        std::complex<double> a = both[i], b = std::conj(both[(n - i) & (n - 1)]);
        std::complex<double> x = (a + b) * 0.5, y = (a - b) * 0.5;  // y is the answer's, a quarter turn ahead
        product[i] = {x.real() * y.imag() + x.imag() * y.real(), x.imag() * y.imag() - x.real() * y.real()};
    }
    transform(product, true);
    Signal out = s;
    out.resize(samples(seconds));
    double sum = 0;
    for (size_t i = 0; i < n; ++i) sum += product[i].real() * product[i].real() / double(n) / double(n);
    // Brings the answer to place.wet times the energy of s: 0.25 gives half its strength. What the
    // cut to seconds drops is counted too.
    double level = std::sqrt(place.wet * energy(s) / std::max(1e-12, sum)) / double(n);
    for (size_t i = 0; i < out.size() && i < n; ++i) out[i] += float(level * product[i].real());
    return out;
}

Signal wrapped(Signal s, double seconds) {
    size_t length = samples(seconds);
    for (size_t i = length; i < s.size(); ++i) s[i % length] += s[i];
    s.resize(length);
    return s;
}

Signal joined(Signal s, double overlap) {
    // At t = 0 the mix is s[length], the sample that followed the last one kept, so the loop
    // closes without a jump. overlap must not exceed the length of s, since the subtraction is
    // unsigned.
    size_t shared = samples(overlap), length = s.size() - shared;
    for (size_t i = 0; i < shared; ++i) {  // of equal energy, since both parts are noise
        float t = float(i) / float(shared);
        s[i] = s[i] * std::sqrt(t) + s[length + i] * std::sqrt(1 - t);
    }
    s.resize(length);
    return s;
}

Sound stereo(Signal left, Signal right, double fade_out) {
    right.resize(left.size());
    // One peak for both sides keeps their balance, and starting above zero avoids dividing by zero
    // on silence.
    float peak = 1e-9f;
    for (float v : left) peak = std::max(peak, std::fabs(v));
    for (float v : right) peak = std::max(peak, std::fabs(v));
    Sound out;
    out.rate = kRate, out.channels = 2;
    out.samples.reserve(left.size() * 2);
    size_t fade = samples(fade_out);
    for (size_t i = 0; i < left.size(); ++i) {
        float gain = 31000 / peak * std::min(1.0f, float(left.size() - i) / float(fade + 1));
        out.samples.push_back(int16_t(left[i] * gain));
        out.samples.push_back(int16_t(right[i] * gain));
    }
    return out;
}

Sound looped(const Signal& s, double peak) {
    float most = 1e-9f;
    for (float v : s) most = std::max(most, std::fabs(v));
    // There is no fade, since the end has to run on into the beginning.
    const float gain = float(peak) * 32767 / most;
    Sound out;
    out.rate = kRate;
    out.samples.reserve(s.size());
    for (float v : s) out.samples.push_back(int16_t(v * gain));
    return out;
}

static double loudest(const Signal& heard) {
    size_t window = samples(0.05);
    double sum = 0, most = 1e-9;
    for (size_t i = 0; i < heard.size(); ++i) {
        // A running sum over 2205 samples. A window that is not yet full is still divided by its
        // whole length, so a sound shorter than that measures quieter.
        sum += double(heard[i]) * double(heard[i]);
        if (i >= window) sum -= double(heard[i - window]) * double(heard[i - window]);
        most = std::max(most, sum / double(window));
    }
    return 10 / 2.302585092994046 * exact::log(most);
}

double loudness(const Signal& s) { return loudest(low_pass(high_pass(s, 150), 9000)); }

double a_loudness(const Signal& s) {
    constexpr double kAtOneKilohertz = 2;  // [dB]
    // The first high pass joins the A curve's poles at 107.7 and 737.9 Hz: their geometric mean is
    // 281.9, and 281.9 / 845.6 gives the sharpness 0.3334. A sharpness of 0.5 is a double pole.
    return loudest(low_pass(high_pass(high_pass(s, 281.9, 0.3334), 20.6, 0.5), 12194, 0.5)) + kAtOneKilohertz;
}

Signal signal_of(const Sound& mono) {
    Signal s;
    for (int16_t v : mono.samples) s.push_back(float(v) / 32767);
    return s;
}

void louder(Sound& s, double db) {
    const auto gain = float(exact::pow(10, db / 20));
    for (int16_t& v : s.samples) v = int16_t(std::clamp(gain * float(v), -32767.0f, 32767.0f));
}

double softer(double db) { return kFullPeak * exact::pow(10, -db / 20); }

Sound finished(Signal s, double seconds, double level, double peak) {
    s.resize(samples(seconds));
    s = high_pass(std::move(s), 22);
    auto set_peak = [&](double to) {
        float most = 1e-9f;
        for (float v : s) most = std::max(most, std::fabs(v));
        for (float& v : s) v *= float(to) / most;
    };
    set_peak(kFullPeak);
    Signal dry = s;
    // Each round bends dry afresh with more drive, so the bends do not pile up; at most 11 rounds
    // stay below 5. Loudness is compared at kFullPeak, so a lower final peak also ends below
    // level.
    for (double drive = 1.15; loudness(s) < level && drive < 5; drive *= 1.15) {
        for (size_t i = 0; i < s.size(); ++i) s[i] = pressed(drive * double(dry[i]));
        set_peak(kFullPeak);
    }
    set_peak(peak);
    // Short sounds give a fifth of their length to the fade: 0.1 s fades over 0.02 s. The last
    // sample becomes 0.
    size_t fade = std::min(s.size(), samples(std::min(0.06, seconds * 0.2)));
    for (size_t i = 0; i < fade; ++i) s[s.size() - 1 - i] *= float(i) / float(fade);
    Sound out;
    out.rate = kRate;
    out.samples.reserve(s.size());
    for (float v : s) out.samples.push_back(int16_t(std::clamp(v * 32767.0f, -32767.0f, 32767.0f)));
    return out;
}

}  // namespace standin
