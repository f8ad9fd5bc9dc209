#pragma once

#include "engine/canvas/text.h"
#include "engine/canvas/world_text.h"
#include "engine/time/routine.h"
#include "game/core/font_data.h"
#include "game/core/string_key.h"

/// Stands beside a text and shows its key in the player's language and font, whenever the language changes.
/// The key None leaves the text as it is.
class OnLanguageChanged : public Component {
public:
    void Refresh();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDestroyed() override;

    void Register();
    template <class AnyText>
    void Show(AnyText& target) const;
    /// Until the texts are loaded.
    Routine WaitForLocalization();

    std::string stringKeyName;
    FontTextStyle textStyle = FontTextStyle::Normal;
    MaterialStyle materialStyle = MaterialStyle::Normal;

    TextKey stringKey = StringKey::None;
    Ref<Text> uiText;
    Ref<WorldText> worldText;  // counts only without the other
    bool isRegistered = false;  // until a scene changes; what stays then looks again when it is shown
    LanguageType shownLanguage = LanguageType::None;
};
