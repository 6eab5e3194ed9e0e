#pragma once
// The images behind the surface patterns.
#include <span>
#include <string_view>

#include "engine/data/material.h"
#include "game/core/tables/pattern.h"

namespace game {
using namespace engine;

class RealTextures {
public:
    static constexpr std::string_view DIR = "assets/realistic/textures/";
    static constexpr std::string_view SURFACE_SHADER = "surface", TERRAIN_SHADER = "terrain";

    struct PatternSet {
        Pattern pattern;
        std::string_view set;
        float tex_scale;    // [m] that one image covers
        float tint_amount;  // how much of the colour it takes on
    };
    static const std::span<const PatternSet> SETS;
    struct Mean {
        std::string_view set;
        Vec3 albedo;  // as an amount of light, not as it is written
    };
    static const std::span<const Mean> MEANS;

    struct TextureSet {            // empty where the game data has no such set
        TexturePtr alb, nor, arm;  // colour, relief; occlusion, roughness, metalness
        Vec3 mean{0.3f};
        explicit operator bool() const { return alb != nullptr; }
    };
    // Read once, and kept until all sets are forgotten.
    static const TextureSet& load_set(std::string_view name);
    static void forget_sets();

    // Gives a material of the program "surface" its images, and mutes its colour. `projection` of 1 is for curved
    // things.
    static void apply(Material& material, Pattern pattern, int projection = 0);
    static MaterialPtr terrain_material();  // a new one each time
    static TexturePtr noise_texture();
};

}  // namespace game
