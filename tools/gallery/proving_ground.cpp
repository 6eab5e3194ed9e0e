/*
 * Makes the large piece of land that several scenes share, and a scene in which a player tries it
 * out. GroundPart objects built at start-up register a height function, a build function or both.
 * ground_height() passes a height through the registered functions one after another, and
 * add_proving_ground() shapes a single mesh by it, for both drawing and collision, before it runs
 * the builders. The blocks they place ask ground_height() as well and so rest on the same land.
 * Trial then adds the player, his HUD and his return after death.
 */
#include "tools/gallery/proving_ground.h"

#include <cstdlib>
#include <sstream>

#include "engine/ui/controls.h"
#include "game/hud/hud.h"
#include "game/match/interact_prompt.h"
#include "game/player/player.h"
#include "game/shared/mode.h"

namespace gallery {
namespace {

constexpr float kSide = 400, kCell = 2;  // [m]

struct Part {
    GroundPart::Height height;
    GroundPart::Build build;
};
// A static inside the function exists from the first call on. GroundPart objects in other files
// are built before main in no fixed order, so a plain global might not be ready for them.
std::vector<Part>& parts() {
    static std::vector<Part> all;
    return all;
}

// Soft hills to the right of the road, and two even slopes, of 12 and 20 degrees.
float hills(float x, float z, float ground) {
    // Full strength between x = 45 and 150, fading to nothing at 14 and 195. With |z| it fades
    // from 160 to 195, so the hills end before the land does at 200.
    const float in = smoothstep(14, 45, x) * smoothstep(195, 150, x) * smoothstep(195, 160, std::abs(z));
    const float waves =
        2.6f * std::sin(x * 0.085f) * std::cos(z * 0.07f) + 1.1f * std::sin(z * 0.19f + x * 0.06f);
    return ground + in * (waves + 2.2f);
}

float slopes(float x, float z, float ground) {
    if (x > -24 || x < -64) return ground;
    // Rises from z = -10 to -40, to 6.4 m at 12 degrees and 10.9 m at 20, and then stays level.
    // The last line brings it down again between z = -75 and -100.
    const float up = std::tan(radians(x < -44 ? 20 : 12)) * std::clamp(-z - 10, 0.0f, 30.0f);
    const float sides = smoothstep(-24, -26, x) * smoothstep(-64, -62, x);
    return ground + up * sides * smoothstep(-100, -75, z);
}

Surface land() {
    constexpr int kSteps = int(kSide / kCell);
    Surface it = plane_surface({kSide, kSide}, kSteps, kSteps);
    for (size_t i = 0; i < it.positions.size(); ++i) {
        Vec3& p = it.positions[i];
        p.y = ground_height(p.x, p.z);
        // Texture coordinates are world metres, so the picture doesn't stretch with the size of
        // the land. Normals need the final heights, and tangents need both.
        it.uv[i] = {p.x, p.z};
    }
    make_normals(it);
    make_tangents(it);
    return it;
}

void add_road(Placed& root) {
    const MaterialPtr asphalt = surface_set("asphalt_02", 4), stone = surface_set("concrete_wall_008", 2),
                      planks = surface_set("weathered_planks", 2);
    ground_block(root, {10, 0.02f, 320}, {0, 0}, asphalt);
    ground_block(root, {10, 4, 0.6f}, {0, -150}, stone);                     // to crash into
    ground_block(root, {4, 0.15f, 30}, {-9, -45}, stone);                    // a kerb
    ground_block(root, {3.4f, 0.3f, 9}, {12, -40}, planks, 0, radians(14));  // a ramp to jump from
    for (int i = 0; i < 8; ++i) ground_block(root, {4, 0.12f, 0.5f}, {-15, -30.0f - 3 * float(i)}, stone);
}

// A null stands for a missing half; the loops over parts() skip it.
const GroundPart hill_part(hills, nullptr), slope_part(slopes, nullptr), road_part(nullptr, add_road);

}  // namespace

GroundPart::GroundPart(Height height, Build build) { parts().push_back({height, build}); }

// Each function receives the height left by the one before. The order between files isn't fixed,
// which does no harm while parts change separate stretches, as the lake, slopes and hills do.
float ground_height(float x, float z) {
    float y = 0;
    for (const Part& it : parts())
        if (it.height) y = it.height(x, z, y);
    return y;
}

void ground_block(Placed& root, Vec3 size, Vec2 at, MaterialPtr look, float yaw, float pitch) {
    StaticBody& body = root.add<StaticBody>();
    body.add_shape(box_shape(size));
    // A ramp begins flush with the land.
    const float middle =
        pitch == 0 ? size.y / 2 : std::sin(std::abs(pitch)) * size.z / 2 - std::cos(pitch) * size.y / 2;
    // For the ramp 9 long, 0.3 thick and pitched 14 degrees, middle is 1.09 - 0.15 = 0.94, which
    // brings the low edge of its top face down to the land. The land's height is taken at the
    // block's centre only.
    body.set_position({at.x, ground_height(at.x, at.y) + middle, at.y});
    body.set_rotation({pitch, yaw, 0});
    Surface box = box_surface(size);
    for (size_t i = 0; i < box.positions.size(); ++i) {  // the picture keeps its size
        const Vec3 p = box.positions[i], n = glm::abs(box.normals[i]);
        // The normal's main axis picks the two coordinates that lie in the face, in metres.
        // Tangents come after, since they depend on these.
        box.uv[i] = n.y > 0.5f ? Vec2(p.x, p.z) : n.x > 0.5f ? Vec2(p.z, -p.y) : Vec2(p.x, -p.y);
    }
    make_tangents(box);
    body.add<MeshObject>(make_mesh(std::move(box))).change().material = std::move(look);
}

void add_proving_ground(Placed& root) {
    SunLight& sun = sunshine(root);
    sun.shadow_distance = 120;
    if (std::getenv("NIGHT")) {
        Environment& air = *Graphics::of_current().environment;
        // Resets the whole environment, so the faint ambient light has to be set after it.
        air = {};
        air.ambient_energy = 0.06f;
        sun.energy = 0.04f;
    }
    const MeshPtr mesh = make_mesh(land(), "land");
    StaticBody& ground = root.add<StaticBody>();
    ground.terrain = true;
    ground.add_shape(triangle_shape(*mesh));
    ground.add<MeshObject>(mesh).change().material = surface_set("grass_acg_04", 4);
    for (const Part& it : parts())
        if (it.build) it.build(root);
}

Transform begins_at(Vec2 otherwise, float degrees) {
    Vec3 at{otherwise, degrees};
    // AT may be cut short: "-162 0" sets the place and keeps the degrees passed in. The start is
    // 0.05 above the land, clear of the surface.
    if (const char* words = std::getenv("AT")) std::istringstream(words) >> at.x >> at.y >> at.z;
    return {from_yaw(radians(at.z)), {at.x, ground_height(at.x, at.y) + 0.05f, at.y}};
}

}  // namespace gallery

namespace {

// A match without an aim: the player has a HUD, uses what is near, and comes back at the beginning.
class Trial : public engine::Placed, public game::Mode {
public:
    void enter() override {
        make_current();
        gallery::add_proving_ground(*this);
        auto made = engine::make<game::Player>();
        made->set_local(gallery::begins_at({-2.5f, 40}));
        // The scene owns the player and player_ only points to him. He must be there before the
        // HUD, which is built on him.
        player_ = &add(std::move(made));
        combatants.emplace_back(player_);
        add<engine::Layer>(1).add<game::Hud>(*player_).fill_parent();
    }
    void frame(float dt) override { prompt_._process_usables(*player_, dt); }
    void on_kill(engine::Object*, game::Fighter& victim, bool, std::string_view) override {
        // Other fighters' deaths are ignored; the player comes back after 2 s.
        if (&victim == player_) engine::after(*this, 2, [this] { player_->respawn(); });
    }

private:
    game::Player* player_ = nullptr;
    game::InteractPrompt prompt_;
};

}  // namespace

GALLERY(
    "proving_ground",
    "Hills, slopes, a road, a ramp, a kerb, a wall and cars; AT=\"x z degrees\" begins elsewhere, NIGHT=1 "
    "puts out the sun, HEALTH=0.3 damages all cars") {
    root.add<Trial>();
}
