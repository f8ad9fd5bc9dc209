#pragma once

#include <atomic>
#include <mutex>

#include "engine/draw/picture.h"

/// As the driver wants them.
void MultiplyByAlpha(std::vector<std::uint8_t>& pixels);

/// Another thread makes a file into a picture, its colours multiplied by their alpha. Who wants it before its
/// turn has come does that himself.
class PictureReading {
public:
    explicit PictureReading(std::string file);

    bool IsDone() const;
    static bool AreAllDone();
    /// Waits if need be; throws when it is no picture.
    Picture Take();

private:
    struct Work {
        std::string file;
        std::once_flag once;
        std::atomic<bool> isDone = false;
        Picture picture;

        Work();
        ~Work() { Finish(); }
        void Do();
        void Finish();
    };
    static void Begin(std::weak_ptr<Work> work);

    std::shared_ptr<Work> work_ = std::make_shared<Work>();
};
