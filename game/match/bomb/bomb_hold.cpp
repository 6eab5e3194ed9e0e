// The player plants and defuses by holding a key. Letting go before the end loses it all.
#include "game/match/bomb/bomb_mode.h"
#include "game/player/player.h"

namespace game {

void BombMode::hold_step(float dt) {
    player->action_anim = view_.action_kind;
    player->action_p = view_.action_progress;
    if (!player->alive || (view_.phase != "jogo" && view_.phase != "plantada")) {
        stop_hold();
        if (view_.phase != "compra") player->move_frozen = false;
        return;
    }
    const bool holds = player->_pressed("interact") && player->is_on_floor();
    const std::string_view kind = can_plant(*player) ? "armar" : can_defuse(*player) ? "desarmar" : "";
    if (!holds || kind.empty()) {
        if (!view_.action_kind.empty()) player->move_frozen = false;
        return stop_hold();
    }
    if (view_.action_kind != kind) view_.action_kind = kind, view_.action_progress = 0;
    player->move_frozen = true;
    const float total = kind == "armar" ? PLANT_TIME : view_.has_kit ? DEFUSE_KIT_TIME : DEFUSE_TIME;
    view_.action_progress += dt / total;
    if (view_.action_progress >= 1 - kCountdownEnd) finish_hold();
}

void BombMode::finish_hold() {
    const bool plants = view_.action_kind == "armar";
    stop_hold();
    player->move_frozen = false;
    if (plants)
        Host::current().want_plant(*player, player->feet());
    else
        Host::current().want_defuse(*player);
}

void BombMode::stop_hold() {
    view_.action_kind.clear();
    view_.action_progress = 0;
    player->action_anim.clear();
    player->action_p = 0;
}

std::string BombMode::action_hint() const {
    if (!player->alive) return "";
    if (view_.action_kind == "armar") return "ARMANDO A C4...";
    if (view_.action_kind == "desarmar") return view_.has_kit ? "DESARMANDO... (com kit)" : "DESARMANDO...";
    if (can_plant(*player)) return "[F] Segure para armar a C4";
    if (can_defuse(*player))
        return view_.has_kit ? "[F] Segure para desarmar (kit: 5 s)" : "[F] Segure para desarmar (10 s)";
    if (carrier() == player && view_.phase == "jogo") return "Você está com a C4: leve até o bombsite A ou B";
    return "";
}

}  // namespace game
