#pragma once
// The official servers, as a page of the web lists them: {"servidores": [{"endereco": ..., "porta": ..., "nome": ...,
// "modo": ...}]}. Whatever it holds, a few clean rows come out.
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

std::string server_list_address();  // without the page; empty: this build knows none
std::vector<ListedServer> read_server_list(std::string_view json);

// What the lobby calls a match, by its name on the wire; empty for one that it doesn't offer.
std::string mode_name(std::string_view match);

}  // namespace game
