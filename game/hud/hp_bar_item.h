#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/data/data2.h"

class IPlayerInGameplay;
class MachineHeal;

ENUM(HpBarTargetType, Player, Machine_heal, Snare)

/// Name and health over somebody or something. What is not looked at any more fades, and follows its target
/// meanwhile.
class HpBarItem : public Component {
public:
    void Init(HpBarTargetType type, const std::string& key);
    bool IsInitialized = false;

    struct Look {
        Look() = default;
        explicit Look(const IPlayerInGameplay& player);
        explicit Look(const MachineHeal& machine);

        Vec2 position;
        float health = 1;
        float shield = -1;  // -1: there is none
        Shared<AchievementRecord> rank;
        bool needsHelp = false;  // a friend
        bool isCovered = false;  // by a wall
    };
    void UpdateBar(const Look& look);
    /// Over its target.
    Vec2 Place() const { return place; }
    Vec2 Size() const;
    /// Higher than its target wants it, where others lie. It glides there.
    float Raise() const { return raise; }
    void RaiseTowards(float height);
    void Hide();
    /// While it fades. The camera may have turned.
    void FollowTarget();
    void Remove() { object->SetActive(false); }
    /// The player has left.
    void Retire();

    /// The name pulses while a friend fights.
    void SetFightWarning(bool isOn);

private:
    void OnDisabled() override;
    void Update() override;

    void ShowSide();
    Color SideColor() const;
    void ShowValues(const Look& look);
    void SetRank(const Shared<AchievementRecord>& rank);
    bool FindTarget(Look& look) const;

    Ref<RectTransform> rectTransform;
    std::vector<Color> teamColors;  // of team 1, team 2
    Color warningFightColor;
    Color weakColor;  // of the health of a friend who needs help
    Ref<CanvasGroup> canvasGroup;
    Ref<Text> nicknameText;
    Ref<Slider> hpSlider, armorSlider;
    Ref<Graphic> fillImage;
    Ref<Image> iconRank;
    Ref<Text> nameTop;
    Ref<Object> showLastRank;

    HpBarTargetType targetType = {};
    std::string targetKey;
    Shared<CharacterRecord> playerData;
    int teamId = -1;
    Vec2 place;
    float raise = 0;
    Tween fadeTween, warningTween;
};
