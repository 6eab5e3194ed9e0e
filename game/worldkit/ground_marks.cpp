/*
 * Lays footprints and tyre marks as instances of one flat mesh. foot and tyre work out where to
 * look and pass it to press, which casts a ray down and hands the hit to the scene's mark layer,
 * made at the first mark. The layer stamps each mark with its own clock and gives the material the
 * current time every frame. tyre does not look at the surface, so its caller has to.
 */
#include "game/worldkit/ground_marks.h"

#include <algorithm>

#include "engine/scene/graphics.h"
#include "game/shared/collision.h"
#include "game/shared/weather.h"

namespace game {
namespace {

constexpr float kLift = 0.03f;  // [m] above the ground
constexpr float kSnow = 0.4f;   // grass takes footprints from so much of it on

class MarkLayer : public Placed {
public:
    void ready() override {
        material_->program = "marca_chao";
        auto made = make<InstancedMesh>();
        made->mesh = make_mesh(plane_surface({1, 1}));
        // All places exist from the start with zero size, so put only overwrites one and never
        // grows the list.
        made->instances.resize(GroundMarks::MAX, InstancedMesh::instance({Mat3(0), Vec3(0)}));
        made->visible_count = 0;
        Drawable::Look& look = made->change();
        look.material = material_;
        look.shadow = Shadow::off;
        // Marks may appear anywhere on the map, so the bounds are set once, wide enough, and need
        // not follow them.
        look.fixed_bounds = {{-3000, -200, -3000}, {3000, 1000, 3000}};
        marks_ = &add(std::move(made));
    }
    void frame(float dt) override {
        now_ += dt;
        if (marks_->visible_count > 0) material_->set("now", now_);
    }
    void put(float kind, const Hit& ground, Vec3 forward, Vec2 size) {
        // Lays the direction flat on the slope. It must not run along the ground's normal, or
        // nothing would be left to normalise.
        const Vec3 up = ground.normal, z = normalise(forward - up * glm::dot(forward, up)),
                   x = glm::cross(up, z);
        const Mat3 basis(x * size.x, up, z * size.y);
        marks_->instances[next_] =
            InstancedMesh::instance({basis, ground.point + up * kLift}, {kind, now_, 0, 0});
        marks_->changed(next_, 1);
        next_ = (next_ + 1) % size_t(GroundMarks::MAX);
        // After the third mark next_ is 3 and three are shown. After the 700th it is back at 0,
        // which stands for a full ring; from then on max keeps the count at 700.
        marks_->visible_count = std::max(marks_->visible_count, next_ ? int(next_) : GroundMarks::MAX);
    }

private:
    InstancedMesh* marks_ = nullptr;
    MaterialPtr material_ = std::make_shared<Material>();
    size_t next_ = 0;
    float now_ = 0;  // [s] since it was made
};

struct Marks {  // of the scene
    Ref<MarkLayer> layer;
};

// Climbs to the ancestor just below the root, so that the marks do not hang on the walker and go
// when it does. The walker needs a parent, which press makes sure of by asking whether it is
// inside.
MarkLayer& layer_of(const Body& walker) {
    Ref<MarkLayer>& layer = Game::current().scene_state<Marks>().layer;
    if (!layer) {
        Object* top = walker.parent();
        while (top->parent() && top->parent() != &walker.game().root()) top = top->parent();
        layer = &top->add<MarkLayer>();
    }
    return *layer;
}

void press(const Body& who, float kind, Vec3 from, float down, Vec3 forward, Vec2 size) {
    if (!Graphics::has_display() || !who.inside()) return;
    const Hit ground =
        PhysicsWorld::of_current().ray(from, from - kUp * down, {.mask = collision::world, .self = &who});
    if (ground && ground.body->kind() == Body::Kind::still)  // what moves would leave it in the air
        layer_of(who).put(kind, ground, forward, size);
}

}  // namespace

bool GroundMarks::takes(std::span<const std::string_view> soft, std::string_view surface) {
    return std::ranges::find(soft, surface) != soft.end();
}

void GroundMarks::foot(const Body& walker, std::string_view surface, Vec3 forward, int side) {
    constexpr float kAside = 0.12f;  // [m]
    const bool snowy = surface == "grama" && WeatherView::current().snow_ground() > kSnow;
    if (!takes(SOFT_FOOT, surface) && !snowy) return;
    const Vec3 aside = normalise(glm::cross(forward, kUp)) * (kAside * float(side));
    // The ray starts 0.5 m above the feet and is 1.2 m long, so it finds ground down to 0.7 m
    // below them.
    press(walker, FOOT, walker.world_position() + aside + kUp * 0.5f, 1.2f, forward, {0.17f, 0.34f});
}

void GroundMarks::tyre(const Body& vehicle, Vec3 wheel, Vec3 forward, float width, float length) {
    press(vehicle, TYRE, wheel + kUp * 0.5f, 1.6f, forward, {width, length});
}

}  // namespace game
