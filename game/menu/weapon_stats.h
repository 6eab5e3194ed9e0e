#pragma once
// Six bars and three figures that tell what a gun can do.
#include <array>

#include "game/menu/menu_kit.h"

namespace game {

struct WeaponDef;

struct WeaponFigures {
    explicit WeaponFigures(const WeaponDef& def);
    std::array<float, 6> bars;         // 0.05 to 1
    std::string cabeca, peito, pente;  // a shot into the head, one into the chest, the magazine
    static constexpr std::string_view NAMES[] = {"Dano",     "Cadência", "Alcance",
                                                 "Precisão", "Controle", "Mobilidade"};
};

class WeaponStats : public Control {
public:
    WeaponStats(const MenuKit& kit, const WeaponDef& def);
    void paint(Painter& p) override;

private:
    const MenuKit kit_;
    const WeaponFigures of_;
};

}  // namespace game
