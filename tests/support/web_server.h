/*
 * Listens on a loopback port with one thread, which accepts connections and starts a further
 * thread for each. Such a thread reads a single request, notes it, copies the page set for its
 * path and writes the answer, bent by the page's fault, then closes the connection. The test and
 * these threads share the pages and the list of requests under one mutex. An atomic flag ends the
 * loops that wait, so a silent or slow page does not hold up the destructor for its full time.
 */
#pragma once
// A web server of this machine for tests, on a port that is free. It answers what it is told, or misbehaves.
//
//     WebServer server;
//     server.pages()["/a.txt"] = {.body = "hello"};
//     ask(server.address() + "/a.txt");
#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

class WebServer {
public:
    // `endless` leaves out Content-Length and sends until the client goes or the server ends;
    // `silent` reads the request and sends nothing for up to 60 s; `cut` announces 1000 bytes more
    // than it sends; `slow` sends 1000 bytes every 100 ms, so that 5000 take about half a second.
    enum class Fault { none, endless, silent, cut, slow };
    struct Page {
        std::string body = {};
        int status = 200;
        std::string head = {};  // further lines, each with its end
        Fault fault = Fault::none;
    };
    struct Asked {
        std::string method, path, body, head;
    };

    WebServer() {
        listener_ = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in at{};
        at.sin_family = AF_INET;
        at.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(listener_, reinterpret_cast<sockaddr*>(&at), sizeof at);
        listen(listener_, 16);
        // The address was bound with port 0, for which the system picks a free one; address()
        // needs the number.
        socklen_t size = sizeof at;
        getsockname(listener_, reinterpret_cast<sockaddr*>(&at), &size);
        port_ = ntohs(at.sin_port);
        thread_ = std::thread([this] { serve(); });
    }
    // The order matters: only the accepting thread adds to `talks_`, so the list may be walked
    // without a lock once that thread is joined. The listener is closed when nobody polls it any
    // more.
    ~WebServer() {
        leaves_ = true;
        thread_.join();
        for (std::thread& it : talks_) it.join();
        close(listener_);
    }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port_); }

    // By path, without what follows "?". The server waits until the statement that changes them has ended.
    struct Pages {
        std::unique_lock<std::recursive_mutex> lock;
        std::map<std::string, Page>& all;
        Page& operator[](const std::string& path) { return all[path]; }
    };
    Pages pages() { return {std::unique_lock(mutex_), pages_}; }
    // A copy, as further requests may come in meanwhile. A request is noted before its answer is
    // sent, so a client that has its answer finds its request here.
    std::vector<Asked> asked() {
        std::lock_guard lock(mutex_);
        return asked_;
    }

private:
    void serve() {
        while (!leaves_) {
            pollfd ready{listener_, POLLIN, 0};
            if (poll(&ready, 1, 20) <= 0) continue;
            const int line = accept(listener_, nullptr, nullptr);
            if (line >= 0) talks_.emplace_back([this, line] { talk(line); });
        }
    }

    void talk(int line) {
        std::string text;
        size_t head = std::string::npos, length = 0;
        char piece[4096];
        while (!leaves_) {
            pollfd ready{line, POLLIN, 0};
            if (poll(&ready, 1, 20) <= 0) continue;
            const ssize_t got = recv(line, piece, sizeof piece, 0);
            if (got <= 0) break;
            text.append(piece, size_t(got));
            // The whole text is searched again after each piece, since the blank line may be split
            // between two of them.
            if (head == std::string::npos && (head = text.find("\r\n\r\n")) != std::string::npos) {
                const size_t at = text.find("Content-Length: ");
                // A match beyond the head belongs to the body and does not count; without any
                // match `at` is npos, which is not below `head` either, so the length is 0.
                length = at < head ? std::stoul(text.substr(at + 16)) : 0;
            }
            if (head != std::string::npos && text.size() >= head + 4 + length) break;
        }
        // A client that stops within the head gets no answer; one that stops within the body is
        // answered with what has come.
        if (head != std::string::npos) answer(line, text, head);
        close(line);
    }

    void answer(int line, const std::string& text, size_t head) {
        const size_t first = text.find(' '), second = text.find(' ', first + 1);
        const std::string path = text.substr(first + 1, second - first - 1);
        Page page{.body = "nothing here", .status = 404};
        {
            // Held only to note the request and copy the page, so that a slow answer does not
            // block the test or other connections. The note keeps the path with its "?", the
            // search drops it.
            std::lock_guard lock(mutex_);
            asked_.push_back({text.substr(0, first), path, text.substr(head + 4), text.substr(0, head)});
            if (const auto found = pages_.find(path.substr(0, path.find('?'))); found != pages_.end())
                page = found->second;
        }
        auto wait = [&](int milliseconds) {
            for (; milliseconds > 0 && !leaves_; milliseconds -= 10)
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
        };
        if (page.fault == Fault::silent) return wait(60'000);
        const size_t length = page.body.size() + (page.fault == Fault::cut ? 1000 : 0);
        std::string out =
            "HTTP/1.1 " + std::to_string(page.status) + " x\r\nConnection: close\r\n" + page.head;
        if (page.fault != Fault::endless) out += "Content-Length: " + std::to_string(length) + "\r\n";
        if (!say(line, out + "\r\n")) return;
        if (page.fault == Fault::slow) {
            for (size_t at = 0; at < page.body.size() && !leaves_; at += 1000, wait(100))
                if (!say(line, page.body.substr(at, 1000))) return;
            return;
        }
        say(line, page.body);
        while (page.fault == Fault::endless && !leaves_ && say(line, std::string(100'000, 'x'))) {
        }
    }

    // send() may take only a part, hence the loop. MSG_NOSIGNAL turns a client that has gone into
    // a false here, where a signal would end the test program.
    static bool say(int line, const std::string& text) {
        for (size_t at = 0; at < text.size();) {
            const ssize_t sent = send(line, text.data() + at, text.size() - at, MSG_NOSIGNAL);
            if (sent <= 0) return false;
            at += size_t(sent);
        }
        return true;
    }

    int listener_ = -1, port_ = 0;
    std::atomic<bool> leaves_ = false;
    // Recursive, so that one statement may call pages() twice, as in `server.pages()["/b"] =
    // server.pages()["/a"]`, without waiting for itself.
    std::recursive_mutex mutex_;
    std::map<std::string, Page> pages_;
    std::vector<Asked> asked_;
    std::vector<std::thread> talks_;
    std::thread thread_;
};
