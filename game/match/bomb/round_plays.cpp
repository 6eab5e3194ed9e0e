/*
 * Keeps a record of deeds for each fighter who did something in the round, and words a banner for
 * the one with the highest score. count() enters kills through of(), which makes a record on first
 * use; _best_play() only reads them.
 */
#include "game/match/bomb/round_plays.h"

#include "engine/base/printf_text.h"
#include "game/shared/bomb_rules.h"
#include "game/shared/fighter.h"

namespace game {

// The reference holds until the next new record, which may move the vector. Name and team are
// copied, so the banner can still name a fighter who is gone.
RoundPlays::Play& RoundPlays::of(Fighter& who) {
    const auto it = std::ranges::find_if(plays_, [&](const Play& play) { return play.who == &who; });
    if (it != plays_.end()) return *it;
    Play& play = plays_.emplace_back();
    play.who = &who, play.name = who.display_name, play.team = who.team;
    return play;
}

void RoundPlays::count(const Kill& kill) {
    auto* killer = dynamic_cast<Fighter*>(kill.killer);
    // Deaths without a killer, by one's own hand or by an ally earn nothing and make no record.
    if (!killer || killer == &kill.victim || is_ally(*killer, kill.victim)) return;
    Play& play = of(*killer);
    ++play.kills;
    play.heads += kill.headshot;
    play.weapon = kill.weapon;
}

// With one winner alive, a living member of the winning team must be that one.
bool RoundPlays::_is_clutch(const Play& play, int winner, int winners_alive) {
    return play.team == winner && play.kills >= 2 && winners_alive == 1 && play.who && play.who->alive;
}

std::string RoundPlays::_best_play(int winner, int winners_alive) const {
    const Play* best = nullptr;
    float most = 0;
    for (const Play& play : plays_) {
        // Two kills, one of them a headshot, give a winner 4 + 0.5 + 0.5 = 5; a winner who defused
        // and made one kill gets 2 + 3 + 0.5 = 5.5 and goes first. On a tie the earlier record
        // stays.
        const float score = 2 * float(play.kills) + 0.5f * float(play.heads) + 3 * float(play.defuse) +
                            float(play.plant) + 0.5f * float(play.team == winner) +
                            4 * float(_is_clutch(play, winner, winners_alive));
        if (score > most) most = score, best = &play;
    }
    if (!best) return {};
    const int kills = best->kills;
    const std::string& name = best->name;
    const std::string heads = best->heads > 0 ? printf_text(" (%d na cabeca)", best->heads) : "";
    // The score chose the fighter; from here the order of the tests chooses the words, the rarer
    // deed first.
    if (kills >= BombRules::TEAM_SIZE)
        return printf_text("ACE! %s eliminou o time inteiro com %s%s", name, best->weapon, heads);
    if (_is_clutch(*best, winner, winners_alive))
        return printf_text("CLUTCH! %s ganhou sozinho, com %d abates", name, kills);
    if (best->defuse)
        return printf_text("%s desarmou a bomba%s", name,
                           kills > 0 ? printf_text(" e fez %d abate%s", kills, kills > 1 ? "s" : "") : "");
    if (kills >= 2) return printf_text("%s fez %d abates com %s%s", name, kills, best->weapon, heads);
    // Two kills or more have returned above, so what is left is one or none.
    if (best->plant) return printf_text("%s armou a bomba%s", name, kills > 0 ? " e fez 1 abate" : "");
    if (kills == 1) return printf_text("%s fez o abate com %s%s", name, best->weapon, heads);
    return {};
}

}  // namespace game
