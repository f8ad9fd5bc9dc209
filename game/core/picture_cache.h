#pragma once

#include "engine/draw/texture.h"
#include "engine/time/task.h"

/// Pictures from the content host. Each is fetched once in a run, however many ask for it.
///
/// Ask in a task of your own, and look after the wait whether you still show the same thing:
///     const auto fetching = PictureCache::Get(address);
///     const auto picture = co_await fetching;
///     if (shopItemData != offer) co_return;
class PictureCache {
public:
    /// None when it cannot be had; it is fetched anew when somebody asks again.
    static Task<Shared<Texture>> Get(const std::string& address);
};
