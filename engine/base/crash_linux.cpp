// A signal handler may only call what is safe there: the functions of the system that man 7 signal-safety lists. The two
// others, _dl_find_object and the compiler's own unwinder, neither wait for a lock nor ask for memory.
#if defined __linux__ && !defined __ANDROID__
#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>
#include <ucontext.h>
#include <unistd.h>
#include <unwind.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <ctime>

#include "engine/base/crash_report.h"
#include "engine/base/crash_text.h"

namespace engine {
namespace {

constexpr unsigned kMostTime = 10;  // [s] for the report, should anything hang after all
constexpr int kMostPlaces = 60;

int64_t local_time_ahead = 0;  // [s] of UTC, as it was when the program started

struct Signal {
    int number;
    std::string_view name;
} constexpr kSignals[] = {
    {SIGSEGV, "SIGSEGV"}, {SIGBUS, "SIGBUS"}, {SIGFPE, "SIGFPE"}, {SIGILL, "SIGILL"}, {SIGABRT, "SIGABRT"}};

Date now() {
    using namespace std::chrono;
    const sys_seconds time{seconds(std::time(nullptr) + local_time_ahead)};
    const sys_days day = floor<days>(time);
    const year_month_day date(day);
    const hh_mm_ss clock(time - day);
    return {int(date.year()),           int(unsigned(date.month())),  int(unsigned(date.day())),
            int(clock.hours().count()), int(clock.minutes().count()), int(clock.seconds().count())};
}

bool add_place(CrashText& to, uintptr_t code) {
    dl_find_object in{};
    if (_dl_find_object(reinterpret_cast<void*>(code), &in) != 0) return false;
    const std::string_view file = in.dlfo_link_map->l_name;
    to.place(file.empty() ? program_invocation_short_name : file, code - in.dlfo_link_map->l_addr);
    return true;
}

// Where the thread was, and for a call that led nowhere who called.
std::array<uintptr_t, 2> places_of(const ucontext_t& state) {
#ifdef __x86_64__
    const auto stack = reinterpret_cast<const uintptr_t*>(state.uc_mcontext.gregs[REG_RSP]);
    const auto code = uintptr_t(state.uc_mcontext.gregs[REG_RIP]);
    dl_find_object in{};
    const bool lost = _dl_find_object(reinterpret_cast<void*>(code), &in) != 0;
    return {code, lost ? *stack - 1 : 0};
#elif defined __aarch64__
    return {uintptr_t(state.uc_mcontext.pc), uintptr_t(state.uc_mcontext.regs[30]) - 1};
#else
    return {};
#endif
}

struct Places {
    int file = -1;
    int left = kMostPlaces;
    bool before_signal = false;  // the first calls are those of the report itself
};

// For a thread that has used up its own.
struct StackForTheEnd {
    static constexpr size_t SIZE = 1 << 16;
    char* const bytes = new char[SIZE];
    StackForTheEnd() { use({.ss_sp = bytes, .ss_flags = 0, .ss_size = SIZE}); }
    ~StackForTheEnd() {  // the thread ends
        use({.ss_sp = nullptr, .ss_flags = SS_DISABLE, .ss_size = 0});
        delete[] bytes;
    }
    static void use(const stack_t& it) { sigaltstack(&it, nullptr); }
};

void put(int file, const CrashText& text) {
    if (write(file, text.view().data(), text.view().size()) < 0) return;  // nobody is left to be told
}

_Unwind_Reason_Code write_place(_Unwind_Context* at, void* to) {
    auto& places = *static_cast<Places*>(to);
    int before = 0;  // a call's place is behind it, but for the one that failed
    const uintptr_t code = _Unwind_GetIPInfo(at, &before);
    if (!code || places.left-- == 0) return _URC_END_OF_STACK;
    places.before_signal |= before != 0;
    if (!places.before_signal) return _URC_NO_REASON;
    CrashText line;
    line << "  ";
    if (places.file >= 0 && add_place(line, before ? code : code - 1)) put(places.file, line << "\n");
    return _URC_NO_REASON;
}

std::string_view name_of(int signal) {
    for (const Signal& it : kSignals)
        if (it.number == signal) return it.name;
    return "?";
}

void write_report(int signal, const ucontext_t& state) {
    const Date date = now();
    CrashText path, text;
    path << crash_facts.folder.view() << "/" << CrashReport::BEGINS << date << ".txt";
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0644);
    crash_facts.head(text, date, name_of(signal));
    text << "lugar ";
    for (const uintptr_t code : places_of(state))
        if (code && add_place(text, code)) text << " ";
    put(file, text << "\nchamadas, a ultima primeiro:\n");
    put(STDERR_FILENO, path << "\n");
    Places all{file};
    _Unwind_Backtrace(write_place, &all);  // last: a stack that is damaged ends the program here
}

void crashed(int signal, siginfo_t*, void* state) {
    static std::atomic<bool> ending = false;
    while (ending.exchange(true)) pause();  // another thread is at it
    std::signal(SIGALRM, SIG_DFL);
    alarm(kMostTime);
    write_report(signal, *static_cast<const ucontext_t*>(state));
    // Now the system ends the program, and keeps its memory where it is told to.
    std::signal(signal, SIG_DFL);
    raise(signal);
}

}  // namespace

void CrashReport::guard_stack() {
    stack_t now{};
    if (sigaltstack(nullptr, &now) != 0 || !(now.ss_flags & SS_DISABLE)) return;
    static thread_local const StackForTheEnd stack;
}

void catch_crashes() {
    const std::time_t time = std::time(nullptr);
    std::tm local{};
    if (localtime_r(&time, &local)) local_time_ahead = local.tm_gmtoff;
    Places none;
    _Unwind_Backtrace(write_place, &none);  // it prepares itself when it is first called
    struct sigaction act {};
    act.sa_sigaction = crashed;
    act.sa_flags = SA_SIGINFO | SA_ONSTACK;
    sigfillset(&act.sa_mask);  // a crash in the middle of the report ends the program
    sigdelset(&act.sa_mask, SIGALRM);
    for (const Signal& it : kSignals) sigaction(it.number, &act, nullptr);
}

}  // namespace engine
#endif
