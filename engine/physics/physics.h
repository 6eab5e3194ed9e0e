#pragma once
// Bodies, queries and the character mover. Bodies are objects of the tree that carry shapes; their world steps
// 60 times a second. Queries may be asked at any time and know of what was added, moved or freed just before.
//
// Two simulated bodies touch when either side's mask holds the other's layer; queries and the character mover look
// only at their own mask.
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/data/shape.h"
#include "engine/tree/game.h"
#include "engine/tree/placed.h"
#include "engine/tree/timing.h"

namespace engine {

class PhysicsWorld;
struct BodyData;  // the library's side

using Layers = uint32_t;

struct PlacedShape {
    ShapePtr shape;
    Transform at;          // in the body, uniform scale allowed
    std::string surface;   // what it is of, if it differs from the body's
    bool enabled = true;
};

// What lies in the world for others to touch or find.
class Body : public Placed {
public:
    Body();
    ~Body() override;
    Layers layer = 1;
    Layers mask = 0;

    int add_shape(ShapePtr shape, const Transform& at = {}, std::string surface = {});  // before it enters, or later
    void set_shape(int index, ShapePtr shape, const Transform& at);
    void set_shape_enabled(int index, bool on);
    void clear_shapes();
    const std::vector<PlacedShape>& shapes() const { return shapes_; }

    void set_collides(bool on);            // at the end of the step; the last request wins
    bool collides() const { return collides_; }
    void set_layers(Layers new_layer, Layers new_mask);
    void ignore(const Body& other, bool on = true);

    // Marks that hot code reads.
    std::string surface;                   // empty counts as "concreto"
    float soft = 1;                        // damage factor of bullets through it; 1: not soft
    bool climb = false, see_through = false, terrain = false;
    Ref<Placed> owner_body;                // a hit counts for that fighter
    const std::string& surface_of(int shape) const;

    void enter() override;
    void leave() override;

protected:
    void place_changed() override;
    friend class PhysicsWorld;
    std::vector<PlacedShape> shapes_;
    std::unique_ptr<BodyData> data_;
    std::vector<Ref<Body>> ignored_;
    bool collides_ = true, collides_next_ = true;
};

class StaticBody : public Body {};
class AnimatedBody : public Body {};       // moved by its placement, stops others, carries who stands on it

class Area : public Body {                 // reports who comes and goes; queries do not find it unless asked
public:
    Area() { layer = 0, mask = 1; }
    Signal<Body&> entered, left;
    std::vector<Body*> inside_now() const;
    void step(float dt) override;

private:
    std::vector<Ref<Body>> inside_;
};

class RigidBody : public Body {
public:
    RigidBody() { layer = 0, mask = 1; }
    float mass = 1, friction = 0.6f, bounce = 0, linear_damping = 0.05f, angular_damping = 0.1f, gravity_scale = 1;
    Vec3 center_of_mass{0};
    bool continuous = false;               // for small fast ones
    Signal<Body&, Vec3, Vec3> touched;     // other, point, normal; delivered after the step. Never make or free bodies here
    bool reports_contacts = false;

    Vec3 velocity() const;
    Vec3 angular_velocity() const;
    Vec3 velocity_at(Vec3 world_point) const;
    void set_velocity(Vec3 v);
    void set_angular_velocity(Vec3 v);
    void push(Vec3 force, Vec3 world_point);
    void push(Vec3 force);
    void turn(Vec3 torque);
    void impulse(Vec3 impulse, Vec3 world_point);
    void impulse(Vec3 impulse);
    void set_frozen(bool on);              // kinematic while frozen; forgets its velocity
    bool frozen() const { return frozen_; }
    bool at_rest() const;
    void wake();
    void refresh();                        // after changing mass, friction and the like while it lives

private:
    bool frozen_ = false;
};

// A capsule that walks: slides along contacts, steps and snaps to the floor. The origin is at the feet.
class CharacterBody : public Body {
public:
    CharacterBody();
    float radius = 0.35f;
    float max_slope = radians(50);
    float snap_down = 0.3f;
    Vec3 velocity{0};

    void set_height(float height);
    float height() const { return height_; }
    // Moves by velocity * dt, slides, keeps speed on slopes, writes velocity back.
    void move(float dt);
    struct Blocked {
        bool hit = false;
        float travelled = 0;               // metres
        Vec3 normal{0};
        Ref<Body> body;
        explicit operator bool() const { return hit; }
    };
    Blocked test(Vec3 motion) const { return test(world_position(), motion); }
    Blocked test(Vec3 from, Vec3 motion) const;  // without side effects
    // Lifts it onto a step of up to `height` metres that blocks `motion`; the rise, or 0.
    float step_up(Vec3 motion, float height);
    bool fits(Vec3 at, float with_height) const;

    bool is_on_floor() const { return on_floor_; }   // keeps its last value when the body is only placed
    bool is_on_wall() const { return on_wall_; }
    Vec3 floor_normal() const { return floor_normal_; }
    Vec3 wall_normal() const { return wall_normal_; }
    Body* floor() const { return floor_.get(); }
    void leave_floor() { on_floor_ = false; }

private:
    friend class CharacterMover;
    float height_ = 1.8f;
    bool on_floor_ = false, on_wall_ = false;
    Vec3 floor_normal_{0, 1, 0}, wall_normal_{0};
    Ref<Body> floor_;
};

struct Hit {
    Vec3 point{0}, normal{0};
    float distance = 0;
    Body* body = nullptr;
    int shape = -1;
    explicit operator bool() const { return body != nullptr; }
};

struct Query {
    Layers mask = 1;
    std::span<const Body* const> without;  // and their owner bodies' shapes
    bool areas = false;
};

class PhysicsWorld : public System {
public:
    explicit PhysicsWorld(Game& game);
    ~PhysicsWorld() override;
    static PhysicsWorld& of_current() { return Game::current().state<PhysicsWorld>(); }

    Hit ray(Vec3 from, Vec3 to, const Query& query = {});
    // Many at once on all workers; results in the same order.
    struct Ray { Vec3 from, to; };
    void rays(std::span<const Ray> rays, std::span<Hit> hits, Layers mask, const Body* without = nullptr);
    float sweep_sphere(Vec3 from, Vec3 to, float radius, const Query& query = {});   // free share of the way
    Hit sweep(const Shape& shape, const Transform& from, Vec3 motion, const Query& query = {});
    bool overlaps(const Shape& shape, const Transform& at, const Query& query = {});
    std::vector<Body*> overlapping(const Shape& shape, const Transform& at, const Query& query = {});

    void set_gravity(float g);
    size_t bodies() const;
    int64_t last_step_microseconds() const;

    void step(float dt) override;
    void contacts() override;

private:
    friend class Body;
    friend class RigidBody;
    friend class CharacterBody;
    friend class CharacterMover;
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
