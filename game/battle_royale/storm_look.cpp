/*
 * Dresses the storm: the constructor adds wall, flames, smoke, sparks and sounds to the match
 * once, and show() then fits them to the present circle. It also hands the circle to the shaders
 * as globals and ends in glow(), which lights the sky. The look, which look_of() derives from the
 * weather, chooses the glow and which sounds are heard. Without a display none of the objects are
 * made, their pointers stay null, and the methods that use them test for that.
 */
#include "game/battle_royale/storm_look.h"

#include "engine/scene/drawable.h"
#include "engine/scene/graphics.h"
#include "game/content/real_textures.h"
#include "game/core/settings.h"
#include "game/core/soft_circle.h"
#include "game/core/sound/fire_sound.h"
#include "game/core/sound/zona_sons.h"
#include "game/player/player.h"
#include "game/shared/game_map.h"
#include "game/shared/luck.h"
#include "game/shared/weather.h"

namespace game {
namespace {

constexpr float kWallHeight = 320, kWallMiddle = 100, kSmokeHeight = 260, kSmokeMiddle = 152;  // [m]
constexpr float kFlamesWithin = 6;  // [m] of the wall
constexpr float kSparksFrom = 90;   // [m] away

struct Glow {
    float strength;
    Vec3 color;
};
// Indexed by the look, so the order must be that of the enum: fire, snow, rain.
constexpr Glow kGlows[] = {{1, {1, 0.34f, 0.07f}}, {0.45f, {0.45f, 0.75f, 1}}, {0.35f, {0.4f, 0.5f, 1}}};

}  // namespace

int StormLook::look_of(const WeatherView& weather) {
    // Snow is tested before rain, so rain over ground that is at least half covered still gives
    // the snowstorm.
    if (weather.state == "neve" || weather.snow_ground() >= 0.5f) return snow;
    return weather.state == "chuva" || weather.rain() >= 0.5f ? rain : fire;
}

StormLook::StormLook(Placed& match, MaterialPtr sky) : match_(match), sky_(std::move(sky)) {
    if (!Graphics::has_display()) return;
    // A radius of 1 lets show() set the true radius in metres by the scale alone.
    const Surface wall = cylinder_surface(1, 1, kWallHeight, 128, 1, false, false);
    wall_ = &add_cylinder(wall, "storm");
    flames_ = &add_cylinder(wall, "storm");
    const MaterialPtr low = copy_of(*flames_->look().material);
    low->set("layer", 1.0);
    low->set("flame_height", 34.0);
    flames_->change().material = low;
    smoke_ = &add_cylinder(cylinder_surface(0.8f, 1, kSmokeHeight, 96, 6, false, false), "storm_smoke");
    add_sparks();
    add_sounds();
}

MeshObject& StormLook::add_cylinder(Surface form, std::string_view program) {
    auto look = std::make_shared<Material>();
    look->program = program;
    look->blend = Blend::alpha;
    look->set("noise_tex", RealTextures::noise_texture());
    look->set("has_noise_tex", 1.0);
    MeshObject& made = match_.add<MeshObject>(make_mesh(std::move(form)));
    made.change().material = std::move(look);
    made.change().shadow = Shadow::off;
    return made;
}

void StormLook::add_sparks() {
    auto look = std::make_shared<Material>();
    look->unshaded = true;
    look->blend = Blend::additive;
    look->facing = Facing::camera;
    look->set("vertex_color", 1.0);
    look->set("albedo_tex", soft_circle());
    sparks_ = &match_.add<Emitter>();
    Emission& it = sparks_->emission;
    it.amount = 420, it.life = 6;
    it.source = Emission::Source::box, it.source_size = {60, 18, 4};
    it.direction = {0, 0.7f, -1}, it.spread = 35, it.speed = {3, 9};
    it.acceleration = {0, 1.2f, 0}, it.damping = {0.3f, 0.9f}, it.spin = {-180, 180};
    it.size = {0.5f * 0.09f, 1.6f * 0.09f};
    it.color_over_life = {{0, {3, 1.6f, 0.5f, 0}},
                          {0.1f, {3, 1.4f, 0.35f, 1}},
                          {0.7f, {2, 0.6f, 0.12f, 0.9f}},
                          {1, {0.6f, 0.12f, 0.03f, 0}}};
    it.material = std::move(look);
    // A spark at 9 m/s can cover 54 m in its 6 s even before the acceleration counts, so the
    // bounds must grow along with speed or life.
    it.bounds = {Vec3(-90), Vec3(90)};
    sparks_->change().shadow = Shadow::off;
    sparks_->emission_changed();
    sparks_->set_active(false);
}

void StormLook::add_sounds() {
    roar_ = &match_.add<SoundPlayer3D>();
    roar_->sound = fire_sound();
    roar_->reference_distance = 14, roar_->largest_distance = 90;
    shock_ = &match_.add<SoundPlayer>();
    shock_->sound = zona_sons::choque();
    shock_->volume_db = -4;
    breath_ = &match_.add<SoundPlayer>();
    breath_->sound = zona_sons::respiracao();
    breath_->volume_db = -6;
}

// --- in each step ------------------------------------------------------------------------------------------

void StormLook::show(const Storm& storm, int look, const Player* player, bool seen) {
    const auto& [center, radius] = storm.now;
    Graphics& graphics = Graphics::of_current();
    graphics.set_global("storm_center", Vec2(center.x, center.z));
    graphics.set_global("storm_radius", radius);
    graphics.set_global("storm_burn", 1.0f);
    graphics.set_global("zone_look", float(look));
    // The globals above are set in any case; the objects below also need a display, a player and a
    // storm that is seen.
    if (!wall_ || !player || !seen) return;

    auto stand = [&](MeshObject& it, float middle, float within) {
        // A circle of 4 m would give the flames a radius of -2, so the scale stops at 0.5.
        const float wide = std::max(radius - within, 0.5f);
        it.set_position({center.x, middle, center.z});
        it.set_scale({wide, 1, wide});
    };
    stand(*wall_, kWallMiddle, 0);
    stand(*flames_, kWallMiddle, kFlamesWithin);
    stand(*smoke_, kSmokeMiddle, 0);
    const int64_t quality = GameSettings::v("quality").whole();
    flames_->set_visible(quality != 0 && quality != 5);

    const Vec3 eye = player->world_position(), way = flat(eye - center);
    const float away = glm::length(way);
    // The point of the wall nearest to the eye, from inside or outside. Close to the centre there
    // is no clear direction, and a fixed one avoids dividing by zero.
    const Vec3 out = away < 0.1f ? Vec3(0, 0, -1) : way / away, nearest = center + out * radius;
    sparks_->set_position(nearest + Vec3(0, GameMap::current().terrain_height(nearest) + 2, 0));
    sparks_->set_yaw(yaw_forward(-out));
    // With a radius of 400 m the sparks fly while the eye is between 310 and 490 m from the
    // centre.
    sparks_->set_active(std::abs(away - radius) < kSparksFrom);
    roar_->set_position({nearest.x, eye.y + 2, nearest.z});
    // In the other looks the roar is turned down rather than stopped, so a change of look needs no
    // restart.
    roar_->volume_db = look == fire ? -2 : -60;
    if (!roar_->playing()) roar_->play();
    glow(storm, look, eye);
}

void StormLook::glow(const Storm& storm, int look, Vec3 eye) {
    if (!sky_) return;
    const Vec3 way = flat(eye - storm.now.center);
    const float away = glm::length(way);
    // Full up to 25 m from the wall and gone from 230 m on. Halfway, at 127.5 m, it is 0.5, which
    // the strength for snow lowers to 0.225.
    const float near = 1 - smoothstep(25.0f, 230.0f, std::abs(away - storm.now.radius));
    sky_->set("fire_glow", near * kGlows[look].strength);
    sky_->set("fire_glow_color", Color(kGlows[look].color.x, kGlows[look].color.y, kGlows[look].color.z, 1));
    // Points to the nearest part of the wall: outward from inside the circle and, by the minus,
    // inward from outside. Close to the centre the last direction stays.
    if (near > 0 && away > 0.1f) sky_->set("fire_dir", way / (away < storm.now.radius ? away : -away));
}

void StormLook::hurt(int look) {
    if (!shock_ || look != rain) return;
    shock_->pitch = luck(0.92f, 1.1f);
    shock_->play();
}

void StormLook::breathe(bool hard) {
    // Does nothing while the sound already is as wanted, so repeated calls do not restart it; a
    // breath that has run out starts again.
    if (!breath_ || breath_->playing() == hard) return;
    hard ? breath_->play() : breath_->stop();
}

void StormLook::hush() {
    // add_sounds() makes both players together, so one test covers them.
    if (roar_) roar_->stop(), breath_->stop();
}

}  // namespace game
