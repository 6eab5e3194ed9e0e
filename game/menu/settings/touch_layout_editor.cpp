#include "game/menu/settings/touch_layout_editor.h"

#include <algorithm>
#include <ranges>

#include "engine/base/printf_text.h"
#include "engine/ui/shades.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"

namespace game {

void TouchLayoutEditor::enter() {
    set_runs_when_paused(true);
    fill_parent();
    screen_.open();
    changes_ = GameSettings::v("touch_layout").record();

    bar_ = &add<Row>(12);
    auto button = [&](std::string text, std::function<void()> action) {
        bar_->add<Button>(std::move(text)).clicked.connect(*this, [action = std::move(action)] {
            GameInputSounds::click();
            action();
        });
    };
    button("MENOR", [this] { resize(1 / STEP); });
    button("MAIOR", [this] { resize(STEP); });
    button("PADRÃO", [this] {
        changes_.clear();
        selected_ = {};
        tell();
    });
    button("CANCELAR", [this] { close(); });
    button("SALVAR", [this] {
        GameSettings::set_value("touch_layout", changes_);
        close();
    });
    info_ = &add<Label>();
    info_->align = Align::center;
    info_->translated = false;
    resized.connect(*this, [this] { arrange(); });
    arrange();
    tell();
}

void TouchLayoutEditor::arrange() {
    for (Control* it : bar_->controls()) {
        auto& button = dynamic_cast<Button&>(*it);
        button.style = ButtonStyle(std::max(int(3.2f * u()), 11));
        button.min_size = {16 * u(), 8 * u()};
    }
    bar_->along = Lie::center;
    bar_->place({0, 0}, {0.3f, 0}, {1, 0}, {0.3f, 8 * u()});
    bar_->relayout();
    info_->size_px = std::max(int(3 * u()), 11);
    info_->place({0, 0}, {0.22f, 0}, {1, 0}, {0.22f, 6 * u()});
    info_->relayout();
}

void TouchLayoutEditor::tell() {
    const std::vector<TouchButton> all = buttons();
    const auto chosen = std::ranges::find(all, selected_, &TouchButton::id);
    if (chosen == all.end()) {
        info_->set_text(
            "Arraste um botão para mudar de lugar. Toque nele e use MENOR / MAIOR para o tamanho.");
    } else {
        const std::string_view name = !chosen->label.empty() ? chosen->label
                                      : selected_ == "fire"  ? "TIRO"
                                                             : "TIRO (ESQUERDA)";
        info_->set_text(
            printf_text("%s  -  tamanho %d%%", name, round_i(double(change_of(selected_).size) * 100)));
    }
    repaint();
}

void TouchLayoutEditor::close() {
    if (freed()) return;
    screen_.close();
    closed();
    free();
}

// --- buttons -----------------------------------------------------------------------------------------------

std::vector<TouchButton> TouchLayoutEditor::buttons() const {
    return changed(default_layout(size(), true), size(), changes_);
}

TouchLayout::Change TouchLayoutEditor::change_of(std::string_view id) const {
    Change change;
    if (read(changes_.find(id), change)) return change;
    const std::vector<TouchButton> all = default_layout(size(), true);
    const auto own = std::ranges::find(all, id, &TouchButton::id);
    return own == all.end() ? change : Change{own->center / size(), 1};
}

void TouchLayoutEditor::resize(float factor) {
    if (selected_.empty()) return;
    Change change = change_of(selected_);
    change.size = std::clamp(change.size * factor, SMALLEST, LARGEST);
    store(selected_, change);
    tell();
}

bool TouchLayoutEditor::pointer_event(const InputEvent& event, Vec2 at) {
    if (event.is_button(mouse::left)) {
        drags_ = false;
        if (event.pressed) {
            selected_ = {};
            const std::vector<TouchButton> all = buttons();
            for (size_t i = all.size(); i-- > 0;) {  // the one on top
                const TouchButton& it = all[i];
                if (!it.meets(at)) continue;
                selected_ = it.id;
                drags_ = true;
                grip_ = at - it.center;
                store(it.id, change_of(it.id));
                break;
            }
        }
        tell();
        return true;
    }
    if (event.kind == InputEvent::Kind::mouse_motion && drags_) {
        Change change = change_of(selected_);
        change.place = glm::clamp((at - grip_) / size(), Vec2(0), Vec2(1));
        store(selected_, change);
        repaint();
        return true;
    }
    return false;
}

bool TouchLayoutEditor::leftover_input(const InputEvent& event) { return Screens::current().escape(event); }

// --- what is seen ------------------------------------------------------------------------------------------

void TouchLayoutEditor::paint(Painter& p) {
    const float h = size().y;
    p.rect({0, 0, size().x, h}, {0.03f, 0.04f, 0.05f, 0.92f});
    p.rect(stick_area(size()), white(0.04f));
    p.text({2 * u(), h - 3 * u()}, "JOYSTICK (onde o dedo encostar)", std::max(int(2.6f * u()), 1),
           white(0.4f));
    p.rect_outline({2.2f * u(), 2.2f * u(), 20 * u(), 20 * u()}, PLAXEN.with_alpha(0.6f), 2);  // the map
    for (TouchButton it : buttons()) {
        if (it.label.empty()) it.label = "TIRO";
        it.draw(
            p, u(),
            it.id == selected_ ? TouchButton::Look{0.35f, 1, 3, PLAXEN} : TouchButton::Look{0.16f, 0.5f, 2});
    }
}

}  // namespace game
