#pragma once
// The player from the plane to the ground: the flight, the fall and the parachute, which also breaks any other deep
// fall. A player who dies on the way falls on.
#include "engine/scene/sound.h"
#include "game/player/activity.h"

namespace game {

class SkyDrop : public Activity {
public:
    explicit SkyDrop(Player& player) : Activity(player, Turn::first) {}
    void board(Placed* plane, Vec3 velocity);
    void jump();               // out of the plane
    void drop(Vec3 velocity);  // from where the player is
    void open();
    void cut();
    void land();
    bool open_low();                            // opens it in an ordinary fall; false: it would not help
    void fall_dead(Vec3 velocity, bool chute);  // the player was shot on the way

    bool step(float dt, Vec2) override;
    void end() override;
    std::string_view name() const override;
    bool place_camera(float dt) override;  // behind the plane, while in it

private:
    void keep_on_map();
    void stop_at_edge(Vec3& wished);
    void fall(float dt, Vec3 wished);
    void glide(float dt, Vec3 wished, float sideways);
    void sink(float dt);
    bool touches_down() const;
    void howl();
    SoundPlayer& player_of(SoundPlayer*& player, const SoundPtr& sound, float volume_db);

    Ref<Placed> plane_, chute_;
    Vec3 plane_velocity_{0};
    float left_plane_at_ = -10;  // [s] on the player's clock
    Vec3 dead_speed_{0};
    bool dead_ = false;
    SoundPlayer *wind_ = nullptr, *flutter_ = nullptr, *pop_ = nullptr;
};

}  // namespace game
