/*
 * Builds the avatar prefab, drives its controller with looks, weapons and previews, and reads from
 * the objects below it what came of them. Looks and models are loaded over several frames, so the
 * tests run frames between a call and its check, and some put a second call in between to see
 * which one wins. The constructor loads the data before it builds the prefab, and the destructor
 * releases the assets again.
 */
#include "game/player/player_avatar_controller.h"

#include "engine/draw/skinned_mesh_renderer.h"
#include "engine/object/scene_file.h"
#include "engine/sound/audio_source.h"
#include "game/core/addressable_manager.h"
#include "game/data/game_data.h"
#include "game/player/accesory.h"
#include "game/startup/change_scene_manager.h"
#include "tests/world_test.h"

class AvatarTest : public WorldTest {
protected:
    AvatarTest() {
        GameData::LoadAssets();
        BuildFromFile("avatars/Avatar.prefab", World::Scene());
        hero = World::Scene().Find("Avatar")->Get<PlayerAvatarController>();
        RunFrames(1, 0.02f);
    }
    ~AvatarTest() override { AddressableManager::ReleaseAllAssets(); }

    // The instance number tells one owned item from another with the same resource; the previews
    // below pass -1 for an item that is not among the character's own.
    static Shared<ItemRecord> Item(int id, int slot, std::int64_t instance, bool isWeapon = true) {
        const auto item = Share<ItemRecord>();
        item->ResourceAssetId = id;
        item->PK = slot;
        item->PIID = instance;
        item->IsWeapon = isWeapon;
        return item;
    }
    static Shared<CharacterRecord> Character(std::int64_t avatar,
                                             std::vector<Shared<ItemRecord>> items = {}) {
        const auto character = Share<CharacterRecord>();
        character->CID = 2;
        character->AV = Share<AvatarRecord>();
        character->AV->SAI = avatar;
        character->WE = std::move(items);
        return character;
    }
    std::vector<Ref<SkinnedMeshRenderer>> Skins() const {
        auto skins = hero->object->GetAllBelow<SkinnedMeshRenderer>();
        return skins;
    }
    // An empty text means that no weapon hangs below the hero, which is how putting the weapons
    // away is checked.
    std::string InHand() const {
        const auto weapon = hero->object->GetBelow<CharacterWeaponInGameplay>();
        return weapon ? std::string(NameOf(weapon->subItemType)) : "";
    }

    Ref<PlayerAvatarController> hero;
};

TEST_F(AvatarTest, ChangesItsLookOnceForEachAvatar) {
    hero->ApplyAvatar(100003);
    RunFrames(6, 0.02f);
    ASSERT_EQ(Skins().size(), 1u);
    // This reference tells whether the renderer was kept or replaced: it must still hold after the
    // same avatar is applied again, and turn false once another look has come.
    const auto skin = Skins()[0];
    hero->ApplyAvatar(100003);
    EXPECT_TRUE(hero->IsActive());
    RunFrames(3, 0.02f);
    EXPECT_TRUE(skin);

    hero->ApplyAvatar(100001);
    hero->ApplyAvatar(100005);  // the last one counts
    for (int i = 0; i < 8; ++i) {
        RunFrames(1, 0.02f);
        EXPECT_TRUE(hero->IsActive()) << "nobody stands there while the next look is loaded";
    }
    EXPECT_FALSE(skin);
    EXPECT_EQ(Skins().size(), 1u);
    EXPECT_EQ(hero->CurrentAvatarData()->Id, 100005);
    hero->ApplyAvatar(5);  // there is no such avatar
    RunFrames(2, 0.02f);
    EXPECT_EQ(hero->CurrentAvatarData()->Id, 100005);
}

TEST_F(AvatarTest, ALookThatIsChosenAgainWhileItLoadsComesOnce) {
    hero->ApplyAvatar(100003);
    hero->ApplyAvatar(100001);
    // The first request for 100003 may still be under way when the same look is asked for again.
    // If both were carried out, two renderers would hang below the hero.
    hero->ApplyAvatar(100003);
    RunFrames(8, 0.02f);
    EXPECT_EQ(Skins().size(), 1u);
}

TEST_F(AvatarTest, NobodyComesWhoseRoomWasTakenMeanwhile) {
    hero->LoadCharacter(Character(100003), {});
    // No frame has run since LoadCharacter, so the parts are cleared while the look is still
    // loading. What arrives later must be dropped.
    hero->ClearAvatarParts(true);
    RunFrames(8, 0.02f);
    EXPECT_TRUE(Skins().empty());
}

TEST_F(AvatarTest, AFailedLookCanBeTriedAgain) {
    // The reference leads to a prefab that exists but holds a weapon, so the failure comes after
    // loading and not from a missing file.
    const auto broken = Share(AvatarData{.Id = 7, .AvatarPartReferences = {"items/smg.prefab"}});
    // The second round proves that a failed look is not remembered as the current one: otherwise
    // it would be skipped as already worn and no error would be logged.
    for (int i = 0; i < 2; ++i) {
        hero->ApplyAvatar(broken);
        RunFrames(6, 0.02f);
        EXPECT_TRUE(hero->IsActive());
        EXPECT_FALSE(hero->CurrentAvatarData());
        EXPECT_EQ(TakeLoggedErrors(),
                  "Avatar (PlayerAvatarController): items/smg.prefab is no part of an avatar\n");
    }
}

TEST_F(AvatarTest, HoldsTheWeaponOfTheLowestSlot) {
    bool isDone = false;
    // Slot 1 belongs to the second item, resource 1, so the SMG is held although another item
    // comes first in the list.
    hero->LoadCharacter(Character(100003, {Item(11, 3, 1), Item(1, 1, 2), Item(6, 2, 3)}),
                        {hero, [&] { isDone = true; }});
    RunFrames(30, 0.02f);
    EXPECT_TRUE(isDone);
    EXPECT_EQ(InHand(), "SMG");

    // Resource 6 is the sniper rifle, but instance 2 is that of the SMG in hand. The preview goes
    // by the instance and therefore changes nothing.
    hero->PreviewItem(Item(6, 0, 2), true, true, false);  // the very one that it holds
    RunFrames(3, 0.02f);
    EXPECT_EQ(InHand(), "SMG");
    hero->PreviewItem(Item(6, 0, -1), true, true, false);
    RunFrames(3, 0.02f);
    EXPECT_EQ(InHand(), "Sniper");
    hero->ShowWeapons({}, false);
    RunFrames(2, 0.02f);
    EXPECT_EQ(InHand(), "");
}

TEST_F(AvatarTest, HoldsWhatWasChosenLastAlsoWhenAnotherModelComesLater) {
    hero->LoadCharacter(Character(100003, {Item(1, 1, 2)}), {});
    RunFrames(30, 0.02f);
    // Both previews start without a frame between them, so the sniper rifle may finish loading
    // after the SMG and must not replace it then.
    hero->PreviewItem(Item(6, 0, -1), true, true, false);
    hero->PreviewItem(Item(1, 0, -1), true, true, false);
    RunFrames(6, 0.02f);
    EXPECT_EQ(InHand(), "SMG");
    hero->PreviewItem(Item(11, 0, -1), true, true, false);
    hero->ShowWeapons({Item(1, 1, 2)}, false);  // a second tap gives it back
    RunFrames(6, 0.02f);
    EXPECT_EQ(InHand(), "SMG");
}

TEST_F(AvatarTest, IsHeardWithAWeaponThatIsChosenAndNotWheneverHeComesIntoView) {
    const auto sounds = [this] {
        const auto weapon = hero->object->GetBelow<CharacterWeaponInGameplay>();
        // The text for a missing weapon keeps the check for silence honest: an empty list can only
        // come from a weapon that is there and has played nothing.
        return weapon ? weapon->object->Get<AudioSource>()->OneShots()
                      : std::vector<std::string>{"no weapon"};
    };
    hero->LoadCharacter(Character(100003), {});
    RunFrames(30, 0.02f);
    hero->ShowWeapons({Item(1, 1, 2)}, false);
    RunFrames(3, 0.02f);
    EXPECT_EQ(sounds(), std::vector<std::string>());
    hero->PreviewItem(Item(6, 0, -1), true, true, false);
    RunFrames(3, 0.02f);
    EXPECT_EQ(sounds(), std::vector<std::string>{"sounds/sniper_change.ogg"});
}

TEST_F(AvatarTest, ItsAccessoryMovesLikeItselfButStaysOutOfMatches) {
    hero->LoadCharacter(Character(100009, {Item(1, 1, 2)}), {});
    RunFrames(30, 0.02f);
    const auto accessory = hero->object->GetBelow<Accesory>();
    ASSERT_TRUE(accessory);
    const auto weaponOf = [](const Ref<Object>& who) { return who->Get<ModelAnimator>()->Get("Weapon_ID"); };
    // Checked against a number as well as against the hero, since two animators that were both
    // never set would also agree.
    EXPECT_EQ(weaponOf(accessory->object), 1);
    EXPECT_EQ(weaponOf(accessory->object), weaponOf(hero->object));

    // The scene type is set before the mode changes, so the accessory is hidden on entering a
    // match and not merely on leaving the lobby.
    ChangeSceneManager::CurrentSceneType = SceneType::Gameplay;
    hero->SetLobbyMode(false);
    EXPECT_FALSE(accessory->object->IsActive());
}
