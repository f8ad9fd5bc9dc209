/*
 * Gives reward tests a lobby, short makers of item records and helpers that look at the screen.
 * Wait turns seconds into frames of 0.05 seconds, so its default of 1.1 runs 22 of them.
 */
#pragma once

#include "engine/canvas/button.h"
#include "engine/data/format.h"
#include "game/data/data3.h"
#include "tests/game/lobby/lobby_test.h"

/// A lobby in which rewards are shown.
class RewardTest : public LobbyTest {
protected:
    // The item texts are parsed before the lobby is entered, so that names such as "Medicine" can
    // be found afterwards.
    RewardTest() {
        LocalizeSystem::ParseSheet(ReadContent("Localized/items.txt"));
        EnterLobby();
    }

    static Shared<ItemRecord> Thing(int id, MainItemType type, int grade, int units, int unitType,
                                    int kind = 0) {
        return std::make_shared<ItemRecord>(id, static_cast<std::uint8_t>(type), grade, units, unitType, kind,
                                            "");
    }
    static Shared<ItemRecord> Gold(int amount) {
        return Thing(1000000, MainItemType::Currency, 1, amount, 3, 1);
    }
    // The grade comes first: Medicine(4) is five units of grade 4.
    static Shared<ItemRecord> Medicine(int grade = 2, int units = 5) {
        return Thing(93, MainItemType::Items, grade, units, 3);
    }

    static bool IsShown(const char* control) { return bool(Player::Find(control)); }
    // Inactive children are left out. A missing parent also counts 0.
    static int Count(const char* parent) {
        int count = 0;
        if (const auto object = Player::Find(parent))
            object->ForEachChild([&](const Object& child) { count += child.IsActive(); });
        return count;
    }
    /// Time enough for everything that comes later.
    static void Wait(float seconds = 1.1f) { RunFrames(static_cast<int>(seconds * 20), 0.05f); }
};
