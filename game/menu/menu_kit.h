#pragma once
// What all pages of the main menu are built with. Sizes are pixels of a window of 1920 x 1080.
#include <functional>
#include <string>

#include "engine/ui/controls.h"
#include "engine/ui/shades.h"

namespace game {
using namespace engine;

enum class IconKind : uint8_t { play_circle, check, medal, gear, power };

class MenuIcon : public Control {
public:
    explicit MenuIcon(IconKind kind, Color color = white(0.85f)) : kind(kind), color(color) {
        pointer = Pointer::ignored;
    }
    const IconKind kind;
    Color color;
    void paint(Painter& p) override;
};

struct MenuKit {
    static constexpr Color ORANGE{1, 0.62f, 0.2f}, PLAXEN{1, 0.45f, 0.12f};
    static constexpr Color ACCENT{1, 0.535f, 0.16f};            // halfway between them
    static constexpr Color HIGHLIGHT{1, 0.696f, 0.36f};         // ORANGE moved toward white
    static constexpr Color VERDE_OK{0.5f, 0.88f, 0.54f};        // what is done
    static constexpr Color GLASS{0.025f, 0.03f, 0.04f, 0.62f};  // the ground of panels

    static constexpr float SIDE = 40;  // that pages leave free on the left and right

    float k = 1;  // window pixels to one of the design
    Vec2 window{1920, 1080};

    static MenuKit of(const Controls& ui) { return {ui.menu_scale(), ui.window}; }
    float _u(float length) const { return std::round(length * k); }
    int _fs(float size) const { return std::max(int(std::round(size * k)), 11); }
    Rect rect(float x, float y, float w, float h) const { return {_u(x), _u(y), _u(w), _u(h)}; }

    static Label& _label(Control& parent, std::string text, int size_px, Color color, bool bold = false);
    static Box _flat(Color fill, Color border = {0, 0, 0, 0}, float width = 0);
    Button& _icon_button(Control& parent, IconKind kind, std::string tooltip,
                         std::function<void()> action) const;
    // Orange with dark words for a button that is chosen, else faint.
    Button& pill(Control& parent, std::string text, bool lit, std::function<void()> action) const;
    // A button for what a card or a page offers to do, on a bright ground. Those that equip or collect may stand
    // where another button just was: the second press of a double click does not count there.
    enum class Deed : uint8_t { goes, equips, collects };  // `collects` has a sound of its own
    Button& deed(Control& parent, std::string text, Color fill, Deed kind,
                 std::function<void()> action) const;
    // Darkens that share of a stage on its left, at its foot and at its head, where texts are read.
    static void shade_stage(Painter& p, Vec2 size, float left);
    // The two tones of the interface; `action` runs before the click's.
    static void sounding(Button& button, std::function<void()> action, bool clicks = true);
    static void click();  // only the tone of a click, for a page that the wheel has turned
};

}  // namespace game
