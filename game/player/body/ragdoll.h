#pragma once
// A dead soldier's body falls by itself: capsules on joints take over the bones for a few seconds, then the body
// stays as it lies and costs nothing more. Its owner pauses the body's clips, and switches its pose and its gun off,
// before the start, and lets the clips go on after the end.
#include <optional>
#include <vector>

#include "engine/anim/anim.h"
#include "engine/physics/joint.h"

namespace game {
using namespace engine;

class Ragdoll : public Modifier {
public:
    static constexpr int MAX_ACTIVE = 6;     // with one more, the oldest lies still at once
    static constexpr float SIM_TIME = 6.0f;  // [s]

    // `push` is a velocity, of which parts near the `hit` get more; `carried` is the one that the soldier had. False
    // when the skeleton is not a soldier's; then nothing has changed.
    static bool start(Skeleton* skeleton, Vec3 push, std::optional<Vec3> hit = {}, Vec3 carried = Vec3(0));
    static void stop(Skeleton* skeleton);  // also once the body lies still
    static int falling();                  // how many now

    void step(float dt) override;
    void modify(Skeleton& skeleton, float dt) override;

private:
    struct Limb {
        int bone;
        RigidBody* body;
        Transform in_body;           // the bone's place in this limb
        std::optional<Joint> joint;  // to the limb above it
    };
    static Ragdoll* of(const Skeleton& skeleton);
    bool build(Skeleton& skeleton);
    void hang(Limb& limb, const Skeleton& skeleton, const struct RagdollPart& part) const;
    void throw_off(Vec3 push, std::optional<Vec3> hit, Vec3 carried);
    void soften_landing(float dt);
    void let_people_pass();
    void write_pose(Skeleton& skeleton, Vec3 moved, bool as_drawn) const;
    void freeze();
    void end();

    std::vector<Limb> limbs_;          // the hips first
    std::vector<Transform> at_death_;  // of all bones, relative to their parents
    float age_ = 0;
};

}  // namespace game
