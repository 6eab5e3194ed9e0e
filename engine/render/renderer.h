#pragma once
// Draws the views of a game with OpenGL 4.3 or ES 3.2, the same programs for both.
#include <functional>
#include <memory>
#include <string>

#include "engine/scene/graphics.h"
#include "engine/ui/control.h"

namespace engine {

class Renderer {
public:
    // An OpenGL context must be current on this thread and stay so. A patient renderer waits for each picture that
    // it draws; others go on while workers read the pictures.
    explicit Renderer(RenderKind kind, bool patient = false);
    ~Renderer();

    void draw(Game& game, IVec2 window);  // all views, then the interface, into the window's frame
    Image picture();                      // what the last draw has put there
    // Builds and draws every program once, so that none is compiled during play; `progress` gets the share that is
    // done, and may draw a bar.
    void prepare_programs(const std::function<bool(float)>& progress);  // false: leave out the rest
    void draw_bar(IVec2 window, const std::string& word, float done);
    std::string adapter() const;

    struct Limits {  // what ES 3.2 grants every phone; linking asserts it
        static constexpr int images = 16, blocks = 12, block_bytes = 16384, attributes = 16, passed_on = 15;
    };

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

}  // namespace engine
