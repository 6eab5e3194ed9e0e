#pragma once
// Where matches begin: a row of cards, the button that starts the chosen one, and the choices that it offers.
#include <span>
#include <string_view>
#include <vector>

#include "game/menu/menu_page.h"

namespace game {

enum class Chip : uint8_t { br, resurgence, tdm, map, count };

struct ModeChoice {
    // A row of game/shared/matches.h, or another scene; the card is off until there is one.
    std::string_view match;
    std::string_view title, caption, picture, subtitle;
    std::vector<Chip> chips = {};  // shown while it is chosen
};

class PlayTab : public MenuPage {
public:
    static const std::span<const ModeChoice> MODOS;
    static constexpr int BR_SIZES[] = {15, 23, 31, 39, 49, 59};  // bots
    static constexpr int TDM_SIZES[] = {6, 8, 10, 12, 16};       // fighters, the player among them

    void _pick_mode(int card);
    void _start_mode();
    bool can_start(int card) const;

    bool shaded() const override { return false; }

protected:
    void fill() override;
    void keep() override;

private:
    void add_shades();
    void _build_play_tile();
    void add_chips(Control& on);
    DropDown& _chip(Control& parent, std::vector<std::string> items, int chosen);
    void _build_mode_cards();
    int bots_of(const ModeChoice& mode) const;  // as its chip shows
    DropDown& chip(Chip which) const { return *chips_[size_t(which)]; }

    struct Card;
    std::vector<Card*> cards_;
    DropDown* chips_[size_t(Chip::count)] = {};
    Label* title_ = nullptr;
    Button* play_ = nullptr;
};

}  // namespace game
