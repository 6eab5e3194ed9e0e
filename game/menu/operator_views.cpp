// What the operator's page shows to choose from.
#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/ui/font.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/progress.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/outfits.h"
#include "game/menu/card.h"
#include "game/menu/operator_page.h"
#include "game/menu/prize.h"
#include "game/menu/retratos.h"
#include "game/player/body/skins.h"

namespace game {
namespace {

constexpr float kSide = MenuKit::SIDE, kTop = 104, kWide = 850, kBottom = 36;  // design units
constexpr float kTitle = 160, kGrid = 310;                                     // from the top
constexpr Vec2 kFace{164, 205}, kBody{200, 250}, kVehicle{200, 150};
constexpr float kGap = 10, kBand = 38;
constexpr Color ORANGE_CHECK{1, 0.82f, 0.35f};

// The format has to hold two %d, first for what is owned and then for the total. It counts over
// the same ids that the views make cards of, so the total matches the cards shown.
std::string count_of(std::string_view kind, std::string_view format) {
    const auto ids = with_plain(kind);
    const auto free =
        std::ranges::count_if(ids, [&](std::string_view id) { return BattlePass::owns(kind, id); });
    return printf_text(format, int(free), int(ids.size()));
}

std::string or_plain(std::string name, std::string_view plain) {
    // The plain look has the id "", and where the tables have no name for an id the given word
    // stands in.
    return name.empty() ? std::string(plain) : name;
}
std::string outfit_name(std::string_view id) {
    return or_plain(std::string(Outfits::display_name(id)), "Original");
}
std::string strokes_name(std::string_view id) {
    return or_plain(std::string(RankRewards::name_of("faca", id)), "Normal");
}
std::string paint_name(std::string_view id) { return or_plain(prize_name("carro", id), "Original"); }

std::string how_to_get(const Controls& ui, std::string_view kind, std::string_view id) {
    // An empty result means that there is nothing to tell: the item is owned already or, further
    // down, has neither a rank nor a tier as its source. A rank is looked at before a tier, and 0
    // is a valid value for both.
    if (BattlePass::owns(kind, id)) return "";
    const BattlePass::Source source = BattlePass::source_of(kind, id);
    if (source.rank >= 0)
        return printf_text("LIBERA EM %s (NÍVEL %d)",
                           to_upper(ui.translated(Progress::rank_name(source.rank))),
                           Progress::rank_first_level(source.rank));
    if (source.tier < 0) return "";
    // Tiers count from 0 but are shown from 1. For an item of tier 4, a player whose tier() is 4
    // reads "LIBERA NO NÍVEL 5 DO PASSE"; at 5 the tier is reached and the item only waits to be
    // collected.
    return source.tier < BattlePass::tier() ? "COLETE NO PASSE DE BATALHA"
                                            : printf_text("LIBERA NO NÍVEL %d DO PASSE", source.tier + 1);
}

// Leads to another view: its name, a line below it, and what is worn on the right.
class Shortcut : public Button {
public:
    Shortcut(const MenuKit& kit, std::string title, std::string line, std::string worn)
        : kit_(kit), title_(std::move(title)), line_(std::move(line)), worn_(std::move(worn)) {}
    void paint(Painter& p) override {
        const float w = size().x, h = size().y, pad = kit_._u(18);
        // The ground goes from 0.06 to 0.14 and the stripe at the left from 0.5 to full strength
        // as glow_ rises from 0 to 1.
        p.rect({0, 0, w, h}, white(0.06f + 0.08f * glow_));
        p.rect({0, 0, kit_._u(3), h}, MenuKit::ACCENT.with_alpha(0.5f + 0.5f * glow_));
        const Font& font = Font::standard();
        auto write = [&](const std::string& text, float top, float tall, float size, Color color,
                         Align align) {
            const int px = kit_._fs(size);
            // Capitals are made after the translation, so that the translated words get them too.
            p.text({pad, font.baseline(kit_._u(top), kit_._u(tall), px)}, to_upper(ui()->translated(text)),
                   {.size = px, .color = color, .align = align, .width = w - 2 * pad, .bold = true});
        };
        write(title_, 9, 28, 22, white(0.95f), Align::left);
        write(line_, 36, 20, 15, white(0.55f), Align::left);
        // Spans all 66 units that add_operators() gives a shortcut, and so stands level with the
        // middle of the two lines at the left.
        write(worn_, 0, 66, 18, MenuKit::HIGHLIGHT, Align::right);
    }

private:
    const MenuKit kit_;
    const std::string title_, line_, worn_;
};

}  // namespace

// The choice is stored before renew(), because fill() reads the sel_ fields for the hall, the
// title and the cards. The header only declares this template, so it can be used in this file
// alone.
template <class Choose>
std::function<void()> OperatorPage::then_renew(Choose choose) {
    return [this, choose] {
        choose();
        renew();
    };
}

// --- what the views share ----------------------------------------------------------------------------------

void OperatorPage::add_view_pills() {
    Row& row = contents().add<Row>(kit_._u(8));
    row.place(kit_.rect(kSide, kTop, kWide, 40));
    const bool vehicles = view_ == Look::veiculo;
    kit_.pill(row, "OPERADORES", !vehicles, [this] { vai_para(Look::op); });
    kit_.pill(row, "VEÍCULOS", vehicles, [this] { vai_para(Look::veiculo); });
    // The kinds of vehicle follow only in the vehicles' view; the empty control sets them apart
    // from the two pills that change the view.
    if (!vehicles) return;
    row.add<Control>().min_size.x = kit_._u(24);
    kit_.pill(row, "CARRO", veh_kind == "carro", [this] { mostra_veiculo("carro"); });
    kit_.pill(row, "JET-SKI", veh_kind == "jetski", [this] { mostra_veiculo("jetski"); });
}

void OperatorPage::add_back_pill() {
    Row& row = contents().add<Row>();
    row.place(kit_.rect(kSide, kTop, kWide, 40));
    // Goes through vai_para(), which keeps the soldier being looked at but puts the worn outfit
    // back on it.
    kit_.pill(row, "<  OPERADOR", false, [this] { vai_para(Look::op); });
}

void OperatorPage::add_title(std::string_view tag, std::string title, std::string_view kind,
                             std::string_view chosen) {
    Panel& plate = contents().add<Panel>(MenuKit::_flat(MenuKit::ACCENT).with_pad(kit_._u(10), kit_._u(2)));
    plate.pointer = Pointer::ignored;
    // Has no size of its own: the label and the pad decide it, as the length of the translated tag
    // is not known here.
    plate.place(kit_.rect(kSide, kTitle, 0, 0));
    MenuKit::_label(plate, to_upper(ui()->translated(tag)), kit_._fs(17), {0.09f, 0.05f, 0.02f}, true);
    MenuKit::_label(contents(), to_upper(ui()->translated(title)), kit_._fs(58), white(1), true)
        .place(kit_.rect(kSide, kTitle + 30, kWide, 66));
    MenuKit::_label(contents(), count_of(kind, "LIBERADOS  %d / %d"), kit_._fs(17), white(0.6f), true)
        .place(kit_.rect(kSide, kTitle + 104, 300, 24));
    Label& how =
        MenuKit::_label(contents(), how_to_get(*ui(), kind, chosen), kit_._fs(19), MenuKit::ACCENT, true);
    how.align = Align::right;
    // Begins at 340, where the count ends, and is 530 wide. Its right end at 870 is also that of
    // the line below, 40 + 830.
    how.place(kit_.rect(kSide + 300, kTitle + 103, kWide - 320, 26));
    contents().add<Panel>(MenuKit::_flat(white(0.16f))).place(kit_.rect(kSide, kTitle + 134, kWide - 20, 1));
}

Grid& OperatorPage::add_grid() {
    ScrollArea& area = contents().add<ScrollArea>();
    // renew() finds the place of a scroll area by its name. With the view in it, as in "grade 1"
    // for the outfits, a choice keeps the place, while another view does not take it over. Both
    // kinds of vehicle share "grade 3".
    area.name = "grade " + std::to_string(int(view_));
    // Each pair is a share of the page and an offset in pixels, for left, top, right and bottom.
    // The foot thus stays 36 units above the lower edge at any height of the page.
    area.place({0, kit_._u(kSide)}, {0, kit_._u(kGrid)}, {0, kit_._u(kSide + kWide)}, {1, -kit_._u(kBottom)});
    Column& column = area.add<Column>(kit_._u(14));
    // Four cards of 200 and three gaps of 10 make 830 units, as wide as the line under the title.
    // The column around the grid leaves room for a text below it.
    Grid& grid = column.add<Grid>(4, Vec2(kit_._u(kGap)));
    grid.lie_x = Lie::begin;
    return grid;
}

Control& OperatorPage::add_card(Control& parent, Vec2 size, const Item& item, std::function<void()> choose,
                                std::function<void()> equip) {
    CardLook look;
    look.lines = {{item.title, 16, 29, white(item.locked ? 0.6f : 1)}};
    look.band = kBand;
    look.edge = MenuKit::ACCENT, look.edge_width = 4;
    look.picture = {0, 0, 0, 0};
    look.chosen = item.chosen, look.locked = item.locked;
    // What is worn shows the check even if it counts as locked.
    look.mark = item.equipped ? Mark::check : item.locked ? Mark::cadeado : Mark::none;
    look.mark_color = item.equipped ? ORANGE_CHECK : white(1);
    look.mark_left = true;
    // Only a card that is chosen, free and not yet worn can be equipped. The first press on a card
    // therefore just chooses it, and renew() then makes it anew with the button.
    const bool offers = item.chosen && !item.locked && !item.equipped;
    Card& card = parent.add<Card>(
        kit_, std::move(look),
        make<PortraitTile>([kind = std::string(item.portrait), a = std::string(item.a),
                            b = std::string(item.b)] { return Retratos::get_tex(kind, a, b); }));
    card.min_size = {kit_._u(size.x), kit_._u(size.y)};
    card.lie_x = card.lie_y = Lie::begin;
    // The whole card equips as well once it offers to. `equip` is copied here because the button
    // below still needs it and takes it by move.
    MenuKit::sounding(card, offers ? equip : std::move(choose));
    // Stands between 82 and 44 units above the foot of the card, 6 clear of the band of 38 that
    // carries the title.
    if (offers)
        kit_.deed(card, "EQUIPAR", MenuKit::VERDE_OK.scaled(0.92f), MenuKit::Deed::goes, std::move(equip))
            .place({0, kit_._u(8)}, {1, -kit_._u(kBand + 44)}, {1, -kit_._u(8)}, {1, -kit_._u(kBand + 6)});
    return card;
}

// --- the views ---------------------------------------------------------------------------------------------

void OperatorPage::add_operators() {
    add_view_pills();
    MenuKit::_label(contents(), to_upper(ui()->translated(Skins::display_name(sel_skin))), kit_._fs(76),
                    white(1), true)
        .place(kit_.rect(kSide, 164, kWide, 84));
    if (!BattlePass::skin_allowed(sel_skin)) {
        std::string how = BattlePass::skin_lock_text(sel_skin);  // "  (patente Major)"
        std::erase_if(how, [](char c) { return c == '(' || c == ')'; });
        // "  (patente Major)" has lost its brackets by now and loses its leading spaces here,
        // which gives "LIBERA: PATENTE MAJOR" if the translation changes nothing. For a text of
        // spaces alone the search finds nothing and all of it is erased.
        how.erase(0, how.find_first_not_of(' '));
        MenuKit::_label(contents(), "LIBERA: " + to_upper(ui()->translated(how)), kit_._fs(22),
                        MenuKit::ACCENT, true)
            .place(kit_.rect(kSide, 250, kWide, 30));
    }

    const std::string worn = strokes_name(BattlePass::gear("faca"));
    // In this view sel_outfit is what is worn, as both take_worn() and vai_para() read it anew on
    // the way here.
    Shortcut& outfits = contents().add<Shortcut>(kit_, "ROUPAS", count_of("roupa", "%d / %d LIBERADAS"),
                                                 outfit_name(sel_outfit));
    outfits.place(kit_.rect(kSide, 300, 440, 66));
    MenuKit::sounding(outfits, [this] { vai_para(Look::roupa); });
    // The name of the strokes takes the second line here, so the right side stays empty.
    Shortcut& strokes = contents().add<Shortcut>(kit_, "GOLPE", worn, "");
    strokes.place(kit_.rect(kSide, 376, 440, 66));
    MenuKit::sounding(strokes, [this] { vai_para(Look::golpe); });

    const std::vector<std::string>& all = Skins::available();
    const auto allowed =
        std::ranges::count_if(all, [](const auto& skin) { return BattlePass::skin_allowed(skin); });
    // The strip of faces hangs from the foot of the page: 36 + 205 + 14 puts its top 255 units
    // above it, and the count stands between 289 and 261.
    const float bottom = kBottom + kFace.y + 14;
    MenuKit::_label(contents(), printf_text("OPERADORES  %d / %d", int(allowed), int(all.size())),
                    kit_._fs(19), white(0.75f), true)
        .place({0, kit_._u(kSide)}, {1, -kit_._u(bottom + 34)}, {0, kit_._u(kSide + kWide)},
               {1, -kit_._u(bottom + 6)});
    ScrollArea& area = contents().add<ScrollArea>(true);
    // From 255 down to 22 above the foot the area is 233 units tall, 28 more than a face card.
    area.place({0, kit_._u(kSide)}, {1, -kit_._u(bottom)}, {0, kit_._u(kSide + kWide + 24)},
               {1, -kit_._u(kBottom - 14)});
    Row& row = area.add<Row>(kit_._u(kGap));
    const std::string player = Skins::player_skin();
    for (const std::string& skin : all)
        add_card(row, kFace,
                 {.title = Skins::display_name(skin),
                  .portrait = "rosto",
                  .a = skin,
                  .locked = !BattlePass::skin_allowed(skin),
                  .equipped = skin == player,
                  .chosen = skin == sel_skin},
                 then_renew([this, skin] { sel_skin = skin; }), [this, skin] { equipa_operador(skin); });
}

void OperatorPage::add_outfits() {
    add_back_pill();
    // The soldier's name serves as the tag, since the outfits are shown on the one being looked
    // at, even if it is still locked.
    add_title(Skins::display_name(sel_skin), outfit_name(sel_outfit), "roupa", sel_outfit);
    Grid& grid = add_grid();
    const std::string worn = Skins::player_outfit();
    // The lambdas keep id as a view, so the text behind it has to live as long as the cards. The
    // same holds for the strokes and the paints.
    for (std::string_view id : with_plain("roupa"))
        add_card(grid, kBody,
                 {.title = outfit_name(id),
                  .portrait = "corpo",
                  .a = sel_skin,
                  .b = id,
                  .locked = !BattlePass::owns("roupa", id),
                  .equipped = id == worn,
                  .chosen = id == sel_outfit},
                 then_renew([this, id] { sel_outfit = id; }), [this, id] { equipa_roupa(id); });
}

void OperatorPage::add_strokes() {
    add_back_pill();
    // Strokes are owned and worn under the kind "faca"; the knife itself comes from
    // BattlePass::knife() and is only what the portraits show them on.
    add_title("GOLPE", strokes_name(sel_golpe), "faca", sel_golpe);
    Grid& grid = add_grid();
    const std::string worn = BattlePass::gear("faca");
    for (std::string_view id : with_plain("faca"))
        add_card(grid, kBody,
                 {.title = strokes_name(id),
                  .portrait = "faca",
                  .a = BattlePass::knife(),
                  .b = id,
                  .locked = !BattlePass::owns("faca", id),
                  .equipped = id == worn,
                  .chosen = id == sel_golpe},
                 then_renew([this, id] { sel_golpe = id; }), [this, id] { equipa_golpe(id); });
    // Goes into the column that add_grid() put around the grid, so it follows the last row of
    // cards and scrolls with them.
    MenuKit::_label(*grid.nearest_above<Column>(),
                    "Faíscas no golpe e, nas maiores, chama na lâmina ao inspecionar.", kit_._fs(17),
                    white(0.6f));
}

void OperatorPage::add_paints() {
    add_view_pills();
    add_title(veh_kind == "jetski" ? "PINTURA DO JET-SKI" : "PINTURA DO CARRO", paint_name(sel_paint),
              "carro", sel_paint);
    Grid& grid = add_grid();
    // Both kinds of vehicle share the paints owned under "carro", but each wears its own. A paint
    // that is equipped on the car is thus free for the jet-ski too, yet not marked as worn there.
    const std::string worn = BattlePass::vehicle_paint(veh_kind);
    for (std::string_view id : with_plain("carro"))
        add_card(grid, kVehicle,
                 {.title = paint_name(id),
                  .portrait = "veiculo",
                  .a = veh_kind,
                  .b = id,
                  .locked = !BattlePass::owns("carro", id),
                  .equipped = id == worn,
                  .chosen = id == sel_paint},
                 then_renew([this, id] { sel_paint = id; }), [this, id] { equipa_pintura(id); });
}

}  // namespace game
