#pragma once
// Console lines carry a bracketed tag, errors also go to a log of their own.
#include <fmt/core.h>

#include <string>
#include <string_view>
#include <vector>

namespace engine {

void print_line(std::string_view line);  // to the console
void error_line(std::string_view line);  // to the console's error side and to the error log

// From now on errors also go to erros.log in this folder; the file of the run before becomes erros_antes.log. A game
// started beside a running one leaves both alone and writes erros_2.log, and so on. An empty folder ends it.
void start_error_log(const std::string& folder);

template <class... A>
void say(fmt::format_string<A...> format, A&&... values) {
    print_line(fmt::format(format, std::forward<A>(values)...));
}
template <class... A>
void complain(fmt::format_string<A...> format, A&&... values) {
    error_line(fmt::format(format, std::forward<A>(values)...));
}

// Collects the error lines of a scope instead of showing them; tests use it to see what was reported.
class ErrorCatcher {
public:
    ErrorCatcher();
    ~ErrorCatcher();
    ErrorCatcher(const ErrorCatcher&) = delete;
    std::vector<std::string> lines;

private:
    ErrorCatcher* outer_;
};

}  // namespace engine
