/*
 * Checks the battle pass and the rank rewards: how XP becomes tiers, how a reached tier is
 * claimed, and which items, paints and operators may then be shown. Tests put XP, claims or level
 * straight into the shared Career and then ask BattlePass, which answers from that state. Choosing
 * an item and owning it are kept apart throughout: a choice is stored at once but takes effect
 * only when it is unlocked.
 */
#include "game/core/career/battle_pass.h"

#include "game/core/career/progress.h"
#include "game/core/career/rank_rewards.h"
#include "tests/game/core/core_test.h"

namespace game {
namespace {

class BattlePassTest : public CoreTest {
protected:
    // Sets the level directly, so no XP is paid and no event is logged on the way.
    void reach_rank(int rank) { Career::get().level = Progress::rank_first_level(rank); }
    // Gives exactly the XP for this many tiers and marks the indices 0 to tiers - 1 as claimed. It
    // goes round claim(), so XP rewards among them are not paid out.
    void collect(int tiers) {
        Career::get().pass.xp = int64_t{tiers} * BattlePass::XP_PER_TIER;
        for (int i = 0; i < tiers; ++i) Career::get().pass.claimed.insert(i);
    }
    // The restart makes the career come from the written file and not from what is in memory.
    void load(std::string_view text) {
        UserFiles::write_text("progresso.cfg", text);
        restart();
    }
};

TEST_F(BattlePassTest, TiersFollowThePassXp) {
    struct Case {
        int64_t xp;
        int tier, inside;
    };
    // A tier costs 8000: 799999 is 99 full tiers and 7999 over. The pass ends at tier 100, so
    // 900000 gives that tier with nothing inside it.
    for (const Case& c :
         {Case{7999, 0, 7999}, Case{8000, 1, 0}, Case{799999, 99, 7999}, Case{900000, 100, 0}}) {
        Career::get().pass.xp = c.xp;
        EXPECT_EQ(BattlePass::tier(), c.tier);
        EXPECT_EQ(BattlePass::tier_xp(), c.inside);
    }
}

TEST_F(BattlePassTest, TellsOfEveryTierReached) {
    Progress::add_xp(16000, "");
    const auto& log = Career::get().match_events;
    ASSERT_GE(log.size(), 2u);
    EXPECT_EQ(log[1], "PASSE NIVEL 2: RECRUTA SELVA (colete no menu do passe)");
    // Tiers are claimed by an index that starts at 0: tier 2 reached means that 0 and 1 are
    // waiting.
    EXPECT_EQ(BattlePass::claimable(), (std::vector{0, 1}));
}

TEST_F(BattlePassTest, CollectsOnceAndOnlyWhatIsReached) {
    Career::get().pass.xp = 3 * BattlePass::XP_PER_TIER;
    // Three tiers' worth of XP opens the indices 0, 1 and 2; index 3 is the first one still
    // closed.
    EXPECT_FALSE(BattlePass::claim(3));
    EXPECT_FALSE(BattlePass::claim(-1));
    int64_t before = Progress::total_xp();
    EXPECT_TRUE(BattlePass::claim(2));  // 2000 XP, which the pass doesn't get
    EXPECT_FALSE(BattlePass::claim(2));
    EXPECT_EQ(Progress::total_xp(), before + 2000);
    // If a reward's XP also fed the pass, claiming would push it on towards further rewards.
    EXPECT_EQ(Career::get().pass.xp, 3 * BattlePass::XP_PER_TIER);
}

TEST_F(BattlePassTest, ShowsOnlyWhatIsOwned) {
    BattlePass::set_weapon_skin("ak47", "selva");
    BattlePass::set_vehicle_paint("jetski", "carmim");
    EXPECT_EQ(BattlePass::skin_for("ak47"), "");
    // The choice is kept even though nothing is owned yet, so it shows as soon as its tier is
    // collected, without being chosen again.
    EXPECT_EQ(BattlePass::weapon_skins().at("ak47"), "selva");
    collect(5);
    EXPECT_EQ(BattlePass::skin_for("ak47"), "selva");
    EXPECT_EQ(BattlePass::skin_for("m4a1"), "");
    EXPECT_EQ(BattlePass::vehicle_paint("jetski"), "carmim");
    EXPECT_EQ(BattlePass::vehicle_paint("carro"), "");
    // An empty id takes the entry out and doesn't store an empty skin.
    BattlePass::set_weapon_skin("ak47", "");
    EXPECT_TRUE(BattlePass::weapon_skins().empty());
    EXPECT_FALSE(BattlePass::is_unlocked("roupa", "selva"));  // the id alone is not enough
}

TEST_F(BattlePassTest, RanksUnlockTheirItems) {
    // Chosen long before it is earned: the gear stays hidden at rank 13 and appears at 14 without
    // another call.
    BattlePass::set_gear("tiro", "fogo");
    reach_rank(13);
    EXPECT_EQ(BattlePass::gear("tiro"), "");
    reach_rank(14);
    EXPECT_EQ(BattlePass::gear("tiro"), "fogo");
    reach_rank(15);
    // The general's set comes as a whole at rank 16: none of its kinds at 15, all five at 16, and
    // no grenade in it.
    for (const char* kind : {"arma", "roupa", "carro", "tiro", "faca"}) {
        EXPECT_FALSE(BattlePass::is_unlocked(kind, "general")) << kind;
    }
    reach_rank(16);
    for (const char* kind : {"arma", "roupa", "carro", "tiro", "faca"}) {
        EXPECT_TRUE(BattlePass::is_unlocked(kind, "general")) << kind;
    }
    EXPECT_FALSE(BattlePass::is_unlocked("granada", "general"));
    // No tier was claimed here, so these paints come from ranks alone.
    EXPECT_EQ(BattlePass::unlocked("carro"),
              (std::vector<std::string_view>{"asfalto_quente", "vapor", "inferno", "general"}));
    EXPECT_EQ(RankRewards::name_of("tiro", "general"), "Tiro do General");
    EXPECT_EQ(RankRewards::text_of(0), "Insignia da patente");
    EXPECT_EQ(RankRewards::text_of(3), "Faca de Faiscas");
    EXPECT_EQ(RankRewards::text_of(16), "Conjunto do General");
}

TEST_F(BattlePassTest, LocksOperators) {
    EXPECT_TRUE(BattlePass::skin_allowed("skins/swat"));
    EXPECT_FALSE(BattlePass::skin_allowed("skins/swat_feminina"));
    EXPECT_FALSE(BattlePass::skin_allowed("skins/supersoldado"));
    EXPECT_EQ(BattlePass::skin_lock_text("skins/supersoldado"), "  (patente Major)");
    EXPECT_EQ(BattlePass::skin_lock_text("skins/swat_feminina"), "  (complete o passe)");
    collect(30);
    EXPECT_TRUE(BattlePass::skin_allowed("skins/swat_feminina"));
    // Claiming one tier fewer is enough to lock the operator again: it depends on the claims, not
    // on the XP, which stays at 30 tiers.
    Career::get().pass.claimed.erase(7);
    EXPECT_FALSE(BattlePass::skin_allowed("skins/swat_feminina"));
}

TEST_F(BattlePassTest, ReadsOldFiles) {
    // An old file has no list of claims. Its 100000 XP make 12 full tiers of 8000, with 4000 left
    // over, and these 12 count as claimed. Ids that are gone are replaced, "toxina" by "pantano"
    // and "rosa" by "dourada", while the single paint for "carro" also holds for the jetski.
    load(
        "[carreira]\nlevel=3\n[passe]\nxp=100000\n[armario]\nroupa=\"toxina\"\ncarro=\"carmim\"\narmas={"
        "\"ak47\": \"rosa\"}\ncarreira=5\n");
    EXPECT_EQ(Progress::level(), 3);
    EXPECT_EQ(Career::get().pass.claimed.size(), 12u);  // what was reached had been given
    EXPECT_EQ(BattlePass::equipped_outfit(), "pantano");
    EXPECT_EQ(BattlePass::weapon_skins().at("ak47"), "dourada");
    EXPECT_EQ(BattlePass::vehicle_paint("jetski"), "carmim");
}

// Tables that name each other's ids.
TEST_F(BattlePassTest, EveryRewardExists) {
    // An id without a match in the other tables would give an empty name, so the test names the
    // reward that is wrong.
    for (const PassReward& reward : BattlePass::REWARDS)
        EXPECT_NE(BattlePass::reward_name(reward), "") << reward.id;
    for (const RankItem& item : RankRewards::LIST) {
        std::string kind(item.kind);
        if (kind == "arma" || kind == "roupa" || kind == "carro") {
            EXPECT_NE(BattlePass::reward_name({item.kind, item.id}), "") << item.id;
        }
        // Kinds other than these three pass here, because their names are looked up above or they
        // have no table in this test.
        bool known = kind == "tiro"      ? RankRewards::TIROS.has(item.id)
                     : kind == "faca"    ? RankRewards::FACAS.has(item.id)
                     : kind == "granada" ? RankRewards::GRANADAS.has(item.id)
                                         : true;
        EXPECT_TRUE(known) << item.id;
    }
}

}  // namespace
}  // namespace game
