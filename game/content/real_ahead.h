#pragma once
// Props of the realistic catalogue, made ahead of Assets::prop(): several at once, since their simpler forms take long.
#include <span>
#include <string_view>

namespace game {

bool real_prop_ready(std::string_view name);  // or there is none
void make_real_props(std::span<const std::string_view> names);
bool real_prop_is_read(std::string_view name);  // making it waits for no file

}  // namespace game
