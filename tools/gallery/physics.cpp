/*
 * Builds two scenes for watching the physics at work: a course for the character mover and a heap
 * of rigid bodies. Bodies get their collision shapes first, and show() then reads those shapes
 * back to make the meshes, so what it draws is what collides. On the course, Lane places static
 * blocks round one x, while a LaneWalker heads for negative z, leaves a trail of small balls and
 * begins again at the end. Platform follows its own clock and carries a rider whose walking speed
 * is zero.
 */
#include "engine/physics/physics.h"

#include "engine/base/rng.h"
#include "engine/physics/shape_view.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/walker.h"

namespace {

using namespace gallery;

// Call it after the last add_shape(): it sees only the shapes the body has at that moment, and a
// later one would collide unseen.
void show(Body& body, Color color) {
    for (const PlacedShape& shape : body.shapes()) {
        MeshObject& look = body.add<MeshObject>(make_mesh(surface_of(*shape.shape)));
        look.set_local(shape.at);
        look.change().material = make_material(color, 0.7f);
    }
}

// kTooHigh paints the 0.40 m step and the 51° ramp, which lie just beyond the 0.38 m and 49° of
// their neighbours.
constexpr Color kStone{0.5f, 0.49f, 0.46f, 1}, kTooHigh{0.5f, 0.2f, 0.16f, 1}, kMoving{0.2f, 0.35f, 0.5f, 1};

// One lane of the course: what stands in it, and somebody who walks along it and leaves a track.
struct Lane {
    // Only borrowed. The bodies go to root, so a Lane may be a temporary, as in
    // lane(...).ramp(40).
    Placed& root;
    float x;
    void block(Vec3 size, Vec3 center, Color color = kStone, Vec3 turned = Vec3(0)) {
        StaticBody& body = root.add<StaticBody>();
        body.add_shape(box_shape(size));
        body.set_position(center + Vec3(x, 0, 0));
        body.set_rotation(turned);
        show(body, color);
    }
    void ramp(float degrees, Color color = kStone) {
        float angle = radians(degrees), rise = 2, length = rise / std::sin(angle) + 1;
        // The vector along points up the slope and out stands square on its surface. The slab's
        // top face passes through the foot of the ramp, with 1 of its length sunk below the floor.
        // At 40° the length is 2 / 0.64 + 1 = 4.1, of which 3.1 climbs to the rise of 2.
        Vec3 along{0, std::sin(angle), -std::cos(angle)}, out{0, std::cos(angle), std::sin(angle)};
        block({1.8f, 0.4f, length}, along * (length / 2 - 1) - out * 0.2f, color, {angle, 0, 0});
        // The slope reaches its full height here, z = -2.4 at 40°, and the level block goes on
        // from there to z = -8 with its top at the same height.
        float end = -rise / std::tan(angle);
        block({1.8f, 0.4f, 8 + end}, {0, rise - 0.2f, (end - 8) / 2}, color);
    }
};

class LaneWalker : public Walker {
public:
    explicit LaneWalker(Vec3 start, float end) : start_(start), end_(end) {
        speed = 3;
        MeshObject& look = add<MeshObject>(make_mesh(capsule_surface(radius(), height())));
        look.set_position({0, height() / 2, 0});
        look.change().material = make_material({0.85f, 0.55f, 0.1f, 1}, 0.5f);
    }
    void enter() override {
        Walker::enter();
        set_position(start_);
        // The trail hangs on the parent, since as a child of the walker it would move along with
        // him. It is made here because the constructor has no parent yet. Its instances are world
        // positions, so the parent has to stay untransformed.
        trail_ = &parent()->add<InstancedMesh>();
        trail_->mesh = make_mesh(sphere_surface(0.035f, 8, 4));
        trail_->change().material = make_material({0.95f, 0.9f, 0.3f, 1}, 0.5f);
    }
    void step(float dt) override {
        Walker::step(dt);
        trail_->instances.push_back(InstancedMesh::instance({Mat3(1), world_position()}));
        trail_->changed(trail_->instances.size() - 1);
        // The walk runs towards negative z, so a larger z means he is still on his way. From 3 to
        // -8 at speed 3 an unhindered round takes about 3.7 s.
        if (position().z > end_) return;
        set_position(start_);
        snap();
        trail_->instances.clear();
        trail_->changed();
    }

private:
    Vec3 start_;
    float end_;
    InstancedMesh* trail_ = nullptr;
};

class Platform : public AnimatedBody {
public:
    Vec3 from{0}, to{0};
    void step(float dt) override {
        time_ += dt;
        // The cosine starts the platform at from, has it at to when time_ is pi and back at 2 pi,
        // slowing down at both ends.
        set_position(lerp(from, to, 0.5f - 0.5f * std::cos(time_)));
    }

private:
    float time_ = 0;
};

}  // namespace

GALLERY("walking", "The course of the character mover: steps, ramps, seams, a hill, a platform") {
    look_from(root, {4.5f, 8, 8.5f}, {0.2f, 0, -1.8f}, 55);
    sunshine(root);
    floor(root, 60);
    // The body is 1 thick and lowered by 0.5, which puts its top at y = 0.
    root.add<StaticBody>().add_shape(box_shape({60, 1, 60}), {Mat3(1), {0, -0.5f, 0}});

    auto lane = [&](float x, const char* what) {
        root.add<LaneWalker>(Vec3(x, 0.1f, 3), -8.0f);
        WorldText& label = root.add<WorldText>();
        label.text = what;
        label.set_position({x, 0.02f, 3.8f});
        label.set_rotation({radians(-90), 0, 0});
        return Lane{root, x};
    };
    lane(-7, "0.38 m").block({1.8f, 0.38f, 8}, {0, 0.19f, -4});
    lane(-5, "0.40 m").block({1.8f, 0.4f, 8}, {0, 0.2f, -4}, kTooHigh);
    lane(-3, "40°").ramp(40);
    lane(-1, "49°").ramp(49);
    lane(1, "51°").ramp(51, kTooHigh);

    Lane seams{root, 3};  // the walker leans against the wall of flush blocks all the way
    LaneWalker& leaning = root.add<LaneWalker>(Vec3(3, 0.1f, 3), -8.0f);
    // The sideways part presses him against the wall, whose face is at x = 3.6. The blocks are 0.5
    // long and 0.5 apart, so their ends just touch and he slides over every seam.
    leaning.direction = normalise(Vec3(0.6f, 0, -1));
    for (int i = 0; i < 22; ++i)
        seams.block({0.4f, 1, 0.5f}, {0.8f, 0.5f, 3 - 0.5f * float(i)},
                    i % 2 ? kStone : Color{0.4f, 0.4f, 0.38f, 1});

    Surface hill = plane_surface({1.8f, 8}, 3, 20);
    // Heights run from -0.1 to 1.1, and the body's lift of 0.12 keeps even the hollows above the
    // floor. They must be set before the normals and the collision triangles are made from them.
    for (Vec3& p : hill.positions) p.y = 0.6f * std::sin(p.z * 1.4f) * std::cos(p.x) + 0.5f;
    make_normals(hill, 0);
    StaticBody& ground = root.add<StaticBody>();
    ground.add_shape(triangle_shape(*make_mesh(hill)));
    ground.set_position({5, 0.12f, -4});
    show(ground, {0.3f, 0.42f, 0.22f, 1});
    lane(5, "triangles");

    Platform& platform = root.add<Platform>();
    platform.add_shape(box_shape({1.8f, 0.3f, 3}));
    show(platform, kMoving);
    platform.from = {7, 0.2f, -2}, platform.to = {7, 2, -5};
    Walker& rider = root.add<LaneWalker>(Vec3(7, 0.5f, -2), -8.0f);
    rider.speed = 0;
}

GALLERY("falling", "Rigid bodies: a stack, hulls, balls, a thin panel, one frozen in the air") {
    look_from(root, {3.2f, 2.6f, 5.2f}, {0, 0.7f, 0}, 55);
    sunshine(root);
    floor(root, 40);
    root.add<StaticBody>().add_shape(box_shape({40, 1, 40}), {Mat3(1), {0, -0.5f, 0}});
    StaticBody& panel = root.add<StaticBody>();
    panel.add_shape(box_shape({1.6f, 1.2f, 0.06f}), {Mat3(1), {2, 0.6f, -1}});
    show(panel, kStone);

    auto thing = [&](ShapePtr shape, Vec3 at, Color color) -> RigidBody& {
        RigidBody& body = root.add<RigidBody>();
        body.set_layers(1, 1);
        body.add_shape(std::move(shape));
        body.set_position(at);
        show(body, color);
        return body;
    };
    // Rows of five down to one, each shifted by half a box. The steps of 0.42 and 0.301 are a
    // little more than the box's 0.4 and 0.3, so no two boxes begin inside each other.
    for (int row = 0; row < 5; ++row)
        for (int i = 0; i < 5 - row; ++i)
            thing(box_shape({0.4f, 0.3f, 0.4f}),
                  {-2.2f + 0.42f * (float(i) + 0.5f * float(row)), 0.15f + 0.301f * float(row), -1},
                  {0.55f, 0.38f, 0.22f, 1});
    // A fixed seed gives the same heap on each run. Another draw put in between would change all
    // that follow.
    Rng rng(8);
    for (int i = 0; i < 24; ++i) {
        Vec3 at{float(rng.real(-0.8, 1.2)), 1 + 0.35f * float(i), float(rng.real(0, 1.5))};
        RigidBody& body = i % 3 == 0   ? thing(sphere_shape(0.14f), at, {0.75f, 0.2f, 0.15f, 1})
                          : i % 3 == 1 ? thing(cylinder_shape(0.13f, 0.34f), at, {0.2f, 0.45f, 0.3f, 1})
                                       : thing(capsule_shape(0.09f, 0.45f), at, {0.25f, 0.35f, 0.6f, 1});
        body.set_rotation({float(rng.real(0, 3)), 0, float(rng.real(0, 3))});
    }
    RigidBody& thrown = thing(sphere_shape(0.07f), {2, 0.8f, 4}, {0.1f, 0.12f, 0.1f, 1});
    // At 60 steps a second a speed of 30 means 0.5 a step, much more than the panel's 0.06, so a
    // ball tested only where each step ends could pass through.
    thrown.continuous = true, thrown.bounce = 0.3f;
    thrown.set_velocity({0, 1, -30});
    thing(box_shape({0.5f, 0.5f, 0.5f}), {0.2f, 2.4f, -1}, kMoving).set_frozen(true);
}
