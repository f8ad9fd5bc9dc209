#pragma once

#include "engine/canvas/text.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"

/// Celebrates the levels that the character has gained since the player last saw it here, and tells what they
/// open. A tap closes it, after a moment.
class CharacterLevelUpPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override;

private:
    void OnCreated() override;
    void Cheer() { playerAvatar->PlayGameOverPose(0); }  // as a winner
    void ShowTapToClose();
    void ShowFeatures(int lastLevel, int newLevel);
    void RaiseIndicators(int lastLevel, int newLevel) const;

    Ref<Object> environment;  // the stage
    Ref<PlayerAvatarController> playerAvatar;
    Ref<Text> levelText;
    Ref<Object> unlockFeature, nextFeature;
    Ref<Text> unlockFeatureText, nextFeatureText;
    Ref<Object> tapToClose;
    int tapToCloseShowDelay = 1;

    bool canClose = false;
};
