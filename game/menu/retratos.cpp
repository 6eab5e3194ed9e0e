#include "game/menu/retratos.h"

#include <algorithm>
#include <map>

#include "engine/scene/graphics.h"
#include "game/content/assets.h"
#include "game/core/rank_rewards.h"
#include "game/core/teams.h"
#include "game/menu/painted_vehicle.h"
#include "game/player/body/skin_model.h"

namespace game {
namespace {

constexpr int kFrames = 5;      // until all that a picture needs is on the graphics card
constexpr int kFaceFrame = 2;   // the pose is there
constexpr float kEyes = 1.56f;  // [m] of who has no head bone

struct Cache {
    std::map<std::string, TexturePtr, std::less<>> pictures;
    Ref<Retratos> painter;
};

void shine(View& view, Vec3 from, float energy, Color color) {
    SunLight& sun = view.add<SunLight>();
    sun.look_at(-from);
    sun.energy = energy;
    sun.color = color;
}

}  // namespace

TexturePtr Retratos::get_tex(std::string_view kind, std::string_view a, std::string_view b) {
    Game& game = Game::current();
    Cache& cache = game.state<Cache>();
    Job job{std::string(kind), std::string(a), std::string(b)};
    if (const auto found = cache.pictures.find(job.key()); found != cache.pictures.end())
        return found->second;
    if (!Graphics::has_display()) return nullptr;
    if (!cache.painter) {
        auto painter = make<Retratos>();
        painter->name = "Retratos";
        painter->set_runs_when_paused(true);
        cache.painter = &game.root().add(std::move(painter));
    }
    Retratos& painter = *cache.painter;
    job.asked = painter.turn_;
    const auto before = std::ranges::find(painter.queue_, job.key(), &Job::key);
    if (before == painter.queue_.end())
        painter.queue_.push_back(std::move(job));
    else
        before->asked = painter.turn_;
    return nullptr;
}

void Retratos::frame(float) {
    ++turn_;
    if (view_) {
        if (++frames_ == kFaceFrame && now_.kind == "rosto") _enquadra();
        return;
    }
    std::erase_if(queue_, [this](const Job& job) { return job.asked < turn_ - 2; });
    if (queue_.empty()) return;
    now_ = std::move(queue_.front());
    queue_.erase(queue_.begin());
    _monta(now_);
}

void Retratos::_monta(const Job& job) {
    View& view = add<View>();
    view_ = &view;
    frames_ = 0;
    view.size = job.kind == "veiculo" ? IVec2(400, 300) : IVec2(320, 400);
    view.transparent = true;
    set_light(view);
    view.add<Camera>();
    if (job.kind == "rosto" || job.kind == "corpo") stand_soldier(job);
    if (job.kind == "veiculo") {
        stand_thing(vehicle_model(job.a, job.b), 2.4f, false, {0, 2.45f, 0});
        look(24, {0, 0.75f, 5.6f}, Vec3(0));
    }
    if (job.kind == "faca") {
        stand_thing(Assets::instance(job.a), 1.6f, true, {0, 0, -0.75f});
        look(28, {0, 0, 3.8f}, Vec3(0));
        if (const KnifeLook* strokes = RankRewards::FACAS.find(job.b)) {
            PointLight& sparks = view.add<PointLight>();
            sparks.color = strokes->sparks, sparks.energy = 5, sparks.range = 3;
            sparks.set_position({0, 0.4f, 0.6f});
        }
    }
    view.read_back(kFrames, [me = Ref<Retratos>(this)](Image picture) {
        if (me) me->take(std::move(picture));
    });
}

void Retratos::set_light(View& view) const {
    Environment& air = *view.environment;
    air.background = Environment::Background::clear;
    air.ambient = {0.62f, 0.66f, 0.74f};
    air.ambient_energy = 0.75f;
    air.occlusion = false;
    air.exposure = 1.9f;
    shine(view, {0.5f, 0.5f, 0.8f}, 1.9f, {1, 0.95f, 0.88f});
    shine(view, {-0.8f, 0.2f, 0.3f}, 0.7f, {0.6f, 0.78f, 1});
    shine(view, {0.2f, 0.6f, -0.8f}, 0.9f, {1, 0.6f, 0.35f});
}

void Retratos::stand_soldier(const Job& job) {
    SkinModel& soldier = view_->add(SkinModel::create(job.a, Teams::color(2), job.b));
    soldier.set_yaw(kPi + 0.25f);
    soldier.play("Idle", 0);
    look(29, {0, 0.92f, 4}, {0, 0.92f, 0});
}

void Retratos::stand_thing(std::unique_ptr<Placed> thing, float scale_to, bool by_height, Vec3 rotation) {
    Placed& holder = view_->add<Placed>();
    Placed& it = holder.add(std::move(thing));
    const Aabb box = Assets::bounds(it);
    if (box.empty()) return;
    const Vec3 size = box.size();
    it.set_position(it.position() - box.center());
    holder.set_rotation(rotation);
    holder.set_scale(scale_to / std::max(by_height ? size.y : std::max(size.x, size.z), 0.01f));
}

void Retratos::look(float fov, Vec3 from, Vec3 at) {
    Camera& camera = *view_->find<Camera>();
    camera.fov = fov;
    camera.set_position(from);
    camera.look_at(at);
}

void Retratos::_enquadra() {
    float eyes = kEyes;
    if (const auto* skeleton = view_->find<Skeleton>())
        if (const int head = skeleton->find_bone("Head"); head >= 0)
            eyes = skeleton->in_world(head).origin.y + 0.07f;
    look(22, {0, eyes, 1.3f}, {0, eyes - 0.03f, 0});
}

void Retratos::take(Image picture) {
    if (view_) view_->free();
    view_ = nullptr;
    if (picture.width > 0) {
        const std::string key = now_.key();
        game().state<Cache>().pictures[key] = make_texture(key, std::move(picture), true, false);
    }
}

}  // namespace game
