/*
 * Keeps the player's progress in memory and moves it to and from the progress file. The first
 * get() reads the file, take() forces its numbers into their ranges, and file() builds the whole
 * file anew for each write. touch() only sets a flag: frame_end() then starts a background write,
 * while save() writes at once and is also called by the destructor. changed_ stands for changes
 * that no write has been given yet, unsaved_ for those that only went to the background.
 */
#include "game/core/career/career.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/files/file_tree.h"
#include "game/core/career/battle_pass.h"
#include "game/core/career/career_file.h"
#include "game/core/career/progress.h"
#include "game/shared/user_data.h"

namespace game {
namespace {

// Runs from the sources have a career of their own.
CareerFile career_file() { return CareerFile(Machine::development_run() ? "progresso_dev" : "progresso"); }

}  // namespace

Career& Career::get() {
    Career& career = Game::current().state<Career>();
    if (!career.loaded_) {
        // Set before loading, so that a get() from inside load() or renew_dailies() returns this
        // career instead of starting over. The dailies are renewed after the file is read, or
        // take() would overwrite them.
        career.loaded_ = true;
        career.load();
        Progress::renew_dailies();
    }
    return career;
}

bool Career::refused() { return UserFiles::refused(career_file().path()); }

void Career::frame_end(float) {  // on another thread: nobody waits for the disk in a fight
    if (!changed_) return;
    changed_ = false;
    // Stays set after the background write, so the next save() still writes once more and waits
    // for the result. Several changes within one frame cost a single write.
    unsaved_ = true;
    if (keeps_user_data()) career_file().write_soon(file());
}

void Career::save() {
    if (!changed_ && !unsaved_) return;
    changed_ = unsaved_ = false;
    // Where user data is not kept, this counts as saved and ends here.
    if (!keeps_user_data() || career_file().write(file())) return;
    if (!UserFiles::folder().empty()) complain("[progresso] cannot be saved now");
    // Makes the next frame_end() write again, and a later save() as well.
    changed_ = true;  // tried again
}

// When neither the file nor its copy can be read, the members keep their defaults from the header:
// a new career at level 1.
void Career::load() {
    if (auto file = career_file().read()) take(*file);
}

namespace {

Value write_stats(const std::map<std::string, ModeStats, std::less<>>& stats) {
    Record all;
    for (const auto& [mode, s] : stats) {
        Record one;
        one["matches"] = s.matches;
        one["wins"] = s.wins;
        one["losses"] = s.losses;
        one["kills"] = s.kills;
        one["deaths"] = s.deaths;
        all[mode] = std::move(one);
    }
    return all;
}

// The whole mission is stored, not just its id, so reading it back needs no look into DAILY_POOL.
Value write_missions(const std::vector<Mission>& missions) {
    List all;
    for (const Mission& m : missions) {
        Record one;
        one["id"] = m.id;
        one["text"] = m.text;
        one["goal"] = m.goal;
        one["xp"] = m.xp;
        one["cat"] = m.cat;
        one["event"] = m.event;
        one["prog"] = m.prog;
        one["done"] = m.done;
        all.push_back(std::move(one));
    }
    return all;
}

int small(const Record& record, std::string_view key) {  // a count that a broken file cannot make huge
    return static_cast<int>(std::clamp<int64_t>(record.whole(key), 0, 1'000'000));
}
int64_t large(int64_t sum) { return std::clamp<int64_t>(sum, 0, 1'000'000'000'000); }  // of a whole life

std::vector<Mission> read_missions(const Value& value) {
    std::vector<Mission> missions;
    const List* all = value.as<List>();
    if (!all) return missions;
    for (const Value& v : *all) {
        const Record* one = v.as<Record>();
        if (!one) continue;
        // The values go by position, in the order of Mission's fields; two texts swapped here
        // would still compile. A goal of 0 is raised to 1.
        Mission m{one->text("id"),     one->text("text"), std::max(small(*one, "goal"), 1),
                  small(*one, "xp"),   one->text("cat"),  one->text("event"),
                  small(*one, "prog"), one->flag("done")};
        // Progress never exceeds the goal: 12 of 8 is read as 8 of 8.
        m.prog = std::min(m.prog, m.goal);
        missions.push_back(std::move(m));
    }
    return missions;
}

}  // namespace

ConfigFile Career::file() const {
    ConfigFile file;
    file.set("carreira", "level", level);
    file.set("carreira", "xp", xp);
    file.set("carreira", "total_xp", total_xp);
    file.set("carreira", "stats", write_stats(stats));
    file.set("diarias", "day", daily_day);
    file.set("diarias", "list", write_missions(dailies));
    file.set("diarias", "bonus", bonus_done);
    file.set("diarias", "trocas", rerolls_left);
    // Has to stay the last step: CareerFile takes the locker's final entry as proof that a file
    // was written to its end.
    BattlePass::save_to(file, pass, locker);
    return file;
}

// The defaults passed to whole() are the members' own initial values, so a file without an entry
// loads like a new career in that point.
void Career::take(const ConfigFile& file) {
    level =
        static_cast<int>(std::clamp<int64_t>(file.get("carreira", "level").whole(1), 1, Progress::MAX_LEVEL));
    xp = large(file.get("carreira", "xp").whole());
    total_xp = large(file.get("carreira", "total_xp").whole());
    // Held in a local because `modes` points into it during the loop.
    Value all_stats = file.get("carreira", "stats");
    if (const Record* modes = all_stats.as<Record>()) {
        for (const auto& [mode, value] : *modes) {
            const auto* name = std::get_if<std::string>(&mode);
            const Record* s = value.as<Record>();
            if (!name || !s) continue;
            stats[*name] = {large(s->whole("matches")), large(s->whole("wins")), large(s->whole("losses")),
                            large(s->whole("kills")), large(s->whole("deaths"))};
        }
    }
    daily_day = file.get("diarias", "day").whole(-1);
    dailies = read_missions(file.get("diarias", "list"));
    bonus_done = file.get("diarias", "bonus").flag();
    // A file that claims 7 rerolls gives 3.
    rerolls_left = static_cast<int>(std::clamp<int64_t>(file.get("diarias", "trocas").whole(3), 0, 3));
    BattlePass::load_from(file, pass, locker);
}

}  // namespace game
