#pragma once
// The player rides along cables, and up and down ropes.
#include "engine/scene/sound.h"
#include "game/player/activity.h"

namespace game {

class Zipline;

class ZiplineRide : public Activity {
public:
    explicit ZiplineRide(Player& player) : Activity(player, Turn::busy) {}
    void start(Zipline& line, int end);  // boards at its end 0 or 1
    bool step(float dt, Vec2) override;
    void end() override;
    std::string_view name() const override;

private:
    void along_cable(float dt);
    void along_rope(float dt);
    void hang_at(Vec3 place, Vec3 speed);
    void let_go(Vec3 push, float dt);

    Ref<Zipline> line_;
    int from_ = 0;  // the end where the player got on
    float t_ = 0;   // along a rope: -1 to 0 from the roof to it, up to 1 on it, 1 to 2 from it to the roof
    bool hangs_ = false;
    SoundPlayer* sound_ = nullptr;
};

}  // namespace game
