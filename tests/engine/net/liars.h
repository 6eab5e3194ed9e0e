#pragma once
// Lines of a program that is not the game: they say nothing, or what makes a host keep more and more.
#include <enet/enet.h>

#include <vector>

#include "engine/net/transport.h"

struct Liars {
    std::vector<ENetHost*> hosts;
    ENetAddress to{};
    int in = 0, out = 0;  // how often one got in, and was thrown out

    Liars(int port, int count, const char* from = "127.0.0.1") {
        enet_initialize();
        enet_address_set_host_ip(&to, "127.0.0.1");
        to.port = enet_uint16(port);
        ENetAddress own{};
        enet_address_set_host_ip(&own, from);
        for (int i = 0; i < count; ++i) {
            hosts.push_back(enet_host_create(&own, 1, engine::kChannels, 0, 0));
            hosts.back()->checksum = enet_crc32;
            enet_host_connect(hosts.back(), &to, engine::kChannels, 0);
        }
    }
    ~Liars() {
        for (ENetHost* it : hosts) enet_host_destroy(it);
    }
    Liars(const Liars&) = delete;

    void turn(bool comes_again = true) {
        ENetEvent event;
        for (ENetHost* it : hosts) {
            while (enet_host_service(it, &event, 0) > 0) {
                if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
                in += event.type == ENET_EVENT_TYPE_CONNECT;
                out += event.type == ENET_EVENT_TYPE_DISCONNECT;
            }
            if (comes_again && it->peers->state == ENET_PEER_STATE_DISCONNECTED)
                enet_host_connect(it, &to, engine::kChannels, 0);
        }
    }

    // Leaves out one number, for which everything after it has to wait, and goes on sending.
    static void fill(ENetHost& line, size_t bytes) {
        ENetPeer& host = *line.peers;
        if (host.state != ENET_PEER_STATE_CONNECTED || enet_list_size(&host.outgoingCommands) > 500) return;
        enet_uint16& number = host.channels[0].outgoingReliableSequenceNumber;
        if (number == 0) ++number;
        const std::vector<char> empty(bytes);
        for (int i = 0; i < 500; ++i)
            enet_peer_send(&host, 0, enet_packet_create(empty.data(), bytes, ENET_PACKET_FLAG_RELIABLE));
    }
};
