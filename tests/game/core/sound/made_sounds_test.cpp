
/*
 * Makes the game's computed sounds and checks their length, rate, loudness and ends. The table is
 * built while the local game is in use, between two looks at the state of its fx_rng, which must
 * not move. The loop then measures the samples of each sound.
 */
#include <gtest/gtest.h>

#include "engine/tree/game.h"
#include "game/core/sound/combat_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/core/sound/zona_sons.h"

namespace game {
namespace {

TEST(MadeSounds, HaveTheirShapeWithoutClicksOrClipping) {
    Game game;
    Game::Use use(game);
    // Read before the table below is built, since building it is what could draw random numbers.
    uint64_t luck = game.fx_rng.state();
    struct Case {
        const char* name;
        SoundPtr sound;
        // At 22050 a second, 1323 samples last 0.06 seconds; the crack has twice the rate, so its
        // 7938 last 0.18.
        size_t samples;
        bool loops;
    };
    const Case cases[] = {
        {"tick", CombatSounds::tick_sound(), 1323, false},
        {"boom", CombatSounds::boom_sound(), 33075, false},
        {"mark", CombatSounds::killmark_sound(false), 13230, false},
        {"mark, head", CombatSounds::killmark_sound(true), 13230, false},
        {"crack", Sfx::crack(), 7938, false},
        {"ear_ring", Sfx::ear_ring(), 66150, false},
        {"heartbeat", Sfx::heartbeat(), 22050, true},
        {"engine, carga", Sfx::engine("carga"), 88200, true},
        {"engine, drop", Sfx::engine("drop"), 88200, true},
        {"chute_flutter", Sfx::chute_flutter(), 66150, true},
        {"chute_open", Sfx::chute_open(), 19845, false},
        {"splash", Sfx::splash(), 12127, false},
        {"choque", zona_sons::choque(), 7056, false},
        {"respiracao", zona_sons::respiracao(), 70560, true},
    };
    EXPECT_EQ(game.fx_rng.state(), luck);  // who hears what changes nobody's aim
    // Places 7 and 8 are the two engines, so new rows belong after them. Another kind is another
    // sound, but asking again gives the same one.
    EXPECT_NE(cases[7].sound, cases[8].sound);
    EXPECT_EQ(Sfx::engine("carga"), cases[7].sound);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const auto& s = c.sound->samples;
        ASSERT_EQ(s.size(), c.samples);
        EXPECT_EQ(c.sound->rate, std::string(c.name) == "crack" ? 44100 : 22050);
        EXPECT_EQ(c.sound->loop, c.loops);
        int largest = 0, step = 0;
        for (size_t i = 1; i < s.size(); ++i) {
            largest = std::max(largest, std::abs(int(s[i])));
            step = std::max(step, std::abs(s[i] - s[i - 1]));
        }
        EXPECT_GT(largest, 3000);
        // A loop jumps from its last sample to its first, and that jump may be no larger than the
        // largest step inside, or it would click. A sound played once has to end at zero.
        if (c.loops)
            EXPECT_LE(std::abs(s.front() - s.back()), step);
        else
            EXPECT_EQ(s.back(), 0);
    }
}

}  // namespace
}  // namespace game
