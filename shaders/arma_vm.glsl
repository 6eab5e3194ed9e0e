// Guns and gloves in first person.
@parameters
color albedo_color 1 1 1 1
image albedo_tex white
image normal_tex flat
float has_normal 0
float normal_scale 1.2
float metallic 0
image metallic_tex white
vec4 metallic_channel 1 0 0 0
float roughness 0.5
image roughness_tex white
vec4 roughness_channel 1 0 0 0
image ao_tex white
vec4 ao_channel 1 0 0 0
float has_ao 0
color emission_color 0 0 0 1
float emission_energy 1
image emission_tex white
vec2 uv_scale 1 1
vec2 uv_offset 0 0
float aimed 0

@vertex
@use bend_near

@surface
void surface(inout Surface it) {
    vec2 uv = at.uv * uv_scale + uv_offset;
    vec4 color = texture(albedo_tex, uv) * albedo_color;
    it.albedo = color.rgb;
    it.alpha = color.a;
    if (has_normal > 0.5) it.normal = bumped(texture(normal_tex, uv).rgb, normal_scale);
    it.metallic = metallic * dot(texture(metallic_tex, uv), metallic_channel);
    it.roughness = roughness * dot(texture(roughness_tex, uv), roughness_channel);
    if (has_ao > 0.5) it.occlusion = dot(texture(ao_tex, uv), ao_channel);
    it.emission = emission_color.rgb * emission_energy * texture(emission_tex, uv).rgb;
}
