#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/data/game_assets.h"

/// A mode to choose: a leaning window into it. It stays closed until the character has reached its level.
class SelectGameModeElement : public Component {
public:
    GameMode GameModeType() const { return gameModeType; }
    void SetSelected(bool on);
    void Click_SelectGameMode();

    float width = 1;  // as a share of the row

private:
    void OnEnabled() override { Refresh(); }
    void Refresh();
    void ShowState();
    void BeChosen();
    std::vector<GameMode>& NewModes() const;

    GameMode gameModeType = {};
    Ref<Object> frame;  // of the chosen one
    Ref<Object> veil;   // over a locked one
    Ref<Image> modeIcon;
    Ref<Object> lockIcon, selectedIcon;
    Ref<Text> lockLevelText;
    Ref<Text> modeDescriptionText, modeNameText;
    Ref<Object> indicator;
    float selectedWidth = 1.34f;

    Shared<GameModeData> gameModeData;
    bool isLocked = false;
    bool isSelected = false;
    Tween widthTween;
};
