#pragma once
// The air, the sky and the picture's finish, one for each view. The weather writes most of it each frame.
#include <memory>
#include <vector>

#include "engine/data/material.h"

namespace engine {

struct FogVolume {  // an ellipsoid that thins out toward its rim and upward
    Vec3 center{0}, size{1};
    Color albedo;
    float density = 0.1f;
};

struct Environment {
    enum class Background : uint8_t { color, sky, clear };
    Background background = Background::color;
    Color background_color{0.05f, 0.06f, 0.07f, 1};
    MaterialPtr sky;         // of the program "sky"
    int sky_radiance = 128;  // [texels] side of the picture of the sky that lights the shadows
    Color ambient{0.68f, 0.74f, 0.82f, 1};
    float ambient_energy = 0.22f;
    float ambient_from_sky = 0;  // share of the ambient light that comes from the sky

    float exposure = 1, white = 6.5f, contrast = 1.1f, saturation = 1.06f, brightness = 1;
    bool auto_exposure = false;
    float auto_exposure_min = 0.5f, auto_exposure_max = 2, auto_exposure_speed = 0.5f;
    float auto_exposure_mean = 0.32f;  // the mean light that the picture is brought to
    bool glow = true;
    float glow_strength = 0.8f, glow_threshold = 1.0f, glow_bloom = 0.05f;
    bool occlusion = true;
    float occlusion_radius = 1.0f, occlusion_strength = 1.6f;
    bool indirect = false;  // surfaces throw light on what is near them
    bool reflections = false;
    bool global_illumination = false;  // the same, but as far as rooms reach

    Color fog_color{0.6f, 0.68f, 0.75f, 1};
    float fog_density = 0;  // for each metre; exponential
    float fog_sun_scatter = 0.1f;
    float fog_from_sky = 0.85f;  // share of the colour of far fog that comes from the sky behind it
    bool volumetric = false;
    float volumetric_density = 0.01f, volumetric_length = 90, volumetric_anisotropy = 0.3f;
    Color volumetric_color;
    std::vector<FogVolume> fog_volumes;

    bool fog_hold = false;  // no volumetric fog while a map loads
    bool indoor = false;    // there never is any
};
using EnvironmentPtr = std::shared_ptr<Environment>;

}  // namespace engine
