#include "engine/base/jobs.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <utility>
#include <vector>

#include "engine/base/thread.h"
#include "engine/base/workers.h"

namespace engine {

namespace {

// Who helps in each(). A match asks for many small pieces of work a second: helpers sleep between them, where waiting
// awake would take more of the processor than the work does.
class Helpers {
public:
    static Helpers& all() {
        static auto* it = new Helpers;  // never destroyed: its threads sleep on while the program ends
        return *it;
    }

    void share(size_t count, const std::function<void(size_t)>& work) {
        const size_t helpers = std::min(count - 1, threads_);
        Piece piece{work, count, helpers};
        if (helpers > 0) {
            {
                std::lock_guard lock(mutex_);
                open_.push_back(&piece);
            }
            for (size_t i = 0; i < helpers; ++i) more_.notify_one();
        }
        piece.help();
        std::unique_lock lock(mutex_);
        std::erase(open_, &piece);
        left_.wait(lock, [&] { return piece.inside == 0; });
    }

private:
    struct Piece {
        const std::function<void(size_t)>& work;
        size_t count, places;  // for helpers who have not come yet
        size_t inside = 0;     // who are at it
        std::atomic<size_t> next = 0;
        void help() {
            for (size_t i; (i = next.fetch_add(1, std::memory_order_relaxed)) < count;) work(i);
        }
    };

    Helpers() : threads_(std::max(std::thread::hardware_concurrency(), 1u) - 1) {
        for (size_t i = 0; i < threads_; ++i) start_thread([this] { live(); }).detach();
    }

    [[noreturn]] void live() {
        std::unique_lock lock(mutex_);
        for (;;) {
            more_.wait(lock, [&] { return !open_.empty(); });
            Piece& piece = *open_.back();  // the newest: what waits for it may be a helper too
            if (--piece.places == 0) open_.pop_back();
            ++piece.inside;
            lock.unlock();
            piece.help();
            lock.lock();
            if (--piece.inside == 0) left_.notify_all();
        }
    }

    const size_t threads_;
    std::mutex mutex_;
    std::condition_variable more_, left_;
    std::vector<Piece*> open_;
};

}  // namespace

void Jobs::each(size_t count, const std::function<void(size_t)>& work) {
    if (count > 0) Helpers::all().share(count, work);
}

void Jobs::run(std::function<void()> work) {
    // Single jobs may take seconds. They have threads of their own, so that whoever waits in each() never picks one up,
    // and two of the processor's are left for each().
    static auto* workers = new Workers(size_t(std::max(int(std::thread::hardware_concurrency()) - 2, 1)));
    workers->add(std::move(work));
}

struct Jobs::Ended {  // outlives the owner while its jobs run
    std::mutex mutex;
    std::condition_variable more;
    std::vector<uint64_t> jobs;
};

Jobs::Jobs() : ended_(std::make_shared<Ended>()) {}
Jobs::~Jobs() = default;

void Jobs::start(std::function<void()> work, std::function<void()> answer) {
    uint64_t number = ++last_;
    answers_.emplace(number, std::move(answer));
    run([work = std::move(work), number, ended = ended_]() mutable {
        work();
        work = nullptr;  // what it holds goes before anybody hears of the end
        std::lock_guard lock(ended->mutex);
        ended->jobs.push_back(number);
        ended->more.notify_one();
    });
}

void Jobs::answer(size_t at_most) {
    std::vector<uint64_t> ready;
    {
        std::lock_guard lock(ended_->mutex);
        std::vector<uint64_t>& all = ended_->jobs;
        auto end = all.begin() + std::ptrdiff_t(std::min(at_most, all.size()));
        ready.assign(all.begin(), end);
        all.erase(all.begin(), end);
    }
    for (uint64_t number : ready)
        if (auto job = answers_.extract(number); job && job.mapped()) job.mapped()();
}

void Jobs::finish() {
    while (running() > 0) {
        {
            std::unique_lock lock(ended_->mutex);
            ended_->more.wait(lock, [&] { return !ended_->jobs.empty(); });
        }
        answer();
    }
}

}  // namespace engine
