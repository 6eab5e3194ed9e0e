// What the HUD shows in any match, whatever panels its mode has.
#include "game/core/sound/sfx.h"
#include "game/hud/hud.h"
#include "game/hud/match_intro.h"
#include "game/shared/events.h"
#include "game/shared/screens.h"
#include "tests/game/player/player_test.h"

namespace game {
namespace {

struct Match : Mode {
    std::string intro_line() const override { return "21 jogadores"; }
};

struct HudMoments : PlayerTest {
    Match match;
    // Built before the constructor body runs, so the Hud exists before the match is made current.
    Hud& hud = game.root().add<Layer>(1).add<Hud>(place());

    HudMoments() {
        match.make_current();
        match.match_time = 2;
    }
    // Paints the HUD into a list of its own and returns the vertex count, which shows whether
    // anything was drawn, or more than before.
    size_t painted() {
        Strokes strokes;
        Painter p(strokes);
        hud.paint(p);
        return strokes.vertices.size();
    }
};

TEST_F(HudMoments, TheOpeningBannerWaitsForTheShopThatOpensByItself) {
    OpenScreen shop{Screen::shop};
    shop.open();
    steps(30);
    EXPECT_FALSE(hud.find<MatchIntro>());
    shop.close();
    steps(2);
    EXPECT_TRUE(hud.find<MatchIntro>());
    hud.kill_mark(false, "AK-47");  // whose medal needs the place
    steps(2);
    EXPECT_FALSE(hud.find<MatchIntro>());
}

TEST_F(HudMoments, AnArmourThatThePlayerBreaksIsSeenInEveryMode) {
    Player& other = world.add<Player>();
    steps(2);
    const size_t before = painted();
    // No step runs between the two counts, so the extra vertices come from this event.
    Events::current().armor_broken({.victim = other, .by = player});
    EXPECT_GT(painted(), before);
}

TEST_F(HudMoments, TheHeartBeatsNoLongerOnceTheMatchIsOver) {
    // True while any sound player is playing the heartbeat.
    auto beats = [] {
        return std::ranges::any_of(Hearing::of_current().players(), [](const SoundPlayer* it) {
            return it->playing() && it->sound == Sfx::heartbeat();
        });
    };
    player->health = 10;
    steps(2);
    EXPECT_TRUE(beats());
    // Health stays at 10, so only the end of the match can silence the heart.
    match.state = Mode::State::ENDED;
    steps(2);
    EXPECT_FALSE(beats());
}

TEST_F(HudMoments, NoTextShinesThroughTheBackpack) {
    steps(2);
    // Proves that there is something to hide; without it the zero below could come from an empty
    // HUD.
    EXPECT_GT(painted(), 0u);
    OpenScreen bag{Screen::bag};
    bag.open();
    // Even a fresh kill mark must stay unpainted while the bag is open.
    hud.kill_mark(false, "Granada");
    EXPECT_EQ(painted(), 0u);
}

}  // namespace
}  // namespace game
