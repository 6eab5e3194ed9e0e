/*
 * Builds menu parts from engine controls, with the current Controls' menu scale worked into
 * lengths and fonts at the time of building. New controls go under the caller's parent and come
 * back as references. Larger parts are put together from smaller ones: question() takes its frame
 * from panel(), its text from label() and its answers from button(), then enlarges the answers for
 * fingers.
 */
#include "game/core/ui.h"

#include "engine/ui/shades.h"
#include "engine/ui/sparks.h"
#include "game/core/input_setup.h"
#include "game/shared/touch.h"

namespace game {
namespace {

float scaled(float size) { return std::round(size * Controls::of_current().menu_scale()); }

ButtonStyle button_style(int size) {
    ButtonStyle style(Controls::of_current().font_size(static_cast<float>(size)));
    style.normal = UI::cut_box(white(0.06f), white(0.1f));
    style.hover = UI::cut_box(UI::BRASA.with_alpha(0.3f), UI::BRASA);
    style.pressed = UI::cut_box(UI::BRASA.with_alpha(0.5f), UI::BRASA);
    style.disabled = UI::cut_box(white(0.02f), white(0), 8, 0);
    return style;
}

}  // namespace

float UI::alone() {
    constexpr float kWidth = 1400;  // of the 1920 pixels of a page
    const Controls& ui = Controls::of_current();
    // The tighter side decides: a window of 1050 x 1080 gives 0.75, where only the width is short.
    // Dividing by menu_scale() makes the result a factor on top of that scale, and touch adds 30
    // percent.
    return std::min(ui.window.x / kWidth, ui.window.y / 1080) / ui.menu_scale() * (touch_wanted() ? 1.3f : 1);
}

bool UI::on_phone() {
    const Vec2 window = Controls::of_current().window;
    // 1920 x 1080 has a ratio of 1.78 and passes; 1024 x 768 with 1.33 does not, even with touch.
    return touch_wanted() && window.x > 1.7f * window.y;
}

float UI::in_hand() { return Controls::of_current().menu_scale() * (on_phone() ? 1.35f : 1); }

Box UI::cut_box(Color fill, Color border, float cut, float border_width) {
    Box box;
    box.with_fill(fill).with_border(border_width, border).with_pad(scaled(6), scaled(6));
    box.radius = {0, scaled(cut), 0, scaled(cut)};
    box.cut_corners = true;
    return box;
}

Column& UI::panel(Control& parent, float min_width) {
    Center& center = parent.add<Center>();
    center.fill_parent();
    Box box = cut_box(GRAFITE, BRASA.with_alpha(0.4f), 16);
    box.with_pad(scaled(26), scaled(26));
    box.shadow = {0, 0, 0, 0.4f};
    box.shadow_size = scaled(12);
    // The nesting is Center, Panel, Column; question() climbs these two levels from the returned
    // column to hand out the whole, so a further layer here would break it.
    Column& rows = center.add<Panel>(box).add<Column>(scaled(10));
    rows.min_size.x = scaled(min_width);
    return rows;
}

Label& UI::label(Control& parent, std::string text, int size, Color color) {
    int pixels = Controls::of_current().font_size(static_cast<float>(size));
    Label& label = parent.add<Label>(std::move(text), pixels, color);
    label.align = Align::center;
    return label;
}

Button& UI::button(Control& parent, std::string text, std::function<void()> action, int size) {
    Button& button = parent.add<Button>(std::move(text), button_style(size));
    button.min_size.y = scaled(on_phone() ? 72 : 44);
    button.relayout();
    // The sound is a static call: after action() nothing of the button or the capture may be
    // touched.
    button.clicked.connect(button, [action = std::move(action)] {
        action();  // may take the button away
        GameInputSounds::click();
    });
    button.pointer_entered.connect(button, [&button] {
        if (!button.disabled()) GameInputSounds::hover();
    });
    return button;
}

Control& UI::backdrop(Control& parent, float opacity) {
    Panel& back = parent.add<Panel>(Box().with_fill({0, 0, 0, opacity}));
    back.pointer = Pointer::ignored;
    back.fill_parent();
    return back;
}

Control& UI::question(Control& parent, std::string text, std::function<void()> yes,
                      std::function<void()> no) {
    Column& rows = panel(parent, 760);
    rows.gap = scaled(40);
    label(rows, std::move(text), 40).bold = true;
    Grid& answers = rows.add<Grid>(2, Vec2(scaled(40)));
    answers.grows_x = true;
    auto answer = [&](std::string word, std::function<void()> action) {
        // alone() adapts the letters to the window: a factor of 1.3 turns 20 into 26. The height
        // of FINGER then replaces the 72 or 44 that button() has set.
        Button& it = button(answers, std::move(word), std::move(action), int(std::round(20 * alone())));
        it.min_size.y = scaled(FINGER);
        it.grows_x = true;
    };
    answer("Sim", std::move(yes));  // not where a finger is that touches twice
    answer("Nao", std::move(no));
    return dynamic_cast<Control&>(*rows.parent()->parent());
}

Control& UI::plaxens_overlay(Control& parent) {
    class Overlay : public Control {
        void animate(float dt) override { clock_ += dt, repaint(); }
        void paint(Painter& p) override {
            // Lengths follow the control's height in units of 900. The strip is 2200 / 1600 of the
            // width, so sparks also rise beyond both sides, and it starts at 920, just below the
            // lower edge.
            const float scale = size().y / 900, half_width = size().x * 1100 / 1600;
            Sparks sparks;
            sparks.from = {size().x / 2 - half_width, 920 * scale, 2 * half_width, 20 * scale};
            sparks.direction = normalise(Vec2(0.15f, -1));
            sparks.spread = radians(18);
            sparks.gravity = Vec2(6, -6) * scale;
            sparks.slowest = 22 * scale, sparks.fastest = 70 * scale;
            sparks.smallest = 1 * scale, sparks.largest = 3.2f * scale;
            sparks.halo = true;
            sparks.colors = {{0, {1, 0.55f, 0.15f, 0}},
                             {0.15f, {1, 0.55f, 0.15f, 0.85f}},
                             {0.7f, {1, 0.3f, 0.08f, 0.5f}},
                             {1, {0.4f, 0.4f, 0.4f, 0}}};
            // The settings are built anew for each picture; only clock_ carries over, so the
            // sparks' positions follow from the time.
            sparks.paint(p, clock_);
        }
        float clock_ = 0;  // [s]
    };
    Overlay& shown = parent.add<Overlay>();
    shown.pointer = Pointer::ignored;
    shown.fill_parent();
    return shown;
}

}  // namespace game
