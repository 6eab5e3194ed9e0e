#pragma once
// Work on other threads. Game code holds no locks: a game starts its jobs by Game::start_job
// (engine/tree/game.h), and what they came to is answered in that game, on its own thread.
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>

namespace engine {

class Jobs {
public:
    // Calls work(i) for each i below count on several threads and returns when all are done; the caller
    // helps.
    static void each(size_t count, const std::function<void(size_t)>& work);
    static void run(std::function<void()> work);  // on a worker, soon; nobody hears of its end

    // The jobs of one owner, who alone calls what stands below. A job ends in its own time, also after its
    // owner, so it holds its data by value. Its answer stays with the owner and goes with him.
    Jobs();
    ~Jobs();
    Jobs(const Jobs&) = delete;
    void start(std::function<void()> work, std::function<void()> answer = {});
    // Calls the answers of what has ended, one at a time, in the order of the ends.
    void answer(size_t at_most = SIZE_MAX);
    void finish();                                      // waits for all, those too that answers start
    void drop() { answers_.clear(); }                   // nothing is answered any more
    size_t running() const { return answers_.size(); }  // started and not yet answered

private:
    struct Ended;
    std::shared_ptr<Ended> ended_;
    std::map<uint64_t, std::function<void()>> answers_;
    uint64_t last_ = 0;
};

}  // namespace engine
