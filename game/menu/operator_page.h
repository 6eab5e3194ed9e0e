#pragma once
// OPERADOR: the soldier and what it wears, the sparks of the knife, the paints of the vehicles. The hall behind
// shows what the player is looking at.
#include <string>

#include "game/menu/menu_page.h"

namespace game {

struct CardLook;

class OperatorPage : public MenuPage {
public:
    enum class Look : uint8_t { op, roupa, golpe, veiculo };

    void vai_para(Look view);
    void mostra_veiculo(std::string_view kind);
    void equipa_operador(std::string_view skin);
    void equipa_roupa(std::string_view outfit);
    void equipa_golpe(std::string_view strokes);
    void equipa_pintura(std::string_view paint);

    bool shaded() const override { return false; }
    bool places_camera() const override { return true; }

protected:
    void opened() override;
    void reopened() override;
    void fill() override;
    void closed() override;

private:
    void take_worn();
    void aim_hall() const;
    void add_shade();

    // --- the four views: operator_views.cpp ----------------------------------------------------------------
    void add_operators();
    void add_outfits();
    void add_strokes();
    void add_paints();

    void add_view_pills();
    void add_back_pill();
    void add_title(std::string_view tag, std::string title, std::string_view kind, std::string_view chosen);
    Grid& add_grid();
    struct Item {
        std::string title;
        std::string_view portrait, a, b = {};
        bool locked = false, equipped = false, chosen = false;
    };
    Control& add_card(Control& parent, Vec2 size, const Item& item, std::function<void()> choose,
                      std::function<void()> equip);
    template <class Choose>
    std::function<void()> then_renew(Choose choose);

    Look view_ = Look::op;
    std::string sel_skin, sel_outfit, sel_golpe, sel_paint;  // "": the plain look
    std::string veh_kind = "carro";
};

}  // namespace game
