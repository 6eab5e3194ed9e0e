/*
 * Keeps an object's transform relative to its parent and works out its world transform only when
 * asked. Setters change the local transform and call touch(), which marks the cached one stale;
 * world() then rebuilds it from the object above. For blended bodies, step_end() stores the place
 * after each step, and drawn() mixes the last two.
 */
#include "engine/tree/placed.h"

#include "engine/tree/systems.h"

namespace engine {

Vec3 Placed::rotation() const {
    if (!euler_known_) {
        euler_ = to_euler(orthonormalised(local_.basis));
        euler_known_ = true;
    }
    return euler_;
}

void Placed::set_position(Vec3 p) {
    if (local_.origin == p) return;
    local_.origin = p;
    touch();
}

void Placed::set_rotation(Vec3 pitch_yaw_roll) {
    if (euler_known_ && euler_ == pitch_yaw_roll) return;
    euler_ = pitch_yaw_roll;
    euler_known_ = true;
    local_.basis = from_euler(euler_);
    // Scaling the basis vectors after the turn makes the scale act along the object's own axes.
    for (int i = 0; i < 3; ++i) local_.basis[i] *= scale_[i];
    touch();
}

void Placed::set_scale(Vec3 s) {
    // Read before the basis is overwritten, since the angles may still have to be derived from it.
    Vec3 turned = rotation();
    scale_ = s;
    local_.basis = from_euler(turned);
    for (int i = 0; i < 3; ++i) local_.basis[i] *= scale_[i];
    touch();
}

void Placed::set_local(const Transform& t) {
    local_ = t;
    scale_ = t.scale();
    euler_known_ = false;
    touch();
}

const Transform& Placed::world() const {
    if (stale_) {
        bool hangs = above_ && !independent_;
        world_ = hangs ? above_->world() * local_ : local_;
        // The flag above is current here because above_->world() has just run.
        moves_smoothly_ = blended_ || (hangs && above_->moves_smoothly_);
        stale_ = false;
    }
    return world_;
}

void Placed::set_world(const Transform& t) {
    set_local(above_ && !independent_ ? above_->world().inverse() * t : t);
}

void Placed::set_world_position(Vec3 p) {
    set_position(above_ && !independent_ ? above_->world().inverse()(p) : p);
}

void Placed::look_at(Vec3 point, Vec3 up) {
    Transform now = world();
    Vec3 s = now.scale();
    Mat3 turned = looking_along(point - now.origin, up);
    for (int i = 0; i < 3; ++i) turned[i] *= s[i];
    set_world({turned, now.origin});
}

void Placed::set_independent(bool on) {
    if (independent_ == on) return;
    independent_ = on;
    touch();
}

void Placed::move_keeping_place(Object& new_parent) {
    // A copy, because world() returns a reference to the cache, which is rebuilt after the move.
    Transform there = world();
    move_to(new_parent);
    set_world(there);
}

void Placed::parent_changed() {
    above_ = nearest_above<Placed>();
    snapped_ = true;
    touch();
    Object::parent_changed();
}

void Placed::touch() {
    // A stale object has already passed the mark down, and nothing that hangs below can become
    // fresh without refreshing this one first.
    if (stale_) return;
    stale_ = true;
    place_changed();
    Object::parent_moved();
}

void Placed::set_blended(bool on) {
    if (blended_ == on) return;
    blended_ = on;
    snapped_ = true;
    if (on) (inside() ? game() : Game::current()).state<Blending>().add(*this);
    touch();
}

void Placed::snap() {
    before_ = latest_ = world();
    snapped_ = true;
}

Transform Placed::drawn() const {
    const Transform& now = world();
    if (!moves_smoothly_ || !inside()) return now;
    if (blended_) return snapped_ ? now : blend(before_, latest_, game().fraction());
    // Not blended itself, so its smoothness came from above: above_ is set and the object hangs on
    // it.
    return above_->drawn() * local_;
}

void Placed::set_visible(bool on) {
    if (visible_ == on) return;
    visible_ = on;
    visibility_changed();
    walk([](Object& below) {
        if (auto* it = dynamic_cast<Placed*>(&below)) it->visibility_changed();
        return true;
    });
}

bool Placed::visible_in_world() const {
    for (const Placed* p = this; p; p = p->above_)
        if (!p->visible_) return false;
    return true;
}

void Blending::add(Placed& body) {
    if (std::find(bodies_.begin(), bodies_.end(), &body) == bodies_.end()) bodies_.push_back(&body);
}

void Blending::step_end() {
    // Removing ended and unblended bodies first lets the loop below dereference each Ref.
    std::erase_if(bodies_, [](const Ref<Placed>& body) { return !body || !body->blended_; });
    for (const Ref<Placed>& ref : bodies_) {
        Placed& body = *ref;
        // After a jump both ends are the present place, so nothing is blended across it; otherwise
        // the last end becomes the new start.
        body.before_ = body.snapped_ ? body.world() : body.latest_;
        body.latest_ = body.world();
        body.snapped_ = false;
    }
}

}  // namespace engine
