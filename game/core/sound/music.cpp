/*
 * Plays music on two channels, one for the menu and the closing pieces, one for the tension layer
 * that can sound over it. The static calls find the object through the game's state, where ready()
 * enters it, and do nothing before that. Volume moves by tweens, which may end in a stop.
 */
#include "game/core/sound/music.h"

#include <fmt/format.h>

#include "engine/scene/graphics.h"
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"

namespace game {
namespace {

constexpr std::string_view kBus = "Musica";
constexpr float kSilent = -60;  // [dB]

struct MusicState {
    Ref<Music> instance;
};
Music* instance() { return Game::current().state<MusicState>().instance.get(); }

}  // namespace

void Music::Channel::start(std::string_view name, bool loops, float volume_db) {
    // Must come first: a fade still running would go on moving the volume, or stop the new track
    // at its end.
    silence();
    track = name;
    player->sound = Sfx::stream(fmt::format("musica/{}", name));
    if (player->sound && loops) looped(player->sound);
    player->volume_db = volume_db;
    player->play();
}

void Music::Channel::fade_to(float volume_db, float seconds, bool then_stop) {
    fade.stop();
    ending = then_stop;
    Tween tween(*player);
    tween.to<float>(
        seconds, Curve::linear, volume_db, [p = player] { return p->volume_db; },
        [p = player](float db) { p->volume_db = db; });
    if (then_stop) tween.then([this] { silence(); });
    fade = tween.running();
}

void Music::Channel::silence() {
    fade.stop();
    ending = false;
    player->stop();
}

void Music::ready() {
    for (Channel* channel : {&main_, &tension_}) {
        channel->player = &add<SoundPlayer>();
        channel->player->bus = kBus;
    }
    tension_.player->volume_db = kSilent;
    game().state<MusicState>().instance = this;
}

Music* Music::heard() { return Graphics::has_display() ? instance() : nullptr; }

void Music::play(std::string_view name, bool loops, float volume_db) {
    // Begins 30 dB lower and rises in 1.2 s; a piece at -2 starts from -32.
    main_.start(name, loops, volume_db - 30);
    main_.fade_to(volume_db, 1.2f);
}

void Music::end_tension() {
    // Without this reset the next tension(true) would count as no change and stay silent.
    tense_ = false;
    tension_.silence();
}

void Music::set_volume(float level) { Hearing::of_current().bus(kBus).volume_db = to_db(level); }

void Music::menu() {
    Music* music = heard();
    if (!music) return;
    music->end_tension();
    Channel& main = music->main_;
    if (main.track != "menu" || !main.player->playing()) return music->play("menu", true, 0);
    // Fades back up from the present volume instead of starting the track again; the new fade also
    // cancels the stop.
    if (main.ending) main.fade_to(0, 1.2f);  // called back on its way out
}

void Music::stop() {
    Music* music = instance();
    if (!music) return;
    music->end_tension();
    // A fade already ending in a stop is left alone, so repeated calls do not prolong it.
    if (music->main_.player->playing() && !music->main_.ending) music->main_.fade_to(kSilent, FADE, true);
}

void Music::tension(bool on) {
    Music* music = heard();
    // Only a change gets past here; otherwise a call in every frame would restart the fade each
    // time.
    if (!music || music->tense_ == on) return;
    music->tense_ = on;
    Channel& layer = music->tension_;
    if (!on) return layer.fade_to(kSilent, FADE * 1.6f, true);
    // A layer that is still fading out plays on and rises from where it is; only a stopped one
    // starts anew at -50 dB.
    if (!layer.player->playing()) layer.start("tensao", true, -50);
    layer.fade_to(TENSION_DB, FADE);
}

void Music::finish(bool won) {
    Music* music = heard();
    if (!music) return;
    music->end_tension();
    music->play(won ? "vitoria" : "derrota", false, -2);
}

}  // namespace game
