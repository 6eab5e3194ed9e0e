#include "engine/data/card_only.h"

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

const Image& pixels_of(const TexturePtr& texture) {
    Image& it = texture->image;
    const OfFile* file = std::get_deleter<OfFile>(texture);
    if (!it.pixels.empty() || it.width == 0 || !file) return it;
    Result<Image> again = file->read();
    it = again ? std::move(*again) : Image(it.width, it.height, it.format);  // the file has gone meanwhile
    return it;
}

void drop_pixels(const TexturePtr& texture) {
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
