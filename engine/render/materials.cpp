/*
 * Turns materials into what drawing needs: a block of numbers laid out as the program's text says,
 * and a set of pictures. packed keeps this form for each material, use appends it to one shared
 * buffer and returns a number, see notes how large the pictures appear, upload sends the buffer
 * and asks for pictures of that size, and bind selects a use by its number. So use and see come
 * before upload, and bind after it. MapValues does the like for the global values, in a block of
 * its own.
 */
#include "engine/render/materials.h"

namespace engine {

// From sRGB to linear light, number by number: 0.5 becomes about 0.214. Near black the curve is a
// straight line.
Vec3 light_of(Vec3 c) {
    for (int i = 0; i < 3; ++i)
        c[i] = c[i] <= 0.04045f ? c[i] / 12.92f : std::pow((c[i] + 0.055f) / 1.055f, 2.4f);
    return c;
}

void write_param(const ProgramText::Value& value, const Param& param, float* floats) {
    float* to = floats + value.offset;
    // Set before the values are copied, so that a colour of four numbers still replaces it.
    if (value.color) to[3] = 1;  // three numbers are a colour too
    std::visit(
        [&](const auto& v) {
            using T = std::decay_t<decltype(v)>;
            if constexpr (std::is_same_v<T, float>) {
                std::fill_n(to, value.numbers, v);  // one number serves all directions
            } else if constexpr (!std::is_same_v<T, TexturePtr>) {
                // Copies only as many numbers as both sides have. The rest keep what they held,
                // such as the default written before.
                for (int i = 0; i < std::min(value.numbers, int(v.length())); ++i) to[i] = v[i];
            }
        },
        param);
    if (!value.color) return;
    // Comes last, when the numbers are in place, and leaves alpha as it is.
    Vec3 light = light_of(Vec3(to[0], to[1], to[2]));
    std::copy(&light.x, &light.x + 3, to);
}

MaterialStore::MaterialStore(Textures& textures) : textures_(textures) {
    GLint align = 256;
    glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &align);
    // The card gives the alignment in bytes, while written_ counts in floats: 256 becomes 64.
    align_ = size_t(align) / sizeof(float);
}

void MaterialStore::pack(const Params& params, const ProgramText& text, Packed& to) {
    for (const auto& [name, param] : params) {
        // Names that the program does not know are passed over, both for pictures and for numbers.
        if (const auto* texture = std::get_if<TexturePtr>(&param)) {
            if (int place = text.image(name); place >= 0) to.images[size_t(place)] = *texture;
        } else if (const ProgramText::Value* value = text.value(name)) {
            write_param(*value, param, to.floats.data());
        }
    }
}

const MaterialStore::Packed& MaterialStore::packed(const MaterialPtr& material, const ProgramText& text) {
    Packed& packed = packed_[material.get()];
    // The key is only an address, which a new material may get after an old one is gone. Comparing
    // the owners both ways tells the two apart, even when the old one has expired.
    bool same = !packed.owner.owner_before(material) && !material.owner_before(packed.owner);
    if (!same || packed.text != &text || packed.revision != material->revision()) {
        packed = {material, &text, material->revision(), std::vector<float>(text.block_floats),
                  std::vector<TexturePtr>(text.images)};
        // Defaults go in first, so that whatever the material does not set keeps them.
        for (const ProgramText::Value& value : text.values)
            write_param(value, value.otherwise, packed.floats.data());
        pack(material->params(), text, packed);
    }
    // The fields of Material, in the order that program_text.cpp gives them.
    const Material& m = *material;
    const ProgramText::Modes& modes = text.modes;
    const bool fogged = m.fogged && !modes.no_fog, adds = modes.blend(m) == Blend::additive;
    const float form[] = {float(m.unshaded || modes.unshaded),
                          float(m.receives_shadows && !modes.no_shadows),
                          fogged ? adds ? 2.0f : 1.0f : 0.0f,  // what adds light only grows fainter
                          m.cut_at,
                          float(m.facing),
                          m.soft_depth};
    // Done on every call and not only after a refill, so a change to these fields counts even if
    // the revision stays the same. The block must begin with room for these six numbers.
    if (text.has("surface")) std::copy(std::begin(form), std::end(form), packed.floats.begin());
    return packed;
}

MaterialStore::Pictures MaterialStore::pictures_of(const Packed& packed, const ProgramText& text,
                                                   const Program* plain, uint32_t use) {
    Pictures all;
    for (size_t i = 0; i < text.pictures.size() && i < all.size(); ++i) {
        const ProgramText::Picture& picture = text.pictures[i];
        const TexturePtr* images = &packed.images[picture.first];
        // The plain program does not read this picture, so the material's own is not asked for.
        // The unit is still filled, as the later pictures must keep their units.
        if (plain && plain->at(picture.name.c_str()) < 0)
            all[i] = {textures_.get(nullptr, picture.otherwise), GL_TEXTURE_2D};
        else if (plain && picture.layers.empty())
            all[i] = {textures_.get_small(*images, picture.otherwise), GL_TEXTURE_2D};
        else if (picture.layers.empty() && use != kAlone) {
            bool whole = true;
            all[i] = {textures_.get_as_seen(*images, picture.otherwise, whole), GL_TEXTURE_2D};
            // Not there in full yet: it is noted with the number of the use, so that upload can
            // ask for the size that see has found by then.
            if (!whole) growing_.push_back({use, *images, picture.otherwise});
        } else if (picture.layers.empty())
            all[i] = {textures_.get(*images, picture.otherwise, true), GL_TEXTURE_2D};
        else
            all[i] = {textures_.get_array({images, picture.layers.size()}, picture.otherwise),
                      GL_TEXTURE_2D_ARRAY};
    }
    return all;
}

uint32_t MaterialStore::use(const MaterialPtr& material, const Params* own, const ProgramText& text,
                            const Program* plain) {
    if (!own || own->empty()) {
        // A material without values of its own is written once and shared by all who use it. The
        // number is entered before the use exists, so nothing may be added to uses_ until the push
        // below.
        auto [found, made] = by_material_.try_emplace(material.get(), uint32_t(uses_.size()));
        if (!made) return found->second;
    }
    const Packed* all = &packed(material, text);
    Packed changed;
    if (own && !own->empty()) {
        // Works on a copy, so that the values of one user do not get into the kept form of the
        // material.
        changed = *all;
        pack(*own, text, changed);
        all = &changed;
    }
    // Rounds up to the next allowed start, which glBindBufferRange demands: with an alignment of
    // 64, 70 floats written lead to 128.
    size_t at = (written_.size() + align_ - 1) / align_ * align_;
    written_.resize(at);
    written_.insert(written_.end(), all->floats.begin(), all->floats.end());
    const auto number = uint32_t(uses_.size());
    const size_t growing = growing_.size();
    uses_.push_back({at * sizeof(float), all->floats.size() * sizeof(float),
                     pictures_of(*all, text, plain, number), false});
    // Set if pictures_of has just noted a picture for this use; see skips all other uses.
    uses_.back().grows = growing_.size() > growing;
    if (uses_.back().grows) tell_how_they_lie(*all, text, uses_.back());
    return number;
}

void MaterialStore::tell_how_they_lie(const Packed& packed, const ProgramText& text, Use& use) {
    auto number = [&](std::string_view name) {
        const ProgramText::Value* value = text.value(name);
        return value ? packed.floats[value->offset] : 0;
    };
    if (text.name == "surface") {
        use.picture_metres = number("tex_scale");
    } else if (text.name == "standard" && number("flip") < 0.5f) {
        const float scale = std::max(number("uv_scale"), 1e-3f);
        // Either the picture has a fixed size in metres, so a scale of 4 gives 0.25, or it repeats
        // that often over the length that the caller of see gives.
        number("triplanar") > 0.5f ? use.picture_metres = 1 / scale : use.repeats = scale;
    } else {
        // Nothing is known of how the pictures lie here. Infinity outlasts any size that see
        // finds.
        use.picture_pixels = kInfinity;
    }
}

void MaterialStore::see(uint32_t number, float pixels_a_metre, float picture_metres) {
    Use& use = uses_[number];
    if (!use.grows) return;
    const float metres = use.picture_metres > 0 ? use.picture_metres : picture_metres / use.repeats;
    // The largest need among all calls wins. At 300 pixels a metre, a picture of 3 metres that
    // repeats twice needs 450.
    use.picture_pixels = std::max(use.picture_pixels, pixels_a_metre * metres);
}

// Must follow the last see for these uses, as growing_ is emptied here and later sizes would not
// be asked for.
void MaterialStore::upload() {
    if (!written_.empty()) buffer_.write(written_);
    for (const Growing& it : growing_) textures_.want(it.texture, it.otherwise, uses_[it.use].picture_pixels);
    growing_.clear();
}

void MaterialStore::bind_pictures(const Pictures& pictures) {
    // The first name of 0 ends the list, so the pictures must stand without gaps from the front,
    // as pictures_of lays them.
    for (size_t i = 0; i < pictures.size() && pictures[i].name; ++i) {
        glActiveTexture(GLenum(GL_TEXTURE0 + unit::material + int(i)));
        glBindTexture(pictures[i].target, pictures[i].name);
    }
}

void MaterialStore::bind(uint32_t number) {
    const Use& use = uses_[number];
    glBindBufferRange(GL_UNIFORM_BUFFER, block::parameters, buffer_.get(), GLintptr(use.offset),
                      GLsizeiptr(use.size));
    bind_pictures(use.pictures);
}

void MaterialStore::bind_alone(const MaterialPtr& material, const ProgramText& text, gl::Stream& buffer) {
    const Packed& all = packed(material, text);
    // Goes to the caller's buffer and not to written_, so it needs neither a number nor upload.
    buffer.write(all.floats);
    glBindBufferBase(GL_UNIFORM_BUFFER, block::parameters, buffer.get());
    textures_.read_now(all.images);  // what lights a world is looked at once
    bind_pictures(pictures_of(all, text));
}

void MaterialStore::sweep() {
    std::erase_if(packed_, [](auto& it) { return it.second.owner.expired(); });
}

void MapValues::bind(const Graphics& graphics, const ProgramText& text, Textures& textures) {
    // The numbers are rebuilt only when the globals change, while the pictures below are bound on
    // each call. The text is not compared, so calls should keep to the same one.
    if (revision_ != graphics.globals_revision()) {
        revision_ = graphics.globals_revision();
        std::vector<float> floats(text.block_floats);
        for (const ProgramText::Value& value : text.values) {
            write_param(value, value.otherwise, floats.data());
            if (const Param* param = graphics.global(value.name)) write_param(value, *param, floats.data());
        }
        buffer_.write(floats);
    }
    glBindBufferBase(GL_UNIFORM_BUFFER, block::map_values, buffer_.get());
    for (size_t i = 0; i < text.pictures.size(); ++i) {
        const Param* param = graphics.global(text.pictures[i].name);
        // A global that is missing or is no texture gives null, and the picture's default is asked
        // for.
        const TexturePtr* texture = param ? std::get_if<TexturePtr>(param) : nullptr;
        const GLuint name = textures.get(texture ? *texture : nullptr, text.pictures[i].otherwise);
        glActiveTexture(GLenum(GL_TEXTURE0 + unit::map_values + int(i)));
        glBindTexture(GL_TEXTURE_2D, name);
    }
}

}  // namespace engine
