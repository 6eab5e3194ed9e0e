#pragma once
// Several machines inside one process, for tests. The line between them delays, loses, doubles and reorders packets
// as it is told, the same way each time for the same seed. Its time goes on by hand.
//
//     LocalNet net(7, {.delay = 0.1, .jitter = 0.05, .loss = 0.1, .doubled = 0.1});
//     host_messenger.open_host(net.host());
//     client_messenger.open_client(net.client());
//     net.advance(1.0 / 60);
#include <memory>

#include "engine/net/transport.h"

namespace engine {

class LocalNet {
public:
    struct Line {
        double delay = 0;   // [s] one way
        double jitter = 0;  // [s] added at random, at most
        double loss = 0;    // share of the packets
        double doubled = 0;
    };
    LocalNet(uint64_t seed, Line line);
    ~LocalNet();

    // Each machine has an address, and one of them may host there.
    std::unique_ptr<Transport> host(const std::string& at = FIRST);
    std::unique_ptr<Transport> client(const std::string& to = FIRST, const std::string& from = "guest");
    static constexpr const char* FIRST = "first";
    void advance(double seconds);
    void cut(PeerId client);  // both sides notice it at once
    // Nothing gets to that machine or away from it, and no side is told: it died, or its cable was pulled.
    void silence(const std::string& address, bool on = true);

private:
    friend class LocalTransport;
    struct State;
    std::shared_ptr<State> state_;
};

}  // namespace engine
