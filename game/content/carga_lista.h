#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The files that the content of a match is made of, to be read ahead: "br", "tdm", "galpao", "industrial",
// "deserto", "colonia", "zona".
struct CargaLista {
    struct Row {
        std::string_view content;
        std::span<const std::string_view> models;  // a test tells which ones are missing
    };
    static const std::span<const Row> LISTA;
    // The models of things that can be picked up.
    static constexpr std::string_view PICKUPS[] = {"caixa_municao", "placa_colete", "esparadrapo", "lanterna",
                                                   "kit_medico"};
    static std::string file_of(std::string_view model);            // empty if there is none
    static std::vector<std::string> of(std::string_view content);  // paths; none for other content
};

}  // namespace game
