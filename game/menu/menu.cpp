/*
 * Runs the screen between matches. On entering, it clears what a match left behind, then stacks
 * the hangar, a shade, the pages and the top bar, and at the end opens a tab and any lobby or
 * message that is due. Pages and tab buttons share one index with TABS through `open_`, so every
 * row has an entry even without a page. Choosing a tab closes the other pages before it opens its
 * own. A new window size or a change of the player's things rebuilds the bar, and the tabs must be
 * styled again after that, since their buttons are new.
 */
#include "game/menu/menu.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "engine/scene/window.h"
#include "engine/ui/font.h"
#include "game/content/loading_trail.h"
#include "game/content/pre_carga.h"
#include "game/content/rank_icon.h"
#include "game/core/career/progress.h"
#include "game/core/input_setup.h"
#include "game/core/settings.h"
#include "game/core/sound/music.h"
#include "game/core/ui.h"
#include "game/loot/ground_items.h"
#include "game/menu/arsenal_page.h"
#include "game/menu/career_page.h"
#include "game/menu/hangar.h"
#include "game/menu/lobby.h"
#include "game/menu/operator_page.h"
#include "game/menu/pass_page.h"
#include "game/menu/play_tab.h"
#include "game/menu/settings/settings_menu.h"
#include "game/menu/shop_page.h"
#include "game/shared/touch.h"
#include "game/shared/version.h"

namespace game {
namespace {

constexpr float kSide = MenuKit::SIDE, kCorner = 372, kTabGap = 4;

// Gives each page type a plain function with the signature that Tab::make_page needs, so the table
// can be constexpr; a page is created only when add_pages() calls it.
template <class Page>
std::unique_ptr<MenuPage> page() {
    return make<Page>();
}

// Order and spelling both matter. add_corner() takes row 1 for the career page, add_pages() treats
// the first row specially, and the names are compared as literal text in several places below.
constexpr MainMenu::Tab kTabs[] = {
    {"JOGAR", page<PlayTab>},         {"CARREIRA", page<CareerPage>},       {"ARMAS", page<ArsenalPage>},
    {"OPERADOR", page<OperatorPage>}, {"PASSE DE BATALHA", page<PassPage>}, {"LOJA", page<ShopPage>},
};

}  // namespace

const std::span<const MainMenu::Tab> MainMenu::TABS = kTabs;

void MainMenu::enter() {
    Machine::give_room_back();  // a match has just gone
    screen_.open();
    game().paused = false;
    Progress::reset_match();
    GameSettings::save_settings();

    fill_parent();
    pointer = Pointer::ignored;
    // The kit has to exist before the pages and the bar, which are measured with it, and the
    // hangar before add_pages(), which hands it to each page.
    kit_ = MenuKit::of(*ui());
    hangar_ = &add<Hangar>();
    _build_shade();
    add_pages();
    // The bar's control fills its parent and lies over the pages, so it ignores the pointer
    // itself; otherwise it would stand between the player and the page below.
    bar_ = &add<Control>();
    bar_->pointer = Pointer::ignored;
    bar_->fill_parent();
    _build_top_bar();
    add_version();
    Music::menu();
    game().scene_state<GroundItems>().make_current();  // it knows what lies about in a match
    PreCarga::start();
    resized.connect(*this, [this] { _on_viewport_resized(); });
    // Needs the shade, the hangar, the pages and the tab buttons, so it can't move further up.
    _select_tab("JOGAR");
    // The exchange comes first in the condition, so the wish to reopen the lobby is used up even
    // when the connection is gone.
    const bool back_in_room = std::exchange(Net::node().reopen_lobby, false) && Net::node().is_online();
    if (back_in_room) open_lobby(*this);
    if (std::string note = LoadingTrail::take_crash_note(); !note.empty())
        message_box(*this, "O jogo fechou sozinho", note);
    // Taking the reason out also empties it, so the message appears once and not on every return
    // to the menu.
    if (std::string why = std::exchange(Net::node().ended_because, {}); !why.empty())
        message_box(*this, "A partida online acabou", why);
    // Not being online excludes the case above, so the lobby isn't opened twice. Here it opens
    // because a saved match can still be rejoined.
    if (!Net::node().is_online() && Net::can_rejoin_saved()) open_lobby(*this);
}

void MainMenu::leave() { Music::stop(); }

void MainMenu::add_pages() {
    for (const Tab& tab : TABS) {
        Open it;
        if (tab.make_page) {
            it.page = &add(tab.make_page());
            it.page->fill_parent();
            it.page->set_visible(false);
            it.page->hall = hangar_;
            // `hall` is set before build(), so a page can already use the hangar while it makes
            // its controls.
            it.page->build(kit_);
            it.page->changed.connect(*this, [this] { show_changes(); });
            // `open_` is still empty only during the first row, because the push comes at the end
            // of the loop. Moving the push up would lose the overlay.
            if (open_.empty()) UI::plaxens_overlay(*this);  // behind all pages but the first
        }
        open_.push_back(it);
    }
}

// Pages stand out from the hall.
void MainMenu::_build_shade() {
    // The four colours belong to the corners, clockwise from the top left. The sides fade out at
    // 40% of the width from each edge, which leaves the middle fifth free of them; the lowest 40%
    // darkens towards the bottom.
    shade_ = &add<Canvas>([](Painter& p, Vec2 size) {
        const float w = size.x, h = size.y;
        const Color dark = black(0.8f), none = black(0);
        p.rect({0, 0, w, 0.09f * h}, black(0.45f));
        p.rect_gradient({0, 0, 0.4f * w, h}, dark, none, none, dark);
        p.rect_gradient({0.6f * w, 0, 0.4f * w, h}, none, dark, dark, none);
        p.rect_gradient({0, 0.6f * h, w, 0.4f * h}, none, none, dark, dark);
    });
    shade_->fill_parent();
}

void MainMenu::add_version() {
    // Placed in plain pixels from the lower right corner, 408 wide and 18 high; it does not grow
    // with the kit.
    Label& version = MenuKit::_label(*this, std::string(VERSION), 12, white(0.35f));
    version.translated = false;
    version.align = Align::right;
    version.place({1, -420}, {1, -24}, {1, -12}, {1, -6});
}

// --- the bar -----------------------------------------------------------------------------------------------

void MainMenu::_build_top_bar() {
    while (!bar_->children().empty()) bar_->children().back()->free_now();
    bar_kit_ = {UI::in_hand(), ui()->window};
    // With a bar unit of 1.5 and a page unit of 1, the bar reaches 0.5 * kSide past each edge. Its
    // content starts 1.5 * kSide inside the bar, and so exactly kSide from the edge of the window,
    // in line with the pages. With equal units both shifts are 0.
    const float beyond = bar_kit_._u(kSide) - kit_._u(kSide);  // its ends stand above those of the pages
    const float up = bar_kit_._u(20) - kit_._u(20);
    bar_->place({0, -beyond}, {0, -up}, {1, beyond}, {1, 0});
    // tab_pad() measures within the bar, so the kit's window must be as wide as the widened bar.
    bar_kit_.window.x += 2 * beyond;
    add_season(*bar_);
    add_tabs(*bar_);
    add_corner(*bar_);
}

// Also sets `tabs_from_`, so it has to run before add_tabs(). Without the emblem's file the text
// moves left into its place.
void MainMenu::add_season(Control& bar) {
    constexpr std::string_view kEmblem = "assets/ui/emblema_temporada.png";
    float x = kSide;
    if (Files::exists(kEmblem)) {
        bar.add<Picture>(load_texture(kEmblem)).place(bar_kit_.rect(x, 12, 56, 68));
        x += 70;
    }
    MenuKit::_label(bar, "TEMPORADA 1", bar_kit_._fs(24), MenuKit::HIGHLIGHT, true)
        .place(bar_kit_.rect(x, 20, 250, 28));
    constexpr std::string_view kEnds = "TERMINA EM 12 SEMANAS";
    const int size = bar_kit_._fs(15);
    // Takes the design's 330 units or the measured end of the text plus 14, whichever is greater.
    // At unit 1, with x at 100 and a text 250 wide, the tabs start at 364.
    MenuKit::_label(bar, std::string(kEnds), size, white(0.6f), true).place(bar_kit_.rect(x, 48, 250, 20));
    // In a small window letters are larger than the design has them.
    tabs_from_ = std::max(bar_kit_._u(330), bar_kit_._u(x + 14) + Font::standard().width(kEnds, size, true));
}

// The buttons get no padding or colours for the current tab here; _style_tabs() has to follow.
void MainMenu::add_tabs(Control& bar) {
    Row& row = bar.add<Row>(bar_kit_._u(kTabGap));
    row.place({tabs_from_, bar_kit_._u(24), bar_kit_._u(1100), bar_kit_._u(44)});
    for (size_t i = 0; i < TABS.size(); ++i) {
        ButtonStyle style(bar_kit_._fs(21));
        style.bold = true;
        Button& button = row.add<Button>(std::string(TABS[i].name), style);
        MenuKit::sounding(button, [this, i] { _select_tab(TABS[i].name); });
        button.set_disabled(!open_[i].page);
        open_[i].button = &button;
        if (TABS[i].name != "PASSE DE BATALHA") continue;
        // At unit 1 this is a square of 8 pixels: from 12.8 to 4.8 left of the button's right
        // edge, and 8 to 16 below its top.
        const float dot = bar_kit_._u(8);
        button.add<Panel>(MenuKit::_flat(MenuKit::ACCENT))
            .place({1, -1.6f * dot}, {0, dot}, {1, -0.6f * dot}, {0, 2 * dot});
    }
}

void MainMenu::add_corner(Control& bar) {
    Panel& chip = bar.add<Panel>(MenuKit::_flat(MenuKit::GLASS).with_pad(bar_kit_._u(10), bar_kit_._u(4)));
    chip.place({1, -bar_kit_._u(kSide + kCorner)}, {0, bar_kit_._u(20)}, {1, -bar_kit_._u(kSide)},
               {0, bar_kit_._u(72)});
    Row& row = chip.add<Row>(bar_kit_._u(8));
    bar_kit_._icon_button(row, IconKind::gear, "Configuracoes", [this] { add<SettingsMenu>(); }).lie_y =
        Lie::center;
    if (UI::on_phone()) row.add<Control>().min_size.x = bar_kit_._u(20);  // no finger touches both
    bar_kit_._icon_button(row, IconKind::power, "Sair do jogo", [this] { quit(); }).lie_y = Lie::center;

    ButtonStyle style;
    style.normal = MenuKit::_flat(white(0));
    style.hover = style.pressed = MenuKit::_flat(white(0.1f));
    // Without a career page the button is disabled but looks just as it does at rest.
    style.disabled = style.normal;
    Button& rank = row.add<Button>("", style);
    rank.grows_x = true;
    rank.tooltip = "Ver a carreira";
    rank.set_disabled(!open_[1].page);
    MenuKit::sounding(rank, [this] { _select_tab("CARREIRA"); });
    rank.add<RankIcon>(Progress::current_rank()).place(bar_kit_.rect(6, 3, 28, 38));
    MenuKit::_label(rank, std::to_string(Progress::level()), bar_kit_._fs(23), MenuKit::HIGHLIGHT, true)
        .place(bar_kit_.rect(42, 0, 50, 44));
    // Translated first and put in capitals afterwards, since the lookup needs the name as it is
    // written in the source.
    const std::string name = to_upper(ui()->translated(Progress::rank_name(Progress::current_rank())));
    MenuKit::_label(rank, name, bar_kit_._fs(16), white(0.75f), true)
        .place({0, bar_kit_._u(88)}, {0, 0}, {1, 0}, {0, bar_kit_._u(44)});
}

// Without touch the game closes at once. With touch a question covers the menu, and its "no" goes
// through back(), which removes the panel again.
void MainMenu::quit() {
    if (!touch_wanted()) return game().quit();
    question_ = &add<Panel>(Box().with_fill(black(0.6f)));  // what lies below waits
    question_->fill_parent();
    UI::question(
        *question_, "Fechar o jogo?", [this] { game().quit(); }, [this] { back(); });
}

// A phone's own way back leaves the game from here, and a second one stays.
bool MainMenu::back() {
    if (!touch_wanted()) return false;
    question_ ? question_->free() : quit();
    return true;
}

bool MainMenu::leftover_input(const InputEvent& event) { return Screens::current().escape(event); }

// The space beside a tab's word: less in a small window, where the corner would cover the last tab.
float MainMenu::tab_pad() const {
    // Measures the words as translated, so the padding follows the language. Every entry of
    // `open_` must have its button by now.
    float words = 0;
    for (const Open& it : open_)
        words += Font::standard().width(ui()->translated(it.button->text()), it.button->style.size_px, true);
    const float count = float(open_.size()), gaps = (count - 1) * bar_kit_._u(kTabGap);
    const float room = bar_kit_.window.x - bar_kit_._u(kSide + kCorner) - tabs_from_ - gaps - words;
    // What is left over is shared among both sides of all tabs. With six tabs and 100 pixels left,
    // each side gets 8; 240 would give 20 but is held to 17 units. Negative room still gives 1, so
    // the tabs stay apart.
    return std::clamp(std::floor(room / (2 * count)), 1.0f, bar_kit_._u(17));
}

void MainMenu::_style_tabs() {
    const float pad = tab_pad();
    for (size_t i = 0; i < TABS.size(); ++i) {
        const bool current = TABS[i].name == _tab;
        Button& button = *open_[i].button;
        ButtonStyle& style = button.style;
        // Each state has the same padding, so a tab keeps its width when it is hovered or chosen.
        // The padding may differ from the last one, hence the relayout below.
        auto box = [&](Color fill) { return MenuKit::_flat(fill).with_pad(pad, 0); };
        style.normal = box(current ? MenuKit::ACCENT : white(0));
        style.hover = style.pressed = box(current ? MenuKit::ACCENT : white(0.14f));
        style.disabled = box(white(0));
        const Color dark{0.09f, 0.05f, 0.02f};
        style.text = current ? dark : white(0.72f);
        style.text_hover = style.text_pressed = current ? dark : white(1);
        style.text_disabled = white(0.3f);
        button.relayout();
    }
}

// --- its tabs ----------------------------------------------------------------------------------------------

void MainMenu::_select_tab(std::string_view tab) {
    // Stays null for a tab without a page or an unknown name: the other pages are closed, the
    // shade is shown and nothing opens.
    MenuPage* chosen = nullptr;
    for (size_t i = 0; i < TABS.size(); ++i) {
        if (TABS[i].name == tab)
            chosen = open_[i].page;
        else if (open_[i].page)
            open_[i].page->close();
    }
    // Only a view is kept, so the text behind `tab` must last as long as the menu; the names in
    // TABS and literals do.
    _tab = tab;
    _style_tabs();
    shade_->set_visible(!chosen || chosen->shaded());
    // A page that places the camera itself is left to do so. This comes before open(), so the
    // general view can't override what the page sets.
    if (!chosen || !chosen->places_camera()) hangar_->_cam_view(tab == "JOGAR");
    if (chosen) chosen->open();
}

// Level and rank are written into the bar when it is built, so a change needs a new bar.
void MainMenu::show_changes() {
    _build_top_bar();
    _style_tabs();
    if (_tab != "OPERADOR") hangar_->_show_hero();
}

void MainMenu::_on_viewport_resized() {
    // Compares with the window that the pages were last built for; a difference below half a pixel
    // isn't worth building everything again.
    if (glm::distance(ui()->window, kit_.window) < 0.5f) return;
    kit_ = MenuKit::of(*ui());
    // Pages are built again in place, not replaced, and `_tab` is untouched, so the player stays
    // where they were.
    for (Open& it : open_)
        if (it.page) it.page->build(kit_);
    _build_top_bar();
    _style_tabs();
}

}  // namespace game
