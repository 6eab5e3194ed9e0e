#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Which files a match's content is made of, to be read ahead: "br", "tdm", "galpao", "deserto", "colonia".
struct CargaLista {
    struct Row {
        std::string_view content;
        std::span<const std::string_view> props;  // of the catalogue; a test tells which ones are missing
    };
    static const std::span<const Row> LISTA;
    static std::vector<std::string> of(std::string_view content);  // paths; none for other content
};

}  // namespace game
