#include "game/menu/pass_page.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/scene/sound.h"
#include "game/core/sound/combat_sounds.h"
#include "game/core/tables/weapon_data.h"
#include "game/core/tables/weapon_skins.h"
#include "game/menu/prize_stage.h"
#include "game/menu/tier_card.h"
#include "game/menu/weapon_texts.h"

namespace game {
namespace {

constexpr float kSide = MenuKit::SIDE, kArrow = 60, kGap = 10, kCard = 196, kRise = 14, kRowTop = 258;
constexpr float kPrize = 0.58f;  // where it stands, as a share of the width

struct Sample {
    std::string gun = "ak47";
};

const PassReward& reward_of(int tier) { return BattlePass::REWARDS[size_t(tier)]; }

std::string short_name(const PassReward& reward) {
    const std::string name = BattlePass::reward_name(reward);
    return name.substr(0, name.find(" ("));
}

std::string description(const PassReward& reward) {
    if (reward.kind == "roupa")
        return "Roupa para qualquer operador: pinta o uniforme por cima do personagem escolhido.";
    if (reward.kind == "carro")
        return "Vale para o carro e o jet-ski. Aqui equipa no carro; o jet-ski escolhe na aba OPERADOR, em "
               "VEÍCULOS.";
    if (reward.kind == "xp") return "XP para a carreira, na hora em que coletar.";
    const auto* skin = WeaponData::SKINS.find(reward.id);
    return std::string("Vale para todas as armas (fuzis, submetralhadoras, escopeta, sniper e pistolas).") +
           (skin && skin->flow > 0 ? " Skin animada." : "");
}

void paint_ground(Painter& p, Vec2 size) {
    const float w = size.x, h = size.y;
    p.rect({0, 0, w, h}, {0.045f, 0.02f, 0.014f});
    const Color accent = MenuKit::ACCENT;
    auto glow = [&](float reach, Color inside, Color rim) {
        p.ellipse_gradient({(kPrize - 0.5f * reach) * w, (0.42f - 0.5f * reach) * h, reach * w, reach * h},
                           inside, rim);
    };
    auto darkened = [&](float by) {
        return Color{accent.r * (1 - by), accent.g * (1 - by), accent.b * (1 - by)};
    };
    glow(1, darkened(0.45f).with_alpha(0.9f), darkened(0.8f).with_alpha(0));
    glow(0.5f, accent.with_alpha(0.75f), accent.with_alpha(0));
}

}  // namespace

std::string& PassPage::arma_amostra() { return Game::current().state<Sample>().gun; }

void PassPage::opened() {
    if (_sel < 0) {  // what there is to collect, else what comes next
        const std::vector<int> waiting = BattlePass::claimable();
        _sel = waiting.empty() ? std::min(BattlePass::tier(), BattlePass::TIERS - 1) : waiting.front();
        _page = _sel / POR_PAGINA;
    }
    add<Canvas>(paint_ground).fill_parent();
    stage_ = &add<Turntable>();
    stage_->fill_parent();
    place_prize_stage(*stage_);
    add<Canvas>([](Painter& p, Vec2 size) { MenuKit::shade_stage(p, size, 0.5f); }).fill_parent();
    add_notice();
}

void PassPage::fill() {
    add_info();
    add_progress();
    add_cards();
    if (reward_of(_sel).kind == "arma") add_gun_choice();
    show_prize(*stage_, _sel, reward_of(_sel), arma_amostra());
    notice_->move_to_front();  // the contents are new, and would lie on it
}

bool PassPage::pointer_event(const InputEvent& event, Vec2) {
    if (!event.is_wheel()) return false;
    const int before = _page;
    if (event.pressed) vai_pagina(_page + (event.code == mouse::wheel_down ? 1 : -1));
    if (_page != before) MenuKit::click();
    return true;
}

// --- choosing ------------------------------------------------------------------------------------------------

void PassPage::seleciona(int tier) {
    _sel = std::clamp(tier, 0, BattlePass::TIERS - 1);
    _page = _sel / POR_PAGINA;
    renew();
}

void PassPage::vai_pagina(int page) {
    page = std::clamp(page, 0, LAST_PAGE);
    if (std::exchange(_page, page) != page) renew();
}

void PassPage::troca_arma(int step) {
    const std::vector<std::string_view> guns = arsenal_weapons();
    const int count = int(guns.size());
    int at = int(std::ranges::find(guns, arma_amostra()) - guns.begin()) % count;
    arma_amostra() = guns[size_t((at + step + count) % count)];
    renew();
}

// --- what was won --------------------------------------------------------------------------------------------

void PassPage::_collect(int tier) {
    if (!BattlePass::claim(tier)) return;
    const PassReward& reward = reward_of(tier);
    collected(to_upper(ui()->translated(reward_kind(reward.kind).label)) + "  -  " +
              to_upper(ui()->translated(short_name(reward))));
}

void PassPage::_collect_all() {
    const std::vector<int> waiting = BattlePass::claimable();
    if (waiting.empty()) return;
    for (int tier : waiting) BattlePass::claim(tier);
    collected(waiting.size() > 1
                  ? printf_text("%d PRÊMIOS COLETADOS", int(waiting.size()))
                  : to_upper(ui()->translated(BattlePass::reward_name(reward_of(waiting.front())))));
}

void PassPage::collected(const std::string& line) {
    show_notice(line);
    auto sound = make<SoundPlayer>();
    sound->sound = CombatSounds::killmark_sound(true);
    sound->pitch = 0.8f;
    sound->frees_itself = true;
    game().scene()->add(std::move(sound)).play();  // it outlasts the tab
    renew();
    changed();
}

void PassPage::_equip(int tier) {
    const PassReward& reward = reward_of(tier);
    if (reward.kind == "xp") return;
    const std::string_view id = TierCard::state_of(tier).worn ? std::string_view() : reward.id;
    if (reward.kind == "roupa") BattlePass::set_outfit(id);
    if (reward.kind == "carro") BattlePass::set_car_paint(id);
    if (reward.kind == "arma")
        for (std::string_view gun : arsenal_weapons()) BattlePass::set_weapon_skin(gun, id);
    renew();
    changed();
}

void PassPage::add_notice() {
    notice_ = &add<Panel>(MenuKit::_flat({0.03f, 0.03f, 0.035f, 0.96f}, OURO, 2));
    notice_->pointer = Pointer::ignored;
    notice_->set_visible(false);
}

void PassPage::show_notice(const std::string& line) {
    while (!notice_->children().empty()) notice_->children().back()->free_now();
    notice_->style.with_pad(kit_._u(36), kit_._u(18));
    Column& column = notice_->add<Column>(kit_._u(4));
    MenuKit::_label(column, "PRÊMIO COLETADO!", kit_._fs(30), OURO, true).align = Align::center;
    Label& name = MenuKit::_label(column, line, kit_._fs(22), white(1), true);
    name.align = Align::center;
    name.translated = false;
    const float half = std::ceil(notice_->wanted_size().x / 2);
    notice_->place({0.5f, -half}, {0.3f, 0}, {0.5f, half}, {0.3f, 0});
    notice_->set_opacity(1);
    notice_->set_visible(true);
    notice_fade_.stop();
    notice_fade_ = Tween(*notice_)
                       .wait(2)
                       .run(0.5f, Curve::linear, [it = notice_](float gone) { it->set_opacity(1 - gone); })
                       .then([it = notice_] { it->set_visible(false); })
                       .running();
}

// --- the chosen tier -----------------------------------------------------------------------------------------

void PassPage::add_info() {
    const PassReward& reward = reward_of(_sel);
    const RewardKind& kind = reward_kind(reward.kind);
    Column& words = contents().add<Column>(kit_._u(4));
    words.place(kit_.rect(kSide, 112, 560, 0));
    Panel& plate = words.add<Panel>(MenuKit::_flat(kind.color).with_pad(kit_._u(10), kit_._u(2)));
    plate.pointer = Pointer::ignored;
    plate.lie_x = Lie::begin;
    MenuKit::_label(plate, to_upper(ui()->translated(kind.label)), kit_._fs(17), {0.06f, 0.04f, 0.03f}, true);
    MenuKit::_label(words, printf_text("NÍVEL %d", _sel + 1), kit_._fs(24), white(0.85f), true);
    MenuKit::_label(words, to_upper(ui()->translated(short_name(reward))), kit_._fs(58), white(1), true)
        .wraps = true;

    Margin& narrow = words.add<Margin>(0, 0, kit_._u(80), 0);
    Column& column = narrow.add<Column>(kit_._u(16));
    MenuKit::_label(column, description(reward), kit_._fs(19), white(0.78f)).wraps = true;
    add_deeds(column);
    const bool complete = BattlePass::is_complete();
    MenuKit::_label(column,
                    complete ? "BÔNUS LIBERADO: operadora SWAT Feminina (aba OPERADOR)"
                             : "BÔNUS: colete os 30 primeiros níveis e ganhe a operadora SWAT Feminina",
                    kit_._fs(16), complete ? OURO : white(0.5f), true)
        .wraps = true;
}

void PassPage::add_deeds(Column& column) {
    const TierCard::State state = TierCard::state_of(_sel);
    Row& row = column.add<Row>(kit_._u(16));
    using Deed = MenuKit::Deed;
    auto deed = [&](std::string text, Color fill, Deed kind, auto action) {
        kit_.deed(row, std::move(text), fill, kind, action).min_size = {kit_._u(240), kit_._u(48)};
    };
    if (state.collectable)
        return deed("COLETAR", MenuKit::ACCENT, Deed::collects, [this] { _collect(_sel); });
    if (!state.collected) {
        MenuKit::_label(row, printf_text("LIBERA NO NÍVEL %d", _sel + 1), kit_._fs(22), white(0.55f), true);
        return;
    }
    if (reward_of(_sel).kind != "xp") {
        if (state.worn)
            deed("EQUIPADO", MenuKit::VERDE_OK, Deed::equips, [this] { _equip(_sel); });
        else
            deed("EQUIPAR", white(0.16f), Deed::equips, [this] { _equip(_sel); });
    }
    MenuKit::_label(row, "COLETADO", kit_._fs(20), MenuKit::VERDE_OK, true);
}

void PassPage::add_gun_choice() {
    constexpr float kWide = 400, kHigh = 44;
    const std::vector<std::string_view> guns = arsenal_weapons();
    const int at = int(std::ranges::find(guns, arma_amostra()) - guns.begin());
    Row& row = contents().add<Row>(kit_._u(6));
    row.place({kPrize, -kit_._u(kWide / 2)}, {1, -kit_._u(322)}, {kPrize, kit_._u(kWide / 2)},
              {1, -kit_._u(322 - kHigh)});
    auto arrow = [&](std::string text, int step) {
        kit_.pill(row, std::move(text), false, [this, step] { troca_arma(step); }).min_size.x =
            kit_._u(kHigh);
    };
    arrow("<", -1);
    Panel& box = row.add<Panel>(MenuKit::_flat({0.03f, 0.035f, 0.045f, 0.86f}));
    box.pointer = Pointer::ignored;
    box.grows_x = true;
    const std::string name = to_upper(WeaponData::get_def(arma_amostra()).name);
    MenuKit::_label(box, printf_text("%s   (%d/%d)", name, at + 1, int(guns.size())), kit_._fs(18),
                    white(0.95f), true)
        .align = Align::center;
    arrow(">", 1);
}

// --- how far the player is -----------------------------------------------------------------------------------

void PassPage::add_progress() {
    constexpr float kWide = 420;
    const int tier = BattlePass::tier();
    const bool all = tier >= BattlePass::TIERS;
    Column& column = contents().add<Column>(kit_._u(12));
    column.place({1, -kit_._u(kSide + kWide)}, {0, kit_._u(112)}, {1, -kit_._u(kSide)}, {0, kit_._u(112)});
    Panel& panel =
        column.add<Panel>(MenuKit::_flat({0.03f, 0.03f, 0.035f, 0.8f}).with_pad(kit_._u(20), kit_._u(14)));
    panel.pointer = Pointer::ignored;
    Column& lines = panel.add<Column>(kit_._u(8));
    MenuKit::_label(lines, printf_text("NÍVEL %d / %d", tier, BattlePass::TIERS), kit_._fs(28), OURO, true);
    ProgressBar& bar = lines.add<ProgressBar>();
    bar.min_size.y = kit_._u(10);
    bar.back = MenuKit::_flat(white(0.14f));
    bar.front = MenuKit::_flat(MenuKit::ACCENT);
    bar.set_value(all ? 1 : float(BattlePass::tier_xp()) / float(BattlePass::XP_PER_TIER));
    MenuKit::_label(lines,
                    all ? "Passe completo!"
                        : printf_text("%d / %d XP para o nível %d", BattlePass::tier_xp(),
                                      BattlePass::XP_PER_TIER, tier + 1),
                    kit_._fs(17), white(0.8f));
    if (const int waiting = int(BattlePass::claimable().size()); waiting > 0)
        kit_.deed(column, printf_text("COLETAR TUDO (%d)", waiting), MenuKit::ACCENT, MenuKit::Deed::collects,
                  [this] { _collect_all(); })
            .min_size.y = kit_._u(48);
}

// --- the cards -----------------------------------------------------------------------------------------------

void PassPage::add_arrow(int step, bool enabled, float x) {
    ButtonStyle style(kit_._fs(30));
    style.bold = true;
    style.disabled = MenuKit::_flat(white(0.03f));
    style.text_disabled = white(0.15f);
    Button& arrow = contents().add<Button>(step < 0 ? "<" : ">", style);
    arrow.place({0, x}, {1, -kit_._u(kRowTop)}, {0, x + kit_._u(kArrow)}, {1, -kit_._u(kRowTop - kCard)});
    arrow.set_disabled(!enabled);
    MenuKit::sounding(arrow, [this, step] { vai_pagina(_page + step); });
}

void PassPage::add_cards() {
    const float first = kSide + kArrow + kGap;
    const float width = (kit_.window.x - 2 * kit_._u(first) - (POR_PAGINA - 1) * kit_._u(kGap)) / POR_PAGINA;
    add_arrow(-1, _page > 0, kit_._u(kSide));
    add_arrow(1, _page < LAST_PAGE, kit_.window.x - kit_._u(kSide + kArrow));
    const int from = _page * POR_PAGINA, end = std::min(from + POR_PAGINA, BattlePass::TIERS);
    for (int tier = from; tier < end; ++tier) {
        TierCard::State state = TierCard::state_of(tier);
        state.chosen = tier == _sel;
        TierCard& card = contents().add<TierCard>(kit_, tier, state, arma_amostra());
        const float x = kit_._u(first) + float(tier - from) * (width + kit_._u(kGap));
        card.place({0, x}, {1, -kit_._u(kRowTop + (state.chosen ? kRise : 0))}, {0, x + width},
                   {1, -kit_._u(kRowTop - kCard)});
        MenuKit::sounding(card, [this, tier, state] {
            if (state.chosen && state.collectable)
                _collect(tier);
            else
                seleciona(tier);
        });
    }
    Label& where = MenuKit::_label(
        contents(),
        printf_text("PÁGINA %d / %d   -   NÍVEIS %d A %d", _page + 1, LAST_PAGE + 1, from + 1, end),
        kit_._fs(16), white(0.6f), true);
    where.align = Align::center;
    where.place({0, 0}, {1, -kit_._u(kRowTop - kCard - 10)}, {1, 0}, {1, -kit_._u(kRowTop - kCard - 36)});
}

}  // namespace game
