#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/data/match_records.h"
#include "game/ui/game_popup.h"

/// The local player is dead: by whom, and how long until the next life. Its record is the deadly hit, or none
/// after a fall.
class CountdownRespawnPopup : public GamePopup {
public:
    static inline bool IsShowing = false;  // the countdown runs, whether or not it can be seen

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override { countdownCancellation.Cancel(); }

    void ShowKiller(const Respond37& hit);
    void ShowKillerRank(const Data23& rank);
    Task<> ShowWhenSettingsClosed();
    Task<> RunRespawnCountdown(CancelSource& cancel);
    void OnRespawnDone();
    void OnGameplayOver();

    Ref<Object> killedInformation, dieByFalling;
    Ref<Text> playerShootText;
    std::vector<Color> colorsName;  // of a killer without a rank, and of one with it
    Ref<Object> Rank;
    Ref<Image> iconRank;
    Ref<Text> topRank;
    Ref<Image> weaponIcon;
    Ref<Slider> countdownSlider;
    Ref<Text> countdownTitleText;
    CancelSource countdownCancellation;
};
