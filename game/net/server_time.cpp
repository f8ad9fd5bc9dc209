/*
 * Asks the server for its time and sets the local estimate by the reply. GetUtcTime notes when the
 * question left, and TakeServerTime uses that to allow for the time the reply spent on its way.
 */
#include "engine/log/log.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/matches_today.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/net/network_manager.h"
#include "game/ui/ui_manager.h"

void NetworkManager::GetUtcTime(NetworkMessageHandler handler, float timeoutSeconds) {
    constexpr int key = NetworkKey::ServerTime;
    if (sessionId.empty()) return handler(key, ConnectionFailedCode, "");
    if (!handler) handler = {this, &NetworkManager::OnGetUtcTimeCallbackDefault};
    if (!IsConnected()) return handler(key, SocketNotOpenCode, "");
    // A question that joins a pending one shares its reply, so the time of the first sending must
    // stand.
    if (!IsAsked(key, "")) timeSyncSentAt = Time::RealNow();
    SendDataToServer(key, nullptr, handler, timeoutSeconds, 1);
}

// The server's time in the reply is as old as the way back took.
void NetworkManager::TakeServerTime(const ServerTimeReply& reply) {
    if (reply.T.empty()) return;
    const auto time = DateTime::Parse(reply.T);
    if (!time) return LogWarning("the server's time cannot be read: " + reply.T);
    // Half the round trip: sent at 100.0 and answered at 100.4 adds 0.2 seconds.
    const auto wayBack = (Time::RealNow() - timeSyncSentAt) / 2;
    constexpr double slow = 2;
    if (wayBack >= slow) CallAfter(0, {this, [this] { GetUtcTime({}, 3); }});  // this reply would answer it
    // Read before the clock is set, to measure how far it jumps.
    const auto before = GetServerTime();
    Time::SetServerNow((*time - unixEpoch).TotalSeconds() + wayBack);
    static std::string datedSession;
    const bool isFirst = std::exchange(datedSession, sessionId) != sessionId;
    constexpr double wrongClock = 600;
    // Only the first reply of a session can go on, and only if the clock moved by more than 600
    // seconds: 700 corrects the day, 300 does not.
    if (!isFirst || std::abs(SecondsSince(before)) <= wrongClock) return;
    // The login comes before it, so the device has told which day it was.
    NextDayStartTime = GetServerTime().Date() + TimeSpan::FromDays(1);
    SetMatchesToday(SaveLoadData::Data.TotalMatchInDay);
}

void NetworkManager::OnGetUtcTimeCallbackDefault(int, int resultCode) {
    if (resultCode != 0) OfferReconnectOnce("OnGetUtcTimeCallbackDefault");
}
