/*
 * Lists the fields of a character's settings for the record system and copies chosen groups of
 * them from one character to another. The copies overwrite without comparing or saving. The
 * setting manager uses them to start a new character from the current one, and the save record
 * uses the sound part for the start screen.
 */
#include "game/core/user_setting_data.h"

#include "engine/data/record.h"

RECORD(GameplayUiElementData, name, anchoredPosition, scale, opacity)
RECORD(UserSettingData, TimeStartDeleteCharacter, LastUpdateTime, PlayerId, NSPD, LTS, LayoutType,
       EnableAimAssist, EnableAutoShoot, FixedMovementJoystick, AllowFireAndRotate, EnableVibrate, GyroMode,
       VerticalSensGyro, HorizontalSensGyro, EnableDoubleTap, AutoSwitchGunType, ZoomAndShootType,
       SwitchItemType, RotateNormalSpeed, RotateShootSpeed, RotateShootWithScopeSpeed, RotateAcceleration,
       GraphicQuality, PostProcessing, SoundEffectVolume, MusicVolume, VoiceChat, VoiceChatInputVolume,
       VoiceChatOutputVolume, CountFinishMatch, IsTutorialIngameDone, IsTutorialLobbyAutoMatchDone,
       IsTutorialEnhanceDone, IsTutorialInventoryDone, IsTutorialVarnokRoadDone, IsWeaponExpired,
       IsTutorialWeaponExpireDone, IsTutorialWpSkin, GameplayUiElementData, GameplayUiElementDefault,
       TotalGamePlayed)

void UserSettingData::CopyControlsFrom(const UserSettingData& source) {
    // Identity, times, graphics, tutorial progress, match counts and the default layout stay
    // untouched. A new control setting has to be added here, or a new character will not inherit
    // it.
    LayoutType = source.LayoutType;
    EnableAimAssist = source.EnableAimAssist;
    EnableAutoShoot = source.EnableAutoShoot;
    FixedMovementJoystick = source.FixedMovementJoystick;
    AllowFireAndRotate = source.AllowFireAndRotate;
    EnableVibrate = source.EnableVibrate;
    GyroMode = source.GyroMode;
    VerticalSensGyro = source.VerticalSensGyro;
    HorizontalSensGyro = source.HorizontalSensGyro;
    EnableDoubleTap = source.EnableDoubleTap;
    AutoSwitchGunType = source.AutoSwitchGunType;
    ZoomAndShootType = source.ZoomAndShootType;
    SwitchItemType = source.SwitchItemType;
    RotateNormalSpeed = source.RotateNormalSpeed;
    RotateShootSpeed = source.RotateShootSpeed;
    RotateShootWithScopeSpeed = source.RotateShootWithScopeSpeed;
    RotateAcceleration = source.RotateAcceleration;
    GameplayUiElementData = source.GameplayUiElementData;
    // Sound and voice chat are copied through the narrower method, so a field added there is
    // covered here too.
    CopySoundFrom(source);
}

void UserSettingData::CopySoundFrom(const UserSettingData& source) {
    // Also used alone, when a character keeps its own controls but should sound like the one
    // played before.
    SoundEffectVolume = source.SoundEffectVolume;
    MusicVolume = source.MusicVolume;
    VoiceChat = source.VoiceChat;
    VoiceChatInputVolume = source.VoiceChatInputVolume;
    VoiceChatOutputVolume = source.VoiceChatOutputVolume;
}

void UserSettingData::CopyLayoutAsDefault(const UserSettingData& source) {
    // Crosses over on purpose: the own layout of the source lands in the default list, and the own
    // layout here is kept.
    GameplayUiElementDefault = source.GameplayUiElementData;
}
