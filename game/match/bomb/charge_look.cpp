/*
 * Builds the charge as a model with a light, drives its blinking and beeping, and stages the
 * explosion. show() replaces the model, tick() runs light and sound from one countdown, and hide()
 * takes the model away. blast() uses none of that state and cleans up after itself.
 */
#include "game/match/bomb/charge_look.h"

#include "engine/tree/timing.h"
#include "game/content/assets.h"
#include "game/core/sound/combat_sounds.h"
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bomb_rules.h"

namespace game {
namespace {

constexpr float kArmed = 1.5f, kLying = 0.6f;  // energy of its light

SoundPtr beep() {
    return made_sound("c4", [] {
        // The factor falls from 1 to 0 over the length of the sample, so the tone ends in silence
        // and not with a click.
        return one_shot(samples_of(0.06, 20000, [](double t) { return wave(1800, t) * (1 - t / 0.06); }));
    });
}

void add_fireball(Placed& holder) {
    constexpr float kGrow = 0.6f, kFade = 1.2f;  // [s]
    // Mesh and material are made at the first explosion and shared by later ones; the changing
    // colour goes into the parameters of the single ball.
    static const MeshPtr sphere = make_mesh(sphere_surface(1));
    static const MaterialPtr fire = [] {
        auto made = std::make_shared<Material>();
        made->blend = Blend::additive;
        made->unshaded = true;
        return made;
    }();
    MeshObject& ball = holder.add<MeshObject>(sphere);
    ball.change().material = fire;
    ball.change().shadow = Shadow::off;
    Tween(ball)
        .run(kGrow, Curve::quad_out, [&ball](float t) { ball.set_scale(lerp(0.5f, 12, t)); })
        .with()
        .run(kFade, Curve::linear, [&ball](float t) {
            const Color now = lerp(Color{1, 0.7f, 0.3f, 0.95f}, Color{0.8f, 0.25f, 0.08f, 0}, t);
            ball.change().params["albedo_color"] = now.rgba();
        });
}

}  // namespace

void ChargeLook::show(Object& match, Vec3 at, bool armed) {
    // Keeps it to one model when a lying charge becomes an armed one.
    hide();
    Placed& model = match.add<Placed>();
    model.name = "C4";
    model.set_position(at);
    Placed& box = model.add(Assets::instance("r_c4"));
    box.set_scale(1.25f * box.scale());
    // Lifts the box by its lowest point, so that its bottom and not its origin rests on `at`.
    box.set_position({0, -Assets::bounds(box).min.y, 0});
    PointLight& led = model.add<PointLight>();
    led.name = "Led";
    led.color = {1, 0.1f, 0.05f};
    led.energy = armed ? kArmed : kLying;
    led.range = 2.5f;
    led.set_position({0, 0.3f, 0});
    model_ = &model;
    led_ = &led;
    // The first tick then beeps at once.
    to_beep_ = 0;
}

// led_ may be left as it is, since tick() stops at the empty model_ before using it. The beeper
// hangs on the match and not on the model, so it outlives this and serves the next charge.
void ChargeLook::hide() {
    if (model_) model_->free();
    model_ = {};
}

void ChargeLook::tick(Object& match, float left, float dt) {
    if (!model_) return;
    // From 1 s between beeps with the full time left, over 0.56 s at half of it, down to 0.12 s at
    // the end.
    const float every = 0.12f + 0.88f * clamp01(left / BombRules::BOMB_TIME);
    to_beep_ -= dt;
    // Bright for the first 40 percent of the interval after a beep, so the blinking quickens along
    // with the sound.
    led_->energy = to_beep_ > 0.6f * every ? 3 : 0.3f;
    if (to_beep_ > 0) return;
    // Set anew and not added up: a long step gives one beep, not a burst to catch up.
    to_beep_ = every;
    if (!beeper_) {
        beeper_ = &match.add<SoundPlayer3D>();
        beeper_->sound = beep();
        beeper_->reference_distance = 12, beeper_->largest_distance = 90;
        beeper_->pitch = 1.6f;
    }
    beeper_->set_position(model_->position());
    beeper_->play();
}

void ChargeLook::blast(Object& match, Vec3 at) {
    Placed& holder = match.add<Placed>();
    holder.set_position(at);
    // Light, fireball and sound are children of the holder and go with it, so its 4 s must outlast
    // the 1.2 s fades.
    after(holder, 4, [&holder] { holder.free(); });

    PointLight& light = holder.add<PointLight>();
    light.color = {1, 0.6f, 0.25f};
    light.range = 40;
    Tween(light).run(1.2f, Curve::linear, [&light](float t) { light.energy = 20 * (1 - t); });
    add_fireball(holder);

    SoundPlayer3D& boom = holder.add<SoundPlayer3D>();
    boom.sound = Sfx::stream("eventos/c4");
    if (!boom.sound) boom.sound = CombatSounds::boom_sound();
    boom.reference_distance = 40, boom.largest_distance = 400;
    boom.volume_db = 8;
    boom.play();
}

}  // namespace game
