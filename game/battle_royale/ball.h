#pragma once
// The football of the stadium. Whoever runs or drives into it kicks it, and bullets knock it about. The host's rolls;
// those of clients glide to where it tells.
#include "game/shared/bodies.h"
#include "game/shared/fighter.h"

namespace game {

class Ball : public BallBody {
public:
    static constexpr float RADIUS = 0.11f, KICK_DIST = 0.75f;  // [m]

    static const std::vector<Ball*>& all();  // a ball's place here is its number on all machines
    Ball();
    void push(Vec3 speed);  // [m/s] that it gains
    void net_target(Vec3 place, Quat rotation);

    void enter() override;
    void leave() override;
    void step(float dt) override;
    void frame(float dt) override;

private:
    struct Near {  // a fighter or a car that is or was close by
        Ref<Body> who;
        float wait = 0;                 // [s] until he may kick it again
        std::optional<Vec3> seen = {};  // where he was in the last step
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
