// In place of enet_transport.cpp where ENet is not to be had.
#include <cerrno>

#include "engine/base/log.h"
#include "engine/net/transport.h"

namespace engine {

bool online_matches_exist() { return false; }

static std::unique_ptr<Transport> none(int* error) {
    complain("[rede] This game was built without ENet: there are no online matches");
    if (error) *error = ENOSYS;
    return nullptr;
}

std::unique_ptr<Transport> open_enet_host(int, int, int* error, int) { return none(error); }
std::unique_ptr<Transport> open_enet_client(const std::string&, int, int* error) { return none(error); }

void use_own_address(std::string) {}

}  // namespace engine
