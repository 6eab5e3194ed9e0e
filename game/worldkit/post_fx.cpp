/*
 * Decides in each frame through which of two lens materials the picture is shown, the full or the
 * light one, and feeds both with the same parameters. These come from the settings, the player's
 * state, the weather and the storm. Other code adds suppression through a static call that finds
 * the newest lens of the current game; the frame step lets it fade. The lens must have entered the
 * tree before parameters are set, because its materials are made there.
 */
#include "game/worldkit/post_fx.h"

#include "engine/physics/physics.h"
#include "engine/scene/graphics.h"
#include "game/core/settings.h"
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"
#include "game/shared/mode.h"
#include "game/shared/weather.h"

namespace game {
namespace {

struct Newest {
    Ref<PostFX> lens;
};

MaterialPtr lens_material(const char* program) {
    auto it = std::make_shared<Material>();
    it->program = program;
    return it;
}

struct BurntLook {
    Vec3 mul, add;
};
// One entry for each storm look from 0 to 2. set_burn clamps to that range, so a further entry
// needs a wider clamp there.
constexpr BurntLook kBurnt[] = {
    // by the look of the storm
    {{1, 0.6f, 0.35f}, {0.12f, 0.04f, 0}},
    {{0.85f, 0.95f, 1.1f}, {0.1f, 0.16f, 0.2f}},
    {{0.6f, 0.7f, 1.05f}, {0.02f, 0.05f, 0.16f}},
};

}  // namespace

PostFX& PostFX::create(Object& parent, const Fighter& player) {
    auto lens = make<PostFX>();
    // Set before the lens joins the tree, so that it has its player from the start.
    lens->player = &player;
    return parent.add(std::move(lens));
}

PostFX* PostFX::instance() { return Game::current().state<Newest>().lens.get(); }

// Adds up to at most 1: two calls with 0.7 give 1, which takes about 1.1 s to fade. Without a lens
// nothing happens.
void PostFX::suppress(float amount) {
    if (PostFX* lens = instance()) lens->suppression_ = std::min(lens->suppression_ + amount, 1.0f);
}

void PostFX::enter() {
    full_ = lens_material("lente");
    light_ = lens_material("lente_leve");
    game().state<Newest>().lens = this;
}

void PostFX::leave() {
    MaterialPtr& worn = Graphics::of_current().lens.material;
    // Takes off only its own materials, as another lens may have put on one since.
    if (worn == full_ || worn == light_) worn = nullptr;
}

// Both materials get each value, so the frame can change from one to the other without a jump.
void PostFX::set(std::string_view parameter, Param value) {
    full_->set(parameter, value);
    light_->set(parameter, std::move(value));
}

void PostFX::frame(float dt) {
    constexpr float kHurtTime = 0.7f, kFades = 0.9f;  // [s], [1/s]
    bool alive = player && player->alive, effects = GameSettings::v("post_fx").flag();
    bool night_vision = alive && player->night_vision_on;
    // The clamp keeps a stored setting outside 0 to 3 from reading past the levels.
    float sharpen = SHARPEN_LEVELS[std::clamp<int64_t>(GameSettings::v("map_sharpen").whole(), 0, 3)];
    MaterialPtr& worn = Graphics::of_current().lens.material;
    if (!effects && !night_vision && sharpen <= 0) {  // unseen; what has gathered waits
        worn = nullptr;
        return;
    }
    set("night_vision", night_vision ? 1.0f : 0.0f);
    set("sharpen", sharpen);
    set("grain", effects ? 0.014f : 0.0f);
    set("vignette", effects ? 0.3f : 0.0f);
    set("aberration", effects ? 0.35f : 0.0f);
    set_colors(effects);
    set_rain(effects, dt);

    const bool dead = player && !player->alive;  // the player looks through another fighter's eyes
    suppression_ = dead ? 0 : toward(suppression_, 0, kFades * dt);
    // A blow starts at 0.8 and is gone after 0.7 s; at 0.35 s it stands at 0.4. The stronger of
    // blow and suppression counts, not their sum.
    float hurt = alive ? clamp01(1 - player->since_damage / kHurtTime) * 0.8f : 0,
          blur = effects ? std::max(suppression_, hurt) : 0;
    bool underwater = alive && player->underwater;
    set("suppression", blur);
    set("burn", alive ? set_burn() : 0.0f);
    set("underwater", underwater ? 1.0f : 0.0f);

    ++shown_;  // the first frames show the full program, so that no blow makes the picture wait for it
    // The storm's burn alone does not call for the full program; night vision, water and blur do.
    worn = night_vision || underwater || blur > 0.001f || shown_ <= 2 ? full_ : light_;
}

void PostFX::set_colors(bool effects) {
    // The test for weather must stand before the use of the current one further down. When
    // ungraded, the amount of 0 is sent and the other colour values stay as they were.
    const bool graded = effects && WeatherView::present() && GameSettings::v("color_grade").flag();
    set("grade_amount", graded ? 1.0f : 0.0f);
    if (!graded) return;
    const ColorGrade grade = WeatherView::current().grade();
    set("g_temp", grade.temp);
    set("g_sat", grade.sat);
    set("g_con", grade.con);
    set("g_lift", grade.lift);
    set("g_gain", grade.gain);
}

void PostFX::set_rain(bool effects, float dt) {
    constexpr float kCheck = 0.3f, kHeavy = 0.3f, kSpeed = 0.5f;  // [s], share of the rain, [1/s]
    sky_check_ -= dt;
    // The sky is tested with a ray every 0.3 s and not in each frame. In between, the drops move
    // towards the last goal and need 2 s from none to full.
    if (sky_check_ <= 0) {
        sky_check_ = kCheck;
        rain_goal_ = effects && WeatherView::current().rain() > kHeavy && open_sky() ? 1 : 0;
    }
    lens_rain_ = toward(lens_rain_, rain_goal_, kSpeed * dt);
    set("lens_rain", lens_rain_);
}

// Where the camera is, which may be behind a car or with somebody else.
bool PostFX::open_sky() const {
    if (!player || !player->inside()) return false;
    const Ref<Camera>& camera = Graphics::of_current().camera;
    const Vec3 eye = camera ? camera->world_position() : player->world_position() + Vec3(0, 1.7f, 0);
    // A roof counts up to 30 m above the eye. The player's own body is left out, or it could pass
    // for one.
    return !PhysicsWorld::of_current().ray(eye, eye + Vec3(0, 30, 0),
                                           {.mask = collision::world, .self = player.get()});
}

// How far the player is outside the safe circle. The colours are sent when the storm's look changes.
float PostFX::set_burn() {
    std::optional<StormView> storm = Mode::current().storm();
    // Reads the player without a null check, so frame() calls this only for a living one.
    if (!storm || player->is_skydiving()) return 0;
    // Remembers the look as it came, before clamping, so an unknown look such as 5 uses the last
    // entry and is still sent just once.
    if (storm->look != storm_look_) {
        storm_look_ = storm->look;
        const BurntLook& look = kBurnt[std::clamp(storm_look_, 0, 2)];
        set("burn_mul", look.mul);
        set("burn_add", look.add);
    }
    // Grows over the first 6 m outside the circle, height not counted: 3 m gives 0.4, 6 m or more
    // 0.8. Inside, the negative distance is clamped to 0.
    return clamp01((flat_distance(player->world_position(), storm->center) - storm->radius) / 6) * 0.8f;
}

}  // namespace game
