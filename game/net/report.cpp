/*
 * Keeps a short history of network messages in memory and sends it, or the connection's own log
 * file, to the server as a diagnostic report. StartNetworkLog must run first, because Log and
 * WriteNetworkReport do nothing until it has set isLogEnabled. Both reports end in Upload, which
 * takes a Report that says which file to read and how to name it. Two switches in
 * FirebaseManager::Config govern the two logs independently.
 */
#include <filesystem>

#include "engine/data/text.h"
#include "engine/net/connection_log.h"
#include "engine/net/http.h"
#include "engine/storage/file.h"
#include "engine/storage/preferences.h"
#include "game/core/firebase_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"

/// A file that is sent away when the connection broke in a match.
struct NetworkManager::Report {
    // The missing text is what gets logged when the file does not exist.
    std::string file, field, sentName, errorTag, missing;
    bool isDeletedAfter = false;
};

namespace {

std::string PathOf(const std::string& file) { return Join(Preferences::Folder(), "/", file); }

constexpr auto connectionLog = "network_manager.log";

constexpr auto header =
    "DT: Datetime save log.\nS: Is received from server?\nSF: Is send to server fake?\nK: Network key\nM: "
    "Data send";

}  // namespace

void NetworkManager::StartNetworkLog() {
    isLogEnabled = FirebaseManager::Config.ReportNetworkCustom;
    // A configured 0 or less becomes 1, so Log has room for the entry that it adds.
    if (isLogEnabled) logCapacity = std::max(RemoteConfigManager::Config->RNLM, 1);
    networkLogs.clear();
    if (FirebaseManager::Config.ReportNetworkPlugin) ConnectionLog::Open(PathOf(connectionLog));
}

void NetworkManager::StopNetworkLog() {
    isLogEnabled = false;
    networkLogs.clear();
    ConnectionLog::Close();
}

void NetworkManager::Log(LogSource source, int key, const std::string& json) {
    if (!isLogEnabled) return;
    // The oldest entry makes room: with a capacity of 3, the fourth message pushes out the first.
    if (networkLogs.size() >= logCapacity) networkLogs.pop_front();
    networkLogs.push_back({
        .DT = GetServerTime().ToString(),
        .S = source == LogSource::Received,
        .SF = source == LogSource::Substitute,
        .K = key,
        .M = MaskSecrets(json),
    });
}

// Must come before StopNetworkLog, which empties the list that is written here.
void NetworkManager::WriteNetworkReport() {
    if (!isLogEnabled) return;
    auto text = Join("\n\n", header);
    for (const auto& log : networkLogs) text += Join("\n\n", ToJson(log));
    const std::string file = "reportNetworkCustomData.txt";
    ReplaceFile(PathOf(file), text + "\n");
    const auto user = std::to_string(UserId);
    Upload({
        .file = file,
        .field = "logFile_network_custom",
        .sentName =
            Join(user, " - ", PlayerData ? PlayerData->N : "", " - ", GetServerTime().ToString(), ".txt"),
        .errorTag = "Upload Report Network Custom",
        .missing = user + " Not Exists File Log",
        .isDeletedAfter = true,
    });
}

void NetworkManager::UploadNetworkPluginLog() {
    if (!FirebaseManager::Config.ReportNetworkPlugin) return;
    const auto user = std::to_string(UserId);
    Upload({
        .file = connectionLog,
        .field = "logFile_network",
        .sentName = Join(user, " - ", GetServerTime().ToString(), " - network_manager.log"),
        .errorTag = "UploadNetworkLog",
        .missing = user + " UploadNetworkLog Not Exists File Log",
    });
}

// The report is taken by value because the coroutine still needs its texts after the co_await,
// when the caller's temporary is gone.
Task<> NetworkManager::Upload(Report report) {
    const auto path = PathOf(report.file);
    if (!std::filesystem::exists(path)) {
        FirebaseManager::LogError(report.errorTag, report.missing);
        co_return;
    }
    const std::vector<HttpField> files{{report.field, ReadFile(path), report.sentName}};
    const auto uploading = Http::Upload(RemoteConfigManager::Config->SUXL, files);
    const auto reply = co_await uploading;
    if (!reply.Succeeded()) FirebaseManager::LogError(report.errorTag, "Error: " + reply.error);
    // This runs after a failed upload too, so the custom report does not stay on the device.
    if (report.isDeletedAfter) std::filesystem::remove(path);
}
