// ENet on a thread of its own, so that a machine that loads for a minute still answers the others.
#include <enet/enet.h>
#include <enet/time.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <random>
#include <span>
#include <utility>

#include "engine/base/text.h"
#include "engine/base/thread.h"
#include "engine/net/transport.h"

namespace engine {

namespace {

constexpr enet_uint32 kTimeoutLimit = 64, kTimeoutLeast = 45000, kTimeoutMost = 90000;  // the last two in ms
constexpr enet_uint32 kComeOrGo = 4000;    // [ms] a greeting or a goodbye may stay without an answer
constexpr enet_uint32 kWait = 2;           // [ms] for the network, until it looks what there is to send
constexpr enet_uint32 kAlone = 50;         // [ms] the same, of a host without clients
constexpr enet_uint32 kGoodbye = 300;      // [ms] for the others to confirm the end
constexpr enet_uint32 kOnceMore = 50;      // [ms] until it is said again; a longer turn says it but once
constexpr enet_uint32 kSilence = 1000;     // [ms] without a word: the line is choked or has fallen
constexpr enet_uint32 kStale = 1000;       // [ms] after which what may be lost is: the game was loading
constexpr size_t kMostOfHost = 64 << 20;   // [bytes] that wait while the game loads
constexpr size_t kMostOfClient = 2 << 20;  // the same, of each client
constexpr size_t kEach = 100;              // [bytes] that a packet takes besides its own
// What clients have sent waits for what was lost before it. A changed one leaves something out and goes on for ever.
constexpr size_t kMostWaiting = 1 << 20;                  // [bytes] of each client
constexpr size_t kMostPackets = 5000, kOfStranger = 100;  // of each client
constexpr size_t kOpen = 4;  // one place in so many stays free for whoever comes next

PeerId id_of(const ENetPeer* peer) { return static_cast<PeerId>(reinterpret_cast<intptr_t>(peer->data)); }
void set_id(ENetPeer* peer, PeerId id) { peer->data = reinterpret_cast<void*>(intptr_t{id}); }

bool ready() {
    static const bool ok = enet_initialize() == 0;
    return ok;
}

// Finding the host of a name may take many seconds: the game never waits for it, not even when it gives up.
struct Lookup {
    ENetAddress address{};
    enum class State : uint8_t { asked, found, unknown };
    std::atomic<State> state = State::asked;

    static std::shared_ptr<Lookup> start(const std::string& name, int port) {
        auto it = std::make_shared<Lookup>();
        it->address.port = static_cast<enet_uint16>(port);
        if (enet_address_set_host_ip(&it->address, name.c_str()) == 0) {
            it->state = State::found;
            return it;
        }
        start_thread([it, name] {
            const bool found = enet_address_set_host(&it->address, name.c_str()) == 0;
            it->state = found ? State::found : State::unknown;
        }).detach();
        return it;
    }
};

class EnetTransport : public Transport {
public:
    EnetTransport(ENetHost* host, std::shared_ptr<Lookup> to)
        : host_(host), serves_(!to), lookup_(std::move(to)), places_(host->peerCount) {
        host_->checksum = enet_crc32;
        if (serves_) host_->maximumPacketSize = kMostFromClient, host_->maximumWaitingData = kMostWaiting;
        thread_ = start_thread([this] { run(); });
    }
    ~EnetTransport() override {
        ending_ = true;
        thread_.join();
    }

    void send(PeerId to, int channel, Delivery how, Bytes bytes) override {
        std::lock_guard lock(mutex_);
        orders_.push_back({to, channel, how, std::move(bytes)});
    }
    void disconnect(PeerId peer) override {
        std::lock_guard lock(mutex_);
        orders_.push_back({.to = peer, .what = Order::What::goodbye});
    }
    void keep(PeerId peer) override {
        std::lock_guard lock(mutex_);
        orders_.push_back({.to = peer, .what = Order::What::keep});
    }
    void flush() override {
        std::unique_lock lock(mutex_);
        orders_done_.wait(lock, [this] { return orders_.empty() && !sending_; });
    }
    std::vector<Arrival> receive() override {
        std::lock_guard lock(mutex_);
        std::vector<Arrival> all = std::exchange(arrivals_, {});
        for (Line& line : lines_) line.waiting = line.passing = 0;
        drop_stale();
        for (Passing& it : passing_) all.push_back(std::move(it.arrival));
        passing_.clear();
        return all;
    }
    int ping_ms(PeerId peer) const override {
        std::lock_guard lock(mutex_);
        for (const Line& line : lines_)
            if (line.peer == peer) return line.ping;
        return -1;
    }
    double silence(PeerId peer) const override {
        std::lock_guard lock(mutex_);
        for (const Line& line : lines_)
            if (line.peer == peer) return line.silent / 1000.0;
        return 0;
    }
    std::string address(PeerId peer) const override {
        std::lock_guard lock(mutex_);
        for (const Line& line : lines_)
            if (line.peer == peer) return line.address;
        return {};
    }

private:
    struct Order {
        PeerId to;
        int channel = 0;
        Delivery how = Delivery::reliable;
        Bytes bytes = {};
        enum class What : uint8_t { send, goodbye, keep } what = What::send;
    };
    struct Line {
        PeerId peer;
        int ping;
        std::string address;
        size_t waiting = 0, passing = 0;    // [bytes] in arrivals_ and passing_
        enet_uint32 heard = 0, silent = 0;  // [ms]: when, and how long this machine has listened since
    };

    struct Place {
        enet_uint32 heard = 0, taken = 0;  // [ms] when last, since when
        bool kept = false;
    };
    struct Passing {  // may be lost
        enet_uint32 since;
        Arrival arrival;
    };
    void drop_stale() {
        while (!passing_.empty() && enet_time_get() - passing_.front().since > kStale) {
            if (Line* line = line_of(passing_.front().arrival.peer))
                line->passing -= std::min(line->passing, passing_.front().arrival.bytes.size() + kEach);
            passing_.pop_front();
        }
    }
    Line* line_of(PeerId peer) {
        auto it = std::ranges::find(lines_, peer, &Line::peer);
        return it == lines_.end() ? nullptr : &*it;
    }

    void run() {
        while (!ending_) {
            if (lookup_ && lookup_->state != Lookup::State::asked) connect();
            carry_out();
            ENetEvent event;
            const bool alone = serves_ && host_->connectedPeers == 0;
            for (int more = enet_host_service(host_, &event, alone ? kAlone : kWait); more > 0;
                 more = enet_host_check_events(host_, &event))
                take(event);
            for (ENetPeer& peer : peers()) look_after(peer);
            if (serves_) make_room();
            note_lines();
        }
        carry_out();
        say_goodbye();
        enet_host_destroy(host_);
    }

    void note_lines() {
        constexpr enet_uint32 kLongTurn = 500;  // [ms]: this machine was asleep, and heard nobody
        const enet_uint32 now = enet_time_get(), listened = std::min(now - noted_, kLongTurn);
        noted_ = now;
        std::lock_guard lock(mutex_);
        for (Line& line : lines_) {
            ENetPeer* peer = find(line.peer);
            if (!peer) continue;
            line.ping = static_cast<int>(peer->roundTripTime);
            const enet_uint32 last = std::max(heard(*peer), peer->lastReceiveTime);
            line.silent = last == std::exchange(line.heard, last) ? line.silent + listened : 0;
        }
    }

    void connect() {
        const bool found = lookup_->state == Lookup::State::found;
        ENetPeer* peer = found ? enet_host_connect(host_, &lookup_->address, kChannels, 0) : nullptr;
        lookup_.reset();
        if (peer) return set_id(peer, kHost);
        std::lock_guard lock(mutex_);
        arrivals_.push_back({Arrival::Kind::disconnected, kHost, {}});
    }

    void look_after(ENetPeer& peer) {
        Place& place = place_of(peer);
        if (peer.state == ENET_PEER_STATE_DISCONNECTED) {
            place = {};
            return;
        }
        if (!place.taken) place.taken = enet_time_get();
        if (serves_ && packets_waiting(peer) > (place.kept ? kMostPackets : kOfStranger)) return drop(peer);
        const bool takes_part = peer.state == ENET_PEER_STATE_CONNECTED;
        // Not half a minute for a wrong address; and a client that vanished before it was greeted keeps no place.
        if (!takes_part) enet_peer_timeout(&peer, kTimeoutLimit, kComeOrGo, kComeOrGo);
        // After each loss ENet waits twice as long before it sends again, and all that is reliable waits
        // behind. That is meant for a line that is choked. As long as anything is heard of the other side, the
        // first waiting time stays.
        const bool confirms = peer.earliestTimeout == 0;
        if (takes_part && !confirms && enet_time_get() - heard(peer) > kSilence) return;
        repeat_after(peer, peer.roundTripTime + 4 * peer.roundTripTimeVariance);
    }
    // What is reliable is sent again after so many milliseconds without an answer.
    static void repeat_after(ENetPeer& peer, enet_uint32 most) {
        ENetList& sent = peer.sentReliableCommands;
        for (auto it = enet_list_begin(&sent); it != enet_list_end(&sent); it = enet_list_next(it)) {
            auto& command = *reinterpret_cast<ENetOutgoingCommand*>(it);
            command.roundTripTimeout = std::min(command.roundTripTimeout, most);
            const enet_uint32 due = command.sentTime + command.roundTripTimeout;
            if (ENET_TIME_LESS(due, peer.nextTimeout)) peer.nextTimeout = due;
        }
    }
    Place& place_of(const ENetPeer& peer) { return places_[size_t(&peer - host_->peers)]; }
    enet_uint32& heard(const ENetPeer& peer) { return place_of(peer).heard; }

    static size_t packets_waiting(const ENetPeer& peer) {
        size_t all = 0;
        for (size_t i = 0; i < peer.channelCount; ++i)
            for (const ENetList* list :
                 {&peer.channels[i].incomingReliableCommands, &peer.channels[i].incomingUnreliableCommands})
                for (auto it = list->sentinel.next; it != &list->sentinel && all <= kMostPackets;
                     it = it->next)
                    ++all;
        return all;
    }

    // Places run short: of the strangers those of the address with most of them must go, the one first that came first.
    void make_room() {
        const auto taken = [](const ENetPeer& peer) { return peer.state != ENET_PEER_STATE_DISCONNECTED; };
        const size_t most = host_->peerCount - host_->peerCount / kOpen;
        while (size_t(std::ranges::count_if(peers(), taken)) > most) {
            std::map<enet_uint32, int> from;
            for (ENetPeer& peer : peers())
                if (taken(peer) && !place_of(peer).kept) ++from[peer.address.host];
            ENetPeer* worst = nullptr;
            const auto rank = [&](const ENetPeer& peer) {
                return std::pair(from[peer.address.host], enet_time_get() - place_of(peer).taken);
            };
            for (ENetPeer& peer : peers())
                if (taken(peer) && !place_of(peer).kept && (!worst || rank(peer) > rank(*worst)))
                    worst = &peer;
            if (!worst) return;
            drop(*worst);
        }
    }

    void drop(ENetPeer& peer) {
        enet_peer_disconnect_now(&peer, 0);
        place_of(peer) = {};
        const PeerId id = id_of(&peer);
        set_id(&peer, 0);
        std::lock_guard lock(mutex_);
        if (std::erase_if(lines_, [&](const Line& line) { return line.peer == id; }))
            arrivals_.push_back({Arrival::Kind::disconnected, id, {}});
    }

    void carry_out() {
        std::vector<Order> orders;
        {
            std::lock_guard lock(mutex_);
            orders.swap(orders_);
            sending_ = !orders.empty();
        }
        if (orders.empty()) return;
        for (const Order& order : orders) {
            ENetPeer* peer = find(order.to);
            if (!peer) continue;
            if (order.what == Order::What::keep) place_of(*peer).kept = true;
            if (order.what == Order::What::goodbye) enet_peer_disconnect_later(peer, 0);
            if (order.what != Order::What::send) continue;
            enet_uint32 flags = order.how == Delivery::reliable  ? ENET_PACKET_FLAG_RELIABLE
                                : order.how == Delivery::ordered ? ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT
                                                                 : ENET_PACKET_FLAG_UNSEQUENCED;
            ENetPacket* packet = enet_packet_create(order.bytes.data(), order.bytes.size(), flags);
            if (enet_peer_send(peer, static_cast<enet_uint8>(order.channel), packet) < 0)
                enet_packet_destroy(packet);
        }
        enet_host_flush(host_);
        std::lock_guard lock(mutex_);
        sending_ = false;
        orders_done_.notify_all();
    }

    void take(ENetEvent& event) {
        Place& place = place_of(*event.peer);
        place.heard = enet_time_get();
        switch (event.type) {
            case ENET_EVENT_TYPE_CONNECT: {
                place = {place.heard, place.heard};
                enet_peer_timeout(event.peer, kTimeoutLimit, kTimeoutLeast, kTimeoutMost);
                // What may be lost is small and wanted: none of it is held back on a line that varies.
                enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                             ENET_PEER_PACKET_THROTTLE_SCALE, 0);
                if (serves_) set_id(event.peer, new_id());
                char address[64] = "";
                enet_address_get_host_ip(&event.peer->address, address, sizeof address);
                std::lock_guard lock(mutex_);
                lines_.push_back({id_of(event.peer), static_cast<int>(event.peer->roundTripTime), address});
                arrivals_.push_back({Arrival::Kind::connected, id_of(event.peer), {}});
                break;
            }
            case ENET_EVENT_TYPE_DISCONNECT: {
                place = {};
                std::lock_guard lock(mutex_);
                PeerId peer = id_of(event.peer);
                std::erase_if(lines_, [&](const Line& line) { return line.peer == peer; });
                arrivals_.push_back({Arrival::Kind::disconnected, peer, {}});
                set_id(event.peer, 0);
                break;
            }
            case ENET_EVENT_TYPE_RECEIVE: {
                auto* data = reinterpret_cast<const std::byte*>(event.packet->data);
                Arrival arrival{Arrival::Kind::packet, id_of(event.peer),
                                Bytes(data, data + event.packet->dataLength)};
                bool reliable = event.packet->flags & ENET_PACKET_FLAG_RELIABLE;
                enet_packet_destroy(event.packet);
                std::lock_guard lock(mutex_);
                Line* line = line_of(arrival.peer);
                if (!line) break;
                const size_t size = arrival.bytes.size() + kEach;
                const size_t most = !serves_ ? kMostOfHost : place.kept ? kMostOfClient : kMostFromClient;
                if (reliable && line->waiting + size > most) {
                    enet_peer_disconnect(event.peer, 0);
                } else if (reliable) {
                    line->waiting += size;
                    arrivals_.push_back(std::move(arrival));
                } else if (drop_stale(); line->passing + size <= most) {
                    line->passing += size;
                    passing_.push_back({enet_time_get(), std::move(arrival)});
                }
                break;
            }
            case ENET_EVENT_TYPE_NONE: break;
        }
    }

    void say_goodbye() {
        bool anybody = false;
        for (ENetPeer& peer : peers())
            if (peer.state == ENET_PEER_STATE_CONNECTED) enet_peer_disconnect_later(&peer, 0), anybody = true;
        enet_uint32 waited = 0;
        for (enet_uint32 before = enet_time_get(); anybody && waited < kGoodbye;) {
            const enet_uint32 now = enet_time_get();
            waited += std::min(now - std::exchange(before, now), kOnceMore);
            ENetEvent event;
            if (enet_host_service(host_, &event, 10) > 0 && event.type == ENET_EVENT_TYPE_RECEIVE)
                enet_packet_destroy(event.packet);
            anybody = false;
            for (ENetPeer& peer : peers()) {
                if (peer.state == ENET_PEER_STATE_DISCONNECTED) continue;
                anybody = true;
                repeat_after(peer, kOnceMore);  // a client that missed it would wait for the time-out
            }
        }
        // ENet only tells this to clients for which it still had other packets.
        for (ENetPeer& peer : peers()) enet_peer_disconnect_now(&peer, 0);
    }

    std::span<ENetPeer> peers() { return {host_->peers, host_->peerCount}; }
    ENetPeer* find(PeerId id) {
        for (ENetPeer& peer : peers())
            if (peer.state == ENET_PEER_STATE_CONNECTED && id_of(&peer) == id) return &peer;
        return nullptr;
    }
    PeerId new_id() {
        std::uniform_int_distribution<PeerId> any(kHost + 1, INT32_MAX);
        PeerId id = any(random_);
        return find(id) ? new_id() : id;
    }

    ENetHost* host_;  // belongs to the thread
    const bool serves_;
    std::shared_ptr<Lookup> lookup_;  // a client's, until it knows where its host is; belongs to the thread
    std::vector<Place> places_;       // of each peer
    enet_uint32 noted_ = enet_time_get();
    std::random_device random_;
    std::atomic<bool> ending_ = false;

    mutable std::mutex mutex_;  // guards the rest
    std::condition_variable orders_done_;
    std::vector<Order> orders_;
    bool sending_ = false;
    std::vector<Arrival> arrivals_;
    std::deque<Passing> passing_;
    std::vector<Line> lines_;
    std::thread thread_;
};

std::string& own_address() {
    static std::string address;
    return address;
}
ENetAddress own(int port) {
    ENetAddress it{ENET_HOST_ANY, static_cast<enet_uint16>(port)};
    if (!own_address().empty()) enet_address_set_host_ip(&it, own_address().c_str());
    return it;
}

std::unique_ptr<Transport> none(int* error) {
    if (error) *error = errno ? errno : -1;
    return nullptr;
}

}  // namespace

bool online_matches_exist() { return true; }
void use_own_address(std::string address) { own_address() = std::move(address); }

std::unique_ptr<Transport> open_enet_host(int port, int most_clients, int* error, int most_of_address) {
    errno = 0;
    const ENetAddress address = own(port);
    ENetHost* host = ready() && port > 0 && port <= UINT16_MAX
                         ? enet_host_create(&address, static_cast<size_t>(most_clients), kChannels, 0, 0)
                         : nullptr;
    if (!host) return none(error);
    if (most_of_address > 0) host->duplicatePeers = static_cast<size_t>(most_of_address);
    return std::make_unique<EnetTransport>(host, nullptr);
}

std::unique_ptr<Transport> open_enet_client(const std::string& address, int port, int* error) {
    errno = 0;
    if (!ready() || port <= 0 || port > UINT16_MAX || address.empty()) return none(error);
    const ENetAddress from = own(ENET_PORT_ANY);
    ENetHost* host = enet_host_create(own_address().empty() ? nullptr : &from, 1, kChannels, 0, 0);
    if (!host) return none(error);
    return std::make_unique<EnetTransport>(host, Lookup::start(address, port));
}

}  // namespace engine
