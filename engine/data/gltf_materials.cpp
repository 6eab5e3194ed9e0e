/*
 * Turns the materials of a glTF model into materials and textures of the engine, makes each
 * variant once and shares it. get() builds a material and, through texture(), its textures, which
 * are listed in users_ under their picture. read_pictures() works through that list, so it belongs
 * after the get() calls: it sets sizes, decodes the pixels unless again_ is there to read them
 * later, and takes pictures that fail out of the materials.
 */
#include "engine/data/gltf_materials.h"

#include <fmt/format.h>

#include "engine/base/jobs.h"
#include "engine/base/log.h"

namespace engine {
namespace {

// Enough for 16 pictures of 4096 x 4096, each counted once for every texture that shows it.
constexpr size_t kMostPixels = size_t(1) << 28;  // of a whole model

Color color_of(const std::vector<double>& list) {
    // Missing amounts count as 1, so the three numbers of a glow get an alpha of 1.
    auto at = [&](size_t i) { return i < list.size() ? float(list[i]) : 1.0f; };
    return {at(0), at(1), at(2), at(3)};
}

Vec2 pair_of(const tinygltf::Value& from, const char* name, Vec2 otherwise) {
    if (!from.Has(name) || from.Get(name).ArrayLen() != 2) return otherwise;
    const tinygltf::Value& list = from.Get(name);
    return {float(list.Get(0).GetNumberAsDouble()), float(list.Get(1).GetNumberAsDouble())};
}

// Materials name channels that a grey picture lacks.
Result<Image> unpacked(std::span<const std::byte> picture) {
    Result<Image> image = read_image(picture);
    if (!image) return image;
    return with_four_channels(std::move(*image));
}

Blend blend_of(const std::string& mode) {
    // An unknown mode counts as opaque.
    return mode == "MASK" ? Blend::cut_out : mode == "BLEND" ? Blend::alpha : Blend::opaque;
}

}  // namespace

MaterialPtr GltfMaterials::get(int index, bool vertex_colors) {
    if (index >= int(in_.materials.size())) return nullptr;
    // Negative indices share the key -1, the default material. Vertex colours are part of the key
    // because they set a param, so one glTF material can become two.
    MaterialPtr& made = materials_[{std::max(index, -1), vertex_colors}];
    if (made) return made;
    const tinygltf::Material plain, &from = index < 0 ? plain : in_.materials[size_t(index)];
    const tinygltf::PbrMetallicRoughness& pbr = from.pbrMetallicRoughness;
    made = std::make_shared<Material>();
    Material& m = *made;
    m.name = from.name;
    m.blend = blend_of(from.alphaMode);
    if (m.blend == Blend::cut_out) m.cut_at = float(from.alphaCutoff);
    m.two_sided = from.doubleSided;
    m.unshaded = from.extensions.contains("KHR_materials_unlit");
    if (vertex_colors) m.set("vertex_color", 1);
    m.set("albedo_color", seen(color_of(pbr.baseColorFactor)));
    // glTF takes a missing metallicFactor as 1, which would turn meshes without a material into
    // metal.
    m.set("metallic", index < 0 ? 0 : pbr.metallicFactor);
    m.set("roughness", pbr.roughnessFactor);

    // Only textures with the same coordinates as the base colour are used: if that has set 1, a
    // normal map on set 0 is left out. Without a base colour texture it is set 0.
    int coordinates = pbr.baseColorTexture.index >= 0 ? pbr.baseColorTexture.texCoord : 0;
    auto use = [&](const char* param, const auto& info, bool srgb) {
        TexturePtr picture = info.texCoord == coordinates ? texture(info.index, srgb) : nullptr;
        if (!picture) return false;
        m.set(param, Param(picture));
        auto shift = info.extensions.find("KHR_texture_transform");
        // The first texture with a transform sets scale and offset for the whole material and
        // later ones are passed over, so the order of the calls below counts.
        if (shift != info.extensions.end() && !m.find("uv_scale")) {
            m.set("uv_scale", Param(pair_of(shift->second, "scale", Vec2(1))));
            m.set("uv_offset", Param(pair_of(shift->second, "offset", Vec2(0))));
        }
        return true;
    };
    const auto& surface = pbr.metallicRoughnessTexture;
    use("albedo_tex", pbr.baseColorTexture, true);
    if (use("normal_tex", from.normalTexture, false)) m.set("normal_scale", from.normalTexture.scale);
    // glTF keeps roughness in green and metalness in blue of one picture, and occlusion in red,
    // hence channels 1, 2 and 0.
    if (use("roughness_tex", surface, false)) m.set("roughness_channel", 1);
    if (pbr.metallicFactor > 0 && use("metallic_tex", surface, false)) m.set("metallic_channel", 2);
    if (use("ao_tex", from.occlusionTexture, false)) m.set("ao_channel", 0);

    Color glow = from.emissiveFactor.size() == 3 ? color_of(from.emissiveFactor) : Color{0, 0, 0, 1};
    // glTF multiplies the picture by this factor, so with black there is nothing to show and the
    // picture is not even asked for.
    if (glow.rgb() != Vec3(0)) {
        m.set("emission_color", seen(glow));
        use("emission_tex", from.emissiveTexture, true);
        auto strength = from.extensions.find("KHR_materials_emissive_strength");
        if (strength != from.extensions.end() && strength->second.Has("emissiveStrength")) {
            m.set("emission_energy", strength->second.Get("emissiveStrength").GetNumberAsDouble());
        }
    }
    return made;
}

TexturePtr GltfMaterials::texture(int index, bool srgb) {
    if (index < 0 || size_t(index) >= in_.textures.size()) return nullptr;
    const tinygltf::Texture& from = in_.textures[size_t(index)];
    if (from.source < 0 || size_t(from.source) >= in_.images.size()) return nullptr;
    // The same texture may serve as colour and as plain numbers, so srgb is part of the key and
    // each use has a Texture of its own.
    TexturePtr& made = textures_[{index, srgb}];
    if (made) return made;
    // With again_ the pixels can be read when they are needed; otherwise the new texture stays
    // empty until read_pictures() fills it.
    made = again_ ? packed_texture(from.source) : std::make_shared<Texture>();
    made->name = in_.images[size_t(from.source)].name;
    if (made->name.empty()) made->name = fmt::format("{} {}", name_, from.source);
    made->srgb = srgb;
    made->may_lose = true;
    if (from.sampler >= 0 && size_t(from.sampler) < in_.samplers.size()) {
        const tinygltf::Sampler& sampler = in_.samplers[size_t(from.sampler)];
        made->repeat = sampler.wrapS != TINYGLTF_TEXTURE_WRAP_CLAMP_TO_EDGE;
        made->smooth = sampler.magFilter != TINYGLTF_TEXTURE_FILTER_NEAREST;
        // These two filters are the ones without mipmaps; an unset filter leaves them on.
        made->mipmaps = sampler.minFilter != TINYGLTF_TEXTURE_FILTER_NEAREST &&
                        sampler.minFilter != TINYGLTF_TEXTURE_FILTER_LINEAR;
    }
    users_[from.source].push_back(made);
    return made;
}

TexturePtr GltfMaterials::packed_texture(int image) const {
    const Result<std::span<const std::byte>> packed = file_.picture(image);
    if (!packed) return std::make_shared<Texture>();
    // A picture that lies unchanged in the file is remembered by place and length; for others the
    // packed bytes are kept. Neither function holds this object or the span, so the texture can
    // outlive both.
    if (const size_t at = file_.place_of(image); at > 0)
        return texture_of_file([again = again_, at, size = packed->size()]() -> Result<Image> {
            const Result<std::vector<std::byte>> file = again();
            if (!file) return Error{file.why()};
            if (at + size > file->size()) return Error{"another file than before"};
            return unpacked(std::span(*file).subspan(at, size));
        });
    return texture_of_file([kept = std::vector(packed->begin(), packed->end())] { return unpacked(kept); });
}

Result<int> GltfMaterials::read_pictures() {
    struct Picture {
        int index;
        // Points into users_, which must not change until this function is done.
        const std::vector<TexturePtr>* users;
        std::span<const std::byte> file;
        std::string problem = {};
    };
    std::vector<Picture> pictures;
    size_t pixels = 0;
    for (auto& [index, users] : users_) {
        Result<std::span<const std::byte>> file = file_.picture(index);
        // A wrong reference ends the reading, while a picture that cannot be decoded is only noted
        // and left out at the end.
        if (!file) return Error{file.why()};
        pictures.push_back({index, &users, *file});
        Result<IVec2> size = image_size(*file);
        if (!size) {
            pictures.back().problem = size.why();
            continue;
        }
        // Each user gets pixels of its own, so a picture used both as colour and as numbers counts
        // twice.
        pixels += size_t(size->x) * size_t(size->y) * users.size();
        for (const TexturePtr& user : users) user->image.width = size->x, user->image.height = size->y;
    }
    if (pixels > kMostPixels) return damaged("an absurd number of pixels");
    // With again_ there are no rounds, as the sizes are enough. Otherwise each round writes only
    // to its own entry and that picture's textures, so no lock is needed.
    Jobs::each(again_ ? 0 : pictures.size(), [&](size_t i) {  // decoding takes longer than all the rest
        if (!pictures[i].problem.empty()) return;
        Result<Image> image = unpacked(pictures[i].file);
        if (!image) {
            pictures[i].problem = image.why();
            return;
        }
        Image& full = *image;
        const std::vector<TexturePtr>& users = *pictures[i].users;
        // The copies come first because the move below empties full. There is a users[0], since
        // texture() adds one to every list it begins.
        for (size_t k = 1; k < users.size(); ++k) users[k]->image = full;
        users[0]->image = std::move(full);
    });
    for (const Picture& picture : pictures) {
        if (picture.problem.empty()) continue;
        complain("[model] {}: picture {} is left out: {}", name_, picture.index, picture.problem);
        take_out(*picture.users);
    }
    // Pictures that were left out are counted too.
    return int(pictures.size());
}

// Textures are compared by pointer, which is enough because materials share the ones that
// texture() made.
void GltfMaterials::take_out(const std::vector<TexturePtr>& textures) {
    for (auto& [key, material] : materials_) {
        // Has to name each texture param that get() sets, or a picture that failed would stay in
        // its material.
        for (const char* param :
             {"albedo_tex", "normal_tex", "roughness_tex", "metallic_tex", "ao_tex", "emission_tex"}) {
            TexturePtr used = material->texture(param);
            if (used && std::find(textures.begin(), textures.end(), used) != textures.end())
                material->unset(param);
        }
    }
}

}  // namespace engine
