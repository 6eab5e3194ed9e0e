#pragma once
// Skeletal animation: skeletons, clips, modifiers (inverse kinematics and the like). All of it runs without a
// display: hits follow the posed head and hips. In a frame, clips write the pose, frame callbacks run, modifiers
// change it in the order of the skeleton's children, then `posed` is announced. Nothing that a modifier writes
// carries over to the next frame.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/model.h"
#include "engine/tree/game.h"
#include "engine/tree/placed.h"
#include "engine/tree/timing.h"

namespace engine {

class Skeleton : public Placed {
public:
    explicit Skeleton(SkeletonDataPtr data);
    const SkeletonData& data() const { return *data_; }
    int find_bone(std::string_view name) const { return data_->find(name); }

    const Transform& pose(int bone) const { return local_[size_t(bone)]; }  // relative to its parent
    void set_pose(int bone, const Transform& pose);
    const Transform& in_skeleton(int bone) const;  // relative to the skeleton
    void set_in_skeleton(int bone, const Transform& pose);
    Transform in_world(int bone) const { return drawn() * in_skeleton(bone); }
    const Transform& rest(int bone) const { return data_->bones[size_t(bone)].rest; }
    void reset();  // to the rest pose
    uint32_t pose_version() const { return version_; }

    bool frozen = false;  // clips and modifiers leave it alone: a ragdoll moves it
    bool modifiers_on = true;
    Signal<> posed;  // after the modifiers

    void enter() override;
    void leave() override;

private:
    friend class Animation;
    friend class ClipPlayer;
    SkeletonDataPtr data_;
    std::vector<Transform> local_, clip_pose_;
    mutable std::vector<Transform> in_skeleton_;
    mutable size_t known_until_ = 0;  // in_skeleton_ is right for the bones before it
    uint32_t version_ = 0;
};

// Changes the pose after the clips; hangs under the skeleton.
class Modifier : public Object {
public:
    bool active = true;
    virtual void modify(Skeleton& skeleton, float dt) = 0;
};

// Two bones that reach for a target: shoulder, elbow, hand. The elbow turns toward the pole.
class TwoBoneReach : public Modifier {
public:
    int root = -1, middle = -1, end = -1;
    Ref<Placed> target, pole;
    float weight = 1;
    bool turn_end = true;  // the end bone takes the target's rotation
    void modify(Skeleton& skeleton, float dt) override;
};

// Follows a bone, without its scale.
class BoneMount : public Placed {
public:
    explicit BoneMount(std::string bone) : bone_name_(std::move(bone)) {}
    void follow();  // done by the animation after each pose
    void enter() override;
    void leave() override;

private:
    std::string bone_name_;
    int bone_ = -1;
};

// Plays clips on the skeletons and nodes below its parent.
class ClipPlayer : public Object {
public:
    std::vector<ClipPtr> clips;
    // Playing the current clip again does not restart it. A negative speed plays from the end.
    bool play(std::string_view clip, float blend = 0, float speed = 1);
    void stop();
    void pause(bool on) { paused_ = on; }
    bool has(std::string_view clip) const { return find(clip) != nullptr; }
    ClipPtr find(std::string_view clip) const;
    const std::string& current() const { return current_name_; }
    float position() const { return now_.time; }
    void seek(float seconds) { now_.time = seconds; }
    bool playing() const { return now_.clip && !paused_ && !ended_; }
    bool manual = false;  // its owner calls advance(): far bots do, with the time that was summed up
    void advance(float dt);
    std::vector<Object*> driven() const;  // which nodes the current clip moves

    void enter() override;
    void leave() override;

private:
    struct Target {  // what a track moves
        const Track* track;
        Ref<Skeleton> skeleton;
        int bone = -1;
        Ref<Placed> node;
    };
    struct Layer {
        ClipPtr clip;
        float time = 0, speed = 1;
        // Share of the pose, over the layers below it; [s] that the weight takes from 0 to 1.
        float weight = 1, fade = 0;
        std::vector<Target> targets;
        bool advance(float dt);  // false at its end
    };
    void bind(Layer& layer) const;
    static void apply(const Layer& layer, float weight);
    void apply_all() const;

    Layer now_;
    std::vector<Layer> fading_;  // the oldest first; now_ comes over them
    std::string current_name_;
    bool paused_ = false, ended_ = false;
};

class Animation : public System {
public:
    // After the step and frame callbacks, which still read the last finished pose.
    void animate(float dt) override;
    void pose(float dt) override;  // modifiers, posed
    std::vector<Skeleton*> skeletons;
    std::vector<ClipPlayer*> players;
    std::vector<BoneMount*> mounts;
};

}  // namespace engine
