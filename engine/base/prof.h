#pragma once
// Adds up the microseconds spent under each key while it is switched on; otherwise it costs a single test.
#include <cstdint>
#include <map>
#include <string>
#include <utility>

namespace engine {

class Prof {
public:
    static inline bool on = false;
    static int64_t start() { return on ? now() : 0; }
    static void stop(const char* key, int64_t started);
    static std::map<std::string, int64_t> take();  // the sums, which then begin anew

private:
    static int64_t now();  // microseconds, never 0
};

struct ProfScope {
    explicit ProfScope(const char* key) : key(key), started(Prof::start()) {}
    ~ProfScope() {
        if (started) Prof::stop(key, started);
    }
    const char* key;
    int64_t started;
};

}  // namespace engine
