/*
 * Sets up a whole match for the tests of the interface: a server that notes the key of each
 * message, a yard, the local player with his weapons and medicine, and the HUD built from its
 * prefab. The constructor does all of it in a fixed order and ends with the match in play, so a
 * test starts at once. Tests then drive the HUD through its methods or Click, look at it through
 * Part, and wait with Expect for what reaches the server.
 */
#pragma once

#include <mutex>

#include "engine/object/scene_file.h"
#include "engine/physics/collider.h"
#include "game/core/addressable_manager.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/weapon_knife.h"
#include "tests/game/net/session_test.h"
#include "tests/game/player/yard_test.h"

/// The keys of what the server has received. It answers nothing; tests do.
class ReceivedKeys {
public:
    // Both methods take the lock, so a key may arrive from the server's callback while a test is
    // counting.
    void Add(int key) {
        const std::lock_guard lock(mutex_);
        keys_.push_back(key);
    }
    long Count(int key) {
        const std::lock_guard lock(mutex_);
        return std::ranges::count(keys_, key);
    }

private:
    std::mutex mutex_;
    std::vector<int> keys_;
};

/// The interface of a match that has begun. The player has a submachine gun, a sniper rifle, a knife and
/// medicine.
class HudTest : public SessionTest {
protected:
    HudTest() : HudTest(std::make_shared<ReceivedKeys>()) {}
    ~HudTest() override { AddressableManager::ReleaseAllAssets(); }

    Ref<Object> Part(std::string_view path) const { return hud->object->Find(path); }
    template <class T>
    Ref<T> Part(std::string_view path) const {
        return Part(path)->Get<T>();
    }
    /// Waits until the server has heard of it.
    void Expect(int key, long count) {
        // More messages than asked for will do, too. A test that must rule out an extra one
        // compares Count itself.
        RunUntil([&] { return received->Count(key) >= count; });
    }

    /// In a match with people, who go on.
    static void CallAway(double seconds) {
        // The flag is on just for the skip; the frame after it shows the HUD how much time has
        // gone.
        Time::isShared = true;
        Time::Skip(seconds);
        Time::isShared = false;
        RunFrames(1);
    }

    Shared<ItemRecord> AddItem(SubItemType type) {
        const auto item = player->WE.emplace_back(Share<ItemRecord>());
        item->SubItemType = type;
        // Counted after the item has been added, so in an empty list the first gets 1, not 0.
        item->PK = static_cast<int>(player->WE.size());
        item->TU = 1;
        return item;
    }

    void Click(const char* method) { hud->object->Call(method); }
    SubItemType InHand() const { return hero->CurrentWeapon->subItemType; }

    const std::shared_ptr<ReceivedKeys> received;
    Ref<LocalPlayerController> hero;
    Ref<GameplayUi> hud;

private:
    // The base is built before the members, so its callback can't use received. It keeps its own
    // copy of the pointer, taken before keys is moved away.
    explicit HudTest(std::shared_ptr<ReceivedKeys> keys)
        : SessionTest(
              [keys](SessionServer::Stream&, const MessageFrame& message) { keys->Add(message.key); }),
          received(std::move(keys)) {
        GameData::LoadAssets();
        AppState::CurrentGameMode = GameMode::TEAM_DEATH;
        player->TI = 1;
        player->AV->SAI = 100003;
        session->PlayersInRoom["Lan"] = player;
        Connect();
        Spawn();
        // Built after Spawn, so the hero and his weapons are in place when the HUD first looks for
        // them.
        BuildFromFile("hud/GameplayUi.prefab", World::Scene());
        hud = GameplayUi::Instance;
        RunFrames(1);
        GameEventHub::Trigger(GameEvent::Gameplay_Start_New_Game);
        Gameplay::Current->State = GameplayState::Playing;
        RunFrames(1);
    }

    void Spawn() {
        AddYard();
        BuildFromFile("Gameplay/CameraRig.prefab", World::Scene());
        BuildFromFile("Gameplay/LocalPlayer.prefab", World::Scene());
        hero = World::Scene().Find("LocalPlayer")->Get<LocalPlayerController>();
        Gameplay::Current->LocalPlayer = hero;
        Gameplay::Current->LocalTeamId = 1;
        hero->SetMaxHp(1000);
        hero->SpawnAsync("Lan", {}, {});
        RunFrames(20, 0.02f);
        for (const auto type : {SubItemType::SMG, SubItemType::Sniper, SubItemType::Knife}) AddWeapon(type);
        const auto medicine = AddItem(SubItemType::Medicine);
        medicine->TU = 2;
    }

    void AddWeapon(SubItemType type) {
        const auto item = AddItem(type);
        item->IsWeapon = true;
        item->OC = 30;
        const auto weapon = Object::Create("weapon", hero->object)->Add<WeaponKnife>();
        weapon->subItemType = type;
        weapon->Item = item;
        // Taken before push_back, so it equals the place the weapon gets in hero->Weapons: 0, 1
        // and 2 for the three in Spawn.
        weapon->WeaponIndex = static_cast<int>(hero->Weapons.size());
        weapon->Ammo = weapon->MagazineSize = 30;
        weapon->FireInterval = 0.1f;
        weapon->ReloadDuration = 2;
        hero->Weapons.push_back(weapon);
    }
};
