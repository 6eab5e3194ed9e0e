#include "game/hud/pause_menu.h"

#include "game/core/ui.h"
#include "game/hud/end_screen.h"
#include "game/menu/settings/settings_menu.h"
#include "game/shared/matches.h"
#include "game/shared/mode.h"
#include "game/shared/network.h"
#include "game/shared/touch.h"

namespace game {

constexpr std::string_view GOES_ON = "Online o jogo continua rolando (os outros estao jogando).";

void PauseMenu::enter() {
    MatchMenu::make_current();
    set_runs_when_paused(true);
    fill_parent();
    build();
    set_visible(false);
    resized.connect(*this, [this] {
        if (glm::distance(ui()->window, built_for_) < 0.5f) return;
        build();
        show_view();
    });
}

void PauseMenu::build() {
    built_for_ = ui()->window;
    while (!children().empty()) children().back()->free_now();
    const float k = ui()->menu_scale(), grown = UI::alone();
    auto px = [grown](float size) { return int(std::round(size * grown)); };
    const bool online = Network::current().is_online();

    add<Panel>(Box().with_fill({0, 0, 0, 0.6f})).fill_parent();
    banner_ = &add<EndScreen>();
    banner_->fill_parent();

    Column& rows = UI::panel(*this);
    panel_ = dynamic_cast<Control*>(rows.parent());
    top_ = 0;
    title_label_ = &UI::label(rows, "PAUSA", px(40));
    title_label_->bold = true;
    subtitle_ = &UI::label(rows, "", px(18), {1, 1, 1, 0.8f});
    subtitle_->wraps = true;
    play_again_ = &button(
        rows, "JOGAR NOVAMENTE", [this] { restart(); }, 24);
    resume_ = &button(rows, "Continuar", [this] { resume(); });
    watch_ = &button(rows, "Assistir à partida", [this] { watch(); });
    rematch_ = &button(rows, "", [] { Network::current().rematch(); });
    next_note_ = &UI::label(rows, "", px(16), {1, 0.8f, 0.4f, 1});
    next_note_->wraps = true;
    next_note_->min_size.x = subtitle_->min_size.x = 620 * k * grown;  // the level and its points in a line
    Grid& others = rows.add<Grid>(touch_wanted() ? 2 : 1, Vec2(touch_wanted() ? 24 : 10) * k);
    others.grows_x = true;
    button(others, "Configuracoes", [this] { open_settings(); });
    if (!online)
        button(others, "Reiniciar partida", [this] { ask("Reiniciar a partida?", &PauseMenu::restart); });
    button(others, online ? "Sair da partida" : "Menu principal",
           [this] { ask("Sair da partida?", &PauseMenu::leave_match); });
    button(others, "Sair do jogo", [this] { ask("Fechar o jogo?", &PauseMenu::quit); });
    show_view();
}

Button& PauseMenu::button(Control& on, std::string text, std::function<void()> action, int size) {
    const float grown = UI::alone();
    Button& it = UI::button(on, std::move(text), std::move(action), int(std::round(float(size) * grown)));
    it.min_size.y = (touch_wanted() ? UI::FINGER : 44 * grown) * ui()->menu_scale();
    it.grows_x = true;
    return it;
}

void PauseMenu::ask(std::string question, void (PauseMenu::*yes)()) {
    if (!touch_wanted()) return (this->*yes)();
    take_back();
    question_ = &UI::question(
        *this, std::move(question), [this, yes] { (this->*yes)(); }, [this] { take_back(); });
    panel_->set_visible(false);
}

void PauseMenu::take_back() {
    if (question_) question_->free();
    question_ = nullptr;
    panel_->set_visible(true);
}

void PauseMenu::show_view() {
    take_back();
    const bool offline = !Network::current().is_online();
    banner_->set_visible(at_end_);
    title_label_->set_visible(!at_end_);
    subtitle_->set_text(subtitle_text_);
    subtitle_->set_visible(!subtitle_text_.empty());
    play_again_->set_visible(at_end_ && offline);
    resume_->set_visible(!at_end_);
    watch_->set_visible(at_end_ && bool(spectate_cb));
    if (at_end_)
        banner_->setup(title_, title_.starts_with("VITORIA") || title_.starts_with("VENCEU") ||
                                   title_.starts_with("CAMPE"));
    frame(0);
}

// The panel stands in the middle, but never over the banner.
void PauseMenu::make_room() {
    constexpr float kBanner = 0.19f;  // of the window's height
    const float high = ui()->window.y, left = high - panel_->wanted_size().y;
    const float top = at_end_ ? std::max(2 * kBanner * high - left, 0.0f) : 0;
    if (std::exchange(top_, top) == top) return;
    dynamic_cast<Control&>(*panel_->parent()).place({0, 0}, {0, top}, {1, 0}, {1, 0});
}

bool PauseMenu::alone() const {
    const Network& net = Network::current();
    return !net.is_online() || (net.room_size() <= 1 && !net.match_settings.dedicated);
}

void PauseMenu::open_pause() {
    at_end_ = false;
    subtitle_text_ = alone() ? "" : GOES_ON;
    show_view();
    set_visible(true);
    pause_.open();
    if (alone()) game().paused = true;
}

void PauseMenu::resume() {
    set_visible(false);
    pause_.close();
    game().paused = false;
}

// Whoever still fires when the match ends would press a button that lies under the pointer by chance.
void PauseMenu::open_end(std::string title, std::string subtitle) {
    constexpr float kAfterShots = 0.8f;  // [s]
    show_end(std::move(title), std::move(subtitle));
    panel_->set_visible(false);
    panel_due_ = kAfterShots;
}

void PauseMenu::show_end(std::string title, std::string subtitle) {
    ended_ = at_end_ = true;
    title_ = std::move(title);
    subtitle_text_ = std::move(subtitle);
    show_view();
    set_visible(true);
    end_.open();
    pause_.close();
}

void PauseMenu::watch() {
    set_visible(false);
    end_.close();
    if (spectate_cb) spectate_cb();
}

bool PauseMenu::may_watch() const { return spectate_cb && !end_title.empty(); }

bool PauseMenu::back() {
    if (question_)
        take_back();
    else if (!at_end_)
        resume();
    else if (may_watch())
        watch();
    else
        return false;
    return true;
}

bool PauseMenu::leftover_input(const InputEvent& event) {
    const Screens& screens = Screens::current();
    if (screens.escape(event)) return true;
    if (!Input::of_current().presses(event, "toggle_mouse")) return false;
    // Nobody would see it behind the loading screen, and the load would stand still.
    const bool loads = Mode::present() && Mode::current().state == Mode::State::LOADING;
    if (loads || screens.in_menu()) return true;
    if (may_watch())
        show_end(end_title, end_subtitle);
    else if (!ended_)
        open_pause();
    return true;
}

void PauseMenu::frame(float dt) {
    if (game().paused && !alone()) {  // somebody has come into the room, and the match must not wait
        game().paused = false;
        subtitle_text_ = GOES_ON;
        return show_view();
    }
    if (panel_due_ > 0 && (panel_due_ -= dt) <= 0) panel_->set_visible(true);
    make_room();  // lines come and go
    const Network& net = Network::current();
    const bool offers = ended_ && visible() && net.is_online() && !net.match_settings.dedicated;
    rematch_->set_visible(offers && net.is_host());
    const bool waits = offers && !net.is_host() && net.room_size() > 1;
    next_note_->set_visible(ended_ && visible() && (waits || !next.empty()));
    next_note_->set_text(
        next.empty() ? "Fique nesta tela: o host pode comecar outra partida com a mesma sala." : next);
    if (!rematch_->visible()) return;
    bool can = net.can_rematch();
    rematch_->set_disabled(!can);
    const MatchKind* kind = find_match(net.match_settings.mode);
    rematch_->set_text(!can                      ? "Jogar novamente (quando a partida acabar)"
                       : kind && kind->two_sides ? "JOGAR NOVAMENTE (mesma sala, times sorteados)"
                                                 : "JOGAR NOVAMENTE (mesma sala)");
}

void PauseMenu::open_settings() {
    set_visible(false);
    parent()->add<SettingsMenu>().closed.connect(*this, [this] { set_visible(true); });
}

void PauseMenu::quit() { game().quit(); }

void PauseMenu::restart() {
    game().paused = false;
    game().restart_scene();
}

void PauseMenu::leave_match() {
    game().paused = false;
    if (Network::current().is_online()) Network::current().leave();
    auto scenes = game().scenes();
    bool has_menu = std::find(scenes.begin(), scenes.end(), "menu") != scenes.end();
    has_menu ? game().change_scene("menu") : game().restart_scene();
}

}  // namespace game
