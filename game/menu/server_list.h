#pragma once
// The official servers, as a page of the web lists them: {"servidores": [{"endereco": ..., "porta": ..., "nome":
// ..., "modo": ...}]}. Whatever the page holds, only rows that can be shown come out.
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct ListedServer {
    std::string address;
    int port = 0;
    std::string title;
};

inline constexpr size_t kMostListed = 50;

std::string server_list_address();  // the address without the page's name; empty: this build has none
std::vector<ListedServer> read_server_list(std::string_view json);

// The lobby's name for a match, by the id that servers use; empty for a match that it doesn't offer.
std::string mode_name(std::string_view match);

}  // namespace game
