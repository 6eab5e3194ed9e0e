#include "game/menu/shop_page.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/scene/resources.h"
#include "game/core/career/battle_pass.h"
#include "game/menu/card.h"
#include "game/menu/painted_vehicle.h"
#include "game/menu/prize.h"
#include "game/menu/turntable.h"
#include "game/player/body/skins.h"

namespace game {
namespace {

constexpr float kSide = MenuKit::SIDE, kTop = 172, kBottom = 42, kShowcase = 700, kGrid = 760;
constexpr int COLUNAS = 3, VAGAS_VAZIAS = 6;
constexpr float kGap = 12, kCell = 270, kBar = 18;
constexpr Color kGold{1, 0.8f, 0.35f};

struct Offers {
    std::vector<ShopItem> itens;
};

bool owned(const ShopItem& item) { return BattlePass::is_unlocked(item.tipo, item.id); }
std::string price(const ShopItem& item) {
    return owned(item) ? "JÁ É SEU" : printf_text("%d MOEDAS", item.preco);
}
Color price_color(const ShopItem& item) { return owned(item) ? MenuKit::VERDE_OK : kGold; }

}  // namespace

std::vector<ShopItem>& ShopPage::itens() { return Game::current().state<Offers>().itens; }

void ShopPage::seleciona(int item) {
    chosen_ = item;
    renew();
}

void ShopPage::opened() {
    add<Panel>(MenuKit::_flat({0.025f, 0.03f, 0.04f, 0.95f})).fill_parent();
    Panel& showcase = add<Panel>(MenuKit::_flat({0.05f, 0.055f, 0.07f, 0.9f}));
    showcase.clips = true;
    showcase_ = &showcase;
    showcase
        .add<Canvas>([](Painter& p, Vec2 size) {
            const float r = size.x / 2;
            p.ellipse_gradient({0, 0.44f * size.y - r, 2 * r, 2 * r}, MenuKit::ACCENT.with_alpha(0.42f),
                               MenuKit::ACCENT.with_alpha(0));
            p.rect_outline({0, 0, size.x, size.y}, white(0.14f));
        })
        .fill_parent();
    stage_ = nullptr;
    if (itens().empty()) return;
    stage_ = &showcase.add<Turntable>();
    stage_->fill_parent();
    stage_->prize_light();
}

void ShopPage::fill() {
    MenuKit::_label(contents(), "LOJA", kit_._fs(58), white(1), true).place(kit_.rect(kSide, 90, 700, 72));
    const float high = kit_.window.y - kit_._u(kTop + kBottom);
    const Rect place{kit_._u(kSide), kit_._u(kTop), kit_._u(kShowcase), high};
    showcase_->place(place);
    Control& panel = contents().add<Control>();
    panel.pointer = Pointer::ignored;
    panel.place(place);
    _monta_vitrine(panel);
    _monta_grade();
}

// --- the showcase ------------------------------------------------------------------------------------------

void ShopPage::_monta_vitrine(Control& panel) {
    if (!stage_) return _vitrine_vazia(panel);
    chosen_ = std::clamp(chosen_, 0, int(itens().size()) - 1);
    const ShopItem& item = itens()[size_t(chosen_)];
    add_offer(panel, item);
    _mostra_item(item);
}

void ShopPage::_vitrine_vazia(Control& panel) {
    constexpr std::string_view kEmblem = "assets/ui/emblema_temporada.png";
    const float top = 0.16f * (kit_.window.y - kit_._u(kTop + kBottom));
    if (Files::exists(kEmblem))
        panel.add<Picture>(load_texture(kEmblem))
            .place({0.5f, -kit_._u(120)}, {0, top}, {0.5f, kit_._u(120)}, {0, top + kit_._u(290)});
    Label& soon = MenuKit::_label(panel, "EM BREVE", kit_._fs(58), white(1), true);
    soon.align = Align::center;
    soon.place({0, 0}, {0, top + kit_._u(306)}, {1, 0}, {0, top + kit_._u(376)});
    Label& about = MenuKit::_label(panel, "Os primeiros itens da loja chegam em uma próxima atualização.",
                                   kit_._fs(20), white(0.75f));
    about.align = Align::center;
    about.wraps = true;
    about.place({0, kit_._u(70)}, {0, top + kit_._u(386)}, {1, -kit_._u(70)}, {0, top + kit_._u(450)});
}

void ShopPage::add_offer(Control& panel, const ShopItem& item) {
    Panel& kind = panel.add<Panel>(MenuKit::_flat(MenuKit::ACCENT).with_pad(kit_._u(8), kit_._u(1)));
    kind.pointer = Pointer::ignored;
    kind.place({kit_._u(20), kit_._u(18), 0, 0});
    MenuKit::_label(kind, to_upper(prize_kind(item.tipo)), kit_._fs(16), {0.08f, 0.05f, 0.03f}, true);
    MenuKit::_label(panel, to_upper(prize_name(item.tipo, item.id)), kit_._fs(44), white(1), true)
        .place(kit_.rect(20, 44, kShowcase - 40, 56));
    Label& hint = MenuKit::_label(panel, "Arraste para girar", kit_._fs(15), white(0.45f));
    hint.align = Align::center;
    hint.place({0, 0}, {1, -kit_._u(102)}, {1, 0}, {1, -kit_._u(80)});
    MenuKit::_label(panel, price(item), kit_._fs(26), price_color(item), true)
        .place({0, kit_._u(20)}, {1, -kit_._u(62)}, {0.5f, 0}, {1, -kit_._u(28)});

    ButtonStyle style(kit_._fs(19));
    style.bold = true;
    style.disabled = MenuKit::_flat(white(0.1f), white(0.2f), 1);
    style.text_disabled = white(0.65f);
    Button& buy = panel.add<Button>(owned(item) ? "JÁ LIBERADO" : "EM BREVE", style);
    buy.set_disabled(true);
    buy.place({1, -kit_._u(300)}, {1, -kit_._u(70)}, {1, -kit_._u(20)}, {1, -kit_._u(18)});
}

void ShopPage::_mostra_item(const ShopItem& item) {
    stage_->show(item.tipo + '|' + item.id, prize_files(item.tipo), [item](Placed& pivot) {
        if (item.tipo == "roupa") {
            pivot.set_scale(1.45f / 1.8f);
            put_soldier(pivot, Skins::player_skin(), item.id, 0.92f);
        } else if (item.tipo == "carro") {
            fit(pivot.add(vehicle_model("carro", item.id)), 1.25f);
        } else {
            fit(put_gun(pivot, "ak47", item.id), 1.3f);
        }
    });
}

// --- the grid ----------------------------------------------------------------------------------------------

void ShopPage::_monta_grade() {
    const bool empty = itens().empty();
    MenuKit::_label(contents(), empty ? "ITENS DA TEMPORADA" : "EM DESTAQUE", kit_._fs(21), white(1), true)
        .place(kit_.rect(kGrid, kTop, 600, 28));
    ScrollArea& area = contents().add<ScrollArea>();
    const float left = kit_._u(kGrid), wide = kit_.window.x - kit_._u(kSide) - left;
    area.place({0, left}, {0, kit_._u(kTop + 38)}, {1, -kit_._u(kSide)}, {1, -kit_._u(kBottom)});
    Grid& grid = area.add<Grid>(COLUNAS, Vec2(kit_._u(kGap)));
    const Vec2 cell(std::floor((wide - 2 * kit_._u(kGap) - kit_._u(kBar)) / COLUNAS), kit_._u(kCell));
    empty ? add_empty_slots(grid, cell) : add_cards(grid, cell);
}

void ShopPage::add_empty_slots(Control& grid, Vec2 cell) {
    for (int i = 0; i < VAGAS_VAZIAS; ++i) {
        Panel& slot = grid.add<Panel>(MenuKit::_flat(white(0.03f), white(0.09f), 1));
        slot.min_size = cell;
        Label& soon = MenuKit::_label(slot, "EM BREVE", kit_._fs(19), white(0.3f), true);
        soon.align = Align::center;
        soon.drop = 0.5f;
    }
}

void ShopPage::add_cards(Control& grid, Vec2 cell) {
    for (int i = 0; i < int(itens().size()); ++i) {
        const ShopItem& item = itens()[size_t(i)];
        CardLook look;
        look.lines = {{prize_name(item.tipo, item.id), 19, 70, white(1)},
                      {std::string(prize_kind(item.tipo)), 14, 46, white(0.55f)},
                      {price(item), 17, 28, price_color(item)}};
        look.fill = {0.09f, 0.105f, 0.125f, 0.95f};
        look.edge = white(1);
        look.chosen = i == chosen_;
        look.picture = {12, 12, 12, 80};
        Card& card = grid.add<Card>(kit_, std::move(look),
                                    make<PortraitTile>([item] { return prize_picture(item.tipo, item.id); }));
        card.min_size = cell;
        MenuKit::sounding(card, [this, i] { seleciona(i); });
    }
}

}  // namespace game
