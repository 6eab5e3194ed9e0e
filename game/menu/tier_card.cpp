#include "game/menu/tier_card.h"

#include <algorithm>
#include <array>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/ui/font.h"
#include "game/menu/prize.h"

namespace game {
namespace {

constexpr std::array<RewardKind, 4> TIPOS{{
    {"arma", "Skin de arma", {1, 0.54f, 0.16f}},
    {"roupa", "Roupa de operador", {0.72f, 0.46f, 1}},
    {"carro", "Pintura de veículo", {0.35f, 0.72f, 1}},
    {"xp", "Bônus de XP", {1, 0.8f, 0.35f}},
}};
constexpr Color kInk{0.06f, 0.09f, 0.06f};
constexpr float kLabel = 34, kBand = 40, kBadge = 24;  // heights, design units

class Moeda : public Control {  // an amount of XP
public:
    Moeda(int amount, float opacity) : quanto(amount) {
        pointer = Pointer::ignored;
        set_opacity(opacity);
    }
    const int quanto;

    void paint(Painter& p) override {
        const Vec2 s = size();
        const float r = 0.34f * std::min(s.x, s.y);
        const Vec2 c = s / 2.0f - Vec2(0, 0.2f * r);
        p.disc(c, r, {0.95f, 0.72f, 0.28f});
        p.disc(c, 0.78f * r, {0.8f, 0.56f, 0.16f});
        const int big = int(0.8f * r), small = int(0.62f * r);
        p.text(
            {0, c.y + 0.35f * float(big)}, "XP",
            {.size = big, .color = {0.3f, 0.17f, 0.03f}, .align = Align::center, .width = s.x, .bold = true});
        p.text({0, s.y - 2}, printf_text("+%d", quanto),
               {.size = small, .color = white(1), .align = Align::center, .width = s.x, .bold = true});
    }
};

std::unique_ptr<Control> picture_of(const PassReward& reward, bool reached, std::string gun) {
    if (reward.kind == "xp") return make<Moeda>(reward.xp, reached ? 1.0f : 0.55f);
    auto picture = make<PortraitTile>([&reward, gun] { return prize_picture(reward.kind, reward.id, gun); });
    if (!reached) picture->tint = {0.6f, 0.6f, 0.62f};
    return picture;
}

}  // namespace

const RewardKind& reward_kind(std::string_view id) {
    const auto at = std::ranges::find(TIPOS, id, &RewardKind::id);
    return at == TIPOS.end() ? TIPOS.front() : *at;
}

TierCard::State TierCard::state_of(int tier) {
    const PassReward& reward = BattlePass::REWARDS[size_t(tier)];
    State state;
    state.reached = tier < BattlePass::tier();
    state.collectable = BattlePass::can_claim(tier);
    state.collected = BattlePass::is_claimed(tier);
    if (reward.kind == "roupa") state.worn = BattlePass::equipped_outfit() == reward.id;
    if (reward.kind == "carro") state.worn = BattlePass::equipped_car_paint() == reward.id;
    if (reward.kind == "arma") state.worn = BattlePass::skin_for("ak47") == reward.id;
    return state;
}

TierCard::TierCard(const MenuKit& kit, int tier, State state, std::string_view sample_gun)
    : kit_(kit), tier_(tier), state_(state) {
    clips = true;
    add(picture_of(BattlePass::REWARDS[size_t(tier)], state.reached, std::string(sample_gun)))
        .place({0, kit._u(8)}, {0, kit._u(kLabel)}, {1, -kit._u(8)}, {1, -kit._u(kBand + 6)});
    Mark mark = Mark::none;
    Color color = MenuKit::ACCENT;
    if (state.collectable)
        mark = Mark::alerta;
    else if (state.collected)
        mark = Mark::check, color = MenuKit::VERDE_OK;
    else if (!state.reached)
        mark = Mark::cadeado, color = white(0.6f);
    if (mark == Mark::none) return;
    const float wide = kit._u(22), in = kit._u(10);
    add<Marca>(mark, color).place({1, -in - wide}, {0, in}, {1, -in}, {0, in + wide});
}

void TierCard::paint(Painter& p) {
    const Color kind = reward_kind(BattlePass::REWARDS[size_t(tier_)].kind).color;
    const Color face = state_.reached ? Color{0.28f * kind.r, 0.28f * kind.g, 0.28f * kind.b, 0.96f}
                                      : Color{0.055f, 0.06f, 0.07f, 0.94f};
    p.rect({0, 0, size().x, size().y}, face.lightened(0.08f * glow_));
    p.rect({0, 0, size().x, kit_._u(4)}, state_.reached ? kind : white(0.14f));
}

void TierCard::paint_over(Painter& p) {
    const Font& font = Font::standard();
    const Vec2 s = size();
    const float side = kit_._u(10), band = kit_._u(kBand);
    const Color words = white(state_.reached ? 0.95f : 0.5f);
    const int label = kit_._fs(16), name = kit_._fs(17);
    p.text({side, font.baseline(kit_._u(10), 1.2f * float(label), label)},
           ui()->translated(printf_text("NÍVEL %d", tier_ + 1)),
           {.size = label, .color = words, .bold = true});

    p.rect({0, s.y - band, s.x, band}, {0.02f, 0.025f, 0.03f, 0.86f});
    const PassReward& reward = BattlePass::REWARDS[size_t(tier_)];
    std::string text = BattlePass::reward_name(reward);
    text = to_upper(ui()->translated(text.substr(0, text.find(" ("))));
    p.text({side, font.baseline(s.y - band, band, name)}, font.shortened(text, name, s.x - 2 * side, true),
           {.size = name, .color = words, .align = Align::center, .width = s.x - 2 * side, .bold = true});

    if (state_.collected && state_.worn) {
        const float high = kit_._u(kBadge), top = s.y - band - high;
        const int px = kit_._fs(14);
        p.rect({0, top, s.x, high}, MenuKit::VERDE_OK);
        p.text({0, font.baseline(top, high, px)}, "EQUIPADO",
               {.size = px, .color = kInk, .align = Align::center, .width = s.x, .bold = true});
    }
    const Rect all{0, 0, s.x, s.y};
    if (state_.chosen)
        p.rect_outline(all, white(1), std::max(kit_._u(3), 2.0f));
    else if (state_.collectable)
        p.rect_outline(all, MenuKit::ACCENT, std::max(kit_._u(2), 2.0f));
    else
        p.rect_outline(all, white(0.14f + 0.4f * glow_));
}

}  // namespace game
