/*
 * Packs the settings and the present state of an emitter into one uniform block for the vertex
 * program. Nothing is simulated here: the block holds times, curves and the trail of places, all
 * times scaled by the emitter's speed factor.
 */
#include "engine/render/particles.h"

namespace engine {

namespace {

// Fills all eight keys whatever the length of the lists. With three keys, the fourth repeats the
// third's value at time 4, beyond the end of life at 1. An empty list gives a constant.
void write_curves(const Emission& e, EmissionBlock& b) {
    constexpr int kKeys = 8;
    for (int i = 0; i < kKeys; ++i) {
        size_t last = e.size_over_life.size();
        Vec2 key = last == 0 ? Vec2(1, 1) : e.size_over_life[std::min(size_t(i), last - 1)];
        if (size_t(i) >= last && last) key.x = 1 + float(i);  // past the last one it stays
        // Two keys share a Vec4: key 3 goes to z and w of size_keys[1].
        float* to = &b.size_keys[i / 2].x + i % 2 * 2;
        to[0] = key.x, to[1] = key.y;
    }
    for (int i = 0; i < kKeys; ++i) {
        size_t last = e.color_over_life.size();
        auto [time, color] = last == 0 ? std::pair<float, Color>(1, Color())
                                       : e.color_over_life[std::min(size_t(i), last - 1)];
        b.color_times[i / 4][i % 4] = size_t(i) >= last && last ? 1 + float(i) : time;
        b.color_keys[i] = Vec4(light_of(color), color.a);
    }
}

}  // namespace

Particles::Particles() : quad_(make_mesh(quad_surface({1, 1}), "particle")) {}

bool Particles::bind(const Emitter& it, Vec3 eye) {
    if (it.finished() || it.emission.amount <= 0) return false;
    const Emission& e = it.emission;
    const Emitter::Trail& trail = it.trail();
    float speed = std::max(e.speed_factor, 1e-3f), now = float(it.clock() - it.started()) * speed;
    // -1 stands for an emitter that has not been stopped.
    float end = it.stopped() >= 0 ? float(it.stopped() - it.started()) * speed : -1;
    float second = std::max(float(it.clock() - trail.since), 0.0f) * speed;
    EmissionBlock b{};
    b.time = {now, std::max(e.life, 1e-3f), e.at_once, e.randomness};
    b.run = {e.one_shot, it.active_share, end, float(e.amount)};
    b.source = Vec4(e.source_size, float(e.source));
    // A zero vector cannot be normalised, so it becomes up.
    b.direction = Vec4(e.direction == Vec3(0) ? kUp : normalise(e.direction), std::cos(radians(e.spread)));
    b.speed = {e.speed, e.damping};
    b.acceleration = Vec4(e.acceleration, e.turbulence);
    b.turn = Vec4(e.angle, e.spin) * (kPi / 180);
    b.size = {e.size, e.mesh != nullptr, e.local};
    b.flip = {e.flip_offset, e.flip_speed};
    // The remainder keeps the seed small enough for a float to hold exactly.
    b.trail_form = {second, std::max(trail.step * speed, 1e-4f), float(it.seed() % 9973),
                    float(e.roof_depth)};
    write_curves(e, b);
    for (int i = 0; i < Emitter::kTrail; ++i) b.trail[i] = Vec4(trail.places[size_t(i)] - eye, 0);
    buffer_.write(&b, sizeof b);
    glBindBufferBase(GL_UNIFORM_BUFFER, block::emission, buffer_.get());
    return true;
}

}  // namespace engine
