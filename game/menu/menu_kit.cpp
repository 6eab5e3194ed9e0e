/*
 * Makes the controls that the menu's pages and bar have in common: painted icons, labels, flat
 * boxes and several kinds of button. Sizes of the buttons go through the kit's own scale, and each
 * button gets its action and sounds from sounding(). That function and click() note where the
 * pointer was at the last click, in a LastClick kept by the game. The hover sound and SureButton
 * read it, to tell a deliberate move or press from a control that merely appeared under the
 * pointer.
 */
#include "game/menu/menu_kit.h"

#include <array>

#include "game/core/input_setup.h"

namespace game {
namespace {

constexpr Color kInk{0.09f, 0.05f, 0.02f};  // on bright fills

// Starts outside the window, so before the first click any pointer inside it counts as moved.
struct LastClick {
    Vec2 at{-1};
};

// Ignores the second press of a double click whose first one brought this button up. After a click
// at (300, 200), a press at (303, 204) is 5 pixels away and is dropped if the button is younger
// than 0.4 s.
class SureButton : public Button {
public:
    using Button::Button;
    void animate(float dt) override {
        age_ += dt;
        Button::animate(dt);
    }
    // Returning true uses the event up. Both conditions must hold: an older button, or a press
    // elsewhere, works as usual.
    bool pointer_event(const InputEvent& event, Vec2 at) override {
        constexpr float kDoubleClick = 0.4f, kSamePlace = 8;  // [s, pixels]
        if (event.is_button(mouse::left) && event.pressed && age_ < kDoubleClick &&
            glm::distance(Input::of_current().pointer(), game().state<LastClick>().at) < kSamePlace)
            return true;
        return Button::pointer_event(event, at);
    }

private:
    float age_ = 0;  // [s] on the screen
};

}  // namespace

void MenuIcon::paint(Painter& p) {
    const float s = std::min(size().x, size().y);
    const Vec2 c = size() / 2.0f;
    // Coordinates are fractions of the shorter side, from the centre. In 100 x 60, at(0.24, 0) is
    // (64.4, 30), so icons keep their shape in any control.
    auto at = [&](float x, float y) { return c + s * Vec2(x, y); };
    auto round = [&](float radius, float angle) {
        return c + s * radius * Vec2(std::cos(angle), std::sin(angle));
    };
    switch (kind) {
        case IconKind::play_circle:
            p.disc(c, 0.46f * s, color.with_alpha(0.18f));
            p.ring(c, 0.46f * s, color, std::max(0.06f * s, 1.5f));
            p.polygon({at(-0.13f, -0.22f), at(0.24f, 0), at(-0.13f, 0.22f)}, color.lightened(0.25f));
            break;
        case IconKind::check:
            p.polyline(std::array{at(-0.32f, 0), at(-0.08f, 0.26f), at(0.36f, -0.28f)}, color,
                       std::max(0.12f * s, 2.0f));
            break;
        case IconKind::medal: {
            // A star: ten points, 36 degrees apart, alternate between the radii 0.45 and 0.2. The
            // first is at -90 degrees, which is up, as y grows downwards.
            std::array<Vec2, 10> points;
            for (size_t i = 0; i < points.size(); ++i)
                points[i] = round(i % 2 ? 0.2f : 0.45f, -kPi / 2 + float(i) * kPi / 5);
            p.polygon(points, color);
            break;
        }
        case IconKind::gear:
            // The order matters: the disc covers the inner ends of the eight teeth, and the dark
            // disc on top makes the hole.
            for (int i = 0; i < 8; ++i)
                p.line(round(0.24f, float(i) * kPi / 4), round(0.44f, float(i) * kPi / 4), color, 0.12f * s);
            p.disc(c, 0.3f * s, color);
            p.disc(c, 0.13f * s, {0.05f, 0.06f, 0.07f});
            break;
        case IconKind::power:
            // Leaves a gap of 1.2 radians, about 69 degrees, at the top for the upright stroke.
            p.arc(c, 0.34f * s, -kPi / 2 + 0.6f, 1.5f * kPi - 0.6f, color, 2.5f);
            p.line(at(0, -0.44f), at(0, -0.05f), color, 2.5f);
            break;
    }
}

Label& MenuKit::_label(Control& parent, std::string text, int size_px, Color color, bool bold) {
    Label& label = parent.add<Label>(std::move(text), size_px, color);
    label.bold = bold;
    return label;
}

Box MenuKit::_flat(Color fill, Color border, float width) {
    return Box().with_fill(fill).with_border(width, border);
}

void MenuKit::click() {
    Game::current().state<LastClick>().at = Input::of_current().pointer();
    GameInputSounds::click();
}

// `left` is a fraction of the width: 0.4 lets the dark of the left side fade out at 400 of 1000
// pixels.
void MenuKit::shade_stage(Painter& p, Vec2 size, float left) {
    const float w = size.x, h = size.y;
    const Color dark = black(0.8f), none = black(0);
    p.rect_gradient({0, 0, left * w, h}, dark, none, none, dark);
    p.rect_gradient({0, 0.55f * h, w, 0.45f * h}, none, none, black(0.86f), black(0.86f));
    p.rect_gradient({0, 0, w, 0.14f * h}, black(0.7f), black(0.7f), none, none);
}

void MenuKit::sounding(Button& button, std::function<void()> action, bool clicks) {
    button.clicked.connect(button, [action = std::move(action), clicks] {
        action();  // may take the button away
        // Goes through the current game and input, not through `button`, which the action may have
        // removed.
        Game::current().state<LastClick>().at = Input::of_current().pointer();
        if (clicks) GameInputSounds::click();
    });
    button.pointer_entered.connect(button, [&button] {
        // What comes to lie under a resting pointer, since its page changed, is silent.
        const bool moved = Input::of_current().pointer() != button.game().state<LastClick>().at;
        if (moved && !button.disabled()) GameInputSounds::hover();
    });
}

Button& MenuKit::pill(Control& parent, std::string text, bool lit, std::function<void()> action) const {
    ButtonStyle style(_fs(19));
    style.bold = true;
    // The edge is always 1 wide and only its opacity changes, so lit and unlit pills have equal
    // borders.
    auto box = [&](Color fill, float edge) { return _flat(fill, white(edge), 1).with_pad(_u(18), _u(6)); };
    style.normal = lit ? box(ACCENT, 0) : box({0.03f, 0.035f, 0.045f, 0.78f}, 0.14f);
    style.hover = lit ? style.normal : box({0.13f, 0.14f, 0.16f, 0.9f}, 0.5f);
    style.pressed = lit ? style.normal : box(ACCENT.with_alpha(0.45f), 0.5f);
    style.text = lit ? kInk : white(0.82f);
    style.text_hover = style.text_pressed = lit ? kInk : white(1);
    Button& pill = parent.add<Button>(std::move(text), style);
    pill.min_size.y = _u(40);
    sounding(pill, std::move(action));
    return pill;
}

// Every kind but Deed::goes gets a SureButton, so a double click can't set it off by accident.
Button& MenuKit::deed(Control& parent, std::string text, Color fill, Deed kind,
                      std::function<void()> action) const {
    ButtonStyle style(_fs(21));
    style.bold = true;
    auto box = [&](Color color) { return _flat(color).with_pad(_u(18), _u(6)); };
    // Chooses dark or white letters. Opaque white gets dark ones; pure red, with no green, gets
    // white ones.
    const bool bright = fill.a > 0.6f && fill.g > 0.45f;
    style.normal = box(fill);
    style.hover = box(fill.lightened(0.2f));
    style.pressed = box(fill.lightened(0.35f));
    style.text = style.text_hover = style.text_pressed = bright ? kInk : white(0.95f);
    Button& button = kind == Deed::goes ? parent.add<Button>(std::move(text), style)
                                        : parent.add<SureButton>(std::move(text), style);
    // A deed that collects makes no click sound here, but its place is still noted.
    sounding(button, std::move(action), kind != Deed::collects);
    return button;
}

Button& MenuKit::_icon_button(Control& parent, IconKind kind, std::string tooltip,
                              std::function<void()> action) const {
    ButtonStyle style;
    style.normal = _flat(white(0));
    style.hover = _flat(white(0.12f));
    style.pressed = _flat(ACCENT.with_alpha(0.5f));
    Button& button = parent.add<Button>("", style);
    button.min_size = Vec2(_u(38));
    button.tooltip = std::move(tooltip);
    // 28 units with 5 on each side fill the 38 of the button.
    button.add<MenuIcon>(kind).place(rect(5, 5, 28, 28));
    sounding(button, std::move(action));
    return button;
}

}  // namespace game
