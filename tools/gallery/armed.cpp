// Every gun in a soldier's hands, from the left and from ahead. DOES=stand, aim, fire, crouch, crouch_aim, crouch_walk,
// walk, run, sprint, lie or reload; SKIN=skins/jogador takes another soldier, PITCH=0.5 aims up [rad].
#include <cstdlib>
#include <string_view>

#include "game/bots/bot_body.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/teams.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;
using game::BotBody, game::Posture;

struct Doing {
    std::string_view name;
    BotBody::Motion motion;
};
const Doing kDoings[] = {
    {"stand", {}},
    {"aim", {.aims = true}},
    {"fire", {.firing = true, .aims = true}},
    {"crouch", {.posture = Posture::crouches}},
    {"crouch_aim", {.posture = Posture::crouches, .aims = true}},
    {"crouch_walk", {.velocity = {0, 0, -1.5f}, .posture = Posture::crouches, .aims = true}},
    {"walk", {.velocity = {0, 0, -1.6f}}},
    {"run", {.velocity = {0, 0, -4}, .aims = true}},
    {"sprint", {.velocity = {0, 0, -6.2f}}},
    {"lie", {.posture = Posture::lies, .aims = true}},
    {"reload", {.reloading = true}},
};

BotBody::Motion chosen() {
    const char* does = std::getenv("DOES");
    const char* pitch = std::getenv("PITCH");
    BotBody::Motion it;
    for (const Doing& doing : kDoings)
        if (does && doing.name == does) it = doing.motion;
    if (pitch) it.aim_pitch = float(std::atof(pitch));
    return it;
}

struct Armed : Placed {
    BotBody* body = nullptr;
    BotBody::Motion motion = chosen();
    void frame(float dt) override { body->_animate(motion, dt); }
};

}  // namespace

GALLERY("armed", "Every gun in a soldier's hands; DOES=crouch_aim and others") {
    constexpr std::string_view kGuns[] = {"ak47",    "m4a1",    "scar",   "ump45",   "mp5",   "kriss",
                                          "shotgun", "benelli", "awm",    "barrett", "groza", "rambo",
                                          "rpg",     "pistola", "magnum", "mark23"};
    sunshine(root, {-0.6f, 0.8f, 0.7f});
    const char* skin = std::getenv("SKIN");
    for (int i = 0; i < 16; ++i) {
        const Vec3 at{1.5f * float(i % 8) - 5.25f, i < 8 ? 2.3f : 0, 0};
        MeshObject& ground = root.add<MeshObject>(make_mesh(box_surface({1.45f, 0.05f, 2})));
        ground.set_position(at - Vec3(0, 0.025f, 0));
        ground.change().material = make_material({0.45f, 0.45f, 0.43f});
        Armed& one = root.add<Armed>();
        one.set_position(at);
        one.set_yaw(i % 2 ? 1.9f : 2.6f);
        one.body = &one.add<BotBody>();
        one.body->dress(skin ? skin : "skins/swat", "", game::Teams::color(2));
        one.body->hold(game::WeaponData::get_def(kGuns[i]), i % 3 ? "" : "1x", "");
    }
    look_from(root, {-0.3f, 2.2f, 16}, {-0.3f, 2.05f, 0}, 17.5f);
}
