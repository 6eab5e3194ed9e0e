#pragma once
// The card's copies of textures, by their identity.
#include <memory>
#include <unordered_map>

#include "engine/data/image.h"
#include "engine/render/gl.h"

namespace engine {

class Textures {
public:
    Textures();
    GLuint get(const TexturePtr& texture,
               std::string_view otherwise = "white");  // for null: white, black, grey, flat
    void put(const TexturePtr& texture, GLuint name);  // drawn by the renderer itself, which owns it
    void sweep();                                      // forgets those that are gone
    void forget() { held_.clear(); }
    int64_t bytes() const { return bytes_; }

private:
    struct Held {
        std::weak_ptr<Texture> owner;
        gl::Texture own;
        GLuint name = 0;
        int64_t revision = 0, bytes = 0;
    };
    void upload(const Texture& texture, Held& held);
    void upload_rows(const Texture& texture, Held& held);  // only what changed since
    std::unordered_map<const Texture*, Held> held_;
    TexturePtr white_, black_, grey_, flat_;
    float anisotropy_ = 1;
    int largest_ = 2048;
    int64_t bytes_ = 0;
};

}  // namespace engine
