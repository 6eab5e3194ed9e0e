#pragma once
// The root of every match and the base of every mode. It builds the world, makes the player and his screen,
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
    static constexpr float LOOKS_ON = 2;   // [s] at his own end, before he sees who killed him
    // People on other machines: [m] that they may be ahead of how they are seen here; [s] that their last shot may take.
    static constexpr float AHEAD = 1.5f, ON_ITS_WAY = 0.2f;
    static const std::span<const std::string_view> BOT_NAMES;

    GameMode();
    ~GameMode() override;

    Player* player = nullptr;  // who plays here; parked on a dedicated server
    int player_kills = 0, player_deaths = 0;
    int deaths_in_all() const;  // for the end's text: the one that ended the match too
    std::unique_ptr<GameMap> map;
    MatchNavigation navigation;
    std::string_view ended_by;  // "abates", "tempo", ...: why it is over

    // --- the fight: kills and news -------------------------------------------------------------------------
    void on_kill(Object* killer, Fighter& victim, bool headshot, std::string_view weapon) override;
    void report_death(Fighter& victim, const Death& death) override;  // of who plays on another machine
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
    virtual void prepare() = 0;  // chooses the map and the rules; draws from match_rng before anybody else
    // Connects the mode to what is decided. The network listens before it: other machines hear of a charge before
    // they hear what came of it.
    virtual void obey(ModeEvents& events);
    virtual std::string loading_info() const { return {}; }  // a line about the match while it loads
    virtual bool on_island() const { return false; }         // whose files the menu has read ahead
    virtual void add_to_world() {}                           // what stands there beside the map
    virtual Vec3 start_place() { return Vec3(0); }           // of the player, until he is sent into play
    virtual void add_screens(Layer&, Hud&) {}                // panels and a shop
    virtual Sequence draw_map() { co_return; }               // from above: render_top_map()
    virtual Sequence ready_ground() { co_return; }           // bots find their ways now
    virtual Sequence strew() { co_return; }                  // what lies about: offline and on the host
    virtual Sequence show_ahead();                           // to a phone's graphics card
    virtual void spawn_bots() = 0;                           // offline and on the host
    virtual void start_match() {}                            // everybody is there, and play has begun
    uint64_t world_seed = 0;
    std::string content = "br";  // whose pictures are shown while it loads, and whose files are read ahead
    int night_lamps = 0;         // at most so many are lit; 0: it never is night
    std::string_view first_weather;  // a state that it begins with; empty: drawn

    struct Ground {              // how the world is made ready; islands set all of it
        std::string kept_as;     // what slow steps came to lies under this name for the next match
        float merge = 64;        // [m] cells in which what is seen is joined
        float merge_bodies = 0;  // [m] cells in which what is solid is joined; 0: not at all
        float nav_cell = nav::FINE_CELL;
        bool light = false;             // fewer details
        bool clients_find_ways = true;  // there are no bots of their own on clients
    } ground;

    // --- while it is played --------------------------------------------------------------------------------
    virtual void play(float /*dt*/) {}                  // each step, on every machine
    virtual void take_start(const ClientStart& start);  // of the host, on a client
    virtual void take_clock(const MatchClock& clock);   // as above
    virtual void _feed_kill(const Kill& kill);          // counts it and shows it, on every machine
    virtual void take_over() {}  // the host has gone in the middle of it: what he alone did is done here now
    virtual void note_player_kill() {}
    virtual std::vector<LootItem> drops_of(Fighter&) { return {}; }  // what he leaves when he dies
    virtual void weigh(Kill&) {}        // before anybody hears of it: does he come back, how many are left
    virtual void judge(const Kill&) {}  // the host's rules about a kill
    virtual void player_died(const Kill&) {}               // on his own machine, unless that ended the match
    virtual void _drop(const LootItem& item, Vec3 place);  // the host's
    void drop_round(const std::vector<LootItem>& items, const Fighter& fallen);
    void _prune_feed();

    static bool decides();                                 // offline or on the host
    static bool plays_here();                              // no dedicated server
    BotSoldier& add_bot(std::unique_ptr<BotSoldier> bot);  // with all that he is given
    std::vector<std::string> shuffled_names();
    void _restore_player(const Record& snapshot);
    Placed& world() { return *world_; }  // the map's objects
    BuiltMap& built() { return *built_; }
    // The picture behind the small map, of the built world. The key as MapRender takes it.
    Sequence render_top_map(Vec3 center, float half, std::string key, float max_y = 60);

private:
    Sequence load();
    Sequence find_ways();
    void gather();
    void begin();
    void succeed_host();
    Sequence find_footing();
    Sequence people_world();
    Sequence begin_instead();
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
    int64_t fingerprint_ = 0;  // of all that is solid, once it is kept
    InteractPrompt prompt_;
    bool waits_for_host_ = false;  // the map stands here, and he has yet to begin
    bool joins_ = false;           // the world is put together, and guns wait
    bool warm_ = false;            // whatever can be fired or thrown is ready
};

}  // namespace game
