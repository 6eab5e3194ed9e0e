#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// What a fight tells the one who wins it: short, clear, and apart from all that happens around.
namespace standin {
namespace {

// Chimes over one another, each a little after the one below.
void chime(Signal& s, double at, double base, const std::vector<double>& steps, double gain, double rate) {
    for (size_t i = 0; i < steps.size(); ++i) {
        double hz = base * steps[i], late = at + 0.009 * double(i), level = gain / (1 + 0.55 * double(i));
        ring(s, late, hz, level, rate * (1 + 0.35 * double(i)));
        ring(s, late, hz * 1.004, level * 0.6, rate * (1.1 + 0.35 * double(i)));  // beats slowly against it
    }
}

Bytes kill(bool head) {
    Rng rng(head ? 7811 : 7801);
    Signal s(samples(0.6));
    thump(s, 0, 210, 62, 42, 0.95, 17);
    mix(s, shaped(band_pass(noise(rng, 0.06), head ? 3200 : 1500, 0.7), 0.0004, 90), 0, head ? 1.5 : 1.1);
    if (head) strike(s, rng, 0, 0.5, {2600, 9800, 12, 44, 0.3, 0.2});
    chime(s, 0.045, head ? 784 : 523, head ? std::vector{1.0, 1.5, 2.0, 3.0} : std::vector{1.0, 1.5, 2.0},
          head ? 0.34 : 0.3, 8.5);
    Place hall{7900, 0.5, 5200, 0.01, 0.06, 6, 0.05};
    return write_mp3(finished(in_place(s, hall, 0.6), 0.6, -15));
}

Bytes vest_breaks() {  // the plate cracks, then splinters inside the cloth
    Rng rng(7821);
    Signal s(samples(0.5));
    thump(s, 0, 180, 80, 60, 0.7, 30);
    strike(s, rng, 0, 0.75, {700, 7200, 20, 52, 0.4, 0.2});
    strike(s, rng, 0.018, 0.5, {1300, 9000, 16, 60, 0.4, 0.2});
    mix(s, shaped(high_pass(noise(rng, 0.08), 1800), 0.0003, 65), 0, 1.2);
    patter(s, rng, 0.03, 0.34, {46, 1800, 8200, 0.34, 150, true});
    patter(s, rng, 0.05, 0.42, {40, 900, 3800, 0.16, 300});
    return write_mp3(finished(std::move(s), 0.5, -15, softer(12)));
}

Bytes goes_down() {  // two falling notes and a body on the ground
    Rng rng(7831);
    Signal s(samples(0.5));
    chime(s, 0, 587, {1.0, 2.0}, 0.34, 15);
    chime(s, 0.11, 392, {1.0, 2.0}, 0.4, 10);
    thump(s, 0.11, 130, 52, 40, 0.75, 20);
    mix(s, shaped(low_pass(noise(rng, 0.1), 900), 0.001, 55), 0.11, 1.2);
    return write_mp3(finished(std::move(s), 0.5, -15));
}

const Asset mark("assets/sounds/abate/abate.mp3", [] { return kill(false); });
const Asset head("assets/sounds/abate/abate_cabeca.mp3", [] { return kill(true); });
const Asset vest("assets/sounds/abate/colete_quebra.mp3", vest_breaks);
const Asset down("assets/sounds/abate/derrubou.mp3", goes_down);

}  // namespace
}  // namespace standin
