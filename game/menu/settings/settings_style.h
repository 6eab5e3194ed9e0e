#pragma once
// Colours and the look of the settings screen's controls.
#include "engine/ui/controls.h"
#include "engine/ui/shades.h"

namespace game::settings_style {
using namespace engine;

inline constexpr Color BG{0.03f, 0.035f, 0.045f, 1};
inline constexpr Color VERDE{0.5f, 0.88f, 0.54f, 1};
inline constexpr Color ACCENT{1.0f, 0.54f, 0.16f, 1};
inline constexpr Color HEADING = ACCENT.lightened(0.2f);
inline constexpr std::string_view BIND_NOTE =
    "Clique na ação e aperte a tecla ou o botão do mouse. Esc cancela.";

inline ButtonStyle control_style(int size_px, float k) {
    ButtonStyle style(size_px);
    auto box = [k](float ground, Color border) {
        return Box().with_fill({0, 0, 0, ground}).with_border(1, border).with_pad(12 * k, 6 * k);
    };
    style.normal = box(0.45f, white(0.16f));
    style.hover = box(0.65f, white(0.5f));
    style.pressed = box(0.65f, ACCENT);
    style.disabled = box(0.25f, white(0.06f));
    return style;
}

}  // namespace game::settings_style
