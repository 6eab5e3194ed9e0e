/*
 * Answers which rank items the player has by walking LIST and comparing ranks with
 * Progress::current_rank(). Nothing about ownership is stored here: it follows from the career's
 * level at the time of the call. Progress in turn asks text_of for the prize to announce when a
 * rank is gained.
 */
#include "game/core/career/rank_rewards.h"

#include "engine/base/text.h"
#include "game/core/career/progress.h"

namespace game {

// The result points into LIST, so the caller doesn't own it; nullptr means that no rank unlocks
// this pair.
const RankItem* RankRewards::_entry(std::string_view kind, std::string_view id) {
    for (const RankItem& item : LIST) {
        if (item.kind == kind && item.id == id) return &item;
    }
    return nullptr;
}

// Also false for a pair that isn't in LIST; is_rank_item tells that case from a rank not yet
// reached.
bool RankRewards::reached(std::string_view kind, std::string_view id) {
    const RankItem* item = _entry(kind, id);
    return item && Progress::current_rank() >= item->rank;
}

std::vector<std::string_view> RankRewards::unlocked(std::string_view kind) {
    std::vector<std::string_view> ids;
    int rank = Progress::current_rank();
    for (const RankItem& item : LIST) {
        if (item.kind == kind && item.rank <= rank) ids.push_back(item.id);
    }
    return ids;
}

std::string_view RankRewards::name_of(std::string_view kind, std::string_view id) {
    const RankItem* item = _entry(kind, id);
    return item ? item->name : std::string_view();
}

std::string RankRewards::text_of(int rank) {
    std::vector<std::string> names;
    for (const RankItem& item : LIST) {
        if (item.rank == rank) names.emplace_back(item.name);
    }
    if (names.empty()) return std::string(INSIGNIA);
    // The fixed text fits because rank 16 alone has more than two items. Another rank with three
    // would get the same name.
    return names.size() > 2 ? "Conjunto do General" : join(names, ", ");
}

std::vector<std::string_view> RankRewards::rank_skins() {
    std::vector<std::string_view> skins;
    for (const RankItem& item : LIST) {
        if (item.kind == "operador") skins.push_back(item.id);
    }
    return skins;
}

}  // namespace game
