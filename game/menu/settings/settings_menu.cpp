/*
 * Builds the settings screen and keeps its controls in step with the stored settings. enter()
 * opens it and calls _monta(), which throws away the old controls, builds tabs, help and pages,
 * loads the values and shows the current tab; a change of the window's size takes the same path
 * again. _refresh() copies from GameSettings into the controls. While capture_ names an action,
 * early_input() takes the next press for it, before the other controls get a chance to use it.
 */
#include "game/menu/settings/settings_menu.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/core/ui.h"
#include "game/menu/settings/settings_help.h"
#include "game/menu/settings/settings_style.h"
#include "game/shared/touch.h"

namespace game {

using namespace settings_style;

namespace {

struct TabName {
    std::string_view tab, label;
};
// The first name is the id by which pages are found, the second is what the player reads. They can
// differ: the tab "CONTROLES" is shown as "MOUSE". An id that isn't listed here gets an empty
// label.
constexpr TabName NOMES_ABAS[] = {{"VIDEO", "VÍDEO"},   {"GRAFICOS", "GRÁFICOS"}, {"CONTROLES", "MOUSE"},
                                  {"TECLAS", "TECLAS"}, {"CONTROLE", "CONTROLE"}, {"AUDIO", "ÁUDIO"},
                                  {"JOGO", "JOGO"},     {"TOQUE", "CELULAR"}};

std::string tab_label(std::string_view tab) {
    for (const TabName& it : NOMES_ABAS)
        if (it.tab == tab) return std::string(it.label);
    return {};
}

// Sets the whole look for both states, because _show() calls it for each tab and the one that was
// current before must lose its highlight.
void style_tab(Button& button, bool current, float k) {
    Color fill = current ? ACCENT : white(0.04f);
    button.style.normal = Box().with_fill(fill).with_pad(10 * k, 4 * k);
    button.style.hover = button.style.pressed =
        Box().with_fill(current ? ACCENT : white(0.12f)).with_pad(10 * k, 4 * k);
    button.style.text = button.style.text_hover = button.style.text_pressed =
        current ? Color{0.1f, 0.05f, 0.01f, 1} : white(0.75f);
    button.repaint();
}

}  // namespace

std::vector<std::string_view> SettingsMenu::_categorias() {
    std::vector<std::string_view> tabs;
    // The touch tab comes first, and only where touch is wanted; the order of this list is the
    // order of the buttons.
    if (touch_wanted()) tabs.push_back("TOQUE");
    tabs.insert(tabs.end(), std::begin(CATEGORIES), std::end(CATEGORIES));
    return tabs;
}

void SettingsMenu::enter() {
    // A count and not a flag, so each enter() must be matched by the subtraction in leave().
    ++Graphics::of_current().covered;
    // Without this a paused game would also stop the screen that is open above it.
    set_runs_when_paused(true);
    screen_.open();
    fill_parent();
    _monta();
    resized.connect(*this, [this] {
        // Sizes are multiplied by the scale while building, so a new window size needs a full
        // rebuild. Differences of up to half a unit are ignored.
        if (glm::distance(ui()->window, built_for_) > 0.5f) _monta();
    });
}

void SettingsMenu::leave() { --Graphics::of_current().covered; }

// Can run many times in the life of the screen. aba_ is kept, so the player stays on the same tab
// after a rebuild, but a key that was awaited is given up.
void SettingsMenu::_monta() {
    built_for_ = ui()->window;
    k_ = UI::in_hand();
    const float k = k_;
    while (!children().empty()) children().back()->free_now();
    // The entries point at controls that were freed just now, so they must go before anything new
    // is added.
    pages_.clear();
    settings_.clear();
    binds_.clear();
    capture_ = {};
    dragged_ = {};
    // With no time left, the next frame() fills in the new memory label at once.
    memory_left_ = 0;

    add<Panel>(Box().with_fill(BG)).fill_parent();
    ButtonStyle back_style = control_style(px(26), k);
    back_style.bold = true;
    Button& back = add<Button>("<", back_style);
    back.place({40 * k, 30 * k, 48 * k, 48 * k});
    back.tooltip = "Voltar";
    back.clicked.connect(*this, [this] { _close(); });
    Label& title = add<Label>("CONFIGURAÇÕES", px(42));
    title.bold = true;
    title.place({104 * k, 26 * k, 800 * k, 56 * k});

    Control& area = add<Control>();
    area.pointer = Pointer::ignored;
    // Each pair is a share of the parent and an offset. The right edge ends 660 units before the
    // window's, which leaves a gap of 20 to the help panel that begins at 640.
    area.place({0, 240 * k}, {0, 108 * k}, {1, -(640 + 20) * k}, {1, -36 * k});
    pages_area_ = &area;
    // The order counts: add_tabs() puts its scroll areas into pages_area_, and _show() at the end
    // needs the finished pages and the help column.
    add_tabs(k);
    add_help_panel(k);
    _build_pages();
    _refresh();
    _show(aba_);
}

void SettingsMenu::add_tabs(float k) {
    Column& tabs = add<Column>(6 * k);
    tabs.place({40 * k, 108 * k, 180 * k, 0});
    for (std::string_view tab : _categorias()) {
        ButtonStyle style(px(20));
        style.bold = true;
        Button& button = tabs.add<Button>("  " + tab_label(tab), style);
        button.align = Align::left;
        button.min_size = {180 * k, 48 * k};
        button.clicked.connect(*this, [this, tab] {
            GameInputSounds::click();
            _show(tab);
        });
        button.pointer_entered.connect(*this, [] { GameInputSounds::hover(); });

        ScrollArea& scroll = pages_area_->add<ScrollArea>();
        scroll.fill_parent();
        Column& rows = scroll.add<Column>(5 * k);
        // Page and button are stored together under the tab's id, so that _show() can switch both
        // in one pass.
        pages_.push_back({tab, &scroll, &rows, &button, {}, {}});
    }
}

void SettingsMenu::add_help_panel(float k) {
    Panel& panel = add<Panel>(Box().with_fill(white(0.035f)));
    panel.place({1, -640 * k}, {0, 108 * k}, {1, -40 * k}, {1, -36 * k});
    Control& inside = panel.add<Control>();
    inside.pointer = Pointer::ignored;
    Column& column = inside.add<Column>(12 * k);
    column.place({0, 24 * k}, {0, 18 * k}, {1, -24 * k}, {1, -62 * k});
    help_ = &column;
    Panel& divider = inside.add<Panel>(Box().with_fill(white(0.12f)));
    // Top and bottom hang on the same share of the height, one unit apart, so the line stays 1
    // thick at whatever scale.
    divider.place({0, 0}, {1, -58 * k}, {1, 0}, {1, -58 * k + 1});
    Label& memory = inside.add<Label>("", px(16), white(0.65f));
    memory.place({0, 24 * k}, {1, -44 * k}, {1, -24 * k}, {1, -16 * k});
    memory_ = &memory;
}

SettingsMenu::Page& SettingsMenu::page(std::string_view tab) {
    // The result is used without a test for the end of the list, so the tab must be one for which
    // add_tabs() made a page.
    return *std::ranges::find(pages_, tab, &Page::tab);
}

void SettingsMenu::_show(std::string_view tab) {
    aba_ = tab;
    for (Page& it : pages_) {
        bool current = it.tab == tab;
        it.area->set_visible(current);
        if (it.above) it.above->set_visible(current);
        style_tab(*it.button, current, k_);
    }
    Page& it = page(tab);
    ScrollArea* area = it.area;
    // The new page starts invisible and fades in over 0.14 s; the pages that were hidden need no
    // fade.
    area->set_opacity(0);
    Tween(*area).run(0.14f, Curve::linear, [area](float t) { area->set_opacity(t); });
    // A page that has no first title leaves the help text of the former tab standing.
    if (!it.first_title.empty()) _help(it.first_title, it.first_help);
}

void SettingsMenu::_help(std::string_view title, std::string_view help_key) {
    static constexpr std::string_view WEIGHTS[] = {"", "Baixo", "Médio", "Alto"};
    static constexpr Color WEIGHT_COLORS[] = {{}, VERDE, {1, 0.82f, 0.4f, 1}, {1, 0.5f, 0.42f, 1}};
    Column& column = *help_;
    while (!column.children().empty()) column.children().back()->free_now();
    // For a key without an entry an empty one is used: the title still appears, with no values,
    // weights or note below it.
    const HelpEntry* found = DETALHES.find(help_key);
    const HelpEntry entry = found ? *found : HelpEntry{};

    auto paragraph = [&](std::vector<Paragraph::Run> runs) { column.add<Paragraph>(std::move(runs)); };
    paragraph({{to_upper(ui()->translated(title)), px(36), {}, true}});
    paragraph({{std::string(entry.d), px(20), white(0.88f)}});
    for (const auto& [name, meaning] : entry.v)
        paragraph({{std::string(name) + ":", px(19), HEADING, true},
                   {" " + std::string(meaning), px(19), white(0.88f)}});
    // The processor's weight decides for all three: an entry that wants its weights shown must
    // give this one something other than none.
    if (entry.i[0] != Weight::none) {
        Label& heading = column.add<Label>("PESO ESTIMADO", px(15), white(0.55f));
        heading.bold = true;
        Row& chips = column.add<Row>(8 * k_);
        for (size_t i = 0; i < 3; ++i) {
            static constexpr std::string_view NAMES[] = {"CPU", "PLACA", "MEMÓRIA"};
            // The weight is the index into both tables, so their order has to follow the enum:
            // medio is 2, which gives "Médio" and yellow.
            Color color = WEIGHT_COLORS[size_t(entry.i[i])];
            Panel& chip = chips.add<Panel>(Box()
                                               .with_fill({0, 0, 0, 0.4f})
                                               .with_border(1, color.with_alpha(0.5f))
                                               .with_pad(12 * k_, 6 * k_));
            Label& text = chip.add<Label>(
                std::string(NAMES[i]) + ": " + to_upper(WEIGHTS[size_t(entry.i[i])]), px(16), color);
            text.bold = true;
        }
    }
    if (!entry.n.empty()) paragraph({{"Observação: " + std::string(entry.n), px(18), white(0.62f)}});
}

void SettingsMenu::_refresh() {
    for (Setting& it : settings_) {
        const Value& value = GameSettings::v(it.key);
        // A setting fills in whichever of its controls exist; the pointers to the others are null.
        if (it.choice) it.choice->choose(int(value.whole()));
        if (it.toggle) it.toggle->set_on(value.flag());
        if (!it.slider) continue;
        it.slider->set_value(float(value.real()));
        show_value(it, float(value.real()));
    }
    for (Setting& it : settings_)
        if (it.key == "resolution") it.choice->set_disabled(GameSettings::v("window_mode").whole() != 0);
    _refresh_binds();
}

void SettingsMenu::_refresh_binds() {
    for (BindButton& it : binds_) {
        std::string names;
        // Several bindings of one action are joined, as in "W / Up"; an action without one shows
        // an empty button.
        for (const Binding& bind : GameInputSounds::binds_of(it.action))
            names += (names.empty() ? "" : " / ") + GameInputSounds::bind_name(bind);
        bool awaited = it.action == capture_;
        it.button->set_text(awaited ? "Aperte..." : names);
        it.button->style.text = it.button->style.text_hover = awaited ? ACCENT : white(0.92f);
        it.button->repaint();
    }
}

bool SettingsMenu::early_input(const InputEvent& event) {
    if (capture_.empty()) return false;
    bool key = event.kind == InputEvent::Kind::key, button = event.kind == InputEvent::Kind::mouse_button;
    if (!key && !button) return false;
    // Releases and repeats of keys are swallowed, while a mouse release is passed on to the
    // controls.
    if (!event.pressed || event.repeat) return key;  // the release of the press that chose the action
    // Escape ends the wait, so it can't itself be assigned here.
    if (event.is_key(key::escape)) return back();
    Binding bind{key ? Binding::Kind::key : Binding::Kind::mouse, event.code, 1};
    std::string_view other = GameInputSounds::set_bind(capture_, bind);
    if (note_) {
        // An empty answer restores the usual note; otherwise the answer names the other action
        // that the key belongs to, and the note becomes a warning.
        note_->set_text(other.empty() ? std::string(BIND_NOTE)
                                      : printf_text("Atenção: essa tecla também está em \"%s\".",
                                                    ui()->translated(other)));
        note_->set_color(other.empty() ? white(0.65f) : Color{1, 0.7f, 0.3f, 1});
    }
    // capture_ is still set here, so back() ends the wait and refreshes the buttons instead of
    // closing the screen.
    return back();
}

// The key that is awaited is given up first.
bool SettingsMenu::back() {
    if (capture_.empty()) {
        _close();
    } else {
        capture_ = {};
        _refresh_binds();
    }
    return true;
}

bool SettingsMenu::leftover_input(const InputEvent& event) { return Screens::current().escape(event); }

void SettingsMenu::_close() {
    // A second request to close, after free() but before the object is gone, must not play the
    // sound or report closed() again.
    if (freed()) return;
    // dragged_ is emptied before its function is called, so a drag that is still open is finished
    // exactly once.
    if (dragged_) std::exchange(dragged_, {})();
    GameInputSounds::click();
    screen_.close();
    // Listeners are told while this object still exists; free() therefore comes last.
    closed();
    free();
}

void SettingsMenu::frame(float dt) {
    memory_left_ -= dt;
    // The label is written about once a second, not in each frame.
    if (memory_left_ > 0 || !memory_) return;
    memory_left_ = 1;
    const FrameStats& stats = game().state<Graphics>().stats;
    // Bytes are divided by 1024 * 1024 and cut to whole numbers: 536870912 shows as 512 MB.
    memory_->set_text(
        printf_text("MEMÓRIA DE VÍDEO USADA PELO JOGO AGORA: %d MB", int(stats.card_bytes() / 1048576)));
}

}  // namespace game
