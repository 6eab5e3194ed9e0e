#pragma once
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

// The value for one place of a format. It only points at texts, so it must not outlive the call.
class TextPart {
public:
    TextPart(int v) : held_(v) {}
    TextPart(unsigned v) : held_(v) {}
    TextPart(int64_t v) : held_(v) {}
    TextPart(uint64_t v) : held_(v) {}
    TextPart(double v) : held_(v) {}
    TextPart(std::string_view v) : held_(v) {}
    TextPart(const std::string& v) : held_(std::string_view(v)) {}
    TextPart(const char* v) : held_(std::string_view(v)) {}

    const auto& held() const { return held_; }

private:
    std::variant<int, unsigned, int64_t, uint64_t, double, std::string_view> held_;
};

// Formats texts that are held as data ("%d", "%s", "%.1f", "%-22s", "%%"); a wrong one comes back
// unformatted.
std::string printf_text(std::string_view format, std::initializer_list<TextPart> parts);
template <class... A>
std::string printf_text(std::string_view format, const A&... parts) {
    return printf_text(format, std::initializer_list<TextPart>{parts...});
}

}  // namespace engine
