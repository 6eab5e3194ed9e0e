#include "engine/physics/world.h"

#include <algorithm>

#include "engine/base/clock.h"

namespace engine {

PhysicsWorld& PhysicsWorld::of_current() { return Game::current().state<PhysicsWorld>(); }

PhysicsWorld::PhysicsWorld(Game& game) : inside_(std::make_unique<Inside>(game)) {}
PhysicsWorld::~PhysicsWorld() = default;

PhysicsWorld::Inside::Inside(Game& game) : game(game) {
    simulation.setForceUpdateAllAabbs(false);
    simulation.getSolverInfo().m_numIterations = 20;
    simulation.getPairCache()->setOverlapFilterCallback(&filter);
}

PhysicsWorld::Inside::~Inside() = default;

void PhysicsWorld::Inside::settle() {
    if (changed.empty()) return;
    for (size_t i = 0; i < changed.size(); ++i) {
        BodyData* data = changed[i];
        if (!data) continue;
        data->waiting = 0;
        data->take_in();
    }
    changed.clear();
}

void PhysicsWorld::settle() { inside_->settle(); }
void PhysicsWorld::set_gravity(float g) { inside_->gravity = g; }
float PhysicsWorld::gravity() const { return inside_->gravity; }
size_t PhysicsWorld::bodies() const { return inside_->count; }
int64_t PhysicsWorld::last_step_microseconds() const { return inside_->last_step; }

void PhysicsWorld::step(float dt) {
    if (inside_->game.paused) return;
    int64_t start = Clock::microseconds();
    inside_->ride();
    inside_->settle();
    inside_->simulate(dt);
    inside_->last_step = Clock::microseconds() - start;
}

void PhysicsWorld::contacts() {
    if (inside_->game.paused) return;
    auto touched = std::exchange(inside_->touched, {});
    for (const auto& t : touched)
        if (t.body && t.other) t.body->touched(*t.other, t.point, t.normal);
    inside_->report_areas();
}

// --- areas -------------------------------------------------------------------------------------------------

std::vector<Body*> Area::inside_now() const {
    std::vector<Body*> all;
    for (const Ref<Body>& body : inside_)
        if (body) all.push_back(body.get());
    return all;
}

void PhysicsWorld::Inside::report_areas() {
    settle();
    struct Change {
        Ref<Area> area;
        Ref<Body> body;
        bool entered;
    };
    std::vector<Change> changes;
    for (BodyData* data : areas) {
        auto& area = static_cast<Area&>(data->body);
        std::vector<Ref<Body>> now;
        if (data->leaf)
            bodies_within(moving, data->bounds, [&](BodyData& other) {
                if (other.body.kind() == Body::Kind::area || !(other.body.layer() & area.mask()) ||
                    area.ignores(other.body))
                    return;
                if (touching(*data, other)) now.push_back(&other.body);
            });
        for (const Ref<Body>& body : area.inside_)
            if (std::find(now.begin(), now.end(), body) == now.end()) changes.push_back({&area, body, false});
        for (const Ref<Body>& body : now)
            if (std::find(area.inside_.begin(), area.inside_.end(), body) == area.inside_.end())
                changes.push_back({&area, body, true});
        area.inside_ = std::move(now);
    }
    for (const Change& change : changes)  // callbacks may free any of them
        if (change.area && change.body)
            (change.entered ? change.area->entered : change.area->left)(*change.body);
}

}  // namespace engine
