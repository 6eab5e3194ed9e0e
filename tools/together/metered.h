/*
 * Wraps a transport in another that adds the size of each outgoing message to a tally, then hands
 * the call on unchanged. The tally belongs to the caller, so several wrappers may add to the same
 * one, and the caller may read or reset it between sends.
 */
#pragma once
// Counts what passes a transport on its way out.
#include <memory>

#include "engine/net/transport.h"

namespace game {

struct Traffic {
    int64_t bytes = 0, packets = 0;
};

class Metered : public engine::Transport {
public:
    // The wrapper owns the transport under it but only refers to the tally, which must outlive it.
    Metered(std::unique_ptr<engine::Transport> under, Traffic& traffic)
        : under_(std::move(under)), traffic_(traffic) {}
    void send(engine::PeerId to, int channel, engine::Delivery how, engine::Bytes bytes) override {
        // The size is read before the bytes are moved on, as the moved buffer need not keep it.
        traffic_.bytes += int64_t(bytes.size());
        ++traffic_.packets;
        under_->send(to, channel, how, std::move(bytes));
    }
    void flush() override { under_->flush(); }
    void disconnect(engine::PeerId peer) override { under_->disconnect(peer); }
    void keep(engine::PeerId peer) override { under_->keep(peer); }
    std::vector<engine::Arrival> receive() override { return under_->receive(); }
    int ping_ms(engine::PeerId peer) const override { return under_->ping_ms(peer); }
    double silence(engine::PeerId peer) const override { return under_->silence(peer); }
    std::string address(engine::PeerId peer) const override { return under_->address(peer); }

private:
    std::unique_ptr<engine::Transport> under_;
    Traffic& traffic_;
};

inline std::unique_ptr<engine::Transport> metered(std::unique_ptr<engine::Transport> under,
                                                  Traffic& traffic) {
    return std::make_unique<Metered>(std::move(under), traffic);
}

}  // namespace game
