/*
 * Finds the text of a result by building the name of its key: 5 gives Error_Code_5, -5 gives
 * Error_Code__5, and an unknown name falls back to Error_Code_33.
 */
#include "game/net/result_text.h"

#include "engine/data/text.h"
#include "game/core/localize_system.h"
#include "game/texts/confirm_popup.h"

std::string ResultText(int resultCode) {
    const auto name =
        Join(resultCode < 0 ? "Error_Code__" : "Error_Code_", std::to_string(std::abs(resultCode)));
    return LocalizeSystem::GetText(ValueNamed<TextKey>(name).value_or(StringKey::Error_Code_33));
}
