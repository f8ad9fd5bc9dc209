// The game manager agrees with the config server on a key and on the servers to go to.

#include "engine/data/json.h"
#include "engine/data/random.h"
#include "engine/data/record.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/net/http.h"
#include "engine/time/time.h"
#include "game/common/cipher_utility.h"
#include "game/core/firebase_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/data/sign_in_records.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"

/// The names of the two servers in the table of hosts.
struct ServerNames : Respond {
    std::string RURL;  // login
    std::string LURL;  // game
};
RECORD(ServerNames, RURL, LURL)

namespace {

// Reaches the callback as a plain number; ReconnectPopup asks again on anything but 0.
enum Result { Success, NoPublicKey = -1, NoServerNames = -2, Refused = -3, UnusableKey = -4 };

std::string RandomToken() { return CipherUtility::RandomString(Random::Between(10, 21)); }

// Logs the error and hands the code through, so that a failing step can report and return at once.
int Fail(Result result, const char* tag, const std::string& error) {
    FirebaseManager::LogError(tag, "Error: " + error);
    return result;
}

/// One that cannot be read counts as refused.
template <class Reply>
Reply Read(const std::string& body) {
    try {
        return FromJson<Reply>(body);
    } catch (...) {
        LogException("reading a reply of the config server");
        Reply refused;
        // Makes an unreadable body fail the same EC check as a refusal by the server.
        refused.EC = -1;
        return refused;
    }
}

/// Empty when the server's key cannot be used.
std::string Encipher(const std::string& secret, const std::string& publicKey) {
    try {
        return CipherUtility::RsaEncrypt(publicKey, secret);
    } catch (...) {
        LogException("using the key of the config server");
        return "";
    }
}

}  // namespace

// Cancels an agreement still under way, so that two do not compete for the session key. The
// timeout holds for each of the two requests, not for both together.
Task<> GameManager::GetSecurityKey(int timeout, Callback<int> callback) {
    agreement.Cancel();
    const auto agreeing = AgreeOnKey(agreement, timeout);
    const int result = co_await agreeing;
    callback(result);
}

Task<int> GameManager::AgreeOnKey(CancelSource&, int timeout) {
    // Keeps handshakes WTTRSK seconds apart: with 5 configured and the last one 2 seconds ago, it
    // waits 3.
    const double wait = RemoteConfigManager::Config->WTTRSK - (Time::Now() - lastHandshakeTime);
    if (wait > 0) co_await Seconds(wait);

    const auto token = RandomToken();
    const auto server = NetworkManager::ConfigServerUrl + "/config/";
    const auto asking = Http::Get(Join(server, "get_config/", GetDeviceId(), "/", token), timeout);
    const auto first = co_await asking;
    if (!first.Succeeded()) co_return Fail(NoPublicKey, "Get Public Key", first.error);
    // Set only after an answer, so a request that failed does not delay the next one.
    lastHandshakeTime = Time::Now();
    const auto key = Read<HandshakeReply>(first.body);
    const auto secret = RandomToken();
    // An error, a missing SR or a key that cannot be used all leave this empty and end as
    // UnusableKey.
    const auto enciphered = key.EC == 0 && !key.SR.empty() ? Encipher(secret, key.PK) : "";
    if (enciphered.empty()) co_return Fail(UnusableKey, "Get Public Key Respond", first.body);
    // The key comes from the token of the first request, the SR of its reply and the secret, which
    // is posted only in its enciphered form.
    CipherUtility::SetSessionKey(token, key.SR, secret);

    const std::vector<HttpField> fields = {{"device", GetDeviceId()}, {"ps", enciphered}};
    const auto connecting = Http::Post(server + "connect", fields, timeout);
    const auto second = co_await connecting;
    if (!second.Succeeded()) co_return Fail(NoServerNames, "Post Pre Master Secret", second.error);
    const auto names = Read<ServerNames>(second.body);
    if (names.EC != 0) co_return Fail(Refused, "Update Server Url", second.body);
    lastHandshakeTime = Time::Now();
    // The addresses change only when both replies are accepted; a failure before this leaves the
    // old ones.
    NetworkManager::Instance->SetServerUris(names.RURL, names.LURL);
    co_return Success;
}
