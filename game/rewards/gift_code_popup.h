/*
 * Declares a popup that sends a code, waits for the answer in a coroutine and keeps a timed lock
 * between openings.
 */
#pragma once

#include "engine/canvas/input_field.h"
#include "engine/time/task.h"
#include "game/ui/game_popup.h"

/// Takes a gift code. Who enters too many wrong ones has to wait.
class GiftCodePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Close(bool animated) override;

    void OnEnterGiftCodeDone(const std::string& inputText);
    void Click_ConfirmButton();

    static inline int failedAttempts = 0;  // leaving the lobby does not clear them

private:
    void OnCreated() override;
    void Update() override;

    void ShowLock();
    Task<> SendGiftCode(std::string code);
    void OnGiftCodeReply(int key, int result);
    void ShowResult();
    void TakeLateReply(int key, int result);
    void ShowResultMessage(const std::string& message);
    void ShowNotice(const struct ConfirmPopupData& notice);
    void RefreshPlayer();
    void OnGetAllPlayerDataReply(int key, int result);
    void OnGetAllMailReply(int key, int result);

    // No reply yet; 0 cannot serve, as it is success.
    static constexpr int noResult = std::numeric_limits<int>::max();

    Ref<InputField> giftCodeInput;
    Ref<Object> confirmButton;
    Ref<Object> loading;
    Ref<Text> countdownText;

    float lockDuration = 0;
    // Seconds left; zero or less when no lock runs.
    float lockRemaining = -1;
    // Far enough back that no short lock seems to run at first: with a lockDuration of 60 at time
    // 0, 60 - 100 = -40.
    double lockStartTime = -100;
    bool isRequesting = false;
    int resultCode = noResult;
};
