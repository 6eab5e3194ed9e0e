// Every weapon with its numbers. Metres, seconds, radians, hit points, shots a minute.
#include "game/core/tables/weapon_data.h"

namespace game {
namespace {

// Holds the numbers for weapons, sights, magazines and grenades as constant arrays, then builds
// the catalogues and id lists of WeaponData from them. Spray and iron sight arrays come first
// because the entries of kWeapons refer to them by name. Two helpers filter the raw arrays into
// lists of ids: regular_guns picks guns by slot, and in_turn sorts grenades into two groups. They
// read the arrays and not the catalogues, so they do not depend on a catalogue being built first.
// Entries refer to each other by id strings, which the compiler does not check.
constexpr SprayPoint kAk47Spray[] = {{1, 0.8f, 0.3f},   {4, 1.1f, 1.0f},   {8, 1.1f, 1.2f},
                                     {11, 0.9f, 0.2f},  {13, 0.7f, -1.5f}, {16, 0.6f, -1.4f},
                                     {18, 0.55f, 0.7f}, {21, 0.5f, 0.8f},  {23, 0.5f, -0.8f},
                                     {26, 0.5f, -0.6f}, {28, 0.5f, 0.6f},  {30, 0.5f, 0.0f}};
constexpr SprayPoint kM4a1Spray[] = {{1, 0.8f, 0.0f},   {5, 1.05f, 0.5f},   {9, 1.0f, 0.6f},
                                     {12, 0.8f, -0.5f}, {16, 0.65f, -0.6f}, {19, 0.6f, 0.5f},
                                     {23, 0.55f, 0.5f}, {26, 0.55f, -0.5f}, {30, 0.55f, 0.2f}};
// Ends at 25 because this magazine holds 25. The third number starts negative, the opposite sign
// to the AK-47, and turns positive at shot 11.
constexpr SprayPoint kScarSpray[] = {{1, 0.85f, -0.3f}, {4, 1.15f, -1.0f}, {8, 1.0f, -0.9f},
                                     {11, 0.8f, 0.3f},  {14, 0.7f, 1.0f},  {17, 0.65f, 0.4f},
                                     {20, 0.6f, -0.6f}, {25, 0.6f, 0.3f}};
// Ten rows for 25 shots, closer together than for the other guns, because the third number changes
// sign at each row from shot 5 on: -0.6, 0.9, -0.9, 0.8 and so forth. Dropping a row would join
// two swings of the same sign.
constexpr SprayPoint kUmp45Spray[] = {
    {1, 0.85f, 0.4f}, {3, 1.0f, 0.9f},    {5, 1.0f, -0.6f}, {8, 0.95f, 0.9f},  {11, 0.8f, -0.9f},
    {14, 0.7f, 0.8f}, {17, 0.65f, -0.8f}, {20, 0.6f, 0.7f}, {23, 0.6f, -0.6f}, {25, 0.6f, 0.3f}};
// Rows are about six shots apart. At 800 shots a minute a shot takes 0.075 s, so six shots pass in
// 0.45 s.
constexpr SprayPoint kMp5Spray[] = {{1, 0.8f, -0.2f},   {6, 1.0f, -0.6f}, {12, 0.8f, 0.3f},
                                    {18, 0.65f, -0.4f}, {24, 0.6f, 0.4f}, {30, 0.6f, 0.0f}};
// Used by a gun with price 0, which regular_guns leaves out. The last two rows are seven shots
// apart, the widest gap here, and the final one matches the magazine of 30.
constexpr SprayPoint kGrozaSpray[] = {{1, 0.85f, 0.3f},   {5, 1.05f, 0.8f},  {10, 0.9f, 0.2f},
                                      {14, 0.75f, -0.7f}, {18, 0.65f, 0.6f}, {23, 0.6f, -0.5f},
                                      {30, 0.55f, 0.3f}};
// Covers a belt of 100 shots, so the rows spread out from 5 shots apart at the start to 15 at the
// end. From shot 55 on the second number rests at 0.5 while the third keeps changing sign. At 650
// shots a minute the last row is reached after about 9.1 s of steady fire.
constexpr SprayPoint kRamboSpray[] = {
    {1, 0.9f, 0.2f},   {6, 1.1f, 0.6f},   {12, 0.8f, -0.8f}, {20, 0.6f, 0.9f},  {30, 0.55f, -0.9f},
    {40, 0.55f, 0.8f}, {55, 0.5f, -0.8f}, {70, 0.5f, 0.8f},  {85, 0.5f, -0.7f}, {100, 0.5f, 0.5f}};
// The first four rows are the same as those of the MP5, and only the end differs, at shot 25 to
// fit the smaller magazine. The arrays are separate, so tuning one does not move the other. At
// 1000 shots a minute all 25 shots are gone in 1.44 s.
constexpr SprayPoint kKrissSpray[] = {
    {1, 0.8f, -0.2f}, {6, 1.0f, -0.6f}, {12, 0.8f, 0.3f}, {18, 0.65f, -0.4f}, {25, 0.6f, 0.2f}};

// In each row the first number is below the second: -0.42 to -0.374 is a span of 0.046, and the
// second row spans 0.073. The two spans do not overlap. The array is named in the same entry as
// .mesh, so check it whenever that mesh changes.
constexpr IronSight kAk47Irons[] = {{-0.42f, -0.374f, 0.085f}, {-0.076f, -0.003f, 0.1095f}};
// A single row, while the other four arrays have two, so code that reads .irons cannot count on a
// pair.
constexpr IronSight kM4a1Irons[] = {{-0.262f, -0.214f, 0.05f}};
// Both rows span 0.05, one on each side of zero, with third numbers of 0.085 and 0.097.
constexpr IronSight kScarIrons[] = {{-0.272f, -0.222f, 0.085f}, {0.108f, 0.158f, 0.097f}};
// The spans differ, 0.054 and 0.039, so one row cannot be derived from the other.
constexpr IronSight kUmp45Irons[] = {{-0.312f, -0.258f, 0.106f}, {0.016f, 0.055f, 0.146f}};
constexpr IronSight kMp5Irons[] = {{-0.324f, -0.288f, 0.107f}, {0.03f, 0.066f, 0.129f}};

// clang-format off
constexpr WeaponDef kWeapons[] = {
    {.id = "ak47", .name = "AK-47", .slot = 0, .price = 2700, .model = "rifle", .ammo = "fuzil",
     .dmg = {28, 14, 12.5f, 12}, .rpm = 600, .automatic = true, .mag = 30, .reserve = 150, .reload = 2.5f,
     .hip_spread = 0.035f, .ads_spread = 0.002f, .ads_fov = 55, .ads_time = 0.2f,
     .recoil = 0.0429f, .recoil_h = 0.0264f, .recoil_keep = 0.72f, .pattern = kAk47Spray,
     .range_near = 30, .range_far = 70, .min_mult = 0.75f, .range = 400, .speed_mult = 0.95f,
     .optic_max = 8,
     .mesh = "r_ak47", .length = 0.66f, .grip_along = 0.66f, .grip_up = 0.5f, .own_sights = true,
     .irons = kAk47Irons, .sound = {80, 22, 0.24f, 0.5f}},
    {.id = "m4a1", .name = "M4A1", .slot = 0, .price = 2900, .model = "rifle", .ammo = "fuzil",
     .dmg = {25, 12, 10, 9.5f}, .rpm = 650, .automatic = true, .mag = 30, .reserve = 180, .reload = 2.1f,
     .hip_spread = 0.03f, .ads_spread = 0.0015f, .ads_fov = 55, .ads_time = 0.18f,
     .recoil = 0.0413f, .recoil_h = 0.0203f, .recoil_keep = 0.72f, .pattern = kM4a1Spray,
     .range_near = 35, .range_far = 80, .min_mult = 0.75f, .range = 400, .speed_mult = 1.0f,
     .optic_max = 8,
     .mesh = "r_m4a1", .length = 0.66f, .grip_along = 0.68f, .grip_up = 0.42f, .own_sights = true,
     .irons = kM4a1Irons, .right_grip = "grip_m4", .left_grip = "guard_m4", .sound = {95, 26, 0.2f}},
    {.id = "scar", .name = "SCAR-L", .slot = 0, .price = 3200, .model = "rifle", .ammo = "fuzil",
     .dmg = {30, 15, 15, 14}, .rpm = 550, .automatic = true, .mag = 25, .reserve = 125, .reload = 2.4f,
     .hip_spread = 0.035f, .ads_spread = 0.0015f, .ads_fov = 52, .ads_time = 0.22f,
     .recoil = 0.0473f, .recoil_h = 0.0192f, .recoil_keep = 0.72f, .pattern = kScarSpray,
     .range_near = 40, .range_far = 90, .min_mult = 0.8f, .range = 450, .speed_mult = 0.93f,
     .optic_max = 8,
     .mesh = "r_scarl", .length = 0.66f, .grip_along = 0.62f, .grip_up = 0.36f, .own_sights = true,
     .irons = kScarIrons, .sound = {70, 18, 0.28f, 1}},
    {.id = "ump45", .name = "UMP-45", .slot = 0, .price = 1700, .model = "smg", .ammo = "leve",
     .dmg = {19, 12, 11, 10.5f}, .rpm = 650, .automatic = true, .mag = 25, .reserve = 175, .reload = 2.1f,
     .hip_spread = 0.022f, .ads_spread = 0.004f, .ads_fov = 62, .ads_time = 0.15f,
     .recoil = 0.0442f, .recoil_h = 0.0293f, .recoil_keep = 0.7f, .pattern = kUmp45Spray,
     .range_near = 10, .range_far = 28, .min_mult = 0.35f, .range = 250, .speed_mult = 1.05f,
     .optic_max = 4,
     .mesh = "r_ump45", .length = 0.53f, .grip_along = 0.52f, .grip_up = 0.5f, .own_sights = true,
     .irons = kUmp45Irons, .sound = {100, 30, 0.17f, -1.5f}},
    {.id = "mp5", .name = "MP5", .slot = 0, .price = 1500, .model = "smg", .ammo = "leve",
     .dmg = {18, 11, 9, 8.5f}, .rpm = 800, .automatic = true, .mag = 30, .reserve = 180, .reload = 2.0f,
     .hip_spread = 0.02f, .ads_spread = 0.0035f, .ads_fov = 62, .ads_time = 0.14f,
     .recoil = 0.0405f, .recoil_h = 0.0288f, .recoil_keep = 0.68f, .pattern = kMp5Spray,
     .range_near = 12, .range_far = 30, .min_mult = 0.35f, .range = 250, .speed_mult = 1.06f,
     .optic_max = 4,
     .mesh = "r_mp5", .length = 0.52f, .grip_along = 0.53f, .grip_up = 0.43f, .own_sights = true,
     .irons = kMp5Irons, .sound = {110, 34, 0.15f, -2}},
    {.id = "shotgun", .name = "Remington 870", .slot = 0, .price = 1800, .model = "shotgun",
     .ammo = "escopeta",
     .dmg = {16, 12.5f, 10.5f, 9.5f}, .rpm = 70, .pellets = 8, .mag = 6, .reserve = 30, .reload = 2.8f,
     .hip_spread = 0.065f, .ads_spread = 0.045f, .ads_fov = 65, .ads_time = 0.16f,
     .recoil = 0.15f, .recoil_h = 0.035f, .recoil_keep = 0.4f,
     .range_near = 5, .range_far = 15, .min_mult = 0.1f, .range = 45, .speed_mult = 1.0f,
     .optic_max = 1, .mag_ext = false,
     .mesh = "r_shotgun", .length = 0.88f, .grip_along = 0.68f, .grip_up = 0.32f, .flip = true,
     .sound = {60, 14, 0.35f, 2.5f}},
    {.id = "benelli", .name = "Benelli M4", .slot = 0, .price = 2400, .model = "shotgun", .ammo = "escopeta",
     .dmg = {13.5f, 10.5f, 9, 8}, .rpm = 220, .pellets = 8, .mag = 7, .reserve = 28, .reload = 2.8f,
     .hip_spread = 0.07f, .ads_spread = 0.05f, .ads_fov = 65, .ads_time = 0.17f,
     .recoil = 0.12f, .recoil_h = 0.03f, .recoil_keep = 0.4f,
     .range_near = 5, .range_far = 15, .min_mult = 0.1f, .range = 45, .speed_mult = 0.98f,
     .optic_max = 1, .mag_ext = false, .semi = true,
     .mesh = "r_benelli", .length = 0.84f, .grip_along = 0.68f, .grip_up = 0.48f, .own_sights = true,
     .sound = {64, 16, 0.32f, 2}},
    {.id = "awm", .name = "AWM", .slot = 0, .price = 4500, .model = "sniper", .ammo = "sniper",
     .dmg = {250, 100, 62, 58}, .rpm = 40, .mag = 5, .reserve = 25, .reload = 3.2f,
     .hip_spread = 0.08f, .ads_spread = 0, .ads_fov = 20, .ads_time = 0.34f,
     .recoil = 0.17f, .recoil_h = 0.035f, .recoil_keep = 0.25f,
     .range_near = 80, .range_far = 120, .min_mult = 1.0f, .range = 600, .speed_mult = 0.9f,
     .optic_max = 8, .head_kill = true, .penetrate = true,
     .mesh = "r_awm", .length = 0.9f, .grip_along = 0.66f, .grip_up = 0.5f, .sound = {50, 9, 0.55f, 3.5f}},
    {.id = "awm_ouro", .name = "AWM Dourada", .slot = 0, .price = 0, .model = "sniper", .ammo = "sniper",
     .dmg = {250, 100, 62, 58}, .rpm = 40, .mag = 5, .reserve = 25, .reload = 1.9f,
     .hip_spread = 0.08f, .ads_spread = 0, .ads_fov = 20, .ads_time = 0.34f,
     .recoil = 0.17f, .recoil_h = 0.035f, .recoil_keep = 0.25f,
     .range_near = 80, .range_far = 120, .min_mult = 1.0f, .range = 600, .speed_mult = 0.9f,
     .optic_max = 8, .fixed_optic = "8x", .mag_ext = false, .head_kill = true, .penetrate = true,
     .silenced = true, .gold = true,
     .mesh = "r_awm", .length = 0.9f, .grip_along = 0.66f, .grip_up = 0.5f, .sound = {190, 48, 0.09f, -6}},
    {.id = "barrett", .name = "Barrett M107", .slot = 0, .price = 4700, .model = "sniper", .ammo = "sniper",
     .dmg = {250, 110, 58, 54}, .rpm = 110, .mag = 5, .reserve = 20, .reload = 3.6f,
     .hip_spread = 0.09f, .ads_spread = 0, .ads_fov = 20, .ads_time = 0.38f,
     .recoil = 0.2f, .recoil_h = 0.04f, .recoil_keep = 0.3f,
     .range_near = 140, .range_far = 200, .min_mult = 1.0f, .range = 650, .speed_mult = 0.86f,
     .optic_max = 8, .semi = true, .head_kill = true, .penetrate = true,
     .mesh = "r_barrett", .length = 1.02f, .grip_along = 0.77f, .grip_up = 0.42f, .sound = {42, 7, 0.65f, 4}},
    {.id = "groza", .name = "Groza", .slot = 0, .price = 0, .model = "rifle", .ammo = "fuzil",
     .dmg = {32, 18, 16, 15}, .rpm = 700, .automatic = true, .mag = 30, .reserve = 90, .reload = 2.6f,
     .hip_spread = 0.028f, .ads_spread = 0.0015f, .ads_fov = 55, .ads_time = 0.18f,
     .recoil = 0.0432f, .recoil_h = 0.0235f, .recoil_keep = 0.7f, .pattern = kGrozaSpray,
     .range_near = 30, .range_far = 70, .min_mult = 0.75f, .range = 400, .speed_mult = 1.0f,
     .optic_max = 8,
     .mesh = "r_groza", .length = 0.5f, .grip_along = 0.47f, .grip_up = 0.42f, .own_sights = true,
     .sound = {82, 22, 0.22f, 0.5f}},
    {.id = "rpg", .name = "RPG-7", .slot = 0, .price = 0, .model = "rifle", .ammo = "foguete",
     .dmg = {130, 130, 130, 130}, .rpm = 30, .mag = 1, .reserve = 4, .reload = 3.0f,
     .hip_spread = 0.012f, .ads_spread = 0.002f, .ads_fov = 55, .ads_time = 0.32f,
     .recoil = 0.09f, .recoil_h = 0.02f, .recoil_keep = 0.3f,
     .range_near = 100, .range_far = 200, .min_mult = 1.0f, .range = 300, .speed_mult = 0.82f,
     .mag_ext = false, .rocket = true,
     .mesh = "r_rpg7", .length = 1.05f, .grip_along = 0.46f, .grip_up = 0.3f, .own_sights = true,
     .sight_frac = 0.9f, .sound = {45, 8, 0.6f, 4}},
    {.id = "rambo", .name = "Rambo (M249)", .slot = 0, .price = 0, .model = "rifle", .ammo = "fuzil",
     .dmg = {27, 15, 13, 9}, .rpm = 650, .automatic = true, .mag = 100, .reserve = 200, .reload = 5.2f,
     .hip_spread = 0.045f, .ads_spread = 0.0025f, .ads_fov = 55, .ads_time = 0.3f,
     .recoil = 0.04f, .recoil_h = 0.0266f, .recoil_keep = 0.74f, .recoil_floor = 0.65f,
     .pattern = kRamboSpray,
     .range_near = 35, .range_far = 80, .min_mult = 0.75f, .range = 400, .speed_mult = 0.78f,
     .optic_max = 1, .fixed_optic = "1x", .mag_ext = false,
     .mesh = "r_m249", .length = 0.82f, .grip_along = 0.7f, .grip_up = 0.3f, .sound = {68, 15, 0.27f, 1}},
    {.id = "kriss", .name = "Kriss Vector", .slot = 0, .price = 1900, .regular = false, .model = "smg", .ammo = "leve",
     .dmg = {15, 10, 8, 7.5f}, .rpm = 1000, .automatic = true, .mag = 25, .reserve = 150, .reload = 2.2f,
     .hip_spread = 0.022f, .ads_spread = 0.004f, .ads_fov = 62, .ads_time = 0.14f,
     .recoil = 0.035f, .recoil_h = 0.03f, .recoil_keep = 0.68f, .pattern = kKrissSpray,
     .range_near = 10, .range_far = 26, .min_mult = 0.35f, .range = 240, .speed_mult = 1.06f,
     .optic_max = 4,
     .mesh = "r_kriss", .length = 0.52f, .grip_along = 0.53f, .grip_up = 0.43f, .own_sights = true,
     .sound = {115, 34, 0.14f}, .sounds_like = "mp5"},
    {.id = "mark23", .name = "Mark 23", .slot = 1, .price = 400, .regular = false, .model = "pistol", .ammo = "leve",
     .dmg = {40, 23, 18, 17}, .rpm = 330, .mag = 12, .reserve = 60, .reload = 1.9f,
     .hip_spread = 0.022f, .ads_spread = 0.003f, .ads_fov = 65, .ads_time = 0.14f,
     .recoil = 0.06f, .recoil_h = 0.015f, .recoil_keep = 0.5f,
     .range_near = 14, .range_far = 32, .min_mult = 0.65f, .range = 200, .speed_mult = 1.05f,
     .optic_max = 1, .optic_scale = 0.72f,
     .mesh = "r_mark23", .length = 0.2f, .grip_along = 0.78f, .grip_up = 0.42f, .own_sights = true,
     .sound = {105, 30, 0.22f}, .sounds_like = "magnum"},
    {.id = "pistola", .name = "Glock 17", .slot = 1, .price = 0, .model = "pistol", .ammo = "leve",
     .dmg = {32.5f, 19, 15.5f, 15}, .rpm = 450, .mag = 17, .reserve = 85, .reload = 1.5f,
     .hip_spread = 0.02f, .ads_spread = 0.003f, .ads_fov = 65, .ads_time = 0.13f,
     .recoil = 0.048f, .recoil_h = 0.013f, .recoil_keep = 0.5f,
     .range_near = 12, .range_far = 30, .min_mult = 0.65f, .range = 200, .speed_mult = 1.05f,
     .optic_max = 1, .optic_scale = 0.72f,
     .mesh = "r_glock", .length = 0.18f, .grip_along = 0.78f, .grip_up = 0.42f, .own_sights = true,
     .sound = {120, 32, 0.2f, -3}},
    {.id = "magnum", .name = "Desert Eagle", .slot = 1, .price = 700, .model = "pistol", .ammo = "leve",
     .dmg = {80, 45, 37, 34}, .rpm = 150, .mag = 7, .reserve = 35, .reload = 2.3f,
     .hip_spread = 0.025f, .ads_spread = 0.002f, .ads_fov = 62, .ads_time = 0.15f,
     .recoil = 0.15f, .recoil_h = 0.03f, .recoil_keep = 0.4f,
     .range_near = 15, .range_far = 40, .min_mult = 0.7f, .range = 250, .speed_mult = 1.03f,
     .optic_max = 1, .optic_scale = 0.72f,
     .mesh = "r_deagle", .length = 0.24f, .grip_along = 0.76f, .grip_up = 0.42f, .own_sights = true,
     .sound = {75, 16, 0.32f, 1.5f}},
    {.id = "faca", .name = "Faca", .slot = 2, .price = 0, .model = "knife",
     .damage = 50, .heavy_damage = 100, .head_mult = 1, .reach = 2.1f, .rpm = 130,
     .hip_spread = 0, .ads_spread = 0, .ads_time = 0.2f, .recoil = 0,
     .speed_mult = 1.08f, .melee = true,
     .mesh = "r_faca2", .length = 0.3f},
    {.id = "granada", .name = "Granada", .slot = 3, .price = 0, .model = "grenade",
     .rpm = 60, .hip_spread = 0, .ads_spread = 0, .ads_time = 0.2f, .recoil = 0,
     .speed_mult = 1.05f, .grenade = true,
     .mesh = "grenade", .length = 0.1f},
};
// clang-format on

constexpr OpticKind kOptics[] = {
    {"1x", "Red Dot", 1}, {"holo", "Holografica", 1}, {"2x", "Mira 2x", 2},
    {"4x", "Mira 4x", 4}, {"8x", "Mira 8x", 8},
};

// The ids are the same strings that guns carry in .ammo, so renaming one means renaming it in
// kWeapons too. "escopeta" and "foguete" have no row here, and the three guns that use them set
// .mag_ext to false. The reverse does not hold: rambo and awm_ouro have a matching row and still
// set it to false.
constexpr MagKind kMags[] = {
    {"leve", "Carregador leve", "CARREG. LEVE", {0.7f, 0.45f, 0.22f}},
    {"fuzil", "Carregador de fuzil", "CARREG. FUZIL", {0.25f, 0.55f, 1.0f}},
    {"sniper", "Carregador de sniper", "CARREG. SNIPER", {0.3f, 0.9f, 0.3f}},
};

using Work = GrenadeKind::Work;
using SetOff = GrenadeKind::SetOff;
// clang-format off
constexpr GrenadeKind kGrenades[] = {
    {.id = "frag", .name = "Granada", .short_name = "GRANADA", .price = 400, .max = 3, .start = 1,
     .color = {0.6f, 0.7f, 0.4f},
     .text = "Explode depois de alguns segundos."},
    {.id = "smoke", .name = "Fumaca", .short_name = "FUMACA", .price = 300, .max = 2, .start = 1,
     .color = {0.8f, 0.8f, 0.8f},
     .text = "Faz uma cortina de fumaca que bloqueia a visao. Boa para entrar no bombsite.",
     .work = Work::smoke, .set_off = SetOff::rest, .fuse = 1.3f, .model = "r_fumaca", .height = 0.15f},
    {.id = "flash", .name = "Granada de luz", .short_name = "LUZ", .price = 250, .max = 2, .start = 0, .bomb_only = true,
     .color = {0.95f, 0.95f, 0.6f},
     .text = "Cega quem olhar para ela, seu time e os bots tambem. Jogue antes de entrar.",
     .work = Work::flash, .fuse = 1.5f, .model = "r_flash", .height = 0.13f},
    {.id = "molotov", .name = "Molotov", .short_name = "MOLOTOV", .price = 450, .max = 2, .start = 0,
     .color = {1, 0.55f, 0.2f},
     .text = "Quebra onde bater e incendeia o chao por alguns segundos: fecha uma passagem ou tira alguem da cobertura.",
     .work = Work::fire, .set_off = SetOff::touch, .model = "r_molotov", .height = 0.27f},
};
// clang-format on

WeaponData::Ids in_turn() {
    // Builds the order by reading the table twice instead of sorting it. With the present rows the
    // result is frag, smoke, molotov, flash, although flash stands third in the table.
    WeaponData::Ids ids;
    // The pass for false runs first, so grenades marked bomb_only end up last. Each row matches
    // exactly one of the two values, so none is lost or listed twice, and rows within a group keep
    // their table order. Swapping the values would put flash at the front.
    for (bool bomb_only : {false, true})
        for (const GrenadeKind& it : kGrenades)
            if (it.bomb_only == bomb_only) ids.push_back(it.id);
    // Holds as many ids as kGrenades has rows.
    return ids;
}

// Three tests must all hold: the slot matches, .regular is true and the price is above 0. For slot
// 0 this drops awm_ouro, groza, rpg and rambo for their price of 0, and kriss for .regular =
// false, which leaves nine guns. For slot 1 only magnum remains, since pistola is free and mark23
// is not regular. Setting a price to 0 thus also takes a gun out of the list.
WeaponData::Ids regular_guns(int slot) {
    // Starts empty, and a slot without a match returns it that way with no error. Slots 2 and 3
    // would do so, because the knife and the grenade have price 0.
    WeaponData::Ids ids;
    for (const WeaponDef& it : kWeapons)
        if (it.slot == slot && it.regular && it.price > 0) ids.push_back(it.id);
    // The ids follow the order of kWeapons, so moving an entry there moves it in this list as
    // well.
    return ids;
}

}  // namespace

// Some entries lean on others. kriss and mark23 name mp5 and magnum in .sounds_like, so those ids
// must stay. awm_ouro repeats the damage, rate, recoil and range of awm by hand, so a change to
// one has to be copied to the other; its reload is its own, 1.9 s against 3.2 s.
const Catalogue<WeaponDef> WeaponData::DEFS{kWeapons};
// One declaration defines both lists, and each name needs its own WeaponData:: in front. They are
// worked out once at start-up, so a static object in another source file should not read them
// while it is being built.
const WeaponData::Ids WeaponData::PRIMARIES = regular_guns(0), WeaponData::SECONDARIES = regular_guns(1);
// The Red Dot and the holographic sight share the number 1, so that number cannot tell optics
// apart; the id can. "8x" and "1x" are also named by .fixed_optic in the weapon table.
const Catalogue<OpticKind> WeaponData::OPTICS{kOptics};
// Three kinds cover the ammo of all the guns except the shotguns and the RPG-7, so a search by
// .ammo can come up empty.
const Catalogue<MagKind> WeaponData::MAG_KINDS{kMags};
// Keeps the order of the table, with flash before molotov, so its positions do not match those in
// GRENADE_ORDER.
const Catalogue<GrenadeKind> WeaponData::GRENADES{kGrenades};
// Holds ids and not the grenades themselves. It is worked out from the table, so a new grenade
// joins it without a change here.
const WeaponData::Ids WeaponData::GRENADE_ORDER = in_turn();

}  // namespace game
