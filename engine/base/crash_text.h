#pragma once
// The text of a crash's file. After a crash nothing may ask for memory or wait for another thread, so it grows in a place
// of its own, and what does not fit is left out.
#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>
#include <string_view>

#include "engine/base/clock.h"

namespace engine {

class CrashText {
public:
    CrashText& operator<<(std::string_view words) {
        const size_t fits = std::min(words.size(), text_.size() - 1 - size_);
        std::memcpy(text_.data() + size_, words.data(), fits);
        size_ += fits;
        return *this;
    }
    CrashText& operator<<(const Date& it) {  // as file names have it
        number(it.year, 4) << "-", number(it.month, 2) << "-", number(it.day, 2) << "_";
        return number(it.hour, 2) << "-", number(it.minute, 2) << "-", number(it.second, 2);
    }
    CrashText& hex(uint64_t value) { return digits(value, 16, 1); }
    CrashText& number(int value, int at_least) { return digits(uint64_t(value), 10, at_least); }
    // "plaxentor+1a2b3c"; of the file's path only the name is written.
    CrashText& place(std::string_view file, uint64_t offset) {
        return (*this << file.substr(file.find_last_of("/\\") + 1) << "+").hex(offset);
    }

    std::string_view view() const { return {text_.data(), size_}; }
    const char* c_str() const { return text_.data(); }
    void clear() { *this = {}; }

private:
    CrashText& digits(uint64_t value, int base, int at_least) {
        char written[20];
        const char* end = std::to_chars(written, std::end(written), value, base).ptr;
        for (int lacking = at_least - int(end - written); lacking > 0; --lacking) *this << "0";
        return *this << std::string_view(written, end);
    }

    std::array<char, 4096> text_{};
    size_t size_ = 0;
};

// What is known before anything happens.
struct CrashFacts {
    CrashText folder, release, card, thrown;  // `thrown`: what an exception said that nobody caught

    // All but the place.
    void head(CrashText& to, const Date& now, std::string_view reason) const {
        to << release.view() << "\ndata " << now << "\nplaca " << (card.view().empty() ? "?" : card.view());
        to << "\nmotivo " << reason;
        if (!thrown.view().empty()) to << ": " << thrown.view();
        to << "\n";
    }
};
inline CrashFacts crash_facts;

void catch_crashes();  // each system has its own

}  // namespace engine
