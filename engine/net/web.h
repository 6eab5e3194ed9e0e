#pragma once
// Requests to web servers. A request is made and answered between frames; the game goes on meanwhile.
//
//     game().state<Web>().ask(*this, {.address = base + "/servidores.json", .seconds = 6},
//                             [this](const WebAnswer& it) { if (it.ok()) show(it.body); });
//
// Only http and https, five redirects at most. An answer comes once, and only while the object that asked is there.
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/tree/game.h"

namespace engine {

struct WebRequest {
    std::string address;
    std::string method = "GET";
    std::string body = {};
    std::string to_file = {};  // a full path that the answer's body goes to
    std::vector<std::string> headers = {};
    int64_t at_most = 4 << 20;  // [bytes] of the answer; a longer one has failed
    float seconds = 0;          // for all of it; 0: as long as it goes on
    float silence = 30;         // [s] without a byte, after which it has failed
};

struct WebAnswer {
    // NOT_WRITTEN: the file's disk is full, for instance.
    static constexpr int NO_CONNECTION = 7, NOT_WRITTEN = 23, TOO_LONG = 63;
    int result = 0;  // 0: everything has come; otherwise the reason, as a number for reports
    int status = 0;  // of HTTP; 0: there was no answer
    std::string body = {};
    bool ok() const { return result == 0 && status == 200; }
};

class Web : public System {
public:
    using Answered = std::function<void(const WebAnswer&)>;
    Web();
    ~Web() override;  // drops what is still running

    static bool available();  // false in a build without it: every request fails
    int ask(const Object& asker, WebRequest request, Answered answered);
    int64_t received(int request) const;  // [bytes] so far; 0 once it has been answered
    void drop(int request);               // its answer does not come any more

    void messages() override;

private:
    struct Worker;
    struct Asked {
        Ref<Object> asker;
        Answered answered;
    };
    std::unique_ptr<Worker> worker_;  // made for the first request
    std::map<int, Asked> asked_;
    int last_ = 0;
};

// As part of an address: everything but letters, digits and "-_.~" becomes "%20" and the like.
std::string web_encoded(std::string_view piece);

}  // namespace engine
