/*
 * Shows the player's career: the list of ranks on the left, and on the right a summary of level
 * and XP, the prize of the chosen rank and the match statistics. opened() makes the lasting
 * background, glow and turntable, and fill() lays the panels for the current _rank and _item. Rows
 * and chips change these two through select(), which renews the page. Choosing here only previews
 * a prize; nothing is equipped. Lengths are design units that kit_ turns into pixels.
 */
#include "game/menu/career_page.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/ui/font.h"
#include "game/content/assets.h"
#include "game/content/rank_icon.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/progress.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/tables/weapon_skins.h"
#include "game/menu/prize.h"
#include "game/menu/prize_demos.h"
#include "game/player/body/skins.h"

namespace game {
namespace {

constexpr float kTop = 100, kSide = MenuKit::SIDE, kBottom = 42, kList = 600, kRight = 660;
// Heights of the summary and statistics panels, the gap between panels and the head of the rank
// list. The stage gets whatever height these leave over.
constexpr float kSummary = 150, kStatistics = 262, kGap = 12, kHead = 46;
// The camera shift, the glow, the badge and the hint for dragging all use this share, so they move
// together when it changes.
constexpr float kPrize = 0.62f;  // where it stands, as a share of the stage's width
constexpr Color VERDE = MenuKit::VERDE_OK, OURO{1, 0.82f, 0.48f}, kLosses{1, 0.5f, 0.45f};
constexpr Color kPanel{0.04f, 0.05f, 0.07f, 0.82f};

struct PrizeKind {
    std::string_view id, name, text;
};
// The ids must match RankItem::kind. A new kind needs a row here and, to be seen on the stage, a
// branch in _make_preview().
constexpr std::array<PrizeKind, 7> TIPOS{{
    {"arma", "Skin de arma", "Vale para todas as armas. Equipe em SKINS, na aba ARMAS."},
    {"roupa", "Roupa de operador", "Vale para qualquer operador. Equipe na aba OPERADOR."},
    {"carro", "Pintura de veículo",
     "Para o carro e o jet-ski do Battle Royale. Equipe na aba OPERADOR, em VEÍCULOS."},
    {"tiro", "Traçante", "Cor do traçante e do clarão dos seus tiros. Equipe na aba ARMAS."},
    {"faca", "Efeito da faca",
     "Faíscas no golpe e, nas maiores, chama na lâmina. Equipe em GOLPE, na aba OPERADOR."},
    {"granada", "Rastro da granada",
     "Só o rastro no ar muda: a explosão continua igual. Equipe na aba ARMAS."},
    {"operador", "Operador", "Personagem exclusivo da carreira. Equipe na aba OPERADOR."},
}};
// The result of the search is used without a test for the end, so the kind must be one of TIPOS.
const PrizeKind& kind_of(const RankItem& item) {
    return *std::ranges::find(TIPOS, item.kind, &PrizeKind::id);
}

// Gives pointers into RankRewards::LIST, in list order, and an empty vector for a rank without
// prizes. That order is what _item and the chips count by.
std::vector<const RankItem*> items_of(int rank) {
    std::vector<const RankItem*> items;
    for (const RankItem& item : RankRewards::LIST)
        if (item.rank == rank) items.push_back(&item);
    return items;
}

// The last rank shows just the top level instead of a span; the others show first and last level,
// such as "5 - 9" for a rank that runs from 5 to 9.
std::string levels_of(int rank) {
    if (rank + 1 == int(Progress::RANKS.size())) return std::to_string(Progress::MAX_LEVEL);
    return printf_text("%d - %d", Progress::rank_first_level(rank), Progress::rank_last_level(rank));
}

// Adds notes on the effects of a weapon skin; for other kinds or an unknown id it returns an empty
// text. Each note begins with a space because describe_item() appends it straight to the text of
// the kind.
std::string text_of_skin(const RankItem& item) {
    const SkinDef* skin = item.kind == "arma" ? WeaponData::SKINS.find(item.id) : nullptr;
    std::string text;
    if (skin && skin->heat) text += " O cano fica em brasa ao atirar.";
    if (skin && skin->react) text += " As veias acendem a cada abate.";
    return text;
}

// One line of the rank list: badge, name, levels and prize. It asks Progress for the current rank
// at each paint, while chosen_ is fixed when the row is made, so a new choice needs new rows.
class RankRow : public Button {
public:
    RankRow(const MenuKit& kit, int rank, bool chosen) : kit_(kit), rank_(rank), chosen_(chosen) {}

    void paint(Painter& p) override {
        const Vec2 s = size();
        const int current = Progress::current_rank();
        const bool reached = rank_ <= current;
        const Rect all{0, 0, s.x, s.y};
        // Only one ground is painted, the first that applies: chosen, then under the pointer or
        // pressed, then the current rank, then the stripe of even rows.
        if (chosen_)
            p.rect(all, MenuKit::ACCENT.with_alpha(0.2f));
        else if (hovered() || down_)
            p.rect(all, white(0.08f));
        else if (rank_ == current)
            p.rect(all, VERDE.with_alpha(0.1f));
        else if (rank_ % 2 == 0)
            p.rect(all, white(0.025f));
        if (chosen_) p.rect_outline(all, MenuKit::ACCENT, std::max(kit_._u(2), 1.0f));

        const Rect icon{kit_._u(14), std::round((s.y - kit_._u(34)) / 2), kit_._u(26), kit_._u(34)};
        // Dims the badge alone; the texts below choose their own paler colours after pop().
        p.push_opacity(reached ? 1 : 0.45f);
        RankIcon::draw_rank(p, rank_, icon);
        p.pop();
        // The columns must not run into each other: the name ends at 50 + 230 = 280 before the
        // levels at 290, these at 390 before the prize at 392, and that at 592 within the list's
        // 600. The heads in add_ranks() use the same 290 and 392.
        write(p, 50, 19, Progress::rank_name(rank_), white(reached ? 1 : 0.6f), 230, true);
        write(p, 290, 16, levels_of(rank_), white(reached ? 0.75f : 0.5f), 100, false);
        write(p, 392, 17, RankRewards::text_of(rank_), reached ? VERDE : white(0.6f), 200, false);
    }

private:
    // Takes x, size and room in design units. The text is translated first and then shortened, so
    // the cut fits the language that is shown.
    void write(Painter& p, float x, float size, std::string_view text, Color color, float room, bool bold) {
        const Font& font = Font::standard();
        const int px = kit_._fs(size);
        p.text({kit_._u(x), font.baseline(0, this->size().y, px)},
               font.shortened(ui()->translated(text), px, kit_._u(room), bold),
               {.size = px, .color = color, .bold = bold});
    }
    MenuKit kit_;
    const int rank_;
    const bool chosen_;
};

}  // namespace

// The rank is clamped here, but the item is stored as given: add_stage() clamps it once it knows
// how many prizes the rank has.
void CareerPage::select(int rank, int item) {
    _rank = std::clamp(rank, 0, int(Progress::RANKS.size()) - 1);
    _item = item;
    renew();
}

void CareerPage::opened() {
    // A negative _rank means that none was chosen yet. The page then starts on the next rank to
    // reach: 4 for a player at 3, or the last one for a player already there. Later openings keep
    // the choice.
    if (_rank < 0) _rank = std::min(Progress::current_rank() + 1, int(Progress::RANKS.size()) - 1);
    add<Panel>(MenuKit::_flat({0.025f, 0.03f, 0.04f, 0.93f})).fill_parent();
    glow_ = &add<Canvas>([](Painter& p, Vec2 size) {
        p.rect({0, 0, size.x, size.y}, kPanel);
        // The ellipse starts at 0.62 - 0.38 = 0.24 and is 0.76 wide, so its middle falls on
        // kPrize; downward it lies at 0.17 + 0.38 = 0.55 of the height.
        p.ellipse_gradient({(kPrize - 0.38f) * size.x, 0.17f * size.y, 0.76f * size.x, 0.76f * size.y},
                           MenuKit::ACCENT.with_alpha(0.3f), MenuKit::ACCENT.with_alpha(0));
    });
    stage_ = &add<Turntable>();
    stage_->prize_light();
    // The last argument is the offset from the middle of the view: 0.62 - 0.5 = 0.12 of the width
    // to the right.
    stage_->look(28, {0, 0.1f, -4.2f}, Vec3(0), kPrize - 0.5f);
}

void CareerPage::fill() {
    add_ranks();
    add_summary();
    add_stage();
    add_statistics();
}

// Width in pixels of the panels on the right, from kRight to the margin kSide. It must follow the
// places given to add_panel(), as name size and hint position are worked out from it.
float CareerPage::right_width() const { return kit_.window.x - kit_._u(kRight + kSide); }

// Takes design units. A positive w or h is a size, zero or less sets the right or lower edge as a
// distance from the window's edge, and a negative y counts from the bottom. The statistics pass y
// = -304 and h = -42, so they reach from 304 to 42 above the lower edge and are 262 high. x counts
// from the left in each case.
Panel& CareerPage::add_panel(Rect place) {
    Panel& panel = contents().add<Panel>(MenuKit::_flat(kPanel, white(0.14f), 1));
    const float right = place.w > 0 ? kit_._u(place.x + place.w) : kit_.window.x + kit_._u(place.w);
    const float bottom = place.h > 0 ? kit_._u(place.y + place.h) : kit_.window.y + kit_._u(place.h);
    const float left = kit_._u(place.x),
                top = place.y < 0 ? kit_.window.y + kit_._u(place.y) : kit_._u(place.y);
    panel.place({left, top, right - left, bottom - top});
    return panel;
}

void CareerPage::add_ranks() {
    Panel& panel = add_panel({kSide, kTop, kList, -kBottom});
    Control& inside = panel.add<Control>();
    // The wrapper lets the pointer through; the rows in it are buttons and take the clicks.
    inside.pointer = Pointer::ignored;
    auto head = [&](std::string text, float size, Color color, float x, float y) {
        MenuKit::_label(inside, std::move(text), kit_._fs(size), color, true).place(kit_.rect(x, y, 200, 26));
    };
    head("PATENTES", 21, white(1), 16, 10);
    head("NIVEIS", 15, white(0.55f), 290, 12);
    head("PREMIO", 15, white(0.55f), 392, 12);
    inside.add<Canvas>([](Painter& p, Vec2 size) {
              p.rect({0, 0, size.x, 1}, white(0.14f));
          })
        .place({0, 0}, {0, kit_._u(kHead) - 1}, {1, 0}, {0, kit_._u(kHead)});

    const int count = int(Progress::RANKS.size());
    // The height below the head is shared out evenly, so the whole list fits without scrolling
    // however many ranks there are; rows get lower in a low window.
    const float high = (kit_.window.y - kit_._u(kTop + kBottom + kHead)) / float(count);
    for (int rank = 0; rank < count; ++rank) {
        RankRow& row = inside.add<RankRow>(kit_, rank, rank == _rank);
        const float top = kit_._u(kHead) + float(rank) * high;
        row.place({0, 0}, {0, top}, {1, 0}, {0, top + high});
        // rank is captured by value, because the loop variable has moved on by the time of a
        // click.
        MenuKit::sounding(row, [this, rank] { select(rank); });
    }
}

void CareerPage::add_summary() {
    Panel& panel = add_panel({kRight, kTop, -kSide, kSummary});
    Control& inside = panel.add<Control>();
    inside.pointer = Pointer::ignored;
    const int rank = Progress::current_rank(), level = Progress::level(),
              last = int(Progress::RANKS.size()) - 1;
    inside.add<RankIcon>(rank).place(kit_.rect(18, 14, 92, 122));
    // share is the left edge as a part of the panel's width, with x added in design units. A label
    // is 0.46 of the width wide and 1.25 times its letter size high, so size 16 gets 20 units.
    auto write = [&](float share, float x, float y, float size, std::string text, Color color, bool bold) {
        MenuKit::_label(inside, std::move(text), kit_._fs(size), color, bold)
            .place({share, kit_._u(x)}, {0, kit_._u(y)}, {share + 0.46f, 0}, {0, kit_._u(y + 1.25f * size)});
    };
    const std::string name = to_upper(ui()->translated(Progress::rank_name(rank)));
    constexpr float kName = 36;  // smaller where a narrow window has no room for it
    // The right half begins at share 0.48. The name starts at 128 and keeps 16 units clear before
    // that. A name 1.25 times as wide as this room is written at 36 / 1.25 = 28.8 instead of 36.
    const float room = 0.48f * right_width() - kit_._u(128 + 16),
                width = Font::standard().width(name, kit_._fs(kName), true);
    write(0, 128, 12, kName * std::min(room / width, 1.0f), name, white(1), true);
    write(0, 130, 60, 16, to_upper(ui()->translated(Progress::RANKS[size_t(rank)].group)), MenuKit::ACCENT,
          true);
    write(0, 130, 88, 16, printf_text("XP TOTAL: %d", Progress::total_xp()), white(0.55f), false);

    const int64_t need = Progress::xp_to_next(level);
    write(0.48f, 0, 14, 30, printf_text("NIVEL %d", level), OURO, true);
    write(0.48f, 150, 26, 18, printf_text("/ %d", Progress::MAX_LEVEL), white(0.5f), false);
    ProgressBar& bar = inside.add<ProgressBar>();
    bar.back = MenuKit::_flat(white(0.14f)), bar.front = MenuKit::_flat(MenuKit::ACCENT);
    // A need of 0 is raised to 1 against division by zero, and the clamp keeps the bar within its
    // frame if the XP exceeds the need.
    bar.set_value(clamp01(float(Progress::xp()) / float(std::max<int64_t>(need, 1))));
    bar.place({0.48f, 0}, {0, kit_._u(62)}, {1, -kit_._u(24)}, {0, kit_._u(72)});
    write(0.48f, 0, 80, 17,
          printf_text("%d / %d XP para o nivel %d", Progress::xp(), need,
                      std::min(level + 1, Progress::MAX_LEVEL)),
          white(0.75f), false);
    write(0.48f, 0, 106, 17,
          rank == last ? "Patente maxima alcancada"
                       : printf_text("Proxima patente: %s (nivel %d)", Progress::rank_name(rank + 1),
                                     Progress::rank_first_level(rank + 1)),
          white(0.75f), false);
}

// --- the prize -----------------------------------------------------------------------------------------------

void CareerPage::add_stage() {
    // Starts at 100 + 150 + 12 = 262, one gap below the summary, and ends 42 + 262 + 12 = 316
    // above the window's lower edge, one gap above the statistics.
    const float top = kTop + kSummary + kGap;
    Panel& panel = add_panel({kRight, top, -kSide, -(kBottom + kStatistics + kGap)});
    panel.style.fill = {0, 0, 0, 0};  // the prize turns behind it
    panel.pointer = Pointer::ignored;
    panel.clips = true;
    const float left = kit_._u(kRight), bottom = kit_.window.y - kit_._u(kBottom + kStatistics + kGap);
    const Rect place{left, kit_._u(top), kit_.window.x - kit_._u(kSide) - left, bottom - kit_._u(top)};
    // Turntable and glow belong to the page and not to contents(), so they do not follow the panel
    // by themselves and get the same rectangle in window pixels.
    stage_->place(place);
    glow_->place(place);
    Control& inside = panel.add<Control>();
    inside.pointer = Pointer::ignored;

    const std::vector<const RankItem*> items = items_of(_rank);
    // Keeps _item within the prizes of this rank; with none it becomes 0, and the inner max keeps
    // the upper bound from falling to -1.
    _item = std::clamp(_item, 0, std::max(int(items.size()) - 1, 0));
    const bool reached = _rank <= Progress::current_rank();
    const std::string name = to_upper(ui()->translated(Progress::rank_name(_rank)));
    MenuKit::_label(inside,
                    reached ? "LIBERADO"
                            : printf_text("LIBERA EM %s (NIVEL %d)", name, Progress::rank_first_level(_rank)),
                    kit_._fs(18), reached ? VERDE : white(0.7f), true)
        .place(kit_.rect(22, 92, 500, 24));
    // The rest is only for a rank without prizes: the turntable gets an empty key and no builder,
    // and the rank's badge stands in the prize's place, 190 by 250 units round kPrize.
    if (!items.empty()) return describe_item(inside, *items[size_t(_item)]);

    stage_->show("", {}, {});
    inside.add<RankIcon>(_rank).place({kPrize, -kit_._u(95)}, {0.5f, -kit_._u(125)}, {kPrize, kit_._u(95)},
                                      {0.5f, kit_._u(125)});
    MenuKit::_label(inside, "INSIGNIA", kit_._fs(17), MenuKit::ACCENT, true)
        .place(kit_.rect(22, 16, 400, 22));
    MenuKit::_label(inside, name, kit_._fs(42), white(1), true).place(kit_.rect(20, 38, 700, 52));
    Label& text = MenuKit::_label(
        inside, "A primeira patente: ainda sem premio. Suba de nivel para liberar os itens das próximas.",
        kit_._fs(17), white(0.75f));
    text.wraps = true;
    text.place(kit_.rect(22, 122, 340, 0));
}

// Writes kind, name and text of the prize, then adds the chips and starts the preview. The item
// must come from RankRewards::LIST, since the preview keeps a reference to it.
void CareerPage::describe_item(Control& panel, const RankItem& item) {
    const PrizeKind& kind = kind_of(item);
    MenuKit::_label(panel, to_upper(ui()->translated(kind.name)), kit_._fs(17), MenuKit::ACCENT, true)
        .place(kit_.rect(22, 16, 400, 22));
    MenuKit::_label(panel, to_upper(ui()->translated(item.name)), kit_._fs(42), white(1), true)
        .place(kit_.rect(20, 38, 700, 52));
    Label& text =
        MenuKit::_label(panel, std::string(kind.text) + text_of_skin(item), kit_._fs(17), white(0.75f));
    text.wraps = true;
    text.place(kit_.rect(22, 122, 340, 0));
    // Shots and grenades play as a demo with a fixed pose, so there is nothing to turn and no
    // hint.
    if (item.kind != "tiro" && item.kind != "granada") {
        Label& hint = MenuKit::_label(panel, "Arraste para girar", kit_._fs(15), white(0.45f));
        hint.align = Align::center;
        // Two chips are taken to end at 20 + 2 * 88 = 196. The hint's text is counted as 75 units
        // to each side of kPrize, so if kPrize lies less than 196 + 75 = 271 units from the left,
        // the hint moves up by 40 to clear the chips.
        const float chips = 20 + 88 * float(items_of(_rank).size());  // where their row ends at the most
        const float up = kPrize * right_width() - kit_._u(75) < kit_._u(chips) ? 40 : 0;
        hint.place({kPrize, -kit_._u(150)}, {1, -kit_._u(30 + up)}, {kPrize, kit_._u(150)},
                   {1, -kit_._u(10 + up)});
    }
    add_chips(panel);
    _make_preview(item);
}

void CareerPage::add_chips(Control& panel) {
    const std::vector<const RankItem*> items = items_of(_rank);
    // A single prize leaves nothing to choose between.
    if (items.size() < 2) return;
    Row& row = panel.add<Row>(kit_._u(6));
    row.place({0, kit_._u(20)}, {1, -kit_._u(52)}, {0, kit_._u(20)}, {1, -kit_._u(18)});
    for (int i = 0; i < int(items.size()); ++i) {
        const std::string word = to_upper(ui()->translated(kind_of(*items[size_t(i)]).name));
        Button& chip =
            kit_.pill(row, word.substr(0, word.find(' ')), i == _item, [this, i] { select(_rank, i); });
        chip.min_size.y = kit_._u(34);
        chip.style.size_px = kit_._fs(15);
    }
}

// Collects the files that the prize needs and hands them to the turntable with a key of kind and
// id and a builder for the pivot. Knife effects are shown on the player's own knife, weapon skins
// on the "ak47", and an operator needs its own model file.
void CareerPage::_make_preview(const RankItem& item) {
    std::vector<std::string> files = prize_files(item.kind == "operador" ? "roupa" : item.kind);
    if (item.kind == "operador") files = {Assets::file(item.id)};
    if (item.kind == "faca") files = {Assets::file(BattlePass::knife())};
    if (item.kind == "granada") files.clear();
    stage_->show(std::string(item.kind) + '|' + std::string(item.id), std::move(files),
                 [stage = stage_, &item](Placed& pivot) {
                     const bool still = item.kind == "tiro" || item.kind == "granada";
                     // Demos get a pose that does nothing, so the pivot is left where it is. For
                     // other prizes an empty function removes the pose that an earlier demo may
                     // have left.
                     stage->pose = still ? [](Placed&) {} : std::function<void(Placed&)>();
                     if (item.kind == "arma")
                         fit(pivot.add(Assets::gun(WeaponData::get_def("ak47"), 0.99f, "", item.id)), 2.5f);
                     if (item.kind == "roupa" || item.kind == "operador") {
                         // An outfit is put on the player's current operator; an operator is shown
                         // as the body itself, with an empty outfit.
                         const bool outfit = item.kind == "roupa";
                         pivot.set_scale(1.6f / 1.8f);
                         put_soldier(pivot, outfit ? std::string_view(Skins::player_skin()) : item.id,
                                     outfit ? item.id : "", 0.92f);
                     }
                     if (item.kind == "carro") {
                         put_car(pivot, item.id, 2.5f);
                         stage->tilt = -0.14f;
                     }
                     if (item.kind == "faca")
                         put_knife(pivot, BattlePass::knife(), RankRewards::FACAS.find(item.id));
                     if (item.kind == "tiro") put_shots(pivot, RankRewards::TIROS.find(item.id));
                     if (item.kind == "granada") put_throws(pivot, RankRewards::GRANADAS.find(item.id));
                 });
}

// --- statistics ----------------------------------------------------------------------------------------------

void CareerPage::add_statistics() {
    struct Line {
        std::string_view name;
        ModeStats stats;
    };
    // TOTAL has to stay last: the loop below sums the rows before it, and the painter gives the
    // last row its own ground.
    std::array<Line, 4> lines{{{"Battle Royale", Progress::stat_of("br")},
                               {"Mata-mata", Progress::stat_of("tdm")},
                               {"Bomba", Progress::stat_of("bomba")},
                               {"TOTAL", {}}}};
    ModeStats& total = lines.back().stats;
    for (size_t i = 0; i + 1 < lines.size(); ++i) {
        const ModeStats& it = lines[i].stats;
        total.matches += it.matches, total.wins += it.wins, total.losses += it.losses;
        total.kills += it.kills, total.deaths += it.deaths;
    }
    Panel& panel = add_panel({kRight, -(kBottom + kStatistics), -kSide, -kBottom});
    // lines is captured by value, because the array is gone when the canvas paints. The figures
    // are therefore those of the moment when the page was filled.
    panel.add<Canvas>([this, lines](Painter& p, Vec2 size) {
        const Font& font = Font::standard();
        // The number columns begin at 230 and leave 16 free on the right, together 246. A panel
        // 1146 units wide gives a step of 150 and columns at 230, 380 and so on up to 980.
        const float step = (size.x - kit_._u(246)) / 6, first = kit_._u(72);
        auto write = [&](float x, float top, float high, float points, std::string_view text, Color color) {
            const int px = kit_._fs(points);
            p.text({x, font.baseline(top, high, px)}, ui()->translated(text),
                   {.size = px, .color = color, .bold = true});
        };
        auto column = [&](int i) { return kit_._u(230) + float(i) * step; };
        write(kit_._u(16), kit_._u(10), kit_._u(26), 21, "ESTATISTICAS", white(1));
        constexpr std::string_view kHeads[] = {"PARTIDAS", "VITORIAS", "DERROTAS", "ABATES", "MORTES", "K/D"};
        write(kit_._u(16), kit_._u(48), kit_._u(18), 14, "MODO", white(0.55f));
        for (int i = 0; i < 6; ++i) write(column(i), kit_._u(48), kit_._u(18), 14, kHeads[i], white(0.55f));

        // The rows share the height below the heads evenly; each top is rounded so that the
        // one-pixel line falls on whole pixels.
        const float high = (size.y - first) / float(lines.size());
        for (size_t i = 0; i < lines.size(); ++i) {
            const float top = std::round(first + float(i) * high);
            const ModeStats& it = lines[i].stats;
            p.rect({0, top, size.x, 1}, white(0.1f));
            if (i + 1 == lines.size()) p.rect({0, top, size.x, high}, MenuKit::ACCENT.with_alpha(0.14f));
            write(kit_._u(16), top, high, 19, lines[i].name, white(1));
            // The order must match kHeads, as both are placed by the same column index. Deaths
            // count as at least 1 in the ratio: 7 kills and no death give 7.00, 7 kills and 2
            // deaths 3.50.
            const std::pair<std::string, Color> cells[] = {
                {std::to_string(it.matches), white(0.85f)},
                {std::to_string(it.wins), VERDE},
                {std::to_string(it.losses), kLosses},
                {std::to_string(it.kills), white(0.85f)},
                {std::to_string(it.deaths), white(0.85f)},
                {fmt::format("{:.2f}", double(it.kills) / double(std::max<int64_t>(it.deaths, 1))), OURO}};
            for (int c = 0; c < 6; ++c) write(column(c), top, high, 19, cells[c].first, cells[c].second);
        }
    });
}

}  // namespace game
