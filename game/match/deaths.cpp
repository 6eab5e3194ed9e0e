// Kills and news: who is told, what is counted, which lines stand on the screen.
#include "engine/base/prof.h"
#include "game/core/accents.h"
#include "game/core/career/progress.h"
#include "game/core/teams.h"
#include "game/loot/reach.h"
#include "game/match/game_mode.h"
#include "game/player/player.h"
#include "game/shared/hud_calls.h"
#include "game/shared/kits.h"
#include "game/shared/world_items.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr std::string_view kNames[] = {
    "Lobo",   "Falcao", "Cobra",    "Tigre",    "Raposa",     "Urso",        "Corvo",   "Puma",
    "Jaguar", "Gaviao", "Tubarao",  "Pantera",  "Escorpiao",  "Coruja",      "Leao",    "Touro",
    "Vibora", "Aguia",  "Fantasma", "Trovao",   "Sombra",     "Raio",        "Ciclone", "Bisao",
    "Lince",  "Dingo",  "Hiena",    "Chacal",   "Condor",     "Mamba",       "Furia",   "Titan",
    "Orca",   "Abutre", "Javali",   "Gorila",   "Bufalo",     "Pitbull",     "Falcon",  "Viking",
    "Ninja",  "Ronin",  "Cacador",  "Marreta",  "Tornado",    "Granito",     "Onca",    "Tucano",
    "Jiboia", "Arara",  "Sucuri",   "Capivara", "Tatu",       "Gaviao Real", "Boto",    "Faisca",
    "Zangao", "Bala",   "Piranha",  "Carcara",  "Lobo Guara", "Sabia"};

}  // namespace

const std::span<const std::string_view> GameMode::BOT_NAMES = kNames;

std::vector<std::string> GameMode::shuffled_names() {
    std::vector<std::string> names(BOT_NAMES.begin(), BOT_NAMES.end());
    game().match_rng.shuffle(names);
    // Nothing adds accents later to a text with a name in it.
    for (std::string& name : names) name = Accents::fix(name);
    return names;
}

// --- a death -----------------------------------------------------------------------------------------------

void GameMode::on_kill(Object* killer, Fighter& victim, bool headshot, std::string_view weapon) {
    fell({killer, victim, headshot, weapon});
}

void GameMode::fell(Kill kill) {
    ProfScope prof("modo_abate");
    Fighter& victim = kill.victim;
    if (decides()) {
        weigh(kill);
        ModeEvents::current().killed(kill);
        judge(kill);
    } else if (&victim == player) {  // the host announces all other deaths
        weigh(kill);
        Host::current().report_death(
            victim, {kill.killer, kill.headshot, kill.weapon, drops_of(victim), kill.comes_back});
    }
    if (&victim == player && state == State::PLAYING) player_died(kill);
}

// A person's own machine tells of that person's death; here the replica falls.
void GameMode::report_death(Fighter& victim, const Death& death) {
    if (auto* replica = dynamic_cast<Replica*>(&victim)) replica->puppet_die(false);
    std::vector<LootItem> drops = death.drops;
    std::erase_if(drops, [&](const LootItem& item) { return !Kits::current().lets_go(victim, item); });
    drop_round(drops, victim);
    fell({death.killer, victim, death.headshot, death.weapon, death.comes_back});
}

void GameMode::drop_item(Fighter& who, const LootItem& item, Vec3 place) {
    if (&who != player && !Kits::current().lets_go(who, item)) return;
    constexpr float kReach = 3;  // [m]
    const Vec3 feet = who.world_position();
    _drop(item, glm::distance(place, feet) < kReach ? before_walls(who, place) : feet);
}

void GameMode::_drop(const LootItem& item, Vec3 place) {
    WorldItem* dropped = WorldItems::current().spawn(*this, place, item);
    if (!dropped) return;
    Things::current().add(*dropped);
    ModeEvents::current().loot_added(*dropped);
}

// In a spiral, so that no thing hides another one.
void GameMode::drop_round(const std::vector<LootItem>& items, const Fighter& fallen) {
    for (size_t i = 0; i < items.size(); ++i) {
        const float angle = 2.4f * float(i), away = 0.5f * std::sqrt(float(i + 1));  // [m]
        const Vec3 aside = away * Vec3(std::cos(angle), 0, std::sin(angle));
        _drop(items[i], beside_the_fallen(fallen, aside));
    }
}

int GameMode::deaths_in_all() const { return std::max(player_deaths, player->deaths); }

void GameMode::_feed_kill(const Kill& kill) {
    ++kill.victim.deaths;
    KillFeedEntry line{.time = match_time,
                       .victim = kill.victim.display_name,
                       .weapon = std::string(kill.weapon),
                       .vcolor = Teams::color(kill.victim.team),
                       .headshot = kill.headshot};
    if (kill.killer && kill.killer != &kill.victim) {
        if (auto* fighter = dynamic_cast<Fighter*>(kill.killer)) {
            ++fighter->kills;
            line.killer = fighter->display_name;
        } else {  // an animal
            line.killer = kill.killer->name;
        }
        const auto* damageable = dynamic_cast<const Damageable*>(kill.killer);
        line.kcolor = Teams::color(damageable ? damageable->get_team() : -1);
    }
    push_line(std::move(line));
    if (!player || kill.killer != player || &kill.victim == player) return;

    ++player_kills;
    const WeaponDef& held = player->weapon->def;
    Progress::on_kill(mode_id(), held.model, kill.headshot, held.melee);
    HudCalls::current().kill_mark(kill.headshot, kill.weapon, kill.victim.display_name,
                                  glm::distance(player->feet(), kill.victim.world_position()));
    note_player_kill();
}

// --- the lines ---------------------------------------------------------------------------------------------

void GameMode::_feed_message(std::string_view text, Color color) {
    push_line({.time = match_time, .message = std::string(text), .mcolor = color});
}

void GameMode::push_line(KillFeedEntry line) {
    kill_feed.push_back(std::move(line));
    if (kill_feed.size() > FEED_LINES) kill_feed.erase(kill_feed.begin());
}

void GameMode::_prune_feed() {
    std::erase_if(kill_feed,
                  [this](const KillFeedEntry& line) { return match_time - line.time > FEED_TIME; });
}

}  // namespace game
