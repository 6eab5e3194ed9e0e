#pragma once
// The graphics card's copies of textures, found by the texture's address.
#include <condition_variable>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/base/jobs.h"
#include "engine/data/image.h"
#include "engine/render/blocks.h"

namespace engine {

// Most pictures wait in their files until they are drawn. Before drawing, get the names of all of them, then call
// read_asked(). A picture that has not been read by then looks like a plain colour for some frames.
class Textures {
public:
    Textures();
    // `otherwise` stands in for null: white, black, grey or flat. `may_pack`: for surfaces, on which the losses of
    // packing are hardly seen; not for the interface.
    GLuint get(const TexturePtr& texture, std::string_view otherwise = "white", bool may_pack = false);
    // For pictures that need more pixels as the camera comes near. Until it is `whole`, call want(): how many pixels
    // it covers at most.
    GLuint get_as_seen(const TexturePtr& texture, std::string_view otherwise, bool& whole);
    void want(const TexturePtr& texture, std::string_view otherwise, float pixels);
    // For things that are seen from very far.
    GLuint get_small(const TexturePtr& texture, std::string_view otherwise);
    // One array with a layer for each; all take the size of the largest.
    GLuint get_array(std::span<const TexturePtr> layers, std::string_view otherwise);
    void put(const TexturePtr& texture, GLuint name);  // a picture that the renderer itself draws, and owns
    // Reads what get() has asked for since the last call: by workers, in the background or while this waits.
    void read_asked(bool wait);
    // To be called each frame: gives the card what workers have read, for a few milliseconds.
    void take_read();
    void read_now(std::span<const TexturePtr> textures);  // those that the card does not have
    bool patient = false;  // always waits: for programs that look at single frames
    void begin_scene() { ++scene_; }
    // Forgets textures that are gone; and those that only earlier scenes have drawn, if they may go and can be read
    // again.
    void sweep(bool earlier_too);
    // Workers pack pictures that the card already has, and each frame exchanges some. What the card has needs no
    // pixels in memory.
    void exchange_packed(size_t at_most);
    void finish_packing() { packers_.finish(); }
    bool packs = false;
    bool halves = false;  // large pictures take half their size: phones have little memory
    int64_t bytes() const { return bytes_; }

private:
    static constexpr int kWhole = 1 << 20;
    struct Held {
        std::weak_ptr<Texture> owner;
        gl::Texture own;
        GLuint name = 0;
        int64_t revision = 0, bytes = 0;
        int scene = 0;                         // that has drawn it last
        int asked = 0, shown = 0;              // [pixels] how wide, or kWhole
        bool is(const TexturePtr& it) const {  // compares more than the address, which may be used again
            return !owner.owner_before(it) && !it.owner_before(owner);
        }
    };
    struct Asked {
        TexturePtr texture;
        std::function<Image()> read;
        std::string otherwise;
        bool may_pack, small;
        int side = kWhole;  // how wide it will be
    };
    struct Read {  // shared, since workers hold it too
        std::mutex mutex;
        std::condition_variable more;
        std::vector<std::pair<Asked, Image>> done;
    };
    struct HeldArray {
        std::vector<std::weak_ptr<Texture>> owners;
        std::vector<int64_t> revisions;
        IVec2 size{0};
        gl::Texture own;
        int64_t bytes = 0;
        int scene = 0;
        bool lost() const;
    };
    const TexturePtr& plain(std::string_view name) const;
    void set_sampling(GLenum target, const Texture& like, bool levels);
    // Calls take(texture, bytes) with the packed form of a texture, or of the layers of an array.
    void start_packing(GLenum target, const std::vector<TexturePtr>& layers, IVec2 size,
                       std::string_view otherwise, std::function<void(gl::Texture, int64_t)> take);
    void upload(const TexturePtr& texture, Held& held);
    // `from` is the texture itself, or holds a smaller form of it.
    void fill(const TexturePtr& texture, const TexturePtr& from, Held& held, std::string_view otherwise,
              bool may_pack);
    // False: it is not as it is now, and its place is ready for it.
    bool holds(const TexturePtr& texture, Held& held);
    void ask(const TexturePtr& texture, Held& held, std::string_view otherwise, bool may_pack, int side);
    void fill_small(Held& held, const Image& image, bool srgb);
    void show_plain(const Texture& texture, Held& held, std::string_view otherwise);
    void take(const Asked& asked, Image image);
    void upload_array(std::span<const TexturePtr> layers, HeldArray& held);
    void upload_rows(const Texture& texture, Held& held);  // only the rows that have changed since
    std::unordered_map<const Texture*, Held> held_, small_;
    std::map<std::vector<const Texture*>, HeldArray> arrays_;
    TexturePtr white_, black_, grey_, flat_;
    float anisotropy_ = 1;
    int largest_ = 2048;
    int64_t bytes_ = 0;
    void take_one();  // takes one of those that have been read
    Jobs packers_;
    std::deque<Asked> asked_;
    int scene_ = 0;
    size_t reading_ = 0;
    int64_t taken_ = 0;  // [µs] when some were last taken
    std::shared_ptr<Read> read_;
    std::vector<std::weak_ptr<Texture>> uploaded_;  // those uploaded since pixels were last dropped
};

}  // namespace engine
