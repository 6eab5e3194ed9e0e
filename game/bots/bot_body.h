#pragma once
// What is seen of a bot: the soldier with gun or knife, and the clip that fits what the bot does. Its own place is
// how it leans, swims or lies against the upright body that collides.
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/drawable.h"
#include "game/shared/posture.h"

namespace game {
using namespace engine;

struct WeaponDef;
class GunModel;
class RifleRig;
class SkinModel;

class BotBody : public Placed {
public:
    static constexpr float MODEL_SCALE = 0.95f;  // of all fighters
    static constexpr float FLASH_TIME = 0.04f;   // [s]

    // What the bot does, as its clips show it.
    struct Motion {
        Vec3 velocity{0};  // in the bot's own space
        bool alive = true;
        Posture posture = Posture::stands;
        float lean = 0;                     // round a corner: -1 left to 1 right
        bool firing = false, aims = false;  // aims: it has an enemy before it
        bool reloading = false, busy = false;
        float aim_pitch = 0;  // [rad], up
        bool under_chute = false;
        bool knife = false;  // strokes with it tip the soldier forward
    };

    void dress(std::string_view skin, std::string_view outfit, Color team);
    void hold(const WeaponDef& def, std::string_view optic, std::string_view gun_skin);
    static std::unique_ptr<GunModel> gun_of(const WeaponDef& def, std::string_view optic,
                                            std::string_view skin);
    void _show_knife(bool on);
    void stroke() { knife_t_ = KNIFE_TIME; }
    void shot(float recoil, std::string_view look, float roll);  // kick and flash
    void hide_flash();

    void _play(std::string_view clip, float blend = 0.2f, float speed = 1);
    void _animate(const Motion& it, float dt);
    void stand_up_at_once();  // no lean, no pose of the last life
    // Limp: the bones fall by themselves, as Ragdoll::start() says. False: they can't, and a clip has to do.
    bool collapse(Vec3 push, std::optional<Vec3> hit, Vec3 speed);
    void fall(bool crouching, bool headshot, int any);  // a way to die; `any` chooses among three
    void set_sitting(bool on);                          // at the wheel, without the gun
    void set_gun_shown(bool on);

    // Far away the clips are advanced by hand, with the time that was summed up.
    void set_thinned(bool on, bool modifiers);
    bool thinned() const { return thinned_; }
    void advance(float dt);
    void glide(Vec3 ahead);  // [m] in the bot's own space: where it will be by its next step
    void set_throws_shadow(bool on);
    bool throws_shadow() const { return shadow_; }

    // --- what hits go by, in the world ---------------------------------------------------------------------
    std::optional<Vec3> head() const;
    std::optional<float> hips() const;  // a height
    Vec3 muzzle() const;
    bool can_crouch() const;
    bool has_rifle_anims() const { return _rifle_anims; }
    // Where in its cycle a clip is, 0 to 1; no clip: none runs.
    struct Phase {
        std::string_view clip;
        float at = 0;
    };
    Phase phase();
    SkinModel* soldier = nullptr;

private:
    static constexpr float KNIFE_TIME = 0.35f;  // [s]
    void let_live(bool on);                     // the clips and the pose
    void hold_itself(const Motion& it, float dt);
    void place();
    void own_clip(const Motion& it, float dt);
    void rifle_clip(const Motion& it, float speed, float dt);
    void simple_clip(const Motion& it, float speed, float dt);
    void hang_gun(std::unique_ptr<GunModel> gun);
    void let_go_of_gun();
    void follow_rig(const Motion& it, float speed);

    Skeleton* skeleton_ = nullptr;
    int hips_ = -1;
    bool _rifle_anims = false;
    RifleRig* _rig = nullptr;
    Placed *_gun_holder = nullptr, *_muzzle = nullptr, *knife_ = nullptr;
    MeshObject* _flash = nullptr;
    float knife_t_ = 0, crouch_ = 0;
    float tilt_ = 0;                                    // [rad], forward
    Vec3 eyes_ = shape_of(Posture::stands).leaning(0);  // in the bot's space
    Vec3 shift_{0}, glide_{0};  // of the body, so that its head is where the eyes are; and ahead
    std::string asked_;         // the clip whose phase was asked for last
    ClipPtr played_;
    int way_ = 0;  // one of eight ways in which the legs go
    bool runs_ = false;
    bool knife_shown_ = false, gun_shown_ = true, shadow_ = true, thinned_ = false;
};

// Which of eight ways a soldier goes: 0 ahead, then turning to the left. The angle is 0 ahead and a quarter turn to
// the left.
int direction8(float angle);
float movement_angle(Vec3 velocity);  // in the soldier's own space; 0 while it hardly moves

}  // namespace game
