// The band at the foot of the arsenal.
#include "engine/base/printf_text.h"
#include "engine/ui/controls.h"
#include "game/content/weapon_portrait.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/progress.h"
#include "game/core/career/rank_rewards.h"
#include "game/core/tables/knives.h"
#include "game/core/tables/weapon_data.h"
#include "game/menu/arsenal_page.h"
#include "game/menu/card.h"
#include "game/menu/prize.h"
#include "game/menu/retratos.h"
#include "game/menu/weapon_texts.h"
#include "game/shared/touch.h"

namespace game {
namespace {

constexpr float kBand = 334, kCardWide = 330, kCardHigh = 196, kStrip = 42;
constexpr Color kGold{1, 0.8f, 0.35f};

struct Count {
    int free = 0, all = 0;
};
Count count_skins() {
    Count count;
    for (std::string_view skin : with_plain("arma"))
        ++count.all, count.free += BattlePass::owns("arma", skin);
    return count;
}

std::string skin_title(std::string_view skin) {
    return skin.empty() ? "Original" : std::string(WeaponData::skin_name(skin));
}

std::string how_to_get_skin(std::string_view skin) {
    const BattlePass::Source source = BattlePass::source_of("arma", skin);
    if (source.rank >= 0) return "Patente " + std::string(Progress::rank_name(source.rank));
    return source.tier < BattlePass::tier() ? "Colete no passe"
                                            : printf_text("Nível %d do passe", source.tier + 1);
}

CardLook look_of(std::string title, std::string subtitle, bool chosen, bool equipped, bool locked) {
    CardLook look;
    look.lines = {{std::move(title), 21, 54, white(locked ? 0.6f : 1)},
                  {std::move(subtitle), 15, 28, white(0.55f)}};
    look.chosen = chosen, look.locked = locked;
    look.mark = equipped ? Mark::check : locked ? Mark::cadeado : Mark::none;
    look.mark_color = equipped ? kGold : white(0.75f);
    look.picture = {16, 14, 16, 62};
    return look;
}

std::unique_ptr<Control> gun_picture(std::string_view weapon, std::string_view skin) {
    return make<PortraitTile>([weapon = std::string(weapon), skin = std::string(skin)] {
        return WeaponPortrait::get_tex(weapon, "", skin);
    });
}

class Mancha : public Control {  // a shot or a grenade's trail in its colour
public:
    Mancha(std::string_view kind, Color color) : shot_(kind == "tiro"), color_(color) {
        pointer = Pointer::ignored;
    }
    void paint(Painter& p) override {
        const float w = size().x, h = size().y;
        if (shot_) {
            for (int i = 0; i < 3; ++i) {
                const float x = w * (0.12f + 0.13f * float(i)), y = h * (0.3f + 0.2f * float(i));
                p.line({x, y}, {x + 0.46f * w, y}, color_, std::max(0.035f * h, 2.0f));
            }
            return;
        }
        std::vector<Vec2> way;
        for (int i = 0; i < 18; ++i) {
            const float t = float(i) / 17;
            way.emplace_back(w * (0.14f + 0.6f * t), h * (0.82f - 0.62f * std::sin(0.72f * kPi * t)));
        }
        p.polyline(way, color_, std::max(0.03f * h, 2.0f));
        p.disc(way.back(), 0.09f * h, color_.lightened(0.35f));
    }

private:
    const bool shot_;
    const Color color_;
};

Color effect_color(std::string_view kind, std::string_view id) {
    if (const TracerLook* look = RankRewards::TIROS.find(id); look && kind == "tiro") return look->color;
    if (const TrailLook* look = RankRewards::GRANADAS.find(id); look && kind == "granada") return look->color;
    return {0.75f, 0.75f, 0.72f};
}

}  // namespace

void ArsenalPage::_baixo() {
    const float left = kit_._u(40), top = kit_._u(kBand);
    Row& header = contents().add<Row>(kit_._u(8));
    header.place({0, left}, {1, -top}, {1, -left}, {1, -top + kit_._u(40)});
    _skins_abertas ? add_skin_header(header) : add_tabs(header);

    cards_ = &contents().add<ScrollArea>(true);
    cards_->place({0, left}, {1, -top + kit_._u(54)}, {1, -left},
                  {1, -top + kit_._u(54 + kCardHigh + kStrip + 14)});
    cards_->name = _skins_abertas ? "skins" : printf_text("aba %d", _cat);
    Row& row = cards_->add<Row>(kit_._u(12));
    chosen_card_ = nullptr;
    if (_skins_abertas) return add_skin_cards(row);
    if (_cat == ABA_FACA) return add_knife_cards(row);
    _cat == ABA_EFEITOS ? add_effect_cards(row) : add_weapon_cards(row);
}

void ArsenalPage::add_tabs(Row& header) {
    for (int i = 0; i <= ABA_EFEITOS; ++i) {
        const std::string_view title = i == ABA_FACA      ? "FACA"
                                       : i == ABA_EFEITOS ? "TIRO E RASTRO"
                                                          : CATS[size_t(i)].title;
        kit_.pill(header, std::string(title), i == _cat, [this, i] { seleciona_aba(i); });
    }
}

void ArsenalPage::add_skin_header(Row& header) {
    kit_.pill(header, "<  ARMAS", false, [this] { fecha_skins(); });
    const Count skins = count_skins();
    Label& label =
        MenuKit::_label(header,
                        printf_text(touch_wanted() ? "SKINS  %d / %d   -   ARRASTE PARA VER MAIS"
                                                   : "SKINS  %d / %d   -   USE A RODINHA PARA VER MAIS",
                                    skins.free, skins.all),
                        kit_._fs(19), white(0.8f), true);
    label.lie_y = Lie::center;
    if (BattlePass::owns("arma", _sel_skin))
        kit_.pill(header, "USAR EM TODAS AS ARMAS", false, [this] { usa_em_todas(); });
}

void ArsenalPage::_cartao(Row& row, CardLook look, std::unique_ptr<Control> picture,
                          std::function<void()> choose, std::string strip, std::function<void()> act) {
    Control& place = row.add<Control>();
    place.pointer = Pointer::ignored;
    place.min_size = {kit_._u(kCardWide), kit_._u(kCardHigh + kStrip)};
    if (look.chosen) chosen_card_ = &place;
    Card& card = place.add<Card>(kit_, std::move(look), std::move(picture));
    card.place(kit_.rect(0, 0, kCardWide, kCardHigh));
    MenuKit::sounding(card, std::move(choose));
    const MenuKit::Deed kind = strip == "EQUIPAR" ? MenuKit::Deed::equips : MenuKit::Deed::goes;
    if (!strip.empty())
        kit_.deed(place, std::move(strip), MenuKit::VERDE_OK.scaled(0.92f), kind, std::move(act))
            .place(kit_.rect(0, kCardHigh, kCardWide, kStrip));
}

void ArsenalPage::add_weapon_cards(Row& row) {
    for (std::string_view weapon : CATS[size_t(_cat)].weapons) {
        const std::string skin = BattlePass::skin_for(weapon);
        const bool chosen = weapon == _sel;
        const Count skins = chosen ? count_skins() : Count();
        _cartao(
            row,
            look_of(std::string(WeaponData::get_def(weapon).name), "Skin: " + skin_title(skin), chosen, false,
                    false),
            gun_picture(weapon, skin), [this, weapon] { seleciona_arma(weapon); },
            chosen ? printf_text("SKINS  (%d / %d)", skins.free, skins.all) : "", [this] { abre_skins(); });
    }
}

void ArsenalPage::add_skin_cards(Row& row) {
    const std::string worn = BattlePass::skin_for(_sel);
    for (std::string_view skin : with_plain("arma")) {
        const bool locked = !BattlePass::owns("arma", skin), chosen = skin == _sel_skin,
                   equipped = skin == worn;
        const std::string subtitle = locked ? how_to_get_skin(skin) : equipped ? "Equipada" : "Liberada";
        _cartao(
            row, look_of(skin_title(skin), subtitle, chosen, equipped, locked), gun_picture(_sel, skin),
            [this, skin] {
                _sel_skin = skin;
                renew();
            },
            chosen && !locked && !equipped ? "EQUIPAR" : "", [this, skin] { equipa_skin(skin); });
    }
}

void ArsenalPage::add_knife_cards(Row& row) {
    for (const KnifeModel& knife : KNIVES) {
        const bool chosen = knife.id == _sel_faca, equipped = knife.id == BattlePass::knife();
        _cartao(
            row,
            look_of(std::string(knife.name), equipped ? "Equipada" : "Liberada", chosen, equipped, false),
            make<PortraitTile>([&knife] { return Retratos::get_tex("faca", knife.id); }),
            [this, &knife] {
                _sel_faca = knife.id;
                renew();
            },
            chosen && !equipped ? "EQUIPAR" : "", [this, &knife] { equipa_faca(knife.id); });
    }
}

void ArsenalPage::add_effect_cards(Row& row) {
    for (std::string_view kind : {"tiro", "granada"})
        for (std::string_view id : with_plain(kind)) {
            const bool locked = !id.empty() && !RankRewards::reached(kind, id),
                       equipped = id == BattlePass::gear(kind);
            const bool chosen = kind == _sel_efeito.first && id == _sel_efeito.second;
            const std::string title(id.empty() ? "Normal" : RankRewards::name_of(kind, id));
            Color color = effect_color(kind, id);
            if (locked)
                color = Color(color.r * Card::LOCKED.r, color.g * Card::LOCKED.g, color.b * Card::LOCKED.b);
            _cartao(
                row,
                look_of(title, kind == "tiro" ? "Traçante do tiro" : "Rastro da granada", chosen, equipped,
                        locked),
                make<Mancha>(kind, color),
                [this, kind, id] {
                    _sel_efeito = std::pair<std::string, std::string>(kind, id);
                    renew();
                },
                chosen && !locked && !equipped ? "EQUIPAR" : "",
                [this, kind, id] { equipa_efeito(kind, id); });
        }
}

}  // namespace game
