#pragma once

#include "engine/canvas/text.h"
#include "engine/canvas/toggle.h"
#include "engine/time/routine.h"
#include "game/ui/game_popup.h"

/// Invites to the race that comes or runs: what it is about, what it costs, and how long there is time.
class RaceIsCommingPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any) override;

    void Click_Confirm();
    void Click_Introduce();
    void OnToggleChanged(bool isOn);

private:
    void Refresh();
    Routine RaceCountdownRoutine(TimeSpan countdownTime);
    void OnCountdownEnded() { Close(true); }

    Ref<Object> buttonRegister;
    Ref<Object> buttonBegun;  // for those who have joined
    Ref<Object> timeStart;    // before the start
    Ref<Object> timeBegun;    // until the end
    Ref<Text> title_first, title_second, title;
    Ref<Text> countdownEndComing, countdownEndGun;
    Ref<Text> inform;
    Ref<Object> startIn;
    Ref<Text> entryFee;
    Ref<Text> confirmJoin, confirmProcess;
    Ref<Object> introduceContent;
    Ref<Toggle> toggle;  // for no more invitations

    Routine countdownRoutine;
};
