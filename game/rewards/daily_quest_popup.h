#pragma once

#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/rewards/daily_quest_item.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

struct DailyQuestPopupData {
    int tabIndex = 0;
};

/// The quests of the day. They change at the server's midnight, also while the player looks at them.
class DailyQuestPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

    void RequestQuests();

    void Click_TabQuestOther();
    void Click_Introduce();
    void Click_ClosePopup();

private:
    enum Tab { TabDaily, TabWeekly, TabSeason, TabClan };  // there are daily quests only

    void OnCreated() override;
    void OnReconnected();
    void OnTabChanged(int index);
    void ShowDailyTab();
    void FillQuestRows();
    void RefreshCountdown();
    Task<> CountdownAsync(CancelSource& cancellation);
    void ShowTimeRemaining(TimeSpan remaining);
    void OnGetQuestListReply(int key, int resultCode);

    Ref<TabGroup> tabGroup;
    Ref<Object> tabDailyContent;
    Ref<Object> introduceContent;
    Ref<Text> introduce;
    Ref<Text> timeRemainText;
    Ref<Object> loading;
    Ref<DailyQuestItem> dailyQuestItem;  // copied for each quest

    std::vector<Ref<DailyQuestItem>> questRows;
    CancelSource countdownCancellation;
    Color timeColor;
};
