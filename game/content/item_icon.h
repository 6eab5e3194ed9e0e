#pragma once
// Small flat pictures of backpack items, painted into any rectangle.
#include <string_view>

#include "engine/ui/painter.h"

namespace game {
using namespace engine;

class ItemIcon {
public:
    static void draw_icon(Painter& p, std::string_view id, Rect r, Color c);
};

}  // namespace game
