#pragma once
// Work on other threads. Game code holds no locks: a game starts its jobs by Game::start_job (engine/tree/game.h),
// and each answer is called in that game, on the game's own thread.
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>

namespace engine {

class Jobs {
public:
    // Calls work(i) for each i below count on several threads and returns when all are done; the calling thread
    // helps.
    static void each(size_t count, const std::function<void(size_t)>& work);
    static void run(std::function<void()> work);  // on a worker, soon; nothing tells when it has ended

    // The jobs of one owner, and only the owner's thread calls the functions below. A job may end after its owner
    // has gone, so it holds its data by value. Its answer belongs to the owner and goes with it.
    Jobs();
    ~Jobs();
    Jobs(const Jobs&) = delete;
    void start(std::function<void()> work, std::function<void()> answer = {});
    // Calls the answers of the jobs that have ended, one at a time, in the order in which they ended.
    void answer(size_t at_most = SIZE_MAX);
    void finish();                     // waits for all jobs, also for those that answers start
    void drop() { answers_.clear(); }  // no answer is called any more
    size_t running() const { return answers_.size(); }  // started and not yet answered

private:
    struct Ended;
    std::shared_ptr<Ended> ended_;
    std::map<uint64_t, std::function<void()>> answers_;
    uint64_t last_ = 0;
};

}  // namespace engine
