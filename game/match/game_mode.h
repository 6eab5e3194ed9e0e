#pragma once
// The root of every match and the base of every mode. It builds the world, makes the player and the player's screen,
// counts kills and keeps the news. The order of the start stands in game_mode.cpp; a mode fills in its steps.
//
//     class TagMode : public GameMode {
//         void prepare() override { map = Makers::current().map("vila"); }
//         void spawn_bots() override { ... }
//         void play(float dt) override { if (match_time > 60) finish(...); }
//     };
#include <memory>
#include <span>

#include "engine/tree/sequence.h"
#include "game/match/interact_prompt.h"
#include "game/match/match_navigation.h"
#include "game/shared/bot.h"
#include "game/shared/game_map.h"
#include "game/shared/host.h"
#include "game/shared/mode.h"
#include "game/shared/mode_events.h"
#include "game/shared/rejoin.h"
#include "game/shared/screens.h"

namespace engine {
class Layer;
}

namespace game {

class BuiltMap;
class Hud;
class MapBuilder;
class Player;

class GameMode : public Placed, public Mode, public Host, public Rejoin {
public:
    static constexpr int PLAYER_TEAM = 0;  // offline
    static constexpr size_t FEED_LINES = 6;
    static constexpr float FEED_TIME = 7;  // [s]
    // [s] that the dead player goes on looking at the place, before the kill cam begins
    static constexpr float LOOKS_ON = 2;
    // For hits by people on other machines: [m] that they may be ahead of where they are seen here; [s] that their
    // last shot may take to arrive.
    static constexpr float AHEAD = 1.5f, ON_ITS_WAY = 0.2f;
    static const std::span<const std::string_view> BOT_NAMES;

    GameMode();
    ~GameMode() override;

    Player* player = nullptr;  // of this machine; on a dedicated server it is parked out of play
    int player_kills = 0, player_deaths = 0;
    int deaths_in_all() const;  // for the text at the end: includes a death that ended the match
    std::unique_ptr<GameMap> map;
    MatchNavigation navigation;
    std::string_view ended_by;  // "abates", "tempo", ...: why the match is over
    std::string_view mode_id() const override { return "zona"; }  // of every mode without a name of its own

    // --- the fight: kills and news -------------------------------------------------------------------------
    void on_kill(Object* killer, Fighter& victim, bool headshot, std::string_view weapon) override;
    // A death that happened on another machine.
    void report_death(Fighter& victim, const Death& death) override;
    void drop_item(Fighter& who, const LootItem& item, Vec3 place) override;
    void _feed_message(std::string_view text, Color color) override;
    float nearest_human_dist2(Vec3 point) const override;

    // --- the way back into a running match -----------------------------------------------------------------
    Record rejoin_snapshot() override;
    void net_rejoined(const Record& snapshot) override;

    void enter() override;
    void step(float dt) override;
    void frame(float dt) override;

protected:
    // --- the steps of the start, in their order ------------------------------------------------------------
    // Chooses the map and the rules; draws from match_rng before anything else does.
    virtual void prepare() = 0;
    // Connects the mode to what is decided. The network listens before it, so that other machines hear of a charge
    // before they hear what came of it.
    virtual void obey(ModeEvents& events);
    virtual std::string loading_info() const { return {}; }  // a line about the match on the loading screen
    virtual bool on_island() const { return false; }         // the menu has read the island's files ahead
    virtual void add_to_world() {}                           // objects that stand there beside the map
    virtual Vec3 start_place() { return Vec3(0); }  // where the player is until the mode sends it into play
    virtual void add_screens(Layer&, Hud&) {}       // panels and a shop
    virtual Sequence draw_map() { co_return; }      // the map from above, by render_top_map()
    virtual Sequence ready_ground() { co_return; }  // finds the ways of bots
    virtual Sequence strew() { co_return; }         // lays out what can be taken: offline and on the host
    virtual Sequence show_ahead();                  // shows places to a phone's graphics card before play
    virtual void spawn_bots() = 0;                  // offline and on the host
    virtual void start_match() {}                   // every machine is ready, and play has begun
    uint64_t world_seed = 0;
    std::string content = "br";  // whose pictures the loading screen shows, and whose files are read ahead
    int night_lamps = 0;         // most lamps that are lit at a time; 0: the match never is at night
    std::string_view first_weather;  // the weather at the beginning; empty: chosen by chance

    struct Ground {  // how the world is made ready; islands set all of it
        // Results of slow steps are kept under this name for the next match; empty: none are.
        std::string kept_as;
        float merge = 64;        // [m] size of the cells in which visible things are joined
        float merge_bodies = 0;  // [m] size of the cells in which solid things are joined; 0: they are not
        float nav_cell = nav::FINE_CELL;
        bool light = false;             // fewer details
        bool clients_find_ways = true;  // false where clients have no bots of their own
    } ground;

    // --- while it is played --------------------------------------------------------------------------------
    virtual void play(float /*dt*/) {}                  // in each step, on every machine
    virtual void take_start(const ClientStart& start);  // what the host has chosen, on a client
    virtual void take_clock(const MatchClock& clock);   // the host's clock, on a client
    virtual void _feed_kill(const Kill& kill);          // counts the kill and shows it, on every machine
    virtual void take_over() {}  // this machine is the host now: does here what only the host did
    virtual void note_player_kill() {}
    // What the fighter leaves on the ground when it dies.
    virtual std::vector<LootItem> drops_of(Fighter&) { return {}; }
    // Before the kill is announced: does the victim come back, and how many are left?
    virtual void weigh(Kill&) {}
    virtual void judge(const Kill&) {}  // the rules about a kill, on the host
    // On the machine of the player that died, unless that ended the match.
    virtual void player_died(const Kill&) {}
    virtual void _drop(const LootItem& item, Vec3 place);  // onto the ground, on the host
    void drop_round(const std::vector<LootItem>& items, const Fighter& fallen);
    void _prune_feed();

    bool offers_usable(float dt, InteractPrompt::Offers offers = InteractPrompt::Offers::nearest) {
        return prompt_._process_usables(*player, dt, offers);
    }

    static bool decides();                                 // true offline and on the host
    static bool plays_here();                              // false on a dedicated server
    BotSoldier& add_bot(std::unique_ptr<BotSoldier> bot);  // with the level, name and gun that a bot is given
    std::vector<std::string> shuffled_names();
    void _restore_player(const Record& snapshot);
    Placed& world() { return *world_; }  // the map's objects
    BuiltMap& built() { return *built_; }
    // Makes the picture behind the small map from the built world. `key` is MapRender's.
    Sequence render_top_map(Vec3 center, float half, std::string key, float max_y = 60);

    static int team_of_player();
    OpenScreen over_{Screen::over};  // for the player of this machine

private:
    Sequence load();
    Sequence find_ways();
    void gather();
    void begin();
    void succeed_host();
    Sequence find_footing();
    void find_ways_ahead();
    Sequence fill_world();    // with things
    Sequence people_world();  // the same, and with bots
    Sequence begin_instead();
    void break_of_day();
    // --- match_world.cpp -----------------------------------------------------------------------------------
    void begin_world();
    Sequence make_world();
    void add_weather();
    // --- match_warm_up.cpp ---------------------------------------------------------------------------------
    Sequence read_files();
    Sequence warm_up();
    Sequence warm_guns();
    // --- match_screens.cpp ---------------------------------------------------------------------------------
    void add_player();
    void park_server_player();
    void open_screens();
    // --- deaths.cpp ----------------------------------------------------------------------------------------
    void fell(Kill kill);
    void push_line(KillFeedEntry entry);

    Placed* world_ = nullptr;
    std::unique_ptr<MapBuilder> builder_;
    std::unique_ptr<BuiltMap> built_;
    int64_t fingerprint_ = 0;  // of all that is solid, once it is kept for the next match
    InteractPrompt prompt_;
    bool waits_for_host_ = false;  // the map is built here, and the host has yet to begin
    bool joins_ = false;           // the world is put together, so guns are not made ready meanwhile
    bool finds_ways_ = false;      // of bots that this machine does not play yet
    bool warm_ = false;            // every gun and grenade is ready to be shown
};

}  // namespace game
