#pragma once
// ARMAS: every gun with what it can do, its skins, the knives, and the looks of shots and grenades.
#include <string>

#include "game/menu/menu_page.h"

namespace game {

class ArsenalStage;
struct CardLook;

class ArsenalPage : public MenuPage {
public:
    static constexpr int ABA_FACA = 6, ABA_EFEITOS = 7;  // after the classes of guns

    void seleciona_aba(int tab);
    void seleciona_arma(std::string_view weapon);
    void abre_skins();
    void fecha_skins();
    void equipa_skin(std::string_view skin);
    void usa_em_todas();  // the skin that the player is looking at
    void equipa_faca(std::string_view model);
    void equipa_efeito(std::string_view kind, std::string_view id);

    bool hides_hall() const override { return true; }

protected:
    void opened() override;
    void fill() override;
    void closed() override { _skins_abertas = false; }

private:
    std::string shown_skin() const;
    void _mostra_arma();

    void _textos();  // the column on the left
    void describe_weapon(Column& column);
    void describe_knife(Column& column);
    void describe_effect(Column& column);
    void add_words(Column& column, std::string_view tag, std::string title, std::string_view line,
                   std::string text);

    void _baixo();  // the band below: a header and a row of cards
    void add_tabs(Row& header);
    void add_skin_header(Row& header);
    void add_weapon_cards(Row& row);
    void add_skin_cards(Row& row);
    void add_knife_cards(Row& row);
    void add_effect_cards(Row& row);
    void _cartao(Row& row, CardLook look, std::unique_ptr<Control> picture, std::function<void()> choose,
                 std::string strip = {}, std::function<void()> act = {});

    int _cat = 0;
    std::string _sel = "ak47";
    bool _skins_abertas = false;
    std::string _sel_skin;  // that the player is looking at; "": the plain look
    std::string _sel_faca;
    std::pair<std::string, std::string> _sel_efeito{"tiro", ""};
    ArsenalStage* stage_ = nullptr;
    ScrollArea* cards_ = nullptr;
    Control* chosen_card_ = nullptr;
};

}  // namespace game
