#pragma once
// What people see at the same moment, one below the other. Their games need not know that they are drawn in turn.
#include <optional>
#include <string>
#include <vector>

#include "engine/app/app.h"

namespace game {
using namespace engine;

class Pictures {
public:
    explicit Pictures(std::string folder, IVec2 size = {640, 360});  // before the first game
    bool can_draw() const { return app_.has_display(); }
    void draw(Game& one);  // a map only loads while it is drawn
    void take(const std::vector<Game*>& all, const std::string& name);
    bool enough() const { return taken_ >= 20; }

private:
    std::string folder_;
    int taken_ = 0;
    IVec2 size_;
    Game screen_;
    App app_;
    std::optional<Renderer> renderer_;
};

}  // namespace game
