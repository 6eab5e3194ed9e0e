// The physics library's side: it moves the rigid bodies. All others stand in its world to be bumped into.
#include <algorithm>

#include "engine/base/clock.h"
#include "engine/physics/world.h"

namespace engine {

namespace {

constexpr float kSleepSpeed = 0.08f, kSleepSpin = 0.15f;  // metres and radians a second, for two seconds
constexpr float kLeastMass = 0.001f;
constexpr float kNear = 0.3f;  // metres from a rigid body at which others join the simulation
constexpr float kJump = 1;     // a body placed further off did not travel there: it pushes nobody on its way

// A triangle mesh that reads our tree instead of building a second one.
class MeshShape : public btConcaveShape {
public:
    MeshShape(ShapePtr shape, Vec3 scale)
        : shape_(std::move(shape)), solid_(Solid::of(*shape_)), scale_(scale) {
        m_shapeType = FAST_CONCAVE_MESH_PROXYTYPE;
        setMargin(0);
    }
    void getAabb(const btTransform& t, btVector3& min, btVector3& max) const override {
        Aabb box = solid_->tree.bounds();
        Vec3 a = box.min * scale_, b = box.max * scale_;
        box = Aabb{glm::min(a, b), glm::max(a, b)}.moved_by(
            {from_bullet(t.getBasis()), from_bullet(t.getOrigin())});
        min = to_bullet(box.min), max = to_bullet(box.max);
    }
    void processAllTriangles(btTriangleCallback* each, const btVector3& min,
                             const btVector3& max) const override {
        Vec3 a = from_bullet(min) / scale_, b = from_bullet(max) / scale_;
        const std::vector<Vec3>& p = shape_->points;
        solid_->tree.within({glm::min(a, b), glm::max(a, b)}, [&](uint32_t first, uint32_t count) {
            for (uint32_t i = first; i < first + count; ++i) {
                const Solid::Triangle& t = solid_->triangles[i];
                btVector3 corners[3] = {to_bullet(p[t.a] * scale_), to_bullet(p[t.b] * scale_),
                                        to_bullet(p[t.c] * scale_)};
                each->processTriangle(corners, 0, int(i));
            }
        });
    }
    void setLocalScaling(const btVector3&) override {}
    const btVector3& getLocalScaling() const override {
        static const btVector3 one(1, 1, 1);
        return one;
    }
    void calculateLocalInertia(btScalar, btVector3& inertia) const override { inertia.setZero(); }
    const char* getName() const override { return "mesh"; }

private:
    ShapePtr shape_;
    const Solid* solid_;
    Vec3 scale_;
};

std::unique_ptr<btCollisionShape> make_shape(const ShapePtr& shape, Vec3 scale, bool rigid) {
    switch (shape->kind) {
        case Shape::Kind::box:
            return std::make_unique<btBoxShape>(to_bullet(shape->size * glm::abs(scale) * 0.5f));
        case Shape::Kind::sphere: return std::make_unique<btSphereShape>(shape->radius * std::abs(scale.x));
        case Shape::Kind::capsule:
            return std::make_unique<btCapsuleShape>(
                shape->radius * std::abs(scale.x),
                std::max(shape->height - 2 * shape->radius, 0.0f) * std::abs(scale.y));
        case Shape::Kind::triangles:
            if (!rigid) return std::make_unique<MeshShape>(shape, scale);
            return make_shape(hull_shape(shape->points), scale, rigid);
        case Shape::Kind::hull: break;
    }
    const Solid* solid = Solid::of(*shape);
    auto hull = std::make_unique<btConvexHullShape>();
    for (Vec3 p : solid->core) hull->addPoint(to_bullet(p * scale), false);
    hull->recalcLocalAabb();
    hull->setMargin(solid->skin * std::abs(scale.x));
    return hull;
}

// Rotation and size, which the library keeps apart. A mirrored basis gets a negative size.
struct Split {
    Mat3 rotation;
    Vec3 size;
    explicit Split(const Mat3& basis) : rotation(basis), size(Transform{basis, {}}.scale()) {
        if (glm::determinant(basis) < 0) size.x = -size.x;
        for (int i = 0; i < 3; ++i) rotation[i] /= size[i];
    }
};

const RigidBody& as_rigid(const BodyData& data) { return static_cast<const RigidBody&>(data.body); }

}  // namespace

BodyData* data_of(const btCollisionObject* object) {
    return static_cast<BodyData*>(object->getUserPointer());
}

// --- one body ----------------------------------------------------------------------------------------------

bool BodyData::driven() const {
    switch (body.kind()) {
        case Body::Kind::animated:
        case Body::Kind::character: return true;
        case Body::Kind::rigid: return as_rigid(*this).frozen();
        case Body::Kind::still:
        case Body::Kind::area: break;
    }
    return false;
}

btTransform BodyData::object_place() const {
    return btTransform(to_bullet(Split(place.basis).rotation), to_bullet(place(center / scale)));
}

// One shape in the middle stands for itself, others go into a compound.
btCollisionShape* BodyData::build_whole() {
    bool rigid_kind = body.kind() == Body::Kind::rigid;
    scale = Split(place.basis).size;
    center = rigid_kind ? as_rigid(*this).center_of_mass * scale : Vec3(0);

    std::vector<std::unique_ptr<btCollisionShape>> made;
    auto whole = std::make_unique<btCompoundShape>(parts.size() > 4, int(parts.size()));
    bool centered = false;
    for (const Part& part : parts) {
        Mat3 basis = part.at.basis;
        for (int i = 0; i < 3; ++i) basis[i] *= scale;
        Split split(basis);
        btTransform at(to_bullet(split.rotation), to_bullet(part.at.origin * scale - center));
        made.push_back(make_shape(part.shape, split.size, rigid_kind));
        centered = at.getOrigin().fuzzyZero() && split.rotation == Mat3(1);
        whole->addChildShape(at, made.back().get());
    }
    if (made.size() != 1 || !centered) made.push_back(std::move(whole));
    whole.reset();  // before what it holds
    if (object) object->setCollisionShape(made.back().get());
    shapes = std::move(made);
    return shapes.back().get();
}

void BodyData::build_object() {
    new_object = false;
    btCollisionShape* whole = build_whole();
    if (body.kind() == Body::Kind::rigid) return build_rigid(*whole);
    if (!object) {
        if (body.kind() == Body::Kind::still)
            object = std::make_unique<btCollisionObject>();
        else
            object = std::make_unique<btRigidBody>(0.0f, nullptr, whole);
        object->setCollisionShape(whole);
        object->setUserPointer(this);
        object->setFriction(1);  // those of both sides are multiplied: the rigid one's own value holds
        object->setRestitution(1);
    }
    if (driven()) object->setCollisionFlags(btCollisionObject::CF_KINEMATIC_OBJECT);
    // Or the library would work out its box anew in each step, and its contacts with what sleeps on it.
    if (body.kind() == Body::Kind::still) object->setActivationState(ISLAND_SLEEPING);
}

void BodyData::build_rigid(btCollisionShape& whole) {
    const RigidBody& it = as_rigid(*this);
    mass = std::max(it.mass, kLeastMass);
    btVector3 inertia(0, 0, 0);
    if (!parts.empty()) whole.calculateLocalInertia(mass, inertia);
    if (!object) {
        object = std::make_unique<btRigidBody>(mass, nullptr, &whole, inertia);
        object->setUserPointer(this);
        rigid()->setFlags(BT_DISABLE_WORLD_GRAVITY);  // it has a scale of its own
        rigid()->setSleepingThresholds(kSleepSpeed, kSleepSpin);
        object->setWorldTransform(object_place());
        object->setInterpolationWorldTransform(object_place());
    }
    if (it.frozen())
        rigid()->setMassProps(0, {0, 0, 0});  // or what pushes it would find it turning
    else
        rigid()->setMassProps(mass, inertia);
    rigid()->updateInertiaTensor();
    constexpr int kKinds = btCollisionObject::CF_KINEMATIC_OBJECT | btCollisionObject::CF_STATIC_OBJECT;
    int flags = object->getCollisionFlags() & ~kKinds;
    object->setCollisionFlags(it.frozen() ? flags | btCollisionObject::CF_KINEMATIC_OBJECT : flags);
}

btRigidBody& BodyData::made_rigid() {
    if (!object) {
        if (new_shapes) build_parts();
        place = body.world();
        build_object();
    }
    return *rigid();
}

void BodyData::leave_simulation() {
    if (!simulated) return;
    for (JointInside* joint : joints) joint->detach();
    if (btRigidBody* it = rigid())
        world->simulation.removeRigidBody(it);
    else
        world->simulation.removeCollisionObject(object.get());
    simulated = false;
    touches.clear();
    world->wake_near(bounds);  // what leant on it may fall
}

void BodyData::place_object() {
    Vec3 size = Split(place.basis).size;
    if (glm::length(size - scale) > 1e-4f * glm::length(scale)) new_object = true;
    if (new_object || new_filter) leave_simulation();
    new_filter = false;
    if (parts.empty()) return;
    if (new_object) build_object();
    btTransform there = object_place();
    float far = there.getOrigin().distance(object->getWorldTransform().getOrigin());
    object->setWorldTransform(there);
    if (!simulated || !driven() || far > kJump) object->setInterpolationWorldTransform(there);
    if (!simulated) {
        if (btRigidBody* it = rigid())
            world->simulation.addRigidBody(it, 1, -1);
        else
            world->simulation.addCollisionObject(object.get(), 1, -1);
        simulated = true;
        for (JointInside* joint : joints) joint->attach();
    } else {
        world->simulation.updateSingleAabb(object.get());
    }
    if (driven()) {
        object->forceActivationState(ACTIVE_TAG);
        world->carried.push_back(this);
    } else if (body.kind() == Body::Kind::rigid) {
        object->activate(true);
    }
}

void BodyData::read_back() {
    const btTransform& t = object->getWorldTransform();
    Mat3 basis = from_bullet(t.getBasis());
    Vec3 origin = from_bullet(t.getOrigin()) - basis * center;
    for (int i = 0; i < 3; ++i) basis[i] *= scale[i];
    writing = true;
    body.set_world({basis, origin});
    place = body.world();
    writing = false;
    inverse = place.inverse();
    update_leaf();
}

// --- who meets whom ----------------------------------------------------------------------------------------

bool may_bump(const BodyData& a, const BodyData& b) {
    if (!a.moved_by_forces() && !b.moved_by_forces()) return false;
    if (a.only_static && b.body.kind() != Body::Kind::still) return false;
    if (b.only_static && a.body.kind() != Body::Kind::still) return false;
    return (a.body.mask() & b.body.layer()) || (b.body.mask() & a.body.layer());
}

bool BodyData::takes_part() const {
    switch (body.kind()) {
        case Body::Kind::rigid: return true;
        case Body::Kind::animated:
        case Body::Kind::character: return near_rigid();
        case Body::Kind::still: return simulated;  // it costs nothing there
        case Body::Kind::area: break;
    }
    return false;
}

// New ones come to the others in their first step.
bool BodyData::near_rigid() const {
    const Aabb near = bounds.grown(kNear);
    return std::ranges::any_of(world->loose, [&](const BodyData* it) {
        return it->simulated && it->bounds.touches(near) && may_bump(*this, *it);
    });
}

bool PhysicsWorld::Inside::Filter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
    return may_bump(*data_of(static_cast<btCollisionObject*>(a->m_clientObject)),
                    *data_of(static_cast<btCollisionObject*>(b->m_clientObject)));
}

bool PhysicsWorld::Inside::Dispatcher::needsCollision(const btCollisionObject* a,
                                                      const btCollisionObject* b) {
    return btCollisionDispatcher::needsCollision(a, b) && !data_of(a)->body.ignores(data_of(b)->body);
}

void PhysicsWorld::Inside::wake_near(const Aabb& box) {
    bodies_within(moving, box.grown(0.1f), [](BodyData& data) {
        if (data.body.kind() == Body::Kind::rigid && data.object) data.object->activate();
    });
}

// --- a step ------------------------------------------------------------------------------------------------

// Takes over the fields that game code writes, and looks which bodies are near.
void PhysicsWorld::Inside::prepare(BodyData& data, float dt) {
    const RigidBody& it = as_rigid(data);
    btRigidBody& body = *data.rigid();
    body.setGravity({0, -gravity * it.gravity_scale, 0});
    body.setFriction(it.friction), body.setRestitution(it.bounce);
    body.setLinearVelocity(body.getLinearVelocity() * std::max(1 - it.linear_damping * dt, 0.0f));
    body.setAngularVelocity(body.getAngularVelocity() * std::max(1 - it.angular_damping * dt, 0.0f));
    float reach = 0;
    if (it.continuous) {
        Vec3 size = data.tree.bounds().size() * glm::abs(data.scale);
        reach = std::min(size.x, std::min(size.y, size.z)) * 0.25f;
    }
    body.setCcdMotionThreshold(reach), body.setCcdSweptSphereRadius(reach);

    Vec3 way = from_bullet(body.getLinearVelocity()) * (2 * dt);
    Aabb near = data.bounds.grown(kNear);
    near.add({near.min + way, near.max + way});
    auto join = [&](BodyData& other) {
        if (!other.simulated && other.body.kind() != Body::Kind::area && may_bump(data, other))
            other.place_object();
    };
    bodies_within(still, near, join);
    bodies_within(moving, near, join);
}

void PhysicsWorld::Inside::simulate(float dt) {
    for (BodyData* data : rigid) {
        const RigidBody& it = as_rigid(*data);
        if (!data->simulated) continue;
        if (std::max(it.mass, kLeastMass) != data->mass || it.center_of_mass * data->scale != data->center)
            data->new_object = true;
        if (it.only_static != data->only_static) data->only_static = it.only_static, data->new_filter = true;
        if (data->new_object || data->new_filter) data->changed();
    }
    settle();
    loose.clear();
    std::ranges::copy_if(rigid, std::back_inserter(loose), &BodyData::moved_by_forces);
    auto moves = [](const BodyData& data) {
        return data.simulated && !data.driven() && data.object->isActive();
    };
    for (BodyData* data : rigid)
        if (moves(*data)) prepare(*data, dt);
    simulation.stepSimulation(dt, 0);
    for (BodyData* data : rigid)
        if (moves(*data)) data->read_back();
    for (BodyData* data : carried) {  // what is not placed again stands still
        btRigidBody* it = data->rigid();
        if (!data->driven()) continue;
        it->setLinearVelocity({0, 0, 0}), it->setAngularVelocity({0, 0, 0});
        it->setInterpolationWorldTransform(it->getWorldTransform());
        it->forceActivationState(ISLAND_SLEEPING);
    }
    carried.clear();
    find_touches();
}

void PhysicsWorld::Inside::find_touches() {
    struct Now {
        BodyData* data;
        uint64_t other;
    };
    std::vector<Now> now;
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& m = *dispatcher.getManifoldByIndexInternal(i);
        BodyData* sides[2] = {data_of(m.getBody0()), data_of(m.getBody1())};
        for (int side = 0; side < 2; ++side) {
            BodyData& data = *sides[side];
            if (data.body.kind() != Body::Kind::rigid || !as_rigid(data).reports_contacts) continue;
            const btManifoldPoint* deepest = nullptr;
            for (int c = 0; c < m.getNumContacts(); ++c) {
                const btManifoldPoint& p = m.getContactPoint(c);
                if (p.getDistance() <= 0.005f && (!deepest || p.getDistance() < deepest->getDistance()))
                    deepest = &p;
            }
            if (!deepest) continue;
            Body& other = sides[1 - side]->body;
            now.push_back({&data, other.id()});
            if (std::find(data.touches.begin(), data.touches.end(), other.id()) != data.touches.end())
                continue;
            data.touches.push_back(other.id());
            const btVector3& point =
                side == 0 ? deepest->getPositionWorldOnB() : deepest->getPositionWorldOnA();
            touched.push_back({static_cast<RigidBody*>(&data.body), &other, from_bullet(point),
                               from_bullet(deepest->m_normalWorldOnB) * (side == 0 ? 1.0f : -1.0f)});
        }
    }
    for (BodyData* data : rigid)
        std::erase_if(data->touches, [&](uint64_t other) {
            return std::none_of(now.begin(), now.end(),
                                [&](const Now& n) { return n.data == data && n.other == other; });
        });
}

// --- what callers see --------------------------------------------------------------------------------------

void RigidBody::enter() {
    Body::enter();
    set_blended(true);
}

Vec3 RigidBody::velocity() const {
    return frozen_ ? Vec3(0) : from_bullet(data_->made_rigid().getLinearVelocity());
}
Vec3 RigidBody::angular_velocity() const {
    return frozen_ ? Vec3(0) : from_bullet(data_->made_rigid().getAngularVelocity());
}

Vec3 RigidBody::velocity_at(Vec3 point) const {
    Vec3 middle = world()(center_of_mass);
    return velocity() + glm::cross(angular_velocity(), point - middle);
}

void RigidBody::set_velocity(Vec3 v) {
    if (frozen_) return;
    data_->made_rigid().setLinearVelocity(to_bullet(v));
    wake();
}

void RigidBody::set_angular_velocity(Vec3 v) {
    if (frozen_) return;
    data_->made_rigid().setAngularVelocity(to_bullet(v));
    wake();
}

void RigidBody::push(Vec3 force, Vec3 point) {
    if (frozen_) return;
    wake();
    data_->made_rigid().applyForce(to_bullet(force), to_bullet(point - world()(center_of_mass)));
}

void RigidBody::push(Vec3 force) { push(force, world()(center_of_mass)); }

void RigidBody::turn(Vec3 torque) {
    if (frozen_) return;
    wake();
    data_->made_rigid().applyTorque(to_bullet(torque));
}

void RigidBody::impulse(Vec3 impulse, Vec3 point) {
    if (frozen_) return;
    wake();
    data_->made_rigid().applyImpulse(to_bullet(impulse), to_bullet(point - world()(center_of_mass)));
}

void RigidBody::impulse(Vec3 impulse_) { impulse(impulse_, world()(center_of_mass)); }

void RigidBody::set_frozen(bool on) {
    if (frozen_ == on) return;
    frozen_ = on;
    btRigidBody& it = data_->made_rigid();
    it.setLinearVelocity({0, 0, 0}), it.setAngularVelocity({0, 0, 0});
    it.clearForces();
    data_->new_object = true;
    data_->changed();
}

bool RigidBody::at_rest() const { return frozen_ || !data_->object || !data_->object->isActive(); }
void RigidBody::wake() { data_->made_rigid().activate(true); }

}  // namespace engine
