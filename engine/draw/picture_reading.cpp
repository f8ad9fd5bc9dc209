/*
 * Decodes pictures on four background threads, multiplies them by alpha and adds their smaller
 * versions. A new reading queues its work; Take hands out the result and decodes on the calling
 * thread if no worker has begun. Both go through Work::Do, where call_once lets one of them decode
 * while the other waits. The queue holds weak pointers, so work that is gone by its turn is
 * skipped.
 */
#include "engine/draw/picture_reading.h"

#include <condition_variable>
#include <deque>
#include <thread>

void MultiplyByAlpha(std::vector<std::uint8_t>& pixels) {
    for (std::size_t i = 0; i < pixels.size(); i += 4) {
        const int alpha = pixels[i + 3];
        if (alpha == 255) continue;
        for (std::size_t j = i; j < i + 3; ++j)
            pixels[j] = static_cast<std::uint8_t>(pixels[j] * alpha / 255);
    }
}

PictureReading::PictureReading(std::string file) {
    work_->file = std::move(file);
    Begin(work_);
}

namespace {
std::atomic<int> unfinished = 0;
}

PictureReading::Work::Work() { ++unfinished; }
void PictureReading::Work::Finish() {
    // A worker's failure and a later success can both come here; the exchange lets only the first
    // count down.
    if (!isDone.exchange(true)) --unfinished;
}

bool PictureReading::IsDone() const { return work_->isDone; }
bool PictureReading::AreAllDone() { return unfinished == 0; }

Picture PictureReading::Take() {
    // After a failure call_once stays open, so this decodes again and throws to the caller. The
    // picture is moved out: take it once.
    work_->Do();
    return std::move(work_->picture);
}

void PictureReading::Work::Do() {
    std::call_once(once, [this] {
        picture = Picture::Decode(file);
        // Before the smaller versions are made, so colours of invisible pixels don't bleed into
        // them.
        MultiplyByAlpha(picture.pixels);
        picture.AddSmaller();
        std::string().swap(file);
        Finish();
    });
}

void PictureReading::Begin(std::weak_ptr<Work> work) {
    static std::mutex mutex;
    static std::condition_variable hasWork;
    static std::deque<std::weak_ptr<Work>> waiting;
    static bool isOver = false;
    const auto decodeAll = [] {
        for (std::unique_lock lock(mutex);;) {
            hasWork.wait(lock, [] { return isOver || !waiting.empty(); });
            if (isOver) return;
            const auto next = waiting.front().lock();
            waiting.pop_front();
            lock.unlock();
            try {
                if (next) next->Do();
            } catch (...) {  // whoever takes it hears of it
                // Only Do can throw here, so next isn't null. Without this a broken file would
                // keep AreAllDone false.
                next->Finish();
            }
            lock.lock();
        }
    };
    struct Threads {  // std::jthread is not there on phones
        std::array<std::thread, 4> all;
        explicit Threads(void (*work)()) {
            for (auto& thread : all) thread = std::thread(work);
        }
        ~Threads() {
            {
                // Under the lock, so no worker can miss it between its test and its sleep.
                const std::lock_guard lock(mutex);
                isOver = true;
            }
            hasWork.notify_all();
            for (auto& thread : all) thread.join();
        }
    };
    // Made after the lock and the queue, so at exit it goes before them and the threads end while
    // these still exist.
    static const Threads threads(decodeAll);
    {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(work));
    }
    hasWork.notify_one();
}
