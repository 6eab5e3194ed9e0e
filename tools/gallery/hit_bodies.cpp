// What bullets meet of fighters, in green over what one sees of them.
#include "engine/net/late.h"
#include "game/bots/bot.h"
#include "game/shared/collision.h"
#include "game/weapons/combat.h"
#include "tools/gallery/gallery.h"

namespace {

using namespace gallery;
using namespace game;

constexpr float kSettled = 1.2f;  // [s]
constexpr uint16_t kFlags[] = {NF_ALIVE,           NF_ALIVE | NF_CROUCH, NF_ALIVE | NF_LIE | NF_CROUCH,
                               NF_ALIVE | NF_DOWN, NF_ALIVE | NF_CLIMB,  NF_ALIVE | NF_SWIM};

class HitBody : public Placed {
public:
    HitBody(Vec3 at, uint16_t flags, float yaw) : state_{.place = at, .yaw = yaw, .flags = flags} {}
    void enter() override {
        auto made = make<Bot>();
        made->puppet = true;
        made->set_position(state_.place);
        bot_ = &parent()->add(std::move(made));
        state_.weapon = WeaponData::wire_index("ak47");
        dots_ = &add<InstancedMesh>();
        dots_->mesh = make_mesh(box_surface(Vec3(0.016f)));
        MaterialPtr green = make_material({0.1f, 1, 0.2f, 0.5f});
        green->unshaded = true;
        green->blend = Blend::alpha;
        green->depth_test = false;
        dots_->change().material = green;
        dots_->change().never_culled = true;
        dots_->change().shadow = Shadow::off;
    }
    void step(float dt) override {
        bot_->net_push(seconds_now(), state_);
        time_ += dt;
        if (time_ < kSettled || !dots_->instances.empty()) return;
        for (float x = -1.6f; x < 1.6f; x += 0.04f)
            for (float y = -0.1f; y < 2.2f; y += 0.04f) {
                const Vec3 at = state_.place + Vec3(x, y, 0);
                const Hit hit = Combat::meet(at + Vec3(0, 0, 3), at - Vec3(0, 0, 3),
                                             {.mask = game::collision::world | game::collision::bullets});
                if (hit && &Combat::owner_of(*hit.body) == bot_)
                    dots_->instances.push_back(InstancedMesh::instance({Mat3(1), at}));
            }
        dots_->changed();
    }

private:
    Replica::State state_;
    Bot* bot_ = nullptr;
    InstancedMesh* dots_ = nullptr;
    float time_ = 0;
};

}  // namespace

GALLERY("hit_bodies", "What bullets meet of fighters in each posture, from the side and from behind") {
    sunshine(root, {-0.6f, 0.8f, 0.7f});
    int i = 0;
    for (const uint16_t flags : kFlags) {
        for (const float yaw : {kPi / 2, 0.0f}) {
            root.add<HitBody>(Vec3(3.1f * float(i % 4) - 4.65f, 2.4f * float(2 - i / 4), 0), flags, yaw);
            ++i;
        }
    }
    look_from(root, {0, 3.3f, 30}, {0, 3.3f, 0}, 14);
}
