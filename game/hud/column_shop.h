#pragma once
// A shop of numbered columns of cards: a key for the column and one for the item buy it, and so does a click. Each
// shop decides what it sells, and on which terms (bomb_buy_menu.h, tdm_buy_menu.h). column_shop.cpp has the keys,
// the pointer and the layout, column_cards.cpp paints what lies in it.
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/hud/shop_menu.h"

namespace game {

struct WeaponDef;

class ColumnShop : public ShopMenu {
public:
    using ShopMenu::ShopMenu;
    static constexpr float FLASH = 0.35f;  // [s] of a card after its purchase
    static constexpr Color GREEN{0.45f, 0.95f, 0.45f}, RED{1, 0.4f, 0.35f}, GOLD{1, 0.82f, 0.3f};

    struct ShopColumn {
        std::string_view title;
        std::vector<std::string_view> items;
    };
    static ShopColumn guns(std::string_view title, std::initializer_list<std::string_view> families);
    static ShopColumn grenades(bool of_bomb_rounds);
    struct Item {
        std::string_view id;
        std::string name = {};
        int price = 0;       // 0: it is free
        bool owned = false;  // the player has it, or as many as they may have
        std::string note = {}, count = {};
        bool can = false, afford = false;  // it can be bought now; there is money enough for it
    };

    void enter() override;
    void open() override;
    void animate(float dt) override;
    void paint(Painter& p) override;
    bool early_input(const InputEvent& event) override;
    bool pointer_event(const InputEvent& event, Vec2 at) override;

    int column() const { return _col; }    // the chosen column, or -1
    Rect card(std::string_view id) const;  // as it was painted last

protected:
    struct Sheet;  // paints in units that grow with the shop

    virtual std::vector<ShopColumn> _columns() const = 0;
    virtual Color _side_color() const = 0;
    virtual Item _info(std::string_view id) const = 0;
    virtual bool _buy(std::string_view id) = 0;
    virtual void _draw_header(const Sheet& sheet, Rect r) const = 0;
    struct Hint {
        std::string_view first, second;
    };
    virtual Hint _empty_hint() const = 0;
    virtual std::string _close_label() const = 0;
    virtual bool _close_enabled() const { return true; }
    virtual void _on_close() = 0;
    virtual std::string _weapon_line(const WeaponDef& def) const = 0;

    void _accessory(Item& item) const;  // for the gun that accessories go to
    static bool is_accessory(std::string_view id);
    static bool buy_accessory(std::string_view id);
    bool _take_in_hand(std::string_view id);  // a gun that the player owns already, which costs nothing
    bool owns_gun(std::string_view id) const;
    const struct GunSlot* accessory_gun() const;  // or null

private:
    struct Card {
        std::string_view id;
        Rect r;
        int column, number;
    };
    void _refresh() override { repaint(); }
    void choose(std::string_view id);
    bool number_key(int n);
    void arrange(const Sheet& sheet, float top);
    void draw_columns(const Sheet& sheet) const;
    void draw_foot(const Sheet& sheet, float top);

    // --- column_cards.cpp ----------------------------------------------------------------------------------
    void _draw_card(const Sheet& sheet, const Card& card) const;
    void draw_picture(const Sheet& sheet, const Item& item, Rect r, float dim) const;
    // Null while it is being drawn, and for things that are no guns.
    static TexturePtr picture_of(std::string_view id);
    void draw_tag(const Sheet& sheet, const Item& item, Rect r) const;
    void _draw_details(const Sheet& sheet, Rect r, const Item& item) const;
    void draw_stats(const Sheet& sheet, Rect r, const WeaponDef& def) const;

    int _col = -1;
    std::string_view _hover;
    std::vector<Card> cards_;
    std::vector<ShopColumn> shown_;
    std::vector<Rect> heads_;
    int rows_ = 4;
    Rect _close_rect;
    Vec2 pointer_{-1};
    std::map<std::string_view, float> _flash;  // [s] left after a purchase
};

struct ColumnShop::Sheet {
    Painter& p;
    float k, x, width;  // pixels of a unit; the content's left side and width

    struct Text {
        float size = 18;
        Color color{};
        Align align = Align::left;
        float width = -1;  // pixels
    };
    void text(Vec2 baseline, std::string_view text, const Text& style) const;  // pixels
};

}  // namespace game
