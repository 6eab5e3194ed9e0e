// Deaths, ways back, and the end of the match.
#include <algorithm>

#include "engine/base/printf_text.h"
#include "game/battle_royale/br_mode.h"
#include "game/core/career/progress.h"
#include "game/loot/kit.h"
#include "game/loot/reach.h"
#include "game/player/player.h"
#include "game/shared/cameras.h"
#include "game/shared/match_menu.h"
#include "game/shared/network.h"
#include "game/shared/replication.h"
#include "game/weapons/weapon.h"

namespace game {
namespace {

constexpr Color kAlive{1, 1, 1, 0.8f}, kToken{1, 0.8f, 0.25f}, kLastWave{1, 0.8f, 0.35f};

}  // namespace

// A fighter who waits for a return is still in the match.
std::vector<Fighter*> BRMode::survivors() const {
    // The order is that of the combatants, which settles a tie in judge_end().
    std::vector<Fighter*> left;
    for (const Ref<Fighter>& one : combatants)
        if (one && (one->alive || returns_->waits(*one))) left.push_back(one.get());
    return left;
}

// A machine that does not decide shows the number that came with the last kill.
int BRMode::alive_count() const { return decides() ? int(survivors().size()) : told_alive_; }

// --- a death -----------------------------------------------------------------------------------------------

void BRMode::weigh(Kill& kill) {
    // Starts from what the kill already says. That stands for a puppet bot; for everyone else
    // claim() replaces it.
    Returns::By by = kill.comes_back ? Returns::By::resurgence : Returns::By::nobody;
    const auto* bot = dynamic_cast<const BotSoldier*>(&kill.victim);
    if (!bot || !bot->puppet)
        by = returns_->claim(kill.victim, match_time, storm_->phase);  // others have told
    kill.comes_back = by != Returns::By::nobody;
    if (kill.comes_back) returns_->wait(kill.victim, by, match_time);
    if (by == Returns::By::token && &kill.victim == player)
        _feed_message("REVIDA usado: voce volta de paraquedas!", kToken);
    // Counted last, because survivors() includes a victim who waits, and wait() has to have run
    // for that.
    kill.left = alive_count();
}

void BRMode::judge(const Kill& kill) {
    // Online the player's whole kit is dropped here and nothing more is done; the bot's way below
    // has its own list of items.
    if (&kill.victim == player && Network::current().is_online())
        return drop_round(drops_of(kill.victim), *player);
    const auto* bot = dynamic_cast<const BotSoldier*>(&kill.victim);
    if (bot && !bot->puppet) drop_kit(*bot);  // of others their machine has told already
}

// What the dead fighter had, spread round the body.
void BRMode::drop_kit(const BotSoldier& bot) {
    // Each item gets its own offset from the body, so that they do not lie on one spot.
    const auto leave = [&](const LootItem& item, Vec3 aside) { _drop(item, beside_the_fallen(bot, aside)); };
    const WeaponDef& gun = WeaponData::get_def(bot.weapon_id);
    if (bot.has_primary())
        leave({.type = "weapon",
               .id = bot.weapon_id,
               .rarity = bot.rarity,
               .ammo = gun.mag,
               .optic = bot.optic,
               .skin = bot.gun_skin},
              {0.6f, 0, 0});
    // Left even by a bot without a primary weapon. A gun that names no ammunition leaves "fuzil".
    leave({.type = "ammo", .id = std::string(gun.ammo.empty() ? "fuzil" : gun.ammo)}, {-0.6f, 0, 0.3f});
    if (bot.plates > 0) leave({.type = "armor", .n = bot.plates}, {0, 0, -0.7f});
    if (bot.bandages > 0) leave({.type = "bandage", .n = bot.bandages}, {0.5f, 0, -0.6f});
}

void BRMode::_feed_kill(const Kill& kill) {
    GameMode::_feed_kill(kill);
    told_alive_ = kill.left;
    // judge_end() counts from this moment before it trusts the number of survivors online.
    fell_at_ = match_time;
    // This machine may have to bring that fighter back.
    if (!decides() && kill.comes_back && &kill.victim != player)
        returns_->wait(kill.victim, Returns::By::resurgence, match_time);
    if (&kill.victim == player) return;
    _feed_message(kill.left == 1 ? "1 jogador vivo" : printf_text("%d jogadores vivos", kill.left), kAlive);
}

// For anyone but this machine's player the list is empty.
std::vector<LootItem> BRMode::drops_of(Fighter& who) {
    return &who == player ? kit::left_by(*player) : std::vector<LootItem>();
}

void BRMode::player_died(const Kill& kill) {
    ++player_deaths;
    if (kill.comes_back) return;
    // The others fell before this one, though in the same step.
    fell_last_ = decides() && kill.left == 0 && combatants.size() > 1;
    if (fell_last_) return;
    // With 4 left the player is fifth on a machine that decides. This has to be set before
    // eliminated(), whose score text prints it.
    placement = decides() ? kill.left + 1 : std::max(kill.left, 1);
    eliminated();
}

// --- the way back ------------------------------------------------------------------------------------------

void BRMode::bring_back(float time) {
    // All machines bring back their own fighters, but only the one that decides announces that
    // returns are closed.
    if (decides() && returns_->closes(storm_->phase)) ModeEvents::current().resurge_closed();
    for (const Returns::Due& due : returns_->take_due(time)) {
        const Vec3 spot = return_spot(*storm_, *map, due.by, game().fx_rng);
        if (due.who == player)
            bring_back_player(spot);
        else if (auto* bot = dynamic_cast<BotSoldier*>(due.who.get()))
            bring_back(*bot, spot);
    }
    // The exchange stands last, so the flag is set only once the last wave has really come, and
    // the message appears a single time.
    if (returns_->open && returns_->last_wave(storm_->phase) && !std::exchange(last_wave_told_, true))
        _feed_message("ULTIMA ONDA: quem voltar agora cai com um fuzil. Depois disso, acabou.", kLastWave);
}

static std::string_view any_rifle(Rng& rng) {
    return Returns::RES_RIFLES[rng.u32() % std::size(Returns::RES_RIFLES)];
}

void BRMode::bring_back(BotSoldier& bot, Vec3 spot) {
    Rng& rng = game().fx_rng;
    returns_->set_safe(bot, match_time);
    bot.set_weapon(returns_->last_wave(storm_->phase) ? any_rifle(rng) : "pistola", "");
    // Cleared together with the old gun, which the new weapon above replaces.
    bot.rarity = bot.bandages = 0;  // what the bot had lies where it fell
    bot.damage_factor = bot.base_damage_mult;
    bot.plates = Player::START_PLATES;
    const Vec3 way = from_yaw_forward(float(rng.real(0, 2 * kPi)));
    // The bot starts 35 to 90 m to the side of its landing spot and high above it, and then steers
    // to the spot. The start is kept over land, as a random offset may reach beyond the coast.
    const Vec3 from = spot + way * float(rng.real(35, 90)) + Vec3(0, Returns::RES_DROP_HEIGHT, 0);
    bot.respawn_at(*clamp_to_map(from, Player::INLAND));
    // Set after respawn_at(), so that whatever that does to the armour does not last.
    bot.armor = 0;
    spot = off_lairs(spot);
    // The height is read after off_lairs(), which may have moved the spot.
    spot.y = map->terrain_height(spot);
    bot.drop_from_sky(spot);
}

void BRMode::bring_back_player(Vec3 spot) {
    Cameras::current().stop_spectating();
    equip_player();
    player->weapon->reset_grenades();
    player->respawn_at(spot + Vec3(0, map->terrain_height(spot) + Returns::RES_DROP_HEIGHT, 0));
    player->drop_from_sky();
    player->camera->make_current();
    returns_->set_safe(*player, match_time);
    // Before the last wave the player keeps just what equip_player() gave; in the last wave a
    // random rifle and its ammunition come on top.
    if (!returns_->last_wave(storm_->phase))
        return _feed_message("Voce voltou! Pegue armas no chao.", GOOD_NEWS);
    const std::string_view rifle = any_rifle(game().fx_rng);
    player->weapon->give_weapon(rifle);
    player->weapon->inv.set_count(Inventory::ammo_id(rifle), Returns::RES_LAST_AMMO);
    _feed_message(printf_text("Ultima onda: voce voltou com %s e %d balas a mais!",
                              WeaponData::get_def(rifle).name, Returns::RES_LAST_AMMO),
                  kLastWave);
}

// --- the end -----------------------------------------------------------------------------------------------

// In each step, whatever brought it about.
void BRMode::judge_end() {
    if (Replication::current().awaits_return()) return;
    // The last two may have killed each other.
    if (Network::current().is_online() && match_time - fell_at_ < ON_ITS_WAY) return;
    const std::vector<Fighter*> left = survivors();
    // People on a server do not wait until the last bots have found each other: the best of them has won.
    const bool bots_alone = Network::current().dedicated() && Replication::current().match_over();
    // A match with fewer than two combatants does not end here, so somebody alone on the map can
    // go on.
    if ((left.size() > 1 && !bots_alone) || combatants.size() < 2 || state != State::PLAYING) return;
    // Among equals max_element() takes the first, and a lone survivor wins whatever the kills.
    // With nobody left the player wins if fell_last_ is set; otherwise there is no champion.
    const auto best = std::ranges::max_element(left, {}, &Fighter::kills);
    Fighter* champion = best != left.end() ? *best : fell_last_ ? player : nullptr;
    ended_by = champion ? std::string_view(champion->display_name) : "ninguem";
    ModeEvents::current().match_ended(champion);
}

void BRMode::end_match(Fighter* champion) {
    // A second call changes nothing, so the result is not counted twice.
    if (state == State::ENDED) return;
    state = State::ENDED;
    storm_look_->hush();
    told_alive_ = champion && champion->alive;  // no clock tells it any more
    fill_view();
    if (!plays_here()) return;
    over_.open();
    MatchMenu& menu = MatchMenu::current();
    if (champion == player) {
        placement = 1;
        // score_text() runs at once, when the capture is made, and not after the delay. The
        // placement has to be 1 before this line.
        after(*this, 0.5f, [text = score_text(true)] {
            Cameras::current().after_kill_cam([text] {
                Cameras::current().show_victory(
                    [text] { MatchMenu::current().open_end("VITORIA ROYALE!", text); });
            });
        });
        return;
    }
    // The player is out already; the last fighter to fall still sees the killer.
    const std::string text =
        printf_text("Vencedor: %s\n%s", champion ? champion->display_name : "ninguem", menu.end_subtitle);
    menu.spectate_cb = nullptr;
    // The kill camera may outlast the mode, so the callback holds a Ref and checks it.
    Cameras::current().after_kill_cam([me = Ref<BRMode>(this), text] {
        if (!me) return;
        Cameras::current().stop_spectating();
        me->player->camera->make_current();
        MatchMenu::current().open_end("FIM DA PARTIDA", text);
    });
}

// More than a text: it also reports the result to Progress, so it must be called once for a match.
// A time of 754.6 s reads 12:34.
std::string BRMode::score_text(bool won) {
    const int seconds = int(match_time);
    return printf_text("Colocacao: #%d de %d\nAbates: %d   Tempo: %d:%02d", placement, int(combatants.size()),
                       player_kills, seconds / 60, seconds % 60) +
           "\n\n" + Progress::on_match_end(mode_id(), won, placement);
}

// The others play on.
void BRMode::eliminated() {
    // out_ is set even where nobody plays, and a second call stops here.
    if (std::exchange(out_, true) || !plays_here()) return;
    over_.open();
    MatchMenu& menu = MatchMenu::current();
    menu.spectate_cb = [this] { watch_others(); };
    menu.end_title = "VOCE FOI ELIMINADO";
    menu.end_subtitle = score_text(false);
    // By the time this runs the match may have ended, or the player may already be watching or in
    // a menu; then the view is left alone.
    after(*this, LOOKS_ON, [this] {
        Cameras::current().after_kill_cam([me = Ref<BRMode>(this)] {
            if (me && me->state == State::PLAYING && !Cameras::current().watched() &&
                !Screens::current().in_menu())
                me->watch_others();
        });
    });
}

void BRMode::watch_others() {
    MatchMenu& menu = MatchMenu::current();
    // If there is nobody to watch, the end menu opens again with the title and score kept in it.
    if (!Cameras::current().watched() && !Cameras::current().spectate())
        menu.open_end(menu.end_title, menu.end_subtitle);
}

}  // namespace game
