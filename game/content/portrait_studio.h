#pragma once
// Draws pictures of things for the interface, each when it is first shown. Pictures on the screen come first, files
// are read ahead, and no frame has to put together more than one thing.
//
//     TexturePtr picture = PortraitStudio::get("faca|" + id, [&] { return PortraitStudio::Order{...}; });
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/view.h"

namespace game {
using namespace engine;

class PortraitStudio : public Object {
public:
    struct Order {
        std::vector<std::string> files;                   // the files that the thing is made of
        std::function<void(View&)> set_up;                // adds the thing, its light and its camera
        std::function<void(View&, int)> each_frame = {};  // called in each frame; the first is number 1
        int frames = 3;            // frames until everything that it needs is on the graphics card
        bool while_wanted = true;  // false: it is drawn even if it is not asked for again
    };
    // Null while it is being drawn: ask again in the next frame. Null for ever if three tries show nothing, or
    // without a display.
    static TexturePtr get(const std::string& key, const std::function<Order()>& order);
    static size_t left();  // pictures that are still to be drawn

    void frame(float dt) override;

private:
    static constexpr int MOST_AT_ONCE = 3, TRIES = 3;
    static constexpr size_t MOST_KEPT = 300;  // about 70 MB

    struct Job {
        std::string key;
        Order order;
        int64_t asked = 0;  // turn in which it was last asked for
        int tries_left = TRIES;
        Ref<View> view = {};  // while it is drawn
        int frame = 0;
    };
    struct Shelf;
    bool can_begin(const Job& job) const;
    void begin(Job& job);
    void take(const std::string& key, Image picture);

    std::vector<std::unique_ptr<Job>> jobs_;
    int64_t turn_ = 0;
};

}  // namespace game
