#pragma once
// A line between real sockets of this machine that delays, loses, doubles and overtakes. Clients connect to
// its port, and it passes everything on to the host's.
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <chrono>
#include <map>
#include <memory>
#include <random>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/rng.h"
#include "engine/net/local_net.h"

// A port of this machine, where others test too. A TCP socket of the same number holds it from here on, so that nobody
// else is given it; and it is none of those that the system hands out to whoever asks for any.
inline int free_port() {
    constexpr int kFirst = 20'000, kCount = 12'000;
    static std::array<int, 100> held = [] {  // the oldest goes: a test may run a thousand times
        std::array<int, 100> none;
        none.fill(-1);
        return none;
    }();
    static size_t next = 0;
    std::random_device any;
    for (int tries = 0; tries < kCount; ++tries) {
        sockaddr_in it{};
        it.sin_family = AF_INET;
        it.sin_port = htons(uint16_t(kFirst + int(any() % kCount)));
        const int holds = socket(AF_INET, SOCK_STREAM, 0), plays = socket(AF_INET, SOCK_DGRAM, 0);
        const auto free = [&](int by) { return bind(by, reinterpret_cast<sockaddr*>(&it), sizeof it) == 0; };
        const bool both = free(holds) && free(plays);
        close(plays);
        close(both ? std::exchange(held[next++ % held.size()], holds) : holds);
        if (both) return ntohs(it.sin_port);
    }
    std::abort();
}

class BadLine {
public:
    BadLine(int port, int host_port, engine::LocalNet::Line line, uint64_t seed)
        : line_(line), rng_(seed), front_(open(port)), host_(place(host_port)), thread_([this] { run(); }) {}
    ~BadLine() {
        ending_ = true;
        thread_.join();
        close(front_);
        for (auto& [port, client] : clients_) close(client.socket);
    }
    void cut_for(std::chrono::milliseconds time) { cut_until_ = Clock::now() + time; }  // loses everything

private:
    using Clock = std::chrono::steady_clock;
    struct Client {
        int socket;  // speaks for it to the host
        sockaddr_in address;
    };
    struct Packet {
        int socket;
        sockaddr_in to;
        std::vector<char> bytes;
    };

    static sockaddr_in place(int port) {
        sockaddr_in it{};
        it.sin_family = AF_INET;
        it.sin_port = htons(uint16_t(port));
        it.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        return it;
    }
    static int open(int port) {
        int it = socket(AF_INET, SOCK_DGRAM, 0);
        sockaddr_in address = place(port);
        if (bind(it, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) std::abort();
        return it;
    }

    void run() {
        while (!ending_) {
            std::vector<pollfd> all{{front_, POLLIN, 0}};
            for (auto& [port, client] : clients_) all.push_back({client.socket, POLLIN, 0});
            poll(all.data(), all.size(), 1);
            for (pollfd& it : all)
                while (it.revents & POLLIN && pass(it.fd)) {
                }
            while (!under_way_.empty() && under_way_.begin()->first <= Clock::now()) {
                Packet& it = under_way_.begin()->second;
                sendto(it.socket, it.bytes.data(), it.bytes.size(), 0, reinterpret_cast<sockaddr*>(&it.to),
                       sizeof it.to);
                under_way_.erase(under_way_.begin());
            }
        }
    }
    bool pass(int socket) {
        char bytes[4096];
        sockaddr_in from{};
        socklen_t size = sizeof from;
        ssize_t got =
            recvfrom(socket, bytes, sizeof bytes, MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&from), &size);
        if (got < 0) return false;
        Packet packet{front_, {}, {bytes, bytes + got}};
        if (socket == front_) {
            auto [it, is_new] = clients_.try_emplace(from.sin_port, Client{-1, from});
            if (is_new) it->second.socket = open(0);
            packet.socket = it->second.socket;
            packet.to = host_;
        } else {
            for (auto& [port, client] : clients_)
                if (client.socket == socket) packet.to = client.address;
        }
        if (Clock::now() < cut_until_.load() || rng_.real() < line_.loss) return true;
        for (int copies = rng_.real() < line_.doubled ? 2 : 1; copies > 0; --copies) {
            std::chrono::duration<double> late(line_.delay + line_.jitter * rng_.real());
            under_way_.emplace(Clock::now() + std::chrono::duration_cast<Clock::duration>(late), packet);
        }
        return true;
    }

    engine::LocalNet::Line line_;
    engine::Rng rng_;
    int front_;
    sockaddr_in host_;
    std::map<uint16_t, Client> clients_;  // by their port
    std::multimap<Clock::time_point, Packet> under_way_;
    std::atomic<Clock::time_point> cut_until_{};
    std::atomic<bool> ending_ = false;
    std::thread thread_;
};
