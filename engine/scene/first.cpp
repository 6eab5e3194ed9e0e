// The least that views need, until culling stands: delete this file then.
#include <algorithm>

#include "engine/scene/scene.h"

namespace engine {

struct SceneWorld::Inside {
    std::vector<Drawable*> all;
};
SceneWorld::SceneWorld() : inside_(std::make_unique<Inside>()) {}
SceneWorld::~SceneWorld() = default;
void SceneWorld::add(Drawable& it) { inside_->all.push_back(&it), it.world_ = this; }
void SceneWorld::remove(Drawable& it) { std::erase(inside_->all, &it), it.world_ = nullptr; }
void SceneWorld::moved(Drawable&) {}
size_t SceneWorld::drawables() const { return inside_->all.size(); }
void SceneWorld::look(const Sight& sight, std::vector<Seen>& seen) {
    for (Drawable* it : inside_->all)
        if ((it->look().layers & sight.layers) && it->visible_in_world()) seen.push_back({it, glm::distance(sight.eye, it->drawn_position()), 1});
}

Drawable::Look& Drawable::change() {
    if (world_) world_->moved(*this);
    return look_;
}
void Drawable::enter() { scene_world_of(*this).add(*this); }
void Drawable::leave() { if (world_) world_->remove(*this); }
void Drawable::place_changed() { if (world_) world_->moved(*this); }
Aabb MeshObject::local_bounds() const { return mesh_ ? mesh_->bounds : Aabb(); }
void Light::enter() { scene_world_of(*this).lights.push_back(this); }
void Light::leave() { std::erase(scene_world_of(*this).lights, this); }

Scene::Scene() = default;
SceneWorld& scene_world_of(const Object& object) {
    for (const Object* o = &object; o; o = o->parent())
        if (auto* view = dynamic_cast<const View*>(o); view && view->own_world) return const_cast<View*>(view)->scene_world();
    return Scene::of_current().world;
}

static RenderKind kind = RenderKind::desktop;
static bool display = false;
RenderKind Scene::render_kind() { return kind; }
void Scene::set_render_kind(RenderKind k) { kind = k; }
bool Scene::has_display() { return display; }
void Scene::set_has_display(bool has) { display = has; }

SceneWorld& View::scene_world() {
    if (!world_) world_ = std::make_shared<SceneWorld>();
    return *world_;
}
void View::enter() { game().state<Scene>().views.push_back(this); }
void View::leave() { std::erase(game().state<Scene>().views, this); }

void Camera::make_current() {
    if (auto* view = nearest_above<View>()) view->camera = this;
    else game().state<Scene>().camera = this;
}
void Camera::give_up() {
    if (is_current()) Scene::of_current().camera = {};
}
bool Camera::is_current() const { return Scene::of_current().camera == this; }
void Camera::enter() {}
void Camera::leave() {}

}  // namespace engine
