// The planes and the parachute, and the whole way from the plane to the ground.
#include "game/vehicles/aircraft.h"

#include <cstdlib>

#include "engine/base/rng.h"
#include "game/cameras/intro_cam.h"
#include "game/hud/hud.h"
#include "game/player/player.h"
#include "game/shared/mode.h"
#include "tools/gallery/gallery.h"
#include "tools/gallery/sky_fighters.h"

namespace {

using namespace gallery;
using game::Aircraft;

float number(const char* name, float otherwise) {
    const char* value = std::getenv(name);
    return value ? std::strtof(value, nullptr) : otherwise;
}

// Fields, woods and houses as far as one sees from up there.
void land(Placed& root) {
    constexpr float kSide = 3000;
    sunshine(root).shadow_distance = 160;
    Graphics::of_current().environment->fog_density = 0.0004f;
    StaticBody& ground = root.add<StaticBody>();
    ground.add_shape(box_shape({kSide, 2, kSide}), {Mat3(1), {0, -1, 0}});
    MeshObject& grass = gallery::floor(root, kSide);
    grass.change().material = surface_set("grass_acg_04", 6);
    Rng rng(4);
    InstancedMesh& fields = root.add<InstancedMesh>();
    fields.mesh = make_mesh(box_surface({1, 0.02f, 1}));
    fields.change().material = make_material({0.42f, 0.36f, 0.2f}, 1);
    InstancedMesh& trees = root.add<InstancedMesh>();
    trees.mesh = make_mesh(sphere_surface(1, 10, 6));
    trees.change().material = make_material({0.13f, 0.22f, 0.08f}, 1);
    auto place = [&] {
        const float x = float(rng.real(-0.5, 0.5)) * kSide, z = float(rng.real(-0.5, 0.5)) * kSide;
        return Vec3(x, 0, z);
    };
    for (int i = 0; i < 260; ++i) {
        const Vec3 at = place();
        const Vec3 size{float(rng.real(30, 120)), 1, float(rng.real(30, 120))};
        fields.instances.push_back(
            InstancedMesh::instance({Mat3({size.x, 0, 0}, {0, 1, 0}, {0, 0, size.z}), at}));
        if (i % 3) continue;
        for (int k = 0; k < 60; ++k) {
            const float high = float(rng.real(4, 9));
            const Vec3 off{float(rng.real(-40, 40)), high * 0.7f, float(rng.real(-40, 40))};
            trees.instances.push_back(InstancedMesh::instance({Mat3(high * 0.5f), at + off}));
        }
    }
    fields.changed(), trees.changed();
    const MaterialPtr wall = surface_set("concrete_wall_008", 3);
    for (int i = 0; i < 160; ++i) {
        const Vec3 size{float(rng.real(6, 16)), float(rng.real(4, 14)), float(rng.real(6, 16))};
        StaticBody& house = root.add<StaticBody>();
        house.add_shape(box_shape(size));
        house.set_position(place() * 0.3f + Vec3(0, size.y / 2, 0));
        house.add<MeshObject>(make_mesh(box_surface(size))).change().material = wall;
    }
}

class Flight : public Object {  // straight ahead, as the mode flies it
public:
    Flight(Aircraft& plane, Vec3 velocity) : plane_(plane), velocity_(velocity) {}
    void step(float dt) override { plane_.set_position(plane_.position() + velocity_ * dt); }

private:
    Aircraft& plane_;
    Vec3 velocity_;
};

}  // namespace

GALLERY("aircraft", "The transport from the front; KIND=drop shows the supply plane, YAW=degrees turns it") {
    const bool small = std::getenv("KIND");
    look_from(root, {small ? 13.0f : 24.0f, small ? 4.0f : 9.0f, small ? -17.0f : -30.0f}, {0, 1, 0}, 45);
    sunshine(root);
    root.add(Aircraft::make(small ? "drop" : "carga")).set_yaw(radians(number("YAW", 0)));
}

GALLERY("parachute", "The open parachute; YAW=degrees turns it, BELOW=1 looks up from the harness") {
    const bool below = std::getenv("BELOW");
    look_from(root, below ? Vec3(0, 0.4f, 0.3f) : Vec3(5, 4, -11), below ? Vec3(0, 5, -1) : Vec3(0, 3, 0),
              below ? 85 : 45);
    sunshine(root);
    root.add(Aircraft::parachute()).set_yaw(radians(number("YAW", 0)));
}

namespace {
struct Playing : Object, game::Mode {
    void enter() override { make_current(), state = State::PLAYING; }
};
}  // namespace

GALLERY(
    "sky_drop",
    "From the plane to the ground: space jumps and opens, C cuts; HIGH=metres. With OPENING=1 the wide turn "
    "over the land comes first") {
    root.add<Playing>();
    land(root);
    const Vec3 velocity{0, 0, -20};
    Aircraft& plane = root.add(Aircraft::make("carga"));
    plane.set_position({0, number("HIGH", 330), 200});
    plane.snap();
    root.add<Flight>(plane, velocity);
    game::Player& player = root.add<game::Player>();
    player.board_plane(&plane, velocity);
    root.add<Layer>(1).add<game::Hud>(player);
    if (std::getenv("OPENING")) root.add<game::IntroCam>(player);
}

namespace {
// Beside one of them all the way down.
class Companion : public Camera {
public:
    Companion(gallery::SkyFighters& drop, int who) : drop_(drop), who_(who) {}
    void frame(float) override {
        const game::Bot& it = *drop_.bots[size_t(who_)];
        const Vec3 at = it.drawn_position() + Vec3(0, 2, 0);
        set_position(at + (it.sky_state == game::SkyState::PLANE ? Vec3(14, 6, 26) : Vec3(5, 2.5f, 7)));
        look_at(at);
    }

private:
    gallery::SkyFighters& drop_;
    int who_;
};
}  // namespace

GALLERY("sky_fighters", "Sixty bots leave the plane; BOT=number goes down with one of them") {
    land(root);
    auto& drop = root.add<gallery::SkyFighters>();
    Companion& camera = root.add<Companion>(drop, int(number("BOT", 5)));
    camera.far = 1500;
    camera.make_current();
}
