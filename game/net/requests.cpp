#include "engine/net/web_socket.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/common/message_frame.h"
#include "game/data/account_records.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "game/data/skill_records.h"
#include "game/net/network_manager.h"

/// The server wants the three numbers of P with two decimals.
std::string NetworkManager::TextOf(const MoveSamplesRequest& samples) {
    auto rest = samples;
    const auto numbers = std::exchange(rest.P, {});
    std::string text;
    for (std::size_t i = 0; i < std::min<std::size_t>(numbers.size(), 3); ++i) {
        if (i > 0) text += ',';
        text += CommonUtils::FormatDouble(numbers[i]);
    }
    auto json = ToJson(rest);
    constexpr std::string_view field = "\"P\":[";
    return json.insert(json.rfind(field) + field.size(), text);
}

void NetworkManager::Send(int key, const Any& record, const std::string& json,
                          const NetworkMessageHandler& handler, float timeoutSeconds, int attempts) {
    if (!UseFakeServer || !serverFake || !serverFake->HasHandler(key))
        return SendJsonToServer(key, json, handler, timeoutSeconds, attempts);
    constexpr auto noLimit = std::numeric_limits<float>::infinity();
    if (handler) AddPending({.key = key, .handler = handler, .timeoutSeconds = noLimit});
    serverFake->HandleRequest(key, record);
    Log(LogSource::Substitute, key, json);
}

/// Several may want to know these at once: one reply is for all who have asked the same.
static bool IsForAll(int key) {
    return key == NetworkKey::ServerTime || key == NetworkKey::SpawnInfo || key == NetworkKey::PlayerInfo;
}

/// Whether each request has a reply of its own. The server leaves some of what players do in a match
/// unanswered.
static bool HasOwnReply(int key) {
    using namespace NetworkKey;
    const bool isDeed = key == SwitchWeapon || key == ReloadWeapon || key == UseSkill || key == UseItem;
    return !isDeed && !IsForAll(key);
}

constexpr int nobodyWaits = -1;  // instead of the attempts that are left

/// The reply may still come, and is not to answer another question then.
static NetworkMessageHandler StopWaiting(auto& request) {
    request.timeoutSeconds = static_cast<float>(Time::RealNow() - request.sentAt) + 60;
    request.attemptsLeft = nobodyWaits;
    return std::exchange(request.handler, {});
}

bool NetworkManager::IsAsked(int key, const std::string& question) const {
    return IsForAll(key) && std::ranges::any_of(pendingRequests, [&](const PendingRequest& request) {
               return request.key == key && request.question == question;
           });
}

void NetworkManager::SendJsonToServer(int key, const std::string& json, const NetworkMessageHandler& handler,
                                      float timeoutSeconds, int attempts) {
    if (!IsConnected()) return FailSend(handler);
    PendingRequest request{.key = key,
                           .question = json,
                           .line = webSocket,
                           .handler = handler,
                           .timeoutSeconds = timeoutSeconds,
                           .attemptsLeft = attempts - 1};
    // Its reply replaces all that the player owns, so nobody may go on before his own has come.
    if (key == NetworkKey::Inventory && !handler) request.handler = {this, [] {}};
    if (IsAsked(key, json)) return AddPending(std::move(request));
    lastTrafficTime = Time::RealNow();
    request.frame = MessageFrame{key, json}.Encipher();
    webSocket->Send(request.frame);
    if (request.handler || IsForAll(key)) AddPending(std::move(request));
    Log(LogSource::Sent, key, json);
}

void NetworkManager::FailSend(const NetworkMessageHandler& handler) {
    isLoggingOut = false;
    ShowLossWhileSending();  // before others say what has failed by it
    handler(0, SocketNotOpenCode, "");
}

void NetworkManager::AddPending(PendingRequest request) {
    request.number = ++requestCount;
    request.sentAt = Time::RealNow();
    pendingRequests.push_back(std::move(request));
}

void NetworkManager::NoteLateness(int key) {
    constexpr double most = 10;
    const auto asked = std::ranges::find(pendingRequests, key, &PendingRequest::key);
    if (asked != pendingRequests.end()) lateness = std::min(Time::RealNow() - asked->sentAt, most);
}

/// A reply answers the request of its key that was sent first. When nobody waits for that one any more,
/// whoever has asked the same since hears it.
std::vector<NetworkMessageHandler> NetworkManager::TakeAnswered(int key) {
    std::vector<NetworkMessageHandler> answered;
    const auto first = std::ranges::find(pendingRequests, key, &PendingRequest::key);
    if (first == pendingRequests.end()) return answered;
    const auto number = first->number;
    const auto question = first->question;
    for (auto& request : pendingRequests) {
        if (request.key != key || request.question != question || !request.handler) continue;
        if (answered.empty() || IsForAll(key)) answered.push_back(StopWaiting(request));
    }
    std::erase_if(pendingRequests, [&](const PendingRequest& request) {
        const bool isSame = IsForAll(key) && request.key == key && request.question == question;
        return isSame || request.number == number;
    });
    return answered;
}

// The handlers of requests that are given up may remove others and send new ones.
void NetworkManager::CheckTimeouts() {
    const auto now = Time::RealNow();
    const auto last = requestCount;
    for (std::size_t i = 0; webSocket && i < pendingRequests.size() && pendingRequests[i].number <= last;) {
        auto& request = pendingRequests[i];
        if (now - std::max(request.sentAt, webSocket->LastPart()) < request.timeoutSeconds + lateness) {
            ++i;
        } else if (request.attemptsLeft < 1) {
            GiveUp(request.number, ServerNotRespondCode);
        } else {
            webSocket->Send(request.frame);
            request.sentAt = now;
            --request.attemptsLeft;
            ++i;
        }
    }
}

/// However a connection has ended, whoever waits for a reply by it hears of that.
void NetworkManager::EndLostRequests() {
    const auto last = requestCount;
    const auto isLost = [&](const PendingRequest& request) {
        return request.number <= last && request.line && (request.line != webSocket || !IsConnected());
    };
    for (;;) {
        const auto lost = std::ranges::find_if(pendingRequests, isLost);
        if (lost == pendingRequests.end()) return;
        GiveUp(lost->number, SocketNotOpenCode);
    }
}

void NetworkManager::GiveUp(long number, int resultCode) {
    const auto request = std::ranges::find(pendingRequests, number, &PendingRequest::number);
    const auto key = request->key;
    const bool isAwaited = request->attemptsLeft != nobodyWaits;
    const auto handler = StopWaiting(*request);
    const bool mayStillCome = isAwaited && resultCode == ServerNotRespondCode && HasOwnReply(key);
    if (!mayStillCome) pendingRequests.erase(request);
    if (key == NetworkKey::Logout) isLoggingOut = false;
    ReplyHandlers::Call(handler, key, resultCode, "ErrorCode_ServerNotRespond");
}

void NetworkManager::AddResponseHandler(int key, const NetworkMessageHandler& handler) {
    responseHandlers.Add(key, handler);
}

void NetworkManager::RemoveResponseHandler(int key, const NetworkMessageHandler& handler) {
    responseHandlers.Remove(key, handler);
    const auto pending = std::ranges::find_if(
        pendingRequests, [&](const auto& each) { return each.key == key && each.handler == handler; });
    if (pending == pendingRequests.end()) return;
    HasOwnReply(key) ? void(StopWaiting(*pending)) : void(pendingRequests.erase(pending));
}

void NetworkManager::ClearResponseHandlers(int key) {
    responseHandlers.Clear(key);
    std::erase_if(pendingRequests, [&](const auto& each) { return each.key == key; });
}

void NetworkManager::AddResponseHandlers(const HandlersByKey& handlers) {
    for (const auto& [key, handler] : handlers) {
        RemoveResponseHandler(key, handler);
        AddResponseHandler(key, handler);
    }
}

void NetworkManager::RemoveResponseHandlers(const HandlersByKey& handlers) {
    for (const auto& [key, handler] : handlers) RemoveResponseHandler(key, handler);
}
