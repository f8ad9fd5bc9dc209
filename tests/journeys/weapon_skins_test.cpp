/*
 * Follows a painted weapon skin from the editor through saving and a new start to the weapon in a
 * match, and checks that a save whose answer is delayed still counts once. PaintOn turns a
 * material into text, and that text, taken once in the editor, is what the later places are
 * compared with. The price is checked along the way, as the skin and the gold must agree between
 * client and server.
 */
#include "engine/draw/mesh_renderer.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "tests/journeys/item_journey.h"
#include "tests/journeys/paint.h"

/// A player paints a weapon and takes it into a match.
class Painting : public ItemJourney {
protected:
    // Takes the first owned weapon of the kind hornet; at(0) throws if there is none. The match
    // later looks for the same kind.
    void OpenSkins() {
        Open(Owned(hornet).at(0));
        Tap("ItemInformationPanel/Tabs/Skin");
        WaitFor("Skins/Column");
    }
    static WeaponSkinManager& Manager() { return *WeaponSkinManager::Instance; }
};

TEST_F(Painting, IsSeenOnTheStageAndInTheHand) {
    OpenAsARichPlayer();
    OpenSkins();
    Tap("Skins/New");
    WaitFor("Skins/Cancel");
    ASSERT_EQ(
        std::ranges::count_if(Manager().textureSlots, [](auto& slot) { return slot->object->IsActive(); }), 1)
        << "the other pattern is too good for this weapon";
    // Selected by index and not by a tap; the assertion above makes sure that only one pattern is
    // on offer.
    Manager().textureSlots[0]->Click_Select();
    WaitFor("OnWeapon/Ruler");
    player.Press("OnWeapon/Touch");  // two fingers move, turn and size it
    player.Press("OnWeapon/Touch", 1);
    // The first finger moves by 60 and 10, the second by 100 and 125 in five steps. As they part
    // unevenly, distance and angle change along with the place.
    player.Move({60, 10});
    for (int i = 0; i < 5; ++i) player.Move({20, 25}, 1);
    player.Lift(1);
    player.Lift();
    player.Press("WeaponSkinColor/Hue");
    for (int i = 0; i < 4; ++i) player.Move({25, -25});
    player.Lift();
    // Read after the last finger is lifted and before saving, so it holds the finished paint.
    const auto painted = PaintOn(*Stage()->itemPreview->GetMaterial());
    EXPECT_EQ(painted.find(" 1/1 0/0 0 "), painted.npos)
        << "fingers and colours have changed it: " << painted;

    const auto gold = NetworkManager::PlayerData->G;
    Tap("Skins/Save");
    WaitFor("Skins/Use");
    EXPECT_EQ(NetworkManager::PlayerData->G, gold - 6000);
    Tap("Skins/Use");
    WaitFor("Skins/TakeOff");
    Tap("ItemInformationPanel/Back");
    WaitFor("LobbyPanel/Battle");

    StartAgain();
    UserSettingManager::Current->IsTutorialWpSkin = true;
    // Still 6,000 less after loading anew: the price was kept by the server and taken once.
    EXPECT_EQ(NetworkManager::PlayerData->G, gold - 6000);
    OpenSkins();
    EXPECT_EQ(PaintOn(*Stage()->itemPreview->GetMaterial()), painted) << "on the stage";
    Tap("ItemInformationPanel/Back");

    Tap("LobbyPanel/Battle");
    ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
    const auto& weapons = Gameplay::Current->LocalPlayer->Weapons;
    const auto held =
        std::ranges::find_if(weapons, [](const auto& each) { return each->Item->SIID == hornet; });
    // Must hold before held is dereferenced below.
    ASSERT_NE(held, weapons.end());
    EXPECT_EQ(PaintOn(*(*held)->object->GetBelow<MeshRenderer>()->Materials().at(0)), painted)
        << "in the hand";
    WaitFor("Weapon Wheel");
}

TEST_F(Painting, IsTheSameForBothSidesWhenARequestIsLost) {
    OpenAsARichPlayer();
    OpenSkins();
    Tap("Skins/New");
    WaitFor("Skins/Cancel");
    Manager().textureSlots[0]->Click_Select();
    WaitFor("OnWeapon/Ruler");
    // Paused before the tap on Save, so the request goes out but its answer stays away until the
    // client gives up waiting.
    server.Pause(true);
    player.Tap("Skins/Save");
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("ConfirmPopup/Confirm")); }));
    WaitFor("ConfirmPopup/Confirm");
    server.Pause(false);
    Tap("ConfirmPopup/Confirm");
    WaitFor("LobbyPanel/Battle");
    ASSERT_EQ(Owned(hornet).at(0)->WS->size(), 1u) << "the server had done it";
    // One skin and one price of 6,000, taken from 500,000.
    EXPECT_EQ(NetworkManager::PlayerData->G, 494'000);
}
