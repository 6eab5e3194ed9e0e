#include "game/menu/play_tab.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "engine/ui/font.h"
#include "game/content/pre_carga.h"
#include "game/core/settings.h"
#include "game/maps/played/tdm_map.h"
#include "game/menu/lobby.h"
#include "game/menu/missions_panel.h"
#include "game/menu/party_panel.h"
#include "game/shared/matches.h"

namespace game {
namespace {

constexpr float kSide = MenuKit::SIDE, kTileWidth = 470, kBandHeight = 262, kBandBottom = 44;

constexpr std::string_view kOffline = "OFFLINE CONTRA BOTS", kOnline = "online";  // a card without a scene
const ModeChoice kModes[] = {
    {"br", "BATTLE ROYALE", "Ilha, ate 60", "card_br", kOffline, {Chip::br}},
    {"resurgence", "RESSURGENCIA", "Morreu, volta", "card_resurgencia", kOffline, {Chip::resurgence}},
    {"tdm", "MATA-MATA", "Cada um por si", "card_tdm", kOffline, {Chip::tdm, Chip::map}},
    {"gungame", "SENHOR DAS ARMAS", "2 abates por arma", "card_senhor", kOffline, {Chip::tdm, Chip::map}},
    {"bomb", "BOMBA", "5 x 5, arme a C4", "card_bomba", kOffline},
    {kOnline, "ONLINE", "Com amigos", "card_online", "ABRIR A SALA"},
    {"training", "TREINO", "Sozinho", "card_treino", "CAMPO DE TREINO"},
};

std::string_view scene_of(const ModeChoice& choice) {
    const MatchKind* match = find_match(choice.match);
    return match ? match->scene : choice.match;
}

struct PlayMemory {  // for the whole run
    int modo = 0;
    bool lite_bots_done = false;
    int resurgence = -1;  // the size chosen for it, while the page is made anew
    static PlayMemory& current() { return Game::current().state<PlayMemory>(); }
};

// The version stands below the cards, in letters that do not shrink.
float below_band(const MenuKit& kit) { return std::max(kit._u(kBandBottom), 26.0f); }

template <class List, class T>
int place_in(const List& list, const T& value) {  // the first where it is missing
    const auto found = std::ranges::find(list, value);
    return found == std::end(list) ? 0 : int(found - std::begin(list));
}

// Diagonals that rise to the right.
void stripes(Painter& p, Vec2 size, Color color, float step) {
    step = std::max(step, 1.0f);  // a unit is less than a pixel in a tiny window
    for (float x = -size.y; x < size.x; x += step) p.line({x, size.y}, {x + size.y, 0}, color, 2);
}

class PlayButton : public Button {
public:
    PlayButton(const MenuKit& kit) : kit_(kit) {}
    std::string subtitle;

    void paint(Painter& p) override {
        const Rect all{0, 0, size().x, size().y};
        const float lit = disabled() ? 0 : glow_, pressed = held_ && down_ ? 1.0f : 0.0f;
        const Color accent = disabled() ? white(0.3f) : MenuKit::ACCENT;
        p.push_clip(all);
        p.rect(all, {0.02f, 0.022f, 0.028f, 0.86f});
        stripes(p, size(), white(0.025f + 0.02f * lit), kit_._u(16));
        p.ellipse_gradient({-0.15f * all.w, -0.55f * all.h, 1.3f * all.w, 1.75f * all.h},
                           accent.with_alpha(0.3f + 0.22f * lit + 0.15f * pressed), accent.with_alpha(0));
        p.pop();
        p.rect_outline(all, accent.with_alpha(0.75f + 0.25f * lit), std::max(kit_._u(2 + lit), 1.0f));

        const int word = kit_._fs(92), line = kit_._fs(19);
        const Font& font = Font::standard();
        p.text({0, font.baseline(kit_._u(22), kit_._u(100), word)}, "JOGAR",
               {.size = word,
                .color = white(disabled() ? 0.3f : 1),
                .align = Align::center,
                .width = all.w,
                .bold = true});
        p.text({0, font.baseline(kit_._u(126), kit_._u(28), line)}, ui()->translated(subtitle),
               {.size = line, .color = white(0.78f), .align = Align::center, .width = all.w, .bold = true});
    }

private:
    MenuKit kit_;
};

}  // namespace

const std::span<const ModeChoice> PlayTab::MODOS = kModes;

struct PlayTab::Card : Button {
    Card(const ModeChoice& mode, const MenuKit& kit) : mode(mode), kit_(kit) {
        clips = true;
        const std::string path = "assets/ui/" + std::string(mode.picture) + ".png";
        if (Files::exists(path)) picture_ = load_texture(path);
    }
    const ModeChoice& mode;

    void paint(Painter& p) override {
        const float w = size().x, h = size().y, lit = on() ? 1 : glow_;
        const Font& font = Font::standard();
        const Rect all{0, 0, w, h};
        const float bright = disabled() ? 0.28f : on() ? 1 : 0.55f + 0.3f * glow_;
        p.rect(all, {0.03f, 0.035f, 0.045f, 0.9f});
        if (picture_) p.picture(picture_, all, {bright, bright, bright, 1}, Painter::Fit::covering);
        const Color top = black(0), bottom = black(0.88f);
        p.rect_gradient({0, 0.35f * h, w, 0.65f * h}, top, top, bottom, bottom);

        const float pad = kit_._u(14), room = w - 2 * pad;
        const std::string name = ui()->translated(mode.title);
        int title = kit_._fs(25);
        const int caption = kit_._fs(17);
        for (const std::string& word : split(name, " "))  // none is broken in the middle
            while (title > 8 && font.width(word, title, true) > room) --title;
        const float line = std::round(0.94f * font.line_height(title));
        const std::vector<std::string> words = font.wrap(name, title, room, true);
        float y = h - kit_._u(40) - line * float(words.size());
        for (const std::string& it : words) {
            p.text({pad, font.baseline(y, line, title)}, it,
                   {.size = title, .color = white(disabled() ? 0.4f : 1), .width = room, .bold = true});
            y += line;
        }
        const std::string under = disabled() ? "Em breve" : ui()->translated(mode.caption);
        p.text({pad, font.baseline(y, kit_._u(26), caption)}, font.shortened(under, caption, room),
               {.size = caption, .color = white(disabled() ? 0.35f : 0.72f), .width = room});
        if (on())
            p.rect_outline(all, MenuKit::ACCENT, std::max(kit_._u(3), 2.0f));
        else
            p.rect_outline(all, white(disabled() ? 0.08f : 0.16f + 0.5f * lit), 1 + std::round(glow_));
    }

private:
    MenuKit kit_;
    TexturePtr picture_;
};

void PlayTab::fill() {
    cards_.clear();
    add_shades();
    contents().add<MissionsPanel>(kit_);
    contents().add<PartyPanel>(kit_);
    contents().add<PreCargaCard>().place({1, -kit_._u(40 + 380)}, {0, kit_._u(290)}, {1, -kit_._u(40)},
                                         {0, kit_._u(350)});
    _build_play_tile();
    _build_mode_cards();
    int& card = PlayMemory::current().modo;
    for (int i = 0; i < int(MODOS.size()) && !can_start(card); ++i) card = i;
    _pick_mode(card);
}

void PlayTab::keep() {
    MatchOptions& options = MatchOptions::current();
    options.bot_count = BR_SIZES[chip(Chip::br).chosen()];
    PlayMemory::current().resurgence = chip(Chip::resurgence).chosen();
    options.tdm_players = TDM_SIZES[chip(Chip::tdm).chosen()];
}

// So that texts can be read before the hall.
void PlayTab::add_shades() {
    contents()
        .add<Canvas>([](Painter& p, Vec2 size) {
            const float w = size.x, h = size.y;
            const Color dark = black(0.62f), none = black(0);
            p.rect_gradient({0, 0, 0.34f * w, h}, dark, none, none, dark);
            p.rect_gradient({0.74f * w, 0, 0.26f * w, h}, none, dark, dark, none);
            p.rect_gradient({0, 0, w, 0.16f * h}, dark, dark, none, none);
            p.rect_gradient({0, 0.62f * h, w, 0.38f * h}, none, none, black(0.8f), black(0.8f));
        })
        .fill_parent();
}

// --- the button and its choices ----------------------------------------------------------------------------

void PlayTab::_build_play_tile() {
    const float top = kit_.window.y - below_band(kit_) - kit_._u(kBandHeight), left = kit_._u(kSide);
    const float icon = kit_._u(34);
    contents()
        .add<MenuIcon>(IconKind::play_circle, MenuKit::ACCENT)
        .place({left, top - kit_._u(48), icon, icon});
    title_ = &MenuKit::_label(contents(), "", kit_._fs(34), {}, true);
    title_->place({left + kit_._u(46), top - kit_._u(52), kit_._u(kTileWidth), kit_._u(42)});

    PlayButton& play = contents().add<PlayButton>(kit_);
    play.place({left, top, kit_._u(kTileWidth), kit_._u(kBandHeight)});
    MenuKit::sounding(play, [this] { _start_mode(); });
    play_ = &play;

    MatchOptions& options = MatchOptions::current();
    if (GameSettings::v("quality").whole() == GameSettings::LEVE &&
        !std::exchange(PlayMemory::current().lite_bots_done, true))
        options.bot_count = std::min(options.bot_count, 23);
    add_chips(play);
}

void PlayTab::add_chips(Control& on) {
    Row& row = on.add<Row>(kit_._u(10));
    row.place({0, kit_._u(18)}, {1, -kit_._u(66)}, {1, -kit_._u(18)}, {1, -kit_._u(18)});
    std::vector<std::string_view> arenas = TdmMap::arenas();
    arenas.insert(arenas.begin(), "");  // any
    std::vector<std::string> br, tdm, maps;
    for (int bots : BR_SIZES) br.push_back(printf_text("%d JOGADORES", bots + 1));
    for (int fighters : TDM_SIZES) tdm.push_back(printf_text("%d JOGADORES", fighters));
    for (std::string_view id : arenas) maps.push_back("MAPA: " + (id.empty() ? "SORTEADO" : to_upper(id)));

    const MatchOptions& options = MatchOptions::current();
    const int bots = place_in(BR_SIZES, std::min(options.bot_count, 59));
    chips_[size_t(Chip::br)] = &_chip(row, br, bots);
    const int kept = std::exchange(PlayMemory::current().resurgence, -1);
    chips_[size_t(Chip::resurgence)] = &_chip(row, br, kept < 0 ? bots : kept);
    chips_[size_t(Chip::tdm)] = &_chip(row, tdm, place_in(TDM_SIZES, options.tdm_players));
    DropDown& map = _chip(row, maps, place_in(arenas, options.force_map));
    map.chose.connect(*this,
                      [arenas](int item) { MatchOptions::current().force_map = arenas[size_t(item)]; });
    chips_[size_t(Chip::map)] = &map;
}

DropDown& PlayTab::_chip(Control& parent, std::vector<std::string> items, int chosen) {
    ButtonStyle style(kit_._fs(17));
    style.bold = true;
    const float pad = kit_._u(12);
    style.normal = MenuKit::_flat({0.02f, 0.02f, 0.025f, 0.85f}, white(0.2f), 1).with_pad(pad, 0);
    style.hover = MenuKit::_flat({0.05f, 0.05f, 0.06f, 0.95f}, white(0.65f), 1).with_pad(pad, 0);
    style.pressed = MenuKit::_flat({0.05f, 0.05f, 0.06f, 1}, MenuKit::ACCENT, 1).with_pad(pad, 0);
    DropDown& chip = parent.add<DropDown>(std::move(items), style);
    chip.choose(chosen);
    chip.clips_text = chip.grows_x = true;
    return chip;
}

// --- the cards ---------------------------------------------------------------------------------------------

void PlayTab::_build_mode_cards() {
    Row& row = contents().add<Row>(kit_._u(12));
    row.place({0, kit_._u(kSide + kTileWidth + 16)}, {1, -below_band(kit_) - kit_._u(kBandHeight)},
              {1, -kit_._u(kSide)}, {1, -below_band(kit_)});
    for (int i = 0; i < int(MODOS.size()); ++i) {
        Card& card = row.add<Card>(MODOS[size_t(i)], kit_);
        card.grows_x = true;
        card.set_disabled(!can_start(i));
        MenuKit::sounding(card, [this, i] { _pick_mode(i); });
        cards_.push_back(&card);
    }
}

bool PlayTab::can_start(int card) const {
    if (MODOS[size_t(card)].match == kOnline) return true;
    const auto scenes = game().scenes();
    return std::ranges::find(scenes, scene_of(MODOS[size_t(card)])) != scenes.end();
}

void PlayTab::_pick_mode(int card) {
    card = std::clamp(card, 0, int(MODOS.size()) - 1);
    PlayMemory::current().modo = card;
    const ModeChoice& mode = MODOS[size_t(card)];
    for (size_t i = 0; i < cards_.size(); ++i) cards_[i]->set_on(int(i) == card);
    title_->set_text(std::string(mode.title));
    static_cast<PlayButton*>(play_)->subtitle = mode.subtitle;
    play_->set_disabled(!can_start(card));
    play_->repaint();
    for (size_t i = 0; i < size_t(Chip::count); ++i)
        chips_[i]->set_visible(std::ranges::count(mode.chips, Chip(i)) > 0);
}

void PlayTab::_start_mode() {
    const int card = PlayMemory::current().modo;
    if (!can_start(card)) return;
    const ModeChoice& chosen = MODOS[size_t(card)];
    if (chosen.match == kOnline) return open_lobby(*this);
    MatchOptions& options = MatchOptions::current();
    options.map_id.clear();
    if (const MatchKind* match = find_match(chosen.match)) match->choose(options, 1, bots_of(chosen));
    game().change_scene(scene_of(chosen));
}

int PlayTab::bots_of(const ModeChoice& mode) const {
    for (Chip it : mode.chips) {
        if (it == Chip::br || it == Chip::resurgence) return BR_SIZES[chip(it).chosen()];
        if (it == Chip::tdm) return TDM_SIZES[chip(it).chosen()] - 1;
    }
    return 0;
}

}  // namespace game
