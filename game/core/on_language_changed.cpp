/*
 * Looks up its key and its text once on creation, and fills the text when it is enabled. If the
 * localized texts are still loading, a routine takes over and does the same later. Once
 * registered, it is refreshed by the language event.
 */
#include "game/core/on_language_changed.h"

#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"

COMPONENT(OnLanguageChanged, stringKeyName, textStyle, materialStyle)

void OnLanguageChanged::OnCreated() {
    const auto* key = TableOf(TextKey()).FindIgnoringCase(stringKeyName);
    // An unknown name leaves both text references empty, and OnEnabled then does nothing.
    if (!key) return;
    stringKey = static_cast<TextKey>(key->value);
    uiText = object->Get<Text>();
    worldText = object->Get<WorldText>();
}

void OnLanguageChanged::OnEnabled() {
    // Being enabled again costs nothing while the language is the same. If it changed in the
    // meantime, the text is refreshed and registered anew.
    if ((!uiText && !worldText) || (isRegistered && shownLanguage == LocalizeSystem::CurrentLanguage)) return;
    if (LocalizeSystem::LoadState != DataLoadState::Success) {
        WaitForLocalization();
        return;
    }
    Refresh();
    Register();
}

Routine OnLanguageChanged::WaitForLocalization() {
    // The text appears as soon as the localization is there; only the registration also waits for
    // the game data.
    co_await Until([] { return LocalizeSystem::LoadState == DataLoadState::Success; });
    Refresh();
    co_await Until([] { return AppState::GameDataLoadState == DataLoadState::Success; });
    Register();
}

void OnLanguageChanged::Register() {
    GameEventHub::Register(GameEvent::Language_Changed, {this, &OnLanguageChanged::Refresh});
    isRegistered = true;
}

void OnLanguageChanged::OnDestroyed() {
    GameEventHub::Unregister(GameEvent::Language_Changed, {this, &OnLanguageChanged::Refresh});
}

void OnLanguageChanged::Refresh() {
    shownLanguage = LocalizeSystem::CurrentLanguage;
    // The canvas text wins if both exist. One of them must, since the other branch follows its
    // reference unchecked.
    uiText ? Show(*uiText) : Show(*worldText);
}

template <class AnyText>
void OnLanguageChanged::Show(AnyText& target) const {
    const auto& look = LocalizeSystem::GetFontData(textStyle, materialStyle);
    if (!look.fontAsset.empty()) target.font = look.fontAsset;
    if (look.materialAsset) target.material = *look.materialAsset;
    if (stringKey != StringKey::None) target.text = LocalizeSystem::GetText(stringKey);
}
