#pragma once
// The soldiers that the game data has, by the names of their model files: "skins/swat".
#include <string>
#include <string_view>
#include <vector>

namespace game {

class Skins {
public:
    static constexpr std::string_view FOLDER = "assets/custom/skins/";
    static constexpr std::string_view DEFAULT = "skins/swat";
    static constexpr std::string_view REMOVED = "skins/jogador";  // withdrawn, though old settings name it

    static const std::vector<std::string>& available();
    static bool has(std::string_view id);  // ids from files and other players must pass this
    static bool is_skin(std::string_view id) { return id.starts_with("skins/"); }
    static std::string pick_for_bot();
    static std::string player_skin();
    static std::string player_outfit();  // "": none
    static std::string display_name(std::string_view id);
};

}  // namespace game
