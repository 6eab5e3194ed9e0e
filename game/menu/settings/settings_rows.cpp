// The rows of the settings screen, tab by tab.
#include <cmath>
#include <memory>
#include <utility>

#include "engine/base/printf_text.h"
#include "engine/scene/window.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/distribution/benchmark.h"
#include "game/menu/settings/settings_menu.h"
#include "game/menu/settings/settings_style.h"
#include "game/menu/settings/touch_layout_editor.h"

namespace game {

using namespace settings_style;

namespace {

// A row's ground; lit until the pointer really leaves it, not only for its control.
class RowCard : public Panel {
public:
    explicit RowCard(float k) : Panel(Box().with_fill(white(0.035f)).with_pad(12 * k, 0)) {}
    void hover_changed() override {
        style.with_fill(hovered() ? ACCENT.with_alpha(0.14f) : white(0.035f))
            .with_border(hovered() ? 1 : 0, ACCENT);
        repaint();
    }
};

}  // namespace

void SettingsMenu::explain(Control& control, const std::string& title, std::string_view help_key) {
    control.pointer_entered.connect(*this, [this, title, help_key] { _help(title, help_key); });
}

void SettingsMenu::_secao(Page& page, std::string title) {
    Label& label = page.rows->add<Label>(std::move(title), px(20), HEADING);
    label.bold = true;
    label.drop = 1;
    label.min_size.y = 38 * k_;
}

Row& SettingsMenu::_row(Page& page, std::string title, std::string_view help_key) {
    if (page.first_title.empty()) page.first_title = title, page.first_help = help_key;
    RowCard& card = page.rows->add<RowCard>(k_);
    Row& row = card.add<Row>(10 * k_);
    row.min_size.y = 46 * k_;
    Label& label = row.add<Label>(title, px(19), white(0.92f));
    label.grows_x = true;
    if (!help_key.empty()) explain(card, title, help_key);
    return row;
}

DropDown& SettingsMenu::_option(Page& page, std::string_view key, std::string title,
                                std::vector<std::string> choices, std::function<void(int)> own) {
    Row& row = _row(page, title, key);
    DropDown& choice = row.add<DropDown>(std::move(choices), control_style(px(18), k_));
    choice.min_size = {270 * k_, 38 * k_};
    choice.lie_y = Lie::center;
    choice.clips_text = true;
    choice.align = Align::left;
    explain(choice, title, key);
    choice.chose.connect(*this, [this, key, own = std::move(own)](int index) {
        own ? own(index) : GameSettings::set_value(key, index);
        _refresh();
    });
    settings_.push_back({.key = key, .choice = &choice});
    return choice;
}

void SettingsMenu::_check(Page& page, std::string_view key, std::string title) {
    Row& row = _row(page, title, key);
    Switch& toggle = row.add<Switch>();
    toggle.min_size = {54 * k_, 28 * k_};
    toggle.lie_y = Lie::center;
    explain(toggle, title, key);
    toggle.switched.connect(*this, [this, key](bool on) {
        GameSettings::set_value(key, on);
        _refresh();
    });
    settings_.push_back({.key = key, .toggle = &toggle});
}

void SettingsMenu::show_value(const Setting& setting, float value) {
    double shown = double(value) * double(setting.shown_times);
    bool whole = setting.format.find("%d") != std::string_view::npos;
    setting.value->set_text(whole ? printf_text(setting.format, int(std::lround(shown)))
                                  : printf_text(setting.format, shown));
}

void SettingsMenu::_slider(Page& page, std::string_view key, std::string title, float from, float to,
                           float step, std::string_view format, float shown_times) {
    Row& row = _row(page, title, key);
    Slider& slider = row.add<Slider>(from, to, step);
    slider.min_size = {200 * k_, 24 * k_};
    slider.lie_y = Lie::center;
    slider.fill = ACCENT;
    explain(slider, title, key);
    Label& value = row.add<Label>("", px(19));
    value.bold = true;
    value.align = Align::right;
    value.min_size.x = 60 * k_;

    Setting setting{
        .key = key, .slider = &slider, .value = &value, .format = format, .shown_times = shown_times};
    settings_.push_back(setting);
    auto exact = [step](float v) {
        return std::round(double(v) / double(step)) * std::round(double(step) * 1e6) / 1e6;
    };
    // It is heard and seen while dragged; the file is written once, when the drag ends.
    auto moved = std::make_shared<bool>(false);  // a click on the knob itself changes nothing
    slider.changed.connect(*this, [this, setting, exact, moved](float v) {
        *moved = true;
        dragged_ = [key = setting.key, value = exact(v)] { GameSettings::set_value(key, value); };
        show_value(setting, v);
        GameSettings::values()[setting.key] = exact(v);
        GameSettings::apply_all(setting.key);
    });
    slider.released.connect(*this, [this, key, exact, moved](float v) {
        if (!std::exchange(*moved, false)) return;
        dragged_ = {};
        GameSettings::set_value(key, exact(v));
        _refresh();
    });
}

void SettingsMenu::_bind_row(Page& page, std::string_view action, std::string title) {
    Row& row = _row(page, std::move(title), "bind");
    Button& button = row.add<Button>("", control_style(px(18), k_));
    button.min_size = {220 * k_, 38 * k_};
    button.lie_y = Lie::center;
    button.translated = false;
    button.clicked.connect(*this, [this, action] {
        capture_ = action;
        _refresh_binds();
    });
    binds_.push_back({action, &button});
}

void SettingsMenu::_build_pages() {
    video_page();
    graphics_page();
    mouse_page();
    keys_page();
    pad_page();
    sound_page();
    game_page();
    if (pages_.front().tab == "TOQUE") touch_page();
}

void SettingsMenu::video_page() {
    Page& p = page("VIDEO");
    if (!Machine::android) {
        _secao(p, "TELA");
        _option(p, "window_mode", "Modo de janela", {"Janela", "Tela cheia", "Tela cheia exclusiva"});
        std::vector<std::string> sizes;
        for (IVec2 size : GameSettings::RESOLUTIONS) sizes.push_back(printf_text("%d x %d", size.x, size.y));
        _option(p, "resolution", "Resolução (modo janela)", sizes);
        _check(p, "vsync", "VSync");
    }
    _secao(p, "DESEMPENHO");
    std::vector<std::string> limits;
    for (int limit : GameSettings::FPS_LIMITS) limits.push_back(limit ? std::to_string(limit) : "Ilimitado");
    _option(p, "max_fps", "Limite de FPS", limits);
    _slider(p, "render_scale", "Escala de renderização", 0.5f, 1.5f, 0.05f, "%d%%", 100);
    _option(p, "show_fps", "Mostrar FPS", {"Desligado", "Só FPS", "Métricas completas"});
}

void SettingsMenu::graphics_page() {
    Page& p = page("GRAFICOS");
    _secao(p, "GERAL");
    std::vector<std::string> names(std::begin(GameSettings::QUALITY_NAMES),
                                   std::end(GameSettings::QUALITY_NAMES));
    _option(p, "quality", "Qualidade geral", names, [](int index) {
        if (index != GameSettings::CUSTOM) GameSettings::apply_preset(index);
    });
    benchmark_row(p);
    _check(p, "auto_perf", "Ajuste automático de desempenho");
    _check(p, "dyn_res", "Resolução dinâmica");
    _secao(p, "SOMBRAS E LUZ");
    _option(p, "shadows", "Sombras", {"Desligadas", "Baixas", "Médias", "Altas"});
    _check(p, "ssao", "Oclusão ambiente (SSAO)");
    _check(p, "gi", "Iluminação global");
    _check(p, "ssr", "Reflexos");
    _check(p, "vol_fog", "Névoa volumétrica");
    _secao(p, "DETALHES");
    _option(p, "antialiasing", "Anti-aliasing", {"Nenhum", "FXAA", "MSAA 2x", "MSAA 4x", "TAA"});
    _slider(p, "view_distance", "Distância de visão", 150, 800, 50, "%dm");
    _option(p, "grass", "Grama 3D", {"Desligada", "Pouca", "Média", "Muita"});
    _check(p, "low_textures", "Texturas leves");
    _secao(p, "EFEITOS E IMAGEM");
    _check(p, "glow", "Brilho (bloom)");
    _check(p, "post_fx", "Filtro de lente");
    _option(p, "map_sharpen", "Nitidez do mapa", {"Desligada", "Suave", "Média", "Forte"});
    _check(p, "gun_sharpen", "Nitidez da arma na mão");
    _check(p, "color_grade", "Cor de cinema por clima");
}

void SettingsMenu::benchmark_row(Page& p) {
    Button& measure = _row(p, "Medir meu PC", "benchmark")
                          .add<Button>("Medir e escolher gráficos", control_style(px(18), k_));
    measure.min_size = {270 * k_, 38 * k_};
    measure.lie_y = Lie::center;
    explain(measure, "Medir meu PC", "benchmark");
    measure.clicked.connect(*this, [this, button = Ref<Button>(&measure)] {
        button->set_disabled(true);
        button->set_text("Medindo... (3 s)");
        Benchmark& benchmark = add<Benchmark>();
        benchmark.done.connect(*this, [this, button](int preset, const std::string& result) {
            GameSettings::apply_preset(preset);
            _refresh();
            if (!button) return;
            button->set_disabled(false);
            button->set_text(printf_text("Escolhido: %s", std::string(GameSettings::QUALITY_NAMES[preset])));
            button->tooltip = result;
        });
    });
}

void SettingsMenu::mouse_page() {
    Page& p = page("CONTROLES");
    _secao(p, "MOUSE");
    _slider(p, "mouse_sensitivity", "Sensibilidade do mouse", 0.1f, 3, 0.05f, "%.2f");
    _slider(p, "ads_sensitivity", "Sensibilidade mirando", 0.3f, 1.5f, 0.05f, "%.2f");
    _check(p, "invert_y", "Inverter eixo Y");
    _secao(p, "CÂMERA");
    _slider(p, "fov", "Campo de visão (FOV)", 70, 110, 1, "%d");
}

void SettingsMenu::keys_page() {
    Page& p = page("TECLAS");
    Label& note = pages_area_->add<Label>(std::string(BIND_NOTE), px(17), white(0.65f));
    note.place({0, 0}, {0, 0}, {1, 0}, {0, 30 * k_});
    note_ = &note;
    p.above = &note;
    p.area->place({0, 0}, {0, 35 * k_}, {1, 0}, {1, 0});
    for (const ActionDef& action : GameInputSounds::ACTION_NAMES)
        _bind_row(p, action.id, std::string(action.label));
    Button& reset = p.rows->add<Button>("Restaurar as teclas do jogo", control_style(px(18), k_));
    reset.min_size = {320 * k_, 44 * k_};
    reset.lie_x = Lie::begin;
    reset.clicked.connect(*this, [this] {
        GameInputSounds::reset_binds();
        _refresh_binds();
    });
}

void SettingsMenu::pad_page() {
    static constexpr std::pair<std::string_view, std::string_view> BUTTONS[] = {
        {"Andar", "Direcional esquerdo"},
        {"Olhar", "Direcional direito"},
        {"Atirar / Mirar", "RT / LT"},
        {"Pular", "A"},
        {"Agachar", "B"},
        {"Recarregar", "X"},
        {"Trocar arma", "Y"},
        {"Granada", "LB"},
        {"Usar / pegar", "RB"},
        {"Correr", "Apertar o direcional esquerdo"},
        {"Faca", "Apertar o direcional direito"},
        {"Mapa", "Seta para cima"},
        {"Colete", "Seta para baixo"},
        {"Curar", "Seta para a esquerda"},
        {"Mochila", "Seta para a direita"},
        {"Loja", "View"},
        {"Pausa", "Start"},
        {"Nos menus", "Esquerdo move o ponteiro, A clica, B volta"}};
    Page& p = page("CONTROLE");
    _secao(p, "AJUSTES");
    _slider(p, "pad_sensitivity", "Sensibilidade", 0.2f, 3, 0.05f, "%.2f");
    _slider(p, "pad_ads_sensitivity", "Sensibilidade mirando", 0.2f, 1.5f, 0.05f, "%.2f");
    _check(p, "pad_invert_y", "Inverter eixo Y");
    _check(p, "pad_vibration", "Vibração");
    _check(p, "pad_assist", "Assistência de mira");
    _secao(p, "BOTÕES");
    for (const auto& [title, button] : BUTTONS)
        _row(p, std::string(title), "botoes").add<Label>(std::string(button), px(17), white(0.75f));
    std::string pad = Input::of_current().pad_name();
    Label& line = p.rows->add<Label>(
        pad.empty() ? "Nenhum controle conectado agora." : printf_text("Controle conectado: %s", pad), px(16),
        white(0.55f));
    line.min_size.y = 34 * k_;
}

void SettingsMenu::sound_page() {
    Page& p = page("AUDIO");
    _secao(p, "VOLUME");
    _slider(p, "master_volume", "Volume geral", 0, 1, 0.05f, "%d%%", 100);
    _slider(p, "music_volume", "Música", 0, 1, 0.05f, "%d%%", 100);
}

void SettingsMenu::game_page() {
    Page& p = page("JOGO");
    _secao(p, "INTERFACE E CONTEÚDO");
    _check(p, "hud_clean", "HUD limpo");
    _check(p, "blood", "Sangue");
}

void SettingsMenu::touch_page() {
    constexpr std::string_view kTitle = "Posição e tamanho dos botões", kHelp = "touch_layout";
    Page& p = page("TOQUE");
    _secao(p, "BOTÕES NA TELA");
    Button& edit =
        _row(p, std::string(kTitle), kHelp).add<Button>("Editar botões da tela", control_style(px(18), k_));
    edit.min_size = {270 * k_, 38 * k_};
    edit.lie_y = Lie::center;
    explain(edit, std::string(kTitle), kHelp);
    edit.clicked.connect(*this, [this] {
        GameInputSounds::click();
        parent()->add<TouchLayoutEditor>();  // beside it: a change of the window builds this screen anew
    });
    _secao(p, "MIRA");
    _slider(p, "touch_sensitivity", "Sensibilidade do toque", 0.3f, 3, 0.05f, "%.2f");
    _check(p, "auto_fire", "Tiro automático (mirando)");
}

}  // namespace game
