#include "game/net/host_search.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace game {
namespace {

// A line on which somebody has come before the messenger had it.
class BegunLine : public Transport {
public:
    BegunLine(std::unique_ptr<Transport> line, std::vector<Arrival> so_far)
        : line_(std::move(line)), so_far_(std::move(so_far)) {}
    void send(PeerId to, int channel, Delivery how, Bytes bytes) override {
        line_->send(to, channel, how, std::move(bytes));
    }
    void flush() override { line_->flush(); }
    void disconnect(PeerId peer) override { line_->disconnect(peer); }
    std::vector<Arrival> receive() override {
        std::vector<Arrival> all = std::exchange(so_far_, {});
        std::ranges::move(line_->receive(), std::back_inserter(all));
        return all;
    }
    int ping_ms(PeerId peer) const override { return line_->ping_ms(peer); }
    double silence(PeerId peer) const override { return line_->silence(peer); }
    std::string address(PeerId peer) const override { return line_->address(peer); }

private:
    std::unique_ptr<Transport> line_;
    std::vector<Arrival> so_far_;
};

// Null as long as nobody has come.
std::unique_ptr<Transport> begun(std::unique_ptr<Transport>& line) {
    std::vector<Arrival> arrivals = line->receive();
    if (!std::ranges::count(arrivals, Arrival::Kind::connected, &Arrival::kind)) {
        const bool closed = std::ranges::count(arrivals, Arrival::Kind::disconnected, &Arrival::kind) > 0;
        if (closed) line.reset();
        return nullptr;
    }
    return std::make_unique<BegunLine>(std::move(line), std::move(arrivals));
}

}  // namespace

HostSearch::HostSearch(Lines lines, const std::vector<Heir>& heirs, int me, const std::string& old_host,
                       float wait)
    : lines_(std::move(lines)), me_(me), left_(wait) {
    for (const Heir& it : heirs) order_.push_back(it.peer);
    std::ranges::copy_if(heirs, std::back_inserter(heirs_),
                         [](const Heir& it) { return !it.address.empty(); });
    if (!old_host.empty()) doors_.emplace(old_host, Door{-1});
    for (const Heir& it : heirs)
        if (it.address.empty() && !it.was_at.empty()) doors_.emplace(it.was_at, Door{rank_of(it.peer)});
}

int HostSearch::rank_of(int peer) const { return int(std::ranges::find(order_, peer) - order_.begin()); }

bool HostSearch::my_turn() const {
    return turn_ >= 0 && !heirs_.empty() && heirs_[size_t(turn_) % heirs_.size()].peer == me_;
}

std::optional<HostSearch::Found> HostSearch::step(float dt) {
    new_turn_ = false;
    if (!heirs_.empty() && (left_ -= dt) <= 0) {
        left_ += TURN;
        new_turn_ = true;
        ++turn_;
        if (hopeless()) return {};
        door_.reset();
        const Heir& heir = heirs_[size_t(turn_) % heirs_.size()];
        if (heir.peer != me_) doors_.emplace(heir.address, Door{rank_of(heir.peer)});
    }
    // Again, if it was closed for a machine that then let nobody in.
    if (my_turn() && !door_) door_ = lines_.open();
    if (auto found = knock(dt)) return found;  // better to come back than to begin anew
    return wait_at_door();
}

std::optional<HostSearch::Found> HostSearch::wait_at_door() {
    if (!door_) return {};
    const bool second_round = turn_ >= int(heirs_.size()), nobody_else = heirs_.size() == 1 && doors_.empty();
    if (second_round || nobody_else) return Found{std::move(door_), "", true};
    if (auto line = begun(door_)) return Found{std::move(line), ""};
    return {};
}

std::optional<HostSearch::Found> HostSearch::knock(float dt) {
    constexpr float kChoose = 1;  // [s] for machines that come before this one in the order to answer too
    const auto answered = [](const auto& it) { return it.second.answered; };
    const auto rank = [](const auto& it) { return it.second.rank; };
    for (auto& [address, door] : doors_) {
        door.next -= dt;
        if (my_turn() && door.rank > rank_of(me_)) {  // that machine has to come here
            door.line.reset(), door.answered = false;
            continue;
        }
        if (!door.line && door.next <= 0) {
            door.next = AGAIN;
            door.line = lines_.knock(address);
        }
        if (!door.line || door.answered) continue;
        if (auto line = begun(door.line)) door.line = std::move(line), door.answered = true;
    }
    auto all = doors_ | std::views::filter(answered);
    const auto first = std::ranges::min_element(all, {}, rank);
    if (first == all.end()) return {};
    const bool another = std::ranges::any_of(
        doors_, [&](const auto& it) { return rank(it) >= 0 && rank(it) < rank(*first) && !answered(it); });
    if (another && (chosen_ += dt) < kChoose) return {};
    chosen_ = 0;
    Found found{std::move(first->second.line), first->first};
    for (auto& [address, door] : doors_) door.line.reset(), door.answered = false;
    door_.reset();
    return found;
}

bool HostSearch::pass_by(const std::string& address) {
    doors_.erase(address);
    return !doors_.empty() || !heirs_.empty();
}

}  // namespace game
