/*
 * Keeps one of two effect objects active according to the graphics quality in the user settings.
 * The choice is made on creation and again at each settings change until destruction, when the
 * same handler is unregistered; an unset reference is skipped.
 */
#include "game/startup/on_graphic_setting_changed.h"

#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"

COMPONENT(OnGraphicSettingChanged, lowVfx, highVfx)

void OnGraphicSettingChanged::OnCreated() {
    ApplyGraphicQuality();
    GameEventHub::Register(GameEvent::User_Setting_Data_Changed,
                           {this, &OnGraphicSettingChanged::ApplyGraphicQuality});
}

void OnGraphicSettingChanged::OnDestroyed() {
    GameEventHub::Unregister(GameEvent::User_Setting_Data_Changed,
                             {this, &OnGraphicSettingChanged::ApplyGraphicQuality});
}

void OnGraphicSettingChanged::ApplyGraphicQuality() {
    const bool isRich = UserSettingManager::Current->GraphicQuality >= UserSettingData::GraphicQuality_High;
    if (lowVfx) lowVfx->SetActive(!isRich);
    if (highVfx) highVfx->SetActive(isRich);
}
