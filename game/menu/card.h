#pragma once
// The cards of the menu's pages: something to choose, with its picture, a few words and a mark.
#include <functional>
#include <memory>
#include <vector>

#include "game/menu/menu_kit.h"

namespace game {

// A picture that is drawn when it is first seen: `ask` is called in each frame until it gives one.
class PortraitTile : public Picture {
public:
    explicit PortraitTile(std::function<TexturePtr()> ask) : ask_(std::move(ask)) {}
    void animate(float dt) override;

private:
    std::function<TexturePtr()> ask_;
    float shown_ = -1;  // how far it has faded in; it is whole at once if it was there at the beginning
};

enum class Mark : uint8_t { none, check, cadeado, alerta };

class Marca : public Control {
public:
    explicit Marca(Mark kind, Color color = {}) : kind(kind), color(color) { pointer = Pointer::ignored; }
    Mark kind;
    Color color;
    void paint(Painter& p) override;
};

struct CardLine {
    std::string text;  // shown in capitals, cut to the card's width
    float size = 19;   // design units, as all below
    float up = 30;     // distance of its top from the card's lower edge
    Color color{};
    Align align = Align::left;
};

struct CardLook {
    std::vector<CardLine> lines;  // from above
    Color fill{0.06f, 0.07f, 0.09f, 0.94f};
    Color edge = MenuKit::VERDE_OK;  // while it is chosen
    float edge_width = 2;
    bool chosen = false, locked = false;  // a locked card is grey
    Mark mark = Mark::none;
    Color mark_color{};
    bool mark_left = false;
    Rect picture{0, 0, 0, 60};  // room that stays free round the picture: left, top, right and below
    float band = 0;             // height of the dark ground below the words
};

class Card : public Button {  // clicks come through `clicked`, or MenuKit::sounding
public:
    Card(const MenuKit& kit, CardLook look, std::unique_ptr<Control> picture);
    const CardLook look;

    void paint(Painter& p) override;
    void paint_over(Painter& p) override;
    static constexpr Color LOCKED{0.58f, 0.58f, 0.6f};  // the tint of pictures

private:
    MenuKit kit_;
};

}  // namespace game
