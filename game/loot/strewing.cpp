// By the spots that the builders of houses and places have left.
#include "game/loot/strewing.h"

#include <fmt/format.h>

#include <cstdlib>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/graphics.h"
#include "game/loot/loot_tables.h"
#include "game/shared/luck.h"
#include "game/worldkit/builder/map_builder.h"

namespace game {

const std::vector<LootTier> Strewing::LOOT_TIERS = {
    {{"Aeroporto", "Cidade Grande", "Porto", "Estadio", "Base Sul", "Base Oeste", "Base Leste", "Londres"},
     35,
     55,
     60,
     90,
     60},
    {{"Favela", "Vila Antiga", "Zoologico", "Mosteiro", "Aldeia Alagada", "Navio Encalhado"},
     18,
     28,
     30,
     45,
     45},
    {{"Farol", "Estacao Radar", "Parque Eolico", "Canteiro de Obras", "Vinhedo", "Pedreira", "Cemiterio"},
     8,
     14,
     15,
     25,
     30}};

namespace {

Rng& rng() { return Game::current().fx_rng; }

std::string _plain(std::string_view name) {
    constexpr std::string_view kAccents[][2] = {{"á", "a"}, {"à", "a"}, {"ã", "a"}, {"â", "a"},
                                                {"é", "e"}, {"ê", "e"}, {"í", "i"}, {"ó", "o"},
                                                {"õ", "o"}, {"ô", "o"}, {"ú", "u"}, {"ç", "c"}};
    std::string plain = to_lower(name);
    for (const auto& [accented, letter] : kAccents) plain = replaced(std::move(plain), accented, letter);
    return plain;
}

// No frame behind the loading screen takes longer. Without a display all comes at once.
class Turns {
public:
    bool over() const {
        constexpr int64_t kFrame = 20'000;  // [µs]
        return Graphics::has_display() && Clock::microseconds() - began_ > kFrame;
    }
    void next() { began_ = Clock::microseconds(); }

private:
    int64_t began_ = Clock::microseconds();
};

}  // namespace

Strewing::Strewing(const GameMap& map, const MapBuilder& built, int bots, LootKeeper& to)
    : map_(map), built_(built), bots_(bots), to_(to), floor_(map, built.built) {}

Sequence Strewing::_spawn_loot() {
    const bool spots = built_.spots->ground_loot_spots.size() >= ENOUGH_SPOTS;
    if (spots)
        co_await by_spots();
    else
        co_await by_places();
    along_roads();  // with the only lights that no chest holds
    if (!spots) on_roofs();
    _spawn_premium();
}

// --- putting things down -----------------------------------------------------------------------------------

void Strewing::_place_chest(Vec3 floor, float yaw, bool premium, std::string_view kind) {
    floor_.taken(floor);
    to_.put_chest({.pos = floor, .yaw = yaw, .kind = std::string(kind), .premium = premium});
}

void Strewing::put(const LootItem& item, Vec3 place) {
    if (item.type == "weapon") return _drop_gun(item, place);
    to_.put_item(item, place);
}

void Strewing::_drop_gun(const LootItem& gun, Vec3 place) {
    constexpr float kApart = 2.2f;  // [rad]
    to_.put_item(gun, place);
    guns_.push_back(place);
    const LootItem ammo = LootTables::ammo_for(gun.id);
    if (!ammo) return;
    const float first = luck(0, 2 * kPi);
    const int count = rng().whole(1, 2);
    for (int i = 0; i < count; ++i) {
        const float angle = first + kApart * float(i);
        const Vec3 beside = place + luck(0.35f, 0.5f) * Vec3(std::cos(angle), 0, std::sin(angle));
        to_.put_item(ammo, floor_._dry_or(beside, place));
    }
}

// --- what is due to each place -----------------------------------------------------------------------------

void Strewing::find_tier_places() {
    const std::vector<MapPlace> places = map_.all_places();
    for (const LootTier& tier : LOOT_TIERS)
        for (const std::string_view name : tier.places) {
            const auto place =
                std::ranges::find(places, _plain(name), [](const MapPlace& it) { return _plain(it.name); });
            if (place == places.end()) continue;
            _tier_places.push_back({place->name, place->pos, std::max(1.6f * place->r, tier.radius), &tier});
        }
}

Strewing::TierPlace* Strewing::_tier_at(Vec3 point) {
    TierPlace* nearest = nullptr;
    float least = kInfinity;
    for (TierPlace& it : _tier_places)
        if (const float d = flat_distance(it.c, point); d <= it.r && d < least) nearest = &it, least = d;
    return nearest;
}

bool Strewing::use_spot(const GroundLootSpot& spot) {
    TierPlace* place = _tier_at(spot.pos);
    if (place && place->ng >= place->tier->ground_max) return false;
    const bool due = place && place->ng < place->tier->ground_min;
    if (!due && luck(0, 1) > GROUND_USE) return false;
    if (!floor_._is_dry(spot.pos)) return false;
    put(LootTables::random_of(spot.kind), spot.pos);
    if (place) ++place->ng;
    return true;
}

bool Strewing::use_spot(const ChestSpot& spot) {
    constexpr float kFallen = 0.4f;  // [m] off the roof
    constexpr std::string_view kKinds[] = {"padrao", "padrao",  "padrao", "padrao",
                                           "padrao", "municao", "medica"};
    TierPlace* place = _tier_at(spot.pos);
    if (place && place->nc >= place->tier->chests_max) return false;
    const std::optional<Vec3> floor = floor_._chest_fits(spot.pos, spot.yaw);
    if (!floor || (spot.on_roof && floor->y < spot.pos.y - kFallen)) return false;
    _place_chest(*floor, spot.yaw, false, spot.rare ? "raro" : kKinds[rng().u32() % std::size(kKinds)]);
    if (place) ++place->nc;
    return true;
}

void Strewing::fill_up(TierPlace& place) {
    constexpr std::string_view kGround[] = {"arma", "cura", "suporte", "suporte"};
    constexpr std::string_view kChests[] = {"padrao", "padrao", "padrao", "municao", "medica", "raro"};
    const LootTier& tier = *place.tier;
    for (int tries = 0; place.ng < tier.ground_min && tries < 3 * tier.ground_min; ++tries) {
        const std::optional<Vec3> spot = floor_._ground_point_near(place.c, place.r);
        if (!spot) continue;
        put(LootTables::random_of(kGround[rng().u32() % std::size(kGround)]), *spot);
        ++place.ng, ++filled_ground_;
    }
    for (int tries = 0; place.nc < tier.chests_min && tries < 4 * tier.chests_min; ++tries) {
        const std::optional<Vec3> spot = floor_._ground_point_near(place.c, place.r);
        if (!spot) continue;
        const float yaw = luck(0, 2 * kPi);
        const std::optional<Vec3> floor = floor_._chest_fits(*spot, yaw);
        if (!floor) continue;
        _place_chest(*floor, yaw, false, kChests[rng().u32() % std::size(kChests)]);
        ++place.nc, ++filled_chests_;
    }
}

// Whoever lands at a named place finds a gun there.
void Strewing::arm(const MapPlace& place) {
    constexpr float kNamed = 14, kLeastReach = 20;  // [m]: lone houses and shelters are smaller
    const float reach = std::max(place.r, kLeastReach);
    auto is_there = [&](Vec3 p) { return flat_distance(p, place.pos) < reach; };
    if (place.r < kNamed || std::ranges::any_of(guns_, is_there)) return;
    for (const GroundLootSpot& spot : built_.spots->ground_loot_spots)
        if (is_there(spot.pos) && floor_._is_dry(spot.pos))
            return put(LootTables::random_of("arma"), spot.pos);
    if (const std::optional<Vec3> spot = floor_._ground_point_near(place.pos, reach))
        put(LootTables::random_of("arma"), *spot);
}

Sequence Strewing::by_spots() {
    Turns turns;
    find_tier_places();
    std::vector<GroundLootSpot> ground = built_.spots->ground_loot_spots;
    rng().shuffle(ground);
    int used = 0, chests = 0;
    for (const GroundLootSpot& spot : ground) {
        used += use_spot(spot);
        if (turns.over()) co_await engine::frames(), turns.next();
    }

    const int wanted = int(float(used) * CHEST_PER_GROUND);
    std::vector<ChestSpot> rare, plain;
    for (const ChestSpot& it : built_.spots->chest_spots) (it.rare ? rare : plain).push_back(it);
    rng().shuffle(rare);
    rng().shuffle(plain);
    for (const auto* spots : {&rare, &plain})
        for (const ChestSpot& spot : *spots) {
            if (chests >= wanted) break;
            chests += use_spot(spot);
            if (turns.over()) co_await engine::frames(), turns.next();
        }
    for (TierPlace& place : _tier_places) {
        fill_up(place);
        if (turns.over()) co_await engine::frames(), turns.next();
    }
    for (const MapPlace& place : map_.all_places()) arm(place);
    if (std::getenv("PLAXEN_TEMPOS"))
        fmt::print(
            "  [loot] {} itens de chao em {} pontos, {} baus ({} pontos raros); completados: {} chao, {} "
            "baus\n",
            used, ground.size(), chests, rare.size(), filled_ground_, filled_chests_);
}

}  // namespace game
