#pragma once

#include "engine/canvas/round_gauge.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "game/data/protocol_enumerations.h"
#include "game/ui/connection_popup.h"

/// The connection is lost while the player is active: builds the session anew, step by step, and leads him
/// back into his match. Each attempt has some seconds; after three of them the DisconnectPopup takes over.
class ReconnectPopup : public ConnectionPopup {
public:
    /// An attempt has begun, and the popup is still there.
    static inline bool IsReconnecting = false;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_TryAgain();
    void CloseSelf();

private:
    void OnDisabled() override;
    void Update() override;

    void StartReconnect();
    void BeginReconnectInMenu();
    void BeginReconnectInMatch();
    void BeginAttempt();
    void ShowCountdown();
    void FadeMatch() const;
    void OnCountdownExpired();
    void OpenDisconnectPopup();

    // The steps of an attempt. The marker of the current one says where a failed attempt has ended.
    Routine ReconnectRoutine();
    void OnSecurityKeyDone(int result);
    void OnGameServerConnected(int key, int result);
    void SendDeviceRegistration();
    void OnDeviceRegistered(int key, int result);
    void SendCredentialLogin();
    void OnCredentialLogin(int key, int result);
    void ReloadPlayerData();
    void OnPlayerDataLoaded(int key, int result);
    void FinishReconnect();

    // Back into the room
    void RejoinRoom(std::int64_t matchId);
    void OnRejoinReply(int key, int result);
    void OnRoomStatePush(int key, int result);
    void OnMatchStartPush(int key, int result);
    void EnterMatch();
    void ResumeMatch();
    void OnMatchResumed(bool isBack);
    void EndWithError(int key, int result);

    void FailStep() { countdown = 0; }
    void ForgetRequests();

    float totalTimeTryReconnect = 10;
    Ref<Text> contentText;
    Ref<Text> countdownText;
    Ref<RoundGauge> countdownRing;
    Ref<Object> failureSign;
    Ref<Object> confirmButton;

    Callback<> retryAction;
    float countdown = 0;  // seconds; -1: the failure is shown
    std::string failureStage;
    bool isRoomRejoined = false;
    std::int64_t savedMatchId = -100;
    GameMode savedGameMode = GameMode::PRACTICE;
    bool isExpiryHandled = false;  // or the end of the countdown does not matter any more
    int attemptCount = 0;
};
