/*
 * Lets go of pixels and triangles in memory, and reads the pixels back when they are asked for.
 * The type of the deleter in the shared pointer marks what was made here, and a texture's deleter
 * also carries the function that reads its picture. Pointers from elsewhere fail the get_deleter
 * test and keep their data.
 */
#include "engine/data/card_only.h"

#include <algorithm>

#include "engine/base/log.h"

namespace engine {

namespace {
// They tell the pointers that were made here from all others.
struct OfFile {
    ReadPicture read;
    void operator()(Texture* it) const { delete it; }
};
struct OnlyDrawn {
    void operator()(Mesh* it) const { delete it; }
};

template <class T>
void give_up(std::vector<T>& list) {  // with its room, which clear() and = {} keep
    std::vector<T>().swap(list);
}
}  // namespace

TexturePtr texture_of_file(ReadPicture read) { return TexturePtr(new Texture, OfFile{std::move(read)}); }

std::function<Image()> unread_pixels(const TexturePtr& texture) {
    const Image& it = texture->image;
    const OfFile* file = std::get_deleter<OfFile>(texture);
    if (!it.pixels.empty() || it.width == 0 || !file) return {};
    // Copies what it needs and holds no reference to the texture, so it can run later and on
    // another thread.
    return [read = file->read, name = texture->name, size = IVec2(it.width, it.height), format = it.format] {
        Result<Image> image = read();
        if (image) return std::move(*image);
        complain("Damaged picture: {} ({})", name, image.why());
        Image grey(size.x, size.y, format);
        std::ranges::fill(grey.pixels, std::byte(128));
        return grey;
    };
}

const Image& pixels_of(const TexturePtr& texture) {
    if (auto read = unread_pixels(texture)) texture->image = read();
    return texture->image;
}

void drop_pixels(const TexturePtr& texture) {
    // Only at revision 0 are the pixels given up, as reading the file again would bring back just
    // what it holds.
    if (std::get_deleter<OfFile>(texture) && texture->revision == 0) give_up(texture->image.pixels);
}

MeshPtr make_drawn_mesh(Surface surface, std::string name) {
    MeshPtr mesh(new Mesh, OnlyDrawn());
    mesh->name = std::move(name);
    mesh->surfaces.push_back(std::move(surface));
    mesh->update_bounds();
    return mesh;
}

void drop_triangles(const MeshPtr& mesh) {
    if (!std::get_deleter<OnlyDrawn>(mesh)) return;
    for (Surface& surface : mesh->surfaces) {
        surface.each_channel([](auto& list, size_t) { give_up(list); });
        give_up(surface.indices);
        for (Surface::Level& level : surface.levels) give_up(level.indices);
    }
}

}  // namespace engine
