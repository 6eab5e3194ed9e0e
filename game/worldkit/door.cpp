#include "game/worldkit/door.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/clock.h"
#include "game/core/sound/sfx.h"
#include "game/shared/bodies.h"
#include "game/shared/doors.h"
#include "game/shared/events.h"
#include "game/shared/fighter.h"
#include "game/shared/luck.h"

namespace game {
namespace {

// The doors of a scene, in squares of the ground.
class DoorGrid : public Doors {
public:
    static DoorGrid& of_current() { return Game::current().scene_state<DoorGrid>(); }

    void add(Door& door) {
        if (!Doors::present()) make_current();
        if (std::ranges::find(all_, &door) == all_.end()) all_.push_back(&door);
        stale_ = true;
    }
    void remove(const Door& door) {
        std::erase(all_, &door);
        stale_ = true;
    }

    std::vector<Door*> near(Vec3 point, float radius) {
        if (stale_) sort_in();
        std::vector<Door*> found;
        const IVec2 from = cell_of(point - Vec3(radius)), to = cell_of(point + Vec3(radius));
        for (int x = from.x; x <= to.x; ++x)
            for (int z = from.y; z <= to.y; ++z)
                if (auto cell = cells_.find(key(x, z)); cell != cells_.end())
                    found.insert(found.end(), cell->second.begin(), cell->second.end());
        return found;
    }

    void open_near(Vec3 where, float reach, Fighter& by) override {
        constexpr float kSwing = 0.5f;  // [m] more, for leaves that have moved since they were sorted in
        for (Door* door : near(where, reach + kSwing))
            if (glm::distance(door->center(), where) < reach && !door->was_just_shut_by(by)) {
                const bool opens = !door->is_open;
                door->open_from(where), door->let_pass(by);
                if (opens) Events::current().door_moved(door->last_move(&by));
            }
    }

    void give_way(const Body& car) override {
        constexpr float kReach = 7;  // [m]
        for (Door* door : near(car.world_position(), kReach)) door->give_way(car);
    }

    void move(const DoorMove& it) override {
        constexpr float kReach = 2;  // [m]
        for (Door* door : near(it.hinge, kReach))
            if (hangs_at(*door, it.hinge)) it.opens ? door->open_from(it.from) : door->shut_behind(it.by);
    }

    std::vector<DoorMove> open_ones() const override {
        std::vector<DoorMove> open;
        for (const Door* door : all_)
            if (door->is_open) open.push_back(door->last_move(nullptr));
        return open;
    }

    void open_these(const std::vector<DoorMove>& open) override {
        for (Door* door : all_)
            if (std::ranges::none_of(open, [&](const DoorMove& it) { return hangs_at(*door, it.hinge); }))
                door->close();
        for (const DoorMove& it : open) move(it);
    }

private:
    static constexpr float GRID = 16;  // [m]
    static bool hangs_at(const Door& door, Vec3 hinge) {
        constexpr float kSame = 0.1f;  // [m]
        return glm::distance(door.world_position(), hinge) < kSame;
    }
    static IVec2 cell_of(Vec3 p) { return {floor_i(p.x / GRID), floor_i(p.z / GRID)}; }
    static uint64_t key(int x, int z) { return uint64_t(uint32_t(x)) << 32 | uint32_t(z); }
    void sort_in() {
        cells_.clear();
        for (Door* door : all_) {
            const IVec2 cell = cell_of(door->center());
            cells_[key(cell.x, cell.y)].push_back(door);
        }
        stale_ = false;
    }

    std::vector<Door*> all_;  // they take themselves out when they leave
    std::unordered_map<uint64_t, std::vector<Door*>> cells_;
    bool stale_ = false;
};

}  // namespace

void Door::enter() {
    AnimatedBody::enter();
    DoorGrid::of_current().add(*this);
}

void Door::leave() {
    DoorGrid::of_current().remove(*this);
    AnimatedBody::leave();
}

std::vector<Door*> Door::near(Vec3 point, float radius) { return DoorGrid::of_current().near(point, radius); }

// --- opening -----------------------------------------------------------------------------------------------

void Door::toggle(Vec3 from) { is_open ? close() : open_from(from); }

void Door::open_from(Vec3 from) {
    if (is_open) return;
    // At rest it stands where its doorway is; one that is just closing still knows.
    if (!swinging_.active()) shut_ = rotation().y;
    const Vec3 across = world().basis * from_yaw(shut_ - rotation().y)[2];
    is_open = true;
    opened_from_ = from;
    swing(glm::dot(from - world_position(), across) > 0 ? OPEN_ANGLE : -OPEN_ANGLE, "eventos/porta_abre");
}

void Door::close() {
    if (!is_open) return;
    is_open = false;
    std::erase_if(passing_, [this](const Ref<Body>& who) {
        if (who && who->kind() == Kind::rigid) return false;  // give_way() notices when the car has gone
        if (who) ignore(*who, false);
        return true;
    });
    swing(0, "eventos/porta_fecha");
}

void Door::shut_behind(const Fighter* who) {
    close();
    shut_by_ = who;
    shut_at_ = Clock::milliseconds();
}

DoorMove Door::last_move(Fighter* by) const { return {by, world_position(), opened_from_, is_open}; }

bool Door::was_just_shut_by(const Fighter& who) const {
    constexpr int64_t kLate = 1000;  // [ms]
    return shut_by_ == &who && Clock::milliseconds() - shut_at_ < kLate;
}

void Door::let_pass(const Body& who) {
    if (!is_open || ignores(who)) return;
    ignore(who);
    passing_.push_back(const_cast<Body*>(&who));
}

void Door::give_way(const Body& car) {
    const bool moves = is_open || swinging_.active();
    if (moves == ignores(car) || (!moves && touches(car))) return;
    ignore(car, moves);
    std::erase_if(passing_, [&](const Ref<Body>& who) { return who.get() == &car; });
    if (moves) passing_.push_back(const_cast<Body*>(&car));
}

bool Door::touches(const Body& car) const {
    constexpr float kRoom = 0.2f;  // [m]
    const ShapePtr leaf = box_shape({width + kRoom, height, kRoom});
    const std::vector<Body*> all = PhysicsWorld::of_current().overlapping(
        *leaf, world() * Transform{Mat3(1), {width / 2, height / 2, 0}}, {.mask = collision::world});
    return std::ranges::find(all, &car) != all.end();
}

void Door::swing(float angle, std::string_view sound) {
    // Shutting it from the next room, one hears the latch in the doorway, not the leaf behind the wall.
    const Vec3 doorway =
        world_position() + world().basis * (from_yaw(shut_ - rotation().y) * Vec3(width / 2, 1, 0));
    const float pitch = luck(0.95f, 1.05f);
    Sfx::play_at(parent(), doorway, Sfx::pick(sound, 3), -2, pitch, 35, this);
    swinging_.stop();
    swinging_ = Tween(*this)
                    .to<float>(
                        SWING_TIME, Curve::sine_in_out, shut_ + angle, [this] { return rotation().y; },
                        [this](float yaw) { set_yaw(yaw); })
                    .running();
}

// --- for the one who plays ---------------------------------------------------------------------------------

float Door::usable_dist(const Fighter& by) const {
    constexpr float kHands = 3;  // [m] nobody uses what is further away, so walls in between don't matter
    const float away = glm::distance(by.world_position(), center()) - 0.3f;
    return away < kHands && behind_wall(by) ? kInfinity : away;
}

// Neither its leaf nor its doorway is seen: the key is meant for something else.
bool Door::behind_wall(const Fighter& by) const {
    const Vec3 chest = by.world_position() + Vec3(0, 1.1f, 0);
    auto hidden = [&](Vec3 there) {
        return bool(PhysicsWorld::of_current().ray(chest, there, {.mask = collision::world, .self = &by}));
    };
    const Mat3 shut = world().basis * from_yaw(is_open ? shut_ - rotation().y : 0);
    return hidden(center()) && hidden(world_position() + shut * Vec3(width / 2, 1, 0));
}

std::string Door::use_label(const Fighter&) const { return is_open ? "[F] Fechar porta" : "[F] Abrir porta"; }

void Door::use(Fighter& by) {
    toggle(by.world_position());
    Events::current().door_moved(last_move(&by));
}

}  // namespace game
