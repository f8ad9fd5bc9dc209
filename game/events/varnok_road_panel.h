#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/events/varnok_road_item.h"
#include "game/ui/game_popup.h"

using CharacterRecord = struct Data2;

/// The star road of the character's class: from reward to reward, as far as his stars carry him.
class VarnokRoadPanel : public GamePopup {
public:
    /// A look was taken: the inventory has to hear of it.
    static inline bool refreshOnClose = false;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;

    void Click_BuyGold();
    void Click_BuyGem();
    void Click_Introduce();
    void Click_MoveToCenter();
    void StopMoveToCenter() { moveTween.Kill(); }
    void OnScrollValueChange();

private:
    void OnCreated() override;

    void OnReconnected();
    void ShowBalances();
    void Refresh();
    void BuildNodes();
    void UpdateNodeStates();
    void UpdateProgress();
    float ProgressWidth() const;
    float CenteredX() const { return halfViewWidth - progressWidth; }
    bool IsReceived(std::size_t node) const;
    void OnMoveToCenterDone() { scrollRect->StopMovement(); }
    void OnRefreshReply(int key, int resultCode);

    /// The last reward that can be taken; none when there is nothing to take.
    Ref<VarnokRoadItem> FindClaimable() const;
    void ShowClaimHint();
    void OnClaimHintClicked();

    Ref<RectTransform> safeArea;
    Ref<Text> goldText, gemText;
    Ref<Object> introduce;
    Ref<ScrollView> scrollRect;
    float contentMoveSpeed = 1920;
    Vec2 contentMoveTime{0.3f, 1};  // the shortest and the longest
    Ease contentMoveEase = Ease::OutExpo;
    Ref<VarnokRoadItem> varnokRoadItem;  // copied for each reward
    Ref<RectTransform> progressSlider;
    float paddingLeftSize = 600;  // of the road before the first reward
    Ref<Object> varnokStar;       // at the head of the way that lies behind
    Ref<Text> varnokStarText;
    Ref<Object> goToCenterLeft, goToCenterRight;

    static constexpr float nodeWidth = 322;
    Shared<CharacterRecord> playerData;
    std::vector<Shared<VarnokRoadRewardData>> rewards;
    std::int64_t shownCharacterId = -100;
    int shownStar = -100;
    int shownIndex = -1;
    std::vector<Ref<VarnokRoadItem>> nodes;
    float progressWidth = 0;
    float halfViewWidth = 0;
    Tween moveTween;
    Ref<VarnokRoadItem> hintedNode;
};
