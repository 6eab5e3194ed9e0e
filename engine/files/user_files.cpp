/*
 * Reads and writes the user's files below one folder, and lets texts be written later by a thread
 * of their own. write_later puts a text into the queue of LateWrites, whose thread takes the texts
 * one by one and ends when none is left. The calls that read or change files go through settled(),
 * which waits for that thread, so they find what was queued before them. A text that could not be
 * written is kept and tried again when the next one is queued.
 */
#include <algorithm>
#include <condition_variable>
#include <mutex>

#include "engine/base/alone.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/thread.h"
#include "engine/files/file_tree.h"
#include "engine/files/folder.h"

namespace engine {
namespace {

Folder the_folder;

// Texts on their way to the disk. A thread lives while there are any.
class LateWrites {
public:
    // The thread is detached and works on these members, so they must not go before it has ended.
    ~LateWrites() { finish(); }

    // A text still waiting for the same path is replaced where it stands: five quick saves behind
    // a slow write cost one more write, not five.
    void add(std::string path, std::string text, std::string copy) {
        std::lock_guard lock(mutex_);
        auto same = std::ranges::find(waiting_, path, &Late::path);
        if (same != waiting_.end())
            same->text = std::move(text);
        else
            waiting_.push_back({the_folder, std::move(path), std::move(text), std::move(copy)});
        for (Late& it : std::exchange(refused_, {}))  // unless there is a newer text by now
            if (std::ranges::find(waiting_, it.path, &Late::path) == waiting_.end())
                waiting_.push_back(std::move(it));
        // One thread at a time. run() clears running_ under the same lock under which it found the
        // queue empty, so no text can slip in between and be left lying.
        if (!std::exchange(running_, true)) start_thread([this] { run(); }).detach();
    }

    // A refused text for `changes` is dropped, or its next try would overwrite what the caller is
    // about to write there. Refused texts for other paths stay.
    void finish(std::string_view changes = {}) {  // a file of which nothing older may come back
        std::unique_lock lock(mutex_);
        ended_.wait(lock, [&] { return !running_; });
        std::erase_if(refused_, [&](const Late& it) { return it.path == changes; });
    }

    bool refused(std::string_view path) {
        std::lock_guard lock(mutex_);
        return std::ranges::find(refused_, path, &Late::path) != refused_.end();
    }

private:
    struct Late {
        // Held by each text, so that a refused one is tried again in the folder it was meant for,
        // even after set_folder.
        Folder in;
        std::string path, text;
        std::string copy;  // gets what the file held before
    };

    void run() {
        std::unique_lock lock(mutex_);
        while (!waiting_.empty()) {
            const Late next = std::move(waiting_.front());
            waiting_.erase(waiting_.begin());
            // Unlocked while the disk works, so that add() and refused() need not wait for it.
            lock.unlock();
            // Read before the write, which replaces it. The copy is made only when the new text
            // was written and there was an old file to read, so the first write of a file leaves
            // none.
            const Result<Bytes> old = next.copy.empty() ? Error{"no copy"} : next.in.read(next.path);
            const bool written = next.in.write_text(next.path, next.text);
            if (!written) complain("[arquivos] {} cannot be written now", next.path);
            if (written && old) next.in.write(next.copy, *old);
            lock.lock();
            std::erase_if(refused_, [&](const Late& it) { return it.path == next.path; });  // older
            // After the line above there is at most one refused text for a path, the latest that
            // failed.
            if (!written) refused_.push_back(next);
        }
        running_ = false;
        ended_.notify_all();
    }

    std::mutex mutex_;
    std::condition_variable ended_;
    std::vector<Late> waiting_;
    std::vector<Late> refused_;  // another program had the file open: tried again with the next
    bool running_ = false;
} late;

// The user's folder, once nothing is on its way there.
const Folder& settled(std::string_view changes = {}) {
    late.finish(changes);
    return the_folder;
}

// Puts the path in front of the reason, so that the message tells which file it was.
template <class Held>
Result<Held> named(Result<Held> held, std::string_view path) {
    if (!held) return Error{std::string(path) + " " + held.why()};
    return held;
}

}  // namespace

void UserFiles::set_folder(std::string folder) {
    late.finish();
    the_folder = Folder(std::move(folder));
}
const std::string& UserFiles::folder() { return the_folder.path(); }
std::string UserFiles::full_path(std::string_view path) { return the_folder.full_path(path); }
bool UserFiles::exists(std::string_view path) { return settled().exists(path); }
Result<Bytes> UserFiles::read(std::string_view path) { return named(settled().read(path), path); }
Result<std::string> UserFiles::read_text(std::string_view path) {
    return named(settled().read_text(path), path);
}
bool UserFiles::write(std::string_view path, std::span<const std::byte> bytes) {
    return settled(path).write(path, bytes);
}
bool UserFiles::write_text(std::string_view path, std::string_view text) {
    return settled(path).write_text(path, text);
}

// A path that full_path refuses does not get into the queue.
void UserFiles::write_later(std::string_view path, std::string text, std::string_view copy) {
    if (!full_path(path).empty()) late.add(std::string(path), std::move(text), std::string(copy));
}
void UserFiles::finish_writes() { late.finish(); }
bool UserFiles::refused(std::string_view path) { return late.refused(path); }

bool UserFiles::copy(std::string_view from, std::string_view to) {
    Result<Bytes> bytes = read(from);
    return bytes && write(to, *bytes);
}
bool UserFiles::rename(std::string_view from, std::string_view to) { return settled().rename(from, to); }
bool UserFiles::remove(std::string_view path) { return settled(path).remove(path); }
bool UserFiles::make_folder(std::string_view path) { return settled().make_folder(path); }
std::vector<std::string> UserFiles::list(std::string_view folder) { return settled().list(folder); }

void UserFiles::keep_newest(std::string_view folder, std::string_view begins, size_t most) {
    // The names come in order, so with the date behind `begins` the oldest stand first.
    std::vector<std::string> names = list(folder);
    std::erase_if(names, [&](const std::string& it) { return !it.starts_with(begins); });
    // Files of a clock that ran ahead go first, or they would stay for years and every new one would go.
    const std::string now = std::string(begins) + Clock::local_date().in_name();
    std::ranges::stable_partition(names,
                                  [&](const std::string& it) { return it.substr(0, now.size()) > now; });
    // Removes from the front until `most` are left: of five names and most = 2 the first three go.
    // Adding to i instead of subtracting from the size keeps a `most` above the size from wrapping
    // round. `folder` must end in "/" unless it is empty, as the name is put straight behind it.
    for (size_t i = 0; i + most < names.size(); ++i) remove(std::string(folder) + names[i]);
}

bool UserFiles::claim() {
    static std::FILE* held = nullptr;  // closed by the system
    const std::string path = full_path("em_uso");
    // Once held, later calls answer true without opening it again; after a failure the next call
    // tries anew.
    if (!held) held = open_alone(std::u8string(path.begin(), path.end()));
    return held;
}

}  // namespace engine
