#include "engine/render/textures.h"

#include <algorithm>

namespace engine {

namespace {

TexturePtr plain(Color color) {
    Image image(1, 1);
    image.set(0, 0, color);
    return make_texture("plain", std::move(image), false);
}

struct Format {
    GLenum inside, outside, type;
};
Format format_of(const Texture& texture) {
    switch (texture.image.format) {
        case PixelFormat::r8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
        case PixelFormat::r32f: return {GL_R32F, GL_RED, GL_FLOAT};
        case PixelFormat::rgba32f: return {GL_RGBA16F, GL_RGBA, GL_FLOAT};  // phones filter no 32-bit numbers
        default: return {GLenum(texture.srgb ? GL_SRGB8_ALPHA8 : GL_RGBA8), GL_RGBA, GL_UNSIGNED_BYTE};
    }
}

}  // namespace

Textures::Textures()
    : white_(plain({1, 1, 1, 1})),
      black_(plain({0, 0, 0, 1})),
      grey_(plain({0.5f, 0.5f, 0.5f, 1})),
      flat_(plain({0.5f, 0.5f, 1, 1})) {
    std::string_view adapter = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    bool software = adapter.find("llvmpipe") != adapter.npos;  // there it takes minutes a picture
    if (!software && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
        glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &anisotropy_);
        anisotropy_ = std::min(anisotropy_, 8.0f);
    }
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest_);
}

GLuint Textures::get(const TexturePtr& texture, std::string_view otherwise) {
    if (!texture)
        return get(otherwise == "flat"    ? flat_
                   : otherwise == "black" ? black_
                   : otherwise == "grey"  ? grey_
                                          : white_);
    Held& held = held_[texture.get()];
    bool same = !held.owner.owner_before(texture) &&
                !texture.owner_before(held.owner);  // an address may be used again
    if (same && held.name && held.revision == texture->revision) return held.name;
    if (same && held.name && !texture->mipmaps &&
        int64_t(texture->changed_rows.size()) == texture->revision) {
        upload_rows(*texture, held);
        return held.name;
    }
    if (!same) {
        bytes_ -= held.bytes;
        held = {};
        held.owner = texture;
    }
    if (texture->image.width > 0) upload(*texture, held);
    return held.name ? held.name : get(nullptr, otherwise);
}

void Textures::put(const TexturePtr& texture, GLuint name) {
    Held& held = held_[texture.get()];
    held.owner = texture;
    held.name = name;
    held.revision = texture->revision;
}

void Textures::upload(const Texture& texture, Held& held) {
    Format format = format_of(texture);
    bool smooth = texture.smooth && texture.image.format != PixelFormat::r32f;
    held.name = held.own.get();
    held.revision = texture.revision;
    bytes_ -= held.bytes;
    held.bytes = 0;
    glBindTexture(GL_TEXTURE_2D, held.name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);

    const Image* whole = &texture.image;
    Image smaller;
    while (std::max(whole->width, whole->height) > largest_) smaller = whole->halved(), whole = &smaller;
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format.inside), whole->width, whole->height, 0, format.outside,
                 format.type, whole->pixels.data());
    held.bytes = int64_t(whole->pixels.size());
    bool levels = texture.mipmaps && smooth && std::max(whole->width, whole->height) > 1;
    if (levels) {
        glGenerateMipmap(GL_TEXTURE_2D);
        held.bytes += held.bytes / 3;
        if (anisotropy_ > 1) glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, anisotropy_);
    }
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    levels   ? GL_LINEAR_MIPMAP_LINEAR
                    : smooth ? GL_LINEAR
                             : GL_NEAREST);
    GLint wrap = texture.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    bytes_ += held.bytes;
}

void Textures::upload_rows(const Texture& texture, Held& held) {
    IVec2 rows = texture.changed_rows[size_t(held.revision)];
    for (size_t i = size_t(held.revision); i < texture.changed_rows.size(); ++i)
        rows = {std::min(rows.x, texture.changed_rows[i].x), std::max(rows.y, texture.changed_rows[i].y)};
    held.revision = texture.revision;
    Format format = format_of(texture);
    glBindTexture(GL_TEXTURE_2D, held.name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.x, texture.image.width, rows.y - rows.x + 1, format.outside,
                    format.type, texture.image.at(0, rows.x));
}

void Textures::sweep() {
    std::erase_if(held_, [&](auto& it) {
        if (!it.second.owner.expired()) return false;
        bytes_ -= it.second.bytes;
        return true;
    });
}

}  // namespace engine
