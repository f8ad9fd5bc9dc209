#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/routine.h"
#include "engine/time/tween.h"
#include "game/data/data2.h"

/// Says in short who a character is and what his rings, wings and gems do for him.
class CharacterInformationSubPopup : public Component {
public:
    void SetData(const Shared<CharacterRecord>& character);
    /// As if he wore these things; after SetData.
    void ShowEquipmentStats(const std::vector<Shared<ItemRecord>>& items);

private:
    void OnEnabled() override;
    void ScrollName();
    Routine ScrollNameRoutine();

    Ref<Shape> nicknameBg;
    std::vector<Paint> nicknameBgSprites;  // by class
    Ref<Image> classIcon;
    std::vector<Shared<Texture>> classIconSprites;  // by class
    Ref<RectTransform> nicknameArea;
    Ref<Text> nicknameText1, nicknameText2;  // the second one follows while they scroll
    float delayRunItemName = 2;
    float runItemNameSpeed = 65;
    Ref<Text> levelText;
    Ref<Slider> levelProgressBar;
    Ref<Text> hpStatText, regenStatText, defStatText, vitStatText, armorStatText, pierceStatText;
    Ref<Text> winStatText, winRateStatText, killStatText, mvpStatText, maxComboKillStatText;

    Shared<CharacterRecord> characterData;
    Routine nameScroll;
    Tween nameScrollSequence;
};
