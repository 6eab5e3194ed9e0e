/*
 * Lets a test play the network for one machine: it queues arrivals, the messenger that owns the
 * transport collects them through receive, and what that messenger sends lands in a vector the
 * test keeps. The packet templates run the same transport in a throwaway game, so real messages
 * are encoded by the real sending code. The damage function then spoils such bytes, so a test can
 * mix whole and broken packets.
 */
#pragma once
// Hands a machine whatever bytes a test makes up, and keeps what it sends.
#include <utility>
#include <vector>

#include "engine/base/rng.h"
#include "engine/net/net.h"

struct Feed : engine::Transport {
    struct Sent {
        engine::PeerId to;
        engine::Bytes bytes;
    };
    std::vector<engine::Arrival> arrivals;
    // Belongs to the caller and must outlive this object, which is itself handed over to a
    // messenger.
    std::vector<Sent>& sent;
    explicit Feed(std::vector<Sent>& sent) : sent(sent) {}

    void connect(engine::PeerId peer) { arrivals.push_back({engine::Arrival::Kind::connected, peer, {}}); }
    void packet(engine::PeerId from, engine::Bytes bytes) {
        arrivals.push_back({engine::Arrival::Kind::packet, from, std::move(bytes)});
    }
    void send(engine::PeerId to, int, engine::Delivery, engine::Bytes bytes) override {
        sent.push_back({to, std::move(bytes)});
    }
    void flush() override {}
    void disconnect(engine::PeerId peer) override { connect(peer); }  // it comes again at once
    // Leaves the queue empty, so an arrival is delivered once.
    std::vector<engine::Arrival> receive() override { return std::exchange(arrivals, {}); }
    int ping_ms(engine::PeerId) const override { return 0; }
    double silence(engine::PeerId) const override { return 0; }
    std::string address(engine::PeerId) const override { return {}; }
};

// The packet in which a machine sends these messages.
template <class... M>
engine::Bytes packet(bool from_host, M... messages) {
    engine::Game game;
    engine::Game::Use use(game);
    std::vector<Feed::Sent> sent;
    engine::Messenger& net = engine::Messenger::of_current();
    auto feed = std::make_unique<Feed>(sent);
    from_host ? net.open_host(std::move(feed)) : net.open_client(std::move(feed));
    (net.send(messages, from_host ? 2 : engine::kEveryone), ...);
    net.flush();
    // Takes the first send alone; at(0) throws if the flush sent nothing.
    return sent.at(0).bytes;
}
template <class... M>
engine::Bytes client_packet(M... messages) {
    return packet(false, messages...);
}
template <class... M>
engine::Bytes host_packet(M... messages) {
    return packet(true, messages...);
}

// As it may come from somebody who means harm, or whole.
inline engine::Bytes damaged(engine::Bytes bytes, engine::Rng& rng) {
    // Needs at least one byte to start with, because the position is taken modulo the size.
    for (int hits = rng.whole(0, 3); hits > 0; --hits)
        bytes[rng.u32() % bytes.size()] = std::byte(rng.whole(0, 255));
    // The + 1 lets the full length come up as well as zero.
    if (rng.whole(0, 4) == 0) bytes.resize(rng.u32() % (bytes.size() + 1));
    if (rng.whole(0, 4) == 0)
        for (std::byte& byte : bytes) byte = std::byte(rng.whole(0, 255));
    return bytes;
}
