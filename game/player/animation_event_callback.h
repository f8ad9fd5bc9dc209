#pragma once

#include "engine/animation/rigs.h"
#include "engine/object/event.h"
#include "engine/time/task.h"
#include "game/match/player_in_gameplay.h"

/// Something that a clip may ask for by its number.
struct AnimationEventCallbackData {
    std::string description;
    Event<> callback;
    float deplayTime = 0;  // seconds
};

/// Stands beside the animator of a hero and does what its clips call. Without a player above it, as in the
/// lobby, most of that is nothing.
class AnimationEventCallback : public Component {
public:
    void DoAnimationCallback(int indexCallback);
    void IK_SetWeight(float weight);
    void PlaySoundPlayerRun();
    void ShootActive() {}

    /// The blow of a knife (1) or shield (0) arrives.
    void DoCheckConditionCallBackOnMelee(int isKnife);

    // Reloads that show the next shot
    void EnableRopeFollowArrow(int holds);
    void ShowArrowDemo();
    void ShowRocketDemo();
    void HideRocketDemo();

    // The dash of the gunner
    void ShowVfx_HammerSlash1();
    void ShowVfx_HammerSlash2();
    void ShowVfx_FireFinish();

private:
    const Ref<IPlayerInGameplay>& Player();
    Ref<CharacterWeaponInGameplay> Held();
    Task<> InvokeDelayedAsync(int indexCallback);

    std::vector<AnimationEventCallbackData> animationCallbacks;
    Ref<Rig> _rig;  // of the hand that supports a weapon
    Ref<IPlayerInGameplay> player;
};
