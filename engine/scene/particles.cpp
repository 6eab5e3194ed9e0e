#include "engine/scene/particles.h"

#include "engine/scene/graphics.h"

namespace engine {

double Emitter::clock() const { return inside() ? game().frame_time() : 0; }

void Emitter::enter() {
    Drawable::enter();
    world_->emitters.push_back(this);
    restart();
}

void Emitter::leave() {
    std::erase(world_->emitters, this);
    Drawable::leave();
}

void Emitter::restart() {
    started_ = clock() - double(emission.pre_run);
    stopped_ = active_ ? -1 : started_;
    seed_ = inside() ? uint32_t(game().fx_rng.u32()) : 0;
    trail_ = {};
    note_place();
}

void Emitter::set_active(bool on) {
    if (active_ == on) return;
    active_ = on;
    if (!on)
        stopped_ = clock();
    else if (emission.one_shot || clock() - stopped_ > double(emission.life))
        restart();
    else
        stopped_ = -1;
}

bool Emitter::finished() const {
    double speed = std::max(emission.speed_factor, 1e-3f);
    if (!active_) return (clock() - stopped_) * speed > double(emission.life);
    return emission.one_shot &&
           (clock() - started_) * speed > double(emission.life) * (2 - double(emission.at_once));
}

void Emitter::emission_changed() {
    ++revision_;
    change();
}

void Emitter::note_place() {
    if (emission.local) return;
    double now = clock(),
           step = std::max(
               double(emission.life) / std::max(double(emission.speed_factor), 1e-3) / (kTrail - 1), 1e-3);
    Vec3 here = drawn_position();
    if (trail_.count == 0) {
        trail_.places.fill(here);
        trail_.count = 1;
        trail_.since = now;
    }
    for (; now - trail_.since >= step && trail_.count; trail_.since += step) {
        std::rotate(trail_.places.begin(), trail_.places.end() - 1, trail_.places.end());
        trail_.places[0] = trail_.places[1];
        if (now - trail_.since > step * kTrail) trail_.since = now;  // nobody looked for long
    }
    trail_.places[0] = here;
    trail_.step = float(step);
}

}  // namespace engine
