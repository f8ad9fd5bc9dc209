#pragma once

#include <string>

#include "engine/canvas/text.h"
#include "game/core/language_type.h"

ENUM(FontTextStyle, Normal, Title)
ENUM(MaterialStyle, Normal, Outline)

/// How texts of one style look in one language.
struct FontData {
    std::string fontDataName;  // for people
    LanguageType languageType = LanguageType::English;
    FontTextStyle textStyle = FontTextStyle::Normal;
    std::string fontAsset;  // empty: leaves the font of the text
    MaterialStyle materialStyle = MaterialStyle::Normal;
    Shared<TextMaterial> materialAsset;  // none: leaves that of the text
};
