#pragma once
// A door that swings on its hinge, away from the fighter who opens it. Soldiers, vehicles and sight stop at its
// leaf.
//
//     Door& door = root.add(Door::make({0.5f, 0.36f, 0.24f}, 1.2f, 2.05f, 1));
//     door.set_local(hinge);  // the leaf reaches from there along +x
#include <string>
#include <vector>

#include "engine/physics/physics.h"
#include "engine/tree/timing.h"
#include "game/shared/events.h"
#include "game/shared/usable.h"

namespace game {
using namespace engine;

class Door : public AnimatedBody, public Usable {
public:
    static constexpr float OPEN_ANGLE = radians(100), SWING_TIME = 0.35f;
    static constexpr float VIEW_RANGE = 110;  // [m]

    // Styles: 0 two panels, 1 six panels, 2 planks, 3 glazed.
    static std::unique_ptr<Door> make(Color color, float width = 1.4f, float height = 2.2f, int style = 0);

    float width = 1.4f, height = 2.2f;  // [m]
    bool is_open = false;
    Vec3 center() const { return world()(Vec3(width / 2, 1, 0)); }  // of the leaf, 1 m up; moves with it
    void toggle(Vec3 from);
    void open_from(Vec3 from);
    void close();
    // By a player of another machine, who is shown here a little late and may still seem to run through.
    void shut_behind(const Fighter* who);
    bool was_just_shut_by(const Fighter& who) const;
    DoorMove last_move(Fighter* by) const;
    void let_pass(const Body& who);  // while the door is open: bots plan no way round its leaf
    // While the door is open or swings, and until the car has left the doorway.
    void give_way(const Body& car);

    // All doors of the scene whose leaf may lie that near; the caller measures exactly.
    static std::vector<Door*> near(Vec3 point, float radius);

    float usable_dist(const Fighter& by) const override;
    std::string use_label(const Fighter& by) const override;
    void use(Fighter& by) override;
    void enter() override;
    void leave() override;

private:
    void swing(float angle, std::string_view sound);
    bool touches(const Body& car) const;
    bool behind_wall(const Fighter& by) const;
    float shut_ = 0;       // [rad] its yaw when closed
    Vec3 opened_from_{0};  // the side from which it was opened last
    Ref<const Fighter> shut_by_;
    int64_t shut_at_ = 0;  // [ms]
    Running swinging_;
    std::vector<Ref<Body>> passing_;
};

}  // namespace game
