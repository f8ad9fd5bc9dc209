#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/time/routine.h"
#include "game/core/string_key.h"
#include "game/player/player_avatar_controller.h"
#include "game/rewards/daily_login_item.h"
#include "game/ui/game_popup.h"

using DailyLoginReply = struct Respond81;

/// The calendar of gifts: one for each day on which the player comes. The next day begins at the server's
/// midnight, also while he looks at it.
class DailyLoginPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;
    void OnRevealed(Any result) override;

    void Click_Introduce();

private:
    void OnStarted() override;
    void OnEnabled() override;

    void RefreshCalendar();
    void BuildDayItems();
    void BringNextGiftIntoView();
    void OnEventStarted();
    void OnEventEnded();

    Routine CountdownEventRoutine(DateTime end, TextKey text, void (DailyLoginPanel::*atEnd)());
    Routine CountdownNextDayRoutine();
    Routine ReloadAfterMidnightRoutine();
    void RequestCalendar();
    void OnCalendarReply(int key, int resultCode);

    Ref<Object> environments;  // the hero behind the counter
    Ref<PlayerAvatarController> playerAvatar;
    Ref<Object> introduceContent;
    Ref<Text> countdownEventText;
    std::vector<Color> countdownEventColors;  // while it runs, when it is over
    Ref<ScrollView> scrollRect;
    Ref<DailyLoginItem> dailyloginItem;  // copied for each day
    Ref<Text> countdownNextLoginText;

    Shared<DailyLoginReply> respondData;
    std::vector<Ref<DailyLoginItem>> dayItems;
};
