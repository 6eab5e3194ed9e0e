#include "engine/base/first_job.h"

#include <algorithm>
#include <memory>
#include <thread>
#include <utility>

#include "engine/base/workers.h"

namespace engine {

void run_first(std::function<void()> work) {
    static auto* workers = new Workers(size_t(std::max(int(std::thread::hardware_concurrency()) / 2, 2)));
    workers->add(std::move(work));
}

std::future<void> begin_first(std::function<void()> work) {
    auto done = std::make_shared<std::promise<void>>();
    std::future<void> end = done->get_future();
    run_first([work = std::move(work), done]() mutable noexcept {  // nobody goes on with half of it
        work();
        work = nullptr;  // what it holds goes before anybody hears of the end
        done->set_value();
    });
    return end;
}

bool is_going_on(const std::future<void>& work) {
    return work.valid() && work.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
}

}  // namespace engine
