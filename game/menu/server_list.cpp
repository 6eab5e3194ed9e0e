/*
 * Finds out where the server list is kept and turns its JSON into rows for the lobby. Nothing is
 * downloaded here: the caller passes the page's text to read_server_list(), which skips rows it
 * can't use and gives the others a title.
 */
#include "game/menu/server_list.h"

#include <algorithm>

#include "engine/base/printf_text.h"
#include "engine/base/text.h"
#include "engine/files/file_tree.h"
#include "engine/files/json.h"
#include "engine/scene/window.h"
#include "game/distribution/atualizador.h"
#include "game/distribution/build_settings.h"
#include "game/net/net.h"
#include "game/shared/matches.h"

namespace game {

constexpr size_t kTitleLetters = 40;

std::string server_list_address() {
    // Outside development a readable file beside the program decides, even if it is blank; the
    // built-in address serves only when that file can't be read.
    if (!Machine::development_run())
        if (Result<std::string> text = Folder(Machine::program_folder()).read_text(Atualizador::URL_FILE)) {
            std::string address = trimmed(*text);
            if (address.ends_with('/')) address.pop_back();
            return address;
        }
    return BuildSettings::get().server_list;
}

std::string mode_name(std::string_view match) {
    const auto it = std::ranges::find(ONLINE_MATCHES, match, &MatchKind::id);
    if (it == ONLINE_MATCHES.end()) return {};
    // Half of the places go to each side: 12 players give " (6 x 6)".
    const int side = it->most_online / 2;
    return std::string(it->title) + (it->two_sides ? printf_text(" (%d x %d)", side, side) : "");
}

static std::string title_of(const Record& entry) {
    std::string title = Net::clean_line(entry.text("nome"), kTitleLetters);
    // The title falls back from the cleaned name to that of the mode, where a missing mode counts
    // as "br", and then to a fixed word.
    if (title.empty()) title = mode_name(entry.text("modo", "br"));
    return title.empty() ? "SERVIDOR" : to_upper(title);
}

std::vector<ListedServer> read_server_list(std::string_view json) {
    std::vector<ListedServer> servers;
    const Result<Value> read = read_json(json);
    const Record* page = read ? read->as<Record>() : nullptr;
    if (!page) return servers;
    for (const Value& it : page->list("servidores")) {
        const Record* entry = it.as<Record>();
        // Once 50 rows are in, the rest are passed over.
        if (!entry || servers.size() == kMostListed) continue;
        const std::string address = trimmed(entry->text("endereco"));
        // The range is checked in 64 bits before the number is narrowed: 70000 drops the row,
        // whereas a missing port becomes Net::PORT.
        const int64_t port = entry->whole("porta", Net::PORT);
        if (address.empty() || port < 1 || port > UINT16_MAX) continue;
        servers.push_back({address, int(port), title_of(*entry)});
    }
    return servers;
}

}  // namespace game
