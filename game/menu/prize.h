#pragma once
// What can be won, in words, as a picture and as a model: skins of guns ("arma"), outfits ("roupa") and paints of
// vehicles ("carro").
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/image.h"
#include "engine/tree/placed.h"

namespace game {
using namespace engine;

std::vector<std::string_view> with_plain(std::string_view kind);     // all there are, and first "" for none
std::string_view prize_kind(std::string_view kind);                  // "Skin de arma"
std::string prize_name(std::string_view kind, std::string_view id);  // without what stands in brackets

// For PortraitTile.
TexturePtr prize_picture(std::string_view kind, std::string_view id, std::string_view gun = "ak47");

// For Turntable::show(): the files that are read first, and the things that are then put under its pivot.
std::vector<std::string> prize_files(std::string_view kind, std::string_view gun = "ak47");
Placed& put_gun(Placed& pivot, std::string_view gun, std::string_view skin);  // 1.5 times its length
// The soldier's feet stand `feet` below the pivot, in the soldier's own measure.
Placed& put_soldier(Placed& pivot, std::string_view skin, std::string_view outfit, float feet);

}  // namespace game
