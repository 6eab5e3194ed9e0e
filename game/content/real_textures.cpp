#include "game/content/real_textures.h"

#include <algorithm>

#include "engine/base/cache.h"
#include "engine/base/rng.h"
#include "engine/files/file_tree.h"
#include "engine/tree/game.h"
#include "game/core/settings.h"

namespace game {
namespace {

using P = Pattern;

constexpr RealTextures::PatternSet kSets[] = {
    {P::GRASS, "leafy_grass", 4.0f, 0.0f},
    {P::CONCRETE, "concrete_wall_008", 3.5f, 0.3f},
    {P::ASPHALT, "asphalt_02", 4.0f, 0.15f},
    {P::PLASTER, "white_plaster_02", 3.5f, 0.7f},
    {P::WOOD, "weathered_planks", 2.0f, 0.45f},
    {P::METAL, "corrugated_iron", 2.0f, 0.75f},
    {P::ROCK, "rock_face_03", 4.0f, 0.15f},
    {P::DIRT, "forest_ground_04", 3.5f, 0.1f},
    {P::ROOF, "clay_roof_tiles_02", 2.5f, 0.2f},
    {P::BRICK, "red_brick", 2.4f, 0.15f},
    {P::PAINT, "painted_metal_acg", 1.6f, 0.85f},
    {P::ROAD, "asphalt_02", 4.0f, 0.1f},
    {P::BARK, "bark_willow", 1.5f, 0.0f},
    {P::STONE, "rustic_stone_wall_02", 2.0f, 0.15f},
    {P::PAVING, "cobblestone_floor_08", 3.0f, 0.1f},
    {P::AWNING, "fabric_acg", 1.2f, 0.8f},
    {P::WALL_IN, "painted_plaster_wall", 3.0f, 0.6f},
    {P::FLOOR_WOOD, "wood_floor_worn", 2.2f, 0.05f},
    {P::FLOOR_TILE, "floor_tiles_06", 2.0f, 0.1f},
    {P::PITCH, "grass_acg_04", 2.5f, 0.55f},
    {P::CASTLE, "rustic_stone_wall_02", 2.2f, 0.6f},
    {P::SLATE, "clay_roof_tiles_02", 1.6f, 0.85f},
    {P::LAJE, "piso_lajes", 5.0f, 0.1f},
    {P::PEDRA_CHAO, "piso_castelo", 6.0f, 0.35f},
    {P::PLAIN, "plastic_acg", 2.0f, 0.85f},
};

constexpr RealTextures::Mean kMeans[] = {
    {"leafy_grass", {0.314f, 0.232f, 0.102f}},        {"concrete_wall_008", {0.268f, 0.239f, 0.163f}},
    {"asphalt_02", {0.105f, 0.104f, 0.092f}},         {"white_plaster_02", {0.273f, 0.247f, 0.199f}},
    {"weathered_planks", {0.082f, 0.058f, 0.044f}},   {"corrugated_iron", {0.404f, 0.452f, 0.429f}},
    {"rock_face_03", {0.232f, 0.145f, 0.083f}},       {"forest_ground_04", {0.147f, 0.104f, 0.059f}},
    {"clay_roof_tiles_02", {0.301f, 0.084f, 0.026f}}, {"red_brick", {0.277f, 0.138f, 0.084f}},
    {"painted_metal_acg", {0.138f, 0.138f, 0.138f}},  {"bark_willow", {0.056f, 0.037f, 0.024f}},
    {"rustic_stone_wall_02", {0.251f, 0.18f, 0.11f}}, {"cobblestone_floor_08", {0.298f, 0.271f, 0.227f}},
    {"fabric_acg", {0.269f, 0.249f, 0.228f}},         {"painted_plaster_wall", {0.41f, 0.369f, 0.353f}},
    {"wood_floor_worn", {0.255f, 0.1f, 0.029f}},      {"floor_tiles_06", {0.205f, 0.17f, 0.156f}},
    {"grass_acg_04", {0.12f, 0.154f, 0.031f}},        {"piso_lajes", {0.14f, 0.13f, 0.12f}},
    {"piso_castelo", {0.299f, 0.284f, 0.27f}},        {"plastic_acg", {0.371f, 0.386f, 0.412f}},
};

struct LoadedSets {
    Cache<std::string, RealTextures::TextureSet> by_name{Lifetime::owner};
};

RealTextures::TextureSet read_set(std::string_view name) {
    RealTextures::TextureSet set;
    std::string path = std::string(RealTextures::DIR) + std::string(name);
    auto mean = std::ranges::find(kMeans, name, &RealTextures::Mean::set);
    if (mean != std::end(kMeans)) set.mean = mean->albedo;
    if (!Files::exists(path + "_diff.jpg")) return {};
    set.alb = GameSettings::tex(path + "_diff.jpg");
    set.nor = GameSettings::tex(path + "_nor.jpg", false);
    set.arm = GameSettings::tex(path + "_arm.jpg", false);
    return set;
}

// Sets the images of a layer of the terrain, if the game data has them.
bool lay(Material& material, const std::string& layer, std::string_view set_name, bool with_arm = true) {
    const RealTextures::TextureSet& set = RealTextures::load_set(set_name);
    if (!set) return false;
    material.set(layer + "_alb", set.alb);
    material.set(layer + "_nor", set.nor);
    if (with_arm) material.set(layer + "_arm", set.arm);
    return true;
}

}  // namespace

const std::span<const RealTextures::PatternSet> RealTextures::SETS = kSets;
const std::span<const RealTextures::Mean> RealTextures::MEANS = kMeans;

const RealTextures::TextureSet& RealTextures::load_set(std::string_view name) {
    return Game::current().state<LoadedSets>().by_name.get(std::string(name), [&] { return read_set(name); });
}

void RealTextures::forget_sets() { Game::current().state<LoadedSets>().by_name.clear(); }

void RealTextures::apply(Material& material, Pattern pattern, int projection) {
    auto row = std::ranges::find(kSets, pattern, &PatternSet::pattern);
    if (row == std::end(kSets)) return;
    const TextureSet& set = load_set(row->set);
    if (!set) return;
    material.set("has_tex", 1);
    material.set("albedo_tex", set.alb);
    material.set("normal_tex", set.nor);
    material.set("arm_tex", set.arm);
    material.set("tex_mean", set.mean);
    material.set("tex_scale", row->tex_scale);
    material.set("tint_amount", row->tint_amount);
    material.set("projection", projection);

    Color color = material.color("base_color");
    float grey = 0.2126f * color.r + 0.7152f * color.g + 0.0722f * color.b;
    material.set("base_color", lerp(color, {grey, grey, grey, color.a}, pattern == P::METAL ? 0.15f : 0.4f));
}

MaterialPtr RealTextures::terrain_material() {
    auto ground = std::make_shared<Material>();
    ground->program = TERRAIN_SHADER;
    lay(*ground, "grass", "grass_acg_04");
    lay(*ground, "dry", "ground_acg_37");
    lay(*ground, "dirt", "chao_terra");
    lay(*ground, "rock", "rock_face_03");
    lay(*ground, "snow", "snow_02", false);
    if (lay(*ground, "burn", "burned_ground_01", false)) ground->set("has_burn", 1);
    if (lay(*ground, "bed", "river_small_rocks")) ground->set("has_bed", 1);
    if (lay(*ground, "sand", "praia_areia")) ground->set("has_sand", 1);
    ground->set("grass_tint", Color{0.74f, 0.8f, 0.62f});
    ground->set("dry_tint", Color{});
    ground->set("noise_tex", noise_texture());
    ground->set("has_noise_tex", 1);
    return ground;
}

TexturePtr RealTextures::noise_texture() {
    static const TexturePtr noise = [] {
        Image image(256, 256, PixelFormat::r8);
        Rng rng(7331);
        for (std::byte& texel : image.pixels) texel = std::byte(rng.u32() % 256);
        TexturePtr it = make_texture("noise", std::move(image), false);
        it->mipmaps = false;
        return it;
    }();
    return noise;
}

}  // namespace game
