/*
 * Keeps the list of scenes and builds what many of them share: cameras, sky and sun, a floor.
 * Registrar objects fill the list while the program's static objects are set up; scenes() adds the
 * test worlds to a copy of it, and register_all() gives each entry a Root that builds the scene
 * once it is ready. A test world goes through build_world() to look_round(), where environment
 * variables choose between a walking player, a ride and a row of fixed views.
 */
#include "tools/gallery/gallery.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "game/worldkit/scene/built_map.h"
#include "game/worldkit/scene/read_pieces.h"
#include "tools/gallery/climate.h"
#include "tools/gallery/soldiers.h"
#include "tools/worlds/world.h"

namespace gallery {

namespace {

// Made on first use, because the Registrars of other source files may run before this one's
// globals are set up.
std::vector<Entry>& registered() {
    static std::vector<Entry> all;
    return all;
}

class Stations : public Object {  // a second at each
public:
    Stations(Camera& camera, std::vector<Vec3> eyes, std::vector<Vec3> aims)
        : camera_(camera), eyes_(std::move(eyes)), aims_(std::move(aims)) {}
    void frame(float dt) override {
        // Whole seconds are the index: at 2.3 s the third eye is used, and after the last one the
        // camera stays there. Both lists need at least one point, or size() - 1 wraps round.
        const size_t now = std::min(size_t(time_), eyes_.size() - 1);
        time_ += dt;
        camera_.set_position(eyes_[now]);
        camera_.look_at(aims_[std::min(now, aims_.size() - 1)]);
    }

private:
    Camera& camera_;
    std::vector<Vec3> eyes_, aims_;
    double time_ = 0;
};

class Ride : public Object {  // straight on, at one height over the ground
public:
    // The direction is taken on the flat, so from and to must not lie straight above each other.
    // The height over the ground is fixed here: an eye at 30 over terrain at 10 rides 20 above it
    // all the way.
    Ride(Camera& camera, const game::MapBuilder& b, Vec3 from, Vec3 to, float speed)
        : camera_(camera), b_(b), at_(from), way_(normalise(flat(to - from)) * speed), down_(to.y - from.y) {
        high_ = from.y - float(b.terrain_height(from));
        ahead_ = flat_distance(from, to);
    }
    void frame(float dt) override {
        at_ += way_ * dt;
        at_.y = float(b_.terrain_height(at_)) + high_;
        camera_.set_position(at_);
        // The point looked at moves along with the camera, which keeps the tilt of the start. The
        // ride doesn't end at the target but goes on past it.
        camera_.look_at(at_ + normalise(way_) * ahead_ + Vec3(0, down_, 0));
    }

private:
    Camera& camera_;
    const game::MapBuilder& b_;
    Vec3 at_, way_;
    float down_, high_, ahead_;
};

struct Standing : Object {  // as long as the scene: grass asks the ground on which it grows
    Standing(Placed& root, uint64_t seed) : b(seed), map(root, b) {}
    // Must stay before map, which is constructed with it and destroyed first.
    game::MapBuilder b;
    game::BuiltMap map;
};

// From above one end, along the street or over the place.
void build_world(const TestWorld& world, Placed& root) {
    using namespace game;
    Standing& standing = root.add<Standing>(root, world.seed);
    MapBuilder& b = standing.b;
    BuiltMap& map = standing.map;
    map.defer_parts = true;
    b.pieces_of = read_pieces;
    map.setup_environment();
    world.build(b, {b, {}});
    // The deferred parts have to be there before the static ones are merged, so the flush comes
    // between build and merge.
    map.flush();
    map.merge_static_at_once();
    Aabb all;
    // Gives the box a point even if the world has neither houses nor bodies; bodies count only
    // where there is no house.
    all.add(Vec3(0));
    for (const BuiltHouse& house : b.built) all.add(house.base);
    for (const MapBody& body : b.bodies)
        if (b.built.empty()) all.add(body.at.origin);
    Vec3 middle = all.center();
    // With bases from x 0 to 40 the eye is at x -12 and looks at x 10, halfway from the near end
    // to the middle.
    look_round(root, map, {all.min.x - 12, all.max.y + 22, middle.z + 4},
               lerp({all.min.x, 0, middle.z}, middle, 0.5f));
}

}  // namespace

// "x,y,z x,y,z"; a height that is written "+1.7" is above the ground.
std::vector<Vec3> points_of(const char* variable, const game::MapBuilder& b) {
    const char* text = std::getenv(variable);
    std::istringstream words(text ? text : "");
    std::vector<Vec3> all;
    for (std::string word; words >> word;) {
        Vec3 p;
        // Words without three numbers are skipped. sscanf reads "+1.7" as plain 1.7, so the sign
        // has to be looked for in the text: "3,+1.7,8" over ground at 5 gives a height of 6.7.
        if (std::sscanf(word.c_str(), "%f,%f,%f", &p.x, &p.y, &p.z) != 3) continue;
        if (word.find(",+") != std::string::npos) p.y += float(b.terrain_height(p));
        all.push_back(p);
    }
    return all;
}

void look_from_each(Placed& root, std::vector<Vec3> eyes, std::vector<Vec3> aims) {
    Camera& camera = look_from(root, eyes[0], aims[0], 65);
    // The lists are moved away only after their first points have been used above, which is why
    // neither may be empty.
    root.add<Stations>(camera, std::move(eyes), std::move(aims));
}

void look_round(Placed& root, game::BuiltMap& map, Vec3 eye, Vec3 at) {
    using namespace game;
    std::vector<Vec3> eyes = points_of("EYE", map.b), aims = points_of("AT", map.b);
    if (eyes.empty()) eyes = {eye};
    if (aims.empty()) aims = {at};
    for (Vec3 feet : points_of("SOLDIERS", map.b)) {
        const Soldier it = stand(root, feet, yaw_front(eyes[0] - feet), "swat", {0.33f, 0.36f, 0.3f, 1});
        if (it.player) it.player->play("Idle_Aim");
        if (it.skeleton) arm(root, it, "r_m4a1");
    }
    // WALK wins over SPEED. The value of SPEED must begin with a number, since stof throws
    // otherwise.
    if (std::getenv("WALK")) {
        put_player(root, eyes[0], aims[0]);
    } else if (const char* speed = std::getenv("SPEED")) {
        root.add<Ride>(look_from(root, eyes[0], aims[0], 65), map.b, eyes[0], aims[0], std::stof(speed));
    } else {
        look_from_each(root, std::move(eyes), std::move(aims));
    }
    if (const char* state = std::getenv("WEATHER")) root.add<Climate>(map).change(state);
}

std::vector<Entry> scenes() {
    // A copy, so that calling this twice doesn't add the worlds to the registered list twice.
    std::vector<Entry> all = registered();
    for (const TestWorld* it = TestWorld::first(); it; it = it->next)
        all.push_back(
            {std::string("world_") + it->name, it->shows, [it](Placed& root) { build_world(*it, root); }});
    std::ranges::sort(all, {}, &Entry::name);
    return all;
}

Registrar::Registrar(const char* name, const char* shows, void (*build)(Placed&)) {
    registered().push_back({name, shows, build});
}

namespace {
struct Root : Placed {
    std::function<void(Placed&)> build;
    // Waits until the root is in the tree, which the scenes' build functions count on.
    void ready() override { build(*this); }
};
}  // namespace

void register_all(Game& game) {
    for (const Entry& it : scenes())
        game.register_scene(it.name, [it] {
            auto root = make<Root>();
            root->name = it.name;
            root->build = it.build;
            return root;
        });
}

Camera& look_from(Placed& root, Vec3 eye, Vec3 at, float fov) {
    Camera& camera = root.add<Camera>();
    camera.fov = fov;
    camera.set_position(eye);
    camera.look_at(at);
    camera.make_current();
    return camera;
}

SunLight& sunshine(Placed& root, Vec3 toward_sun) {
    Environment& air = *Graphics::of_current().environment;
    // Wipes whatever was set before, so a scene has to make its own changes to the environment
    // after this call.
    air = {};
    air.background = Environment::Background::sky;
    air.sky = game::BuiltMap::make_sky();
    air.ambient_from_sky = 1;
    air.ambient_energy = 1.3f;
    air.exposure = 0.85f;
    air.fog_density = 0.0018f;
    SunLight& sun = root.add<SunLight>();
    // The light stands at the origin, so the point opposite the sun is also the direction in which
    // it shines.
    sun.look_at(-toward_sun);
    sun.energy = 3.4f;
    sun.color = {1, 0.95f, 0.86f, 1};
    sun.shadows = true;
    sun.shadow_distance = 60;
    return sun;
}

// Only a picture of a floor: whoever needs to stand on it adds a StaticBody as well.
MeshObject& floor(Placed& root, float size, Color color) {
    MeshObject& it = root.add<MeshObject>(make_mesh(plane_surface({size, size})));
    it.change().material = make_material(color, 0.85f);
    return it;
}

}  // namespace gallery
