/*
 * Makes the rain, snow, dust, thunder and wind and keeps them in step with the weather. enter
 * builds the emitters and sound players and must have run before show and frame, which follow its
 * pointers unchecked. show takes the look of the moment and sets how much falls, how bright the
 * drops are and which loops play. frame carries the emitters along with the camera, fades the
 * flash and, from the rain that show noted, decides whether the time to the next bolt runs.
 */
#include "game/worldkit/weather_effects.h"

#include "engine/scene/graphics.h"
#include "engine/tree/timing.h"
#include "game/core/soft_circle.h"
#include "game/core/sound/combat_sounds.h"
#include "game/core/sound/made_sounds.h"
#include "game/core/sound/sfx.h"
#include "game/shared/luck.h"
#include "game/shared/water.h"

namespace game {
namespace {

// --- pictures and sounds made in code ----------------------------------------------------------------------

template <class Alpha>
TexturePtr white_picture(const char* name, int width, int height, Alpha alpha) {
    // White everywhere, with the shape in the alpha alone, so that a material can give it any
    // colour. The formulas may overshoot, as they are clamped here.
    Image image(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) image.set(x, y, {1, 1, 1, clamp01(alpha(float(x), float(y)))});
    return make_texture(name, std::move(image), true, false);
}

const TexturePtr& ring() {  // thin, with a dot in its middle
    static const TexturePtr it = white_picture("splash", 48, 48, [](float x, float y) {
        // The middle of 48 pixels is 23.5. At d = 0.8, some 19 pixels out, the first term peaks at
        // 0.9; in the centre only the second is left, with 0.6.
        const float d = glm::length(Vec2(x, y) - 23.5f) / 24, rim = (d - 0.8f) / 0.09f;
        return 0.9f * std::exp(-rim * rim) + 0.6f * std::exp(-d * d * 100);
    });
    return it;
}

const TexturePtr& streak() {
    static const TexturePtr it = white_picture("drop", 8, 64, [](float x, float y) {
        return std::pow(std::sin(y / 63 * kPi), 1.5f) * (1 - std::abs(x - 3.5f) / 3.5f);
    });
    return it;
}

SoundPtr wind_noise() {
    return made_sound("wind", [] {
        constexpr double kLong = 8;  // [s]
        WhiteNoise noise;
        Smooth a, b;
        // The sine makes three whole swings in kLong, so it ends where it began; a broken number
        // would make the gusts jump where the loop closes.
        auto value = [&](double t) {
            const double gust =
                0.5 + 0.3 * wave(1 / kLong, t) + 0.2 * std::sin(2 * M_PI * 3 * t / kLong + 1.1);
            const double air = a(noise(), 0.04 + 0.08 * gust);
            const double dull = b(air, 0.2);
            // air - dull is what the second smoothing took away, so the higher part of the noise
            // is brought out again.
            return (2.2 * air + 3 * (air - dull)) * (0.35 + 0.65 * gust);
        };
        return closed_loop(samples_of(kLong, 26000, value, kSoundRate, kSeam));
    });
}

// The first id with a recording wins; with neither, the rain is made in code.
SoundPtr recorded_rain() {
    for (const char* id : {"ambiente/chuva_loop", "ambiente/chuva"})
        if (SoundPtr sound = Sfx::stream(id)) {
            // The loop is made from a copy, so the sound that stream handed out is not the one
            // passed on.
            auto whole = std::make_shared<Sound>(*sound);
            return looped(std::move(whole));
        }
    return WeatherEffects::rain_noise();
}

// --- emitters: all round the camera --------------------------------------------------------------------------

constexpr Vec3 kOver{0, 12, 0}, kNearOver{0, 7, 0}, kSnowOver{0, 10, 0};  // [m] above the eye

MaterialPtr sprite(const TexturePtr& picture, Color color, Facing facing) {
    MaterialPtr it = make_material(color);
    it->set("albedo_tex", picture);
    // Lights do not act on it, which is why show() has to darken the rain itself.
    it->unshaded = true;
    it->blend = Blend::alpha;
    it->facing = facing;
    return it;
}

Emission rain(int amount, float life, float round, Vec2 quad, MaterialPtr look) {
    Emission it;
    it.amount = amount;
    it.life = it.pre_run = life;
    it.source = Emission::Source::box;
    it.source_size = {round, 1, round};
    it.direction = {0.12f, -1, 0.05f};
    it.spread = 2;
    it.speed = {20, 26};
    it.acceleration = Vec3(0);
    it.size = {0.6f, 1.25f};
    it.mesh = make_mesh(quad_surface(quad));
    it.material = std::move(look);
    it.roof_depth = 1;
    // At a speed of 26 a drop with a life of 1.3 s gets 33.8 m down, just within these 35. A
    // longer life or more speed needs deeper bounds.
    it.bounds = {Vec3(-round - 4, -35, -round - 4), Vec3(round + 4, 2, round + 4)};
    return it;
}

Emission splashes(MaterialPtr look) {
    Emission it;
    it.amount = 3000;
    it.life = it.pre_run = 0.4f;
    it.source = Emission::Source::box;
    it.source_size = {24, 0, 24};
    it.speed = {0, 0};
    it.acceleration = Vec3(0);
    it.size = {0.6f, 1.3f};
    // A ring stays where it lies and opens from 0.15 of its size to the whole while it fades out.
    it.size_over_life = {{0, 0.15f}, {1, 1}};
    it.color_over_life = {{0, {1, 1, 1, 0.8f}}, {1, {1, 1, 1, 0}}};
    it.mesh = make_mesh(plane_surface({0.34f, 0.34f}));
    it.material = std::move(look);
    it.roof_depth = 2;  // they lie where rain ends
    it.bounds = {Vec3(-25, -30, -25), Vec3(25, 30, 25)};
    return it;
}

Emission snow() {
    Emission it;
    it.amount = 4000;
    it.life = it.pre_run = 7;
    it.source = Emission::Source::box;
    it.source_size = {28, 1, 28};
    it.direction = {0.1f, -1, 0};
    it.spread = 15;
    it.speed = {1.4f, 2.4f};
    it.acceleration = {0, -0.2f, 0};
    it.turbulence = 1.5f;
    it.size = Vec2(0.6f, 1.4f) * 0.07f;
    it.material = sprite(soft_circle(), {1, 1, 1, 0.9f}, Facing::camera);
    it.roof_depth = 1;
    // Without turbulence a flake sinks about 14 to 22 m in its 7 s: past the eye, which is 10 m
    // below the source, and still within these 30.
    it.bounds = {Vec3(-34, -30, -34), Vec3(34, 4, 34)};
    return it;
}

Emission motes() {
    Emission it;
    it.amount = 110;
    it.life = it.pre_run = 7;
    it.source = Emission::Source::box;
    it.source_size = {12, 4, 12};
    it.direction = {1, 0.1f, 0.4f};
    it.spread = 60;
    it.speed = {0.05f, 0.3f};
    it.acceleration = {0, -0.01f, 0};
    it.turbulence = 0.4f;
    it.size = Vec2(0.5f, 1.3f) * 0.012f;
    const Color dust{1, 0.95f, 0.85f, 0.32f};
    // Dust fades in and out, so that no mote pops up or vanishes before the eye.
    it.color_over_life = {{0, dust.with_alpha(0)}, {0.4f, dust}, {1, dust.with_alpha(0)}};
    it.material = sprite(soft_circle(), {}, Facing::camera);
    it.bounds = {Vec3(-15, -7, -15), Vec3(15, 7, 15)};
    return it;
}

void switch_to(Emitter& emitter, bool on, float share) {
    emitter.set_active(on);
    emitter.active_share = clamp01(share);
}

}  // namespace

SoundPtr WeatherEffects::rain_noise() {
    return made_sound("rain", [] {
        WhiteNoise noise;
        Smooth a, b;
        double drop = 0;
        auto value = [&](double) {
            const double near = a(noise(), 0.3), far = b(near, 0.45);
            // Now and then a single drop stands out: it lifts the brighter noise by 0.2 to 0.5,
            // and the factor below halves that in about 173 samples.
            if (noise.luck() < 0.002) drop = 0.2 + 0.3 * noise.luck();
            drop *= 0.996;
            return 0.9 * far + drop * near;
        };
        return closed_loop(samples_of(3, 22000, value, kSoundRate, kSeam));
    });
}

void WeatherEffects::enter() {
    auto add_emitter = [&](Emission emission, float seen_to) {
        auto it = make<Emitter>();
        it->emission = std::move(emission);
        it->change().shadow = Shadow::off;
        it->change().range.end = seen_to;
        it->set_active(false);
        return &add(std::move(it));
    };
    // Kept as members because show() tints them later; far and near drops have different colours
    // and so need a material each.
    drops_ = sprite(streak(), {}, Facing::camera_upright);
    near_drops_ = sprite(streak(), {}, Facing::camera_upright);
    rings_ = sprite(ring(), {}, Facing::fixed);
    rain_ = add_emitter(rain(7000, 1.3f, 28, {0.014f, 0.85f}, drops_), 45);
    near_rain_ = add_emitter(rain(700, 0.55f, 7, {0.008f, 0.55f}, near_drops_), 15);
    splashes_ = add_emitter(splashes(rings_), 45);
    snow_ = add_emitter(snow(), 40);
    motes_ = add_emitter(motes(), 22);

    auto add_sound = [&](SoundPtr sound, float volume_db) {
        auto it = make<SoundPlayer>();
        it->sound = std::move(sound);
        it->volume_db = volume_db;
        return &add(std::move(it));
    };
    // Both loops start out inaudible and stopped; show_sounds() sets their volume and plays them.
    rain_sound_ = add_sound(recorded_rain(), -80);
    wind_ = add_sound(wind_noise(), -80);
    SoundPtr recording = Sfx::stream("ambiente/trovao");
    // strike() must know this, since the boom that stands in for a recording is pitched
    // differently.
    recorded_thunder_ = recording != nullptr;
    thunder_ = add_sound(recording ? recording : CombatSounds::boom_sound(), -2);
}

void WeatherEffects::frame(float dt) {
    // A near flash of 1.2 is gone after 0.3 s.
    flash_ = std::max(flash_ - 4 * dt, 0.0f);
    // The countdown rests while rain is below 0.5 and goes on from the same value later.
    if (falling_ >= 0.5f && (next_bolt_ -= dt) <= 0) strike();
    const Ref<Camera>& camera = Graphics::of_current().camera;
    if (!camera) return;
    const Vec3 eye = camera->world_position();
    // Under water what falls is hidden, but the dust stays. Visibility is apart from the activity
    // that show() sets, so neither undoes the other.
    const bool above = !Water::in_water(eye);
    for (Emitter* it : {rain_, near_rain_, splashes_, snow_}) it->set_visible(above);
    rain_->set_position(eye + kOver);
    near_rain_->set_position(eye + kNearOver);
    splashes_->set_position(eye);
    snow_->set_position(eye + kSnowOver);
    motes_->set_position(eye);
}

void WeatherEffects::strike() {
    // At least 14 s, while thunder follows after 5 s at most: the one player is never asked for
    // two bolts at once.
    next_bolt_ = luck(14, 50);
    const bool near = luck(0, 1) < 0.45f;
    flash_ = near ? 1.2f : 0.35f;
    const float volume = near ? luck(-4, 0) : luck(-16, -9);
    // near and volume are copied, as this runs long after strike() has returned.
    after(*this, near ? luck(0.3f, 1.2f) : luck(2, 5), [=, this] {
        thunder_->volume_db = volume;
        thunder_->pitch = !recorded_thunder_ ? luck(0.55f, 0.8f)
                          : near             ? luck(0.85f, 1.1f)
                                             : luck(0.7f, 0.85f);
        thunder_->play();
    });
}

void WeatherEffects::show(const WeatherLook& look) {
    constexpr float kLeast = 0.02f;
    falling_ = look.falls.rain;
    const bool rains = falling_ > kLeast;
    for (Emitter* it : {rain_, near_rain_, splashes_}) switch_to(*it, rains, falling_);
    switch_to(*snow_, look.falls.flakes > kLeast, look.falls.flakes);
    // Dust is for dry, clear air: a fog of 7.5, as in "neblina", rules it out.
    switch_to(*motes_, falling_ < 0.2f && look.falls.flakes < 0.2f && look.air.fog < 5, 1);
    if (rains) {
        // Brightness for the unlit drops. "noite_chuva" gives 0.095 + 0.012, raised to 0.5 so that
        // rain stays visible; a near flash adds 0.96 and takes it to 1.
        const float light =
            std::clamp(0.95f * look.air.ambient + 0.1f * look.sun.energy + 0.8f * flash_, 0.5f, 1.0f);
        auto tint = [&](Material& material, Color color) {
            const Color now{color.r * light, color.g * light, color.b * light, color.a};
            // Set only on a change, as show() may come with every frame.
            if (material.color("albedo_color") != now) material.set("albedo_color", now);
        };
        tint(*drops_, {0.82f, 0.87f, 0.94f, 0.42f});
        tint(*near_drops_, {0.86f, 0.9f, 0.96f, 0.16f});
        tint(*rings_, {0.8f, 0.85f, 0.9f, 0.5f});
    }
    show_sounds(look);
}

void WeatherEffects::show_sounds(const WeatherLook& look) {
    // The volume follows each call, but a loop that already plays is not begun anew.
    auto play = [](SoundPlayer& player, float level, bool on) {
        player.volume_db = to_db(level);
        if (on && !player.playing()) player.play();
        if (!on && player.playing()) player.stop();
    };
    play(*rain_sound_, 0.16f * look.falls.rain, look.falls.rain > 0.02f);
    // Wind up to 0.6 is silent. A full 1 gives 0.048, and the loop starts at about 0.68, where the
    // level passes 0.01.
    const float wind = 0.12f * clamp01(look.falls.wind - 0.6f);
    play(*wind_, wind, wind > 0.01f);
}

}  // namespace game
