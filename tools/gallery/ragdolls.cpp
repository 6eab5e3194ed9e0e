/*
 * Two scenes of bodies that fall: in one the camera visits the dead of a bot fight, in the other
 * soldiers in a yard are shot at a steady beat. Shooter and Mourner keep only references to the
 * yard and the maze, so these must outlive them.
 */
#include <cstdlib>

#include "tools/gallery/bot_maze.h"
#include "tools/gallery/fall_yard.h"

namespace {

using namespace gallery;

class Shooter : public Object {
public:
    explicit Shooter(FallYard& yard) : yard_(yard) {}
    void step(float dt) override {
        // wait_ begins at 0, so the first shot falls in the first step.
        wait_ -= dt;
        if (wait_ > 0) return;
        wait_ = 0.9f;
        yard_.shoot();
    }

private:
    FallYard& yard_;
    float wait_ = 0;
};

// Goes to whoever has just fallen in a fight and looks there for a while.
class Mourner : public Camera {
public:
    explicit Mourner(BotMaze& maze) : maze_(maze) {}
    void frame(float dt) override {
        looked_ += dt;
        // Takes the first dead fighter in the list's order who is not the present one. If there is
        // none, the camera stays where it is and the search is repeated each frame.
        if (!who_ || who_->alive || looked_ > 2.6f)
            for (const Ref<Fighter>& it : maze_.combatants)
                if (it && !it->alive && it != who_) {
                    who_ = it, looked_ = 0;
                    // The place is fixed once per body; only the direction follows the hips as the
                    // body moves.
                    from_ = it->world_position() + from_yaw(it->rotation().y) * Vec3(1.2f, 1.7f, -2.6f);
                    break;
                }
        if (!who_) return;
        set_position(from_);
        const auto* skeleton = who_->find<Skeleton>();
        look_at(skeleton ? skeleton->in_world(skeleton->find_bone("Hips")).origin : who_->world_position());
    }

private:
    BotMaze& maze_;
    Ref<Fighter> who_;
    Vec3 from_{0, 12, 20};
    float looked_ = 0;
};

}  // namespace

GALLERY("deaths", "Bots fight in a maze; the camera goes to whoever falls") {
    sunshine(root);
    BotMaze& maze = root.add<BotMaze>();
    Camera& camera = root.add<Mourner>(maze);
    camera.fov = 60;
    camera.make_current();
}

GALLERY("ragdolls",
        "Soldiers are shot one after another on stairs, slopes and a ledge; EYE=\"x y z x y z\" looks from "
        "there to there") {
    Vec3 eye{3, 5.5f, 13}, at{2.5f, 0.8f, -1};
    // Numbers that EYE leaves out keep their defaults: three numbers move the eye alone.
    if (const char* words = std::getenv("EYE"))
        std::sscanf(words, "%f %f %f %f %f %f", &eye.x, &eye.y, &eye.z, &at.x, &at.y, &at.z);
    look_from(root, eye, at, 55);
    sunshine(root);
    root.add<Shooter>(root.add<FallYard>());
}
