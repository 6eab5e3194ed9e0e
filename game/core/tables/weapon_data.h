#pragma once
// The catalogue of everything that a fighter can hold in hand. All of it is constant.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "game/core/tables/catalogue.h"
#include "game/core/tables/zone_damage.h"

namespace game {
using namespace engine;

struct SprayPoint {  // factors on recoil and recoil_h; linear between points, the last one holds on
    float shot = 1, up = 1, side = 0;
};

struct IronSight {  // a box in the model's own coordinates, cut away when an optic is mounted
    float x_from = 0, x_to = 0, y_from = 0;
};

struct ShotSound {
    float hertz = 85, decay = 26, seconds = 0.2f;  // made in code where no recording exists
    float louder = 0;                              // [dB] than the other guns' recordings
};

struct WeaponDef {
    std::string_view id;
    std::string_view name;
    int slot = 0;                // 0 primary, 1 pistol, 2 knife, 3 grenade
    int price = 0;               // 0: it is free, or comes from the air alone (AIRDROP_WEAPONS)
    bool regular = true;         // zone control sells it too, and the training range shows it
    std::string_view model;      // family: rifle, smg, shotgun, sniper, pistol, knife or grenade
    std::string_view ammo = {};  // fuzil, leve, escopeta, sniper or foguete

    ZoneDamage dmg = {};
    float damage = 0, heavy_damage = 0;  // knife: light and heavy stroke
    float head_mult = 1;                 // for weapons without dmg
    float reach = 0;                     // [m] knife

    float rpm = 60;          // shots a minute
    bool automatic = false;  // fires on while the trigger is held
    int pellets = 1;
    int mag = 0, reserve = 0;
    float reload = 0;  // [s]

    float hip_spread = 0, ads_spread = 0;  // [rad]
    float ads_fov = 55;                    // degrees, at the default field of view
    float ads_time = 0.2f;                 // [s]
    float recoil = 0, recoil_h = 0;        // [rad] a shot, up and to the side
    float recoil_keep = 0.7f;              // share of a kick that turns the view for good
    float recoil_floor = 0.9f;             // lowest upward factor from the fourth shot of a burst on
    std::span<const SprayPoint> pattern = {};

    float range_near = 0, range_far = 0;  // [m] full damage up to, min_mult times it from
    float min_mult = 1;
    float range = 0;       // [m] that a bullet flies
    float speed_mult = 1;  // factor on the speed of its holder

    int optic_max = 0;  // largest zoom that it takes
    std::string_view fixed_optic = {};
    float optic_scale = 1;
    bool mag_ext = true;

    bool semi = false;    // no pump or bolt between shots
    bool rocket = false;  // fires a rocket instead of bullets
    bool melee = false;
    bool grenade = false;
    bool head_kill = false;  // through armour too
    bool penetrate = false;  // may hit one more body, at half damage and never lethally
    bool silenced = false;
    bool gold = false;  // takes no skin

    std::string_view mesh;
    float length = 0;                          // [m] nominal
    float grip_along = 0.62f, grip_up = 0.3f;  // hand point: fractions from the muzzle end and from below
    bool own_sights = false;
    bool flip = false;     // stored upside down
    float sight_frac = 0;  // height of the sight line as a fraction of the model; 0: measured
    std::span<const IronSight> irons = {};
    std::string_view right_grip = "grip", left_grip = "guard";  // how hands hold it (weapons/arms.cpp)
    ShotSound sound = {};
    std::string_view sounds_like = {};  // the gun whose recordings it uses; empty: its own
};

struct OpticKind {
    std::string_view id, name;
    int zoom = 1;
};

struct MagKind {
    std::string_view id, name, short_name;
    Color color;
};

// Everything that is thrown follows from its row: shops, backpack, loot, bots and what it does.
struct GrenadeKind {
    std::string_view id, name, short_name;
    int price = 0;
    int max = 0;             // most that one may hold
    int start = 0;           // after a fresh loadout
    bool bomb_only = false;  // only the bomb rounds' shop sells it, and nobody finds it
    Color color = {};        // of its frame in the backpack
    std::string_view text;   // what shops say of it

    enum class Work : uint8_t { blast, smoke, flash, fire } work = Work::blast;
    enum class SetOff : uint8_t {
        fuse,   // burns from the moment at which the pin is drawn
        rest,   // as above, and it goes off where it lies
        touch,  // whatever it hits; 3.5 s of flight are the most
    } set_off = SetOff::fuse;
    float fuse = 3;                              // [s]
    float radius = 7, damage = 200;              // [m], points; of a blast
    std::string_view sound = "eventos/granada";  // of a blast; from afar with "_longe"

    std::string_view model = "r_granada";
    float height = 0.11f;  // [m]
    bool is_bottle() const { return height > 0.2f; }
};

struct SkinDef;

class WeaponData {
public:
    static const Catalogue<WeaponDef> DEFS;  // its order is the order on the wire: add at the end only
    static const Catalogue<OpticKind> OPTICS;
    static const Catalogue<MagKind> MAG_KINDS;
    static const Catalogue<GrenadeKind> GRENADES;  // in the order in which shops show them
    static const Catalogue<SkinDef> SKINS;         // weapon_skins.h

    static constexpr std::string_view OPTIC_ORDER[] = {"1x", "holo", "2x", "4x", "8x"};
    static constexpr std::string_view AIRDROP_WEAPONS[] = {"rambo", "rpg", "awm_ouro", "groza"};
    using Ids = std::vector<std::string_view>;
    static const Ids GRENADE_ORDER;                    // of cycling: those of the bomb rounds come last
    static const Ids PRIMARIES, SECONDARIES;           // all regular guns that have a price
    static Ids guns_for_all(std::string_view family);  // any player may choose them; the free one comes first
    static constexpr float MAG_EXT_MULT = 1.5f;        // of the rounds
    static constexpr float QUICK_RELOAD_MULT = 0.65f;  // of the time

    // A weapon id must be one of DEFS: test an id from a file or another machine first.
    static const WeaponDef& get_def(std::string_view weapon) { return DEFS[weapon]; }
    static bool mag_ext_fits(std::string_view weapon);
    static std::string_view mag_kind(std::string_view weapon);  // "" when no extended magazine fits
    static bool mag_fits(std::string_view weapon, std::string_view kind);
    static int mag_size(std::string_view weapon, bool extended);

    // Optics and skins may be any text.
    static int optic_zoom(std::string_view optic);  // 0 for a text that is no optic
    static std::string_view optic_name(std::string_view optic);
    // The optic that is handed out with this weapon, or "".
    static std::string_view usual_optic(std::string_view weapon);
    static bool optic_fits(std::string_view weapon, std::string_view optic);
    static std::string_view skin_name(std::string_view skin);
    // Of the weapon that is shown by this name: "rifle", "knife", "grenade" for each kind that explodes; "": none.
    static std::string_view family_named(std::string_view shown);

    // Messages carry a weapon as its place in DEFS; an unknown id is sent as the first, and a number that comes in
    // is clamped.
    static int wire_index(std::string_view weapon);
    static std::string_view from_wire(int index);
};

}  // namespace game
