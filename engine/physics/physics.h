#pragma once
// Physics: rigid bodies, queries (raycasts, sweeps, overlaps) and the character mover (character
// controller). Bodies are objects of the tree that carry shapes; their world steps 60 times a second.
// Queries may be asked at any time and know of what was added, moved or freed just before.
//
//     auto wall = make<StaticBody>();
//     wall->add_shape(box_shape({4, 3, 0.2f}), {Mat3(1), {0, 1.5f, 0}});
//     room.add(std::move(wall));
//     Hit hit = PhysicsWorld::of_current().ray(eye, eye + look * 50.0f, {.mask = 13, .self = this});
//
// Two simulated bodies touch when either side's mask holds the other's layer; queries and the character mover
// look only at their own mask.
//
// A class that overrides enter() or leave() calls the one of its base first.
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/base/layers.h"
#include "engine/data/shape.h"
#include "engine/tree/game.h"
#include "engine/tree/placed.h"
#include "engine/tree/timing.h"

namespace engine {

class PhysicsWorld;
struct BodyData;  // the library's side

struct PlacedShape {
    ShapePtr shape;
    Transform at;         // in the body, uniform scale allowed
    std::string surface;  // what it is of, if it differs from the body's
    bool enabled = true;
};

// Anything in the world that others touch or find.
class Body : public Placed {
public:
    enum class Kind : uint8_t { still, animated, character, rigid, area };
    ~Body() override;
    Kind kind() const { return kind_; }

    // Shapes are shared and never change; a body takes another one instead. They are built at the next query or
    // step, so add them all first.
    int add_shape(ShapePtr shape, const Transform& at = {}, std::string surface = {});
    void set_shape(int index, ShapePtr shape);
    void set_shape(int index, ShapePtr shape, const Transform& at);
    void set_shape_enabled(int index, bool on);
    void clear_shapes();
    const std::vector<PlacedShape>& shapes() const { return shapes_; }

    BodyLayers layer() const { return layer_; }  // the layers that it lies on
    BodyLayers mask() const { return mask_; }    // the layers that stop it
    void set_layers(BodyLayers layer, BodyLayers mask);
    // Takes effect at the end of the step or frame, where the last call wins; queries until then see the old state.
    // Takes effect at once while the body is outside the tree.
    void set_collides(bool on);
    bool collides() const { return collides_; }
    void ignore(const Body& other, bool on = true);  // neither stops the other; queries find both
    bool ignores(const Body& other) const;           // asked from either side

    // Notes for code that runs often.
    std::string surface;  // empty counts as "concreto"
    float soft = 1;       // damage factor of bullets through it; 1: not soft
    bool climb = false, see_through = false, terrain = false;
    // A hit counts for that fighter; queries that leave the fighter out leave this out too.
    Ref<Placed> owner_body;
    const std::string& surface_of(int shape) const;

    void enter() override;
    void leave() override;

protected:
    Body(Kind kind, BodyLayers layer, BodyLayers mask);
    void place_changed() override;
    friend class PhysicsWorld;
    friend struct BodyData;
    std::vector<PlacedShape> shapes_;
    std::unique_ptr<BodyData> data_;

private:
    void shapes_changed();
    std::vector<Ref<Body>> ignored_;
    BodyLayers layer_, mask_;
    Kind kind_;
    bool collides_ = true, collides_next_ = true;
};

class StaticBody : public Body {  // hardly ever moves
public:
    StaticBody() : Body(Kind::still, 1, 0) {}
};

// Is moved by its placement, stops others, and carries whatever stands on it.
class AnimatedBody : public Body {
public:
    AnimatedBody() : Body(Kind::animated, 1, 0) {}
};

// Reports which moving bodies enter and leave it, by its mask. Queries find it only when they ask for areas.
class Area : public Body {
public:
    Area() : Body(Kind::area, 1, 1) {}
    // After the step; a body that stops colliding has left, one that is freed is gone without a word.
    Signal<Body&> entered, left;
    std::vector<Body*> inside_now() const;

private:
    friend class PhysicsWorld;
    std::vector<Ref<Body>> inside_;
};

// Moved by forces. Values may be changed at any time and hold from the next step on. A triangle mesh counts as its
// hull.
class RigidBody : public Body {
public:
    RigidBody() : Body(Kind::rigid, 0, 1) {}
    float mass = 1, friction = 0.6f, bounce = 0, linear_damping = 0.05f, angular_damping = 0.1f,
          gravity_scale = 1;
    Vec3 center_of_mass{0};    // in the body
    bool continuous = false;   // for small fast ones
    bool only_static = false;  // a wreck: it rests on the static world, and everything else passes through it
    bool reports_contacts = false;
    // The first contact with another body: other, point, normal toward this one. After the step, so anything
    // may be made or freed in it. Touching it again after parting reports again.
    Signal<Body&, Vec3, Vec3> touched;

    Vec3 velocity() const;  // of the centre of mass
    Vec3 angular_velocity() const;
    Vec3 velocity_at(Vec3 world_point) const;
    void set_velocity(Vec3 v);
    void set_angular_velocity(Vec3 v);
    // Forces act during the next step: call them from the step callback, each step.
    void push(Vec3 force, Vec3 world_point);
    void push(Vec3 force);
    void turn(Vec3 torque);
    void impulse(Vec3 impulse, Vec3 world_point);
    void impulse(Vec3 impulse);
    void set_frozen(bool on);  // kinematic while frozen; forgets its velocity
    bool frozen() const { return frozen_; }
    bool at_rest() const;  // frozen or asleep
    void wake();

    void enter() override;

private:
    bool frozen_ = false;
};

// A capsule that walks: it slides along contacts, follows the floor up and down slopes at constant speed, and is
// carried by whatever moves under it. The origin is at the feet.
class CharacterBody : public Body {
public:
    explicit CharacterBody(float radius = 0.35f, float height = 1.8f);
    float max_slope = radians(50);
    float snap_down = 0.3f;  // how far below its feet a floor still holds it
    Vec3 velocity{0};

    void set_height(float height);  // at once
    float height() const { return height_; }
    float radius() const { return radius_; }

    // Moves by velocity * dt and writes the velocity back: on the floor its horizontal part, at full speed up
    // and down slopes and without what a wall took. An upward velocity leaves the floor. Gravity is the
    // caller's, off the floor.
    void move(float dt);

    struct Blocked {
        bool hit = false;
        float travelled = 0;  // metres
        Vec3 normal{0};
        Body* body = nullptr;
        explicit operator bool() const { return hit; }
    };
    Blocked test(Vec3 motion) const { return test(world_position(), motion); }
    Blocked test(Vec3 from, Vec3 motion) const;  // without side effects
    // To be called after a move that a step of up to `height` metres has stopped: lifts the body onto the step and
    // gives back its speed. `from` is where the move began, `motion` the horizontal way that it wanted to go.
    // Returns the rise in metres, or 0.
    float step_up(Vec3 from, Vec3 motion, float height);
    bool fits(Vec3 at, float with_height) const;

    // Both keep their last value while the body is only placed.
    bool is_on_floor() const { return on_floor_; }
    bool is_on_wall() const { return on_wall_; }
    Vec3 floor_normal() const { return floor_normal_; }
    Vec3 wall_normal() const { return wall_normal_; }
    Body* floor() const { return floor_.get(); }
    void leave_floor();

    void enter() override;

private:
    friend class Mover;
    friend class PhysicsWorld;
    float radius_, height_;
    bool on_floor_ = false, on_wall_ = false;
    Vec3 floor_normal_{0, 1, 0}, foot_normal_{0, 1, 0}, wall_normal_{0};
    Ref<Body> floor_;
    Vec3 floor_spot_{0}, stood_at_{0};  // where it stands, in the space of what it stands on and in the world
    Vec3 wished_{0};                    // the velocity that the last move began with
    float descent_ = 0;                 // [m/s] at which the floor has led it down
};

struct Hit {
    Vec3 point{0}, normal{0};
    float distance = 0;  // metres along the ray or sweep
    Body* body = nullptr;
    int shape = -1;  // its place in the body's shapes
    explicit operator bool() const { return body != nullptr; }
};

struct Query {
    BodyLayers mask = 1;
    const Body* self = nullptr;                 // left out, with all bodies whose owner_body it is
    std::span<const Body* const> without = {};  // the same for each of these
    bool areas = false;
};

class PhysicsWorld : public System {
public:
    explicit PhysicsWorld(Game& game);
    ~PhysicsWorld() override;
    static PhysicsWorld& of_current();

    // A shape in which the ray begins is not hit. Triangles are hit from both sides; the normal faces the
    // ray.
    Hit ray(Vec3 from, Vec3 to, const Query& query = {});
    // Many at once on all workers; results in the same order.
    struct Ray {
        Vec3 from, to;
    };
    void rays(std::span<const Ray> rays, std::span<Hit> hits, const Query& query = {});

    // Sweeps and overlaps take boxes, spheres, capsules and hulls. A sweep that begins in contact is stopped
    // at once unless it leads out. Touching by less than a millimetre is no overlap.
    float sweep_sphere(Vec3 from, Vec3 to, float radius, const Query& query = {});  // free share of the way
    Hit sweep(const Shape& shape, const Transform& from, Vec3 motion, const Query& query = {});
    bool overlaps(const Shape& shape, const Transform& at, const Query& query = {});
    std::vector<Body*> overlapping(const Shape& shape, const Transform& at, const Query& query = {});

    // Takes in what has changed. Queries do this themselves; call it before several threads ask at once, and change
    // nothing meanwhile.
    void settle();

    void set_gravity(float g);  // downward, 9.8
    float gravity() const;
    size_t bodies() const;
    int64_t last_step_microseconds() const;

    void step(float dt) override;
    void contacts() override;

    struct Inside;  // for this folder

private:
    friend class Body;
    friend class RigidBody;
    friend class Mover;
    friend struct BodyData;
    std::unique_ptr<Inside> inside_;
};

// Makes a large triangle mesh or a hull ready on a worker. Otherwise that happens when the first body with it is
// needed.
void prepare_shape(const Shape& shape);

}  // namespace engine
