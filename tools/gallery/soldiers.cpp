// Soldiers in their team's colour. SKIN=name takes another one, TEAM=0 to 3 a colour, CLIP=name the movement.
#include "tools/gallery/soldiers.h"

#include <cstdlib>

#include "engine/base/text.h"
#include "engine/scene/resources.h"

using namespace gallery;

namespace {

// Masking with 3 keeps the index within the four colours: 5 gives 1 and -1 gives 3. Text that is
// no number gives 0, the same as no TEAM.
Color team_color() {
    const char* team = std::getenv("TEAM");
    const Color colors[] = {{0.25f, 0.5f, 1}, {1, 0.3f, 0.25f}, {1, 0.55f, 0.15f}, {0.35f, 0.85f, 0.35f}};
    return colors[team ? std::atoi(team) & 3 : 0];
}

}  // namespace

// Without a name it takes "swat". If the model cannot be loaded, all three pointers in the result
// are null, so callers test the player before they animate or arm the soldier.
Soldier gallery::stand(Placed& root, Vec3 at, float yaw, const char* name, Color color) {
    ModelPtr model = load_model(std::string("assets/custom/skins/") + (name ? name : "swat") + ".glb");
    if (!model) return {};
    Soldier it;
    it.root = &root.add(build_model(*model));
    it.root->set_position(at);
    it.root->set_yaw(yaw);
    it.skeleton = it.root->find<Skeleton>();
    it.player = it.root->find<ClipPlayer>();
    for (MeshObject* part : it.root->find_all<MeshObject>()) {
        const Material* own = part->mesh()->surfaces[0].material.get();
        // Every part gets a fresh material instead of a change to the mesh's own, so that the
        // colour stays with this one soldier. Only the first surface's textures are taken over.
        auto cloth = std::make_shared<Material>();
        cloth->program = "team_swap";
        cloth->set("target_color", color);
        cloth->set("albedo_tex", own->texture("albedo_tex"));
        cloth->set("normal_tex", own->texture("normal_tex")), cloth->set("use_normal", 1);
        // This texture is optional: the shader switch is set only when there is one to read.
        if (own->texture("roughness_tex"))
            cloth->set("rm_tex", own->texture("roughness_tex")), cloth->set("use_rm", 1);
        part->change().surface_materials = {cloth};
    }
    return it;
}

namespace {

// Takes the skin from SKIN and the colour from TEAM; the overload below fixes the skin and leaves
// only the colour to the environment.
Soldier stand(Placed& root, Vec3 at, float yaw) {
    return gallery::stand(root, at, yaw, std::getenv("SKIN"), team_color());
}
Soldier stand(Placed& root, Vec3 at, float yaw, const char* name) {
    return gallery::stand(root, at, yaw, name, team_color());
}

// A rifle from the right hand to the left one.
struct Rifle : Placed {
    // Both fields must be set before the rifle is added to the scene, because ready() reads them.
    Skeleton* skeleton = nullptr;
    const char* name = nullptr;
    // Puts the origin in the right hand and points the rifle at the left one. The left point is
    // lowered by 7 cm first, which tilts the barrel down a little.
    void follow() {
        Vec3 r = skeleton->in_world(skeleton->find_bone("RightHandMiddle1")).origin;
        Vec3 l = skeleton->in_world(skeleton->find_bone("LeftHandMiddle1")).origin - Vec3(0, 0.07f, 0);
        set_world({looking_along(l - r), r});
    }
    void ready() override {
        // The place is computed from bones in world space, so the parent's own transform must not
        // be applied on top.
        set_independent(true);
        ModelPtr model = load_model(std::string("assets/guns/") + (name ? name : "r_m4a1") + ".glb");
        if (!model) return;
        Placed& gun = add(build_model(*model));
        Aabb box = model->bounds();
        // Turns the gun's length from the x axis onto z and scales it to 1.05 m, whatever units
        // the model has: a length of 2.1 gives a factor of 0.5.
        Mat3 turn = from_yaw(-kPi / 2) * (1.05f / box.size().x);
        // Moves the point at 66 percent of the length and 45 percent of the height to the origin,
        // which follow() keeps in the right hand, less 2 cm of height.
        gun.set_local({turn, Vec3(0, -0.02f, 0) - turn * Vec3(lerp(box.min.x, box.max.x, 0.66f),
                                                              lerp(box.min.y, box.max.y, 0.45f), 0)});
        // Following the pose signal moves the rifle after the bones have their new places; done
        // earlier, it would trail the hands by a frame.
        skeleton->posed.connect(*this, [this] { follow(); });
    }
};

void arm(Placed& root, const Soldier& it) { gallery::arm(root, it, std::getenv("GUN")); }

}  // namespace

// Needs a soldier whose skeleton was found. A null gun name means "r_m4a1".
void gallery::arm(Placed& root, const Soldier& it, const char* gun) {
    auto rifle = make<Rifle>();
    rifle->skeleton = it.skeleton;
    rifle->name = gun;
    root.add(std::move(rifle));
}

GALLERY("soldiers", "A soldier at rest from all sides") {
    look_from(root, {0, 1.15f, 6.2f}, {0, 0.95f, 0}, 22);
    sunshine(root, {-0.5f, 0.7f, 0.8f});
    floor(root, 20);
    stand(root, {-1.75f, 0, 0}, 0);
    stand(root, {-0.60f, 0, 0}, kPi);
    stand(root, {0.35f, 0, 0}, kPi / 2);
    stand(root, {1.20f, 0, 0}, 0.9f);
}

GALLERY("soldier_near", "A soldier's gear from near") {
    look_from(root, {0.25f, 1.62f, 1.75f}, {-0.02f, 1.42f, 0}, 26);
    sunshine(root, {-0.5f, 0.7f, 0.8f});
    floor(root, 20);
    Soldier it = stand(root, {0, 0, 0}, 0.25f);
    // No model means no skeleton either, and the rifle would follow a null pointer.
    if (!it.player) return;
    it.player->play("Idle");
    arm(root, it);
}

// Each clip gets a row of eight soldiers, every one stopped at a later moment. The height of all
// rows together sets the camera, so more clips make smaller figures.
GALLERY("soldier_clip",
        "Movements in eight moments each: CLIP=Idle,Walk_F+90 turns the second one by so many degrees") {
    const char* chosen = std::getenv("CLIP");
    std::vector<std::string> rows = split(chosen ? chosen : "Run_Gun+90,Run_Gun", ",");
    float tall = 2.07f * float(rows.size());
    Camera& camera = look_from(root, {0, tall / 2, 30}, {0, tall / 2, 0});
    // Half the height over the distance of 30 is tall / 60, so the view just spans the rows. Two
    // rows are 4.14 m tall and need about 7.9 degrees.
    camera.fov = degrees(2 * std::atan(tall / 60));
    sunshine(root, {-0.3f, 0.7f, 0.8f});
    for (size_t row = 0; row < rows.size(); ++row) {
        std::vector<std::string> parts = split(rows[row], "+");
        // The width seen at 16:9 is cut into 8.3 parts, which leaves a small margin beside eight
        // figures. What follows the plus must be a number, since std::stof throws otherwise.
        float yaw = parts.size() > 1 ? radians(std::stof(parts[1])) : 0, wide = tall * 16 / 9 / 8.3f;
        for (int i = 0; i < 8; ++i) {
            // Rows count from the top, so the first clip named gets the greatest height.
            Soldier it =
                stand(root, {wide * (float(i) - 3.5f), 2.07f * float(rows.size() - 1 - row) + 0.08f, 0}, yaw);
            if (!it.player) return;
            arm(root, it);
            it.player->play(parts[0], 0, 0);
            // The end of a looping clip is its beginning again, so it is cut into 8 steps and the
            // end is left out. Others are cut into 7, so that the eighth figure shows the last
            // moment. A loop of 1.6 s and a single movement of 1.4 s both step by 0.2 s.
            if (ClipPtr clip = it.player->find(parts[0]))
                it.player->seek(clip->length * float(i) / (clip->loop ? 8 : 7));
        }
    }
}

GALLERY("soldier_skins", "All soldiers side by side") {
    look_from(root, {0, 1.1f, 9}, {0, 0.93f, 0}, 16);
    sunshine(root, {-0.5f, 0.7f, 0.8f});
    floor(root, 20);
    float x = -1.75f;
    for (const char* name : {"swat", "swat_guy", "gas_mask", "swat_feminina", "supersoldado"}) {
        Soldier it = stand(root, {x, 0, 0}, 0.3f, name);
        // Advanced before the test, so a soldier that fails to load leaves a gap and the others
        // keep their places.
        x += 0.87f;
        if (!it.player) continue;
        it.player->play("Idle");
        arm(root, it);
    }
}

GALLERY("menu_background", "Four soldiers before floodlights in the mist: the picture behind the menu") {
    look_from(root, {-0.7f, 1.0f, 5.6f}, {-0.45f, 1.36f, 0}, 38);
    Environment& air = *Graphics::of_current().environment;
    air.background_color = {0.006f, 0.009f, 0.016f, 1};
    air.ambient = {0.45f, 0.6f, 1, 1}, air.ambient_energy = 0.05f;
    air.volumetric = true;
    air.volumetric_density = 0.009f, air.volumetric_anisotropy = 0.55f;
    air.volumetric_color = {0.8f, 0.87f, 1, 1};
    air.fog_density = 0.01f, air.fog_color = {0.02f, 0.03f, 0.05f, 1}, air.fog_from_sky = 0;
    MeshObject& ground = root.add<MeshObject>(make_mesh(plane_surface({120, 120})));
    ground.change().material = surface_set("asphalt_02", 1);
    ground.change().material->set("uv_scale", Vec2(30));
    MaterialPtr wall = surface_set("red_brick", 1);
    wall->set("uv_scale", Vec2(5.4f, 2.5f));
    // Even counts go left, odd ones right, in pairs 14 m apart in depth. The inner walls stand at
    // x -7 and 6 and leave the yard open between them.
    for (int i = 0; i < 6; ++i) {  // halls left and right of a yard
        MeshObject& hall = root.add<MeshObject>(make_mesh(box_surface({9, 6.0f + float(i % 2) * 1.5f, 13})));
        hall.change().material = wall;
        hall.set_position({i % 2 ? 10.5f : -11.5f, 3, -6.0f - 14 * float(i / 2)});
    }
    auto lamp = [&](Vec3 at, Vec3 to, Color color, float energy, float angle, bool shadows) {
        SpotLight& it = root.add<SpotLight>();
        it.set_position(at), it.look_at(to);
        it.color = color, it.energy = energy, it.angle = angle, it.range = 60, it.attenuation = 0.6f;
        it.shadows = shadows;
    };
    // The floodlights hang behind the soldiers and shine towards the camera, so figures are lit
    // along their edges and throw shadows into the mist. Scaling x by 0.4 turns the beams inwards:
    // the lamp at -4.9 aims at -1.96.
    for (float x : {-4.9f, -1.1f, 4.6f}) {
        Vec3 at{x, 6.2f, -17};
        lamp(at, {x * 0.4f, 0.6f, 2}, {0.72f, 0.85f, 1, 1}, 9, 24, true);
        MeshObject& glass = root.add<MeshObject>(make_mesh(box_surface({0.7f, 0.4f, 0.1f})));
        glass.change().material = make_material({0, 0, 0, 1});
        glass.change().material->set("emission_color", Vec3(16, 19, 24));
        // The box surrounds its own lamp and would block the light if it cast a shadow.
        glass.change().shadow = Shadow::off;
        glass.set_position(at);
    }
    lamp({5, 3.4f, 5}, {0.8f, 1.1f, 0}, {1, 0.62f, 0.34f, 1}, 7, 34, false);  // a fire beside the camera
    lamp({-6, 4, 6}, {0, 1.2f, 0}, {0.6f, 0.75f, 1, 1}, 1.6f, 36, false);
    struct Place {
        const char *name, *clip;
        Vec3 at;
        float yaw;
        Color cloth;
    };
    for (const Place& place : {Place{"swat", "Idle", {0.55f, 0, 1.1f}, -0.12f, {0.30f, 0.32f, 0.30f, 1}},
                               {"gas_mask", "Idle_Aim", {1.75f, 0, 0.1f}, 0.5f, {0.34f, 0.32f, 0.24f, 1}},
                               {"swat_guy", "Idle", {-0.55f, 0, -0.3f}, -0.45f, {0.40f, 0.35f, 0.26f, 1}},
                               {"supersoldado", "Idle", {0.75f, 0, -1.7f}, 0.1f, {0.22f, 0.24f, 0.28f, 1}}}) {
        // Passing a cloth colour picks the version that ignores SKIN and TEAM, so the picture
        // keeps its cast. GUN still changes the rifles through arm().
        Soldier it = stand(root, place.at, place.yaw, place.name, place.cloth);
        if (!it.player) continue;
        it.player->play(place.clip);
        arm(root, it);
    }
}
