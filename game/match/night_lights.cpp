#include "game/match/night_lights.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/scene/drawable.h"
#include "engine/scene/graphics.h"
#include "engine/scene/room_light.h"
#include "game/shared/weather.h"
#include "game/worldkit/scene/built_map.h"

namespace game {
namespace {

struct Lamp {
    std::string_view kind;
    Color color;
    float energy, range, attenuation;
    Color glow;
    Vec3 bulb{0};          // [m] across, high, across; none: what hangs there shines by itself
    float until = 0;       // [m] from where its bulb is too small to be seen
    float around = 0;      // the share that street and walls throw back, for what faces away
    bool upright = false;  // a cylinder shines, not a ball
};
constexpr Color kWarm{1, 0.85f, 0.55f}, kFlame{1, 0.62f, 0.22f};
constexpr float kAcross = 5000;  // [m] from one end of the island to the other
constexpr float kStreet = 0.5f;
constexpr Lamp kLamps[] = {
    // They hang up to eight metres high, from where little comes straight down: the street's share lights the ground.
    {"poste", {1, 0.78f, 0.48f}, 6, 17, 1.4f, kWarm, {0.32f, 0.32f, 0.32f}, 0, kStreet},
    {"lanternas", {1, 0.78f, 0.48f}, 6, 17, 1.4f, kWarm, {}, 0, kStreet},
    {"vela", {1, 0.5f, 0.2f}, 2.6f, 7, 1, kFlame, {0.09f, 0.22f, 0.09f}, 120},
    // Round the lantern's glass, which hides what is in it.
    {"farol", {1, 0.93f, 0.78f}, 6, 17, 1.4f, {2, 1.85f, 1.5f}, {3.86f, 1.9f, 3.86f}, kAcross, 0, true},
    {"casa", {1, 0.8f, 0.55f}, 4, 8, 1, kWarm, {0.2f, 0.16f, 0.2f}, 120}};

const Lamp& lamp_of(const LightSpot& spot) {
    for (const Lamp& it : kLamps)
        if (it.kind == spot.kind) return it;
    return std::end(kLamps)[-1];
}

// The storey of a house that holds the point, if any.
const FillSpot* storey_at(Vec3 point) {
    for (const FillSpot& it : BuiltMap::last_spots().fill_spots) {
        if (glm::distance(it.pos, point) > glm::length(it.house.size)) continue;
        const Vec3 in = glm::transpose(from_yaw(it.house.yaw)) * (point - it.house.base);
        if (std::abs(in.x) < it.house.size.x / 2 && std::abs(in.z) < it.house.size.z / 2 && in.y > 0 &&
            in.y < it.house.size.y)
            return &it;
    }
    return nullptr;
}

// So many of the lamps burn as a machine can show, those nearest to the camera. They go out as day breaks, and with them
// all that hangs below this object.
class NightLights : public Placed {
public:
    explicit NightLights(int most) : most_(size_t(most)) {}
    void add_lamp(const LightSpot& spot, const Lamp& lamp);
    void add_glow(MaterialPtr glow) {  // that fades with them
        glows_.push_back({glow, glow->color("albedo_color")});
    }
    void frame(float) override;

private:
    struct Burning {
        PointLight* light;  // a child
        float energy, away = 0;
        bool near = true;
    };
    struct Glow {
        MaterialPtr material;
        Color color;
    };
    static float night_now();  // 0 as soon as no lamp is needed
    void choose();
    void light_storey(const FillSpot& storey, Color color);
    std::vector<Burning> all_, soft_;
    std::vector<Glow> glows_;
    const size_t most_;
    Vec3 chosen_from_{kInfinity};
    float night_ = 1;
};

void NightLights::add_lamp(const LightSpot& spot, const Lamp& lamp) {
    constexpr float kThroughWindows = 0.6f;
    RoomLight& light = add<RoomLight>();
    light.color = lamp.color;
    light.energy = lamp.energy;
    light.range = lamp.range;
    light.attenuation = lamp.attenuation;
    light.around = lamp.around;
    light.fade_begin = 110;
    light.fade_length = 30;
    light.set_position(spot.pos);
    all_.push_back({&light, lamp.energy});
    if (spot.house.size.x <= 0) return;
    BuiltMap::keep_in(spot.house, light, kThroughWindows);
    const FillSpot* storey = storey_at(spot.pos);
    if (!storey) return;
    light.house_middle = storey->house.base;
    light.house_size = storey->house.size;
    light_storey(*storey, lamp.color);
}

// What comes to the other rooms from wall to wall and through the doors.
void NightLights::light_storey(const FillSpot& storey, Color color) {
    RoomLight& light = add<RoomLight>();
    light.color = color;
    light.energy = 0.05f;
    light.around = 0.75f;
    light.specular = 0;
    light.fog_share = 0;
    light.range = storey.range;
    light.attenuation = 0;
    light.fade_begin = 45;
    light.fade_length = 15;
    light.set_position(storey.pos);
    BuiltMap::keep_in(storey.house, light, 0);
    soft_.push_back({&light, light.energy});
}

float NightLights::night_now() {
    constexpr float kDay = 0.4f, kDawn = 0.5f;
    return WeatherView::present() ? smoothstep(kDay, kDawn, WeatherView::current().night()) : 1;
}

void NightLights::choose() {
    constexpr float kMoved = 3;  // [m]
    const Ref<Camera>& camera = Graphics::of_current().camera;
    if (all_.size() <= most_ || !camera) return;
    const Vec3 eye = camera->world_position();
    if (glm::distance(eye, chosen_from_) < kMoved) return;
    chosen_from_ = eye;
    for (Burning& it : all_) it.away = glm::distance(eye, it.light->world_position());
    std::ranges::nth_element(all_, all_.begin() + std::ptrdiff_t(most_), {}, &Burning::away);
    for (size_t i = 0; i < all_.size(); ++i) {
        all_[i].near = i < most_;
        all_[i].light->energy = all_[i].near ? all_[i].energy * night_ : 0;
    }
}

void NightLights::frame(float) {
    const float before = std::exchange(night_, night_now());
    if (night_ > 0) choose();
    if (night_ == before) return;
    set_visible(night_ > 0);
    for (const auto* lights : {&all_, &soft_})
        for (const Burning& it : *lights) it.light->energy = it.near ? it.energy * night_ : 0;
    for (const Glow& it : glows_) it.material->set("albedo_color", it.color.darkened(1 - night_));
}

// All bulbs of a kind in a square of the map are one object: there are hundreds.
class Bulbs {
public:
    void add(Vec3 at, const Lamp& lamp) {
        if (lamp.bulb.x <= 0) return;
        const Mat3 size{{lamp.bulb.x, 0, 0}, {0, lamp.bulb.y, 0}, {0, 0, lamp.bulb.z}};
        near_[{&lamp, floor_i(at.x / kCell), floor_i(at.z / kCell)}].push_back(
            InstancedMesh::instance({size, at}));
    }
    void place(NightLights& root) {
        const MeshPtr ball = make_mesh(sphere_surface(0.5f, 10, 6)),
                      cylinder = make_mesh(cylinder_surface(0.5f, 0.5f, 1, 16));
        for (auto& [where, bulbs] : near_) {
            const Lamp& lamp = *std::get<0>(where);
            MaterialPtr& glow = glows_[&lamp];
            if (!glow) {
                glow = std::make_shared<Material>();
                glow->set("albedo_color", lamp.glow);
                glow->unshaded = true;
                root.add_glow(glow);
            }
            InstancedMesh& it = root.add<InstancedMesh>();
            it.mesh = lamp.upright ? cylinder : ball;
            it.instances = std::move(bulbs);
            it.changed();
            it.change().material = glow;
            it.change().shadow = Shadow::off;
            constexpr float kToCorner = 0.71f * kCell;
            it.change().range.end = lamp.until > 0 ? lamp.until + kToCorner : 0;
        }
    }

private:
    static constexpr float kCell = 128;  // [m]
    std::map<std::tuple<const Lamp*, int, int>, std::vector<InstancedMesh::Instance>> near_;
    std::map<const Lamp*, MaterialPtr> glows_;
};

}  // namespace

void setup_night_lights(Placed& root, int max_lights) {
    NightLights& lights = root.add<NightLights>(max_lights);
    Bulbs bulbs;
    for (const LightSpot& spot : BuiltMap::last_spots().light_spots) {
        const Lamp& lamp = lamp_of(spot);
        lights.add_lamp(spot, lamp);
        bulbs.add(spot.pos, lamp);
    }
    bulbs.place(lights);
}

}  // namespace game
