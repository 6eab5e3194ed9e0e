#pragma once
// How bytes travel between a host and its clients. ENet carries them between machines; LocalNet (local_net.h)
// carries them inside one process, over a line as bad as a test wants it.
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/bytes.h"

namespace engine {

using PeerId = int32_t;  // above 0; the transport gives them out at random and never twice
inline constexpr PeerId kHost = 1;

enum class Delivery : uint8_t {
    reliable,   // all arrive, in the order of sending
    ordered,    // may be lost; one that was overtaken is dropped
    unreliable  // may be lost, late or doubled
};
inline constexpr int kChannels = 4;                  // order counts within each
inline constexpr size_t kMostFromClient = 64 << 10;  // [bytes] in a packet; a host takes no larger one

struct Arrival {
    enum class Kind : uint8_t { connected, disconnected, packet } kind;
    PeerId peer;  // a client only gets events of the host
    Bytes bytes;
};

class Transport {
public:
    virtual ~Transport() = default;  // says goodbye to all that are connected
    virtual void send(PeerId to, int channel, Delivery how, Bytes bytes) = 0;
    virtual void flush() = 0;                  // returns when everything has left
    virtual void disconnect(PeerId peer) = 0;  // after everything has been sent to it
    // A client takes part and keeps its place. Until then it gives way where many come at once, and little that it
    // sends may wait.
    virtual void keep(PeerId) {}
    virtual std::vector<Arrival> receive() = 0;
    virtual int ping_ms(PeerId peer) const = 0;  // there and back; -1: not connected
    // [s] in which nothing at all has come from that machine, while this one was listening. A machine that is only
    // loading still answers.
    virtual double silence(PeerId peer) const = 0;
    virtual std::string address(PeerId peer) const = 0;
};

bool online_matches_exist();  // false in a build without ENet

// Null where it fails at once: the port is taken, or no address is given. `error` gets the system's number. A name
// is looked up in the background; when it is unknown, the client is disconnected.
std::unique_ptr<Transport> open_enet_host(int port, int most_clients, int* error = nullptr,
                                          int most_of_address = 0);  // 0: as many
std::unique_ptr<Transport> open_enet_client(const std::string& address, int port, int* error = nullptr);
// From now on this address of the machine is used, and no other; empty: any. So several games can play on one
// machine.
void use_own_address(std::string address);

}  // namespace engine
