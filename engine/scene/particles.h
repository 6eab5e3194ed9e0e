#pragma once
// The particle system: emitters. Each particle's way follows from its birth time and number alone, so no
// state is kept for it.
#include <array>

#include "engine/scene/drawable.h"

namespace engine {

struct Emission {
    int amount = 16;
    float life = 1;  // seconds
    bool one_shot = false;
    float at_once = 0;     // share that is emitted together: 1 is a burst
    float randomness = 0;  // by how much the lives differ
    float pre_run = 0;     // [s] that it seems to have run already
    float speed_factor = 1;
    bool local = false;  // particles move with the emitter
    enum class Source : uint8_t { point, box, sphere } source = Source::point;
    Vec3 source_size{0};  // half sizes; x is the radius of a sphere
    Vec3 direction{0, 1, 0};
    float spread = 45;  // degrees
    Vec2 speed{1, 1};   // from, to
    Vec3 acceleration{0, -9.8f, 0};
    Vec2 damping{0, 0};
    Vec2 angle{0, 0}, spin{0, 0};  // [degrees], and [degrees] a second
    float turbulence = 0;
    Vec2 size{1, 1};
    std::vector<Vec2> size_over_life;                      // (time, factor); empty: 1
    std::vector<std::pair<float, Color>> color_over_life;  // above 1 too; empty: white
    MeshPtr mesh;                                          // none: a quad that turns to the camera
    MaterialPtr material;
    Vec2 flip_offset{0, 0}, flip_speed{0, 0};  // of a flipbook: shares of it
    Aabb bounds{Vec3(-4), Vec3(4)};
    uint32_t roof_depth = 0;  // 1: ends at roofs (rain)
};

class Emitter : public Drawable {
public:
    Emission emission;
    void set_active(bool on);  // false: particles that are there live on
    bool active() const { return active_; }
    void restart();
    bool finished() const;    // a single burst, whose last particle has gone
    void emission_changed();  // after writing to emission
    float active_share = 1;

    // For the renderer: [s] since the start, on the emitter's clock.
    double clock() const;
    double started() const { return started_; }
    double stopped() const { return stopped_; }
    uint32_t seed() const { return seed_; }
    int64_t revision() const { return revision_; }
    Aabb local_bounds() const override { return emission.bounds; }
    void enter() override;
    void leave() override;

    // Where the emitter has been during the last life, so that particles stay where they were born: now, at `since`,
    // and at even steps before that.
    static constexpr int kTrail = 32;
    struct Trail {
        std::array<Vec3, kTrail> places;
        double since = 0;
        float step = 1;
        int count = 0;
    };
    const Trail& trail() const { return trail_; }
    void note_place();  // to be called every frame

private:
    Trail trail_;
    bool active_ = true;
    double started_ = 0, stopped_ = -1;
    uint32_t seed_ = 0;
    int64_t revision_ = 0;
};

}  // namespace engine
