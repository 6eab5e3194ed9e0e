/*
 * Rolls a ball on the machine that is not a client and lets fighters and cars kick it, while on a
 * client the body is frozen and glides towards the last pose it was told. In each step the ball
 * looks for whoever is near, keeps a record of each of them to measure how fast it moves, and
 * turns contact into an impulse. The frame update serves only the frozen ball and waits until
 * net_target() has been called.
 */
#include "game/battle_royale/ball.h"

#include "engine/scene/drawable.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"

namespace game {
namespace {

constexpr float kSees = 3, kAgain = 0.35f;  // [m]; [s] between two kicks of the same one

struct Balls {
    std::vector<Ball*> all;
};
std::vector<Ball*>& balls() { return Game::current().scene_state<Balls>().all; }

}  // namespace

const std::vector<Ball*>& Ball::all() { return balls(); }

Ball::Ball() {
    name = "Bola";
    mass = 0.43f, bounce = 0.6f, friction = 0.6f;
    linear_damping = 0.35f, angular_damping = 0.6f;
    continuous = true;
    set_layers(collision::bullets, collision::world | collision::doors);
    add_shape(sphere_shape(RADIUS));
}

void Ball::enter() {
    BallBody::enter();
    set_blended(true);
    balls().push_back(this);
    set_frozen(Network::current().is_client());
    home_ = world_position();
    static const MeshPtr seen = [] {
        Surface it = sphere_surface(RADIUS, 20, 10);
        it.material = std::make_shared<Material>();
        it.material->program = "bola";
        return make_mesh(std::move(it), "ball");
    }();
    add<MeshObject>(seen);
}

void Ball::leave() {
    // The balls behind this one move up a place, so their numbers change with it.
    std::erase(balls(), this);
    BallBody::leave();
}

// --- where it rolls ----------------------------------------------------------------------------------------

void Ball::step(float dt) {
    constexpr float kLost = 60;  // [m] below its pitch
    // Asked in each step and not just on entering, so that a ball starts or stops rolling when
    // this machine's role changes.
    if (const bool shown = Network::current().is_client(); frozen() != shown) set_frozen(shown);
    if (frozen()) return;
    // The speed is cleared too, or the ball would arrive at home with all that it gained in the
    // fall.
    if (world_position().y < home_.y - kLost) set_world_position(home_), set_velocity(Vec3(0)), snap();
    for (Near& it : near_) it.wait = std::max(it.wait - dt, 0.0f);
    for (const Ref<Fighter>& one : Mode::current().combatants)
        if (one && one->alive && !one->vehicle) feel(*one, dt);
    for (VehicleBody* car : VehicleBody::all()) feel(*car, dt);
}

void Ball::feel(Fighter& who, float dt) {
    constexpr float kHigh = 1.2f;  // [m]
    const Vec3 here = who.world_position(), away = flat(world_position() - here);
    // lose() keeps the record and its wait, so stepping away and back does not allow an earlier
    // kick.
    if (std::abs(here.y - world_position().y) > kHigh || glm::length(away) > kSees) return lose(who);
    Near& it = known(who);
    // Measured before the tests below, so that the last place stays fresh even in steps without a
    // kick.
    const Vec3 speed = it.moved(here, who.velocity, dt);
    if (it.wait > 0 || glm::length(away) > KICK_DIST) return;
    it.wait = kAgain;
    kick(away, speed);
}

// Its box floats above the ground, and a ball would roll about between the wheels.
void Ball::feel(VehicleBody& car, float dt) {
    // In the car's own space, and with abs() one corner stands for all eight. The ball's radius is
    // added to the half box, so its centre can be tested as a point.
    const Vec3 here = glm::abs(car.world().inverse()(world_position())), half = car.fit.box / 2.0f + RADIUS;
    if (glm::any(glm::greaterThan(here, half + kSees))) return lose(car);
    Near& it = known(car);
    const Vec3 speed = it.moved(car.world_position(), car.velocity(), dt);
    if (it.wait > 0 || here.x > half.x || here.z > half.z || here.y > 2 * half.y || glm::length(speed) < 1)
        return;
    it.wait = kAgain;
    kick(world_position() - car.world_position(), speed);
}

Ball::Near& Ball::known(Body& who) {
    for (Near& it : near_)
        if (it.who == &who) return it;
    // Records of bodies that are gone are cleared only when a new one comes. This and
    // emplace_back() may move the others, so a reference from here is good only until the next
    // call.
    std::erase_if(near_, [](const Near& it) { return !it.who; });
    if (who.kind() == Kind::character) ignore(who);  // a fighter walks through the ball
    return near_.emplace_back(Near{.who = &who});
}

void Ball::lose(const Body& who) {
    for (Near& it : near_)
        if (it.who == &who) it.seen.reset();
}

// Of what is only shown here, its way tells more than its speed.
Vec3 Ball::Near::moved(Vec3 here, Vec3 speed, float dt) {
    // Without an earlier place the way is zero, and the given speed counts.
    const Vec3 way = seen ? (here - *seen) / std::max(dt, 0.001f) : Vec3(0);
    seen = here;
    return glm::length(way) > glm::length(speed) ? way : speed;
}

void Ball::kick(Vec3 away, Vec3 speed) {
    const float fast = glm::length(flat(speed));
    Vec3 way = normalise(flat(away));
    if (fast > 0.5f) way = normalise(0.4f * way + 0.6f * flat(speed) / fast);
    // A runner at 6 m/s gives 10.2 m/s along the ground and about 2.9 m/s upwards. One who stands
    // still gives 2, and from about 8.2 m/s on it stays at 14.
    const float power = std::clamp(1.7f * fast, 2.0f, 14.0f);
    push(way * power + kUp * (0.28f * power));
}

void Ball::push(Vec3 speed) {
    wake();
    // Multiplied by the mass, so that the ball's velocity changes by just this speed.
    impulse(speed * mass);
}

// --- on a client -------------------------------------------------------------------------------------------

void Ball::net_target(Vec3 place, Quat rotation) { told_ = {place, rotation}; }

void Ball::frame(float dt) {
    if (!frozen() || !told_) return;
    const float share = ease(14, dt);
    // quat_cast() needs a pure rotation, so the basis is made orthonormal first.
    const Quat now = glm::quat_cast(orthonormalised(world().basis));
    set_world(
        {glm::mat3_cast(slerp(now, told_->rotation, share)), lerp(world_position(), told_->place, share)});
}

}  // namespace game
