#pragma once
// The shop's window: what will be sold one day. Nothing is bought here, and there is no money.
#include <string>
#include <vector>

#include "game/menu/menu_page.h"

namespace game {

class Turntable;

struct ShopItem {
    std::string tipo;  // arma, roupa or carro
    std::string id;
    int preco = 0;  // in coins
};

class ShopPage : public MenuPage {
public:
    static std::vector<ShopItem>& itens();  // on offer in this game; none yet

    void seleciona(int item);

protected:
    void opened() override;
    void fill() override;

private:
    void _monta_vitrine(Control& panel);
    void _vitrine_vazia(Control& panel);
    void add_offer(Control& panel, const ShopItem& item);
    void _monta_grade();
    void add_empty_slots(Control& grid, Vec2 cell);
    void add_cards(Control& grid, Vec2 cell);
    void _mostra_item(const ShopItem& item);

    int chosen_ = 0;
    Control* showcase_ = nullptr;
    Turntable* stage_ = nullptr;  // while there are offers
};

}  // namespace game
