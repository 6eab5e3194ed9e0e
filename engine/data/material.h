#pragma once
// A material names a program of shaders/ and its parameters. Programs and materials are compared by identity.
//
// The program "standard" takes:
//   albedo_color, albedo_tex, normal_tex, normal_scale, metallic, metallic_tex, metallic_channel, roughness,
//   roughness_tex, roughness_channel, ao_tex, ao_channel, specular, emission_color, emission_energy,
//   emission_tex, uv_scale, uv_offset, triplanar (0 or 1, in object space), vertex_color (0 or 1), flip
//   (columns, rows, loop)
// Channels are 0 to 3 for r, g, b, a and 4 for grey. An image that is not set counts as white (a flat
// normal). Programs with more than six images declare arrays of them (engine/scene/program_text.h); a
// material sets each layer by its name, like any image.
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/math.h"
#include "engine/data/image.h"

namespace engine {

using Param = std::variant<float, Vec2, Vec3, Vec4, TexturePtr>;
using Params = std::map<std::string, Param, std::less<>>;

enum class Blend : uint8_t { opaque, cut_out, alpha, additive };
// The last two turn to the camera and keep their scale.
enum class Facing : uint8_t { fixed, camera, camera_upright };

class Material {
public:
    std::string name;  // from the file: "pintura" is body paint
    std::string program = "standard";

    Blend blend = Blend::opaque;
    float cut_at = 0.12f;
    bool two_sided = false;
    bool depth_test = true;
    bool unshaded = false;
    bool receives_shadows = true;
    bool fogged = true;
    float soft_depth = 0;  // metres over which it fades before what lies behind
    Facing facing = Facing::fixed;
    int priority = 0;  // higher ones are drawn later among the transparent
    std::shared_ptr<Material> next_pass;

    void set(std::string_view param, Param value);
    void set(std::string_view param, double value) { set(param, Param(static_cast<float>(value))); }
    void set(std::string_view param, Color c) { set(param, Param(c.rgba())); }
    void unset(std::string_view param);
    const Param* find(std::string_view param) const;
    float real(std::string_view param, float otherwise = 0) const;
    Color color(std::string_view param, Color otherwise = {}) const;
    TexturePtr texture(std::string_view param) const;
    const Params& params() const { return params_; }
    int64_t revision() const { return revision_; }  // raised by every set

    // What a surface pattern leaves here for batching, already clamped.
    int mark_pattern = -1;
    bool mark_curved = false;
    Color mark_color;

private:
    Params params_;
    int64_t revision_ = 0;
};
using MaterialPtr = std::shared_ptr<Material>;

MaterialPtr make_material(Color albedo, float roughness = 0.8f, float metallic = 0);
MaterialPtr copy_of(const Material& material);  // keeps all parameters; may then take another program

}  // namespace engine
