/*
 * Keeps what the player is looking at apart from what is worn, and shows it in the hall. Views and
 * cards set the sel_ fields and call renew(), whose fill() aims the camera, puts the soldier or
 * the vehicle there and adds the contents of the view. The equipa_ methods check that an item may
 * be used before they store it and renew the page. take_worn() at opening and _show_hero() at
 * closing drop what was only looked at.
 */
#include "game/menu/operator_page.h"

#include "game/core/career/battle_pass.h"
#include "game/core/settings.h"
#include "game/menu/hangar.h"
#include "game/player/body/skins.h"

namespace game {

// --- what is chosen ----------------------------------------------------------------------------------------

void OperatorPage::take_worn() {
    view_ = Look::op;
    sel_skin = Skins::player_skin();
    sel_outfit = Skins::player_outfit();
    sel_golpe = BattlePass::gear("faca");
}

void OperatorPage::opened() { take_worn(); }

void OperatorPage::reopened() {
    take_worn();
    // open() returns right after reopened(), so the page has to be filled again here.
    renew();
}

void OperatorPage::closed() {
    view_ = Look::op;
    hall->_show_hero();  // no preview outlives the page
}

// A soldier that is only being looked at stays in the other views.
void OperatorPage::vai_para(Look view) {
    view_ = view;
    if (view == Look::veiculo)
        sel_paint = BattlePass::vehicle_paint(veh_kind);
    else
        sel_outfit = Skins::player_outfit();
    if (view == Look::golpe) sel_golpe = BattlePass::gear("faca");
    renew();
}

void OperatorPage::mostra_veiculo(std::string_view kind) {
    // Has to be set first, as vai_para() reads the paint of this kind.
    veh_kind = kind;
    vai_para(Look::veiculo);
}

void OperatorPage::equipa_operador(std::string_view skin) {
    if (!BattlePass::skin_allowed(skin)) return;
    sel_skin = skin;
    GameSettings::set_value("player_skin", sel_skin);
    renew();
    changed();
}

void OperatorPage::equipa_roupa(std::string_view outfit) {
    if (!BattlePass::owns("roupa", outfit)) return;
    BattlePass::set_outfit(outfit);
    renew();
    changed();
}

void OperatorPage::equipa_golpe(std::string_view strokes) {
    if (!BattlePass::owns("faca", strokes)) return;
    BattlePass::set_gear("faca", strokes);
    renew();
}

void OperatorPage::equipa_pintura(std::string_view paint) {
    if (!BattlePass::owns("carro", paint)) return;
    BattlePass::set_vehicle_paint(veh_kind, paint);
    renew();
    changed();
}

// --- the page ----------------------------------------------------------------------------------------------

void OperatorPage::fill() {
    aim_hall();
    add_shade();
    switch (view_) {
        case Look::op: return add_operators();
        case Look::roupa: return add_outfits();
        case Look::golpe: return add_strokes();
        case Look::veiculo: return add_paints();
    }
}

void OperatorPage::aim_hall() const {
    switch (view_) {  // degrees, rad, share of the width to the right
        case Look::op: hall->op_camera(Hangar::JOGAR_FOV, Hangar::JOGAR_TILT, 0.05f); break;
        case Look::roupa:
        case Look::golpe: hall->op_camera(24, -0.075f, 0.2f); break;
        case Look::veiculo: hall->op_camera(30, -0.11f, 0.2f); break;
    }
    if (view_ == Look::veiculo)
        hall->op_mostra_veiculo(veh_kind, sel_paint);
    else
        hall->op_mostra_operador(sel_skin, sel_outfit);
}

void OperatorPage::add_shade() {  // texts stand out from the hall
    contents()
        .add<Canvas>([](Painter& p, Vec2 size) {
            constexpr Color kNight{0.012f, 0.02f, 0.03f};
            // On a page 1920 wide the shade ends at 1190 and bends at 738: its alpha falls from
            // 0.88 to 0.55 up to there, then to 0.
            const float w = 0.62f * size.x, turn = 0.62f * w;
            const Color left = kNight.with_alpha(0.88f), middle = kNight.with_alpha(0.55f),
                        none = kNight.with_alpha(0);
            p.rect_gradient({0, 0, turn, size.y}, left, middle, middle, left);
            p.rect_gradient({turn, 0, w - turn, size.y}, middle, none, none, middle);
        })
        .fill_parent();
}

}  // namespace game
