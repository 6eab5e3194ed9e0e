/*
 * Keeps pictures on the graphics card and uploads them again when their revision changes. get()
 * asks holds() whether the card's copy is up to date; if not, ask() either queues the reading of
 * the pixels and shows something plain meanwhile, or fill() uploads them at once. Uploaded
 * pictures may then be packed into blocks in the background, and exchange_packed() lets the
 * results take their places. Arrays go the same way with all their layers together. bytes_ follows
 * every exchange, so whoever replaces or drops an entry has to take its old bytes off.
 */
#include "engine/render/textures.h"

#include <algorithm>

#include "engine/data/card_only.h"
#include "engine/render/programs.h"
#include "engine/scene/window.h"

namespace engine {

namespace {

TexturePtr one_texel(Color color) {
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

constexpr int kSmallestHalved = 512;  // pixels

}  // namespace

Textures::Textures()
    : white_(one_texel({1, 1, 1, 1})),
      black_(one_texel({0, 0, 0, 1})),
      grey_(one_texel({0.5f, 0.5f, 0.5f, 1})),
      flat_(one_texel({0.5f, 0.5f, 1, 1})),
      read_(std::make_shared<Read>()) {
    std::string_view adapter = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    // The software renderer gets neither anisotropic filtering nor packing.
    bool software = adapter.find("llvmpipe") != adapter.npos;  // there it takes minutes a picture
    if (!software && epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic")) {
        glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &anisotropy_);
        anisotropy_ = std::min(anisotropy_, 8.0f);
    }
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest_);
    packs = !software && card_takes_blocks();
}

// An unknown name gives white.
const TexturePtr& Textures::plain(std::string_view name) const {
    return name == "flat" ? flat_ : name == "black" ? black_ : name == "grey" ? grey_ : white_;
}

// An entry that was asked for in a smaller size is asked for again in full here. While it has no
// texture on the card, the plain picture is returned instead.
GLuint Textures::get(const TexturePtr& texture, std::string_view otherwise, bool may_pack) {
    if (!texture) return get(plain(otherwise));
    Held& held = held_[texture.get()];
    if (!holds(texture, held) || held.asked < kWhole) ask(texture, held, otherwise, may_pack, kWhole);
    return held.name ? held.name : get(nullptr, otherwise);
}

// Returns true if the card's copy can be used, if need be after sending the changed rows.
// Otherwise it clears what was asked and shown, and the caller has to call ask().
bool Textures::holds(const TexturePtr& texture, Held& held) {
    const bool same = held.is(texture);
    held.scene = scene_;
    if (same && held.name && held.revision == texture->revision) return true;
    // Rows cannot be patched where smaller levels would have to follow, nor in grey colours, which
    // upload() stores with four channels.
    const bool by_rows = !texture->mipmaps && (texture->image.format != PixelFormat::r8 || !texture->srgb);
    // One entry for each revision means that all changes are known as rows; if some are missing,
    // the whole picture must be sent.
    if (same && held.name && by_rows && int64_t(texture->changed_rows.size()) == texture->revision) {
        upload_rows(*texture, held);
        return true;
    }
    // The entry at this address belonged to another texture, so its bytes are taken off before it
    // is emptied.
    if (!same) {
        bytes_ -= held.bytes;
        held = {};
        held.owner = texture, held.scene = scene_;
    }
    held.asked = held.shown = 0;
    return false;
}

void Textures::ask(const TexturePtr& texture, Held& held, std::string_view otherwise, bool may_pack,
                   int side) {
    auto read = unread_pixels(texture);
    held.asked = read ? side : kWhole;
    if (read) {
        // An older copy of the same revision stays visible until the larger one has been read.
        if (!held.name || held.revision != texture->revision) show_plain(*texture, held, otherwise);
        asked_.push_back({texture, std::move(read), std::string(otherwise), may_pack, false, side});
    } else if (texture->image.width > 0) {
        held.shown = kWhole;
        fill(texture, texture, held, otherwise, may_pack);
    }
}

// The entry belongs to texture, but the pixels come from the other one, which may be a different
// object. upload() has to come first, because the packed version replaces what it made.
void Textures::fill(const TexturePtr& texture, const TexturePtr& from, Held& held, std::string_view otherwise,
                    bool may_pack) {
    upload(from, held);
    uploaded_.push_back(from);
    if (!may_pack) return;
    start_packing(GL_TEXTURE_2D, {from}, {from->image.width, from->image.height}, otherwise,
                  [this, texture, shown = held.shown](gl::Texture packed, int64_t bytes) {
                      Held& held = held_[texture.get()];
                      // The answer may come late. It is thrown away if the picture has changed, if
                      // its entry no longer has a texture of its own, or if another size is shown
                      // by now. The callback holds the texture, so its address cannot pass to
                      // another one in the meantime.
                      if (held.revision != 0 || !held.own || held.shown != shown) return;
                      held.own = std::move(packed);
                      held.name = held.own.get();
                      bytes_ += bytes - held.bytes;
                      held.bytes = bytes;
                  });
}

// Registers a texture that somebody else made: it is not owned here and its bytes are not counted.
void Textures::put(const TexturePtr& texture, GLuint name) {
    Held& held = held_[texture.get()];
    held.owner = texture;
    held.name = name;
    held.revision = texture->revision;
}

void Textures::exchange_packed(size_t at_most) {
    packers_.answer(at_most);
    // Pixels may be dropped once no packer is at work. The list holds weak pointers, so textures
    // that are gone by then are passed over.
    if (packers_.running() > 0) return;  // they read the pixels
    for (const std::weak_ptr<Texture>& it : uploaded_)
        if (TexturePtr texture = it.lock()) drop_pixels(texture);
    uploaded_.clear();
}

// Sends the whole picture to the entry's own texture, making it smaller first where the card or
// the settings demand it. The name stays the same when the picture changes its size or format.
void Textures::upload(const TexturePtr& of, Held& held) {
    const Texture& texture = *of;
    Window::keep_alive();
    Format format = format_of(texture);
    bool smooth = texture.smooth && texture.image.format != PixelFormat::r32f;
    held.name = held.own.get();
    held.revision = texture.revision;
    bytes_ -= held.bytes;
    held.bytes = 0;
    leave_units();
    glBindTexture(GL_TEXTURE_2D, held.name);
    // Rows are packed without gaps; by default GL expects each to start at a multiple of 4 bytes,
    // which would skew a grey picture 3 pixels wide.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);

    const Image* whole = &pixels_of(of);
    Image smaller;
    // Cards know grey numbers, but no grey colours, which are stored by how light they look.
    if (whole->format == PixelFormat::r8 && texture.srgb) {
        smaller = with_four_channels(*whole), whole = &smaller;
        format = {GL_SRGB8_ALPHA8, GL_RGBA, GL_UNSIGNED_BYTE};
    }
    const bool halved = halves && texture.may_lose && texture.mipmaps && texture.revision == 0;
    // Halving stops at 512 pixels: 2048 becomes 1024 and 800 becomes 400, but 500 stays as it is.
    // A picture that has changed keeps its size, since its revision is not 0.
    const int most = halved ? std::max(std::max(whole->width, whole->height) / 2, kSmallestHalved) : largest_;
    // The halved image is complete before it is assigned, so this also works when whole already
    // points to smaller.
    while (std::max(whole->width, whole->height) > std::min(most, largest_))
        smaller = whole->halved(), whole = &smaller;
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format.inside), whole->width, whole->height, 0, format.outside,
                 format.type, whole->pixels.data());
    // 32-bit floats are stored as 16-bit ones on the card, so they take half the bytes.
    held.bytes = int64_t(whole->pixels.size()) / (whole->format == PixelFormat::rgba32f ? 2 : 1);
    const bool grey = format.outside == GL_RED;
    // A texture with one channel would read as red; here green and blue repeat it. The others need
    // the usual order set again, as the same name may have held a grey picture.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, grey ? GL_RED : GL_GREEN);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, grey ? GL_RED : GL_BLUE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_ALPHA);  // it may have been packed before
    bool levels = texture.mipmaps && smooth && std::max(whole->width, whole->height) > 1;
    if (levels) {
        glGenerateMipmap(GL_TEXTURE_2D);
        // Each level has a quarter of the pixels of the one before, and all of them together add a
        // third.
        held.bytes += held.bytes / 3;
    }
    set_sampling(GL_TEXTURE_2D, texture, levels);
    bytes_ += held.bytes;
}

// levels may be true only if the texture has them: without its smaller levels a texture with such
// a filter is incomplete and reads as black.
void Textures::set_sampling(GLenum target, const Texture& like, bool levels) {
    bool smooth = like.smooth && like.image.format != PixelFormat::r32f;
    if (levels && anisotropy_ > 1) glTexParameterf(target, GL_TEXTURE_MAX_ANISOTROPY_EXT, anisotropy_);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER,
                    levels   ? GL_LINEAR_MIPMAP_LINEAR
                    : smooth ? GL_LINEAR
                             : GL_NEAREST);
    GLint wrap = like.repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(target, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, wrap);
}

bool Textures::HeldArray::lost() const {
    return std::ranges::any_of(owners, [](const auto& owner) { return owner.expired(); });
}

// An array is found by the addresses of its layers in their order, with a plain picture for each
// missing or empty one. A change in any layer uploads all of them anew.
GLuint Textures::get_array(std::span<const TexturePtr> layers, std::string_view otherwise) {
    std::vector<TexturePtr> all(layers.begin(), layers.end());
    std::vector<const Texture*> key;
    for (TexturePtr& layer : all) {
        if (!layer || layer->image.width == 0) layer = plain(otherwise);
        key.push_back(layer.get());
    }
    HeldArray& held = arrays_[key];
    held.scene = scene_;
    bool same = held.own && !held.lost();  // an address may be used again
    for (size_t i = 0; same && i < all.size(); ++i) same = held.revisions[i] == all[i]->revision;
    if (!same) {
        held.owners.assign(all.begin(), all.end());
        held.revisions.clear();
        for (const TexturePtr& layer : all) held.revisions.push_back(layer->revision);
        upload_array(all, held);
        start_packing(GL_TEXTURE_2D_ARRAY, all, held.size, otherwise,
                      [this, all, key](gl::Texture packed, int64_t bytes) {
                          HeldArray& held = arrays_[key];
                          bool changed =
                              std::ranges::any_of(held.revisions, [](int64_t it) { return it != 0; });
                          // A layer may have changed while the packers worked; then the newer
                          // unpacked array stays.
                          if (changed || !held.own) return;
                          held.own = std::move(packed);
                          bytes_ += bytes - held.bytes;
                          held.bytes = bytes;
                      });
    }
    return held.own.get();
}

// All layers of an array have one size and format. The widest one sets them, and the sampling too,
// and the others are resized to fit. There must be at least one layer.
void Textures::upload_array(std::span<const TexturePtr> layers, HeldArray& held) {
    auto larger = [](const TexturePtr& a, const TexturePtr& b) { return a->image.width < b->image.width; };
    const Texture& like = **std::ranges::max_element(layers, larger);
    // Unlike in upload(), the shorter side decides: 1024 x 1024 is halved, 1024 x 512 is not.
    const int share = halves && std::min(like.image.width, like.image.height) > kSmallestHalved ? 2 : 1;
    const int width = std::min(like.image.width / share, largest_),
              height = std::min(like.image.height / share, largest_);
    held.size = {width, height};
    bytes_ -= held.bytes;
    // Four bytes a pixel and a third more for the levels: three layers of 512 x 512 count as
    // 4194304 bytes.
    held.bytes = int64_t(width) * height * 4 * int64_t(layers.size()) * 4 / 3;
    bytes_ += held.bytes;
    leave_units();
    glBindTexture(GL_TEXTURE_2D_ARRAY, held.own.get());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, like.srgb ? GL_SRGB8_ALPHA8 : GL_RGBA8, width, height,
                 GLsizei(layers.size()), 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    read_now(layers);
    for (size_t i = 0; i < layers.size(); ++i) {
        Image changed;
        const Image* image = &pixels_of(layers[i]);
        uploaded_.push_back(layers[i]);
        if (image->format != PixelFormat::rgba8) changed = with_four_channels(*image), image = &changed;
        if (image->width != width || image->height != height)
            changed = image->resized(width, height), image = &changed;
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, GLint(i), width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                        image->pixels.data());
    }
    bool levels = like.mipmaps && like.smooth;
    // The levels are made from the finished layers, so this has to wait for the last of them.
    if (levels) glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
    set_sampling(GL_TEXTURE_2D_ARRAY, like, levels);
}

// Packs the layers in the background and hands the finished texture to take. Nothing happens, and
// take is not called, if one of the layers may not lose quality; the unpacked texture then stays
// in use. The plain pictures are let through, because they fill the gaps in arrays.
void Textures::start_packing(GLenum target, const std::vector<TexturePtr>& layers, IVec2 size,
                             std::string_view otherwise, std::function<void(gl::Texture, int64_t)> take) {
    auto may_lose = [&](const TexturePtr& it) {
        bool own = it == white_ || it == black_ || it == grey_ || it == flat_;
        return own || (it->may_lose && it->mipmaps && it->smooth && it->revision == 0 &&
                       (it->image.format == PixelFormat::r8 || it->image.format == PixelFormat::rgba8));
    };
    if (!packs || std::max(size.x, size.y) > largest_ || !std::ranges::all_of(layers, may_lose)) return;
    bool colors = std::ranges::any_of(layers, [](const TexturePtr& it) { return it->srgb; });
    Shows shows = otherwise == "flat" ? Shows::relief : colors ? Shows::colors : Shows::numbers;
    auto packed = std::make_shared<std::vector<Blocks>>();
    // This part makes no GL calls and works on the pixels alone. It holds the layers, and
    // exchange_packed() keeps their pixels until it is done.
    auto work = [packed, layers, size, shows] {
        for (const TexturePtr& layer : layers) {
            const Image& image = layer->image;
            bool fits = image.format == PixelFormat::rgba8 && IVec2(image.width, image.height) == size;
            packed->push_back(pack(fits ? image : with_four_channels(image).resized(size.x, size.y), shows));
        }
    };
    Texture like;
    like.repeat = layers[0]->repeat;
    packers_.start(std::move(work), [this, target, packed, like, take = std::move(take)] {
        GLenum format = packed->front().format;
        // A texture has one format for all its layers, so a single one that came out differently
        // spoils the whole.
        auto differs = [&](const Blocks& it) { return it.format != format; };
        if (!format || std::ranges::any_of(*packed, differs)) return;
        gl::Texture made;
        leave_units();
        glBindTexture(target, made.get());
        int64_t bytes = engine::upload(target, *packed);
        set_sampling(target, like, true);
        take(std::move(made), bytes);
    });
}

// Sends one band that covers all changes since the last upload: rows 2 to 3 and 10 to 12 become 2
// to 12, which is 11 rows. The picture must still have the size of that upload, since no new
// storage is made.
void Textures::upload_rows(const Texture& texture, Held& held) {
    IVec2 rows = texture.changed_rows[size_t(held.revision)];
    for (size_t i = size_t(held.revision); i < texture.changed_rows.size(); ++i)
        rows = {std::min(rows.x, texture.changed_rows[i].x), std::max(rows.y, texture.changed_rows[i].y)};
    held.revision = texture.revision;
    Format format = format_of(texture);
    leave_units();
    glBindTexture(GL_TEXTURE_2D, held.name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.x, texture.image.width, rows.y - rows.x + 1, format.outside,
                    format.type, texture.image.at(0, rows.x));
}

void Textures::sweep(bool earlier_too) {
    const int oldest = earlier_too ? scene_ : 0;
    std::erase_if(held_, [&](auto& it) {
        const TexturePtr texture = it.second.owner.lock();
        // An entry goes when its texture is gone. One from an earlier scene goes too, but only if
        // it owns its name and its pixels can still be read, so that ask() can bring it back.
        if (texture && (it.second.scene >= oldest || !it.second.own || !unread_pixels(texture))) return false;
        bytes_ -= it.second.bytes;
        return true;
    });
    std::erase_if(small_, [](auto& it) { return it.second.owner.expired(); });
    std::erase_if(arrays_, [&](auto& it) {
        if (!it.second.lost() && it.second.scene >= oldest) return false;
        bytes_ -= it.second.bytes;
        return true;
    });
}

}  // namespace engine
