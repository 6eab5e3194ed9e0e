#pragma once
// PASSE DE BATALHA: a hundred tiers with a reward each, seven cards at a time, and the chosen reward before them.
#include "game/core/career/battle_pass.h"
#include "game/menu/menu_page.h"

namespace game {

class Turntable;

class PassPage : public MenuPage {
public:
    static constexpr int POR_PAGINA = 7;
    static constexpr int LAST_PAGE = (BattlePass::TIERS - 1) / POR_PAGINA;
    static constexpr Color OURO{1, 0.8f, 0.35f};

    // Skins are shown on this gun; it stays chosen for the whole run.
    static std::string& arma_amostra();

    PassPage() { pointer = Pointer::passes; }  // it gets the turns of the wheel
    void seleciona(int tier);                  // by its number - 1
    void vai_pagina(int page);
    void troca_arma(int step);

    bool fades() const override { return false; }
    bool hides_hall() const override { return true; }
    bool pointer_event(const InputEvent& event, Vec2 at) override;

protected:
    void opened() override;
    void fill() override;

private:
    void add_notice();
    void show_notice(const std::string& line);

    void add_info();
    void add_deeds(Column& column);
    void add_gun_choice();
    void add_progress();
    void add_cards();
    void add_arrow(int step, bool enabled, float x);

    void _collect(int tier);
    void _collect_all();
    void _equip(int tier);
    void collected(const std::string& line);  // the player has collected something

    int _sel = -1;  // none before the page is first opened
    int _page = 0;
    Turntable* stage_ = nullptr;
    Panel* notice_ = nullptr;
    Running notice_fade_;
};

}  // namespace game
