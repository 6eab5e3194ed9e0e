#include "game/menu/party_panel.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/ui/font.h"
#include "game/content/rank_icon.h"
#include "game/core/career/progress.h"
#include "game/menu/lobby.h"

namespace game {

void PartyPanel::enter() {
    constexpr float kWidth = 380, kSide = MenuKit::SIDE, kTop = 118, kLine = 52;
    const MenuKit& kit = kit_;
    place({1, -kit._u(kSide + kWidth)}, {0, kit._u(kTop)}, {1, -kit._u(kSide)},
          {0, kit._u(kTop + 3 * kLine)});
    Control& inside = add<Control>();
    inside.pointer = Pointer::ignored;
    auto text = [&](std::string words, float x, float line, float size, Color color) -> Label& {
        Label& it = MenuKit::_label(inside, std::move(words), kit._fs(size), color, true);
        it.place(kit.rect(x, line * kLine, kWidth - x - 16, kLine));
        return it;
    };
    text("GRUPO", 16, 0, 21, white(0.95f));
    text("1 / 20", 16, 0, 18, white(0.6f)).align = Align::right;
    for (float line : {1.0f, 2.0f})
        inside.add<Panel>(MenuKit::_flat(white(0.12f))).place({0, kit._u(line * kLine), kit._u(kWidth), 1});

    inside.add<RankIcon>(Progress::current_rank()).place(kit.rect(14, kLine + 8, 26, 36));
    text(fmt::format("{}", Progress::level()), 50, 1, 21, MenuKit::HIGHLIGHT);
    constexpr std::string_view kClan = "[BRASA]";
    constexpr float kClanAt = 96, kNameAt = 172, kSpace = 8;
    text(std::string(kClan), kClanAt, 1, 19, white(0.55f));
    // Letters do not shrink for ever: on a small screen the word may reach past its column.
    const float wide = Font::standard().width(kClan, kit._fs(19), true) / kit.k;
    text("Voce", std::max(kNameAt, kClanAt + wide + kSpace), 1, 21, white(0.95f));

    ButtonStyle style(kit._fs(19));
    style.bold = true;
    style.normal = MenuKit::_flat(white(0));
    style.hover = MenuKit::_flat(MenuKit::ACCENT.with_alpha(0.28f));
    style.pressed = MenuKit::_flat(MenuKit::ACCENT.with_alpha(0.5f));
    Button& invite = inside.add<Button>("+  CONVIDAR AMIGOS", style);
    invite.place(kit.rect(0, 2 * kLine + 1, kWidth, kLine - 1));
    MenuKit::sounding(invite, [this] { open_lobby(*this); });
}

}  // namespace game
