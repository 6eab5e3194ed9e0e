/*
 * Lists the day's missions below a header, with their progress, their XP and a button that swaps
 * one for another. build() frees the old children and makes new ones from Progress::today_list().
 * Each row holds a copy of its mission, so a change in Progress shows only after another build().
 * A click on a row's button asks Progress for the swap and then calls back to the panel, which
 * builds itself again through later(). Widths are design units that growth() enlarges in small
 * windows, while the height of a row stays the same.
 */
#include "game/menu/missions_panel.h"

#include "engine/base/printf_text.h"
#include "engine/ui/font.h"
#include "game/core/accents.h"
#include "game/core/career/progress.h"
#include "game/core/input_setup.h"

namespace game {
namespace {

constexpr float kSide = MenuKit::SIDE, kTop = 118, kWidth = 470, kHeader = 46, kRow = 47;
constexpr float kXpBox = 74;

// In a small window letters are larger than the design has them: the panel and its columns grow with them.
float growth(const MenuKit& kit) {
    constexpr float kText = 16;
    // At k = 0.5 the 16 units would be 8 px, but _fs() gives at least 11: the result is 1.375 and
    // the panel gets about 646 units instead of 470. At k = 0.9 rounding gives 14 / 14.4, which
    // the lower bound lifts to 1.
    return std::max(float(kit._fs(kText)) / (kText * kit.k), 1.0f);
}
float width_of(const MenuKit& kit) { return kWidth * growth(kit); }

struct MissionTag {
    std::string_view cat, tag;
    Color color;
};
constexpr MissionTag MISSAO_TAGS[] = {{"geral", "+", {0.74f, 0.74f, 0.74f}},
                                      {"br", "BR", {1, 0.62f, 0.27f}},
                                      {"tdm", "MM", {1, 0.45f, 0.45f}},
                                      {"bomba", "BO", {0.45f, 0.7f, 1}}};

const MissionTag& tag_of(std::string_view cat) {
    for (const MissionTag& it : MISSAO_TAGS)
        if (it.cat == cat) return it;
    // An unknown category gets the first entry, so "geral" has to stay at the head of the table.
    return MISSAO_TAGS[0];
}

int win_xp(std::string_view mode) {
    for (const Progress::ModeXp& it : Progress::XP_WIN)
        if (it.mode == mode) return it.xp;
    // A mode that XP_WIN does not list appears as 0 XP in the help.
    return 0;
}

class MissionLine : public Control {
public:
    MissionLine(const MissionRow& mission, const MenuKit& kit, std::function<void()> swapped)
        : mission_(mission), kit_(kit), swapped_(std::move(swapped)) {
        pointer = Pointer::passes;
    }

    void enter() override {
        Label& text = MenuKit::_label(*this, mission_.text, kit_._fs(16), text_color());
        text.wraps = true;
        // With grown_ at 1 the words get 470 - 46 - 74 - 64 = 286 units and end at 332, left of
        // the check mark at 356. Their height of 36 ends just above the bar, which begins at 39.
        text.place(kit_.rect(words_, 2, wide_ - words_ - xp_ - 64 * grown_, kRow - 11));
        if (mission_.bonus)
            add<MenuIcon>(IconKind::medal, MenuKit::HIGHLIGHT).place(kit_.rect(words_ / 2 - 10, 12, 22, 22));
        if (mission_.done)
            add<MenuIcon>(IconKind::check, MenuKit::VERDE_OK).place(kit_.rect(wide_ - xp_ - 40, 13, 20, 20));
        // Without a button swap_ stays null, so hover_changed() and paint() test it first.
        if (mission_.index < 0 || mission_.done || Progress::rerolls_left() <= 0) return;

        ButtonStyle style(kit_._fs(14));
        style.bold = true;
        style.normal = MenuKit::_flat(white(0.1f));
        style.hover = MenuKit::_flat(MenuKit::ACCENT.with_alpha(0.75f));
        style.pressed = MenuKit::_flat(MenuKit::ACCENT);
        swap_ = &add<Button>("TROCAR", style);
        swap_->place(kit_.rect(wide_ - xp_ + 5, 7, xp_ - 10, kRow - 14));
        swap_->set_visible(false);
        swap_->clicked.connect(*this, [this] {
            // After midnight another one stands in its place: it is shown before it can be swapped.
            const bool same = Progress::today_list()[size_t(mission_.index)].text == mission_.text;
            // If the list has changed, the reroll is not even tried: no swap is spent and the
            // panel is only built anew. A reroll that is refused leaves the row as it is, without
            // a sound.
            if (same && !Progress::reroll(mission_.index)) return;
            GameInputSounds::click();
            swapped_();
        });
    }

    void hover_changed() override {  // the button counts as a part of the row
        if (swap_) swap_->set_visible(hovered());
        // paint() leaves out the XP while the button is shown, so the row must be drawn again
        // whenever that changes.
        repaint();
    }

    void paint(Painter& p) override {
        const float w = size().x, h = size().y;
        const Font& font = Font::standard();
        if (mission_.bonus) p.rect({0, 0, w, h}, MenuKit::ACCENT.with_alpha(0.14f));
        p.rect({0, h - 1, w, 1}, white(0.07f));
        auto write = [&](Rect r, std::string_view text, float size, Color color, bool bold, Align align) {
            const int px = kit_._fs(size);
            p.text({r.x, font.baseline(r.y, r.h, px)}, text,
                   {.size = px, .color = color, .align = align, .width = r.w, .bold = bold});
        };
        if (!mission_.bonus) {
            const MissionTag& tag = tag_of(mission_.cat);
            write(kit_.rect(0, 0, words_, kRow), tag.tag, 17, tag.color, true, Align::center);
        }

        // A goal of 0 counts as 1, which avoids a division by zero, and progress beyond the goal
        // stays within the bar. 3 of 5 fills 0.6 of it.
        const float share = clamp01(float(mission_.prog) / float(std::max(mission_.goal, 1)));
        const Rect bar = kit_.rect(words_, kRow - 8, wide_ - words_ - xp_ - 16, 3);
        p.rect(bar, white(0.12f));
        p.rect({bar.x, bar.y, bar.w * share, bar.h}, mission_.done ? MenuKit::VERDE_OK : MenuKit::ACCENT);
        if (!mission_.done)
            write(kit_.rect(wide_ - xp_ - 16 - 54 * grown_, 0, 54 * grown_, kRow - 8),
                  printf_text("%d/%d", mission_.prog, mission_.goal), 15, white(0.7f), true, Align::right);

        p.rect(kit_.rect(wide_ - xp_, 9, 1, kRow - 18), white(0.14f));
        // The button stands in the same box as the XP, which would otherwise show around it and
        // through its faint ground.
        if (swap_ && swap_->visible()) return;
        const std::string xp = std::to_string(mission_.xp);
        // At k = 0.45 both sizes are held at 11 px, and 22 do not fit a row of 21, so the number
        // stands alone. At k = 0.5 the row has 24 and keeps both lines.
        if (float(kit_._fs(13) + kit_._fs(18)) > h)  // no room for two lines
            return write(kit_.rect(wide_ - xp_, 0, xp_, kRow), xp, 18, text_color(), true, Align::center);
        write(kit_.rect(wide_ - xp_, 2, xp_, 16), "XP", 13, white(0.5f), true, Align::center);
        write(kit_.rect(wide_ - xp_, 22, xp_, 22), xp, 18, text_color(), true, Align::center);
    }

private:
    Color text_color() const {
        return mission_.done ? MenuKit::VERDE_OK : mission_.bonus ? MenuKit::HIGHLIGHT : white(0.95f);
    }
    const MissionRow mission_;
    const MenuKit kit_;
    // Members are initialised in the order they are declared: kit_ has to stand before these two,
    // and grown_ before words_ and xp_.
    const float grown_ = growth(kit_), wide_ = width_of(kit_);
    const float words_ = 46 * grown_, xp_ = kXpBox * grown_;  // where they begin; the box at the right end
    std::function<void()> swapped_;
    Button* swap_ = nullptr;
};

}  // namespace

// Each line brings its own line break in front, so the heading needs none. Accents::fix() runs
// once over the finished text.
std::string MissionsPanel::_como_ganhar_xp() {
    using P = Progress;
    std::string text = "COMO GANHAR XP";
    auto line = [&](std::string_view what, const std::string& value) {
        text.append("\n").append(what).append(": ").append(value);
    };
    line("Abate", printf_text("%d XP", P::XP_KILL));
    line("Abate na cabeca", printf_text("+%d XP", P::XP_HEADSHOT));
    line("Terminar uma partida", printf_text("%d XP", P::XP_MATCH));
    line("Vencer: Battle Royale", printf_text("%d XP", win_xp("br")));
    line("Vencer: Mata-mata / Bomba", printf_text("%d / %d XP", win_xp("tdm"), win_xp("bomba")));
    // This range and that of the daily missions below are plain text: new amounts in Progress do
    // not reach them.
    line("Top 10 no Battle Royale", "ate 1500 XP");
    line("Bomba: armar / desarmar a C4", printf_text("%d / %d XP", P::XP_PLANT, P::XP_DEFUSE));
    line("Bomba: round vencido", printf_text("%d XP", P::XP_ROUND_WIN));
    line("Missao diaria (pela dificuldade)", "1000 a 3000 XP");
    line("Bonus: todas as missoes do dia", printf_text("%d XP", P::XP_DAILY_BONUS));
    return Accents::fix(text + "\n(No passe, as missoes valem metade)");
}

void MissionsPanel::build() {
    while (!children().empty()) children().back()->free_now();
    const float wide = width_of(kit_);
    const std::vector<MissionRow> missions = Progress::today_list();
    // The panel is just as tall as its rows need: three missions make 46 + 3 * 47 = 187 units.
    place(kit_.rect(kSide, kTop, wide, kHeader + kRow * float(missions.size())));
    Control& inside = add<Control>();
    inside.pointer = Pointer::ignored;
    add_header(inside);
    // The row must not call build() directly, because that frees the row and its button while the
    // button's click is still being handled.
    for (size_t i = 0; i < missions.size(); ++i)
        inside.add<MissionLine>(missions[i], kit_, [this] { later([this] { build(); }); })
            .place(kit_.rect(0, kHeader + kRow * float(i), wide, kRow));
}

void MissionsPanel::add_header(Control& inside) {
    const float wide = width_of(kit_);
    Label& title = MenuKit::_label(inside, "MISSOES DIARIAS", kit_._fs(21), white(0.95f), true);
    title.place(kit_.rect(14, 0, 190, kHeader));
    const std::string swaps =
        printf_text("TROCAS: %d  -  %s", Progress::rerolls_left(), Progress::time_to_reset());
    Label& left = MenuKit::_label(inside, swaps, kit_._fs(16), white(0.6f), true);
    left.align = Align::right;
    // Starts where the title ends, at 14 + 190, and stops 10 units before the help button. The
    // title's box is fixed, so what a small window adds to the width goes to this text.
    left.place(kit_.rect(204, 0, wide - 204 - 48, kHeader));

    ButtonStyle style(kit_._fs(17));
    style.bold = true;
    style.normal = MenuKit::_flat(white(0.08f));
    style.hover = style.pressed = MenuKit::_flat(MenuKit::ACCENT.with_alpha(0.7f));
    Button& help = inside.add<Button>("?", style);
    help.place(kit_.rect(wide - 38, 10, 26, 26));
    help.tooltip = _como_ganhar_xp();
    // Placed in pixels and not through rect(), since below k = 0.5 a height of 1 unit would be
    // rounded to 0.
    inside.add<Panel>(MenuKit::_flat(white(0.14f))).place({0, kit_._u(kHeader) - 1, kit_._u(wide), 1});
}

}  // namespace game
