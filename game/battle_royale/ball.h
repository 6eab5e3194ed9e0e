#pragma once
// The football of the stadium. Fighters that run into it and cars kick it, and bullets knock it about. On the host
// it rolls; on clients it glides to where the host tells.
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"

namespace game {

class Ball : public BallBody {
public:
    static constexpr float RADIUS = 0.11f, KICK_DIST = 0.75f;  // [m]

    static const std::vector<Ball*>& all();  // a ball's place here is its number on all machines
    Ball();
    void push(Vec3 speed);  // [m/s] that is added to its own
    void net_target(Vec3 place, Quat rotation);

    void enter() override;
    void leave() override;
    void step(float dt) override;
    void frame(float dt) override;

private:
    struct Near {  // a fighter or a car that is or was close to the ball
        Ref<Body> who;
        float wait = 0;                 // [s] until it may kick the ball again
        std::optional<Vec3> seen = {};  // where it was in the last step
        Vec3 moved(Vec3 here, Vec3 speed, float dt);
    };
    void feel(Fighter& who, float dt);
    void feel(VehicleBody& car, float dt);
    Near& known(Body& who);
    void lose(const Body& who);
    void kick(Vec3 away, Vec3 speed);

    std::vector<Near> near_;
    struct Pose {
        Vec3 place;
        Quat rotation;
    };
    std::optional<Pose> told_;
    Vec3 home_{0};
};

}  // namespace game
