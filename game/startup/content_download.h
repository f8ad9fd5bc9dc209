#pragma once

#include "engine/net/http.h"

/// Brings the files to the content folder that the content host has and this device lacks. Labels are folders
/// of content.
class ContentDownload {
public:
    /// Finds out what is missing; false: the host does not tell. Ends with its owner.
    static Task<bool> Measure(Component& owner, std::vector<std::string> labels, double secondsForAList = 30);
    /// Loads it; false: something could not be loaded or kept. What has come stays.
    static Task<bool> Fetch();
    /// Whether the device can hold what has not come yet.
    static bool HasRoom();
    /// Both, without asking the player.
    static Task<bool> Complete(Component& owner, std::vector<std::string> labels);

    static inline std::int64_t missingBytes = 0;  // as it was last measured
    /// Of these, with what has come of the current files.
    static std::int64_t LoadedBytes();

private:
    struct File {
        std::string address;
        std::int64_t size;
        std::string version;  // the beginning of its MD5
    };
    static std::vector<File> FindMissing(const std::string& label, const std::string& list);
    static Task<bool> FetchNext();
    static Task<bool> Fetch(File file);

    static inline std::vector<HttpProgress> arrived;  // of each file that was asked for
    static inline std::vector<File> missing;
    static inline std::size_t next = 0;  // of these
};
