#include "engine/net/web.h"

namespace engine {

std::string web_encoded(std::string_view piece) {
    constexpr std::string_view kDigits = "0123456789ABCDEF", kMarks = "-_.~";
    std::string text;
    for (const char letter : piece) {
        const auto code = static_cast<unsigned char>(letter);
        const unsigned char lower = code | 32;
        if ((lower >= 'a' && lower <= 'z') || (code >= '0' && code <= '9') ||
            kMarks.find(letter) != std::string_view::npos)
            text += letter;
        else
            text.append({'%', kDigits[code >> 4], kDigits[code & 15]});
    }
    return text;
}

}  // namespace engine
