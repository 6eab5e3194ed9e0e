#include "game/net/parts/talk_part.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/hud/chat_box.h"
#include "game/hud/world_markers.h"
#include "game/net/parts/talk_messages.h"
#include "game/shared/bodies.h"
#include "game/shared/hud_calls.h"
#include "game/shared/world_items.h"

namespace game {

void TalkPart::enter() {
    take<Chat>([this](const Chat& it, int from) {
        if (says_too_much(from)) return;
        const std::string text = ChatBox::clean_chat(it.text);
        if (!text.empty()) HudCalls::current().chat_line(name_of(from), text);
    });
    take<Ping>([this](const Ping& it, int from) {
        constexpr size_t kAuthor = 24;  // letters
        if (!Pings::KINDS.has(it.kind)) return;
        const std::string label = is_there(it) ? first_letters(it.label, LABEL) : "";
        const std::string author = first_letters(name_of(from), kAuthor);  // whatever it says
        repeat([&] { Events::current().marked({it.pos, it.kind, label, author}); });
    });
}

void TalkPart::match_loads() {
    said_.clear();
    tell(Events::current().marked, [this](const Marker& it) {
        send(Ping{it.pos, std::string(it.kind), std::string(it.label), std::string(it.by)});
    });
}

void TalkPart::chat_send(std::string_view text) { send(Chat{std::string(text)}); }

// Everybody reads the label, so it only names what can be pointed at.
bool TalkPart::is_there(const Ping& it) {
    constexpr float kBeside = 5;  // [m]
    if (it.kind == "inimigo")
        return std::ranges::any_of(Game::current().group(Group::damageable), [&](Object* one) {
            const auto* fighter = dynamic_cast<const Fighter*>(one);
            return fighter && fighter->display_name == it.label;
        });
    return it.label == Pings::CHEST ||
           std::ranges::any_of(WorldItems::current().near(it.pos, kBeside),
                               [&](const WorldItem* thing) { return thing->label() == it.label; });
}

std::string TalkPart::name_of(int peer) const {
    const auto it = net().players.find(peer);
    return it == net().players.end() ? "Jogador" : it->second;
}

bool TalkPart::says_too_much(int peer) {
    std::deque<double>& times = said_[peer];
    const double now = seconds_now();
    while (!times.empty() && now - times.front() > LINES_TIME) times.pop_front();
    if (times.size() >= MOST_LINES) return true;
    times.push_back(now);
    return false;
}

}  // namespace game
