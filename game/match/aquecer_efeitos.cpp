#include "game/match/aquecer_efeitos.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/printf_text.h"
#include "engine/scene/graphics.h"
#include "engine/scene/window.h"
#include "game/shared/loading.h"
#include "game/weapons/hit_effects.h"

namespace game {
namespace {

constexpr Vec3 kDirs[] = {{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}, {0.3f, -1, 0.1f}, {0.2f, 0.6f, -1}};
constexpr float kEyes = 1.7f;  // [m] above the ground
constexpr size_t kMostBots = 3;

struct Sight {
    Vec3 eye, at;
};

std::vector<Vec3> thinned(const std::vector<Vec3>& points, int most) {
    const size_t step = std::max<size_t>((points.size() + size_t(most) - 1) / size_t(most), 1);
    std::vector<Vec3> chosen;
    for (size_t i = 0; i < points.size(); i += step) chosen.push_back(points[i] + Vec3(0, kEyes, 0));
    return chosen;
}

Camera& make_camera(Placed& mode) {
    Camera& camera = mode.add<Camera>();
    camera.fov = 95, camera.far = 220;
    PointLight& lamp = camera.add<PointLight>();
    lamp.color = {1, 0.75f, 0.4f}, lamp.energy = 3, lamp.range = 12;
    lamp.set_position({0, 0, -2});
    SpotLight& torch = camera.add<SpotLight>();
    torch.energy = 4, torch.range = 40, torch.angle = 35;
    camera.make_current();
    return camera;
}

void look(Camera& camera, Vec3 eye, Vec3 at) {
    camera.set_world_position(eye);
    const bool steep = std::abs(normalise(at - eye).y) >= 0.95f;
    camera.look_at(at, steep ? Vec3(0, 0, -1) : kUp);
}

}  // namespace

const std::span<const Vec3> AquecerEfeitos::DIRS = kDirs;

bool AquecerEfeitos::wanted() {
    return Graphics::render_kind() == RenderKind::phone || Machine::variable_set("PLAXEN_AQUECER");
}

Sequence AquecerEfeitos::run(Ref<Placed> mode, std::vector<Vec3> points, std::vector<Ref<BotSoldier>> bots,
                             int most_points) {
    if (!wanted() || !mode || !mode->inside()) co_return;
    const int64_t began = Clock::milliseconds();
    Loading::current().show_world();
    const Ref<Camera> before = Graphics::of_current().camera;
    Camera& camera = make_camera(*mode);

    points = thinned(points, most_points);
    std::vector<Sight> of_bots;
    for (size_t i = 0; i < std::min(bots.size(), kMostBots); ++i)
        if (bots[i])
            of_bots.push_back(
                {bots[i]->world_position() + Vec3(2.5f, 1.6f, 0), bots[i]->world_position() + Vec3(0, 1, 0)});
    const int views = int(points.size() * std::size(kDirs) + of_bots.size()) + (points.empty() ? 0 : 3);
    int seen = 0;
    auto report = [&seen, views] {
        ++seen;
        const int most = std::max(views, 1);
        Loading::current().set_progress(0.95f + 0.04f * float(seen) / float(most),
                                        printf_text("Preparando os efeitos (%d%%)", 100 * seen / most));
    };

    for (const Sight& view : of_bots) {
        look(camera, view.eye, view.at);
        co_await frames();
        report();
    }
    if (!points.empty()) {
        const Vec3 eye = points.front(), ahead(0, 0, -1), right(1, 0, 0);
        look(camera, eye, eye + 4.0f * ahead);
        HitEffects::spawn_impact(mode.get(), eye + 3.0f * ahead, -ahead);
        HitEffects::spawn_blood(mode.get(), eye + 3.0f * ahead + 0.6f * right, ahead);
        HitEffects::spawn_tracer(mode.get(), eye + Vec3(0.3f, -0.2f, 0), eye + 30.0f * ahead);
        for (int i = 0; i < 3; ++i) {
            co_await frames();
            report();
        }
    }
    for (const Vec3 eye : points)
        for (const Vec3 way : kDirs) {
            look(camera, eye, eye + way);
            co_await frames();
            report();
        }
    camera.give_up();
    camera.free();
    if (before) before->make_current();
    say("Efeitos aquecidos: {} vistas em {} ms", views, Clock::milliseconds() - began);
}

}  // namespace game
