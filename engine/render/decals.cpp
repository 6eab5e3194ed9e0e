/*
 * Turns the decals of a view into records for the shader, and keeps their pictures as layers of
 * one array texture. collect() first drops decals that are faded, hidden or out of sight, so that
 * only the others ask layer_of() for layers. That copies a picture in when it is new or its
 * revision has changed. Layers hold their textures weakly, so one can be reused once its texture
 * is gone.
 */
#include "engine/render/decals.h"

#include "engine/base/log.h"
#include "engine/data/card_only.h"

namespace engine {

float Decals::layer_of(const TexturePtr& texture) {
    if (!texture || texture->image.width == 0) return -1;
    int free = -1;
    for (int i = 0; i < kLayers; ++i) {
        Layer& layer = layers_[size_t(i)];
        // Compares owners, not addresses, so a new texture at the address of a dead one isn't
        // mistaken for it.
        bool same = !layer.owner.owner_before(texture) && !texture.owner_before(layer.owner);
        if (same && layer.revision == texture->revision) return float(i);
        // A changed picture goes back into its own layer, even if an expired one was found before.
        if (same || (free < 0 && layer.owner.expired())) free = i;
    }
    if (free < 0) {
        if (!std::exchange(told_, true)) complain("More than {} pictures of decals at once", kLayers);
        return -1;
    }
    bind();
    layers_[size_t(free)] = {texture, texture->revision};
    Image level = with_four_channels(pixels_of(texture)).resized(kSide, kSide);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    for (int i = 0; level.width > 0; ++i) {
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, i, 0, 0, free, level.width, level.height, 1, GL_RGBA,
                        GL_UNSIGNED_BYTE, level.pixels.data());
        if (level.width == 1) break;
        level = level.halved();
    }
    return float(free);
}

void Decals::bind() {
    // Must be asked before get(), which makes the name; the storage is set up just once.
    bool fresh = !pictures_;
    card_.bind(unit::decal_pictures, GL_TEXTURE_2D_ARRAY, pictures_.get());
    if (!fresh) return;
    // Nine levels lead from 256 texels down to 1, as layer_of() fills them.
    glTexStorage3D(GL_TEXTURE_2D_ARRAY, 9, GL_RGBA8, kSide, kSide, kLayers);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

const std::vector<Decals::Laid>& Decals::collect(const ViewFrame& view) {
    laid_.clear();
    for (const Decal* it : view.world.decals) {
        Transform at = it->drawn();
        at.origin -= view.place.origin;
        float distance = glm::length(at.origin), alpha = it->tint.a;
        // Fading from 20 to 30 m, a tint alpha of 0.8 is 0.4 at 25 m.
        if (it->end_fade > 0)
            alpha *=
                1 - clamp01((distance - it->begin_fade) / std::max(it->end_fade - it->begin_fade, 0.01f));
        if (alpha <= 0.003f || !it->visible_in_world()) continue;
        float radius = glm::length(it->size * at.scale()) * 0.5f;
        bool outside = false;
        // The planes are for places in the world, so the eye's place is added back.
        for (const Vec4& plane : view.sight.planes)
            outside |= glm::dot(Vec3(plane), at.origin + view.place.origin) + plane.w < -radius;
        if (outside) continue;
        // With the size in the basis, the inverse takes the box to a cube of side 1.
        for (int i = 0; i < 3; ++i) at.basis[i] *= it->size[i];
        Transform into = at.inverse();
        Laid laid{at.origin, radius, {}};
        for (int r = 0; r < 3; ++r)
            laid.texels[size_t(r)] = {into.basis[0][r], into.basis[1][r], into.basis[2][r], into.origin[r]};
        laid.texels[3] = Vec4(light_of(it->tint), alpha);
        laid.texels[4] = {layer_of(it->albedo), layer_of(it->normal), layer_of(it->arm), it->normal_fade};
        laid.texels[5] = {float(it->reaches.bits), glm::length(at.basis[0]) / kSide,
                          it->albedo && it->albedo->srgb, 0};
        laid_.push_back(laid);
    }
    return laid_;
}

}  // namespace engine
