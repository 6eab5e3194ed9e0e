// The pictures on the menu's mode cards, each a small stage of its own. See standin/photos for how they are taken.
#include "engine/scene/resources.h"
#include "game/match/target.h"
#include "game/vehicles/aircraft.h"
#include "tools/gallery/soldiers.h"

using namespace gallery;

namespace {

// Builds seven small stages in a row along x and lets one camera visit them, a second at each. A
// Stage refers to the root of its place and offers lamps, soldiers, backdrops and models in that
// place's own coordinates; one function per card puts them together. The page at the end darkens
// the surroundings, places and builds the stages in order, and adds a Round that moves the camera.
// Stages and camera steps share kApart, so they cannot drift out of line.
constexpr float kApart = 400;  // [m] between two stages
constexpr Color kCold{0.6f, 0.78f, 1, 1}, kWarm{1, 0.72f, 0.42f, 1};

struct Stage {
    Placed& root;  // x to the right of the picture, the soldier's place at 0
    void lamp(Vec3 at, Vec3 to, Color color, float energy, float angle = 40) const {
        SpotLight& it = root.add<SpotLight>();
        // The lamp is placed before it is aimed, as its direction depends on where it stands.
        // look_at takes a point of the world, so the origin of the stage is added: on the third
        // stage (0, 1.3, 0) becomes (800, 1.3, 0). Only the shift is added, so a stage must not be
        // turned or scaled.
        it.set_position(at), it.look_at(root.world().origin + to);
        it.color = color, it.energy = energy, it.angle = angle, it.range = 40, it.attenuation = 0.5f;
        it.shadows = true;
    }
    Soldier soldier(const char* name, const char* clip, Vec3 at, float yaw, Color cloth,
                    const char* gun = "r_m4a1") const {
        Soldier it = stand(root, at, yaw, name, cloth);
        // A figure without a player can neither play a clip nor be given a gun here, so it goes
        // back as it is.
        if (!it.player) return it;
        it.player->play(clip);
        arm(root, it, gun);
        return it;
    }
    // A loading picture far behind; aside moves it, in shares of its width.
    void backdrop(const char* picture, Color tint, float aside = 0, float up = 0) const {
        // The picture is 42 high and so about 74.7 wide at 16:9. An aside of 0.07 moves it some
        // 5.2 m to the right.
        constexpr float kFar = 70, kHigh = 42;  // [m]
        auto material = std::make_shared<Material>();
        // The lamps reach 40 m and the picture hangs 70 m back, so it has to show without any
        // light.
        material->unshaded = true;
        material->set("albedo_color", tint);
        material->set("albedo_tex", load_texture(std::string("assets/ui/loading_") + picture + ".png"));
        MeshObject& it = root.add<MeshObject>(make_mesh(quad_surface({kHigh * 16 / 9, kHigh})));
        it.change().material = material;
        it.change().shadow = Shadow::off;
        it.set_position({aside * kHigh * 16 / 9, 1.3f + up, -kFar});
    }
    Placed& thing(const std::string& path, Vec3 at, float yaw, float scale) const {
        // The loaded model is dereferenced at once, so path has to name one that can be loaded.
        Placed& it = root.add(build_model(*load_model(path)));
        // The scale is multiplied into the rotation, which leaves the position in metres of the
        // stage.
        it.set_local({from_yaw(yaw) * scale, at});
        return it;
    }
};

void battle_royale(const Stage& stage) {
    stage.backdrop("castelo", {1, 0.9f, 0.8f, 1}, 0.07f, 1);
    stage.soldier("swat", "Idle", {0.14f, 0, 0}, kPi - 0.35f, {0.33f, 0.34f, 0.26f, 1});
    constexpr float kSmall = 0.5f;
    // The jumpers hang between 58 and 66 m back, just before the backdrop at 70. The stage's own
    // lamps do not reach that far, so each jumper gets a lamp 12 m in front of it.
    for (const Vec3 at : {Vec3(-6, 8.5f, -58), Vec3(4.5f, 12.5f, -64), Vec3(-1.5f, 13.5f, -66)}) {
        Placed& jumper = stage.root.add<Placed>();
        jumper.add(game::Aircraft::parachute());
        // The figure hangs 1.2 below the parachute in the jumper's own space, which the scale
        // below turns into 0.6 on the stage.
        stand(jumper, {0, -1.2f, 0}, 0, "swat_guy", {0.3f, 0.3f, 0.3f, 1});
        jumper.set_local({from_yaw(at.x * 0.12f) * kSmall, at});
        stage.lamp(at + Vec3(-3, 6, 12), at + Vec3(0, 2, 0), {1, 0.93f, 0.85f, 1}, 14, 40);
    }
    stage.lamp({-4, 4, -4}, {0, 1.3f, 0}, kWarm, 26);
    stage.lamp({3, 3, 5}, {0, 1.3f, 0}, kCold, 5);
}

void resurgence(const Stage& stage) {
    stage.backdrop("favela", {0.32f, 0.62f, 0.62f, 1}, -0.1f, 1);
    stage.soldier("gas_mask", "Idle_Aim", {0.1f, 0, 0}, 0.5f, {0.25f, 0.42f, 0.4f, 1}, "r_scarl");
    stage.thing("assets/realistic/props/sf/item_revida.glb", {-0.36f, 0.72f, 0.9f}, 0.35f, 0.75f);
    stage.lamp({-3, 3, -3}, {0, 1.4f, 0}, {0.4f, 1, 0.95f, 1}, 26);
    stage.lamp({3, 2.6f, 5}, {0, 1.2f, 0}, {0.8f, 1, 1, 1}, 7);
    stage.lamp({-0.4f, 0.6f, 1.9f}, {0, 1.2f, 0}, {1, 0.2f, 0.12f, 1}, 2.5f, 60);
}

void deathmatch(const Stage& stage) {
    stage.backdrop("tdm_3", {1, 0.74f, 0.62f, 1}, -0.02f, 0);
    // The two soldiers are turned about 2.7 rad apart, so they face nearly opposite ways, this one
    // close to the camera and the other well behind.
    stage.soldier("swat_guy", "Idle_Aim", {0.36f, 0, 0.9f}, kPi - 0.25f, {0.35f, 0.36f, 0.4f, 1}, "r_ak47");
    stage.soldier("swat", "Idle_Aim", {-0.62f, 0, -3.6f}, 0.22f, {0.55f, 0.16f, 0.1f, 1}, "r_m4a1");
    stage.lamp({-5, 5, -6}, {0, 1.2f, -1}, kWarm, 30);
    stage.lamp({2, 3, 6}, {-0.3f, 1.2f, -2}, {1, 0.85f, 0.75f, 1}, 9);
}

void gun_game(const Stage& stage) {
    const char* guns[] = {"r_deagle", "r_mp5", "r_m4a1", "r_ak47", "r_m249", "r_awm"};
    for (int i = 0; i < 6; ++i) {
        const std::string path = std::string("assets/guns/") + guns[i] + ".glb";
        const Aabb box = load_model(path)->bounds();
        // Wide guns shrink or grow to 1.05 m, but none grows more than 1.6 times. A gun 2.1 wide
        // gets 0.5; one 0.5 wide would need 2.1, gets 1.6 and ends up 0.8 wide.
        const float scale = std::min(1.05f / box.size().x, 1.6f);
        Placed& gun = stage.thing(path, Vec3(0), 0.22f, scale);
        // A model's origin need not be its middle. The middle of its box, turned and scaled by the
        // gun's own basis, is taken off, so that the guns line up 0.25 apart from 0.86 upwards.
        gun.set_position(Vec3(0, 0.86f + 0.25f * float(i), 0) - gun.local().basis * box.center());
    }
    MeshObject& wall = stage.root.add<MeshObject>(make_mesh(box_surface({6, 6, 0.1f})));
    wall.change().material = surface_set("weathered_planks", 1);
    // This material belongs to the wall alone, as surface_set makes a new one for each call.
    wall.change().material->set("uv_scale", Vec2(2.4f));
    wall.set_position({0, 1.4f, -0.5f});
    stage.lamp({-1.6f, 3.6f, 1.6f}, {0, 1.3f, 0}, {1, 0.75f, 0.35f, 1}, 16, 46);
    stage.lamp({2.4f, 0.4f, 3}, {0, 1.5f, 0}, {1, 0.85f, 0.6f, 1}, 4, 46);
}

void bomb(const Stage& stage) {
    stage.backdrop("deserto_2", {1, 0.8f, 0.62f, 1}, 0, 0);
    stage.soldier("gas_mask", "Crouch_Aim", {0.16f, 0.28f, -0.5f}, 0.45f, {0.42f, 0.33f, 0.2f, 1}, "r_ak47");
    stage.thing("assets/realistic/props/caixa_madeira_b.glb", {-0.1f, -0.26f, 1.1f}, 0.3f, 1);
    stage.thing("assets/guns/r_c4.glb", {-0.12f, 0.77f, 1.25f}, 0.3f, 1.7f);
    stage.lamp({-4, 4, -3}, {0, 1, 0}, kWarm, 26);
    stage.lamp({3, 3, 5}, {0, 1, 0.5f}, {1, 0.9f, 0.8f, 1}, 8);
    // A weak red lamp about a metre from the charge, aimed close by it.
    stage.lamp({-0.3f, 1.25f, 2.1f}, {0, 0.85f, 1.1f}, {1, 0.08f, 0.04f, 1}, 1.2f, 60);
}

void online(const Stage& stage) {
    stage.backdrop("noite", {0.8f, 0.85f, 0.9f, 1}, 0, 1);
    // The two at the sides stand 0.8 to 0.9 m behind the one in the middle and are turned by equal
    // amounts in opposite directions.
    stage.soldier("swat_guy", "Idle", {-0.52f, 0, -0.9f}, 0.25f, {0.25f, 0.36f, 0.5f, 1}, "r_scarl");
    stage.soldier("swat_feminina", "Idle", {0.55f, 0, -0.8f}, -0.25f, {0.25f, 0.36f, 0.5f, 1}, "r_mp5");
    stage.soldier("swat", "Idle", {0, 0, 0}, 0.05f, {0.25f, 0.36f, 0.5f, 1});
    stage.lamp({-4, 4, -4}, {0, 1.3f, 0}, {0.6f, 0.8f, 1, 1}, 22);
    stage.lamp({4, 4, -4}, {0, 1.3f, 0}, {1, 0.75f, 0.5f, 1}, 16);
    stage.lamp({0.6f, 2.8f, 6}, {0, 1.2f, 0}, {0.85f, 0.92f, 1, 1}, 8);
}

void training(const Stage& stage) {
    stage.soldier("swat", "Idle_Aim", {0.34f, 0, 0.5f}, kPi - 0.3f, {0.35f, 0.36f, 0.36f, 1});
    for (const Vec3 at : {Vec3(-0.75f, 0, -5), Vec3(0.5f, 0, -9), Vec3(-1.9f, 0, -12), Vec3(1.9f, 0, -14)})
        stage.root.add<game::Target>().set_position(at);
    MeshObject& ground = stage.root.add<MeshObject>(make_mesh(plane_surface({14, 50})));
    ground.change().material = surface_set("asphalt_02", 1);
    ground.change().material->set("uv_scale", Vec2(4, 14));
    // The ground is 50 long, so it runs from z = -40 to 10 and also lies beneath the camera at
    // 4.6.
    ground.set_position({0, 0, -15});
    const MaterialPtr brick = surface_set("red_brick", 1);
    brick->set("uv_scale", Vec2(5, 2));
    // The first entry spells out std::pair so that the list gets its type; the bare braces after
    // it follow. The side walls reach from z = -24 to 6, past the camera and past the back wall at
    // -20.
    for (const auto& [at, size] : {std::pair{Vec3(0, 5, -20), Vec3(14, 10, 0.3f)},
                                   {Vec3(-4.2f, 5, -9), Vec3(0.3f, 10, 30)},
                                   {Vec3(4.2f, 5, -9), Vec3(0.3f, 10, 30)}}) {
        MeshObject& wall = stage.root.add<MeshObject>(make_mesh(box_surface(size)));
        wall.change().material = brick;
        wall.set_position(at);
    }
    for (float z : {-3.0f, -9.0f, -15.0f})
        stage.lamp({0, 5.6f, z}, {0, 0, z - 2}, {1, 0.92f, 0.8f, 1}, 9, 58);
    stage.lamp({2, 3, 5}, {0.3f, 1.3f, 0}, kCold, 7);
}

// The camera goes from stage to stage, a second at each.
class Round : public Object {
public:
    // Only a reference is kept, so the camera has to outlive this object.
    explicit Round(Camera& camera) : camera_(camera) {}
    void frame(float dt) override {
        // The stage is picked before the time moves on, so the first frame shows the first stage
        // however long dt is. At 2.5 s the floor is 2 and the camera stands at x = 800. Nothing
        // wraps around: seven stages fill seven seconds.
        const Vec3 stage(kApart * std::floor(time_), 0, 0);
        time_ += dt;
        camera_.set_position(stage + Vec3(0, 1.28f, 4.6f));
        camera_.look_at(stage + Vec3(0, 1.36f, 0));
    }

private:
    Camera& camera_;
    float time_ = 0;
};

}  // namespace

GALLERY("mode_cards", "The pictures of the menu's mode cards, a second each: --size 600x900 --each 7") {
    Camera& camera = look_from(root, {0, 1.3f, 4.6f}, {0, 1.3f, 0}, 26);
    // This is the environment of the current graphics and not of one stage, so the darkness holds
    // for all seven.
    Environment& air = *Graphics::of_current().environment;
    air.background_color = {0.012f, 0.012f, 0.014f, 1};
    air.ambient_energy = 0.1f;
    float x = 0;
    // The order of this list is the order in which the camera comes by, one second for each entry.
    for (auto build : {battle_royale, resurgence, deathmatch, gun_game, bomb, online, training}) {
        Placed& place = root.add<Placed>();
        // The place has to be set before build runs, because Stage::lamp reads its world origin to
        // aim. Otherwise all lamps would point at the first stage.
        place.set_position({x, 0, 0});
        build({place});
        x += kApart;
    }
    root.add<Round>(camera);
}
