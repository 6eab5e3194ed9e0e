#pragma once
// Turns the names of models into objects that are ready to be placed: models, guns with their optics and paint,
// soldiers. What it builds is kept for the run, and copies share meshes and materials.
//
//     auto gun = Assets::gun(WeaponData::get_def("ak47"), 0.86f, "holo", "tigre");
//     Vec3 muzzle = gun->info.muzzle;
//     hand.add(std::move(gun));
#include <memory>
#include <string_view>

#include "engine/data/model.h"
#include "engine/tree/placed.h"
#include "game/core/tables/pattern.h"

namespace engine {
class ClipPlayer;
class StaticBody;
}  // namespace engine

namespace game {
using namespace engine;

struct WeaponDef;

class PoseModifier;

// Measured points of an assembled gun, in metres from its grip: the muzzle lies toward -x, y is up, z across.
struct GunInfo {
    float top = 0, bottom = 0;  // heights
    Vec3 muzzle{0};             // of the silencer, if it has one
    float back = 0;             // x of the rear end
    Vec3 butt{0};               // its middle
    Vec3 guard{0};              // below the barrel, where the left hand holds it
    Vec3 sight{0};              // the eye looks through here, along -x
    Ref<Placed> optic;          // "Mira", if one was mounted
};

class GunModel : public Placed {  // "Arma"
public:
    GunInfo info;
};

class OpticModel : public Placed {  // "Mira"; its front faces -z, it stands on y 0
public:
    float sight_y = 0;  // height of its sight line, m
};

class Assets {
public:
    static constexpr std::string_view CUSTOM_DIR = "assets/custom/", GUNS_DIR = "assets/guns/",
                                      DIR = "assets/toon_shooter/";
    // Code that changes materials finds them by these programs.
    static constexpr std::string_view SURFACE_SHADER = "surface", SKIN_SHADER = "skin_arma",
                                      TEAM_SWAP_SHADER = "team_swap";
    static constexpr float CHARACTER_HEIGHT = 1.84f;  // [m]

    // --- models; an id is the file's name without its ending -----------------------------------------------
    static bool is_custom(std::string_view name);
    static ModelPtr scene(std::string_view name);    // as authored; null when no folder holds it
    static std::string file(std::string_view name);  // the model's file; empty if there is none
    // In the size that the world expects. An empty object when there is no such model.
    static std::unique_ptr<Placed> instance(std::string_view name);
    static void stylize(Placed& model);  // plain colours become world surfaces
    static MaterialPtr material(Color color, Pattern pattern = Pattern::PLAIN);
    // To be called before a map is built: true if the setting for light textures has changed since the last one.
    static bool renew_textures();
    static void pbr_upgrade(const Model& model);  // keeps colours and roughness where light works on them
    static Aabb bounds(const Placed& model);      // of the meshes below it, as its parent sees them
    static Aabb bounds_in(const Placed& node, const Object& above);  // its own mesh counts too

    // --- things of the catalogue (core/tables/props.h) -----------------------------------------------------
    static bool is_real(std::string_view name);  // it has a realistic form, whose file is there
    static std::unique_ptr<Placed> real_instance(std::string_view name);  // in its real size, on y 0
    static Aabb real_box(std::string_view name);  // of its realistic form; without a size for an unknown name
    // Any model, with the kind of body that its row asks for. The caller places it.
    static std::unique_ptr<StaticBody> prop(std::string_view name, float scale = 1, bool collide = true);

    // --- guns ----------------------------------------------------------------------------------------------
    // Optic: "?" keeps what the model has, "" takes any scope off, else one of WeaponData::OPTICS.
    // Length in metres.
    static std::unique_ptr<GunModel> gun(const WeaponDef& def, float length, std::string_view optic = "?",
                                         std::string_view skin = {});
    static bool gun_ready(const WeaponDef& def, float length, std::string_view optic = "?",
                          std::string_view skin = {});  // it has been built before: costs no more than a copy
    static std::unique_ptr<OpticModel> optic_model(std::string_view optic);

    // --- soldiers: instance("skins/swat"), then these in their order ---------------------------------------
    static void team_tint(Placed& model, Color team, std::string_view outfit = {});
    static PoseModifier* add_pose_modifier(Placed& model);  // null without a skeleton; in player/body
    // So that no clip moves the soldier forward or sideways.
    static void lock_root_motion(ClipPlayer& player);
};

}  // namespace game
