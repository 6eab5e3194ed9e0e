#pragma once
// Fetches files and writes them beside their targets, each checked before the next begins, and tells how far it is.
#include <functional>
#include <memory>

#include "engine/net/web.h"
#include "game/distribution/install.h"

namespace game {

// A piece of work on a thread of its own, which ends with its owner.
class Aside {
public:
    using Work = std::function<void(Hashing&)>;
    explicit Aside(Work work);
    ~Aside();
    bool ended() const;
    int64_t done() const;  // [bytes] that it has read

private:
    struct Shared;
    std::shared_ptr<Shared> shared_;
};

class Downloads {
public:
    static constexpr int RETRIES = 3;
    enum class Step : uint8_t { idle, downloading, verifying };

    explicit Downloads(const Object& owner) : owner_(owner) {}
    ~Downloads() { stop(); }
    std::function<void()> finished;
    std::function<void(std::string why)>
        failed;  // after the last attempt at a file, with what the player can do

    void start(Folder into, std::string base, std::vector<FileEntry> queue);
    void again();  // goes on with the file that failed; those before it are kept
    void stop();
    void frame(float dt);

    Step step() const { return step_; }
    const FileEntry* current() const { return index_ < queue_.size() ? &queue_[index_] : nullptr; }
    size_t index() const { return index_; }
    size_t count() const { return queue_.size(); }
    int64_t got() const;                      // [bytes]
    int64_t total() const { return total_; }  // [bytes]
    double speed() const { return speed_; }   // [bytes/s]

private:
    Web& web() const { return owner_.game().state<Web>(); }
    std::string fresh() const { return queue_[index_].nome + std::string(NEW_FILE); }
    void next(size_t index);
    void download();
    void arrived(const WebAnswer& answer);
    void verify(bool came_now);
    void verified();
    void retry(std::string why);
    void give_up(std::string why);

    const Object& owner_;
    Folder folder_;
    std::string base_;
    std::vector<FileEntry> queue_;
    size_t index_ = 0;
    Step step_ = Step::idle;
    int request_ = 0, attempts_ = 0;
    bool came_now_ = false;
    int64_t total_ = 0, verified_ = 0, last_count_ = 0;
    float since_sample_ = 0;  // [s]
    double speed_ = 0;
    std::shared_ptr<std::string> digest_;
    std::unique_ptr<Aside> check_;
};

}  // namespace game
