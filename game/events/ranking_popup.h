#pragma once

#include "engine/canvas/list_layout.h"
#include "engine/canvas/scroll_view.h"
#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/events/player_rank_item.h"
#include "game/events/rank_category_box.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"

/// The best players of the day, the week and the month, the first of them in person. The player's own row
/// stays in view below the list until he has scrolled to its place.
class RankingPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any) override { StartCountdown(); }

    void Click_NextRankType();
    void Click_PrevRankType();
    void Click_Refresh();
    void Click_Introduce();
    void OnFocusingBoxChanged(int box);
    void OnMovementEnd();

    void OnRankingReply(const RankingListRequest& request, int key, int resultCode);

private:
    void OnCreated() override;
    void Update() override;

    void ShowPeriod();
    void ShowPeriodName();
    void ShowPeriodTimes();

    void StartCountdown();
    Routine CountdownRoutine(TimeSpan span);
    void OnCountdownEnded();
    void ReloadAfterPeriodEnd();
    void EnableRefresh() { buttonRefresh->SetActive(true); }

    void RequestRanking(bool showsLoading = true);
    Task<> ShowTopAvatar();
    void FillRanking();
    void ShowFirst();
    void ShowPinnedRow(int scoreLayout, int rewardLayout);
    void FindRewards(int rank);
    PlayerRankItem& Row(std::size_t place);

    Shared<Texture> iconGuadiranClass, iconAssasinClass, iconGunnerClass;
    Ref<Image> iconTopClass;
    Ref<Object> environments;  // the stage
    Ref<PlayerAvatarController> playerAvatar;
    Ref<PlayerAvatarController> animationController;  // of the same hero
    Ref<ScrollView> scrollRect;
    Ref<Object> content;
    Ref<ListLayout> verticalLayoutGroup;
    Ref<PlayerRankItem> playerRankItem;   // copied for each row
    Ref<PlayerRankItem> localPlayerData;  // the player's own row, below the list
    Ref<Object> localPlayer;
    Ref<Carousel> circularScrollingList;
    std::vector<Ref<RankCategoryBox>> boxes;
    Ref<Object> vfxIcon;
    Ref<Text> nameRankType;
    Ref<Text> timeEnableRank;
    Ref<Text> countdownEnd;
    Ref<Object> top1;        // the sign with the name
    Ref<Text> categoryTop1;  // what he is the first in
    Ref<Text> nameTop1Ranking;
    Ref<Object> buttonRefresh;
    Ref<Object> introduceContent;
    Ref<Object> loading;

    std::vector<RankingPeriod> periodOrder = {RankingPeriod::DAILY, RankingPeriod::WEEKLY,
                                              RankingPeriod::MONTHLY};
    RankingPeriod currentPeriod = RankingPeriod::DAILY;
    RankCategory currentCategory = RankCategory::WINNER;
    int focusedContent = 1;  // the category in front, from 1
    std::vector<Shared<RankingPlaceRecord>> rankingList;
    Shared<RankingPlaceRecord> localRankData = Share<RankingPlaceRecord>();
    std::vector<Ref<PlayerRankItem>> rankItems;
    RewardList currentRewards;
    bool hasRewardConfig = false;
    bool readsOn = false;  // in the same list, which is loaded anew
    std::string periodStartText, periodEndText;
    static constexpr int rowHeight = 97;
    static constexpr int visibleRowCount = 7;
    Routine countdownRoutine;
};
