#pragma once
// Ammunition that lies on the ground. Loose boxes appear now and then and stay; each dead fighter leaves one that
// goes after a while. A fighter that walks over a box uses it up, but only people get rounds from it. The host
// decides; all machines make and remove boxes as ModeEvents tells them.
#include <vector>

#include "engine/tree/placed.h"
#include "game/shared/mode_events.h"

namespace game {

class Player;

class AmmoBoxes {
public:
    static constexpr int MAX_BOXES = 10;      // loose ones, after which no more appear
    static constexpr float BOX_EVERY = 12;    // [s]
    static constexpr float BOX_LIFE = 60;     // [s] that a dead fighter's box lies there
    static constexpr float PICK_DIST = 1.4f;  // [m]

    struct Box {
        int id;
        Ref<Placed> node;
        float born;  // [s] of match_time
        bool dropped;
    };
    const std::vector<Box>& boxes() const { return boxes_; }

    // --- who decides ---------------------------------------------------------------------------------------
    void _spawn_box(Vec3 place, bool dropped);
    void _update_boxes(float dt, const std::function<Vec3()>& random_spot);

    // --- every machine -------------------------------------------------------------------------------------
    void add(Object& parent, const AmmoBox& box);
    void remove(int id);
    void turn(float dt);
    static void _give_ammo(Player& me);

private:
    std::vector<Box> boxes_;  // the oldest first
    float _box_t = 0;         // [s] since the last loose one
};

}  // namespace game
