#pragma once
// Strews things and chests over a map before a match begins, offline and on the host. A world whose builders have
// left enough spots gets for each place what is due to it; any other world gets groups of things round its houses
// and along its roads.
//
//     Strewing strewing(map, builder, bots, *this);
//     co_await strewing._spawn_loot();
#include <string>
#include <vector>

#include "engine/tree/sequence.h"
#include "game/loot/free_floor.h"
#include "game/loot/loot_keeper.h"

namespace game {

class MapBuilder;

struct LootZone {
    Vec3 pos{0};
    float r = 0;  // [m]; 0: there is none
};

struct LootTier {
    std::vector<std::string_view> places;
    int chests_min, chests_max, ground_min, ground_max;  // for each place
    float radius;  // [m] the least distance that counts as belonging to the place
};

class Strewing {
public:
    static constexpr float CHEST_MULT = 1.6f;
    // Share of the further spots, beyond the least number for a place.
    static constexpr float GROUND_USE = 0.8f;
    static constexpr float CHEST_PER_GROUND = 2.0f / 3;
    static constexpr float ROOF_CHEST_CHANCE = 0.5f;
    static constexpr int ZONE_EXTRA_GUNS = 14;
    static constexpr float ZONE_R_MIN = 75, ZONE_R_MAX = 100;  // [m] on a map of 360 m
    static constexpr size_t ENOUGH_SPOTS = 100;
    static const std::vector<LootTier> LOOT_TIERS;

    Strewing(const GameMap& map, const MapBuilder& built, int bots, LootKeeper& to);
    Sequence _spawn_loot();  // spread over frames where there is a loading screen

    LootZone loot_zone;
    struct TierPlace {
        std::string name;
        Vec3 c{0};
        float r = 0;
        const LootTier* tier = nullptr;
        int nc = 0, ng = 0;  // chests and spots so far
    };
    std::vector<TierPlace> _tier_places;

    void _drop_gun(const LootItem& gun, Vec3 place);  // with some rounds beside it

private:
    void put(const LootItem& item, Vec3 place);  // with some rounds beside it, if it is a gun
    void _place_chest(Vec3 floor, float yaw, bool premium = false, std::string_view kind = "padrao");

    // --- strewing.cpp --------------------------------------------------------------------------------------
    void find_tier_places();
    TierPlace* _tier_at(Vec3 point);
    Sequence by_spots();
    bool use_spot(const GroundLootSpot& spot);
    bool use_spot(const ChestSpot& spot);
    void fill_up(TierPlace& place);
    void arm(const MapPlace& place);

    // --- strewing_places.cpp -------------------------------------------------------------------------------
    Sequence by_places();
    void things_round(const MapPlace& place, int budget, const FreeFloor::Houses& houses);
    void chests_in(const MapPlace& place, int count);
    void upper_floors(const MapPlace& place);
    void along_roads();
    void on_roofs();

    // --- strewing_zone.cpp ---------------------------------------------------------------------------------
    void _spawn_premium();
    std::vector<ChestPlace> hiding_spots(Vec3 center, float r) const;
    void _place_premium(Vec3 center, float r);

    std::vector<ChestSpot> chest_spots(bool inside_only) const;  // none on roofs
    const GameMap& map_;
    const MapBuilder& built_;
    const int bots_;
    LootKeeper& to_;
    FreeFloor floor_;
    std::vector<Vec3> floors_done_, guns_;
    int filled_ground_ = 0, filled_chests_ = 0;
};

}  // namespace game
