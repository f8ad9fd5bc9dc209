/*
 * Downloads the remote configuration and then the two lists that it points to, whose lines go into
 * LDLT and LDGD. One routine does it in this order, because the addresses of the lists come from
 * the configuration. The first failure is logged, sets the Error state with the status of that
 * reply and ends the routine. LoadState becomes Success after both lists are stored, so wait for
 * it before using them.
 */
#include "game/data/remote_config_manager.h"

#include "engine/crypto/crypto.h"
#include "engine/data/json.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "game/common/cipher_utility.h"
#include "game/core/firebase_manager.h"
#include "game/core/session_data.h"
#include "game/data/deployment.h"

COMPONENT(RemoteConfigManager, isUseEncryption)

namespace {

constexpr double patience = 10;  // seconds

void Fail(const HttpReply& reply, const std::string& message) {
    FirebaseManager::LogError("RemoteConfigManager", message);
    RemoteConfigManager::LoadState = DataLoadState::Error;
    RemoteConfigManager::LastErrorResponseCode = reply.status;
}

std::vector<std::string> Lines(std::string_view text) {
    const auto lines = Parts(text, '\n');
    return {lines.begin(), lines.end()};
}

}  // namespace

Shared<RCD> RemoteConfigManager::ReadConfig(const std::string& body, const std::string& key) {
    const auto text = key.empty() ? body : CipherUtility::Decrypt(FromBase64(body), key);
    auto config = Share(FromJson<RCD>(text));
    const RCD usual;
    // Fills up a list that is too short from the defaults: with three entries received and five
    // usual, those at 3 and 4 are added. A longer list stays as it is.
    for (auto i = config->CFZR.size(); i < usual.CFZR.size(); ++i) config->CFZR.push_back(usual.CFZR[i]);
    // IPSMWR is read from the JSON text inside IPSMWRS. Clearing it first removes whatever the
    // body gave for it directly.
    config->IPSMWR.clear();
    if (!config->IPSMWRS.empty()) FromJson(config->IPSMWRS, config->IPSMWR);
    return config;
}

void RemoteConfigManager::Initialize() { InitializeRoutine(); }

Routine RemoteConfigManager::InitializeRoutine() {
    LoadState = DataLoadState::InProgress;
    co_await Until([] { return Deployment::IsReachable() && FirebaseManager::IsServerConfigReady; });

    const auto asking = Http::Get(SessionData::AssetBaseUrl + "/remote_config.txt", patience);
    const auto reply = co_await asking;
    // A failed download or parse thus leaves the defaults in Config, not a null pointer or values
    // of an earlier run.
    Config = Share<RCD>();
    if (!reply.Succeeded()) {
        Fail(reply, "Initialize error: " + reply.error);
        co_return;
    }
    try {
        Config =
            ReadConfig(reply.body, isUseEncryption ? Deployment::Get().Key("remoteConfigEncryptKey") : "");
    } catch (const std::exception& error) {
        Fail(reply, Join("Initialize Parse remote config data error: ", error.what()));
        co_return;
    }

    const std::vector<std::string> links{Join(SessionData::AssetBaseUrl, "/", Config->LCLT),
                                         Join(SessionData::AssetBaseUrl, "/", Config->LCGD)};
    // Entry i takes the lines from links[i], so both need the same order. The pointers lead into
    // the object held by Config, which must not be replaced while the loop waits.
    std::vector<std::string>* const names[] = {&Config->LDLT, &Config->LDGD};
    const auto catalogs = Http::GetAll(links, patience);
    for (std::size_t i = 0; i < links.size(); ++i) {
        const auto& loading = catalogs[i];
        const auto catalog = co_await loading;
        // When the second list fails, the first is in Config already, but the state is Error.
        if (!catalog.Succeeded()) {
            Fail(catalog, Join("Download link: ", links[i], " ---- error: ", catalog.error));
            co_return;
        }
        *names[i] = Lines(catalog.body);
    }
    LoadState = DataLoadState::Success;
}
