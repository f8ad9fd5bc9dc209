// Pictures of players from the social network, each fetched once.

#include "engine/data/text.h"
#include "game/core/picture_cache.h"
#include "game/data/deployment.h"
#include "game/data/friend_records.h"
#include "game/social/friend_manager.h"

// The id that GetProfilePicture reads as a number. A minus sign before AT makes it zero or less,
// which means no download.
std::string FriendManager::PictureIdOf(const FriendRecord& person) {
    return person.FBI.empty() ? "-" + person.AT : person.FBI;
}

void FriendManager::GetProfilePicture(const std::string& key, const std::string& pictureId,
                                      PictureCallback onPicture) {
    if (const auto cached = pictureCache.find(key); cached != pictureCache.end())
        return onPicture(-1, cached->second);
    std::int64_t number = 0;
    if (!ReadNumber(pictureId, number)) return onPicture(0, nullptr);
    // Such an id is passed on with its sign turned and no picture: -2 is heard as 2.
    if (number <= 0) return onPicture(-number, nullptr);
    const bool isNew = std::ranges::count(requestedPictureIds, key) == 0;
    if (!isNew && !pictureCallbacks.contains(key)) return onPicture(0, nullptr);  // it could not be had
    // Queued before the download begins. Later calls for the same key only join the queue, so one
    // download serves them all.
    pictureCallbacks[key].push_back(std::move(onPicture));
    if (!isNew) return;
    requestedPictureIds.push_back(key);
    DownloadPicture(key, pictureId);
}

Task<> FriendManager::DownloadPicture(std::string key, std::string pictureId) {
    const auto fetching = PictureCache::Get(
        Join(Deployment::Get().ProfilePictureAddress, "/", pictureId, "/picture?width=65&height=65"));
    const auto picture = co_await fetching;
    if (picture) pictureCache[key] = picture;
    // Taken out first, because a callback may ask for the same key again and must not change the
    // list being walked.
    const auto waiting = std::exchange(pictureCallbacks[key], {});
    pictureCallbacks.erase(key);
    for (const auto& onPicture : waiting) onPicture(picture ? -1 : 0, picture);
}
