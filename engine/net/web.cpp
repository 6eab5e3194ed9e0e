// All requests of a game run on one thread of their own.
#include "engine/net/web.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <mutex>

#include "engine/base/thread.h"
#include "engine/files/reach_disk.h"

namespace engine {
namespace {

// One request and all that curl uses for it. curl keeps pointers to the body and the headers, so
// this must live as long as the transfer.
struct Running {
    int number;
    WebRequest request;
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    std::FILE* file = nullptr;
    std::atomic<int64_t> received = 0;
    bool too_long = false;
    WebAnswer answer;

    ~Running() {
        // The handle goes before the headers it points to. Both calls accept null, so a request
        // that was never fully prepared can be destroyed too.
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
        if (file) std::fclose(file);
    }
};

// end() stores curl's result unchanged, so a failed write in take() must carry the same number as
// NOT_WRITTEN.
static_assert(WebAnswer::NOT_WRITTEN == CURLE_WRITE_ERROR);

size_t take(char* bytes, size_t, size_t count, void* to) {
    Running& it = *static_cast<Running*>(to);
    const int64_t now = it.received + int64_t(count);
    // Returning less than `count` makes curl stop with a write error; too_long tells end() the
    // reason. With at_most 1000, 900 received and 200 more coming, 1100 is too much and none of
    // the 200 is kept.
    if ((it.too_long = now > it.request.at_most)) return 0;
    if (it.file) {
        if (std::fwrite(bytes, 1, count, it.file) != count) return 0;
    } else {
        it.answer.body.append(bytes, count);
    }
    it.received = now;
    return count;
}

std::FILE* open_to_write(const std::string& path) {
    // The path is taken as UTF-8, whatever the system's own encoding; on Windows c_str() is then a
    // wide string.
    const std::filesystem::path name(std::u8string(path.begin(), path.end()));
#ifdef _WIN32
    return _wfopen(name.c_str(), L"wb");
#else
    return std::fopen(name.c_str(), "wb");
#endif
}

// On false the caller passes on answer.result: NO_CONNECTION, as set beforehand, or NOT_WRITTEN
// from here.
bool prepare(Running& it) {
    const WebRequest& wanted = it.request;
    it.handle = curl_easy_init();
    if (!it.handle) return false;
    if (!wanted.to_file.empty() && !(it.file = open_to_write(wanted.to_file))) {
        it.answer.result = WebAnswer::NOT_WRITTEN;
        return false;
    }
    auto set = [&](CURLoption option, auto value) { curl_easy_setopt(it.handle, option, value); };
    set(CURLOPT_URL, wanted.address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_TIMEOUT_MS, long(wanted.seconds * 1000));
    // Less than one byte a second for this long ends the transfer, and connecting may take no
    // longer either.
    if (wanted.silence > 0) {
        set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        set(CURLOPT_LOW_SPEED_TIME, long(wanted.silence));
        set(CURLOPT_CONNECTTIMEOUT, long(wanted.silence));
    }
    set(CURLOPT_BUFFERSIZE, 512L << 10);
    set(CURLOPT_WRITEFUNCTION, &take);
    set(CURLOPT_WRITEDATA, &it);
    set(CURLOPT_PRIVATE, &it);
    set(CURLOPT_USERAGENT, "PLAXENTOR");
    for (const std::string& header : wanted.headers)
        it.headers = curl_slist_append(it.headers, header.c_str());
    if (it.headers) set(CURLOPT_HTTPHEADER, it.headers);
    // Setting the body makes it a POST, and the custom word replaces that name. The size is given,
    // so the body may contain zero bytes.
    if (wanted.method != "GET") {
        set(CURLOPT_CUSTOMREQUEST, wanted.method.c_str());
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(wanted.body.size()));
        set(CURLOPT_POSTFIELDS, wanted.body.c_str());
    }
    return true;
}

}  // namespace

struct Web::Worker {
    std::mutex mutex;  // guards the three lists
    std::vector<std::shared_ptr<Running>> added, running, ended;
    std::vector<int> dropped;
    std::atomic<bool> leaves = false;
    CURLM* all;
    std::thread thread;

    Worker() {
        // Set up once in the process, by the first worker, before any other call to curl.
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        (void)ready;
        all = curl_multi_init();
        // Started last, since run() uses `all` at once.
        thread = start_thread([this] { run(); });
    }
    ~Worker() {
        // Set before the wakeup, or the thread could go back to sleep for up to a second. Only
        // after the join may this thread touch the handles, and they leave `all` before it is
        // cleaned up.
        leaves = true;
        curl_multi_wakeup(all);
        thread.join();
        for (const auto& it : running) curl_multi_remove_handle(all, it->handle);
        running.clear();
        curl_multi_cleanup(all);
    }

    void run() {
        while (!leaves) {
            take_orders();
            int busy = 0, left = 0;
            curl_multi_perform(all, &busy);
            // What `told` points to is gone once end() removes the handle, so its values are
            // passed as copies.
            while (const CURLMsg* told = curl_multi_info_read(all, &left))
                if (told->msg == CURLMSG_DONE) end(told->easy_handle, told->data.result);
            // Sleeps until a socket stirs, a wakeup comes or a second has passed. A wakeup sent
            // before the call is not lost: it ends this wait at once.
            curl_multi_poll(all, nullptr, 0, 1000, nullptr);
        }
    }

    void take_orders() {
        std::lock_guard lock(mutex);
        // New ones come before the dropped ones, so a request that was asked and dropped between
        // two rounds is found in `running` and stopped.
        for (auto& it : std::exchange(added, {})) {
            it->answer.result = WebAnswer::NO_CONNECTION;
            if (prepare(*it)) {
                curl_multi_add_handle(all, it->handle);
                running.push_back(std::move(it));
            } else {
                ended.push_back(std::move(it));
            }
        }
        for (int number : std::exchange(dropped, {}))
            std::erase_if(running, [&](const auto& it) {
                if (it->number != number) return false;
                // It must leave `all` before the erase, which may destroy the request and its
                // handle.
                curl_multi_remove_handle(all, it->handle);
                return true;
            });
    }

    void end(CURL* handle, CURLcode result) {
        Running* it = nullptr;
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_PRIVATE, &it);
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        curl_multi_remove_handle(all, handle);
        // curl itself knows only a write error here.
        it->answer.result = it->too_long ? WebAnswer::TOO_LONG : int(result);
        it->answer.status = int(status);
        if (it->file) {
            // Even when all bytes have come, the file counts only if it reached the disk and
            // closed without error. A failed transfer keeps its own result.
            const bool whole = result == CURLE_OK && reach_disk(it->file);
            const bool closed = std::fclose(std::exchange(it->file, nullptr)) == 0;
            if (result == CURLE_OK && !(whole && closed)) it->answer.result = WebAnswer::NOT_WRITTEN;
        }
        // Locked only after the slow work on the file, so that the game does not wait for the
        // disk.
        std::lock_guard lock(mutex);
        const auto at = std::ranges::find(running, it, [](const auto& one) { return one.get(); });
        ended.push_back(*at);
        running.erase(at);
    }
};

Web::Web() = default;
Web::~Web() = default;
bool Web::available() { return true; }

int Web::ask(const Object& asker, WebRequest request, Answered answered) {
    // The thread starts with the first request; a game that asks for nothing has none.
    if (!worker_) worker_ = std::make_unique<Worker>();
    auto it = std::make_shared<Running>();
    it->number = ++last_;
    it->request = std::move(request);
    asked_[last_] = {Ref<Object>(const_cast<Object*>(&asker)), std::move(answered)};
    {
        std::lock_guard lock(worker_->mutex);
        worker_->added.push_back(std::move(it));
    }
    curl_multi_wakeup(worker_->all);
    return last_;
}

// Also 0 before the worker has taken the request up and after it has ended.
int64_t Web::received(int request) const {
    if (!worker_) return 0;
    std::lock_guard lock(worker_->mutex);
    for (const auto& it : worker_->running)
        if (it->number == request) return it->received;
    return 0;
}

void Web::drop(int request) {
    // An entry in asked_ also means that ask() has made the worker, so it can be used below.
    if (asked_.erase(request) == 0) return;
    {
        std::lock_guard lock(worker_->mutex);
        worker_->dropped.push_back(request);
    }
    curl_multi_wakeup(worker_->all);
}

void Web::messages() {
    if (asked_.empty()) return;
    std::vector<std::shared_ptr<Running>> ended;
    {
        std::lock_guard lock(worker_->mutex);
        // The lock is held just for the swap; the answers run without it, since they may call
        // ask() or drop(), which lock it themselves.
        ended.swap(worker_->ended);
    }
    for (const auto& it : ended) {
        const auto asked = asked_.find(it->number);
        if (asked == asked_.end()) continue;
        // Taken out before the call, because the answer may change asked_ by a new request.
        const Asked call = std::move(asked->second);
        asked_.erase(asked);
        if (call.asker) call.answered(it->answer);
    }
    // Gathered first, since drop() erases from the map that the loop walks through.
    std::vector<int> orphans;
    for (const auto& [number, call] : asked_)
        if (!call.asker) orphans.push_back(number);
    for (int number : orphans) drop(number);
}

}  // namespace engine
