#include "game/content/weapon_portrait.h"

#include <map>

#include "engine/scene/graphics.h"
#include "game/content/assets.h"

namespace game {
namespace {

constexpr int kFrames = 3;  // until all that a picture needs is on the graphics card

struct Pictures {
    std::map<std::string, TexturePtr, std::less<>> known;  // null: asked for
    Ref<WeaponPortrait> painter;
};

void shine(View& view, Vec3 along, float energy, Color color) {
    SunLight& sun = view.add<SunLight>();
    sun.look_at(along);
    sun.energy = energy;
    sun.color = color;
}

bool shows_something(const Image& picture) {
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x)
            if (picture.at(x, y)[3]) return true;
    return false;
}

}  // namespace

TexturePtr WeaponPortrait::get_tex(std::string_view weapon, std::string_view optic, std::string_view skin) {
    if (!WeaponData::DEFS.has(weapon)) return nullptr;
    Game& game = Game::current();
    Pictures& pictures = game.state<Pictures>();
    std::string key = std::string(weapon) + '|' + std::string(optic) + '|' + std::string(skin);
    auto [entry, fresh] = pictures.known.try_emplace(key);
    if (!fresh || !Graphics::has_display()) return entry->second;
    if (!pictures.painter) {
        auto painter = make<WeaponPortrait>();
        painter->name = "WeaponPortrait";
        painter->set_runs_when_paused(true);
        pictures.painter = &game.root().add(std::move(painter));
    }
    pictures.painter->queue_.push_back({key, std::string(weapon), std::string(optic), std::string(skin)});
    return nullptr;
}

size_t WeaponPortrait::left() {
    const Ref<WeaponPortrait>& painter = Game::current().state<Pictures>().painter;
    return painter ? painter->queue_.size() : 0;
}

void WeaponPortrait::frame(float) {
    if (!view_ && !queue_.empty()) shoot(queue_.front());
}

void WeaponPortrait::shoot(const Job& job) {
    View& view = add<View>();
    view.size = SIZE;
    view.transparent = true;
    view.environment->background = Environment::Background::clear;
    view.environment->ambient = {0.75f, 0.78f, 0.85f};
    view.environment->ambient_energy = 0.9f;
    view.environment->occlusion = false;
    view.environment->exposure = 2.3f;  // dark guns stand before dark panels
    view.environment->contrast = 1.25f, view.environment->saturation = 1.2f;
    shine(view, {0.3f, -0.6f, 0.9f}, 4.0f, {1.0f, 0.97f, 0.92f});
    shine(view, {-0.4f, 0.2f, -0.6f}, 1.8f, {0.75f, 0.85f, 1.0f});

    const WeaponDef& def = WeaponData::get_def(job.weapon);
    Placed& gun = view.add(Assets::gun(def, 1.5f * def.length, job.optic, job.skin));
    Aabb box = Assets::bounds(gun);
    Camera& camera = view.add<Camera>();
    camera.near = 0.01f, camera.far = 20;
    camera.ortho_height = 1.1f * std::max(box.size().y, box.size().x * float(SIZE.y) / float(SIZE.x));
    camera.set_position(box.center() - Vec3(0, 0, 5));
    camera.look_at(box.center());

    view_ = &view;
    view.read_back(kFrames, [me = Ref<WeaponPortrait>(this)](Image picture) {
        if (me) me->take(std::move(picture));
    });
}

void WeaponPortrait::take(Image picture) {
    if (view_) view_->free();
    view_ = nullptr;
    Job job = std::move(queue_.front());
    queue_.erase(queue_.begin());
    if (shows_something(picture)) {
        game().state<Pictures>().known[job.key] = make_texture(job.key, std::move(picture), true, false);
    } else if (--job.tries_left > 0) {
        queue_.push_back(std::move(job));
    }
}

}  // namespace game
