/*
 * Draws from the loot tables thousands of times and compares how often each thing comes with the
 * share it should have. Expected shares are either worked out from the tables' own weights or
 * written down here as products of the single chances. Other tests fill chests of each kind and
 * check every item in them, and ask for the rounds that go with a gun. A change of a chance in the
 * tables has to be followed here where the number is written out.
 */
#include "game/loot/loot_tables.h"

#include <gtest/gtest.h>

#include <map>

#include "game/core/loot_names.h"
#include "game/core/tables/weapon_data.h"
#include "game/shared/chest.h"
#include "game/shared/weather.h"

namespace game {
namespace {

struct LootTablesTest : testing::Test {
    static constexpr int DRAWS = 10'000;
    Game game;
    Game::Use use{game};

    // A share may differ by four standard deviations.
    template <class Draw>
    static void expect_shares(const std::map<std::string, double>& shares, Draw draw) {
        // For a share of 0.45 the deviation is sqrt(0.45 * 0.55 / 10000), about 0.005, so anything
        // from 0.43 to 0.47 passes. A thing that is never drawn counts as 0, and one that is not
        // expected fails by its name.
        std::map<std::string, int> count;
        for (int i = 0; i < DRAWS; ++i) ++count[draw()];
        for (const auto& [name, n] : count) EXPECT_TRUE(shares.contains(name)) << name;
        for (const auto& [name, share] : shares)
            EXPECT_NEAR(double(count[name]) / DRAWS, share, 4 * std::sqrt(share * (1 - share) / DRAWS))
                << name;
    }
    template <size_t N>
    static std::map<std::string, double> shares_of(const LootTables::Weight (&table)[N]) {
        // The weights need not add up to 1, so each is divided by their sum.
        double total = 0;
        for (const auto& it : table) total += it.weight;
        std::map<std::string, double> shares;
        for (const auto& it : table) shares[std::string(it.id)] = it.weight / total;
        return shares;
    }
};

TEST_F(LootTablesTest, DrawsWhatTheTablesSay) {
    expect_shares(shares_of(LootTables::WEAPON_WEIGHTS), [] { return LootTables::random_weapon().id; });
    expect_shares(shares_of(LootTables::AMMO_WEIGHTS), [] { return LootTables::random_ammo().id; });
    expect_shares(shares_of(LootTables::OPTIC_WEIGHTS), [] { return LootTables::random_optic(); });
    expect_shares({{"fuzil", 0.45}, {"leve", 0.35}, {"sniper", 0.2}},
                  [] { return LootTables::random_mag().id; });
    auto rarity = [](int bonus) {
        return [bonus] { return std::to_string(LootTables::random_rarity(bonus)); };
    };
    expect_shares({{"0", 0.45}, {"1", 0.3}, {"2", 0.15}, {"3", 0.07}, {"4", 0.03}}, rarity(0));
    // The bonus moves each rarity up by two and 4 is the highest, so 2, 3 and 4 fall together
    // there: 0.15 + 0.07 + 0.03 = 0.25.
    expect_shares({{"2", 0.45}, {"3", 0.3}, {"4", 0.25}}, rarity(2));

    // Grenades that do the same share their chance.
    using Work = GrenadeKind::Work;
    // Counts the grenades of this kind first and then divides, so a new grenade in the table needs
    // no change here. Those for the bomb mode alone are never drawn and get no part.
    auto share_out = [](std::map<std::string, double>& shares, Work work, double share) {
        std::vector<std::string_view> alike;
        for (const GrenadeKind& it : WeaponData::GRENADES)
            if (it.work == work && !it.bomb_only) alike.push_back(it.id);
        for (std::string_view id : alike) shares[std::string(id)] = share / double(alike.size());
    };
    auto item = [] { return LootTables::random_item().type; };
    // The medkit is drawn first and the quick magazine from what remains, which leaves about 0.941
    // for the others. A weapon with 0.3 of that comes in about 28 of 100 draws.
    const double rest = 0.975 * 0.965;  // neither a medkit nor a quick magazine
    std::map<std::string, double> shares{
        {"medkit", 0.025},    {"quick", 0.975 * 0.035}, {"weapon", 0.3 * rest}, {"optic", 0.15 * rest},
        {"mag", 0.07 * rest}, {"ammo", 0.16 * rest},    {"armor", 0.12 * rest}, {"bandage", 0.12 * rest}};
    share_out(shares, Work::blast, 0.04 * rest);
    share_out(shares, Work::fire, 0.02 * rest);
    share_out(shares, Work::smoke, 0.02 * rest);
    expect_shares(shares, item);
    WeatherView night;
    night.make_current();
    night.is_night = true;
    // At night two more draws come before all others: 0.09 for the one, then 0.045 of the
    // remaining 0.91 for the other. The day's shares shrink to about 0.869 of themselves, and the
    // sum is 1 again.
    for (auto& [name, share] : shares) share *= 0.91 * 0.955;
    shares["lanterna"] = 0.09, shares["visao_noturna"] = 0.91 * 0.045;
    expect_shares(shares, item);

    expect_shares({{"medkit", 0.15}, {"bandage", 0.85}}, [] { return LootTables::random_of("cura").type; });
    std::map<std::string, double> support{{"armor", 0.45}, {"ammo", 0.3}, {"optic", 0.12}};
    // The three shares above make 0.87. The 0.13 left over is split evenly among the three kinds
    // of work, and then among the grenades of each.
    for (Work work : {Work::blast, Work::smoke, Work::fire}) share_out(support, work, 0.13 / 3);
    expect_shares(support, [] { return LootTables::random_of("suporte").type; });
}

TEST_F(LootTablesTest, EachKindOfChestHoldsItsOwn) {
    // Where least and most are equal the chest holds a fixed number. Only the plain one varies,
    // from 4 to 9.
    const struct {
        std::string kind;
        bool premium;
        size_t least, most;
    } cases[] = {{"padrao", false, 4, 9},
                 {"raro", false, 6, 6},
                 {"municao", false, 5, 5},
                 {"medica", false, 3, 3},
                 {"padrao", true, 5, 5}};
    for (const auto& it : cases) {
        ChestBody& chest = game.root().add<ChestBody>();
        chest.kind = it.kind, chest.premium = it.premium;
        for (int i = 0; i < 300; ++i) {
            const std::vector<LootItem> items = LootTables::in_chest(chest);
            EXPECT_GE(items.size(), it.least) << it.kind;
            EXPECT_LE(items.size(), it.most) << it.kind;
            for (const LootItem& item : items) EXPECT_TRUE(is_sound(item)) << label_of(item);
            const LootItem& gun = items[0];
            // Some chests begin with something other than a gun, and the checks below are for guns
            // alone.
            if (gun.type != "weapon") continue;
            EXPECT_GE(gun.rarity, it.premium ? 3 : it.kind == "raro" ? 2 : 1);
            EXPECT_EQ(gun.ammo, WeaponData::mag_size(gun.id, gun.mag));
            EXPECT_TRUE(gun.optic.empty() || WeaponData::optic_fits(gun.id, gun.optic)) << gun.id;
            const bool best = gun.silencer && gun.mag && gun.optic == "8x";
            // Reads as a rule with a condition: an awm in a premium chest must have the silencer,
            // the larger magazine and the 8x. Any other gun or chest passes.
            EXPECT_TRUE(best || !it.premium || gun.id != "awm");
        }
    }
}

TEST_F(LootTablesTest, RoundsComeWithTheirGun) {
    EXPECT_EQ(LootTables::ammo_for("kriss"), (LootItem{.type = "ammo", .id = "leve", .n = 40}));
    EXPECT_EQ(LootTables::ammo_for("benelli").n, 10);
    // For the rpg no rounds are handed out, and the empty answer counts as false.
    EXPECT_FALSE(LootTables::ammo_for("rpg"));
}

}  // namespace
}  // namespace game
