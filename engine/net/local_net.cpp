#include "engine/net/local_net.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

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

    void advance(double now, bool blocked) {
        constexpr double kAgain = 0.25;  // [s] until a sender tries once more
        if (blocked) {
            std::erase_if(under_way_,
                          [&](const Packet& it) { return it.due <= now && it.how != Delivery::reliable; });
            for (Packet& it : under_way_) it.due = std::max(it.due, now + kAgain);
            return;
        }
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
        std::string to, from;             // addresses
        double heard = 0, next_word = 0;  // when either end heard the other last, and when it will again
        bool met = false;
    };
    Rng rng;
    Line line;
    double now = 0;
    std::set<std::string> hosts, silent;  // addresses
    std::map<PeerId, Client> clients;

    void send(Way& way, Arrival::Kind kind, Bytes bytes = {}, int channel = 0,
              Delivery how = Delivery::reliable) {
        way.send(now, line, rng, channel, how, {kind, 0, std::move(bytes)});
    }
};

class LocalTransport : public Transport {
public:
    LocalTransport(std::shared_ptr<LocalNet::State> state, PeerId me, std::string at)
        : state_(std::move(state)), me_(me), at_(std::move(at)) {}

    ~LocalTransport() override {
        for (auto& [id, client] : state_->clients)
            if (is_mine(id)) disconnect(me_ == kHost ? id : kHost);
        if (me_ == kHost) state_->hosts.erase(at_);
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
            if (!is_mine(id)) continue;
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
    double silence(PeerId peer) const override {
        const auto* line = line_with(peer);
        return line ? state_->now - line->heard : 0;
    }
    std::string address(PeerId peer) const override {
        const auto* line = line_with(peer);
        return !line ? "" : me_ == kHost ? line->from : line->to;
    }

private:
    bool is_mine(PeerId client) const {
        return me_ == kHost ? state_->clients.at(client).to == at_ : me_ == client;
    }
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
    std::string at_;
};

LocalNet::LocalNet(uint64_t seed, Line line) : state_(std::make_shared<State>()) {
    state_->rng.set_state(seed);
    state_->line = line;
}
LocalNet::~LocalNet() = default;

std::unique_ptr<Transport> LocalNet::host(const std::string& at) {
    if (!state_->hosts.insert(at).second) return nullptr;  // the port is taken
    for (auto& [id, client] : state_->clients)
        if (client.to == at) client.up.inbox.clear();  // meant for the one before
    return std::make_unique<LocalTransport>(state_, kHost, at);
}

std::unique_ptr<Transport> LocalNet::client(const std::string& to, const std::string& from) {
    PeerId id = state_->rng.whole(kHost + 1, INT32_MAX);
    auto& line = state_->clients[id];
    line.to = to, line.from = from;
    line.heard = state_->now;
    return std::make_unique<LocalTransport>(state_, id, from);
}

void LocalNet::advance(double seconds) {
    constexpr double kNoAnswer = 4, kGivenUp = 60;  // [s], at the door and later
    state_->now += seconds;
    for (auto& [id, line] : state_->clients) {
        const bool blocked = state_->silent.contains(line.to) || state_->silent.contains(line.from);
        line.up.advance(state_->now, blocked);
        line.down.advance(state_->now, blocked);
        if (!line.met && !blocked && state_->hosts.contains(line.to)) {  // it asks again and again
            line.met = true;
            state_->send(line.up, Arrival::Kind::connected);
            state_->send(line.down, Arrival::Kind::connected);
        }
        if (!blocked && line.met && state_->now >= line.next_word) {
            line.heard = state_->now;
            line.next_word = state_->now + state_->rng.real(0.05, 1);
        }
        if (state_->now - line.heard > (line.met ? kGivenUp : kNoAnswer)) cut(id);
    }
}

void LocalNet::cut(PeerId client) {
    auto& line = state_->clients.at(client);
    line.up.cut();
    line.down.cut();
}

void LocalNet::silence(const std::string& address, bool on) {
    if (on)
        state_->silent.insert(address);
    else
        state_->silent.erase(address);
}

}  // namespace engine
