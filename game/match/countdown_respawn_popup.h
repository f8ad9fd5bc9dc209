#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/data/match_records.h"
#include "game/ui/game_popup.h"

/// The local player is dead: by whom, and how long until the next life, which the match brings. Its record is
/// the deadly hit, or none after a fall.
class CountdownRespawnPopup : public GamePopup {
public:
    static bool IsShowing();  // the countdown runs, whether or not it can be seen

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

private:
    void OnCreated() override;
    void Update() override;
    void OnRespawn();

    void ShowKiller(const PlayerHitNews& hit);
    void ShowKillerRank(const AchievementRecord& rank);
    static Task<> ShowLater(Any data);

    Ref<Object> killedInformation, dieByFalling;
    Ref<Text> playerShootText;
    std::vector<Color> colorsName;  // of a killer without a rank, and of one with it
    Ref<Object> Rank;
    Ref<Image> iconRank;
    Ref<Text> topRank;
    Ref<Image> weaponIcon;
    Ref<Slider> countdownSlider;
    Ref<Text> countdownTitleText;
};
