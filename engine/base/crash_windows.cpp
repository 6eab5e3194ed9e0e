#ifdef _WIN32
#include <windows.h>
// needs what stands above
#include <dbghelp.h>

#include <atomic>
#include <csignal>
#include <filesystem>

#include "engine/base/crash_report.h"
#include "engine/base/crash_text.h"

namespace engine {
namespace {

constexpr DWORD kTimeToWrite = 10'000;     // [ms]
constexpr ULONG kStackForTheEnd = 32'768;  // left to a thread that has used up its own
constexpr int kMostPlaces = 60;
constexpr DWORD kAborted = 0xe0000001;
constexpr size_t kLongestName = 40;  // date and ending

decltype(&MiniDumpWriteDump) dump_writer = nullptr;  // found while all is well
std::wstring path;  // of the file that is being written; with room for all of it
size_t begins = 0;  // letters of the path that all files share

Date now() {
    SYSTEMTIME it;
    GetLocalTime(&it);
    return {it.wYear, it.wMonth, it.wDay, it.wHour, it.wMinute, it.wSecond};
}

struct Crash {
    EXCEPTION_POINTERS* state;
    DWORD thread = GetCurrentThreadId();
    Date date = now();
};

HANDLE new_file(const Crash& crash, std::string_view ending) {
    CrashText name;
    name << crash.date << ending;
    path.resize(begins);
    path.append(name.view().begin(), name.view().end());
    return CreateFileW(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, FILE_ATTRIBUTE_NORMAL,
                       nullptr);
}

void add_place(CrashText& to, const void* address) {
    HMODULE module = nullptr;
    char name[MAX_PATH] = {};
    if (address)
        GetModuleHandleExW(
            GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_UNCHANGED_REFCOUNT,
            static_cast<LPCWSTR>(address), &module);
    if (module) GetModuleFileNameA(module, name, MAX_PATH);
    to.place(name, uint64_t(static_cast<const char*>(address) - reinterpret_cast<const char*>(module)));
}

// From the fault on: the thread that crashed waits meanwhile.
void add_calls(CrashText& to, CONTEXT at) {
    for (int i = 0; i < kMostPlaces && (i == 0 || at.Rip); ++i) {
        // A call's place is behind it.
        add_place(to << "  ", reinterpret_cast<void*>(at.Rip - (i > 0))), to << "\n";
        DWORD64 module = 0, frame = 0;
        void* handler = nullptr;
        if (RUNTIME_FUNCTION* function = RtlLookupFunctionEntry(at.Rip, &module, nullptr))
            RtlVirtualUnwind(UNW_FLAG_NHANDLER, module, at.Rip, function, &at, &handler, &frame, nullptr);
        else  // it has put nothing on the stack, or a call led nowhere
            at.Rip = *reinterpret_cast<const DWORD64*>(at.Rsp), at.Rsp += sizeof(DWORD64);
    }
}

void put(HANDLE file, const CrashText& text) {
    DWORD written = 0;
    WriteFile(file, text.view().data(), DWORD(text.view().size()), &written, nullptr);
}

DWORD WINAPI write_report(void* told) {
    const Crash& crash = *static_cast<const Crash*>(told);
    const EXCEPTION_RECORD& it = *crash.state->ExceptionRecord;
    CrashText reason, text;
    reason << "codigo ";
    crash_facts.head(text, crash.date, reason.hex(it.ExceptionCode).view());
    text << "lugar ";
    add_place(text, it.ExceptionAddress);
    HANDLE file = new_file(crash, ".txt");
    put(file, text << "\nchamadas, a ultima primeiro:\n");
    text.clear();
    add_calls(text, *crash.state->ContextRecord);  // last: a stack that is damaged ends this thread
    put(file, text);
    CloseHandle(file);
    return 0;
}
DWORD WINAPI write_dump(void* told) {
    const Crash& crash = *static_cast<const Crash*>(told);
    HANDLE file = new_file(crash, ".dmp");
    if (!dump_writer || file == INVALID_HANDLE_VALUE) return 1;
    MINIDUMP_EXCEPTION_INFORMATION place{crash.thread, crash.state, FALSE};
    dump_writer(GetCurrentProcess(), GetCurrentProcessId(), file, MiniDumpNormal, &place, nullptr, nullptr);
    CloseHandle(file);
    return 0;
}
DWORD WINAPI tell(void*) {
    if (CrashReport::tell_player) CrashReport::tell_player();
    return 0;
}

// On threads of their own: the one that crashed may have no stack left, or hold what others need.
LONG WINAPI crashed(EXCEPTION_POINTERS* state) {
    static std::atomic<bool> ending = false;
    if (ending.exchange(true)) Sleep(INFINITE);  // another thread is at it
    Crash crash{state};
    const auto run = [&](LPTHREAD_START_ROUTINE work, DWORD time) {
        HANDLE thread = CreateThread(nullptr, 0, work, &crash, 0, nullptr);
        if (thread) WaitForSingleObject(thread, time);
        return thread;
    };
    run(write_report, kTimeToWrite);
    HANDLE dump = run(write_dump, kTimeToWrite);
    run(tell, INFINITE);
    if (dump) WaitForSingleObject(dump, kTimeToWrite);  // a slow machine may still be at it
    TerminateProcess(GetCurrentProcess(), state->ExceptionRecord->ExceptionCode);
    return EXCEPTION_EXECUTE_HANDLER;
}

void aborted(int) { RaiseException(kAborted, EXCEPTION_NONCONTINUABLE, 0, nullptr); }

}  // namespace

void CrashReport::guard_stack() {
    ULONG stack = kStackForTheEnd;
    SetThreadStackGuarantee(&stack);
}

void catch_crashes() {
    const std::string_view folder = crash_facts.folder.view();
    path = std::filesystem::path(std::u8string(folder.begin(), folder.end())).wstring() + L"\\";
    path.append(CrashReport::BEGINS.begin(), CrashReport::BEGINS.end());
    begins = path.size();
    path.reserve(begins + kLongestName);
    HMODULE library = LoadLibraryExW(L"dbghelp.dll", nullptr, LOAD_LIBRARY_SEARCH_SYSTEM32);
    if (library)
        dump_writer = reinterpret_cast<decltype(dump_writer)>(
            reinterpret_cast<void*>(GetProcAddress(library, "MiniDumpWriteDump")));
    SetUnhandledExceptionFilter(crashed);
    std::signal(SIGABRT, aborted);
}

}  // namespace engine
#endif
