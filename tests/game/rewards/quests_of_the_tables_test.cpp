#include <gtest/gtest.h>

#include "engine/data/text.h"
#include "game/texts/quest_name.h"
#include "rules/catalogue.h"
#include "rules/quests.h"

/// Quests find their deeds and their texts by their numbers, and nothing else notices one that is missing.
TEST(QuestsOfTheTables, LackNothing) {
    const Catalogue catalogue;
    for (const auto& [id, quest] : catalogue.quests) {
        SCOPED_TRACE(Join("quest ", std::to_string(id)));
        EXPECT_TRUE(NameOf(DeedOf(id)).starts_with("Daily_Quest")) << "game_event.h";
        const auto text = ValueNamed<TextKey>(Join("Quest_", std::to_string(id)));
        EXPECT_TRUE(text && *text == static_cast<TextKey>(static_cast<int>(StringKey::Quest_0) + id))
            << "Localized/interface.txt has no Quest_" << id << " with the number after the one before";
    }
}
