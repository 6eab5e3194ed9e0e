// For builds without the library: every request fails at once.
#include "engine/net/web.h"

namespace engine {

// Numbers of requests that messages() has yet to answer; ask() never calls back by itself.
struct Web::Worker {
    std::vector<int> failed;
};

Web::Web() = default;
Web::~Web() = default;
bool Web::available() { return false; }

int Web::ask(const Object& asker, WebRequest, Answered answered) {
    if (!worker_) worker_ = std::make_unique<Worker>();
    asked_[++last_] = {Ref<Object>(const_cast<Object*>(&asker)), std::move(answered)};
    worker_->failed.push_back(last_);
    return last_;
}
int64_t Web::received(int) const { return 0; }
void Web::drop(int request) { asked_.erase(request); }

void Web::messages() {
    if (asked_.empty()) return;
    // The list is emptied first, so a request made inside an answer waits for the next turn.
    // Dropped requests are no longer in asked_ and are passed over.
    for (int number : std::exchange(worker_->failed, {}))
        if (auto it = asked_.extract(number); !it.empty() && it.mapped().asker)
            it.mapped().answered({.result = WebAnswer::NO_CONNECTION});
}

}  // namespace engine
