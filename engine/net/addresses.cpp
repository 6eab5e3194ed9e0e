/*
 * Lists the numeric IPv4 and IPv6 addresses of this machine. Each system has its own
 * machine_addresses(), which walks the system's linked list and passes every entry to add(), the
 * shared filter that turns it into text. If the system refuses, the list comes back empty.
 */
#include "engine/net/addresses.h"

#ifdef _WIN32
#include <winsock2.h>
#include <ws2tcpip.h>
// after those two
#include <iphlpapi.h>
#else
#include <ifaddrs.h>
#include <netdb.h>
#include <sys/socket.h>
#endif

namespace engine {

namespace {

void add(std::vector<std::string>& list, const sockaddr* address) {
    // getifaddrs() also reports interfaces without an address and entries of other families.
    if (!address || (address->sa_family != AF_INET && address->sa_family != AF_INET6)) return;
    auto size =
        static_cast<socklen_t>(address->sa_family == AF_INET ? sizeof(sockaddr_in) : sizeof(sockaddr_in6));
    char text[NI_MAXHOST];
    // NI_NUMERICHOST keeps this from asking a name server.
    if (getnameinfo(address, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0)
        list.emplace_back(text);
}

}  // namespace

#ifdef _WIN32
std::vector<std::string> machine_addresses() {
    std::vector<std::string> list;
    WSADATA data;
    if (WSAStartup(MAKEWORD(2, 2), &data) != 0) return list;
    ULONG size = 1 << 16;
    std::vector<char> room(size);
    auto* first = reinterpret_cast<IP_ADAPTER_ADDRESSES*>(room.data());
    ULONG result = GetAdaptersAddresses(AF_UNSPEC, 0, nullptr, first, &size);
    // The call has put the size it needs into size; it is tried just once more.
    if (result == ERROR_BUFFER_OVERFLOW) {
        room.resize(size);
        first = reinterpret_cast<IP_ADAPTER_ADDRESSES*>(room.data());
        result = GetAdaptersAddresses(AF_UNSPEC, 0, nullptr, first, &size);
    }
    if (result == NO_ERROR)
        for (auto* adapter = first; adapter; adapter = adapter->Next)
            for (auto* it = adapter->FirstUnicastAddress; it; it = it->Next)
                add(list, it->Address.lpSockaddr);
    // Only now, as getnameinfo() in add() needs Winsock running.
    WSACleanup();
    return list;
}
#else
std::vector<std::string> machine_addresses() {
    std::vector<std::string> list;
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return list;
    for (ifaddrs* it = first; it; it = it->ifa_next) add(list, it->ifa_addr);
    freeifaddrs(first);
    return list;
}
#endif

}  // namespace engine
