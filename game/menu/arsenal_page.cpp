/*
 * Runs the armoury page of the menu: the player picks a tab, a gun, a skin, a knife or an effect,
 * and the page shows it. The handlers change the selection members or the stored equipment and
 * then call renew(), while fill() puts the texts, the lower band and the stage together from that
 * state. What is looked at and what is equipped are separate: _sel_skin matters while the skin
 * list is open, BattlePass holds the equipped one. The stage is made in opened() and must exist
 * before fill() uses it.
 */
#include "game/menu/arsenal_page.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/progress.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/settings.h"
#include "game/core/tables/knives.h"
#include "game/core/tables/weapon_data.h"
#include "game/menu/arsenal_stage.h"
#include "game/menu/weapon_stats.h"
#include "game/menu/weapon_texts.h"

namespace game {

// --- what is chosen ----------------------------------------------------------------------------------------

void ArsenalPage::seleciona_aba(int tab) {
    // Out-of-range tabs are pulled in: -1 becomes 0 and 9 becomes 7. Tabs 0 to 5 index CATS, and
    // front() below needs at least one gun in each of those classes.
    _cat = std::clamp(tab, 0, ABA_EFEITOS);
    _skins_abertas = false;
    if (_cat < ABA_FACA) _sel = CATS[size_t(_cat)].weapons.front();
    if (_cat == ABA_FACA) _sel_faca = BattlePass::knife();
    if (_cat == ABA_EFEITOS) _sel_efeito = {"tiro", BattlePass::gear("tiro")};
    renew();
}

void ArsenalPage::seleciona_arma(std::string_view weapon) {
    _sel = weapon;
    renew();
}

// Starts the preview from the equipped skin. _sel_skin has to be set before renew(), because
// shown_skin() reads it as soon as the list counts as open.
void ArsenalPage::abre_skins() {
    _skins_abertas = true;
    _sel_skin = BattlePass::skin_for(_sel);
    renew();
    // Only after renew(), so that the scrolling works with the row as it now stands; skipped while
    // either pointer is null.
    if (cards_ && chosen_card_) cards_->show(*chosen_card_);
}

// _sel_skin keeps its value but no longer counts: shown_skin() goes back to the equipped skin, and
// the next abre_skins() overwrites it.
void ArsenalPage::fecha_skins() {
    _skins_abertas = false;
    renew();
}

void ArsenalPage::equipa_skin(std::string_view skin) {
    if (!BattlePass::owns("arma", skin)) return;
    _sel_skin = skin;
    BattlePass::set_weapon_skin(_sel, _sel_skin);
    renew();
    changed();
}

void ArsenalPage::usa_em_todas() {
    if (!BattlePass::owns("arma", _sel_skin)) return;
    // The page is renewed once after the loop, not for each gun.
    for (std::string_view weapon : arsenal_weapons()) BattlePass::set_weapon_skin(weapon, _sel_skin);
    renew();
    changed();
}

void ArsenalPage::equipa_faca(std::string_view model) {
    GameSettings::set_value("knife_model", std::string(model));
    renew();
}

void ArsenalPage::equipa_efeito(std::string_view kind, std::string_view id) {
    // An empty id is the normal look and needs no rank; other ids must have been reached.
    if (!id.empty() && !RankRewards::reached(kind, id)) return;
    BattlePass::set_gear(kind, id);
    renew();
}

std::string ArsenalPage::shown_skin() const {
    return _skins_abertas ? _sel_skin : BattlePass::skin_for(_sel);
}

// --- the page ----------------------------------------------------------------------------------------------

void ArsenalPage::opened() {
    add<Panel>(MenuKit::_flat({0.02f, 0.02f, 0.025f})).fill_parent();
    stage_ = &add<ArsenalStage>();
    stage_->fill_parent();
    add<Canvas>([](Painter& p, Vec2 size) { MenuKit::shade_stage(p, size, 0.55f); }).fill_parent();
}

void ArsenalPage::fill() {
    _textos();
    _baixo();
    _mostra_arma();
}

// The effects tab has no object of its own, so it takes the second branch and keeps the last
// chosen gun on the stage.
void ArsenalPage::_mostra_arma() {
    if (_cat == ABA_FACA)
        stage_->show_knife(_sel_faca);
    else
        stage_->show_gun(_sel, shown_skin());
}

// --- the texts ---------------------------------------------------------------------------------------------

void ArsenalPage::_textos() {
    Column& column = contents().add<Column>(kit_._u(6));
    column.place(kit_.rect(40, 112, 560, 0));
    if (_cat < ABA_FACA) return describe_weapon(column);
    _cat == ABA_FACA ? describe_knife(column) : describe_effect(column);
}

void ArsenalPage::add_words(Column& column, std::string_view tag, std::string title, std::string_view line,
                            std::string text) {
    Panel& plate = column.add<Panel>(MenuKit::_flat(MenuKit::ACCENT).with_pad(kit_._u(10), kit_._u(2)));
    plate.pointer = Pointer::ignored;
    plate.lie_x = Control::Lie::begin;
    MenuKit::_label(plate, std::string(tag), kit_._fs(17), {0.09f, 0.05f, 0.02f}, true);
    // Translated before it is put in capitals, so the lookup gets the text as it was written.
    MenuKit::_label(column, to_upper(ui()->translated(title)), kit_._fs(68), white(1), true);
    if (!line.empty())
        MenuKit::_label(column, to_upper(ui()->translated(line)), kit_._fs(18), MenuKit::HIGHLIGHT, true);
    Margin& room = column.add<Margin>(0, kit_._u(8), 0, kit_._u(8));
    MenuKit::_label(room, std::move(text), kit_._fs(19), white(0.78f)).wraps = true;
}

void ArsenalPage::describe_weapon(Column& column) {
    const WeaponDef& def = WeaponData::get_def(_sel);
    const WeaponText* words = WEAPON_TEXTS.find(_sel);  // a new gun may have none yet
    const std::string skin = shown_skin();
    const std::string skin_line =
        "SKIN: " + (skin.empty() ? "ORIGINAL" : std::string(WeaponData::skin_name(skin)));
    // Without a text entry the class title stands in for the role, and the description stays
    // empty.
    add_words(column, words ? words->role : CATS[size_t(_cat)].title, std::string(def.name), skin_line,
              std::string(words ? words->text : ""));
    column.add<WeaponStats>(kit_, def);
}

void ArsenalPage::describe_knife(Column& column) {
    const KnifeModel* knife = KNIVES.find(_sel_faca);
    add_words(column, "FACA", std::string(knife ? knife->name : ""), "",
              "A faca que aparece na sua mão. O efeito dela no golpe se escolhe em GOLPE, na aba OPERADOR.");
}

void ArsenalPage::describe_effect(Column& column) {
    const auto& [kind, id] = _sel_efeito;
    const bool shot = kind == "tiro";
    const std::string title(id.empty() ? "Normal" : RankRewards::name_of(kind, id));
    const std::string about = shot ? "Cor do traçante e do clarão dos seus tiros."
                                   : "Só o rastro no ar muda: a explosão e a fumaça continuam iguais.";
    add_words(column, shot ? "TRAÇANTE DO TIRO" : "RASTRO DA GRANADA", title, "",
              about + " Veja em movimento na aba CARREIRA.");
    // The rank line is only for effects still locked, by the same test that equipa_efeito() uses
    // to refuse them.
    if (id.empty() || RankRewards::reached(kind, id)) return;
    const int rank = BattlePass::source_of(kind, id).rank;
    const std::string name = to_upper(ui()->translated(Progress::rank_name(rank)));
    MenuKit::_label(column, printf_text("LIBERA EM %s (NÍVEL %d)", name, Progress::rank_first_level(rank)),
                    kit_._fs(20), MenuKit::ACCENT, true);
}

}  // namespace game
