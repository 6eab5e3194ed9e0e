#pragma once
#include "engine/scene/drawable.h"

namespace engine {

class Light : public Placed {
public:
    Color color;
    float energy = 1;
    float specular = 0.5f;
    DrawLayers reaches = draw_layers::all;  // the layers that it lights
    DrawLayers casters = draw_layers::all;  // the layers that throw its shadows
    bool shadows = false;
    float shadow_bias = 0.06f, shadow_normal_bias = 1.5f, shadow_blur = 1;
    float fog_share = 1;  // share of its light that is seen in volumetric fog
    void enter() override;
    void leave() override;
};

// The light falls as distance^-attenuation * (1 - (distance / range)^4)^2, with distance at least 0.1 m.
class PointLight : public Light {
public:
    float range = 5;
    float attenuation = 1;
    float fade_begin = 0, fade_length = 10;  // metres from the camera; 0: never

    // A lamp without shadows that stands in a house would also light what juts out beyond the walls.
    struct Walls {
        Vec3 middle{0}, size{0};  // [m] of the house, in the world; size 0: there is none
        float yaw = 0;
        float windows = 0;  // share of the light that gets out, to a few steps from the walls
    };
    Walls walls;
};

class SpotLight : public PointLight {  // along -z
public:
    float angle = 45;  // degrees from the axis
    float angle_attenuation = 1;
};

class SunLight : public Light {  // along -z
public:
    float shadow_distance = 100;
    int cascades = 2;                        // 2 or 4
    float splits[3] = {0.08f, 0.2f, 0.48f};  // of the distance
    bool blend_splits = false;
    float shadow_opacity = 1;
};

}  // namespace engine
