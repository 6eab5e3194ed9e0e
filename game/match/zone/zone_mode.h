#pragma once
// Zone control: three teams, and a zone that moves from place to place. A team scores while it alone stands in the
// zone, and twice as much in its core; 500 points win. The player pays for weapons. Offline only.
#include "game/match/arena_mode.h"
#include "game/match/zone/zone_rings.h"

namespace game {

class ZoneMode : public ArenaMode {
public:
    static constexpr int TEAM_COUNT = ZoneView::TEAM_COUNT;
    static constexpr float SCORE_TO_WIN = ZoneView::SCORE_TO_WIN, KILL_POINTS = 0.2f, ZONE_KILL_POINTS = 0.4f;
    // [s]
    static constexpr float SCORE_INTERVAL = 2, ZONE_DURATION = 75, ZONE_WARNING = 15, RESPAWN_TIME = 5;
    static constexpr int START_MONEY = 10000, KILL_REWARD = 600, HEADSHOT_BONUS = 300, ZONE_TICK_REWARD = 100;
    static constexpr float BASE_BUY_RADIUS = 18;  // [m]

    int winner = -1;
    void add_score(int team, float points);

    std::string_view title() const override { return "ZONA DE CONTROLE"; }
    const ZoneView* zone_view() const override { return &view_; }
    Vec3 zone_pos() const override { return place(zone_index_).pos; }
    std::string_view zone_name() const override { return place(zone_index_).name; }
    bool is_in_zone(Vec3 point) const override { return within(point, ZoneView::ZONE_RADIUS); }
    bool is_in_hot(Vec3 point) const override { return within(point, ZoneView::HOT_RADIUS); }
    ObjectiveSpot get_objective_spot(const Fighter& bot) override;

    bool near_own_base() const override;
    void deploy_player() override;

protected:
    void prepare() override;
    std::string loading_info() const override;
    void add_to_world() override;
    Vec3 start_place() override;
    void add_screens(Layer& screen, Hud& hud) override;
    void spawn_bots() override;
    void start_match() override;
    void play(float dt) override;
    void judge(const Kill& kill) override;
    void player_died(const Kill& kill) override;
    void respawn_bot(BotSoldier& bot) override;

private:
    const MapPlace& place(int index) const { return map->pois[size_t(index)]; }
    bool within(Vec3 point, float radius) const;
    Vec3 spawn_point(int team);
    float _random_bot_armor();
    void move_zone(float dt);
    void _score_tick();
    void show_zone();
    void _end_match(int team);
    std::optional<ObjectiveSpot> sniper_spot(Vec3 zone);  // a high place from which the zone is seen
    ObjectiveSpot spot_in_zone(Vec3 zone);

    ZoneView view_;
    int zone_index_ = 0, next_zone_index_ = -1;
    float tick_ = 0;  // [s] since the last scoring
    ZoneRings* rings_ = nullptr;
};

}  // namespace game
