/*
 * Hands the parts to fmt's printf in call order, each under the type it holds, and catches fmt's
 * format errors so that a bad text cannot throw them at the caller.
 */
#include "engine/base/printf_text.h"

#include <fmt/args.h>
#include <fmt/printf.h>

namespace engine {

std::string printf_text(std::string_view format, std::initializer_list<TextPart> parts) {
    fmt::dynamic_format_arg_store<fmt::printf_context> values;
    for (const TextPart& part : parts) std::visit([&](auto v) { values.push_back(v); }, part.held());
    try {
        return fmt::vsprintf(fmt::string_view(format), fmt::basic_format_args<fmt::printf_context>(values));
    } catch (const fmt::format_error&) {
        return std::string(format);
    }
}

}  // namespace engine
