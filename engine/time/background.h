#pragma once

#include <chrono>
#include <future>

#include "engine/time/task.h"

/// Lets another thread do work that takes longer than a frame. It must touch nothing that others use
/// meanwhile. It belongs to a component, which waits for its end when it is destroyed.
///     const auto reading = InBackground(*this, [path] { return Picture::Decode(ReadFile(path)); });
///     const auto picture = co_await reading;
template <class Work>
Task<std::invoke_result_t<Work>> InBackground([[maybe_unused]] Component& owner, Work work) {
    auto result = std::async(std::launch::async, std::move(work));
    co_await Until(
        [&result] { return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    co_return result.get();
}
