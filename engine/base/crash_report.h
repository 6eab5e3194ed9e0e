#pragma once
// What a crash leaves behind: a file of its own, "queda_2027-01-31_18-59-07.txt", with the program's release, the date, the
// graphics card, the reason, and the places in the code that led there. A place is a program or library and how far into
// it: "addr2line -fCe build/bin/plaxentor 1a2b3c" tells the function of "plaxentor+1a2b3c".
#include <string>
#include <string_view>

namespace engine {

struct CrashReport {
    static constexpr std::string_view BEGINS = "queda_";  // the names of its files

    static void start(const std::string& folder, std::string_view release);  // from now on, once in a run
    static void name_card(std::string_view card);                            // as soon as it is known
    // For the thread that calls it: its crash is told even when it has used up its stack. start_thread calls it.
    static void guard_stack();
    // Says where the files lie. Windows alone calls it, when they are written; its text must be ready by then.
    static inline void (*tell_player)() = nullptr;
};

}  // namespace engine
