#pragma once
// The buttons of the touch screen: where they stand, and where the player has moved them. Sizes are hundredths of
// the screen's height, so that they suit a thumb on every screen.
#include <string_view>
#include <vector>

#include "engine/files/value.h"
#include "engine/ui/painter.h"

namespace game {
using namespace engine;

struct TouchButton {
    // A toggle stays pressed until the next touch. Automatic fire is a setting and presses nothing itself.
    enum class Kind : uint8_t { hold, toggle, automatic };
    std::string_view id, action;
    Vec2 center{0};  // pixels, as the radius
    float radius = 0;
    std::string_view label;  // empty: a crosshair
    Kind kind = Kind::hold;

    bool fires() const { return action == "fire"; }
    bool meets(Vec2 finger, float margin = 1) const {
        return glm::distance(finger, center) <= margin * radius;
    }
    struct Look {
        float fill = 0.16f, ring = 0.4f, ring_width = 2;
        Color color{};  // of the ring; without opacity the button's own
    };
    // u: a hundredth of the screen's height.
    void draw(Painter& p, float u, const Look& look) const;
    Rect bounds(float u) const;  // with its word, which may be wider

private:
    int letters(float u) const;
};

struct TouchLayout {
    static constexpr float SMALLEST = 0.5f, LARGEST = 2.5f;  // times its own size
    static constexpr Color PLAXEN{1.0f, 0.45f, 0.12f};
    static constexpr float STICK_R = 12;  // hundredths of the screen's height
    static Vec2 resting_stick(Vec2 screen) { return {0.24f * screen.y, 0.74f * screen.y}; }  // its middle
    // A finger that touches this part of the screen first moves the player.
    static Rect stick_area(Vec2 screen) { return {0, 0.3f * screen.y, 0.42f * screen.x, 0.7f * screen.y}; }

    // "" where a touch screen has no button for it.
    static std::string_view label_of(std::string_view action);
    static std::vector<TouchButton> default_layout(Vec2 screen, bool shop);
    static std::vector<TouchButton> layout(Vec2 screen, bool shop);  // with what the player has changed

    // The player's changes, by the button's id: [share of the width, share of the height, factor on its size].
    struct Change {
        Vec2 place{0.5f};
        float size = 1;
    };
    static std::vector<TouchButton> changed(std::vector<TouchButton> buttons, Vec2 screen,
                                            const Record& changes);
    static bool read(const Value* entry, Change& into);  // false: the entry is not valid
    static Value entry(const Change& change);
};

}  // namespace game
