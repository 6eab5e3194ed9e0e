/*
 * Fetches a queue of files one at a time and hashes each on a separate thread before going on.
 * next() chooses between checking a file that is already there and downloading it; arrived() and
 * verified() judge the outcome, and retry() or give_up() deals with failures. frame() has to be
 * called regularly, because it notices the end of a check and samples the speed. A run ends in
 * finished or failed, and after failed again() resumes at the same file.
 */
#include "game/distribution/downloads.h"

#include <fmt/format.h>

#include "engine/base/text.h"
#include "engine/base/thread.h"

namespace game {

// --- work aside --------------------------------------------------------------------------------------------

struct Aside::Shared {
    Hashing progress;
    std::atomic<bool> ended = false;
    std::thread thread;
};

Aside::Aside(Work work) : shared_(std::make_shared<Shared>()) {
    // The thread holds only a plain pointer to Shared, which stays valid because the destructor
    // joins before it lets go of shared_.
    shared_->thread = engine::start_thread([shared = shared_.get(), work = std::move(work)] {
        work(shared->progress);
        // Set last, so whoever sees ended as true can read what the work has written.
        shared->ended = true;
    });
}
Aside::~Aside() {
    // Asked to leave first, the work can stop early; join() then waits for it, so destroying an
    // Aside may block for a moment.
    shared_->progress.leave = true;
    shared_->thread.join();
}
bool Aside::ended() const { return shared_->ended; }
int64_t Aside::done() const { return shared_->progress.done; }

// --- files, one after another ------------------------------------------------------------------------------

void Downloads::start(Folder into, std::string base, std::vector<FileEntry> queue) {
    // Ends the old request before the queue changes, since its answer would be judged by
    // queue_[index_].
    stop();
    folder_ = std::move(into);
    base_ = std::move(base);
    queue_ = std::move(queue);
    total_ = verified_ = 0;
    for (const FileEntry& entry : queue_) total_ += entry.tamanho;
    next(0);
}

void Downloads::stop() {
    check_.reset();
    // web() is reached through the owner's game, so the request is dropped only while the owner is
    // inside. The destructor comes through here too.
    if (request_ && owner_.inside()) web().drop(request_);
    request_ = 0;
    step_ = Step::idle;
}

void Downloads::next(size_t index) {
    index_ = index;
    attempts_ = 0;
    last_count_ = 0;
    if (index_ == queue_.size()) {
        step_ = Step::idle;
        return finished();
    }
    // Whole from an earlier start, it need not come again.
    folder_.size_of(fresh()) == queue_[index_].tamanho ? verify(false) : download();
}

void Downloads::again() {
    attempts_ = 0;
    download();
}

void Downloads::download() {
    const FileEntry& entry = queue_[index_];
    step_ = Step::downloading;
    // The target's folder must exist before the file is written: "a/b/c" needs "a/b".
    if (const size_t end = entry.nome.rfind('/'); end != entry.nome.npos)
        folder_.make_folder(entry.nome.substr(0, end));
    WebRequest request{.address = address_of(entry, base_), .to_file = folder_.full_path(fresh())};
    request.at_most = entry.tamanho;
    request_ = web().ask(owner_, std::move(request), [this](const WebAnswer& it) { arrived(it); });
}

void Downloads::arrived(const WebAnswer& answer) {
    request_ = 0;
    const FileEntry& entry = queue_[index_];
    // A good answer of the wrong length is treated as a failed attempt, without hashing it.
    if (answer.ok() && folder_.size_of(fresh()) == entry.tamanho) return verify(true);
    if (answer.result == WebAnswer::NOT_WRITTEN) {  // which no other attempt mends
        folder_.remove(fresh());
        const std::string full = full_disk(folder_, total_ - verified_);
        return give_up(!full.empty()
                           ? full
                           : fmt::format("Não foi possível gravar {} na pasta do jogo.\n"
                                         "Confira se você tem permissão para gravar nela e tente de novo.",
                                         entry.nome));
    }
    retry(fmt::format("Erro ao baixar {} (código {} / {}).", entry.nome, answer.result, answer.status));
}

void Downloads::verify(bool came_now) {
    step_ = Step::verifying;
    came_now_ = came_now;
    // The thread shares ownership of the string. If hashing fails it stays empty, and verified()
    // treats that as a mismatch.
    digest_ = std::make_shared<std::string>();
    check_ =
        std::make_unique<Aside>([path = folder_.full_path(fresh()), digest = digest_](Hashing& progress) {
            if (Result<std::string> it = sha256_of_file(path, &progress)) *digest = *it;
        });
}

void Downloads::verified() {
    check_.reset();
    const FileEntry& entry = queue_[index_];
    if (*digest_ == to_lower(entry.sha256)) {
        verified_ += entry.tamanho;
        return next(index_ + 1);
    }
    if (came_now_) return retry(fmt::format("O arquivo {} chegou com defeito.", entry.nome));
    folder_.remove(fresh());  // left behind by an earlier start
    download();
}

void Downloads::retry(std::string why) {
    folder_.remove(fresh());
    // With RETRIES at 3, the first two failures download again and the third gives up: three
    // downloads in all.
    if (++attempts_ < RETRIES) return download();
    give_up(std::move(why) + "\nConfira sua internet e tente de novo.");
}

void Downloads::give_up(std::string why) {
    step_ = Step::idle;
    failed(std::move(why));
}

void Downloads::frame(float dt) {
    if (step_ == Step::verifying && check_->ended()) return verified();
    if (step_ != Step::downloading) return;
    since_sample_ += dt;
    if (since_sample_ < 0.5f) return;
    const int64_t now = web().received(request_);
    // Averages the old speed with the new sample: from 0, samples of 4 MB/s give 2, then 3. The
    // count may drop when a retry starts over, hence the floor of 0.
    speed_ = (speed_ + double(std::max<int64_t>(now - last_count_, 0)) / since_sample_) / 2;
    last_count_ = now;
    since_sample_ = 0;
}

int64_t Downloads::got() const {
    const int64_t running = step_ == Step::downloading && request_ ? web().received(request_) : 0;
    // A file being checked counts in full, so progress doesn't fall back between download and
    // check.
    const int64_t checked = step_ == Step::verifying && index_ < queue_.size() ? queue_[index_].tamanho : 0;
    return verified_ + running + checked;
}

}  // namespace game
