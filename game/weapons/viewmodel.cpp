// The order of a frame, and what the weapon tells.
#include "game/weapons/viewmodel.h"

#include "engine/scene/resources.h"
#include "game/core/sound/sfx.h"
#include "game/weapons/combat.h"

namespace game {

void Viewmodel::enter() {
    // A viewmodel that enters again with its item still in place keeps it; a change of weapon
    // comes through rebuild() instead.
    weapon.model = this;
    if (!item_.root) _build_model();
}

void Viewmodel::leave() {
    // Another viewmodel may have registered itself with the weapon since, and its pointer must
    // stay.
    if (weapon.model == this) weapon.model = nullptr;
}

void Viewmodel::frame(float dt) {
    _react_tick(dt);
    const Fighter& f = holder();
    item_.root->set_visible(f.alive && !f.downed && !f.vehicle && !f.is_skydiving() && !weapon.is_scoped());
    view_fill_->set_visible(f.alive);  // a watched fighter's weapon brings its own light
    const bool flashes = weapon._flash_timer > 0;
    flash_light_->set_visible(flashes);
    if (flashes && item_.muzzle) flash_light_->set_world_position(item_.muzzle->world_position());
    item_.flash_mesh->set_visible(flashes && !weapon.is_scoped());
    hands_.update(dt);
    _update_pose(dt);
    // Last, because the muzzle has to stand where this frame's pose puts it. Shots handed to
    // trace() wait in traced_ until then.
    add_tracers();
}

void Viewmodel::trace(std::vector<Vec3> ends, std::string look) {
    traced_.push_back({std::move(ends), std::move(look)});
}

void Viewmodel::add_tracers() {
    constexpr float kAhead = 0.9f;  // [m] before the muzzle, where its flash ends
    // The exchange empties the list, so each shot is shown once.
    for (const Traced& shot : std::exchange(traced_, {}))
        for (Vec3 end : shot.ends) {
            const Vec3 from = item_.muzzle->world_position();
            const float way = glm::distance(from, end);
            // Nearer ends get no tracer, which also keeps the share below 1 and the division away
            // from zero. With the end 9 m off, the tracer starts at 0.1 of the way.
            if (way > kAhead)
                Combat::spawn_tracer(holder().parent(), lerp(from, end, kAhead / way), end, shot.look);
        }
}

void Viewmodel::shot() {
    Rng& rng = game().fx_rng;
    const float roll = float(rng.real(0, 2 * kPi));
    const float size = float(rng.real(0.8, 1.25));
    item_.flash_mesh->set_rotation({0, 0, roll});
    item_.flash_mesh->set_scale(size);
}

// Each gives the gun a push of its own.
void Viewmodel::mark(HandMark mark) {
    switch (mark) {
        case HandMark::magazine_falls: break;
        case HandMark::magazine_home: speed_ += {{0, 0.3f, 0}, {0.75f, 0, -0.25f}}; break;
        case HandMark::action_worked: speed_ += {{0, 0, 0.3f}, {0.4f, 0.15f, 0}}; break;
        case HandMark::inspect_check:
            // Without a magazine there is neither push nor sound.
            if (!item_.mag) break;
            speed_ += {{0, 0.3f, 0}, {0.7f, 0, -0.2f}};
            if (!check_sound_) {
                check_sound_ = &add<SoundPlayer>();
                check_sound_->sound = Sfx::stream("recarga/seco");
                check_sound_->volume_db = -14;
            }
            if (check_sound_->sound) check_sound_->play();
            break;
    }
}

void Viewmodel::add_sway(Vec2 motion) {
    constexpr float kMost = 60;
    gait_.sway += motion;
    // Shortens the sway but keeps its direction: (90, 120) is 150 long and becomes (36, 48).
    if (const float length = glm::length(gait_.sway); length > kMost) gait_.sway *= kMost / length;
}

std::optional<Vec3> Viewmodel::muzzle() const {
    return item_.muzzle ? std::optional(item_.muzzle->world_position()) : std::nullopt;
}

WeaponModel::Magazine Viewmodel::copy_magazine() const {
    // A pivot without children only marks a place, so there is nothing to copy.
    if (!item_.mag || item_.mag.pivot->children().empty()) return {};
    Magazine it;
    it.model = make<Placed>();
    copy_below(*item_.mag.pivot, *it.model);
    // The parts come from the view's own layer and would otherwise not be drawn as things of the
    // world.
    for (Drawable* part : it.model->find_all<Drawable>()) part->change().layers = draw_layers::world;
    it.bounds = Assets::bounds(*it.model);
    it.at = item_.mag.pivot->world();
    return it;
}

}  // namespace game
