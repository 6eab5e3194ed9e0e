// Processes that really crash, and the files that they leave.
#include "engine/base/crash_report.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/base/thread.h"
#include "tests/support/temp_folder.h"

using namespace engine;

namespace {

// The pointers themselves are volatile, so the compiler has to load them at run time and cannot
// work out the null and drop or replace the crash.
volatile int* volatile nowhere = nullptr;
void (*volatile no_function)() = nullptr;
// Hides from the compiler that the recursion has no end.
volatile bool goes_on = true;

// Each frame holds 1024 ints, 4 KiB where an int has four bytes. The caller's array is read on
// entry and the own one after the inner call returns, so the recursion cannot be turned into a
// loop that needs no stack.
__attribute__((noinline)) int use_up_the_stack(volatile int* from) {
    volatile int more[1024] = {*from};
    return goes_on ? use_up_the_stack(more) + more[7] : 0;
}
void go_too_deep() {
    volatile int first = 1;
    use_up_the_stack(&first);
}
void throw_it() { throw std::runtime_error("the reason"); }

struct Ending {
    std::string name;
    void (*crash)();
    std::string reason;  // on Linux
};
// The names double as keys: a child process finds its ending by the name it was started with. A
// thread has a stack of its own, hence the second overflow. An exception that leaves a noexcept
// function ends in std::terminate and so in an abort, which is why its reason starts with SIGABRT.
const Ending kEndings[] = {{"a write to nowhere", [] { *nowhere = 1; }, "SIGSEGV"},
                           {"a call to nowhere", [] { no_function(); }, "SIGSEGV"},
                           {"too deep", go_too_deep, "SIGSEGV"},
                           {"too deep on a thread", [] { start_thread(go_too_deep).join(); }, "SIGSEGV"},
                           {"an exception", []() noexcept { throw_it(); }, "SIGABRT: the reason"},
                           {"an end by hand", [] { std::abort(); }, "SIGABRT"}};

}  // namespace

TEST(CrashReport, TellsOfEveryBadEnd) {
    TempFolder folder;
    // Entered in the child process alone, which crashes here and does not reach the loop below.
    if (own_part()) {
        CrashReport::start(folder.path, "PLAXENTOR v9");
        CrashReport::name_card("a card");
        std::ranges::find(kEndings, own_part(), &Ending::name)->crash();
    }
    for (const Ending& it : kEndings) {
        EXPECT_LT(run_own_process(it.name), 0) << it.name;  // the system knows of it too
        std::string report;
        for (const std::string& name : UserFiles::list("")) {
            if (name.starts_with(CrashReport::BEGINS) && name.ends_with(".txt"))
                report += *UserFiles::read_text(name);
            // Removed at once, so that the next ending's report is not joined to this one.
            UserFiles::remove(name);
        }
        EXPECT_TRUE(report.starts_with("PLAXENTOR v9\ndata 2")) << it.name << "\n" << report;
        EXPECT_NE(report.find("\nplaca a card\nmotivo "), report.npos) << it.name;
        const size_t place = report.find("\nlugar ");
        ASSERT_NE(place, report.npos) << it.name;
        // The search begins at the place section, so a " test" in an earlier line cannot satisfy
        // it.
        EXPECT_NE(report.find(" test", place), report.npos) << it.name << "\n"
                                                            << report;  // this program's code
#ifndef _WIN32
        EXPECT_NE(report.find("\nmotivo " + it.reason + "\n"), report.npos) << it.name << "\n" << report;
#endif
    }
}
