#pragma once
// What stands behind physics.h. Bodies are kept twice: in two trees of our own, which queries read from any
// number of threads, and in the physics library's world, which moves the rigid ones.
#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <btBulletDynamicsCommon.h>

#include <memory>
#include <vector>

#include "engine/physics/nearest.h"
#include "engine/physics/physics.h"
#include "engine/physics/solid.h"

namespace engine {

inline btVector3 to_bullet(Vec3 v) { return {v.x, v.y, v.z}; }
inline Vec3 from_bullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btMatrix3x3 to_bullet(const Mat3& m) {
    return {m[0].x, m[1].x, m[2].x, m[0].y, m[1].y, m[2].y, m[0].z, m[1].z, m[2].z};
}
inline Mat3 from_bullet(const btMatrix3x3& m) {
    return {from_bullet(m.getColumn(0)), from_bullet(m.getColumn(1)), from_bullet(m.getColumn(2))};
}

struct BodyData;

struct JointInside {
    JointInside(BodyData& a, BodyData& b, std::unique_ptr<btTypedConstraint> made);
    ~JointInside();
    void attach();  // once both bodies are in the simulation
    void detach();
    void release(BodyData* end);  // called when a body goes, and the joint with it
    BodyData* ends[2];
    std::unique_ptr<btTypedConstraint> constraint;
    bool attached = false;
};

struct BodyData {
    explicit BodyData(Body& body) : body(body) {}
    static BodyData& of(Body& body) { return *body.data_; }
    ~BodyData();
    BodyData(const BodyData&) = delete;

    Body& body;
    PhysicsWorld::Inside* world = nullptr;  // while it is inside
    size_t waiting = 0;                     // its place in the list of the changed, counted from 1
    bool new_shapes = true;                 // for queries
    bool new_object = true;                 // for the simulation: other shapes, size or mass
    bool new_filter = false;                // other layers or exceptions
    bool writing = false;                   // the simulation itself moves it

    // --- for queries ---------------------------------------------------------------------------------------
    struct Part {
        Transform at, inverse;  // in the body
        ShapePtr shape;
        const Solid* solid;
        int index;
    };
    std::vector<Part> parts;  // in the tree's order
    BoxTree tree;
    Transform place, inverse;
    Aabb bounds;
    btDbvtNode* leaf = nullptr;
    std::vector<Vec3> leans_on;  // normals of the walls that were in a character's way in its last move
    struct Held {                // a character before a slope that is too steep
        Vec3 at{0}, way{0};      // where it is held, and the way that it wants to go
        float time = 0;          // [s]
    } held;
    // How far a character's floor has carried it since its last move. Its velocity is that on the floor from the
    // move after the one with which it has come onto it.
    Vec3 carried{0};
    bool rides = false;

    // --- for the simulation --------------------------------------------------------------------------------
    std::vector<std::unique_ptr<btCollisionShape>> shapes;  // the last is the whole
    std::unique_ptr<btCollisionObject> object;
    bool simulated = false;    // stands in the library's world, as most do only near a rigid one
    Vec3 scale{1}, center{0};  // that its shapes were built with
    float mass = 0;
    bool only_static = false;
    std::vector<uint64_t> touches;  // bodies that a rigid one reported and has not left since
    std::vector<JointInside*> joints;

    bool driven() const;  // takes part as something that is moved by its placement
    bool moved_by_forces() const { return body.kind() == Body::Kind::rigid && !driven(); }
    bool near_rigid() const;  // one that it could bump into
    bool takes_part() const;  // in the library's world, where it is now
    bool moves() const { return body.kind() != Body::Kind::still; }
    btRigidBody* rigid() const { return btRigidBody::upcast(object.get()); }
    btRigidBody& made_rigid();  // may be called before the body enters

    void changed();  // takes the change in at the next query
    void take_in();  // shapes, placement, filter
    void take_out();
    void build_parts();
    btCollisionShape* build_whole();
    void build_object();
    void build_rigid(btCollisionShape& whole);
    void place_object();  // into the library's world, or anew
    void leave_simulation();
    void read_back();  // where the simulation has moved it
    void update_leaf();
    btTransform object_place() const;
};

struct PhysicsWorld::Inside {
    explicit Inside(Game& game);
    ~Inside();

    Game& game;
    btDbvt still, moving;
    std::vector<BodyData*> changed;  // null where one has gone meanwhile
    std::vector<BodyData*> characters, rigid, areas;
    std::vector<BodyData*> loose;  // the rigid ones that forces moved in the last step, or could have moved
    // Moved by their placement since the last step, which the simulation has yet to hear.
    std::vector<BodyData*> carried;
    size_t count = 0;
    float gravity = 9.8f;
    int64_t last_step = 0;

    struct Filter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    } filter;
    struct Dispatcher : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
    };
    btDefaultCollisionConfiguration configuration;
    Dispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld simulation{&dispatcher, &broadphase, &solver, &configuration};

    struct Touch {
        Ref<RigidBody> body;
        Ref<Body> other;
        Vec3 point, normal;
    };
    std::vector<Touch> touched;

    void settle();
    void ride();  // moves what stands on a moving body
    void simulate(float dt);
    void prepare(BodyData& data, float dt);
    void find_touches();
    void report_areas();
    void wake_near(const Aabb& box);  // wakes bodies that may have lost their support
};

BodyData* data_of(const btCollisionObject* object);
bool may_bump(const BodyData& a, const BodyData& b);
bool touching(const BodyData& area, const BodyData& body);

// Which bodies a query finds.
struct Sees {
    const Query& query;
    bool operator()(const Body& body) const {
        if (!(body.layer() & query.mask) || (body.kind() == Body::Kind::area && !query.areas)) return false;
        if (query.self && belongs(body, *query.self)) return false;
        for (const Body* left_out : query.without)
            if (left_out && belongs(body, *left_out)) return false;
        return true;
    }
    static bool belongs(const Body& body, const Body& to) { return &body == &to || body.owner_body == &to; }
};

// Calls visit(BodyData&) for all bodies whose box touches this one.
template <class Visit>
void bodies_below(const btDbvtNode& node, const btDbvtVolume& volume, Visit& visit) {
    if (!Intersect(node.volume, volume)) return;
    if (node.isleaf()) return visit(*static_cast<BodyData*>(node.data));
    bodies_below(*node.childs[0], volume, visit);
    bodies_below(*node.childs[1], volume, visit);
}
template <class Visit>
void bodies_within(const btDbvt& tree, const Aabb& box, Visit&& visit) {
    if (tree.m_root)
        bodies_below(*tree.m_root, btDbvtVolume::FromMM(to_bullet(box.min), to_bullet(box.max)), visit);
}

// Collects all bodies near a place that `sees` lets through, as pieces.
template <class See>
void gather(const PhysicsWorld::Inside& world, const Aabb& region, See&& sees, NearbyPieces& to) {
    Aabb there{region.min - to.base, region.max - to.base};
    auto take = [&](const BodyData& data) {
        if (!data.bounds.touches(region) || !sees(data.body)) return;
        Transform place{data.place.basis, data.place.origin - to.base};
        data.tree.within(region.moved_by(data.inverse), [&](uint32_t first, uint32_t count) {
            for (uint32_t i = first; i < first + count; ++i) {
                const BodyData::Part& part = data.parts[i];
                to.add(*part.shape, part.solid, place * part.at, there, &data.body, part.index);
            }
        });
    };
    bodies_within(world.still, region, take);
    bodies_within(world.moving, region, take);
}

}  // namespace engine
