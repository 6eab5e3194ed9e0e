// How characters move, by exact distances between the capsule and what is near (nearest.h).
//
// The capsule keeps kGap to all things and counts as touching at half of that. What glides along a wall or a
// floor stays at the full gap, so flush boxes and triangles have no edge that could stop it.
#include <algorithm>

#include "engine/physics/world.h"

namespace engine {

namespace {

constexpr float kGap = 0.005f;  // metres kept to everything
constexpr float kTouch = 0.0025f;
constexpr float kLeans = 0.015f;     // [m] from a wall that was in the way
constexpr float kRests = 0.005;      // [m] of a step along a slope that is none
constexpr float kSameWall = 0.99f;   // between two normals
constexpr float kSamePlace = 1e-3f;  // between two axes
constexpr float kFall = 25;          // [m/s2] over the edge of a slope, quicker than a fall
constexpr float kSlides = 6;         // [m/s] down what is too steep to stand on; feet brake there
constexpr float kBrakes = 40;        // [1/s]
constexpr float kFoot = 0.005f;      // radius of what feels for the ground below its middle
constexpr float kCarries = 1;  // a floor that is further away than this a step later has jumped without it

Vec3 up(float by) { return {0, by, 0}; }

}  // namespace

// One move, or one question, of a character.
class Mover {
public:
    Mover(const CharacterBody& body, Vec3 from, float height, const Aabb& reach)
        : body_(body), height_(height), around_(scratch()) {
        assert(body.data_->world);  // a class that overrides enter() calls the one of its base
        PhysicsWorld::Inside& world = *body.data_->world;
        world.settle();
        around_.clear(from);
        Aabb region = probe(Vec3(0)).bounds().grown(2 * kGap);
        region = {region.min + from + reach.min, region.max + from + reach.max};
        if (body.collides())
            gather(
                world, region, [&](const Body& other) { return stops(other); }, around_);
    }

    struct Carried {  // by the floor
        Vec3 velocity{0};
        Vec3 after{0};  // [m] that it went on after the last move, and will after this one
    };
    void move(CharacterBody& body, float dt, const Carried& carried);
    static void ride(CharacterBody& body);

    Probe probe(Vec3 at) const {
        float r = body_.radius();
        return {at + up(r), at + up(std::max(height_ - r, r)), r};
    }
    Contact cast(Vec3 at, Vec3 way, const Body* without = nullptr) const {
        return around_.cast(probe(at), way, kTouch, without);
    }
    // How much of a way stays free when the gap is kept.
    static float free_way(const Contact& contact, Vec3 way) {
        float length = glm::length(way);
        if (!contact) return length;
        float closing = -glm::dot(way, contact.normal) / length;
        return std::max(contact.at * length - (kGap - kTouch) / std::max(closing, 0.1f), 0.0f);
    }
    bool walkable(Vec3 normal) const { return normal.y >= std::cos(body_.max_slope) - 1e-4f; }
    const NearbyPieces& around() const { return around_; }

private:
    static NearbyPieces& scratch() {
        thread_local NearbyPieces around;
        return around;
    }
    bool stops(const Body& other) const {
        return (other.layer() & body_.mask()) && other.kind() != Body::Kind::area && &other != &body_ &&
               !(other.owner_body == &body_) && !other.ignores(body_);
    }
    void stand_off(const Contact& contact) { at_ += contact.normal * (kGap - kTouch); }
    Vec3 any_side() const;
    void get_free();
    void shift(Vec3 way);
    void walk(Vec3 velocity, float dt);
    Vec3 along_walls(Vec3 wished) const;
    void meet(Vec3 wall);
    void lean_on_walls(Vec3 wished, float dt);
    bool is_held(Vec3 wished, Vec3 from, float dt) const;
    float climb(Vec3 heading) const;
    void follow_floor(float from_height, float way, float dt);
    Contact ground_below(float reach) const;
    void sink(float height);
    bool wedged();
    void fly(Vec3 velocity, float dt);
    Vec3 braked(Vec3 velocity, std::span<const Contact> touched, float dt) const;
    void stand_on(const Contact& contact) {
        floor_ = contact.piece->body, normal_ = foot_normal_ = contact.normal;
    }
    void touch_wall(const Contact& contact) { wall_ = true, wall_normal_ = contact.normal; }

    const CharacterBody& body_;
    float height_;
    NearbyPieces& around_;
    Vec3 at_{0};                 // from where it began
    Vec3 velocity_{0};           // as it comes out
    Vec3 normal_{0, 1, 0};       // of the floor below its middle
    Vec3 foot_normal_{0, 1, 0};  // of what its round foot touches
    Body* floor_ = nullptr;      // none: in the air
    bool wall_ = false;
    Vec3 wall_normal_{0};
    struct Wall {
        Vec3 normal;
        float nearer = 0;  // [m/s] at which it may come nearer
    };
    std::vector<Wall> walls_;  // in the way of this walk
    float descent_ = 0;
};

// On a floor that moves, the velocity is that on the floor. Whoever jumps or steps off keeps the floor's speed.
void Mover::move(CharacterBody& body, float dt, const Carried& carried) {
    Vec3 from = around_.base;
    const Body* stood_on = body.on_floor_ ? body.floor_.get() : nullptr;
    bool& rides = body.data_->rides;
    if (stood_on && !rides) {
        body.velocity -= flat(carried.velocity);
        shift(-carried.after);
    }
    velocity_ = body.wished_ = body.velocity;
    descent_ = body.descent_;
    bool on_floor = body.on_floor_ && velocity_.y <= 0;
    normal_ = body.floor_normal_, foot_normal_ = body.foot_normal_;
    get_free();
    if (on_floor)
        walk(velocity_, dt);
    else
        fly(velocity_, dt);
    rides = stood_on && floor_ == stood_on;
    if (stood_on && !rides) {
        velocity_ += carried.velocity;
        shift(carried.after);
    }

    body.velocity = velocity_;
    body.on_floor_ = floor_ != nullptr;
    body.on_wall_ = wall_;
    if (wall_) body.wall_normal_ = wall_normal_;
    body.floor_normal_ = floor_ ? normal_ : kUp;
    body.foot_normal_ = floor_ ? foot_normal_ : kUp;
    body.floor_ = floor_;
    body.descent_ = floor_ ? descent_ : 0;
    body.data_->leans_on.clear();
    for (const Wall& it : walls_) body.data_->leans_on.push_back(it.normal);
    bool rests = velocity_ == Vec3(0) && glm::length(at_) < 1e-4f;
    if (!rests) body.set_world_position(from + at_);
    body.stood_at_ = body.world_position();
    if (floor_) body.floor_spot_ = floor_->world().inverse()(body.stood_at_);
}

// Two who stand in the very same place, as when both have just appeared there, go to any side. Each is moved on its own
// machine: with a rule both would go to the same side, and on together for ever.
Vec3 Mover::any_side() const { return from_yaw_forward(float(body_.game().fx_rng.real(0, 2 * kPi))); }

// Out of what overlaps it. What moves may push it, but not through a wall: a closing door passes instead.
void Mover::get_free() {
    for (bool moving : {false, true})
        for (int turn = 0; turn < 8; ++turn) {
            Probe here = probe(at_);
            Aabb bounds = here.bounds();
            Nearest worst;
            worst.distance = -1e-4f;
            for (const Piece& piece : around_.pieces) {
                if (!piece.bounds.touches(bounds) || (piece.body->kind() != Body::Kind::still) != moving)
                    continue;
                Nearest near = around_.nearest(here, piece);
                if (near.distance >= worst.distance) continue;
                worst = near;
                const bool same_place = piece.kind == Piece::Kind::round &&
                                        near.distance + here.radius + piece.radius < kSamePlace;
                if (same_place) worst.normal = any_side();
            }
            if (worst.normal == Vec3(0)) break;
            float out = kGap - worst.distance;
            Vec3 way = worst.normal * out;
            if (walkable(worst.normal)) way = up(out / worst.normal.y);  // or it would creep downhill
            Contact wall = moving ? cast(at_, way) : Contact();
            at_ += normalise(way) * free_way(wall, way);
            if (wall) break;
        }
}

void Mover::shift(Vec3 way) {
    if (way != Vec3(0)) at_ += normalise(way) * free_way(cast(at_, way), way);
}

// How much it rises for each metre ahead. On the edge of a kerb or the crest of a slope the foot's contact
// and the ground below the middle differ: the flatter way is the right one.
float Mover::climb(Vec3 heading) const {
    float foot = -glm::dot(heading, foot_normal_) / foot_normal_.y;
    float ground = -glm::dot(heading, normal_) / normal_.y;
    return std::max(std::min(foot, ground), std::min(std::max(foot, ground), 0.0f));
}

// What walls leave of a horizontal velocity: all of it, the way along one of them, or nothing in a corner.
Vec3 Mover::along_walls(Vec3 wished) const {
    // On ground that rises, a wall that leans back recedes, and a ceiling comes nearer.
    auto level = [&](const Wall& wall) {
        return flat(wall.normal) - flat(normal_) * (wall.normal.y / normal_.y);
    };
    auto too_fast = [&](Vec3 way, const Wall& wall) {  // into it
        return std::max(-glm::dot(way, level(wall)) - wall.nearer, 0.0f);
    };
    auto is_free = [&](Vec3 way) {
        return std::ranges::all_of(
            walls_, [&](const Wall& wall) { return too_fast(way, wall) <= 1e-4f * glm::length(wished); });
    };
    if (is_free(wished)) return wished;
    for (const Wall& wall : walls_) {
        const Vec3 out = level(wall);
        const Vec3 way = wished + out * (too_fast(wished, wall) / std::max(glm::dot(out, out), 1e-6f));
        if (is_free(way)) return way;
    }
    return Vec3(0);
}

void Mover::meet(Vec3 wall) {
    std::erase_if(walls_, [&](const Wall& it) { return glm::dot(it.normal, wall) > kSameWall; });
    walls_.push_back({wall});
}

// What was in the way in the last step is so from the beginning of the next. Found anew each time, one after the other,
// walls would push it to and fro.
void Mover::lean_on_walls(Vec3 wished, float dt) {
    const Probe here = probe(at_);
    const Aabb reach = here.bounds().grown(kLeans);
    for (Vec3 before : body_.data_->leans_on) {
        Nearest wall;
        for (const Piece& piece : around_.pieces) {
            if (!piece.bounds.touches(reach)) continue;
            const Nearest near = around_.nearest(here, piece);
            const bool same = glm::dot(near.normal, before) > kSameWall && !walkable(near.normal);
            if (same && near.distance < wall.distance) wall = near;
        }
        if (wall.distance > kLeans) continue;
        meet(wall.normal);
        walls_.back().nearer = std::max(wall.distance - kGap, 0.0f) / dt;
        if (glm::dot(wished, wall.normal) < 0) wall_ = true, wall_normal_ = wall.normal;
    }
}

// Before a rough slope it rests until it really gets on, and where it has trembled for a moment, until it wants to go
// another way. Along a wall it creeps, however slowly.
bool Mover::is_held(Vec3 wished, Vec3 from, float dt) const {
    constexpr float kAwhile = 0.25f, kStays = 0.05f;  // [s, m]
    constexpr float kSameWay = 0.995f, kFree = 0.9f;  // cosine; share of the way that it wanted to go
    const auto slope = [&](const Wall& it) { return it.normal.y > 0.2f && glm::dot(it.normal, wished) < 0; };
    BodyData::Held& held = body_.data_->held;
    const Vec3 here = around_.base + at_, way = normalise(wished);
    const float gone = flat_distance(at_, from), wanted = glm::length(wished) * dt;
    if (std::ranges::none_of(walls_, slope)) return false;
    if (flat_distance(here, held.at) > kStays || glm::dot(way, held.way) < kSameWay || gone > kFree * wanted)
        held = {here, way};
    held.time += dt;
    return gone < kRests || held.time > kAwhile;
}

// On the floor only the horizontal velocity counts. The way bends with the ground and keeps its length.
void Mover::walk(Vec3 velocity, float dt) {
    const Vec3 wished = flat(velocity), from = at_;
    lean_on_walls(wished, dt);
    velocity = along_walls(wished);
    float speed = glm::length(velocity), left = speed * dt, gone = 0;
    for (int turn = 0; turn < 6 && left > 1e-6f; ++turn) {
        Vec3 heading = velocity / speed;
        Vec3 way = normalise(heading + up(climb(heading))) * left;
        Contact contact = cast(at_, way);
        at_ += way * contact.at;
        gone += glm::length(flat(way)) * contact.at;
        left *= 1 - contact.at;
        if (!contact) break;
        stand_off(contact);
        if (walkable(contact.normal)) {
            normal_ = foot_normal_ = contact.normal;
            continue;
        }
        touch_wall(contact);
        meet(contact.normal);
        velocity = along_walls(wished);
        float slowed = glm::length(velocity);
        left *= slowed / speed;
        speed = slowed;
        if (speed < 1e-4f) velocity = Vec3(0), left = 0;
    }
    velocity_ = velocity;
    if (is_held(wished, from, dt)) at_ = from, gone = 0, velocity_ = Vec3(0);
    follow_floor(from.y, gone, dt);
}

// Down to the ground, or up to the gap over it.
void Mover::follow_floor(float from_height, float gone, float dt) {
    // A long stride may end high over a crest or over a slope that leads down.
    float reach =
        std::max(body_.snap_down, gone * std::tan(body_.max_slope)) + std::max(at_.y - from_height, 0.0f);
    Vec3 from = at_ + up(kGap);  // it may stand nearer than the gap
    Vec3 way = up(-kGap - reach);
    Contact foot = cast(from, way);
    bool holds = foot && walkable(foot.normal);
    float rest = from.y + way.y * foot.at + (holds ? (kGap - kTouch) / foot.normal.y : 0);
    float natural = (descent_ + kFall * dt) * dt;  // what a fall that goes on would take it down in this step
    float held = holds ? std::max(natural, body_.snap_down) : natural;
    bool falls_away = !holds || from_height - rest > held + kGap;

    // The round foot touches slopes and edges beside its middle. The way goes on as the ground below the
    // middle.
    Contact below;
    // Rolling over an edge, the foot is higher above the next step than the step is deep.
    float rolls = foot && !holds ? body_.radius() * (1 - std::cos(body_.max_slope)) : 0;
    if (falls_away || foot.normal.y < 0.9999f) below = ground_below(reach + rolls);
    if (below && !walkable(below.normal)) below = {};
    floor_ = holds ? foot.piece->body : below ? below.piece->body : nullptr;
    foot_normal_ = holds ? foot.normal : kUp;
    normal_ = below ? below.normal : kUp;

    if (falls_away && (!below || gone == 0) && wedged()) {
        at_.y = from_height;
        if (!below) floor_ = body_.floor();
        return;
    }
    if (falls_away && !below) {  // an abyss
        sink(from_height - natural);
        velocity_.y = -natural / dt;
        floor_ = nullptr;
        return;
    }
    // Its foot was set on what is too steep, and slides back.
    if (foot && !holds && glm::dot(foot.normal, velocity_) < 0) meet(foot.normal);
    if (falls_away) {  // a slope is followed however long the stride
        float slope = std::sqrt(1 - normal_.y * normal_.y) / normal_.y;
        float most = std::max(held, gone * slope * 1.1f + kGap);
        if (!holds || from_height - rest > most) {
            sink(from_height - most);
            rest = at_.y;
        }
    }
    at_.y = rest;
    descent_ = std::max(from_height - rest, 0.0f) / dt;
    // A step down leads level: the next edge begins a new fall. Over the rim of a steep hillside the way goes on down, or a
    // runner would sail far over it.
    if (!holds) return;
    const Contact ground = below ? below : ground_below(reach + body_.radius());
    const float level = ground ? std::max(ground.normal.y, 0.1f) : 1;
    descent_ = std::min(descent_, gone / dt * std::sqrt(1 - level * level) / level);
}

// The ground below its middle, however steep. Beside an edge the feeler slips off it and tries again.
Contact Mover::ground_below(float reach) const {
    Vec3 knee = at_ + up(body_.radius()), way = up(kFoot - body_.radius() - reach - 2 * kGap);
    Contact ground = around_.cast({knee, knee, kFoot}, way, kTouch);
    if (!ground || walkable(ground.normal)) return ground;
    knee += normalise(flat(ground.normal)) * (3 * kFoot);
    return around_.cast({knee, knee, kFoot}, way, kTouch);
}

// Between things that are each too steep to stand on, and yet it does not sink.
bool Mover::wedged() {
    constexpr float kTry = 0.03f;
    Vec3 here = at_;
    sink(at_.y - kTry);
    bool holds = here.y - at_.y < 0.4f * kTry;  // down a slope of 50 degrees it would come further
    at_ = here;
    return holds;
}

// Down to a height, along an edge that is in the way.
void Mover::sink(float height) {
    Vec3 way = up(std::min(height - at_.y, 0.0f));
    for (int turn = 0; turn < 3; ++turn) {
        Contact edge = cast(at_, way);
        at_ += way * edge.at;
        if (!edge) return;
        stand_off(edge);
        if (walkable(edge.normal)) return;
        way *= 1 - edge.at;
        way -= edge.normal * glm::dot(way, edge.normal);
    }
}

// The steeper a slope is, the less the feet hold; along a wall they do not. What glides down a slope touches it in every
// other step.
Vec3 Mover::braked(Vec3 velocity, std::span<const Contact> touched, float dt) const {
    const float speed = glm::length(velocity);
    if (velocity.y >= 0 || speed <= kSlides) return velocity;
    const float wall = std::cos(radians(80)), slope = std::cos(radians(70));
    float grip = body_.on_wall_ ? smoothstep(wall, slope, body_.wall_normal_.y) : 0;
    for (const Contact& it : touched)
        if (!walkable(it.normal)) grip = std::max(grip, smoothstep(wall, slope, it.normal.y));
    return velocity * (lerp(speed, kSlides, ease(grip * kBrakes, dt)) / speed);
}

void Mover::fly(Vec3 velocity, float dt) {
    float left = dt, fall = velocity.y, from_height = at_.y;
    Contact planes[6];
    int count = 0;
    for (int turn = 0; turn < 6 && left > 1e-6f && velocity != Vec3(0); ++turn) {
        Vec3 way = velocity * left;
        Contact contact = cast(at_, way);
        at_ += way * contact.at;
        left *= 1 - contact.at;
        if (!contact) break;
        stand_off(contact);
        if (walkable(contact.normal) && velocity.y <= 0) {
            stand_on(contact);
            descent_ = 0;
            walk(velocity, left);
            return;
        }
        if (!walkable(contact.normal)) touch_wall(contact);
        Vec3 before = velocity;
        velocity -= contact.normal * glm::dot(velocity, contact.normal);
        if (!walkable(contact.normal) && velocity.y > std::max(before.y, 0.0f)) {  // nobody runs up a wall
            Vec3 wall = normalise(flat(contact.normal));
            velocity = before - wall * std::min(glm::dot(before, wall), 0.0f);
        }
        for (int i = 0; i < count; ++i) {
            if (glm::dot(velocity, planes[i].normal) > -1e-4f * glm::length(velocity)) continue;
            Vec3 crease = normalise(glm::cross(planes[i].normal, contact.normal));
            velocity = crease * glm::dot(before, crease);
            for (int j = 0; j < count; ++j)
                if (j != i && glm::dot(velocity, planes[j].normal) < -1e-4f) velocity = Vec3(0);
        }
        planes[count++] = contact;
    }
    velocity_ = braked(velocity, std::span(planes).first(size_t(count)), dt);
    // Held in a crack it counts as standing, or it could never jump out.
    if (fall < 0 && count > 0 && at_.y - from_height > 0.4f * fall * dt && wedged()) {
        stand_on(planes[count - 1]);
        normal_ = foot_normal_ = kUp;
        velocity_.y = 0;
    }
}

// Goes with what it stands on.
void Mover::ride(CharacterBody& body) {
    Body* floor = body.floor_.get();
    if (!floor || !body.on_floor_ || floor->kind() == Body::Kind::still || !floor->inside()) return;
    Vec3 from = body.world_position();
    if (from != body.stood_at_) {  // it has been placed elsewhere since
        body.floor_ = nullptr;
        return;
    }
    Vec3 way = floor->world()(body.floor_spot_) - from;
    float length = glm::length(way);
    if (length < 1e-5f) return;
    if (length > kCarries) {
        body.floor_ = nullptr;
        return;
    }
    body.data_->carried += way;
    Aabb reach{glm::min(way, Vec3(0)), glm::max(way, Vec3(0))};
    Mover mover(body, from, body.height_, reach);
    Contact contact = mover.cast(Vec3(0), way, floor);
    body.set_world_position(from + way * (free_way(contact, way) / length));
    body.stood_at_ = body.world_position();
    if (contact) body.floor_spot_ = floor->world().inverse()(body.stood_at_);
}

void PhysicsWorld::Inside::ride() {
    for (size_t i = 0; i < characters.size(); ++i)
        Mover::ride(static_cast<CharacterBody&>(characters[i]->body));
}

// --- what callers see --------------------------------------------------------------------------------------

CharacterBody::CharacterBody(float radius, float height)
    : Body(Kind::character, 1, 1), radius_(radius), height_(height) {
    add_shape(capsule_shape(radius, height), {Mat3(1), {0, height / 2, 0}});
}

void CharacterBody::enter() {
    Body::enter();
    set_blended(true);
}

void CharacterBody::set_height(float height) {
    if (height == height_) return;
    height_ = height;
    set_shape(0, capsule_shape(radius_, height), {Mat3(1), {0, height / 2, 0}});
}

void CharacterBody::leave_floor() {
    on_floor_ = false;
    floor_ = nullptr;
    descent_ = 0;
}

void CharacterBody::move(float dt) {
    Mover::Carried carried{.after = data_->carried};
    Mover::ride(*this);
    carried.velocity = std::exchange(data_->carried, Vec3(0)) / dt;
    float far = (glm::length(velocity) + glm::length(carried.velocity)) * dt + kGap;
    float down = std::max(snap_down, far * std::tan(max_slope)) + far;
    Mover(*this, world_position(), height_, {Vec3(-far, -down, -far), Vec3(far)}).move(*this, dt, carried);
}

CharacterBody::Blocked CharacterBody::test(Vec3 from, Vec3 motion) const {
    Mover mover(*this, from, height_, {glm::min(motion, Vec3(0)), glm::max(motion, Vec3(0))});
    Contact contact = mover.cast(Vec3(0), motion);
    if (!contact) return {false, glm::length(motion), Vec3(0), nullptr};
    return {true, Mover::free_way(contact, motion), contact.normal, contact.piece->body};
}

float CharacterBody::step_up(Vec3 from, Vec3 motion, float height) {
    constexpr float kBeyond = 0.04f;  // further than it wanted to go, so that it stands on the step
    constexpr float kLeastRise = 0.02f;
    if (!on_wall_) return 0;  // a steep slope shortens the way too
    motion = flat(motion);
    float wanted = glm::length(motion);
    if (wanted < 0.005f) return 0;

    Vec3 ahead = motion / wanted, raised = up(height);
    const float far = wanted + kBeyond + radius_;
    Mover mover(*this, from, height_, {Vec3(-far, 0, -far), Vec3(far, height, far)});
    if (mover.cast(Vec3(0), raised)) return 0;
    // Whoever brushes along a wall climbs the steps beside it too.
    const Contact wall = mover.cast(raised, ahead * (wanted + kBeyond));
    if (wall && !mover.walkable(wall.normal)) {
        const Vec3 out = normalise(flat(wall.normal));
        motion -= out * std::min(glm::dot(motion, out), 0.0f);
        wanted = glm::length(motion);
        if (wanted < 0.005f) return 0;
        ahead = motion / wanted;
    }
    float way = wanted + kBeyond;
    for (int turn = 0; turn < 2; ++turn) {
        Vec3 over = raised + ahead * way;
        if (mover.cast(raised, ahead * way)) return 0;
        Contact step = mover.cast(over, -raised);
        if (!step || step.point.y > height) return 0;
        Vec3 place = over - raised * step.at + up((kGap - kTouch) / std::max(step.normal.y, 0.1f));
        if (!mover.walkable(step.normal)) {
            // Its round foot rests on the edge of the step: further on it stands.
            float aside = std::sqrt(1 - step.normal.y * step.normal.y);
            way += radius_ * std::max(aside - 0.9f * std::sin(max_slope), 0.0f) + kGap;
            continue;
        }
        if (place.y < kLeastRise) return 0;
        velocity.x = wished_.x, velocity.z = wished_.z;
        // It has come nearly as far as it wanted: the next move takes the step, and begins at full speed.
        if (flat_distance(world_position(), from) > 0.7f * wanted) return 0;
        float before = world_position().y;
        set_world_position(from + place);
        on_floor_ = true;
        data_->rides = data_->rides && floor_.get() == step.piece->body;
        floor_ = step.piece->body;
        floor_normal_ = kUp, foot_normal_ = step.normal;
        stood_at_ = world_position();
        floor_spot_ = floor_->world().inverse()(stood_at_);
        descent_ = 0;
        return stood_at_.y - before;
    }
    return 0;
}

bool CharacterBody::fits(Vec3 at, float with_height) const {
    Mover mover(*this, at, with_height, {Vec3(0), Vec3(0)});
    Probe here = mover.probe(Vec3(0));
    for (const Piece& piece : mover.around().pieces)
        if (mover.around().nearest(here, piece).distance < -kGap) return false;
    return true;
}

}  // namespace engine
