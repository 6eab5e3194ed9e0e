#include "engine/net/local_net.h"

#include <algorithm>
#include <array>
#include <map>

#include "engine/base/rng.h"

namespace engine {

namespace {

class Way {  // from one machine to another
public:
    std::vector<Arrival> inbox;

    void send(double now, const LocalNet::Line& line, Rng& rng, int channel, Delivery how,
              const Arrival& arrival) {
        uint32_t number = ++order(channel, how).sent;
        for (int copies = rng.real() < line.doubled ? 2 : 1; copies > 0; --copies) {
            double due = now + line.delay + line.jitter * rng.real();
            bool lost = rng.real() < line.loss;
            while (lost && how == Delivery::reliable) {  // the sender notices, and sends it again
                due += 2 * (line.delay + line.jitter) + 0.05;
                lost = rng.real() < line.loss;
            }
            if (!lost) under_way_.push_back({due, number, channel, how, arrival});
        }
    }

    void advance(double now) {
        std::ranges::stable_sort(under_way_, {}, &Packet::due);
        size_t due = 0;
        while (due < under_way_.size() && under_way_[due].due <= now) take(under_way_[due++]);
        under_way_.erase(under_way_.begin(), under_way_.begin() + std::ptrdiff_t(due));
    }

    void cut() {
        if (!over_) inbox.push_back({Arrival::Kind::disconnected, 0, {}});
        over_ = true;
    }

private:
    struct Packet {
        double due;
        uint32_t number;  // within its channel and delivery
        int channel;
        Delivery how;
        Arrival arrival;
    };
    struct Order {
        uint32_t sent = 0, taken = 0;
        std::map<uint32_t, Arrival> early;  // reliable ones that wait for those before them
    };
    Order& order(int channel, Delivery how) { return orders_[size_t(how)][size_t(channel)]; }

    void take(Packet& packet) {
        Order& in = order(packet.channel, packet.how);
        if (packet.how != Delivery::reliable) {
            if (packet.how == Delivery::ordered && packet.number <= in.taken) return;
            in.taken = packet.number;
            return deliver(std::move(packet.arrival));
        }
        if (packet.number > in.taken) in.early.emplace(packet.number, std::move(packet.arrival));
        while (auto next = in.early.extract(in.taken + 1)) ++in.taken, deliver(std::move(next.mapped()));
    }
    void deliver(Arrival arrival) {
        if (over_) return;
        over_ = arrival.kind == Arrival::Kind::disconnected;
        inbox.push_back(std::move(arrival));
    }

    std::vector<Packet> under_way_;
    std::array<std::array<Order, kChannels>, 3> orders_;
    bool over_ = false;
};

}  // namespace

struct LocalNet::State {
    struct Client {
        Way up, down;
    };
    Rng rng;
    Line line;
    double now = 0;
    bool has_host = false;
    std::map<PeerId, Client> clients;

    void send(Way& way, Arrival::Kind kind, Bytes bytes = {}, int channel = 0,
              Delivery how = Delivery::reliable) {
        way.send(now, line, rng, channel, how, {kind, 0, std::move(bytes)});
    }
};

class LocalTransport : public Transport {
public:
    LocalTransport(std::shared_ptr<LocalNet::State> state, PeerId me) : state_(std::move(state)), me_(me) {}

    ~LocalTransport() override {
        for (auto& [id, client] : state_->clients)
            if (me_ == kHost || me_ == id) disconnect(me_ == kHost ? id : kHost);
        if (me_ == kHost) state_->has_host = false;
    }
    void send(PeerId to, int channel, Delivery how, Bytes bytes) override {
        if (Way* way = way_to(to)) state_->send(*way, Arrival::Kind::packet, std::move(bytes), channel, how);
    }
    void flush() override {}
    void disconnect(PeerId peer) override {
        if (Way* way = way_to(peer)) {
            state_->send(*way, Arrival::Kind::disconnected);
            way_from(peer)->cut();
        }
    }
    std::vector<Arrival> receive() override {
        std::vector<Arrival> all;
        for (auto& [id, client] : state_->clients) {
            if (me_ != kHost && id != me_) continue;
            PeerId other = me_ == kHost ? id : kHost;
            for (Arrival& it : std::exchange(way_from(other)->inbox, {})) {
                it.peer = other;
                all.push_back(std::move(it));
            }
        }
        return all;
    }
    int ping_ms(PeerId peer) const override {
        return way_to(peer) ? int(1000 * (2 * state_->line.delay + state_->line.jitter)) : -1;
    }
    std::string address(PeerId) const override { return "127.0.0.1"; }

private:
    LocalNet::State::Client* line_with(PeerId peer) const {
        auto it = state_->clients.find(me_ == kHost ? peer : me_);
        return it == state_->clients.end() ? nullptr : &it->second;
    }
    Way* way_to(PeerId peer) const {
        auto* line = line_with(peer);
        return !line ? nullptr : me_ == kHost ? &line->down : &line->up;
    }
    Way* way_from(PeerId peer) const {
        auto* line = line_with(peer);
        return !line ? nullptr : me_ == kHost ? &line->up : &line->down;
    }

    std::shared_ptr<LocalNet::State> state_;
    PeerId me_;
};

LocalNet::LocalNet(uint64_t seed, Line line) : state_(std::make_shared<State>()) {
    state_->rng.set_state(seed);
    state_->line = line;
}
LocalNet::~LocalNet() = default;

std::unique_ptr<Transport> LocalNet::host() {
    state_->has_host = true;
    return std::make_unique<LocalTransport>(state_, kHost);
}

std::unique_ptr<Transport> LocalNet::client() {
    PeerId id = state_->rng.whole(kHost + 1, INT32_MAX);
    auto& line = state_->clients[id];
    if (state_->has_host) state_->send(line.up, Arrival::Kind::connected);
    state_->send(line.down, state_->has_host ? Arrival::Kind::connected : Arrival::Kind::disconnected);
    return std::make_unique<LocalTransport>(state_, id);
}

void LocalNet::advance(double seconds) {
    state_->now += seconds;
    for (auto& [id, line] : state_->clients) {
        line.up.advance(state_->now);
        line.down.advance(state_->now);
    }
}

void LocalNet::cut(PeerId client) {
    auto& line = state_->clients.at(client);
    line.up.cut();
    line.down.cut();
}

}  // namespace engine
