/*
 * Follows the music through its two players, the main track and the tension layer above it, while
 * game time runs on. Volumes at chosen moments show the fades, and voice numbers show whether a
 * track went on or began anew.
 */
#include "game/core/sound/music.h"

#include "engine/scene/graphics.h"
#include "game/core/career/progress.h"
#include "game/core/settings.h"
#include "tests/game/core/sound/recordings.h"

namespace game {
namespace {

class MusicTest : public RecordingsTest {
protected:
    MusicTest() {
        record({"musica/menu", "musica/tensao", "musica/derrota"}, 8);
        // Shorter than the other recordings, so its length tells which track is playing.
        record({"musica/vitoria"}, 6);
        Graphics::set_has_display(true);
        auto players = game->root().add<GameSettings>().find_all<SoundPlayer>();
        // The main player is found first and the tension layer second; both belong to the game.
        main = players.at(0), layer = players.at(1);
    }
    ~MusicTest() override { Graphics::set_has_display(false); }

    // Set up before the constructor's body and ended before CoreTest resets the game, so it spans
    // the whole test.
    Game::Use use{*game};
    SoundPlayer *main, *layer;
};

TEST_F(MusicTest, TheMenuTrackPlaysOnUntilTheMenuIsLeft) {
    Music::menu();
    EXPECT_EQ(main->volume_db, -30);
    game->paused = true;  // music goes on
    game->run(1.3);
    EXPECT_EQ(main->volume_db, 0);
    auto number = main->voices().at(0).number;
    Music::menu();
    // Longer than the 8 seconds of the recording, so the same voice must have looped.
    game->run(10);
    EXPECT_EQ(main->voices().at(0).number, number);

    Music::stop();
    game->run(1);
    EXPECT_LT(main->volume_db, -20);
    // The fade is still running, so the voice turns back up instead of starting again.
    Music::menu();  // called back on its way out
    game->run(4);
    EXPECT_EQ(main->volume_db, 0);
    EXPECT_EQ(main->voices().at(0).number, number);

    Music::stop();
    game->run(2.6);
    EXPECT_FALSE(main->playing());
}

TEST_F(MusicTest, TensionSwellsAndEndsWithTheMatch) {
    // Asked for at every frame, yet it must not start a second voice.
    for (int i = 0; i < 200; ++i) Music::tension(true), frame();
    EXPECT_EQ(layer->volume_db, Music::TENSION_DB);
    EXPECT_EQ(layer->voices().size(), 1u);
    Music::tension(false);
    game->run(2);
    Music::tension(true);  // before it was gone
    game->run(5);
    EXPECT_EQ(layer->volume_db, Music::TENSION_DB);
    EXPECT_TRUE(layer->playing());

    // The end of a match cuts the layer at once and puts the 6-second victory track on the main
    // player.
    Progress::on_match_end("tdm", true);
    EXPECT_FALSE(layer->playing());
    EXPECT_EQ(main->sound->seconds(), 6);
    game->run(1.3);
    EXPECT_EQ(main->volume_db, -2);
    // 6.3 seconds have now passed, so the track has ended and did not loop.
    game->run(5);
    EXPECT_FALSE(main->playing());
}

TEST_F(MusicTest, VolumeAndSilence) {
    GameSettings::set_value("music_volume", 0.0);
    EXPECT_EQ(Hearing::of_current().bus("Musica").volume_db, -80);
    // Without a display none of the three calls below may start a sound.
    Graphics::set_has_display(false);
    Music::menu();
    Music::tension(true);
    Music::finish(true);
    EXPECT_FALSE(main->playing() || layer->playing());
}

}  // namespace
}  // namespace game
