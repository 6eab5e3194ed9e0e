#pragma once
// The weapon as the eye behind it sees it: the gun, the knife or the grenade, the arms that hold it, and how all of
// it moves. It hangs under its Weapon, which hangs under the camera; its own place is the pose of the weapon. One
// file for each activity: viewmodel_build, viewmodel_pose, viewmodel_parts, viewmodel_react. Materials, arms and
// hands that are busy with something else are classes of their own.
//
//     weapon.add<Viewmodel>(weapon);
//
// View space: metres before the camera, x to the right, y up, -z ahead. Rotations are (pitch, yaw, roll):
// positive ones tip the muzzle up, to the left, and the top to the left.
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/scene/light.h"
#include "game/content/assets.h"
#include "game/weapons/action_hands.h"
#include "game/weapons/arms.h"
#include "game/weapons/weapon.h"

namespace engine {
class Emitter;
}

namespace game {

struct ViewPose {
    Vec3 at{0}, turn{0};
    ViewPose& operator+=(const ViewPose& o) { return at += o.at, turn += o.turn, *this; }
    friend ViewPose operator+(ViewPose a, const ViewPose& b) { return a += b; }
    friend ViewPose operator*(ViewPose a, float k) { return {a.at * k, a.turn * k}; }
    friend ViewPose mix(const ViewPose& a, const ViewPose& b, float t) {
        return {lerp(a.at, b.at, t), lerp(a.turn, b.turn, t)};
    }
};

class Viewmodel : public WeaponModel {
public:
    static constexpr float VIEW_SCALE = 1.3f, VIEW_SCALE_PISTOL = 1.15f;  // lengths in view
    static constexpr Vec3 SPRINT_POS{0.17f, -0.23f, -0.4f};

    explicit Viewmodel(Weapon& weapon) : weapon(weapon), hands_(weapon, *this) {}

    Weapon& weapon;

    // Before a match begins: draws these guns once as they are in hand, with the knives and everything that can be
    // thrown.
    static void warm(std::span<const std::string_view> weapons);

    void rebuild() override { _build_model(); }
    void shot() override;
    void mark(HandMark mark) override;
    void add_sway(Vec2 motion) override;
    std::optional<Vec3> muzzle() const override;
    void trace(std::vector<Vec3> ends, std::string look) override;
    Magazine copy_magazine() const override;

    void enter() override;
    void leave() override;
    void frame(float dt) override;

    // --- what is in hand; places in model space, which is the viewmodel's own ------------------------------
    struct Part {  // a part that moves against the gun
        Placed* pivot = nullptr;
        Vec3 rest{0};
        void put(Vec3 offset) const {
            if (pivot) pivot->set_position(rest + offset);
        }
        explicit operator bool() const { return pivot; }
    };
    struct Item {
        Placed* root = nullptr;
        std::string_view kind;   // the weapon's family
        Vec3 hip{0}, ads{0};     // where the viewmodel stands at the hip and fully aimed
        Vec3 sight{0};           // the eye looks through here
        Part mag, lh, action;    // magazine, left hand, and bolt, slide or pump
        Part rh;                 // the right hand, where it works a bolt
        Vec3 mag_hold{0};        // where the left hand takes the magazine, from its pivot
        Vec3 bolt_knob{0};       // from the action's pivot
        bool mag_spare = false;  // a plain box, for guns without a magazine of their own
        Placed* muzzle = nullptr;
        Placed* grenade = nullptr;
        Placed* shell = nullptr;  // of a shotgun, between the fingers that load it
        Placed* arms = nullptr;   // skinned ones
        Transform arms_base;      // in view, at the hip
        MeshObject* flash_mesh = nullptr;
        Emitter *sparks = nullptr, *flame = nullptr;  // of the knife
    };
    const Item& item() const { return item_; }
    const ViewPose& pose() const { return now_; }  // without the kick
    void _spring_pose(const ViewPose& target, float rate, float damping, float dt);

private:
    Fighter& holder() const { return weapon.player.fighter(); }

    struct Traced {  // a shot whose tracers have not been shown yet
        std::vector<Vec3> ends;
        std::string look;
    };
    std::vector<Traced> traced_;
    void add_tracers();

    // --- viewmodel_build.cpp -------------------------------------------------------------------------------
    struct HandSpec {
        bool right;
        Placed* on;
        Vec3 at;
        const Grip* grip;
    };
    struct PlacedGun {
        GunModel* gun;
        float top;
        Vec3 muzzle, sight;
    };
    void _build_model();
    PlacedGun _place_gun_model(float length, Vec3 grip);
    void _build_long_gun();
    bool aims_from_halfway() const;
    void _build_pistol();
    void _build_knife();
    void _build_grenade_hand();
    void _right_arm(Vec3 at, std::string_view grip = "grip") { _right_arm(*item_.root, at, grip); }
    void _right_arm(Placed& on, Vec3 at, std::string_view grip) {
        hand_specs_.push_back({true, &on, at, &Arms::grip(grip)});
    }
    void _left_arm(Placed& on, std::string_view grip = "guard") {
        hand_specs_.push_back({false, &on, Vec3(0), &Arms::grip(grip)});
    }
    void _build_arms();
    Vec3 under_fore_end(const Grip& grip);
    void hold_magazine(Vec3 palm);
    Placed& shell_in(Placed& hand) const;
    Part _extract_part(Placed& gun, std::span<const std::string_view> names) const;
    Part _spare_mag(Vec3 at, Vec3 size);
    Part part_at(Vec3 at) const;
    void mark_muzzle(Placed& on, Vec3 at);
    void add_flash();
    void _ensure_view_fill();

    // --- viewmodel_pose.cpp --------------------------------------------------------------------------------
    void _update_pose(float dt);
    ViewPose carried(float dt);  // by the legs: bob, strafe, sprint, slide, air, sway
    void jolts();                // of landing, taking off and crouching
    ViewPose busy();             // while weapons are swapped, or busy hands need the room
    ViewPose inspected() const;

    // --- viewmodel_parts.cpp -------------------------------------------------------------------------------
    struct Motion {
        ViewPose gun;
        Vec3 mag{0}, hand{0}, action{0}, bolt_hand{0};
        bool mag_hidden = false;
    };
    ViewPose _animate_parts(float dt);
    ViewPose below_sight(const ViewPose& at_hip) const;
    void reload_magazine(Motion& m) const;
    void reload_shells(Motion& m) const;
    float push_of_shell() const;
    void check_magazine(Motion& m) const;
    void work_action(Motion& m) const;
    void take_bolt(Motion& m, float share) const;
    bool shows_magazine(const Motion& m) const;
    ViewPose _knife_anim() const;
    ViewPose _nade_anim(float dt);

    // --- viewmodel_react.cpp -------------------------------------------------------------------------------
    void _collect_react_mats();
    void _react_tick(float dt);
    void _knife_fx(Placed& pivot, float length);

    Item item_;
    std::vector<HandSpec> hand_specs_;
    ActionHands hands_;
    SunLight* view_fill_ = nullptr;
    SoundPlayer* check_sound_ = nullptr;

    ViewPose now_, speed_;  // of the spring
    bool ready_ = false;    // it has had its first target
    struct Gait {
        float sprint = 0, tac = 0, slide = 0;  // 0 to 1
        float strafe = 0;                      // -1 to 1
        Vec2 sway{0};                          // pixels of the mouse
        bool on_floor = true, crouching = false;
        float rise = 0;  // [m/s] in the last frame
        float swap = 0;  // [s] left, in the last frame
        float cook = 0;  // 0 to 1: arm drawn back
    } gait_;

    struct React {
        std::vector<Ref<MeshObject>> gun, arms;
        std::vector<Ref<MeshObject>> near;  // of long guns: bends out of the way before the eye
        bool heat = false, kills = false;   // what the gun's paint follows
        float glow = 0;                     // 0 to 1, of the streak
        std::string outfit;
    } react_;
    PointLight* flash_light_ = nullptr;
};

}  // namespace game
