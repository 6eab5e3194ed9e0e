#include "engine/base/crash_report.h"

#include <exception>

#include "engine/base/crash_text.h"

namespace engine {
namespace {

// Not in the middle of the crash yet: it may still use everything.
[[noreturn]] void terminated() {
    try {
        if (std::exception_ptr thrown = std::current_exception()) std::rethrow_exception(thrown);
    } catch (const std::exception& error) {
        crash_facts.thrown << error.what();
    } catch (...) {
        crash_facts.thrown << "an unknown exception";
    }
    std::abort();
}

}  // namespace

void CrashReport::start(const std::string& folder, std::string_view release) {
    crash_facts.folder << folder;
    crash_facts.release << release;
    guard_stack();
    catch_crashes();
    std::set_terminate(terminated);
}

void CrashReport::name_card(std::string_view card) {
    crash_facts.card.clear();
    crash_facts.card << card;
}

#ifdef __ANDROID__  // the system keeps such reports itself
void catch_crashes() {}
void CrashReport::guard_stack() {}
#endif

}  // namespace engine
