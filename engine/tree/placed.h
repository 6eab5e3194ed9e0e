#pragma once
// An object with a place in the world: its transform, below that of its parent.
#include "engine/base/math.h"
#include "engine/tree/object.h"

namespace engine {

class Placed : public Object {
public:
    // --- relative to the parent ----------------------------------------------------------------------------
    Vec3 position() const { return local_.origin; }
    Vec3 rotation() const;  // pitch, yaw, roll as they were set
    Vec3 scale() const { return scale_; }
    const Transform& local() const { return local_; }
    void set_position(Vec3 p);
    void set_rotation(Vec3 pitch_yaw_roll);
    void set_yaw(float yaw) { set_rotation({rotation().x, yaw, rotation().z}); }
    void set_pitch(float pitch) { set_rotation({pitch, rotation().y, rotation().z}); }
    void set_scale(Vec3 s);
    void set_scale(float s) { set_scale(Vec3(s)); }
    void set_local(const Transform& t);

    // --- in the world --------------------------------------------------------------------------------------
    const Transform& world() const;
    Vec3 world_position() const { return world().origin; }
    void set_world(const Transform& t);
    void set_world_position(Vec3 p);
    void look_at(Vec3 point, Vec3 up = kUp);  // turns -z toward the point
    Vec3 forward() const { return normalise(-world().basis[2]); }
    Vec3 right() const { return normalise(world().basis[0]); }
    void set_independent(bool on);  // of the parent's place: for cameras and seated bodies
    void move_keeping_place(Object& new_parent);

    // --- as drawn: bodies are blended between their last two steps, and with them what hangs below ---------
    void set_blended(bool on);
    bool blended() const { return blended_; }
    void snap();  // after a jump: the next frames are not blended over it
    Transform drawn() const;
    Vec3 drawn_position() const { return drawn().origin; }
    // This object, or one above it, is blended between steps.
    bool moves_smoothly() const { return world(), moves_smoothly_; }

    bool visible() const { return visible_; }
    void set_visible(bool on);
    bool visible_in_world() const;  // this object and all above it are visible

protected:
    // Called when the place in the world has changed, once until that is asked for again.
    virtual void place_changed() {}
    virtual void visibility_changed() {}  // of this object, or of one above it
    void parent_changed() override;
    void parent_moved() override {
        if (!independent_) touch();
    }

private:
    void touch();  // marks this object and all below: their places must be worked out anew
    friend class Blending;

    Transform local_;
    mutable Transform world_;
    Transform before_, latest_;  // at the end of the last two steps, if blended
    Placed* above_ = nullptr;    // the nearest placed object above
    Vec3 scale_{1};
    mutable Vec3 euler_{0};
    mutable bool euler_known_ = true;
    mutable bool stale_ = true;
    mutable bool moves_smoothly_ = false;  // it or something above it is blended
    bool snapped_ = true;
    bool visible_ = true;
    bool independent_ = false;
    bool blended_ = false;
};

}  // namespace engine
