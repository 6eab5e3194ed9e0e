#pragma once
#include <fmt/printf.h>

#include <string>
#include <string_view>

namespace engine {

// Formats texts that are held as data ("%d", "%s", "%.1f", "%-22s", "%%"); a wrong one comes back
// unformatted.
template <class... A>
std::string printf_text(std::string_view format, const A&... values) {
    try {
        return fmt::sprintf(format, values...);
    } catch (const fmt::format_error&) {
        return std::string(format);
    }
}

}  // namespace engine
