/*
 * Lists the actions of the game with their default keys, mouse button and pad control, and
 * publishes them as ACTIONS. The player's own binds are saved under the ids in the first column,
 * so renaming an id leaves those binds behind and the action falls back to its defaults.
 */
#include "game/core/input_setup.h"

namespace game {
namespace {

constexpr Binding button(PadButton b) { return {Binding::Kind::pad_button, static_cast<int>(b), 1}; }
// The way picks the half of the axis: left_y with -1 walks forward, with 1 back.
constexpr Binding axis(PadAxis a, int way) { return {Binding::Kind::pad_axis, static_cast<int>(a), way}; }

// The columns are id, label, keys, mouse button, pad control and pad label. A mouse button of 0
// means none. A row that ends early, such as "prone", has no pad control, and its empty pad label
// makes can_press refuse it while a pad is in use.
constexpr ActionDef kActions[] = {
    {"move_forward", "Andar para frente", {'W'}, 0, axis(PadAxis::left_y, -1)},
    {"move_back", "Andar para tras", {'S'}, 0, axis(PadAxis::left_y, 1)},
    {"move_left", "Andar para a esquerda", {'A'}, 0, axis(PadAxis::left_x, -1)},
    {"move_right", "Andar para a direita", {'D'}, 0, axis(PadAxis::left_x, 1)},
    {"jump", "Pular / escalar", {key::space}, 0, button(PadButton::a), "A"},
    {"sprint", "Correr", {key::shift}, 0, button(PadButton::left_stick), "L3"},
    {"crouch", "Agachar / deslizar", {'C', key::control}, 0, button(PadButton::b), "B"},
    {"prone", "Deitar / mergulho", {'Z'}},
    {"fire", "Atirar", {}, mouse::left, axis(PadAxis::right_trigger, 1), "RT"},
    {"ads", "Mirar", {}, mouse::right, axis(PadAxis::left_trigger, 1), "LT"},
    {"reload", "Recarregar", {'R'}, 0, button(PadButton::x), "X"},
    {"fire_mode", "Rajada / tiro unico", {'B'}},
    {"weapon_1", "Arma 1", {'1'}},
    {"weapon_2", "Arma 2", {'2'}},
    {"weapon_3", "Faca", {'3'}, 0, button(PadButton::right_stick), "R3"},
    {"weapon_next", "Proxima arma", {}, mouse::wheel_up, button(PadButton::y), "Y"},
    {"weapon_prev", "Arma anterior", {}, mouse::wheel_down},
    {"grenade", "Granada", {'4'}, 0, button(PadButton::left_shoulder), "LB"},
    {"heal", "Curar", {'5', 'H'}, 0, button(PadButton::left), "ESQ"},
    {"plate", "Colete", {'X'}, 0, button(PadButton::down), "BAIXO"},
    {"medkit", "Kit medico", {'6'}},
    {"uav", "Drone", {'7'}},
    {"lean_left", "Inclinar para a esquerda", {'Q'}},
    {"lean_right", "Inclinar para a direita", {'E'}},
    {"interact", "Usar / pegar", {'F'}, 0, button(PadButton::right_shoulder), "RB"},
    {"inventory", "Mochila", {'I'}, 0, button(PadButton::right), "DIR"},
    {"buy_menu", "Loja / trocar armas", {'N'}, 0, button(PadButton::back), "VIEW"},
    {"map_big", "Mapa grande", {'M'}, 0, button(PadButton::up), "CIMA"},
    {"scoreboard", "Placar", {key::tab}},
    {"flashlight", "Lanterna", {'L'}},
    {"night_vision", "Visao noturna", {'V'}},
    {"inspect", "Inspecionar", {'T'}},
    {"ping", "Marcar (ping)", {'G'}, mouse::middle},
    {"toggle_mouse", "", {key::escape}, 0, button(PadButton::start), "START"},
};

}  // namespace

const Catalogue<ActionDef> GameInputSounds::ACTIONS{kActions};
// Leaves out the last row, so "toggle_mouse", which has no label, must stay at the end of
// kActions. set_bind looks for clashes in this shorter list and returns labels from it.
const std::span<const ActionDef> GameInputSounds::ACTION_NAMES =
    std::span(kActions).first(std::size(kActions) - 1);

}  // namespace game
