/*
 * Builds small moving scenes under a pivot that the caller gives. put_car and put_knife fit a
 * model and add emitters that glow beside it, with no code per frame here. put_shots and
 * put_throws add an object that makes its props in enter() and moves them in frame(). Those two
 * objects keep the pointer to their look, so the look must outlive them; without one they fall
 * back to white.
 */
#include "game/menu/prize_demos.h"

#include <algorithm>
#include <vector>

#include "engine/scene/light.h"
#include "engine/scene/particles.h"
#include "game/content/assets.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/weapon_data.h"
#include "game/menu/painted_vehicle.h"
#include "game/weapons/grenade.h"

namespace game {
namespace {

constexpr Color kWhite{1, 1, 1};

// Local emission keeps the particles in the emitter's own frame, so they turn along with the thing
// that burns.
Emitter& burning(Placed& in, Color color, int amount, float life, float size, float speed, float gravity) {
    Emitter& it = in.add(RankRewards::plaxens(color, amount, life, size, speed, gravity));
    it.emission.local = true;
    it.emission_changed();
    it.set_active(true);
    return it;
}

// --- tracers -------------------------------------------------------------------------------------------------
class TiroDemo : public Placed {
public:
    explicit TiroDemo(const TracerLook* look) : look_(look) {}

    void enter() override {
        constexpr float kLength = 1.25f;
        Placed& holder = add<Placed>();
        holder.set_position({1, -0.1f, 0});
        const Vec3 size = center(holder.add(Assets::gun(WeaponData::get_def("ak47"), 0.99f, "", "")));
        // The gun's length along x becomes 1.25: a model 1 long is scaled by 1.25. The lower limit
        // of 0.01 keeps a model without size from dividing by zero.
        holder.set_scale(kLength / std::max(size.x, 0.01f));

        const Color color = look_ ? look_->color : kWhite;
        // The glowing material and the mesh are made once here and shared by the shots that fire()
        // adds.
        glow_ = make_material(color.with_alpha(1));
        glow_->unshaded = true;
        glow_->set("emission_color", color);
        glow_->set("emission_energy", 3.0);
        const float thick = kThick * (look_ ? look_->thick : 1);
        shape_ = make_mesh(box_surface({kLong, thick, thick}));
        flash_ = &add<PointLight>();
        flash_->color = look_ ? look_->flash : kWhite;
        flash_->range = 2.5f, flash_->energy = 0;
        flash_->set_position(kMuzzle);
    }

    void frame(float dt) override {
        // Both clocks run down before fire() sets lit_ again, so the flash is lit in the frame of
        // the shot even if that frame lasted longer than 0.04 s.
        lit_ -= dt;
        next_ -= dt;
        if (next_ <= 0) {
            fire();
            // Adding to next_, instead of setting it, carries a late frame over into the next
            // wait. The count goes up first, so shots 5, 10, 15 are followed by the long pause: a
            // round takes 4 * 0.14 + 0.9 = 1.46 s.
            next_ += ++shots_ % kBurst == 0 ? 0.9f : 0.14f;
        }
        flash_->energy = lit_ > 0 ? 6 : 0;
        // A shot flies from x = 0.375 to -2.3 at 9 per second, about 0.3 s. Its pointer leaves the
        // list in the same step that frees it, so no later frame touches a freed object.
        std::erase_if(flying_, [&](MeshObject* it) {
            it->set_position(it->position() - Vec3(9 * dt, 0, 0));
            if (it->position().x > kEnd) return false;
            if (look_ && look_->burst) leave_sparks(it->position());
            it->free();
            return true;
        });
    }

private:
    static constexpr Vec3 kMuzzle{0.375f, -0.07f, 0};
    static constexpr float kLong = 0.55f, kThick = 0.012f, kEnd = -2.3f;
    static constexpr int kBurst = 5;

    void fire() {
        flying_.push_back(&add<MeshObject>(shape_));
        flying_.back()->change().material = glow_;
        flying_.back()->change().shadow = Shadow::off;
        flying_.back()->set_position(kMuzzle);
        lit_ = 0.04f;
    }
    void leave_sparks(Vec3 at) {
        Emitter& sparks = add(RankRewards::plaxens(look_->color, 10, 0.35f, 0.05f, 2.5f, -5));
        sparks.emission.one_shot = true;
        sparks.emission.at_once = 1;
        sparks.emission_changed();
        sparks.set_position(at);
        sparks.set_active(true);
        // The wait is longer than the 0.35 s that a spark lives, so the emitter goes only after
        // its last spark has faded.
        after(sparks, 0.8f, [&sparks] { sparks.free(); });
    }

    const TracerLook* look_;
    MaterialPtr glow_;
    MeshPtr shape_;
    PointLight* flash_ = nullptr;
    std::vector<MeshObject*> flying_;
    float next_ = 0, lit_ = 0;  // [s]
    int shots_ = 0;
};

// --- trails of grenades --------------------------------------------------------------------------------------
class GranadaDemo : public Placed {
public:
    explicit GranadaDemo(const TrailLook* look) : look_(look) {}

    void enter() override {
        holder_ = &add<Placed>();
        const Vec3 size = center(holder_->add(Grenade::make_model("frag")));
        holder_->set_scale(0.32f / std::max(size.y, 0.01f));
        // A missing look, or one with an amount of zero or less, counts as 24, which makes 72
        // particles below.
        const int amount = look_ && look_->amount > 0 ? look_->amount : 24;
        trail_ =
            &add(RankRewards::plaxens(look_ ? look_->color : kWhite, 3 * amount, 0.8f, 0.1f, 0.4f, 0.4f));
        trail_->emission.bounds = {Vec3(-4), Vec3(4)};  // it stays behind
        trail_->emission_changed();
        move();
    }

    void frame(float dt) override {
        // One unit of phase is a flight of 1.8 s. From 1 to 1.35 the grenade is hidden, a pause of
        // about 0.63 s, and then it starts anew.
        phase_ += dt / 1.8f;
        if (phase_ > 1.35f) phase_ = 0;
        turn_ -= 7 * dt;
        move();
    }

private:
    void move() {
        // The way stops at 1 during the pause. The path is a parabola from (1.7, -0.85) over its
        // top at (-0.1, 0.65) down to (-1.9, -0.85).
        const float way = std::min(phase_, 1.0f), bow = way - 0.5f;
        const Vec3 at{1.7f - 3.6f * way, 0.65f - 6 * bow * bow, 0};
        holder_->set_position(at);
        holder_->set_rotation({0, 0, turn_});
        trail_->set_position(at);
        const bool flies = phase_ < 1;
        holder_->set_visible(flies);
        // Past this line only a change between flight and pause goes on, so the trail isn't
        // restarted in each frame.
        if (trail_->active() == flies) return;
        trail_->set_active(flies);
        if (flies)
            trail_->restart();  // else the sparks of the pause would all appear where the last one fell
    }

    const TrailLook* look_;
    Placed* holder_ = nullptr;
    Emitter* trail_ = nullptr;
    float phase_ = 0, turn_ = 0;
};

}  // namespace

void put_car(Placed& pivot, std::string_view paint, float size) {
    Placed& car = pivot.add(vehicle_model("carro", paint, true));
    const Aabb box = Assets::bounds(car);  // before it moves: the flames stand in its own frame
    fit(car, size);
    const CarPaint* look = BattlePass::CAR_PAINTS.find(paint);
    // A paint whose fire color has no alpha doesn't burn, and an empty box gives no place for
    // flames.
    if (!look || look->fire.a <= 0 || box.empty()) return;
    // The offsets are shares of the box: a car 2 wide has its flames 0.8 to each side of the
    // center, close to the bottom.
    for (float side : {-0.4f, 0.4f})
        burning(car, look->fire, 30, 0.45f, 0.1f, 0.9f, 1.2f)
            .set_position(box.center() + box.size() * Vec3(side, -0.42f, 0.3f));
}

void put_knife(Placed& pivot, std::string_view model, const KnifeLook* look) {
    Placed& holder = pivot.add<Placed>();
    fit(holder.add(Assets::instance(model)), 1.7f);
    // The quarter turn lays the model's upward axis along -x. The emitters hang on the pivot, not
    // on this holder, so their places are given in the turned picture, at negative x.
    holder.set_rotation({0, 0, kPi / 2});
    if (!look) return;
    if (look->sparks.a > 0)
        burning(pivot, look->sparks, 26, 0.5f, 0.05f, 1, -2.5f).set_position({-0.8f, 0, 0});
    if (look->flame.a <= 0) return;
    Emitter& flame = burning(pivot, look->flame, 90, 0.4f, 0.06f, 0.25f, 0.8f);
    // burning() has already reported its own settings, so the change to a box as source, a strip
    // along the blade, has to be reported again.
    flame.emission.source = Emission::Source::box;
    flame.emission.source_size = {0.45f, 0.03f, 0.03f};
    flame.emission_changed();
    flame.set_position({-0.35f, 0, 0});
}

void put_shots(Placed& pivot, const TracerLook* look) { pivot.add<TiroDemo>(look); }
void put_throws(Placed& pivot, const TrailLook* look) { pivot.add<GranadaDemo>(look); }

}  // namespace game
