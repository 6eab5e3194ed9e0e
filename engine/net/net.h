#pragma once
// Messages between a host and its clients. A message is declared once, as a struct:
//
//     struct Chat {
//         static constexpr Message message = Message{"_chat", Sender::anyone}.at_most(2);
//         std::string text;
//         void fields(Fields& f) { f(text, 480); }
//     };
//     messenger.on<Chat>(*this, [this](const Chat& it, PeerId from) { ... });   // on every machine
//     messenger.send(Chat{"oi"});                                         // to all others
//
// Clients know only the host. What they tell one another passes through it: the host checks it, names its true
// sender, and hands it to all the others, whomever the sender meant. So nobody can be seen by a part of them only.
// Messages that are meant for one client alone say so: `.for_one()`. Messages arrive between frames, in a pause too;
// those of one turn travel together at its end. Offline, sending does nothing.
//
// A message that clients may send says how often an honest one sends it. The host ignores what is too much, and throws
// out a client that goes on.
//
// Every machine must know a message before the first one comes, or everything that travels with it is lost too: call
// `on` in a service that lives as long as the game, not in a scene that one machine loads later than the others.
// Each message has one receiver; a later `on` takes its place.
#include <cassert>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/net/fields.h"
#include "engine/net/transport.h"
#include "engine/tree/game.h"
#include "engine/tree/timing.h"

namespace engine {

enum class Sender : uint8_t {
    host,
    client,  // a client, to the host only
    // The same, and the only messages that the host accepts from a client that has not been greeted.
    stranger,
    anyone
};

struct Message {
    std::string_view name;
    Sender sender;
    Delivery delivery = Delivery::reliable;
    int channel = 0;
    float most = 0;    // a second, to each whom it may be meant for; of clients
    bool one = false;  // a client may tell it to another one alone

    constexpr Message at_most(float a_second) const {
        Message it = *this;
        it.most = a_second;
        return it;
    }
    constexpr Message for_one() const {
        Message it = *this;
        it.one = true;
        return it;
    }
    constexpr uint16_t number() const {  // by which it travels
        uint32_t hash = 2166136261u;
        for (char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
        return static_cast<uint16_t>(hash ^ hash >> 16);
    }
};

inline constexpr PeerId kEveryone = 0;

class Messenger : public System {
public:
    static Messenger& of_current();

    void open_host(std::unique_ptr<Transport> transport);
    void open_client(std::unique_ptr<Transport> transport);
    void close();

    bool is_open() const { return transport_ != nullptr; }
    bool is_host() const { return transport_ && host_; }
    PeerId my_id() const { return my_id_; }  // of a client: 0 until it is connected
    const std::vector<PeerId>& greeted() const { return greeted_; }
    Transport* transport() const { return transport_.get(); }

    Signal<> connected;          // this client has reached its host
    Signal<> failed;             // this client could not reach a host; the messenger is closed already
    Signal<> host_left;          // the messenger is closed already
    Signal<PeerId> client_left;  // announced whether it had been greeted or not
    Signal<PeerId> flooded;  // by that client; nothing more is heard of it, and the listener disconnects it
    std::function<std::string(PeerId)> called;  // what a client is called in the log; empty: by its number
    std::string who(PeerId client) const { return called ? called(client) : std::to_string(client); }
    // From now on it takes part; a client that is not greeted in time is disconnected.
    void greet(PeerId client);
    void disconnect(PeerId client);    // after what was sent to it; nothing more is heard of it
    void hear_no_more(PeerId client);  // it stays connected until everything has been sent to it

    template <class M>
    void on(const Object& owner, std::function<void(const M&, PeerId from)> then);
    // On the host: asked for each of these messages before anybody hears it. False: nobody does.
    template <class M>
    void check(const Object& owner, std::function<bool(const M&, PeerId from, PeerId to)> fair);
    // On the host: asked for each client that is to hear another one's message. False: it is spared this one.
    template <class M>
    void concerns(const Object& owner, std::function<bool(const M&, PeerId from, PeerId to)> then);
    // To all others, or to one. Without a connection it is dropped.
    template <class M>
    void send(M it, PeerId to = kEveryone) {
        if (!transport_) return;
        body_.clear();
        Fields writer = Fields::writer(body_);
        it.fields(writer);
        if (log) note(M::message, it, my_id_, to);
        if (writer.ok())
            send_body(M::message, to);
        else
            not_sent(M::message);
    }
    void flush();  // everything has left before this returns: for a goodbye

    bool log = false;     // a line for each message that comes or goes
    int64_t refused = 0;  // packets with a damaged message, or with one that its sender may not send

    void messages() override;
    void frame_end(float dt) override;

private:
    struct Receiver {
        Message message;
        std::function<void(Fields&, PeerId from, bool for_me)> read;
        std::function<bool(Fields&, PeerId from, PeerId to)> fair, concerns;
    };
    template <class M>
    static auto asks(const Object& owner, std::function<bool(const M&, PeerId from, PeerId to)> what) {
        return [what, owner = Ref<const Object>(&owner)](Fields& reader, PeerId from, PeerId to) {
            M it;
            it.fields(reader);
            return reader.ok() && (!owner || what(it, from, to));
        };
    }
    struct Stranger {
        PeerId peer;
        float waited = 0;  // [s] since it came
    };
    struct Parcel {  // what goes to one peer by one kind of delivery in this turn
        PeerId to;
        int channel;
        Delivery how;
        Bytes bytes;
    };

    void send_body(const Message& message, PeerId to);
    size_t largest(Delivery how) const;  // [bytes] that travel together
    void add(PeerId to, const Message& message, PeerId route, std::span<const std::byte> body);
    void pack();
    void take(const Arrival& arrival);
    void take_packet(PeerId peer, std::span<const std::byte> bytes);
    enum class Taken : uint8_t { yes, not_allowed, garbled };
    Taken take_message(PeerId peer, std::span<const std::byte>& bytes);
    bool is_greeted(PeerId peer) const;
    bool is_stranger(PeerId peer) const;
    enum class Often : uint8_t { fine, too_much, flood };
    Often how_often(PeerId from, const Message& message, PeerId route);
    void throw_out(PeerId client);
    bool is_heard(PeerId peer) const { return !host_ || is_greeted(peer) || is_stranger(peer); }
    void keep_waiting(Arrival arrival);
    void not_sent(const Message& message);
    void tell_once(uint16_t number, std::string_view what);
    template <class M>
    static void note(const Message& message, M& it, PeerId from, PeerId to) {
        std::string text;
        Fields describer = Fields::describer(text);
        it.fields(describer);
        note_line(message, text, from, to);
    }
    static void note_line(const Message& message, std::string_view text, PeerId from, PeerId to);

    std::unique_ptr<Transport> transport_;
    bool host_ = false;
    PeerId my_id_ = 0;
    std::vector<PeerId> greeted_;
    std::vector<Stranger> strangers_;
    std::unordered_map<uint16_t, Receiver> receivers_;
    std::vector<Parcel> parcels_;
    std::set<uint16_t> told_;
    Bytes body_;
    struct Speech {          // what a client has said, on the host
        int messages = 0;    // of this turn
        size_t waiting = 0;  // [bytes] of messages that wait for the next turns
    };
    std::unordered_map<PeerId, Speech> speech_;
    struct Heap {         // messages of one kind
        double size = 0;  // less those that the time since allows
        double at = 0;    // [s]
    };
    using Kind = std::pair<uint16_t, PeerId>;  // a message's number, and whom it is for
    std::unordered_map<PeerId, std::map<Kind, Heap>> heaps_;
    double now_ = 0, stood_still_ = 0;  // [s]: the second is the time since the turn before
    std::vector<Arrival> waiting_;      // from clients that sent too much at once
    int line_ = 0;  // rises when the transport changes: what waits for the old one must not go to the new one
};

template <class M>
void Messenger::on(const Object& owner, std::function<void(const M&, PeerId from)> then) {
    static_assert(M::message.sender == Sender::host || M::message.most > 0, "how often may it come?");
    Receiver& receiver = receivers_[M::message.number()];
    assert(!receiver.read || receiver.message.name == M::message.name);  // two names with one number
    receiver.message = M::message;
    receiver.read = [this, then, owner = Ref<const Object>(&owner)](Fields& reader, PeerId from,
                                                                    bool for_me) {
        M it;
        it.fields(reader);
        if (!reader.ok() || !for_me) return;
        if (log) note(M::message, it, from, my_id_);
        if (owner) then(it, from);
    };
}

template <class M>
void Messenger::check(const Object& owner, std::function<bool(const M&, PeerId from, PeerId to)> fair) {
    receivers_[M::message.number()].fair = asks<M>(owner, std::move(fair));
}

template <class M>
void Messenger::concerns(const Object& owner, std::function<bool(const M&, PeerId from, PeerId to)> then) {
    receivers_[M::message.number()].concerns = asks<M>(owner, std::move(then));
}

}  // namespace engine
