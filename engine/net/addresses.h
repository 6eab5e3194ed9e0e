#pragma once
#include <string>
#include <vector>

namespace engine {

std::vector<std::string> machine_addresses();  // of all its network interfaces, in the system's order

}  // namespace engine
