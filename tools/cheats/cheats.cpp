// cheats [--only WORD] [--seconds N]
// What a changed client gets out of a served match. Each attack has a match of its own, in this process and as fast as it
// goes; the cheat's machine loads no map and sends what it likes. It prints what each of them got, and fails when one got
// more than an honest player could.
#include <fmt/core.h>

#include <algorithm>

#include "engine/base/log.h"
#include "game/shared/mode_events.h"
#include "tools/call.h"
#include "tools/cheats/attack.h"
#include "tools/cheats/lines.h"

using namespace game;
using namespace game::cheats;

namespace {

bool play(const Attack& it, double seconds) {
    Table table(it.mode);
    if (!table.begin()) return fmt::print("{}: the match never began\n", it.name), false;
    for (int step = 0; step < 120 * 60 && on_the_ground(table).empty(); ++step) table.turn();
    table.in([&] {
        Mode::current().freeze_bots = true;
        ModeEvents::current().loot_given.connect(Net::node(),
                                                 [&](Fighter&, const LootItem&) { ++table.given; });
    });
    ErrorCatcher log;
    table.sent = {};
    for (int step = 0; step < int(seconds * 60); ++step) {
        it.act(table, step);
        table.turn();
    }
    for (int step = 0; step < 60; ++step) table.turn();
    const int got = it.got(table);
    fmt::print("{}: {} {} in {:.0f} s; {} lines in the log\n", it.name, got, it.of, seconds,
               log.lines.size());
    return got >= it.least && got <= it.most && log.lines.size() < 60;
}

bool hold_up() {
    Table table("tdm", false);
    table.begin(31);
    const double from = table.now;
    const bool begins = table.begin();
    fmt::print("a map that never loads: the others wait {:.0f} s\n", table.now - from);
    return begins && table.now - from < 100;
}

// Two machines that never tell of their death stand where the fire comes.
bool never_die() {
    constexpr double kFireCloses = 23.5, kPatience = 60;  // [min]
    Table table("br");
    if (!table.begin()) return false;
    table.in([] { Mode::current().freeze_bots = true; });  // nobody shoots them
    const double from = table.now;
    const auto minutes = [&] { return (table.now - from) / 60; };
    while (minutes() < kPatience && table.plays()) {
        for (Guest* it : {&table.cheat, &table.other})
            it->stand({it == &table.cheat ? 0.0f : 30.0f, 20, 0}, "pistola");
        table.turn();
    }
    fmt::print("two who never die: the match ends after {:.1f} minutes\n", minutes());
    return minutes() < kFireCloses + 2;
}

}  // namespace

int main(int count, char** words) {
    const std::string_view kind = count == 3 ? words[1] : "";
    if (kind == "silent" || kind == "filling") return be_crowd(words[1], std::atoi(words[2]));
    std::string only;
    double seconds = 20;
    if (!tools::read_words({words + 1, words + count}, {{"--only", &only}, {"--seconds", &seconds}}))
        return fmt::print(stderr, "cheats [--only WORD] [--seconds N]\n"), 2;
    tools::NewFolder folder("cheats");
    tools::begin(folder.path);
    const auto wanted = [&](std::string_view name) { return name.find(only) != name.npos; };
    bool fair = true;
    if (wanted("lines")) fair &= holds_against_lines();
    Clock::replace(1'800'000'000);  // it goes with the turns
    for (const std::span<const Attack> all : {plain_attacks(), attacks_out_of_reach()})
        for (const Attack& it : all)
            if (wanted(it.name)) fair &= play(it, std::min(seconds, 60.0));
    if (wanted("a map that never loads")) fair &= hold_up();
    if (wanted("two who never die")) fair &= never_die();
    fmt::print("{}\n", fair ? "Nobody got more than is due." : "Somebody got more than is due.");
    return !fair;
}
