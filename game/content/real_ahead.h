#pragma once
// Props of the realistic catalogue, made ahead of Assets::prop(): several at once, since their simpler forms take long.
#include <span>
#include <string_view>

namespace game {

bool real_prop_ready(std::string_view name);  // also true if there is no such prop
void make_real_props(std::span<const std::string_view> names);
bool real_prop_is_read(std::string_view name);  // making it now would not wait for a file

}  // namespace game
