// The weapon in first person, without the game round it: a holder who stands, walks, falls and heals as the
// script says. GUN, OPTIC and SKIN choose what the holder carries; OPERATOR whose gloves it wears ("skins/swat_guy"); DO
// what the hands do; FROM looks at the holder from a side.
//
//     GUN=mp5 OPTIC=holo build/bin/snapshot viewmodel out.png --input reload.txt
#include "game/weapons/viewmodel.h"

#include <cstdlib>

#include "engine/input/input.h"
#include "game/core/settings.h"
#include "game/shared/screens.h"
#include "tests/support/bystander.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;
using namespace game;

// The fallback is for a variable that is not set. One set to nothing gives an empty string, so an
// empty GUN does not become "ak47".
std::string wish(const char* name, const char* otherwise = "") {
    const char* value = std::getenv(name);
    return value ? value : otherwise;
}
// Text that is no number gives 0, not the fallback, because strtof returns 0 when it can read
// nothing.
float number(const char* name, float otherwise = 0) {
    const char* value = std::getenv(name);
    return value ? std::strtof(value, nullptr) : otherwise;
}

// Is both the body that moves and the holder that the weapon asks for its head, its fighter and
// the pressed actions. Movement and timers run in step(), the field of view in frame().
class Holder : public Bystander, public WeaponHolder {
public:
    void enter() override {
        Fighter::enter();
        team = -1;
        head_ = &add<Placed>();
        head_->set_position({0, 1.62f, 0});
        Camera& camera = head_->add<Camera>();
        camera.near = 0.03f;
        camera.fov = GameSettings::cam_fov();
        camera.make_current();
        // Made last, as it takes the camera. The pointer is null until enter() has run, and
        // prepare() uses it right after the holder is added.
        weapon = &camera.add<Weapon>(*this, camera);
        Screens::current().set_pointer();
    }
    void step(float dt) override {
        time += dt;
        if (!is_on_floor()) velocity.y -= 15 * dt;
        const float speed = held("forward") ? number("SPEED", 4) : 0;
        // Forward is along -z, and the speed drops to zero at once when the key is let go.
        velocity.z = -speed;
        // With SPEED at 5.5 the holder sprints, above 6 both flags are set, and with the default
        // of 4 neither is.
        is_sprinting = held("forward") && speed > 5, is_tac_sprinting = speed > 6;
        // Grows with the way covered, by 8.8 a second at speed 4, and so stands still with the
        // holder.
        bob_t += speed * 2.2f * dt;
        move(dt);
        if (heal_timer > 0) heal_timer -= dt;
        // Runs from 0 to 1 in four seconds and then stays at 1.
        if (!action_anim.empty()) action_p = std::min(action_p + dt / 4, 1.0f);
    }
    void frame(float dt) override {
        // The target lies between the player's setting and the weapon's own angle, by how far it
        // is aimed. The camera closes part of the gap in each frame, which smooths the change.
        const float fov = lerp(GameSettings::cam_fov(), weapon->ads_fov(), weapon->ads);
        weapon->camera.fov += (fov - weapon->camera.fov) * ease(10, dt);
    }
    bool leftover_input(const InputEvent& event) override {
        // Takes mouse movement as sway for the weapon and leaves other events unhandled.
        if (event.kind != InputEvent::Kind::mouse_motion) return false;
        weapon->add_sway(event.motion);
        return true;
    }
    Fighter& fighter() override { return *this; }
    Placed& head() override { return *head_; }
    bool can_act() const override { return true; }
    bool _pressed(std::string_view action) const override { return Input::of_current().pressed(action); }
    Weapon* weapon = nullptr;

private:
    static bool held(const char* way) { return Input::of_current().pressed(std::string("move_") + way); }
    Placed* head_ = nullptr;
};

void room(Placed& root) {
    sunshine(root, {-0.5f, 0.8f, 0.35f});
    floor(root, 60);
    StaticBody& ground = root.add<StaticBody>();
    ground.add_shape(box_shape({60, 1, 60}));
    // 1 m thick with its middle at -0.5, so the holder stands at y = 0.
    ground.set_position({0, -0.5f, 0});
    for (int i = 0; i < 6; ++i) {
        MeshObject& block = root.add<MeshObject>(make_mesh(box_surface({1.2f, 2.4f, 1.2f})));
        block.change().material = make_material({0.45f, 0.42f + 0.02f * float(i), 0.38f}, 0.8f);
        // The blocks stand at z = -9, -11 and -13 in turn, which gives depth behind the weapon.
        block.set_position({-6.0f + 2.6f * float(i), 1.2f, -9 - float(i % 3) * 2});
    }
}

// Turns the environment variables into the state of weapon and holder. The holder must have
// entered, as its weapon is used at once, and an unknown DO changes nothing.
void prepare(Holder& holder) {
    Weapon& weapon = *holder.weapon;
    const std::string gun = wish("GUN", "ak47"), what = wish("DO");
    if (gun == "faca")
        weapon._equip(Handling::KNIFE);
    else if (WeaponData::GRENADES.has(gun))
        weapon.grenade_kind = gun, weapon.infinite_grenades = true, weapon._equip(Handling::NADES);
    else
        weapon.take_weapon({.type = "weapon",
                            .id = std::string(gun),
                            .reserve = 300,
                            .optic = std::string(wish("OPTIC")),
                            .skin = std::string(wish("SKIN"))});
    // Cleared after the weapon is taken, so that the picture does not begin in the middle of a
    // swap.
    weapon.swap_timer = 0;
    weapon.arms_skin = wish("OPERATOR");
    if (what == "armar" || what == "desarmar") holder.action_anim = what;
    // Both start at 4 s; step() counts the timer down while the total stays, so the share done can
    // be told from the two.
    if (what == "plate" || what == "bandage" || what == "medkit")
        holder.heal_kind = what, holder.heal_timer = holder.heal_total = 4;
    if (what == "swim") holder.swimming = true;
    if (what == "fall") holder.sky_state = SkyState::FREEFALL;
    if (what == "chute") holder.sky_state = SkyState::CHUTE;
    // Halfway up a ledge 1.3 m high. step() does not advance mantle_t here, so the pose can be
    // studied.
    if (what == "mantle")
        holder.state = MoveState::MANTLING, holder.mantle_t = 0.5f, holder.mantle_ledge = {0, 1.3f, -0.45f};
}

}  // namespace

GALLERY("viewmodel", "What is in hand, in first person") {
    room(root);
    Holder& holder = root.add<Holder>();
    prepare(holder);
    // Added after prepare(), when the weapon already has its kind, optic and skins.
    holder.weapon->add<Viewmodel>(*holder.weapon);
    const std::string from = wish("FROM");  // left, right, below, front or above: how the hands hold it
    // Without FROM the holder's own camera stays current, which is the first-person view.
    if (from.empty()) return;
    // Relative to the holder's camera, where -z is ahead. A word that is not listed gives the view
    // from the front.
    const Vec3 at = from == "left"    ? Vec3(-0.55f, 0, -0.45f)
                    : from == "right" ? Vec3(0.75f, 0, -0.45f)
                    : from == "below" ? Vec3(0.1f, -0.8f, -0.4f)
                    : from == "above" ? Vec3(0.1f, 0.5f, -0.4f)
                                      : Vec3(0, -0.1f, -1.3f);
    Camera& eye = holder.weapon->camera.add<Camera>();
    eye.fov = 50;
    eye.set_position(at);
    // look_at() gets a point in the world, hence the conversion from the camera's space. From
    // below and above the line of sight is almost vertical, where kUp could not fix the roll, so
    // kForward serves as the upper side.
    eye.look_at(holder.weapon->camera.world()(Vec3(0.1f, -0.16f, -0.42f)),
                from == "below" || from == "above" ? kForward : kUp);
    eye.make_current();
}
