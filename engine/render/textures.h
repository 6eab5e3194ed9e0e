#pragma once
// The card's copies of textures, by their identity.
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

// Most pictures wait in their files until they are drawn. Whoever draws first gets all names, then calls read_asked();
// what is not read by then looks like a plain thing for some frames.
class Textures {
public:
    Textures();
    // For null: white, black, grey or flat. On surfaces few see what packing loses; the interface would
    // suffer.
    GLuint get(const TexturePtr& texture, std::string_view otherwise = "white", bool may_pack = false);
    // For what grows as one comes near. Until it is `whole`, want() must follow: how many pixels it covers at most.
    GLuint get_as_seen(const TexturePtr& texture, std::string_view otherwise, bool& whole);
    void want(const TexturePtr& texture, std::string_view otherwise, float pixels);
    // For what is seen from very far.
    GLuint get_small(const TexturePtr& texture, std::string_view otherwise);
    // One array with a layer for each; all take the size of the largest.
    GLuint get_array(std::span<const TexturePtr> layers, std::string_view otherwise);
    void put(const TexturePtr& texture, GLuint name);  // drawn by the renderer itself, which owns it
    void read_asked(bool wait);  // what get() has met since: by workers, in their time or now
    void take_read();            // what they have read goes to the card, for a few milliseconds
    void read_now(std::span<const TexturePtr> textures);  // those that the card lacks
    bool patient = false;                                 // always waits: for whoever looks at single frames
    void begin_scene() { ++scene_; }
    // Forgets those that are gone; of those that only earlier scenes have drawn what can be read again, if they may go.
    void sweep(bool earlier_too);
    // Workers pack what is there already, and each frame exchanges some. What the card has needs no pixels here.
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
        int scene = 0;                         // that drew it last
        int asked = 0, shown = 0;              // [pixels] how wide, or kWhole
        bool is(const TexturePtr& it) const {  // an address may be used again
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
    struct Read {  // workers hold it too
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
    // Calls take(texture, bytes) with the packed form of one, or of the layers of an array.
    void start_packing(GLenum target, const std::vector<TexturePtr>& layers, IVec2 size,
                       std::string_view otherwise, std::function<void(gl::Texture, int64_t)> take);
    void upload(const TexturePtr& texture, Held& held);
    // `from` is the texture, or holds a smaller form of it.
    void fill(const TexturePtr& texture, const TexturePtr& from, Held& held, std::string_view otherwise,
              bool may_pack);
    bool holds(const TexturePtr& texture, Held& held);  // as it is now; else its place is ready for it
    void ask(const TexturePtr& texture, Held& held, std::string_view otherwise, bool may_pack, int side);
    void fill_small(Held& held, const Image& image, bool srgb);
    void show_plain(const Texture& texture, Held& held, std::string_view otherwise);
    void take(const Asked& asked, Image image);
    void upload_array(std::span<const TexturePtr> layers, HeldArray& held);
    void upload_rows(const Texture& texture, Held& held);  // only what changed since
    std::unordered_map<const Texture*, Held> held_, small_;
    std::map<std::vector<const Texture*>, HeldArray> arrays_;
    TexturePtr white_, black_, grey_, flat_;
    float anisotropy_ = 1;
    int largest_ = 2048;
    int64_t bytes_ = 0;
    void take_one();  // of what has been read
    Jobs packers_;
    std::deque<Asked> asked_;
    int scene_ = 0;
    size_t reading_ = 0;
    int64_t taken_ = 0;  // [µs] when some of them were taken last
    std::shared_ptr<Read> read_;
    std::vector<std::weak_ptr<Texture>> uploaded_;  // since their pixels last went
};

}  // namespace engine
