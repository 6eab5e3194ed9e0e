/*
 * Checks the HUD's small calculations and texts: scale, money, medal wording, key names, hit
 * marker and heartbeat strength. Most cases call a function directly with plain values; the key
 * names need a game with its input set up.
 */
#include "game/hud/hud.h"

#include <gtest/gtest.h>

#include "engine/tree/game.h"
#include "game/core/accents.h"
#include "game/core/input_setup.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

TEST(Hud, GrowsWithTheScreenWithinLimits) {
    // The scale is the height divided by 900, kept within 0.6 and 2.5: 1080 gives 1.2, while 400
    // would give 0.44 and is raised to 0.6.
    struct {
        float height, scale;
    } cases[] = {{400, 0.6f}, {540, 0.6f}, {900, 1}, {1080, 1.2f}, {2160, 2.4f}, {4000, 2.5f}};
    for (auto it : cases) EXPECT_FLOAT_EQ(HudPaint::scale(it.height), it.scale);
}

TEST(Hud, MoneyIsGroupedInThrees) {
    EXPECT_EQ(Hud::money_str(0), "$ 0");
    EXPECT_EQ(Hud::money_str(999), "$ 999");
    EXPECT_EQ(Hud::money_str(1000000), "$ 1.000.000");
    // The sign is dropped.
    EXPECT_EQ(Hud::money_str(-2500), "$ 2.500");
}

TEST(Hud, MedalsNameTheKindAloneAndTheStreakFromTwoOn) {
    EXPECT_EQ(KillMedal::kind_of("Faca", true), MedalKind::faca);
    KillMedal medal{0, MedalKind::faca, 1, "Ana", true, "Faca", -1};
    EXPECT_EQ(medal.title(), "FACADA");
    EXPECT_EQ(medal.subtitle(), "Ana  -  Faca");
    // With a streak the title names the streak, and only then does the subtitle mention the head.
    medal.streak = 7;
    EXPECT_EQ(medal.title(), "MASSACRE!");
    EXPECT_EQ(medal.subtitle(), "NA CABECA  -  Ana  -  Faca");
    // An empty victim leaves no stray separator, and the distance is rounded, 48.6 to 49. The -1
    // before showed none.
    medal.victim.clear();
    medal.dist = 48.6f;
    EXPECT_EQ(medal.subtitle(), "NA CABECA  -  Faca  -  49 m");
}

using HudKeys = CoreTest;
TEST_F(HudKeys, TextsNameTheKeysThatThePlayerHasBound) {
    game->root().add<GameInputSounds>();
    // After the bar stands the action whose key is shown. Nothing here rebinds lean_left, so Q
    // stays.
    const std::string_view text = "{Espaco|jump} - pular | [{SHIFT|sprint}] {Q|lean_left}";
    EXPECT_EQ(Accents::fix(text), "Espaço - pular | [SHIFT] Q");
    GameInputSounds::set_bind("sprint", {Binding::Kind::key, 'F'});  // F also stands for a hint
    GameInputSounds::set_bind("jump", {Binding::Kind::key, 'K'});
    EXPECT_EQ(Accents::fix(text), "K - pular | [F] Q");
}

TEST(Hud, AKillsMarkIsNotReplacedByAPlainHit) {
    Game game;
    auto& feedback = game.root().add<CombatFeedback>();
    feedback.hit(false, true);
    EXPECT_FLOAT_EQ(feedback.marker.left, 0.15f);
    feedback.hit(true, false);
    // The later plain hit changes neither the kill flag nor the longer time of 0.25.
    feedback.hit(false, true);
    EXPECT_TRUE(feedback.marker.kill);
    EXPECT_FLOAT_EQ(feedback.marker.left, 0.25f);
}

TEST(Hud, TheHeartBeatsFasterTheLessIsLeft) {
    struct {
        float health, k;
    } cases[] = {{100, 0}, {35, 0}, {34.9f, 0.05f}, {20, 0.5f}, {5, 1}, {1, 1}};
    for (auto it : cases) {
        VitalsView vitals;
        vitals.health = it.health;
        EXPECT_FLOAT_EQ(CombatFeedback::low_health_k(vitals), it.k);
        vitals.alive = false;
        EXPECT_EQ(CombatFeedback::low_health_k(vitals), 0);
    }
}

}  // namespace
}  // namespace game
