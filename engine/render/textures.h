#pragma once
// The card's copies of textures, by their identity.
#include <map>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/base/jobs.h"
#include "engine/data/image.h"
#include "engine/render/blocks.h"

namespace engine {

class Textures {
public:
    Textures();
    // For null: white, black, grey or flat. On surfaces few see what packing loses; the interface would
    // suffer.
    GLuint get(const TexturePtr& texture, std::string_view otherwise = "white", bool may_pack = false);
    // One array with a layer for each; all take the size of the largest.
    GLuint get_array(std::span<const TexturePtr> layers, std::string_view otherwise);
    void put(const TexturePtr& texture, GLuint name);  // drawn by the renderer itself, which owns it
    void sweep();                                      // forgets those that are gone
    // Workers pack what is there already, and each frame exchanges some. What the card has needs no pixels here.
    void exchange_packed(size_t at_most);
    void finish_packing() { packers_.finish(); }
    bool packs = false;
    bool halves = false;  // large pictures take half their size: phones have little memory
    int64_t bytes() const { return bytes_; }

private:
    struct Held {
        std::weak_ptr<Texture> owner;
        gl::Texture own;
        GLuint name = 0;
        int64_t revision = 0, bytes = 0;
    };
    struct HeldArray {
        std::vector<std::weak_ptr<Texture>> owners;
        std::vector<int64_t> revisions;
        IVec2 size{0};
        gl::Texture own;
        int64_t bytes = 0;
        bool lost() const;
    };
    const TexturePtr& plain(std::string_view name) const;
    void set_sampling(GLenum target, const Texture& like, bool levels);
    // Calls take(texture, bytes) with the packed form of one, or of the layers of an array.
    void start_packing(GLenum target, const std::vector<TexturePtr>& layers, IVec2 size,
                       std::string_view otherwise, std::function<void(gl::Texture, int64_t)> take);
    void upload(const TexturePtr& texture, Held& held);
    void upload_array(std::span<const TexturePtr> layers, HeldArray& held);
    void upload_rows(const Texture& texture, Held& held);  // only what changed since
    std::unordered_map<const Texture*, Held> held_;
    std::map<std::vector<const Texture*>, HeldArray> arrays_;
    TexturePtr white_, black_, grey_, flat_;
    float anisotropy_ = 1;
    int largest_ = 2048;
    int64_t bytes_ = 0;
    Jobs packers_;
    std::vector<std::weak_ptr<Texture>> uploaded_;  // since their pixels last went
};

}  // namespace engine
