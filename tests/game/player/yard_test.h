/*
 * Gives player tests a match in progress on flat ground: AddBox makes colliders on a chosen layer,
 * AddYard lays one whose upper side is at height 0, and YardTest loads the data and clears events,
 * assets and pools afterwards.
 */
#pragma once

#include "game/core/addressable_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/pool_manager.h"
#include "game/data/game_data.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "tests/game/net/player_test.h"

inline Ref<BoxCollider> AddBox(Vec3 position, Vec3 size, MatchLayer layer = MatchLayer::Ground,
                               const Ref<Object>& parent = nullptr) {
    const auto box = Object::Create("box", parent)->Add<BoxCollider>();
    box->layer = static_cast<int>(layer);
    box->size = size;
    // Called after the size is assigned, so that the collider takes the new measures.
    box->Reshape();
    box->object->SetPosition(position);
    return box;
}

/// Wide enough for all that players do.
inline void AddYard() { AddBox({0, -0.5f, 0}, {200, 1, 200}); }

/// A match in an empty yard.
class YardTest : public PlayerTest {
protected:
    YardTest() {
        GameData::LoadAssets();
        Gameplay::Current->State = GameplayState::Playing;
        AddYard();
    }
    ~YardTest() override {
        GameEventHub::ClearAll();
        AddressableManager::ReleaseAllAssets();
        PoolManager::Reset();
    }

    static Shared<ItemRecord> Item(int id, int slot) {
        const auto item = Share<ItemRecord>();
        item->ResourceAssetId = item->SIID = id;
        item->PK = slot;
        item->DR = 5;
        return item;
    }
    // Fifty frames make a second. Rounding keeps an inexact product such as 34.999 from losing a
    // frame.
    static void Run(float seconds) { RunFrames(static_cast<int>(std::lround(seconds * 50)), 0.02f); }
};
