#pragma once
// A chest that stands on the island, and the crate that the supply plane drops. There are hundreds: a watcher looks
// at a few of them in each frame, and only those near the camera have a line round them, shadows, a hum and a frame
// callback of their own.
//
//     ChestBody& chest = Chest::place(world, {.pos = floor, .yaw = yaw, .kind = "raro"});
//     chest.opened.connect(*this, [](ChestBody& it) { ... });
#include <vector>

#include "engine/scene/sound.h"
#include "engine/tree/timing.h"
#include "game/shared/chest.h"

namespace engine {
class Emitter;
}

namespace game {

class Chest : public ChestBody {
public:
    // [m] to the camera at which it wakes; it sleeps again 8 m farther
    static constexpr float NEAR_RANGE = 60;
    static constexpr Vec3 CRATE_SIZE{1.25f, 0.5f, 0.76f}, PREMIUM_SIZE{1.3f, 0.68f, 0.72f};

    // A crate is in the air if the record says so.
    static ChestBody& place(Object& parent, const ChestRecord& record);
    static const std::vector<Chest*>& perto();     // chests near the camera, and crates that have landed
    static const std::vector<Chest*>& premiums();  // those with rare contents that are still closed
    static const std::vector<Chest*>& closed();    // all that are still closed, crates too
    // Of those the ones whose place is that near; a crate's place is where it lands.
    static std::vector<Chest*> closed_near(Vec3 point, float radius);
    static SoundPtr _hum_sound();

    void open() override;
    void reset() override;

    void enter() override;
    void leave() override;
    void frame(float dt) override;

protected:
    struct Lists {
        std::vector<Chest*> all, perto, premiums, closed;
        std::vector<Vec3> places;  // of `closed`, in its order: hundreds, which bots go through all the time
        size_t cursor = 0;         // the watcher's place in `all`
        Ref<Object> watcher;
    };
    static Lists& lists() { return Game::current().scene_state<Lists>(); }
    virtual void settle_in();  // sets up its shape, and adds it to the lists
    void list_closed(Vec3 place);
    virtual void build_look();
    virtual void swing_lid(bool open);
    void add_rims();
    void hum(bool on);
    void sound_here(std::string_view id, float pitch, float reference, float largest);

    Ref<Placed> lid_;
    float lid_open_ = 0;  // [rad] about its own x
    struct Hum {
        float reference = 2, largest = 18, volume_db = -14;
    } hum_sounds_;

private:
    friend class ChestWatch;
    void join_closed();
    void leave_closed();
    void set_near(bool near);
    void clear_rims();

    std::vector<Ref<Object>> rims_;
    Ref<SoundPlayer3D> hum_;
    Running lid_moves_;
    float hum_check_ = 0;  // [s] left
    bool near_ = false;
};

class SupplyDrop : public Chest {
public:
    static constexpr float FALL_SPEED = 6;  // [m/s]
    static constexpr Vec3 SIZE{1.55f, 1.15f, 1.55f};
    float ground_y = 0;  // where it lands

    bool falling() const override { return falling_; }
    void open() override;
    void reset() override {}
    ChestRecord record() const override;
    static std::unique_ptr<Emitter> make_smoke();

    void step(float dt) override;
    void frame(float) override {}

protected:
    void settle_in() override;
    void build_look() override;
    void swing_lid(bool open) override;

private:
    void shove_cars();
    void shove_people();
    void land();
    void lie();  // called once it lies on the ground
    bool falling_ = true, opens_on_landing_ = false;
    Ref<Placed> chute_;
    Ref<Emitter> smoke_;
};

}  // namespace game
