#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/date_time.h"
#include "engine/data/math.h"

/// Where a part of the match's interface stands.
struct GameplayUiElementData {
    std::string name;
    Vec2 anchoredPosition;
    float scale = 0;
    float opacity = 1;
};

/// The settings of one character. Switches are 0 for off and 1 for on, except where it says otherwise.
struct UserSettingData {
    std::string TimeStartDeleteCharacter;  // empty: it is not being deleted
    DateTime LastUpdateTime;               // of the last upload or download; stays on this device
    std::int64_t PlayerId = -1;            // the character's id
    int NSPD = 0;                          // items shared today
    std::string LTS;                       // time of the last share

    int LayoutType = LayoutType_TwoFinger;
    int EnableAimAssist = EnableAimAssist_On;
    int EnableAutoShoot = EnableAutoShoot_On;
    int FixedMovementJoystick = FixedMovementJoystick_On;  // the other way round
    int AllowFireAndRotate = AllowFireAndRotate_On;
    int EnableVibrate = EnableVibrate_On;
    int GyroMode = GyroMode_Off;
    float VerticalSensGyro = 5;  // 0 to 10
    float HorizontalSensGyro = 5;
    bool EnableDoubleTap = true;
    int AutoSwitchGunType = AutoSwitchGunType_SwapPreviousRobin;
    int ZoomAndShootType = ZoomAndShootType_ZoomBackAfterShot;
    int SwitchItemType = SwitchItemType_Circle;
    float RotateNormalSpeed = 0.7f;
    float RotateShootSpeed = 0.35f;
    float RotateShootWithScopeSpeed = 0.17f;
    float RotateAcceleration = 0.05f;  // seconds

    int GraphicQuality = GraphicQuality_Medium;
    int PostProcessing = PostProcessing_Off;
    float SoundEffectVolume = 1;
    float MusicVolume = 1;
    int VoiceChat = VoiceChat_Off;
    float VoiceChatInputVolume = 0.5f;
    float VoiceChatOutputVolume = 0.5f;

    int CountFinishMatch = 0;  // up to 3
    bool IsTutorialIngameDone = false;
    bool IsTutorialLobbyAutoMatchDone = false;
    bool IsTutorialEnhanceDone = false;
    bool IsTutorialInventoryDone = false;
    bool IsTutorialVarnokRoadDone = false;
    bool IsWeaponExpired = false;
    bool IsTutorialWeaponExpireDone = false;
    bool IsTutorialWpSkin = false;

    std::vector<::GameplayUiElementData> GameplayUiElementData;     // the player's own layout
    std::vector<::GameplayUiElementData> GameplayUiElementDefault;  // the built-in one that he has chosen
    int TotalGamePlayed = -1;  // the first matches of a new character; -1: not counted

    static constexpr int LayoutType_TwoFinger = 0, LayoutType_threeFinger = 1, LayoutType_CustomLayout = 2;
    static constexpr int EnableAimAssist_Off = 0, EnableAimAssist_On = 1;
    static constexpr int EnableAutoShoot_Off = 0, EnableAutoShoot_On = 1;
    static constexpr int FixedMovementJoystick_On = 0, FixedMovementJoystick_Off = 1;
    static constexpr int AllowFireAndRotate_Off = 0, AllowFireAndRotate_On = 1;
    static constexpr int EnableVibrate_Off = 0, EnableVibrate_On = 1;
    static constexpr int GyroMode_Off = 0, GyroMode_OnFire = 1, GyroMode_AlwaysOn = 2;
    static constexpr int AutoSwitchGunType_Off = 0, AutoSwitchGunType_SwapRoundRobin = 1,
                         AutoSwitchGunType_SwapPreviousRobin = 2;
    static constexpr int ZoomAndShootType_ZoomBackAfterShot = 0, ZoomAndShootType_StayInZoom = 1;
    static constexpr int SwitchItemType_Circle = 0, SwitchItemType_Bar = 1;
    static constexpr int GraphicQuality_Low = 0, GraphicQuality_Medium = 1, GraphicQuality_High = 2,
                         GraphicQuality_Ultra = 3;
    static constexpr int PostProcessing_Off = 0, PostProcessing_On = 1;
    static constexpr int VoiceChat_Off = 0, VoiceChat_On = 1;

    /// Takes over how to play: controls, speeds, sound, voice chat and the player's own layout.
    void CopyControlsFrom(const UserSettingData& source);
    void CopySoundFrom(const UserSettingData& source);
    /// The own layout of the source becomes the default one here.
    void CopyLayoutAsDefault(const UserSettingData& source);
};
