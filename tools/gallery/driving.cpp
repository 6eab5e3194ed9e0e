// What drives on the proving ground: one car before each obstacle.
#include <cstdlib>

#include "game/bots/bot.h"
#include "game/cameras/match_cameras.h"
#include "game/cameras/spectator.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "game/vehicles/vehicle.h"
#include "tools/gallery/proving_ground.h"

namespace {

using namespace gallery;

const GroundPart cars(nullptr, [](Placed& root) {
    struct Parked {
        // Seen from above: the second number is the world's z, and the height comes from
        // ground_height.
        Vec2 at;
        float degrees;
        Color color;
    };
    const Parked all[] = {
        {{0, 34}, 0, {0.62f, 0.6f, 0.44f}},     // the road, and the wall at its end
        {{12, 10}, 0, {0.7f, 0.25f, 0.12f}},    // the ramp
        {{-9, 10}, 0, {0.3f, 0.4f, 0.5f}},      // the kerb
        {{30, 0}, -90, {0.3f, 0.36f, 0.2f}},    // the hills
        {{-34, -25}, 0, {0.8f, 0.78f, 0.7f}},   // parked on 12 degrees
        {{-54, -25}, 0, {0.2f, 0.22f, 0.24f}},  // and on 20
    };
    for (const Parked& it : all) {
        const Vec3 at{it.at.x, ground_height(it.at.x, it.at.y), it.at.y};
        game::Vehicle& car = game::Vehicle::spawn(root, "carro", at, radians(it.degrees), it.color);
        // HEALTH=0.35 leaves each car 35 % of its health. Text that isn't a number counts as 0,
        // because strtof returns that; without the variable the health stays as spawned.
        if (const char* share = std::getenv("HEALTH")) car.health *= std::strtof(share, nullptr);
    }
    // The height is fixed here instead of being asked from ground_height, and HEALTH doesn't touch
    // these two.
    for (float x : {-123.0f, -119.0f})  // on the lake, at its quay
        game::Vehicle::spawn(root, "jetski", {x, -0.7f, 21}, 0, {0.9f, 0.85f, 0.8f});
});

}  // namespace

GALLERY("hurt_cars", "How cars look that are about to explode: whole, at 45, 35, 25 and 10 %, and a wreck") {
    using namespace gallery;
    look_from(root, {0, 4.5f, 13}, {0, 1, 0}, 55);
    sunshine(root);
    floor(root, 120);
    root.add<StaticBody>().add_shape(box_shape({120, 1, 120}), {Mat3(1), {0, -0.5f, 0}});
    float x = -10;
    for (float share : {1.0f, 0.45f, 0.35f, 0.24f, 0.1f, 0.0f}) {
        game::Vehicle& car = game::Vehicle::spawn(root, "carro", {x, 0, 0}, 0, {0.62f, 0.6f, 0.44f});
        car.health *= share;
        // The 0 comes unchanged from the list, so comparing for equality holds. Setting the health
        // is no blow, so the wreck is made by a call of its own.
        if (share == 0) car._destroy();
        // The cars stand at -10, -6.5, -3, 0.5 and 4. The one at 10 % fails the test, so the wreck
        // after it is 10 m further on, at 14.
        x += share > 0.1f ? 3.5f : 10;
    }
}

// Cars in a row, each within reach of the next one's blast.
GALLERY("car_chain", "One of eight cars blows up, and takes the others along") {
    using namespace gallery;
    look_from(root, {16, 7, 14}, {0, 0, 0}, 55);
    sunshine(root);
    floor(root, 120);
    root.add<StaticBody>().add_shape(box_shape({120, 1, 120}), {Mat3(1), {0, -0.5f, 0}});
    game::Vehicle* first = nullptr;
    for (int i = 0; i < 8; ++i) {
        game::Vehicle& car =
            game::Vehicle::spawn(root, "carro", {5.0f * float(i) - 17.5f, 0, 0}, 0.1f * float(i));
        // The first keeps its full health until the blow below; the others have only 50, little
        // enough for a neighbour's blast to set them off.
        car.health = i == 0 ? car.health : 50;
        if (i == 0) first = &car;
    }
    // The pointer is used a second after this function has returned. It holds because the car
    // belongs to the scene, so don't remove the first car before then.
    after(root, 1, [first] { first->take_damage(2000, first->world_position(), nullptr, {}); });
}

namespace {

// Soldiers at one end of the land who have to be at the other: one in four likes to drive.
class LongWay : public Placed, public game::Mode {
public:
    // The mode is made current, and its habits and land are ready, before the first bot is added.
    // Each bot likewise gets its weapon, level and place before add takes it over; from then on
    // only the returned reference may be used, since made is empty.
    void enter() override {
        make_current();
        // This replaces all the habits at once, so drives has to be switched on after it.
        bot_habits = game::BotHabits::royale();
        bot_habits.drives = true;
        add_proving_ground(*this);
        for (int i = 0; i < 16; ++i) {
            auto made = make<game::Bot>();
            made->weapon_id = "ak47";
            made->random_level();
            const float x = 4.0f * float(i) - 30;
            // A little above the ground, so that the feet don't start inside it.
            made->set_position({x, ground_height(x, 45) + 0.1f, 45});
            combatants.emplace_back(&add(std::move(made)));
        }
        camera_ = &look_from(*this, {20, 14, 70}, {0, 0, 20});
    }
    // The bots start at z 45, so they have 210 m to go.
    Vec3 zone_pos() const override { return {0, 0, -165}; }
    game::ObjectiveSpot get_objective_spot(const game::Fighter&) override { return {zone_pos()}; }
    void frame(float dt) override {  // behind the first who drives
        for (const game::VehicleBody* it : game::VehicleBody::all()) {
            if (!it->driver) continue;
            const Transform car = it->drawn();
            // The third axis of the basis points backward, so the eye is 8 m behind the car,
            // whatever its pitch. The last offset is in world axes and doesn't turn with the car.
            const Vec3 eye = car.origin + normalise(flat(car.basis[2])) * 8.0f + Vec3(2, 3.2f, 0);
            // Only a share of the remaining way is covered per frame, so the camera glides when
            // another car becomes the first with a driver. With nobody driving, it stays where it
            // is.
            camera_->set_position(lerp(camera_->position(), eye, ease(5, dt)));
            camera_->look_at(car.origin + Vec3(0, 1, 0));
            return;
        }
    }

private:
    Camera* camera_ = nullptr;
};

// The player sees the first bot that drives: through its eyes, or as its car ran the player over.
class Watched : public LongWay {
public:
    // The base goes first: it makes the mode current and puts the land and the bots there. The
    // player must be in the tree before the match cameras are given it.
    void enter() override {
        LongWay::enter();
        state = State::PLAYING;
        auto made = make<game::Player>();
        made->set_position({40, ground_height(40, 60) + 0.1f, 60});
        me_ = &add(std::move(made));
        combatants.emplace_back(me_);
        add<game::MatchCameras>(*me_);
    }
    // Replaces the base's frame without calling it, so the camera that LongWay made doesn't follow
    // the cars here.
    void frame(float dt) override {
        constexpr float kSpeed = 12, kLong = 4;  // [m/s, s]
        if (seen_) return;
        for (const game::VehicleBody* it : game::VehicleBody::all()) {
            auto* driver = dynamic_cast<game::Fighter*>(it->driver.get());
            if (!driver || it->speed() < kSpeed) continue;
            // The time runs only in frames in which some driver is fast enough, and the return
            // keeps several fast cars from counting one frame twice. It isn't set back, so the 4 s
            // may be put together from different drivers; whoever is first in the list at the end
            // is the one shown.
            if ((time_ += dt) < kLong) return;
            seen_ = true;
            // Being set is enough: REPLAY=0 does the same as REPLAY=1.
            if (std::getenv("REPLAY")) {
                game::Damage damage;
                damage.name = "Atropelamento", damage.damage = 1000;
                me_->take_damage(1000, me_->world_position(), driver, damage);
            } else {
                add<game::Spectator>(*me_).target = driver;
            }
            return;
        }
    }

private:
    game::Player* me_ = nullptr;
    float time_ = 0;
    bool seen_ = false;
};

class AtTheWheel : public Placed, public game::Mode {
public:
    void enter() override {
        make_current();
        state = State::PLAYING;
        add_proving_ground(*this);
        auto made = make<game::Player>();
        made->set_position({40, ground_height(40, 60) + 0.1f, 60});
        combatants.emplace_back(&add(std::move(made)));
        // The player is the only combatant here, so front() is the player. Vehicles without a
        // driver are tried in the list's order until one lets it in; if none does, it stays on
        // foot.
        after(*this, 0.5f, [this] {
            for (game::VehicleBody* it : game::VehicleBody::all())
                if (!it->driver && combatants.front()->enter_vehicle(*it)) return;
        });
    }
};

}  // namespace

GALLERY("at_the_wheel", "The player drives; with PLAXEN_TOQUE=1 the buttons are under the thumbs") {
    root.add<AtTheWheel>();
}
GALLERY("watch_driver", "Through the eyes of a bot at the wheel; REPLAY=1 shows how it killed the player") {
    root.add<Watched>();
}
GALLERY("bots_drive", "Bots with a long way take cars, and get out near its end") { root.add<LongWay>(); }
