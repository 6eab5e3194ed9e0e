/*
 * Builds the sounds of handled weapons, medicine and things picked up by laying noise, rings and
 * thumps at set times, in seconds, into one buffer. A recipe makes a Hands with its own seed and
 * length, calls hit, slide and palm or the free helpers rustle, breath and rip, and ends with
 * done, which sets the buffer in a small room and returns WAV bytes. These draw on the one Rng in
 * Hands, so a call added, removed or moved changes the noise of what comes after it. The Asset
 * constants at the end tie the recipes to their paths.
 */
#include "standin/kit/assets.h"
#include "standin/synth/signal.h"

// Magazines, bolts, pumps and shells. A part that moves scrapes first and then strikes home.
namespace standin {
namespace {

constexpr Body kSmallSteel{1700, 9000, 14, 130, 0.45, 0.3};  // catches, pins
constexpr Body kSteel{700, 7000, 20, 75, 0.55, 0.4};         // bolts, receivers
constexpr Body kPolymer{320, 3400, 14, 120, 0.5, 0.7};       // magazines, grips
constexpr Body kTube{480, 5200, 18, 55, 0.6, 0.5};           // a shotgun's magazine

// One recipe's workspace. The seeds are constants, so a recipe draws the same numbers on each run;
// give a new recipe a seed of its own, or it starts on the same noise as another.
struct Hands {
    Rng rng;
    Signal s;
    Hands(uint64_t seed, double seconds) : rng(seed), s(samples(seconds)) {}

    // A hard contact: the click of the surfaces, and what they ring like.
    void hit(double at, double gain, const Body& body, double click = 0.6) {
        // The ring below gets a fixed half of gain, so click alone decides how dry the contact is:
        // with gain 0.8 and click 0.4 the noise gets 0.32 and the ring 0.4.
        mix(s, shaped(high_pass(noise(rng, 0.012), 1800), 0.0002, 520), at, gain * click);
        strike(s, rng, at, gain * 0.5, body);
    }
    // Metal or plastic sliding along: rough noise that swells with the speed.
    void slide(double at, double seconds, double gain, double hz) {
        // rub and grain must be equally long, as the loop reads both at the same index.
        Signal rub = band_pass(noise(rng, seconds), hz, 0.8);
        Signal grain = low_pass(noise(rng, seconds), 130);
        // Slow noise steers the loudness of the fast noise, which makes it catch and let go like a
        // rough surface. The 0.5 keeps some rub where grain crosses zero.
        for (size_t i = 0; i < rub.size(); ++i) rub[i] *= 0.5f + 3.5f * std::fabs(grain[i]);
        // The rise takes 55 percent of the time and the fall the last 20, so a slide of 0.1 s is
        // at its fullest from 0.055 to 0.08 s.
        mix(s, swelled(std::move(rub), seconds * 0.55, seconds * 0.2), at, gain);
    }
    void palm(double at, double gain) {  // the hand that pushes
        // Dull noise gives the skin, and the thump that starts with it gives the weight of the
        // arm.
        mix(s, shaped(low_pass(noise(rng, 0.07), 420), 0.002, 75), at, gain * 2.2);
        thump(s, at, 210, 120, 50, gain * 0.5, 55);
    }
    // Comes last in a recipe: what is mixed into s afterwards is not in the bytes returned. The
    // room takes its seed from the same Rng, so it too depends on the calls before.
    Bytes done(double seconds, double level = -17) {
        Place room{rng.next(), 0.22, 3600, 0.004, 0.03, 6, 0.035};
        return write_wav(finished(in_place(s, room, seconds), seconds, level, 0.3));
    }
};

Bytes magazine_out() {
    Hands h(501, 0.3);
    h.hit(0.002, 0.8, kSmallSteel);  // the catch
    // Runs until 0.121 s, so the hit at 0.118 falls into its fading end and no gap opens between
    // scrape and knock.
    h.slide(0.016, 0.105, 0.55, 2300);
    h.hit(0.118, 0.55, kPolymer, 0.4);
    h.palm(0.12, 0.22);
    return h.done(0.3);
}

Bytes magazine_in() {
    Hands h(502, 0.3);
    h.hit(0.002, 0.35, kPolymer, 0.5);  // finds the well
    // Ends at 0.097 s. Palm, body and catch follow at 0.098, 0.1 and 0.106, close enough to be
    // heard as one push with a snap at its end.
    h.slide(0.012, 0.085, 0.5, 1900);
    h.palm(0.098, 0.5);
    h.hit(0.1, 0.9, kPolymer);
    h.hit(0.106, 1, kSteel, 0.8);  // the catch snaps in
    return h.done(0.3, -15);
}

Bytes dry_click() {
    Hands h(503, 0.12);
    h.hit(0.001, 1, kSmallSteel, 0.8);
    h.hit(0.007, 0.35, kSteel, 0.2);
    // Asks for 0.14 s although the buffer was made for 0.12, which gives the room 20 ms beyond the
    // drawn contacts.
    return h.done(0.14, -21);
}

Bytes bolt() {
    Hands h(504, 0.4);
    h.hit(0.002, 0.4, kSmallSteel);
    // A slide's start plus its length gives the time of the hit that stops it: 0.008 + 0.10 is
    // 0.108 here, and 0.19 + 0.062 is 0.252 on the way back. Move one and the other has to follow.
    h.slide(0.008, 0.10, 0.6, 3000);
    h.hit(0.108, 0.75, kSteel);  // at the rear
    h.slide(0.19, 0.062, 0.75, 3400);
    h.hit(0.252, 1, kSteel, 0.9);  // locked
    h.hit(0.26, 0.4, kSmallSteel);
    return h.done(0.4, -15);
}

Bytes round_in() {
    Hands h(505, 0.2);
    // Over at 0.056 s, just as the brass strikes.
    h.slide(0.001, 0.055, 0.45, 4200);
    h.hit(0.056, 1, {2100, 9500, 14, 85, 0.4, 0.25}, 0.6);  // brass
    h.hit(0.064, 0.5, kPolymer, 0.3);
    return h.done(0.2, -18);
}

Bytes shell_in() {
    Hands h(506, 0.25);
    h.hit(0.002, 0.3, kPolymer, 0.4);
    h.slide(0.014, 0.085, 0.6, 1500);
    h.palm(0.1, 0.3);
    h.hit(0.103, 0.9, kTube, 0.6);
    h.hit(0.125, 0.4, kSmallSteel, 0.6);  // the stop falls behind it
    return h.done(0.25, -16);
}

Bytes pump() {
    Hands h(507, 0.45);
    h.hit(0.002, 0.35, kSteel, 0.5);
    // Back until 0.095 s, then forward from 0.205 to 0.283, each stroke stopped 1 ms later by the
    // tube. The pause between them is the hand turning round.
    h.slide(0.01, 0.085, 0.9, 1700);
    h.hit(0.096, 0.95, kTube, 0.8);
    h.palm(0.096, 0.35);
    h.slide(0.205, 0.078, 0.95, 2000);
    h.hit(0.284, 1, kTube, 0.9);
    h.hit(0.289, 0.7, kSteel, 0.6);
    h.palm(0.284, 0.45);
    return h.done(0.45, -14);
}

// --- cloth, bags and what is taken up
// Cloth speaks in short bursts, one for each fold that gives way.
void rustle(Hands& h, double at, double seconds, double gain, double hz) {
    // A step is at least 0.7 times the shortest fold, 14 ms, so the loop ends. The last fold may
    // begin just before seconds and run past it by up to 0.08 s; leave that much room in the
    // buffer.
    for (double t = 0; t < seconds;) {
        const double length = h.rng.real(0.02, 0.08), share = t / seconds;
        // The curve over share is 0.35 at the start, 1 in the middle and 0.35 again at the end, so
        // the cloth moves most halfway through. The random factor keeps neighbouring folds
        // unequal.
        const double level = h.rng.real(0.25, 1) * (0.35 + 2.6 * share * (1 - share));
        const double pitch = hz * h.rng.real(0.6, 1.7);
        Signal fold = band_pass(noise(h.rng, length), pitch, 0.6);
        const Signal grain = low_pass(noise(h.rng, length), 240);
        for (size_t i = 0; i < fold.size(); ++i) fold[i] *= 0.3f + 4 * std::fabs(grain[i]);
        // Rise and fall together take at most 0.95 of the fold, so they do not run into each
        // other.
        mix(h.s, swelled(std::move(fold), length * h.rng.real(0.15, 0.5), length * 0.45), at + t,
            1.6 * gain * level);
        // Below 1 the factor lets the next fold start before this one is over; the added pause, up
        // to 50 ms, breaks the row up.
        t += length * h.rng.real(0.7, 1.2) + h.rng.real(0, 0.05);
    }
}

// Air through a throat: three resonances, wider open when it goes in.
void breath(Hands& h, double at, double seconds, double gain, bool in) {
    // One stretch of air feeds all the filters, so the resonances move together as one throat and
    // not as three separate noises.
    const Signal air = noise(h.rng, seconds);
    Signal s(air.size());
    const double open = in ? 1.18 : 1;
    // Breathing in lifts the resonances by 18 percent, 500 Hz to 590, and favours the top one;
    // breathing out favours the lowest and sounds darker.
    mix(s, band_pass(air, 500 * open, 3.5), 0, in ? 0.7 : 1.3), mix(s, band_pass(air, 1500 * open, 5), 0, 1),
        mix(s, band_pass(air, 2500 * open, 6), 0, in ? 0.9 : 0.45);
    mix(s, high_pass(air, 5000), 0, 0.04);
    const Signal flutter = low_pass(noise(h.rng, seconds), 14);
    for (size_t i = 0; i < s.size(); ++i) s[i] *= 1 + 3 * flutter[i];
    // In swells slowly and stops soon, out starts at once and dies away over three quarters of its
    // time.
    mix(h.s, swelled(std::move(s), seconds * (in ? 0.65 : 0.15), seconds * (in ? 0.2 : 0.75)), at, gain);
}

// Zips, tape, hook and loop: a row of tiny clicks that runs faster and slower.
void rip(Hands& h, double at, double seconds, double gain, double clicks, double hz) {
    for (double t = 0; t < seconds;) {
        // Speed starts at 0.6 of clicks, peaks near 1.37 at four fifths of the way and ends at
        // 1.32. With 150 clicks that is 90 a second, then about 205, then 198.
        double share = t / seconds, speed = clicks * (0.6 + 1.2 * share * (1.6 - share));
        double tone = hz * h.rng.real(0.7, 1.5);
        Signal click = shaped(band_pass(noise(h.rng, 0.006), tone, 0.9), 0.0001, 700);
        mix(h.s, click, at + t, 0.45 * gain * h.rng.real(0.5, 1));
        // A click lasts 6 ms, so at a few hundred a second they overlap and melt into a tear,
        // while a slower row stays a zip.
        t += h.rng.real(0.6, 1.4) / speed;
    }
}

Bytes medical_kit() {
    Hands h(511, 5);
    rip(h, 0.03, 0.42, 0.9, 150, 3600);  // the bag's zip
    rustle(h, 0.45, 1.0, 0.5, 1500);
    h.hit(0.95, 0.22, kPolymer, 0.4);
    rip(h, 1.55, 0.24, 0.8, 420, 5200);  // a wrapper tears
    rustle(h, 1.75, 0.5, 0.35, 3800);
    for (int turn = 0; turn < 4; ++turn) {  // the bandage goes round and is pulled tight
        rustle(h, 2.3 + turn * 0.42, 0.22, 0.42, 2100);
        // Begins 0.22 s after its rustle, when the cloth has gone round, and gets louder from 0.3
        // to 0.48 over the four turns.
        h.slide(2.52 + turn * 0.42, 0.09, 0.3 + 0.06 * turn, 1300);
    }
    rip(h, 4.05, 0.4, 1, 330, 2600);  // tape off its roll
    h.palm(4.58, 0.4);
    h.palm(4.75, 0.3);
    return h.done(5, -19);
}

Bytes armour_plate() {
    Hands h(512, 1.2);
    rip(h, 0.01, 0.2, 0.7, 500, 3000);  // the pocket opens
    rustle(h, 0.2, 0.36, 0.6, 1100);
    // Scrapes from 0.3 to 0.6 s, where the plate hits the bottom and the palm lands with it.
    h.slide(0.3, 0.3, 0.5, 900);
    h.hit(0.6, 0.7, {260, 2600, 14, 70, 0.6, 0.7}, 0.4);
    h.palm(0.6, 0.7);
    h.palm(0.86, 0.6);  // patted shut
    rustle(h, 0.86, 0.25, 0.3, 1700);
    return h.done(1.2, -16);
}

Bytes gun_taken(double size, uint64_t seed) {  // 0 a pistol, 1 a long gun
    Hands h(seed, 0.3 + 0.2 * size);
    rustle(h, 0, 0.16 + 0.1 * size, 0.35, 1700);
    h.palm(0.02, 0.35 + 0.25 * size);
    // A longer gun rings lower and longer: the first value falls from 900 for a pistol to 675 at
    // size 0.5 and 450 at size 1, the fourth from 70 to 45.
    h.hit(0.03, 0.8, {900 - 450 * size, 6500, 18, 70 - 25 * size, 0.55, 0.45});
    h.hit(0.11 + 0.07 * size, 0.55, kSmallSteel);
    // Leaves out the pistol; sizes 0.5 and 1 get this third contact at 0.205 and 0.25 s.
    if (size > 0.4) h.hit(0.16 + 0.09 * size, 0.4, kPolymer, 0.3);
    return h.done(0.3 + 0.2 * size, -15);
}

Bytes pills() {
    Hands h(521, 2.5);
    // patter takes a start and an end, so both move with shake: 0.02 to 0.12 s, then 0.15 to 0.25,
    // with 30 ms of quiet between.
    for (int shake = 0; shake < 5; ++shake)
        patter(h.s, h.rng, 0.02 + shake * 0.13, 0.12 + shake * 0.13, {9, 1500, 4800, 0.5, 190});
    h.hit(0.82, 0.6, kPolymer, 0.5);  // the lid
    patter(h.s, h.rng, 0.98, 1.16, {4, 1300, 3600, 0.35, 160});
    rustle(h, 1.2, 0.3, 0.25, 1500);
    for (double at : {1.72, 1.98}) {  // swallowing
        thump(h.s, at, 240, 120, 26, 0.34, 26);
        mix(h.s, swelled(band_pass(noise(h.rng, 0.12), 520, 1.2), 0.03, 0.07), at, 0.7);
    }
    return h.done(2.5, -19);
}

Bytes syringe() {
    Hands h(522, 6);
    rustle(h, 0.02, 0.4, 0.4, 1800);
    h.hit(0.62, 0.5, kPolymer, 0.5);                                           // the cap comes off
    h.hit(0.86, 0.25, kSmallSteel, 0.3), h.hit(1.06, 0.22, kSmallSteel, 0.3);  // flicked twice
    rustle(h, 1.5, 0.5, 0.3, 1200);
    h.palm(2.2, 0.4);
    h.slide(2.3, 0.9, 0.22, 2900);  // pressed in
    h.hit(3.22, 0.25, kPolymer, 0.3);
    // Each breath in ends before its breath out begins, 4.0 against 4.08 s and 5.3 against 5.34.
    // The second pair is weaker, and its end at 5.94 still fits into the 6 s.
    breath(h, 3.55, 0.45, 0.55, true), breath(h, 4.08, 0.7, 0.75, false);
    breath(h, 4.95, 0.35, 0.4, true), breath(h, 5.34, 0.6, 0.5, false);
    return h.done(6, -20);
}

// heavy strengthens the palm and delays the second contact: 0.06 s at 0, 0.088 s at 0.7.
Bytes taken(const Body& body, double heavy, double seconds, uint64_t seed) {
    Hands h(seed, seconds);
    rustle(h, 0, seconds * 0.5, 0.3, 1800);
    h.palm(0.01, 0.25 + heavy * 0.3);
    h.hit(0.015, 0.8, body);
    h.hit(0.06 + 0.04 * heavy, 0.5, body, 0.4);
    return h.done(seconds, -16);
}

// A lid on stiff hinges; what is precious rings.
Bytes chest(bool golden) {
    double seconds = golden ? 1.5 : 0.7;
    Hands h(golden ? 532 : 531, seconds);
    h.hit(0.002, 0.8, kSteel);
    h.hit(0.06, 0.5, kSmallSteel);
    h.slide(0.1, 0.26, 0.4, golden ? 1300 : 950);
    h.hit(0.37, 0.7, {170, 2200, 16, 30, 0.55, 0.5}, 0.4);
    h.palm(0.37, 0.5);
    if (golden) {
        double late = 0.34;
        // Five notes climb 35 ms apart from 0.34 s, so the first sounds just before the lid stops
        // at 0.37. The quieter partner lies a little above the octave, 1175.8 Hz over 587, which
        // makes it shimmer.
        for (double hz : {587.0, 740.0, 880.0, 1175.0, 1480.0}) {
            ring(h.s, late, hz, 0.2, 3.4), ring(h.s, late, hz * 2.003, 0.08, 5);
            late += 0.035;
        }
    }
    return h.done(seconds, -15);
}

// The recipes with parameters are wrapped in lambdas without captures, so that every Asset gets a
// callable that needs no arguments.
const Asset pill("assets/sounds/curas/pilula.wav", pills);
const Asset needle("assets/sounds/curas/seringa.wav", syringe);
const Asset ammunition("assets/sounds/eventos/pegar_municao.wav", [] {
    return taken({2100, 9500, 18, 70, 0.4, 0.25}, 0.3, 0.3, 541);
});
const Asset grenade("assets/sounds/eventos/pegar_granada.wav", [] { return taken(kSteel, 0.7, 0.35, 542); });
const Asset attachment("assets/sounds/eventos/pegar_acessorio.wav",
                       [] { return taken(kSmallSteel, 0, 0.25, 543); });
const Asset opened("assets/sounds/eventos/bau_abrir.wav", [] { return chest(false); });
const Asset golden("assets/sounds/eventos/bau_premium.wav", [] { return chest(true); });
const Asset kit("assets/sounds/curas/kit.wav", medical_kit);
const Asset plate("assets/sounds/eventos/colete_placa.wav", armour_plate);
const Asset small_gun("assets/sounds/eventos/pegar_arma_p.wav", [] { return gun_taken(0, 513); });
const Asset middle_gun("assets/sounds/eventos/pegar_arma_m.wav", [] { return gun_taken(0.5, 514); });
const Asset large_gun("assets/sounds/eventos/pegar_arma_g.wav", [] { return gun_taken(1, 515); });
const Asset out("assets/sounds/recarga/pente_sai.wav", magazine_out);
const Asset in("assets/sounds/recarga/pente_entra.wav", magazine_in);
const Asset dry("assets/sounds/recarga/seco.wav", dry_click);
const Asset back("assets/sounds/recarga/bomba.wav", bolt);
const Asset cartridge("assets/sounds/recarga/cartucho.wav", round_in);
const Asset shell("assets/sounds/recarga/shotgun_cartucho.wav", shell_in);
const Asset slide("assets/sounds/recarga/shotgun_bomba.wav", pump);

}  // namespace
}  // namespace standin
