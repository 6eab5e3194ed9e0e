/*
 * Turns messages into packets and back, for a host or for a client. Sending gathers encoded
 * messages into parcels by peer, channel and delivery; pack() gives them to the transport at the
 * end of a frame, at a flush or before a disconnect. messages() passes arrivals through take(),
 * take_packet() and take_message(), which on a host also relays to the greeted clients. A host
 * hears a peer only while it is listed as a stranger or as greeted. Callbacks may close or replace
 * the connection, so the receiving loops compare line_ before they go on.
 */
#include <fmt/format.h>
#include <zstd.h>

#include <algorithm>
#include <cstring>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/net/net.h"

namespace engine {

namespace {

constexpr size_t kDatagram = 1200;      // [bytes] what may be lost stays below it, or it is lost more often
constexpr size_t kWorthPacking = 1500;  // [bytes]
constexpr size_t kMostUnpacked = 16 << 20;  // [bytes]
// What a host takes from a client; the rest of a turn waits for the next one.
constexpr int kMostMessages = 300;         // a turn
constexpr size_t kMostHeldBack = 1 << 20;  // [bytes] then the client must go
constexpr double kMostAtOnce = 10;         // [s] of a kind of message, that a bad line may bring in one heap
constexpr std::byte kPlain{0}, kCompressed{1};  // how a packet begins
constexpr float kTimeToGreet = 5;               // [s]
constexpr float kLongFrame = 0.1f;  // [s] a game that loads hears nobody: longer ones count as this
constexpr size_t kMostTold = 20;    // somebody may mean to fill the log

// Ids begin at kHost + 1 = 2, as 1 is the host and a my_id_ of 0 means not connected.
struct YourId {
    static constexpr Message message{"_your_id", Sender::host};
    PeerId id = 0;
    void fields(Fields& f) { f(id, kHost + 1, INT32_MAX); }
};

// The packet must have its first byte, or size() - 1 would wrap round. That byte stays outside the
// compressed part, so the receiver can read it first.
Bytes compressed(const Bytes& packet) {
    Bytes out(1 + ZSTD_compressBound(packet.size() - 1));
    out[0] = kCompressed;
    size_t size = ZSTD_compress(out.data() + 1, out.size() - 1, packet.data() + 1, packet.size() - 1, 3);
    out.resize(1 + size);
    return out;
}

Bytes decompressed(std::span<const std::byte> packet) {  // empty where it is damaged
    // The size is only what the packet claims, so it is checked before that much memory is taken.
    unsigned long long size = ZSTD_getFrameContentSize(packet.data(), packet.size());
    if (size > kMostUnpacked) return {};  // unknown and wrong ones are the highest numbers
    Bytes out(size);
    if (ZSTD_decompress(out.data(), out.size(), packet.data(), packet.size()) != size) return {};
    return out;
}

}  // namespace

Messenger& Messenger::of_current() { return Game::current().state<Messenger>(); }

void Messenger::open_host(std::unique_ptr<Transport> transport) {
    // What is still in parcels leaves through the old transport before the new one takes its
    // place.
    close();
    transport_ = std::move(transport);
    host_ = true;
    my_id_ = kHost;
}

void Messenger::open_client(std::unique_ptr<Transport> transport) {
    close();
    transport_ = std::move(transport);
    on<YourId>(Game::current().root(), [this](const YourId& it, PeerId) {
        // A second id is ignored, so connected() is announced once for a connection.
        if (my_id_) return;
        my_id_ = it.id;
        connected();
    });
}

void Messenger::close() {
    // This needs the old transport, so it comes before the reset. With nothing open there are no
    // parcels, and pack() touches no transport.
    pack();
    transport_.reset();
    host_ = false;
    my_id_ = 0;
    greeted_.clear();
    strangers_.clear();
    speech_.clear();
    heaps_.clear();
    waiting_.clear();
    // receivers_ and told_ stay for the next connection. The new number stops a messages() loop
    // that is still running further up the stack.
    ++line_;
}

bool Messenger::is_greeted(PeerId peer) const { return std::ranges::count(greeted_, peer) > 0; }
bool Messenger::is_stranger(PeerId peer) const {
    return std::ranges::count(strangers_, peer, &Stranger::peer) > 0;
}

void Messenger::greet(PeerId client) {
    std::erase_if(strangers_, [&](const Stranger& it) { return it.peer == client; });
    if (is_greeted(client)) return;
    greeted_.push_back(client);
    transport_->keep(client);
}

// Parcels already gathered for it are left alone and still go out. Its packets in waiting_ are
// dropped next turn, when is_heard() denies it.
void Messenger::hear_no_more(PeerId client) {
    heaps_.erase(client);
    std::erase(greeted_, client);
    std::erase_if(strangers_, [&](const Stranger& it) { return it.peer == client; });
}

void Messenger::disconnect(PeerId client) {
    if (!is_host()) return;
    // The transport finishes only what it was given, so the parcels must reach it before the
    // disconnect.
    pack();
    hear_no_more(client);
    transport_->disconnect(client);
}

void Messenger::frame_end(float dt) {
    pack();
    // They are gathered first because disconnect() erases from strangers_, which the loop is
    // walking through. A frame of 3 s counts as 0.1 s, so a stranger has about fifty frames at
    // least.
    std::vector<PeerId> silent;
    for (Stranger& it : strangers_)
        if ((it.waited += std::min(dt, kLongFrame)) > kTimeToGreet) silent.push_back(it.peer);
    for (PeerId peer : silent) disconnect(peer);
}

// --- sending -----------------------------------------------------------------------------------------------
void Messenger::send_body(const Message& message, PeerId to) {
    // A client hands everything to the host, with the addressee as the route. On a host, kEveryone
    // means the greeted ones; a stranger is reached only by its own id, as with YourId.
    if (!host_)
        add(kHost, message, to, body_);
    else if (to != kEveryone)
        add(to, message, kHost, body_);
    else
        for (PeerId client : greeted_) add(client, message, kHost, body_);
}

size_t Messenger::largest(Delivery how) const {
    // For a reliable parcel of a client that is 65536 - 1200 = 64336 bytes. The spare part leaves
    // room for numbers and routes, which add() does not count in its comparison.
    return how != Delivery::reliable ? kDatagram : host_ ? SIZE_MAX : kMostFromClient - kDatagram;
}

// The route is where it goes on its way to the host, and where it comes from on its way back.
void Messenger::add(PeerId to, const Message& message, PeerId route, std::span<const std::byte> body) {
    // A full parcel is sent before its successor is begun, so messages to one peer with the same
    // channel and delivery keep their order.
    auto it = std::ranges::find_if(parcels_, [&](const Parcel& p) {
        return p.to == to && p.channel == message.channel && p.how == message.delivery;
    });
    if (it == parcels_.end())
        it = parcels_.insert(it, {to, message.channel, message.delivery, {kPlain}});
    else if (it->bytes.size() + body.size() > largest(message.delivery))
        transport_->send(to, it->channel, it->how, std::exchange(it->bytes, {kPlain}));
    Fields writer = Fields::writer(it->bytes);
    uint16_t number = message.number();
    writer(number, 0, UINT16_MAX);
    // take_message() reads the route under the same condition; if the two differed, all that
    // follows in the packet would be misread.
    if (message.sender == Sender::anyone) writer(route, 0, INT32_MAX);
    it->bytes.insert(it->bytes.end(), body.begin(), body.end());
}

void Messenger::pack() {
    for (Parcel& parcel : parcels_) {
        // Only a host compresses, since take_packet() on a host refuses a compressed packet.
        bool large = host_ && parcel.how == Delivery::reliable && parcel.bytes.size() > kWorthPacking;
        if (large) parcel.bytes = compressed(parcel.bytes);
        transport_->send(parcel.to, parcel.channel, parcel.how, std::move(parcel.bytes));
    }
    parcels_.clear();
}

void Messenger::flush() {
    pack();
    if (transport_) transport_->flush();
}

void Messenger::not_sent(const Message& message) {
    tell_once(message.number(), fmt::format("{} was not sent: a field is beyond its limits", message.name));
}

void Messenger::tell_once(uint16_t number, std::string_view what) {  // it may come 20 times a second
    if (told_.size() < kMostTold && told_.insert(number).second) complain("[rede] {}", what);
}

void Messenger::note_line(const Message& message, std::string_view text, PeerId from, PeerId to) {
    say("[rede] {} > {}: {}({})", from, to, message.name, text);
}

// --- receiving ---------------------------------------------------------------------------------------------
void Messenger::messages() {
    if (!transport_) return;
    int line = line_;
    const double now = double(Clock::milliseconds()) / 1000;
    // The time since the turn before: if now_ was 10.0 and it is 10.5, stood_still_ becomes 0.5
    // and now_ 10.5.
    stood_still_ = now - std::exchange(now_, now);
    speech_.clear();
    // What waited goes first, so a client's older packets stay ahead of its new ones.
    std::vector<Arrival> all = std::exchange(waiting_, {});
    std::ranges::move(transport_->receive(), std::back_inserter(all));
    for (Arrival& arrival : all) {
        // Once a client has reached 300, its later packets of this turn wait as well, which keeps
        // their order. Connects and disconnects are never held back.
        if (host_ && arrival.kind == Arrival::Kind::packet && speech_[arrival.peer].messages >= kMostMessages)
            keep_waiting(std::move(arrival));
        else
            take(arrival);
        if (line != line_) return;
    }
}

void Messenger::keep_waiting(Arrival arrival) {
    if (!is_heard(arrival.peer)) return;
    // speech_ is cleared each turn, so this sum is made anew from the packets put back in this
    // turn.
    if ((speech_[arrival.peer].waiting += arrival.bytes.size()) > kMostHeldBack)
        return throw_out(arrival.peer);
    waiting_.push_back(std::move(arrival));
}

void Messenger::take(const Arrival& arrival) {
    switch (arrival.kind) {
        case Arrival::Kind::connected:
            if (!host_) return;
            strangers_.push_back({arrival.peer});
            return send(YourId{arrival.peer}, arrival.peer);
        case Arrival::Kind::disconnected:
            // Otherwise the next pack(), also the one inside close(), would send to a peer that is
            // gone.
            std::erase_if(parcels_, [&](const Parcel& p) { return p.to == arrival.peer; });
            if (host_) {
                hear_no_more(arrival.peer);
                client_left(arrival.peer);
            } else {
                // close() sets my_id_ to 0, so it is looked at before. The signal comes last, so
                // that a listener may open a new connection at once.
                bool was_connected = my_id_ != 0;
                close();
                was_connected ? host_left() : failed();
            }
            return;
        case Arrival::Kind::packet: take_packet(arrival.peer, arrival.bytes);
    }
}

void Messenger::take_packet(PeerId peer, std::span<const std::byte> bytes) {
    if (!is_heard(peer)) return;          // it is being disconnected
    // With the count in the loop, a packet of ten messages costs eleven.
    if (host_) ++speech_[peer].messages;  // an empty packet takes its time too
    Bytes unpacked;
    int line = line_;
    bool good = !bytes.empty() && (!host_ || bytes.size() <= kMostFromClient) &&
                (bytes[0] == kPlain || (!host_ && bytes[0] == kCompressed));
    if (good) {
        bool packed = bytes[0] == kCompressed;
        bytes = bytes.subspan(1);
        // `unpacked` owns the memory that `bytes` now points into, so it must outlive the loop
        // below.
        if (packed) bytes = unpacked = decompressed(bytes);
        good = !bytes.empty();
    }
    Taken taken = good ? Taken::yes : Taken::garbled;
    for (int count = 0; taken == Taken::yes && !bytes.empty(); ++count) {
        if (host_) ++speech_[peer].messages;
        // A packet may hold 300 messages; if anything follows them, it is garbled.
        taken = host_ && count == kMostMessages ? Taken::garbled : take_message(peer, bytes);
        // A receiver may have closed the messenger or disconnected this peer; then nothing more of
        // the packet may be used.
        if (line != line_ || !is_heard(peer)) return;
    }
    if (taken == Taken::yes) return;
    ++refused;
    // A stranger who speaks otherwise would wait for ever. One who speaks too early may still greet: what is
    // reliable can come later than the rest.
    if (taken == Taken::garbled && host_ && !is_greeted(peer)) disconnect(peer);
}

// What came while this machine stood still came in its time.
Messenger::Often Messenger::how_often(PeerId from, const Message& message, PeerId route) {
    // An id that is not greeted shares the heap of kEveryone, so invented ids make no new heaps.
    const PeerId to = route == kHost || is_greeted(route) ? route : kEveryone;
    Heap& heap = heaps_[from][{message.number(), to}];
    // The heap shrinks with time and grows by one with each message, ignored ones too. With `most`
    // 2, a size of 5 and 1.5 s gone by, it is 5 - 3 + 1 = 3.
    heap.size = std::max(heap.size - message.most * (now_ - std::exchange(heap.at, now_)), 0.0) + 1;
    // With `most` 2 and a pause of 0.5 s the limit is 21: up to 21 is fine, up to 42 too much,
    // beyond that a flood. Rare kinds still get 10: a `most` of 0.5 alone would give about 5.
    const double most = std::max(message.most * (kMostAtOnce + stood_still_), kMostAtOnce);
    return heap.size <= most ? Often::fine : heap.size <= 2 * most ? Often::too_much : Often::flood;
}

void Messenger::throw_out(PeerId client) {
    hear_no_more(client);
    flooded(client);
}

// Takes one message from the beginning of the bytes; what follows a bad one is left.
Messenger::Taken Messenger::take_message(PeerId peer, std::span<const std::byte>& bytes) {
    Fields reader = Fields::reader(bytes);
    uint16_t number = 0;
    reader(number, 0, UINT16_MAX);
    if (!reader.ok()) return Taken::garbled;
    // Mistakes of strangers are not logged, so they cannot use up the few places in told_.
    const bool known = !host_ || is_greeted(peer);
    auto it = receivers_.find(number);
    if (it == receivers_.end()) {
        if (known)
            tell_once(number, fmt::format("nobody here takes message {}; what came with it is lost", number));
        return Taken::garbled;
    }
    const Receiver& receiver = it->second;
    const Message& message = receiver.message;
    auto not_allowed = [&] {
        if (known)
            tell_once(number, fmt::format("{} came from {}, who may not send it", message.name, who(peer)));
        return Taken::not_allowed;
    };

    // On a client this becomes the true sender, on a host the one whom the client means.
    PeerId route = kHost;
    if (message.sender == Sender::anyone) reader(route, 0, INT32_MAX);
    if (!host_) {
        if (message.sender == Sender::client || message.sender == Sender::stranger) return not_allowed();
        receiver.read(reader, route, true);
    } else {
        if (message.sender == Sender::host) return not_allowed();
        if (message.sender != Sender::stranger && !known) return not_allowed();
        // Whatever addressee the client wrote, a message without for_one() goes to all.
        if (message.sender == Sender::anyone && !message.one) route = kEveryone;
        const Often often = how_often(peer, message, route);
        if (often == Often::flood) {
            throw_out(peer);
            // The answer has no effect: the peer is in neither list now, so take_packet() returns
            // before it looks at it.
            return Taken::yes;
        }
        std::span<const std::byte> body = reader.left();
        // A copy runs ahead to find where the message ends, while `reader` stays at its beginning
        // for the receiver below.
        Fields check = reader;
        const bool asks = often == Often::fine && receiver.fair;
        const bool heard = asks ? receiver.fair(check, peer, route) : often == Often::fine;
        // Even an ignored message must be read, or its length and the start of the next one would
        // be unknown.
        if (!asks) receiver.read(check, peer, false);
        if (!check.ok()) return Taken::garbled;
        // If 50 bytes were left before the check and 30 after it, the message has 20, and only
        // these are relayed.
        body = body.first(body.size() - check.left().size());
        const auto hears = [&](PeerId client) {
            if (client == peer || (route != kEveryone && route != client)) return false;
            Fields again = Fields::reader(body);
            return !receiver.concerns || receiver.concerns(again, peer, client);
        };
        for (PeerId client : greeted_)
            if (heard && hears(client)) add(client, message, peer, body);
        // Read in any case, to step over it; the last argument keeps the host from acting on what
        // was refused or meant for another client.
        receiver.read(reader, peer, heard && (route == kHost || route == kEveryone));
    }
    bytes = reader.left();
    return reader.ok() ? Taken::yes : Taken::garbled;
}

}  // namespace engine
